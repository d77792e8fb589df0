/*
 * Builds the tree of system settings, gives it its starting values and limits program numbers to
 * their banks. The constructor fixes the number of elements in each array, and initialize then
 * visits every node with the same force flag. Starting values come from the nodes' descriptions,
 * except for numbered tuning names and for quick setups, which have a row of defaults each.
 */
#include "cma/models/systemparametermodel.h"

#include "cma/tables/bankselect.h"
#include "cma/tables/elements.h"

#include <algorithm>
#include <string>

namespace CMA {

bool SystemParam8SpecInterface::correct(ModelSrv::ModelPart* owner, std::uint16_t i, std::uint8_t& value) {
    using namespace SystemParam8;
    const bool isProgram = i == PerformanceCreatorLayerVoiceProgram ||
                           i == PerformanceCreatorSplitVoiceProgram ||
                           i == PerformanceCreatorDrumVoiceProgram;
    // Before attachLeaves there is no bank to look at, and only the table's own range applies.
    if (m_leaves && isProgram) {
        const std::size_t bank = storedValue<std::uint8_t>(*m_leaves, i - 1); // stands before it
        // The bank is the one stored now, so it must be written before its program. In a bank of
        // 64 programs, 100 becomes 63. A bank number outside the table sets no limit here.
        if (bank < std::size(voiceProgramNumberSum))
            value = std::min<std::uint8_t>(value, voiceProgramNumberSum[bank] - 1);
    }
    // The table has the last word, also on a program already lowered above.
    return ParamSpecInterface::correct(owner, i, value);
}

SystemParameterModel::SystemNode::SystemNode(ModelSrv::ModelPart* parent, const char* name)
    : ModelNode(parent, name), autoloadPath(this, "autoloadPath"), param8(this, "param8", &m_param8Spec),
      param16(this, "param16", &m_param16Spec) {}

void SystemParameterModel::SystemNode::initialize(bool force) {
    autoloadPath.setString("", force);
    param8.initialize(force);
    param16.initialize(force);
}

void SystemParameterModel::MicroTuningNode::initialize(bool force) {
    // Ids count from 0 and names from 1: id 0 gives "Init Tuning 1".
    const auto text = "Init Tuning " + std::to_string(getId() + 1);
    NamedParamNode::initialize(text.c_str(), force);
}

std::uint8_t SystemParameterModel::QuickSetupParam8::defaultValue(std::uint16_t index) {
    const std::size_t setup = getParentNode()->getId();
    // The block doesn't know its own number; its parent node does. Setups beyond the table take
    // the default of the common description. The index must lie within a row.
    return setup < std::size(quickSetupDefaults) ? quickSetupDefaults[setup][index]
                                                 : ModelParams::defaultValue(index);
}

SystemParameterModel::SystemParameterModel(EvtSrv::EventPortManager* manager, const SystemModelSpec& spec)
    : CustomModelRoot(manager), system(this, "system"),
      audioInputParts(this, "audioInputParts", spec.audioInputPartSum, systemAudioInputPartParam8Spec),
      adInsertion(this, "adInsertion", spec.adInsertionSum), masterEq(this, "masterEq"),
      masterEffect(this, "masterEffect"), microTunings(this, "microTunings", spec.microTuningSum),
      sequencer(this, "sequencer", systemSeqParam8Spec), quickSetups(this, "quickSetups", spec.quickSetupSum),
      remote(this, "remote", systemRemoteParam8Spec) {}

// A node added to the model needs its line here, or it is left without starting values.
void SystemParameterModel::initialize(bool force) {
    system.initialize(force);
    for (std::uint16_t i = 0; i < getAudioInputPartSum(); ++i)
        audioInputParts.getElement(i)->initialize(force);
    adInsertion.initialize(force);
    masterEq.initialize(force);
    masterEffect.initialize(force);
    for (std::uint16_t i = 0; i < getMicroTuningSum(); ++i) microTunings.getElement(i)->initialize(force);
    sequencer.initialize(force);
    for (std::uint16_t i = 0; i < getQuickSetupSum(); ++i) quickSetups.getElement(i)->initialize(force);
    remote.initialize(force);
}

} // namespace CMA
