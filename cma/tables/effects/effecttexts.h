/*
 * Builds, at compile time, the texts shown for the raw values of effect parameters. A list is made
 * in one of three ways: spelled out with words, written value by value by a lambda through a
 * Writer, or read from a typed table with texts::scale. The lambdas subtract a zero point such as
 * 64, 100 or 180 from the raw value, so a list fits only a parameter that counts from the same
 * zero. Decimals are computed as whole tenths or hundredths, which keeps the arithmetic in
 * integers.
 */
#pragma once

#include "cma/tables/textlists.h"

// Texts of effect parameters that follow a rule.
namespace CMA::effects {

using texts::list;
using texts::words;
using texts::Writer;

// Tempo delays use the lengths up to 19, tempo LFOs those from 5 on.
inline constexpr auto noteLengths =
    words("32nd/3", "64th.", "32nd", "16th/3", "32nd.", "16th", "8th/3", "16th.", "8th", "4th/3", "8th.",
          "4th", "2nd/3", "4th.", "2nd", "Whole/3", "2nd.", "4thX4", "4thX5", "4thX6", "4thX7", "4thX8",
          "4thX9", "4thX10", "4thX11", "4thX12", "4thX13", "4thX14", "4thX15", "4thX16");

// 1 "D63>W", 64 "D=W", 127 "D<W63" for the sides D and W.
constexpr auto balance(char left, char right) {
    // The count stands beside the letter of the stronger side, which is why the left number is
    // written before the right letter and the right number after it. 32 gives "D32>W" and 100
    // gives "D<W36". The value 0 would read "D64>W".
    return list<128, 6>(0, [&](Writer& writer, int value) {
        writer << left;
        if (value < 64) writer.number(64 - value) << '>';
        if (value == 64) writer << '=';
        if (value > 64) writer << '<';
        writer << right;
        if (value > 64) writer.number(value - 64);
    });
}
inline constexpr auto dryWet = balance('D', 'W');
inline constexpr auto earlyReverb = balance('E', 'R');
inline constexpr auto rotorHorn = balance('R', 'H');

// 64 is no lag: 0 stands for -64 ms and 127 for 63 ms.
inline constexpr auto lags =
    list<128, 6>(0, [](Writer& writer, int value) { writer.signedNumber(value - 64) << "ms"; });
// 100 is no feedback, and the values 0 to 200 run from -100% to 100%.
inline constexpr auto feedbackPercent =
    list<201, 6>(0, [](Writer& writer, int value) { writer.signedNumber(value - 100) << '%'; });

// The marks of a scale in tenths: values between them lie on straight lines.
template <std::size_t Count, std::size_t Width, std::size_t MarkCount>
constexpr auto tenthsBetween(const texts::Mark (&marks)[MarkCount], std::string_view unit) {
    // Both captures are references, and a braced list of marks lives only until the call ends, so
    // the texts have to be written during the call. A constexpr result could not keep a reference
    // to the marks anyway.
    return list<Count, Width>(
        0, [&](Writer& writer, int value) { writer.decimal(texts::between(marks, value), 1) << unit; });
}
// The steps grow with the time: 0.1 s up to 47, then 0.5 s, 1 s and, for the last two, 5 s. So 10
// gives 1.3s, 50 gives 6.5s and 68 gives 25.0s.
inline constexpr auto reverbTimes =
    tenthsBetween<70, 6>({{0, 3}, {47, 50}, {57, 100}, {67, 200}, {69, 300}}, "s");
// Agrees with reverbTimes up to 57 (10.0s), then keeps the steps of 0.5 s as far as 65 and ends at
// 18.0s.
inline constexpr auto reverbTimesTo18 = tenthsBetween<70, 6>({{0, 3}, {47, 50}, {65, 140}, {69, 180}}, "s");
// A single line from 0.1ms to 200.0ms, whose longest text needs more width than the reverb times
// do.
inline constexpr auto initialDelays = tenthsBetween<128, 8>({{0, 1}, {127, 2000}}, "ms");

inline constexpr auto inputModes = words("mono", "stereo");
inline constexpr auto directions = words("up", "down");
inline constexpr auto inputSelects = words("L", "R", "L&R");
inline constexpr auto phaseResets = words("off", "KeyOnRst", "SEQ Rst");

// Levels from the mic gate's -72 dB to full level at 127.
inline constexpr auto levelsBelowFull =
    list<128, 7>(0, [](Writer& writer, int value) { writer.signedNumber(value - 127) << "dB"; });

// The modelled flanger and phasers.
inline constexpr auto modes = words("1", "2", "3");
// The numbers jump from 12 to 16 at the end, so the stage count cannot be computed from the
// position.
inline constexpr auto phaserStages = words("4", "6", "8", "10", "12", "16");

// 27 "thru", then the frequencies.
inline constexpr auto vocoderHpfFrequencies = list<59, 8>(0, [](Writer& writer, int value) {
    // The frequencies are looked up with the unshifted value, so 28 takes entry 28 of the shared
    // list and "thru" replaces entry 27.
    writer << (value == 27 ? "thru" : DisplayTexts(texts::frequencies).at(value));
});

// The wahs count resonance, drive and output in steps of half a decibel.
inline constexpr auto wahTypes = words("Hi", "Mid", "Low", "Bass");
inline constexpr auto wahWaves = words("Sin", "Trp");
// Half steps are counted in tenths, hence the factor 5: 70 gives 6 * 5 = 30 tenths, or 3.0.
inline constexpr auto wahResonances =
    list<89, 6>(64, [](Writer& writer, int value) { writer.signedDecimal((value - 64) * 5, 1); });
// Starts at zero instead of 64, so the last value, 80, gives 40.0 dB.
inline constexpr auto wahDrives =
    list<81, 8>(0, [](Writer& writer, int value) { writer.signedDecimal(value * 5, 1) << "dB"; });
inline constexpr auto wahOutputs =
    list<85, 8>(64, [](Writer& writer, int value) { writer.signedDecimal((value - 64) * 5, 1) << "dB"; });

// The compressor's levels are 60 log(value / 200) dB; the texts for 1 and 167 are its own. "@" stands for the
// infinity sign in the display's font.
inline constexpr auto compressorLevels = texts::scale<201, 9>(0, "dB", R"(
        -@ -138.0 -120.0 -109.4 -101.9 -96.12 -91.37 -87.36 -83.88 -80.81
    -78.06 -75.58 -73.31 -71.23 -69.29 -67.50 -65.81 -64.23 -62.75 -61.34
    -60.00 -58.73 -57.52 -56.36 -55.25 -54.19 -53.16 -52.18 -51.23 -50.32
    -49.43 -48.58 -47.75 -46.95 -46.17 -45.42 -44.68 -43.97 -43.27 -42.60
    -41.94 -41.29 -40.67 -40.05 -39.45 -38.87 -38.30 -37.74 -37.19 -36.65
    -36.12 -35.61 -35.10 -34.61 -34.12 -33.64 -33.17 -32.71 -32.26 -31.81
    -31.37 -30.94 -30.52 -30.10 -29.69 -29.29 -28.89 -28.50 -28.11 -27.73
    -27.36 -26.99 -26.62 -26.26 -25.91 -25.56 -25.21 -24.87 -24.54 -24.20
    -23.88 -23.55 -23.23 -22.92 -22.61 -22.30 -21.99 -21.69 -21.39 -21.10
    -20.81 -20.52 -20.23 -19.95 -19.67 -19.40 -19.13 -18.86 -18.59 -18.32
    -18.06 -17.80 -17.55 -17.29 -17.04 -16.79 -16.54 -16.30 -16.06 -15.82
    -15.58 -15.34 -15.11 -14.88 -14.65 -14.42 -14.19 -13.97 -13.75 -13.53
    -13.31 -13.09 -12.88 -12.67 -12.46 -12.25 -12.04 -11.83 -11.63 -11.43
    -11.23 -11.03 -10.83 -10.63 -10.44 -10.24 -10.05  -9.86  -9.67  -9.48
     -9.29  -9.11  -8.92  -8.74  -8.56  -8.38  -8.20  -8.02  -7.85  -7.67
     -7.50  -7.32  -7.15  -6.98  -6.81  -6.64  -6.47  -6.31  -6.14  -5.98
     -5.81  -5.65  -5.49  -5.33  -5.17  -5.01  -4.86  -4.07  -4.54  -4.39
     -4.23  -4.08  -3.93  -3.78  -3.63  -3.48  -3.33  -3.18  -3.04  -2.89
     -2.75  -2.60  -2.46  -2.31  -2.17  -2.03  -1.89  -1.75  -1.61  -1.47
     -1.34  -1.20  -1.06  -0.93  -0.79  -0.66  -0.53  -0.39  -0.26  -0.13
      0.00
)");
inline constexpr auto compressorModelRatios = words("2", "4", "8", "12", "20");
inline constexpr auto compressorMeters = words("VU", "GR");
// 10.8817 + value^2 / 75 ms.
inline constexpr auto compressorModelReleases = list<201, 9>(0, [](Writer& writer, int value) {
    // The sum is kept in 300ths of a hundredth so that it stays whole, and 150 is half the
    // divisor, which rounds to the nearest hundredth. For 200 it is 16326601 / 300 = 54422, or
    // 544.22ms.
    writer.decimal((108817 * 3 + 400 * value * value + 150) / 300, 2) << "ms";
});

// The 40 preferred numbers of each decade from 16 Hz to 40 kHz, and twelve widths an octave.
inline constexpr auto eq501Frequencies = texts::scale<137, 8>(0, "Hz", R"(
     16.0  17.0  18.0  19.0  20.0  21.2  22.4  23.6  25.0  26.5
     28.0  30.0  31.5  33.5  35.5  37.5  40.0  42.5  45.0  47.5
     50.0  53.0  56.0  60.0  63.0  67.0  71.0  75.0  80.0  85.0
     90.0  95.0   100   106   112   118   125   132   140   150
      160   170   180   190   200   212   224   236   250   265
      280   300   315   335   355   375   400   425   450   475
      500   530   560   600   630   670   710   750   800   850
      900   950 1.00k 1.06k 1.12k 1.18k 1.25k 1.32k 1.40k 1.50k
    1.60k 1.70k 1.80k 1.90k 2.00k 2.12k 2.24k 2.36k 2.50k 2.65k
    2.80k 3.00k 3.15k 3.35k 3.55k 3.75k 4.00k 4.25k 4.50k 4.75k
    5.00k 5.30k 5.60k 6.00k 6.30k 6.70k 7.10k 7.50k 8.00k 8.50k
    9.00k 9.50k 10.0k 10.6k 11.2k 11.8k 12.5k 13.2k 14.0k 15.0k
    16.0k 17.0k 18.0k 19.0k 20.0k 21.2k 22.4k 23.6k 25.0k 26.5k
    28.0k 30.0k 31.5k 33.5k 35.5k 37.5k 40.0k
)");
inline constexpr auto eq501Widths = texts::scale<61, 6>(0, "", R"(
     0.50  0.53  0.56  0.59  0.63  0.67  0.71  0.75  0.79  0.84
     0.89  0.94  1.00  1.06  1.12  1.19  1.26  1.33  1.41  1.50
     1.59  1.68  1.78  1.89  2.00  2.12  2.24  2.38  2.52  2.67
     2.83  3.00  3.17  3.36  3.56  3.78  4.00  4.24  4.49  4.76
     5.04  5.34  5.66  5.99  6.35  6.73  7.13  7.55  8.00  8.48
     8.98  9.51 10.08 10.68 11.31 11.99 12.70 13.45 14.25 15.10
    16.00
)");
// One step is a tenth of a decibel around 180, so 195 gives 1.5 dB.
inline constexpr auto eq501Gains =
    list<361, 8>(180, [](Writer& writer, int value) { writer.signedDecimal(value - 180, 1) << "dB"; });

} // namespace CMA::effects
