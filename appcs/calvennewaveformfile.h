#pragma once

#include "contsrv/projectfile.h"
#include "contsrv/waveformdata.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace ContSrv {

// The sounds of a Calvenne project file, which lie beside it in a file of their own. All numbers are
// big-endian:
//
//   48   "VSFC"
//   512  up to 1024 waveforms, 16 bytes each: u32 offset of the first keybank or FFFFFFFF at the end, u32 count
//
//   keybank  u32 size of the samples, at 16 a header of 64 bytes, at 80 the samples, up to a multiple of 16
class CalvenneWaveformFile : public File {
public:
    using WaveInfo = ProjectFile::_WaveInfo;

    // Empty for a project file that has no such file.
    static std::string pathFor(std::string projectPath);

    // getResult() tells whether the file can be used.
    explicit CalvenneWaveformFile(std::string path);

    std::uint32_t getSize() const { return File::getSize(); }

    // Lists the images of the waveform at this place of the table.
    std::uint32_t readWaveformInfo(std::uint32_t index, ProjectFile::EntryElement& image);
    // Makes the waveform's table of keybanks.
    std::uint32_t extractWaveform(const ProjectFile::EntryElement& image, Server& server,
                                  WaveformData& waveform);
    // Sends the sound of its keybanks to wave memory.
    std::uint32_t sendWaveImages(const ProjectFile::EntryElement& image, Server& server);

private:
    struct Waveform {
        std::uint32_t offset;
        std::uint32_t keybankSum;
    };
    using Header = std::array<std::uint8_t, 64>;

    std::uint32_t readWaveformTable();
    std::uint32_t readKeybank(std::uint64_t& position, const WaveInfo& wave, Header& header);
    std::uint32_t sendSamples(const Header& header, const WaveInfo& wave, Server& server);

    std::vector<Waveform> m_waveforms;
};

} // namespace ContSrv
