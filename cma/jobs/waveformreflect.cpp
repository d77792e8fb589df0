/*
 * Hands the waveforms that elements play to the tone generator, for one element on request or over
 * again for whole parts. Both jobs end in reflectWaveform: it stores a preset waveform by its
 * number, while one of the user has to come out of its data file. Where that file doesn't open or
 * holds no data, the element's keybank count becomes 0. The reload goes through the parts of the
 * mode and their elements, and passes on those in the user bank.
 */
#include "cma/jobs/waveformreflect.h"

#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "contsrv/waveformdata.h"

#include <algorithm>

namespace CMA {

std::uint32_t WaveformReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    // The order and widths of these reads are the layout of the argument: three 16-bit values,
    // then one of 8 bits.
    const auto part = arg->read<std::uint16_t>();
    const auto element = arg->read<std::uint16_t>();
    const auto waveform = arg->read<std::uint16_t>();
    const auto bank = arg->read<std::uint8_t>();
    reflectWaveform(waveform, bank, part, element);
    return JOB::Result_Success;
}

void WaveformReflect::reflectWaveform(std::uint16_t waveform, std::uint8_t bank, std::uint16_t part,
                                      std::uint16_t element) {
    if (bank == Bank_Preset) m_tools->storeTgPresetWaveform(part, element, waveform);
    if (bank == Bank_User && reflectUserWaveformFile(waveform) == JOB::Result_OpenContentsError)
        setKeybankTotalCount(part, element, 0);
}

std::uint32_t WaveformReflect::reflectUserWaveformFile(std::uint16_t waveform) {
    auto file = m_tools->openWaveformDataFile(waveform, ContSrv::OpenMode_Read);
    if (!file) return JOB::Result_OpenContentsError;
    auto data = m_tools->catchWaveformData(file.get());
    // This has to be noted before the release, which moves the pointer away.
    const bool isThere = data != nullptr;
    m_tools->releaseWaveformData(file.get(), std::move(data));
    m_tools->closeWaveformDataFile(std::move(file));
    return isThere ? JOB::Result_Success : JOB::Result_OpenContentsError;
}

// The model has room for one element, and says whose it is.
void WaveformReflect::setKeybankTotalCount(std::uint16_t part, std::uint16_t element, std::uint16_t count) {
    enum Common : std::uint16_t { KeybankTotalCount, PitchOffsetTableNumber };
    auto& waveform = *getWvfModel();
    waveform.setCurrentPart(part);
    waveform.setCurrentElement(element);
    waveform.setCurrentKeybank(0);
    // The nodes are number 0 whatever is asked for: part 3, element 2 goes into 0 and 0, with 3
    // and 2 set as the current ones.
    auto& common = waveform.parts.getElement(0)->elements.getElement(0)->common.param16;
    common.write(KeybankTotalCount, count);
    common.write(PitchOffsetTableNumber, 0);
}

std::uint32_t UserWaveformReload::execEvent(EvtSrv::MemoryHolder*, EvtSrv::MemoryHolder*) {
    reloadUserWaveforms();
    return JOB::Result_Success;
}

void UserWaveformReload::reloadUserWaveforms() {
    // Stays 0 in another mode, so nothing is reloaded there.
    std::uint16_t partSum = 0;
    if (isStateVoice()) partSum = 1;
    if (isStatePerformance()) partSum = 4;
    if (isStateMulti() || isStateDemo()) partSum = 16;
    for (std::uint16_t part = 0; part < partSum; ++part) reloadUserWaveformsOfPart(part);
}

void UserWaveformReload::reloadUserWaveformsOfPart(std::uint16_t part) {
    auto& voice = *getVceModel(part);
    const auto elementSum = voice.getElementSumOf(voice.getVoiceType());
    for (std::uint16_t i = 0; i < elementSum; ++i) {
        auto& element = *voice.elements.getElement(i);
        if (element.param8.value(VoiceElementParam8::WaveSelect) == Bank_User)
            reflectWaveform(element.param16.value(0), Bank_User, part, i);
    }
}

} // namespace CMA
