#include "cma/jobs/voices.h"

#include "cma/jobs/storedcontent.h"
#include "cma/jobs/voiceinit.h"
#include "cma/jobtools/contentdata.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/generalstatemanagementtool.h"
#include "cma/models/groupidmanagementtool.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/updaters/sendmessagetools.h"
#include "contsrv/waveformdata.h"
#include "contsrv/work.h"

#include <algorithm>
#include <span>

namespace CMA {

namespace {

using ContSrv::Data;

// Null in a mode that has no voices.
ModelParams<std::uint8_t>* selectionOf(JobTools& tools, std::uint16_t part) {
    if (tools.isStateVoice()) return &tools.getAdditionalModel()->voice.param8;
    const bool hasParts = tools.isStatePerformance() || tools.isStateMulti() || tools.isStateDemo();
    return hasParts ? &tools.getMultiModel()->parts.getElement(part)->voice : nullptr;
}

std::uint16_t numberElement(JobTools& tools) {
    return tools.isStateVoice() ? ProgramSelector::CurrentNumber : ProgramSelector::ProgramNumber;
}

std::uint8_t typeOf(std::uint32_t contentNumber) {
    const BankSelect bank{static_cast<std::uint8_t>(contentNumber >> 16),
                          static_cast<std::uint8_t>(contentNumber >> 8)};
    return isDrumVoiceBank(bank) ? VoiceParameterModel::DrumVoice : VoiceParameterModel::NormalVoice;
}

// False when there is no such voice, or only a part of one.
bool readWholeVoice(JobTools& tools, std::uint32_t contentNumber, Data& out) {
    const bool isWhole = readContent(tools, ContSrv::ContType_Voice, contentNumber, out) &&
                         Content::findInVoice(out, Content::arpeggioPart);
    out.rewind();
    return isWhole;
}

// Neither parameter gets another value than the one that it has: being written is what it tells.
void announce(JobTools& tools, std::uint16_t part, std::uint16_t element) {
    auto& block = tools.getAdditionalModel()->parts.getElement(part)->param8;
    block.writeAnyway(element, block.value(element));
}

void switchOff(JobTools& tools, std::uint16_t part) {
    constexpr std::uint8_t Reset = 1;
    if (tools.getSystemModel()->system.param8.value(SystemParam8::ControllerReset) == Reset)
        tools.turnoffAssignableFuncSwitch(part);
    tools.turnoffVoiceMuteSoloSwitch(part);
}

// The count, and the elements that there is room for.
void loadElements(JobTools& tools, std::uint16_t part, Data& data) {
    std::uint32_t count = 0;
    data.read(&count);
    for (std::uint32_t i = 0; i < count && !data.isEnd(); ++i)
        Content::load(tools, data, Content::voiceElement, {part, i});
}

void loadArpeggio(JobTools& tools, std::uint16_t part, Data& data) {
    if (isProgramChange(tools)) {
        Content::takeRecord(data);
        Content::takeRecord(data);
        return;
    }
    const Content::ArpeggioScope loading(*tools.getCoreModel());
    const auto loadIf = [&](bool isOfVoice, const Content::Record& record) {
        isOfVoice ? Content::load(tools, data, record, {part}) : void(Content::takeRecord(data));
    };
    loadIf(tools.isStateVoice(), Content::arpeggioCommon);
    loadIf(isArpeggioOfVoice(tools, part), Content::arpeggioPart);
}

// The effects come behind the voice, whatever their place in the data is.
void loadRecords(JobTools& tools, std::uint16_t part, Data& data) {
    const VoiceTransferScope transfer(tools);
    const auto load = [&](const Content::Record& record) { Content::load(tools, data, record, {part}); };
    load(Content::voiceCommon);
    load(Content::voiceInsertion);
    const auto systemEffects = data.tell();
    Content::takeRecord(data);
    Content::takeRecord(data);
    loadElements(tools, part, data);
    tools.storeTgBulkVoice(part);

    const auto partEq = data.tell();
    if (tools.isStateVoice()) {
        data.seek(systemEffects, 0);
        load(Content::reverb);
        load(Content::chorus);
        data.seek(partEq, 0);
        load(Content::partEq);
    } else {
        Content::takeRecord(data);
    }
    loadArpeggio(tools, part, data);
    // Voices from before there were audition phrases end in front of theirs.
    if (data.isEnd())
        tools.getVoiceModel(part)->audition.initialize(true);
    else
        load(Content::voiceAudition);
}

bool hasUserWaveform(JobTools& tools, std::uint16_t waveform) {
    auto file = tools.getWork()->openWaveformFile(waveform, ContSrv::OpenMode_Read);
    if (!file) return false;
    auto data = file->openWaveformData();
    const bool isThere = data != nullptr;
    file->closeWaveformData(std::move(data));
    tools.getWork()->closeWaveformFile(std::move(file));
    return isThere;
}

// The model has room for one element, and says whose it is.
void clearKeybanks(JobTools& tools, std::uint16_t part, std::uint16_t element) {
    enum Common : std::uint16_t { KeybankTotalCount, PitchOffsetTableNumber };
    auto& waveform = *tools.getCoreModel()->getWaveformModel();
    waveform.setCurrentPart(part);
    waveform.setCurrentElement(element);
    waveform.setCurrentKeybank(0);
    auto& common = waveform.parts.getElement(0)->elements.getElement(0)->common.param16;
    common.write(KeybankTotalCount, 0);
    common.write(PitchOffsetTableNumber, 0);
}

} // namespace

ProgramSelection currentVoice(JobTools& tools, std::uint16_t part) {
    auto* selection = selectionOf(tools, part);
    if (!selection) return {};
    return {selection->value(ProgramSelector::Msb), selection->value(ProgramSelector::Lsb),
            selection->value(numberElement(tools))};
}

std::uint32_t contentNumberOf(const ProgramSelection& voice) {
    return JobTools::getVoiceContentNumber(voice.msb, voice.lsb, voice.program);
}

std::uint32_t selectVoice(JobTools& tools, std::uint16_t part, const ProgramSelection& voice, bool load) {
    if (!ProgramBanks::ofVoices(tools.isStateMulti()).contains({voice.msb, voice.lsb}, voice.program))
        return JOB::Result_ArgumentError;
    auto& models = *tools.getCoreModel();
    if (!load) models.enableProgramChange(false);
    if (auto* selection = selectionOf(tools, part)) {
        const bool force = tools.isStateVoice();
        selection->write(ProgramSelector::Msb, voice.msb, force);
        selection->write(ProgramSelector::Lsb, voice.lsb, force);
        selection->write(numberElement(tools), voice.program, force);
    }
    if (!load) models.enableProgramChange(true);
    return JOB::Result_Success;
}

void loadVoice(JobTools& tools, std::uint16_t part, std::uint32_t contentNumber, LoadFor purpose) {
    {
        const GroupIdScope scope(tools.getGroupIdTool(), GroupId_Mirror);
        announce(tools, part, ADD::PartParam8::ProgramChangeBegins);
        if (purpose != LoadFor::Return) switchOff(tools, part);
    }
    {
        const ActionStatusScope loading(tools.getActionStateTool(), ActionStatus_ReflectVoice);
        Data content;
        if (readWholeVoice(tools, contentNumber, content))
            loadRecords(tools, part, content);
        else
            initializeVoice(tools, part, typeOf(contentNumber));
        loadWaveforms(tools, part);
        if (purpose != LoadFor::Trial) tools.setVoiceEdited(part, false);
    }
    announce(tools, part, ADD::PartParam8::ProgramChangeFinish);
}

void loadCurrentVoice(JobTools& tools, std::uint16_t part, LoadFor purpose) {
    loadVoice(tools, part, contentNumberOf(currentVoice(tools, part)), purpose);
}

// It has no effects and no arpeggio.
std::uint32_t loadClickVoice(JobTools& tools, std::uint32_t contentNumber) {
    constexpr auto part = VoiceParameterModel::MetronomePart;
    Data content;
    if (!readContent(tools, ContSrv::ContType_Voice, contentNumber, content))
        return JOB::Result_OpenContentsError;
    const ActionStatusScope loading(tools.getActionStateTool(), ActionStatus_ReflectVoice);
    {
        const VoiceTransferScope transfer(tools);
        Content::load(tools, content, Content::voiceCommon, {part});
        for (int i = 0; i < 3; ++i) Content::takeRecord(content); // insertion, reverb and chorus
        loadElements(tools, part, content);
        tools.storeTgBulkVoice(part);
    }
    loadWaveforms(tools, part);
    return JOB::Result_Success;
}

std::uint32_t loadClickVoice(JobTools& tools) {
    const auto clickType = tools.getSystemModel()->sequencer.param8.value(SequencerParam8::ClickType);
    return loadClickVoice(tools, contentNumberOf({clickVoiceBank.msb, clickVoiceBank.lsb, clickType}));
}

Data keepVoice(JobTools& tools, std::uint16_t part, Data* otherVoice) {
    Data out;
    auto& models = *tools.getCoreModel();
    const bool hasEffects = tools.isStateVoice();
    const bool hasArpeggio = !isProgramChange(tools);
    const auto write = [&](const Content::Record& record, std::uint32_t index) {
        Content::write(out, models, record, {part, index});
    };
    const auto writeIf = [&](bool isOfVoice, const Content::Record& record) {
        const Content::Place place{part};
        if (isOfVoice) return Content::write(out, models, record, place);
        if (!otherVoice || !Content::findInVoice(*otherVoice, record))
            return Content::writeEmptyNode(out, *record.node(models, place));
        const auto other = Content::takeRecord(*otherVoice);
        const auto size = static_cast<std::uint32_t>(other.size());
        out.write(size);
        out.write(reinterpret_cast<const std::uint8_t*>(other.data()), size);
    };

    write(Content::voiceCommon, part);
    write(Content::voiceInsertion, part);
    writeIf(hasEffects, Content::reverb);
    writeIf(hasEffects, Content::chorus);
    const std::uint32_t elementSum = usedElementSum(*tools.getVoiceModel(part));
    out.write(elementSum);
    for (std::uint32_t i = 0; i < elementSum; ++i) write(Content::voiceElement, i);
    writeIf(hasEffects, Content::partEq);
    writeIf(hasEffects && hasArpeggio, Content::arpeggioCommon);
    writeIf(hasArpeggio, Content::arpeggioPart);
    write(Content::voiceAudition, part);
    out.rewind();
    return out;
}

void restoreVoice(JobTools& tools, std::uint16_t part, Data data) {
    const ActionStatusScope loading(tools.getActionStateTool(), ActionStatus_ReflectVoice);
    const GroupIdScope scope(tools.getGroupIdTool(), GroupId_Mirror);
    loadRecords(tools, part, data);
    loadWaveforms(tools, part);
}

Data readStoredVoice(JobTools& tools, std::uint32_t contentNumber) {
    Data stored;
    if (readWholeVoice(tools, contentNumber, stored)) return stored;
    const auto models = tools.createTemporaryModel();
    models->initializeVoice(0, typeOf(contentNumber));
    models->initializeMulti(StmcSrv::StateTyp_GeneralVoice);
    models->initializeArpeggio(0, VoiceParameterModel::NormalVoice);
    Data initial;
    (void)Content::writeVoice(*models, initial, 0);
    return initial;
}

bool isVoiceStored(JobTools& tools, std::uint16_t part) {
    Data stored = readStoredVoice(tools, contentNumberOf(currentVoice(tools, part)));
    Data edited = keepVoice(tools, part, &stored);
    const auto soundOf = [](Data& voice) {
        const bool isWhole = Content::findInVoice(voice, Content::partEq);
        return std::span(voice.getData(), isWhole ? static_cast<std::size_t>(voice.tell()) : 0);
    };
    return std::ranges::equal(soundOf(edited), soundOf(stored));
}

std::uint16_t usedElementSum(VoiceParameterModel& voice) {
    const std::uint16_t used = voice.common.param8.value(VoiceCommonParam8::NumberOfElement);
    return std::min(used, voice.getElementSum());
}

bool isProgramChange(JobTools& tools) {
    return tools.getGroupIdTool().isGroupId(GroupId_Program);
}

bool isArpeggioOfVoice(JobTools& tools, std::uint16_t part) {
    if (tools.isStateVoice()) return true;
    auto& block = tools.getMultiModel()->parts.getElement(part)->param8;
    return !tools.getActionStateTool().isStatus(ActionStatus_ReflectMulti) &&
           block.value(MultiPartParam8::VoiceToArpTypeSwitch) == 1;
}

void loadWaveform(JobTools& tools, std::uint16_t part, std::uint16_t element, std::uint16_t waveform,
                  std::uint8_t bank) {
    if (bank == WaveBank_Preset) tools.getSendMessageTools()->storeTgPresetWaveform(part, element, waveform);
    if (bank == WaveBank_User && !hasUserWaveform(tools, waveform)) clearKeybanks(tools, part, element);
}

void loadWaveforms(JobTools& tools, std::uint16_t part) {
    auto& voice = *tools.getVoiceModel(part);
    for (std::uint16_t i = 0; i < usedElementSum(voice); ++i) {
        auto& element = *voice.elements.getElement(i);
        loadWaveform(tools, part, i, element.param16.value(VoiceElementParam16::WaveNumber),
                     element.param8.value(VoiceElementParam8::WaveSelect));
    }
}

void reloadUserWaveforms(JobTools& tools) {
    for (std::uint16_t part = 0; part < tools.getGeneralStateTool().partSum(); ++part) {
        auto& voice = *tools.getVoiceModel(part);
        const auto elementSum = voice.getElementSumOf(voice.getVoiceType());
        for (std::uint16_t i = 0; i < elementSum; ++i) {
            auto& element = *voice.elements.getElement(i);
            if (element.param8.value(VoiceElementParam8::WaveSelect) == WaveBank_User)
                loadWaveform(tools, part, i, element.param16.value(VoiceElementParam16::WaveNumber),
                             WaveBank_User);
        }
    }
}

} // namespace CMA
