/*
 * Sets up the arpeggio blocks of the common node and the parts and keeps a running count of the
 * parts whose switch is on. The count lives in commonFlag and is moved by the parts' correctValue,
 * so a write to a part's switch also changes another node. This is why initialize resets the count
 * before it writes the parts.
 */
#include "cma/models/arpeggioparametermodel.h"

#include "cma/tables/elements.h"

namespace CMA {

namespace {

// Counted from zero, so this is the tenth part.
constexpr std::uint16_t DrumPart = 9;
constexpr std::uint8_t NormalVoice = 0;
constexpr std::uint8_t DrumVoice = 1;

} // namespace

// The specs are declared ahead of the blocks in the class, so they exist before the blocks take
// their addresses and outlive them.
ArpeggioParameterModel::CommonNode::CommonNode(ModelSrv::ModelPart* parent, const char* name)
    : ModelNode(parent, name), param8(this, "param8", &m_param8Spec),
      param16(this, "param16", &m_param16Spec) {}

void ArpeggioParameterModel::CommonNode::initialize(bool force) {
    param8.initialize(force);
    param16.initialize(force);
}

std::uint8_t ArpeggioParameterModel::PartNode::ExceptionalParam8::defaultValue(std::uint16_t index) {
    // Each part's default is its own node id, so the part with id 3 starts on channel value 3.
    return index == ArpeggioPartParam8::MidiOutChannel ? static_cast<std::uint8_t>(getParentNode()->getId())
                                                       : ModelParams::defaultValue(index);
}

bool ArpeggioParameterModel::PartNode::ExceptionalParam8::correctValue(std::uint8_t* value,
                                                                       std::uint16_t index) {
    if (!ModelParams::correctValue(value, index)) return false;
    // The stored value is still the old one here. Only a real change counts: 0 to 1 adds one,
    // while writing 1 over 1 leaves the count alone.
    if (index == ArpeggioPartParam8::Switch && *value != this->value(index)) {
        // The cast is unchecked, so this block may only be used below an ArpeggioParameterModel.
        auto& flags = static_cast<ArpeggioParameterModel*>(getRoot())->commonFlag.param8;
        constexpr auto Counter = ArpeggioCommonFlagParam8::Counter;
        *value ? flags.incValue(Counter, false) : flags.decValue(Counter, false);
    }
    return true;
}

ArpeggioParameterModel::PartNode::PartNode(ModelSrv::ModelPart* parent, const char* name)
    : ModelNode(parent, name), param16(this, "param16", &m_param16Spec),
      param8(this, "param8", &m_param8Spec) {}

void ArpeggioParameterModel::PartNode::initialize(std::uint8_t voiceType, bool force) {
    param8.initialize(force);
    if (voiceType != DrumVoice) return param16.initialize(force);
    // The block keeps its normal spec and only the written defaults come from the drum table,
    // which therefore needs an entry for every index of param16.
    for (std::uint16_t i = 0; i < param16.getElementSum(); ++i)
        param16.write(i, drumArpeggioPartParam16Spec[i].defaultValue, force);
}

ArpeggioParameterModel::ArpeggioParameterModel(EvtSrv::EventPortManager* manager)
    : CustomModelRoot(manager), common(this, "common"), parts(this, "parts", PartSum),
      commonFlag(this, "commonFlag", arpeggioCommonFlagParam8Spec),
      partsFlag(this, "partsFlag", PartSum, arpeggioPartFlagParam8Spec), editFlag(this, "editFlag") {}

void ArpeggioParameterModel::initialize(bool drumPart10, bool force, bool withFlags) {
    if (withFlags) {
        commonFlag.initialize(force);
        for (std::uint16_t i = 0; i < PartSum; ++i) partsFlag.getElement(i)->initialize(force);
    } else {
        // The switches written further down move this counter, so a reset after them would discard
        // what they counted.
        commonFlag.param8.writeDefault(ArpeggioCommonFlagParam8::Counter, force);
    }
    common.initialize(force);
    for (std::uint16_t i = 0; i < PartSum; ++i)
        parts.getElement(i)->initialize(drumPart10 && i == DrumPart ? DrumVoice : NormalVoice, force);
}

void ArpeggioParameterModel::enableUpdate(bool enable) {
    common.param8.enableUpdate(enable);
    common.param16.enableUpdate(enable);
    // Switched together with the parts, so that Counter stops and resumes along with the switches
    // it counts.
    commonFlag.enableUpdate(enable);
    for (std::uint16_t i = 0; i < PartSum; ++i) {
        parts.getElement(i)->param16.enableUpdate(enable);
        parts.getElement(i)->param8.enableUpdate(enable);
        partsFlag.getElement(i)->enableUpdate(enable);
    }
}

} // namespace CMA
