/*
 * Builds records byte by byte as the older instruments store them, converts them, and compares
 * what the instrument's own readers find in the result with the values put in. The usual path is a
 * helper that fills a Record, convert(), then a CMA::Content reader that loads the content into
 * the shared models, whose blocks expect() looks up. Masters, systems and multis of the Brevandi
 * are chains of images, those of the other instruments single records with fixed offsets. The last
 * two tests go through allOlder(), so each record there has to be one that converts.
 */
#include "appcs/contentconverter.h"
#include "appcs/contentedits.h"
#include "appcs/tests/olderfiles.h"
#include "cma/jobtools/contentdata.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "contsrv/results.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

namespace ContSrv {

namespace {

using OlderFiles::Record;

constexpr bool hasUserWaveforms = true;

// Converts contents and shows what the instrument's models make of them.
class ContentConverterTest : public testing::Test {
protected:
    static Data dataOf(const Record& record) {
        Data data;
        data.write(record.data(), static_cast<std::uint32_t>(record.size()));
        return data;
    }

    // The content is emptied first, so its size afterwards tells what this conversion alone has
    // written. That is what lets the tests for refused records expect a size of 0.
    std::uint32_t convert(OlderInstrument instrument, std::uint32_t type, const Record& record) {
        content.clear();
        return converter.convert(instrument, _ContType(type), dataOf(record), content);
    }

    // Values of a block by their parameters.
    struct Expected {
        std::uint16_t parameter;
        int value;
    };
    // Only the parameters listed are compared; the rest of the block may hold anything. It takes
    // blocks of bytes, so the tests look up 16-bit parameters one by one.
    static void expect(CMA::ModelParams<std::uint8_t>& block, std::initializer_list<Expected> expected) {
        for (const auto& [parameter, value] : expected)
            EXPECT_EQ(block.value(parameter), value) << "parameter " << parameter;
    }

    // The models are given a pointer to this manager, so it has to be declared before them and is
    // destroyed after them.
    EvtSrv::EventPortManager manager;
    CMA::TemporaryCoreModel models{&manager, CMA::instrumentModelSpec};
    ContentConverter converter{hasUserWaveforms};
    Data content;
};

TEST_F(ContentConverterTest, KnowsWhatToDoWithEachKindOfContent) {
    using enum OlderInstrument;
    // Success and an empty content don't exclude each other: the pattern chain of the Calvenne
    // succeeds with 0 bytes, while the song chain of the Drayk writes nothing and says so with
    // ContRes_DoNothing. The four bytes put in come out as 4 where a chain or the favorites are
    // taken over.
    const struct {
        OlderInstrument instrument;
        std::uint32_t type, result;
        std::size_t length;
    } cases[] = {{Calvenne, ContType_SongChain, ContRes_Success, 4},
                 {LorvanTovren, ContType_SongChain, ContRes_Success, 4},
                 {Calvenne, ContType_PatternChain, ContRes_Success, 0},
                 {Drayk, ContType_SongChain, ContRes_DoNothing, 0},
                 {Drayk, ContType_SeqChain, ContRes_Success, 0},
                 {Brevandi, ContType_Favorite, ContRes_Success, 4},
                 {BrevandiRack, ContType_Favorite, ContRes_DoNothing, 0}};
    for (const auto& [instrument, type, result, length] : cases) {
        SCOPED_TRACE(testing::Message() << int(instrument) << ' ' << type);
        EXPECT_EQ(convert(instrument, type, {1, 2, 3, 4}), result);
        // The rest equals the whole length only if the position is back at the start after the
        // conversion.
        EXPECT_EQ(content.getRestSize(), length) << "it is read from the start";
    }
}

// The common image comes first, then the number of zones, then the zones. The first three are
// empty, so that a value found in the fourth shows that all the images before it were passed
// correctly.
Record brevandiMaster(const Record& common, const Record& lastZone) {
    Record master;
    master.appendImage(common).append32(4);
    for (int i = 0; i < 3; ++i) master.appendImage(Record(36));
    return master.appendImage(lastZone);
}

TEST_F(ContentConverterTest, MastersCallUpWhatTheyDid) {
    using enum OlderInstrument;
    using namespace CMA::MasterCommonParam8;
    struct Case {
        OlderInstrument instrument;
        // The six numbers lie next to each other in the record; the bank takes two of them. So {1,
        // 63, 2, 5, 1, 3} is mode 1, bank 63 and 2, program 5, zones on and knobs 3.
        std::initializer_list<int> old; // mode, bank, program, zones, knobs
        std::initializer_list<Expected> master;
    };
    // The same old number can mean different things. Mode 2 of the Drayk becomes 3, while mode 3
    // of the Brevandi stays 3, and for both the bank 1, 2 becomes 63, 68. Knobs 1 become function
    // 1 for the Calvenne but 2 for the Brevandi. Knobs 6 switch the knobs to the zones when zones
    // are on; with zones off the Calvenne gets that switch even for knobs 1.
    const Case cases[] = {
        {Calvenne,
         {1, 63, 2, 5, 1, 3},
         {{ModeChange, 1}, {BankMsb, 63}, {BankLsb, 2}, {ProgramNumber, 5}, {KnobFunctionSelect, 2}}},
        {Drayk, {2, 1, 2, 3, 1, 6}, {{ModeChange, 3}, {BankMsb, 63}, {BankLsb, 68}, {KnobFunctionSelect, 0}}},
        {Calvenne, {0, 0, 0, 0, 1, 6}, {{ZoneOnOff, 1}, {KnobSliderZoneOnOff, 1}}},
        {Calvenne, {0, 0, 0, 0, 1, 1}, {{ZoneOnOff, 1}, {KnobSliderZoneOnOff, 0}, {KnobFunctionSelect, 1}}},
        {Calvenne, {0, 0, 0, 0, 0, 1}, {{ZoneOnOff, 0}, {KnobSliderZoneOnOff, 1}}},
        {Brevandi,
         {3, 1, 2, 9, 1, 6},
         {{ModeChange, 3}, {BankMsb, 63}, {BankLsb, 68}, {ProgramNumber, 9}, {KnobFunctionSelect, 1}}},
        {Brevandi, {0, 63, 8, 9, 1, 1}, {{BankLsb, 8}, {KnobFunctionSelect, 2}, {KnobSliderZoneOnOff, 0}}},
    };
    for (const auto& [instrument, old, expected] : cases) {
        SCOPED_TRACE(&expected - &cases[0].master);
        const bool isBrevandi = instrument == Brevandi;
        // The Brevandi has a common image of 32 bytes with the six numbers from 24 on; the others
        // keep common and zones together in 83 bytes, with the numbers from 13 on.
        Record common(isBrevandi ? 32 : 83);
        common.text(0, "Stage: 1").put(isBrevandi ? 24 : 13, old);
        const auto record = isBrevandi ? brevandiMaster(common, Record(36)) : common;
        ASSERT_EQ(convert(instrument, ContType_Master, record), ContRes_Success);
        ASSERT_EQ(CMA::Content::readMaster(models, content), CMA::JOB::Result_Success);
        EXPECT_EQ(models.getMasterModel()->common.name.getString(), "Stage: 1");
        expect(models.getMasterModel()->common.param8, expected);
    }
}

TEST_F(ContentConverterTest, MastersKeepTheirZones) {
    using enum OlderInstrument;
    using namespace CMA::MasterZoneParam8;
    // The six numbers at 13 end at 19, and four zones of 16 bytes follow: 19 + 3 * 16 = 67 is
    // where the last begins, and 67 + 16 = 83 is the end of the record.
    constexpr int lastZone = 67;
    Record old(83);
    // The first byte holds several values: the low half of 0x3A is channel 10, and both switches
    // come out as 1. The limits, volume, pan, bank and program are bytes of their own.
    old.put(lastZone, {0x3A, 65, 60, 10, 20, 0x06, 0, 99, 30, 63, 8, 7, 0x49, 0x41, 12, 74});
    const std::initializer_list<Expected> common = {{TransmitChannel, 10},
                                                    {MidiSwitch, 1},
                                                    {TgSwitch, 1},
                                                    {TransposeOctave, 65},
                                                    {TransposeSemitone, 60},
                                                    {NoteLimitLow, 10},
                                                    {NoteLimitHigh, 20},
                                                    {MidiVolume, 99},
                                                    {MidiPan, 30},
                                                    {MidiBankMsb, 63},
                                                    {MidiBankLsb, 8},
                                                    {MidiProgramNumber, 7},
                                                    {TransmitBankSelectForTg, 0},
                                                    {TransmitProgramChangeForTg, 1},
                                                    {TransmitBankSelectForMidi, 1},
                                                    {TransmitProgramChangeForMidi, 0},
                                                    {TransmitVolumeExpression, 1},
                                                    {TransmitPan, 0},
                                                    {TransmitPb, 1},
                                                    {TransmitFc2, 1},
                                                    {TransmitAssignableKnob, 1},
                                                    {TransmitAssignableSlider, 0},
                                                    {ControlSliderControlNumber, 12}};
    // The readers fill the model in place, so this one reference shows the result of each of the
    // three conversions. It has to be looked at before the next reading replaces the values.
    auto& zone = models.getMasterModel()->zone.getElement(3)->param8;
    ASSERT_EQ(convert(Calvenne, ContType_Master, old), ContRes_Success);
    CMA::Content::readMaster(models, content);
    expect(zone, common);
    expect(zone, {{TransmitRb, 1}, {ControlKnobControlNumber, 74}});

    ASSERT_EQ(convert(Drayk, ContType_Master, old), ContRes_Success);
    CMA::Content::readMaster(models, content);
    expect(zone, common);
    // The bytes are those the Calvenne was given, yet the ribbon switch comes out as 0 and the
    // knob's control number as 10 instead of 74. These two can't be taken from the record in the
    // same way for both instruments.
    expect(zone, {{TransmitRb, 0}, {ControlKnobControlNumber, 10}});

    Record brevandi(36);
    // Here channel and switches have a byte each, instead of sharing one as in the older record.
    brevandi.put(0, {10, 1, 1, 65, 60, 10, 20, 99}).put(16, {1}).put(32, {74});
    ASSERT_EQ(convert(Brevandi, ContType_Master, brevandiMaster(Record(32), brevandi)), ContRes_Success);
    CMA::Content::readMaster(models, content);
    expect(zone, {{TransmitChannel, 10}, {MidiVolume, 99}, {TransmitRb, 1}, {ControlKnobControlNumber, 74}});
}

TEST_F(ContentConverterTest, SettingsOfTheOldInstrumentsAreFoundWhereEachHasThem) {
    using enum OlderInstrument;
    // Some distances are the same for all three: the effect lies 20 bytes behind the equaliser and
    // the sequencer 19 behind the bulk settings, as in 1222 + 19 = 1241. From the equaliser on,
    // the LorvanTovren has everything 48 bytes before the Drayk, for example 204 - 48 = 156 and
    // 592 - 48 = 544.
    const struct {
        OlderInstrument instrument;
        std::size_t bulk, masterEq, masterEffect, sequencer, remote;
    } cases[] = {{Calvenne, 1222, 204, 224, 1241, 1555},
                 {LorvanTovren, 243, 156, 176, 262, 544},
                 {Drayk, 291, 204, 224, 310, 592}};
    for (const auto& [instrument, bulk, masterEq, masterEffect, sequencer, remote] : cases) {
        SCOPED_TRACE(int(instrument));
        // The remote setting is the last byte that is needed, so the record ends right behind it:
        // 1556 bytes for the Calvenne and 593 for the Drayk.
        Record old(remote + 1);
        constexpr std::size_t system = 96;
        // The tuning is spread over four bytes, of which only the low halves count: 0x10, 0xF4,
        // 0x03 and 0x0F give 0, 4, 3 and F, so 0x043F. The high halves are filled in two of them
        // to show that they are dropped.
        old.put(system, {100, 60, 0x10, 0xF4, 0x03, 0x0F}).put(system + 31, {4}).put(system + 49, {95});
        old.put(bulk, {1, 5}).put(masterEq, {70}).put(masterEffect, {9, 64}).put(masterEffect + 34, {1});
        old.put(sequencer + 3, {88}).put(sequencer + 12, {1}).put(remote, {2});
        ASSERT_EQ(convert(instrument, ContType_System, old), ContRes_Success);
        ASSERT_EQ(CMA::Content::readSystem(models, content), CMA::JOB::Result_Success);
        // The reader has used up the content exactly, so nothing is left over that would shift a
        // later field.
        EXPECT_TRUE(content.isEnd());
        auto& model = *models.getSystemModel();
        using namespace CMA::SystemParam8;
        expect(model.system.param8, {{MasterVolume, 100},
                                     {MasterNoteShift, 60},
                                     {PowerOnMode, 0},
                                     {FsAssign, 95},
                                     {BulkReceiveSwitch, 1},
                                     {DeviceNumber, 5},
                                     {PerformanceCreatorSplitVoiceProgram, 57}});
        EXPECT_EQ(model.system.param16.value(CMA::SystemParam16::MasterTune), 0x043F);
        expect(model.masterEq.param8, {{CMA::MasterEqParam8::EqGain1, 70}});
        // The old type 9, 64 was put in, and 48 is the low byte of the type that takes its place.
        // The effects of the multis below expect the same pair.
        EXPECT_EQ(model.masterEffect.param16.value(CMA::EffectParam16::TypeLsb), 48);
        expect(model.masterEffect.param8, {{CMA::MasterEffectParam8::OnOff, 1}});
        expect(model.sequencer.param8,
               {{CMA::SequencerParam8::ClickVolume, 88}, {CMA::SequencerParam8::MidiSync, 1}});
        // The old choice 2 comes out as 1, so the number isn't simply copied.
        expect(model.remote.param8, {{CMA::SystemRemoteParam8::DawSelect, 1}});
        // No tuning was put in the record, so the eighth one has its initial name. Names count
        // from 1, elements from 0.
        EXPECT_EQ(model.microTunings.getElement(7)->name.getString(), "Init Tuning 8");
    }
}

// The order of the images is fixed: system, insertions, two audio inputs, one whose content
// doesn't matter, equaliser and effect together, eight tunings and the sequencer. Only the length
// of the fifth varies, which moves all that follows it.
Record brevandiSystem(std::uint32_t unusedLength) {
    Record system(348), insertions(92), audioInput(8), masterEffects(68), tuning(36), sequencer(36);
    // The tuning is stored with the low byte first here: 0x3F, 0x02 is read as 0x023F.
    system.text(32, "Autoload").put(292, {100}).put(338, {5, 2}).put(344, {0x3F, 0x02});
    insertions.put(0, {2}).put(4, {3});
    audioInput.put(1, {90}).put(6, {70});
    masterEffects.put(0, {70}).put(64, {1});
    tuning.text(0, "Pure").put(24, {40});
    sequencer.put(2, {88});
    Record record;
    for (const auto& image :
         {system, insertions, audioInput, audioInput, Record(unusedLength), masterEffects})
        record.appendImage(image);
    for (int i = 0; i < 8; ++i) record.appendImage(tuning);
    return record.appendImage(sequencer);
}

TEST_F(ContentConverterTest, SettingsOfTheBrevandiAreReadImageByImage) {
    // Only the lengths 144 and 168 are accepted for the unused image. With 150 the conversion is
    // refused as a whole, though every other image is right.
    EXPECT_EQ(convert(OlderInstrument::Brevandi, ContType_System, brevandiSystem(150)),
              ContRes_BadFileFormat);
    EXPECT_EQ(content.getSize(), 0);
    for (const auto unusedLength : {144, 168}) {
        ASSERT_EQ(convert(OlderInstrument::Brevandi, ContType_System, brevandiSystem(unusedLength)),
                  ContRes_Success);
        ASSERT_EQ(CMA::Content::readSystem(models, content), CMA::JOB::Result_Success);
        auto& model = *models.getSystemModel();
        EXPECT_EQ(model.system.autoloadPath.getString(), "Autoload");
        using namespace CMA::SystemParam8;
        expect(model.system.param8,
               {{MasterVolume, 100}, {DeviceNumber, 5}, {AnalogInsertionConnectType, 2}, {KnobCurve, 2}});
        EXPECT_EQ(model.system.param16.value(CMA::SystemParam16::MasterTune), 0x23F);
        using namespace CMA::AudioInputPartParam8;
        expect(model.audioInputParts.getElement(0)->param8, {{Mode, 2}, {Volume, 90}, {OutputSelect, 0}});
        EXPECT_EQ(model.adInsertion.blocks.getElement(0)->param16.value(CMA::EffectParam16::TypeMsb), 3);
        expect(model.masterEq.param8, {{CMA::MasterEqParam8::EqGain1, 70}});
        expect(model.masterEffect.param8, {{CMA::MasterEffectParam8::OnOff, 1}});
        // The last of the eight tunings, with the sequencer behind it, shows that the images were
        // counted correctly after the unused one.
        EXPECT_EQ(model.microTunings.getElement(7)->name.getString(), "Pure");
        expect(model.microTunings.getElement(7)->param8, {{CMA::SystemMicroTuningParam8::KeyC, 40}});
        expect(model.sequencer.param8, {{CMA::SequencerParam8::ClickVolume, 88}});
        expect(model.remote.param8, {{CMA::SystemRemoteParam8::DawSelect, 3}});
    }
}

// A multi, or with fewer parts a performance, of the Calvenne or the Drayk.
constexpr std::size_t firstPart = 365, partLength = 58, lastMultiPart = firstPart + 15 * partLength;
// Both follow the last part at the same distance, 174 bytes: 365 + 16 * 58 + 174 = 1467 for a
// multi and 365 + 4 * 58 + 174 = 771 for a performance.
constexpr std::size_t multiInputs = 1467, performanceInputs = 771;

// Everything up to the first part lies at the same offsets in a multi and a performance; only the
// inputs move. The 16 bytes added at the end are two audio inputs of 8 bytes.
Record oldMulti(std::size_t inputs) {
    Record multi(inputs + 16);
    multi.text(0, "Big / Band")
        .put(12, {20})
        .put(20, {0x40, 5, 1})
        .put(32, {3})
        .put(40, {0, 111})
        .put(42, {0x40, 4});
    multi.put(44, {0x40, 5}).put(52, {3, 70}).put(82, {101}).put(93, {0}).put(95, {2}).put(96, {1, 0, 0, 1});
    multi.put(101, {1, 0}).put(135, {90, 64}).put(137, {5, 9}).put(171, {80, 60, 40}); // reverb and chorus
    // The equaliser at 242, the effect at 262 and its switch at 296 are as far apart as in the
    // system, 20 and 34 bytes.
    multi.put(174, {9, 64}).put(208, {9, 64}).put(242, {70}).put(262, {9, 64}).put(296, {1});
    // Bank and program of the voice, then the receive channel. 16 is one more than the highest of
    // the sixteen channels 0 to 15.
    multi.put(firstPart, {63, 8, 7, 16})
        .put(firstPart + 13, {99})
        .put(firstPart + 16, {8, 1})
        .put(firstPart + 23, {71});
    // A value too large for seven bits takes two bytes, the high one first: the equaliser's 1, 0
    // is the frequency 1 * 128 + 0 = 128, followed by the gain 70.
    multi.put(firstPart + 30, {70, 0x7E}).put(firstPart + 46, {1, 0, 70}); // output, switches, equaliser
    return multi.put(inputs, {5, 91, 64, 10, 20, 0, 88, 66}).put(inputs + 8, {5, 92});
}

TEST_F(ContentConverterTest, MultisAndPerformancesOfTheOldInstrumentsKeepTheirMix) {
    using enum OlderInstrument;
    // The channel and tempo are kept apart from the common values because they belong to other
    // blocks: the channel to the first part, the tempo to the arpeggio model.
    struct Case {
        OlderInstrument instrument;
        std::uint32_t type, partSum;
        int channel, tempo;
        std::initializer_list<Expected> common;
    };
    using namespace CMA::MultiCommonParam8;
    // A multi gets pan 64 and volume 127 whatever the record holds. Only the performance below
    // takes over the 70 and 101 that oldMulti() puts in.
    const std::initializer_list<Expected> multi = {{PerformanceCategoryMain, 7},
                                                   {KnobFunctionSelect, 2},
                                                   {Pan, 64},
                                                   {Volume, 127},
                                                   {ReverbSend, 40},
                                                   {RbMode, 0},
                                                   {AnalogInsertionConnectType, 2}};
    const std::initializer_list<Expected> draykMulti = {
        {Volume, 127}, {RbMode, 1}, {AnalogInsertionConnectType, 2}};
    const std::initializer_list<Expected> performance = {
        {PerformanceCategoryMain, 7}, {PerformanceCategorySub, 0}, {Pan, 70}, {Volume, 101}, {RbMode, 0}};
    // Channel 16 becomes 127 in a multi, but the parts of a performance all listen to channel 0.
    // The tempo 111 of the record reaches the performances and the Drayk's multi; the multis of
    // the other two end up with 90.
    const Case cases[] = {{Calvenne, ContType_Multi, 16, 127, 90, multi},
                          {LorvanTovren, ContType_SongMixing, 16, 127, 90, multi},
                          {Drayk, ContType_Multi, 16, 127, 111, draykMulti},
                          {Calvenne, ContType_Performance, 4, 0, 111, performance},
                          {Drayk, ContType_Performance, 4, 0, 111, performance}};
    for (const auto& [instrument, type, partSum, channel, tempo, expected] : cases) {
        SCOPED_TRACE(testing::Message() << int(instrument) << ' ' << type);
        const auto old = oldMulti(type == ContType_Performance ? performanceInputs : multiInputs);
        ASSERT_EQ(convert(instrument, type, old), ContRes_Success);
        std::uint32_t found = 0;
        ASSERT_EQ(CMA::Content::readMulti(models, content, found), CMA::JOB::Result_Success);
        // The reader counts the parts it finds, so this shows that a performance is written with 4
        // parts and a multi with 16.
        EXPECT_EQ(found, partSum);

        auto& model = *models.getMultiModel();
        EXPECT_EQ(model.common.name.getString(), "Big / Band");
        expect(model.common.param8, expected);
        expect(model.reverb.param8, {{CMA::ReverbParam8::Return, 90}});
        expect(model.chorus.param8, {{CMA::ChorusParam8::SendToReverb, 40}});
        expect(model.masterEq.param8, {{CMA::MasterEqParam8::EqGain1, 70}});
        expect(model.masterEffect.param8, {{CMA::MasterEffectParam8::OnOff, 1}});
        EXPECT_EQ(model.adInsertion.blocks.getElement(1)->param16.value(CMA::EffectParam16::TypeLsb), 48);

        using namespace CMA::MultiPartParam8;
        auto& part = *model.parts.getElement(0);
        expect(part.voice, {{0, 63}, {1, 8}, {2, 7}});
        expect(part.eq.param8,
               {{CMA::MultiPartEqParam8::EqLowFrequency, 128}, {CMA::MultiPartEqParam8::EqLowGain, 70}});
        // Detune is put together from the bytes 8 and 1 as the halves of 0x81. The output 70
        // doesn't exist on the new instrument's side of the test and is expected as 0.
        expect(part.param8, {{ReceiveChannel, channel},
                             {CMA::MultiPartParam8::Volume, 99},
                             {Detune, 0x81},
                             {OutputSelect, 0},
                             {FilterCutoffFrequency, 71},
                             {ReceiveControlChange, 1},
                             {ReceivePb, 1},
                             {ReceivePan, 0},
                             {ReceiveAssignableSwitch1, 1},
                             {InsertionSwitch, 1}});
        // The second part was left at zeros, so its switches have to stay off although the first
        // part has them on.
        expect(model.parts.getElement(1)->param8, {{InsertionSwitch, 0}});
        using CMA::AudioInputPartParam8::DryLevel;
        expect(model.audioInputParts.getElement(0)->param8,
               {{CMA::AudioInputPartParam8::Volume, 91},
                {DryLevel, 88},
                {CMA::AudioInputPartParam8::OutputSelect, 0},
                {CMA::AudioInputPartParam8::InsertionSwitch, 1}});
        expect(model.audioInputParts.getElement(1)->param8, {{CMA::AudioInputPartParam8::Volume, 92}});

        auto& arpeggio = *models.getArpeggioModel();
        expect(arpeggio.common.param8,
               {{CMA::ArpeggioCommonParam8::Switch, 1}, {CMA::ArpeggioCommonParam8::Index, 1}});
        EXPECT_EQ(arpeggio.common.param16.value(CMA::ArpeggioCommonParam16::Tempo), tempo);
        using CMA::ArpeggioPartParam8::QuantizeValue;
        expect(arpeggio.parts.getElement(0)->param8,
               {{CMA::ArpeggioPartParam8::Switch, 1}, {QuantizeValue, 4}});
        // 0x2005 is 0x40 * 128 + 5, again two bytes of seven bits. The Brevandi has the same
        // number as 5, 0x20, low byte first.
        EXPECT_EQ(arpeggio.parts.getElement(0)->param16.value(1), 0x2005);
        expect(arpeggio.parts.getElement(1)->param8, {{CMA::ArpeggioPartParam8::Switch, 0}});
    }
}

// The images in front of the parts, those of each part, and what follows them.
Record brevandiMulti(std::uint32_t partSum) {
    // The number of parts stands in front of them and also decides how many arpeggio images come
    // at the end, so both loops have to use the same count. Between them lie two audio inputs and
    // the image with the tempo.
    Record common(68), part(68), arpeggio(48), multi;
    common.text(0, "Rock Trio").put(24, {5, 3, 1, 70}).put(45, {101}).put(64, {2});
    part.put(0, {63, 8, 7}).put(5, {70}).put(13, {9}).put(23, {99}).put(35, {70}).put(66, {1, 2});
    arpeggio.put(0, {5, 0x20}).put(12, {1});
    multi.appendImage(common);
    // These stay empty, but their lengths have to be right, since a wrong length refuses the
    // content.
    for (const std::size_t length : {48, 48, 88, 20, 48}) multi.appendImage(Record(length));
    multi.append32(partSum);
    for (std::uint32_t i = 0; i < partSum; ++i) multi.appendImage(part);
    for (int i = 0; i < 2; ++i) multi.appendImage(Record(8).put(1, {91}));
    multi.appendImage(Record(12).put(8, {111}));
    for (std::uint32_t i = 0; i < partSum; ++i) multi.appendImage(arpeggio);
    return multi;
}

TEST_F(ContentConverterTest, MultisOfTheBrevandiKeepTheirMix) {
    ASSERT_EQ(convert(OlderInstrument::Brevandi, ContType_Performance, brevandiMulti(4)), ContRes_Success);
    std::uint32_t partSum = 0;
    ASSERT_EQ(CMA::Content::readMulti(models, content, partSum), CMA::JOB::Result_Success);
    EXPECT_EQ(partSum, 4);
    auto& model = *models.getMultiModel();
    EXPECT_EQ(model.common.name.getString(), "Rock Trio");
    using namespace CMA::MultiCommonParam8;
    expect(model.common.param8, {{PerformanceCategoryMain, 5},
                                 {PerformanceCategorySub, 3},
                                 {KnobFunctionSelect, 2},
                                 {Pan, 70},
                                 {Volume, 101},
                                 {SplitPoint, 60},
                                 {AnalogInsertionConnectType, 2}});
    using namespace CMA::MultiPartParam8;
    // The last of the four parts is checked, and below also its arpeggio, since an error in
    // counting the images would show there first.
    auto& part = *model.parts.getElement(3);
    expect(part.voice, {{0, 63}, {1, 8}, {2, 7}});
    expect(part.eq.param8, {{CMA::MultiPartEqParam8::EqLowGain, 70}});
    expect(part.param8, {{ReceiveChannel, 9},
                         {CMA::MultiPartParam8::Volume, 99},
                         {OutputSelect, 0},
                         {InsertionSwitch, 1},
                         {SplitHiLo, 0}});
    expect(model.audioInputParts.getElement(1)->param8, {{CMA::AudioInputPartParam8::Volume, 91}});
    auto& arpeggio = *models.getArpeggioModel();
    EXPECT_EQ(arpeggio.common.param16.value(CMA::ArpeggioCommonParam16::Tempo), 111);
    EXPECT_EQ(arpeggio.parts.getElement(3)->param16.value(0), 0x2005);

    // 17 is one part more than a multi can have. The count is consistent with the images, so it is
    // the number itself that is refused.
    EXPECT_EQ(convert(OlderInstrument::Brevandi, ContType_Multi, brevandiMulti(17)), ContRes_BadFileFormat);
}

TEST_F(ContentConverterTest, SampleVoicesPlayTheirWaveform) {
    // All up to the last colon is dropped, and then the name is cut to 20 characters: "1:2:A name
    // that is longer" becomes "A name that is longe".
    const std::pair<std::string, std::string> names[] = {
        {"Choir", "Choir"}, {"300:Choir", "Choir"}, {"1:2:A name that is longer", "A name that is longe"}};
    for (const auto& [old, name] : names) {
        // Braces give the bytes themselves, here the waveform number 77 with the high byte first,
        // while Record(36) is 36 empty bytes. The length that follows counts the closing zero as
        // well, so it is one more than the name.
        Record sample{0, 77};
        sample.append32(static_cast<std::uint32_t>(old.size()) + 1)
            .append({old.begin(), old.end()})
            .append({0});
        ASSERT_EQ(convert(OlderInstrument::Calvenne, ContType_OldSampleVoice, sample), ContRes_Success);
        // Element 7 is the eighth and last, so finding it shows that the voice was written with
        // all its elements, although only one sounds.
        ASSERT_TRUE(CMA::Content::findInVoice(content, CMA::Content::voiceElement, 7));
        // The search moves the position in the content, and readVoice has to begin at the start.
        content.rewind();
        ASSERT_EQ(CMA::Content::readVoice(models, content, 0), CMA::JOB::Result_Success);
        auto& voice = *models.getVoiceModel(0);
        EXPECT_EQ(voice.common.name.getString(), name);
        using namespace CMA::VoiceElementParam8;
        // Only the first element is switched on; the other seven would otherwise play along with
        // the waveform.
        for (std::uint16_t i = 0; i < 8; ++i)
            expect(voice.elements.getElement(i)->param8, {{ElementAssign, i == 0}});
        EXPECT_EQ(voice.elements.getElement(0)->param16.value(CMA::VoiceElementParam16::WaveNumber), 77);
        EXPECT_EQ(exchangeVoiceWaveformNumbers(content, {{77, 78}}), ContRes_Success) << "it is the user's";
        content.rewind();
        CMA::Content::readVoice(models, content, 0);
        EXPECT_EQ(voice.elements.getElement(0)->param16.value(CMA::VoiceElementParam16::WaveNumber), 78);
    }
}

// One content of each kind that older instruments have.
struct Older {
    OlderInstrument instrument;
    std::uint32_t type;
    Record record;
};
// These serve both tests below: whole, each has to convert with success, and cut short, each has
// to be refused. A record with spare bytes at its end would break the second, as it could be cut
// without harm.
std::vector<Older> allOlder() {
    using enum OlderInstrument;
    // 593 is the length of a Drayk system, 592 + 1. Ones instead of zeros make settings differ
    // from those of the empty Calvenne system, so anything left over from one conversion would
    // show in the next.
    Record systemWithEffects(593, 1);
    systemWithEffects.put(224, {9, 64});
    const auto brevandiVoice = OlderFiles::BrevandiVoice("Voice").write();
    const auto withOutput = [](int output) { return oldMulti(multiInputs).put(firstPart + 30, {output}); };
    return {{Calvenne, ContType_Multi, oldMulti(multiInputs)},
            {Calvenne, ContType_Multi, withOutput(8)},
            {Calvenne, ContType_Multi, withOutput(16)}, // there isn't one
            {Drayk, ContType_Performance, oldMulti(performanceInputs)},
            {Brevandi, ContType_Multi, brevandiMulti(16)},
            {Calvenne, ContType_Master, Record(83).text(0, "Master")},
            {Brevandi, ContType_Master, brevandiMaster(Record(32).text(0, "Master"), Record(36))},
            {Calvenne, ContType_System, Record(1556)},
            {Drayk, ContType_System, systemWithEffects},
            {Brevandi, ContType_System, brevandiSystem(144)},
            {Calvenne, ContType_Voice, OlderFiles::calvenneVoice("Voice")},
            {Drayk, ContType_Voice, OlderFiles::draykVoice("Voice")},
            {Drayk, ContType_OldDrumVoice, OlderFiles::drumVoice("Drums")},
            {Brevandi, ContType_Voice, brevandiVoice},
            {BrevandiRack, ContType_Voice, brevandiVoice},
            {Calvenne, ContType_OldSampleVoice, Record{0, 77, 0, 0, 0, 3, 'a', 'b', 0}}};
}

// A refusal must come before anything is written, so the content has to be empty as well as the
// result a failure.
TEST_F(ContentConverterTest, AnythingCutIsRefusedAndNothingIsWritten) {
    for (const auto& [instrument, type, record] : allOlder()) {
        SCOPED_TRACE(testing::Message() << int(instrument) << ' ' << type);
        // Up to 16 every length is tried, where the first fields lie; after that the steps grow,
        // for example to 11 at a length of 160. The full length is never reached, as it would
        // succeed.
        for (std::size_t length = 0; length < record.size(); length += 1 + length / 16) {
            EXPECT_NE(convert(instrument, type, Record(record.begin(), record.begin() + length)),
                      ContRes_Success)
                << length;
            EXPECT_EQ(content.getSize(), 0);
        }
    }
}

// One converter does all the work here, so values kept from an earlier conversion would change the
// bytes of a later one.
TEST_F(ContentConverterTest, TheSameComesOutWhateverWasConvertedBefore) {
    const auto bytes = [&](const Older& older) {
        // ASSERT_EQ can't be used in a function that returns a value, hence EXPECT_EQ.
        EXPECT_EQ(convert(older.instrument, older.type, older.record), ContRes_Success);
        // The bytes are copied because the next conversion empties the content.
        return std::vector(content.getData(), content.getData() + content.getSize());
    };
    const auto all = allOlder();
    std::vector<std::vector<std::uint8_t>> first;
    for (const auto& older : all) first.push_back(bytes(older));
    // The second round runs backwards, so that a record follows a different one than in the first.
    // The index is compared before it is decreased, which lets it reach 0 without wrapping around.
    for (std::size_t i = all.size(); i-- > 0;)
        EXPECT_EQ(bytes(all[i]), first[i]) << int(all[i].instrument) << ' ' << all[i].type;
}

} // namespace

} // namespace ContSrv
