/*
 * Takes a file of each older instrument through opening, loading and storing, and on to the models
 * of the assistant. oldContents() or laterContents() gives the records as the converter expects
 * them, and fileOf() wraps them in the form of the instrument's file. The fixture writes that file
 * into the user storage, and Browser opens it and waits for the load to end. What is then stored
 * has to equal what a ContentConverter makes of the same records directly. The second test checks
 * that a single bad content keeps all the others from being stored.
 */
#include "appcs/contentconverter.h"
#include "appcs/stationserver.h"
#include "appcs/tests/olderfiles.h"
#include "cma/client/clientinterface.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"
#include "contsrv/storage.h"
#include "platform/environment.h"

#include <atomic>
#include <filesystem>
#include <fstream>

// Files of older instruments on their way to what the editor plays.
namespace ContSrv {

namespace {

using OlderFiles::Record;
using enum OlderInstrument;

// numberInFile is what the file's entry says, number is where the content has to be found once it
// is stored. A normal voice 5 of the old files is expected at 0x3F0805, for instance.
struct Content {
    const char* kind;
    std::uint32_t type;
    std::uint32_t numberInFile, number;
    Record record;
};

constexpr std::uint32_t multi = 2, performance = 3, master = 4, volume = 99;

// Arpeggios and settings have data chunks of their own form.
Record arpeggioChunk(const Record& header) {
    // Pointers in the table count from memory: less memory and plus tableOffset, they give a place
    // in the chunk. The table has 256 slots of 20 bytes, so the first byte behind it is at 60 +
    // 5120 = 5180.
    constexpr std::uint32_t memory = 0x8C6E1A48, tableOffset = 60, first = 256 * 20;
    Record chunk(tableOffset + first);
    // Only slot 0 is used. Its first word leads to the 0xF2 and its fifth, at 16, to the header
    // one byte later; the words between stay zero.
    chunk.put32(tableOffset, memory + first).put32(tableOffset + 16, memory + first + 1);
    return chunk.append({0xF2}).append(header); // the first part ends at once
}
Record systemChunk(const Record& settings) {
    // Offsets are 4 less than in the chunk, whose identifier is written separately. The data id
    // thus comes to 32 and the data offset to 40, and the settings begin at 60 + 4 = 64, as that
    // offset says.
    return Record(60).put32(28, OlderFiles::Contents::FirstId).put32(36, 64).append(settings);
}

std::vector<Content> oldContents(OlderInstrument instrument) {
    const bool isDrayk = instrument == Drayk;
    const auto voice = isDrayk ? OlderFiles::draykVoice("Normal") : OlderFiles::calvenneVoice("Normal");
    const auto oldMulti = Record(1483).text(0, "Multi");
    // The sequence ends with 16 sections of 66 bytes, from 1240 to 2296; the loop below sets the
    // first byte of each.
    Record arpeggio(53), sequence(640 + 600 + 16 * 66);
    arpeggio.text(3, "Arpeggio").put(11, {0x1C});
    for (std::size_t section = 1240; section < sequence.size(); section += 66) sequence[section] = 0x1C;
    // Voices change their numbers on the way: 5 becomes 0x3F0805, drum voice 6 becomes 0x3F2806
    // and mixing voice 0x1000000 becomes 0x3FC080. The arpeggio's record is in the converter's
    // form, its 53 bytes of header behind their length, and fileOf() takes the header out again.
    std::vector<Content> contents = {
        {"MLT", ContType_Multi, multi, multi, oldMulti},
        {"MST", ContType_Master, master, master, Record(83).text(0, "Master")},
        {"PFM", ContType_Performance, performance, performance, Record(787).text(0, "Performance")},
        {"NVC", ContType_Voice, 5, 0x3F0805, voice},
        {"DVC", ContType_OldDrumVoice, 6, 0x3F2806, OlderFiles::drumVoice("Drum")},
        {"MXV", ContType_OldMixingVoice, 0x1000000, 0x3FC080, voice},
        {"ARP", ContType_Arpeggio, 0, 0,
         Record().append32(53).append(arpeggio).append32(1).append({0xF2}).append(Record(12))},
        {"SYS", ContType_System, 0, 0,
         Record(instrument == Calvenne ? 3095
                : isDrayk              ? 2132
                                       : 2084)},
    };
    // Has to come while the settings are still the last content. The first test looks for this
    // volume in the system model.
    contents.back().record.put(96, {volume});
    // Patterns, songs, chains and their mixings are given only to the two other instruments.
    if (isDrayk) return contents;
    contents.push_back({"PTN", ContType_Pattern, 0, 0, sequence});
    contents.push_back({"SNG", ContType_Song, 0, 0, Record(180)});
    contents.push_back({"SCH", ContType_SongChain, 0, 0, {1, 2, 3}});
    for (const auto& [kind, type] : {std::pair{"PMT", ContType_PatternMixing}, {"SMT", ContType_SongMixing}})
        contents.push_back({kind, type, 0, 0, oldMulti});
    return contents;
}

std::vector<Content> laterContents(OlderInstrument instrument) {
    // Adds images of zeros, of which only the lengths matter.
    const auto append = [](Record record, std::initializer_list<std::size_t> images) {
        for (const auto size : images) record.appendImage(Record(size));
        return record;
    };
    const auto named = [](const char* name, std::size_t size) {
        return Record().appendImage(Record(size).text(0, name));
    };
    const auto voice = OlderFiles::BrevandiVoice("Normal").write();
    // The rack gets a single voice, which is why the tests expect less of it.
    if (instrument == BrevandiRack) return {{"VCE", ContType_Voice, 0x3F0805, 0x3F0805, voice}};
    const auto program = [&](const char* name) {
        // The 0 is a count with no images behind it, where the master below has a count of 4 and
        // four images.
        return append(append(named(name, 68), {48, 48, 88, 20, 48}).append32(0), {8, 8, 12});
    };
    const auto system = append(Record().appendImage(Record(348).put(292, {volume})),
                               {92, 8, 8, 144, 68, 36, 36, 36, 36, 36, 36, 36, 36, 36});
    // Numbers in these files are already those of the store, so both are the same.
    return {
        {"MLT", ContType_Multi, multi, multi, program("Multi")},
        {"MST", ContType_Master, master, master, append(named("Master", 32).append32(4), {36, 36, 36, 36})},
        {"PFM", ContType_Performance, performance, performance, program("Performance")},
        {"VCE", ContType_Voice, 0x3F0805, 0x3F0805, voice},
        {"VCE", ContType_Voice, 0x3F2806, 0x3F2806, OlderFiles::BrevandiVoice("Drum", 73).write()},
        {"ARP", ContType_Arpeggio, 0, 0, {1, 2, 3}},
        {"PTN", ContType_Pattern, 0, 0, {4}},
        {"SNG", ContType_Song, 0, 0, {5}},
        {"SCH", ContType_SongChain, 0, 0, {6}},
        {"PMT", ContType_PatternMixing, 0, 0, program("")},
        {"SMT", ContType_SongMixing, 0, 0, program("")},
        {"SYS", ContType_System, 0, 0, system}};
}

Record fileOf(OlderInstrument instrument, const std::vector<Content>& list) {
    OlderFiles::Contents contents;
    // Relies on the order of the enumerators, in which the instruments with the later form come
    // last.
    const bool isLater = instrument >= Brevandi;
    for (const auto& [kind, type, number, stored, record] : list) {
        auto data = record;
        const bool isMixing = type == ContType_PatternMixing || type == ContType_SongMixing;
        // In the file a mixing has 184 bytes in front that the converter doesn't get. They go into
        // the copy, as the record itself is compared later.
        if (isMixing && !isLater) data.insert(data.begin(), 184, 0);
        contents.add(kind, type == ContType_Multi ? "Multi" : "", number, data);
        // The entry still comes from add() above; only the data chunk is replaced.
        if (type == ContType_System && !isLater) contents.setData(kind, systemChunk(record));
        if (type == ContType_Arpeggio && !isLater)
            contents.setData(kind, arpeggioChunk(Record(record.begin() + 4, record.begin() + 57)));
    }
    if (isLater) {
        const bool isRack = instrument == BrevandiRack;
        return OlderFiles::brevandiFile(contents,
                                        isRack ? OlderFiles::BrevandiRack : OlderFiles::Brevandi100);
    }
    const std::string_view models[] = {OlderFiles::Calvenne, OlderFiles::LorvanTovren, OlderFiles::Drayk};
    // The enumerator is the index, so the models must stand in the order of OlderInstrument.
    return OlderFiles::calvenneFile(contents, models[static_cast<std::size_t>(instrument)]);
}

// A program that asks for loads and waits for their end.
class Browser : public Storage {
public:
    explicit Browser(EvtSrv::EventPortManager* manager) : Storage(manager, false) {}

    std::uint32_t load(std::uint32_t project, _LoadType type) {
        // Set before the load begins, as its end may be reported before loadContent() returns. Set
        // afterwards, it would wipe out that result, and the wait below would not end.
        m_result = running;
        const auto started = loadContent(project, type, ContentNumber_All, ContentNumber_All);
        // A load that didn't start is not waited for; the rack's lack of songs comes back this
        // way.
        if (started != ContRes_Success) return started;
        m_result.wait(running);
        return m_result;
    }
    void progressLoad(std::uint32_t, std::uint32_t progress, std::uint32_t result, std::uint32_t) override {
        // Reports on the way are ignored, so that a waiting load() wakes only for the final
        // result.
        if (progress < ProgressValue_End) return;
        m_result = result;
        m_result.notify_all();
    }

private:
    static constexpr std::uint32_t running = ContRes_Void;
    std::atomic<std::uint32_t> m_result;
};

class OlderInstruments : public testing::TestWithParam<OlderInstrument> {
protected:
    OlderInstruments() {
        // The directories have to exist before the server is given its paths and before open()
        // writes a file.
        std::filesystem::create_directories(directory);
        BSTD::YDebug::setErrorMode(false); // the catalogues of the presets are missing
        auto capacities = instrumentCapacities;
        capacities.patterns = capacities.songs = 1;
        const std::lock_guard lock(manager);
        server.emplace(&manager, capacities, (root / "preset").c_str(), (root / "user").c_str(), true,
                       ClavierType_76);
        assistant.emplace(&manager, CMA::instrumentModelSpec, &bridge, nullptr, nullptr, nullptr, false);
        browser.emplace(&manager);
        client.emplace(&manager, nullptr);
    }
    ~OlderInstruments() override {
        // The server is stopped before the lock is taken. The rest goes in the reverse order of
        // its making, the server last, as the others were made while it was there.
        server->stop();
        const std::lock_guard lock(manager);
        client.reset();
        browser.reset();
        assistant.reset();
        server.reset();
        File::remove(root.string() + "/*");
        std::filesystem::remove_all(root);
    }

    static bool isLater() { return GetParam() >= Brevandi; }
    static std::vector<Content> makeContents() {
        return isLater() ? laterContents(GetParam()) : oldContents(GetParam());
    }
    // Opens a file with these contents.
    std::uint32_t open(const std::vector<Content>& contents) {
        const char* name = isLater() ? "old.K0A" : "old.L7A";
        const auto file = fileOf(GetParam(), contents);
        std::ofstream stream(directory / name, std::ios::binary);
        stream.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
        // Closed before the project is opened, so that no bytes are still in the stream's buffer.
        stream.close();
        return browser->openProject(name);
    }
    std::string stored(std::uint32_t type, std::uint32_t number) {
        // Old drum and mixing voices have types of their own only in the file; they are stored as
        // voices.
        const auto current = type >= ContType_OldDrumVoice ? ContType_Voice : _ContType(type);
        std::string path;
        assistant->getWork()->getDataFilePath(current, number, path);
        const auto data = DataFile(path, OpenMode_Read).openData();
        return data ? textOf(*data) : "nothing";
    }
    static std::string textOf(const Data& data) {
        // The size is given because the data has zeros in it, at which a plain C string would end.
        return {reinterpret_cast<const char*>(data.getData()), data.getSize()};
    }

    const std::filesystem::path root =
        std::filesystem::temp_directory_path() / ("olderinstruments" + std::to_string(processId()));
    const std::filesystem::path directory = root / "user/contents/storage";
    EvtSrv::EventPortManager manager;
    CMA::RecordingBridge bridge;
    std::optional<StationServer> server;
    std::optional<CMA::Assistant> assistant;
    std::optional<Browser> browser;
    std::optional<CMA::ClientInterface> client;
};

// Loads everything, then songs and patterns alone, compares each stored content with a direct
// conversion, and finally asks for the models by way of the client.
TEST_P(OlderInstruments, BringAllTheirContentsToTheStoreAndTheAssistant) {
    const auto instrument = GetParam();
    const auto contents = makeContents();
    const auto project = open(contents);
    EXPECT_EQ(browser->load(project, LoadType_All), ContRes_Success);
    EXPECT_EQ(browser->load(project, LoadType_SongsAndPatterns),
              instrument == BrevandiRack ? ContRes_DoNothing : ContRes_Success);

    // What was converted in between leaves no traces.
    ContentConverter converter(false);
    for (auto content = contents.rbegin(); content != contents.rend(); ++content) {
        Data old, now;
        old.write(content->record.data(), static_cast<std::uint32_t>(content->record.size()));
        ASSERT_EQ(converter.convert(instrument, _ContType(content->type), old, now), ContRes_Success);
        // Compared inside of EXPECT_TRUE so that a failure names the kind and doesn't print the
        // bytes.
        EXPECT_TRUE(stored(content->type, content->number) == textOf(now)) << content->kind;
    }

    client->ask(CMA::ReflectVoice{0x3F0805, {0}, true});
    EXPECT_EQ(assistant->getVoiceModel(0)->common.name.getString(), "Normal");
    if (instrument == BrevandiRack) return;
    EXPECT_EQ(assistant->getSystemModel()->system.param8.value(CMA::SystemParam8::MasterVolume), volume);
    client->ask(CMA::ReflectMulti{ContType_Multi, multi, true});
    EXPECT_EQ(assistant->getMultiModel()->common.name.getString(), "Multi");
    assistant->changeState(StmcSrv::StateTyp_GeneralPerformance, StmcSrv::StateTyp_GeneralMain);
    client->ask(CMA::ReflectPerf{0x3F, 0x40, performance});
    // Performances are shown in the multi model. Old names have ten characters, so the eleventh of
    // "Performance" is lost, while later files keep it.
    EXPECT_EQ(assistant->getMultiModel()->common.name.getString(), isLater() ? "Performance" : "Performanc");
    assistant->changeStateMaster(StmcSrv::StateTyp_MasterOn, 0);
    client->ask(CMA::ReflectMaster{master});
    EXPECT_EQ(assistant->getMasterModel()->common.name.getString(), "Master");
}

// A good file is loaded first, so that there is a stored voice that the bad one could replace.
TEST_P(OlderInstruments, ReplaceNothingWhenOneOfTheirContentsIsBad) {
    auto contents = makeContents();
    EXPECT_EQ(browser->load(open(contents), LoadType_All), ContRes_Success);
    const auto before = stored(ContType_Voice, 0x3F0805);
    auto& bad = contents.front().record;
    // The first content is the multi, or the voice itself for the rack. Half of it is too short to
    // be converted.
    bad.resize(bad.size() / 2);
    // Makes the voice differ from the stored one, or its replacement would go unseen. Old voices
    // become "Norm!l"; later ones have a length of 4 bytes in front, so theirs is "!ormal".
    std::ranges::find(contents, 0x3F0805u, &Content::number)->record[4] = '!'; // in the name
    EXPECT_NE(browser->load(open(contents), LoadType_All), ContRes_Success);
    EXPECT_TRUE(stored(ContType_Voice, 0x3F0805) == before);
}

INSTANTIATE_TEST_SUITE_P(From, OlderInstruments,
                         testing::Values(Calvenne, LorvanTovren, Drayk, Brevandi, BrevandiRack));

} // namespace

} // namespace ContSrv
