/*
 * Stores the live program as a multi or as a performance, and makes the stored one current once
 * that has worked. The multi takes two steps: execEvent notes the request and stores, and
 * completeMixStore, which acts only while a number is noted, clears the edit mark and writes the
 * numbers. The performance does it all in one call, after checking its bank and number.
 */
#include "cma/jobs/multistore.h"

#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "syssrv/evtsrv/memoryholder.h"

#include <utility>

namespace CMA {

std::uint32_t JobMixStore::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    constexpr std::uint8_t Notify = 2;
    // The members are set before the store, as completeMixStore reads them and may run before this
    // returns.
    m_number = arg->read<std::uint8_t>();
    const bool copyMixingVoices = arg->read<std::uint8_t>() != 0;
    m_select = arg->read<std::uint8_t>() != 0;
    m_notify = arg->read<std::uint8_t>() == Notify;
    const auto result = storeMulti(copyMixingVoices);
    if (ret) ret->write(result);
    if (result != JOB::Result_Success) {
        // With no number noted, a later completion does nothing, so the selection and the edit
        // mark stay.
        m_number = NoNumber;
        return result;
    }
    m_tools->checkCopyVoiceInMultiStore();
    return JOB::Result_Void;
}

std::uint32_t JobMixStore::storeMulti(bool copyMixingVoices) {
    // Read before the store, as completion overwrites it. With 5 current and 9 as the number, the
    // mixing voices go from 5 to 9; with 9 and 9 they are in place already.
    const std::uint32_t current = getAddModel()->multi.param8.value(ADD::MultiParam8::CurrentNumber);
    auto result = m_tools->storeMultiFromTemporaryModel(m_tools->getCoreModel(), ContSrv::ContType_Multi,
                                                        m_number, getMltModel()->getPartSum());
    if (result != JOB::Result_Success || !copyMixingVoices || current == m_number) return result;
    result = m_tools->copyMixingVoiceAll(ContSrv::ContType_Multi, current, ContSrv::ContType_Multi, m_number);
    // Having no mixing voices to copy is no failure.
    return result == JOB::Result_DoNothing ? JOB::Result_Success : result;
}

void JobMixStore::completeMixStore() {
    if (m_number == NoNumber) return;
    // The number is taken out first, so that one store is completed only once.
    const auto number = std::exchange(m_number, NoNumber);
    auto& additional = *getAddModel();
    m_tools->clearEditFlagToMulti();
    additional.dialogResult.param8.write(ADD::DialogResultParam8::Execute, 1, true);
    additional.flush(0);
    if (m_notify) m_tools->sendSysExGeneralOperateStoreMultiNumber(number);
    additional.multi.param8.write(ADD::MultiParam8::CurrentNumber, number, true);
    if (m_select) additional.multi.param8.write(ADD::MultiParam8::ProgramNumber, number, true);
}

std::uint32_t JobPerformanceStore::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!isStatePerformance()) return JOB::Result_CurrentStateError;
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto msb = arg->read<std::uint8_t>();
    const auto lsb = arg->read<std::uint8_t>();
    const auto number = arg->read<std::uint8_t>();
    const bool select = arg->read<std::uint8_t>() != 0;
    // Checked before the store, so that an unknown bank or number never becomes a content number.
    if (!ProgramBanks::ofPerformances().contains({msb, lsb}, number)) return JOB::Result_ArgumentError;

    const auto result = m_tools->storeMultiFromTemporaryModel(
        m_tools->getCoreModel(), ContSrv::ContType_Performance,
        JobTools::getPerfContentNumber(msb, lsb, number), MultiParameterModel::PerformancePartSum);
    if (result != JOB::Result_Success) return result;
    auto& selection = getAddModel()->performance.param8;
    m_tools->clearEditFlagToMulti();
    selection.write(ProgramSelector::Msb, msb, true);
    selection.write(ProgramSelector::Lsb, lsb, true);
    selection.write(ProgramSelector::CurrentNumber, number, true);
    if (select) selection.write(ProgramSelector::ProgramNumber, number, true);
    return result;
}

} // namespace CMA
