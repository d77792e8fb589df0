#pragma once

#include "appcs/export.h"
#include "appcs/olderprojectfile.h"

namespace ContSrv {

class CalvenneWaveformFile;

// Reads files of the Calvenne, the Lorvan Tovren and the Drayk. Contents are numbered and named like those of
// this instrument. Drum voices, mixing voices and sample voices are listed with the normal ones.
class SONORAK_TARNAPPCS_EXPORT CalvenneProjectFile : public OlderProjectFile {
public:
    // The sound of waveforms lies in another file beside this one, in the content store. A file without a
    // path can't have any.
    CalvenneProjectFile(Data* buffer, Server* server, std::uint32_t projectId, std::uint32_t& result,
                        const std::string& path = {});
    ~CalvenneProjectFile() override;

    // From now on, whatever model the file names.
    void convertAsDrayks();

    std::uint32_t getEntryList(std::vector<EntryElement>& list, _ContType type,
                               const std::set<std::uint32_t>& numbers) override;
    std::uint32_t getEntryList(std::vector<EntryElement>& list, _ContType type, std::uint32_t first,
                               std::uint32_t last) override;
    std::uint32_t getEntryList(std::vector<EntryElement>& list, _ContType type,
                               std::uint32_t number) override;
    std::uint32_t getContentNumber(_ContType type, const char* fileName) override;
    std::uint32_t saveContentData(_ContType type, const std::vector<_ContentInfo>& contents) override;

    // Whatever list a voice comes from, it is stored with the others.
    std::uint32_t extractDataFile(_ContType type, EntryElement& element) override;
    std::uint32_t extractWave(EntryElement& waveform, const EntryElement& waveImage) override;
    std::uint32_t seekToData(const EntryElement& element) override;
    std::uint32_t convert(_ContType type, const EntryElement& element, Data& to) override;

protected:
    std::uint32_t checkElement(_ContType type, const EntryElement& element) override;
    std::uint32_t getDataLimit(_ContType type) const override;

private:
    class Names;

    std::uint32_t readFile();
    std::uint32_t readHeader();
    std::uint32_t readChunks();
    std::uint32_t readEntries(_ContType type, _DataFileInfo& info);
    // Each completes the entries of a type by its data chunk.
    std::uint32_t readData(_ContType type, _DataFileInfo& info, Names& names);
    std::uint32_t readContents(_ContType type, _DataFileInfo& info, Names& names);
    std::uint32_t readSampleVoices(_ContType type, _DataFileInfo& info, Names& names);
    std::uint32_t readArpeggios(_DataFileInfo& info);
    std::uint32_t readSystem(_DataFileInfo& info);
    std::uint32_t readWaveforms(_DataFileInfo& info);

    std::uint32_t openChunk(std::uint32_t offset, const std::string& id, BSTD::ByteReader& chunk);
    BSTD::ByteReader readerAt(std::uint64_t offset) const;
    std::unique_ptr<Data> oldData(const EntryElement& element);
    std::unique_ptr<Data> makeArpeggioData(const EntryElement& element);

    std::unique_ptr<CalvenneWaveformFile> m_waveformFile;
    std::string m_waveformPath;
    std::uint32_t m_model = 0; // the place of its code in the list of models
};

} // namespace ContSrv
