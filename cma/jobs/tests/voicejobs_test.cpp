/*
 * Tests the life of a voice: selecting, editing, comparing, storing, recalling, trying out others
 * and initialising, both in voice mode and for a part of a multi or performance. Tests drive the
 * live models by requests and by writes to parameters, take a snapshot with edited() before the
 * step in question and compare it with one taken after. Much depends on ModeEditCompare of the
 * part, where 0 is unedited, 1 edited and 2 compared with the stored voice. Tests raise it to 1
 * themselves once the edits are made, and only from there go on to 2 or leave the voice.
 * "Initialized Voice" is the name found wherever a selected program has no stored voice of its
 * own.
 */
#include "cma/jobs/tests/jobtest.h"
#include "cma/jobs/transfers.h"
#include "cma/jobs/voiceinit.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/models/tests/livemodels.h"

#include <gmock/gmock.h>

#include <functional>

namespace CMA {

namespace {

// The first of the banks for normal voices that the user can write to. Stores to 0x0B still
// succeed, while 0x0C is refused.
constexpr Byte User1 = 0x08;
// Takes drum voices only; program 32 is refused.
constexpr Byte UserDrum = 0x28;
// Written from a part, with program 16 already out of range. In voice mode even program 0 of this
// bank is refused.
constexpr Byte MixingVoices = 0x3C;

class VoiceJobs : public JobTest {
protected:
    VoiceParameterModel& voice(std::uint16_t part) { return *assistant.getVoiceModel(part); }
    std::string name(std::uint16_t part) { return voice(part).common.name.getString(); }
    // Stores the voice of voice mode under another name.
    void store(const char* name, Byte lsb, Byte program) {
        voice(0).common.name.setString(name, false);
        EXPECT_EQ(request(EvtTyp_StoreOfVoice, Kind_Main, UserMsb, lsb, program, Byte{0}),
                  JOB::Result_Success);
    }
    // The bank must be written before the program number, because it is the write of the program
    // number that loads the voice.
    void select(Byte lsb, Byte program) {
        auto& selection = additional.voice.param8;
        selection.write(ProgramSelector::Msb, UserMsb);
        selection.write(ProgramSelector::Lsb, lsb);
        selection.writeAnyway(ProgramSelector::ProgramNumber, program);
    }
    // All that the user can have edited while the part played its voice.
    Values edited(std::uint16_t part) {
        Values values;
        addValues(values, voice(part), "voice");
        addValues(values, multi, "multi");
        addValues(values, arpeggio, "arpeggio");
        return values;
    }
    void edit(std::uint16_t part) {
        // One is added because minstd_rand turns a seed of 0 into 1, which would give parts 0 and
        // 1 the same numbers.
        std::minstd_rand random(part + 1);
        editAll(voice(part), random);
        // Replaces the random count from editAll(), so that all eight elements belong to the
        // voice. The file size expected in ADamagedVoiceIsAnInitialOne relies on this.
        voice(part).common.param8.write(VoiceCommonParam8::NumberOfElement, 8);
        editAll(multi.reverb, random);
        editAll(multi.chorus, random);
        editAll(multi.parts.getElement(part)->eq, random);
        editAll(*arpeggio.parts.getElement(part), random);
        editAll(arpeggio.common, random);
    }
};

// Going from 1 to 2 puts the stored voice in place of the edited one, and going back to 1 has to
// restore every value in the snapshot. The last two cases differ only in whether the part takes
// the arpeggio of its voice, which must make no difference to the result.
TEST_F(VoiceJobs, AComparisonBringsBackAllThatWasEdited) {
    const struct {
        std::uint32_t mode;
        std::uint16_t part;
        bool followsVoice;
    } cases[] = {
        {VoiceMode, 0, false}, {PerformanceMode, 3, true}, {MultiMode, 9, true}, {MultiMode, 9, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.mode);
        enter(c.mode);
        auto& part = multi.parts.getElement(c.part)->param8;
        part.write(MultiPartParam8::VoiceToArpTypeSwitch, c.followsVoice);
        edit(c.part);
        // edit() doesn't touch the part's own param8, so values are written here for the
        // comparison to bring back as well.
        part.write(MultiPartParam8::PartMode, 0);
        part.write(MultiPartParam8::AegAttackTime, 99);
        const auto before = edited(c.part);

        additionalPart(c.part).write(ADD::PartParam8::ModeEditCompare, 1);
        additionalPart(c.part).write(ADD::PartParam8::ModeEditCompare, 2);
        EXPECT_EQ(editState(c.part), 2);
        EXPECT_EQ(voice(c.part).common.name.getString(), "Initialized Voice");

        additionalPart(c.part).write(ADD::PartParam8::ModeEditCompare, 1);
        EXPECT_EQ(differences(before, edited(c.part)), "");
        EXPECT_EQ(editState(c.part), 1);
    }
}

// During a comparison the live model holds the stored voice while the edited one is set aside.
// Initialising or recalling then would mix up the two, so both are refused, and neither the state
// nor either voice may change.
TEST_F(VoiceJobs, AVoiceThatIsComparedIsNeitherInitialisedNorRecalled) {
    enter(VoiceMode);
    auto& state = additionalPart(0);
    store("Stored", User1, 5);
    voice(0).common.name.setString("Edited", false);
    state.write(ADD::PartParam8::ModeEditCompare, 1);
    state.write(ADD::PartParam8::ModeEditCompare, 2);
    EXPECT_EQ(request(EvtTyp_JobVoiceInit_Normal, Kind_Main, Byte{1}, Byte{1}, Byte{1}, Byte{0xFF}),
              JOB::Result_EditCompareModeError);
    EXPECT_EQ(request(EvtTyp_JobVoiceRecall, Kind_End), JOB::Result_EditCompareModeError);
    EXPECT_EQ(editState(0), 2);
    EXPECT_EQ(name(0), "Stored");
    state.write(ADD::PartParam8::ModeEditCompare, 1);
    EXPECT_EQ(name(0), "Edited");
}

TEST_F(VoiceJobs, AChangeOfModeKeepsTheVoiceThatWasEditedBeforeATrial) {
    enter(VoiceMode);
    voice(0).common.name.setString("Edited", false);
    additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 1);
    // Kind_Begin sets the edited voice aside, and Kind_Main then loads another one for the trial.
    // No Kind_End follows, as the change of mode has to end the trial.
    request(EvtTyp_TryComparisonOfVoice, Kind_Begin, std::uint16_t{0});
    request(EvtTyp_TryComparisonOfVoice, Kind_Main, UserMsb, Byte{0}, Byte{5}, std::uint16_t{0});
    enter(MultiMode);
    EXPECT_EQ(additional.common.param8.value(ADD::CommonParam8::CompareStateFlag), 0);
    enter(VoiceMode);
    // Coming back to voice mode loads the selected program and not the edit. The recall shows that
    // the edit was kept, and that the voice on trial didn't take its place.
    EXPECT_EQ(name(0), "Initialized Voice");
    request(EvtTyp_JobVoiceRecall, Kind_End);
    EXPECT_EQ(name(0), "Edited");
}

// A search is cut short in two ways, by a change of mode and by its own end while the found voice
// is being compared. After either one the edit made before the search must still be there to
// recall.
TEST_F(VoiceJobs, ASearchGivesWayToTheEditedVoice) {
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"mode", [this] { enter(MultiMode); }},
        {"end during a comparison",
         [this] {
             // Starts a comparison on the voice that the search has loaded. The end of the search
             // has to leave this comparison as well before it puts the edited voice back.
             additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 1);
             additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 2);
             request(EvtTyp_TryComparisonOfVoiceCtgrySrch, Kind_End, std::uint16_t{0}, Byte{1}, Byte{1});
             EXPECT_EQ(name(0), "Edited");
             enter(MultiMode);
         }},
    };
    for (const auto& [how, end] : ends) {
        SCOPED_TRACE(how);
        enter(VoiceMode);
        voice(0).common.name.setString("Edited", false);
        additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 1);
        request(EvtTyp_TryComparisonOfVoiceCtgrySrch, Kind_Begin, std::uint16_t{0}, Byte{1});
        select(0, 7);
        EXPECT_EQ(name(0), "Initialized Voice");
        end();
        enter(VoiceMode);
        EXPECT_EQ(request(EvtTyp_JobVoiceRecall, Kind_End), JOB::Result_Success);
        EXPECT_EQ(name(0), "Edited");
        // Lowers the flag so that the next round starts without an edit left over from this one.
        additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 0);
    }
}

// However a voice is selected, listeners must hear of parameter 7 first and of parameter 8 last,
// so that they can tell when the voice is complete. Each case performs one way of selecting and
// names the part whose news is read.
TEST_F(VoiceJobs, EveryWayToSelectAVoiceTellsItsBeginningAndItsEnd) {
    const auto writePart = [this] {
        multi.parts.getElement(2)->voice.writeAnyway(ProgramSelector::ProgramNumber, 7);
    };
    const struct {
        const char* name;
        std::uint32_t mode;
        std::uint16_t part;
        std::function<void()> select;
    } cases[] = {
        {"program of voice mode", VoiceMode, 0, [this] { select(0, 7); }},
        {"next program", VoiceMode, 0,
         [this] { additional.voice.programs().incrementProgramNumber(1, true); }},
        {"program change", VoiceMode, 0,
         [this] { assistant.receiveProgramChange(0, 9, GroupWord_Received); }},
        {"part of a multi", MultiMode, 2, writePart},
        {"part of a performance", PerformanceMode, 2, writePart},
        {"program change to a part", MultiMode, 2,
         [this] { assistant.receiveProgramChange(2, 9, GroupWord_PartVoice); }},
        {"mode", MultiMode, 0, [this] { enter(VoiceMode); }},
        {"job", MultiMode, 5,
         [this] {
             request(EvtTyp_ReflectOfVoice, Kind_Main, std::uint32_t{0x3F0001}, std::uint16_t{5}, Byte{1});
         }},
        {"trial", MultiMode, 5,
         [this] {
             // The trial is run without Kind_Begin here; Kind_Main alone already loads a voice.
             request(EvtTyp_TryComparisonOfVoice, Kind_Main, UserMsb, Byte{0}, Byte{3}, std::uint16_t{5});
             request(EvtTyp_TryComparisonOfVoice, Kind_End, std::uint16_t{5});
         }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        enter(c.mode);
        // Created after the mode is entered, so that only the news of the selection itself is
        // collected.
        NewsUpdater<std::uint8_t> news(additionalPart(c.part));
        c.select();
        const auto told = news.take();
        // If "7=0" is missing, find() returns npos, the largest value, and this check fails. A
        // missing "8=0" would pass here, but is caught by the next check.
        EXPECT_LT(told.find("7=0"), told.find("8=0")) << told;
        EXPECT_TRUE(told.ends_with("8=0")) << told;
    }
}

// A store clears the edit flag, moves the selection to the new bank and program and sends a
// message. The snapshot covers the effects and the arpeggio too, so those must come back with the
// voice as well.
TEST_F(VoiceJobs, AStoredVoiceComesBackWhole) {
    enter(VoiceMode);
    edit(0);
    voice(0).common.name.setString("Stored", false);
    additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 1);
    const auto before = edited(0);
    bridge.takeMessages();
    EXPECT_EQ(request(EvtTyp_StoreOfVoice, Kind_Main, UserMsb, User1, Byte{5}, Byte{0}), JOB::Result_Success);
    EXPECT_EQ(editState(0), 0);
    EXPECT_EQ(additional.voice.param8.value(ProgramSelector::Lsb), User1);
    EXPECT_EQ(additional.voice.param8.value(ProgramSelector::CurrentNumber), 5);
    EXPECT_THAT(bridge.takeMessages(), testing::Contains("F0 7D 10 7F 0D 70 00 00 00 08 05 F7"));

    // Selects another voice first, so that the values compared below are loaded from the file and
    // aren't just left over in the models.
    select(0, 0);
    EXPECT_EQ(name(0), "Initialized Voice");
    select(User1, 5);
    EXPECT_EQ(differences(before, edited(0)), "");
}

TEST_F(VoiceJobs, APartTakesTheArpeggioOfItsVoiceWhereItIsToldTo) {
    constexpr std::uint16_t part = 2;
    enter(VoiceMode);
    arpeggio.parts.getElement(0)->param8.write(ArpeggioPartParam8::Hold, 2);
    // Stored along with the voice. The multi uses 111 for the same value, so it would show if a
    // part took over the common arpeggio settings.
    arpeggio.common.param16.write(0, 222);
    store("Arpeggiated", User1, 1);
    enter(MultiMode);
    auto& hold = arpeggio.parts.getElement(part)->param8;
    auto& selection = multi.parts.getElement(part)->voice;
    selection.write(ProgramSelector::Msb, UserMsb);
    selection.write(ProgramSelector::Lsb, User1);
    const auto select = [&] { selection.writeAnyway(ProgramSelector::ProgramNumber, 1); };
    const auto change = [&] { assistant.receiveProgramChange(part, 1, GroupWord_PartVoice); };
    const struct {
        Byte paramWithVoice;
        std::function<void()> select;
        // With the switch off, the part keeps its own hold of 1. With it on, selecting the voice
        // brings in the stored 2, but a program change received for the part still leaves the 1.
        Byte hold;
    } cases[] = {{0, select, 1}, {1, select, 2}, {1, change, 1}};
    arpeggio.common.param16.write(0, 111);
    for (const auto& c : cases) {
        multi.parts.getElement(part)->param8.write(MultiPartParam8::VoiceToArpTypeSwitch, c.paramWithVoice);
        // Moves to another program first. The hold is set only afterwards, because with the switch
        // on this selection can change it too.
        selection.write(ProgramSelector::ProgramNumber, 0);
        hold.write(ArpeggioPartParam8::Hold, 1);
        c.select();
        EXPECT_EQ(name(part), "Arpeggiated");
        EXPECT_EQ(hold.value(ArpeggioPartParam8::Hold), c.hold);
        EXPECT_EQ(arpeggio.common.param16.value(0), 111);
    }
}

// Each of these stores is refused, and the edit must outlive them all: the flag stays at 1, the
// selection doesn't move, no value changes and no message is sent.
TEST_F(VoiceJobs, AVoiceThatCantBeStoredStaysEdited) {
    const struct {
        Byte msb;
        Byte lsb;
        Byte program;
        std::uint32_t result;
    } cases[] = {
        {UserMsb, MixingVoices, 0, JOB::Result_ArgumentError},
        {UserMsb, UserDrum, 32, JOB::Result_ArgumentError},
        {0x7F, 0, 1, JOB::Result_ArgumentError},
        {UserMsb, 0x0C, 0, JOB::Result_ArgumentError},
        {UserMsb, 0x00, 3, JOB::Result_OpenContentsError}, // a preset
    };
    enter(VoiceMode);
    edit(0);
    additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 1);
    const auto before = edited(0);
    bridge.takeMessages();
    for (const auto& c : cases) {
        EXPECT_EQ(request(EvtTyp_StoreOfVoice, Kind_Main, c.msb, c.lsb, c.program, Byte{1}), c.result);
        EXPECT_EQ(editState(0), 1);
        EXPECT_EQ(additional.voice.param8.value(ProgramSelector::CurrentNumber), 0);
    }
    EXPECT_EQ(differences(before, edited(0)), "");
    EXPECT_EQ(bridge.takeMessages(), std::vector<std::string>{});
}

// A normal voice (type 0) goes to banks 0x08 to 0x0B or to the mixing voices, a drum voice (type
// 1) to 0x28. A bank of the other type is refused as a wrong argument, and so is the preset bank
// 0x00, which in voice mode gets as far as failing to open.
TEST_F(VoiceJobs, APartStoresItsVoiceInTheUsersBanksOfItsType) {
    const struct {
        Byte voiceType;
        Byte msb;
        Byte lsb;
        Byte program;
        std::uint32_t result;
    } cases[] = {
        {0, UserMsb, MixingVoices, 3, JOB::Result_Success},
        {0, UserMsb, User1, 3, JOB::Result_Success},
        {0, UserMsb, 0x0B, 127, JOB::Result_Success},
        {0, UserMsb, UserDrum, 3, JOB::Result_ArgumentError},
        {0, UserMsb, 0x00, 3, JOB::Result_ArgumentError},
        {0, UserMsb, MixingVoices, 16, JOB::Result_ArgumentError},
        {1, UserMsb, UserDrum, 3, JOB::Result_Success},
        {1, UserMsb, User1, 3, JOB::Result_ArgumentError},
        {1, UserMsb, 0x20, 3, JOB::Result_ArgumentError},
        {1, 0x7F, 0x00, 0, JOB::Result_ArgumentError},
    };
    constexpr std::uint16_t part = 4;
    enter(MultiMode);
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << int{c.voiceType} << " " << int{c.lsb} << " " << int{c.program});
        // Sets the type for each case anew, since the job judges the bank by the voice in the
        // part. The messages this causes are dropped before the store.
        voice(part).initialize(c.voiceType);
        additionalPart(part).write(ADD::PartParam8::ModeEditCompare, 1);
        bridge.takeMessages();
        EXPECT_EQ(request(EvtTyp_StoreOfMixVoice, Kind_Main, part, c.msb, c.lsb, c.program), c.result);
        const bool isStored = c.result == JOB::Result_Success;
        EXPECT_EQ(editState(part), isStored ? 0 : 1);
        // A message goes out exactly when the voice was stored; a refused store stays silent.
        EXPECT_EQ(bridge.takeMessages().empty(), !isStored);
    }
}

// The part's own offsets become part of the stored voice, so that it sounds the same outside the
// multi. The effects and the common arpeggio settings are not taken from the multi; those already
// stored with the voice remain.
TEST_F(VoiceJobs, AVoiceOfAMultiIsStoredAsItSoundsThere) {
    constexpr std::uint16_t part = 4;
    constexpr std::uint16_t sameVoice = 7;
    enter(VoiceMode);
    edit(0);
    store("Organ", User1, 1);
    const auto effects = edited(0);

    enter(MultiMode);
    // Gives the multi initial effects, so that they differ from those of the voice and a mix-up
    // can be noticed at the end.
    multi.initialize(true);
    additional.common.param8.write(ADD::CommonParam8::CurrentSelectPart, part);
    for (const auto each : {part, sameVoice}) {
        auto& selection = multi.parts.getElement(each)->voice;
        selection.write(ProgramSelector::Msb, UserMsb);
        selection.write(ProgramSelector::Lsb, User1);
        selection.write(ProgramSelector::ProgramNumber, 1);
    }
    EXPECT_EQ(name(part), "Organ");
    multi.parts.getElement(part)->param8.write(MultiPartParam8::AegAttackTime, 99);
    EXPECT_EQ(request(EvtTyp_StoreOfMixVoice, Kind_Main, part, UserMsb, User1, Byte{1}), JOB::Result_Success);
    EXPECT_EQ(editState(part), 0);
    // Part 7 plays the same program, whose file has just changed, so its live voice no longer
    // matches and counts as edited. Part 8 plays another voice and stays unedited.
    EXPECT_EQ(editState(sameVoice), 1);
    EXPECT_EQ(editState(8), 0);

    enter(VoiceMode);
    EXPECT_EQ(name(0), "Organ");
    // The 99 was written to the part in the multi and now comes from the voice itself.
    EXPECT_EQ(voice(0).common.param8.value(VoiceCommonParam8::AegAttackTime), 99);
    const auto stored = edited(0);
    for (const auto* block : {"multi.reverb.param16", "multi.chorus.param16", "multi.parts.0.eq.param8",
                              "arpeggio.common.param16"})
        EXPECT_EQ(stored.at(block), effects.at(block)) << block;
}

TEST_F(VoiceJobs, TheLastEditCanBeRecalledAgainAndAgain) {
    enter(VoiceMode);
    // With nothing edited so far, the recall still succeeds but leaves the voice unedited.
    EXPECT_EQ(request(EvtTyp_JobVoiceRecall, Kind_End), JOB::Result_Success);
    EXPECT_EQ(editState(0), 0);
    edit(0);
    additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 1);
    const auto before = edited(0);
    select(0, 7);
    EXPECT_EQ(name(0), "Initialized Voice");
    // Recalls twice, because the first recall must not use up the kept voice.
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(request(EvtTyp_JobVoiceRecall, Kind_End), JOB::Result_Success);
        EXPECT_EQ(differences(before, edited(0)), "");
        EXPECT_EQ(editState(0), 1);
        // Lowers the flag before another voice is selected, so that the recalled voice isn't left
        // behind as a new edit.
        additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 0);
        select(0, 8);
    }
    // After Kind_Main with 0 the other kinds are refused, even in voice mode where they worked
    // before.
    EXPECT_EQ(request(EvtTyp_JobVoiceRecall, Kind_Main, Byte{0}), JOB::Result_Success);
    for (const auto kind : {Kind_Begin, Kind_End})
        EXPECT_EQ(request(EvtTyp_JobVoiceRecall, kind), JOB::Result_CurrentStateError);
    enter(MultiMode);
    EXPECT_EQ(request(EvtTyp_JobVoiceRecall, Kind_Main, Byte{1}), JOB::Result_CurrentStateError);
}

// Tries two voices in a row and expects the edit back unchanged, once in voice mode and once for
// part 9 of a multi.
TEST_F(VoiceJobs, AfterTrialsTheEditedVoiceIsThereAgain) {
    for (const auto& [mode, part] : {std::pair<std::uint32_t, std::uint16_t>{VoiceMode, 0}, {MultiMode, 9}}) {
        SCOPED_TRACE(mode);
        enter(mode);
        edit(part);
        additionalPart(part).write(ADD::PartParam8::ModeEditCompare, 1);
        const auto before = edited(part);
        EXPECT_EQ(request(EvtTyp_TryComparisonOfVoice, Kind_Begin, part), JOB::Result_Success);
        EXPECT_EQ(additional.common.param8.value(ADD::CommonParam8::CompareStateFlag), 1);
        for (const Byte program : {3, 4}) {
            request(EvtTyp_TryComparisonOfVoice, Kind_Main, UserMsb, Byte{0}, program, part);
            EXPECT_EQ(name(part), "Initialized Voice");
            voice(part).common.name.setString("Frozen", false);
            // Writes to the voice have no effect while a trial is on, so the name set just before
            // isn't taken.
            EXPECT_EQ(name(part), "Initialized Voice");
            // Begins again while the trial is still running. This must not replace the edited
            // voice that was set aside with the one on trial.
            request(EvtTyp_TryComparisonOfVoice, Kind_Begin, part);
        }
        EXPECT_EQ(request(EvtTyp_TryComparisonOfVoice, Kind_End, part), JOB::Result_Success);
        EXPECT_EQ(differences(before, edited(part)), "");
        EXPECT_EQ(editState(part), 1);
        EXPECT_EQ(additional.common.param8.value(ADD::CommonParam8::CompareStateFlag), 0);
        // A second end finds no trial to finish. It succeeds and must not disturb the voice that
        // the first one restored.
        EXPECT_EQ(request(EvtTyp_TryComparisonOfVoice, Kind_End, part), JOB::Result_Success);
        EXPECT_EQ(differences(before, edited(part)), "");
    }
}

TEST_F(VoiceJobs, ASearchEndsWithTheVoiceThatTheUserWants) {
    // An edited voice comes back only if the user goes back and asks for the edit. Going back
    // without it gives "First" as stored, with the flag down. Staying with the found voice keeps
    // "Second", and the edit can then be recalled. If nothing was edited, asking for the edit
    // makes no difference and gives "First".
    const struct {
        bool edited;
        bool goBack;
        bool withEdited;
        const char* voice;
        Byte program;
        bool isRecalled;
    } cases[] = {
        {true, true, true, "Edited", 1, false},    {true, true, false, "First", 1, false},
        {true, false, false, "Second", 2, true},   {false, true, true, "First", 1, false},
        {false, false, false, "Second", 2, false},
    };
    enter(VoiceMode);
    store("First", User1, 1);
    store("Second", User1, 2);
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.edited << c.goBack << c.withEdited);
        select(User1, 1);
        // Sets the name in either case, as the flag alone decides whether the search takes this
        // voice for an edited one.
        voice(0).common.name.setString(c.edited ? "Edited" : "First", false);
        additionalPart(0).write(ADD::PartParam8::ModeEditCompare, c.edited);
        request(EvtTyp_TryComparisonOfVoiceCtgrySrch, Kind_Begin, std::uint16_t{0}, Byte{1});
        select(User1, 2);
        EXPECT_EQ(name(0), "Second");
        request(EvtTyp_TryComparisonOfVoiceCtgrySrch, Kind_End, std::uint16_t{0}, Byte{c.goBack},
                Byte{c.withEdited});
        EXPECT_EQ(name(0), c.voice);
        EXPECT_EQ(additional.voice.param8.value(ProgramSelector::CurrentNumber), c.program);
        EXPECT_EQ(editState(0), c.goBack && c.withEdited && c.edited);
        if (!c.isRecalled) continue;
        request(EvtTyp_JobVoiceRecall, Kind_End);
        EXPECT_EQ(name(0), "Edited");
        // Without this the next case would start by leaving a voice that still counts as edited.
        additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 0);
    }
}

TEST_F(VoiceJobs, ASearchForAPartLeavesThePartAsItWas) {
    constexpr std::uint16_t part = 4;
    enter(MultiMode);
    // Lets the found voice bring its arpeggio into the part, so that the search has more to undo
    // than the voice itself.
    multi.parts.getElement(part)->param8.write(MultiPartParam8::VoiceToArpTypeSwitch, 1);
    edit(part);
    // An offset of the part, which edit() leaves alone, so that the snapshot also holds a value
    // the search must preserve.
    multi.parts.getElement(part)->param8.write(MultiPartParam8::AegAttackTime, 99);
    additionalPart(part).write(ADD::PartParam8::ModeEditCompare, 1);
    const auto before = edited(part);
    request(EvtTyp_TryComparisonOfVoiceCtgrySrch, Kind_Begin, part, Byte{1});
    request(EvtTyp_TryComparisonOfVoiceCtgrySrch, Kind_Main, std::uint32_t{0x3F0007}, part, Byte{1});
    EXPECT_EQ(name(part), "Initialized Voice");
    request(EvtTyp_TryComparisonOfVoiceCtgrySrch, Kind_End, part, Byte{1}, Byte{1});
    EXPECT_EQ(differences(before, edited(part)), "");
    EXPECT_EQ(editState(part), 1);
}

TEST_F(VoiceJobs, OnlyWhatIsSelectedIsInitialised) {
    // Bit i of the mask selects element i: 0x81 is bits 0 and 7, 0x05 is bits 0 and 2. With all
    // set, every element is initialised despite an empty mask. Waves by itself selects nothing, as
    // the last case shows, but decides whether selected elements lose their waves.
    const struct {
        Byte all;
        Byte waves;
        Byte common;
        Byte elementMask;
        const char* name;
        const char* elements; // i: initialised, w: but for its wave, -: as it was
    } cases[] = {
        {1, 1, 1, 0x00, "Initialized Voice", "iiiiiiii"},
        {0, 1, 0, 0x81, "Edited", "i------i"},
        {0, 0, 0, 0x05, "Edited", "w-w-----"},
        {0, 1, 1, 0x00, "Initialized Voice", "--------"},
    };
    enter(VoiceMode);
    for (const auto& c : cases) {
        voice(0).initialize(0);
        voice(0).common.name.setString("Edited", false);
        for (std::uint16_t i = 0; i < 8; ++i) {
            // Marks the element with 99 and 77. Whichever mark is gone after the job tells what
            // was initialised.
            voice(0).elements.getElement(i)->param8.write(VoiceElementParam8::AegAttackTime, 99);
            voice(0).elements.getElement(i)->param16.write(0, 77);
        }
        additionalPart(0).write(ADD::PartParam8::ModeEditCompare, 0);
        EXPECT_EQ(request(EvtTyp_JobVoiceInit_Normal, Kind_Main, c.all, c.waves, c.common, c.elementMask),
                  JOB::Result_Success);
        EXPECT_EQ(editState(0), 1);
        EXPECT_EQ(name(0), c.name);
        std::string elements;
        for (std::uint16_t i = 0; i < 8; ++i) {
            auto& element = *voice(0).elements.getElement(i);
            const bool hasWave = element.param16.value(0) == 77;
            const bool hasAttack = element.param8.value(VoiceElementParam8::AegAttackTime) == 99;
            // The attack time is looked at first: if it is still 99, the element was left alone.
            // Otherwise a wave that is still 77 means that everything but the wave was
            // initialised.
            elements += hasAttack ? "-" : hasWave ? "w" : "i";
        }
        EXPECT_EQ(elements, c.elements);
    }
}

// Only element 0 is initialised, yet the equaliser and the arpeggio settings are told in full,
// from parameter 0 up to the last one. Listeners thus get the complete state again after an
// initialisation.
TEST_F(VoiceJobs, WhatIsNotInitialisedIsSentAgain) {
    enter(VoiceMode);
    auto& arpeggioPart = *arpeggio.parts.getElement(0);
    NewsUpdater<std::uint8_t> eq(multi.parts.getElement(0)->eq.param8);
    NewsUpdater<std::uint8_t> common(arpeggio.common.param8);
    NewsUpdater<std::uint8_t> part(arpeggioPart.param8);
    NewsUpdater<std::uint16_t> types(arpeggioPart.param16);
    request(EvtTyp_JobVoiceInit_Normal, Kind_Main, Byte{0}, Byte{0}, Byte{0}, Byte{1});
    for (const auto& [news, last] :
         {std::pair{eq.take(), " 6="}, {common.take(), " 6="}, {part.take(), " 36="}, {types.take(), " 4="}})
        EXPECT_THAT(news, testing::AllOf(testing::StartsWith("0="), testing::HasSubstr(last)));
}

TEST_F(VoiceJobs, ADrumVoiceIsInitialisedByKeys) {
    enter(VoiceMode);
    // With all set, the key 0xFF, which is beyond the 73 keys, does no harm.
    EXPECT_EQ(request(EvtTyp_JobVoiceInit_Drum, Kind_Main, Byte{1}, Byte{1}, Byte{1}, Byte{1}, Byte{0xFF}),
              JOB::Result_Success);
    EXPECT_EQ(name(0), "Initialized Drum");
    const auto wave = [this](std::uint16_t key) -> ModelParams<std::uint16_t>& {
        return voice(0).elements.getElement(key)->param16;
    };
    // The wave of an initial key. It is compared with key 72 and later with key 2, which start out
    // with the same one.
    const auto initial = wave(72).value(0);
    for (const std::uint16_t key : {1, 2, 72}) wave(key).write(0, 77);
    // Names a single key, so key 72 gets its wave back while key 2 keeps its mark.
    request(EvtTyp_JobVoiceInit_Drum, Kind_Main, Byte{0}, Byte{1}, Byte{0}, Byte{1}, Byte{72});
    EXPECT_EQ(wave(72).value(0), initial);
    EXPECT_EQ(wave(2).value(0), 77);

    // Called directly, the job takes one flag for each of the 73 keys, so any set of them can be
    // chosen. Here it is key 2 alone, and key 1 has to keep its mark.
    bool keys[73] = {};
    keys[2] = true;
    JobVoiceInitDrum(tools).initialize(0, false, true, false, keys);
    EXPECT_EQ(wave(2).value(0), initial);
    EXPECT_EQ(wave(1).value(0), 77);

    wave(32).write(0, 77); // the mask of a normal voice has no bit for it
    request(EvtTyp_JobVoiceInit_Normal, Kind_Main, Byte{0}, Byte{1}, Byte{0}, Byte{0xFF});
    EXPECT_EQ(wave(32).value(0), 77);
}

// Sends each job without any arguments and expects an error code instead of a crash. In multi mode
// the normal initialisation answers with the state error, so it checks the mode before it looks at
// the arguments.
TEST_F(VoiceJobs, RequestsThatLackSomethingChangeNothing) {
    const struct {
        std::uint32_t eventType;
        std::uint32_t inVoiceMode;
        std::uint32_t inMultiMode;
    } cases[] = {
        {EvtTyp_ReflectOfVoice, JOB::Result_NoneArgumentBufferError, JOB::Result_NoneArgumentBufferError},
        {EvtTyp_ReflectOfWaveform, JOB::Result_NoneArgumentBufferError, JOB::Result_NoneArgumentBufferError},
        {EvtTyp_JobVoiceInit_Normal, JOB::Result_NoneArgumentBufferError, JOB::Result_CurrentStateError},
        {EvtTyp_JobVoiceInit_Drum, JOB::Result_NoneArgumentBufferError, JOB::Result_NoneArgumentBufferError},
        {EvtTyp_JobVoiceRecall, JOB::Result_NoneArgumentBufferError, JOB::Result_NoneArgumentBufferError},
        {EvtTyp_StoreOfVoice, JOB::Result_NoneArgumentBufferError, JOB::Result_NoneArgumentBufferError},
        {EvtTyp_StoreOfMixVoice, JOB::Result_NoneArgumentBufferError, JOB::Result_NoneArgumentBufferError},
    };
    for (const auto mode : {VoiceMode, MultiMode}) {
        enter(mode);
        for (const auto& c : cases) {
            EvtSrv::MemoryHolder reply;
            assistant.receiveMain("", c.eventType, nullptr, &reply);
            reply.rewind();
            EXPECT_EQ(reply.read<std::uint32_t>(), mode == VoiceMode ? c.inVoiceMode : c.inMultiMode);
        }
    }
    // Here the arguments are complete, but 5 is no kind that the job knows.
    EXPECT_EQ(request(EvtTyp_RecallCompareOfVoice, JOB::Kind(5), std::uint16_t{0}),
              JOB::Result_ArgumentError);
}

TEST_F(VoiceJobs, RequestsForAPartThatThereIsNotAreRefused) {
    enter(MultiMode);
    // Parts are counted from 0 to 15, so 16 is the first one too many, and 0xFFFF is the largest
    // number the argument can hold.
    for (const std::uint16_t part : {16, 0xFFFF}) {
        // One argument list serves all of these jobs, since each reads the part first. The two
        // jobs below expect it after the voice number and are asked separately.
        for (const auto& [eventType, kind] : {std::pair{EvtTyp_RecallCompareOfVoice, Kind_Begin},
                                              {EvtTyp_RecallCompareOfVoice, Kind_End},
                                              {EvtTyp_TryComparisonOfVoice, Kind_Begin},
                                              {EvtTyp_TryComparisonOfVoice, Kind_End},
                                              {EvtTyp_TryComparisonOfVoiceCtgrySrch, Kind_Begin},
                                              {EvtTyp_TryComparisonOfVoiceCtgrySrch, Kind_End},
                                              {EvtTyp_TryComparisonOfMultiVceCtgrySrch, Kind_Begin},
                                              {EvtTyp_StoreOfMixVoice, Kind_Main}})
            EXPECT_EQ(request(eventType, kind, part, UserMsb, User1, Byte{0}), JOB::Result_ArgumentError);
        EXPECT_EQ(request(EvtTyp_ReflectOfVoice, Kind_Main, std::uint32_t{0x3F0001}, part, Byte{1}),
                  JOB::Result_ArgumentError);
        EXPECT_EQ(request(EvtTyp_TryComparisonOfVoice, Kind_Main, UserMsb, Byte{0}, Byte{3}, part),
                  JOB::Result_ArgumentError);
    }
    // The metronome comes after the sixteen parts as number 16, so 17 is the first to be refused.
    EXPECT_EQ(request(EvtTyp_ReflectOfMetronome, Kind_Main, std::uint16_t{17}, Byte{0xFF}, Byte{0}, Byte{0}),
              JOB::Result_ArgumentError);
}

// Replaces the stored file with damaged versions and selects it each time. Anything that can't be
// read completely gives an initial voice; a missing audition at the end and surplus elements are
// tolerated.
TEST_F(VoiceJobs, ADamagedVoiceIsAnInitialOne) {
    enter(VoiceMode);
    edit(0);
    store("Whole", User1, 1);
    std::string path;
    assistant.getWork()->getDataFilePath(ContSrv::ContType_Voice, 0x3F0801, path);
    const auto whole = bytesOf(path);
    constexpr std::uint32_t audition = 12;
    constexpr std::uint32_t elementSum = 404;
    // The offsets used below hold only for this layout: eight elements of 148 bytes and 504 bytes
    // for all the rest, 1688 together. The test therefore stops here if the size is different.
    ASSERT_EQ(whole.size(), 504 + 148 * 8);

    const auto load = [&](std::vector<std::uint8_t> bytes) {
        ContSrv::File::setFile(path, bytes.data(), static_cast<std::uint32_t>(bytes.size()));
        // Selects another voice in between, so that the name returned comes from loading the new
        // bytes and not from the voice before.
        select(0, 0);
        select(User1, 1);
        return name(0);
    };
    // Steps through the lengths 0, 61, 122 and so on to 1647. Even the longest lacks 41 bytes,
    // more than the 12 of the audition, so none of them may load.
    for (std::size_t size = 0; size < whole.size(); size += 61)
        EXPECT_EQ(load({whole.begin(), whole.begin() + size}), "Initialized Voice") << size;
    // The file still has the last truncated length here. Reading it reports success all the same,
    // so the result doesn't tell a caller that the voice was replaced by an initial one.
    EXPECT_EQ(readVoice(tools, 0x3F0801, *tools.createTemporaryModel()), JOB::Result_Success);
    EXPECT_EQ(load({whole.begin(), whole.end() - audition}), "Whole");
    // The audition missing from the file gets its initial value, while the rest of the voice is
    // kept.
    EXPECT_EQ(voice(0).audition.param8.value(0), 64);

    auto tooManyElements = whole;
    // The number of elements is held in four bytes, highest first. 0x80 in the first makes it more
    // than two thousand million, far beyond what the file contains.
    tooManyElements[elementSum] = 0x80;
    EXPECT_EQ(load(tooManyElements), "Initialized Voice");
    auto moreElements = whole;
    // Points into the original bytes, so it stays valid while the copy grows. The position in the
    // copy is worked out anew in each round, because an insertion can move its storage.
    const auto element = whole.begin() + elementSum + 4;
    for (int i = 0; i < 92; ++i)
        moreElements.insert(moreElements.begin() + elementSum + 4, element, element + 148);
    // 92 copies and the 8 original elements make 100, which is more than the 73 a voice model has
    // room for. Since the file really contains them, the voice still loads.
    moreElements[elementSum + 3] = 100;
    EXPECT_EQ(load(moreElements), "Whole");
}

} // namespace

} // namespace CMA
