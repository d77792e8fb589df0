#include "cma/client/modelinterface.h"
#include "cma/jobs/tests/jobtest.h"

#include <gmock/gmock.h>

#include <functional>

namespace CMA {

namespace {

using JOB::Kind_Begin;
using JOB::Kind_End;
using JOB::Kind_Main;
using Byte = std::uint8_t;
using EditState = AdditionalParameterModel::EditStateParam8;

constexpr Byte UserMsb = 0x3F;

// A mode whose programs live in the multi model.
struct ProgramMode {
    const char* name;
    std::uint32_t mode;
    std::uint16_t partSum;
};
constexpr ProgramMode multiMode{"Multi", StmcSrv::StateTyp_GeneralMulti, 16};
constexpr ProgramMode performanceMode{"Performance", StmcSrv::StateTyp_GeneralPerformance, 4};

class MultiJobs : public JobTest {
protected:
    VoiceParameterModel& voice(std::uint16_t part) { return *assistant.getVoiceModel(part); }
    ModelParams<Byte>& part(std::uint16_t part) { return multi.parts.getElement(part)->param8; }
    std::string name() { return multi.common.name.getString(); }
    Byte editState() { return additional.common.param8.value(EditState::ModeEditCompare); }
    void setEditState(Byte state) { additional.common.param8.write(EditState::ModeEditCompare, state); }
    bool isComparing() { return additional.common.param8.value(ADD::CommonParam8::CompareStateFlag) != 0; }

    // What the user sees of a job: 0 started, 1 succeeded, 2 failed.
    Byte progress() { return additional.dialogResult.param8.value(ADD::DialogResultParam8::Execute); }

    // All that the user can have edited.
    Values edited(std::uint16_t partSum) {
        Values values;
        for (std::uint16_t i = 0; i < partSum; ++i) {
            const auto number = std::to_string(i);
            addValues(values, *multi.parts.getElement(i), "part" + number);
            addValues(values, *arpeggio.parts.getElement(i), "arpeggio" + number);
            addValues(values, voice(i), "voice" + number);
        }
        for (ModelSrv::ModelNode* node : std::initializer_list<ModelSrv::ModelNode*>{
                 &multi.common, &multi.reverb, &multi.chorus, &multi.adInsertion, &multi.masterEq,
                 &multi.masterEffect, &multi.audioInputParts, &arpeggio.common})
            addValues(values, *node, node->getName());
        return values;
    }
    // With other voices for all parts, and the voice of one part edited.
    void edit(std::uint16_t partSum, std::uint16_t partWithEditedVoice) {
        std::minstd_rand random(partSum);
        for (std::uint16_t i = 0; i < partSum; ++i) {
            editAll(*multi.parts.getElement(i), random);
            editAll(*arpeggio.parts.getElement(i), random);
        }
        for (ModelSrv::ModelNode* node : std::initializer_list<ModelSrv::ModelNode*>{
                 &multi.common, &multi.reverb, &multi.chorus, &multi.adInsertion, &multi.masterEq,
                 &multi.masterEffect, &multi.audioInputParts, &arpeggio.common})
            editAll(*node, random);
        multi.adInsertion.blocks.getElement(1)->param16.write(EffectParameterSpecTableInterface::Type, 3);
        editAll(voice(partWithEditedVoice), random);
        additionalPart(partWithEditedVoice).write(EditState::ModeEditCompare, 1);
        setEditState(1);
    }

    void storeNamed(const char* name, const ProgramMode& mode, Byte number) {
        multi.common.name.setString(name, false);
        EXPECT_EQ(mode.mode == MultiMode ? client.storeMix(number, false) : storePerformance(0x41, number),
                  JOB::Result_Success);
    }
    std::uint32_t storePerformance(Byte lsb, Byte number) {
        return request(EvtTyp_JobPerformanceStore, Kind_Main, UserMsb, lsb, number, Byte{0});
    }
    Values selections() {
        Values values;
        for (const auto element :
             {ProgramSelector::Msb, ProgramSelector::Lsb, ProgramSelector::CurrentNumber})
            values["performance"].push_back(additional.performance.param8.value(element));
        values["multi"] = {additional.multi.param8.value(ADD::MultiParam8::CurrentNumber)};
        return values;
    }
    Values programs() {
        Values values;
        addValues(values, multi, "multi");
        addValues(values, arpeggio.common, "arpeggio.common");
        addValues(values, arpeggio.parts, "arpeggio.parts");
        return values;
    }
    // The node at the second place of the tree, and the number where there are several.
    static std::string nodeOf(const std::string& place) {
        const auto second = place.find('.', place.find('.') + 1);
        const bool isNumber = second != std::string::npos && std::isdigit(place[second + 1]);
        return place.substr(0, isNumber ? place.find('.', second + 1) : second);
    }
    Byte volume(std::uint16_t number) { return part(number).value(MultiPartParam8::Volume); }

    ModelInterface client{&backEnd.manager, nullptr};
};

TEST_F(MultiJobs, AComparisonBringsBackAllThatWasEdited) {
    for (const auto& c : {multiMode, performanceMode}) {
        SCOPED_TRACE(c.name);
        enter(c.mode);
        edit(c.partSum, 2);
        const auto before = edited(c.partSum);

        setEditState(2);
        EXPECT_EQ(editState(), 2);
        EXPECT_TRUE(isComparing());
        EXPECT_TRUE(name().starts_with("Initialized"));
        EXPECT_EQ(voice(2).common.name.getString(), "Initialized Voice");
        multi.common.name.setString("Frozen", false);
        EXPECT_TRUE(name().starts_with("Initialized"));

        setEditState(1);
        EXPECT_EQ(differences(before, edited(c.partSum)), "");
        EXPECT_EQ(editState(), 1);
        EXPECT_FALSE(isComparing());
        EXPECT_EQ(additionalPart(2).value(EditState::ModeEditCompare), 1);
        EXPECT_EQ(additionalPart(1).value(EditState::ModeEditCompare), 0);
    }
}

TEST_F(MultiJobs, AStoredProgramComesBackWhole) {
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
        additionalPart(2).write(EditState::ModeEditCompare, 0);
        multi.parts.getElement(2)->voice.write(ProgramSelector::ProgramNumber, 9, true); // as it is stored
        const auto before = edited(c.partSum);
        EXPECT_EQ(store(5), JOB::Result_Success);
        EXPECT_EQ(editState(), 0);
        EXPECT_EQ(progress(), 1);

        const bool isMulti = c.mode == MultiMode;
        const auto type = isMulti ? ContSrv::ContType_Multi : ContSrv::ContType_Performance;
        const std::uint32_t number = isMulti ? 5 : 2 * 128 + 5;
        std::string stored;
        assistant.getWork()->getContentName(type, number, stored);
        EXPECT_TRUE(stored.ends_with(name())) << stored;

        request(EvtTyp_ReflectOfMulti, Kind_Main, type, number + 1, Byte{1});
        EXPECT_TRUE(name().starts_with("Initialized"));
        request(EvtTyp_ReflectOfMulti, Kind_Main, type, number, Byte{1});
        EXPECT_EQ(differences(before, edited(c.partSum)), "");
        EXPECT_EQ(editState(), 0);
    }
    EXPECT_EQ(additional.performance.param8.value(ProgramSelector::Lsb), 0x42);
    for (const auto element : {ProgramSelector::ProgramNumber, ProgramSelector::CurrentNumber})
        EXPECT_EQ(additional.performance.param8.value(element), 5);
    for (const auto element : {ADD::MultiParam8::ProgramNumber, ADD::MultiParam8::CurrentNumber})
        EXPECT_EQ(additional.multi.param8.value(element), 5);
}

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
        bridge.takeMessages();
        EXPECT_EQ(c.store(), c.result);
        EXPECT_EQ(editState(), 1);
        EXPECT_EQ(progress(), 2);
        EXPECT_EQ(additional.multi.param8.value(ADD::MultiParam8::CurrentNumber), 0);
        EXPECT_EQ(additional.performance.param8.value(ProgramSelector::CurrentNumber), 0);
        EXPECT_EQ(bridge.takeMessages(), std::vector<std::string>{});
    }
}

TEST_F(MultiJobs, TheLastEditCanBeRecalledAgainAndAgain) {
    const std::function<void()> selectMulti = [this] { client.reflectMulti(7, true); };
    const std::function<void()> changeMode = [this] {
        enter(VoiceMode);
        enter(PerformanceMode);
    };
    for (const auto& [c, leave] : {std::pair{multiMode, selectMulti}, {performanceMode, changeMode}}) {
        SCOPED_TRACE(c.name);
        const auto event = c.mode == MultiMode ? EvtTyp_JobMixRecall : EvtTyp_JobPerfRecall;
        enter(c.mode);
        setEditState(0);
        EXPECT_EQ(request(event, Kind_End), JOB::Result_Success);
        EXPECT_EQ(editState(), 0);
        edit(c.partSum, 2);
        additionalPart(2).write(EditState::ModeEditCompare, 0);
        multi.parts.getElement(2)->voice.write(ProgramSelector::ProgramNumber, 9, true);
        const auto before = edited(c.partSum);
        leave();
        EXPECT_EQ(editState(), 0);
        for (int i = 0; i < 2; ++i) {
            multi.initialize(false);
            EXPECT_EQ(request(event, Kind_End), JOB::Result_Success);
            EXPECT_EQ(differences(before, edited(c.partSum)), "");
            EXPECT_EQ(editState(), 1);
        }
    }
}

TEST_F(MultiJobs, AfterTrialsTheEditedProgramIsThereAgain) {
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
        multi.common.name.setString("Frozen", false);
        EXPECT_EQ(name(), "Stored");
        c.change(1);
        c.change(0);
        EXPECT_EQ(differences(before, edited(c.mode.partSum)), "");
        EXPECT_EQ(differences(selection, selections()), "");
        EXPECT_EQ(editState(), 1);
        EXPECT_FALSE(isComparing());
    }
}

TEST_F(MultiJobs, ATrialThatTheModeEndsBringsNothingBackLater) {
    enter(MultiMode);
    client.changeComparisonOfMulti(1, true);
    enter(VoiceMode);
    enter(MultiMode);
    multi.common.name.setString("New", false);
    client.changeComparisonOfMulti(0, true);
    EXPECT_EQ(name(), "New");
    EXPECT_FALSE(isComparing());
}

TEST_F(MultiJobs, ATriedCopyStartsFromTheEditedProgram) {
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
        EXPECT_EQ(volumes(), (std::array{first, second, first}));
        part(0).write(MultiPartParam8::Volume, 1);
        c.copy(2, 1);
        EXPECT_EQ(volumes(), (std::array{second, second, third}));
        EXPECT_EQ(request(c.eventType, Kind_End), JOB::Result_Success);
        EXPECT_EQ(differences(before, edited(c.mode.partSum)), "");
        EXPECT_EQ(editState(), 1);
        EXPECT_FALSE(isComparing());
    }
}

TEST_F(MultiJobs, BlocksAreCopiedToTheirLike) {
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
    edit(16, 2);
    EXPECT_EQ(client.storeMix(5, true), JOB::Result_Success);
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << int{c.source} << " to " << int{c.target});
        multi.initialize(false);
        arpeggio.initialize(false, false, false);
        const auto before = programs();
        EXPECT_EQ(client.jobMixCopyPart(c.fromStored, 5, c.source, c.target), c.result);
        std::vector<std::string> changed;
        for (const auto& [place, bytes] : programs()) {
            if (bytes != before.at(place)) changed.push_back(nodeOf(place));
        }
        changed.erase(std::unique(changed.begin(), changed.end()), changed.end());
        EXPECT_EQ(changed, c.changed);
        for (std::uint16_t i = 0; i < 16; ++i) EXPECT_EQ(part(i).value(MultiPartParam8::ReceiveChannel), i);
    }
}

} // namespace

} // namespace CMA
