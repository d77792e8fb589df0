/*
 * Tests the effects without a panel, from the tables down to the helpers they are built on. The
 * first tests run effects from OstraEffects::make and compare their values and texts with the
 * tables. Others use the parameter storage, the curves, the number parser, the MIDI events and the
 * meters directly. The block tests depend on the order of calls: events are put in first, then a
 * block begins or is processed, and only then are results read.
 */
#include "addons/effects/ostraeffects.h"
#include "addons/effects/yleveldetector.h"

#include <gmock/gmock.h>

#include <clocale>
#include <cmath>

using testing::ElementsAre;
using testing::FloatEq;

namespace {

// Only effects listed here are covered by the test of every value, so a new one has to be added.
constexpr const OstraEffect* all[] = {
    &OstraEffects::touchWah,   &OstraEffects::autoWah,    &OstraEffects::pedalWah,
    &OstraEffects::compressor, &OstraEffects::phaserMono, &OstraEffects::phaserStereo,
    &OstraEffects::flanger,    &OstraEffects::reverbHall, &OstraEffects::reverbRoom,
    &OstraEffects::equaliser,
};

TEST(Effects, KeepEveryPlainValueOfEveryParameter) {
    for (const OstraEffect* table : all) {
        const auto effect = OstraEffects::make(*table);
        for (int preset = 0; preset < effect->parameters().presetCount(); ++preset) {
            effect->setPreset(preset);
            // Compared exactly, not approximately: a plain value must survive the way into the
            // storage and back without a rounding error, or a panel would show a different step
            // from the one that was set.
            for (int i = 0; i < effect->parameters().parameterCount(); ++i)
                EXPECT_EQ(effect->plainValue(i), table->presets[preset].values[i]) << table->name << i;
        }
        for (int i = 0; i < effect->parameters().parameterCount(); ++i) {
            const auto& parameter = effect->parameters().parameter(i);
            // Slots hold whole numbers, so steps of 1 reach every value of a range.
            for (float plain = parameter.minimum; plain <= parameter.maximum; ++plain) {
                effect->setPlainValue(i, plain);
                ASSERT_EQ(effect->plainValue(i), plain) << table->name << " " << parameter.name;
                ASSERT_NE(effect->parameters().text(i, plain), "") << table->name << " " << parameter.name;
            }
        }
    }
}

TEST(Effects, WriteValuesAsTheInstrumentButZeroWithoutASign) {
    struct Case {
        const OstraEffect* effect;
        int parameter;
        float value;
        const char* text;
    };
    // The number after the effect is the parameter's index and not its slot: 8 of the touch wah is
    // Attack, which has slot 10. Parameter 9 has no slot and names controllers. The room's 58 is
    // read with the hall's times, as no room is bound.
    for (const Case& each : {Case{&OstraEffects::touchWah, 3, 64, "0.0"},
                             {&OstraEffects::touchWah, 3, 66, "+1.0"},
                             {&OstraEffects::touchWah, 6, 1, "+0.5dB"},
                             {&OstraEffects::touchWah, 8, 59, "-5"},
                             {&OstraEffects::touchWah, 9, 7, "Main Volume"},
                             {&OstraEffects::touchWah, 9, 2, "No.2"},
                             {&OstraEffects::compressor, 0, 0, "-\u2020dB"},
                             {&OstraEffects::compressor, 0, 167, "-4.07dB"},
                             {&OstraEffects::reverbRoom, 0, 58, "10.5s"},
                             {&OstraEffects::equaliser, 5, 60, "16.00"}}) {
        const auto effect = OstraEffects::make(*each.effect);
        EXPECT_EQ(effect->parameters().text(each.parameter, each.value), each.text);
    }
}

// What the panels check before they use a value as an index: ranges and values of another effect.
TEST(Effects, TakeNoRangeWithoutAnExtentAndNoNumberThatIsNone) {
    const auto effect = OstraEffects::make(OstraEffects::flanger);
    const float before = effect->plainValue(6);
    // A range from 0 to 0 would mean dividing by its extent of zero, so it is ignored and the
    // value stays.
    effect->setRange(6, 0, 0);
    EXPECT_EQ(effect->plainValue(6), before);
    // The type is a list whose last value is 2, and 360 ends up there.
    effect->setPlainValue(4, 360);
    EXPECT_EQ(effect->plainValue(4), 2);
    // One continuous parameter and one list, each given a NaN both as a plain and as a normalised
    // value. All of them must end at 0, because a NaN passes ordinary range comparisons unnoticed.
    for (const int parameter : {0, 4}) {
        effect->setPlainValue(parameter, NAN);
        EXPECT_EQ(effect->plainValue(parameter), 0);
        effect->setParameter(parameter, NAN);
        EXPECT_EQ(effect->plainValue(parameter), 0);
    }
    // The flanger has seven parameters, so both indices are outside. Setting them does nothing,
    // and reading one gives 0.
    effect->setParameter(70, 0.5f);
    effect->setParameter(-2, 0.5f);
    EXPECT_EQ(effect->parameters().value(70), 0);
}

TEST(Effects, StepThroughListsAndRanges) {
    YParameterStorage storage(
        {{.name = "list", .kind = YParameterStorage::Kind::list, .names = {"up", "down"}},
         {.name = "free"},
         {.name = "switch", .kind = YParameterStorage::Kind::onOrOff}},
        {{"one", {0, 0.5f}}});
    // Two names split the range in halves: 0.3 falls into the first and 0.6 into the second.
    EXPECT_EQ(storage.text(0, storage.toPlain(0, 0.3f)), "up");
    EXPECT_EQ(storage.text(0, storage.toPlain(0, 0.6f)), "down");
    // A step in a list is one entry, here 0.5, so 0.25 goes to 0.75 and the next step stops at 1.
    // A free parameter moves by 0.01 and stops at the ends too.
    EXPECT_FLOAT_EQ(storage.stepBy(0, 0.25f, 1), 0.75f);
    EXPECT_FLOAT_EQ(storage.stepBy(0, 0.75f, 1), 1);
    EXPECT_FLOAT_EQ(storage.stepBy(1, 0.995f, 1), 1);
    EXPECT_FLOAT_EQ(storage.stepBy(1, 0.5f, -1), 0.49f);
    for (const int parameter : {0, 1, 2}) {
        storage.setValue(parameter, NAN);
        EXPECT_EQ(storage.plainValue(parameter), 0);
        EXPECT_EQ(storage.fromPlain(parameter, NAN), storage.fromPlain(parameter, 0));
        EXPECT_EQ(storage.stepBy(parameter, NAN, -1), storage.stepBy(parameter, 0, -1));
    }
}

TEST(EffectValues, GoThereAndBackOnEveryCurve) {
    using namespace EffectValues;
    for (const Curve* curve : {&linear, &logarithmic, &curve065, &curve1164})
        for (const float place : {0.0f, 0.2f, 0.5f, 1.0f})
            EXPECT_NEAR(curve->fromPlain(curve->toPlain(place, 20, 20000), 20, 20000), place, 1e-5);
    // 40 + 0.52 * 48 is 64.96, which rounds to 65. In the next line, -8 + 0.46875 * 16 is -0.5,
    // and a half is rounded away from zero, to -1.
    EXPECT_EQ(rounded.toPlain(0.52f, 40, 88), 65);
    EXPECT_EQ(rounded.toPlain(0.46875f, -8, 8), -1);
    EXPECT_FLOAT_EQ(normalisedToFactor(0), 0.1f);
    EXPECT_FLOAT_EQ(factorToNormalised(10), 1);
    // -54 counts as empty, while -53.5 is still written, padded to ten characters.
    EXPECT_EQ(textThreeDecimalsOrEmpty(-54), "[]");
    EXPECT_EQ(textThreeDecimalsOrEmpty(-53.5f), "   -53.500");
    EXPECT_EQ(textOneToTen(1), "10.00");
}

TEST(EffectValues, ReadTypedNumbersWithTheirUnits) {
    using EffectValues::parsed;
    EXPECT_THAT(parsed("2.5k"), testing::Optional(FloatEq(2500)));
    EXPECT_THAT(parsed("10m"), testing::Optional(FloatEq(0.01f)));
    EXPECT_THAT(parsed("3n"), testing::Optional(FloatEq(0.000003f)));
    // Spaces inside a number are skipped, and a minus after the first digit ends it, so "1-2"
    // reads as 1. A unit without a number, a doubled unit or an unknown letter gives no value at
    // all.
    EXPECT_THAT(parsed("1 000"), testing::Optional(FloatEq(1000)));
    EXPECT_THAT(parsed("1-2"), testing::Optional(FloatEq(1)));
    for (const char* wrong : {"", " ", "k", "5kk", "5x"}) EXPECT_EQ(parsed(wrong), std::nullopt) << wrong;
}

TEST(EffectValues, HaveAPointAlsoWhereTheLanguageHasAComma) {
    bool hasComma = false;
    // setlocale returns null for a language that isn't installed. The loop stops trying after the
    // first success, so that language stays in force for the checks below.
    for (const char* language : {"de_DE.UTF-8", "fr_FR.UTF-8", "es_ES.UTF-8", "it_IT.UTF-8"})
        hasComma = hasComma || std::setlocale(LC_NUMERIC, language);
    if (!hasComma) GTEST_SKIP() << "no such language is installed";
    const auto wah = OstraEffects::make(OstraEffects::touchWah);
    EXPECT_EQ(wah->parameters().text(6, 1), "+0.5dB");
    EXPECT_EQ(EffectValues::textOneDecimal(0.5f), "  0.5");
    EXPECT_THAT(EffectValues::parsed("2.5k"), testing::Optional(FloatEq(2500)));
    // The locale belongs to the whole process, so it is put back for the tests that follow. The
    // checks above are EXPECT and not ASSERT, so that a failure still gets here.
    std::setlocale(LC_NUMERIC, "C");
}

TEST(MidiEvents, CountFromTheNextBlockOnAtTheirTimes) {
    YMidiEvent midi;
    // The last number is the time within the block. The bend at 4 is put in after the event at 9,
    // so the order of the calls doesn't have to be that of the times. Notes of different channels
    // end up in one list.
    midi.midiToBuffer(0x90, 60, 100, 2);
    midi.midiToBuffer(0x93, 64, 90, 5);
    midi.midiToBuffer(0x80, 60, 0, 9);
    midi.midiToBuffer(0xE0, 0, 0x60, 4);
    midi.midiToBuffer(0x90, 200, 1, 0); // no data byte
    EXPECT_TRUE(midi.notes().held.empty());
    midi.beginBlock();
    // Nothing has happened by time 1. At 5 both notes are held, and after the whole block only 64
    // is, since 60 was released at 9.
    EXPECT_TRUE(midi.notesAt(1).held.empty());
    EXPECT_THAT(midi.notesAt(5).held, ElementsAre(60, 64));
    EXPECT_THAT(midi.notes().held, ElementsAre(64));
    EXPECT_EQ(midi.nextNoteTime(2), 5);
    // The bend comes at 4, so at 3 it still rests in the middle, 8192. Afterwards its high byte
    // counts 128 times: 0x60 * 128 = 12288.
    EXPECT_EQ(midi.bendAt(3), 8192);
    EXPECT_EQ(midi.bend(), 0x60 * 128);
    midi.endBlock();
    // Controller 123 means all notes off, so the note still held from the previous block goes too.
    midi.midiToBuffer(0xB0, 123, 0, 0);
    midi.beginBlock();
    EXPECT_EQ(midi.notes().last(), -1);
    // Asking uses the change up: the same question gives false the second time.
    EXPECT_TRUE(midi.changedAt(-1));
    EXPECT_FALSE(midi.changedAt(-1));
}

TEST(Effects, LetSoundThroughAndShowTheFollowedController) {
    const auto effect = OstraEffects::make(OstraEffects::compressor);
    std::vector<float> left(64, 0.25f), right(64, -0.5f), leftOut(64), rightOut(64);
    const float* const inputs[] = {left.data(), right.data()};
    float* const outputs[] = {leftOut.data(), rightOut.data()};
    // Controller 11 is the one chosen by the compressor's preset, so its full value of 127 must
    // bring the meters to 1.
    effect->midi().midiToBuffer(0xB0, 11, 127, 10);
    effect->process(inputs, outputs, 64);
    EXPECT_EQ(leftOut, left);
    EXPECT_EQ(rightOut, right);
    EXPECT_EQ(effect->meters().get(1), 1);
    effect->midi().midiToBuffer(0xB0, 11, 0, 0);
    effect->process(inputs, outputs, 64);
    // The controller is at 0 again, but the meter falls gradually: one block of 64 samples takes
    // it only from 1 to 0.92.
    EXPECT_FLOAT_EQ(effect->meters().get(0), 0.92f);
    effect->setBypass(true);
    EXPECT_EQ(effect->meters().get(0), 0);
    // The compressor has meters 0 and 1; asking for a third gives 0.
    EXPECT_EQ(effect->meters().get(2), 0);
}

TEST(Meters, TakeLevelsWhenTheirSampleIsOver) {
    YVuBuffer meters(1);
    meters.push(0, 0.5f, 10);
    // The level is due at sample 10, so advancing doesn't show it yet, although valueAt can
    // already look ahead. It becomes the current one when the block of 10 samples ends.
    meters.advance();
    EXPECT_EQ(meters.get(0), 0);
    EXPECT_EQ(meters.valueAt(0, 10), 0.5f);
    meters.endBlock(10);
    EXPECT_EQ(meters.get(0), 0.5f);
    // Many levels without a reader in between: the newest, 999, must win, and the pushes before it
    // must not block it.
    for (int i = 0; i < 1000; ++i) meters.push(0, static_cast<float>(i), 0);
    meters.advance();
    EXPECT_EQ(meters.get(0), 999);
}

} // namespace
