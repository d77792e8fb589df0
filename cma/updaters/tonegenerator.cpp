/*
 * Turns changes in the models into commands for the tone generator. A changed parameter enters
 * through follow, which carries out what it entails for parts and insertion units and in most
 * cases ends in tell. There the list is looked up in a table of commands, record writes code and
 * value into a buffer, and the buffer is handed over, except during a voice transfer, when the
 * voices' records stay in it. Several methods work by making a model resend what it holds under
 * GroupId_Mirror, so that it is told like a change. The metronome and the waveform have watches of
 * their own.
 */
#include "cma/updaters/tonegenerator.h"

#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "cma/tables/multitables.h"
#include "cma/updaters/instrumentlink.h"
#include "cma/updaters/parametersender.h"
#include "cma/updaters/sendmessagebridge.h"
#include "cma/updaters/sendmessagetools.h"

#include <optional>

namespace CMA {

namespace {

using enum ParameterList;

constexpr std::uint8_t Neutral = 64; // of a value that moves another
constexpr std::uint8_t Maximum = 127;
constexpr std::uint8_t ConnectType_Vocoder =
    3; // the last way of four in which a voice's effects are connected
constexpr std::uint8_t ControlNumber_Sustain = 64;
// Also a boundary: recordEffect takes an index behind it for a parameter of the effect, and the
// preset itself as the cue to send the type.
constexpr std::uint16_t Preset = EffectParam16::TemplateNumber;

// The command by which a list is told, and which of its parameters are.
struct Commands {
    // Left at its defaults, a range begins behind its end and holds no index, so the unfilled
    // places of a row match nothing.
    struct Range {
        std::uint16_t first = 1;
        std::uint16_t last = 0;
    };

    constexpr bool contains(std::uint16_t index) const {
        return std::ranges::any_of(parameters,
                                   [&](const Range& r) { return index >= r.first && index <= r.last; });
    }

    ParameterList list;
    std::uint32_t word;
    Range parameters[3]{};
};

constexpr std::uint16_t Last = 0xFFFF; // of its list
constexpr Commands::Range all{0, Last};
constexpr Commands::Range effect{Preset, Last}; // its preset and parameters
constexpr Commands::Range only(std::uint16_t parameter) {
    return {parameter, parameter};
}

// clang-format off
constexpr Commands commands[] = {
    {System,                 0xF0000100, {{SystemParam8::MasterVolume, SystemParam8::ControllerReset},
                                          {SystemParam8::StereoOutputGain, SystemParam8::AssignOutputGain},
                                          only(SystemParam8::FootSwitchSustainPedalSelect)}},
    {MasterTune,             0xF0000100, {all}},
    {Part,                   0xF0000200, {all}},
    {PartEq,                 0xF0000200, {all}},
    {Sequencer,              0xF0000210, {only(SequencerParam8::ClickOutputSelect)}},
    {AudioInput,             0xF0000300, {{AudioInputPartParam8::Mode, AudioInputPartParam8::OutputSelect}}},
    {SystemAudioInput,       0xF0000300, {{AudioInputPartParam8::Mode, AudioInputPartParam8::OutputSelect}}},
    {Reverb,                 0xF0000500, {all}},
    {ReverbUnit,             0xF0000500, {effect}},
    {Chorus,                 0xF0000500, {all}},
    {ChorusUnit,             0xF0000500, {effect}},
    {MasterEq,               0xF0000500, {all}},
    {SystemMasterEq,         0xF0000500, {all}},
    {MasterEffect,           0xF0000500, {all}},
    {MasterEffectUnit,       0xF0000500, {effect}},
    {SystemMasterEffect,     0xF0000500, {all}},
    {SystemMasterEffectUnit, 0xF0000500, {effect}},
    {AdInsertionA,           0xF0000600, {effect}},
    {AdInsertionB,           0xF0000600, {effect}},
    {SystemAdInsertionA,     0xF0000600, {effect}},
    {SystemAdInsertionB,     0xF0000600, {effect}},
    {VoiceInsertion,         0xF0000600, {all}},
    {VoiceInsertionA,        0xF0000600, {effect}},
    {VoiceInsertionB,        0xF0000600, {effect}},
    {VoiceVocoder,           0xF0000600, {effect}},
    {VoiceCommon,            0xF0000700, {{VoiceCommonParam8::NumberOfElement, Last}}},
    {VoiceElement,           0xF0000700, {only(VoiceElementParam8::ElementAssign),
                                          {VoiceElementParam8::ElementGroupNumber, Last}}},
    {MicroTuning,            0xF0000900, {all}},
};
// clang-format on

constexpr auto commandsOfLists = [] {
    // Indexed by the list's enumerator. A list without a row keeps a null pointer, and of two rows
    // for the same list the later would win.
    std::array<const Commands*, ParameterListSum> found{};
    for (const auto& each : commands) found[static_cast<std::size_t>(each.list)] = &each;
    return found;
}();

// Null both for a list without commands and for a parameter outside its ranges, so callers need a
// single test.
const Commands* commandsOf(ParameterList list, std::uint16_t index) {
    const auto* found = commandsOfLists[static_cast<std::size_t>(list)];
    return found && found->contains(index) ? found : nullptr;
}

bool isOfVoice(const LiveList& list) {
    // Depends on the order of ParameterList: VoiceName and whatever follows it counts as the
    // voice's and uses the voice's buffer.
    return list.list >= VoiceName;
}
// They are those of voice mode.
bool isOfSystemEffects(const LiveList& list) {
    // Every enumerator between these two counts, so a list inserted there would be told in voice
    // mode only.
    return list.list >= SystemMasterEffect && list.list <= SystemAdInsertionB;
}
bool isOfAdInsertion(const LiveList& list) {
    return list.list == AdInsertionA || list.list == AdInsertionB || list.list == SystemAdInsertionA ||
           list.list == SystemAdInsertionB;
}

// The number of the part, in the command word.
std::uint16_t partOf(const LiveList& list) {
    // The result is joined to the command word: part 5 turns 0xF0000200 into 0xF0000205. The A/D
    // input has a fixed number instead, and lists that belong to no part give 0, which leaves the
    // word as it is.
    if (isOfAdInsertion(list)) return InsertionUnitManagementTool::AdInputPart;
    if (isOfVoice(list)) return list.part;
    return list.list == Part || list.list == PartEq ? list.number : 0;
}

// The switches that let the controller sets act on an element share a byte, and so do those of the LFO sets.
struct SharedSwitches {
    std::uint8_t byte;
    bool isLast; // of the parameters in the byte
};
// Builds the byte from the values in the model, the changed one included, so the model must hold
// the new value before this runs. A parameter that is alone in its byte gives nullopt and goes out
// as it is.
std::optional<SharedSwitches> sharedSwitches(const LiveList& element, std::uint16_t index) {
    const auto place = findParameter(Program::NormalVoice, VoiceElement, index);
    const auto shared = sharedFields(*place.block, *place.field);
    if (shared.size() == 1) return std::nullopt;
    std::uint8_t bytes[2] = {};
    for (const auto& field : shared) field.encoding.put(element.value(field.parameter), bytes);
    // The switches are in the second of the two bytes. Comparing addresses finds the last field
    // only if both point into the same table, so sharedFields has to give a view of it and no
    // copy.
    return SharedSwitches{bytes[1], place.field == &shared.back()};
}

// How a common parameter of a performance acts on one of its parts.
struct CommonParameter {
    enum Effect : std::uint8_t { Moves, Scales, Switches };

    std::uint16_t common;
    std::uint16_t part;
    Effect effect = Moves;

    // Moves centres on 64 and stays within 0 to 127: 100 with 80 gives 116. Scales takes 127 as
    // the whole: 100 with 64 is 6400 / 127, cut to 50. Switches needs both to be on, so 1 with 0
    // gives 0.
    int applied(int value, int by) const {
        if (effect == Scales) return value * by / Maximum;
        if (effect == Switches) return value & by;
        return offsetData(value, by, Maximum);
    }
};

constexpr CommonParameter commonParameters[] = {
    {MultiCommonParam8::Pan, MultiPartParam8::Pan},
    {MultiCommonParam8::AegAttackTime, MultiPartParam8::AegAttackTime},
    {MultiCommonParam8::AegDecayTime, MultiPartParam8::AegDecayTime},
    {MultiCommonParam8::AegSustainLevel, MultiPartParam8::AegSustainLevel},
    {MultiCommonParam8::AegReleaseTime, MultiPartParam8::AegReleaseTime},
    {MultiCommonParam8::FegAttackTime, MultiPartParam8::FegAttackTime},
    {MultiCommonParam8::FegDecayTime, MultiPartParam8::FegDecayTime},
    {MultiCommonParam8::FegReleaseTime, MultiPartParam8::FegReleaseTime},
    {MultiCommonParam8::FegDepth, MultiPartParam8::FegDepth},
    {MultiCommonParam8::CutoffFrequency, MultiPartParam8::FilterCutoffFrequency},
    {MultiCommonParam8::Resonance, MultiPartParam8::FilterResonanceWidth},
    {MultiCommonParam8::Volume, MultiPartParam8::Volume, CommonParameter::Scales},
    {MultiCommonParam8::PortamentoTime, MultiPartParam8::PortamentoTime},
    {MultiCommonParam8::PortamentoSwitch, MultiPartParam8::PortamentoSwitch, CommonParameter::Switches},
    {MultiCommonParam8::ReverbSend, MultiPartParam8::ReverbSend, CommonParameter::Scales},
    {MultiCommonParam8::ChorusSend, MultiPartParam8::ChorusSend, CommonParameter::Scales},
};

// Searches by either column: followMultiCommon starts from the common parameter, followPart from
// the part's. Null means that the two have nothing to do with each other and the value stands for
// itself.
const CommonParameter* findCommon(std::uint16_t CommonParameter::*key, std::uint16_t index) {
    const auto* found = std::ranges::find(commonParameters, index, key);
    return found == std::end(commonParameters) ? nullptr : found;
}

// What is kept with the part of a multi. In voice mode the voice has it, from "Pan" on.
constexpr std::uint16_t partOfVoiceParameters[] = {
    MultiPartParam8::Pan,
    MultiPartParam8::NoteShift,
    MultiPartParam8::AegAttackTime,
    MultiPartParam8::AegDecayTime,
    MultiPartParam8::AegSustainLevel,
    MultiPartParam8::AegReleaseTime,
    MultiPartParam8::FegAttackTime,
    MultiPartParam8::FegDecayTime,
    MultiPartParam8::FegReleaseTime,
    MultiPartParam8::FegDepth,
    MultiPartParam8::FilterCutoffFrequency,
    MultiPartParam8::FilterResonanceWidth,
};
// The distance from Pan is the index into the table in followVoiceCommon, so there must be one
// entry for each parameter up to Resonance. This checks the count but not the order.
static_assert(VoiceCommonParam8::Pan + std::size(partOfVoiceParameters) - 1 == VoiceCommonParam8::Resonance);

// The element parameters that the common ones of the metronome's voice move, and how far they go.
struct CommonOffset {
    std::uint16_t element;
    std::uint16_t common;
    std::uint8_t maximum = Maximum;
};
// One common parameter may move several of the element, as AegDecayTime does with both decay
// times, but an element parameter stands here once, so the first match is the right one.
constexpr CommonOffset metronomeOffsets[] = {
    {VoiceElementParam8::AegAttackTime, VoiceCommonParam8::AegAttackTime},
    {VoiceElementParam8::AegDecay1Time, VoiceCommonParam8::AegDecayTime},
    {VoiceElementParam8::AegDecay2Time, VoiceCommonParam8::AegDecayTime},
    {VoiceElementParam8::AegReleaseTime, VoiceCommonParam8::AegReleaseTime},
    {VoiceElementParam8::AegDecay2Level, VoiceCommonParam8::AegSustainLevel},
    {VoiceElementParam8::FilterCutoffFrequency, VoiceCommonParam8::CutoffFrequency, 255},
    {VoiceElementParam8::FilterResonance, VoiceCommonParam8::Resonance},
    {VoiceElementParam8::FegAttackTime, VoiceCommonParam8::FegAttackTime},
    {VoiceElementParam8::FegDecay1Time, VoiceCommonParam8::FegDecayTime},
    {VoiceElementParam8::FegDecay2Time, VoiceCommonParam8::FegDecayTime},
    {VoiceElementParam8::FegReleaseTime, VoiceCommonParam8::FegReleaseTime},
    {VoiceElementParam8::FegDepth, VoiceCommonParam8::FegDepth},
};

void resendEffects(BlockNodeArray& blocks) {
    for (std::uint16_t i = 0; i < blocks.getElementSum(); ++i)
        if (auto& block = blocks.getElement(i)->param16; block.value(EffectParam16::TypeIndex) != 0)
            block.resendEffect();
}

} // namespace

// Asks once whether there is a tone generator. The watches are set up either way; tell and the
// waveform's watch look at the answer on each change.
ToneGenerator::ToneGenerator(const InstrumentLink& link)
    : m_link(link), m_isThere(link.bridge.hasToneGenerator()) {
    // The handlers below keep a reference to the tools, which must therefore outlive the watches.
    auto& tools = link.tools;
    for (std::uint16_t part = 0; part < link.models.getVoiceModels()->getPartSum(); ++part)
        m_watches.add(link.models.getVoiceModel(part)->common.type, [&tools, part](auto, std::uint8_t type) {
            if (type == VoiceParameterModel::NormalVoice)
                tools.sendBulkTriggerToNormalVoice(part);
            else
                tools.sendBulkTriggerToDrumVoice(part);
        });
    auto& additional = *link.models.getAdditionalModel();
    m_watches.addSender(additional.tempo.param16,
                        [&tools](auto, std::uint16_t tempo) { tools.sendTgiTempo(tempo); });
    m_watches.addSender(additional.system.param8, [&tools](std::uint16_t index, std::uint8_t value) {
        using namespace ADD::SystemParam8;
        // The first argument tells the A/D input, 0, from audio playback, 1. Other parameters of
        // this list are passed over.
        if (index == AdInputSwitch) tools.sendTgiSystemSwitch(0, value);
        if (index == AudioVolume) tools.sendTgiSystemTable(1, value);
        if (index == AudioPlaySwitch) tools.sendTgiSystemSwitch(1, value);
    });
    watchMetronome();
    watchWaveform();
}

// The metronome's voice is transferred as a whole.
void ToneGenerator::watchMetronome() {
    auto& voice = *m_link.models.getMetronomeModel();
    constexpr auto part = static_cast<std::uint8_t>(VoiceParameterModel::MetronomePart);
    // The handlers keep copies of this description, but it points at the live block, so they read
    // current values through it.
    const LiveList common{VoiceCommon, part, 0, false, &voice.common.param8};
    m_watches.addSender(voice.common.param8, [=, this](std::uint16_t index, std::uint8_t value) {
        if (isTransferred(common)) tell(common, index, value);
    });
    for (std::uint8_t i = 0; i < voice.getElementSum(); ++i) {
        const LiveList element{VoiceElement, part, i, false, &voice.elements.getElement(i)->param8};
        m_watches.addSender(voice.elements.getElement(i)->param8, [=, this](std::uint16_t index,
                                                                            std::uint8_t value) {
            if (!isTransferred(element)) return;
            const auto* moved = std::ranges::find(metronomeOffsets, index, &CommonOffset::element);
            if (moved == std::end(metronomeOffsets)) return tell(element, index, value);
            // The offset is read when the element is told, and a changed common parameter brings
            // no new record for the elements. In a transfer the common block therefore has to be
            // in place first. A release time of 90 with an offset of 50 goes out as 76.
            const auto sum = offsetData(value, static_cast<int>(common.value(moved->common)), moved->maximum);
            tell(element, index, static_cast<std::uint8_t>(sum));
        });
    }
}

// The waveform that is worked on: the instrument has no place for it.
void ToneGenerator::watchWaveform() {
    // Element 0 and keybank 0 of the model stand for whichever are worked on; the real numbers are
    // added to each record below.
    auto& element = *m_link.models.getWaveformModel()->parts.getElement(0)->elements.getElement(0);
    auto& keybank = *element.keybanks.getElement(0);
    const auto watch = [this](auto& block, bool isKeybank, std::uint16_t last) {
        m_watches.addSender(block, [=, this](std::uint16_t index, auto value) {
            constexpr std::uint32_t Waveform = 0xF0000800;
            const bool isCollected = m_link.actions.isStatus(ActionStatus_WaveformTransfer);
            if (!m_isThere || index > last) return;
            // Under GroupId_Answer no single change is handed over, but a transfer collects
            // regardless of the group.
            if (!isCollected && m_link.context.getGroupId() == GroupId_Answer) return;
            auto& waveform = *m_link.models.getWaveformModel();
            auto& buffer = *m_link.tools.getWaveformTgiBuffer();
            // The common parameters of the element use 0 here. A keybank's number is split into
            // two bytes, so 0x0102 becomes 01 02 in the code.
            const auto number = isKeybank ? waveform.getCurrentKeybank() : std::uint16_t{0};
            buffer.addParameterInterface({static_cast<std::uint8_t>(waveform.getCurrentElement()),
                                          static_cast<std::uint8_t>(number >> 8),
                                          static_cast<std::uint8_t>(number)},
                                         std::uint32_t{value});
            // A single change goes out at once, with the part in the command word. In a transfer
            // the records stay in the buffer.
            if (!isCollected) hand(buffer, Waveform | waveform.getCurrentPart());
        });
    };
    watch(element.common.param16, false, 1);
    watch(keybank.param8, true, 18);
    watch(keybank.param16, true, 5);
    watch(keybank.param32, true, 6); // not the start addresses
}

void ToneGenerator::follow(const LiveList& list, std::uint16_t index, std::uint32_t value) {
    switch (list.list) {
    case System:
        // A pedal's hold is ended before its new control number is told.
        followSystem(index, value);
        return tell(list, index, value);
    case MultiCommon:
        // This list has no row in the table of commands; its changes reach the tone generator
        // through the parts or the A/D input.
        return followMultiCommon(index, value);
    case Part:
        return followPart(list, index, value);
    case AudioInput:
        // This switch hands out or takes back an insertion unit and is not told as a parameter.
        if (index == AudioInputPartParam8::InsertionSwitch) return switchAudioInputInsertion(value == 1);
        return tell(list, index, value);
    case VoiceCommon:
        return followVoiceCommon(list, index, value);
    case VoiceInsertion:
        tell(list, index, value);
        // The connection is told first, then the effects that it uses. During a transfer no
        // effects are resent from here.
        if (!isTransferred(list)) connectVoice(list.part, value);
        return;
    default:
        return tell(list, index, value);
    }
}

void ToneGenerator::initialized(const LiveList& list) {
    // The flag is kept for each list and says that recordEffect has sent a new type. Once the
    // type's parameters have been reset, type and preset go out again.
    auto& hasPresetChange = m_presetChanges[static_cast<std::size_t>(list.list)];
    if (hasPresetChange && (!isOfSystemEffects(list) || m_link.mode.isStateVoice())) {
        auto& buffer = isOfVoice(list) ? *m_link.tools.getVoiceTgiBuffer() : *m_link.tools.getTgiBuffer();
        if (record(buffer, list, Preset, list.value(Preset)))
            hand(buffer, commandsOf(list.list, Preset)->word | partOf(list));
    }
    // Has to come last, because record sets the flag again on its way through recordEffect.
    hasPresetChange = false;
}

bool ToneGenerator::isTransferred(const LiveList& list) const {
    return isOfVoice(list) && m_link.actions.isStatus(ActionStatus_VoiceTransfer);
}

void ToneGenerator::tell(const LiveList& list, std::uint16_t index, std::uint32_t value) {
    if (!m_isThere) return;
    const auto* command = commandsOf(list.list, index);
    const bool isCollected = isTransferred(list);
    // A parameter without a command ends here, and so does a single change under GroupId_Answer. A
    // transfer collects its records whatever the group.
    if (!command || (!isCollected && m_link.context.getGroupId() == GroupId_Answer)) return;
    if (isOfSystemEffects(list) && !m_link.mode.isStateVoice()) return;
    // Voices have a buffer of their own, so commands for other lists can go out during a voice
    // transfer without taking the collected records along.
    auto& buffer = isOfVoice(list) ? *m_link.tools.getVoiceTgiBuffer() : *m_link.tools.getTgiBuffer();
    if (record(buffer, list, index, value) && !isCollected) hand(buffer, command->word | partOf(list));
}

void ToneGenerator::hand(TGInterfaceBuffer& buffer, std::uint32_t command) {
    // The bridge gets a pointer into the buffer, which is reused afterwards. Without the reset,
    // the next command would begin with the old records.
    m_link.bridge.sendTgCommand(command, buffer.getPointer());
    buffer.resetUsed();
}

// False when there is nothing to tell.
bool ToneGenerator::record(TGInterfaceBuffer& buffer, const LiveList& list, std::uint16_t index,
                           std::uint32_t value) {
    // Stays zero unless a case fills it in: byte 1 holds an element or a unit, byte 2 a number of
    // the micro tuning.
    TGInterfaceBuffer::Bytes code{};
    std::uint8_t unit;
    switch (list.list) {
    case System:
        // Turned round for the tone generator: 0 becomes 1 and anything else 0.
        if (index == SystemParam8::FootSwitchSustainPedalSelect) value = value == 0;
        break;
    case MicroTuning:
        code[2] = list.number;
        // Flipping the top bit moves the middle from 128 to 0: 129 becomes 1, and 127 becomes 255,
        // which is -1 as a signed byte.
        value ^= 0x80; // signed
        break;
    case Part:
        // Detune is the one parameter of the part that is split into half-bytes: 0x85 goes out as
        // 0, 0, 8, 5.
        if (index != MultiPartParam8::Detune) break;
        buffer.addParameterInterfaceType3(code, static_cast<std::uint16_t>(value));
        return true;
    case MasterEq:
    case SystemMasterEq:
        // While bypassed, the equalizer is told its default values and the model keeps the set
        // ones, so resending them later brings them back.
        if (m_link.models.getAdditionalModel()->bypass.param8.value(ADD::BypassParam8::MasterEq) == 1)
            value = masterEqParam8Spec[index].defaultValue;
        break;
    case VoiceCommon:
        if (index == VoiceCommonParam8::MonoPolyMode) value = value == 0;
        break;
    case VoiceElement:
        code[1] = list.number;
        // A change of one switch sends the whole byte. In a transfer every switch would send it
        // again, so all but the last are passed over.
        if (const auto shared = sharedSwitches(list, index)) {
            if (isTransferred(list) && !shared->isLast) return false; // the last one brings them all
            value = shared->byte;
        }
        break;
    case VoiceInsertion:
        // Without a unit the connection is not told. It is resent from switchPartInsertion when
        // the part gets one.
        if (!units().findUnitOfPart(list.part, unit)) return false;
        code[1] = units().tgiUnitCode(unit);
        break;
    default:
        // Wide lists that arrive here are effects, apart from the master tuning, which goes out as
        // a plain number.
        if (list.isWide && list.list != MasterTune) return recordEffect(buffer, list, index, value);
    }
    buffer.addParameterInterface(code, value);
    return true;
}

// The type goes out as a whole, with the preset, and once more when the type's parameters have been reset.
// Insertion effects are told only while one of the insertion units serves the part.
bool ToneGenerator::recordEffect(TGInterfaceBuffer& buffer, const LiveList& list, std::uint16_t index,
                                 std::uint32_t value) {
    const bool isInsertion = isOfVoice(list) || isOfAdInsertion(list);
    TGInterfaceBuffer::Bytes code{};
    if (isInsertion) {
        std::uint8_t unit;
        // The vocoder is told only for the part that has the first unit; any other unit would not
        // do.
        if (list.list == VoiceVocoder && units().getUnitPart(0) != list.part) return false;
        if (!units().findUnitOfPart(partOf(list), unit)) return false;
        code[1] = units().tgiUnitCode(unit);
    }
    auto& hasPresetChange = m_presetChanges[static_cast<std::size_t>(list.list)];
    // Parameters that come after a new type carry a mark until initialized clears the flag: 300
    // gives 00 00 02 2C without it and 00 00 82 2C with it.
    if (index > Preset) {
        buffer.addEffectParameterInterface(code, static_cast<std::uint16_t>(value), hasPresetChange);
        return true;
    }
    using namespace ADD::BypassParam8;
    const auto isBypassed = [&](std::uint16_t effect) {
        return m_link.models.getAdditionalModel()->bypass.param8.value(effect) == 1;
    };
    // A bypassed effect is told as type 0. The model keeps the real type, and the parameters go
    // out as usual.
    const bool isOff = (isInsertion && isBypassed(InsertionEffect)) ||
                       (list.list == ReverbUnit && isBypassed(ReverbEffect)) ||
                       (list.list == ChorusUnit && isBypassed(ChorusEffect));
    // The two halves make one number, 2 and 0x40 giving 0x0240. Outside a transfer the top bit is
    // added, which makes it 0x8240, and the flag for the parameters that follow is set.
    auto type = isOff ? 0 : list.value(EffectParam16::TypeMsb) << 8 | list.value(EffectParam16::TypeLsb);
    if (!isTransferred(list)) {
        type |= 0x8000;
        hasPresetChange = true;
    }
    buffer.addParameterInterface(code, type);
    return true;
}

void ToneGenerator::followSystem(std::uint16_t index, std::uint32_t value) {
    using namespace SystemParam8;
    // What a controller of the instrument sends.
    constexpr std::uint16_t controlNumbers[] = {RbControlNumber,         Assign1ControlNumber,
                                                Assign2ControlNumber,    BcControlNumber,
                                                AssignableSwitch1Assign, AssignableSwitch2Assign};
    if (index == AnalogInsertionConnectType) connectAudioInput(value);
    // Goes on only when one of these six has just been given the number of the sustain pedal.
    if (value != ControlNumber_Sustain ||
        std::ranges::find(controlNumbers, index) == std::end(controlNumbers))
        return;
    // The new controller stands where it stands, so what a pedal held before would never end.
    const auto channelSum = m_link.mode.isStateDemo() ? 0 : m_link.mode.partSum();
    for (int channel = 0; channel < channelSum; ++channel)
        m_link.tools.sendTgiSustainOff(static_cast<std::uint8_t>(channel));
}

// In a performance, some of the common parameters act on those of the parts.
void ToneGenerator::followMultiCommon(std::uint16_t index, std::uint32_t value) {
    using namespace MultiCommonParam8;
    const bool isEq = index >= EqLowFrequency && index <= EqHighGain;
    const auto* parameter = findCommon(&CommonParameter::common, index);
    if (isEq || parameter) {
        // Under this group the resent values reach the tone generator but cause neither a message
        // to the instrument nor an edit mark.
        const GroupIdScope scope(m_link.context, GroupId_Mirror);
        const bool isPerformance = m_link.mode.isStatePerformance();
        const bool toAll = isPerformance && (index == ReverbSend || index == ChorusSend);
        auto& parts = m_link.models.getMultiModel()->parts;
        // A performance has fewer parts than the multi may hold. Taking the smaller number keeps
        // the loop inside the block of parts.
        const auto partSum = isPerformance
                                 ? std::min(parts.getElementSum(), MultiParameterModel::PerformancePartSum)
                                 : parts.getElementSum();
        // The stored values of the parts don't change. Resending one makes followPart combine it
        // with the new common value.
        for (std::uint16_t i = 0; i < partSum; ++i) {
            auto& part = *parts.getElement(i);
            // The subtraction relies on the part's equalizer having its parameters in the same
            // order as the common ones from EqLowFrequency on.
            if (isEq)
                part.eq.param8.resend(index - EqLowFrequency);
            else if (toAll)
                part.param8.announce(parameter->part);
            else
                part.param8.resend(parameter->part);
        }
    }
    if (index == AnalogInsertionConnectType) connectAudioInput(value);
}

void ToneGenerator::followPart(const LiveList& list, std::uint16_t index, std::uint32_t value) {
    using namespace MultiPartParam8;
    // Comes before the test for answers, so that the units keep in step with the switch whatever
    // the group.
    if (index == InsertionSwitch) return switchPartInsertion(list.number, value == 1);
    if (m_link.context.getGroupId() == GroupId_Answer) return;

    // What the part sounds like with the common parameters.
    auto sounding = static_cast<int>(value);
    // Outside a performance there is no common parameter to apply, and the part's value stands
    // alone.
    const auto* parameter =
        m_link.mode.isStatePerformance() ? findCommon(&CommonParameter::part, index) : nullptr;
    if (parameter)
        sounding = parameter->applied(sounding,
                                      m_link.models.getMultiModel()->common.param8.value(parameter->common));
    // Comes after the common parameter has been applied and the sum clamped. These go out as
    // signed offsets, so 30 becomes -34 and leaves as the byte 0xDE.
    if (index >= AegAttackTime && index <= FegDepth) sounding -= Neutral;
    // A part that is off, muted or not the solo one gets the part command first and then a 0 for
    // its switch, while the model keeps its own value. Voice mode is exempt.
    if (index == PartSwitch && !m_link.mode.isStateVoice() && (value == 0 || isPartSilenced(list.number))) {
        m_link.tools.sendTgiPartCommand(list.number);
        sounding = 0;
    }
    const auto sent = static_cast<std::uint8_t>(sounding);
    tell(list, index, sent);
    const bool isReceiveSwitch = index >= ReceiveControlChange && index <= ReceiveAssignableSwitch2;
    // The switch for volume and expression is repeated in multi and demo mode alone; the other
    // receive switches are repeated in every mode.
    const bool isForMultis = index == ReceiveVolumeExpression;
    if (index == AegDecayTime || index == FegDecayTime ||
        (isReceiveSwitch && (!isForMultis || m_link.mode.isStateMulti() || m_link.mode.isStateDemo())))
        tell(list, index, sent); // it has them twice
}

void ToneGenerator::followVoiceCommon(const LiveList& list, std::uint16_t index, std::uint32_t value) {
    using namespace VoiceCommonParam8;
    // From Pan to Resonance the multi has parameters for the same things, so these are told as the
    // part's. The others are told as the voice's.
    if (index < Pan || index > Resonance) return tell(list, index, value);
    // In the other modes the multi's values count, and the voice's are not told.
    if (!m_link.mode.isStateVoice()) return;
    // The multi keeps its own value.
    constexpr std::uint8_t NoShift = 64;
    // The note shift of a drum voice goes out as 64, whatever the voice holds.
    const bool isDrum =
        m_link.models.getVoiceModel(list.part)->getVoiceType() != VoiceParameterModel::NormalVoice;
    const GroupIdScope scope(m_link.context, GroupId_Mirror);
    // The value is given to those who follow the part without being stored there: a multi's pan of
    // 30 stays while the voice's 70 is told.
    m_link.models.getMultiModel()->parts.getElement(list.part)->param8.pass(
        partOfVoiceParameters[index - Pan],
        isDrum && index == NoteShift ? NoShift : static_cast<std::uint8_t>(value));
}

// While the user listens to one part alone, the others are off, and so are muted ones otherwise.
bool ToneGenerator::isPartSilenced(std::uint16_t part) const {
    auto& additional = *m_link.models.getAdditionalModel();
    auto& common = additional.common.param8;
    // Solo comes first: while it is on, the selected part sounds even if it is muted, and the mute
    // switches of the others don't matter.
    if (common.value(ADD::CommonParam8::PartSoloSwitch) == 1)
        return common.value(ADD::CommonParam8::CurrentSelectPart) != part;
    return additional.parts.getElement(part)->param8.value(ADD::PartParam8::PartMuteSwitch) == 1;
}

void ToneGenerator::switchParts(std::uint16_t first, std::uint16_t sum) {
    const GroupIdScope scope(m_link.context, GroupId_Mirror);
    auto& multi = *m_link.models.getMultiModel();
    // Resending the switch makes followPart ask isPartSilenced again, so the solo and mute
    // settings must be in the model before the call. Parts behind the last one are cut off.
    for (auto part = first; part < first + sum && part < multi.getPartSum(); ++part)
        multi.parts.getElement(part)->param8.resend(MultiPartParam8::PartSwitch);
}

void ToneGenerator::switchElements(std::uint16_t part, std::uint16_t first, std::uint16_t sum) {
    const GroupIdScope scope(m_link.context, GroupId_Mirror);
    auto& elements = m_link.models.getVoiceModel(part)->elements;
    // Unlike in switchParts there is no upper limit here, so first and sum have to stay within the
    // elements of the voice.
    for (auto i = first; i < first + sum; ++i)
        elements.getElement(i)->param8.resend(VoiceElementParam8::ElementAssign);
}

// The bypass switch must already be in the model when this is called: the effects are resent
// unchanged, and record and recordEffect look at the switch to decide what goes out.
void ToneGenerator::bypass(std::uint16_t effect) {
    const GroupIdScope scope(m_link.context, GroupId_Mirror);
    auto& multi = *m_link.models.getMultiModel();
    auto& system = *m_link.models.getSystemModel();
    auto& tools = m_link.tools;
    const bool isVoiceMode = m_link.mode.isStateVoice();
    std::uint8_t unit;
    switch (effect) {
    case ADD::BypassParam8::ReverbEffect:
        return multi.reverb.param16.resendEffect();
    case ADD::BypassParam8::ChorusEffect:
        return multi.chorus.param16.resendEffect();
    case ADD::BypassParam8::MasterEq:
        // Voice mode uses the system's equalizer, the performance and multi modes the multi's. In
        // demo mode neither is resent.
        if (isVoiceMode) system.masterEq.param8.resendAll();
        if (m_link.mode.isStatePerformance() || m_link.mode.isStateMulti()) multi.masterEq.param8.resendAll();
        return;
    case ADD::BypassParam8::InsertionEffect:
        for (std::uint8_t part = 0; part < AdditionalParameterModel::PartSum; ++part) {
            // A part without a unit has no insertion effect to switch, and recordEffect would
            // refuse it anyway.
            if (!units().findUnitOfPart(part, unit)) continue;
            auto& insertion = m_link.models.getVoiceModel(part)->insertion;
            // With the vocoder connected the two blocks are out of use, so its own effect is
            // resent in their place.
            if (insertion.param8.value(VoiceInsertionParam8::ConnectType) == ConnectType_Vocoder)
                insertion.param16.resendEffect();
            else
                resendEffects(insertion.blocks);
            tools.sendTgiBypassCommand(part);
        }
        if (!units().findUnitOfPart(InsertionUnitManagementTool::AdInputPart, unit)) return;
        // In voice mode the effects of the A/D input are kept with the system, otherwise with the
        // multi.
        resendEffects((isVoiceMode ? system.adInsertion : multi.adInsertion).blocks);
        tools.sendTgiBypassCommand(InsertionUnitManagementTool::AdInputPart);
    }
}

InsertionUnitManagementTool& ToneGenerator::units() const {
    return *m_link.models.getInsertionUnitManagementTool();
}

void ToneGenerator::sendUnitCommand(std::uint32_t command, const TGInterfaceBuffer::Bytes& code,
                                    std::uint32_t value) {
    // Shared with the lists outside the voices. Those empty it after every record, so this command
    // holds a single one.
    auto& buffer = *m_link.tools.getTgiBuffer();
    buffer.addParameterInterface(code, value);
    hand(buffer, command);
}

// Gives the part, or the A/D input, the lowest free unit, if it has none yet, or takes its unit away.
void ToneGenerator::switchInsertion(std::uint16_t user, bool on) {
    constexpr std::uint32_t UnitOfPart = 0xF0000100;
    std::uint8_t unit;
    // A user who has a unit goes on with it, whether switched on again or off. Without one,
    // switching off has nothing to do, and switching on ends here when no unit is free.
    if (!units().findUnitOfPart(user, unit) && !(on && units().findFreeUnit(unit))) return;
    // The unit found above is now entered and told under the number that stands for no user.
    if (!on) user = InsertionUnitManagementTool::FreeUnit;
    units().setUnitPart(unit, user);
    sendUnitCommand(UnitOfPart, {0, 0, units().tgiUnitSubCode(unit)}, user);
}

void ToneGenerator::switchPartInsertion(std::uint16_t part, bool on) {
    std::uint8_t unit;
    // Must come before the switching, which would give part 0 the lowest free unit, and that need
    // not be the first.
    if (on && part == 0 && !units().findUnitOfPart(part, unit)) clearFirstUnit();
    switchInsertion(part, on);
    if (!on || m_link.actions.isStatus(ActionStatus_ReflectMulti)) return;
    const GroupIdScope scope(m_link.context, GroupId_Mirror);
    // The unit knows nothing of this voice yet. Resending the connection leads through follow to
    // connectVoice and so to the effects, which recordEffect accepts now that the part has a unit.
    m_link.models.getVoiceModel(part)->insertion.param8.resend(VoiceInsertionParam8::ConnectType);
}

// The unit is new to the effects of the A/D input, of which the system has those of voice mode.
void ToneGenerator::switchAudioInputInsertion(bool on) {
    switchInsertion(InsertionUnitManagementTool::AdInputPart, on);
    if (!on) return;
    const GroupIdScope scope(m_link.context, GroupId_Mirror);
    // In voice mode the resent connection gets to connectAudioInput through followSystem, and
    // nothing more is done.
    if (m_link.mode.isStateVoice())
        return m_link.models.getSystemModel()->system.param8.resend(SystemParam8::AnalogInsertionConnectType);
    auto& multi = *m_link.models.getMultiModel();
    // Gets to connectAudioInput through followMultiCommon. The effects are announced after it,
    // when the connection has been told.
    multi.common.param8.resend(MultiCommonParam8::AnalogInsertionConnectType);
    for (std::uint16_t i = 0; i < multi.adInsertion.blocks.getElementSum(); ++i)
        multi.adInsertion.blocks.getElement(i)->param16.announceEffect();
}

// The first part always has the first unit. Whoever has it gets another by being switched off and on.
void ToneGenerator::clearFirstUnit() {
    const auto user = units().getUnitPart(0);
    // If the first unit is free, the search for the lowest free one will find it without further
    // help.
    if (user == InsertionUnitManagementTool::FreeUnit) return;
    const GroupIdScope scope(m_link.context, GroupId_Mirror);
    // Written into the model, so that the switch takes its usual way to switchInsertion, which
    // frees or assigns the unit. It ends at 1 again.
    const auto write = [&](std::uint8_t value) {
        auto& multi = *m_link.models.getMultiModel();
        if (user == InsertionUnitManagementTool::AdInputPart)
            multi.audioInputParts.getElement(0)->param8.writeAnyway(AudioInputPartParam8::InsertionSwitch,
                                                                    value);
        else
            multi.parts.getElement(user)->param8.writeAnyway(MultiPartParam8::InsertionSwitch, value);
    };
    write(0);
    // Between the two writes the unit is reserved for part 0; otherwise its old user would get it
    // back as the lowest free one. With part 3 on the first unit and the second one free, part 3
    // moves to the second. If none is free, it is left without.
    units().setUnitPart(0, 0);
    write(1);
}

void ToneGenerator::connectAudioInput(std::uint32_t type) {
    constexpr std::uint32_t AdConnectType = 0xF0000640;
    std::uint8_t unit;
    // Without a unit the connection is not told; switchAudioInputInsertion resends it once the
    // input has one.
    if (units().findUnitOfPart(InsertionUnitManagementTool::AdInputPart, unit))
        sendUnitCommand(AdConnectType, {0, units().tgiUnitCode(unit)}, type);
}

// It gets the effects that are in use now.
void ToneGenerator::connectVoice(std::uint16_t part, std::uint32_t type) {
    const GroupIdScope scope(m_link.context, GroupId_Mirror);
    auto& insertion = m_link.models.getVoiceModel(part)->insertion;
    // Type 3 resends the vocoder's effect alone, types 0 to 2 the insertion blocks, and a higher
    // number nothing.
    if (type == ConnectType_Vocoder) return insertion.param16.resendEffect();
    if (type > ConnectType_Vocoder) return;
    for (std::uint16_t i = 0; i < insertion.blocks.getElementSum(); ++i)
        insertion.blocks.getElement(i)->param16.resendEffect();
}

} // namespace CMA
