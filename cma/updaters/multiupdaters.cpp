/*
 * Turns changes in a multi or performance into what the instrument and the tone generator get, and
 * manages which part has which insertion unit. When a common parameter changes, the parts resend
 * their own, and the common value is worked in as those go out. Such repeats run under
 * GroupId_Mirror, which holds back MIDI messages and edit marks but not the tone generator's
 * commands, so they don't pass for edits of the parts. Who has which unit is kept in the
 * assistant's InsertionUnitManagementTool, as one updater serves all parts.
 */
#include "cma/updaters/multiupdaters.h"

#include "cma/assistant/sendmessagetools.h"
#include "cma/models/multiparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/models/voiceparametermodel.h"
#include "cma/updaters/insertionupdaters.h"

namespace CMA {

namespace {

constexpr std::uint8_t Neutral = 64; // of a value that moves another
constexpr std::uint8_t Maximum = 127;

// How a common parameter of a performance acts on one of its parts.
struct CommonParameter {
    enum Effect : std::uint8_t { Moves, Scales, Switches };

    std::uint16_t common;
    std::uint16_t part;
    Effect effect = Moves;

    // Scaling treats 127 as full: a part volume of 100 with a common volume of 64 gives 6400 / 127
    // = 50, and with 127 it stays 100. A switch is on only if both the part and the common one are
    // on.
    int applied(int value, int by) const {
        if (effect == Scales) return value * by / Maximum;
        if (effect == Switches) return value & by;
        return offsetData(value, by, Maximum);
    }
};

// Searched from both sides: from the common parameter to find what the parts must resend, and from
// the part's to find what acts on it. No parameter is listed twice on either side, so the first
// match is the only one. Entries without an effect move the value.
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

// The key is the member to compare, so one function serves both directions. Null means that the
// index has no counterpart.
const CommonParameter* findCommon(std::uint16_t CommonParameter::*key, std::uint16_t index) {
    const auto* found = std::ranges::find(commonParameters, index, key);
    return found == std::end(commonParameters) ? nullptr : found;
}

} // namespace

void InsertionUnitUpdater::sendUnitCommand(std::uint32_t command, const TGInterfaceBuffer::Bytes& code,
                                           std::uint16_t value) {
    // The buffer is shared, and sendTgCommand() empties it after handing it over, so each call
    // starts clean for the next.
    m_tgBuffer->addParameInterface(code, std::uint32_t{value});
    sendTgCommand(command, *m_tgBuffer);
}

void InsertionUnitUpdater::switchInsertion(std::uint16_t part, bool on) {
    constexpr std::uint32_t UnitOfPart = 0xF0000100;
    std::uint8_t unit;
    // A part that has a unit keeps it, and the command is simply sent again. Without one,
    // switching on takes a free unit, while switching off, or finding none free, ends here with
    // nothing sent.
    if (!units().findUnitOfPart(part, unit) && !(on && units().findFreeUnit(unit))) return;
    const auto user = on ? part : InsertionUnitManagementTool::FreeUnit;
    units().setUnitPart(unit, user);
    sendUnitCommand(UnitOfPart, {0, 0, units().tgiUnitSubCode(unit)}, user);
}

void InsertionUnitUpdater::updateToAdInputInsertionConnectType(std::uint8_t type) {
    constexpr std::uint32_t AdConnectType = 0xF0000640;
    std::uint8_t unit;
    // Without a unit of its own the A/D input has nothing to connect, so the type is sent only
    // once switchInsertion() has given it one.
    if (units().findUnitOfPart(InsertionUnitManagementTool::AdInputPart, unit))
        sendUnitCommand(AdConnectType, {0, units().tgiUnitCode(unit)}, type);
}

void MultiCommonParam8ConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                             std::uint16_t index) {
    // Only the index is passed on, since the parts read the common value back from the model; it
    // must be stored there before this runs.
    updateToParts(index);
    if (index == MultiCommonParam8::AnalogInsertionConnectType) updateToAdInputInsertionConnectType(value);
    if (!isTgiBulkExecut()) sendMidiMessageAndMark(part, value, index);
}

void MultiCommonParam8ConvertUpdater::updateToParts(std::uint16_t index) {
    using namespace MultiCommonParam8;
    // The common EQ parameters lie in the same order as those of a part's EQ, so the distance from
    // EqLowFrequency is the index in the part's block. The reverse step is in
    // MultiPartEqParam8ConvertUpdater::update().
    const bool isEq = index >= EqLowFrequency && index <= EqHighGain;
    const auto* parameter = findCommon(&CommonParameter::common, index);
    if (!isEq && !parameter) return;

    const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
    const bool isPerformance = isStatePerformance();
    const bool toAll = isPerformance && (index == ReverbSend || index == ChorusSend);
    auto& parts = getMltModel()->parts;
    // A performance may use fewer parts than the model holds; those beyond its limit are left
    // alone.
    const auto partSum = isPerformance
                             ? std::min(parts.getElementSum(), MultiParameterModel::PerformancePartSum)
                             : parts.getElementSum();
    for (std::uint16_t i = 0; i < partSum; ++i) {
        if (isEq)
            parts.getElement(i)->eq.param8.resend(index - EqLowFrequency);
        else
            parts.getElement(i)->param8.resend(parameter->part, parameter->part, toAll);
    }
}

void MultiPartParam8ConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                           std::uint16_t index) {
    using namespace MultiPartParam8;
    const auto number = tgCommandOption(part);
    // The switch doesn't go to the tone generator as a parameter; what goes there is the
    // assignment of a unit. During a transfer that is all, otherwise MIDI and the edit mark
    // follow.
    if (index == InsertionSwitch) {
        updateToInsSwitch(number, value == 1);
        if (!isTgiBulkExecut()) sendMidiMessageAndMark(part, value, index);
        return;
    }
    sendMessageToNormal(part, value, index);
    if (index == AssignableKnob1Value)
        updateToAssignableKnobValue(number, value, SystemParam8::Assign1ControlNumber);
    if (index == AssignableKnob2Value)
        updateToAssignableKnobValue(number, value, SystemParam8::Assign2ControlNumber);
}

void MultiPartParam8ConvertUpdater::updateToAssignableKnobValue(std::uint16_t part, std::uint8_t value,
                                                                std::uint16_t controlNumber) {
    if (isStatePerformance() || isStateMulti() || isStateDemo())
        receiveAssignableKnob(*m_assistant, controlNumber, value, static_cast<std::uint8_t>(part));
}

void MultiPartParam8ConvertUpdater::updateToInsSwitch(std::uint16_t part, bool on) {
    std::uint8_t unit;
    // Has to come before switchInsertion(), which would otherwise give the first part whatever
    // unit is free. If it has one already, nothing needs to move.
    if (on && part == 0 && !units().findUnitOfPart(part, unit)) clearFirstUnit();
    switchInsertion(part, on);
    // A unit just assigned needs the effect of the part's voice, so that is resent below. While a
    // multi is being reflected this is left out.
    if (!on || m_assistant->getActionStateTool().isStatus(ActionStatus_ReflectMulti)) return;
    const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
    getVceModel(part)->insertion.param8.resend(0);
}

// The first part always has the first unit. Whoever has it gets another by being switched off and on.
void MultiPartParam8ConvertUpdater::clearFirstUnit() {
    const auto user = units().getUnitPart(0);
    if (user == InsertionUnitManagementTool::FreeUnit) return;
    const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
    const auto write = [&](std::uint8_t value) {
        auto& multi = *getMltModel();
        if (user == InsertionUnitManagementTool::AdInputPart)
            multi.audioInputParts.getElement(0)->param8.write(AudioInputPartParam8::InsertionSwitch, value,
                                                              true);
        else
            multi.parts.getElement(user)->param8.write(MultiPartParam8::InsertionSwitch, value, true);
    };
    // Say part 3 has unit 0 when part 0 is switched on. Writing 0 frees the unit through part 3's
    // own update, setUnitPart() then reserves it for part 0, and writing 1 makes part 3 look for
    // another, such as unit 1. Without the reservation in between, part 3 would get unit 0
    // straight back, being the lowest free one.
    write(0);
    units().setUnitPart(0, 0);
    write(1);
}

void MultiPartParam8ConvertUpdater::sendTgInterface(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                                    std::uint16_t index) {
    using namespace MultiPartParam8;
    auto sent = soundingValue(value, index);
    const auto number = tgCommandOption(part);
    // A part that is switched off or silenced gets a part command first and then the switch as 0,
    // whatever the model says. Voice mode skips this.
    if (index == PartSwitch && !isStateVoice() && (value == 0 || isSilenced(number))) {
        m_assistant->getSendMessageTools()->sendTgiPartCommand(static_cast<std::uint8_t>(number));
        sent = 0;
    }
    // The base class is named so that the call doesn't come back to this override.
    MultiUpdater::sendTgInterface(part, sent, index);
    const bool isReceiveSwitch = index >= ReceiveControlChange && index <= ReceiveAssignableSwitch2;
    const bool isForMultis = index == ReceiveVolumeExpression;
    if (index == AegDecayTime || index == FegDecayTime ||
        (isReceiveSwitch && (!isForMultis || isStateMulti() || isStateDemo())))
        MultiUpdater::sendTgInterface(part, sent, index); // it has them twice
}

bool MultiPartParam8ConvertUpdater::drawUpTgIParameterCode(ModelSrv::ModelPart* part,
                                                           const std::uint8_t& value, std::uint16_t index) {
    if (index != MultiPartParam8::Detune) return MultiUpdater::drawUpTgIParameterCode(part, value, index);
    m_tgBuffer->addParameInterfaceType3({}, value);
    return true;
}

// While the user listens to one part alone, the others are off, and so are muted ones otherwise.
bool MultiPartParam8ConvertUpdater::isSilenced(std::uint16_t part) {
    auto& additional = *getAddModel();
    auto& common = additional.common.param8;
    // Solo takes precedence over mute: with part 2 selected, part 2 sounds even if it is muted,
    // and part 5 is silent even if it isn't.
    if (common.value(ADD::CommonParam8::PartSoloSwitch) == 1)
        return common.value(ADD::CommonParam8::CurrentSelectPart) != part;
    return additional.parts.getElement(part)->param8.value(ADD::PartParam8::PartMuteSwitch) == 1;
}

// What the part sounds like with the common parameters, as the tone generator counts.
std::uint8_t MultiPartParam8ConvertUpdater::soundingValue(std::uint8_t value, std::uint16_t index) {
    using namespace MultiPartParam8;
    int sounding = value;
    const auto* parameter = isStatePerformance() ? findCommon(&CommonParameter::part, index) : nullptr;
    if (parameter)
        sounding = parameter->applied(value, getMltModel()->common.param8.value(parameter->common));
    // These values are centred on 64 in the model and on 0 in the tone generator: 64 becomes 0,
    // and 54 becomes -10, which the cast to a byte turns into 246. The common parameter has to be
    // applied before, while both still count from 64.
    if (index >= AegAttackTime && index <= FegDepth) sounding -= Neutral;
    return static_cast<std::uint8_t>(sounding);
}

void MultiPartEqParam8ConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                             std::uint16_t index) {
    // The indexes of the frequencies, whose upper limits come from the spec table; the other
    // parameters go up to 127.
    constexpr std::uint16_t frequencies[] = {0, 2, 5};
    // Common EQ values belong to the multi model, so in voice mode the part's value goes out
    // unchanged.
    if (isStateVoice()) return sendMessageToNormal(part, value, index);
    const bool isFrequency = std::ranges::find(frequencies, index) != std::end(frequencies);
    const auto maximum = isFrequency ? multiPartEqParam8Spec[index].maxValue : Maximum;
    const auto offset = getMltModel()->common.param8.value(MultiCommonParam8::EqLowFrequency + index);
    sendMessageToNormal(part, static_cast<std::uint8_t>(offsetData(value, offset, maximum)), index);
}

void MultiAudioInputPartParam8ConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                                     std::uint16_t index) {
    if (index != AudioInputPartParam8::InsertionSwitch) return sendMessageToNormal(part, value, index);
    // The unit must be assigned before the effects are resent, because the connection type is
    // dropped while the A/D input has none.
    switchInsertion(InsertionUnitManagementTool::AdInputPart, value == 1);
    if (value == 1) updateToInsertionEffects();
    if (!isTgiBulkExecut()) sendMidiMessageAndMark(part, value, index);
}

// The unit is new to the effects of the A/D input, of which the system has those of voice mode.
void MultiAudioInputPartParam8ConvertUpdater::updateToInsertionEffects() {
    const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
    // In voice mode the connection type comes from the system model, and the blocks of the multi
    // are not resent.
    if (isStateVoice()) return getSysModel()->system.param8.resend(SystemParam8::AnalogInsertionConnectType);
    auto& multi = *getMltModel();
    multi.common.param8.resend(MultiCommonParam8::AnalogInsertionConnectType);
    for (std::uint16_t i = 0; i < multi.adInsertion.blocks.getElementSum(); ++i)
        resendEffect(multi.adInsertion.blocks.getElement(i)->param16, true);
}

} // namespace CMA
