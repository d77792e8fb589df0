/*
 * Registers updaters on the common block and the keybank block of the waveform model, so that
 * changes there go to the tone generator. The constructor does all the work, and the updaters add
 * the current element and keybank to what they send.
 */
#include "cma/updaters/waveparameterupdater.h"

namespace CMA {

namespace {

constexpr TGInterfaceTable tgiWaveCommonParam16Table{0xF0000800, {{0, 1}}};
constexpr TGInterfaceTable tgiWaveKeybankParam8Table{0xF0000800, {{0, 18}}};
constexpr TGInterfaceTable tgiWaveKeybankParam16Table{0xF0000800, {{0, 5}}};
constexpr TGInterfaceTable tgiWaveKeybankParam32Table{0xF0000800, {{0, 6}}}; // not the start addresses

} // namespace

WaveParameterUpdater::WaveParameterUpdater(Assistant* assistant, TGInterfaceBuffer* tgBuffer)
    : m_common16(tgiWaveCommonParam16Table, assistant, tgBuffer),
      m_keybank8(tgiWaveKeybankParam8Table, assistant, tgBuffer),
      m_keybank16(tgiWaveKeybankParam16Table, assistant, tgBuffer),
      m_keybank32(tgiWaveKeybankParam32Table, assistant, tgBuffer) {
    // The blocks watched are those of the first element and its first keybank. The numbers sent
    // come from the waveform model's current part, element and keybank instead.
    auto& element = *assistant->getWaveformModel()->parts.getElement(0)->elements.getElement(0);
    auto& keybank = *element.keybanks.getElement(0);
    m_common16.watch(element.common.param16);
    m_keybank8.watch(keybank.param8);
    m_keybank16.watch(keybank.param16);
    m_keybank32.watch(keybank.param32);
}

} // namespace CMA
