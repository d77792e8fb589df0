/*
 * Splits a program into images that are views of the reader's bytes, which have to outlive them,
 * and reads names from such images.
 */
#include "appcs/brevandiimages.h"

#include "contsrv/results.h"

namespace ContSrv {

std::uint32_t takeImages(BSTD::ByteReader& reader,
                         std::initializer_list<std::pair<OlderRecord*, std::size_t>> images) {
    for (const auto& [image, size] : images) {
        const auto length = reader.u32();
        // A length that couldn't be read is left to the check below, which answers a read error.
        if (reader.ok() && length != size) return ContRes_BadFileFormat;
        const auto bytes = reader.bytes(size);
        if (!reader.ok()) return ContRes_ReadError;
        *image = {reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()};
    }
    return ContRes_Success;
}

std::string nameIn(OlderRecord image) {
    constexpr std::size_t longest = 20;
    const auto text = image.first(std::min(longest, image.size()));
    // Without a zero among them, all 20 bytes are the name.
    return {text.begin(), std::ranges::find(text, 0)};
}

} // namespace ContSrv
