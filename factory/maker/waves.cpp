/*
 * Numbers the waveforms and names them. The ranges and the catalogue walk through the same tables
 * in the same order, the wave sets first and the drum pieces behind them, and have to stay in
 * step, or a voice would play something other than its category.
 */
#include "factory/maker/waves.h"

#include "factory/maker/voices.h"
#include "factory/maker/words.h"

#include <algorithm>

namespace Factory {

using namespace invented;

WaveRange wavesOf(WaveCategory category) {
    WaveRange range{1, 0}; // 0 is no waveform
    for (const auto& set : waveSets) {
        // A set has one wave for each pair of subject and kind: 3 subjects with 2 kinds fill 1 to
        // 6, and the next set starts at 7.
        range.count = static_cast<std::uint16_t>(words(set.kinds).size() * words(set.subjects).size());
        if (set.category == category) return range;
        range.first += range.count;
    }
    // A category without a set, as the drums are, gets what is left.
    range.count = waveSum - range.first;
    return range;
}

WaveRange wavesOfPiece(std::size_t piece) {
    const auto first = static_cast<std::uint16_t>(wavesOf(Dr).first + piece * drumWaves);
    return {first, std::min<std::uint16_t>(drumWaves, waveSum - first)};
}

std::vector<ContSrv::_ContentInfo> makeWaveforms() {
    std::vector<ContSrv::_ContentInfo> records{makeRecord(0, NoWave, 0, {})};
    const auto add = [&](WaveCategory category, std::string_view subject, std::string_view kind) {
        // The list is cut at waveSum records, number 0 included, wherever the pieces are then.
        if (records.size() == waveSum) return;
        const auto name = std::string(subject) + ' ' + std::string(kind);
        records.push_back(makeRecord(static_cast<std::uint32_t>(records.size()), category, 0, name));
    };
    for (const auto& set : waveSets)
        for (const auto subject : words(set.subjects))
            for (const auto kind : words(set.kinds)) add(set.category, subject, kind);
    for (const auto& piece : drumPieces)
        for (int i = 1; i <= drumWaves; ++i) add(Dr, piece.name, std::to_string(i));
    return records;
}

} // namespace Factory
