/*
 * Writes an edited voice to the stored contents. One request takes the voice of part 0 and then
 * selects the stored program; the other takes any part of a multi and accepts only certain banks.
 * Both check the target first and then share `storeVoiceFile`, where `prepareVoice` is the point
 * at which the second one puts the part's settings into the voice. Edit flags, messages and
 * selection are touched only after the store has succeeded.
 */
#include "cma/jobs/jobvoicestore.h"

#include "cma/assistant/groupidmanagementtool.h"
#include "cma/jobs/storedcontent.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

std::uint32_t JobVoiceStore::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto msb = arg->read<std::uint8_t>();
    const auto lsb = arg->read<std::uint8_t>();
    const auto program = arg->read<std::uint8_t>();
    const bool keepProgramChange = arg->read<std::uint8_t>() != 0;
    if (!ProgramBanks::ofVoices(false).contains({msb, lsb}, program)) return JOB::Result_ArgumentError;

    const auto result = storeVoiceFile(JobTools::getVoiceContentNumber(msb, lsb, program), 0);
    // A failed store leaves the edit flag and the selected program as they were.
    if (result != JOB::Result_Success) return result;
    m_tools->clearEditFlagToVoice(0);
    m_tools->sendSysExGeneralOperateStoreInformationMessage(0, lsb, program);
    setCurrentVoiceContentNumber(0, msb, lsb, program, keepProgramChange);
    return result;
}

// Each step runs only if the one before succeeded, so no waveforms are recorded for a voice that
// wasn't written or named.
std::uint32_t JobVoiceStore::storeVoiceFile(std::uint32_t contentNumber, std::uint16_t part) {
    // `prepareVoice` may change the edited voice, so it waits until `writeContent` asks for the
    // data, and it has to come before the voice is written out.
    const auto write = [&](ContSrv::Data& content) {
        prepareVoice(part);
        writeVoice(content, part);
    };
    auto result = writeContent(*m_tools, ContSrv::ContType_Voice, contentNumber, write);
    if (result == JOB::Result_Success)
        result = m_tools->setVoiceContentName(contentNumber, part, nullptr, 0, 0, 0, 0);
    if (result == JOB::Result_Success) setRelatedUserWaveforms(contentNumber, part);
    return result;
}

// Outside voice mode, a voice has no effects of its own. It gets those of the voice that the selected part
// has loaded.
void JobVoiceStore::writeVoice(ContSrv::Data& content, std::uint16_t part) {
    if (isStateVoice()) return escapeVoiceData(&content, part);
    // The selected part needn't be the stored one: if part 3 is stored while part 0 is selected,
    // the effects come from the voice whose number part 0 has.
    const auto selectedPart = getAddModel()->common.param8.value(ADD::CommonParam8::CurrentSelectPart);
    ContSrv::Data loadedVoice;
    getVoiceData(getCurrentVoiceContentNumber(selectedPart), loadedVoice, true);
    escapeVoiceData(&content, part, &loadedVoice);
}

// Collects the waveform numbers of the elements that play from the user's bank. A waveform used by
// two elements is listed twice, and an empty list is passed on as well.
void JobVoiceStore::setRelatedUserWaveforms(std::uint32_t contentNumber, std::uint16_t part) {
    auto& voice = *getVceModel(part);
    std::vector<std::uint32_t> waveforms;
    for (std::uint16_t i = 0; i < usedElementSum(part); ++i) {
        auto& element = *voice.elements.getElement(i);
        if (element.param8.value(VoiceElementParam8::WaveSelect) == Bank_User)
            waveforms.push_back(element.param16.value(0));
    }
    m_tools->setRelatedWaveformFile(contentNumber, waveforms);
}

std::uint32_t JobMixVoiceStore::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    // The part takes two bytes, the others one each.
    const auto part = arg->read<std::uint16_t>();
    const auto msb = arg->read<std::uint8_t>();
    const auto lsb = arg->read<std::uint8_t>();
    const auto program = arg->read<std::uint8_t>();
    const auto banks = ProgramBanks::ofVoices(true);
    if (!banks.contains({msb, lsb}, program)) return JOB::Result_ArgumentError;

    const auto contentNumber = JobTools::getVoiceContentNumber(msb, lsb, program);
    // `checkTarget` compares the index with fixed positions, which hold for this list of banks,
    // the one made with `true`. Afterwards the part isn't switched to the stored program, unlike
    // in voice mode.
    auto result = checkTarget(contentNumber, banks.indexOf({msb, lsb}), getVceModel(part)->getVoiceType());
    if (result == JOB::Result_Success) result = storeVoiceFile(contentNumber, part);
    if (result != JOB::Result_Success) return result;
    m_tools->clearEditFlagToVoice(part);
    markOtherParts(contentNumber, part);
    m_tools->sendSysExGeneralOperateStoreInformationMessage(static_cast<std::uint8_t>(part), lsb, program);
    return result;
}

// Only the user's banks take voices, each of one type. A new mixing voice needs room.
std::uint32_t JobMixVoiceStore::checkTarget(std::uint32_t contentNumber, std::uint16_t bankIndex,
                                            std::uint8_t voiceType) {
    // Positions in the list of banks, not bank select values.
    constexpr std::uint16_t FirstUserBank = 8;
    constexpr std::uint16_t LastUserBank = 11;
    constexpr std::uint16_t UserDrumBank = 13;
    constexpr std::uint16_t MixingVoiceBank = 16;
    const bool isMixingVoice = bankIndex == MixingVoiceBank;
    const bool isNormalBank = isMixingVoice || (bankIndex >= FirstUserBank && bankIndex <= LastUserBank);
    // A drum voice fits bank 13 alone. Other voices fit 8 to 11 and 16, so a normal voice is
    // refused at 12 and 13, and a drum voice at 16.
    const bool isRightBank =
        voiceType == VoiceParameterModel::DrumVoice ? bankIndex == UserDrumBank : isNormalBank;
    if (!isRightBank) return JOB::Result_ArgumentError;
    // A mixing voice that already exists is replaced and needs no further room. The user's other
    // banks aren't checked for space here.
    if (!isMixingVoice || m_tools->checkPresenceOfMixVoiceContent(contentNumber) == JOB::Result_Success)
        return JOB::Result_Success;
    return m_tools->checkMixingVoiceStoreSpace(true);
}

// Works on the part's voice itself, not on a copy, so that writing it out afterwards includes the
// part's settings. The scope applies the group to all these changes.
void JobMixVoiceStore::prepareVoice(std::uint16_t part) {
    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_MixVoice);
    if (getVceModel(part)->getVoiceType() == VoiceParameterModel::DrumVoice)
        m_tools->copyPartParamWithDrumVoiceStore(part);
    else
        m_tools->copyPartParamWithNormalVoiceStore(part);
}

// They play the voice as it was before.
void JobMixVoiceStore::markOtherParts(std::uint32_t contentNumber, std::uint16_t storedPart) {
    using EditState = AdditionalParameterModel::EditStateParam8;
    for (std::uint16_t part = 0; part < AdditionalParameterModel::PartSum; ++part) {
        auto& state = getAddModel()->parts.getElement(part)->param8;
        // If parts 2 and 5 have the same number and part 2 is stored, part 5 becomes edited. A
        // part in any other state than unedited keeps it, and the stored part, whose flag has just
        // been cleared, is passed over.
        if (part != storedPart && getCurrentVoiceContentNumber(part) == contentNumber &&
            state.value(EditState::ModeEditCompare) == EditState::Unedited)
            state.write(EditState::ModeEditCompare, EditState::Edited);
    }
}

} // namespace CMA
