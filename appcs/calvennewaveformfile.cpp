/*
 * Reads the sounds that lie beside a Calvenne project file and hands them to the server: keybank
 * headers to be converted to a waveform, samples to go to wave memory. The constructor opens the
 * file and loads the table of waveforms, from which readWaveformInfo lists a waveform's images
 * with their place and sizes. extractWaveform and sendWaveImages take such a list and walk the
 * same keybanks again, both through readKeybank. All of them move the one file position, so each
 * walk keeps a position of its own and seeks before it reads.
 */
#include "appcs/calvennewaveformfile.h"

#include "appcs/olderwaveforms.h"
#include "base/bytereader.h"
#include "contsrv/genericwavefile.h"
#include "contsrv/server.h"

#include <array>

namespace ContSrv {

namespace {

constexpr std::uint32_t headerOffset = 16, samplesOffset = 80;
// Six bytes are three 16-bit samples. Every imageSize includes them, so whoever needs the size in
// the file has to take them off again.
constexpr std::uint32_t tailSize = 6; // room behind the samples, for the start of a loop

// Counted in 64 bits, as a size near the top of 32 bits would wrap when rounded up. 100 bytes of
// samples take 80 + 112 = 192.
constexpr std::uint64_t sizeOfKeybank(std::uint32_t samplesSize) {
    return samplesOffset + (std::uint64_t{samplesSize} + 15) / 16 * 16;
}

} // namespace

// Only the digit changes, so the case of the letter and whatever follows stay: "a.L7A" becomes
// "a.L8A", "a.l7a" becomes "a.l8a".
std::string CalvenneWaveformFile::pathFor(std::string projectPath) {
    for (const auto* extension : {".L7", ".l7"}) {
        const auto found = projectPath.find(extension);
        if (found == projectPath.npos) continue;
        projectPath[found + 2] = '8';
        return projectPath;
    }
    return {};
}

// Whatever kept the file from being opened is reported as not found; after that the result is that
// of the table.
CalvenneWaveformFile::CalvenneWaveformFile(std::string path) : File(std::move(path), OpenMode_Read) {
    m_result = m_result == ContRes_Success ? readWaveformTable() : ContRes_FileNotFound;
}

std::uint32_t CalvenneWaveformFile::readWaveformTable() {
    constexpr std::uint32_t magicOffset = 48, tableOffset = 512, waveformSum = 1024, end = 0xFFFFFFFF;
    std::array<char, 4> magic{};
    if (fseek(magicOffset, 0) != 0 || fread(magic.data(), magic.size(), 1) != 1) return m_result;
    if (std::string_view(magic.data(), magic.size()) != "VSFC") return ContRes_BadFileFormat;
    if (fseek(tableOffset, 0) != 0) return m_result;
    // A full table needs no end mark, the count ends it.
    while (m_waveforms.size() < waveformSum) {
        std::array<std::byte, 16> record{};
        // Read as single bytes to learn how many came. The end mark may be the last four bytes of
        // the file, so a short record is an error only if it isn't the mark.
        const auto size = fread(record.data(), 1, record.size());
        BSTD::ByteReader reader{std::span(record).first(size)};
        const auto offset = reader.u32();
        if (reader.ok() && offset == end) break;
        if (size < record.size()) return ContRes_ReadError;
        m_waveforms.push_back({offset, reader.u32()});
    }
    return ContRes_Success;
}

std::uint32_t CalvenneWaveformFile::readWaveformInfo(std::uint32_t index, ProjectFile::EntryElement& image) {
    if (index >= m_waveforms.size()) return ContRes_BadFileFormat;
    const auto [offset, keybankSum] = m_waveforms[index];
    std::uint64_t position = offset;
    // The count comes from the file, but a wrong one can't keep this running: each round moves on
    // by at least 80 bytes and stops at the end of the file.
    for (std::uint32_t i = 0; i < keybankSum; ++i) {
        std::array<std::byte, 4> size;
        if (position >= getSize()) return ContRes_SeekError;
        if (fseek(static_cast<std::int32_t>(position), 0) != 0 || fread(size.data(), 4, 1) != 1)
            return ContRes_ReadError;
        const auto samplesSize = BSTD::ByteReader(size).u32();
        position += sizeOfKeybank(samplesSize);
        if (position > getSize()) return ContRes_ReadError;
        // Only after the check above is the sum sure to fit in 32 bits, since the samples are then
        // at least 80 bytes smaller than the file. The waveId is left for others to fill in.
        image.waves.push_back({.imageSize = samplesSize + tailSize});
    }
    image.dataOffset = offset;
    // Fits as well, because position has not passed the end of the file. A waveform without
    // keybanks gets 0 and no images.
    image.dataSize = static_cast<std::uint32_t>(position - offset);
    return ContRes_Success;
}

// Goes on to the next keybank, but leaves the file where the samples of this one begin.
std::uint32_t CalvenneWaveformFile::readKeybank(std::uint64_t& position, const WaveInfo& wave,
                                                Header& header) {
    std::array<std::byte, headerOffset> front;
    if (fseek(static_cast<std::int32_t>(position), 0) != 0 || fread(front.data(), front.size(), 1) != 1 ||
        fread(header.data(), header.size(), 1) != 1)
        return m_result;
    const auto samplesSize = BSTD::ByteReader(front).u32();
    position += sizeOfKeybank(samplesSize);
    // A different size means that the list doesn't belong to what lies here, and its offsets can't
    // be relied on.
    return samplesSize + tailSize == wave.imageSize ? ContRes_Success : ContRes_BadFileFormat;
}

std::uint32_t CalvenneWaveformFile::extractWaveform(const ProjectFile::EntryElement& image, Server& server,
                                                    WaveformData& waveform) {
    Data keybanks;
    const auto sum = static_cast<std::uint16_t>(image.waves.size());
    keybanks.write(&sum, 1);
    std::vector<WaveInfo> waves; // of those with sound
    std::uint64_t position = image.dataOffset;
    for (const auto& wave : image.waves) {
        Header header;
        if (const auto result = readKeybank(position, wave, header); result != ContRes_Success) return result;
        if (OlderKeybank(header).kind() == OlderKeybank::WithoutSound) continue;
        keybanks.write(header.data(), header.size());
        // Stays in step with the headers written, so that the nth wave belongs to the nth header.
        waves.push_back(wave);
    }
    keybanks.rewind();
    const auto result = server.convertWaveformFromCalvenne(keybanks, waveform);
    return result == ContRes_Success ? server.setWaveInfoToKeybank(waveform, waves) : result;
}

// Each wave needs its waveId by now, as the samples are sent under it. Keybanks without sound can
// be passed over, since readKeybank seeks to the next one by position.
std::uint32_t CalvenneWaveformFile::sendWaveImages(const ProjectFile::EntryElement& image, Server& server) {
    std::uint64_t position = image.dataOffset;
    for (const auto& wave : image.waves) {
        Header header;
        auto result = readKeybank(position, wave, header);
        if (result == ContRes_Success && OlderKeybank(header).kind() != OlderKeybank::WithoutSound)
            result = sendSamples(header, wave, server);
        if (result != ContRes_Success) return result;
    }
    return ContRes_Success;
}

// The samples get little-endian, as wave memory has them.
std::uint32_t CalvenneWaveformFile::sendSamples(const Header& header, const WaveInfo& wave, Server& server) {
    const auto samplesSize = wave.imageSize - tailSize;
    std::array<std::uint8_t, WaveBlockSize> block;
    for (std::uint32_t sent = 0; sent < samplesSize;) {
        const auto size = std::min(WaveBlockSize, samplesSize - sent);
        if (fread(block.data(), 1, size) != size) return m_result;
        Endian::reverse(block.data(), 2, size / 2);
        const auto result = server.sendWaveImageToMemory(block.data(), size, wave.waveId, sent);
        if (result != ContRes_Success) return result;
        sent += size;
    }
    // Who plays a loop smoothly looks at the samples behind its end.
    const OlderKeybank keybank(header);
    const std::uint64_t start = keybank.loopStart(), length = keybank.loopLength();
    const auto unit = keybank.kind() == OlderKeybank::Sound16 ? 2 : 1;
    const auto end = unit * (start + length);
    // With end no greater than samplesSize, the six bytes written there stay within imageSize.
    if (keybank.length() < length + 3 && end <= samplesSize) {
        std::array<std::uint8_t, tailSize> tail{};
        // Fetched from wave memory, where the samples are already turned around and the loop's
        // start is still at hand when block has long been overwritten. For 16-bit samples with a
        // loop from 100 and 50 long, bytes 200 to 205 are copied to 300.
        server.receiveWaveImageFromMemory(tail.data(), tailSize, wave.waveId,
                                          static_cast<std::uint32_t>(unit * start));
        server.sendWaveImageToMemory(tail.data(), tailSize, wave.waveId, static_cast<std::uint32_t>(end));
    }
    return ContRes_Success;
}

} // namespace ContSrv
