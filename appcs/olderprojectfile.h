#pragma once

#include "appcs/export.h"
#include "contsrv/projectfile.h"

namespace ContSrv {

// What the readers of older instruments' files have in common: contents become those of this instrument on
// their way into the store. All are converted before the first one is loaded, so that none that can't be
// takes the place of another.
class SONORAK_TARNAPPCS_EXPORT OlderProjectFile : public ProjectFile {
public:
    using ProjectFile::ProjectFile;

    // Appends the content in the form of this instrument; nothing for one that was never edited.
    virtual std::uint32_t convert(_ContType type, const EntryElement& element, Data& to) = 0;
    // Whether the data of all voices is there, if perhaps bad.
    bool hasWholeVoices();
    // The voice with this number. ContRes_DoNothing when the file has none.
    std::uint32_t extractVoiceEntry(Data& to, std::uint32_t number);

    // What has been converted is whole.
    std::uint32_t checkConversion(const std::vector<EntryElement>&, const std::vector<EntryElement>&,
                                  const std::vector<EntryElement>&, const WaveformNumbers&) override {
        return ContRes_Success;
    }
    std::uint32_t extractDataFile(_ContType type, EntryElement& element) override;
    std::uint32_t extractPerformance(EntryElement& element) override;
    std::uint32_t extractVoice(EntryElement& element, const WaveformNumbers& waveformNumbers) override;

protected:
    std::uint32_t checkElement(_ContType type, const EntryElement& element) override;
};

} // namespace ContSrv
