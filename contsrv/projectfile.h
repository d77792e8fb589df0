#pragma once

#include "contsrv/contenttypes.h"
#include "contsrv/export.h"
#include "contsrv/memfile.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace ContSrv {

class Server;

inline constexpr std::uint32_t WaveId_Void = 0xFFFFFFFF;
inline constexpr std::uint32_t WaveAddress_Void = 0xFFFFFFFF;

// A document: any number of contents of many types in one file, each with its place in the catalogue. All
// numbers are big-endian, offsets count from the file's start, nothing is padded:
//
//   header    "VELTRIX-VSFC" in 16 bytes, version "3.0.0" in 16 bytes, catalogue size, 28 bytes FF
//   catalogue "E" + three letters of a content type, offset of its entry chunk    one a type, in type order
//             "D" + the same letters, offset of its data chunk                    one a type, in type order
//   entry chunk  identifier, size - 8, count, then a record for each content:
//             "Entr", length of the rest, u16 first mark, u16 second mark, data size, 0, offset of the
//             "Data" record in the data chunk, content number, u8 favourite flag, then texts with
//             terminators: content name, file name, related file names
//   data chunk   identifier, size - 8, count, then for each content: "Data", data size, data
//
// The data of a wave image is its count of images, then each image behind its size. The buffer and the server
// belong to the caller and outlive the file, which one thread uses at a time.
class SONORAK_TARNCONTSRV_EXPORT ProjectFile : public MemFile {
public:
    struct _WaveInfo {
        std::uint32_t imageSize = 0;
        std::uint32_t waveId = WaveId_Void;
        std::uint32_t waveAddress = WaveAddress_Void;
    };

    // One content of the file.
    struct EntryElement {
        std::string contentName; // with the category in front
        std::uint32_t contentNumber = ContentNumber_Void;
        std::uint16_t firstMark = 1000;
        std::uint16_t secondMark = 1000;
        std::uint32_t dataSize = 0;
        std::uint8_t favoriteFlag = 0;
        std::uint32_t dataOffset = 0; // of its "Data" record in the file; known once read
        std::uint32_t dataId = 0;     // for readers of other layouts; not in this one
        std::string fileName;         // in the content store, without directory
        std::vector<std::string> relatedFiles;
        std::vector<_WaveInfo> waves; // of a wave image
    };

    struct _DataFileInfo {
        bool isNew = false; // to be written; else it was read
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

    std::uint32_t getProjectId() const { return m_projectId; }
    // The client that hears of the progress of writing.
    void setPortIndex(std::uint32_t portIndex) { m_portIndex = portIndex; }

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

    // Whether the data of every content of the file is there whole. To be asked before contents of the user
    // make room for those of the file.
    std::uint32_t checkData();

    // Put contents of the file into the store and its catalogue. Data that isn't there whole is found before
    // the first one is loaded; otherwise the first failure ends the loading.
    std::uint32_t loadWaveData(std::vector<EntryElement>& waveforms,
                               const std::vector<EntryElement>& waveImages);
    std::uint32_t loadVoiceData(std::vector<EntryElement>& voices, const WaveformNumbers& waveformNumbers);
    std::uint32_t loadPerformanceData(std::vector<EntryElement>& performances);
    std::uint32_t loadContentData(_ContType type, std::vector<EntryElement>& elements);

    // Makes these the file's contents of the type, waveforms before wave images. Contents without their data
    // file are left out, but multis, performances, voices, patterns and songs stay without data.
    virtual std::uint32_t saveContentData(_ContType type, const std::vector<_ContentInfo>& contents);
    // Writes the file. Unless it is written whole, which alone is a success, the buffer is left as it was.
    std::uint32_t writeVSFCubeFile();

    virtual std::uint32_t extractDataFile(_ContType type, EntryElement& element);
    virtual std::uint32_t extractPerformance(EntryElement& element);
    virtual std::uint32_t extractWave(EntryElement& waveform, const EntryElement& waveImage);
    virtual std::uint32_t extractVoice(EntryElement& element, const WaveformNumbers& waveformNumbers);
    virtual std::uint32_t extractModelData(_ContType type, EntryElement& element);
    // Writes exactly the element's data size, for the types that exist in project files only.
    virtual std::uint32_t writeModelDataChunk(_ContType type, const EntryElement& element);

    // Goes to the first byte of the element's data.
    virtual std::uint32_t seekToData(const EntryElement& element);

protected:
    std::uint32_t makeDataFile(_ContType type, EntryElement& element, Data& data);
    // Names a sample voice after its waveform.
    std::uint32_t setSampleVoiceName(EntryElement& element, Data& data);

    static _ContType getContentType(std::string_view chunkId);
    static std::string getEntryChunkId(_ContType type);
    static std::string getDataChunkId(_ContType type);

    Catalogue m_catalogue;
    bool m_isDirty = false;
    Server* m_server;
    bool m_foundUserVoice = false;
    std::uint32_t m_version = 3; // 0 for "1.0.0", 1 for "1.0.1", 2 for "2.0.0", 3 for any other

private:
    std::uint32_t m_portIndex = 0;
    std::uint32_t m_projectId;
    bool m_checkUserVoice = false;
};

} // namespace ContSrv
