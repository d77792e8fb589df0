/*
 * Sends and receives whole stored contents as file dumps, each with a name and its bytes packed
 * into 7 bits. Received dumps wait in m_buffers, and nothing is stored before an end marker
 * arrives. Then endTransfer decodes them, makes room among the mixing voices if the marker asks
 * for it, and writes them one by one. Sending takes the opposite path, from the store through
 * encode into a single message. Dumps with empty data stand for contents that don't exist, and
 * receiving one deletes the content.
 */
#include "bulk-dump-assistant/bda/bulkexecuterfiledump.h"
#include "base/bytereader.h"
#include "base/ydebug.h"
#include "bulk-dump-assistant/bda/bulkexecutercontrol.h"
#include "cma/jobs/storedcontent.h"
#include "cma/models/jobresults.h"
#include "contsrv/results.h"
#include "contsrv/voicenumbers.h"
#include "contsrv/work.h"

#include <algorithm>

namespace BDA {

namespace {

using ContSrv::_ContType;
using ContSrv::ContRes_DoNothing;
using ContSrv::ContRes_EmptyContent;
using ContSrv::ContRes_Success;
using ContSrv::ContType_Multi;
using ContSrv::ContType_System;
using ContSrv::ContType_Voice;

// The largest number that two bytes of 7 bits can hold, 127 * 128 + 127 = 16383. A field within
// this limit has a length that fits its two length bytes.
constexpr std::size_t LongestData = 0x3FFF;
// Seven bytes share one extra byte that carries their top bits, as data bytes in a MIDI system
// exclusive message must stay below 0x80.
constexpr std::size_t GroupSize = 7;

struct StoredContent {
    _ContType type;
    std::uint32_t number;
    bool isReceived;
};

// What an address 0C mm ll stands for. Presets are sent only.
StoredContent contentAt(Address address, const ContSrv::Work& work) {
    // Address 0C 12 05 is a mixing voice of multi 5, with 0x12 - 0x10 = 2 as its place there. Mids
    // outside these ranges are looked up among the bulk targets and have to be known there.
    constexpr std::uint8_t firstMixingVoices = 0x10, multis = 0x50, system = 0x7F;
    if (address.mid == multis) return {ContType_Multi, address.low, true};
    if (address.mid == system) return {ContType_System, 0, true};
    if (address.mid >= firstMixingVoices && address.mid < firstMixingVoices + 16)
        return {ContType_Voice,
                work.getMixingVoiceNumber(ContType_Multi, address.low, address.mid - firstMixingVoices),
                true};
    return {ContType_Voice, voiceContentNumber(address.mid, address.low),
            CMA::findBulkTarget(address.mid)->program == CMA::BulkProgram::StoredVoice};
}

// A mixing voice can also be addressed by an alias number. Both forms count, since both take up
// room among the mixing voices.
bool isMixingVoice(_ContType type, std::uint32_t number) {
    return type == ContType_Voice &&
           (ContSrv::isMixingVoice(number) || ContSrv::MixingVoiceAliases.contains(number));
}

// A store that had nothing to do has not failed.
bool succeeded(std::uint32_t result) {
    return result == ContRes_Success || result == ContRes_DoNothing;
}

// Returns the error code, so that callers can return it at once or merge it into a result and go
// on.
std::uint32_t reportError(const char* format, std::uint32_t value = 0) {
    dumpErrorPlace();
    BSTD::YDebug::dumpError(format, value);
    return BDAErr_Error;
}

// The length is that of the encoded bytes, high part first: 200 bytes give 01 48, as 200 = 1 * 128
// + 72. A length too large for two bytes does no harm, because readFileDump then refuses the whole
// dump.
void appendField(std::vector<std::uint8_t>& data, std::span<const std::uint8_t> bytes) {
    const auto encoded = BulkExecuterFileDump::encode(bytes);
    data.push_back(static_cast<std::uint8_t>(encoded.size() >> 7));
    data.push_back(encoded.size() & 0x7F);
    data.insert(data.end(), encoded.begin(), encoded.end());
}

} // namespace

// Collects one content or, at an end marker, starts the writing. The marker has to be recognised
// before contentAt, which would read its address as that of a content.
std::uint32_t BulkExecuterFileDump::setBulkDumpMessage(const BulkPlace& place,
                                                       std::span<const std::uint8_t> data) {
    const auto address = place.address;
    if (data.size() > LongestData) return reportError("File Dump over length !!!!\n");
    if (address.high == Address_FileDumpEnd) return endTransfer(place);
    const auto content = contentAt(address, *m_state.work);
    // A preset can't be overwritten, and a dump that contains one is dropped with what was
    // collected so far.
    if (!content.isReceived) {
        m_buffers.clear();
        return BDAErr_Error;
    }
    // A content that comes again replaces its earlier data and keeps its place in the order, so it
    // is written once.
    const auto waiting = std::ranges::find_if(m_buffers, [&](const FileDumpBuffer& each) {
        return each.type == content.type && each.number == content.number;
    });
    if (waiting != m_buffers.end())
        waiting->data.assign(data.begin(), data.end());
    else
        m_buffers.push_back({content.type, content.number, {data.begin(), data.end()}});
    return BDAInfo_FileDataDone;
}

// Middle byte 1 in the end marker means that the dump replaces the mixing voices. Buffers that
// can't be decoded are left out and reported in the result, while the others are still written.
std::uint32_t BulkExecuterFileDump::endTransfer(const BulkPlace& place) {
    std::vector<Content> contents;
    std::uint32_t result = BDAInfo_FileDumpDone;
    for (const auto& buffer : m_buffers) {
        Content content{buffer.type, buffer.number, {}, {}};
        if (readContent(buffer.data, content.name, content.data))
            contents.push_back(std::move(content));
        else
            result |= BDAErr_Error;
    }
    // The mixing voices that there are make room only for all that shall replace them.
    const bool replacesMixingVoices = place.address.mid == 1;
    // Blocks that are missing count as an error just for a replacing dump. Its old mixing voices
    // are then kept, as they might have no successor.
    if (!m_state.missingFileDumps.empty() && replacesMixingVoices) result |= BDAErr_Error;
    if (replacesMixingVoices && !isError(result) && !contents.empty()) result |= removeMixingVoices();
    // Cleared after the test above and before the writing, so the next transfer starts empty even
    // if a write fails.
    m_state.missingFileDumps.clear();
    m_buffers.clear();
    return result | writeFileDumps(contents);
}

// Goes on after a failure, so the other multis are still emptied.
std::uint32_t BulkExecuterFileDump::removeMixingVoices() {
    constexpr std::uint32_t MultiSum = 128;
    std::uint32_t result = 0;
    for (std::uint32_t multi = 0; multi < MultiSum; ++multi) {
        const auto removed =
            m_state.work->removeMixingVoice(ContType_Multi, multi, ContSrv::ContentNumber_All);
        if (!succeeded(removed))
            result |=
                reportError("error: failed to remove mixing voices ! [ ContSrvResult = %d ]\n", removed);
    }
    return result;
}

// The mixing voices are counted here once, after any removal in endTransfer, and writeFileDump
// keeps the count up to date from then on.
std::uint32_t BulkExecuterFileDump::writeFileDumps(const std::vector<Content>& contents) {
    if (contents.empty()) return 0;
    auto& work = *m_state.work;
    MixingVoices mixingVoices;
    if (const auto counted = work.getMixingVoiceSumSync(mixingVoices.used, mixingVoices.capacity);
        counted != ContRes_Success)
        return reportError("error : contentsWork->getMixingVoiceSumSync() ! [ ContSrvResult = %d ]\n",
                           counted);

    std::uint32_t result = 0;
    // Collects numbers of the current type alone. It is emptied when the type changes, because
    // removeContents takes one type for the whole list.
    std::vector<std::uint32_t> removed;
    for (std::size_t i = 0; i < contents.size(); ++i) {
        const auto type = contents[i].type;
        result |= writeFileDump(contents[i], mixingVoices, removed);
        // A run of equal types is closed at its last content. Voice, voice, multi gives two runs;
        // voice, multi, voice gives three, which costs more catalogue writes but is handled the
        // same way.
        if (i + 1 < contents.size() && contents[i + 1].type == type) continue;
        // The catalogue is written once for the contents of a type.
        if (const auto written = work.requestOverWriteConfig(type); written != ContRes_Success)
            result |= reportError("error : contentsWork->requestOverWriteConfig() ! [ ContSrvResult = %d ]\n",
                                  written);
        if (const auto done = removed.empty() ? ContRes_Success : work.removeContents(type, removed, false);
            !succeeded(done))
            result |= reportError("error : contentsWork->removeContents() ! [ ContSrvResult = %d ]\n", done);
        removed.clear();
    }
    return result;
}

// Empty data deletes the content. An ordinary one is noted in removed for the end of the run, but
// a mixing voice goes at once, so that its room is free for the contents after it.
std::uint32_t BulkExecuterFileDump::writeFileDump(const Content& content, MixingVoices& mixingVoices,
                                                  std::vector<std::uint32_t>& removed) {
    auto& work = *m_state.work;
    const auto& [type, number, name, data] = content;
    const bool isMixing = isMixingVoice(type, number);
    if (data.empty() && !isMixing) {
        removed.push_back(number);
        return 0;
    }
    if (data.empty()) {
        const auto result = work.removeContent(type, number);
        // The count falls just when a voice was really removed, and it can't pass below 0, where
        // an unsigned number would wrap round.
        if (result == ContRes_Success && mixingVoices.used > 0) --mixingVoices.used;
        return succeeded(result)
                   ? 0
                   : reportError("error : contentsWork->removeContent() ! [ ContSrvResult = %d ]\n", result);
    }

    std::string oldName;
    // A place without content will take up new room, while a voice that overwrites another does
    // not. With 9 of 10 used, one new voice fits and a second is refused, but overwriting still
    // works.
    if (isMixing && work.getContentName(type, number, oldName) == ContRes_EmptyContent) {
        if (mixingVoices.used >= mixingVoices.capacity) {
            reportError("error: over num of mixing voices [ num of mixvoice = %d ] !\n", mixingVoices.used);
            // Has a code of its own, so that the caller can tell a full store from other errors.
            return BDAErr_MixingVoiceOverflow;
        }
        ++mixingVoices.used;
    }
    // Without a name in the dump, as for the system, the present name stays. A name that can't be
    // set ends the write before the data is touched.
    if (!name.empty()) {
        // The received bytes have no terminator, which c_str() needs and the string adds.
        const std::string newName(name.begin(), name.end());
        const auto result = work.setContentName(type, number, newName.c_str(), false);
        if (!succeeded(result))
            return reportError("error : contentsWork->setContentName() ! ret = [%d]\n", result);
    }
    const auto write = [&bytes = data](ContSrv::Data& stored) {
        stored.write(bytes.data(), static_cast<std::uint32_t>(bytes.size()));
    };
    const auto result = CMA::writeContent(*m_state.jobTools, type, number, write);
    return result == CMA::JOB::Result_Success ? 0 : reportError("error : contentsWork->openDataFile() !\n");
}

// Replaces the base class's method because a dump has no fixed length. An end marker carries no
// data, so its message consists of header and footer alone.
std::uint32_t BulkExecuterFileDump::getBulkDumpMessage(const BulkPlace& place,
                                                       std::vector<BulkMessage>& messages) {
    const auto address = place.address;
    std::vector<std::uint8_t> data;
    if (address.high != Address_FileDumpEnd) {
        // Read before the messages are replaced, so they are untouched if reading fails.
        if (const auto result = readFileDump(place, data); isError(result)) return result;
    }
    messages.assign(1, {});
    auto& message = messages.front();
    if (const auto result = writeBulkHeader(message, address, static_cast<std::uint32_t>(data.size()));
        isError(result))
        return result;
    std::ranges::copy(data, message.begin() + BulkDump_Data);
    writeBulkFooter(message);
    return 0;
}

std::uint32_t BulkExecuterFileDump::readFileDump(const BulkPlace& place, std::vector<std::uint8_t>& data) {
    const auto content = contentAt(place.address, *m_state.work);
    ContSrv::Data stored;
    if (!CMA::readContent(*m_state.jobTools, content.type, content.number, stored)) {
        // Two length fields of 0, for an empty name and empty data. The receiver takes this as a
        // deletion, so a restored dump also reproduces the gaps.
        data.assign(4, 0);
        return 0;
    }
    std::string name;
    // The system has no name to ask for, so its name field is sent empty.
    if (content.type != ContType_System) {
        const auto result = m_state.work->getContentName(content.type, content.number, name);
        if (result != ContRes_Success && result != ContRes_EmptyContent)
            return reportError("error : contentsWork->getContentName() ! [ ContSrvResult = %d ]\n", result);
    }
    appendField(data, {reinterpret_cast<const std::uint8_t*>(name.data()), name.size()});
    appendField(data, {stored.getData(), stored.getSize()});
    // The limit applies to both encoded fields with their length bytes, so the content itself must
    // be about an eighth smaller.
    if (data.size() <= LongestData) return 0;
    return reportError("error: file dump data is over flow ! [ size = 0x%02x, max = 0x3FFF ]\n",
                       static_cast<std::uint32_t>(data.size()));
}

// The top bit of the first byte goes to bit 6, that of the seventh to bit 0. The bytes 81 02
// become 40 01 02. A last group may be shorter but has its leading byte too, and empty input gives
// empty output.
std::vector<std::uint8_t> BulkExecuterFileDump::encode(std::span<const std::uint8_t> bytes) {
    std::vector<std::uint8_t> encoded;
    encoded.reserve(bytes.size() + (bytes.size() + GroupSize - 1) / GroupSize);
    for (std::size_t i = 0; i < bytes.size(); i += GroupSize) {
        const auto group = bytes.subspan(i, std::min(GroupSize, bytes.size() - i));
        std::uint8_t highBits = 0;
        for (std::size_t k = 0; k < group.size(); ++k) highBits |= (group[k] & 0x80) >> (k + 1);
        encoded.push_back(highBits);
        for (const auto byte : group) encoded.push_back(byte & 0x7F);
    }
    return encoded;
}

bool BulkExecuterFileDump::decode(std::span<const std::uint8_t> encoded, std::vector<std::uint8_t>& bytes) {
    bytes.clear();
    // A remainder of 1 would be a group of top bits with no byte behind it, which encode never
    // produces. A length of 9 is refused; 0 and 10 are fine.
    if (encoded.size() % (GroupSize + 1) == 1) {
        reportError("Length Error !!!\n");
        return false;
    }
    bytes.reserve(encoded.size());
    for (std::size_t i = 0; i < encoded.size(); ++i) {
        const auto place = i % (GroupSize + 1);
        // Place 0 holds the top bits and yields no byte. Shifting it left by the place brings the
        // matching bit back to 0x80: from 40 01, (40 << 1) & 80 gives 80, and with 01 the byte 81.
        if (place > 0) bytes.push_back(encoded[i] | ((encoded[i - place] << place) & 0x80));
    }
    return true;
}

bool BulkExecuterFileDump::readContent(std::span<const std::uint8_t> dump, std::vector<std::uint8_t>& name,
                                       std::vector<std::uint8_t>& data) {
    BSTD::ByteReader reader(std::as_bytes(dump));
    const auto readField = [&] {
        // Read in a statement of its own, because C++ doesn't fix which operand of | is evaluated
        // first, and the two length bytes could be swapped.
        const auto high = reader.u8();
        const auto bytes = reader.bytes(high << 7 | reader.u8());
        return std::span(reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size());
    };
    const auto encodedName = readField();
    const auto encodedData = readField();
    // Checked before decoding, so that fields cut short by the end of the dump are not taken for
    // contents.
    if (!reader.ok()) {
        reportError("error : file dump length error !\n");
        return false;
    }
    return decode(encodedName, name) && decode(encodedData, data);
}

} // namespace BDA
