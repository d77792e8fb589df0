/*
 * Carries a change of one parameter over to those that depend on it. Each trigger compares the
 * index with the leading parameters it knows and ignores the others. Corrections go into the same
 * block, except for multi parts, whose values are passed through the voice's block under the
 * mirror context.
 */
#include "cma/updaters/correctupdaters.h"

#include "cma/tables/elements.h"

#include <array>

namespace CMA {

// The part handed in is the watched block itself, which is why it can be cast back to its
// parameter type.
void DependentCorrectUpdater::trigger(ModelSrv::ModelPart* part, std::uint8_t, std::uint16_t index) {
    auto& block = *static_cast<ModelParams<std::uint8_t>*>(part);
    // The search doesn't stop at the first match, so one leading parameter may have several
    // dependents, corrected in table order.
    for (const auto& [leading, dependent] : m_dependences)
        if (index == leading) block.write(dependent, block.value(dependent));
}

VoiceElementCorrectUpdater::VoiceElementCorrectUpdater(VoiceParameterModelMap& voices) {
    voices.forEachElement([&](auto& element) { watch(element.param8); });
}

void VoiceElementCorrectUpdater::trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) {
    // From "EQ Q" on, then frequency and gain of the low and of the high band.
    constexpr std::array<std::uint8_t, 5> bands[] = {
        {0, 54, 64, 231, 64}, // "2 Band"
        {0, 157, 64, 0, 0},   // "P.EQ"
        {0, 0, 0, 0, 0},      // all others
    };
    if (index != VoiceElementParam8::EqType) return;
    auto& block = *static_cast<ModelParams<std::uint8_t>*>(part);
    std::uint16_t i = VoiceElementParam8::EqResonance;
    // The five values go to consecutive parameters, so EqResonance and the four behind it must
    // keep their order. Type 1 writes 0, 157, 64, 0, 0; type 2 and higher share the last row,
    // which keeps the lookup within the table.
    for (const auto band : bands[std::min<std::size_t>(value, 2)]) block.writeAnyway(i++, band);
}

void CurrentNumberCorrectUpdater::trigger(ModelSrv::ModelPart*, std::uint8_t value, std::uint16_t index) {
    // The write goes to the next index, which doesn't match m_programNumber, so it can't set off
    // another correction here.
    if (index == m_programNumber) m_block.writeAnyway(index + 1, value);
}

MultiPartCorrectUpdater::MultiPartCorrectUpdater(MultiParameterModel& multi, VoiceParameterModelMap& voices,
                                                 GeneralStateManagementTool& state,
                                                 GroupIdManagementTool& groupId)
    : m_multiCommon(multi.common.param8), m_voices(voices), m_state(state), m_groupId(groupId) {
    for (std::uint16_t i = 0; i < multi.getPartSum(); ++i) watch(multi.parts.getElement(i)->param8);
}

void MultiPartCorrectUpdater::trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) {
    struct Counterpart {
        std::uint16_t ofPart;
        std::uint16_t ofVoice;
        std::uint16_t ofMulti; // scales the part's value in a performance; 0: nothing does
    };
    constexpr Counterpart counterparts[] = {
        {MultiPartParam8::PartMode, VoiceCommonParam8::MonoPolyMode, 0},
        {MultiPartParam8::ReverbSend, VoiceCommonParam8::ReverbSend, MultiCommonParam8::ReverbSend},
        {MultiPartParam8::ChorusSend, VoiceCommonParam8::ChorusSend, MultiCommonParam8::ChorusSend},
    };
    for (const auto& [ofPart, ofVoice, ofMulti] : counterparts) {
        if (index != ofPart) continue;
        // In the mirror context InstrumentLink neither sends a change nor marks it as edited, so
        // the values passed below don't count as edits of the voice.
        const GroupIdScope mirror(m_groupId, GroupId_Mirror);
        auto& voice = m_voices.parts(part->getParentNode()->getId())->common.param8;
        voice.pass(ofVoice, value);
        if (ofMulti == 0 || !m_state.isStatePerformance()) return;
        // In a performance this follows the plain value, so the scaled one is the last to arrive.
        // A send of 100 with a common send of 64 gives 6400 / 127, cut to 50. The product is an
        // int, so it can't overflow 8 bits before the division.
        voice.pass(ofVoice, static_cast<std::uint8_t>(value * m_multiCommon.value(ofMulti) / 127));
    }
}

} // namespace CMA
