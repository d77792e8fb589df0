#include "cma/client/clientinterface.h"
#include "cma/jobs/eventtypes.h"
#include "cma/models/coremodel.h"
#include "cma/tables/bankselect.h"
#include "cma/tables/elements.h"
#include "contsrv/contenttypes.h"

#include <span>

namespace CMA {

namespace {

constexpr std::uint8_t Run = 1;
constexpr std::uint8_t End = 2; // or recall
constexpr std::uint8_t Begin = 3;

constexpr std::uint8_t Yes = 1;
constexpr std::uint8_t No = 0;

constexpr bool Answered = true;
constexpr bool Unanswered = false;

constexpr std::uint8_t All8 = 0xFF;
constexpr std::uint16_t All16 = 0xFFFF;

constexpr std::span<const BankSelect> voiceBanks(voiceBankSelTable, 16);
constexpr std::span<const BankSelect> voiceBanksOfMultis(voiceBankSelTable);
constexpr std::span<const BankSelect> performanceBanks(multiBankSelTable);

template <typename Request>
std::uint32_t withBank(std::span<const BankSelect> banks, std::uint8_t index, Request request) {
    return index < banks.size() ? request(banks[index].msb, banks[index].lsb) : JOB::Result_ArgumentError;
}

} // namespace

std::uint32_t ClientInterface::sendEvent(bool withResult, std::uint32_t type, EvtSrv::MemoryHolder* request) {
    std::optional<std::uint32_t> appended;
    if (withResult) return ask(type, request, appended);
    return sendServerPort(type, request, nullptr, EvtSrv::EvtBehave_Void);
}

std::uint32_t ClientInterface::ask(std::uint32_t type, EvtSrv::MemoryHolder* request,
                                   std::optional<std::uint32_t>& appended) {
    JOB::ArgumentMemory plain;
    EvtSrv::MemoryHolder reply;
    const auto sent = sendServerPort(type, request ? request : &plain, &reply, EvtSrv::EvtBehave_Void);
    if (sent != EvtSrv::EvtRes_Success) return sent;
    const auto result = reply.read<std::uint32_t>();
    if (!reply.isEnd()) appended = reply.read<std::uint32_t>();
    return result;
}

std::uint32_t ClientInterface::storeVoice(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program,
                                          bool keepProgramChange) {
    return request(Answered, EvtTyp_StoreOfVoice, Run, msb, lsb, program, keepProgramChange);
}
std::uint32_t ClientInterface::storeVoice(std::uint8_t bankIndex, std::uint8_t program,
                                          bool keepProgramChange) {
    return withBank(voiceBanks, bankIndex, [&](std::uint8_t msb, std::uint8_t lsb) {
        return storeVoice(msb, lsb, program, keepProgramChange);
    });
}

std::uint32_t ClientInterface::storeMix(std::uint8_t number, bool select) {
    constexpr std::uint8_t copyMixingVoices = 1;
    constexpr std::uint8_t tellInstrument = 2;
    JOB::ArgumentMemory arguments(Run);
    arguments.write(number);
    arguments.write(copyMixingVoices);
    arguments.write(select);
    arguments.write(tellInstrument);
    std::optional<std::uint32_t> stored;
    const auto result = ask(EvtTyp_StoreOfMix, &arguments, stored);
    return stored.value_or(result);
}

std::uint32_t ClientInterface::storeMixVoice(std::uint16_t part, std::uint8_t msb, std::uint8_t lsb,
                                             std::uint8_t program, bool keepProgramChange) {
    return request(Answered, EvtTyp_StoreOfMixVoice, Run, part, msb, lsb, program, keepProgramChange);
}
std::uint32_t ClientInterface::storeMixVoice(std::uint16_t part, std::uint8_t bankIndex, std::uint8_t program,
                                             bool keepProgramChange) {
    return withBank(voiceBanksOfMultis, bankIndex, [&](std::uint8_t msb, std::uint8_t lsb) {
        return storeMixVoice(part, msb, lsb, program, keepProgramChange);
    });
}

std::uint32_t ClientInterface::storePerf(std::uint8_t msb, std::uint8_t lsb, std::uint8_t number,
                                         bool select) {
    return request(Answered, EvtTyp_JobPerformanceStore, Run, msb, lsb, number, select);
}
std::uint32_t ClientInterface::storePerf(std::uint8_t bankIndex, std::uint8_t number, bool select) {
    return withBank(performanceBanks, bankIndex,
                    [&](std::uint8_t msb, std::uint8_t lsb) { return storePerf(msb, lsb, number, select); });
}

std::uint32_t ClientInterface::storeMaster(std::uint8_t number, bool select) {
    return request(Answered, EvtTyp_StoreOfMaster, Run, number, select);
}
std::uint32_t ClientInterface::storeRemote(std::uint8_t number) {
    return request(Answered, EvtTyp_StoreOfRemote, Run, number, Yes);
}
std::uint32_t ClientInterface::storeUtility() {
    return request(Answered, EvtTyp_StoreOfSystem, Run);
}

std::uint32_t ClientInterface::jobVoiceRecall() {
    return request(Answered, EvtTyp_JobVoiceRecall, End);
}
std::uint32_t ClientInterface::jobVoiceInitNormal() {
    return request(Answered, EvtTyp_JobVoiceInit_Normal, Run, Yes, Yes, Yes, All8);
}
std::uint32_t ClientInterface::initNormalVoice(bool waves, bool common, std::uint8_t elementMask) {
    return request(Answered, EvtTyp_JobVoiceInit_Normal, Run, No, waves, common, elementMask);
}
std::uint32_t ClientInterface::jobVoiceInitDrum() {
    return request(Answered, EvtTyp_JobVoiceInit_Drum, Run, Yes, Yes, Yes, Yes, All8);
}
std::uint32_t ClientInterface::jobVoiceInitDrum(bool waves, bool common, bool oneKey, std::uint8_t key) {
    return request(Answered, EvtTyp_JobVoiceInit_Drum, Run, No, waves, common, oneKey, key);
}

std::uint32_t ClientInterface::jobMixRecall() {
    return request(Unanswered, EvtTyp_JobMixRecall, End);
}
std::uint32_t ClientInterface::jobMixInit() {
    return request(Unanswered, EvtTyp_JobMixInit, Run, Yes, No, Yes, All16, All8);
}
std::uint32_t ClientInterface::initMix(bool common, std::uint16_t partMask, std::uint8_t audioInputs) {
    return request(Unanswered, EvtTyp_JobMixInit, Run, No, No, common, partMask, audioInputs);
}
std::uint32_t ClientInterface::jobMixCopyPart(std::uint8_t fromStored, std::uint8_t multiNumber,
                                              std::uint8_t source, std::uint8_t target) {
    return request(Answered, EvtTyp_JobMixCopy_Part, Run, fromStored, multiNumber, source, target);
}
std::uint32_t ClientInterface::jobMixCopyVoice(std::uint8_t bankIndex, std::uint8_t program, bool chorus,
                                               bool reverb, bool masterEffect, bool masterEq) {
    return request(Answered, EvtTyp_JobMixCopy_Voice, Run, bankIndex, program, chorus, reverb, masterEffect,
                   masterEq);
}
std::uint32_t ClientInterface::jobMixCopyPerf(std::uint8_t bankIndex, std::uint8_t program, bool chorus,
                                              bool reverb, bool masterEffect, bool masterEq, bool insertion,
                                              bool insertionSwitch, std::uint16_t part) {
    return request(Answered, EvtTyp_JobMixCopy_Perf, Run, bankIndex, program, chorus, reverb, masterEffect,
                   masterEq, insertion, insertionSwitch, part);
}

std::uint32_t ClientInterface::jobPerfRecall() {
    return request(Unanswered, EvtTyp_JobPerfRecall, End);
}
std::uint32_t ClientInterface::jobPerfCopyPartCurrent(std::uint8_t source, std::uint8_t target) {
    return request(Unanswered, EvtTyp_JobPerfCopy_Part, Run, Yes, No, No, No, source, target);
}
std::uint32_t ClientInterface::jobPerfCopyPartUser(std::uint8_t msb, std::uint8_t lsb, std::uint8_t number,
                                                   std::uint8_t source, std::uint8_t target) {
    return request(Unanswered, EvtTyp_JobPerfCopy_Part, Run, No, msb, lsb, number, source, target);
}
std::uint32_t ClientInterface::jobPerfCopyPartUser(std::uint8_t bankIndex, std::uint8_t number,
                                                   std::uint8_t source, std::uint8_t target) {
    return withBank(performanceBanks, bankIndex, [&](std::uint8_t msb, std::uint8_t lsb) {
        return jobPerfCopyPartUser(msb, lsb, number, source, target);
    });
}
std::uint32_t ClientInterface::jobPerfCopyVoice(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program,
                                                bool chorus, bool reverb, bool masterEffect, bool masterEq) {
    return request(Unanswered, EvtTyp_JobPerfCopy_Voice, Run, msb, lsb, program, chorus, reverb, masterEffect,
                   masterEq);
}
std::uint32_t ClientInterface::jobPerfCopyVoice(std::uint8_t bankIndex, std::uint8_t program, bool chorus,
                                                bool reverb, bool masterEffect, bool masterEq) {
    return withBank(voiceBanks, bankIndex, [&](std::uint8_t msb, std::uint8_t lsb) {
        return jobPerfCopyVoice(msb, lsb, program, chorus, reverb, masterEffect, masterEq);
    });
}
std::uint32_t ClientInterface::jobPerfInit() {
    return request(Unanswered, EvtTyp_JobPerfInit, Run, Yes, Yes, Yes, Yes, Yes, Yes, Yes);
}
std::uint32_t ClientInterface::jobPerfInit(bool common, bool part1, bool part2, bool part3, bool part4,
                                           bool audioInputs) {
    return request(Unanswered, EvtTyp_JobPerfInit, Run, No, common, part1, part2, part3, part4, audioInputs);
}

std::uint32_t ClientInterface::jobMasterInit() {
    return request(Unanswered, EvtTyp_JobMasterInit, Run, Yes, Yes, Yes, No, No, No, No);
}
std::uint32_t ClientInterface::jobMasterInit(bool common, bool zones, std::uint8_t zoneLayout,
                                             std::uint8_t channelA, std::uint8_t channelB,
                                             std::uint8_t splitPoint) {
    return request(Unanswered, EvtTyp_JobMasterInit, Run, No, common, zones, zoneLayout, channelA, channelB,
                   splitPoint);
}

std::uint32_t ClientInterface::jobVoiceBulk() {
    switch (getVceModel(0)->getVoiceType()) {
    case VoiceParameterModel::NormalVoice:
        return request(Unanswered, EvtTyp_JobNormalVoiceBulk, Run);
    case VoiceParameterModel::DrumVoice:
        return request(Unanswered, EvtTyp_JobDrumVoiceBulk, Run);
    default:
        return JOB::Result_VoiceTypeError;
    }
}
std::uint32_t ClientInterface::jobMixBulk() {
    return request(Unanswered, EvtTyp_JobMixBulk, Run);
}
std::uint32_t ClientInterface::jobPerfBulk() {
    return request(Unanswered, EvtTyp_JobPerfBulk, Run);
}
std::uint32_t ClientInterface::jobMasterBulk() {
    return request(Unanswered, EvtTyp_JobMasterBulk, Run);
}
std::uint32_t ClientInterface::jobAllBulk() {
    return request(Unanswered, EvtTyp_JobAllBulk, Run);
}

std::uint32_t ClientInterface::reloadUserWaveform() {
    return request(Unanswered, EvtTyp_UserWaveformReload, Run);
}
std::uint32_t ClientInterface::changeLockStateOfMasterModel(bool lock, bool withResult) {
    return request(withResult, EvtTyp_ChangeLockStateOfMasterModel, Run, lock);
}

std::uint32_t ClientInterface::getVoiceContentsNumber(std::uint8_t multiNumber, std::uint16_t part,
                                                      std::uint32_t& contentNumber) {
    JOB::ArgumentMemory arguments(Run);
    arguments.write<std::uint32_t>(ContSrv::ContType_Multi);
    arguments.write<std::uint32_t>(multiNumber);
    arguments.write(part);
    std::optional<std::uint32_t> number;
    const auto result = ask(EvtTyp_GetProgramNumberForAppointPart, &arguments, number);
    contentNumber = number.value_or(ContSrv::ContentNumber_Void);
    return result;
}

std::uint32_t ClientInterface::beginComparisonOfVoice(std::uint16_t part) {
    return request(Answered, EvtTyp_TryComparisonOfVoice, Begin, part);
}
std::uint32_t ClientInterface::endComparisonOfVoice(std::uint16_t part) {
    return request(Answered, EvtTyp_TryComparisonOfVoice, End, part);
}
std::uint32_t ClientInterface::reflectVoiceForComparison(std::uint8_t msb, std::uint8_t lsb,
                                                         std::uint8_t program, std::uint16_t part) {
    return request(Answered, EvtTyp_TryComparisonOfVoice, Run, msb, lsb, program, part, Yes);
}
std::uint32_t ClientInterface::beginCategorySearch(bool keepEdited) {
    return request(Answered, EvtTyp_TryComparisonOfVoiceCtgrySrch, Begin, std::uint16_t{0}, keepEdited);
}
std::uint32_t ClientInterface::endCategorySearch(bool goBack, bool withEdited) {
    return request(Answered, EvtTyp_TryComparisonOfVoiceCtgrySrch, End, std::uint16_t{0}, goBack, withEdited);
}

std::uint32_t ClientInterface::changeComparisonOfMulti(std::uint8_t on, bool withResult) {
    if (on > 1) return JOB::Result_ArgumentError;
    return request(withResult, EvtTyp_TryComparisonOfMulti, on == 1 ? Begin : End);
}
std::uint32_t ClientInterface::reflectMultiForComparison(std::uint8_t number) {
    return request(Answered, EvtTyp_TryComparisonOfMulti, Run, number);
}
std::uint32_t ClientInterface::beginComparisonOfMixCopyPart() {
    return request(Answered, EvtTyp_JobMixCopy_Part, Begin);
}
std::uint32_t ClientInterface::endComparisonOfMixCopyPart() {
    return request(Answered, EvtTyp_JobMixCopy_Part, End);
}
std::uint32_t ClientInterface::beginComparisonOfMixCopyVoice() {
    return request(Answered, EvtTyp_JobMixCopy_Voice, Begin);
}
std::uint32_t ClientInterface::endComparisonOfMixCopyVoice() {
    return request(Answered, EvtTyp_JobMixCopy_Voice, End);
}
std::uint32_t ClientInterface::beginComparisonOfMixCopyPerf() {
    return request(Answered, EvtTyp_JobMixCopy_Perf, Begin);
}
std::uint32_t ClientInterface::endComparisonOfMixCopyPerf() {
    return request(Answered, EvtTyp_JobMixCopy_Perf, End);
}
std::uint32_t ClientInterface::beginCategorySearchOfMixVoice(std::uint16_t part, bool keepEdited) {
    return request(Answered, EvtTyp_TryComparisonOfMultiVceCtgrySrch, Begin, part, keepEdited);
}
std::uint32_t ClientInterface::endCategorySearchOfMixVoice(std::uint16_t part, bool goBack, bool withEdited) {
    return request(Answered, EvtTyp_TryComparisonOfMultiVceCtgrySrch, End, part, goBack, withEdited);
}
std::uint32_t ClientInterface::reflectMixVoiceForCategorySearch(std::uint8_t msb, std::uint8_t lsb,
                                                                std::uint8_t program, std::uint16_t part) {
    return request(Answered, EvtTyp_TryComparisonOfMultiVceCtgrySrch, Run, msb, lsb, program, part, Yes);
}

std::uint32_t ClientInterface::beginComparisonOfPerfCopyPart() {
    return request(Answered, EvtTyp_JobPerfCopy_Part, Begin);
}
std::uint32_t ClientInterface::endComparisonOfPerfCopyPart() {
    return request(Answered, EvtTyp_JobPerfCopy_Part, End);
}
std::uint32_t ClientInterface::beginComparisonOfPerfCopyVoice() {
    return request(Answered, EvtTyp_JobPerfCopy_Voice, Begin);
}
std::uint32_t ClientInterface::endComparisonOfPerfCopyVoice() {
    return request(Answered, EvtTyp_JobPerfCopy_Voice, End);
}
std::uint32_t ClientInterface::changeComparisonOfPerf(std::uint8_t on, bool withResult) {
    if (on > 1) return JOB::Result_ArgumentError;
    return request(withResult, EvtTyp_TryComparisonOfPerf, on == 1 ? Begin : End);
}
std::uint32_t ClientInterface::reflectPerfForComparison(std::uint8_t msb, std::uint8_t lsb,
                                                        std::uint8_t number) {
    return request(Answered, EvtTyp_TryComparisonOfPerf, Run, msb, lsb, number);
}
std::uint32_t ClientInterface::beginCategorySearchOfPerf(bool keepEdited) {
    return request(Answered, EvtTyp_TryComparisonOfPerfCtgrySrch, Begin, keepEdited);
}
std::uint32_t ClientInterface::endCategorySearchOfPerf(bool goBack, bool withEdited) {
    return request(Answered, EvtTyp_TryComparisonOfPerfCtgrySrch, End, goBack, withEdited);
}

std::uint32_t ClientInterface::beginCategorySearchOfPerfVoice(std::uint16_t userPart, std::uint8_t& part,
                                                              std::uint8_t kind, std::uint8_t origin) {
    const bool keepEdited = origin != 1;
    const auto result = request(Answered, EvtTyp_TryComparisonOfPerfVceCtgrySrch, Begin, keepEdited, userPart,
                                kind, origin, part);
    auto& common = getAddModel()->common.param8;
    if (common.getValue(&part, ADD::CommonParam8::CurrentSelectPart, true) != ModelSrv::ModelRes_Success)
        common.getValue(&part, ADD::CommonParam8::CurrentSelectPart, false);
    return result;
}
std::uint32_t ClientInterface::endCategorySearchOfPerfVoice(bool goBack) {
    return request(Answered, EvtTyp_TryComparisonOfPerfVceCtgrySrch, End, goBack, Yes);
}
std::uint32_t ClientInterface::reflectPerfVoiceForCategorySearch(std::uint8_t msb, std::uint8_t lsb,
                                                                 std::uint8_t program,
                                                                 std::uint8_t splitPoint,
                                                                 std::uint8_t splitSide) {
    return request(Answered, EvtTyp_TryComparisonOfPerfVceCtgrySrch, Run, msb, lsb, program, splitPoint,
                   splitSide);
}

std::uint32_t ClientInterface::reflectMulti(ContSrv::_ContType type, std::uint32_t number, bool withResult) {
    return request(withResult, EvtTyp_ReflectOfMulti, Run, type, number, Yes);
}
std::uint32_t ClientInterface::reflectMulti(std::uint8_t number, bool withResult) {
    return reflectMulti(ContSrv::ContType_Multi, number, withResult);
}
std::uint32_t ClientInterface::reflectPresetMulti(std::uint16_t number, bool withResult) {
    return reflectMulti(ContSrv::ContType_PresetTemplate, number, withResult);
}
std::uint32_t ClientInterface::reflectInitialMulti(std::uint16_t number, bool withResult) {
    return reflectMulti(ContSrv::ContType_InitTemplate, number, withResult);
}
std::uint32_t ClientInterface::reflectMultiCommon(std::uint8_t number, bool flag, bool withResult) {
    return request(withResult, EvtTyp_ReflectOfMultiCommonBlock, Run, std::uint32_t{number}, flag, Yes);
}
std::uint32_t ClientInterface::reflectMultiPart(std::uint8_t part, bool flag, bool withResult) {
    return request(withResult, EvtTyp_ReflectOfMultiPartBlock, Run, part, flag);
}
std::uint32_t ClientInterface::reflectDemoCommon(std::uint8_t number, bool withResult) {
    return request(withResult, EvtTyp_ReflectOfDemoCommonBlock, Run, std::uint32_t{number}, Yes);
}
std::uint32_t ClientInterface::reflectDemoPart(std::uint8_t part, bool withResult) {
    return request(withResult, EvtTyp_ReflectOfDemoPartBlock, Run, part);
}
std::uint32_t ClientInterface::reflectPerformanceCommon(std::uint8_t msb, std::uint8_t lsb,
                                                        std::uint8_t number, bool flag, bool withResult) {
    return request(withResult, EvtTyp_ReflectOfPerfCommonBlock, Run, msb, lsb, number, flag, Yes);
}
std::uint32_t ClientInterface::reflectPerformancePart(std::uint8_t part, bool flag, bool withResult) {
    return request(withResult, EvtTyp_ReflectOfPerfPartBlock, Run, part, flag);
}

std::uint32_t ClientInterface::reflect(EvtSrv::MemoryHolder* recorded) {
    if (!recorded || recorded->getSize() == 0) return JOB::Result_NoneArgumentBufferError;
    recorded->rewind();
    if (recorded->read<std::uint32_t>() != EvtTyp_ReflectOfVoice) return JOB::Result_Void;
    const auto number = recorded->read<std::uint32_t>();
    const auto part = recorded->read<std::uint16_t>();
    const bool withRecall = recorded->read<std::uint8_t>() != 0;
    return request(Unanswered, EvtTyp_ReflectOfVoice, Run, number, part, withRecall);
}

namespace {

// Every value is announced, also where it stays the same.
template <typename... Values>
std::uint32_t select(ModelParams<std::uint8_t>& block, Values... values) {
    std::uint16_t index = 0;
    (block.write(index++, values, true), ...);
    return JOB::Result_Success;
}

} // namespace

std::uint32_t ClientInterface::reflectVoice(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program) {
    return select(getAddModel()->voice.param8, msb, lsb, program);
}
std::uint32_t ClientInterface::reflectVoice(std::uint8_t bankIndex, std::uint8_t program) {
    return withBank(voiceBanks, bankIndex,
                    [&](std::uint8_t msb, std::uint8_t lsb) { return reflectVoice(msb, lsb, program); });
}
std::uint32_t ClientInterface::reflectPerf(std::uint8_t msb, std::uint8_t lsb, std::uint8_t number) {
    return select(getAddModel()->performance.param8, msb, lsb, number, number);
}
std::uint32_t ClientInterface::reflectPerf(std::uint8_t bankIndex, std::uint8_t number) {
    return withBank(performanceBanks, bankIndex,
                    [&](std::uint8_t msb, std::uint8_t lsb) { return reflectPerf(msb, lsb, number); });
}
std::uint32_t ClientInterface::reflectMix(std::uint8_t number) {
    auto& multi = getAddModel()->multi.param8;
    multi.write(ADD::MultiParam8::ProgramNumber, number, true);
    multi.write(ADD::MultiParam8::MidiOutNumber, number, true);
    return JOB::Result_Success;
}
std::uint32_t ClientInterface::reflectMaster(std::uint8_t number) {
    return select(getAddModel()->master.param8, number);
}
std::uint32_t ClientInterface::reflectRemote(std::uint8_t number) {
    return select(getAddModel()->remote.param8, number);
}

std::uint32_t ClientInterface::reflectMixVoice(std::uint16_t part, std::uint8_t msb, std::uint8_t lsb,
                                               std::uint8_t program) {
    auto& parts = getMltModel()->parts;
    if (part >= parts.getElementSum()) return JOB::Result_ArgumentError;
    return select(parts.getElement(part)->voice, msb, lsb, program);
}
std::uint32_t ClientInterface::reflectMixVoice(std::uint16_t part, std::uint8_t bankIndex,
                                               std::uint8_t program) {
    return withBank(voiceBanksOfMultis, bankIndex, [&](std::uint8_t msb, std::uint8_t lsb) {
        return reflectMixVoice(part, msb, lsb, program);
    });
}
std::uint32_t ClientInterface::reflectPerfVoice(std::uint16_t part, std::uint8_t msb, std::uint8_t lsb,
                                                std::uint8_t program) {
    return reflectMixVoice(part, msb, lsb, program);
}
std::uint32_t ClientInterface::reflectPerfVoice(std::uint16_t part, std::uint8_t bankIndex,
                                                std::uint8_t program) {
    return withBank(voiceBanks, bankIndex, [&](std::uint8_t msb, std::uint8_t lsb) {
        return reflectPerfVoice(part, msb, lsb, program);
    });
}

std::uint32_t ClientInterface::tryComparison(AdditionalParameterModel::ComparableNode& program,
                                             std::uint8_t on) {
    std::uint8_t comparing = 0;
    getAddModel()->common.param8.getValue(&comparing, ADD::CommonParam8::CompareStateFlag, true);
    if (comparing != !on) return JOB::Result_DoNothing;
    program.tryComparison.setValue(&on, false);
    return JOB::Result_Success;
}
std::uint32_t ClientInterface::beginComparisonOfMulti() {
    return tryComparison(getAddModel()->multi, 1);
}
std::uint32_t ClientInterface::endComparisonOfMulti() {
    return tryComparison(getAddModel()->multi, 0);
}
std::uint32_t ClientInterface::beginComparisonOfPerf() {
    return tryComparison(getAddModel()->performance, 1);
}
std::uint32_t ClientInterface::endComparisonOfPerf() {
    return tryComparison(getAddModel()->performance, 0);
}

bool ClientInterface::checkModeCompare() {
    return getAddModel()->common.param8.value(ADD::CommonParam8::CompareStateFlag) == 1;
}

bool ClientInterface::checkSequencerPlay() {
    constexpr std::uint8_t Stop = 0xFC;
    auto& multi = getAddModel()->multi.param8;
    return multi.value(ADD::MultiParam8::SequencerPlayModeEnableFlag) == 0 ||
           multi.value(ADD::MultiParam8::SequencerPlayStop) == Stop;
}

} // namespace CMA
