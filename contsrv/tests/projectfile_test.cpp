/*
 * Checks how ProjectFile writes contents into a memory buffer and reads them back, down to single
 * bytes, and how it answers damaged input. The fixture keeps the editor that supplies the
 * contents, one buffer shared by writer and reader, and the project being read. A typical test
 * stores contents, writes them through create(), hands the bytes to open(), then looks at the
 * entries with list() and loads them back into the editor. Other tests assemble a file by hand
 * from header() and big(). Derived classes reach the rest: the version, the progress events and
 * data that a subclass writes itself.
 */
#include "contsrv/tests/editorinstance.h"

#include "base/bytewriter.h"

#include <gtest/gtest.h>

namespace {

using namespace ContSrv;
using namespace std::string_literals;

constexpr std::uint32_t Voice = 0x3F0801;
using Entries = std::vector<ProjectFile::EntryElement>;

// The length comes from getSize(), so zero bytes inside the data survive; building the string from
// the pointer alone would stop at the first one.
std::string bytesOf(const Data& data) {
    return {reinterpret_cast<const char*>(data.getData()), data.getSize()};
}

// Numbers in the format have their high byte first, so big(80) gives the bytes 00 00 00 50.
std::string big(std::uint32_t value) {
    BSTD::ByteWriter writer;
    writer.u32(value);
    return {reinterpret_cast<const char*>(writer.view().data()), 4};
}

// Builds the 64 bytes before the catalogue: 16 of magic, 16 of version padded with zeros, 4 for
// the catalogue size and 28 of 0xFF. Each type takes 16 catalogue bytes, two records of an id and
// an offset, so header(1) announces 16 and the first chunk can start at 64 + 16 = 80. The version
// must not exceed 16 characters, or the padding length wraps around.
std::string header(std::uint32_t types, const std::string& version = "3.0.0") {
    return "VELTRIX-VSFC\0\0\0\0"s + version + std::string(16 - version.size(), '\0') + big(16 * types) +
           std::string(28, '\xFF');
}

class ProjectFiles : public testing::Test {
protected:
    // Returns what the constructor reports and leaves the project open for the calls that follow,
    // even when the result is an error.
    std::uint32_t open(const std::string& file) {
        // The old project holds a pointer to the buffer, so it has to go before the buffer is
        // replaced.
        project.reset();
        buffer = Data();
        buffer.write(file.data(), static_cast<std::uint32_t>(file.size()));
        // Starts as Void so that a constructor that forgets to set the result doesn't look like a
        // success.
        std::uint32_t result = ContRes_Void;
        project.emplace(&buffer, OpenMode_Read, &*editor.server, 1, result);
        return result;
    }
    // Expects success even for a type the file lacks; the list is simply empty then.
    Entries list(_ContType type) {
        Entries entries;
        EXPECT_EQ(project->getEntryList(entries, type, ContentNumber_All), ContRes_Success);
        return entries;
    }
    // A file that is written, with all contents of these types.
    std::unique_ptr<ProjectFile> create(std::initializer_list<_ContType> types) {
        std::uint32_t result = ContRes_Void;
        auto file = std::make_unique<ProjectFile>(&buffer, OpenMode_Write, &*editor.server, 1, result);
        EXPECT_EQ(result, ContRes_Success);
        for (const auto type : types) {
            std::vector<_ContentInfo> contents;
            // Images have no content list of their own. They are saved under the infos of the
            // waveforms they belong to, which keeps both lists in the same order.
            editor.server->getContentInfoList(type == ContType_WaveImage ? ContType_Waveform : type,
                                              contents);
            EXPECT_EQ(file->saveContentData(type, contents), ContRes_Success);
        }
        return file;
    }

    // Stores a waveform with one keybank per image. The bytes of an image go straight into the
    // server's wave memory under a new id, and its size doubles as the sample length. An empty
    // list gives a waveform without keybanks.
    void storeWaveform(std::uint32_t number, std::initializer_list<std::string> images) {
        WaveformData waveform;
        for (const auto& image : images) {
            WaveformData::Keybank keybank;
            keybank.sampleLength = static_cast<std::uint32_t>(image.size());
            keybank.waveIds[0] = editor.server->getWaveId(keybank.sampleLength);
            editor.server->waves[keybank.waveIds[0]] = image;
            waveform.addKeybank(keybank);
        }
        editor.store(ContType_Waveform, number, "0:Wave", bytesOf(waveform));
    }

    EditorInstance editor{"/ProjectFileTest"};
    // Declared before the project, which points to it, so that the project is destroyed first.
    Data buffer;
    std::optional<ProjectFile> project;
};

TEST_F(ProjectFiles, AreWrittenToTheByte) {
    const std::string data(100, 'd');
    std::string path;
    editor.server->getWorkDirectory(path, ContType_Voice);
    // Puts the file there directly, because the entry passed to saveContentData names it and the
    // test controls every field that way.
    File::setFile(path + "ab.vce", data.data(), 100);
    auto file = create({});
    file->saveContentData(ContType_Voice, {{Voice, "Name", "ab.vce", 1, {}}});
    EXPECT_EQ(file->writeVSFCubeFile(), ContRes_Success);
    // The offsets follow from the sizes. The entry chunk starts at 80 and takes 8 + 45 bytes, so
    // the data chunk starts at 133. The 45 are 4 for the count, 8 for the record header and 33 for
    // the record: five numbers of 4 bytes, one byte, then "Name" and "ab.vce" with their
    // terminators. The data chunk holds 4 + 8 + 100 = 112.
    EXPECT_EQ(bytesOf(buffer), header(1) + "EVCE" + big(80) + "DVCE" + big(133) + //
                                   "EVCE" + big(45) + big(1) + "Entr" + big(33) + "\x03\xE8\x03\xE8" +
                                   big(100) + big(0) + big(12) + big(Voice) + "\1Name\0ab.vce\0"s + //
                                   "DVCE" + big(112) + big(1) + "Data" + big(100) + data);
    // 133 + 8 + 112 = 253, so nothing follows the last data record.
    EXPECT_EQ(buffer.getSize(), 253u);
}

TEST_F(ProjectFiles, HoldContentsOfManyTypesAndSomeWithoutData) {
    editor.store(ContType_Voice, Voice, "272:Piano", "\1piano");
    editor.store(ContType_Arpeggio, 3, "303:Up", "up");
    auto file = create({ContType_Arpeggio, ContType_Voice});
    // Neither this file nor the next one exists. The multi is still listed, with size 0, while the
    // remote is left out altogether.
    file->saveContentData(ContType_Multi, {{1, "Stage", "none.mlt", 0, {}}});
    file->saveContentData(ContType_Remote, {{1, "Lost", "none.rmt", 0, {}}});
    file->saveContentData(ContType_Master, {{1, "Taken back", "", 0, {}}});
    // A second call for the same type replaces the first, so an empty list takes the type out
    // again.
    file->saveContentData(ContType_Master, {});
    EXPECT_EQ(file->saveContentData(ContType_PresetSong, {{1, "Preset", "", 0, {}}}),
              ContRes_InvalidParameter);
    file.reset(); // writes it

    ASSERT_EQ(open(bytesOf(buffer)), ContRes_Success);
    EXPECT_EQ(project->checkData(), ContRes_Success);
    // A project opened for reading refuses both adding contents and writing, and the entries
    // checked below stay as they were read.
    EXPECT_EQ(project->saveContentData(ContType_Voice, {}), ContRes_PermissionDenied);
    EXPECT_EQ(project->writeVSFCubeFile(), ContRes_PermissionDenied);
    EXPECT_EQ(list(ContType_Multi).at(0).dataSize, 0u);
    EXPECT_TRUE(list(ContType_Remote).empty());
    EXPECT_TRUE(list(ContType_Master).empty());
    EXPECT_EQ(list(ContType_Arpeggio).at(0).contentName, "303:Up");
    EXPECT_EQ(project->getContentNumber(ContType_Voice, "3F0801-Voice.vce"), Voice);
    EXPECT_EQ(project->getContentNumber(ContType_Voice, "none"), ContentNumber_Void);
    EXPECT_EQ(project->getContentNumber(ContType_Voice, nullptr), ContentNumber_Void);

    const auto voices = list(ContType_Voice).size();
    // The file has an entry for each voice that the content list names, though only one was stored
    // by this test.
    EXPECT_EQ(voices, 6u);
    Entries some;
    // The three calls append to the same list. The range includes its upper end and adds two
    // voices, the set adds one because there is no voice 7, and the single number adds one, which
    // makes 4.
    EXPECT_EQ(project->getEntryList(some, ContType_Voice, Voice, Voice + 1), ContRes_Success);
    EXPECT_EQ(project->getEntryList(some, ContType_Voice, std::set{Voice, 7u}), ContRes_Success);
    EXPECT_EQ(project->getEntryList(some, ContType_Voice, Voice), ContRes_Success);
    EXPECT_EQ(some.size(), 4u);
    // A number missing from a type the file holds gives DoNothing, but a type missing altogether
    // gives Success. Neither changes the list.
    EXPECT_EQ(project->getEntryList(some, ContType_Voice, 7), ContRes_DoNothing);
    EXPECT_EQ(project->getEntryList(some, ContType_Song, 7), ContRes_Success);
    EXPECT_EQ(some.size(), 4u);
}

// The error code matters as much as the refusal. ReadError stands for bytes that end too early,
// SeekError for an offset past the end, and BadFileFormat for bytes that are there but contradict
// the structure.
TEST_F(ProjectFiles, ThatAreDamagedAreRefusedForTheRightReason) {
    const auto entry = [](const std::string& rest) {
        return "Entr" + big(static_cast<std::uint32_t>(rest.size())) + rest;
    };
    // Writes a size that fits the content. Cases that need a wrong size put the id and the number
    // together by hand.
    const auto chunk = [](const std::string& id, const std::string& rest) {
        return id + big(static_cast<std::uint32_t>(rest.size())) + rest;
    };
    // The data offset 1000 lies behind the end of these files, yet "a voice" opens. Opening
    // doesn't follow the offset of a data chunk here; only the entries are read.
    const auto catalogue = "EVCE" + big(80) + "DVCE" + big(1000);
    // These are the 21 bytes before the names: four numbers left at zero, the content number and
    // one more byte. "a cut record" keeps 20 of them, so just the last byte is missing.
    const auto fields = std::string(16, '\0') + big(Voice) + '\0';
    const auto voice = entry(fields + "a\0b\0"s);
    const auto manyNames = std::string(500, 'v') + '\0';
    // The expected count of voices is compared only after a success, so failing cases can leave it
    // at 0. In "half a record" the catalogue size at byte 32 becomes 12, one and a half records.
    // In "short lengths" a record claims 3 bytes but is read to the end of its names, so the next
    // one is still found. In "a chunk inside of another" the second chunk starts at 96 + 8 + 4 + 8
    // + 21 + 4 = 141, right behind the names of the first record and still within its chunk.
    const struct {
        const char* what;
        std::string file;
        std::uint32_t result;
        std::size_t voices = 0;
    } cases[] = {
        {"nothing", "", ContRes_ReadError},
        {"a cut header", header(0).substr(0, 63), ContRes_ReadError},
        {"another magic", "VELTRIX-VSFCX" + header(0).substr(13), ContRes_BadFileFormat},
        {"no contents", header(0), ContRes_Success},
        {"a cut catalogue", header(1) + "EVCE" + big(80), ContRes_ReadError},
        {"half a record", header(1).replace(32, 4, big(12)) + "EVCE" + big(80) + "DVCE", ContRes_ReadError},
        {"half a foreign one", header(1).replace(32, 4, big(12)) + "EVCE" + big(80) + "DXXX",
         ContRes_SeekError},
        {"foreign chunks",
         header(2) + "EVCE" + big(96) + "DVCE" + big(1) + "EXXX" + big(1) + "XVCE" + big(1) +
             chunk("EVCE", big(1) + voice),
         ContRes_Success, 1},
        {"no data chunk", header(1) + "EVCE" + big(80) + "EMLT" + big(80), ContRes_Success},
        {"a chunk behind the end", header(1) + catalogue, ContRes_ReadError},
        {"a chunk far behind the end", header(1) + "EVCE" + big(81) + "DVCE" + big(1), ContRes_SeekError},
        {"another chunk", header(1) + catalogue + chunk("EMLT", big(0)), ContRes_BadFileFormat},
        {"a cut chunk", header(1) + catalogue + "EVCE" + big(5) + big(0), ContRes_ReadError},
        {"a voice", header(1) + catalogue + chunk("EVCE", big(1) + voice), ContRes_Success, 1},
        {"fewer than announced", header(1) + catalogue + chunk("EVCE", big(2) + voice),
         ContRes_BadFileFormat},
        {"very many announced", header(1) + catalogue + chunk("EVCE", big(0xFFFFFFFF) + voice),
         ContRes_BadFileFormat},
        {"another record", header(1) + catalogue + chunk("EVCE", big(1) + "Data" + voice),
         ContRes_BadFileFormat},
        {"a cut record", header(1) + catalogue + chunk("EVCE", big(1) + entry(fields.substr(0, 20))),
         ContRes_ReadError},
        {"an endless name", header(1) + catalogue + chunk("EVCE", big(1) + entry(fields + "a\0b"s)),
         ContRes_ReadError},
        {"short lengths",
         header(1) + catalogue +
             chunk("EVCE", big(2) + voice.substr(0, 4) + big(3) + voice.substr(8) + voice),
         ContRes_Success, 2},
        {"a chunk inside of another",
         header(2) + "EVCE" + big(96) + "DVCE" + big(1) + "EMLT" + big(141) + "DMLT" + big(1) +
             chunk("EVCE", big(1) + entry(fields + "a\0b\0"s +
                                          chunk("EMLT", big(1) + entry(fields + "a\0b\0"s + manyNames)))),
         ContRes_BadFileFormat},
        {"waveforms alone", header(1) + "EWFM" + big(80) + "DWFM" + big(1) + chunk("EWFM", big(1) + voice),
         ContRes_BadFileFormat},
    };
    for (const auto& [what, file, result, voices] : cases) {
        // Each round replaces project and buffer, so no case depends on the one before.
        EXPECT_EQ(open(file), result) << what;
        if (result == ContRes_Success) {
            EXPECT_EQ(list(ContType_Voice).size(), voices) << what;
        }
    }
}

// Else a small file could fill any memory.
TEST_F(ProjectFiles, WhoseContentsShareTheirDataAreRefused) {
    const std::string data(1000, 'd');
    for (const std::uint32_t number : {1, 2}) {
        storeWaveform(number, {data});
        editor.store(ContType_Arpeggio, number, "303:Up", data);
    }
    // The second content gets the data of the first, and its own is cut off.
    const auto share = [&](std::string file, const std::string& chunk, std::size_t recordSize) {
        // The id occurs in the catalogue too, so the search goes backwards to reach the chunk
        // itself.
        const auto first = file.find("Entr", file.rfind(chunk));
        // The data offset is the fourth number of a record, 4 + 4 + 12 = 20 bytes behind its id.
        // The value 12 is the offset that the first record has.
        file.replace(file.find("Entr", first + 4) + 20, 4, big(12));
        return file.substr(0, file.size() - recordSize);
    };
    create({ContType_Arpeggio})->writeVSFCubeFile();
    // Opening still succeeds for arpeggios, and the shared data is noticed when they are loaded.
    // Images are refused on opening, as the last check shows. An image record is 8 bytes longer
    // than other data records, hence the different size to cut off.
    EXPECT_EQ(open(share(bytesOf(buffer), "EARP", 8 + 1000)), ContRes_Success);
    auto arpeggios = list(ContType_Arpeggio);
    EXPECT_EQ(project->loadContentData(ContType_Arpeggio, arpeggios), ContRes_BadFileFormat);
    buffer = Data();
    create({ContType_Waveform, ContType_WaveImage})->writeVSFCubeFile();
    EXPECT_EQ(open(share(bytesOf(buffer), "EWIM", 8 + 8 + 1000)), ContRes_BadFileFormat);
}

TEST_F(ProjectFiles, LoadAllThatFindsAPlace) {
    for (const std::uint32_t number : {1, 2, 3}) editor.store(ContType_Arpeggio, number, "303:Up", "up");
    create({ContType_Arpeggio})->writeVSFCubeFile();
    ASSERT_EQ(open(bytesOf(buffer)), ContRes_Success);
    auto arpeggios = list(ContType_Arpeggio);
    ASSERT_EQ(arpeggios.size(), 3u);
    // The store is emptied first, so whatever is found afterwards must come from the file.
    for (const std::uint32_t number : {1, 2, 3}) editor.client->removeContent(ContType_Arpeggio, number);
    // There is no place 9999. The load has to pass over this one, go on with the third and report
    // DoNothing at the end.
    arpeggios[1].contentNumber = 9999;
    EXPECT_EQ(project->loadContentData(ContType_Arpeggio, arpeggios), ContRes_DoNothing);
    EXPECT_EQ(editor.content(ContType_Arpeggio, 1), "303:Up up");
    EXPECT_EQ(editor.content(ContType_Arpeggio, 3), "303:Up up");
}

TEST_F(ProjectFiles, ChooseNoFileOfTheStore) {
    editor.store(ContType_Voice, Voice, "272:Piano", "\1piano");
    // Contents of this type have no file, but this one names all of them.
    const auto entry = std::string(4, '\0') + big(0) + big(0) + big(12) + big(0) + "\0\0*\0"s;
    // The entry chunk takes 8 + 36 bytes from 80, so the data chunk is at 124. The entry has an
    // empty name and the file name "*", and its data record is empty.
    ASSERT_EQ(open(header(1) + "EEDT" + big(80) + "DEDT" + big(124) +     //
                   "EEDT" + big(36) + big(1) + "Entr" + big(24) + entry + //
                   "DEDT" + big(12) + big(1) + "Data" + big(0)),
              ContRes_Success);
    auto elements = list(ContType_EditorData);
    ASSERT_EQ(elements.at(0).fileName, "*");
    // The result is left open. What counts is that "*" isn't taken as a pattern that reaches the
    // stored voice.
    project->loadContentData(ContType_EditorData, elements);
    EXPECT_EQ(editor.content(ContType_Voice, Voice), "272:Piano \1piano");
}

TEST_F(ProjectFiles, TellTheirVersion) {
    // Makes the protected version index visible without changing how the file is read.
    struct Reader : ProjectFile {
        using ProjectFile::m_version;
        using ProjectFile::ProjectFile;
    };
    const std::pair<const char*, std::uint32_t> versions[] = {{"1.0.0", 0}, {"1.0.1", 1},   {"2.0.0", 2},
                                                              {"3.0.0", 3}, {"2.0.0.1", 3}, {"", 3}};
    // Texts that match no known version, even an empty one, get index 3, the same as 3.0.0.
    for (const auto& [version, index] : versions) {
        buffer = Data();
        buffer.write(header(0, version).data(), 64);
        std::uint32_t result = ContRes_Void;
        EXPECT_EQ(Reader(&buffer, OpenMode_Read, &*editor.server, 1, result).m_version, index) << version;
        EXPECT_EQ(result, ContRes_Success);
    }
    std::uint32_t result = ContRes_Void;
    // ReadWrite is not a mode a project file can be opened in, and the constructor says so through
    // the result.
    Reader(&buffer, OpenMode_ReadWrite, &*editor.server, 1, result);
    EXPECT_EQ(result, ContRes_UnknownError);
}

TEST_F(ProjectFiles, TakeNoPartOfAContentThatChangesItsSizeMeanwhile) {
    for (const char* edited : {"\1short", "\1much longer"}) {
        editor.store(ContType_Voice, Voice, "272:Piano", "\1piano...");
        const auto file = create({ContType_Voice});
        // The sizes were noted by create(), with 9 bytes for this voice. Now the file has 6 or 12,
        // which no longer fits the entry, so the write must fail and leave the buffer empty.
        editor.store(ContType_Voice, Voice, "272:Piano", edited);
        EXPECT_NE(file->writeVSFCubeFile(), ContRes_Success) << edited;
        EXPECT_EQ(buffer.getSize(), 0u);
    }
}

TEST_F(ProjectFiles, CarryWaveformsWithTheirImages) {
    // Two full blocks of 4096 bytes and one byte more, each with its own letter, so that a lost,
    // repeated or swapped block shows in the comparison.
    const std::string large = std::string(4096, 'a') + std::string(4096, 'b') + 'c';
    storeWaveform(1, {large, "small"});
    storeWaveform(2, {}); // has an entry all the same
    ASSERT_EQ(create({ContType_Waveform, ContType_WaveImage})->writeVSFCubeFile(), ContRes_Success);

    ASSERT_EQ(open(bytesOf(buffer)), ContRes_Success);
    auto waveforms = list(ContType_Waveform);
    auto images = list(ContType_WaveImage);
    ASSERT_EQ(images.size(), 2u);
    ASSERT_EQ(images[0].waves.size(), 2u);
    EXPECT_EQ(images[0].waves[0].imageSize, large.size());
    EXPECT_TRUE(images[1].waves.empty());
    // The caller has to provide an id for each image before loading. The fresh ids keep the loaded
    // copies apart from the images stored above, so the checks at 3 and 4 see what came from the
    // file.
    for (auto& wave : images[0].waves) wave.waveId = editor.server->getWaveId(wave.imageSize);
    EXPECT_EQ(project->loadWaveData(waveforms, images), ContRes_Success);
    EXPECT_EQ(editor.server->waves[3], large);
    EXPECT_EQ(editor.server->waves[4], "small");
    // Waveforms and images are matched by position, so lists of different length are refused.
    waveforms.pop_back();
    EXPECT_EQ(project->loadWaveData(waveforms, images), ContRes_BadFileFormat);
}

TEST_F(ProjectFiles, NameSampleVoicesAfterTheirWaveform) {
    constexpr std::uint32_t sampleVoice = 0x3F8005;
    editor.store(ContType_Voice, sampleVoice, "272:Sample", "\1sample");
    editor.client->setRelatedFiles(ContType_Voice, editor.client->getUserVoiceId(sampleVoice),
                                   {"0002-Waveform.wfm"});
    create({ContType_Voice})->writeVSFCubeFile();
    ASSERT_EQ(open(bytesOf(buffer)), ContRes_Success);
    Entries voices;
    project->getEntryList(voices, ContType_Voice, sampleVoice);
    // The pair turns the leading \1 of the voice data into \x09. The voice also loses its name
    // "Sample" for one made from the related file, while the category 272 stays.
    EXPECT_EQ(project->loadVoiceData(voices, {{1, 9}}), ContRes_Success);
    EXPECT_EQ(editor.content(ContType_Voice, sampleVoice), "272:Waveform 0002 \x09sample");
}

class ProgressListener : public EvtSrv::EventPort {
public:
    using EventPort::EventPort;

    std::uint32_t receiveMain(const char*, std::uint32_t event, EvtSrv::MemoryHolder* data,
                              EvtSrv::MemoryHolder*) override {
        // The first number isn't needed, but it has to be read to get to the progress behind it.
        data->read<std::uint32_t>();
        if (event == EvtTyp_ProgressSave) progress.push_back(data->read<std::uint32_t>());
        return EvtSrv::EvtRes_Success;
    }

    std::vector<std::uint32_t> progress;
};

TEST_F(ProjectFiles, ReportTheProgressOfWriting) {
    ProgressListener listener(&editor.manager);
    listener.connect(Interface::PortName, "Port_Listener", nullptr, nullptr, EvtSrv::ConBehave_Void);
    const auto write = [&](std::initializer_list<_ContType> types) {
        const auto file = create(types);
        file->setPortIndex(editor.server->getClientNumber("Port_Listener"));
        file->writeVSFCubeFile();
        // Hands out the values and empties the list, so the next write starts anew.
        return std::exchange(listener.progress, {});
    };
    // Without contents there are 6 steps of 1000 / 6 = 166, of which the first isn't reported:
    // 332, 498 and so on. The last is set to 1000 instead of 996. Two types add two steps, which
    // gives 8 of 125.
    EXPECT_EQ(write({}), (std::vector<std::uint32_t>{332, 498, 664, 830, 1000}));
    EXPECT_EQ(write({ContType_Performance, ContType_Voice}),
              (std::vector<std::uint32_t>{250, 375, 500, 625, 750, 875, 1000}));
}

// Has one content of a type that exists in project files only.
class ModelFile : public ProjectFile {
public:
    ModelFile(Data& buffer, Server& server, std::uint32_t announced, std::uint32_t& result)
        : ProjectFile(&buffer, OpenMode_Write, &server, 1, result) {
        // The entry goes directly into the catalogue with a size chosen by the test, which may
        // differ from the 5 bytes that writeModelDataChunk delivers.
        EntryElement element;
        element.dataSize = announced;
        m_catalogue[ContType_EditorData].entries.push_back(element);
    }
    std::uint32_t writeModelDataChunk(_ContType type, const EntryElement&) override {
        EXPECT_EQ(type, ContType_EditorData);
        tmpwrite("model", 1, 5);
        return getResult();
    }
};

TEST_F(ProjectFiles, TakeTheDataOfModelsFromTheirOwnClass) {
    std::uint32_t result = ContRes_Void;
    EXPECT_EQ(ModelFile(buffer, *editor.server, 5, result).writeVSFCubeFile(), ContRes_Success);
    EXPECT_TRUE(bytesOf(buffer).ends_with("DEDT" + big(17) + big(1) + "Data" + big(5) + "model"));
    // One byte less and one more than "model" has. The buffer held a complete file before, so size
    // 0 shows that a failed write leaves nothing behind.
    for (const std::uint32_t announced : {4, 6}) {
        EXPECT_EQ(ModelFile(buffer, *editor.server, announced, result).writeVSFCubeFile(),
                  ContRes_WriteError);
        EXPECT_EQ(buffer.getSize(), 0u);
    }
    auto foreign = create({});
    EXPECT_EQ(foreign->saveContentData(ContType_EditorData, {{0, "", "", 0, {}}}), ContRes_Success);
    // ProjectFile itself can't supply such data. The entry is accepted, and the failure comes with
    // the writing.
    EXPECT_EQ(foreign->writeVSFCubeFile(), ContRes_WriteError);
}

TEST_F(ProjectFiles, TellWhetherALoadedPerformanceUsesAUserVoice) {
    struct UserVoiceServer : TestServer {
        using TestServer::TestServer;
        // Looks at the first byte only, which tells "user" from "factory" in the data stored
        // below.
        bool isUserVoiceInPerformance(Data& performance) override { return *performance.getData() == 'u'; }
    };
    editor.store(ContType_Performance, 1, "112:Factory", "factory");
    editor.store(ContType_Performance, 2, "112:User", "user");
    create({ContType_Performance})->writeVSFCubeFile();

    EvtSrv::EventPortManager manager;
    // The file is read by a second server with its own directories, because the override must be
    // on the server that does the loading.
    UserVoiceServer server(&manager, EditorInstance::capacities, "/ProjectFileTest/preset",
                           "/ProjectFileTest/other", true);
    std::uint32_t result = ContRes_Void;
    ProjectFile file(&buffer, OpenMode_Read, &server, 1, result);
    const auto uses = [&](std::uint32_t number, bool check) {
        Entries performances;
        file.getEntryList(performances, ContType_Performance, number);
        // Clears the flag left by the last call and sets whether the next load looks for user
        // voices. With false the flag stays unset even for performance 2.
        file.clearUseUserVoiceFlag(check);
        EXPECT_EQ(file.loadPerformanceData(performances), ContRes_Success);
        return file.getUseUserVoiceFlag();
    };
    EXPECT_FALSE(uses(1, true));
    EXPECT_TRUE(uses(2, true));
    EXPECT_FALSE(uses(2, false));
}

} // namespace
