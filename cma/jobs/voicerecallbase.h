#pragma once

#include "cma/jobs/waveformreflect.h"

namespace ContSrv {
class Data;
}

namespace CMA {

// Takes the voice of a part out of the models as the bytes of a voice content, and puts it back.
//
// In voice mode, a voice has its own reverb, chorus, part EQ and arpeggio. Elsewhere these belong to the
// multi, except for the arpeggio of the part, which can follow the voice.
class SONORAK_TARNCMA_EXPORT VoiceRecallBase : public WaveformReflect {
public:
    using WaveformReflect::WaveformReflect;

    // Reads from where the data stands. What doesn't belong to the voice now is read over.
    void recallVoiceData(ContSrv::Data* data, std::uint16_t part);
    // The stored voice of that number. With `makeInitial`, an initial voice stands in for one that is missing
    // or cut.
    std::uint32_t getVoiceData(std::uint32_t contentNumber, ContSrv::Data& out, bool makeInitial);
    // Gives the tone generator the waveforms of all elements.
    void reflectWaveformFiles(std::uint16_t part);

protected:
    // Writes from where the data stands, and ends it there. The records that don't belong to the voice now
    // are those of another voice's data, or else empty.
    void escapeVoiceData(ContSrv::Data* data, std::uint16_t part, ContSrv::Data* otherVoice = nullptr);
    void recallElements(ContSrv::Data* data, std::uint16_t part);
    std::uint16_t usedElementSum(std::uint16_t part) const;
    // A program change from outside leaves the arpeggio alone.
    bool isProgramChange() const;
    // Whether a new voice brings the part its arpeggio.
    bool isArpeggioOfVoice(std::uint16_t part) const;
    // What kind of voices the bank holds that is in the number.
    static std::uint8_t traceVoiceType(std::uint32_t contentNumber);

private:
    void recallVoiceDataToArpeggioBlock(ContSrv::Data* data, std::uint16_t part);
    void recallVoiceDataToAuditionBlock(ContSrv::Data* data, std::uint16_t part);
};

} // namespace CMA
