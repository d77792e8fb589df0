/*
 * Resets the editor-side state to its defaults and guards the edit state of a program against
 * steps that skip a stage. The root's initialize hands force down node by node, and a node that
 * holds more than its parameter block resets the extra members after that block. The reset of an
 * edit state has to respect the same transitions that correctValue imposes on other writes.
 */
#include "cma/models/additionalparametermodel.h"

namespace CMA {

void AdditionalParameterModel::EditStateParam8::initialize(bool force) {
    for (std::uint16_t i = 0; i < getElementSum(); ++i) {
        // correctValue refuses the step from Comparing to Unedited, so a block that is still
        // comparing goes to Edited first. Without this, a default of Unedited would be turned down
        // and the block would stay at Comparing.
        if (i == ModeEditCompare && value(i) == Comparing) write(i, Edited, force);
        writeDefault(i, force);
    }
}

bool AdditionalParameterModel::EditStateParam8::correctValue(std::uint8_t* value, std::uint16_t index) {
    if (!ModelParams::correctValue(value, index)) return false;
    // Judges the step from the stored value to the new one, so it has to run before the new one is
    // stored. Unedited and Comparing are only reachable from each other through Edited: 0 to 2 and
    // 2 to 0 are refused, while 0 to 1, 1 to 2 and 2 to 1 pass.
    if (index != ModeEditCompare) return true;
    const auto stored = this->value(index);
    return !(stored == Unedited && *value == Comparing) && !(stored == Comparing && *value == Unedited);
}

void AdditionalParameterModel::PartNode::initialize(bool force) {
    CommonNode::initialize(force);
    for (std::uint16_t i = 0; i < ElementSum; ++i) elements.getElement(i)->initialize(force);
}

ProgramSelector AdditionalParameterModel::VoiceNode::programs() {
    return {param8, ProgramBanks::ofVoices(false), ProgramSelector::CurrentNumber,
            ProgramSelector::ProgramNumber};
}

ProgramSelector AdditionalParameterModel::PerformanceNode::programs() {
    return {param8, ProgramBanks::ofPerformances(), ProgramSelector::CurrentNumber,
            ProgramSelector::CurrentNumber};
}

void AdditionalParameterModel::ComparableNode::initialize(bool force) {
    Param8Node::initialize(force);
    constexpr std::uint8_t off = 0;
    // Withdraws a pending request for comparison; the second argument stays false whatever force
    // is.
    tryComparison.setValue(&off, false);
}

void AdditionalParameterModel::OstraNode::initialize(bool force) {
    Param8Node::initialize(force);
    for (std::uint16_t i = 0; i < monitor.getElementSum(); ++i) monitor.getElement(i)->initialize(force);
}

void AdditionalParameterModel::TempoNode::initialize(bool force) {
    Param8Node::initialize(force);
    param16.initialize(force);
}

AdditionalParameterModel::AdditionalParameterModel(EvtSrv::EventPortManager* manager)
    : CustomModelRoot(manager), common(this, "common", ADD::commonParam8Spec), parts(this, "parts", PartSum),
      voice(this, "voice"), performance(this, "performance"), multi(this, "multi", ADD::multiParam8Spec),
      demo(this, "demo", ADD::demoParam8Spec), master(this, "master", ADD::masterParam8Spec),
      remote(this, "remote", ADD::remoteParam8Spec), utility(this, "utility", ADD::utilityParam8Spec),
      system(this, "system", ADD::systemParam8Spec), ostra(this, "ostra"),
      bypass(this, "bypass", ADD::bypassParam8Spec),
      dialogResult(this, "dialogResult", ADD::dialogResultParam8Spec), tempo(this, "tempo"),
      favorite(this, "favorite", ADD::favoriteParam8Spec) {}

void AdditionalParameterModel::initialize(bool force) {
    common.initialize(force);
    for (std::uint16_t i = 0; i < PartSum; ++i) parts.getElement(i)->initialize(force);
    voice.initialize(force);
    performance.initialize(force);
    multi.initialize(force);
    // These five have nothing beside their parameter block. multi is not among them because, as a
    // ComparableNode, it also has tryComparison to reset.
    for (Param8Node* node : {&demo, &master, &remote, &utility, &system}) node->initialize(force);
    ostra.initialize(force);
    bypass.initialize(force);
    dialogResult.initialize(force);
    tempo.initialize(force);
    favorite.initialize(force);
}

} // namespace CMA
