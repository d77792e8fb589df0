/*
 * Carries out the client's requests in two ways. Jobs go to the assistant as messages, where send
 * unpacks the reply into the job's result and an optional further value. Program selections and
 * comparisons send no request from here: they write parameters into the models that getModel
 * keeps, and their result says that the values were written, not what came of them. The overloads
 * with a bank index look up MSB and LSB and go on to the overload that takes these.
 */
#include "cma/client/clientinterface.h"
#include "cma/tables/elements.h"

namespace CMA {

// Two kinds of failure share the return value: the port's own code when the message didn't get
// through, and otherwise the job's result. `appended` is left alone unless the reply holds a
// second number, so callers pass it in empty.
std::uint32_t ClientInterface::send(std::uint32_t event, EvtSrv::MemoryHolder& argument,
                                    std::optional<std::uint32_t>& appended) {
    EvtSrv::MemoryHolder reply;
    const auto sent = sendServerPort(event, &argument, &reply, EvtSrv::EvtBehave_Void);
    if (sent != EvtSrv::EvtRes_Success) return sent;
    const auto result = reply.read<std::uint32_t>();
    if (!reply.isEnd()) appended = reply.read<std::uint32_t>();
    return result;
}

std::uint32_t ClientInterface::storeMix(std::uint8_t number, bool select) {
    std::optional<std::uint32_t> stored;
    const auto result = ask(StoreMix{number, true, select, StoreMix::TellInstrument}, stored);
    // A number behind the result takes its place: result 0 followed by 5 returns 5. If sending
    // fails nothing is appended, and the port's code is returned.
    return stored.value_or(result);
}

std::uint32_t ClientInterface::jobVoiceBulk() {
    // The type of the voice of part 0 decides which bulk job is sent; for any other type nothing
    // is sent.
    switch (getVoiceModel(0)->getVoiceType()) {
    case VoiceParameterModel::NormalVoice:
        return tell(Ask<EvtTyp_JobNormalVoiceBulk>{});
    case VoiceParameterModel::DrumVoice:
        return tell(Ask<EvtTyp_JobDrumVoiceBulk>{});
    default:
        return JOB::Result_VoiceTypeError;
    }
}

std::uint32_t ClientInterface::getVoiceContentsNumber(std::uint8_t multiNumber, std::uint16_t part,
                                                      std::uint32_t& contentNumber) {
    std::optional<std::uint32_t> number;
    const auto result = ask(GetVoiceOfPart{ContSrv::ContType_Multi, multiNumber, part}, number);
    // Written on failure too, so the caller never goes on with the number of an earlier call.
    contentNumber = number.value_or(ContSrv::ContentNumber_Void);
    return result;
}

std::uint32_t ClientInterface::beginCategorySearchOfPerfVoice(std::uint16_t userPart, std::uint8_t& part,
                                                              std::uint8_t kind, std::uint8_t origin) {
    constexpr std::uint8_t FromVoiceMode = 1;
    // `part` is input as well: its value travels with the request before it is overwritten below,
    // so the caller has to set it. The first item is false for origin 1 and true for any other.
    const auto result = ask(BeginPerfVoiceSearch{origin != FromVoiceMode, userPart, kind, origin, part});
    auto& common = getModel<AdditionalParameterModel>().common.param8;
    // Read after the request has returned, so that the job's selection is seen, and whatever its
    // result was. If the first read doesn't succeed, the same parameter is read once more with the
    // last argument false.
    if (common.getValue(&part, ADD::CommonParam8::CurrentSelectPart, true) != ModelSrv::ModelRes_Success)
        common.getValue(&part, ADD::CommonParam8::CurrentSelectPart, false);
    return result;
}

std::uint32_t ClientInterface::reflect(EvtSrv::MemoryHolder* recorded) {
    if (!recorded || recorded->getSize() == 0) return JOB::Result_NoneArgumentBufferError;
    // The holder may have been read before, and the event number that tells what was recorded
    // stands at its start, ahead of the request's items.
    recorded->rewind();
    // Another event is no error: nothing is sent and Result_Void is returned. Items that can't be
    // read do give an argument error.
    if (recorded->read<std::uint32_t>() != ReflectVoice::event) return JOB::Result_Void;
    ReflectVoice request{};
    return readItems(*recorded, request) ? tell(request) : JOB::Result_ArgumentError;
}

namespace {

// Every value is announced, also where it stays the same.
template <typename... Values>
std::uint32_t select(ModelParams<std::uint8_t>& block, Values... values) {
    // The comma fold runs from left to right, so the values land in parameters 0, 1, 2 and so on.
    // The order of the arguments at the callers must therefore be that of the block.
    std::uint16_t index = 0;
    (block.writeAnyway(index++, values), ...);
    return JOB::Result_Success;
}

} // namespace

std::uint32_t ClientInterface::reflectVoice(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program) {
    return select(getModel<AdditionalParameterModel>().voice.param8, msb, lsb, program);
}
std::uint32_t ClientInterface::reflectVoice(std::uint8_t bankIndex, std::uint8_t program) {
    // voiceBanks has 16 entries, so index 15 is the last one accepted; 16 answers
    // Result_ArgumentError and writes nothing.
    return withBank(voiceBanks, bankIndex, [&](BankSelect b) { return reflectVoice(b.msb, b.lsb, program); });
}
std::uint32_t ClientInterface::reflectPerf(std::uint8_t msb, std::uint8_t lsb, std::uint8_t number) {
    // The number goes to two parameters: 63, 32, 5 is written as 63, 32, 5, 5.
    return select(getModel<AdditionalParameterModel>().performance.param8, msb, lsb, number, number);
}
std::uint32_t ClientInterface::reflectPerf(std::uint8_t bankIndex, std::uint8_t number) {
    return withBank(performanceBanks, bankIndex,
                    [&](BankSelect b) { return reflectPerf(b.msb, b.lsb, number); });
}
std::uint32_t ClientInterface::reflectMix(std::uint8_t number) {
    auto& multi = getModel<AdditionalParameterModel>().multi.param8;
    multi.writeAnyway(ADD::MultiParam8::ProgramNumber, number);
    multi.writeAnyway(ADD::MultiParam8::MidiOutNumber, number);
    return JOB::Result_Success;
}
std::uint32_t ClientInterface::reflectMaster(std::uint8_t number) {
    return select(getModel<AdditionalParameterModel>().master.param8, number);
}
std::uint32_t ClientInterface::reflectRemote(std::uint8_t number) {
    return select(getModel<AdditionalParameterModel>().remote.param8, number);
}

std::uint32_t ClientInterface::reflectMixVoice(std::uint16_t part, std::uint8_t msb, std::uint8_t lsb,
                                               std::uint8_t program) {
    auto& parts = getModel<MultiParameterModel>().parts;
    // Checked before getElement, against the number of parts this model has. The values then go
    // into the multi's own part, not into the additional model as for the other selections.
    if (part >= parts.getElementSum()) return JOB::Result_ArgumentError;
    return select(parts.getElement(part)->voice, msb, lsb, program);
}
std::uint32_t ClientInterface::reflectMixVoice(std::uint16_t part, std::uint8_t bankIndex,
                                               std::uint8_t program) {
    // Takes the whole bank table, whereas reflectPerfVoice below stops at the first 16 entries.
    return withBank(voiceBanksOfMultis, bankIndex,
                    [&](BankSelect b) { return reflectMixVoice(part, b.msb, b.lsb, program); });
}
std::uint32_t ClientInterface::reflectPerfVoice(std::uint16_t part, std::uint8_t bankIndex,
                                                std::uint8_t program) {
    return withBank(voiceBanks, bankIndex,
                    [&](BankSelect b) { return reflectPerfVoice(part, b.msb, b.lsb, program); });
}

std::uint32_t ClientInterface::tryComparison(AdditionalParameterModel::ComparableNode& program,
                                             std::uint8_t on) {
    std::uint8_t comparing = 0;
    getModel<AdditionalParameterModel>().common.param8.getValue(&comparing,
                                                                ADD::CommonParam8::CompareStateFlag, true);
    // Goes on only if the state is the opposite of the one wanted: on 1 needs a flag of 0, and on
    // 0 needs a flag of 1. Multis and performances share this flag, so a running comparison of one
    // keeps that of the other from beginning.
    if (comparing != !on) return JOB::Result_DoNothing;
    program.tryComparison.setValue(&on, false);
    return JOB::Result_Success;
}
std::uint32_t ClientInterface::beginComparisonOfMulti() {
    return tryComparison(getModel<AdditionalParameterModel>().multi, 1);
}
std::uint32_t ClientInterface::endComparisonOfMulti() {
    return tryComparison(getModel<AdditionalParameterModel>().multi, 0);
}
std::uint32_t ClientInterface::beginComparisonOfPerf() {
    return tryComparison(getModel<AdditionalParameterModel>().performance, 1);
}
std::uint32_t ClientInterface::endComparisonOfPerf() {
    return tryComparison(getModel<AdditionalParameterModel>().performance, 0);
}

bool ClientInterface::checkModeCompare() {
    return getModel<AdditionalParameterModel>().common.param8.value(ADD::CommonParam8::CompareStateFlag) == 1;
}

bool ClientInterface::checkSequencerPlay() {
    constexpr std::uint8_t Stop = 0xFC;
    auto& multi = getModel<AdditionalParameterModel>().multi.param8;
    // While the enable flag is 0, the second parameter doesn't matter and isn't read. With the
    // flag at 1, 0xFC gives true and any other value false.
    return multi.value(ADD::MultiParam8::SequencerPlayModeEnableFlag) == 0 ||
           multi.value(ADD::MultiParam8::SequencerPlayStop) == Stop;
}

} // namespace CMA
