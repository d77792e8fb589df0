/*
 * Puts chosen bytes into voices of the older instruments, converts them and reads the settings
 * back from the models that the new content is loaded into. The fixture's convert does both steps,
 * so common, element and the other accessors show the voice converted last, and a test has to
 * convert before it asks them. Where an expected value differs from the byte put in, the
 * numbering, order or range of the setting has changed. Voices of Calvenne, LorvanTovren and Drayk
 * are flat records with fixed offsets, while those of the Brevandi are written from separate
 * parts.
 */
#include "appcs/contentconverter.h"
#include "appcs/tests/olderfiles.h"
#include "cma/jobtools/contentdata.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "contsrv/results.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <array>
#include <vector>

namespace ContSrv {

namespace {

using OlderFiles::Record;
using enum OlderInstrument;
constexpr std::uint32_t normal = 4, drum = 25;

// Converts voices and shows what the instrument's models make of them.
class OlderVoices : public testing::Test {
protected:
    // The reader of voices has to accept the content exactly when the converter reports success.
    // So even tests that ignore the result fail if a voice comes out unreadable, or if a refused
    // one leaves something that can be read.
    std::uint32_t convert(OlderInstrument instrument, std::uint32_t type, const Record& record) {
        Data old;
        old.write(record.data(), static_cast<std::uint32_t>(record.size()));
        content.clear();
        const auto result = converter.convert(instrument, _ContType(type), old, content);
        EXPECT_EQ(CMA::Content::readVoice(models, content, 0) == CMA::JOB::Result_Success,
                  result == ContRes_Success);
        return result;
    }

    auto& common() { return models.getVoiceModel(0)->common; }
    auto& insertion() { return models.getVoiceModel(0)->insertion; }
    auto& element(std::uint16_t index) { return *models.getVoiceModel(0)->elements.getElement(index); }
    auto& multi() { return *models.getMultiModel(); }
    auto& arpeggio() { return *models.getArpeggioModel(); }

    EvtSrv::EventPortManager manager;
    CMA::TemporaryCoreModel models{&manager, CMA::instrumentModelSpec};
    // With false, elements that play a wave of the user are switched off;
    // KeepWavesOfTheUserWhereThereAreSome has a converter of its own for the other case.
    ContentConverter converter{false};
    Data content;
};

// The common settings of a normal voice end at byte 311, and its elements follow without gaps.
// Those of the Drayk are two bytes longer, so an offset must be multiplied by the size that fits
// the instrument. The keys of a drum voice begin earlier, at 265.
constexpr int firstElement = 312, calvenneElement = 159, draykElement = 161, firstKey = 265, keySize = 50;

TEST_F(OlderVoices, KeepTheirCommonSettings) {
    using namespace CMA::VoiceCommonParam8;
    auto old = OlderFiles::draykVoice("Pad/St:  ");
    // Some of these bytes do not come back as they are: function 3 of the knobs is 2 now,
    // destination 35 is 32, and of the 200 (0xC8) at 284 only 8 is left. The voice reports 8
    // elements although the old one has four.
    old.put(12, {4, 3}).put(52, {3}).put(53, {30}).put(73, {11, 12}).put(83, {99}).put(244, {3, 0, 35, 70});
    old.put(274, {2}).put(284, {200, 5}).put(311, {77});
    ASSERT_EQ(convert(Drayk, normal, old), ContRes_Success);
    EXPECT_EQ(common().name.getString(), "Pad_St_");
    const struct {
        std::uint16_t parameter;
        int value;
    } cases[] = {
        {VoiceCategory1Main, 15},
        {VoiceCategory1Sub, 1},
        {KnobFunctionSelect, 2},
        {Pan, 30},
        {AegAttackTime, 11},
        {AegReleaseTime, 12},
        {Volume, 99},
        {NumberOfElement, 8},
        {ControllerSet1Source, 3},
        {ControllerSet1Destination, 32},
        {ControllerSet1Depth, 70},
        {LfoPhase, 2},
        {LfoBox1Destination, 8},
        {LfoBox1Depth, 5},
        {LfoRandomSpeedDepth, 77},
    };
    for (const auto& [parameter, value] : cases)
        EXPECT_EQ(common().param8.value(parameter), value) << parameter;
}

TEST_F(OlderVoices, TranslateDestinationsOfControllers) {
    // The cases stand at the edges of the ranges: 4 and 35 both come out 3 lower, 36 and 68 both
    // 32 higher, and 69 stays. The top bit of the byte does not count, so 128 + 3 gives the same
    // 67 as 3.
    const int cases[][2] = {{0, 0}, {3, 67}, {4, 1}, {35, 32}, {36, 68}, {68, 100}, {69, 69}, {128 + 3, 67}};
    auto old = OlderFiles::draykVoice("");
    for (const auto& [before, now] : cases) {
        convert(Drayk, normal, old.put(246, {before}));
        EXPECT_EQ(common().param8.value(CMA::VoiceCommonParam8::ControllerSet1Destination), now) << before;
    }
}

TEST_F(OlderVoices, HaveTheirElementsWhereEachInstrumentPutsThem) {
    using namespace CMA::VoiceElementParam8;
    // The offsets agree up to 28; from the level on, the Drayk is one byte ahead, and from the
    // coarse tuning on two. Values in two bytes hold 7 bits each, high ones first: {1, 72} is 128
    // + 72 = 200. The delay's 15 becomes 10, a gain of 0 becomes 64, and an output of 66 falls
    // back to 0.
    const struct {
        std::uint16_t parameter;
        int calvenne, drayk; // offsets
        std::initializer_list<int> bytes;
        int value;
    } cases[] = {
        {Pan, 8, 8, {33}, 33},
        {KeyOnDelayTempo, 28, 28, {15}, 10},
        {ElementLevel, 29, 30, {101}, 101},
        {AegReleaseTime, 36, 37, {55}, 55},
        {LevelScalingOffset1, 49, 50, {1, 3}, 131},
        {CoarseTune, 59, 61, {70}, 70},
        {FilterCutoffFrequency, 90, 92, {1, 72}, 200},
        {FegReleaseLevel, 116, 118, {1, 1}, 129},
        {Eq1Gain, 143, 145, {0}, 64},
        {Eq2Gain, 146, 148, {41}, 41},
        {CommonLfoBox3DepthRatio, 158, 160, {66}, 66},
        {OutputSelect, 23, 23, {66}, 0},
    };
    auto calvenne = OlderFiles::calvenneVoice("C"), drayk = OlderFiles::draykVoice("D");
    for (const auto& [parameter, calvenneOffset, draykOffset, bytes, value] : cases) {
        // The fourth element is used because a wrong element size would add up three times before
        // it and move each of these bytes.
        calvenne.put(firstElement + calvenneElement * 3 + calvenneOffset, bytes);
        drayk.put(firstElement + draykElement * 3 + draykOffset, bytes);
    }
    for (const auto instrument : {Calvenne, LorvanTovren, Drayk}) {
        ASSERT_EQ(convert(instrument, normal, instrument == Drayk ? drayk : calvenne), ContRes_Success);
        for (const auto& test : cases)
            EXPECT_EQ(element(3).param8.value(test.parameter), test.value) << test.parameter;
        EXPECT_EQ(element(0).param8.value(ElementAssign), 1);
        // An old voice has only four elements, so the other four of the model must be off,
        // whatever an earlier voice left there.
        for (std::uint16_t i = 4; i < 8; ++i) EXPECT_EQ(element(i).param8.value(ElementAssign), 0) << i;
    }
}

TEST_F(OlderVoices, KeepBreakPointsInAnyOrder) {
    auto old = OlderFiles::draykVoice("");
    // The first point is above the second on purpose: sorting them would part each point from its
    // offset.
    convert(Drayk, normal, old.put(firstElement + 46, {40, 30, 50, 60}));
    const int points[] = {40, 30, 50, 60};
    for (std::uint16_t i = 0; i < 4; ++i)
        EXPECT_EQ(element(0).param8.value(CMA::VoiceElementParam8::LevelScalingBreakPoint1 + i), points[i]);
}

TEST_F(OlderVoices, PlayTheWavesThatTakeThePlacesOfTheirs) {
    // The last two bytes make the number, so {15, 15} is 15 * 128 + 15 = 1935, the last one here
    // with a wave to take its place. With 1936, or with a wave of the user, the element gets wave
    // 1 but is switched off, so that it does not sound with a wrong one.
    const struct {
        std::initializer_list<int> bankAndNumber;
        int wave;
        bool plays;
    } cases[] = {
        {{0, 0, 0, 3}, 26, true},   {{0, 0, 0, 116}, 199, true}, {{0, 0, 15, 15}, 2763, true},
        {{0, 0, 15, 16}, 1, false}, {{1, 0, 0, 3}, 1, false},
    };
    auto old = OlderFiles::draykVoice("");
    for (const auto& [bytes, wave, plays] : cases) {
        convert(Drayk, normal, old.put(firstElement + 1, bytes));
        EXPECT_EQ(element(0).param16.value(0), wave);
        EXPECT_EQ(element(0).param8.value(CMA::VoiceElementParam8::ElementAssign), plays) << wave;
    }
}

TEST_F(OlderVoices, SkipSegmentsOfTheFilterEnvelopeThatStayOnTheirLevel) {
    using namespace CMA::VoiceElementParam8;
    // With levels 9, 7, 0, 0 the first two times lead to a new level and stay 1 and 2, while the
    // third goes from 0 to 0 and becomes 0. A hold other than 0, or five equal levels, keeps all
    // the times. Not every flat segment is cleared, either: 255, 0, 0, 0 keeps its third time.
    const struct {
        int hold;
        int levels[5];
        int times[3];
    } cases[] = {
        {0, {128, 128, 128, 128, 128}, {1, 2, 3}}, {0, {0, 0, 0, 0, 255}, {0, 0, 0}},
        {0, {255, 0, 0, 0, 255}, {1, 0, 3}},       {9, {0, 0, 0, 0, 255}, {1, 2, 3}},
        {0, {9, 7, 0, 0, 5}, {1, 2, 0}},
    };
    for (const auto& [hold, levels, times] : cases) {
        auto old = OlderFiles::draykVoice("");
        old.put(firstElement + 105, {hold, 1, 2, 3});
        // Levels go up to 255 and need two bytes of 7 bits: 255 is 1 and 127.
        for (int i = 0; i < 5; ++i) old.put(firstElement + 110 + 2 * i, {levels[i] >> 7, levels[i] & 0x7F});
        convert(Drayk, normal, old);
        for (std::uint16_t i = 0; i < 3; ++i)
            EXPECT_EQ(element(0).param8.value(FegAttackTime + i), times[i]) << hold << ' ' << levels[0];
    }
}

TEST_F(OlderVoices, HaveDrumKeys) {
    using namespace CMA::VoiceElementParam8;
    auto old = OlderFiles::drumVoice("Kit");
    // Key 72 is the last of 73, so it also shows that the size of the keys is right. Its wave is
    // 116, which becomes 199 just as in a normal voice.
    old.put(firstKey + 72 * keySize, {1, 0, 0, 1, 0, 5, 0, 116}).put(firstKey + 72 * keySize + 11, {99});
    old.put(firstKey + 71 * keySize, {1, 1});
    for (const auto instrument : {Calvenne, Drayk}) {
        ASSERT_EQ(convert(instrument, drum, old), ContRes_Success);
        EXPECT_EQ(common().name.getString(), "Kit");
        EXPECT_EQ(common().param8.value(CMA::VoiceCommonParam8::NumberOfElement), 73);
        EXPECT_EQ(models.getVoiceModel(0)->getVoiceType(), 1);
        EXPECT_EQ(element(72).param8.value(ElementAssign), 1);
        EXPECT_EQ(element(72).param8.value(AlternateGroup), 5);
        EXPECT_EQ(element(72).param8.value(Pan), 99);
        EXPECT_EQ(element(72).param16.value(0), 199);
        EXPECT_EQ(element(71).param8.value(ElementAssign), 0) << "its wave was the user's";
    }
}

TEST_F(OlderVoices, TranslateTheirEffects) {
    using namespace CMA::EffectParam16;
    // Parameters of effects are stored in 7 bits each, high ones first, so 300 would be 2 and 44.
    const auto pair = [](int value) { return std::pair{value >> 7, value & 0x7F}; };
    // A new type may order its parameters in another way: of 5/9, the values 10, 20 and 30 move
    // one place on, to 3, 4 and 5, and of 9/64 the first two end up at 6 and 7. Others also change
    // in value, as 64 does to 72 for 15/0. A type that is not known, like 13/64, stays with its
    // values.
    const struct {
        int msb, lsb;
        std::vector<int> old;
        int newMsb, newLsb;
        std::vector<std::pair<int, int>> now; // number of a parameter and its value
    } cases[] = {
        {5, 9, {1, 10, 20, 30, 5}, 3, 0, {{1, 1}, {3, 10}, {4, 20}, {5, 30}}},
        {15,
         0,
         {64, 36, 52, 10, 76, 34, 5},
         13,
         0,
         {{1, 72}, {2, 180}, {6, 12}, {7, 75}, {8, 60}, {13, 300}}},
        {9, 64, {1, 2, 3, 4, 5, 127}, 7, 48, {{1, 100}, {6, 1}, {7, 2}}},
        {1, 1, {3, 2}, 1, 2, {{1, 3}, {2, 2}}},
        {13, 64, {50}, 13, 64, {{1, 50}}}, // there was no such type
    };
    for (const auto& [msb, lsb, old, newMsb, newLsb, now] : cases) {
        SCOPED_TRACE(testing::Message() << msb << '/' << lsb);
        auto voice = OlderFiles::draykVoice("");
        // Each unit has two bytes of type and 16 parameters of two bytes, 34 in all, so the second
        // starts at 176 + 34 = 210. Both get the same effect and must come out alike.
        for (const int start : {176, 210}) {
            voice.put(start, {msb, lsb});
            for (std::size_t i = 0; i < old.size(); ++i)
                voice.put(start + 2 + 2 * i, {pair(old[i]).first, pair(old[i]).second});
        }
        voice.put(99, {2});
        ASSERT_EQ(convert(Drayk, normal, voice), ContRes_Success);
        EXPECT_EQ(insertion().param8.value(0), 2);
        for (std::uint16_t i = 0; i < 2; ++i) {
            auto& unit = insertion().blocks.getElement(i)->param16;
            EXPECT_EQ(unit.value(TypeMsb), newMsb);
            EXPECT_EQ(unit.value(TypeLsb), newLsb);
            for (const auto& [number, value] : now)
                EXPECT_EQ(unit.value(static_cast<std::uint16_t>(Parameter1 + number - 1)), value) << number;
        }
    }
    auto old = OlderFiles::drumVoice("");
    // The reverb has its return and pan behind the same 34 bytes, so the chorus starts at 94 + 36
    // = 130. The chorus has a third byte there, which it sends to the reverb.
    old.put(94, {1, 0}).put(94 + 34, {90, 30}).put(130, {5, 9}).put(130 + 34, {91, 31, 12});
    ASSERT_EQ(convert(Calvenne, drum, old), ContRes_Success);
    EXPECT_EQ(multi().reverb.param16.value(TypeLsb), 2);
    EXPECT_EQ(multi().reverb.param8.value(CMA::ReverbParam8::Return), 90);
    EXPECT_EQ(multi().chorus.param16.value(TypeMsb), 3);
    EXPECT_EQ(multi().chorus.param8.value(CMA::ChorusParam8::SendToReverb), 12);
}

TEST_F(OlderVoices, KeepTheirArpeggiosByNewNumbers) {
    auto old = OlderFiles::draykVoice("");
    // Bytes 20 and 21 name the arpeggio that plays by its number, here 2. It is the third of the
    // five listed at 42, so the index becomes 2.
    old.put(20, {0, 2, 1, 1}).put(32, {3}).put(34, {1, 2}).put(40, {1, 2});
    old.put(42, {0, 0, 0, 25, 0, 2, 64, 1, 14, 0});
    convert(Drayk, normal, old);
    auto& part = *arpeggio().parts.getElement(0);
    // Number 25 moves to 5949, while 64 * 128 + 1 = 8193 keeps its value. For 14 * 128 there is
    // nothing to take its place, and 0 is stored.
    const int types[] = {6126, 5949, 6129, 8193, 0};
    for (std::uint16_t i = 0; i < 5; ++i) EXPECT_EQ(part.param16.value(i), types[i]) << i;
    EXPECT_EQ(arpeggio().common.param8.value(CMA::ArpeggioCommonParam8::Index), 2);
    EXPECT_EQ(arpeggio().common.param16.value(0), 130);
    EXPECT_EQ(part.param8.value(CMA::ArpeggioPartParam8::Hold), 1);
    EXPECT_EQ(part.param8.value(CMA::ArpeggioPartParam8::QuantizeValue), 4);
    EXPECT_EQ(part.param8.value(CMA::ArpeggioPartParam8::VelocityRate), 130);

    // Number 54 is not among the five, so it takes the first place, in which 6126 was before, and
    // the index points there.
    convert(Drayk, normal, old.put(20, {0, 54}));
    EXPECT_EQ(arpeggio().common.param8.value(CMA::ArpeggioCommonParam8::Index), 0);
    EXPECT_EQ(part.param16.value(0), 5923) << "the arpeggio that played has no place of its own";
}

TEST_F(OlderVoices, OfTheBrevandiAreNearlyThoseOfToday) {
    using namespace CMA::VoiceElementParam8;
    OlderFiles::BrevandiVoice old("Bell of a longer name", 3);
    // Values in two bytes have the low one first here and use all 8 bits, unlike in the flat
    // records: a wave of {4, 1} is 4 + 256 = 260, a tempo of {44, 1} is 300 and an arpeggio of {1,
    // 2} is 1 + 2 * 256 = 513. The name is cut to 20 characters.
    old.common.put(28, {16, 0, 3, 5}).put(32, {1}).put(35, {11}).put(120, {9});
    old.insertion.put(0, {3}).put(80, {6, 0, 32, 0}).put(80 + 10, {7, 1}).put(124, {6, 0, 32, 0});
    old.reverb.put(0, {1, 0, 2, 0}).put(44, {88});
    old.elements[2].put(0, {1, 0}).put(33, {99}).put(50, {40, 30}).put(135, {66}).put(136, {4, 1});
    old.partEq.put(1, {70});
    old.arpeggioCommon.put(6, {3, 0, 44, 1});
    old.arpeggioPart.put(0, {1, 2}).put(12 + 4, {1});
    ASSERT_EQ(convert(Brevandi, normal, old.write()), ContRes_Success);
    EXPECT_EQ(common().name.getString(), "Bell of a longer nam");
    EXPECT_EQ(common().param8.value(0), 3);
    EXPECT_EQ(common().param8.value(1), 5);
    EXPECT_EQ(common().param8.value(CMA::VoiceCommonParam8::KnobFunctionSelect), 2);
    EXPECT_EQ(common().param8.value(CMA::VoiceCommonParam8::AegAttackTime), 11);
    EXPECT_EQ(common().param8.value(CMA::VoiceCommonParam8::LfoRandomSpeedDepth), 9);
    EXPECT_EQ(insertion().param8.value(0), 3);
    EXPECT_EQ(insertion().blocks.getElement(0)->param16.value(CMA::EffectParam16::TypeIndex), 27);
    EXPECT_EQ(insertion().blocks.getElement(1)->param16.value(CMA::EffectParam16::TypeIndex), 27);
    EXPECT_EQ(multi().reverb.param8.value(CMA::ReverbParam8::Return), 88);
    EXPECT_EQ(element(2).param16.value(0), 260);
    EXPECT_EQ(element(2).param8.value(ElementLevel), 99);
    EXPECT_EQ(element(2).param8.value(AegTimeKeyFollowAdjustment), 64);
    EXPECT_EQ(element(2).param8.value(LevelScalingBreakPoint1), 40);
    EXPECT_EQ(element(2).param8.value(LevelScalingBreakPoint2), 30);
    EXPECT_EQ(element(2).param8.value(CommonLfoBox3DepthRatio), 66);
    EXPECT_EQ(multi().parts.getElement(0)->eq.param8.value(1), 70);
    EXPECT_EQ(arpeggio().common.param8.value(CMA::ArpeggioCommonParam8::Index), 3);
    EXPECT_EQ(arpeggio().common.param16.value(0), 300);
    EXPECT_EQ(arpeggio().parts.getElement(0)->param16.value(0), 513);
    EXPECT_EQ(arpeggio().parts.getElement(0)->param8.value(CMA::ArpeggioPartParam8::Hold), 1);

    // The rack numbers the functions of the knobs in its own way: 1 stays 1, whereas the same byte
    // gave 2 for the Brevandi above. A function of 3 becomes 0.
    for (const auto& [before, now] : {std::pair{0, 0}, {1, 1}, {2, 2}, {3, 0}, {4, 3}}) {
        old.common.put(32, {before});
        convert(BrevandiRack, normal, old.write());
        EXPECT_EQ(common().param8.value(CMA::VoiceCommonParam8::KnobFunctionSelect), now) << before;
    }
}

TEST_F(OlderVoices, OfTheBrevandiCanBeDrumVoices) {
    using namespace CMA::VoiceElementParam8;
    // The 73 elements make this a drum voice, even though it is converted with the type of normal
    // ones below.
    OlderFiles::BrevandiVoice old("Kit", 73);
    old.common.put(34, {50}).put(35, {11});
    old.elements[72].put(0, {1, 0}).put(5, {9, 99}).put(12, {44}).put(84, {200}).put(136, {4, 1});
    ASSERT_EQ(convert(Brevandi, normal, old.write()), ContRes_Success);
    EXPECT_EQ(models.getVoiceModel(0)->getVoiceType(), 1);
    EXPECT_EQ(common().param8.value(CMA::VoiceCommonParam8::AegAttackTime), 11);
    const std::pair<std::uint16_t, int> values[] = {
        {ElementAssign, 1}, {AlternateGroup, 9}, {Pan, 99}, {FilterCutoffFrequency, 200}};
    for (const auto& [parameter, value] : values)
        EXPECT_EQ(element(72).param8.value(parameter), value) << parameter;
    EXPECT_EQ(element(72).param16.value(0), 260);
}

TEST_F(OlderVoices, KeepWavesOfTheUserWhereThereAreSome) {
    // The bytes that switch an element off in PlayTheWavesThatTakeThePlacesOfTheirs have to keep
    // it on here.
    ContentConverter withWaves{true};
    const auto elementOf = [&](OlderInstrument instrument, const Record& record) {
        Data old, voice;
        old.write(record.data(), static_cast<std::uint32_t>(record.size()));
        EXPECT_EQ(withWaves.convert(instrument, ContType_Voice, old, voice), ContRes_Success);
        CMA::Content::readVoice(models, voice, 0);
        // The selection of the wave is read from the content itself, not from the models. The
        // voice has to be placed at its first element before the seek, which goes on from there.
        EXPECT_TRUE(CMA::Content::findInVoice(voice, CMA::Content::voiceElement));
        voice.seek(4 + CMA::VoiceElementParam8::WaveSelect, 1);
        return std::array<int, 3>{element(0).param8.value(0), *voice.getCurrentPointer(1),
                                  element(0).param16.value(0)};
    };
    // The element is on, its wave is the user's and has number 6. The Drayk counts these waves
    // from 0, so its 5 becomes 6, while the 6 of the Brevandi stays.
    const std::array<int, 3> users{1, 1, 6};
    auto old = OlderFiles::draykVoice("");
    EXPECT_EQ(elementOf(Drayk, old.put(firstElement + 1, {1, 0, 0, 5})), users);
    OlderFiles::BrevandiVoice brevandi("");
    brevandi.elements[0].put(0, {1, 1}).put(136, {6});
    EXPECT_EQ(elementOf(Brevandi, brevandi.write()), users);
}

TEST_F(OlderVoices, AreRefusedWhenTheyAreCut) {
    OlderFiles::BrevandiVoice brevandi(""), wrong("");
    // One element with a wrong size makes the record bad although nothing is cut off at its end.
    wrong.elements[5].resize(139);
    const struct {
        OlderInstrument instrument;
        std::uint32_t type;
        Record whole;
        std::uint32_t result;
    } cases[] = {
        {Calvenne, normal, OlderFiles::calvenneVoice(""), ContRes_BadFileFormat},
        {Drayk, normal, OlderFiles::draykVoice(""), ContRes_BadFileFormat},
        {Drayk, drum, OlderFiles::drumVoice(""), ContRes_BadFileFormat},
        {Brevandi, normal, brevandi.write(), ContRes_ReadError},
        {BrevandiRack, normal, brevandi.write(), ContRes_ReadError},
    };
    // The case is copied, since its record loses its last byte below. It is converted whole first,
    // so that the missing byte is the only reason for the refusal. Flat records then count as
    // badly formed; for the Brevandi, reading fails.
    for (auto [instrument, type, record, result] : cases) {
        ASSERT_EQ(convert(instrument, type, record), ContRes_Success);
        record.pop_back();
        EXPECT_EQ(convert(instrument, type, record), result) << int(instrument);
        EXPECT_EQ(content.getSize(), 0);
    }
    EXPECT_EQ(convert(Brevandi, normal, wrong.write()), ContRes_BadFileFormat);
    EXPECT_EQ(content.getSize(), 0);
}

// One converter serves many voices, so nothing of an earlier one may show up in the next.
// Comparing bytes also finds leftovers in settings that no other test looks at.
TEST_F(OlderVoices, AreTheSameWhateverWasConvertedBefore) {
    auto old = OlderFiles::draykVoice("A");
    convert(Drayk, normal, old);
    const std::vector first(content.getData(), content.getData() + content.getSize());
    auto other = OlderFiles::drumVoice("B");
    // This fills the record with varied values, wrapped at 256, to leave as many traces as
    // possible; the first 20 bytes stay. Whether this voice converts does not matter.
    for (std::size_t i = 20; i < other.size(); ++i) other[i] = static_cast<std::uint8_t>(i * 37);
    convert(Drayk, drum, other);
    convert(Drayk, normal, old);
    EXPECT_EQ(first, std::vector(content.getData(), content.getData() + content.getSize()));
}

} // namespace

} // namespace ContSrv
