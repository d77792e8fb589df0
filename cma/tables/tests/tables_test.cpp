/*
 * Checks the parameter and effect tables from outside, the way an editor reads them. Two sums over
 * a printed form of the tables notice a change in any field that is printed, while the other tests
 * look up single parameters by name and compare their texts with what the display should show. The
 * helpers at the top serve both: named and effect find a row, textOfValue goes from raw value to
 * text, and the write overloads print one row each for sumOf. The remaining tests cover stray
 * values, a count at the 32-bit limit and the differences between effect families.
 */
#include "cma/tables/arpeggiotables.h"
#include "cma/tables/effecttables.h"
#include "cma/tables/mastertables.h"
#include "cma/tables/multitables.h"
#include "cma/tables/parameterblocks.h"
#include "cma/tables/remotetables.h"
#include "cma/tables/systemtables.h"
#include "cma/tables/tablechecks.h"
#include "cma/tables/voicetables.h"
#include "cma/tables/wavetables.h"

#include <gtest/gtest.h>

#include <span>
#include <sstream>
#include <stdexcept>
#include <string_view>

namespace CMA {
namespace {

// Goes from raw value to position to text, as a raw value needn't be its position: with a list of
// values, 127 may stand in place 16. Both arguments must agree on T, so a plain literal needs the
// type spelled out.
template <class T>
std::string_view textOfValue(const ParamSpec<T>& spec, T value) {
    return spec.textOfIndex(spec.indexOfValue(value));
}

// Returns a reference into the table, not a copy, so the table has to live as long as the result
// is used.
template <class Table, class Name>
const auto& named(const Table& table, Name name) {
    // The comparison is exact, including blanks at the end of a name, and the first match wins.
    for (const auto& spec : table)
        if (spec.name == std::string_view(name)) return spec;
    // A name that no longer exists ends the test with an exception that carries the name, rather
    // than comparing some other row.
    throw std::out_of_range(name);
}

// Taking a span gives families of different lengths one type, so that a caller can choose the
// family at run time.
const EffectParameterSpecTable& effect(std::span<const EffectParameterSpecTable> family, const char* name) {
    return named(family, name);
}

// The layout of this and the other write functions is part of the expected sums. Even an added
// blank changes them.
void write(std::ostream& out, const ParameterBlock& block) {
    // The plus turns a byte into an int. Without it the stream would write the byte as a
    // character.
    out << block.label << +block.high << ' ' << +block.mid << ' ' << +block.sum << ' ' << +block.size << ' '
        << +block.dumpSum << '\n';
    // The binding names each member of a field, so a member added to the struct stops the compiler
    // here until it is printed too.
    for (const auto& [byte, encoding, list, parameter, count, travels] : block.fields)
        out << +byte << ' ' << +encoding.bytes << ' ' << +encoding.bitsOfByte << ' ' << +encoding.first << ' '
            << +encoding.width << ' ' << int(list) << ' ' << parameter << ' ' << +count << ' ' << int(travels)
            << '\n';
}

template <class T>
void write(std::ostream& out, const ParamSpec<T>& spec) {
    // The reference value is printed as well, so a text list with a shifted zero point changes the
    // sum even when all texts stay the same.
    out << spec.name << +spec.minValue << ' ' << +spec.maxValue << ' ' << +spec.defaultValue << ' '
        << +spec.referenceValue;
    for (const T value : spec.values) out << ' ' << +value;
    // Rows without texts skip the loop. Their count can be huge, and their range is already
    // printed above.
    for (std::uint32_t k = 0; !spec.texts.empty() && k < spec.valueCount; ++k)
        out << ' ' << spec.textOfIndex(k);
    out << '\n';
}

// Prints the rows of one kind of voice. Normal and drum voice follow each other as two rows of the
// outer table.
template <class T>
void write(std::ostream& out, const ParamSpecTable<T>& table) {
    for (const auto& spec : table.params) write(out, spec);
}

// Covers the name and the parameters of an effect type. Its templates don't enter the sum.
void write(std::ostream& out, const EffectParameterSpecTable& type) {
    out << type.name << '\n';
    for (const auto& spec : type.parameters) write(out, spec);
}

void write(std::ostream& out, BankSelect type) {
    out << +type.msb << ' ' << +type.lsb << '\n';
}

// Prints all rows of all tables into one text and hashes it, so the order of tables and rows
// counts as much as their content.
std::uint64_t sumOf(const auto&... tables) {
    std::ostringstream out;
    // The type of the row picks the write overload, which lets tables of different kinds share one
    // call.
    const auto writeAll = [&](const auto& table) {
        for (const auto& row : table) write(out, row);
    };
    (writeAll(tables), ...);
    // The hash multiplies by 1099511628211 and adds the next character, wrapping at 64 bits: "ab"
    // gives 97 * 1099511628211 + 98 = 106652627936565.
    return checks::hash(out.str());
}

// The instrument in software reads the same tables, so no test between it and the editor sees a wrong address
// or text. After a change that is meant, the new sum goes here.
TEST(ParameterTables, AreThoseOfTheInstrument) {
    const auto addresses = sumOf(parameterBlocks());
    // Addresses and parameters have sums of their own, so a failure tells which of the two
    // changed.
    EXPECT_EQ(addresses, 15653081467467779659u);
    const auto parameters = sumOf(
        systemParam8Spec, systemParam16Spec, systemAudioInputPartParam8Spec, systemMicroTuningParam8Spec,
        systemSeqParam8Spec, systemQuickSetupParam8Spec, systemRemoteParam8Spec, remoteCommonParam8Spec,
        remoteControllerParam8Spec, masterCommonParam8Spec, masterZoneParam8Spec, multiCommonParam8Spec,
        multiPartVoiceParam8Spec, multiPartEqParam8Spec, multiPartParam8Spec, audioInputPartParam8Spec,
        masterEqParam8Spec, arpeggioCommonParam8Spec, arpeggioCommonParam16Spec, arpeggioPartParam8Spec,
        normalArpeggioPartParam16Spec, voiceCommonParam8SpecTable, voiceElementParam8SpecTable,
        voiceElementParam16SpecTable, voiceAuditionParam8SpecTable, voiceAuditionParam16SpecTable,
        effectReverbParam8Spec, effectChorusParam8Spec, effectMasterParam8Spec,
        effectInsertionParam8ParameterSpec, reverbParameterSpecTable, reverbTypeTable,
        chorusParameterSpecTable, chorusTypeTable, insertionParameterSpecTable, insertionTypeTable,
        insertionLParameterSpecTable, insertionLTypeTable, masterParameterSpecTable, masterTypeTable);
    EXPECT_EQ(parameters, 4570449701207402051u);
}

TEST(ParameterTables, ValuesReadAsOnTheInstrumentsDisplay) {
    // Index 0 is the normal voice and 1 the drum voice. The same name can lead to different lists
    // in the two.
    const auto common = voiceCommonParam8SpecTable[0].params;
    const auto drumCommon = voiceCommonParam8SpecTable[1].params;
    const auto element = voiceElementParam8SpecTable[0].params;
    const auto drumKey = voiceElementParam8SpecTable[1].params;
    // Some cases by hand: Pan 1 is 64 - 1 = 63 steps left, "L63". EQ Low Gain 33 is -31 * 375 =
    // -11625 thousandths, rounded to "-11.63dB". Note 60 is 60 / 12 - 2 = octave 3, "C  3".
    const struct {
        const ParamSpec8& spec;
        std::uint8_t value;
        const char* text;
    } cases[] = {
        {named(common, "Pan"), 1, "L63"},
        {named(common, "Pan"), 64, "C"},
        {named(common, "Pan"), 127, "R63"},
        {named(common, "Pitch Bend Range Upper"), 16, "-48semi"},
        {named(common, "LFO Hold Time"), 126, "126"},
        {named(common, "LFO Hold Time"), 127, "hold"},
        {named(common, "Controller Set1 Source"), 3, "FootCtrl 1"},
        {named(common, "Controller Set1 Source"), 14, "Tessnet"},
        {named(common, "Controller Set1 Destination"), 33, "voco-prm1"},
        {named(common, "Controller Set1 Destination"), 101, "Mono/Poly"},
        {named(drumCommon, "Controller Set1 Destination"), 32, "insB-prm16"},
        {named(drumCommon, "Controller Set1 Destination"), 65, "volume"},
        {named(element, "Note Limit Low"), 1, "C#-2"},
        {named(element, "Note Limit Low"), 60, "C  3"},
        {named(element, "Filter Type"), 21, "thru"},
        {named(element, "Level Key Follow Sensitivity"), 1, "-197%"},
        {named(element, "Level Key Follow Sensitivity"), 65, "+3%"},
        {named(element, "Pitch Key Follow Sensitivity"), 96, "+100%"},
        {named(element, "EQ Q"), 30, "10.0"},
        {named(element, "EQ Low Gain"), 33, "-11.63dB"},
        {named(element, "EQ Low Gain"), 64, "+0.00dB"},
        {named(drumKey, "Alternate Group"), 5, "5"},
        {named(arpeggioCommonParam8Spec, "Swing Offset"), 8, "-120"},
        {named(masterCommonParam8Spec, "Mode Change"), 3, "multi"},
        {named(multiPartParam8Spec, "Detune"), 0, "-12.8Hz"},
        {named(multiPartParam8Spec, "Receive Channel"), 127, "off"},
        {named(multiPartEqParam8Spec, "EQ High Frequency"), 255, "14.0kHz"},
        {named(masterEqParam8Spec, "EQ High Frequency"), 58, "16kHz"},
        {named(systemParam8Spec, "Bulk Interval"), 11, "200ms"},
        {named(systemParam8Spec, "FS Assign"), 96, "arp sw"},
        {named(systemParam8Spec, "Device Number"), 17, "off"},
    };
    // The value is a byte, so the message converts it to int to show a number.
    for (const auto& [spec, value, text] : cases)
        EXPECT_EQ(textOfValue(spec, value), text) << spec.name << ' ' << int{value};
    // Counted from 0, 127 is the last of 128 programs: 127 / 16 = 7 gives the eighth letter, H,
    // and 127 % 16 + 1 gives 16.
    EXPECT_EQ(programNumberWithGroupTexts.at(127), "128(H16)");
}

TEST(ParameterTables, AStrayValueHasNoTextAndEndsAtTheLists) {
    // The channels are 0 to 15 and off is 127, so 16 and 126 are the two edges of the gap and 255
    // lies beyond the end.
    const ParamSpec8& channel = named(multiPartParam8Spec, "Receive Channel");
    for (std::uint8_t stray : {16, 126, 255}) {
        // A stray value gets the position one past the last, which has the empty text.
        EXPECT_EQ(channel.indexOfValue(stray), channel.valueCount);
        EXPECT_EQ(textOfValue(channel, stray), "");
    }
    // The other direction stops at the last value instead, so a position that is too high still
    // gives a legal one.
    EXPECT_EQ(channel.valueOfIndex(99), 127);

    const ParamSpec8& octave = named(masterZoneParam8Spec, "Transpose (Octave)");
    EXPECT_EQ(textOfValue<std::uint8_t>(octave, 200), "");
    const ParamSpec8& hold = named(arpeggioPartParam8Spec, "Hold");
    EXPECT_EQ(textOfValue<std::uint8_t>(hold, 255), "");
}

TEST(ParameterTables, AParameterOfEvery32BitValueCountsWithoutOverflow) {
    // The values 0 to 4294967295 are 4294967296 in number, which would wrap to 0 in 32 bits. The
    // count stops one short instead.
    const ParamSpec32& rate = named(waveKeybankParam32Spec, "SAMPLE RATE");
    EXPECT_EQ(rate.valueCount, 4294967295u);
    EXPECT_EQ(rate.maxValue, 4294967295u);
}

TEST(EffectTables, ValuesReadAsOnTheInstrumentsDisplay) {
    const struct {
        const char* type;
        const char* slot;
        std::uint16_t value;
        const char* text;
    } cases[] = {
        {"Tempo Delay Mono", "Delay Time", 8, "8th"},
        {"Tempo Flanger", "LFO Speed", 29, "4thX16"},
        {"Classic Flanger", "Feedback Level", 0, "-100%"},
        {"Cross Delay", "Feedback Level", 64, "+0"},
        {"Cross Delay", "Dry/Wet Balance", 1, "D63>W"},
        {"Cross Delay", "Dry/Wet Balance", 64, "D=W"},
        {"Cross Delay", "Dry/Wet Balance", 127, "D<W63"},
        {"Marden Hall", "Reverb Time", 48, "5.5s"},
        {"Marden Hall", "Reverb Time", 69, "30.0s"},
        {"Marden Hall", "Initial Delay", 1, "1.7ms"},
        {"Marden Hall", "Initial Delay", 63, "99.3ms"},
        {"OSTRA Compressor 376", "Output Level", 0, "-@dB"},
        {"OSTRA Compressor 376", "Release", 83, "102.74ms"},
        {"OSTRA Compressor 376", "Release", 200, "544.22ms"},
        {"OSTRA EQ 501", "PEQ2 G", 181, "+0.1dB"},
        {"OSTRA Touch Wah", "Resonance Offset", 40, "-12.0"},
        {"Lo-Fi", "Emphasis ", 1, "on"},
    };
    for (const auto& [type, slot, value, text] : cases) {
        // The type is looked up in the insertion family, then the slot among the parameters of
        // that type.
        const ParamSpec16& spec = named(effect(insertionParameterSpecTable, type).parameters, slot);
        EXPECT_EQ(textOfValue(spec, value), text) << type << ' ' << slot << ' ' << value;
    }
}

TEST(EffectTables, ASendEffectLeavesTheBalanceOutAndKeepsTheRest) {
    const auto& send = effect(chorusParameterSpecTable, "Delay LR");
    const auto& insertion = effect(insertionParameterSpecTable, "Delay LR");
    EXPECT_EQ(insertion.parameters[9].name, std::string_view("Dry/Wet Balance"));
    EXPECT_EQ(send.parameters[9].valueCount, 0u);
    // The loop reads both lists with one index, so the test must stop here if their lengths
    // differ.
    ASSERT_EQ(send.templates.size(), insertion.templates.size());
    for (std::size_t k = 0; k < send.templates.size(); ++k) {
        // A copy, because the ninth position is overwritten below.
        auto values = insertion.templates[k].values;
        // If the insertion template had 0 here already, the comparison below wouldn't show that
        // the send effect drops the balance.
        EXPECT_NE(values[9], 0);
        values[9] = 0;
        EXPECT_EQ(send.templates[k].values, values);
    }
}

TEST(EffectTables, TheReverbUnitReachesLongerDelaysThanTheOthers) {
    // The same reverb type stands in all three families, so only the unit that runs it makes the
    // difference. The limit 63 reads "99.3ms" in the cases above.
    const auto longest = [](std::span<const EffectParameterSpecTable> family) {
        return named(effect(family, "Marden Hall").parameters, "Initial Delay").maxValue;
    };
    EXPECT_EQ(longest(reverbParameterSpecTable), 127);
    EXPECT_EQ(longest(chorusParameterSpecTable), 63);
    EXPECT_EQ(longest(insertionParameterSpecTable), 63);
}

} // namespace
} // namespace CMA
