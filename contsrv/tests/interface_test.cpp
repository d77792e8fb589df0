/*
 * Tests the catalogue that a server shares with its clients: how contents are named and numbered,
 * which slot they get, and what is counted, measured or reset. The cases call the server directly,
 * and where they need entries they add them first. Many expected numbers follow from two things,
 * the layout of the content numbers and the capacities of the test editor, so a change to either
 * shows up here. The last case replaces the server while a client stays, to see who keeps which
 * catalogue.
 */
#include "contsrv/configuration.h"
#include "contsrv/tests/editorinstance.h"
#include "platform/environment.h"

#include <filesystem>
#include <fstream>

namespace {

using namespace ContSrv;
using ModelSrv::ModelPartId_Void;

class Catalogue : public testing::Test {
protected:
    // Adds an entry and returns its slot. Success and a valid slot must go together, which is
    // checked here, so the cases need to compare only the slot.
    std::uint16_t add(_ContType type, std::uint32_t number, const char* name = "Name") {
        _ContentInfo info{number, name, {}, 0, {}};
        std::uint32_t result;
        const auto slot = server.addContentInformation(type, info, result);
        EXPECT_EQ(result == ContRes_Success, slot != ModelPartId_Void);
        return slot;
    }

    EditorInstance editor{"/CatalogueTest"};
    // Declared after editor because it refers to the server made there. The case that replaces the
    // server goes through editor.server afterwards.
    Server& server = *editor.server;
};

TEST_F(Catalogue, NamesDataFilesAsTheyAreStored) {
    // The number is padded to the width of its type, six hexadecimal digits for voices and three
    // or four decimal ones for others, but never cut: song mixing 1234 keeps all four digits. A
    // temporary name has the highest number of that width instead. The system file has no number.
    const struct {
        _ContType type;
        std::uint32_t number;
        const char* name;
        const char* temporary;
    } cases[] = {
        {ContType_Voice, 0x3F2805, "3F2805-Voice.vce", "FFFFFF-Voice.vce"},
        {ContType_Multi, 7, "007-Template.mlt", "999-Template.mlt"},
        {ContType_Waveform, 12, "0012-Waveform.wfm", "9999-Waveform.wfm"},
        {ContType_WaveImage, 12, "0012-Waveform.wim", "9999-Waveform.wim"},
        {ContType_PatternChain, 3, "003-Pattern.pch", "999-Pattern.pch"},
        {ContType_SongMixing, 1234, "1234-Song.smt", "999-Song.smt"},
        {ContType_System, 3, "system.sys", "tmp_system.sys"},
        {ContType_PresetWaveform, 3, "-", "-"},
        {ContType_InitTemplate, 3, "-", "-"},
        {ContType_BypassModel, 3, "-", "-"},
    };
    for (const auto& c : cases) {
        // The dash stays when a type has no file of its own, and the result must then be
        // DoNothing.
        std::string name = "-";
        std::string temporary = "-";
        const auto result = server.createDataFilename(c.type, c.number, name);
        server.createTemporaryFilename(c.type, temporary);
        EXPECT_EQ(name, c.name);
        EXPECT_EQ(temporary, c.temporary);
        EXPECT_EQ(result, name == "-" ? ContRes_DoNothing : ContRes_Success);
    }
}

TEST_F(Catalogue, ReadsNumbersFromFileNames) {
    // A voice needs six hexadecimal digits, so a shorter name or a dash among them gives Void. A
    // song name without digits counts as number 0, while types without numbered files give Void
    // even for "007".
    const struct {
        _ContType type;
        const char* name;
        std::uint32_t number;
    } cases[] = {
        {ContType_Voice, "3F2805-Voice.vce", 0x3F2805}, {ContType_Voice, "3F28", ContentNumber_Void},
        {ContType_Voice, "", ContentNumber_Void},       {ContType_Voice, "3F28-5-Voice", ContentNumber_Void},
        {ContType_Waveform, "0007-Waveform.wfm", 7},    {ContType_Song, "Song.sng", 0},
        {ContType_System, "007", ContentNumber_Void},   {ContType_PresetTemplate, "007", ContentNumber_Void},
    };
    for (const auto& c : cases)
        EXPECT_EQ(server.getContentNumberFromFilename(c.type, c.name), c.number) << c.name;
}

TEST_F(Catalogue, NumbersTheVoicesOfMultisSongsAndPatterns) {
    // The number is 0x3F8000 + 0x100 * 2 + 0x80 + 1, as part 17 wraps round at 16 to part 1.
    // Patterns start at 0x3FC000 instead, and sample voices leave out the 0x80.
    EXPECT_EQ(server.getMixingVoiceNumber(ContType_Multi, 2, 17), 0x3F8281);
    EXPECT_EQ(server.getMixingVoiceNumber(ContType_Pattern, 1, 2), 0x3FC182);
    EXPECT_EQ(server.getSampleVoiceNumber(ContType_Song, 2, 5), 0x3F8205);
    EXPECT_EQ(server.getSampleVoiceNumber(ContType_Multi, 2, 5), ContentNumber_Void);
    // With room for three songs the last one is number 2.
    EXPECT_EQ(server.getMixingVoiceNumber(ContType_Song, 3, 0), ContentNumber_Void);

    using Range = std::pair<std::uint32_t, std::uint32_t>;
    // A bank constant selects a whole bank: user banks lie 0x100 apart with 0x80 voices each, and
    // the drum bank has 0x20. A plain voice number is a range of one. The sequencer range covers
    // songs and patterns together, whatever number is given.
    const struct {
        Interface::_VoiceType type;
        std::uint32_t n;
        Range range;
    } cases[] = {
        {Interface::VoiceType_UserBank, ContentNumber_Bank3, {0x3F0A00, 0x3F0A7F}},
        {Interface::VoiceType_UserBank, ContentNumber_BankDrum, {0x3F2800, 0x3F281F}},
        {Interface::VoiceType_UserBank, 0x3F0805, {0x3F0805, 0x3F0805}},
        {Interface::VoiceType_Song, ContentNumber_All, {0x3F8000, 0x3FBFFF}},
        {Interface::VoiceType_Pattern, 2, {0x3FC200, 0x3FC2FF}},
        {Interface::VoiceType_Sequencer, 5, {0x3F8000, 0x3FFFFF}},
        {Interface::VoiceType_Multi, ContentNumber_All, {0x3F8000, 0x3FFFFF}},
        {Interface::VoiceType_PresetMulti, 129, {0x438100, 0x4381FF}},
        {Interface::VoiceType_Single, ContentNumber_All, {0x3F0800, 0x3FFFFF}},
    };
    for (const auto& c : cases) {
        Range range;
        Interface::getVoiceContentNumberLimit(c.type, c.n, range.first, range.second);
        EXPECT_EQ(range, c.range) << c.type;
    }
    Range performances;
    Interface::getPerformanceContentNumberLimit(ContentNumber_Bank4, performances.first, performances.second);
    // Banks of 128: the fourth runs from 3 * 128 to 4 * 128 - 1.
    EXPECT_EQ(performances, Range(384, 511));
}

TEST_F(Catalogue, AliasNumbersMeanTheVoicesOfTheCurrentOwner) {
    // The part in the low byte is kept and the rest is replaced by the current owner: with multi
    // 2, part 3 becomes 0x3F8283 or 0x3F8203.
    const struct {
        std::uint32_t (Interface::*choose)(std::uint32_t);
        std::uint32_t n;
        std::uint32_t mixing;
        std::uint32_t sample;
    } cases[] = {
        {&Interface::setCurrentMultiNumber, 2, 0x3F8283, 0x3F8203},
        {&Interface::setCurrentPatternNumber, 1, 0x3FC183, 0x3FC103},
        {&Interface::setCurrentPresetSongNumber, 1, 0x408183, 0x408103},
        {&Interface::setCurrentInitialMultiNumber, 1, 0x418183, 0x418103},
        {&Interface::setCurrentPresetMultiNumber, 130, 0x438283, 0x438203},
    };
    // The cases run on one server without a reset, so the owner set last must win over those set
    // before it. A number that is no alias comes back unchanged.
    for (const auto& c : cases) {
        (server.*c.choose)(c.n);
        EXPECT_EQ(server.getVoiceContentNumber(0x3F3C03), c.mixing);
        EXPECT_EQ(server.getVoiceContentNumber(0x3F3203), c.sample);
        EXPECT_EQ(server.getVoiceContentNumber(0x3F0803), 0x3F0803);
    }
}

// The slots are those of EditorInstance::capacities: 4 normal, 2 drum, 8 mixing and 4 sample voices.
TEST_F(Catalogue, GivesANewContentItsSlot) {
    EXPECT_EQ(add(ContType_Multi, 0), 0);
    EXPECT_EQ(add(ContType_Multi, 1), 1);
    _ContentInfo info{ContentNumber_Unused, "Third", {}, 0, {}};
    std::uint32_t result;
    // Unused asks for the first free number. Slots 0 and 1 are taken, so it is 2, and the number
    // and the file name are filled into the info that was passed in.
    EXPECT_EQ(server.addContentInformation(ContType_Multi, info, result), 2);
    EXPECT_EQ(info.contentNumber, 2);
    EXPECT_EQ(info.fileName, "002-Template.mlt");
    // Waveforms are given numbers from 1 on, even while slot 0 has not been added.
    EXPECT_EQ(add(ContType_Waveform, ContentNumber_Unused), 1);

    EXPECT_EQ(add(ContType_Voice, 0x3F0802), 2);
    // Drum voices follow the 4 normal ones, so drum voice 1 has slot 4 + 1.
    EXPECT_EQ(add(ContType_Voice, 0x3F2801), 5);
    // Mixing voices get their slots in order of arrival and not by number: 0x3F8180 comes first
    // and gets 6, the lower 0x3F8080 gets 7. Adding a voice again finds the slot it already has.
    EXPECT_EQ(add(ContType_Voice, 0x3F8180), 6);
    EXPECT_EQ(add(ContType_Voice, 0x3F8080), 7);
    EXPECT_EQ(add(ContType_Voice, 0x3F8180), 6);
    EXPECT_EQ(add(ContType_Voice, 0x3F8000), 14);
    EXPECT_EQ(server.getContentId(ContType_Voice, 0x3F8080), 7);
}

TEST_F(Catalogue, RefusesNumbersWithoutSlotAndKeepsWhatIsThere) {
    add(ContType_Arpeggio, 3, "Mine");
    // The low 16 bits are 3, so a number cut down to the width of a slot would overwrite "Mine".
    EXPECT_EQ(add(ContType_Arpeggio, 0x10003, "Other"), ModelPartId_Void);
    EXPECT_EQ(add(ContType_Arpeggio, ContentNumber_Void, "Other"), ModelPartId_Void);
    EXPECT_EQ(add(ContType_Waveform, ContentNumber_DummyWaveform), ModelPartId_Void);
    EXPECT_EQ(add(ContType_PresetSong, 0), ModelPartId_Void);
    for (const auto number : {ContentNumber_Unused, ContentNumber_Void})
        EXPECT_EQ(add(ContType_Voice, number), ModelPartId_Void);
    std::string name;
    server.getContentName(ContType_Arpeggio, 3, name);
    EXPECT_EQ(name, "Mine");

    // One of the four arpeggios is there already, so three more fill them. The eight mixing voices
    // below fill theirs in the same way, and the ninth is refused.
    for (std::uint32_t i = 0; i < 3; ++i) add(ContType_Arpeggio, ContentNumber_Unused);
    EXPECT_EQ(add(ContType_Arpeggio, ContentNumber_Unused), ModelPartId_Void);
    for (std::uint32_t i = 0; i < 8; ++i) add(ContType_Voice, 0x3F8080 + i);
    EXPECT_EQ(add(ContType_Voice, 0x3F8088), ModelPartId_Void);
}

TEST_F(Catalogue, ResetsVoicesWithANumberForGoodAndRemovesOthers) {
    add(ContType_Voice, 0x3F0801, "272:Lead");
    add(ContType_Voice, 0x3F8081, "272:Part");
    server.setContentFavoriteFlag(ContType_Voice, 1, ContFavoriteFlag_On);
    // Slot 6 holds the mixing voice, which can't be a favourite.
    EXPECT_EQ(server.setContentFavoriteFlag(ContType_Voice, 6, ContFavoriteFlag_On), ContRes_DoNothing);
    // Void as the slot stands for all voices. The qualified name calls the version of Interface,
    // even if Server has one of its own.
    EXPECT_EQ(server.Interface::removeContent(ContType_Voice, ModelPartId_Void, true), ContRes_Success);

    _ContentInfo info;
    // A normal voice has a slot fixed by its number, so it stays in the catalogue with its initial
    // name and without the favourite flag. A mixing voice only borrows its slot, which is empty
    // afterwards.
    EXPECT_EQ(server.getContentInformation(ContType_Voice, 1, info), ContRes_Success);
    EXPECT_EQ(info.contentNumber, 0x3F0801);
    EXPECT_EQ(info.contentName, "272:Initialized Voice");
    EXPECT_EQ(info.fileName, "3F0801-Voice.vce");
    EXPECT_EQ(info.favoriteFlag, 0);
    EXPECT_EQ(server.getContentInformation(ContType_Voice, 6, info), ContRes_EmptyContent);
    EXPECT_EQ(server.getContentId(ContType_Voice, 0x3F8081), ModelPartId_Void);
    EXPECT_EQ(server.getContentId(ContType_Voice, 0x3F0801), 1);
}

TEST_F(Catalogue, KeepsEachRelatedFileOnce) {
    auto& voice = *server.getContentNode(ContType_Voice, 0);
    // The lists are set one after another on the same node, so names left over from a longer list
    // would show up in the next one. The last list must clear them all.
    const std::vector<std::vector<std::string>> lists = {{"a", "a", "b"}, {"c"}, {"d", "e", "f"}, {}};
    const std::vector<std::vector<std::string>> kept = {{"a", "b"}, {"c"}, {"d", "e", "f"}, {}};
    for (std::size_t i = 0; i < lists.size(); ++i) {
        std::vector<std::string> names;
        EXPECT_EQ(server.setRelatedFiles(voice, lists[i]), ContRes_Success);
        server.getRelatedFiles(voice, names);
        EXPECT_EQ(names, kept[i]);
    }
}

TEST_F(Catalogue, CountsTheVoicesOfOneOwner) {
    // The first three are sample voices, of songs 1, 1 and 0, and the others are mixing voices of
    // songs 1 and 2 and of pattern 1.
    for (const auto number : {0x3F8100, 0x3F8101, 0x3F8000, 0x3F8180, 0x3F8280, 0x3FC180})
        add(ContType_Voice, static_cast<std::uint32_t>(number));
    std::uint32_t mixing;
    std::uint32_t sample;
    server.getSequencerVoiceSum(mixing, sample, 0x3F8280);
    EXPECT_EQ(std::pair(mixing, sample), std::pair(2u, 3u));
    server.getSequencerVoiceSum(mixing, sample, ContType_Song, 1);
    // Song 1 has the mixing voice 0x3F8180 and the sample voices 0x3F8100 and 0x3F8101.
    EXPECT_EQ(std::pair(mixing, sample), std::pair(1u, 2u));

    // The size of the vector tells how many numbers are wanted. They count within the song, where
    // 0 and 1 are taken.
    std::vector<std::uint32_t> free(1);
    EXPECT_EQ(server.getUnusedSampleVoiceNumber(ContType_Song, 1, free), ContRes_Success);
    EXPECT_EQ(free.front(), 2);
    free.resize(2);
    // Three of the four sample voice slots are used, by whichever song, so there is no room for
    // two more.
    EXPECT_EQ(server.getUnusedSampleVoiceNumber(ContType_Song, 1, free), ContRes_SampleVoiceFull);
}

TEST_F(Catalogue, CarriesPresetRecordsOfFullLength) {
    PresetContentsTable source(nullptr, nullptr, 1);
    PresetContentsTable target(nullptr, nullptr, 1);
    _PresetContentInfo record{0x3F0001, 1, {}, {}};
    // Fills the array to its last byte and leaves no terminator, so whoever reads the name has to
    // stop at the size of the array.
    std::fill(std::begin(record.contentName), std::end(record.contentName), 'n');
    std::strcpy(record.fileName, "two words.vce");
    _PresetContentInfo read{};

    EvtSrv::MemoryHolder holder;
    source.encode(holder, &record, ModelSrv::ModelPartIndex_All);
    EXPECT_EQ(holder.getSize(), 80);
    holder.rewind();
    target.decode(holder, &read, ModelSrv::ModelPartIndex_All);
    EXPECT_EQ(std::memcmp(&read, &record, sizeof read), 0);
    EXPECT_EQ(_ContentInfo(read).contentName, std::string(32, 'n'));

    std::ostringstream text;
    source.toString(text, &record, ModelSrv::ModelPartIndex_All);
    std::istringstream input(text.str());
    target.fromString(input, &read, ModelSrv::ModelPartIndex_All);
    // The text form keeps one place for a terminator. The record still holds the 32 letters
    // decoded before, so without that terminator the name would again be 32 long.
    EXPECT_EQ(_ContentInfo(read).contentName, std::string(31, 'n'));
    // The space must not end the name when it is read back from text.
    EXPECT_EQ(_ContentInfo(read).fileName, "two words.vce");
}

TEST_F(Catalogue, MeasuresFilesInBlocks) {
    // These are real files on disk, and the process id keeps test runs at the same time apart.
    const auto root = std::filesystem::temp_directory_path() / ("catalogue" + std::to_string(processId()));
    const auto write = [&](const char* name, std::size_t size) {
        std::filesystem::create_directories((root / name).parent_path());
        // The stream is a temporary that closes at the end of the statement, so the file has its
        // full size before it is measured.
        std::ofstream(root / name) << std::string(size, ' ');
    };
    write("song.cfg", 1);
    write("song/000-Song.sng", 513);
    write("song/000-Song.smt", 512);
    write("song/undo/000-Song.sng", 1);
    const auto directory = root.string() + "/";
    auto path = directory + "song/000-Song.sng";
    // The result counts blocks and not bytes: the file of 513 bytes is one block, as is the
    // configuration of a single byte. A directory itself counts as 0.
    EXPECT_EQ(server.getFileSize(path.c_str()), 1);
    EXPECT_EQ(server.getFileSize(directory.c_str()), 0);
    EXPECT_EQ(server.getFixedDataFileSize(ContType_Song, directory), 1);
    EXPECT_EQ(server.getContentSize(ContType_Song, path), 2);
    // One block for the configuration and three for the files below song, including the one under
    // undo.
    EXPECT_EQ(server.getContentsSize(ContType_Song, directory), 1 + 3);
    server.setStandAlone();
    // Standing alone, the server answers 0 although the files are still there.
    EXPECT_EQ(server.getContentsSize(ContType_Song, directory), 0);
    std::filesystem::remove_all(root);
}

TEST_F(Catalogue, IsSharedByTheClientsOfOneServer) {
    add(ContType_Multi, 1, "Before");
    EXPECT_EQ(editor.client->getModelRoot(), server.getModelRoot());
    editor.client->setContentName(ContType_Multi, 1, "After", false);
    std::string name;
    server.getContentName(ContType_Multi, 1, name);
    EXPECT_EQ(name, "After");

    // A client that stays keeps the catalogue, but the next server's clients get theirs.
    editor.server.reset();
    // The new root lies below that of the editor, so the editor's clean-up removes its files as
    // well.
    editor.server.emplace(&editor.manager, EditorInstance::capacities, "", "/CatalogueTest/next", true);
    Work next(&editor.manager, nullptr);
    EXPECT_EQ(next.getModelRoot(), editor.server->getModelRoot());
    EXPECT_NE(next.getModelRoot(), editor.client->getModelRoot());
    // The server that made this catalogue is gone, so the client must keep it alive by itself.
    editor.client->getContentName(ContType_Multi, 1, name);
    EXPECT_EQ(name, "After");
}

} // namespace
