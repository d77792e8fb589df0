// A voice or multi is a row of records, each the memory of a block of parameters behind its length. Both
// begin with their name. The elements of a voice and the parts of a multi stand behind their number.

#include "appcs/contentedits.h"

#include "base/bytereader.h"
#include "cma/tables/bankselect.h"
#include "cma/tables/elements.h"
#include "contsrv/results.h"

#include <algorithm>

namespace ContSrv {

namespace {

BSTD::ByteReader readerOf(const Data& data) {
    return BSTD::ByteReader(std::as_bytes(std::span(data.getData(), data.getSize())));
}

// Where the bytes begin that the reader comes to next.
std::uint8_t* next(Data& data, const BSTD::ByteReader& reader) {
    return data.getData() + (data.getSize() - reader.left());
}

std::uint32_t skipRecords(BSTD::ByteReader& reader, int count) {
    for (; count > 0; --count) {
        const auto length = reader.u32();
        if (!reader.ok()) return ContRes_ReadError;
        reader.skip(length);
        if (!reader.ok()) return ContRes_SeekError;
    }
    return ContRes_Success;
}

constexpr bool isUserBank(CMA::BankSelect bank) {
    for (const auto user : {8, 9, 10, 11, 13})
        if (CMA::voiceBankSelTable[user] == bank) return true;
    return false;
}

} // namespace

std::uint32_t exchangeVoiceWaveformNumbers(Data& voice,
                                           const std::map<std::uint32_t, std::uint32_t>& waveforms) {
    // In an element: a byte for each parameter, then the number, which has the byte order of the models.
    constexpr std::size_t waveSelect = CMA::VoiceElementParam8::WaveSelect;
    constexpr std::size_t waveNumber = CMA::VoiceElementParam8::CommonLfoBox3DepthRatio / 4 * 4 + 4;
    auto reader = readerOf(voice);
    const auto result = skipRecords(reader, 4); // common parameters and effects
    if (result != ContRes_Success) return result;
    auto elementSum = reader.u32();
    for (; reader.ok() && elementSum > 0; --elementSum) {
        const auto length = reader.u32();
        auto* element = next(voice, reader);
        reader.skip(length);
        if (!reader.ok()) break;
        if (length < waveNumber + 2) return ContRes_BadFileFormat;
        if (element[waveSelect] == 0) continue;
        const auto found = waveforms.find(element[waveNumber] | element[waveNumber + 1] << 8);
        if (found == waveforms.end()) continue;
        element[waveNumber] = static_cast<std::uint8_t>(found->second);
        element[waveNumber + 1] = static_cast<std::uint8_t>(found->second >> 8);
    }
    return reader.ok() ? ContRes_Success : ContRes_ReadError;
}

std::uint32_t renameProgram(Data& program, std::string_view name) {
    constexpr std::size_t longest = 20;
    auto reader = readerOf(program);
    const auto length = reader.u32();
    auto* field = next(program, reader);
    reader.skip(length);
    if (!reader.ok() || length <= longest) return ContRes_BadFileFormat;
    std::fill_n(field, longest + 1, std::uint8_t{0});
    std::ranges::copy(name.substr(0, longest), field);
    return ContRes_Success;
}

bool hasUserVoiceInMulti(const Data& multi) {
    auto reader = readerOf(multi);
    if (skipRecords(reader, 6) != ContRes_Success) return false; // common parameters and effects
    for (auto partSum = reader.u32(); reader.ok() && partSum > 0; --partSum) {
        auto part = reader.part(reader.u32());
        const auto msb = part.u8(), lsb = part.u8();
        if (part.ok() && isUserBank({msb, lsb})) return true;
    }
    return false;
}

} // namespace ContSrv
