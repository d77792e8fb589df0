/*
 * Handles the voice changes that need more than sending one value to one address. A new type
 * triggers a bulk of the whole voice, some common parameters are passed on to the part of the
 * multi, and element switches that share a byte go out as that byte. The remaining values pass to
 * VoiceUpdater::update(). The updates alter what is sent, while the voice model keeps its own
 * values.
 */
#include "cma/updaters/voiceupdaters.h"

#include "cma/models/multiparametermodel.h"
#include "cma/tables/packedparameters.h"

namespace CMA {

namespace {

// What the tone generator keeps with the part of a multi. In voice mode the voice has it, from "Pan" on.
constexpr std::uint16_t multiPartParameters[] = {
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
// A row is found by index minus Pan, so the rows must follow the order of the voice's parameters.
// The check ties the 12 rows to the range from Pan to Resonance, but it can't notice two rows that
// are swapped.
static_assert(VoiceCommonParam8::Pan + std::size(multiPartParameters) - 1 == VoiceCommonParam8::Resonance);

} // namespace

void VoiceCommonTypeConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& type,
                                           std::uint16_t) {
    const auto number = voiceOf(part).getPart();
    // Whatever isn't a normal voice takes the drum way.
    if (type == VoiceParameterModel::NormalVoice)
        m_tools.sendBulkTriggerToNormalVoice(number);
    else
        m_tools.sendBulkTriggerToDrumVoice(number);
}

void VoiceCommonParam8ConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                             std::uint16_t index) {
    using namespace VoiceCommonParam8;
    // This range returns early and so bypasses VoiceUpdater::update(). The value goes to the multi
    // part first, and the MIDI message follows unless a bulk is being carried out.
    if (index >= Pan && index <= Resonance) {
        updateToMultiPartParameter(part, value, index);
        if (!isTgiBulkExecut()) sendMidiMessageAndMark(part, value, index);
        return;
    }
    // The knob values are sent like other parameters, and in voice mode they then act as a
    // movement of the knob too.
    VoiceUpdater::update(part, value, index);
    if (!isStateVoice()) return;
    if (index == AssignableKnob1Value)
        receiveAssignableKnob(*m_assistant, SystemParam8::Assign1ControlNumber, value, getPartNumber(part));
    if (index == AssignableKnob2Value)
        receiveAssignableKnob(*m_assistant, SystemParam8::Assign2ControlNumber, value, getPartNumber(part));
}

// Only the updater that feeds the tone generator sees the value: the multi keeps its own.
void VoiceCommonParam8ConvertUpdater::updateToMultiPartParameter(ModelSrv::ModelPart* part,
                                                                 std::uint8_t value, std::uint16_t index) {
    // Outside voice mode the part of the multi has its own values, which the voice must not
    // override.
    if (!isStateVoice()) return;
    constexpr std::uint8_t NoShift = 64;
    const bool isDrum = voiceOf(part).getVoiceType() != VoiceParameterModel::NormalVoice;
    // The group is narrowed until the end of the function, so it must be set before pass() is
    // called.
    const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
    auto& multiPart = getMltModel()->parts.getElement(getPartNumber(part))->param8;
    // A drum voice passes 64 for its note shift, whatever it holds: 70 becomes 64, while a normal
    // voice passes 70.
    multiPart.pass(multiPartParameters[index - VoiceCommonParam8::Pan],
                   isDrum && index == VoiceCommonParam8::NoteShift ? NoShift : value);
}

// Gives nothing for a parameter that has no byte to share. Parameters of one byte must stand next
// to each other in the table, because the last one is known by the row after it: with bytes 3, 3,
// 4, the second row is last.
std::optional<SharedSwitches> sharedSwitches(ModelSrv::ModelPart& element, std::uint16_t index) {
    const auto* parameter = findPacked(voiceElementPacked, index);
    if (!parameter) return std::nullopt;
    const auto* next = parameter + 1;
    // The byte is put together from the stored values, so the model must already hold the change.
    return SharedSwitches{packedByte(voiceElementPacked, parameter->byte,
                                     [&](std::uint16_t i) { return storedValue<std::uint8_t>(element, i); }),
                          next == std::end(voiceElementPacked) || next->byte != parameter->byte};
}

void VoiceElementParam8ConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                              std::uint16_t index) {
    auto sent = value;
    if (const auto shared = sharedSwitches(*part, index)) {
        if (isTgiBulkExecut() && !shared->isLast) return; // the last one brings them all
        sent = shared->byte;
    }
    // The model keeps the assignment and 0 is merely sent, so the element can come back once it is
    // no longer silenced.
    if (index == VoiceElementParam8::ElementAssign && isSilenced(part)) sent = 0;
    VoiceUpdater::update(part, sent, index);
}

// While the user listens to one element alone, the others are off, and so are muted ones otherwise. The keys
// of a drum voice are neither.
bool VoiceElementParam8ConvertUpdater::isSilenced(ModelSrv::ModelPart* part) {
    // The bound also protects the lookup of the edited element below, which goes by this number.
    const auto element = getParentNodeId(part);
    if (element >= VoiceParameterModel::NormalElementSum ||
        voiceOf(part).getVoiceType() == VoiceParameterModel::DrumVoice)
        return false;
    auto* edited = getAddModel()->parts.getElement(getPartNumber(part));
    // Solo outranks mute. With solo on and element 2 selected, element 0 is silenced though it
    // isn't muted, and element 2 sounds even if it is.
    if (edited->param8.value(ADD::PartParam8::ElementSoloSwitch) == 1)
        return edited->param8.value(ADD::PartParam8::CurrentSelectElement) != element;
    return edited->elements.getElement(element)->param8.value(ADD::ElementParam8::ElementMuteSwitch) == 1;
}

} // namespace CMA
