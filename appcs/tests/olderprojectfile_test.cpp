/*
 * Tests the readers of both older file forms directly, without a storage or a client. Each test
 * fills a Contents, has OlderFiles turn it into bytes and opens these with open(), which puts a
 * new reader into the fixture's calvenne or brevandi. The tests then list, extract, check or load
 * contents and compare numbers, names and result codes. Bad input is covered by single changed
 * words with an exact result, by files cut short, by chunks that overlap, and by random damage
 * after which the readers only have to come to an end.
 */
#include "appcs/brevandiprojectfile.h"
#include "appcs/calvenneprojectfile.h"
#include "appcs/stationserver.h"
#include "appcs/tests/olderfiles.h"
#include "contsrv/file.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <optional>
#include <random>

namespace ContSrv {

namespace {

using OlderFiles::Contents;
using OlderFiles::Record;
using testing::ElementsAre;
using testing::Pair;

// Shares one server between the readers of a test. The bytes are a member because readers are
// given their address and are used after open() has returned.
class OlderProjectFiles : public testing::Test {
protected:
    OlderProjectFiles() {
        const std::lock_guard lock(manager);
        server.emplace(&manager,
                       Capacities{.multis = 32,
                                  .masters = 8,
                                  .performances = 8,
                                  .normalVoices = 512,
                                  .drumVoices = 32,
                                  .mixingVoices = 256},
                       "/OlderTest/Preset", "/OlderTest/User", true, ClavierType_76);
    }
    ~OlderProjectFiles() override {
        // Stopped before the lock is taken, and destroyed under it, as it was made under it.
        server->stop();
        const std::lock_guard lock(manager);
        server.reset();
        File::remove("/OlderTest/*");
    }

    template <typename Reader>
    std::uint32_t open(std::optional<Reader>& file, const Record& record) {
        // The former reader has to go before the bytes it was given are cleared.
        file.reset();
        bytes.clear();
        bytes.write(record.data(), static_cast<std::uint32_t>(record.size()));
        // Not a success from the start, so a reader that sets no result fails the test.
        std::uint32_t result = ContRes_Void;
        file.emplace(&bytes, &*server, 1, result);
        return result;
    }
    // Opens the contents as a Calvenne file; without a model it is one of the Drayk.
    std::uint32_t open(const Contents& contents, std::string_view model = OlderFiles::Drayk) {
        return open(calvenne, OlderFiles::calvenneFile(contents, model));
    }

    // Gives number and name of each entry in the reader's order, which the tests compare too.
    static std::vector<std::pair<std::uint32_t, std::string>> list(ProjectFile& file, _ContType type) {
        std::vector<ProjectFile::EntryElement> entries;
        EXPECT_EQ(file.getEntryList(entries, type, ContentNumber_All), ContRes_Success);
        std::vector<std::pair<std::uint32_t, std::string>> names;
        for (const auto& entry : entries) names.emplace_back(entry.contentNumber, entry.contentName);
        return names;
    }

    EvtSrv::EventPortManager manager;
    std::optional<StationServer> server;
    Data bytes;
    std::optional<CalvenneProjectFile> calvenne;
    std::optional<BrevandiProjectFile> brevandi;
};

TEST_F(OlderProjectFiles, ListAllVoicesByBankAndCategory) {
    auto pad = OlderFiles::draykVoice("");
    // The category. These two bytes lead to 241, where the 1 and 0 that other voices have lead to
    // 5.
    pad.put(12, {4, 3});
    // 128 numbers of two bytes, all 0xFFFF except for that of voice 5. Only this one is expected
    // in the list.
    Record waves(256, 0xFF);
    waves.put(2 * 5, {0, 8});
    Contents contents;
    // The second voice has no data and must not be listed. In the first, slash and colon become
    // underscores and the spaces at the end go, as the expected "Pad_1_2" shows.
    contents.add("NVC", "Pad/1:2  ", 5, pad).add("NVC", "never edited", 6);
    contents.add("NVC", "Second", 0x90007, OlderFiles::draykVoice(""));
    contents.add("DVC", "Kit", 3, OlderFiles::drumVoice(""));
    contents.add("MXV", "Mix", 0x1000085, OlderFiles::draykVoice(""));
    // Bank 2 and voice 5 give 0x3F8205, and wave 8 is named "Waveform 0009", counted from one. The
    // unknown kind must neither show up nor make the file bad.
    contents.add("PST", "", 2, waves).add("XYZ", "unknown", 1, {1});
    ASSERT_EQ(open(contents), ContRes_Success);
    EXPECT_THAT(list(*calvenne, ContType_Voice),
                ElementsAre(Pair(0x3F0805, "241:Pad_1_2"), Pair(0x3F0907, "5:Second"),
                            Pair(0x3F2803, "5:Kit"), Pair(0x3FC085, "5:Mix"),
                            Pair(0x3F8205, "272:Waveform 0009")));
}

TEST_F(OlderProjectFiles, GiveVoicesInTheFormOfThisInstrument) {
    Contents contents;
    // The reference leads to the first mixing voice, by its data id and its place among those of
    // its kind. It is the one related file that is expected below.
    contents.add("NVC", "A", 5, OlderFiles::calvenneVoice("A"), {{"MXV", Contents::FirstId, 0}});
    contents.add("DVC", "B", 3, OlderFiles::drumVoice("B"));
    contents.add("MXV", "C", 5, OlderFiles::calvenneVoice("C"));
    ASSERT_EQ(open(contents, OlderFiles::Calvenne), ContRes_Success);
    for (const std::uint32_t number : {0x3F0805, 0x3F2803, 0x3F8085}) {
        Data voice;
        EXPECT_EQ(calvenne->extractVoiceEntry(voice, number), ContRes_Success);
        // An old normal voice has 948 bytes, so more than 1000 shows that it was converted.
        EXPECT_GT(voice.getSize(), 1000);
    }
    Data voice;
    // A number that isn't in the file is nothing to do, not an error.
    EXPECT_EQ(calvenne->extractVoiceEntry(voice, 0x3F0806), ContRes_DoNothing);
    EXPECT_EQ(calvenne->saveContentData(ContType_Voice, {}), ContRes_WriteError);
    // An unknown model is accepted on opening and refused only when a voice has to be converted.
    ASSERT_EQ(open(contents, "Q0101"), ContRes_Success);
    EXPECT_EQ(calvenne->extractVoiceEntry(voice, 0x3F0805), ContRes_BadFileFormat)
        << "older than any we know";
    ASSERT_EQ(open(contents, OlderFiles::Calvenne), ContRes_Success);

    ASSERT_EQ(calvenne->checkData(), ContRes_Success);
    std::vector<ProjectFile::EntryElement> voices;
    // The range covers normal and drum voices and leaves out the mixing voice at 0x3F8085, which
    // is loaded on its own below.
    calvenne->getEntryList(voices, ContType_Voice, 0x3F0800, 0x3F2FFF);
    ASSERT_EQ(voices.size(), 2);
    EXPECT_EQ(voices[0].relatedFiles.size(), 1);
    ASSERT_EQ(calvenne->loadVoiceData(voices, {}), ContRes_Success);
    voices.clear();
    calvenne->getEntryList(voices, ContType_OldMixingVoice, ContentNumber_All);
    ASSERT_EQ(calvenne->loadContentData(ContType_OldMixingVoice, voices), ContRes_Success);
    std::vector<_ContentInfo> stored;
    server->getContentInfoList(ContType_Voice, stored);
    // Voice C is both loaded itself and referenced by A, and yet must be stored just once.
    for (const auto* name : {"5:A", "5:B", "5:C"})
        EXPECT_EQ(std::ranges::count(stored, name, &_ContentInfo::contentName), 1) << name;
}

TEST_F(OlderProjectFiles, AreConvertedBeforeTheFirstContentIsLoaded) {
    Contents contents;
    contents.add("NVC", "Good", 0, OlderFiles::draykVoice("Good"));
    // 500 bytes are too few for a voice of 956. The file still opens, as the contents of voices
    // are looked at only by checkData() and on loading.
    contents.add("NVC", "Cut", 1, Record(500));
    ASSERT_EQ(open(contents), ContRes_Success);
    EXPECT_EQ(calvenne->checkData(), ContRes_BadFileFormat);
    std::vector<ProjectFile::EntryElement> voices;
    calvenne->getEntryList(voices, ContType_Voice, ContentNumber_All);
    EXPECT_EQ(calvenne->loadVoiceData(voices, {}), ContRes_BadFileFormat);
    std::vector<_ContentInfo> stored;
    server->getContentInfoList(ContType_Voice, stored);
    // The good voice stands before the bad one, so it would be stored if loading converted one
    // voice at a time.
    EXPECT_EQ(std::ranges::count(stored, "5:Good", &_ContentInfo::contentName), 0);
}

TEST_F(OlderProjectFiles, HaveArpeggiosAndTemplatesInChunksOfTheirOwnForm) {
    constexpr std::uint32_t memory = 0x8C6E1A48, first = 256 * 20;
    Record arpeggios(60 + first + 400);
    // Writes up to five pointers into a slot of 20 bytes; exchange gives the offset to write at
    // and moves it on by 4.
    const auto slot = [&](int number, std::initializer_list<std::uint32_t> pointers) {
        std::size_t offset = 60 + 20 * static_cast<std::size_t>(number);
        for (const auto pointer : pointers) arpeggios.put32(std::exchange(offset, offset + 4), pointer);
    };
    const auto data = memory + first;
    // Only slot 7 has both a part and a header, the fifth pointer, and is listed. Slot 8 has no
    // header and slot 9 no part.
    slot(7, {data, 0, data + 100, 0, data + 300});
    slot(8, {data, 0, data + 100, 0, 0});
    slot(9, {0, 0, 0, 0, data + 300});
    // The header is 300 bytes behind the first part. Its name begins at its fourth byte, and the
    // 20 in front leads to category 303.
    arpeggios.put(60 + first + 300, {20}).text(60 + first + 303, "Arp Test");

    constexpr std::uint32_t size = 3095, templateSize = 1507;
    // The settings are followed by room for 32 templates of 1507 bytes. As the identifier is not
    // included, the data offset of 64 means byte 60 here.
    Record system(28 + 32 + size + 32 * templateSize);
    system.put32(28, Contents::FirstId).put32(36, 64);
    system.text(64 + templateSize * 31, "Template").put(60 + size + templateSize * 31, {'T'});

    Contents contents;
    // The data given to add() is dropped for that of setData(), and the arpeggio is listed by the
    // name in its header, not by that of the entry.
    contents.add("ARP", "not used", 0, {1}).setData("ARP", arpeggios);
    contents.add("SYS", "System", 0, {1}).setData("SYS", system);
    ASSERT_EQ(open(contents, OlderFiles::Calvenne), ContRes_Success);
    EXPECT_THAT(list(*calvenne, ContType_Arpeggio), ElementsAre(Pair(7, "303:Arp Test")));
    const auto multis = list(*calvenne, ContType_Multi);
    ASSERT_EQ(multis.size(), 32);
    EXPECT_THAT(multis.back(), Pair(31, "Template"));
    ASSERT_EQ(open(contents), ContRes_Success);
    EXPECT_THAT(list(*calvenne, ContType_Multi), ElementsAre()) << "the Drayk has no templates";

    slot(7, {data, 0, data + 400, 0, data + 300});
    contents.setData("ARP", arpeggios);
    EXPECT_EQ(open(contents), ContRes_BadFileFormat) << "a part would end before it begins";
    // Fills every slot, also those that were empty or incomplete before.
    for (int number = 0; number < 256; ++number) slot(number, {data, 0, 0, 0, data + 300});
    contents.setData("ARP", arpeggios);
    EXPECT_EQ(open(contents, OlderFiles::Calvenne), ContRes_BadFileFormat) << "all of them share one part";
}

TEST_F(OlderProjectFiles, AreRefusedWhenTheyAreBad) {
    Contents contents;
    contents.add("NVC", "Voice", 0, OlderFiles::draykVoice("Voice"));
    contents.add("PST", "", 0, Record(256)).add("PMT", "", 0, Record(2000));
    const auto good = OlderFiles::calvenneFile(contents);
    ASSERT_EQ(open(calvenne, good), ContRes_Success);
    // Reads the offset of a chunk from its slot, the lower two bytes being enough for a file below
    // 65536 bytes. Even slots are entry chunks and odd ones data chunks: 0 and 1 for NVC, 2 and 3
    // for PST, 4 and 5 for PMT.
    const auto chunk = [&](std::size_t slot) {
        return std::size_t{good[132 + 8 * slot + 2]} << 8 | good[132 + 8 * slot + 3];
    };
    // Each case replaces one word of the good file. 576 is where the data chunk of the voices
    // begins, so the slot for entries leads to a wrong identifier. In entry chunks, 48 is the
    // number and 52 the data size of the first content; in data chunks, 32 is its data id and 36
    // its number of references.
    const struct {
        const char* what;
        std::size_t offset;
        std::uint32_t value, result;
    } cases[] = {
        {"model", 0, 0, ContRes_BadFileFormat},
        {"magic", 48, 0, ContRes_BadFileFormat},
        {"chunk outside of the file", 132, 0xFFFFFFF0, ContRes_SeekError},
        {"chunk of another kind", 132, 512 + 64, ContRes_BadFileFormat},
        {"chunk smaller than its header", chunk(0) + 4, 31, ContRes_BadFileFormat},
        {"chunk beyond the end", chunk(0) + 4, 0x7FFFFFFF, ContRes_ReadError},
        {"data of another content", chunk(1) + 32, 7, ContRes_BadFileFormat},
        {"more references than data", chunk(1) + 36, 0xFFFFFFFF, ContRes_SeekError},
        {"bank that there isn't", chunk(2) + 48, 64, ContRes_BadFileFormat},
        {"mixing smaller than its prefix", chunk(4) + 52, 183, ContRes_BadFileFormat},
    };
    for (const auto& [what, offset, value, result] : cases) {
        auto bad = good;
        EXPECT_EQ(open(calvenne, bad.put32(offset, value)), result) << what;
    }
    // The cuts fall before the model, inside the "VSFC" at 48, among the slots, in the header of
    // the first chunk at 512 and in that of the second at 576.
    for (const std::size_t length : {0, 4, 51, 300, 520, 600}) {
        auto cut = good;
        cut.resize(length);
        EXPECT_NE(open(calvenne, cut), ContRes_Success) << length;
    }
    // Bank 0 is there already, from the contents of the good file.
    EXPECT_EQ(open(contents.add("PST", "", 0, Record(256))), ContRes_BadFileFormat) << "a bank twice";

    // Kinds whose chunks begin inside of that of the voices.
    constexpr std::size_t entrySum = 30, size = 32, entries = 512 + size,
                          data = entries + size * (entrySum + 1);
    Contents voices;
    for (std::uint32_t i = 0; i < entrySum; ++i) voices.add("NVC", "", i);
    auto nested = OlderFiles::calvenneFile(voices);
    // The first free slot, as the voices take those at 128 and 136.
    std::size_t slot = 144, place = 0;
    for (const std::string kind : {"MLT", "MST", "PFM"}) {
        // Turns an entry of the voices into the header of another chunk that runs to the end of
        // the same entries. MLT thus claims 960 bytes, MST 928 and PFM 896, and the same entries
        // would be read again for each kind.
        nested.text(entries + place, 'E' + kind).put32(entries + place + 4, size * entrySum - place);
        nested.text(data + place, 'D' + kind);
        nested.text(slot, 'E' + kind).put32(slot + 4, entries + place);
        nested.text(slot + 8, 'D' + kind).put32(slot + 12, data + place);
        slot += 16;
        place += size;
    }
    EXPECT_EQ(open(calvenne, nested), ContRes_BadFileFormat);
}

TEST_F(OlderProjectFiles, OfTheBrevandiHaveOtherCategories) {
    Contents contents;
    // Of two codes the second counts, and a name without a code gets 0. 300 becomes 316 and 272
    // becomes 288, both 16 higher, while 271 and the smaller ones stay.
    const char* names[] = {"17:A", "300:B", "260:3:C", "No code", "272:300:D"};
    std::uint32_t number = 0x3F0800;
    for (const auto* name : names)
        contents.add("VCE", name, number++, OlderFiles::BrevandiVoice(name).write());
    // Unlike in a Calvenne file, a voice without data is listed here, and extracting it succeeds
    // with no bytes. The voice at 0x3F8080 has no data either, but is left out of the list.
    contents.add("VCE", "1:Never edited", 0x3F0880).add("VCE", "1:Sequencer", 0x3F8080);
    contents.add("ARP", "271:A", 0, {1}).add("ARP", "272:B", 1, {1});
    // The same contents have to give the same lists in all three versions.
    for (const auto version : {OlderFiles::Brevandi100, OlderFiles::Brevandi110, OlderFiles::BrevandiRack}) {
        ASSERT_EQ(open(brevandi, OlderFiles::brevandiFile(contents, version)), ContRes_Success);
        EXPECT_TRUE(brevandi->isOlder());
        EXPECT_THAT(list(*brevandi, ContType_Voice),
                    ElementsAre(Pair(0x3F0800, "17:A"), Pair(0x3F0801, "316:B"), Pair(0x3F0802, "3:C"),
                                Pair(0x3F0803, "0:No code"), Pair(0x3F0804, "316:D"),
                                Pair(0x3F0880, "1:Never edited")));
        EXPECT_THAT(list(*brevandi, ContType_Arpeggio), ElementsAre(Pair(0, "271:A"), Pair(1, "288:B")));
        Data voice, initial;
        EXPECT_EQ(brevandi->extractVoiceEntry(voice, 0x3F0800), ContRes_Success);
        EXPECT_GT(voice.getSize(), 1000);
        EXPECT_EQ(brevandi->extractVoiceEntry(initial, 0x3F0880), ContRes_Success);
        EXPECT_EQ(initial.getSize(), 0);
    }
}

TEST_F(OlderProjectFiles, AreFoundByTheirExtension) {
    Contents contents;
    contents.add("NVC", "Voice", 0, OlderFiles::draykVoice("Voice"));
    const auto calvenneBytes = OlderFiles::calvenneFile(contents);
    // No contents at all: a head of 64 bytes without slots is still a good file.
    const auto brevandiBytes = OlderFiles::brevandiFile({});
    // Extensions count in either case, but bytes of the other form are refused, as are a file that
    // was never written, opening for writing and an extension that isn't known.
    const struct {
        const char* path;
        const Record* bytes;
        std::uint32_t openMode;
        bool opens;
    } cases[] = {
        {"/OlderTest/a.r7v", &calvenneBytes, OpenMode_Read, true},
        {"/OlderTest/a.K1E", &brevandiBytes, OpenMode_Read, true},
        {"/OlderTest/a.K0A", &calvenneBytes, OpenMode_Read, false},
        {"/OlderTest/b.L7A", nullptr, OpenMode_Read, false},
        {"/OlderTest/a.R7V", &calvenneBytes, OpenMode_Write, false},
        {"/OlderTest/a.txt", &calvenneBytes, OpenMode_Read, false},
    };
    for (const auto& [path, file, openMode, opens] : cases) {
        if (file) File::setFile(path, file->data(), static_cast<std::uint32_t>(file->size()));
        // The result has to agree with the pointer: success with a project, and something else
        // with null.
        std::uint32_t result = ContRes_Void;
        EXPECT_EQ(server->createProjectFile(path, openMode, 1, result) != nullptr, opens) << path;
        EXPECT_EQ(result == ContRes_Success, opens) << path;
    }
}

// Whatever stands in a file, it is read to an end. SONORAK_MUTATIONS asks for more than a few.
TEST_F(OlderProjectFiles, SurviveAnyDamage) {
    const char* wanted = std::getenv("SONORAK_MUTATIONS");
    const int sum = wanted ? std::atoi(wanted) : 1000;
    Contents old;
    // One reference leads to the second voice, whose id is 101, and one to a kind that has no
    // chunk.
    old.add("NVC", "A", 0, OlderFiles::draykVoice("A"), {{"NVC", Contents::FirstId + 1, 0}, {"WFM", 1, 1}});
    old.add("NVC", "B", 0x90001, OlderFiles::calvenneVoice("B"))
        .add("DVC", "C", 0, OlderFiles::drumVoice("C"));
    old.add("PST", "", 3, Record(256)).add("PMT", "", 0, Record(2000)).add("MLT", "M", 0, Record(1500));
    Record arpeggios(60 + 256 * 20 + 100);
    // Three slots share one part of 20 bytes and the header behind it, which is few enough to be
    // accepted as undamaged.
    for (const int slot : {0, 9, 200})
        arpeggios.put32(60 + 20 * slot, 0x8C6E1A48 + 5120).put32(60 + 20 * slot + 16, 0x8C6E1A48 + 5140);
    old.add("ARP", "", 0, {1}).setData("ARP", arpeggios);
    Contents later;
    later.add("VCE", "1:A", 0x3F0800, OlderFiles::BrevandiVoice("A").write());
    later.add("VCE", "1:K", 0x3F2800, OlderFiles::BrevandiVoice("K", 73).write())
        .add("ARP", "1:B", 0, {1, 2});
    // The first two are for the Calvenne reader and the last two for that of the Brevandi; the
    // choice at the end of the loop relies on this order.
    const Record files[] = {
        OlderFiles::calvenneFile(old), OlderFiles::calvenneFile(old, OlderFiles::Calvenne),
        OlderFiles::brevandiFile(later), OlderFiles::brevandiFile(later, OlderFiles::BrevandiRack)};

    // A fixed seed, so each run makes the same damage and a failure can be repeated.
    std::mt19937 random(1);
    const auto below = [&](std::size_t limit) { return random() % limit; };
    // Values at which checks of sizes tend to break: around the 32 bytes of a header, at the limit
    // of signed numbers, and so near to the top that adding 32 wraps around to 0 or more.
    constexpr std::uint32_t telling[] = {0, 1, 31, 32, 0x7FFFFFFF, 0x80000000, 0xFFFFFFE0, 0xFFFFFFFF};
    for (int i = 0; i < sum; ++i) {
        const auto kind = below(std::size(files));
        auto file = files[kind];
        // Most of what decides about a file stands in front, and in whole numbers.
        const auto reach = below(2) ? std::size_t{1200} : file.size();
        for (auto changes = 1 + below(4); changes > 0; --changes) {
            // Leaves at least 4 bytes behind the place, so that a whole number fits. Rounding down
            // to a multiple of 4 below only adds room.
            const auto place = below(std::min(reach, file.size()) - 4);
            switch (below(3)) {
            case 0:
                file[place] = static_cast<std::uint8_t>(random());
                break;
            case 1:
                file.put32(place & ~std::size_t{3}, telling[below(std::size(telling))]);
                break;
            default:
                // A number below the file's size makes an offset that leads to somewhere inside,
                // which gets further than one that is refused at once.
                file.put32(place & ~std::size_t{3}, static_cast<std::uint32_t>(below(file.size())));
            }
        }
        // Comes after the changes, which need a file of more than 4 bytes, while this may leave
        // none.
        if (below(8) == 0) file.resize(below(file.size()));
        const auto read = [&](auto& project) {
            // Being refused is fine. A file that is still accepted goes through the other calls,
            // whose results don't matter as long as they return.
            if (open(project, file) != ContRes_Success) return;
            project->hasWholeVoices();
            project->checkData();
            std::vector<ProjectFile::EntryElement> voices;
            project->getEntryList(voices, ContType_Voice, ContentNumber_All);
            // Keeps small files from listing without limit: an entry takes 32 bytes of the file,
            // and only banks, of 128 voices each, list more than they have entries for. A failure
            // leaves just the lambda, so the loop goes on.
            ASSERT_LE(voices.size(), 2 * 64 * 128 + file.size() / 32);
        };
        kind < 2 ? read(calvenne) : read(brevandi);
    }
}

} // namespace

} // namespace ContSrv
