#include "contsrv/projectfile.h"

#include "base/bytewriter.h"
#include "contsrv/file.h"
#include "contsrv/results.h"
#include "contsrv/server.h"
#include "contsrv/voicenumbers.h"
#include "contsrv/waveformdata.h"

#include <algorithm>
#include <array>

namespace ContSrv {

namespace {

constexpr std::string_view Magic = "VELTRIX-VSFC";
constexpr std::string_view Version = "3.0.0";
constexpr std::string_view OlderVersions[] = {"1.0.0", "1.0.1", "2.0.0"};
constexpr std::uint32_t HeaderSize = 64;
constexpr std::uint32_t ChunkHeaderSize = 12;
constexpr std::uint32_t SmallestEntrySize = 31;
constexpr std::uint32_t DataHeaderSize = 8;
constexpr std::uint32_t Cancelled = ContRes_DoNothing;

struct ChunkName {
    _ContType type;
    std::string_view letters;
};
constexpr ChunkName ChunkNames[] = {
    {ContType_Multi, "MLT"},
    {ContType_Master, "MST"},
    {ContType_Performance, "PFM"},
    {ContType_Voice, "VCE"},
    {ContType_Waveform, "WFM"},
    {ContType_Arpeggio, "ARP"},
    {ContType_Pattern, "PTN"},
    {ContType_Song, "SNG"},
    {ContType_Remote, "RMT"},
    {ContType_System, "SYS"},
    {ContType_Favorite, "FVT"},
    {ContType_SongChain, "SCH"},
    {ContType_SeqChain, "SQC"},
    {ContType_PatternChain, "PCH"},
    {ContType_PatternMixing, "PMT"},
    {ContType_SongMixing, "SMT"},
    {ContType_WaveImage, "WIM"},
    {ContType_MultiModel, "MLM"},
    {ContType_ArpeggioModel, "ARM"},
    {ContType_VoiceModel, "TBR"},
    {ContType_SystemModel, "SYM"},
    {ContType_EditorData, "EDT"},
    {ContType_MicroTuningModel, "MTM"},
    {ContType_VoiceModeMultiModel, "MLV"},
    {ContType_VoiceModeArpeggioModel, "ARV"},
    {ContType_VoiceModeVoiceModel, "VCV"},
    {ContType_MasterEqModel, "EQM"},
    {ContType_MasterEffectModel, "FXM"},
    {ContType_AdInsertionModel, "INM"},
    {ContType_AudioInputModel, "AIM"},
    {ContType_BypassModel, "BPM"},
    {ContType_AssignableModel, "AMM"},
    {ContType_FavoriteData, "FDT"},
    {ContType_AdditionalCommonModel, "ACM"},
    {ContType_AdditionalPartsModel, "APM"},
};

std::string chunkId(char kind, _ContType type) {
    const auto* name = std::ranges::find(ChunkNames, type, &ChunkName::type);
    return name == std::end(ChunkNames) ? "" : kind + std::string(name->letters);
}

std::string_view untilTerminator(std::string_view text) {
    return text.substr(0, text.find('\0'));
}

// The record's length bounds only the related names, and the next record follows the last text that was read.
bool readEntry(BSTD::ByteReader& entries, ProjectFile::EntryElement& element) {
    const auto length = entries.u32();
    const auto start = entries.left();
    element.firstMark = entries.u16();
    element.secondMark = entries.u16();
    element.dataSize = entries.u32();
    entries.skip(4);
    element.dataOffset = entries.u32();
    element.contentNumber = entries.u32();
    element.favoriteFlag = entries.u8();
    element.contentName = entries.terminatedText();
    element.fileName = entries.terminatedText();
    while (entries.ok() && start - entries.left() < length) {
        const auto name = entries.terminatedText();
        if (!name.empty()) element.relatedFiles.emplace_back(name);
    }
    return entries.ok();
}

std::uint32_t dataChunkSize(const std::vector<ProjectFile::EntryElement>& elements) {
    std::uint32_t size = ChunkHeaderSize;
    for (const auto& element : elements) size += DataHeaderSize + element.dataSize;
    return size;
}

void appendEntryChunk(BSTD::ByteWriter& file, std::string_view id,
                      const std::vector<ProjectFile::EntryElement>& elements) {
    const auto start = file.size();
    file.text(id).u32(0).u32(static_cast<std::uint32_t>(elements.size()));
    std::uint32_t dataOffset = ChunkHeaderSize;
    for (const auto& element : elements) {
        file.text("Entr").u32(0);
        const auto record = file.size();
        file.u16(element.firstMark).u16(element.secondMark).u32(element.dataSize).u32(0).u32(dataOffset);
        file.u32(element.contentNumber).u8(element.favoriteFlag);
        file.terminatedText(element.contentName).terminatedText(element.fileName);
        for (const auto& name : element.relatedFiles) file.terminatedText(name);
        file.replaceU32(record - 4, static_cast<std::uint32_t>(file.size() - record));
        dataOffset += DataHeaderSize + element.dataSize;
    }
    file.replaceU32(start + 4, static_cast<std::uint32_t>(file.size() - start - 8));
}

// Contents that exist without a data file as long as nobody changes them.
bool canBeWithoutData(_ContType type) {
    return type == ContType_Multi || type == ContType_Performance || type == ContType_Voice ||
           type == ContType_Pattern || type == ContType_Song;
}

} // namespace

ProjectFile::ProjectFile(Data* buffer, std::uint32_t openMode, Server* server, std::uint32_t projectId,
                         std::uint32_t& result)
    : MemFile(buffer, openMode), m_isDirty(openMode == OpenMode_Write), m_server(server),
      m_projectId(projectId) {
    if (openMode == OpenMode_Read)
        result = readVSFCubeFile();
    else
        result = m_isDirty ? ContRes_Success : ContRes_UnknownError;
}

ProjectFile::ProjectFile(const char*, std::uint32_t openMode, Server* server, std::uint32_t projectId,
                         std::uint32_t&)
    : MemFile(nullptr, openMode), m_server(server), m_projectId(projectId) {}

ProjectFile::~ProjectFile() {
    if (m_isDirty) writeVSFCubeFile();
}

_ContType ProjectFile::getContentType(std::string_view chunkId) {
    if (chunkId.size() != 4 || (chunkId[0] != 'E' && chunkId[0] != 'D')) return ContType_Void;
    const auto* name = std::ranges::find(ChunkNames, chunkId.substr(1), &ChunkName::letters);
    return name == std::end(ChunkNames) ? ContType_Void : name->type;
}

std::string ProjectFile::getEntryChunkId(_ContType type) {
    return chunkId('E', type);
}

std::string ProjectFile::getDataChunkId(_ContType type) {
    return chunkId('D', type);
}

std::uint32_t ProjectFile::readVSFCubeFile() {
    m_buffer->rewind();
    BSTD::ByteReader file(m_buffer->rest());
    auto header = file.part(HeaderSize);
    if (!header.ok()) return ContRes_ReadError;
    if (untilTerminator(header.text(16)) != Magic) return ContRes_BadFileFormat;
    const auto* version = std::ranges::find(OlderVersions, untilTerminator(header.text(16)));
    m_version = static_cast<std::uint32_t>(version - std::begin(OlderVersions));

    auto result = readCatalogue(file.part(header.u32()));
    for (auto info = m_catalogue.begin(); result == ContRes_Success && info != m_catalogue.end(); ++info)
        result = readEntries(info->first, info->second);
    if (result != ContRes_Success) return result;
    return getEntries(ContType_Waveform).size() == getEntries(ContType_WaveImage).size()
               ? ContRes_Success
               : ContRes_BadFileFormat;
}

std::uint32_t ProjectFile::readCatalogue(BSTD::ByteReader catalogue) {
    while (catalogue.left() > 0) {
        const auto id = catalogue.text(4);
        const auto type = getContentType(id);
        const auto offset = catalogue.u32();
        if (!catalogue.ok())
            return id.empty() || type != ContType_Void ? ContRes_ReadError : ContRes_SeekError;
        if (type == ContType_Void) continue;
        auto& info = m_catalogue[type];
        (id[0] == 'E' ? info.entryChunkOffset : info.dataChunkOffset) = offset;
    }
    std::erase_if(m_catalogue, [](const auto& chunks) {
        return chunks.second.entryChunkOffset == 0 || chunks.second.dataChunkOffset == 0;
    });
    return catalogue.ok() ? ContRes_Success : ContRes_ReadError;
}

std::uint32_t ProjectFile::readEntries(_ContType type, _DataFileInfo& info) {
    if (fseek(static_cast<std::int32_t>(info.entryChunkOffset), 0) != 0) return m_result;
    BSTD::ByteReader chunk(m_buffer->rest());
    const auto id = chunk.text(4);
    if (chunk.ok() && id != getEntryChunkId(type)) return ContRes_BadFileFormat;
    auto entries = chunk.part(chunk.u32());
    const auto count = entries.u32();
    if (!entries.ok()) return ContRes_ReadError;
    if (!countEntryBytes(entries.left())) return ContRes_BadFileFormat;
    info.entries.reserve(std::min<std::size_t>(count, entries.left() / SmallestEntrySize));
    for (std::uint32_t i = 0; i < count; ++i) {
        if (entries.text(4) != "Entr") return ContRes_BadFileFormat;
        EntryElement element;
        if (!readEntry(entries, element)) return ContRes_ReadError;
        element.dataOffset += info.dataChunkOffset;
        info.entries.push_back(std::move(element));
    }
    return type == ContType_WaveImage ? readWaveImageSizes(info.entries) : ContRes_Success;
}

std::uint32_t ProjectFile::readWaveImageSizes(std::vector<EntryElement>& waveImages) {
    const auto result = checkData(ContType_WaveImage, waveImages);
    if (result != ContRes_Success) return result;
    for (auto& element : waveImages) {
        seekToData(element);
        auto images = BSTD::ByteReader(m_buffer->rest()).part(element.dataSize);
        for (auto count = images.u32(); count > 0 && images.ok(); --count) {
            element.waves.push_back({.imageSize = images.u32()});
            images.skip(element.waves.back().imageSize);
        }
        if (!images.ok()) return ContRes_ReadError;
    }
    return ContRes_Success;
}

const std::vector<ProjectFile::EntryElement>& ProjectFile::getEntries(_ContType type) const {
    static const std::vector<EntryElement> none;
    const auto info = m_catalogue.find(type);
    return info == m_catalogue.end() ? none : info->second.entries;
}

std::uint32_t ProjectFile::getEntryList(std::vector<EntryElement>& list, _ContType type,
                                        const std::set<std::uint32_t>& numbers) {
    std::ranges::copy_if(getEntries(type), std::back_inserter(list), [&](const EntryElement& element) {
        return numbers.contains(element.contentNumber);
    });
    return ContRes_Success;
}

std::uint32_t ProjectFile::getEntryList(std::vector<EntryElement>& list, _ContType type, std::uint32_t first,
                                        std::uint32_t last) {
    std::ranges::copy_if(getEntries(type), std::back_inserter(list), [=](const EntryElement& element) {
        return first <= element.contentNumber && element.contentNumber <= last;
    });
    return ContRes_Success;
}

std::uint32_t ProjectFile::getEntryList(std::vector<EntryElement>& list, _ContType type,
                                        std::uint32_t number) {
    const auto& entries = getEntries(type);
    if (number == ContentNumber_All) {
        list.insert(list.end(), entries.begin(), entries.end());
        return ContRes_Success;
    }
    if (!m_catalogue.contains(type)) return ContRes_Success;
    const auto element = std::ranges::find(entries, number, &EntryElement::contentNumber);
    if (element == entries.end()) return ContRes_DoNothing;
    list.push_back(*element);
    return ContRes_Success;
}

std::uint32_t ProjectFile::getContentNumber(_ContType type, const char* fileName) {
    const auto& entries = getEntries(type);
    const auto element =
        fileName ? std::ranges::find(entries, fileName, &EntryElement::fileName) : entries.end();
    return element == entries.end() ? ContentNumber_Void : element->contentNumber;
}

void ProjectFile::clearUseUserVoiceFlag(bool check) {
    m_checkUserVoice = check;
    m_foundUserVoice = !check;
}

std::uint32_t ProjectFile::seekToData(const EntryElement& element) {
    if (fseek(static_cast<std::int32_t>(element.dataOffset), 0) != 0) return m_result;
    BSTD::ByteReader record(m_buffer->rest());
    const auto id = record.text(4);
    const auto size = record.u32();
    if (!record.ok()) return ContRes_ReadError;
    if (id != "Data" || size != element.dataSize) return ContRes_BadFileFormat;
    fseek(DataHeaderSize, 1);
    return ContRes_Success;
}

std::uint32_t ProjectFile::checkElement(_ContType, const EntryElement& element) {
    const auto result = seekToData(element);
    return result != ContRes_Success || requireData(element.dataSize) ? result : m_result;
}

std::uint32_t ProjectFile::checkData(_ContType type, const std::vector<EntryElement>& elements) {
    std::uint64_t size = 0;
    for (const auto& element : elements) {
        if (const auto result = checkElement(type, element); result != ContRes_Success) return result;
        size += element.dataSize;
        // Contents that share their data could fill any memory.
        if (size > getDataLimit(type)) return ContRes_BadFileFormat;
    }
    return ContRes_Success;
}

std::uint32_t ProjectFile::checkData() {
    for (const auto& [type, info] : m_catalogue)
        if (const auto result = checkData(type, info.entries); result != ContRes_Success) return result;
    return ContRes_Success;
}

std::uint32_t ProjectFile::checkConversion(const std::vector<EntryElement>& waveforms,
                                           const std::vector<EntryElement>& waveImages,
                                           const std::vector<EntryElement>& voices,
                                           const WaveformNumbers& waveformNumbers) {
    if (waveforms.size() != waveImages.size()) return ContRes_BadFileFormat;
    auto image = waveImages.begin();
    for (const auto& waveform : waveforms) {
        if (const auto result = seekToData(waveform); result != ContRes_Success) return result;
        const auto data = openData<WaveformData>(waveform.dataSize);
        const auto result = data ? m_server->setWaveInfoToKeybank(*data, image++->waves) : m_result;
        if (result != ContRes_Success) return result;
    }
    for (const auto& voice : voices) {
        if (voice.dataSize == 0) continue;
        if (const auto result = seekToData(voice); result != ContRes_Success) return result;
        const auto data = openData(voice.dataSize);
        const auto result = data ? m_server->exchangeWaveformNumber(*data, waveformNumbers) : m_result;
        if (result != ContRes_Success) return result;
    }
    return ContRes_Success;
}

std::uint32_t ProjectFile::loadWaveData(std::vector<EntryElement>& waveforms,
                                        const std::vector<EntryElement>& waveImages) {
    if (waveforms.empty()) return ContRes_Success;
    if (waveforms.size() != waveImages.size()) return ContRes_BadFileFormat;
    const auto result = checkData(ContType_WaveImage, waveImages);
    if (result != ContRes_Success) return result;
    auto image = waveImages.begin();
    return load(ContType_Waveform, waveforms,
                [&](EntryElement& waveform) { return extractWave(waveform, *image++); });
}

template <typename Extract>
std::uint32_t ProjectFile::load(_ContType type, std::vector<EntryElement>& elements, Extract extract) {
    auto result = checkData(type, elements);
    if (result != ContRes_Success) return result;
    for (auto& element : elements) {
        const auto loaded = extract(element);
        if (loaded != ContRes_Success && loaded != ContRes_DoNothing) return loaded;
        if (loaded == ContRes_DoNothing) result = loaded;
    }
    return result;
}

std::uint32_t ProjectFile::loadVoiceData(std::vector<EntryElement>& voices,
                                         const WaveformNumbers& waveformNumbers) {
    return load(ContType_Voice, voices,
                [&](EntryElement& voice) { return extractVoice(voice, waveformNumbers); });
}

std::uint32_t ProjectFile::loadPerformanceData(std::vector<EntryElement>& performances) {
    return load(ContType_Performance, performances,
                [&](EntryElement& performance) { return extractPerformance(performance); });
}

std::uint32_t ProjectFile::loadContentData(_ContType type, std::vector<EntryElement>& elements) {
    return load(type, elements, [&](EntryElement& element) { return extractDataFile(type, element); });
}

template <typename Store>
std::uint32_t ProjectFile::extract(_ContType type, EntryElement& element, Store store) {
    if (const auto result = seekToData(element); result != ContRes_Success) return result;
    if (element.dataSize == 0) return storeData(type, element, nullptr, 0);
    return requireData(element.dataSize) ? store() : m_result;
}

std::uint32_t ProjectFile::extractDataFile(_ContType type, EntryElement& element) {
    return extract(type, element, [&] {
        return storeData(type, element, m_buffer->getCurrentPointer(element.dataSize), element.dataSize);
    });
}

std::uint32_t ProjectFile::extractPerformance(EntryElement& element) {
    return extract(ContType_Performance, element, [&] {
        const auto data = openData(element.dataSize);
        m_foundUserVoice = m_foundUserVoice || m_server->isUserVoiceInPerformance(*data);
        return makeDataFile(ContType_Performance, element, *data);
    });
}

std::uint32_t ProjectFile::extractVoice(EntryElement& element, const WaveformNumbers& waveformNumbers) {
    return extract(ContType_Voice, element, [&] {
        const auto data = openData(element.dataSize);
        const auto result = m_server->exchangeWaveformNumber(*data, waveformNumbers);
        if (result != ContRes_Success) return result;
        setSampleVoiceName(element, *data);
        return makeDataFile(ContType_Voice, element, *data);
    });
}

std::uint32_t ProjectFile::extractWave(EntryElement& waveform, const EntryElement& waveImage) {
    if (const auto result = loadWaveImages(waveImage); result != ContRes_Success) return result;
    if (const auto result = seekToData(waveform); result != ContRes_Success) return result;
    const auto data = openData<WaveformData>(waveform.dataSize);
    if (!data) return m_result;
    const auto result = m_server->setWaveInfoToKeybank(*data, waveImage.waves);
    return result == ContRes_Success ? makeDataFile(ContType_Waveform, waveform, *data) : result;
}

std::uint32_t ProjectFile::loadWaveImages(const EntryElement& element) {
    if (const auto result = seekToData(element); result != ContRes_Success) return result;
    std::uint32_t count = 0;
    if (fread(&count, 1) != 1) return m_result;
    if (count != element.waves.size()) return ContRes_BadFileFormat;
    for (const auto& wave : element.waves) {
        std::uint32_t size = 0;
        if (fread(&size, 1) != 1 || !requireData(size)) return m_result;
        for (std::uint32_t offset = 0; offset < size; offset += WaveBlockSize) {
            const auto length = std::min(WaveBlockSize, size - offset);
            const auto result = m_server->sendWaveImageToMemory(m_buffer->getCurrentPointer(length), length,
                                                                wave.waveId, offset);
            if (result != ContRes_Success) return result;
        }
    }
    return ContRes_Success;
}

std::uint32_t ProjectFile::extractModelData(_ContType, EntryElement&) {
    return ContRes_UnknownError;
}

std::uint32_t ProjectFile::makeDataFile(_ContType type, EntryElement& element, const Data& data) {
    return storeData(type, element, data.getData(), data.getSize());
}

std::uint32_t ProjectFile::storeData(_ContType type, EntryElement& element, const std::uint8_t* bytes,
                                     std::uint32_t size) {
    const auto result = m_server->setEntryInformation(type, element);
    if (result != ContRes_Success) return result;
    m_server->getWorkDirectory(m_path, type);
    m_path += element.fileName;
    // The content that was there may have had data.
    size > 0 ? File::setFile(m_path, bytes, size) : File::remove(m_path);
    return ContRes_Success;
}

std::uint32_t ProjectFile::setSampleVoiceName(EntryElement& element, Data& data) {
    if (!isSampleVoice(element.contentNumber)) return ContRes_DoNothing;
    for (const auto& file : element.relatedFiles) {
        const auto waveform = m_server->getContentNumberFromFilename(ContType_Waveform, file.c_str());
        if (waveform == ContentNumber_Void) continue;
        m_server->getSampleVoiceName(element.contentName, waveform);
        const auto colon = element.contentName.rfind(':');
        if (colon != std::string::npos)
            m_server->exchangeVoiceName(data, element.contentName.c_str() + colon + 1);
        return ContRes_Success;
    }
    return ContRes_DoNothing;
}

std::uint32_t ProjectFile::saveContentData(_ContType type, const std::vector<_ContentInfo>& contents) {
    if (m_openMode == OpenMode_Read) return ContRes_PermissionDenied;
    if (getEntryChunkId(type).empty()) return ContRes_InvalidParameter;
    m_isDirty = true;
    std::string directory;
    m_server->getWorkDirectory(directory, type);
    std::vector<EntryElement> entries;
    for (const auto& content : contents) {
        EntryElement element{content};
        if (completeEntry(type, directory, element)) entries.push_back(std::move(element));
    }
    if (entries.empty())
        m_catalogue.erase(type);
    else
        m_catalogue[type].entries = std::move(entries);
    return ContRes_Success;
}

// Tells whether the content belongs into the file.
bool ProjectFile::completeEntry(_ContType type, const std::string& directory, EntryElement& element) {
    if (type == ContType_WaveImage) return listWaveImages(element);
    if (element.fileName.empty()) return true;
    const auto path = directory + element.fileName;
    element.dataSize = File::filesize(path);
    return element.dataSize > 0 || canBeWithoutData(type) || File::exists(path);
}

bool ProjectFile::listWaveImages(EntryElement& element) {
    const auto& waveforms = getEntries(ContType_Waveform);
    const auto waveform = std::ranges::find(waveforms, element.contentNumber, &EntryElement::contentNumber);
    if (waveform == waveforms.end()) return false;
    std::string path;
    m_server->getWorkDirectory(path, ContType_Waveform);
    WaveformFile file(path + waveform->fileName, OpenMode_Read);
    const auto data = file.openWaveformData();
    if (!data || m_server->getWaveInfoFromKeybank(*data, element.waves) != ContRes_Success)
        element.waves.clear();
    element.dataSize = 4;
    for (const auto& wave : element.waves) element.dataSize += 4 + wave.imageSize;
    return true;
}

std::uint32_t ProjectFile::writeVSFCubeFile() {
    if (m_openMode != OpenMode_Write) return ContRes_PermissionDenied;
    m_isDirty = false;
    m_buffer->clear();
    auto result = writeChunks();
    if (result == ContRes_Success) result = finishWriting();
    if (result == ContRes_Success) {
        sendProgress(ProgressValue_End, result);
    } else {
        m_buffer->clear();
        sendProgress(isCancelled() ? ProgressValue_CancelEnd : ProgressValue_ErrorEnd, result);
    }
    return result;
}

std::uint32_t ProjectFile::writeChunks() {
    const auto step = ProgressValue_End / static_cast<std::uint32_t>(m_catalogue.size() + 6);
    sendProgress(2 * step, ContRes_Success);
    if (isCancelled()) return Cancelled;
    std::uint32_t fileSize = 0;
    const auto front = composeFront(fileSize);
    m_buffer->reserve(fileSize);
    sendProgress(3 * step, ContRes_Success);
    if (tmpwrite(front.data(), 1, static_cast<std::uint32_t>(front.size())) != front.size()) return m_result;
    sendProgress(4 * step, ContRes_Success);
    auto progress = 5 * step;
    sendProgress(progress, ContRes_Success);
    for (const auto& [type, info] : m_catalogue) {
        if (const auto result = writeDataChunk(type, info.entries); result != ContRes_Success) return result;
        if (isCancelled()) return Cancelled;
        sendProgress(progress += step, ContRes_Success);
    }
    return ContRes_Success;
}

// Everything up to the data chunks.
std::vector<std::byte> ProjectFile::composeFront(std::uint32_t& fileSize) const {
    const auto types = static_cast<std::uint32_t>(m_catalogue.size());
    BSTD::ByteWriter file;
    file.text(Magic).fill(16 - Magic.size()).text(Version).fill(16 - Version.size());
    file.u32(16 * types).fill(28, std::byte{0xFF});
    for (const auto& chunks : m_catalogue) file.text(getEntryChunkId(chunks.first)).u32(0);
    for (const auto& chunks : m_catalogue) file.text(getDataChunkId(chunks.first)).u32(0);
    std::uint32_t place = HeaderSize + 4;
    for (const auto& [type, info] : m_catalogue) {
        file.replaceU32(place, static_cast<std::uint32_t>(file.size()));
        appendEntryChunk(file, getEntryChunkId(type), info.entries);
        place += 8;
    }
    fileSize = static_cast<std::uint32_t>(file.size());
    for (const auto& chunks : m_catalogue) {
        file.replaceU32(place, fileSize);
        fileSize += dataChunkSize(chunks.second.entries);
        place += 8;
    }
    return file.take();
}

std::uint32_t ProjectFile::writeDataChunk(_ContType type, const std::vector<EntryElement>& elements) {
    const auto id = getDataChunkId(type);
    tmpwrite(id.data(), 1, 4);
    tmpwrite(dataChunkSize(elements) - 8);
    tmpwrite(static_cast<std::uint32_t>(elements.size()));
    for (const auto& element : elements) {
        if (isCancelled()) return Cancelled;
        tmpwrite("Data", 1, 4);
        tmpwrite(element.dataSize);
        const auto start = ftell();
        if (const auto result = writeData(type, element); result != ContRes_Success) return result;
        if (ftell() - start != static_cast<std::int64_t>(element.dataSize)) return ContRes_WriteError;
    }
    return ContRes_Success;
}

std::uint32_t ProjectFile::writeData(_ContType type, const EntryElement& element) {
    if (type == ContType_WaveImage) return writeWaveImages(element);
    if (type >= ContType_MultiModel)
        return writeModelDataChunk(type, element) == ContRes_Success ? ContRes_Success : ContRes_WriteError;
    if (element.dataSize == 0) return ContRes_Success;
    m_server->getWorkDirectory(m_path, type);
    File file(m_path += element.fileName, OpenMode_Read);
    file.fread(m_buffer->getCurrentPointer(element.dataSize), 1, element.dataSize);
    const bool hasGrown = file.getResult() == ContRes_Success && file.eof() == 0;
    return hasGrown ? ContRes_ReadError : file.getResult();
}

std::uint32_t ProjectFile::writeWaveImages(const EntryElement& element) {
    tmpwrite(static_cast<std::uint32_t>(element.waves.size()));
    for (const auto& wave : element.waves) {
        tmpwrite(wave.imageSize);
        for (std::uint32_t offset = 0; offset < wave.imageSize; offset += WaveBlockSize) {
            const auto length = std::min(WaveBlockSize, wave.imageSize - offset);
            const auto result = m_server->receiveWaveImageFromMemory(m_buffer->getCurrentPointer(length),
                                                                     length, wave.waveId, offset);
            if (result != ContRes_Success) return result;
        }
    }
    return ContRes_Success;
}

std::uint32_t ProjectFile::writeModelDataChunk(_ContType, const EntryElement&) {
    return ContRes_WriteError;
}

bool ProjectFile::isCancelled() const {
    return m_server->getCancelFlag(m_projectId);
}

void ProjectFile::sendProgress(std::uint32_t progress, std::uint32_t result) {
    m_server->sendSaveProgress(m_client, m_projectId, progress, result, true);
}

} // namespace ContSrv
