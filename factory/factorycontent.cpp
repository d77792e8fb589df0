#include "factory/factorycontent.h"

#include "base/bytereader.h"
#include "contsrv/contenttypes.h"
#include "contsrv/file.h"
#include "platform/embed.h"

#include <cstddef>
#include <span>

// What the maker has written.
EMBED(presets, CONTENT_FOLDER "/presets");
EMBED(userarea, CONTENT_FOLDER "/userarea");
EMBED(arpeggiovoices, CONTENT_FOLDER "/arpeggiovoices");

namespace Factory {

namespace {

using ContSrv::File;

// Hands over every file: u32 length of its path, u32 length of its data, path, data.
template <typename Register>
void registerFiles(std::span<const std::byte> files, const std::string& root, Register enter) {
    BSTD::ByteReader reader(files);
    while (reader.left() > 0) {
        const auto pathLength = reader.u32();
        const auto length = reader.u32();
        const auto path = root + '/' + std::string(reader.text(pathLength));
        enter(path, reader.bytes(length).data(), length);
    }
}

} // namespace

void registerPresets(const std::string& root) {
    registerFiles({presets, presetsEnd}, root, File::setFixedFile);
}

void registerUserArea(const std::string& root) {
    registerFiles({userarea, userareaEnd}, root, File::setFile);
}

// Three bytes for each arpeggio, as content numbers have them: bank select MSB and LSB, and program.
std::uint32_t voiceOfArpeggio(std::uint32_t arpeggio) {
    constexpr std::size_t Length = 3;
    const std::span voices(arpeggiovoices, arpeggiovoicesEnd);
    if (arpeggio == 0 || arpeggio > voices.size() / Length) return ContSrv::ContentNumber_Void;
    BSTD::ByteReader reader(voices.subspan((arpeggio - 1) * Length, Length));
    const std::uint32_t bankSelect = reader.u16();
    return bankSelect << 8 | reader.u8();
}

} // namespace Factory
