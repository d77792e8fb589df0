/*
 * Tests that an edited multi or performance comes back unharmed from comparisons, from trials of
 * other programs and copies, and from searches for voices and performances. The usual course is to
 * enter a mode, edit the program, keep its values, go through the begin, select and end calls of
 * the client, and then expect no difference, edit state 1 and no comparison in progress. Tables of
 * cases run the same steps for both modes. What is written while another program is shown must not
 * stick, and a change of mode must end whatever is in progress.
 */
#include "cma/jobs/tests/multijobtest.h"

#include <functional>

namespace CMA {

namespace {

class MultiComparisons : public MultiJobTest {
protected:
    // Puts the selection bytes into the form that differences() takes, so a test can compare them
    // in the same way as the values of a program.
    Values selections() {
        Values values;
        for (const auto element :
             {ProgramSelector::Msb, ProgramSelector::Lsb, ProgramSelector::CurrentNumber})
            values["performance"].push_back(additional.performance.param8.value(element));
        values["multi"] = {additional.multi.param8.value(ADD::MultiParam8::CurrentNumber)};
        return values;
    }
};

TEST_F(MultiComparisons, AComparisonBringsBackAllThatWasEdited) {
    for (const auto& c : {multiMode, performanceMode}) {
        SCOPED_TRACE(c.name);
        enter(c.mode);
        edit(c.partSum, 2);
        const auto before = edited(c.partSum);

        // State 2 shows the program as it was before the edit, and state 1 brings the edited one
        // back. The edited values have to survive in between.
        setEditState(2);
        EXPECT_EQ(editState(), 2);
        EXPECT_TRUE(isComparing());
        EXPECT_TRUE(name().starts_with("Initialized"));
        EXPECT_EQ(voice(2).common.name.getString(), "Initialized Voice");
        // Written during the comparison, so the name must not change. A write that got through
        // would also be lost or mixed up with the edit on the way back.
        multi.common.name.setString("Frozen", false);
        EXPECT_TRUE(name().starts_with("Initialized"));

        setEditState(1);
        EXPECT_EQ(differences(before, edited(c.partSum)), "");
        EXPECT_EQ(editState(), 1);
        EXPECT_FALSE(isComparing());
        EXPECT_EQ(additionalPart(2).value(EditState::ModeEditCompare), 1);
        // Only part 2 was given an edited voice, so the return must not mark its neighbour as
        // edited.
        EXPECT_EQ(additionalPart(1).value(EditState::ModeEditCompare), 0);
    }
}

TEST_F(MultiComparisons, AChangeOfModeEndsAComparison) {
    for (const auto mode : {MultiMode, PerformanceMode, StmcSrv::StateTyp_GeneralDemo}) {
        SCOPED_TRACE(mode);
        enter(mode);
        setEditState(1);
        setEditState(2);
        EXPECT_TRUE(isComparing());
        enter(VoiceMode);
        EXPECT_FALSE(isComparing());
        EXPECT_NE(editState(), 2);
        // Shows that writes reach the program again, which they don't during a comparison.
        part(5).write(MultiPartParam8::Volume, 55);
        EXPECT_EQ(volume(5), 55);
        // A 55 left over could let the check of the next mode pass even if its write had no
        // effect.
        part(5).write(MultiPartParam8::Volume, 100);
    }
}

TEST_F(MultiComparisons, TheLastEditCanBeRecalledAgainAndAgain) {
    // There are two ways to leave an edited program: selecting another one, here for the multi,
    // and changing the mode, here for the performance. Both have to keep the edit for a later
    // recall.
    const std::function<void()> selectMulti = [this] { client.reflectMulti(7, true); };
    const std::function<void()> changeMode = [this] {
        enter(VoiceMode);
        enter(PerformanceMode);
    };
    for (const auto& [c, leave] : {std::pair{multiMode, selectMulti}, {performanceMode, changeMode}}) {
        SCOPED_TRACE(c.name);
        const auto event = c.mode == MultiMode ? EvtTyp_JobMixRecall : EvtTyp_JobPerfRecall;
        enter(c.mode);
        // Without an edit, a recall answers success and must not turn the state into edited.
        setEditState(0);
        EXPECT_EQ(request(event, Kind_End), JOB::Result_Success);
        EXPECT_EQ(editState(), 0);
        edit(c.partSum, 2);
        // The part now refers to program 9 instead of holding an edited voice. The recall has to
        // bring back this case too, while the other edits of the program remain.
        additionalPart(2).write(EditState::ModeEditCompare, 0);
        multi.parts.getElement(2)->voice.writeAnyway(ProgramSelector::ProgramNumber, 9);
        const auto before = edited(c.partSum);
        leave();
        EXPECT_EQ(editState(), 0);
        // The second pass shows that a recall doesn't use up what it brings back. Initializing
        // first makes sure that the values come from the recall and not from what was still there.
        for (int i = 0; i < 2; ++i) {
            multi.initialize(false);
            EXPECT_EQ(request(event, Kind_End), JOB::Result_Success);
            EXPECT_EQ(differences(before, edited(c.partSum)), "");
            EXPECT_EQ(editState(), 1);
        }
    }
}

TEST_F(MultiComparisons, AfterTrialsTheEditedProgramIsThereAgain) {
    const struct {
        ProgramMode mode;
        std::function<void(Byte)> change;
        std::function<void(Byte)> select;
    } cases[] = {
        {multiMode, [this](Byte on) { client.changeComparisonOfMulti(on, true); },
         [this](Byte number) { client.reflectMultiForComparison(number); }},
        {performanceMode, [this](Byte on) { client.changeComparisonOfPerf(on, true); },
         [this](Byte number) { client.reflectPerfForComparison(0x3F, 0x41, number); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.mode.name);
        enter(c.mode.mode);
        // Gives the trials a program that can be told from an empty one: number 3 shows "Stored",
        // while number 4 has nothing stored and shows an initialized program.
        storeNamed("Stored", c.mode, 3);
        edit(c.mode.partSum, 2);
        const auto before = edited(c.mode.partSum);
        const auto selection = selections();
        c.change(1);
        EXPECT_TRUE(isComparing());
        c.select(4);
        EXPECT_TRUE(name().starts_with("Initialized"));
        c.select(3);
        EXPECT_EQ(name(), "Stored");
        // A tried program can't be edited either, so its name stays.
        multi.common.name.setString("Frozen", false);
        EXPECT_EQ(name(), "Stored");
        // Switching on what is on already must not take the tried program for the edited one;
        // otherwise switching off would bring back "Stored".
        c.change(1);
        c.change(0);
        EXPECT_EQ(differences(before, edited(c.mode.partSum)), "");
        // Trying programs 4 and 3 leaves no trace in the selection either, which still has the
        // numbers from before the trial.
        EXPECT_EQ(differences(selection, selections()), "");
        EXPECT_EQ(editState(), 1);
        EXPECT_FALSE(isComparing());
    }
}

TEST_F(MultiComparisons, AChangeOfModeKeepsWhatWasEditedBeforeATrial) {
    // Each trial is begun and left open on purpose; the change of mode has to end it.
    const std::function<void()> trials[] = {
        [this] {
            client.changeComparisonOfMulti(1, true);
            client.reflectMultiForComparison(4);
        },
        [this] {
            client.beginComparisonOfMixCopyPart();
            client.jobMixCopyPart(1, 4, 0, 0);
        },
    };
    for (const auto& tryOther : trials) {
        enter(MultiMode);
        multi.common.name.setString("Edited", false);
        setEditState(1);
        tryOther();
        EXPECT_EQ(name(), "Initialized Multi");
        enter(VoiceMode);
        EXPECT_FALSE(isComparing());
        enter(MultiMode);
        multi.common.name.setString("New", false);
        // These ends come too late, as the change of mode has already ended the trial. They must
        // not put the old program over the new one.
        client.changeComparisonOfMulti(0, true);
        client.endComparisonOfMixCopyPart();
        EXPECT_EQ(name(), "New");
        // The edit from before the trial was kept for the recall, and neither the trial nor the
        // late ends have replaced it.
        client.jobMixRecall();
        EXPECT_EQ(name(), "Edited");
    }
}

TEST_F(MultiComparisons, ATriedCopyStartsFromTheEditedProgram) {
    const struct {
        ProgramMode mode;
        std::uint32_t eventType;
        std::function<void(Byte, Byte)> copy;
    } cases[] = {
        {multiMode, EvtTyp_JobMixCopy_Part,
         [this](Byte from, Byte to) { client.jobMixCopyPart(0, 0, from, to); }},
        {performanceMode, EvtTyp_JobPerfCopy_Part,
         [this](Byte from, Byte to) { client.jobPerfCopyPartCurrent(from, to); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.mode.name);
        enter(c.mode.mode);
        edit(c.mode.partSum, 1);
        const auto before = edited(c.mode.partSum);
        const auto volumes = [this] { return std::array{volume(0), volume(1), volume(2)}; };
        const auto [first, second, third] = volumes();

        EXPECT_EQ(request(c.eventType, Kind_Begin), JOB::Result_Success);
        c.copy(1, 3);
        // The copy counts parts from 1: copy(1, 3) takes the part with index 0 to index 2, so the
        // third volume becomes the first.
        EXPECT_EQ(volumes(), (std::array{first, second, first}));
        // A second begin during the trial answers success but must not keep the current state,
        // with the copy in it, as the edited program.
        EXPECT_EQ(request(c.eventType, Kind_Begin), JOB::Result_Success) << "and nothing else";
        part(0).write(MultiPartParam8::Volume, 1);
        c.copy(2, 1);
        // Copying 2 to 1 changes index 0 only. Index 2 has its own volume again, since each tried
        // copy starts from the edited program and not from the result of the copy before.
        EXPECT_EQ(volumes(), (std::array{second, second, third}));
        EXPECT_EQ(request(c.eventType, Kind_End), JOB::Result_Success);
        EXPECT_EQ(differences(before, edited(c.mode.partSum)), "");
        EXPECT_EQ(editState(), 1);
        EXPECT_FALSE(isComparing());
    }
}

TEST_F(MultiComparisons, ASearchForAVoiceLeavesThePartAsItWas) {
    constexpr std::uint16_t number = 2;
    const struct {
        ProgramMode mode;
        std::function<void()> begin;
        std::function<void(Byte)> select;
        std::function<void()> end;
    } cases[] = {
        {multiMode, [this] { client.beginCategorySearchOfMixVoice(number, true); },
         [this](Byte program) { client.reflectMixVoiceForCategorySearch(UserMsb, 0, program, number); },
         [this] { client.endCategorySearchOfMixVoice(number, true, true); }},
        {performanceMode,
         [this] {
             // The second argument is a variable because the call writes the chosen part into it.
             // Here the result isn't needed.
             Byte part = number;
             client.beginCategorySearchOfPerfVoice(number, part, 0, 0);
         },
         [this](Byte program) { client.reflectPerfVoiceForCategorySearch(UserMsb, 0, program, 0, 0); },
         [this] { client.endCategorySearchOfPerfVoice(true); }},
    };
    for (const auto& c : cases) {
        for (const bool isVoiceEdited : {true, false}) {
            SCOPED_TRACE(testing::Message() << c.mode.name << isVoiceEdited);
            enter(c.mode.mode);
            edit(c.mode.partSum, number);
            // In this case the part refers to stored program 9 and has no edited voice. The end of
            // the search must bring back the reference and must not mark the voice as edited.
            if (!isVoiceEdited) {
                additionalPart(number).write(EditState::ModeEditCompare, 0);
                multi.parts.getElement(number)->voice.writeAnyway(ProgramSelector::ProgramNumber, 9);
            }
            part(number).write(MultiPartParam8::VoiceToArpTypeSwitch, 1);
            arpeggio.parts.getElement(number)->param8.write(ArpeggioPartParam8::Loop, 0);
            const auto before = edited(c.mode.partSum);
            c.begin();
            // Two selections in a row show that the second one doesn't take the first found voice
            // for the one to go back to. Both show the same name, so only the number tells them
            // apart.
            for (const Byte program : {3, 4}) {
                c.select(program);
                EXPECT_EQ(voice(number).common.name.getString(), "Initialized Voice");
                EXPECT_EQ(multi.parts.getElement(number)->voice.value(ProgramSelector::ProgramNumber),
                          program);
            }
            c.end();
            EXPECT_EQ(differences(before, edited(c.mode.partSum)), "");
            EXPECT_EQ(editState(), 1);
            EXPECT_EQ(additionalPart(number).value(EditState::ModeEditCompare), isVoiceEdited);
        }
    }
}

TEST_F(MultiComparisons, SearchesForSeveralPartsLeaveEachAsItWas) {
    enter(MultiMode);
    edit(16, 2);
    const auto before = edited(16);
    // Both searches are begun before either selects or ends. Each part needs its own kept state:
    // with a single one, the second begin would overwrite what part 2 has to go back to.
    for (const std::uint16_t number : {2, 5}) client.beginCategorySearchOfMixVoice(number, true);
    for (const std::uint16_t number : {2, 5}) client.reflectMixVoiceForCategorySearch(UserMsb, 0, 3, number);
    for (const std::uint16_t number : {2, 5}) client.endCategorySearchOfMixVoice(number, true, true);
    EXPECT_EQ(differences(before, edited(16)), "");
}

TEST_F(MultiComparisons, NothingIsSearchedDuringAComparison) {
    constexpr std::uint16_t number = 2;
    Byte target = number;
    const struct {
        ProgramMode mode;
        std::function<std::uint32_t()> begin;
        std::function<std::uint32_t()> select;
        std::function<void()> end;
    } cases[] = {
        {multiMode, [&] { return client.beginCategorySearchOfMixVoice(number, true); },
         [&] { return client.reflectMixVoiceForCategorySearch(UserMsb, 0, 3, number); },
         [&] { client.endCategorySearchOfMixVoice(number, true, true); }},
        {performanceMode, [&] { return client.beginCategorySearchOfPerfVoice(number, target, 0, 0); },
         [&] { return client.reflectPerfVoiceForCategorySearch(UserMsb, 0, 3, 0, 0); },
         [&] { client.endCategorySearchOfPerfVoice(true); }},
        {performanceMode,
         [&] {
             constexpr Byte layer = 1, fromPerformance = 2;
             return client.beginCategorySearchOfPerfVoice(number, target, layer, fromPerformance);
         },
         [&] { return client.beginCategorySearchOfPerf(true); },
         [&] { client.endCategorySearchOfPerfVoice(true); }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.mode.name);
        enter(c.mode.mode);
        edit(c.mode.partSum, number);
        const auto before = edited(c.mode.partSum);
        setEditState(2);
        EXPECT_EQ(c.begin(), JOB::Result_EditCompareModeError);
        EXPECT_EQ(c.select(), JOB::Result_EditCompareModeError);
        // Nothing was begun, so this end has nothing to bring back. It must not end the
        // comparison, which the user started independently of the search.
        c.end();
        EXPECT_TRUE(isComparing());
        EXPECT_EQ(editState(), 2);
        setEditState(1);
        EXPECT_EQ(differences(before, edited(c.mode.partSum)), "");
    }
}

// Searches that have found something else than what is edited.
class FoundPrograms : public MultiComparisons {
protected:
    static constexpr std::uint16_t number = 2; // of the part that gets another voice

    // The begin leaves a found program in place of the edited one, and the end goes back. In
    // between, a test can do what it wants to check.
    struct Search {
        ProgramMode mode;
        std::function<void()> begin;
        std::function<void()> end;
    };
    const Search ofMixVoice{multiMode,
                            [this] {
                                client.beginCategorySearchOfMixVoice(number, true);
                                client.reflectMixVoiceForCategorySearch(UserMsb, 0, 3, number);
                            },
                            [this] { client.endCategorySearchOfMixVoice(number, true, true); }};
    const Search ofPerformanceVoice{performanceMode,
                                    [this] {
                                        Byte target = number;
                                        client.beginCategorySearchOfPerfVoice(number, target, 0, 0);
                                        client.reflectPerfVoiceForCategorySearch(UserMsb, 0, 3, 0, 0);
                                    },
                                    [this] { client.endCategorySearchOfPerfVoice(true); }};
    const Search ofPerformance{performanceMode,
                               [this] {
                                   client.beginCategorySearchOfPerf(true);
                                   client.reflectPerf(UserMsb, 0x41, 2);
                                   request(EvtTyp_TryComparisonOfPerfCtgrySrch, Kind_Main, UserMsb,
                                           Byte{0x41}, Byte{2});
                               },
                               [this] { client.endCategorySearchOfPerf(true, true); }};
};

TEST_F(FoundPrograms, GiveWayToTheEditedOneAlsoDuringAComparison) {
    const std::function<void()> compareProgram = [this] { setEditState(2); };
    const struct {
        const char* name;
        const Search& search;
        std::function<void()> compare;
    } cases[] = {
        {"voice of a multi, multi", ofMixVoice, compareProgram},
        {"voice of a multi, voice", ofMixVoice,
         [this] {
             additionalPart(number).write(EditState::ModeEditCompare, 1);
             additionalPart(number).write(EditState::ModeEditCompare, 2);
         }},
        {"voice of a multi, tried multi", ofMixVoice,
         [this] {
             client.changeComparisonOfMulti(1, true);
             client.reflectMultiForComparison(4);
         }},
        {"voice of a performance, performance", ofPerformanceVoice, compareProgram},
        {"performance, tried performance", ofPerformance,
         [this] {
             client.changeComparisonOfPerf(1, true);
             client.reflectPerfForComparison(UserMsb, 0x41, 4);
         }},
    };
    for (const auto& [name, search, compare] : cases) {
        SCOPED_TRACE(name);
        enter(search.mode.mode);
        edit(search.mode.partSum, number);
        const auto before = edited(search.mode.partSum);
        search.begin();
        // The comparison starts on top of the found program. The end of the search then has to
        // undo both, and what returns must be the edited program, not the found one.
        compare();
        EXPECT_TRUE(isComparing());
        search.end();
        EXPECT_FALSE(isComparing());
        EXPECT_EQ(differences(before, edited(search.mode.partSum)), "");
        EXPECT_EQ(additionalPart(number).value(EditState::ModeEditCompare), 1);
    }
}

TEST_F(FoundPrograms, GiveWayToTheEditedOneWhenTheModeChanges) {
    Byte volume = 0;
    for (const auto* search : {&ofMixVoice, &ofPerformanceVoice, &ofPerformance}) {
        const auto& mode = search->mode;
        SCOPED_TRACE(int{volume});
        enter(mode.mode);
        edit(mode.partSum, number);
        part(0).write(MultiPartParam8::Volume, ++volume); // or it could be what another search has left
        // As above, the part refers to program 9, so the recall has to bring back a reference
        // instead of an edited voice.
        additionalPart(number).write(EditState::ModeEditCompare, 0);
        multi.parts.getElement(number)->voice.writeAnyway(ProgramSelector::ProgramNumber, 9);
        const auto before = edited(mode.partSum);
        search->begin();
        // No end is called here. The change of mode has to finish the search and keep the edited
        // program for the recall, not the one that was found.
        enter(VoiceMode);
        enter(mode.mode);
        const auto recall = mode.mode == MultiMode ? EvtTyp_JobMixRecall : EvtTyp_JobPerfRecall;
        EXPECT_EQ(request(recall, Kind_End), JOB::Result_Success);
        EXPECT_EQ(differences(before, edited(mode.partSum)), "");
    }
}

TEST_F(MultiComparisons, ASearchEndsWithThePerformanceThatTheUserWants) {
    // Going back leads to the program from before the search, with the edits or as it was stored;
    // otherwise the found "Second" stays. In the second row the name "Edited" therefore gives way
    // to the stored "First".
    const struct {
        bool edited;
        bool goBack;
        bool withEdited;
        const char* name;
        bool isRecalled;
    } cases[] = {
        {true, true, true, "Edited", false},    {true, true, false, "First", false},
        {true, false, false, "Second", true},   {false, true, true, "First", false},
        {false, false, false, "Second", false},
    };
    enter(PerformanceMode);
    storeNamed("Second", performanceMode, 2);
    storeNamed("First", performanceMode, 1);
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.edited << c.goBack << c.withEdited);
        multi.common.name.setString(c.edited ? "Edited" : "First", false);
        setEditState(c.edited);
        client.beginCategorySearchOfPerf(true);
        request(EvtTyp_TryComparisonOfPerfCtgrySrch, Kind_Main, UserMsb, Byte{0x41}, Byte{2});
        EXPECT_EQ(name(), "Second");
        client.endCategorySearchOfPerf(c.goBack, c.withEdited);
        EXPECT_EQ(name(), c.name);
        // The program counts as edited only when there was an edit and the user goes back to it
        // with its edits, which is the first row alone.
        EXPECT_EQ(editState(), c.goBack && c.withEdited && c.edited);
        if (!c.isRecalled) continue;
        // Keeping the found performance must not lose the edit, which a recall still brings back.
        client.jobPerfRecall();
        EXPECT_EQ(name(), "Edited");
    }
}

TEST_F(MultiComparisons, ACreatorAddsAPartThatIsFree) {
    enum : Byte { Layer = 1, Split, Drum };
    // The new part is the first free one, or for a drum the last free one: with parts 0 and 3
    // played, a drum gets 2. When all others are played, the last part other than the current one
    // is replaced, so current 3 gives 2 and current 2 gives 3. The current part is never the
    // target, even when it is switched off, as in the row that gives 3.
    const struct {
        Byte kind;
        std::array<bool, 4> played;
        Byte current;
        Byte target;
    } cases[] = {
        {Layer, {true, false, false, false}, 0, 1}, {Drum, {true, false, false, true}, 0, 2},
        {Layer, {true, true, true, true}, 3, 2},    {Layer, {true, true, true, true}, 2, 3},
        {Layer, {false, true, true, true}, 0, 3},   {Split, {false, true, false, false}, 1, 0},
    };
    enter(PerformanceMode);
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << int{c.kind} << " from " << int{c.current});
        edit(4, c.current);
        for (std::uint16_t i = 0; i < 4; ++i) part(i).write(MultiPartParam8::PartSwitch, c.played[i]);
        part(c.current).write(MultiPartParam8::SplitHiLo, 0);
        additional.common.param8.write(ADD::CommonParam8::CurrentSelectPart, c.current);
        const auto before = edited(4);
        bridge.takeMessages();

        // Goes in as the current part and comes back as the one that was chosen.
        Byte target = c.current;
        EXPECT_EQ(client.beginCategorySearchOfPerfVoice(c.current, target, c.kind, 2), JOB::Result_Success);
        EXPECT_EQ(target, c.target);
        EXPECT_EQ(client.reflectPerfVoiceForCategorySearch(UserMsb, 0, 3, 60, 1), JOB::Result_Success);
        EXPECT_EQ(part(c.target).value(MultiPartParam8::PartSwitch), 1);
        EXPECT_EQ(multi.parts.getElement(c.target)->voice.value(ProgramSelector::ProgramNumber), 3);
        // In a split the two parts take opposite sides, 1 for the new part and 2 for the current
        // one. The other kinds leave both at 0.
        const bool isSplit = c.kind == Split;
        EXPECT_EQ(part(c.target).value(MultiPartParam8::SplitHiLo), isSplit ? 1 : 0);
        EXPECT_EQ(part(c.current).value(MultiPartParam8::SplitHiLo), isSplit ? 2 : 0);
        EXPECT_EQ(arpeggio.parts.getElement(c.target)->param8.value(ArpeggioPartParam8::NoteMute),
                  c.kind == Drum);

        EXPECT_EQ(client.endCategorySearchOfPerfVoice(true), JOB::Result_Success);
        EXPECT_EQ(differences(before, edited(4)), "");
        EXPECT_EQ(additional.common.param8.value(ADD::CommonParam8::CurrentSelectPart), c.current);
        // While the split lasts, writing the side of one part sets the other to the opposite.
        // After the end, a 2 written here must leave the current part at 0.
        part(c.target).write(MultiPartParam8::SplitHiLo, 2);
        EXPECT_EQ(part(c.current).value(MultiPartParam8::SplitHiLo), 0) << "the split is over";
    }
}

TEST_F(MultiComparisons, ASecondCreatorEndsTheSplitOfTheFirst) {
    const auto side = [this](std::uint16_t i) { return part(i).value(MultiPartParam8::SplitHiLo); };
    enter(PerformanceMode);
    client.jobPerfInit(); // the first part plays alone
    // The second pass begins while the first creator has not been ended. User 0 gets part 1, then
    // user 1 gets part 2, and in each pass a 1 written to the new part turns the user's side into
    // 2.
    for (Byte user = 0; user < 2; ++user) {
        Byte target = user;
        additional.common.param8.write(ADD::CommonParam8::CurrentSelectPart, user);
        client.beginCategorySearchOfPerfVoice(user, target, 2, 2);
        EXPECT_EQ(target, user + 1);
        part(target).write(MultiPartParam8::SplitHiLo, 1);
        EXPECT_EQ(side(user), 2);
    }
    // If parts 0 and 1 were still tied together, the 1 written to part 1 would turn part 0 into 2.
    // It stays at 0, so the second creator has taken over.
    part(0).write(MultiPartParam8::SplitHiLo, 0);
    part(1).write(MultiPartParam8::SplitHiLo, 1);
    EXPECT_EQ(side(0), 0);
    client.endCategorySearchOfPerfVoice(false);
    // After the end, parts 1 and 2 are independent too, so part 1 keeps the 1 it was given.
    part(2).write(MultiPartParam8::SplitHiLo, 0);
    EXPECT_EQ(side(1), 1);
}

TEST_F(MultiComparisons, ACreatorMakesAPerformanceOfTheVoiceThatWasPlayed) {
    // The drum goes to the last part and leaves 1 and 2 silent, while the other kinds take part 1,
    // next to the played voice in part 0.
    const struct {
        Byte kind;
        Byte target;
        std::array<int, 4> played;
    } cases[] = {{1, 1, {1, 1, 0, 0}}, {2, 1, {1, 1, 0, 0}}, {3, 3, {1, 0, 0, 1}}};
    enter(PerformanceMode);
    storeNamed("Selected", performanceMode, 6);
    enter(VoiceMode);
    voice(0).common.name.setString("Played", false);
    // This pan and the arpeggio value below are recognizable values that the new performance must
    // take over from the played voice.
    voice(0).common.param8.write(VoiceCommonParam8::Pan, 20);
    arpeggio.common.param16.write(0, 222);
    request(EvtTyp_StoreOfVoice, Kind_Main, UserMsb, Byte{8}, Byte{1}, Byte{0});
    for (const auto& c : cases) {
        SCOPED_TRACE(int{c.kind});
        enter(PerformanceMode);
        // Selects the performance that the end of the creator has to bring back, since the new one
        // replaces it with number 0 in the meantime.
        client.reflectPerf(UserMsb, 0x41, 6);
        Byte target = 0;
        // The last argument is 1 here and 2 in the tests that start from a performance: with 1, a
        // new performance is made around the played voice.
        EXPECT_EQ(client.beginCategorySearchOfPerfVoice(0, target, c.kind, 1), JOB::Result_Success);
        EXPECT_EQ(target, c.target);
        EXPECT_EQ(name(), "New Performance");
        EXPECT_EQ(voice(0).common.name.getString(), "Played");
        EXPECT_EQ(part(0).value(MultiPartParam8::Pan), 20);
        EXPECT_EQ(arpeggio.common.param16.value(0), 222);
        for (std::uint16_t i = 0; i < 4; ++i)
            EXPECT_EQ(part(i).value(MultiPartParam8::PartSwitch), c.played[i]) << i;
        EXPECT_EQ(additional.performance.param8.value(ProgramSelector::CurrentNumber), 0);

        client.endCategorySearchOfPerfVoice(true);
        EXPECT_EQ(name(), "Selected");
        EXPECT_EQ(editState(), 0);
        EXPECT_EQ(additional.performance.param8.value(ProgramSelector::CurrentNumber), 6);
        // The next case has to come from voice mode again, as its new performance is made of the
        // voice played there.
        enter(VoiceMode);
    }
}

TEST_F(MultiComparisons, AMultiThatIsSelectedDuringAComparisonIsShown) {
    enter(MultiMode);
    storeNamed("Other", multiMode, 5);
    edit(16, 2);
    const auto before = edited(16);
    setEditState(2);
    for (const auto& select :
         std::initializer_list<std::function<void()>>{[this] { client.reflectMulti(5, true); },
                                                      [this] { client.reflectMultiCommon(5, true, true); }}) {
        // Puts another program in place first. On the second pass multi 5 would otherwise be shown
        // already, and the selection would prove nothing.
        client.reflectMulti(6, true);
        select();
        EXPECT_EQ(name(), "Other");
        // The comparison still goes on with the selected multi, so a write must not stick to that
        // one either.
        multi.common.name.setString("Frozen", false);
        EXPECT_EQ(name(), "Other");
    }
    // A copy and the trial of a copy are both refused while a comparison is in progress.
    EXPECT_EQ(client.jobMixCopyPart(1, 5, 3, 4), JOB::Result_EditCompareModeError);
    EXPECT_EQ(client.beginComparisonOfMixCopyPart(), JOB::Result_EditCompareModeError);
    // The selections have changed only what the comparison shows. Returning to state 1 still leads
    // to the edited program.
    setEditState(1);
    EXPECT_EQ(differences(before, edited(16)), "");
}

} // namespace

} // namespace CMA
