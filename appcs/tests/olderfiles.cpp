/*
 * Builds instrument files byte by byte, so that a test knows what stands at each offset. Voices
 * come from the voice functions or from BrevandiVoice::write(), go into a Contents under their
 * kind, and calvenneFile() or brevandiFile() lays out each kind as an entry chunk and a data
 * chunk. Both writers note a chunk's offset in the file head just before they append it, as the
 * size of the file is then that offset. In the Calvenne form both chunks of a kind count data ids
 * from FirstId in the same order, which ties an entry to its data.
 */
#include "appcs/tests/olderfiles.h"

#include <algorithm>
#include <stdexcept>

namespace OlderFiles {

// at() throws when a byte falls behind the end, so setting a field never makes a record longer.
Record& Record::put(std::size_t offset, std::initializer_list<int> bytes) {
    for (const int byte : bytes) at(offset++) = static_cast<std::uint8_t>(byte);
    return *this;
}

// No zero is written behind the text; what follows keeps the bytes it had.
Record& Record::text(std::size_t offset, std::string_view text) {
    for (const char character : text) at(offset++) = static_cast<std::uint8_t>(character);
    return *this;
}

Record& Record::put32(std::size_t offset, std::uint32_t value) {
    for (int shift = 24; shift >= 0; shift -= 8) at(offset++) = static_cast<std::uint8_t>(value >> shift);
    return *this;
}

Record& Record::append(const std::vector<std::uint8_t>& bytes) {
    insert(end(), bytes.begin(), bytes.end());
    return *this;
}

Record& Record::append32(std::uint32_t value) {
    // The four new bytes are zero first and are then filled, counted back from the new end.
    resize(size() + 4);
    return put32(size() - 4, value);
}

Record& Record::appendImage(const Record& image) {
    return append32(static_cast<std::uint32_t>(image.size())).append(image);
}

namespace {

constexpr std::size_t nameLength = 10;
constexpr std::size_t headerSize = 32; // of a chunk, of an entry, of what stands in front of data

Record voice(std::string_view name, std::size_t size) {
    Record record(size);
    // Names are filled up with spaces, not zeros: "Normal" gets four of them.
    record.text(0, std::string(name.substr(0, nameLength)) + std::string(nameLength - name.size(), ' '));
    return record.put(12, {1, 0}); // a piano
}

Record normalVoice(std::string_view name, std::size_t elementSize) {
    // A common part of 312 bytes and four elements: 948 bytes with elements of 159, 956 with 161.
    auto record = voice(name, 312 + 4 * elementSize);
    record.put(53, {64}).put(83, {100}).put(87, {66, 62}); // pan, volume, pitch bend
    record[312] = 1;                                       // the first element plays
    return record;
}

} // namespace

Record calvenneVoice(std::string_view name) {
    return normalVoice(name, 159);
}
Record draykVoice(std::string_view name) {
    return normalVoice(name, 161);
}
Record drumVoice(std::string_view name) {
    auto record = voice(name, 265 + 73 * 50);
    // Volume stands one byte and pitch bend three bytes nearer to the front than in a normal
    // voice.
    return record.put(53, {64}).put(82, {100}).put(84, {66, 62});
}

BrevandiVoice::BrevandiVoice(std::string_view name, std::size_t elementSum)
    : common(124), insertion(168), reverb(48), chorus(48), elements(elementSum, Record(140)), partEq(8),
      arpeggioCommon(12), arpeggioPart(48) {
    common.text(0, name).put(33, {64}).put(50, {static_cast<int>(elementSum)}).put(51, {100});
    common.put(56, {66, 62}); // pitch bend
}

Record BrevandiVoice::write() const {
    Record record;
    for (const auto* image : {&common, &insertion, &reverb, &chorus}) record.appendImage(*image);
    // Only the elements have a count in front, as their number varies. With 8 of them a voice has
    // 1640 bytes, 1152 of which are elements with their lengths.
    record.append32(static_cast<std::uint32_t>(elements.size()));
    for (const auto& element : elements) record.appendImage(element);
    for (const auto* image : {&partEq, &arpeggioCommon, &arpeggioPart}) record.appendImage(*image);
    return record;
}

Contents& Contents::add(std::string_view kind, std::string_view name, std::uint32_t number, Record data,
                        std::vector<Reference> references) {
    chunk(kind).contents.push_back({std::string(name), number, std::move(data), std::move(references)});
    return *this;
}

Contents& Contents::setData(std::string_view kind, Record data) {
    chunk(kind).ownData = std::move(data);
    return *this;
}

// A new kind goes to the end, so chunks stand in the order in which kinds were first named. The
// reference holds only until another kind is added, as the vector may then move.
Contents::Chunk& Contents::chunk(std::string_view kind) {
    const auto found = std::ranges::find(m_chunks, kind, &Chunk::kind);
    return found != m_chunks.end() ? *found : m_chunks.emplace_back(std::string(kind));
}

namespace {

std::uint32_t sizeOf(const Record& record) {
    return static_cast<std::uint32_t>(record.size());
}

Record entryChunk(const Contents::Chunk& chunk) {
    Record bytes(headerSize);
    bytes.text(0, "E" + chunk.kind);
    auto id = Contents::FirstId;
    for (const auto& content : chunk.contents) {
        Record entry(headerSize);
        // The word at 24, the data offset, stays zero here; dataChunk() writes the offsets that
        // count.
        entry.text(0, content.name).put32(16, content.number).put32(20, sizeOf(content.data)).put32(28, id++);
        bytes.append(entry);
    }
    // The size comes last because it includes the header and all entries: 96 for two contents.
    return bytes.put32(4, sizeOf(bytes));
}

Record dataChunk(const Contents::Chunk& chunk) {
    Record bytes(headerSize);
    bytes.text(0, "D" + chunk.kind);
    if (!chunk.ownData.empty()) {
        // Only the identifier is kept, so an offset in ownData is 4 less than the same place in
        // the chunk.
        bytes.resize(4);
        return bytes.append(chunk.ownData);
    }
    // Data begins behind all content headers and references. Two contents with one reference
    // between them give 32 + 64 + 32 = 128, counted from the start of the chunk.
    std::size_t start = headerSize;
    for (const auto& content : chunk.contents) start += headerSize * (1 + content.references.size());
    Record data;
    auto id = Contents::FirstId;
    for (const auto& content : chunk.contents) {
        Record header(headerSize);
        header.put32(0, id++).put32(4, static_cast<std::uint32_t>(content.references.size()));
        // Has to come before the content's own data is appended, as the size so far is its
        // distance from the start.
        bytes.append(header.put32(8, static_cast<std::uint32_t>(start) + sizeOf(data)));
        for (const auto& [kind, dataId, place] : content.references) {
            Record reference(headerSize);
            bytes.append(reference.text(0, "D" + std::string(kind)).put32(4, dataId).put32(8, place));
        }
        data.append(content.data);
    }
    return bytes.append(data);
}

} // namespace

Record calvenneFile(const Contents& contents, std::string_view model) {
    Record file(512);
    file.text(0, model).text(48, "VSFC");
    // Slots of 8 bytes from 128 to 512 give room for 48 chunks, which are 24 kinds.
    std::size_t slot = 128;
    for (const auto& chunk : contents.chunks()) {
        for (const auto& bytes : {entryChunk(chunk), dataChunk(chunk)}) {
            file.put(slot, {bytes[0], bytes[1], bytes[2], bytes[3]}).put32(slot + 4, sizeOf(file));
            file.append(bytes);
            slot += 8;
        }
    }
    return file;
}

Record multiPartFile(const Contents& voices, const Record& multi) {
    constexpr std::size_t size = 524750, voicesSize = 522624, multiSize = 1614;
    auto file = calvenneFile(voices);
    // Checked before the resize, which would otherwise cut voices off silently.
    if (file.size() > voicesSize || multi.size() > multiSize)
        throw std::length_error("too much for the file");
    file.resize(size);
    std::ranges::copy(multi, file.end() - multiSize);
    return file;
}

Record brevandiFile(const Contents& contents, std::string_view version) {
    const auto count = static_cast<std::uint32_t>(contents.chunks().size());
    // Each kind takes two slots of 8 bytes behind the 64 of the head, one for entries and one for
    // data.
    Record file(64 + 16 * count);
    file.text(0, "VELTRIX-VSFC").text(16, version).put32(32, 16 * count);
    std::size_t slot = 64;
    const auto append = [&](const std::string& id, const Record& records, std::size_t sum) {
        file.text(slot, id).put32(slot + 4, sizeOf(file));
        slot += 8;
        Record head(12);
        // The length counts the 4 bytes of the sum that follows it, but not the identifier and
        // itself.
        file.append(head.text(0, id).put32(4, 4 + sizeOf(records)).put32(8, static_cast<std::uint32_t>(sum)));
        file.append(records);
    };
    for (const auto& [kind, list, ownData] : contents.chunks()) {
        Record entries;
        // Where the content's "Data" head will stand in the data chunk, whose own head has 12
        // bytes. Behind data of 100 bytes the next is at 12 + 8 + 100 = 120.
        std::uint32_t place = 12;
        for (const auto& content : list) {
            Record entry(21);
            entry.put32(4, sizeOf(content.data)).put32(12, place).put32(16, content.number);
            entry.append(Record(content.name.begin(), content.name.end())).append({0, 'v', 0});
            Record head(8);
            entries.append(head.text(0, "Entr").put32(4, sizeOf(entry))).append(entry);
            place += 8 + sizeOf(content.data);
        }
        append("E" + kind, entries, list.size());
    }
    // A second pass, as all entry chunks stand in front of all data chunks. It must keep the order
    // of the first, or the places noted there would be wrong.
    for (const auto& [kind, list, ownData] : contents.chunks()) {
        Record data;
        for (const auto& content : list) {
            Record head(8);
            data.append(head.text(0, "Data").put32(4, sizeOf(content.data))).append(content.data);
        }
        append("D" + kind, data, list.size());
    }
    return file;
}

} // namespace OlderFiles
