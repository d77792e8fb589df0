#include "cma/jobtools/jobtools.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"
#include "contsrv/data.h"

namespace CMA {

namespace {

using ContSrv::Data;

class ContentData : public BackEndTest {
protected:
    enum Kind { Voice, Multi, Master, Remote };

    std::uint32_t write(Kind kind, TemporaryCoreModel* models, Data& data) {
        switch (kind) {
        case Voice:
            return tools.serializeVoiceDataFromTemporaryModel(models, &data, Part);
        case Multi:
            return tools.serializeMultiDataFromTemporaryModel(models, &data, 16);
        case Master:
            return tools.serializeMasterDataFromTemporaryModel(models, &data);
        case Remote:
            return tools.serializeRemoteDataFromTemporaryModel(models, &data);
        }
        return JOB::Result_Void;
    }
    std::uint32_t read(Kind kind, TemporaryCoreModel* models, Data& data) {
        switch (kind) {
        case Voice:
            return tools.deserializeVoiceDataToTemporaryModel(models, &data, Part);
        case Multi:
            return tools.deserializeMultiDataToTemporaryModel(models, &data, partSum);
        case Master:
            return tools.deserializeMasterDataToTemporaryModel(models, &data);
        case Remote:
            return tools.deserializeRemoteDataToTemporaryModel(models, &data);
        }
        return JOB::Result_Void;
    }

    // Every parameter differs from its default as far as its limits let it.
    template <typename T>
    static void fill(ModelParams<T>& block) {
        for (std::uint16_t i = 0; i < block.getElementSum(); ++i) block.write(i, static_cast<T>(i * 7 + 3));
    }
    void fillVoice(bool normal) {
        auto& voice = *tools.initTemporaryVoiceModel(set.get(), Part, normal);
        voice.common.name.setString("Glass Harp", false);
        fill(voice.common.param8);
        voice.common.param8.write(VoiceCommonParam8::NumberOfElement, normal ? 3 : 73);
        for (std::uint16_t i = 0; i < voice.getElementSum(); ++i) fill(voice.elements.getElement(i)->param8);
        fill(voice.audition.param8);
        auto& multi = *tools.initTemporaryMultiModel(set.get(), StmcSrv::StateTyp_GeneralVoice);
        fill(multi.reverb.param16);
        fill(multi.parts.getElement(Part)->eq.param8);
        fill(tools.initTemporaryArpeggioModel(set.get())->parts.getElement(Part)->param8);
    }
    void fillMulti() {
        auto& multi = *tools.initTemporaryMultiModel(set.get(), StmcSrv::StateTyp_GeneralMulti);
        fill(multi.common.param8);
        multi.insertionSwitchAllOff();
        for (std::uint16_t i = 0; i < 16; ++i) {
            fill(multi.parts.getElement(i)->voice);
            fill(multi.parts.getElement(i)->param8);
            multi.parts.getElement(i)->param8.write(MultiPartParam8::InsertionSwitch, i >= 8);
        }
        tools.initTemporaryArpeggioModel(set.get());
    }

    JobTools& tools = *assistant.getJobTools();
    std::unique_ptr<TemporaryCoreModel> set{tools.createTemporaryModel()};
    static constexpr std::uint16_t Part = 2;
    std::uint32_t partSum = 0;
};

std::string bytesOf(const Data& data) {
    return {reinterpret_cast<const char*>(data.getData()), data.getSize()};
}

Data dataOf(std::string_view bytes) {
    Data data;
    data.write(reinterpret_cast<const std::uint8_t*>(bytes.data()), static_cast<std::uint32_t>(bytes.size()));
    data.rewind();
    return data;
}

constexpr auto Missing = ~0u;

// The offsets are those of files.
TEST_F(ContentData, EveryRecordIsFoundAtItsPlace) {
    fillMulti();
    Data data;
    ASSERT_EQ(write(Multi, set.get(), data), JOB::Result_Success);
    ASSERT_EQ(data.getSize(), 2500u);
    struct Case {
        JobTools::SearchPos position;
        std::uint16_t index;
        std::uint32_t offset;
    };
    constexpr std::uint32_t A = 348 + 76 * 16;
    const auto expect = [&](const Case& wanted,
                            bool (JobTools::*search)(Data*, JobTools::SearchPos, std::uint16_t)) {
        const bool found = (tools.*search)(&data, wanted.position, wanted.index);
        EXPECT_EQ(found ? data.tell() : Missing, wanted.offset)
            << int(wanted.position) << ' ' << wanted.index;
    };
    for (const auto& wanted : {Case{JobTools::SearchPos_Common, 0, 0},
                               {JobTools::SearchPos_Reverb, 0, 72},
                               {JobTools::SearchPos_Chorus, 0, 124},
                               {JobTools::SearchPos_Insertion, 0, 176},
                               {JobTools::SearchPos_MasterEq, 0, 268},
                               {JobTools::SearchPos_MasterEffect, 0, 292},
                               {JobTools::SearchPos_Part, 15, 348 + 76 * 15},
                               {JobTools::SearchPos_Part, 16, Missing},
                               {JobTools::SearchPos_AudioInputPart, 1, A + 12},
                               {JobTools::SearchPos_ArpeggioCommon, 0, A + 24},
                               {JobTools::SearchPos_ArpeggioPart, 15, A + 40 + 56 * 15},
                               {JobTools::SearchPos_PartEq, 0, Missing}})
        expect(wanted, &JobTools::multiSearchHead);

    fillVoice(true);
    data.clear();
    ASSERT_EQ(write(Voice, set.get(), data), JOB::Result_Success);
    constexpr std::uint32_t T = 408 + 148 * 3;
    ASSERT_EQ(data.getSize(), T + 96);
    for (const auto& wanted : {Case{JobTools::SearchPos_Insertion, 0, 128},
                               {JobTools::SearchPos_Reverb, 0, 300},
                               {JobTools::SearchPos_Chorus, 0, 352},
                               {JobTools::SearchPos_Element, 2, 408 + 148 * 2},
                               {JobTools::SearchPos_Element, 3, Missing},
                               {JobTools::SearchPos_PartEq, 0, T},
                               {JobTools::SearchPos_ArpeggioCommon, 0, T + 12},
                               {JobTools::SearchPos_ArpeggioPart, 0, T + 28},
                               {JobTools::SearchPos_MasterEq, 0, Missing}})
        expect(wanted, &JobTools::voiceSearchHead);
}

TEST_F(ContentData, ProgramsComeBackAsTheyWereWritten) {
    const auto expectRoundTrip = [&](Kind kind, TemporaryCoreModel* target) {
        Data written;
        ASSERT_EQ(write(kind, set.get(), written), JOB::Result_Success) << kind;
        auto copy = dataOf(bytesOf(written));
        ASSERT_EQ(read(kind, target, copy), JOB::Result_Success) << kind;
        EXPECT_TRUE(copy.isEnd());
        Data again;
        ASSERT_EQ(write(kind, target, again), JOB::Result_Success);
        EXPECT_EQ(bytesOf(again), bytesOf(written)) << kind;
    };
    const std::unique_ptr<TemporaryCoreModel> target(tools.createTemporaryModel());
    // A multi that was there before leaves none of its insertion switches.
    tools.initTemporaryMultiModel(target.get(), StmcSrv::StateTyp_GeneralMulti);
    fillMulti();
    expectRoundTrip(Multi, target.get());
    EXPECT_EQ(partSum, 16u);
    for (const bool normal : {true, false}) {
        fillVoice(normal);
        expectRoundTrip(Voice, target.get());
    }
    fill(tools.initTemporaryMasterModel(set.get())->zone.getElement(3)->param8);
    expectRoundTrip(Master, target.get());
    fill(tools.initTemporaryRemoteModel(set.get())->controllers.getElement(11)->param8);
    expectRoundTrip(Remote, target.get());
}

TEST_F(ContentData, ACutProgramIsRefusedWhereverItEnds) {
    fillVoice(true);
    fillMulti();
    for (const auto kind : {Voice, Multi, Master, Remote}) {
        Data written;
        write(kind, set.get(), written);
        const auto whole = bytesOf(written);
        for (std::size_t length = 0; length < whole.size(); ++length) {
            const bool isVoiceWithoutAudition = kind == Voice && length == whole.size() - 12;
            auto cut = dataOf(std::string_view(whole).substr(0, length));
            EXPECT_EQ(read(kind, set.get(), cut) == JOB::Result_Success, isVoiceWithoutAudition)
                << kind << ' ' << length;
        }
    }
    EXPECT_EQ(read(Voice, nullptr, *std::make_unique<Data>()), JOB::Result_UnknownError);
}

TEST_F(ContentData, RecordsThatTheModelsHaveNoRoomForAreReadOver) {
    fillMulti();
    Data written;
    write(Multi, set.get(), written);
    const auto whole = bytesOf(written);
    constexpr std::size_t Parts = 348;
    constexpr std::size_t Arpeggios = Parts + 76 * 16 + 40;
    auto larger = whole;
    larger.insert(Arpeggios, whole, Arpeggios, 56);
    larger.insert(Parts, whole, Parts, 76);
    larger[347] = 17;
    auto data = dataOf(larger);
    EXPECT_EQ(read(Multi, set.get(), data), JOB::Result_Success);
    EXPECT_EQ(partSum, 16u);
    EXPECT_TRUE(data.isEnd());

    auto hostile = whole;
    hostile.replace(344, 4, 4, '\xFF');
    data = dataOf(hostile);
    EXPECT_EQ(read(Multi, set.get(), data), JOB::Result_UnknownError);
    EXPECT_FALSE(tools.multiSearchHead(&data, JobTools::SearchPos_Part, 0xFFFE));
}

// What a longer program left behind would be read as a part of the shorter one.
TEST_F(ContentData, AShorterProgramEndsWhereItEnds) {
    fillVoice(false);
    Data data;
    write(Voice, set.get(), data);
    fillVoice(true);
    write(Voice, set.get(), data);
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

TEST_F(ContentNodes, TheInstrumentGetsAllThatIsReadAndAllThatIsSkipped) {
    Data data;
    tools.serializeDataFromVoiceCommonNode(&data, 0);
    bridge.takeMessages();
    data.rewind();
    tools.deserializeDataToVoiceCommonNode(&data, 0);
    const auto read = bridge.takeMessages();
    EXPECT_GT(read.size(), 80u);

    data.rewind();
    tools.skipDataToVoiceCommonNode(&data, 0);
    EXPECT_TRUE(data.isEnd());
    const auto skipped = bridge.takeMessages();
    EXPECT_GT(skipped.size(), 80u);
    tools.skipDataToVoiceCommonNode(nullptr, 0);
    EXPECT_EQ(bridge.takeMessages(), skipped);
}

TEST_F(ContentNodes, ATypeBringsItsElementsAgainAfterAVoiceWasRead) {
    Data data;
    live.common.param8.write(VoiceCommonParam8::NumberOfElement, 5);
    tools.serializeDataFromVoiceCommonNode(&data, 0);
    live.initialize(VoiceParameterModel::DrumVoice);
    data.rewind();
    tools.deserializeDataToVoiceCommonNode(&data, 0);
    EXPECT_EQ(live.common.param8.value(VoiceCommonParam8::NumberOfElement), 5);

    const auto drum = VoiceParameterModel::DrumVoice;
    live.common.type.setValue(&drum, false);
    EXPECT_EQ(live.common.param8.value(VoiceCommonParam8::NumberOfElement), 73);
}

TEST_F(ContentNodes, AnElementOfANormalVoiceKeepsItsWave) {
    auto& element = *live.elements.getElement(1);
    for (const auto type : {VoiceParameterModel::NormalVoice, VoiceParameterModel::DrumVoice}) {
        element.param8.write(VoiceElementParam8::WaveSelect, 1);
        element.param16.write(0, 99);
        element.param8.write(VoiceElementParam8::AegAttackTime, 3);
        tools.initializeDataToVoiceElementNode(0, 1, type);
        EXPECT_EQ(element.param16.value(0) == 99, type == VoiceParameterModel::NormalVoice);
        EXPECT_NE(element.param8.value(VoiceElementParam8::AegAttackTime), 3);
    }
}

TEST_F(ContentNodes, ARecordThatDoesNotFitChangesNothing) {
    Data data;
    tools.serializeDataFromVoiceAuditionNode(&data, 0);
    data.rewind();
    live.common.name.setString("Kept", false);
    tools.deserializeDataToVoiceCommonNode(&data, 0); // a shorter record
    EXPECT_EQ(live.common.name.getString(), "Kept");
    EXPECT_TRUE(data.isEnd());
    data.rewind();
    tools.deserializeDataToVoiceElementNode(&data, 0, 73); // no such element
    EXPECT_TRUE(data.isEnd());
}

} // namespace

} // namespace CMA
