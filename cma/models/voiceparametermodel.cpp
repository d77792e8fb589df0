/*
 * Builds the tree of one voice, fills it with initial values and keeps dependent element
 * parameters consistent. The voice type in the common node is the hinge: the specs of the common,
 * insertion and element parameters are given it as their source, so it has to be set before the
 * parameters are initialised. A write to an element's byte parameters passes through correctValue,
 * which compares it with the neighbouring values already stored. While a whole element is
 * initialised that comparison is switched off, since old and new values are then mixed.
 */
#include "cma/models/voiceparametermodel.h"

#include "cma/tables/elements.h"

#include <algorithm>

namespace CMA {

namespace {

constexpr std::uint8_t FullText = 255;

// The break points of a curve have successive indexes, and the range checks and neighbour lookups
// below rely on that.
constexpr std::uint16_t BreakPointSum = 4;

constexpr std::uint8_t EqType_2Band = 0;
constexpr std::uint8_t EqType_Parametric = 1;
constexpr int HighestLowFrequency = 182; // of the 2 band EQ
constexpr int LowestMidFrequency = 83;   // of the parametric EQ, which has it in the place of the low one

constexpr bool isBreakPoint(std::uint16_t index, std::uint16_t first) {
    return index >= first && index < first + BreakPointSum;
}

} // namespace

// Its record counts from 0, where the texts begin.
std::uint32_t CommonParam8SpecInterface::valueCount(std::uint16_t i) {
    // The inherited count includes the numbers below the minimum, which are no values: a count of
    // 25 with a minimum of 5 would leave 20.
    const auto count = CategorySpecInterface::valueCount(i);
    return i == VoiceCommonParam8::LfoTempoSpeed ? count - minValue(i) : count;
}

// k is the position among the legal values and not the value itself, so the 17th filter type has k
// = 16. The short tables cover two parameters; other parameters, the long texts and positions past
// the end of a short table are left to the general table.
const char* ElementParam8SpecInterface::textOfIndex(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                                                    std::uint32_t k) {
    using namespace VoiceElementParam8;
    if (length != FullText && isValid(i)) {
        if (i == FilterType && k < filterTypeShortTexts.size()) return filterTypeShortTexts.at(k).data();
        if (i == SaMode && k < xaControlShortTexts.size()) return xaControlShortTexts.at(k).data();
    }
    return ParamSpecTableInterface::textOfIndex(i, length, format, k);
}

VoiceParameterModel::CommonNode::CommonNode(ModelSrv::ModelPart* parent, const char* nodeName)
    : ModelNode(parent, nodeName), name(this, "name"), type(this, "type"),
      param8(this, "param8", &m_param8Spec) {
    // The spec exists before param8, which is given its address, and learns the type only here,
    // once that member is constructed.
    m_param8Spec.setTypeSource(&type);
}

// Parameters that the new type lacks keep their values.
void VoiceParameterModel::CommonNode::initialize(std::uint8_t voiceType, bool force) {
    name.setString(voiceType == NormalVoice ? "Initialized Voice" : "Initialized Drum", force);
    // Comes before the parameters, because their spec looks at the type to know what they are.
    type.setValue(&voiceType, force);
    param8.initialize(force);
}

VoiceParameterModel::InsertionNode::InsertionNode(ModelSrv::ModelPart* parent, const char* name,
                                                  std::uint16_t blockSum, ModelSrv::ModelPart* voiceType)
    : ModelNode(parent, name), m_param8Spec(effectInsertionParam8ParameterSpec),
      m_param16Spec(insertionLFamily), param8(this, "param8", &m_param8Spec),
      param16(this, "param16", &m_param16Spec), blocks(this, "blocks", blockSum) {
    // Only the byte parameters depend on the voice type; param16 has a spec for effects, which
    // isn't given the type.
    m_param8Spec.setTypeSource(voiceType);
}

void VoiceParameterModel::InsertionNode::initialize(bool force) {
    param8.initialize(force);
    // Of param16 only the effect type is written here, and with true whatever force says.
    param16.writeDefault(EffectParameterSpecTableInterface::Type, true);
    for (std::uint16_t i = 0; i < blocks.getElementSum(); ++i) blocks.getElement(i)->initialize(force);
}

// The parent's id is the place of the element in the voice. The first element is switched on by
// default, so that an initial voice has one that is on; the others take the default of the table.
std::uint8_t VoiceParameterModel::ElementNode::ExceptionalParam8::defaultValue(std::uint16_t index) {
    const bool isFirstSwitch = index == VoiceElementParam8::ElementAssign && getParentNode()->getId() == 0;
    return isFirstSwitch ? 1 : ModelParams::defaultValue(index);
}

// Changes the value in place by the rules that involve other parameters, then hands it to the
// general correction, whose result is returned. With m_correcting off the general correction still
// runs.
bool VoiceParameterModel::ElementNode::ExceptionalParam8::correctValue(std::uint8_t* value,
                                                                       std::uint16_t index) {
    using namespace VoiceElementParam8;
    if (m_correcting) {
        // Calculated as int, because one above 255 or one below 0 would wrap around in a byte; the
        // clamp brings it back into range.
        int corrected = *value;
        if (isBreakPoint(index, LevelScalingBreakPoint1))
            corrected = correctBreakPoint(corrected, index, LevelScalingBreakPoint1);
        else if (isBreakPoint(index, FilterCutoffScalingBreakPoint1))
            corrected = correctBreakPoint(corrected, index, FilterCutoffScalingBreakPoint1);
        else if (index == Eq1Frequency && this->value(EqType) == EqType_2Band)
            corrected = std::min(corrected, HighestLowFrequency);
        else if (index == Eq1Frequency && this->value(EqType) == EqType_Parametric)
            corrected = std::max(corrected, LowestMidFrequency);
        *value = static_cast<std::uint8_t>(std::clamp(corrected, 0, 255));
    }
    return ModelParams::correctValue(value, index);
}

// Moves a break point that reaches or passes a neighbour to the place next to it. Between
// neighbours at 36 and 60, 30 becomes 37, 70 becomes 59 and 50 stays. The neighbours themselves
// never move.
int VoiceParameterModel::ElementNode::ExceptionalParam8::correctBreakPoint(int value, std::uint16_t index,
                                                                           std::uint16_t first) {
    // The first break point has no lower neighbour and the last no upper one; without these
    // conditions an unrelated parameter would be taken for one.
    if (index > first && value <= this->value(index - 1)) return this->value(index - 1) + 1;
    if (index < first + BreakPointSum - 1 && value >= this->value(index + 1))
        return this->value(index + 1) - 1;
    return value;
}

// The specs are references to those of the voice model, shared by its elements, and have to
// outlive them.
VoiceParameterModel::ElementNode::ElementNode(ModelSrv::ModelPart* parent, const char* name,
                                              ElementParam8SpecInterface& param8Spec,
                                              ParamSpecTableInterface<std::uint16_t>& param16Spec)
    : ModelNode(parent, name), param8(this, "param8", &param8Spec), param16(this, "param16", &param16Spec) {}

void VoiceParameterModel::ElementNode::initialize(bool force) {
    // The defaults are written one after another, so each would be judged by old neighbours: with
    // break point 2 still at 20, a default of 36 for break point 1 would end up as 19.
    param8.changeCorrectType(false);
    param8.initialize(force);
    param8.changeCorrectType(true);
    param16.initialize(force);
}

VoiceParameterModel::AuditionNode::AuditionNode(ModelSrv::ModelPart* parent, const char* name)
    : ModelNode(parent, name), m_param8Spec(voiceAuditionParam8SpecTable),
      m_param16Spec(voiceAuditionParam16SpecTable), param8(this, "param8", &m_param8Spec),
      param16(this, "param16", &m_param16Spec) {}

void VoiceParameterModel::AuditionNode::initialize(bool force) {
    param8.initialize(force);
    param16.initialize(force);
}

// The element specs are declared before the nodes and so exist when the elements take references
// to them. The common node likewise comes before the insertion node, which needs the address of
// its type.
VoiceParameterModel::VoiceParameterModel(EvtSrv::EventPortManager* manager, std::uint16_t part,
                                         const VoiceModelSpec& spec)
    : CustomModelRoot(manager), m_part(part), common(this, "common"),
      insertion(this, "insertion", spec.insertionSum, &common.type),
      elements(this, "elements", spec.elementSum, m_elementParam8Spec, m_elementParam16Spec),
      audition(this, "audition") {
    m_elementParam8Spec.setTypeSource(&common.type);
    m_elementParam16Spec.setTypeSource(&common.type);
}

void VoiceParameterModel::initialize(std::uint8_t voiceType, bool force) {
    common.initialize(voiceType, force);
    insertion.initialize(force);
    // Elements beyond those of the type are not touched and keep what they had.
    for (std::uint16_t i = 0; i < getElementSumOf(voiceType); ++i) elements.getElement(i)->initialize(force);
    audition.initialize(force);
}

std::uint16_t VoiceParameterModel::getElementSumOf(std::uint8_t voiceType) {
    // The minimum matters for a model built with fewer than 8 elements. A type other than
    // NormalVoice gets the full number.
    return voiceType == NormalVoice ? std::min(NormalElementSum, getElementSum()) : getElementSum();
}

void VoiceParameterModel::enableUpdate(bool enable) {
    common.name.enableUpdate(enable);
    common.param8.enableUpdate(enable);
    insertion.param8.enableUpdate(enable);
    insertion.param16.enableUpdate(enable);
    for (std::uint16_t i = 0; i < insertion.blocks.getElementSum(); ++i)
        insertion.blocks.getElement(i)->param16.enableUpdate(enable);
    // Runs over all elements and not just those of the current type, since the type can still
    // change while updates are off.
    for (std::uint16_t i = 0; i < getElementSum(); ++i) {
        elements.getElement(i)->param8.enableUpdate(enable);
        elements.getElement(i)->param16.enableUpdate(enable);
    }
    audition.param8.enableUpdate(enable);
    audition.param16.enableUpdate(enable);
}

} // namespace CMA
