/*
 * Applies incoming MIDI control changes to the models and leaves to the tone generator what the
 * models don't cover. receiveControlChange bundles a message into a ControlChange and decides
 * between the physical controllers assigned to its number and the handler in a table indexed by
 * that number. A handler writes the voice, performance or part block, depending on the mode, and
 * its result tells handle whether to forward the message. Parameter number and data entry handlers
 * share one tool per channel, so a number has to be selected before data for it has an effect.
 */
#include "cma/assistant/assistant.h"
#include "cma/assistant/physicalcontroller.h"
#include "cma/assistant/registeredparametermanagementtool.h"
#include "cma/models/bankselectmanagementtool.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

#include <algorithm>
#include <array>
#include <optional>

namespace CMA {

namespace {

using Block = ModelParams<std::uint8_t>;

// What became of a control change.
constexpr auto Handled = ModelSrv::ModelRes_Success;      // applied, or not received by the part
constexpr auto NotApplied = ModelSrv::ModelRes_DoNothing; // the tone generator may do something with it

// MIDI controller numbers, which double as indices into controlChangeHandlerTable. From 120 up
// they are channel mode messages.
enum Control : std::uint8_t {
    BankSelectMsb = 0,
    Modulation = 1,
    PortamentoTime = 5,
    DataEntryMsb = 6,
    Volume = 7,
    Pan = 10,
    Expression = 11,
    BankSelectLsb = 32,
    DataEntryLsb = 38,
    Sustain = 64,
    Portamento = 65,
    Sostenuto = 66,
    HarmonicContent = 71,
    ReleaseTime = 72,
    AttackTime = 73,
    Brightness = 74,
    DecayTime = 75,
    PortamentoControl = 84,
    ReverbSend = 91,
    ChorusSend = 93,
    DataIncrement = 96,
    DataDecrement = 97,
    NrpnLsb = 98,
    NrpnMsb = 99,
    RpnLsb = 100,
    RpnMsb = 101,
    AllSoundOff = 120,
    ResetAllControllers = 121,
    AllNotesOff = 123,
    OmniOff = 124,
    OmniOn = 125,
    Mono = 126,
    Poly = 127,
};

// One message with its context. It refers to the assistant and is meant to live only as long as
// the call that handles it.
struct ControlChange {
    Assistant& assistant;
    std::uint8_t control;
    std::uint8_t value;
    std::uint16_t groupWord;
    std::uint8_t channel;

    // Keeps channel and group, so a handler can run another one, or forward a different message,
    // as if it had come from the same source.
    ControlChange with(std::uint8_t otherControl, std::uint8_t otherValue) const {
        return {assistant, otherControl, otherValue, groupWord, channel};
    }

    // Here and in the next accessors the channel is an index that isn't checked again, as
    // receiveControlChange has dropped those from ChannelSum up.
    Block& voice() const { return assistant.getVoiceModel(channel)->common.param8; }
    Block& part() const { return assistant.getMultiModel()->parts.getElement(channel)->param8; }
    RegisteredParameterManagementTool& parameterNumber() const {
        return assistant.getRegisteredParameterManagementTool(channel);
    }

    // The performance as a whole is meant, not one of its parts.
    bool isForPerformance() const {
        return assistant.isStatePerformance() && groupWord != GroupWord_PartVoice;
    }
    bool isReceived() const { return isReceived(MultiPartParam8::ReceiveControlChange); }
    // ReceiveControlChange is the main switch: with it off, a part gets nothing, even if the
    // switch for the single control is on.
    bool isReceived(std::uint16_t receiveSwitch) const {
        return assistant.isReceivedByPart(channel, MultiPartParam8::ReceiveControlChange) &&
               assistant.isReceivedByPart(channel, receiveSwitch);
    }

    // 0xB0 is the control change status and the low four bits take the channel, so channel 3 gives
    // 0xB3. The channel has to be below 16.
    void sendToTg(std::uint32_t code, std::uint8_t id, std::uint8_t data) const {
        assistant.sendToTg(code, 0xB0 | channel, id, data);
    }
    void forward() const { sendToTg(Assistant::tgiMidiCommand(groupWord), control, value); }
};

using Handler = std::uint32_t (*)(const ControlChange& change);

// Reports the message as done, so handle doesn't forward it.
std::uint32_t ignore(const ControlChange&) {
    return Handled;
}
std::uint32_t pass(const ControlChange&) {
    return NotApplied;
}
// A part that has its switch off counts as handled, which keeps the message from the tone
// generator too.
template <std::uint16_t ReceiveSwitch>
std::uint32_t passIfReceived(const ControlChange& change) {
    return change.isReceived(ReceiveSwitch) ? NotApplied : Handled;
}

// Sets the same parameter of the voice, the performance or the part.
template <std::uint16_t Voice, std::uint16_t Performance, std::uint16_t Part,
          std::uint16_t ReceiveSwitch = MultiPartParam8::ReceiveControlChange>
std::uint32_t setParameter(const ControlChange& change) {
    // In voice mode the receive switches are not asked; they count only when a part is the target.
    // The result is Handled in every case, so these controls are not forwarded as control changes,
    // even if nothing was written.
    if (change.assistant.isStateVoice()) {
        change.voice().writeAnyway(Voice, change.value);
    } else if (change.isForPerformance()) {
        // There is one common block for all channels, so only the first channel may set it. The
        // others are dropped and don't fall through to their parts.
        if (change.channel == 0)
            change.assistant.getMultiModel()->common.param8.writeAnyway(Performance, change.value);
    } else if (change.isReceived(ReceiveSwitch)) {
        change.part().writeAnyway(Part, change.value);
    }
    return Handled;
}

std::uint32_t setPortamento(const ControlChange& change) {
    // The controller's 0 to 127 becomes a switch: 63 gives 0 and 64 gives 1.
    return setParameter<VoiceCommonParam8::PortamentoSwitch, MultiCommonParam8::PortamentoSwitch,
                        MultiPartParam8::PortamentoSwitch>(change.with(Portamento, change.value >= 64));
}

std::uint32_t selectBank(const ControlChange& change) {
    if (!change.isReceived(MultiPartParam8::ReceiveBankSelect)) return Handled;
    // In voice mode just the first channel can choose a bank.
    if (change.assistant.isStateVoice() && change.channel != 0) return Handled;
    // The bank is kept by channel and group. MSB and LSB arrive as separate messages, and each
    // sets its own half.
    auto& bank = change.assistant.receivedBankSelect(change.channel, change.groupWord);
    change.control == BankSelectMsb ? bank.setMsb(change.value) : bank.setLsb(change.value);
    return Handled;
}

// Goes out with the command for physical controllers instead of the one for the group. That is why
// it sends by itself and returns Handled: NotApplied would make handle send it a second time.
std::uint32_t modulate(const ControlChange& change) {
    if (change.isReceived(MultiPartParam8::ReceiveMw))
        change.sendToTg(Assistant::tgiMidiCommandOfPhyController(), Modulation, change.value);
    return Handled;
}

std::uint32_t selectParameterNumber(const ControlChange& change) {
    if (!change.isReceived()) return Handled;
    auto& number = change.parameterNumber();
    switch (change.control) {
    case NrpnLsb:
        number.setNrpnLsb(change.value);
        break;
    case NrpnMsb:
        number.setNrpnMsb(change.value);
        break;
    case RpnLsb:
        number.setRpnLsb(change.value);
        break;
    default:
        number.setRpnMsb(change.value);
    }
    // The tone generator must learn the number as well, because enterData leaves the tunings to it
    // and sends only the data bytes.
    return NotApplied;
}

// How far the pitch bend reaches up and down, in semitones from 64.
struct PitchBendRange {
    static constexpr std::uint8_t Center = 64;
    static constexpr std::uint8_t Maximum = 24;

    // Voice and part have the same two parameters under different element numbers. The casts give
    // both branches one type, as the elements belong to different enums.
    explicit PitchBendRange(const ControlChange& change)
        : block(change.assistant.isStateVoice() ? change.voice() : change.part()),
          upper(change.assistant.isStateVoice() ? std::uint16_t{VoiceCommonParam8::PitchBendRangeUpper}
                                                : std::uint16_t{MultiPartParam8::PitchBendRangeUpper}),
          lower(change.assistant.isStateVoice() ? std::uint16_t{VoiceCommonParam8::PitchBendRangeLower}
                                                : std::uint16_t{MultiPartParam8::PitchBendRangeLower}) {}

    // A range of 2 is stored as 66 up and 62 down. Values over 24 are cut and written without
    // force, so 30 gives 88 and 40.
    void set(std::uint8_t semitones) {
        const bool force = semitones <= Maximum;
        const auto range = std::min(semitones, Maximum);
        block.write(upper, Center + range, force);
        block.write(lower, Center - range, force);
    }
    // Plus one widens the range on both sides, from 66 and 62 to 67 and 61; minus one narrows it.
    // Each side stops at its own limit, 64 to 88 above and 40 to 64 below, so uneven ranges stay
    // uneven until one side hits its end.
    void step(int by) {
        block.write(upper, std::clamp(block.value(upper) + by, Center + 0, Center + Maximum));
        block.write(lower, std::clamp(block.value(lower) - by, Center - Maximum, Center + 0));
    }

    // A reference, so the copies passed to the operations still write to the model's block.
    Block& block;
    std::uint16_t upper;
    std::uint16_t lower;
};

// Data for the selected registered parameter: 0 is the pitch bend range, 1 and 2 are tunings, which only the
// tone generator has.
template <typename Operation>
std::uint32_t enterData(const ControlChange& change, Operation operation) {
    std::uint16_t number = 0;
    // Data is dropped when getRpn reports no registered number to apply it to.
    if (!change.isReceived() || !change.parameterNumber().getRpn(number)) return Handled;
    if (number == 1 || number == 2) return NotApplied;
    // The range is built only for number 0. Numbers above 2 end as Handled without any effect.
    if (number == 0) operation(PitchBendRange(change));
    return Handled;
}
std::uint32_t enterDataMsb(const ControlChange& change) {
    return enterData(change, [&](PitchBendRange range) { range.set(change.value); });
}
// The range is kept in whole semitones, so the low byte does nothing to it. It still goes through
// enterData, which passes it on for the tunings.
std::uint32_t enterDataLsb(const ControlChange& change) {
    return enterData(change, [](PitchBendRange) {});
}
// The data byte isn't used: each message is one semitone, whatever its value.
std::uint32_t stepData(const ControlChange& change) {
    return enterData(change,
                     [&](PitchBendRange range) { range.step(change.control == DataIncrement ? 1 : -1); });
}

std::uint32_t resetAllControllers(const ControlChange& change) {
    if (!change.isReceived()) return Handled;
    setPortamento(change.with(Portamento, 0));
    // 0x7F in both bytes is MIDI's null parameter number, so data entry that follows doesn't
    // change the parameter selected before. The results are ignored, as these calls are not
    // messages of their own; only the reset itself is forwarded at the end.
    for (const auto control : {RpnLsb, RpnMsb, NrpnLsb, NrpnMsb})
        selectParameterNumber(change.with(control, 0x7F));
    auto& part = change.assistant.getAdditionalModel()->parts.getElement(change.channel)->param8;
    part.write(ADD::PartParam8::AssignableSwitch1, 0);
    part.write(ADD::PartParam8::AssignableSwitch2, 0);
    return NotApplied;
}

// Always forwards control 123 with value 0, even when called for omni. Handled then keeps handle
// from forwarding the original message too.
std::uint32_t stopAllNotes(const ControlChange& change) {
    if (change.isReceived()) change.with(AllNotesOff, 0).forward();
    return Handled;
}

std::uint32_t setOmni(const ControlChange& change) {
    constexpr std::uint8_t Omni = 16;
    // Notes are stopped before the channel test below, so this also happens on channels that can't
    // change the receive channel.
    stopAllNotes(change);
    if (!change.assistant.isStateVoice() && !(change.isForPerformance() && change.channel == 0))
        return Handled;
    // Omni on stores 16 as the receive channel. Omni off restores the default, not the channel
    // that was set before.
    auto& system = change.assistant.getSystemModel()->system.param8;
    if (change.control == OmniOn)
        system.writeAnyway(SystemParam8::BasicReceiveChannel, Omni);
    else
        system.writeDefault(SystemParam8::BasicReceiveChannel, true);
    return Handled;
}

std::uint32_t setMonoPoly(const ControlChange& change) {
    constexpr std::uint8_t MaximumChannels = 16;
    // For mono the value is a number of channels. Up to 16 it is accepted but not used further;
    // above that the message is dropped.
    if (change.control == Mono && change.value > MaximumChannels) return Handled;
    // Poly is stored as 1 and mono as 0.
    const std::uint8_t mode = change.control == Poly;
    if (change.assistant.isStateVoice())
        change.voice().writeAnyway(VoiceCommonParam8::MonoPolyMode, mode);
    else if (change.isReceived())
        change.part().writeAnyway(MultiPartParam8::PartMode, mode);
    return Handled;
}

// Built at compile time, with one entry for each of the 128 control numbers. Numbers that get no
// entry stay null.
constexpr auto controlChangeHandlerTable = [] {
    using Voice = VoiceCommonParam8::Element;
    using Perf = MultiCommonParam8::Element;
    using Part = MultiPartParam8::Element;
    std::array<Handler, 128> table{};
    // clang-format off
    table[BankSelectMsb]       = selectBank;
    table[BankSelectLsb]       = selectBank;
    table[Modulation]          = modulate;
    table[PortamentoTime]      = setParameter<Voice::PortamentoTime, Perf::PortamentoTime, Part::PortamentoTime>;
    table[DataEntryMsb]        = enterDataMsb;
    table[DataEntryLsb]        = enterDataLsb;
    table[Volume]              = setParameter<Voice::Volume, Perf::Volume, Part::Volume, Part::ReceiveVolumeExpression>;
    table[Pan]                 = setParameter<Voice::Pan, Perf::Pan, Part::Pan, Part::ReceivePan>;
    table[Expression]          = passIfReceived<Part::ReceiveVolumeExpression>;
    table[Sustain]             = pass;
    table[Portamento]          = setPortamento;
    table[Sostenuto]           = passIfReceived<Part::ReceiveSustainSostenuto>;
    table[HarmonicContent]     = setParameter<Voice::Resonance, Perf::Resonance, Part::FilterResonanceWidth>;
    table[ReleaseTime]         = setParameter<Voice::AegReleaseTime, Perf::AegReleaseTime, Part::AegReleaseTime>;
    table[AttackTime]          = setParameter<Voice::AegAttackTime, Perf::AegAttackTime, Part::AegAttackTime>;
    table[Brightness]          = setParameter<Voice::CutoffFrequency, Perf::CutoffFrequency, Part::FilterCutoffFrequency>;
    table[DecayTime]           = setParameter<Voice::AegDecayTime, Perf::AegDecayTime, Part::AegDecayTime>;
    table[PortamentoControl]   = pass;
    table[ReverbSend]          = setParameter<Voice::ReverbSend, Perf::ReverbSend, Part::ReverbSend>;
    table[ChorusSend]          = setParameter<Voice::ChorusSend, Perf::ChorusSend, Part::ChorusSend>;
    table[DataIncrement]       = stepData;
    table[DataDecrement]       = stepData;
    table[AllSoundOff]         = passIfReceived<Part::ReceiveControlChange>;
    table[ResetAllControllers] = resetAllControllers;
    table[AllNotesOff]         = stopAllNotes;
    table[OmniOff]             = setOmni;
    table[OmniOn]              = setOmni;
    table[Mono]                = setMonoPoly;
    table[Poly]                = setMonoPoly;
    // clang-format on
    for (const auto control : {NrpnLsb, NrpnMsb, RpnLsb, RpnMsb}) table[control] = selectParameterNumber;
    // Balance, the general purpose controllers and their low bytes.
    for (const int control : {8, 15, 16, 17, 18, 37, 39, 40, 42, 47, 48, 49, 50}) table[control] = ignore;
    return table;
}();

void handle(const ControlChange& change) {
    const auto handler = controlChangeHandlerTable[change.control];
    // A null entry drops the message, with the same outcome as ignore.
    if (handler && handler(change) == NotApplied) change.forward();
}

// The controllers that are made for a control number.
std::optional<PhysicalController::Kind> kindOf(std::uint8_t control) {
    switch (control) {
    case Volume:
    case Expression:
        return PhysicalController::FootControl;
    case Sustain:
    case Portamento:
    case Sostenuto:
        return PhysicalController::FootSwitch;
    default:
        return std::nullopt;
    }
}

} // namespace

std::uint32_t Assistant::receiveControlChange(std::uint8_t control, std::uint8_t value,
                                              std::uint16_t groupWord, std::uint8_t channel) {
    // Keeps the table and the models from being indexed out of range. Such messages are reported
    // as success and have no effect.
    if (control >= controlChangeHandlerTable.size() || channel >= ChannelSum)
        return ModelSrv::ModelRes_Success;
    const ControlChange change{*this, control, value, groupWord, channel};
    // A controller whose number is 0 counts as unassigned, so bank select can't be taken over by
    // one.
    const auto has = [&](const PhysicalController& controller) {
        return control != 0 && controller.getControlNumber(*this) == control;
    };

    // A controller takes the place of what its number does by itself, except where it is made for just that.
    const auto controllers = PhysicalController::all();
    // Modulation always runs its table entry, with or without a controller assigned to it.
    bool handled = control == Modulation || std::ranges::any_of(controllers, [&](const auto& controller) {
                       return controller.kind == kindOf(control) && has(controller);
                   });
    // With a foot controller on 7, volume is set here first and execControl runs afterwards. If
    // only a controller of another kind has 7, execControl replaces the table entry.
    if (handled) handle(change);
    // Several controllers may share a number, and each of them runs.
    for (const auto& controller : controllers) {
        if (!has(controller)) continue;
        controller.execControl(*this, value, groupWord, channel);
        handled = true;
    }
    // Reached with handled still false only if no controller has the number and the table hasn't
    // run, so handle is called at most once per message.
    if (!handled) handle(change);
    return ModelSrv::ModelRes_Success;
}

} // namespace CMA
