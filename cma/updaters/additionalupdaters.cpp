/*
 * Carries changes of the editor's own state to the instrument and to the models that depend on it.
 * An update either sends a message for the changed value or resends parameters of the multi,
 * system or voice model, whose updaters then take switches such as solo, mute and bypass into
 * account. Resends run within a group scope for mirroring, which ends before the message of the
 * switch itself where that order matters. Comparing with a stored program is a matter of
 * transitions, so the updaters remember the last mode and flag.
 */
#include "cma/updaters/additionalupdaters.h"

#include "cma/assistant/sendmessagetools.h"
#include "cma/jobs/modelfreeze.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/arpeggioparametermodel.h"
#include "cma/models/multiparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/updaters/insertionupdaters.h"

#include <utility>

namespace CMA {

namespace {

using EditState = AdditionalParameterModel::EditStateParam8::EditState;

constexpr auto PartSum = AdditionalParameterModel::PartSum;

// Two values in two data bytes.
constexpr std::uint8_t pair(std::uint8_t first, std::uint16_t second) {
    // The first value lands in bit 7 and the second in the seven bits below, so pair(1, 3) gives
    // 131. The first may be 0 or 1 and the second at most 127; larger ones would be cut off or run
    // into each other.
    return static_cast<std::uint8_t>(first << 7 | second);
}

// Blocks of type 0 are left out.
void resendBlocks(BlockNodeArray& blocks) {
    for (std::uint16_t i = 0; i < blocks.getElementSum(); ++i) {
        auto& block = blocks.getElement(i)->param16;
        if (block.value(EffectParameterSpecTableInterface::Type) != 0) resendEffect(block);
    }
}

} // namespace

void AdditionalCommonParam8Updater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                           std::uint16_t index) {
    using namespace ADD::CommonParam8;
    switch (index) {
    case CurrentSelectPart:
        // The new selection is sent before the solo switch is handled. With solo on, another part
        // is now the one to be heard, so the part switches have to follow although the solo switch
        // itself hasn't changed.
        sendMidiMessageAndMark(part, value, index);
        if (getValueFromIndx(part, PartSoloSwitch) == 1) updateToSoloSwitch(part, 1);
        break;
    case ModeEditCompare:
        updateToModeEditCompare(value);
        break;
    case PartSoloSwitch:
        updateToSoloSwitch(part, value);
        break;
    case CompareStateFlag:
        updateToCompareStateFlag(value);
        break;
    default:
        break;
    }
}

// Resends the switch of every part that the current mode has, because solo affects the others as
// much as the selected one. The inner block ends the mirror scope before the message is sent.
void AdditionalCommonParam8Updater::updateToSoloSwitch(ModelSrv::ModelPart* part, std::uint8_t solo) {
    using namespace ADD::CommonParam8;
    {
        const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
        for (std::uint16_t i = 0; i < m_assistant->getGeneralStateTool().partSum(); ++i)
            getMltModel()->parts.getElement(i)->param8.resend(MultiPartParam8::PartSwitch);
    }
    // The message carries the selected part along with the switch, which is why a change of
    // selection has to send it again.
    sendMidiMessageAndMark(part, pair(solo, getValueFromIndx(part, CurrentSelectPart)), PartSoloSwitch);
}

// While the stored program is compared with the edited one, the models hold it and take no edits.
void AdditionalCommonParam8Updater::updateToModeEditCompare(std::uint8_t mode) {
    // Acts on the step from Edited to Comparing and back; other changes of mode are just
    // remembered. The two branches mirror each other: the program is exchanged while model updates
    // are still enabled, or enabled again, and the flag is set last.
    const auto last = std::exchange(m_lastMode, mode);
    if (last == EditState::Edited && mode == EditState::Comparing) {
        compareProgram<JOB::Kind_Begin>();
        enableModelUpdates(*m_assistant->getJobTools(), false);
        m_assistant->getJobTools()->setCompareStateFlag(true);
    } else if (last == EditState::Comparing && mode == EditState::Edited) {
        enableModelUpdates(*m_assistant->getJobTools(), true);
        compareProgram<JOB::Kind_End>();
        m_assistant->getJobTools()->setCompareStateFlag(false);
    }
}

// Asks for nothing in voice mode, where AdditionalPartParam8Updater compares the voice of a single
// part. The kind tells whether the comparison begins or ends.
template <JOB::Kind kind>
void AdditionalCommonParam8Updater::compareProgram() {
    if (isStatePerformance()) m_assistant->ask(Ask<EvtTyp_RecallCompareOfPerf, kind>{});
    if (isStateMulti() || isStateDemo()) m_assistant->ask(Ask<EvtTyp_RecallCompareOfMulti, kind>{});
}

void AdditionalCommonParam8Updater::updateToCompareStateFlag(std::uint8_t flag) {
    // An unchanged flag ends here. A new one is remembered even in a mode that doesn't send it,
    // such as performance, so it isn't sent later on when the same value comes again.
    if (std::exchange(m_lastCompare, flag) == flag) return;
    if (isStateVoice() || isStateMulti() || isStateDemo())
        m_assistant->getSendMessageTools()->sendCompareState(flag);
}

void AdditionalPartParam8Updater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                         std::uint16_t index) {
    using namespace ADD::PartParam8;
    // The block sits directly in its part's node, so the parent's id is the number of the part.
    const auto number = getParentNodeId(part);
    switch (index) {
    case CurrentSelectElement:
        // With element solo off, the selection has no effect on the assignments and nothing is
        // resent.
        if (getValueFromIndx(part, ElementSoloSwitch) == 1) updateToSoloSwitch(number);
        break;
    case ModeEditCompare:
        updateToModeEditCompare(number, value);
        break;
    case PartMuteSwitch:
        updateToMuteSwitch(part, value);
        break;
    case ElementSoloSwitch:
        updateToSoloSwitch(number);
        break;
    case AssignableSwitch1:
    case AssignableSwitch2:
        updateToAssignableSwitch(part, index);
        break;
    default:
        break;
    }
}

void AdditionalPartParam8Updater::updateToModeEditCompare(std::uint16_t part, std::uint8_t mode) {
    // The last mode is kept for each part, so that comparing one voice doesn't end or repeat the
    // comparison of another.
    const auto last = std::exchange(m_lastMode[part], mode);
    if (last == EditState::Edited && mode == EditState::Comparing) {
        m_assistant->ask(BeginVoiceComparison{part});
        enableVoiceUpdates(*m_assistant->getJobTools(), part, false);
        m_assistant->getJobTools()->setCompareStateFlag(true);
    } else if (last == EditState::Comparing && mode == EditState::Edited) {
        enableVoiceUpdates(*m_assistant->getJobTools(), part, true);
        m_assistant->ask(EndVoiceComparison{part});
        m_assistant->getJobTools()->setCompareStateFlag(false);
    }
}

void AdditionalPartParam8Updater::updateToMuteSwitch(ModelSrv::ModelPart* part, std::uint8_t mute) {
    const auto number = getParentNodeId(part);
    {
        const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
        // The editor's state can have more parts than the multi, and those have no switch to
        // resend. The message below goes out for them all the same.
        if (number < getMltModel()->getPartSum())
            getMltModel()->parts.getElement(number)->param8.resend(MultiPartParam8::PartSwitch);
    }
    sendMidiMessageAndMark(part, pair(mute, number), ADD::PartParam8::PartMuteSwitch);
}

// Solo on one element concerns the rest, so the assignment of all elements of the voice is resent.
// No message is sent for the solo switch itself.
void AdditionalPartParam8Updater::updateToSoloSwitch(std::uint16_t part) {
    const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
    for (std::uint16_t i = 0; i < AdditionalParameterModel::ElementSum; ++i)
        getVceModel(part)->elements.getElement(i)->param8.resend(VoiceElementParam8::ElementAssign);
}

void AdditionalPartParam8Updater::updateToAssignableSwitch(ModelSrv::ModelPart* part, std::uint16_t index) {
    using namespace ADD::PartParam8;
    // Both switches are read whichever has changed, since they share one value: switch 1 in bit 4,
    // switch 2 in bit 5 and the part in the low four bits. With the second alone on in part 3, the
    // switches give 2 and the value is 2 << 4 | 3, or 35.
    const int switches = (getValueFromIndx(part, AssignableSwitch1) == 1) |
                         (getValueFromIndx(part, AssignableSwitch2) == 1) << 1;
    const auto value = static_cast<std::uint8_t>(switches << 4 | getParentNodeId(part));
    if (!isTgiBulkExecut()) sendMidiMessageAndMark(part, value, index);
}

void AdditionalElementParam8Updater::update(ModelSrv::ModelPart* part, const std::uint8_t&,
                                            std::uint16_t index) {
    if (index != ADD::ElementParam8::ElementMuteSwitch) return;
    const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
    // From the element's block, the parent is the element, the next node up the list of elements,
    // and the third the part whose voice is needed.
    auto& voice = *getVceModel(getTripleparentNodeId(part));
    voice.elements.getElement(getParentNodeId(part))->param8.resend(VoiceElementParam8::ElementAssign);
}

void AdditionalBypassParam8Updater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                           std::uint16_t index) {
    // The resend comes before the message of the switch. The index of the switch doubles as the
    // choice of effect.
    resendBypassed(index);
    sendMidiMessageAndMark(part, value, index);
}

// The updaters that feed the tone generator look at the switches themselves.
void AdditionalBypassParam8Updater::resendBypassed(std::uint16_t effect) {
    const GroupIdScope scope(m_assistant->getGroupIdTool(), GroupId_Mirror);
    auto& multi = *getMltModel();
    switch (effect) {
    case ADD::BypassParam8::ReverbEffect:
        resendEffect(multi.reverb.param16);
        break;
    case ADD::BypassParam8::ChorusEffect:
        resendEffect(multi.chorus.param16);
        break;
    case ADD::BypassParam8::InsertionEffect:
        resendInsertions();
        break;
    case ADD::BypassParam8::MasterEq:
        // The EQ in use belongs to the system in voice mode and to the multi in the other two
        // modes, so just that one is resent.
        if (isStateVoice()) getSysModel()->masterEq.param8.resendAll(false);
        if (isStatePerformance() || isStateMulti()) multi.masterEq.param8.resendAll(false);
        break;
    default:
        break;
    }
}

void AdditionalBypassParam8Updater::resendInsertions() {
    // Parts without an insertion unit are skipped. What counts is whether a unit was found; its
    // number isn't used.
    const auto& units = *m_assistant->getInsertionUnitTool();
    std::uint8_t unit;
    for (std::uint16_t part = 0; part < PartSum; ++part)
        if (units.findUnitOfPart(part, unit)) partInsertionBypassSwitch(part);
    if (units.findUnitOfPart(InsertionUnitManagementTool::AdInputPart, unit)) adInsertionBypassSwitch();
}

void AdditionalBypassParam8Updater::partInsertionBypassSwitch(std::uint16_t part) {
    auto& insertion = getVceModel(part)->insertion;
    // With the vocoder connected, the effect is held in the insertion's own parameters and not in
    // its blocks, so those are resent instead.
    if (insertion.param8.value(0) == ConnectType_Vocoder)
        resendEffect(insertion.param16);
    else
        resendBlocks(insertion.blocks);
    // The command for the part follows its effects, and is sent even if all blocks were of type 0.
    m_assistant->getSendMessageTools()->sendTgiBypassCommand(static_cast<std::uint8_t>(part));
}

void AdditionalBypassParam8Updater::adInsertionBypassSwitch() {
    // The insertion of the A/D input is taken from the system in voice mode and otherwise from the
    // multi.
    resendBlocks((isStateVoice() ? getSysModel()->adInsertion : getMltModel()->adInsertion).blocks);
    m_assistant->getSendMessageTools()->sendTgiBypassCommand(InsertionUnitManagementTool::AdInputPart);
}

void AdditionalSystemParam8Updater::update(ModelSrv::ModelPart*, const std::uint8_t& value,
                                           std::uint16_t index) {
    using namespace ADD::SystemParam8;
    // Switches are told apart by their first argument, 0 for the A/D input and 1 for audio
    // playback. The volume goes through a table command instead.
    if (index == AdInputSwitch) m_tools.sendTgiSystemSwitch(0, value);
    if (index == AudioVolume) m_tools.sendTgiSystemTable(1, value);
    if (index == AudioPlaySwitch) m_tools.sendTgiSystemSwitch(1, value);
}

void AdditionalUtilityParam8Updater::update(ModelSrv::ModelPart*, const std::uint8_t& value,
                                            std::uint16_t index) {
    if (index == ADD::UtilityParam8::QuickSetupNumber) m_tools.sendUtilityOperation(value);
}

void AdditionalTempoParam16Updater::update(ModelSrv::ModelPart*, const std::uint16_t& tempo, std::uint16_t) {
    m_tools.sendTgiTempo(tempo);
}

void AdditionalFavoriteParam8Updater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                             std::uint16_t index) {
    using namespace ADD::FavoriteParam8;
    // A change of bank or program alone sends nothing. Those three are read from the block when
    // the flag changes, so they have to be written before it.
    const auto stored = [&](std::uint16_t i) { return storedValue<std::uint8_t>(*part, i); };
    if (index == FavoriteFlag)
        m_tools.sendFavoriteVoice(stored(BankSelectMsb), stored(BankSelectLsb), stored(ProgramNumber), value);
}

} // namespace CMA
