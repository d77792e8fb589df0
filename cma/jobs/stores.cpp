#include "cma/jobs/stores.h"

#include "cma/jobs/storedcontent.h"
#include "cma/jobs/switchedoff.h"
#include "cma/jobs/transfers.h"
#include "cma/jobs/voices.h"
#include "cma/updaters/sendmessagetools.h"
#include "contsrv/results.h"
#include "contsrv/work.h"

#include <utility>

namespace CMA {

namespace {

using EditState = AdditionalParameterModel::EditStateParam8;

// The user's waveforms that the voice plays go along with it.
void setRelatedWaveforms(JobTools& tools, std::uint32_t number, VoiceParameterModel& voice) {
    std::vector<std::uint32_t> waveforms;
    for (std::uint16_t i = 0; i < usedElementSum(voice); ++i) {
        auto& element = *voice.elements.getElement(i);
        if (element.param8.value(VoiceElementParam8::WaveSelect) == WaveBank_User)
            waveforms.push_back(element.param16.value(VoiceElementParam16::WaveNumber));
    }
    tools.getWork()->setRelatedWaveformFiles(number, waveforms, true);
}

// Outside voice mode, a voice has no effects of its own. It gets those of the voice that the selected part
// has loaded.
ContSrv::Data contentOf(JobTools& tools, std::uint16_t part) {
    if (tools.isStateVoice()) return keepVoice(tools, part);
    const auto selectedPart =
        tools.getAdditionalModel()->common.param8.value(ADD::CommonParam8::CurrentSelectPart);
    auto loadedVoice = readStoredVoice(tools, contentNumberOf(currentVoice(tools, selectedPart)));
    return keepVoice(tools, part, &loadedVoice);
}

// `prepare` runs once the voice can be stored.
template <typename Prepare>
std::uint32_t storeVoiceOfPart(JobTools& tools, std::uint16_t part, std::uint32_t number, Prepare prepare) {
    const auto result = writeContent(tools, ContSrv::ContType_Voice, number, [&](ContSrv::Data& content) {
        prepare();
        content = contentOf(tools, part);
    });
    if (result != JOB::Result_Success) return result;
    auto& voice = *tools.getVoiceModel(part);
    tools.setVoiceContentName(number, voice);
    setRelatedWaveforms(tools, number, voice);
    tools.setVoiceEdited(part, false);
    return result;
}

// Only the user's banks take voices, each of one type. A new mixing voice needs room.
std::uint32_t checkPlace(JobTools& tools, std::uint32_t number, std::uint16_t bankIndex,
                         std::uint8_t voiceType) {
    constexpr std::uint16_t FirstUserBank = 8;
    constexpr std::uint16_t LastUserBank = 11;
    constexpr std::uint16_t UserDrumBank = 13;
    constexpr std::uint16_t MixingVoiceBank = 16;
    const bool isMixingVoice = bankIndex == MixingVoiceBank;
    const bool isNormalBank = isMixingVoice || (bankIndex >= FirstUserBank && bankIndex <= LastUserBank);
    const bool isRightBank =
        voiceType == VoiceParameterModel::DrumVoice ? bankIndex == UserDrumBank : isNormalBank;
    if (!isRightBank) return JOB::Result_ArgumentError;
    if (!isMixingVoice) return JOB::Result_Success;
    ContSrv::_ContentInfo info;
    const auto found = tools.getWork()->getContentInformation(ContSrv::ContType_Voice, number, info);
    return found == ContSrv::ContRes_Success ? JOB::Result_Success : tools.checkMixingVoiceStoreSpace(true);
}

void sendStoredVoice(JobTools& tools, std::uint16_t part, const ProgramSelection& voice) {
    tools.sendStore(&SendMessageTools::sendSysExGeneralOperateStoreInformationMessage,
                    static_cast<std::uint8_t>(part), voice.lsb, voice.program);
}

// Other parts with that voice play it as it was before.
void markOtherParts(JobTools& tools, std::uint32_t number, std::uint16_t storedPart) {
    for (std::uint16_t part = 0; part < AdditionalParameterModel::PartSum; ++part) {
        auto& state = tools.getAdditionalModel()->parts.getElement(part)->param8;
        if (part != storedPart && contentNumberOf(currentVoice(tools, part)) == number &&
            state.value(EditState::ModeEditCompare) == EditState::Unedited)
            state.write(EditState::ModeEditCompare, EditState::Edited);
    }
}

} // namespace

std::uint32_t storeEditedVoice(JobTools& tools, const StoreVoice& place) {
    const ProgramSelection voice{place.msb, place.lsb, place.program};
    if (!ProgramBanks::ofVoices(false).contains({voice.msb, voice.lsb}, voice.program))
        return JOB::Result_ArgumentError;
    const auto result = storeVoiceOfPart(tools, 0, contentNumberOf(voice), [] {});
    if (result != JOB::Result_Success) return result;
    sendStoredVoice(tools, 0, voice);
    selectVoice(tools, 0, voice, place.isLoaded);
    return result;
}

std::uint32_t storeEditedMixVoice(JobTools& tools, const StoreMixVoice& place) {
    const auto banks = ProgramBanks::ofVoices(true);
    const BankSelect bank{place.msb, place.lsb};
    if (!banks.contains(bank, place.program)) return JOB::Result_ArgumentError;

    const ProgramSelection voice{place.msb, place.lsb, place.program};
    const auto number = contentNumberOf(voice);
    const auto voiceType = tools.getVoiceModel(place.part)->getVoiceType();
    auto result = checkPlace(tools, number, banks.indexOf(bank), voiceType);
    if (result != JOB::Result_Success) return result;
    result = storeVoiceOfPart(tools, place.part, number, [&] {
        const GroupIdScope scope(tools.getGroupIdTool(), GroupId_MixVoice);
        tools.copyPartParamToVoice(place.part, voiceType);
    });
    if (result != JOB::Result_Success) return result;
    markOtherParts(tools, number, place.part);
    sendStoredVoice(tools, place.part, voice);
    return result;
}

std::uint32_t storeEditedPerformance(JobTools& tools, const StorePerf& place) {
    if (!ProgramBanks::ofPerformances().contains({place.msb, place.lsb}, place.number))
        return JOB::Result_ArgumentError;
    const auto result = storeMulti(tools, *tools.getCoreModel(), ContSrv::ContType_Performance,
                                   JobTools::getPerfContentNumber(place.msb, place.lsb, place.number),
                                   MultiParameterModel::PerformancePartSum);
    if (result != JOB::Result_Success) return result;
    auto& selection = tools.getAdditionalModel()->performance.param8;
    tools.setMultiEdited(false);
    selection.writeAnyway(ProgramSelector::Msb, place.msb);
    selection.writeAnyway(ProgramSelector::Lsb, place.lsb);
    selection.writeAnyway(ProgramSelector::CurrentNumber, place.number);
    if (place.isSelected) selection.writeAnyway(ProgramSelector::ProgramNumber, place.number);
    return result;
}

std::uint32_t storeEditedMaster(JobTools& tools, const StoreMaster& place) {
    const auto result = storeMaster(tools, *tools.getCoreModel(), place.number);
    if (result != JOB::Result_Success) return result;
    auto& selection = tools.getAdditionalModel()->master.param8;
    tools.setMasterEdited(false);
    selection.writeAnyway(ADD::MasterParam8::CurrentNumber, place.number);
    if (place.isSelected) selection.writeAnyway(ADD::MasterParam8::ProgramNumber, place.number);
    return result;
}

std::uint32_t storeEditedRemote(JobTools& tools, const StoreRemote& place) {
    const auto result = storeRemote(tools, *tools.getCoreModel(), place.number);
    if (result != JOB::Result_Success) return result;
    auto& selection = tools.getAdditionalModel()->remote.param8;
    if (place.isCurrent) selection.writeAnyway(ADD::RemoteParam8::CurrentTemplateStore, place.number);
    {
        const SwitchedOff silent(*tools.getCoreModel(), &CoreModel::enableRemoteChange);
        selection.write(ADD::RemoteParam8::ControlTemplateNumber, place.number);
    }
    tools.setRemoteEdited(false);
    return result;
}

std::uint32_t MultiStore::store(const StoreMix& place, EvtSrv::MemoryHolder* reply) {
    m_place = place;
    const auto result = writeMulti(place);
    if (reply) reply->write(result);
    if (result != JOB::Result_Success) {
        m_place.number = NoNumber;
        return result;
    }
    m_tools.getWork()->checkCopyVoiceInMultiStore();
    return JOB::Result_Void;
}

std::uint32_t MultiStore::writeMulti(const StoreMix& place) {
    const std::uint32_t current =
        m_tools.getAdditionalModel()->multi.param8.value(ADD::MultiParam8::CurrentNumber);
    const auto result = storeMulti(m_tools, *m_tools.getCoreModel(), ContSrv::ContType_Multi, place.number,
                                   m_tools.getMultiModel()->getPartSum());
    if (result != JOB::Result_Success || !place.copyMixingVoices || current == place.number) return result;
    const auto copied =
        m_tools.copyMixingVoiceAll(ContSrv::ContType_Multi, current, ContSrv::ContType_Multi, place.number);
    return copied == JOB::Result_DoNothing ? JOB::Result_Success : copied;
}

void MultiStore::complete() {
    const auto number = std::exchange(m_place.number, NoNumber);
    if (number == NoNumber) return;
    auto& additional = *m_tools.getAdditionalModel();
    m_tools.setMultiEdited(false);
    additional.dialogResult.param8.writeAnyway(ADD::DialogResultParam8::Execute, 1);
    additional.flush(0);
    if (m_place.notice == StoreMix::TellInstrument)
        m_tools.sendStore(&SendMessageTools::sendSysExGeneralOperateStoreMultiNumber, number);
    additional.multi.param8.writeAnyway(ADD::MultiParam8::CurrentNumber, number);
    if (m_place.isSelected) additional.multi.param8.writeAnyway(ADD::MultiParam8::ProgramNumber, number);
}

} // namespace CMA
