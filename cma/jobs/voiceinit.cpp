#include "cma/jobs/voiceinit.h"

#include "cma/jobs/modelfreeze.h"
#include "cma/jobs/voices.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/models/actionstatemanagementtool.h"

#include <functional>

namespace CMA {

namespace {

using Content::Place;
using Content::Record;

constexpr auto NormalVoice = VoiceParameterModel::NormalVoice;
constexpr auto DrumVoice = VoiceParameterModel::DrumVoice;

struct Selection {
    bool common; // everything but the elements
    std::function<bool(std::uint16_t)> isElementSelected;
    bool waves; // of the selected elements
};

// Writes a whole node, and hands the tone generator what that has changed.
template <typename Node, typename Write>
void writeWhole(JobTools& tools, const Record& record, Place place, Node& node, Write write) {
    {
        const Content::WriteScope scope(record, *tools.getCoreModel(), node);
        write(node);
    }
    Content::flush(tools, record, place.part);
}

void initializeElement(VoiceParameterModel::ElementNode& node, bool withWave) {
    for (std::uint16_t i = 0; i < node.param8.getElementSum(); ++i) {
        if (i == VoiceElementParam8::WaveSelect && !withWave)
            node.param8.writeAnyway(i, node.param8.value(i));
        else
            node.param8.writeDefault(i, true);
    }
    if (withWave)
        node.param16.writeDefault(VoiceElementParam16::WaveNumber, true);
    else
        node.param16.writeAnyway(VoiceElementParam16::WaveNumber,
                                 node.param16.value(VoiceElementParam16::WaveNumber));
}

void resendElement(VoiceParameterModel::ElementNode& node) {
    node.param8.announceAll();
    node.param16.announceAll();
}

void resendInsertion(VoiceParameterModel::InsertionNode& node) {
    node.param8.announceAll();
    node.param16.announceAll();
    for (std::uint16_t i = 0; i < node.blocks.getElementSum(); ++i)
        node.blocks.getElement(i)->param16.announceAll();
}

void resendEffect(SystemEffectNode& node) {
    node.param16.announceAll();
    node.param8.announceAll();
}

void initializeCommon(JobTools& tools, std::uint16_t part, std::uint8_t voiceType) {
    auto& voice = *tools.getVoiceModel(part);
    writeWhole(tools, Content::voiceCommon, {part}, voice.common,
               [&](auto& node) { node.initialize(voiceType, true); });
    voice.insertion.initialize(true);
    Content::flush(tools, Content::voiceInsertion, part);
}

void resendCommon(JobTools& tools, std::uint16_t part) {
    auto& voice = *tools.getVoiceModel(part);
    auto& multi = *tools.getMultiModel();
    writeWhole(tools, Content::voiceCommon, {part}, voice.common,
               [](auto& node) { node.param8.announceAll(); });
    writeWhole(tools, Content::voiceInsertion, {part}, voice.insertion, resendInsertion);
    writeWhole(tools, Content::reverb, {part}, multi.reverb, resendEffect);
    writeWhole(tools, Content::chorus, {part}, multi.chorus, resendEffect);
}

// The blocks that a voice brings along.
void initializeOtherBlocks(JobTools& tools, std::uint16_t part) {
    auto& voice = *tools.getVoiceModel(part);
    auto& multi = *tools.getMultiModel();
    if (tools.isStateVoice()) {
        multi.reverb.initialize(true);
        Content::flush(tools, Content::reverb, part);
        multi.chorus.initialize(true);
        Content::flush(tools, Content::chorus, part);
        multi.parts.getElement(part)->eq.initialize(false);
    }
    if (!isProgramChange(tools)) {
        auto& arpeggio = *tools.getArpeggioModel();
        const Content::ArpeggioScope loading(*tools.getCoreModel());
        if (tools.isStateVoice()) arpeggio.common.initialize(false);
        if (isArpeggioOfVoice(tools, part))
            arpeggio.parts.getElement(part)->initialize(voice.getVoiceType(), false);
        if (tools.isStateVoice()) arpeggio.common.param8.writeAnyway(ArpeggioCommonParam8::Switch, 1);
    }
    voice.audition.initialize(false);
}

void resendOtherBlocks(JobTools& tools, std::uint16_t part) {
    tools.getMultiModel()->parts.getElement(part)->eq.param8.announceAll();
    if (isProgramChange(tools)) return;
    auto& arpeggio = *tools.getArpeggioModel();
    const Content::ArpeggioScope loading(*tools.getCoreModel());
    if (tools.isStateVoice()) {
        arpeggio.common.param8.announceAll();
        arpeggio.common.param16.announceAll();
    }
    if (tools.isStateVoice() || !tools.getActionStateTool().isStatus(ActionStatus_ReflectMulti)) {
        auto& arpeggioPart = *arpeggio.parts.getElement(part);
        arpeggioPart.param8.announceAll();
        arpeggioPart.param16.announceAll();
    }
}

std::uint32_t initializeSelected(JobTools& tools, std::uint16_t part, std::uint8_t voiceType,
                                 const Selection& selection) {
    const VoiceTransferScope transfer(tools);
    auto& voice = *tools.getVoiceModel(part);
    selection.common ? initializeCommon(tools, part, voiceType) : resendCommon(tools, part);
    for (std::uint16_t i = 0; i < usedElementSum(voice); ++i) {
        const bool isSelected = selection.isElementSelected(i);
        writeWhole(tools, Content::voiceElement, {part, i}, *voice.elements.getElement(i), [&](auto& node) {
            isSelected ? initializeElement(node, selection.waves) : resendElement(node);
        });
    }
    using enum JobTools::PartSettings;
    tools.storeTgBulkVoice(part, selection.common ? OfVoice : Kept);
    selection.common ? initializeOtherBlocks(tools, part) : resendOtherBlocks(tools, part);
    return JOB::Result_Success;
}

// For the user, in voice mode.
std::uint32_t initializeEditedVoice(JobTools& tools, std::uint8_t voiceType, const Selection& selection) {
    if (!tools.isStateVoice()) return JOB::Result_CurrentStateError;
    if (isMultiFrozen(tools)) return JOB::Result_EditCompareModeError;
    {
        const ActionStatusScope loading(tools.getActionStateTool(), ActionStatus_ReflectVoice);
        initializeSelected(tools, 0, voiceType, selection);
        loadWaveforms(tools, 0);
        tools.setVoiceEdited(0, true);
    }
    tools.sendSysExGeneralOperateChangeVoice();
    return JOB::Result_Success;
}

// The voice that is played may have more elements than the mask has bits, those of drums.
Selection selectElements(bool all, bool waves, bool common, std::uint8_t elementMask) {
    const auto isSelected = [=](std::uint16_t i) { return all || (i < 8 && (elementMask >> i & 1) != 0); };
    return {.common = all || common, .isElementSelected = isSelected, .waves = waves};
}

} // namespace

void initializeVoice(JobTools& tools, std::uint16_t part, std::uint8_t voiceType) {
    initializeSelected(tools, part, voiceType, selectElements(true, true, true, 0));
}

std::uint32_t JobVoiceInitNormal::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!m_tools.isStateVoice()) return JOB::Result_CurrentStateError;
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    InitNormalVoice request{};
    readItems(*arg, request);
    return initializeEditedVoice(
        m_tools, NormalVoice, selectElements(request.all, request.waves, request.common, request.elements));
}

std::uint32_t JobVoiceInitNormal::initialize(std::uint16_t part, bool all, bool waves, bool common,
                                             std::uint8_t elementMask) {
    return initializeSelected(m_tools, part, NormalVoice, selectElements(all, waves, common, elementMask));
}

std::uint32_t JobVoiceInitDrum::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    InitDrumVoice request{};
    readItems(*arg, request);
    const auto isSelected = [=](std::uint16_t i) {
        return request.all || (request.oneKey && i == request.key);
    };
    return initializeEditedVoice(
        m_tools, DrumVoice,
        {.common = request.all || request.common, .isElementSelected = isSelected, .waves = request.waves});
}

std::uint32_t JobVoiceInitDrum::initialize(std::uint16_t part, bool all, bool waves, bool common,
                                           std::span<const bool> keys) {
    const auto isSelected = [=](std::uint16_t i) { return all || (i < keys.size() && keys[i]); };
    return initializeSelected(
        m_tools, part, DrumVoice,
        {.common = all || common, .isElementSelected = isSelected, .waves = all || waves});
}

} // namespace CMA
