/*
 * Holds the exceptions among the part parameters of performances and multis. The insertion
 * switches of the parts and of the first audio part travel as one mask, so a change to one of them
 * sends them all to an address without a part number. Other parameters keep the numbered address
 * of their part.
 */
#include "cma/updaters/sysexspecinterfaces.h"

namespace CMA {

// Bit n stands for part n: with the switches of parts 0 and 3 on, the parts give 1 + 8 = 9. The
// audio part's switch is then added at audioInputInsertionBit, which must not be a bit that a part
// uses. The shift is defined for part numbers below 32 only.
std::uint32_t insertionSwitchMask(MultiParameterModel& multi) {
    std::uint32_t mask = 0;
    for (std::uint16_t part = 0; part < multi.getPartSum(); ++part)
        mask |=
            std::uint32_t{multi.parts.getElement(part)->param8.value(MultiPartParam8::InsertionSwitch) != 0}
            << part;
    auto& audioPart = multi.audioInputParts.getElement(0)->param8;
    return mask | std::uint32_t{audioPart.value(AudioInputPartParam8::InsertionSwitch) != 0}
                      << audioInputInsertionBit;
}

// The explicit call goes past the numbering in Base, which would move the address by the part's
// number.
SysExAddress PartParam8SysExSpecIFaceTableForMultiMode::address(std::uint32_t state,
                                                                std::uint16_t index) const {
    // The switches of all parts have one address.
    if (index == MultiPartParam8::InsertionSwitch)
        return CommonParamsSysExSpecIFaceTableForMultiMode::address(state, index);
    return Base::address(state, index);
}

std::uint32_t PartParam8SysExSpecIFaceTableForMultiMode::convertValue(ModelSrv::ModelPart* part,
                                                                      std::uint32_t state,
                                                                      std::uint16_t index,
                                                                      const std::uint8_t& value) const {
    // The value is cut into halves of 4 bits: 0xA5 becomes 0A and 05.
    if (index == MultiPartParam8::Detune) return splitHalves(value);
    // The mask is read from the model and `value` isn't used, so the switch counts as the model
    // holds it at this moment. The cast needs a part whose root is a MultiParameterModel.
    if (index == MultiPartParam8::InsertionSwitch)
        return insertionSwitchMask(*static_cast<MultiParameterModel*>(part->getRoot()));
    return Base::convertValue(part, state, index, value);
}

SysExAddress AudioPartParam8SysExSpecIFaceTableForMultiMode::address(std::uint32_t state,
                                                                     std::uint16_t index) const {
    // Calls the common block and not the numbered one, because the number is added below and must
    // not reach the switch's address.
    auto address = state == StmcSrv::StateTyp_GeneralVoice
                       ? entry(m_voice, index)
                       : CommonParamsSysExSpecIFaceTableForMultiMode::address(state, index);
    if (index != AudioInputPartParam8::InsertionSwitch)
        address.mid += m_number;
    else if (m_number != 0)
        return {}; // the first audio part's switch speaks for all
    return address;
}

// Here too the switch is read from the model along with all the others, and its own `value` is
// ignored. No parameter is packed or split.
std::uint32_t AudioPartParam8SysExSpecIFaceTableForMultiMode::convertValue(ModelSrv::ModelPart* part,
                                                                           std::uint32_t, std::uint16_t index,
                                                                           const std::uint8_t& value) const {
    return index == AudioInputPartParam8::InsertionSwitch
               ? insertionSwitchMask(*static_cast<MultiParameterModel*>(part->getRoot()))
               : value;
}

} // namespace CMA
