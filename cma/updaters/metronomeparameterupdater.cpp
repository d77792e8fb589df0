/*
 * Passes the metronome's voice to the tone generator while a voice transfer runs; at other times a
 * change sends nothing. The constructor hooks one updater to the voice's common block and another
 * to the blocks of its elements, and their values then arrive at update(). The element updater
 * adds the voice's common offsets to the values on the way out, so the model itself keeps the
 * plain ones.
 */
#include "cma/updaters/metronomeparameterupdater.h"

namespace CMA {

namespace {

// The element parameters that the voice's common ones move, and how far they go.
struct CommonOffset {
    std::uint16_t element;
    std::uint16_t common;
    // Filter cutoff has a wider range, so its entry replaces this limit with 255, the most the
    // type can hold.
    std::uint8_t maximum = 127;
};

// A common parameter may stand here twice, as the decay time does for both decays. An element
// parameter may not: each match in update() starts again from the plain value, so the last would
// win.
constexpr CommonOffset commonOffsets[] = {
    {VoiceElementParam8::AegAttackTime, VoiceCommonParam8::AegAttackTime},
    {VoiceElementParam8::AegDecay1Time, VoiceCommonParam8::AegDecayTime},
    {VoiceElementParam8::AegDecay2Time, VoiceCommonParam8::AegDecayTime},
    {VoiceElementParam8::AegReleaseTime, VoiceCommonParam8::AegReleaseTime},
    {VoiceElementParam8::AegDecay2Level, VoiceCommonParam8::AegSustainLevel},
    {VoiceElementParam8::FilterCutoffFrequency, VoiceCommonParam8::CutoffFrequency, 255},
    {VoiceElementParam8::FilterResonance, VoiceCommonParam8::Resonance},
    {VoiceElementParam8::FegAttackTime, VoiceCommonParam8::FegAttackTime},
    {VoiceElementParam8::FegDecay1Time, VoiceCommonParam8::FegDecayTime},
    {VoiceElementParam8::FegDecay2Time, VoiceCommonParam8::FegDecayTime},
    {VoiceElementParam8::FegReleaseTime, VoiceCommonParam8::FegReleaseTime},
    {VoiceElementParam8::FegDepth, VoiceCommonParam8::FegDepth},
};

} // namespace

void MetronomeCommonParam8ConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                                 std::uint16_t index) {
    using namespace VoiceCommonParam8;
    if (isTgiBulkExecut() && index != Pan && index != NoteShift) sendMessageToBulk(part, value, index);
}

void MetronomeElementParam8ConvertUpdater::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                                  std::uint16_t index) {
    if (!isTgiBulkExecut()) return;
    auto sent = value;
    if (const auto shared = sharedSwitches(*part, index)) {
        if (!shared->isLast) return; // it brings them all
        sent = shared->byte;
    }
    // The common value is read from the model at this moment, so an element sent before the common
    // block is up to date still carries the old offset.
    for (const auto& offset : commonOffsets)
        if (offset.element == index)
            sent = static_cast<std::uint8_t>(
                offsetData(value, voiceOf(part).common.param8.value(offset.common), offset.maximum));
    sendMessageToBulk(part, sent, index);
}

MetronomeParameterUpdater::MetronomeParameterUpdater(Assistant* assistant, TGInterfaceBuffer* tgBuffer)
    : m_common(tgiVoiceCommonParam8Table, tgBuffer, assistant, ActionStatus_ReflectAny,
               ActionStatus_VoiceTransfer, std::uint8_t{0}),
      m_element8(tgiVoiceElementParam8Table, tgBuffer, assistant, ActionStatus_ReflectAny,
                 ActionStatus_VoiceTransfer, std::uint8_t{0}) {
    // Both hooks are set last, when the two updaters are complete. One updater serves all elements
    // and finds the voice through the part it is given.
    auto& voice = *assistant->getMetronomeModel(0);
    m_common.watch(voice.common.param8);
    for (std::uint16_t i = 0; i < voice.getElementSum(); ++i)
        m_element8.watch(voice.elements.getElement(i)->param8);
}

} // namespace CMA
