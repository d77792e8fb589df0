/*
 * Gives the voice of a part its initial values, block by block: common data and effects, elements,
 * then equaliser, arpeggio and audition. Requests read their flags from the argument buffer, have
 * `select` turn them into a Selection and go on through `initializeEditedVoice`, which works on
 * part 0; other callers name a part and reach `initializeBlocks` directly. There, each element and
 * the common data are either initialised or skipped, which keeps their values. The remaining
 * blocks follow the choice made for the common data.
 */
#include "cma/jobs/jobvoiceinit.h"

#include "cma/jobs/modelfreeze.h"
#include "cma/jobs/switchscope.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "syssrv/evtsrv/memoryholder.h"

namespace CMA {

namespace {

constexpr auto NormalVoice = VoiceParameterModel::NormalVoice;
constexpr auto DrumVoice = VoiceParameterModel::DrumVoice;

// Only a byte of exactly 1 counts as set; 2 or 0xFF reads as false. Each call consumes a byte, so
// flags must be read in the order in which the request holds them.
bool readFlag(EvtSrv::MemoryHolder& arg) {
    return arg.read<std::uint8_t>() == 1;
}

} // namespace

void JobVoiceInitBase::initializeVoice(std::uint16_t part, std::uint8_t voiceType) {
    const auto all = [](std::uint16_t) { return true; };
    initializeBlocks(part, voiceType, {.common = true, .isElementSelected = all, .waves = true});
}

std::uint32_t JobVoiceInitBase::initializeBlocks(std::uint16_t part, std::uint8_t voiceType,
                                                 const Selection& selection) {
    // Covers the whole function, so the nodes, the bulk and the other blocks are all handled with
    // the switch on.
    const SwitchScope transfer(*m_tools, &JobTools::changeStatusSendTgiType, true);
    if (selection.common) {
        m_tools->initializeDataToVoiceCommonNode(part, voiceType);
        m_tools->initializeDataToVoiceInsertionNode(part);
    } else {
        // Reverb and chorus are skipped here, but have no counterpart in the branch above:
        // `initializeVoiceOtherBlocks` initialises them, and only in voice mode.
        m_tools->skipDataToVoiceCommonNode(nullptr, part);
        m_tools->skipDataToVoiceInsertionNode(nullptr, part);
        m_tools->skipDataToMultiReverbNode(nullptr, part);
        m_tools->skipDataToMultiChorusNode(nullptr, part);
    }
    // The count comes from the part and not from `voiceType`, and only after the common step. With
    // the common data unselected, the part may still hold a voice of the other type.
    for (std::uint16_t i = 0; i < usedElementSum(part); ++i) {
        if (selection.isElementSelected(i))
            m_tools->initializeDataToVoiceElementNode(part, i, selection.waves);
        else
            m_tools->skipDataToVoiceElementNode(nullptr, part, i);
    }
    m_tools->storeTgBulkVoice(part, false);
    selection.common ? initializeVoiceOtherBlocks(part) : resendVoiceOtherBlocks(part);
    return JOB::Result_Success;
}

// The blocks that a voice brings along.
void JobVoiceInitBase::initializeVoiceOtherBlocks(std::uint16_t part) {
    // Read from the model, so that the arpeggio part is initialised for the type that the part has
    // by now.
    const auto voiceType = getVceModel(part)->getVoiceType();
    if (isStateVoice()) {
        m_tools->initializeDataToMultiReverbNode(part);
        m_tools->initializeDataToMultiChorusNode(part);
        getMltModel()->parts.getElement(part)->eq.initialize(false);
    }
    // A program change leaves the arpeggio alone. The start and finish calls enclose all arpeggio
    // writes and have to stay paired, so nothing may return between them.
    if (!isProgramChange()) {
        auto& arpeggio = *getArpModel();
        m_tools->startDeserializeDataToArpeggio();
        if (isStateVoice()) arpeggio.common.initialize(false);
        if (isArpeggioOfVoice(part)) arpeggio.parts.getElement(part)->initialize(voiceType, false);
        // Has to follow the initialisation of the common block, which would otherwise overwrite
        // the switch.
        if (isStateVoice()) arpeggio.common.param8.write(ArpeggioCommonParam8::Switch, 1, true);
        m_tools->finishDeserializeDataToArpeggio();
    }
    getVceModel(part)->audition.initialize(false);
}

// Changes no value of the models. The equaliser is sent in every mode and even during a program
// change, since it comes before the return.
void JobVoiceInitBase::resendVoiceOtherBlocks(std::uint16_t part) {
    getMltModel()->parts.getElement(part)->eq.param8.resendAll(true);
    if (isProgramChange()) return;
    auto& arpeggio = *getArpModel();
    m_tools->startDeserializeDataToArpeggio();
    if (isStateVoice()) {
        arpeggio.common.param8.resendAll(true);
        arpeggio.common.param16.resendAll(true);
    }
    // Outside voice mode, the part's arpeggio is left out while a whole multi is being reflected.
    if (isStateVoice() || !m_tools->isStatusReflectMultiExecut()) {
        auto& arpeggioPart = *arpeggio.parts.getElement(part);
        arpeggioPart.param8.resendAll(true);
        arpeggioPart.param16.resendAll(true);
    }
    m_tools->finishDeserializeDataToArpeggio();
}

std::uint32_t JobVoiceInitBase::initializeEditedVoice(std::uint8_t voiceType, const Selection& selection) {
    if (isMultiFrozen(*m_tools)) return JOB::Result_EditCompareModeError;
    {
        // The inner block ends this state before the message about the changed voice goes out.
        const SwitchScope reflecting(*m_tools, &JobTools::changeStatusReflectVoiceExecut, true);
        initializeBlocks(0, voiceType, selection);
        reflectWaveformFiles(0);
        m_tools->setEditFlagToVoice(0);
    }
    m_tools->sendSysExGeneralOperateChangeVoice();
    return JOB::Result_Success;
}

std::uint32_t JobVoiceInitNormal::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!isStateVoice()) return JOB::Result_CurrentStateError;
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    // One statement for each byte: as arguments of a single call, the reads could be evaluated in
    // any order.
    const bool all = readFlag(*arg);
    const bool waves = readFlag(*arg);
    const bool common = readFlag(*arg);
    const auto elementMask = arg->read<std::uint8_t>();
    return initializeEditedVoice(NormalVoice, select(all, waves, common, elementMask));
}

// Unlike the request, this checks no mode or frozen multi, sets no edit flag and sends no message.
// That is left to the caller.
std::uint32_t JobVoiceInitNormal::initialize(std::uint16_t part, bool all, bool waves, bool common,
                                             std::uint8_t elementMask) {
    return initializeBlocks(part, NormalVoice, select(all, waves, common, elementMask));
}

JobVoiceInitBase::Selection JobVoiceInitNormal::select(bool all, bool waves, bool common,
                                                       std::uint8_t elementMask) {
    // The voice that is played may have more elements, those of drums.
    const auto isSelected = [=](std::uint16_t i) { return all || (i < 8 && (elementMask >> i & 1) != 0); };
    // A mask of 0x05 selects elements 0 and 2. From element 8 on only `all` selects, and the bound
    // also keeps the shift within the width of an int. `waves` isn't implied by `all` here.
    return {.common = all || common, .isElementSelected = isSelected, .waves = waves};
}

std::uint32_t JobVoiceInitDrum::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    if (!isStateVoice()) return JOB::Result_CurrentStateError;
    const bool all = readFlag(*arg);
    const bool waves = readFlag(*arg);
    const bool common = readFlag(*arg);
    const bool oneKey = readFlag(*arg);
    const auto key = arg->read<std::uint8_t>();
    return initializeEditedVoice(DrumVoice, select(all, waves, common, oneKey, key));
}

std::uint32_t JobVoiceInitDrum::initialize(std::uint16_t part, bool all, bool waves, bool common, bool oneKey,
                                           std::uint8_t key) {
    return initializeBlocks(part, DrumVoice, select(all, waves, common, oneKey, key));
}

JobVoiceInitBase::Selection JobVoiceInitDrum::select(bool all, bool waves, bool common, bool oneKey,
                                                     std::uint8_t key) {
    // Captured by value, because the function outlives this call. With `oneKey` and key 12 only
    // element 12 is selected; without `oneKey` the key has no effect.
    const auto isSelected = [=](std::uint16_t i) { return all || (oneKey && i == key); };
    return {.common = all || common, .isElementSelected = isSelected, .waves = waves};
}

std::uint32_t JobVoiceInitDrum::initialize(std::uint16_t part, bool all, bool waves, bool common,
                                           std::span<const bool> keys) {
    // The span still refers to the caller's array, which is enough as the selection is used up
    // within this call. Keys past its end count as unselected.
    const auto isSelected = [=](std::uint16_t i) { return all || (i < keys.size() && keys[i]); };
    return initializeBlocks(
        part, DrumVoice, {.common = all || common, .isElementSelected = isSelected, .waves = all || waves});
}

} // namespace CMA
