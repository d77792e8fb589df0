/*
 * Runs stores, loads, copies and initialisations of multis and performances through the client and
 * the assistant, and checks what they leave in the shared models. Each test enters a mode first,
 * since which jobs are accepted depends on it. The checks then look at returned results, edit
 * state, progress, model values and the messages taken from the bridge. Many tests walk a table of
 * cases, and put the models back to a known state before each case, so that only the job under
 * test can explain a difference.
 */
#include "cma/jobs/tests/multijobtest.h"
#include "cma/models/tests/livemodels.h"

#include <gmock/gmock.h>

#include <functional>

namespace CMA {

namespace {

// Adds to the shared test base a snapshot of the program models, a way to shorten its places to
// nodes, and access to the audio inputs.
class MultiJobs : public MultiJobTest {
protected:
    // Taken once before and once after a job, so that comparing the two by place shows which bytes
    // the job touched. The prefixes given here become the first parts of the places that nodeOf
    // cuts.
    Values programs() {
        Values values;
        addValues(values, multi, "multi");
        addValues(values, arpeggio.common, "arpeggio.common");
        addValues(values, arpeggio.parts, "arpeggio.parts");
        return values;
    }
    // The node at the second place of the tree, and the number where there are several.
    static std::string nodeOf(const std::string& place) {
        // With "multi.common.x" the second dot ends the result, "multi.common". With
        // "multi.parts.2.x" a digit follows that dot, so the cut moves to the third one and gives
        // "multi.parts.2". A place without a second dot is returned whole: npos is tested before
        // the next character is read.
        const auto second = place.find('.', place.find('.') + 1);
        const bool isNumber = second != std::string::npos && std::isdigit(place[second + 1]);
        return place.substr(0, isNumber ? place.find('.', second + 1) : second);
    }
    ModelParams<Byte>& input(std::uint16_t i) { return multi.audioInputParts.getElement(i)->param8; }
};

TEST_F(MultiJobs, AStoredProgramComesBackWhole) {
    // Both stores are held as std::function because two lambdas have different types, and the
    // pairs in the list below must share one.
    const std::function<std::uint32_t(Byte)> storeMulti = [this](Byte number) {
        return client.storeMix(number, true);
    };
    const std::function<std::uint32_t(Byte)> storePerformance = [this](Byte number) {
        return client.storePerf(2, number, true);
    };
    for (const auto& [c, store] : {std::pair{multiMode, storeMulti}, {performanceMode, storePerformance}}) {
        SCOPED_TRACE(c.name);
        enter(c.mode);
        edit(c.partSum, 2);
        // These two writes come before the snapshot because the reloaded program is compared with
        // it: the part has to look already as a load will leave it, with its edit mark cleared.
        additionalPart(2).write(EditState::ModeEditCompare, 0);
        multi.parts.getElement(2)->voice.writeAnyway(ProgramSelector::ProgramNumber, 9); // as it is stored
        const auto before = edited(c.partSum);
        EXPECT_EQ(store(5), JOB::Result_Success);
        EXPECT_EQ(editState(), 0);
        EXPECT_EQ(progress(), 1);

        const bool isMulti = c.mode == MultiMode;
        const auto type = isMulti ? ContSrv::ContType_Multi : ContSrv::ContType_Performance;
        // Performances are counted through their banks of 128, so number 5 of bank 2 is content 2
        // * 128 + 5 = 261.
        const std::uint32_t number = isMulti ? 5 : 2 * 128 + 5;
        std::string stored;
        assistant.getWork()->getContentName(type, number, stored);
        // Only the end is compared, which leaves open what the stored content name has in front of
        // the program's own.
        EXPECT_TRUE(stored.ends_with(name())) << stored;

        // Loads the next number first, where nothing was stored, so that the edited values are
        // gone from the models. What the second request brings back can then only come from the
        // stored content.
        request(EvtTyp_ReflectOfMulti, Kind_Main, type, number + 1, Byte{1});
        EXPECT_TRUE(name().starts_with("Initialized"));
        request(EvtTyp_ReflectOfMulti, Kind_Main, type, number, Byte{1});
        EXPECT_EQ(differences(before, edited(c.partSum)), "");
        EXPECT_EQ(editState(), 0);
    }
    // Bank 2 appears as Lsb 0x42, which is 0x40 + 2. These checks stand after the loop, so the
    // number of the multi must also outlast the change to performance mode.
    EXPECT_EQ(additional.performance.param8.value(ProgramSelector::Lsb), 0x42);
    for (const auto element : {ProgramSelector::ProgramNumber, ProgramSelector::CurrentNumber})
        EXPECT_EQ(additional.performance.param8.value(element), 5);
    for (const auto element : {ADD::MultiParam8::ProgramNumber, ADD::MultiParam8::CurrentNumber})
        EXPECT_EQ(additional.multi.param8.value(element), 5);
}

// A refused store must leave no trace: the edit state stays 1, the current numbers stay 0 and
// nothing is sent. Progress ends at 2, where a successful store ends at 1. Number 128 is one past
// the last, 127; a multi reports it as content that can't be opened, a performance as a wrong
// argument.
TEST_F(MultiJobs, AProgramThatCantBeStoredStaysEdited) {
    const struct {
        ProgramMode mode;
        std::function<std::uint32_t()> store;
        std::uint32_t result;
    } cases[] = {
        {multiMode, [this] { return client.storeMix(128, true); }, JOB::Result_OpenContentsError},
        {performanceMode, [this] { return storePerformance(0x44, 0); }, JOB::Result_ArgumentError},
        {performanceMode, [this] { return storePerformance(0x40, 128); }, JOB::Result_ArgumentError},
    };
    for (const auto& c : cases) {
        enter(c.mode.mode);
        edit(c.mode.partSum, 2);
        // Drops what entering the mode and editing have sent, so that the empty list expected
        // below speaks of the store alone.
        bridge.takeMessages();
        EXPECT_EQ(c.store(), c.result);
        EXPECT_EQ(editState(), 1);
        EXPECT_EQ(progress(), 2);
        EXPECT_EQ(additional.multi.param8.value(ADD::MultiParam8::CurrentNumber), 0);
        EXPECT_EQ(additional.performance.param8.value(ProgramSelector::CurrentNumber), 0);
        EXPECT_EQ(bridge.takeMessages(), std::vector<std::string>{});
    }
}

TEST_F(MultiJobs, BlocksAreCopiedToTheirLike) {
    // Block 0 is the common block, 1 to 16 are the parts and 17 and 18 the audio inputs, so source
    // 3 lands in "multi.parts.2". Source and target must be of the same sort: 0 to 1 and 16 to 17
    // are refused, as are 19, which doesn't exist, and copying the current part 3 onto itself.
    const struct {
        bool fromStored;
        Byte source;
        Byte target;
        std::uint32_t result;
        std::vector<std::string> changed; // nodes
    } cases[] = {
        {true,
         0,
         0,
         JOB::Result_Success,
         {"arpeggio.common", "multi.chorus", "multi.common", "multi.masterEffect", "multi.masterEq",
          "multi.reverb"}},
        {true, 3, 3, JOB::Result_Success, {"arpeggio.parts.2", "multi.parts.2"}},
        {true, 3, 16, JOB::Result_Success, {"arpeggio.parts.15", "multi.parts.15"}},
        {true, 17, 17, JOB::Result_Success, {"multi.adInsertion", "multi.audioInputParts.0", "multi.common"}},
        {true, 17, 18, JOB::Result_Success, {"multi.audioInputParts.1"}},
        {true, 18, 17, JOB::Result_Success, {"multi.audioInputParts.0"}},
        {false, 3, 3, JOB::Result_ArgumentError, {}},
        {true, 0, 1, JOB::Result_ArgumentError, {}},
        {true, 16, 17, JOB::Result_ArgumentError, {}},
        {true, 19, 17, JOB::Result_ArgumentError, {}},
    };
    enter(MultiMode);
    // Edits before storing, so that the stored blocks differ from initial ones and a copy shows up
    // as a change.
    edit(16, 2);
    EXPECT_EQ(client.storeMix(5, true), JOB::Result_Success);
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << int{c.source} << " to " << int{c.target});
        // Every case starts from initial models; otherwise blocks copied by an earlier case would
        // already match and not be counted as changed.
        multi.initialize(false);
        arpeggio.initialize(false, false, false);
        const auto before = programs();
        EXPECT_EQ(client.jobMixCopyPart(c.fromStored, 5, c.source, c.target), c.result);
        std::vector<std::string> changed;
        for (const auto& [place, bytes] : programs()) {
            if (bytes != before.at(place)) changed.push_back(nodeOf(place));
        }
        // std::unique drops only neighbours, so this needs the places of one node to follow each
        // other. The expected lists are written in that same alphabetical order.
        changed.erase(std::unique(changed.begin(), changed.end()), changed.end());
        EXPECT_EQ(changed, c.changed);
        // A part copied to another place doesn't bring its receive channel along: after 3 to 16
        // the last part still listens to channel 15.
        for (std::uint16_t i = 0; i < 16; ++i) EXPECT_EQ(part(i).value(MultiPartParam8::ReceiveChannel), i);
    }
}

TEST_F(MultiJobs, MixingVoicesGoAlongWithTheirMulti) {
    constexpr Byte MixingVoices = 0x3C;
    enter(MultiMode);
    // Stores a mixing voice from part 4 as number 3, then lets part 4 of the multi select exactly
    // that voice. The multi stored afterwards as number 5 thus refers to a voice that has to
    // travel with it.
    voice(4).common.name.setString("Mixed", false);
    EXPECT_EQ(client.storeMixVoice(4, UserMsb, MixingVoices, 3, true), JOB::Result_Success);
    auto& selection = multi.parts.getElement(4)->voice;
    selection.write(ProgramSelector::Msb, UserMsb);
    selection.write(ProgramSelector::Lsb, MixingVoices);
    selection.writeAnyway(ProgramSelector::ProgramNumber, 3);
    bridge.takeMessages();
    EXPECT_EQ(client.storeMix(5, true), JOB::Result_Success);
    EXPECT_THAT(bridge.takeMessages(), testing::Contains("F0 7D 10 7F 0D 70 00 09 05 F7"));
    std::uint32_t mixingVoice;
    EXPECT_EQ(client.getVoiceContentsNumber(5, 4, mixingVoice), JOB::Result_Success);
    // Msb, Lsb and program number are packed one byte each: 0x3F, then 0x3C for the mixing voices,
    // then 3.
    EXPECT_EQ(mixingVoice, 0x3F3C03);

    // Wipes the voice of part 4, so that the name "Mixed" can only return by loading multi 5.
    voice(4).initialize(0);
    client.reflectMulti(5, true);
    EXPECT_EQ(voice(4).common.name.getString(), "Mixed");

    // Counts the mixing voices kept with stored multi 5; the capacity is filled in by the call but
    // not needed here.
    const auto count = [this] {
        std::uint32_t used = 0;
        std::uint32_t capacity = 0;
        assistant.getWork()->getMixingVoiceSum(ContSrv::ContType_Multi, 5, used, capacity);
        return used;
    };
    EXPECT_EQ(count(), 1);
    // Initialising the common block, all 16 parts and both inputs one by one keeps the stored
    // mixing voice. Only the first flag, which initialises the multi as a whole, removes it, and
    // does so without a store.
    client.jobMixInit(0, 0, 1, 0xFFFF, 3);
    EXPECT_EQ(count(), 1);
    client.jobMixInit(1, 1, 0, 0, 0);
    EXPECT_EQ(count(), 0);
}

TEST_F(MultiJobs, OnlyWhatIsSelectedIsInitialised) {
    // A sample of the parts: the first two, one in the middle and the last. Mask 0x8001 has bits 0
    // and 15 set and gives "i--i"; a performance reaches only its four parts, so a whole
    // initialisation gives "ii--".
    const std::uint16_t parts[] = {0, 1, 9, 15};
    const struct {
        ProgramMode mode;
        // A multi takes three flags followed by two masks, a performance seven flags and no mask.
        // In the last case the flag at index 3 stands for part 1 and the one at index 6 for the
        // first input, hence "-i--" and "i-".
        std::vector<Byte> flags; // before the mask of parts
        std::uint16_t partMask;
        Byte audioMask;
        const char* name;
        const char* parts; // i: initialised, -: as it was
        const char* inputs;
    } cases[] = {
        {multiMode, {1, 0, 0}, 0, 0, "Initialized Multi", "iiii", "ii"},
        {multiMode, {1, 1, 0}, 0, 0, "GM", "iiii", "ii"},
        {multiMode, {0, 0, 0}, 0x8001, 0, "Edited", "i--i", "--"},
        {multiMode, {0, 0, 1}, 0, 2, "Initialized Multi", "----", "-i"},
        {performanceMode, {1, 0, 0, 0, 0, 0, 0}, 0, 0, "InitializedPerform", "ii--", "ii"},
        {performanceMode, {0, 0, 0, 1, 0, 0, 1}, 0, 0, "Edited", "-i--", "i-"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.mode.name << " " << int{c.flags[0]} << int{c.flags[1]});
        enter(c.mode.mode);
        multi.initialize(false);
        multi.common.name.setString("Edited", false);
        // Volume 1 serves as a mark: it differs from the initial value, so a part or input that
        // still has it was left alone.
        for (std::uint16_t i = 0; i < 16; ++i) part(i).write(MultiPartParam8::Volume, 1);
        for (std::uint16_t i = 0; i < 2; ++i) input(i).write(AudioInputPartParam8::Volume, 1);
        // Cleared so that the 1 expected afterwards must come from the job itself.
        setEditState(0);
        // The argument is written by hand because its length depends on the mode. The order is
        // kind, flags, then for a multi the 16-bit part mask and the 8-bit input mask; without the
        // rewind the job would start reading at the end.
        EvtSrv::MemoryHolder arg;
        arg.write<Byte>(Kind_Main);
        for (const auto flag : c.flags) arg.write(flag);
        if (c.mode.mode == MultiMode) {
            arg.write(c.partMask);
            arg.write(c.audioMask);
        }
        arg.rewind();
        assistant.receiveMain("", c.mode.mode == MultiMode ? EvtTyp_JobMixInit : EvtTyp_JobPerfInit, &arg,
                              nullptr);
        EXPECT_EQ(name(), c.name);
        EXPECT_EQ(editState(), 1);
        std::string initialised;
        for (const auto i : parts) initialised += volume(i) == 1 ? "-" : "i";
        EXPECT_EQ(initialised, c.parts);
        initialised.clear();
        for (std::uint16_t i = 0; i < 2; ++i)
            initialised += input(i).value(AudioInputPartParam8::Volume) == 1 ? "-" : "i";
        EXPECT_EQ(initialised, c.inputs);
    }
}

TEST_F(MultiJobs, AGeneralMidiMultiHasDrumsOnPartTen) {
    enter(MultiMode);
    client.jobMixInit(1, 1, 0, 0, 0);
    // Parts are counted from 0, so part ten is index 9. It alone has Msb 0x7F and voice type 1;
    // the others have 0 for both.
    for (std::uint16_t i = 0; i < 16; ++i) {
        EXPECT_EQ(multi.parts.getElement(i)->voice.value(ProgramSelector::Msb), i == 9 ? 0x7F : 0);
        EXPECT_EQ(voice(i).getVoiceType(), i == 9);
    }
}

TEST_F(MultiJobs, AnInitialPerformancePlaysOnePartAndTheInputInsertion) {
    enter(MultiMode);
    multi.initialize(false); // gives all insertion units to parts
    enter(PerformanceMode);
    client.jobPerfInit();
    for (std::uint16_t i = 0; i < 4; ++i) EXPECT_EQ(part(i).value(MultiPartParam8::PartSwitch), i == 0);
    EXPECT_EQ(input(0).value(AudioInputPartParam8::InsertionSwitch), 1);
}

TEST_F(MultiJobs, APerformanceIsCopiedToThePartsThatThereAre) {
    // Part 1 of the performance is switched off and is skipped, but its place stays free. Target 3
    // therefore changes 3, 5 and 6. With target 14 only 14 is left: 15 belongs to the skipped
    // part, and 16 and 17 don't exist.
    const struct {
        std::uint16_t target;
        std::vector<std::uint16_t> changed;
    } cases[] = {{3, {3, 5, 6}}, {12, {12, 14, 15}}, {14, {14}}};
    enter(PerformanceMode);
    for (std::uint16_t i = 0; i < 4; ++i) {
        // Volumes 50 to 53 tell which source part arrived where, and Loop 0 marks the arpeggio
        // part, since an initial one has Loop on.
        part(i).write(MultiPartParam8::PartSwitch, i != 1);
        part(i).write(MultiPartParam8::Volume, 50 + i);
        arpeggio.parts.getElement(i)->param8.write(ArpeggioPartParam8::Loop, 0);
    }
    storeNamed("Quartet", performanceMode, 7);
    enter(MultiMode);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.target);
        multi.initialize(false);
        arpeggio.initialize(false, false, false);
        multi.common.name.setString("Multi", false);
        EXPECT_EQ(client.jobMixCopyPerf(1, 7, true, true, true, true, true, true, c.target),
                  JOB::Result_Success);
        EXPECT_EQ(name(), "Multi");
        std::vector<std::uint16_t> changed;
        // Volume and arpeggio must be copied together or not at all, so a part with initial volume
        // 100 must still loop. For target 3, part 5 has volume 50 + 5 - 3 = 52. All copied parts
        // receive on the channel of the target, so they sound together.
        for (std::uint16_t i = 0; i < 16; ++i) {
            const bool isLooping = arpeggio.parts.getElement(i)->param8.value(ArpeggioPartParam8::Loop) != 0;
            EXPECT_EQ(volume(i) == 100, isLooping) << i;
            if (isLooping) continue;
            changed.push_back(i);
            EXPECT_EQ(volume(i), 50 + i - c.target);
            EXPECT_EQ(part(i).value(MultiPartParam8::ReceiveChannel), c.target);
        }
        EXPECT_EQ(changed, c.changed);
    }
    // One argument at a time is just out of range: bank 4, number 128 and target part 16.
    for (const std::array<Byte, 3> wrong : {std::array<Byte, 3>{4, 0, 0}, {0, 128, 0}, {0, 0, 16}})
        EXPECT_EQ(client.jobMixCopyPerf(wrong[0], wrong[1], true, true, true, true, true, true, wrong[2]),
                  JOB::Result_ArgumentError);
}

TEST_F(MultiJobs, TheEffectsOfVoiceModeAreCopiedOneByOne) {
    using Type = EffectParameterSpecTableInterface;
    auto& system = *assistant.getSystemModel();
    const auto effects = [this] {
        return std::array<int, 4>{
            multi.chorus.param16.value(Type::Type), multi.reverb.param16.value(Type::Type),
            multi.masterEffect.param16.value(Type::Type), multi.masterEq.param8.value(0)};
    };
    enter(VoiceMode);
    multi.chorus.param16.write(Type::Type, 2);
    multi.reverb.param16.write(Type::Type, 3);
    request(EvtTyp_StoreOfVoice, Kind_Main, UserMsb, Byte{8}, Byte{1}, Byte{0});
    system.masterEffect.param16.write(Type::Type, 4);
    system.masterEq.param8.write(0, 70);
    const auto wanted = effects();
    // In voice mode chorus and reverb belong to the voice and are read from the edited program,
    // whereas master effect and master EQ come from the system model.
    const std::array<int, 4> all{wanted[0], wanted[1], system.masterEffect.param16.value(Type::Type), 70};
    for (const auto& mode : {multiMode, performanceMode}) {
        SCOPED_TRACE(mode.name);
        const bool isMulti = mode.mode == MultiMode;
        enter(mode.mode);
        multi.initialize(false);
        // The expectation grows by one effect per pass. After pass 1 chorus and reverb are copied
        // and the other two are still initial, so a flag that also touched a neighbour would be
        // noticed.
        auto expected = effects();
        for (std::size_t i = 0; i < 4; ++i) {
            const std::array<bool, 4> flags{i == 0, i == 1, i == 2, i == 3};
            expected[i] = all[i];
            isMulti ? client.jobMixCopyVoice(8, 1, flags[0], flags[1], flags[2], flags[3])
                    : client.jobPerfCopyVoice(8, 1, flags[0], flags[1], flags[2], flags[3]);
            EXPECT_EQ(effects(), expected) << i;
        }
        // Asks for a bank that doesn't exist, with the last flag, the master EQ, always set. The
        // performance request carries the Msb before the bank, the multi request doesn't. Only
        // with reverb is a voice needed, so only then does the bank matter.
        const auto ask = [&](Byte bank, bool reverb) {
            return isMulti ? request(EvtTyp_JobMixCopy_Voice, Kind_Main, bank, Byte{0}, Byte{0}, Byte{reverb},
                                     Byte{0}, Byte{1})
                           : request(EvtTyp_JobPerfCopy_Voice, Kind_Main, UserMsb, bank, Byte{0}, Byte{0},
                                     Byte{reverb}, Byte{0}, Byte{1});
        };
        EXPECT_EQ(ask(0x77, true), JOB::Result_ArgumentError);
        EXPECT_EQ(ask(0x77, false), JOB::Result_Success) << "no voice is read";
    }
}

TEST_F(MultiJobs, EachPartTellsWhenItsVoiceChangesAndWhenItHas) {
    // Every way reaches the part at index 3: mask 8 is bit 3, and block 4 of a part copy is
    // "multi.parts.3". The order counts, because the last entry ends the comparison that the one
    // before it began.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"multi", [this] { client.reflectMulti(5, true); }},
        {"initial multi", [this] { client.reflectInitialMulti(0, true); }},
        {"part", [this] { client.reflectMultiPart(3, true, true); }},
        {"initialisation", [this] { client.jobMixInit(0, 0, 0, 8, 0); }},
        {"copied part", [this] { client.jobMixCopyPart(1, 5, 1, 4); }},
        {"copied performance",
         [this] { client.jobMixCopyPerf(0, 0, false, false, false, false, false, false, 3); }},
        {"search", [this] { client.reflectMixVoiceForCategorySearch(UserMsb, 0, 3, 3); }},
        {"recall", [this] { client.jobMixRecall(); }},
        {"comparison",
         [this] {
             setEditState(1);
             setEditState(2);
         }},
        {"its end", [this] { setEditState(1); }},
    };
    enter(MultiMode);
    client.storeMix(5, true);
    setEditState(1); // for the recall
    for (const auto& [name, load] : ways) {
        NewsUpdater<Byte> news(additionalPart(3));
        load();
        // The leading space keeps " 7=0" from matching inside "17=0". If 7 was never told, find
        // gives npos, the largest value, and the comparison below fails as it should. A missing 8
        // is caught by the check of the ending.
        const auto told = " " + news.take();
        EXPECT_LT(told.find(" 7=0"), told.rfind(" 8=0")) << name << told;
        EXPECT_TRUE(told.ends_with(" 8=0")) << name << told;
    }
}

TEST_F(MultiJobs, ALoadedMultiIsNotSentBack) {
    enter(MultiMode);
    edit(16, 2);
    client.storeMix(5, true);
    // Loads another multi in between, so that loading 5 again really changes values. Those changes
    // must not go out as messages.
    client.reflectMulti(6, true);
    bridge.takeMessages();
    client.reflectMulti(5, true);
    EXPECT_EQ(bridge.takeMessages(), std::vector<std::string>{});
    client.reflectMultiPart(3, true, true);
    EXPECT_EQ(bridge.takeMessages(), std::vector<std::string>{});
    // Index 16, one past the sixteen parts, is still accepted and sends exactly one message; 17 is
    // refused.
    EXPECT_EQ(client.reflectMultiPart(16, true, true), JOB::Result_Success);
    EXPECT_EQ(bridge.takeMessages(), std::vector<std::string>{"F0 7D 10 7F 0D 0A 00 01 05 F7"});
    EXPECT_EQ(client.reflectMultiPart(17, true, true), JOB::Result_ArgumentError);
}

TEST_F(MultiJobs, TheStoredMultiIsLoadedBeforeAStoreWithoutAnEndOfTheEdit) {
    enter(MultiMode);
    storeNamed("Stored", multiMode, 5);
    edit(16, 2);
    // Unlike a normal load, which sets the edit state to 0, this one replaces the values but
    // leaves both the edit state and the edit mark of the part at 1.
    EXPECT_EQ(request(EvtTyp_ReflectOfMultiAtPreStore, Kind_Main, std::uint32_t{5}), JOB::Result_Success);
    EXPECT_EQ(name(), "Stored");
    EXPECT_EQ(editState(), 1);
    EXPECT_EQ(additionalPart(2).value(EditState::ModeEditCompare), 1);
}

TEST_F(MultiJobs, ADamagedMultiIsAnInitialOne) {
    enter(MultiMode);
    storeNamed("Whole", multiMode, 5);
    std::string path;
    assistant.getWork()->getDataFilePath(ContSrv::ContType_Multi, 5, path);
    const auto whole = bytesOf(path);
    // Offset of the 4-byte number of parts, highest byte first. The parts follow at 348 with 76
    // bytes each, and every part has 56 more at the end of the file, which makes the 132 per part
    // in the size: 388 + 132 * 16 = 2500.
    constexpr std::size_t partSum = 344;
    constexpr std::size_t part = 76;
    ASSERT_EQ(whole.size(), 388 + 132 * 16);

    // Overwrites the stored file, then loads multi 6 before 5, so that the name returned can't be
    // left over from an earlier load.
    const auto load = [&](std::vector<Byte> bytes) {
        ContSrv::File::setFile(path, bytes.data(), static_cast<std::uint32_t>(bytes.size()));
        client.reflectMulti(6, true);
        client.reflectMulti(5, true);
        return name();
    };
    // Cuts the file at ten lengths, from 0 to 2259, none of them complete.
    for (std::size_t size = 0; size < whole.size(); size += 251)
        EXPECT_EQ(load({whole.begin(), whole.begin() + size}), "Initialized Multi") << size;
    auto tooManyParts = whole;
    // Sets the highest byte of the number of parts, turning 16 into 0x80000010, far more than the
    // file holds.
    tooManyParts[partSum] = 0x80;
    EXPECT_EQ(load(tooManyParts), "Initialized Multi");
    // The damaged file is still in place here. A load falls back to an initial multi, but a copy
    // and a voice query report the error, and the query still sets its output to Void.
    EXPECT_EQ(client.jobMixCopyPart(1, 5, 3, 4), JOB::Result_OpenContentsError);
    std::uint32_t voiceNumber;
    EXPECT_EQ(client.getVoiceContentsNumber(5, 0, voiceNumber), JOB::Result_OpenContentsError);
    EXPECT_EQ(voiceNumber, ContSrv::ContentNumber_Void);

    // Builds a consistent file of 17 parts: one more block of 76 bytes, one more of 56 at the end,
    // and the number changed to match. The iterators point into the untouched original, so growing
    // the copy doesn't invalidate them. The file loads, yet index 16 stays out of range for
    // queries.
    auto oneMorePart = whole;
    const auto firstPart = whole.begin() + partSum + 4;
    oneMorePart.insert(oneMorePart.begin() + partSum + 4, firstPart, firstPart + part);
    oneMorePart.insert(oneMorePart.end(), whole.end() - 56, whole.end());
    oneMorePart[partSum + 3] = 17;
    EXPECT_EQ(load(oneMorePart), "Whole");
    EXPECT_EQ(client.getVoiceContentsNumber(5, 16, voiceNumber), JOB::Result_ArgumentError);
}

TEST_F(MultiJobs, RequestsOutOfPlaceChangeNothing) {
    using namespace JOB;
    // Each request is sent without an argument buffer. Where the mode doesn't allow the job, the
    // state error is expected instead, so the mode must be checked before the buffer.
    const struct {
        std::uint32_t eventType;
        std::uint32_t inPerformanceMode;
        std::uint32_t inMultiMode;
    } cases[] = {
        {EvtTyp_ReflectOfMulti, Result_NoneArgumentBufferError, Result_NoneArgumentBufferError},
        {EvtTyp_ReflectOfMultiAtPreStore, Result_NoneArgumentBufferError, Result_NoneArgumentBufferError},
        {EvtTyp_ReflectOfMultiCommonBlock, Result_NoneArgumentBufferError, Result_NoneArgumentBufferError},
        {EvtTyp_ReflectOfMultiPartBlock, Result_NoneArgumentBufferError, Result_NoneArgumentBufferError},
        {EvtTyp_ReflectOfDemoCommonBlock, Result_NoneArgumentBufferError, Result_NoneArgumentBufferError},
        {EvtTyp_ReflectOfPerf, Result_NoneArgumentBufferError, Result_CurrentStateError},
        {EvtTyp_ReflectOfPerfCommonBlock, Result_NoneArgumentBufferError, Result_CurrentStateError},
        {EvtTyp_ReflectOfPerfPartBlock, Result_NoneArgumentBufferError, Result_CurrentStateError},
        {EvtTyp_GetProgramNumberForAppointPart, Result_NoneArgumentBufferError,
         Result_NoneArgumentBufferError},
        {EvtTyp_StoreOfMix, Result_NoneArgumentBufferError, Result_NoneArgumentBufferError},
        {EvtTyp_JobPerformanceStore, Result_NoneArgumentBufferError, Result_CurrentStateError},
        {EvtTyp_JobMixInit, Result_NoneArgumentBufferError, Result_NoneArgumentBufferError},
        {EvtTyp_JobPerfInit, Result_NoneArgumentBufferError, Result_NoneArgumentBufferError},
        {EvtTyp_JobMixCopy_Part, Result_CurrentStateError, Result_NoneArgumentBufferError},
        {EvtTyp_JobMixCopy_Voice, Result_CurrentStateError, Result_NoneArgumentBufferError},
        {EvtTyp_JobMixCopy_Perf, Result_CurrentStateError, Result_NoneArgumentBufferError},
        {EvtTyp_JobPerfCopy_Part, Result_NoneArgumentBufferError, Result_CurrentStateError},
        {EvtTyp_JobPerfCopy_Voice, Result_NoneArgumentBufferError, Result_CurrentStateError},
        {EvtTyp_TryComparisonOfMulti, Result_NoneArgumentBufferError, Result_NoneArgumentBufferError},
        {EvtTyp_TryComparisonOfPerfVceCtgrySrch, Result_NoneArgumentBufferError, Result_CurrentStateError},
    };
    for (const auto mode : {PerformanceMode, MultiMode}) {
        enter(mode);
        const auto before = edited(16);
        for (const auto& c : cases) {
            EvtSrv::MemoryHolder reply;
            assistant.receiveMain("", c.eventType, nullptr, &reply);
            // The reply begins with the 32-bit result and has to be rewound before it can be read.
            reply.rewind();
            EXPECT_EQ(reply.read<std::uint32_t>(), mode == MultiMode ? c.inMultiMode : c.inPerformanceMode)
                << std::hex << c.eventType;
        }
        EXPECT_EQ(differences(before, edited(16)), "");
    }
    // Still in multi mode after the loop. With a buffer present an unknown kind counts first:
    // JobPerfCopy_Part now gives an argument error, though it gave a state error above.
    for (const auto eventType : {EvtTyp_RecallCompareOfMulti, EvtTyp_RecallCompareOfPerf, EvtTyp_JobMixRecall,
                                 EvtTyp_JobPerfCopy_Part, EvtTyp_TryComparisonOfPerfCtgrySrch})
        EXPECT_EQ(request(eventType, JOB::Kind(5)), Result_ArgumentError);
    EXPECT_EQ(request(EvtTyp_JobPerfRecall, Kind_Main, Byte{0}), Result_CurrentStateError);
    // The recall of a performance is refused in multi mode but succeeds in voice mode, and there
    // only as Kind_Main; beginning or ending it separately is a state error.
    enter(VoiceMode);
    EXPECT_EQ(request(EvtTyp_JobPerfRecall, Kind_Main, Byte{0}), Result_Success);
    for (const auto kind : {Kind_Begin, Kind_End})
        EXPECT_EQ(request(EvtTyp_JobPerfRecall, kind), Result_CurrentStateError);
}

} // namespace

} // namespace CMA
