/*
 * Builds the model of the edited multi, gives its blocks their defaults, freezes them, and
 * translates between bank selects and their places in the bank tables. The insertion switches of
 * parts and audio inputs share one limit: the correctValue of each such block asks
 * correctInsertionSwitch at the root, which counts the switches of them all. Since a switch that
 * is on takes room from the others, a new set needs insertionSwitchAllOff first. The spec
 * interfaces supply texts that depend on the format or on the voice chosen.
 */
#include "cma/models/multiparametermodel.h"

#include "cma/models/insertionunitmanagementtool.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

constexpr std::uint32_t OutputSelect_Voice = 4; // its place in the list of outputs

constexpr auto InsertionUnitSum = InsertionUnitManagementTool::UnitSum;

// On false, msb and lsb keep what they held.
bool bankAt(const ProgramBanks& banks, std::uint8_t& msb, std::uint8_t& lsb, std::uint16_t index) {
    if (index >= banks.count()) return false;
    msb = banks.selects[index].msb;
    lsb = banks.selects[index].lsb;
    return true;
}

// Both outputs are set even on failure: index is then NoBank, count the length of the list.
bool placeIn(const ProgramBanks& banks, BankSelect bank, std::uint16_t& index, std::uint16_t& count) {
    index = banks.indexOf(bank);
    count = banks.count();
    return index != ProgramBanks::NoBank;
}

} // namespace

const char* PartVoiceSpecInterface::textOfIndex(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                                                std::uint32_t k) {
    // Checks k before at(k) is reached; a program beyond the table, or another format, gets the
    // plain text of ParamSpecInterface.
    const bool withGroup = i == ProgramSelector::ProgramNumber && format == ModelSrv::StringFormat_WithUnit &&
                           k < programNumberWithGroupTexts.size();
    return withGroup ? programNumberWithGroupTexts.at(k).data()
                     : ParamSpecInterface::textOfIndex(i, length, format, k);
}

const char* PartParam8SpecInterface::textOfIndex(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                                                 std::uint32_t k) {
    // Reads the bank at the moment of the call, so the text follows a change of voice. It comes
    // last in the condition below and so runs only for the one output whose text depends on it.
    const auto playsDrumVoice = [&] {
        return isDrumVoiceBank({storedValue<std::uint8_t>(*m_voice, ProgramSelector::Msb),
                                storedValue<std::uint8_t>(*m_voice, ProgramSelector::Lsb)});
    };
    if (i == MultiPartParam8::OutputSelect && k == OutputSelect_Voice && playsDrumVoice()) return "drum";
    return ParamSpecInterface::textOfIndex(i, length, format, k);
}

std::uint8_t MultiParameterModel::PartNode::ExceptionalParam8::defaultValue(std::uint16_t index) {
    const auto part = static_cast<std::uint8_t>(getParentNode()->getId());
    if (index == MultiPartParam8::ReceiveChannel) return part;
    // With eight units, parts 0 to 7 start with the effect on, part 8 and up without.
    if (index == MultiPartParam8::InsertionSwitch) return part < InsertionUnitSum ? 1 : 0;
    return ModelParams::defaultValue(index);
}

bool MultiParameterModel::PartNode::ExceptionalParam8::correctValue(std::uint8_t* value,
                                                                    std::uint16_t index) {
    // Hands over the value still stored, because a switch that is on already must keep its place.
    // The cast needs a MultiParameterModel at the root.
    if (index == MultiPartParam8::InsertionSwitch)
        *value =
            static_cast<MultiParameterModel*>(getRoot())->correctInsertionSwitch(this->value(index), *value);
    return ModelParams::correctValue(value, index);
}

bool MultiParameterModel::AudioInputPartParam8::correctValue(std::uint8_t* value, std::uint16_t index) {
    // CMA:: is needed because the nested class of the same name hides the parameter numbers.
    if (index == CMA::AudioInputPartParam8::InsertionSwitch) {
        // For this input whatever is written becomes 0, so it takes no unit.
        const bool isTessnet = getParentNode()->getId() == AudioInputPartParam8SpecInterface::TessnetInput;
        auto* multi = static_cast<MultiParameterModel*>(getRoot());
        *value = isTessnet ? 0 : multi->correctInsertionSwitch(this->value(index), *value);
    }
    return ModelParams::correctValue(value, index);
}

MultiParameterModel::PartNode::PartNode(ModelSrv::ModelPart* parent, const char* name)
    : ModelNode(parent, name), m_param8Spec(&voice), voice(this, "voice", &m_voiceSpec),
      eq(this, "eq", multiPartEqParam8Spec), param8(this, "param8", &m_param8Spec) {}

void MultiParameterModel::PartNode::initialize(bool force) {
    voice.initialize(force);
    eq.initialize(force);
    param8.initialize(force);
}

ProgramSelector MultiParameterModel::PartNode::programs(bool withMixingVoices) {
    return {voice, ProgramBanks::ofVoices(withMixingVoices), ProgramSelector::ProgramNumber,
            ProgramSelector::ProgramNumber};
}

MultiParameterModel::MultiParameterModel(EvtSrv::EventPortManager* manager, const MultiModelSpec& spec)
    : CustomModelRoot(manager), common(this, "common"), reverb(this, "reverb"), chorus(this, "chorus"),
      adInsertion(this, "adInsertion", spec.adInsertionSum), masterEq(this, "masterEq"),
      masterEffect(this, "masterEffect"), parts(this, "parts", spec.partSum),
      audioInputParts(this, "audioInputParts", spec.audioInputPartSum, audioInputPartParam8Spec) {}

void MultiParameterModel::initialize(bool force) {
    common.initialize(force);
    reverb.initialize(force);
    chorus.initialize(force);
    adInsertion.initialize(force);
    masterEq.initialize(force);
    masterEffect.initialize(force);
    // Makes room before the parts get their defaults. If parts 8 to 15 were still on, eight
    // switches would count and the 1 for part 0 would be turned into 0.
    insertionSwitchAllOff();
    for (std::uint16_t i = 0; i < getPartSum(); ++i) parts.getElement(i)->initialize(force);
    for (std::uint16_t i = 0; i < getAudioInputPartSum(); ++i)
        audioInputParts.getElement(i)->initialize(force);
}

void MultiParameterModel::enableUpdate(bool enable) {
    common.enableUpdate(enable);
    reverb.enableUpdate(enable);
    chorus.enableUpdate(enable);
    masterEffect.enableUpdate(enable);
    adInsertion.enableUpdate(enable);
    // MasterEqNode declares no switch for this, so its block is set directly.
    masterEq.param8.enableUpdate(enable);
    for (std::uint16_t i = 0; i < getPartSum(); ++i) {
        parts.getElement(i)->voice.enableUpdate(enable);
        parts.getElement(i)->eq.enableUpdate(enable);
        parts.getElement(i)->param8.enableUpdate(enable);
    }
    for (std::uint16_t i = 0; i < getAudioInputPartSum(); ++i)
        audioInputParts.getElement(i)->enableUpdate(enable);
}

// Visits the parts first, then the audio inputs, and hands over each block with the number of its
// switch, which differs between the two kinds.
template <typename Operation>
void MultiParameterModel::forEachInsertionSwitch(Operation operation) {
    for (std::uint16_t i = 0; i < getPartSum(); ++i)
        operation(parts.getElement(i)->param8, MultiPartParam8::InsertionSwitch);
    for (std::uint16_t i = 0; i < getAudioInputPartSum(); ++i)
        operation(audioInputParts.getElement(i)->param8, CMA::AudioInputPartParam8::InsertionSwitch);
}

void MultiParameterModel::insertionSwitchAllOff() {
    forEachInsertionSwitch([](ModelParams<std::uint8_t>& block, std::uint16_t index) {
        // Skips switches that are off already, so that nothing is announced for them.
        if (block.value(index) != 0) block.writeAnyway(index, 0);
    });
}

std::uint8_t MultiParameterModel::correctInsertionSwitch(std::uint8_t stored, std::uint8_t wanted) {
    // Anything but 1 counts as off: a 2 ends up as 0.
    if (wanted != 1) return 0;
    int switchedOn = 0;
    forEachInsertionSwitch([&](ModelParams<std::uint8_t>& block, std::uint16_t index) {
        switchedOn += block.value(index) == 1;
    });
    // A switch that is on is in the count itself. With eight on, rewriting one of them stays 1
    // because stored is 1, while a ninth finds 8 < 8 false and gets 0.
    return stored == 1 || switchedOn < InsertionUnitSum ? 1 : 0;
}

bool MultiParameterModel::checkBankSelect(std::uint8_t msb, std::uint8_t lsb, bool withMixingVoices) {
    return ProgramBanks::ofVoices(withMixingVoices).indexOf({msb, lsb}) != ProgramBanks::NoBank;
}

bool MultiParameterModel::getBankSelectIndx(std::uint8_t msb, std::uint8_t lsb, std::uint16_t& index,
                                            std::uint16_t& count, bool withMixingVoices) {
    return placeIn(ProgramBanks::ofVoices(withMixingVoices), {msb, lsb}, index, count);
}

// The index counts in the list that withMixingVoices picks, so pass the same flag that gave the
// index.
bool MultiParameterModel::getBankSelectMsbLsb(std::uint8_t& msb, std::uint8_t& lsb, std::uint16_t index,
                                              bool withMixingVoices) {
    return bankAt(ProgramBanks::ofVoices(withMixingVoices), msb, lsb, index);
}

bool MultiParameterModel::checkPerfBankSelect(std::uint8_t msb, std::uint8_t lsb) {
    return ProgramBanks::ofPerformances().indexOf({msb, lsb}) != ProgramBanks::NoBank;
}

bool MultiParameterModel::getPerfBankSelectIndx(std::uint8_t msb, std::uint8_t lsb, std::uint16_t& index,
                                                std::uint16_t& count) {
    return placeIn(ProgramBanks::ofPerformances(), {msb, lsb}, index, count);
}

bool MultiParameterModel::getPerfBankSelectMsbLsb(std::uint8_t& msb, std::uint8_t& lsb, std::uint16_t index) {
    return bankAt(ProgramBanks::ofPerformances(), msb, lsb, index);
}

} // namespace CMA
