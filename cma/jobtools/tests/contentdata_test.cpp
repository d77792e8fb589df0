/*
 * Tests how programs are written to and read from byte data, and how single records are loaded
 * into the live models. ContentData fills a temporary set of models with varied values, writes it
 * and checks offsets, round trips, cut data and wrong counts. ContentNodes works on the live voice
 * of part 0 instead and looks at the messages and values that a load leaves behind. The sizes and
 * offsets in the tests are fixed numbers, so a change in the layout of a record shows up as a
 * failure.
 */
#include "cma/jobtools/contentdata.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"
#include "contsrv/data.h"

namespace CMA {

namespace {

using ContSrv::Data;

// The set and the tools are made anew for each test, as the framework builds a fixture object for
// every one. read and write hide the different signatures, so that a test can loop over the kinds.
class ContentData : public BackEndTest {
protected:
    enum Kind { Voice, Multi, Master, Remote };

    std::uint32_t write(Kind kind, TemporaryCoreModel& models, Data& data) {
        switch (kind) {
        case Voice:
            return Content::writeVoice(models, data, Part);
        case Multi:
            // The multi is written with 16 parts, the number the offsets and sizes below build on.
            return Content::writeMulti(models, data, 16);
        case Master:
            return Content::writeMaster(models, data);
        case Remote:
            return Content::writeRemote(models, data);
        }
        return JOB::Result_Void;
    }
    std::uint32_t read(Kind kind, TemporaryCoreModel& models, Data& data) {
        switch (kind) {
        case Voice:
            return Content::readVoice(models, data, Part);
        case Multi:
            // The reader reports the number of parts in partSum, which tests compare after a read.
            return Content::readMulti(models, data, partSum);
        case Master:
            return Content::readMaster(models, data);
        case Remote:
            return Content::readRemote(models, data);
        }
        return JOB::Result_Void;
    }

    // Every parameter differs from its default as far as its limits let it.
    template <typename T>
    static void fill(ModelParams<T>& block) {
        // Neighbouring parameters get different values, so that a shift by one place would show.
        // In 8 bits the sequence starts over after index 36: that gives 255, and index 37 gives 6.
        for (std::uint16_t i = 0; i < block.getElementSum(); ++i) block.write(i, static_cast<T>(i * 7 + 3));
    }
    void fillVoice(bool normal) {
        auto& voice = set->initializeVoice(Part, normal ? VoiceParameterModel::NormalVoice
                                                        : VoiceParameterModel::DrumVoice);
        voice.common.name.setString("Glass Harp", false);
        fill(voice.common.param8);
        // Written after the fill, which would leave a number of its own here. The count sets how
        // many element records a voice has, and so its length.
        voice.common.param8.write(VoiceCommonParam8::NumberOfElement, normal ? 3 : 73);
        for (std::uint16_t i = 0; i < voice.getElementSum(); ++i) fill(voice.elements.getElement(i)->param8);
        fill(voice.audition.param8);
        // The effects, the part's equalizer and the arpeggio belong to a voice program too, though
        // they live in other models of the set.
        auto& multi = set->initializeMulti(StmcSrv::StateTyp_GeneralVoice);
        fill(multi.reverb.param16);
        fill(multi.parts.getElement(Part)->eq.param8);
        fill(set->initializeArpeggio().parts.getElement(Part)->param8);
    }
    void fillMulti() {
        auto& multi = set->initializeMulti(StmcSrv::StateTyp_GeneralMulti);
        fill(multi.common.param8);
        multi.insertionSwitchAllOff();
        for (std::uint16_t i = 0; i < 16; ++i) {
            fill(multi.parts.getElement(i)->voice);
            fill(multi.parts.getElement(i)->param8);
            // Has to follow the fill, which writes this switch as well. In the end parts 8 to 15
            // have it on and parts 0 to 7 off.
            multi.parts.getElement(i)->param8.write(MultiPartParam8::InsertionSwitch, i >= 8);
        }
        set->initializeArpeggio();
    }

    JobTools& tools = *assistant.getJobTools();
    std::unique_ptr<TemporaryCoreModel> set = tools.createTemporaryModel();
    static constexpr std::uint16_t Part = 2;
    std::uint32_t partSum = 0;
};

std::string bytesOf(const Data& data) {
    return {reinterpret_cast<const char*>(data.getData()), data.getSize()};
}

Data dataOf(std::string_view bytes) {
    Data data;
    data.write(reinterpret_cast<const std::uint8_t*>(bytes.data()), static_cast<std::uint32_t>(bytes.size()));
    // Writing leaves the position at the end, and a reader has to start at the beginning.
    data.rewind();
    return data;
}

// Stands for a record that isn't found, so that hits and misses can share one column of expected
// offsets.
constexpr auto Missing = ~0u;

// The offsets are those of files.
TEST_F(ContentData, EveryRecordIsFoundAtItsPlace) {
    fillMulti();
    Data data;
    ASSERT_EQ(write(Multi, *set, data), JOB::Result_Success);
    // 348 bytes come before the parts, then 16 parts of 76, 24 bytes of audio inputs, 16 of the
    // common arpeggio and 16 arpeggio parts of 56: 348 + 1216 + 24 + 16 + 896 = 2500.
    ASSERT_EQ(data.getSize(), 2500u);
    struct Case {
        const Content::Record& record;
        std::uint16_t index;
        std::uint32_t offset;
    };
    // Where the parts end: 348 + 1216 = 1564. The audio inputs and the arpeggio are counted from
    // here.
    constexpr std::uint32_t A = 348 + 76 * 16;
    const auto expect = [&](const Case& wanted, bool (*find)(Data&, const Content::Record&, std::uint32_t)) {
        const bool found = find(data, wanted.record, wanted.index);
        EXPECT_EQ(found ? data.tell() : Missing, wanted.offset) << wanted.offset << ' ' << wanted.index;
    };
    for (const auto& wanted : {Case{Content::multiCommon, 0, 0},
                               {Content::reverb, 0, 72},
                               {Content::chorus, 0, 124},
                               {Content::adInsertion, 0, 176},
                               {Content::masterEq, 0, 268},
                               {Content::masterEffect, 0, 292},
                               {Content::part, 15, 348 + 76 * 15},
                               {Content::part, 16, Missing},
                               {Content::audioInputPart, 1, A + 12},
                               {Content::arpeggioCommon, 0, A + 24},
                               {Content::arpeggioPart, 15, A + 40 + 56 * 15},
                               {Content::partEq, 0, Missing}})
        expect(wanted, Content::findInMulti);

    fillVoice(true);
    // The same data is used again, so what the multi left has to go first.
    data.clear();
    ASSERT_EQ(write(Voice, *set, data), JOB::Result_Success);
    // A voice with three elements has its last element end at 408 + 444 = 852. The 96 bytes after
    // it are 12 for the equalizer, 16 and 56 for the arpeggio and 12 for the audition.
    constexpr std::uint32_t T = 408 + 148 * 3;
    ASSERT_EQ(data.getSize(), T + 96);
    for (const auto& wanted : {Case{Content::voiceInsertion, 0, 128},
                               {Content::reverb, 0, 300},
                               {Content::chorus, 0, 352},
                               {Content::voiceElement, 2, 408 + 148 * 2},
                               {Content::voiceElement, 3, Missing},
                               {Content::partEq, 0, T},
                               {Content::arpeggioCommon, 0, T + 12},
                               {Content::arpeggioPart, 0, T + 28},
                               {Content::masterEq, 0, Missing}})
        expect(wanted, Content::findInVoice);
}

TEST_F(ContentData, ProgramsComeBackAsTheyWereWritten) {
    // The program is written, read into another set and written again. Equal bytes show that
    // nothing that is stored gets lost on the way. An ASSERT leaves only the lambda, so the kinds
    // that follow are still tried.
    const auto expectRoundTrip = [&](Kind kind, TemporaryCoreModel& target) {
        Data written;
        ASSERT_EQ(write(kind, *set, written), JOB::Result_Success) << kind;
        auto copy = dataOf(bytesOf(written));
        ASSERT_EQ(read(kind, target, copy), JOB::Result_Success) << kind;
        // The reader must use up the whole program, not merely succeed.
        EXPECT_TRUE(copy.isEnd());
        Data again;
        ASSERT_EQ(write(kind, target, again), JOB::Result_Success);
        EXPECT_EQ(bytesOf(again), bytesOf(written)) << kind;
    };
    const auto target = tools.createTemporaryModel();
    // A multi that was there before leaves none of its insertion switches.
    target->initializeMulti(StmcSrv::StateTyp_GeneralMulti);
    fillMulti();
    expectRoundTrip(Multi, *target);
    EXPECT_EQ(partSum, 16u);
    // The second pass reads a drum voice into the target that has just held a normal one, so the
    // change of type is tested as well.
    for (const bool normal : {true, false}) {
        fillVoice(normal);
        expectRoundTrip(Voice, *target);
    }
    set->getMasterModel()->initialize(false);
    fill(set->getMasterModel()->zone.getElement(3)->param8);
    expectRoundTrip(Master, *target);
    set->getRemoteModel()->initialize(false);
    fill(set->getRemoteModel()->controllers.getElement(11)->param8);
    expectRoundTrip(Remote, *target);
}

TEST_F(ContentData, ACutProgramIsRefusedWhereverItEnds) {
    fillVoice(true);
    fillMulti();
    for (const auto kind : {Voice, Multi, Master, Remote}) {
        Data written;
        write(kind, *set, written);
        const auto whole = bytesOf(written);
        // Tries every length from 0 up to one byte short of the whole.
        for (std::size_t length = 0; length < whole.size(); ++length) {
            // The audition is the last 12 bytes of a voice. A voice that ends just before it is
            // the only cut that may be read; all other lengths must fail.
            const bool isVoiceWithoutAudition = kind == Voice && length == whole.size() - 12;
            auto cut = dataOf(std::string_view(whole).substr(0, length));
            EXPECT_EQ(read(kind, *set, cut) == JOB::Result_Success, isVoiceWithoutAudition)
                << kind << ' ' << length;
        }
    }
}

TEST_F(ContentData, RecordsThatTheModelsHaveNoRoomForAreReadOver) {
    fillMulti();
    Data written;
    write(Multi, *set, written);
    const auto whole = bytesOf(written);
    constexpr std::size_t Parts = 348;
    constexpr std::size_t Arpeggios = Parts + 76 * 16 + 40;
    auto larger = whole;
    // The arpeggio part goes in first because it lies further back. The other way round, the 76
    // new bytes would shift its offset.
    larger.insert(Arpeggios, whole, Arpeggios, 56);
    larger.insert(Parts, whole, Parts, 76);
    // The number of parts takes up bytes 344 to 347 with the lowest byte last, so this raises it
    // from 16 to 17.
    larger[347] = 17;
    auto data = dataOf(larger);
    EXPECT_EQ(read(Multi, *set, data), JOB::Result_Success);
    // The seventeenth part is read over, and the models keep to their 16. Reaching the end shows
    // that the records behind it were still found in their places.
    EXPECT_EQ(partSum, 16u);
    EXPECT_TRUE(data.isEnd());

    auto hostile = whole;
    // All four bytes of the count become 0xFF, far more parts than the data holds. The read has to
    // fail.
    hostile.replace(344, 4, 4, '\xFF');
    data = dataOf(hostile);
    EXPECT_EQ(read(Multi, *set, data), JOB::Result_UnknownError);
    // The index lies below the claimed count, so the search has to go by the size of the data as
    // well.
    EXPECT_FALSE(Content::findInMulti(data, Content::part, 0xFFFE));
}

// What a longer program left behind would be read as a part of the shorter one.
TEST_F(ContentData, AShorterProgramEndsWhereItEnds) {
    fillVoice(false);
    Data data;
    write(Voice, *set, data);
    fillVoice(true);
    write(Voice, *set, data);
    // 504 is the 408 bytes before the elements and the 96 after them. The drum voice written
    // before has 73 elements, and nothing of it may remain behind the three of the normal voice.
    EXPECT_EQ(data.getSize(), 504u + 148 * 3);
}

class ContentNodes : public ContentData {
protected:
    void SetUp() override {
        assistant.changeState(StmcSrv::StateTyp_GeneralVoice, 0);
        live.initialize(VoiceParameterModel::NormalVoice);
    }

    VoiceParameterModel& live = *tools.getVoiceModel(0);
};

TEST_F(ContentNodes, TheInstrumentGetsAllThatIsRead) {
    Data data;
    Content::writeNode(data, live.common);
    // Takes away the messages that came before, so that the count below is that of the load alone.
    bridge.takeMessages();
    data.rewind();
    Content::load(tools, data, Content::voiceCommon);
    EXPECT_GT(bridge.takeMessages().size(), 80u);
}

TEST_F(ContentNodes, ATypeBringsItsElementsAgainAfterAVoiceWasRead) {
    Data data;
    live.common.param8.write(VoiceCommonParam8::NumberOfElement, 5);
    Content::writeNode(data, live.common);
    // The live voice is now a drum voice, while the data holds a normal one with five elements.
    // The load has to bring back that number.
    live.initialize(VoiceParameterModel::DrumVoice);
    data.rewind();
    Content::load(tools, data, Content::voiceCommon);
    EXPECT_EQ(live.common.param8.value(VoiceCommonParam8::NumberOfElement), 5);

    const auto drum = VoiceParameterModel::DrumVoice;
    // Setting the type after the load must bring the 73 elements of a drum voice again, so the
    // load may not leave this link switched off.
    live.common.type.setValue(&drum, false);
    EXPECT_EQ(live.common.param8.value(VoiceCommonParam8::NumberOfElement), 73);
}

TEST_F(ContentNodes, ARecordThatDoesNotFitChangesNothing) {
    Data data;
    Content::writeNode(data, live.audition);
    data.rewind();
    live.common.name.setString("Kept", false);
    Content::load(tools, data, Content::voiceCommon); // a shorter record
    EXPECT_EQ(live.common.name.getString(), "Kept");
    // The record is refused but its bytes are used up, so that a reader doesn't stop in the middle
    // of it.
    EXPECT_TRUE(data.isEnd());
    data.rewind();
    // Index 73 is one past the last element of even a drum voice, which has 0 to 72.
    Content::load(tools, data, Content::voiceElement, {0, 73}); // no such element
    EXPECT_TRUE(data.isEnd());
}

} // namespace

} // namespace CMA
