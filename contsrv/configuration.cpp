/*
 * Turns a list of content records into a chunked big-endian file and back. Reading takes the whole
 * file into memory and parses it through bounded readers, one for each record; writing composes
 * all bytes first and replaces the file in one call. Lengths and the count are written as zero and
 * filled in once known. m_records holds either a complete list or nothing, and m_result the
 * reason.
 */
#include "contsrv/configuration.h"

#include "base/bytereader.h"
#include "base/bytewriter.h"
#include "base/ydebug.h"
#include "contsrv/results.h"

#include <algorithm>
#include <cstddef>

namespace ContSrv {

namespace {

// Chunk id, chunk length and count of records, four bytes each.
constexpr std::size_t HeaderSize = 12;

std::uint32_t expectChunk(BSTD::ByteReader& reader, std::string_view id) {
    const auto found = reader.text(4);
    // Too few bytes are a read error; only a complete but different id is a bad format.
    if (!reader.ok()) return ContRes_ReadError;
    return found == id ? ContRes_Success : ContRes_BadFileFormat;
}

// The record's end ends a text too.
std::string takeText(BSTD::ByteReader& record) {
    const auto rest = record.rest();
    const auto end = std::ranges::find(rest, std::byte{0});
    std::string text(record.text(static_cast<std::size_t>(end - rest.begin())));
    if (end != rest.end()) record.skip(1);
    return text;
}

bool parseRecord(BSTD::ByteReader record, _ContentInfo& info) {
    // An empty record is valid and leaves the info at its defaults.
    if (record.ok() && record.left() == 0) return true;
    info.contentNumber = record.u32();
    info.favoriteFlag = record.u8();
    if (!record.ok()) return false;
    info.contentName = takeText(record);
    info.fileName = takeText(record);
    while (record.left() > 0) info.relatedFiles.push_back(takeText(record));
    return true;
}

std::uint32_t parse(BSTD::ByteReader file, std::vector<_ContentInfo>& records) {
    if (const auto result = expectChunk(file, "PChd"); result != ContRes_Success) return result;
    file.skip(4);
    const auto count = file.u32();
    // A record takes at least eight bytes, its id and length, so 100 bytes left allow 12. This
    // bounds the count before memory is allocated for it.
    if (!file.ok() || count > file.left() / 8) return ContRes_ReadError;
    records.resize(count);
    for (auto& info : records) {
        if (const auto result = expectChunk(file, "Entr"); result != ContRes_Success) return result;
        if (!parseRecord(file.part(file.u32()), info)) return ContRes_ReadError;
    }
    return ContRes_Success;
}

std::vector<std::byte> compose(const std::vector<_ContentInfo>& records) {
    BSTD::ByteWriter file;
    file.text("PChd").u32(4).u32(0);
    std::uint32_t count = 0;
    for (const auto& info : records) {
        if (info.contentNumber == ContentNumber_Void) continue;
        ++count;
        file.text("Entr").u32(0);
        const auto start = file.size();
        file.u32(info.contentNumber).u8(info.favoriteFlag);
        file.terminatedText(info.contentName).terminatedText(info.fileName);
        for (const auto& name : info.relatedFiles) file.terminatedText(name);
        // The length counts from the content number on. Names "A" and "B" without related files
        // give 4 + 1 + 2 + 2 = 9.
        file.replaceU32(start - 4, static_cast<std::uint32_t>(file.size() - start));
    }
    // Only the records written are counted, so the ones skipped above don't upset a reader.
    file.replaceU32(HeaderSize - 4, count);
    return file.take();
}

} // namespace

Configuration::Configuration(std::string path, std::uint32_t openMode) : File(std::move(path), openMode) {
    if (!isNewFile()) readConfigurationFile();
}

void Configuration::readConfigurationFile() {
    std::vector<std::byte> bytes(getSize());
    fread(bytes.data(), 1, static_cast<std::uint32_t>(bytes.size()));
    m_result = parse(BSTD::ByteReader(bytes), m_records);
    if (m_result == ContRes_Success) return;
    // Parsing may have filled some records before it failed.
    m_records.clear();
    BSTD::YDebug::dumpError(m_result == ContRes_BadFileFormat
                                ? "Configuration file [%s] has a bad chunk ID.\n"
                                : "can't read data from configuration file[%s].\n",
                            getFilename().c_str());
}

std::uint32_t Configuration::setContentInfo(std::vector<_ContentInfo> records) {
    const auto bytes = compose(records);
    m_result = replace(bytes.data(), static_cast<std::uint32_t>(bytes.size()));
    if (m_result == ContRes_Success) {
        // Taken over only after the write succeeded; a failure leaves no records at all.
        m_records = std::move(records);
        return m_result;
    }
    m_records.clear();
    BSTD::YDebug::dumpError("can't write data to configuration file[%s].\n", getFilename().c_str());
    return m_result = ContRes_WriteError;
}

std::uint16_t getConfigurationEntrySum(const std::string& path) {
    std::byte header[HeaderSize];
    File file(path, OpenMode_Read);
    // Reads the header alone, without parsing records. A file that is too short or has another id
    // also gives 0.
    if (file.fread(header, HeaderSize, 1) != 1) return 0;
    BSTD::ByteReader reader(header);
    if (expectChunk(reader, "PChd") != ContRes_Success) return 0;
    reader.skip(4);
    return static_cast<std::uint16_t>(reader.u32());
}

} // namespace ContSrv
