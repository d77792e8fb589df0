#pragma once

#include "base/bytereader.h"
#include "contsrv/contenttypes.h"
#include "contsrv/export.h"
#include "contsrv/memfile.h"
#include "contsrv/results.h"
#include "syssrv/evtsrv/eventport.h"

#include <cstddef>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace ContSrv {

class Server;

inline constexpr std::uint32_t WaveId_Void = 0xFFFFFFFF;
inline constexpr std::uint32_t WaveAddress_Void = 0xFFFFFFFF;
inline constexpr std::uint32_t WaveBlockSize = 4096; // the most of a wave image that moves at once

// A document: any number of contents of many types in one file, each with its record of the catalogue. All
// numbers are big-endian, u32 unless said otherwise; offsets count from the file's start; nothing is padded.
//
//   header       "VELTRIX-VSFC" in 16 bytes, version "3.0.0" in 16 bytes, size of the catalogue, 28 bytes FF
//   catalogue    for each type "E" and its three letters, offset of its entry chunk;
//                then for each type "D" and its letters, offset of its data chunk
//   entry chunk  identifier, size - 8, count, then for each content "Entr", length of the rest,
//                u16 first mark, u16 second mark, data size, 0, offset of its data record in the data chunk,
//                content number, u8 favourite flag, and with terminators content name, file name and
//                related file names
//   data chunk   identifier, size - 8, count, then for each content "Data", data size, data
//
// Chunks stand in the order of their types, entry chunks first. The data of a wave image is a count, then
// each image behind its size.
//
// The buffer and the server belong to the caller and outlive the file, which one thread uses at a time.
class SONORAK_TARNCONTSRV_EXPORT ProjectFile : public MemFile {
public:
    struct _WaveInfo {
        std::uint32_t imageSize = 0;
        std::uint32_t waveId = WaveId_Void;
        std::uint32_t waveAddress = WaveAddress_Void;
    };

    // One content of the file.
    struct EntryElement : _ContentInfo {
        std::uint16_t firstMark = 1000;
        std::uint16_t secondMark = 1000;
        std::uint32_t dataSize = 0;
        std::uint32_t dataOffset = 0;   // of its "Data" record in the file; known once read
        std::uint32_t dataId = 0;       // for readers of other layouts; not in this one
        std::vector<_WaveInfo> waves{}; // of a wave image
    };

    // The contents of one type. A file that is written has no offsets.
    struct _DataFileInfo {
        std::uint32_t entryChunkOffset = 0;
        std::uint32_t dataChunkOffset = 0;
        std::vector<EntryElement> entries;
    };

    using Catalogue = std::map<_ContType, _DataFileInfo>;
    // Numbers of waveforms in the file and those that they get in the store.
    using WaveformNumbers = std::map<std::uint32_t, std::uint32_t>;

    // Reads the buffer's catalogue, or prepares an empty file. The result tells whether the file can be used.
    ProjectFile(Data* buffer, std::uint32_t openMode, Server* server, std::uint32_t projectId,
                std::uint32_t& result);
    // For readers of other layouts: no buffer, nothing read, the result as it was.
    ProjectFile(const char* path, std::uint32_t openMode, Server* server, std::uint32_t projectId,
                std::uint32_t& result);
    // Writes a changed file that was never written. A class that overrides writeModelDataChunk writes it
    // before its own part is gone.
    virtual ~ProjectFile();
    ProjectFile(const ProjectFile&) = delete;
    ProjectFile& operator=(const ProjectFile&) = delete;

    // For a file that nobody else keeps.
    void keepBuffer(std::unique_ptr<Data> buffer) { m_kept = std::move(buffer); }

    std::uint32_t getProjectId() const { return m_projectId; }
    // The client that hears of the progress of writing, by its number at the server.
    void setPortIndex(std::uint32_t client) { m_client = client; }

    // With the check on, getUseUserVoiceFlag() tells whether a loaded performance uses a user voice.
    void clearUseUserVoiceFlag(bool check);
    bool getUseUserVoiceFlag() const { return m_checkUserVoice && m_foundUserVoice; }

    // Append the contents of a type: those of some numbers, of a range, or the first with a number.
    // ContentNumber_All takes all; a single one that is missing gives ContRes_DoNothing.
    virtual std::uint32_t getEntryList(std::vector<EntryElement>& list, _ContType type,
                                       const std::set<std::uint32_t>& numbers);
    virtual std::uint32_t getEntryList(std::vector<EntryElement>& list, _ContType type, std::uint32_t first,
                                       std::uint32_t last);
    virtual std::uint32_t getEntryList(std::vector<EntryElement>& list, _ContType type, std::uint32_t number);
    virtual std::uint32_t getContentNumber(_ContType type, const char* fileName);

    // Whether the data of every content of the file is there whole and can be read. To be asked before
    // contents of the user make room for those of the file.
    std::uint32_t checkData();

    // Whether the server can do with these what loading them takes.
    virtual std::uint32_t checkConversion(const std::vector<EntryElement>& waveforms,
                                          const std::vector<EntryElement>& waveImages,
                                          const std::vector<EntryElement>& voices,
                                          const WaveformNumbers& waveformNumbers);

    // Put contents of the file into the store and its catalogue. Data that isn't there whole is found before
    // the first one is loaded; otherwise the first failure ends the loading. Contents that find no place are
    // left out, and ContRes_DoNothing tells of them at the end.
    std::uint32_t loadWaveData(std::vector<EntryElement>& waveforms,
                               const std::vector<EntryElement>& waveImages);
    std::uint32_t loadVoiceData(std::vector<EntryElement>& voices, const WaveformNumbers& waveformNumbers);
    std::uint32_t loadPerformanceData(std::vector<EntryElement>& performances);
    std::uint32_t loadContentData(_ContType type, std::vector<EntryElement>& elements);

    // Makes these the file's contents of the type, waveforms before wave images. Contents without their data
    // file are left out, but multis, performances, voices, patterns and songs stay without data.
    virtual std::uint32_t saveContentData(_ContType type, const std::vector<_ContentInfo>& contents);
    // Writes the file into the buffer, in place of what that held. Only a whole file is a success; a failure
    // or a cancel leaves the buffer empty.
    std::uint32_t writeVSFCubeFile();

    virtual std::uint32_t extractDataFile(_ContType type, EntryElement& element);
    virtual std::uint32_t extractPerformance(EntryElement& element);
    virtual std::uint32_t extractWave(EntryElement& waveform, const EntryElement& waveImage);
    virtual std::uint32_t extractVoice(EntryElement& element, const WaveformNumbers& waveformNumbers);
    virtual std::uint32_t extractModelData(_ContType type, EntryElement& element);
    // Writes exactly the element's data size, for the types that exist in project files only.
    virtual std::uint32_t writeModelDataChunk(_ContType type, const EntryElement& element);

    // Goes to the first byte of the element's data. Readers of other layouts override it.
    virtual std::uint32_t seekToData(const EntryElement& element);

protected:
    // Puts the written buffer where it belongs, before the end is reported.
    virtual std::uint32_t finishWriting() { return ContRes_Success; }
    // Whether the element could be extracted now.
    virtual std::uint32_t checkElement(_ContType type, const EntryElement& element);
    // All contents of a type together have no more data than this.
    virtual std::uint32_t getDataLimit(_ContType) const { return m_buffer->getSize(); }

    // Counts the bytes of entries. False once there are more than the file has: chunks that overlap could
    // fill any memory.
    bool countEntryBytes(std::size_t size) { return (m_entriesSize += size) <= m_buffer->getSize(); }

    static _ContType getContentType(std::string_view chunkId);
    // Empty for a type that has no place in the file.
    static std::string getEntryChunkId(_ContType type);
    static std::string getDataChunkId(_ContType type);

    // Enters the content into the catalogue and puts its data into the store.
    std::uint32_t makeDataFile(_ContType type, EntryElement& element, const Data& data);
    // Names a sample voice after its waveform.
    std::uint32_t setSampleVoiceName(EntryElement& element, Data& data);

    Catalogue m_catalogue;
    bool m_isDirty = false; // to be written
    Server* m_server;
    bool m_foundUserVoice = false;
    std::uint32_t m_version = 3; // 0 for "1.0.0", 1 for "1.0.1", 2 for "2.0.0", 3 for any other

private:
    std::uint32_t readVSFCubeFile();
    std::uint32_t readCatalogue(BSTD::ByteReader catalogue);
    std::uint32_t readEntries(_ContType type, _DataFileInfo& info);
    std::uint32_t readWaveImageSizes(std::vector<EntryElement>& waveImages);
    const std::vector<EntryElement>& getEntries(_ContType type) const;

    std::uint32_t checkData(_ContType type, const std::vector<EntryElement>& elements);
    template <typename Extract>
    std::uint32_t load(_ContType type, std::vector<EntryElement>& elements, Extract extract);
    template <typename Store>
    std::uint32_t extract(_ContType type, EntryElement& element, Store store);
    std::uint32_t storeData(_ContType type, EntryElement& element, const std::uint8_t* bytes,
                            std::uint32_t size);
    std::uint32_t loadWaveImages(const EntryElement& element);

    bool completeEntry(_ContType type, const std::string& directory, EntryElement& element);
    bool listWaveImages(EntryElement& element);
    std::uint32_t writeChunks();
    std::vector<std::byte> composeFront(std::uint32_t& fileSize) const;
    std::uint32_t writeDataChunk(_ContType type, const std::vector<EntryElement>& elements);
    std::uint32_t writeData(_ContType type, const EntryElement& element);
    std::uint32_t writeWaveImages(const EntryElement& element);
    bool isCancelled() const;
    void sendProgress(std::uint32_t progress, std::uint32_t result);

    std::uint32_t m_client = 0;
    std::uint32_t m_projectId;
    std::unique_ptr<Data> m_kept;
    std::uint64_t m_entriesSize = 0;
    bool m_checkUserVoice = false;
    std::string m_path; // of the last content; keeps its room for the next
};

} // namespace ContSrv
