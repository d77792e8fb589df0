// A file of the Calvenne generation. All numbers are big-endian, u32 unless said otherwise:
//
//   0    model code in 5 bytes
//   48   "VSFC"
//   128  48 chunks, each its identifier and offset; a zero byte ends them sooner
//
//   entry chunk  "E" and the letters of the kind, size; from 32 on 32 bytes a content: name in 16 bytes,
//                number, data size, 0, data id
//   data chunk   "D" and the letters; from 32 on for each content 32 bytes, data id, number of references,
//                data offset in the chunk; then its references, 32 bytes each: chunk identifier, data id,
//                place in the entry chunk
//
// Contents without data have a place in the data chunk all the same. Sample voices, arpeggios and the system
// have data chunks of their own form.

#include "appcs/calvenneprojectfile.h"

#include "appcs/calvennewaveformfile.h"
#include "appcs/contentconverter.h"
#include "appcs/oldernames.h"
#include "base/bytewriter.h"
#include "contsrv/server.h"
#include "contsrv/voicenumbers.h"

#include <algorithm>
#include <array>
#include <bitset>
#include <cstring>

namespace ContSrv {

namespace {

using EntryElement = ProjectFile::EntryElement;

// The order matters: readHeader takes the index in modelCodes as the model, and readSystem uses it
// as an index into its sizes. A new model needs its place in all three.
enum Model : std::uint32_t { Earlier, Calvenne, LorvanTovren, Drayk };
constexpr std::string_view modelCodes[] = {"Q0101", "Q0102", " 9Z01", " 9Z02"};

// Chunk headers, entries, directory places and references all have this size, which is why the
// readers below move on in steps of it.
constexpr std::uint32_t recordSize = 32; // and that of a chunk's header
// What stands as data offset of contents whose data is put together.
constexpr std::uint32_t SampleVoiceData = 0xFFFFFFFF, ArpeggioData = 0xFFFFFFFE;
constexpr std::uint32_t mixingPrefix = 184; // in front of the mixing of a pattern or song

struct Kind {
    _ContType type;
    std::string_view letters;
};
// ContType_WaveImage has no letters, as no chunk holds it: readWaveforms makes that list. It must
// not be passed to chunkId.
constexpr Kind kinds[] = {
    {ContType_Multi, "MLT"},
    {ContType_Master, "MST"},
    {ContType_Performance, "PFM"},
    {ContType_Voice, "NVC"},
    {ContType_Waveform, "WFM"},
    {ContType_Arpeggio, "ARP"},
    {ContType_Pattern, "PTN"},
    {ContType_Song, "SNG"},
    {ContType_System, "SYS"},
    {ContType_SongChain, "SCH"},
    {ContType_SeqChain, "SQC"},
    {ContType_PatternChain, "PCH"},
    {ContType_PatternMixing, "PMT"},
    {ContType_SongMixing, "SMT"},
    {ContType_OldDrumVoice, "DVC"},
    {ContType_OldMixingVoice, "MXV"},
    {ContType_OldPartSampleVoice, "PPT"},
    {ContType_OldSampleVoice, "PST"},
};
// Lists of voices have these behind the normal ones.
constexpr _ContType otherVoices[] = {ContType_OldDrumVoice, ContType_OldMixingVoice,
                                     ContType_OldPartSampleVoice, ContType_OldSampleVoice};

// "EMLT" and "DMLT" both give ContType_Multi, and the first letter tells entries from data. An
// identifier that isn't known gives ContType_Void, which readChunks passes over and which finds no
// name in Names.
_ContType typeOf(std::string_view chunkId) {
    if (chunkId.size() != 4 || (chunkId[0] != 'E' && chunkId[0] != 'D')) return ContType_Void;
    const auto* kind = std::ranges::find(kinds, chunkId.substr(1), &Kind::letters);
    return kind == std::end(kinds) ? ContType_Void : kind->type;
}

// The reverse of typeOf. The type has to be in the table, because the result of the search is used
// unchecked; the types that readChunks puts in the catalogue are.
std::string chunkId(char part, _ContType type) {
    return part + std::string(std::ranges::find(kinds, type, &Kind::type)->letters);
}

// The number of a content here, for the one that its instrument selects it by.
std::uint32_t contentNumber(_ContType type, std::uint32_t raw) {
    const auto program = raw & 0x7F;
    switch (type) {
    case ContType_Performance:
        // Two banks become one row of numbers: 0x400005 gives 5 and 0x410005 gives 0x85. Lower
        // numbers stay as they are.
        return raw >= 0x410000 ? program + 0x80 : raw >= 0x400000 ? program : raw;
    case ContType_Voice:
        // The bank is chosen by the raw number and the low seven bits are the program: 0x90003
        // gives 0x3F0903.
        return (raw < 0x90000 ? 0x3F0800 : 0x3F0900) + program;
    case ContType_Waveform:
        // Counted from one, which readSampleVoices relies on when it looks up the waveform of a
        // voice.
        return raw + 1;
    case ContType_OldDrumVoice:
        return DrumVoices.first + program;
    case ContType_OldMixingVoice:
        // The mask drops bit 7 and all above bit 13 but keeps the bank in bits 8 to 13: 0x01A3
        // gives 0x0123, added to the first number and the bit for mixing voices.
        return (raw < 0x1000000 ? SongVoices.first : PatternVoices.first) + MixingVoiceBit + (raw & 0x3F7F);
    default:
        return raw;
    }
}

// What kind of voice an entry is, whichever list it comes from.
_ContType voiceTypeOf(const EntryElement& voice) {
    const auto number = voice.contentNumber;
    // Mixing voices count from the first song or pattern voice too, with a bit added, so they are
    // told apart before the ranges are looked at.
    if (isMixingVoice(number)) return ContType_OldMixingVoice;
    if (SongVoices.contains(number)) return ContType_OldSampleVoice;
    if (PatternVoices.contains(number)) return ContType_OldPartSampleVoice;
    constexpr std::uint32_t drumVoiceSize = 5065; // that is being edited
    // The temporary number says nothing about the kind of voice, so the size of the data has to
    // tell.
    const bool isEditedDrumVoice = number == ContentNumber_Temporary && voice.dataSize == drumVoiceSize;
    const bool isDrumVoice = (number & ~0x7Fu) == DrumVoices.first;
    return isDrumVoice || isEditedDrumVoice ? ContType_OldDrumVoice : ContType_Voice;
}

// Those whose category readContents takes from their data. The two kinds of sample voices are
// missing because readData sends them to readSampleVoices.
constexpr bool isVoice(_ContType type) {
    return type == ContType_Voice || type == ContType_OldDrumVoice || type == ContType_OldMixingVoice;
}

// An arpeggio has four parts and a header, in this order. Their addresses are those of the memory that the
// data chunk holds, whose first address this one is.
constexpr std::uint32_t arpeggioMemory = 0x8C6E1A48;
constexpr std::uint32_t arpeggioSum = 256, arpeggioHeaderSize = 53;

// One slot of the table: 20 bytes with the addresses of the four parts and, last, of the header.
// An address of 0 means that the part is missing. lengthOf and size give sensible answers just for
// a slot that isn't empty and is in order, so those two have to be asked first.
struct ArpeggioSlot {
    explicit ArpeggioSlot(BSTD::ByteReader& table) {
        for (auto& pointer : pointers) pointer = table.u32();
    }

    std::uint32_t header() const { return pointers[4]; }
    // A header without any part counts as empty as well, and so do parts without a header.
    bool isEmpty() const {
        return header() == 0 || std::ranges::all_of(std::span(pointers).first<4>(),
                                                    [](std::uint32_t pointer) { return pointer == 0; });
    }
    // Up to what comes next.
    std::uint32_t lengthOf(std::size_t part) const {
        // With parts at base + 0x100 and base + 0x180, the other two missing and the header at
        // base + 0x200, the lengths are 0x80, 0x80 and 0 for those missing. The search ends at the
        // header at the latest, which is why the header must not be 0.
        if (pointers[part] == 0) return 0;
        const auto next = std::find_if(pointers.begin() + static_cast<std::ptrdiff_t>(part) + 1,
                                       pointers.end(), [](std::uint32_t pointer) { return pointer != 0; });
        return *next - pointers[part];
    }
    // Equal addresses are allowed and make a part of length 0. Falling ones would make lengthOf
    // wrap around to a huge number, and one below arpeggioMemory would lie in front of the table.
    bool isInOrder() const {
        auto previous = arpeggioMemory;
        for (const auto pointer : pointers) {
            if (pointer == 0) continue;
            if (pointer < previous) return false;
            previous = pointer;
        }
        return true;
    }
    // Summed in 64 bits, so that four long parts can't overflow. It is the length of the header
    // and the parts, without the sizes that makeArpeggioData writes in front of them.
    std::uint64_t size() const {
        std::uint64_t size = arpeggioHeaderSize;
        for (std::size_t part = 0; part < 4; ++part) size += lengthOf(part);
        return size;
    }

    std::array<std::uint32_t, 5> pointers;
};

// Takes the category from the first byte and the name from the eight bytes after the next two. The
// reader is a copy, so the caller's place doesn't move.
std::string arpeggioName(BSTD::ByteReader header) {
    constexpr std::uint8_t valOfCategory[] = {13, 14, 15, 0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 18, 16};
    constexpr std::uint8_t none = 18, anySub = 15;
    const auto category = header.u8();
    header.skip(2);
    const auto name = header.text(8);
    // Category 3 becomes 0 and 17 becomes 16. One outside the table, or a header that the file
    // cuts short, becomes 18 instead of an error.
    const bool isKnown = header.ok() && category < std::size(valOfCategory);
    return nameWithCategory({isKnown ? valOfCategory[category] : none, anySub},
                            name.substr(0, name.find('\0')));
}

} // namespace

// The names of data files that voices refer to, as they were before any entry was left out.
class CalvenneProjectFile::Names {
public:
    // Has to see the catalogue after all entry chunks were read and before readData changes the
    // lists. It copies the names, as those lists are replaced and shortened later.
    explicit Names(const Catalogue& catalogue) {
        for (const auto& [type, info] : catalogue)
            for (const auto& entry : info.entries) m_lists[type].push_back({entry.dataId, entry.fileName});
        if (const auto waveforms = catalogue.find(ContType_Waveform); waveforms != catalogue.end())
            for (const auto& entry : waveforms->second.entries)
                m_waveforms.emplace(entry.contentNumber, entry.fileName);
    }

    // Usually the entry is at this place.
    std::string byId(_ContType type, std::uint32_t dataId, std::uint32_t place) {
        const auto found = m_lists.find(type);
        if (found == m_lists.end()) return {};
        const auto& list = found->second;
        // The place is tried first and confirmed by the id, which spares the search. When they
        // don't match, an index by id is built for this kind, once, at the first need.
        if (place < list.size() && list[place].dataId == dataId) return list[place].fileName;
        auto& byId = m_byId[type];
        if (byId.empty())
            for (const auto& entry : list) byId.emplace(entry.dataId, &entry.fileName);
        // If several entries share an id, the first one in the list has been kept. An unknown id
        // gives an empty name, which the caller leaves out.
        const auto name = byId.find(dataId);
        return name == byId.end() ? std::string() : *name->second;
    }
    std::string ofWaveform(std::uint32_t number) const {
        const auto found = m_waveforms.find(number);
        return found == m_waveforms.end() ? std::string() : found->second;
    }

private:
    struct Entry {
        std::uint32_t dataId;
        std::string fileName;
    };
    std::map<_ContType, std::vector<Entry>> m_lists;
    // Points to names inside m_lists, so m_lists must not change after the constructor.
    std::map<_ContType, std::map<std::uint32_t, const std::string*>> m_byId;
    std::map<std::uint32_t, std::string> m_waveforms;
};

CalvenneProjectFile::CalvenneProjectFile(Data* buffer, Server* server, std::uint32_t projectId,
                                         std::uint32_t& result, const std::string& path)
    : OlderProjectFile("", OpenMode_Read, server, projectId, result),
      m_waveformPath(CalvenneWaveformFile::pathFor(path)) {
    // The readers work on m_buffer, so it has to be set before readFile. The result of readFile
    // then replaces what the base class answered.
    m_buffer = buffer;
    result = readFile();
}

CalvenneProjectFile::~CalvenneProjectFile() = default;

// Works after construction, because readHeader sets the model while the object is built. From then
// on convert takes the Drayk's conversion, even for the earlier model that it refuses otherwise;
// sizes and templates that readSystem has set stay.
void CalvenneProjectFile::convertAsDrayks() {
    m_model = Drayk;
}

// Goes through the catalogue twice. Voices refer to contents of other kinds, so the entries of all
// kinds have to be known, and their names collected, before the first data chunk is read. The
// first failure ends it.
std::uint32_t CalvenneProjectFile::readFile() {
    auto result = readHeader();
    if (result == ContRes_Success) result = readChunks();
    for (auto info = m_catalogue.begin(); result == ContRes_Success && info != m_catalogue.end(); ++info)
        result = readEntries(info->first, info->second);
    if (result != ContRes_Success) return result;
    Names names(m_catalogue);
    for (auto info = m_catalogue.begin(); result == ContRes_Success && info != m_catalogue.end(); ++info)
        result = readData(info->first, info->second, names);
    return result;
}

// A reader from this offset to the end of the buffer. An offset behind the end shows in ok(), so
// callers check the reader and not the number. The offset has 64 bits so that sums of chunk offset
// and data offset don't wrap.
BSTD::ByteReader CalvenneProjectFile::readerAt(std::uint64_t offset) const {
    BSTD::ByteReader reader(std::as_bytes(std::span(m_buffer->getData(), m_buffer->getSize())));
    reader.skip(offset);
    return reader;
}

// On success the reader stands behind the four letters, which is why callers skip recordSize - 4
// to get to the first record. An offset outside the buffer and a wrong identifier give different
// results.
std::uint32_t CalvenneProjectFile::openChunk(std::uint32_t offset, const std::string& id,
                                             BSTD::ByteReader& chunk) {
    chunk = readerAt(offset);
    if (!chunk.ok()) return ContRes_SeekError;
    const auto found = chunk.text(4);
    if (!chunk.ok()) return ContRes_ReadError;
    return found == id ? ContRes_Success : ContRes_BadFileFormat;
}

std::uint32_t CalvenneProjectFile::readHeader() {
    auto header = readerAt(0);
    const auto code = header.text(5);
    // 5 bytes of code and these 43 lead to the "VSFC" at 48.
    header.skip(43);
    const auto magic = header.text(4);
    if (!header.ok()) return ContRes_ReadError;
    const auto* model = std::ranges::find(modelCodes, code);
    // An unknown code gives 4, one past the table; the failure below ends readFile before that is
    // used as an index.
    m_model = static_cast<std::uint32_t>(model - std::begin(modelCodes));
    return model != std::end(modelCodes) && magic == "VSFC" ? ContRes_Success : ContRes_BadFileFormat;
}

std::uint32_t CalvenneProjectFile::readChunks() {
    constexpr std::uint32_t start = 128, chunkSum = 48;
    auto chunks = readerAt(start).part(8 * chunkSum);
    if (!chunks.ok()) return ContRes_ReadError;
    // Identifiers that typeOf doesn't know are passed over, so a file may have further kinds of
    // chunks. If one comes twice, the later offset holds.
    while (chunks.left() > 0) {
        const auto id = chunks.text(4);
        const auto offset = chunks.u32();
        if (id[0] == '\0') break;
        if (const auto type = typeOf(id); type != ContType_Void)
            (id[0] == 'E' ? m_catalogue[type].entryChunkOffset : m_catalogue[type].dataChunkOffset) = offset;
    }
    // An offset of 0 means that the chunk wasn't listed. A kind with just one of its two chunks
    // can't be read and is dropped without an error.
    std::erase_if(m_catalogue, [](const auto& chunk) {
        return chunk.second.entryChunkOffset == 0 || chunk.second.dataChunkOffset == 0;
    });
    return ContRes_Success;
}

std::uint32_t CalvenneProjectFile::readEntries(_ContType type, _DataFileInfo& info) {
    auto chunk = readerAt(0);
    const auto result = openChunk(info.entryChunkOffset, chunkId('E', type), chunk);
    if (result != ContRes_Success) return result;
    const auto size = chunk.u32();
    // The size counts the chunk's header too: 96 means two records. A smaller size than the header
    // would wrap around in the subtraction below.
    if (chunk.ok() && size < recordSize) return ContRes_BadFileFormat;
    chunk.skip(recordSize - 8);
    auto records = chunk.part(size - recordSize);
    if (!records.ok()) return ContRes_ReadError;
    // Asked before memory is reserved, so that a list that is refused takes none.
    if (!countEntryBytes(records.left())) return ContRes_BadFileFormat;
    info.entries.reserve(records.left() / recordSize);
    // The reads follow the order of the fields in the record. Bytes left at the end that don't
    // fill a record are ignored.
    while (records.left() >= recordSize) {
        EntryElement entry;
        const auto name = records.text(16);
        entry.contentName = trimmedName(name);
        // Waveforms have their category in front.
        if (type == ContType_Waveform) entry.contentName.erase(0, 4);
        entry.contentNumber = contentNumber(type, records.u32());
        entry.dataSize = records.u32();
        records.skip(4);
        entry.dataId = records.u32();
        m_server->createDataFilename(type, entry.contentNumber, entry.fileName);
        info.entries.push_back(std::move(entry));
    }
    return ContRes_Success;
}

// Chooses how a data chunk is read. A file without waveforms doesn't need the second file, so an
// empty list ends well before that is opened.
std::uint32_t CalvenneProjectFile::readData(_ContType type, _DataFileInfo& info, Names& names) {
    switch (type) {
    case ContType_Waveform:
        return info.entries.empty() ? ContRes_Success : readWaveforms(info);
    // readWaveforms adds this list to the catalogue while readFile goes through it, so the loop
    // may meet it; it is complete by then.
    case ContType_WaveImage:
        return ContRes_Success;
    case ContType_Arpeggio:
        return readArpeggios(info);
    case ContType_System:
        return readSystem(info);
    case ContType_OldPartSampleVoice:
    case ContType_OldSampleVoice:
        return readSampleVoices(type, info, names);
    default:
        return readContents(type, info, names);
    }
}

// Walks through the entries and the directory side by side and gives each entry its place in the
// buffer, its category and, for normal voices, the files it refers to. The two have to stay in
// step, so nothing may be removed from the list before the end.
std::uint32_t CalvenneProjectFile::readContents(_ContType type, _DataFileInfo& info, Names& names) {
    auto directory = readerAt(0);
    const auto result = openChunk(info.dataChunkOffset, chunkId('D', type), directory);
    if (result != ContRes_Success) return result;
    directory.skip(recordSize - 4);
    for (auto& entry : info.entries) {
        // Taken before the size is looked at, since contents without data have a place here as
        // well; without this, the following ids wouldn't match.
        auto header = directory.part(recordSize);
        if (!header.ok()) return ContRes_ReadError;
        if (entry.dataSize == 0) continue;
        if (header.u32() != entry.dataId) return ContRes_BadFileFormat;
        const std::size_t references = header.u32();
        auto referenceList = directory.part(references * recordSize);
        if (!referenceList.ok()) return ContRes_SeekError;
        const auto offset = std::uint64_t{info.dataChunkOffset} + header.u32();
        // The sum is made in 64 bits and cut to the end of the buffer. Stored as it is, a large
        // offset would wrap around and point to other data.
        entry.dataOffset = static_cast<std::uint32_t>(std::min<std::uint64_t>(offset, m_buffer->getSize()));

        // The main and sub category are bytes 12 and 13 of the data itself.
        auto category = readerAt(std::uint64_t{entry.dataOffset} + 12).part(2);
        const auto main = category.u8(), sub = category.u8();
        if (isVoice(type))
            entry.contentName = nameWithCategory(olderVoiceCategory(main, sub), entry.contentName);
        if (type == ContType_Performance)
            entry.contentName = nameWithCategory(olderPerformanceCategory(main), entry.contentName);
        if (type == ContType_PatternMixing || type == ContType_SongMixing) {
            if (entry.dataSize < mixingPrefix) return ContRes_BadFileFormat;
            // Steps over the prefix: 1000 bytes at 5000 become 816 bytes at 5184. The check before
            // keeps the size from wrapping below 0.
            entry.dataOffset += mixingPrefix;
            entry.dataSize -= mixingPrefix;
        }
        // The three numbers of a reference are read one after the other in this order. One to an
        // unknown kind or a missing entry gives no name and is left out without an error.
        while (type == ContType_Voice && referenceList.left() > 0) {
            auto reference = referenceList.part(recordSize);
            const auto kind = typeOf(reference.text(4));
            const auto dataId = reference.u32();
            auto name = names.byId(kind, dataId, reference.u32());
            if (!name.empty()) entry.relatedFiles.push_back(std::move(name));
        }
    }
    // Now that the directory has been walked through, entries without data can go.
    std::erase_if(info.entries, [](const EntryElement& entry) { return entry.dataSize == 0; });
    return ContRes_Success;
}

// Each has the place of its sound in the other file where further contents have references.
std::uint32_t CalvenneProjectFile::readWaveforms(_DataFileInfo& info) {
    if (m_waveformPath.empty()) return ContRes_BadFileFormat;
    m_waveformFile = std::make_unique<CalvenneWaveformFile>(m_waveformPath);
    if (m_waveformFile->getResult() != ContRes_Success) return m_waveformFile->getResult();
    auto directory = readerAt(0);
    auto result = openChunk(info.dataChunkOffset, "DWFM", directory);
    if (result != ContRes_Success) return result;
    directory.skip(recordSize - 4);
    // A copy of the list with the same names and numbers, whose places and sizes come from the
    // other file; it becomes the list of images.
    auto images = info;
    std::uint64_t size = 0;
    for (std::size_t i = 0; i < info.entries.size(); ++i) {
        auto &waveform = info.entries[i], &image = images.entries[i];
        // Two records for a waveform: its header and one reference, whose first number is its
        // place in the other file.
        auto header = directory.part(recordSize), place = directory.part(recordSize);
        if (!directory.ok()) return ContRes_ReadError;
        if (header.u32() != waveform.dataId) return ContRes_BadFileFormat;
        result = m_waveformFile->readWaveformInfo(place.u32(), image);
        if (result != ContRes_Success) return result;
        waveform.dataOffset = image.dataOffset;
        waveform.dataSize = image.dataSize;
        // Waveforms that share their sound could fill any memory.
        size += image.dataSize;
        if (size > m_waveformFile->getSize()) return ContRes_BadFileFormat;
    }
    m_catalogue[ContType_WaveImage] = std::move(images);
    return ContRes_Success;
}

// An entry is a bank of 128 voices, and its data the number of the waveform that each plays.
std::uint32_t CalvenneProjectFile::readSampleVoices(_ContType type, _DataFileInfo& info, Names& names) {
    auto directory = readerAt(0);
    const auto result = openChunk(info.dataChunkOffset, chunkId('D', type), directory);
    if (result != ContRes_Success) return result;
    directory.skip(recordSize - 4);
    constexpr std::uint32_t bankSum = 64, bankSize = 128;
    constexpr std::uint16_t noWaveform = 0xFFFF;
    const auto first = type == ContType_OldSampleVoice ? SongVoices.first : PatternVoices.first;
    std::bitset<bankSum> found;
    // The banks are taken out and the emptied list is filled with their voices.
    for (const auto& bank : std::exchange(info.entries, {})) {
        auto header = directory.part(recordSize);
        if (!header.ok()) return ContRes_ReadError;
        // The range is checked before the bitset is asked. A bank that comes twice would make
        // voices with equal numbers, so it is refused.
        if (header.u32() != bank.dataId || bank.contentNumber >= bankSum || found[bank.contentNumber])
            return ContRes_BadFileFormat;
        found.set(bank.contentNumber);
        header.skip(4);
        auto slots = readerAt(std::uint64_t{info.dataChunkOffset} + header.u32());
        if (!slots.ok()) return ContRes_SeekError;
        slots = slots.part(2 * bankSize);
        if (!slots.ok()) return ContRes_ReadError;
        for (std::uint32_t slot = 0; slot < bankSize; ++slot) {
            const auto waveform = slots.u16();
            if (waveform == noWaveform) continue;
            EntryElement voice;
            // Waveforms are numbered from one in contentNumber, so slot value 0 plays waveform 1.
            // As 0xFFFF was passed over, the sum fits in the 16 bits that makeSampleVoiceData
            // writes.
            voice.dataId = waveform + 1u;
            voice.dataOffset = SampleVoiceData;
            // Slot 5 of bank 2 gets the first number plus 0x205.
            voice.contentNumber = first + 0x100 * bank.contentNumber + slot;
            m_server->getSampleVoiceName(voice.contentName, voice.dataId);
            m_server->createDataFilename(type, voice.contentNumber, voice.fileName);
            if (auto name = names.ofWaveform(voice.dataId); !name.empty())
                voice.relatedFiles.push_back(std::move(name));
            info.entries.push_back(std::move(voice));
        }
    }
    return ContRes_Success;
}

std::uint32_t CalvenneProjectFile::readArpeggios(_DataFileInfo& info) {
    auto chunk = readerAt(0);
    const auto result = openChunk(info.dataChunkOffset, "DARP", chunk);
    if (result != ContRes_Success) return result;
    const auto table = info.dataChunkOffset + 64;
    chunk = readerAt(table);
    // The table of the data chunk tells which arpeggios there are, so the entries read before are
    // replaced.
    info.entries.clear();
    std::uint64_t size = 0;
    for (std::uint32_t number = 0; number < arpeggioSum; ++number) {
        // Reading a slot moves the reader on by 20 bytes, so number and slot stay in step even
        // when an empty one is passed over.
        const ArpeggioSlot slot(chunk);
        if (!chunk.ok()) return ContRes_ReadError;
        if (slot.isEmpty()) continue;
        // Has to come before size() and the offset of the header, which both subtract addresses.
        if (!slot.isInOrder()) return ContRes_BadFileFormat;
        size += slot.size();
        EntryElement arpeggio;
        arpeggio.contentNumber = number;
        arpeggio.dataOffset = ArpeggioData;
        // The marker says that the data has to be put together. dataId then holds the place of the
        // table, from which makeArpeggioData finds the slot again.
        arpeggio.dataId = table;
        arpeggio.contentName = arpeggioName(readerAt(std::uint64_t{table} + slot.header() - arpeggioMemory));
        m_server->createDataFilename(ContType_Arpeggio, number, arpeggio.fileName);
        info.entries.push_back(std::move(arpeggio));
    }
    // Arpeggios that share their parts could fill any memory.
    return size <= m_buffer->getSize() ? ContRes_Success : ContRes_BadFileFormat;
}

// Behind the settings of the system, older models than the Drayk have 32 templates for multis.
std::uint32_t CalvenneProjectFile::readSystem(_DataFileInfo& info) {
    constexpr std::uint32_t sizes[] = {2132, 3095, 2084, 2132};
    constexpr std::uint32_t templateSum = 32, templateSize = 1507, nameSize = 10;
    auto chunk = readerAt(0);
    const auto result = openChunk(info.dataChunkOffset, "DSYS", chunk);
    if (result != ContRes_Success || info.entries.empty()) return result;
    // One system is enough, and the list isn't empty here.
    info.entries.resize(1);
    auto& system = info.entries.front();
    chunk.skip(recordSize - 4);
    auto header = chunk.part(recordSize);
    if (!header.ok()) return ContRes_ReadError;
    if (header.u32() != system.dataId) return ContRes_BadFileFormat;
    const std::size_t references = header.u32();
    const auto offset = std::uint64_t{info.dataChunkOffset} + header.u32();
    system.dataOffset = static_cast<std::uint32_t>(std::min<std::uint64_t>(offset, m_buffer->getSize()));
    // The size depends on the model and replaces the one in the entry.
    system.dataSize = sizes[m_model];
    chunk.skip(references * recordSize + 4);
    // The templates stand in for multis, so a file that has multis of its own keeps those.
    if (m_model == Drayk || m_catalogue.contains(ContType_Multi))
        return chunk.ok() ? ContRes_Success : ContRes_SeekError;
    auto& multis = m_catalogue[ContType_Multi];
    multis.entryChunkOffset = info.entryChunkOffset;
    multis.dataChunkOffset = info.dataChunkOffset;
    for (std::uint32_t number = 0; number < templateSum; ++number) {
        EntryElement multi;
        const auto name = chunk.text(nameSize);
        if (!chunk.ok()) return ContRes_ReadError;
        chunk.skip(templateSize - nameSize);
        multi.contentName = name.substr(0, name.find('\0'));
        multi.contentNumber = number;
        multi.dataSize = templateSize;
        multi.dataOffset = system.dataOffset + system.dataSize + templateSize * number;
        m_server->createDataFilename(ContType_Multi, number, multi.fileName);
        multis.entries.push_back(std::move(multi));
    }
    return ContRes_Success;
}

namespace {

// Asks for the normal voices and then for the four other kinds. It succeeds when at least one
// query does; otherwise the result of the normal one is kept. Other types are asked for once.
template <typename Query>
std::uint32_t withOtherVoices(_ContType type, Query query) {
    auto result = query(type);
    if (type != ContType_Voice) return result;
    for (const auto other : otherVoices)
        if (query(other) == ContRes_Success) result = ContRes_Success;
    return result;
}

} // namespace

std::uint32_t CalvenneProjectFile::getEntryList(std::vector<EntryElement>& list, _ContType type,
                                                const std::set<std::uint32_t>& numbers) {
    return withOtherVoices(type,
                           [&](_ContType each) { return ProjectFile::getEntryList(list, each, numbers); });
}

std::uint32_t CalvenneProjectFile::getEntryList(std::vector<EntryElement>& list, _ContType type,
                                                std::uint32_t first, std::uint32_t last) {
    return withOtherVoices(
        type, [&](_ContType each) { return ProjectFile::getEntryList(list, each, first, last); });
}

std::uint32_t CalvenneProjectFile::getEntryList(std::vector<EntryElement>& list, _ContType type,
                                                std::uint32_t number) {
    return withOtherVoices(type,
                           [&](_ContType each) { return ProjectFile::getEntryList(list, each, number); });
}

// Looks among the normal voices first and goes on to the next kind until a number is found.
std::uint32_t CalvenneProjectFile::getContentNumber(_ContType type, const char* fileName) {
    auto number = ProjectFile::getContentNumber(type, fileName);
    if (type != ContType_Voice) return number;
    for (const auto other : otherVoices)
        if (number == ContentNumber_Void) number = ProjectFile::getContentNumber(other, fileName);
    return number;
}

std::uint32_t CalvenneProjectFile::saveContentData(_ContType, const std::vector<_ContentInfo>&) {
    return ContRes_WriteError;
}

// The other kinds are extracted as normal voices, because that is what their conversion makes of
// them; convert finds their kind again by number.
std::uint32_t CalvenneProjectFile::extractDataFile(_ContType type, EntryElement& element) {
    const bool isOtherVoice = std::ranges::count(otherVoices, type) > 0;
    return OlderProjectFile::extractDataFile(isOtherVoice ? ContType_Voice : type, element);
}

// The description of the sound comes first, then its images go to the server and at last the
// waveform's file is made. A failure ends this before the next step.
std::uint32_t CalvenneProjectFile::extractWave(EntryElement& waveform, const EntryElement& waveImage) {
    if (!m_waveformFile) return ContRes_InvalidParameter;
    WaveformData data;
    auto result = m_waveformFile->extractWaveform(waveImage, *m_server, data);
    if (result == ContRes_Success) result = m_waveformFile->sendWaveImages(waveImage, *m_server);
    return result == ContRes_Success ? makeDataFile(ContType_Waveform, waveform, data) : result;
}

std::uint32_t CalvenneProjectFile::checkElement(_ContType type, const EntryElement& element) {
    if (type == ContType_Waveform) return ContRes_Success; // its image tells
    if (type != ContType_WaveImage) return OlderProjectFile::checkElement(type, element);
    WaveformData unused;
    // Tried out in full and thrown away. Such an element comes from the list that readWaveforms
    // makes after m_waveformFile was opened.
    return m_waveformFile->extractWaveform(element, *m_server, unused);
}

// Sounds lie in the other file, so its size limits them and not that of this one.
std::uint32_t CalvenneProjectFile::getDataLimit(_ContType type) const {
    const bool isSound = type == ContType_Waveform || type == ContType_WaveImage;
    return isSound && m_waveformFile ? m_waveformFile->getSize() : OlderProjectFile::getDataLimit(type);
}

// The two markers are no places in the file, so contents that are put together need no seeking.
std::uint32_t CalvenneProjectFile::seekToData(const EntryElement& element) {
    const bool isMade = element.dataOffset == SampleVoiceData || element.dataOffset == ArpeggioData;
    return isMade || fseek(static_cast<std::int32_t>(element.dataOffset), 0) == 0 ? ContRes_Success
                                                                                  : m_result;
}

std::uint32_t CalvenneProjectFile::convert(_ContType type, const EntryElement& element, Data& to) {
    // Files of the earlier model can be read and listed, but have no conversion.
    if (m_model == Earlier) return ContRes_BadFileFormat;
    const auto old = oldData(element);
    if (!old) return m_result;
    // Nothing to convert is no error, and the target stays as it was.
    if (old->getSize() == 0) return ContRes_Success;
    // Lists and extraction call all kinds ContType_Voice, but the server's conversion needs the
    // exact one.
    if (type == ContType_Voice) type = voiceTypeOf(element);
    if (m_model == Calvenne) return m_server->convertFromCalvenne(type, *old, to);
    if (m_model == LorvanTovren) return m_server->convertFromLorvanTovren(type, *old, to);
    return m_server->convertFromDrayk(type, *old, to);
}

namespace {

// Copies the bytes, since the writer goes out of scope in the caller.
std::unique_ptr<Data> dataOf(const BSTD::ByteWriter& bytes) {
    const auto size = static_cast<std::uint32_t>(bytes.size());
    auto data = std::make_unique<Data>(OpenMode_ReadWrite, size);
    std::memcpy(data->getData(), bytes.view().data(), size);
    return data;
}

std::unique_ptr<Data> makeSampleVoiceData(const EntryElement& element) {
    BSTD::ByteWriter voice;
    voice.u16(static_cast<std::uint16_t>(element.dataId));
    // The size counts the terminator: "Piano" gives 6, and 12 bytes in all with the number of the
    // waveform.
    voice.u32(static_cast<std::uint32_t>(element.contentName.size()) + 1).terminatedText(element.contentName);
    return dataOf(voice);
}

} // namespace

// As it stands in the file. What sample voices and arpeggios have is put together for their conversion:
//
//   sample voice  u16 waveform, size of the name, the name with its terminator
//   arpeggio      size of the header, the header; then of each part its size and its data
//
// Null with a result when the file ends before.
std::unique_ptr<Data> CalvenneProjectFile::oldData(const EntryElement& element) {
    if (element.dataOffset == ArpeggioData) return makeArpeggioData(element);
    if (element.dataOffset != SampleVoiceData)
        return seekToData(element) == ContRes_Success ? openData(element.dataSize) : nullptr;
    return makeSampleVoiceData(element);
}

std::unique_ptr<Data> CalvenneProjectFile::makeArpeggioData(const EntryElement& element) {
    const auto table = element.dataId;
    // A slot has 20 bytes, so arpeggio 3 is at 60 behind the table. readArpeggios has already
    // checked that it isn't empty and is in order.
    auto slots = readerAt(std::uint64_t{table} + 20 * element.contentNumber);
    const ArpeggioSlot slot(slots);
    BSTD::ByteWriter arpeggio;
    bool isWhole = slots.ok();
    // Writes a length and that many bytes. arpeggioMemory is the address of the table, so an
    // address 0x1400 higher lies right behind the 256 slots. A failed read is remembered in
    // isWhole, and the rest is still appended.
    const auto append = [&](std::uint32_t pointer, std::uint32_t length) {
        auto memory = readerAt(std::uint64_t{table} + pointer - arpeggioMemory);
        arpeggio.u32(length).bytes(memory.bytes(length));
        isWhole = isWhole && memory.ok();
    };
    append(slot.header(), arpeggioHeaderSize);
    // A missing part still gets its size, which is 0. It borrows the header's address, because an
    // address of 0 would give an offset outside the buffer and make the arpeggio look cut off.
    for (std::size_t part = 0; part < 4; ++part)
        append(slot.pointers[part] ? slot.pointers[part] : slot.header(), slot.lengthOf(part));
    if (isWhole) return dataOf(arpeggio);
    // convert answers m_result when it gets null, so the reason has to be set here.
    m_result = ContRes_ReadError;
    return nullptr;
}

} // namespace ContSrv
