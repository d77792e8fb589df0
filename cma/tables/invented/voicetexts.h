#pragma once

#include "cma/tables/textlists.h"

// Texts between the few that are known of a list.
namespace CMA::invented {

// The frequencies of the voice and part EQs, from the raw value 46 on.
inline constexpr auto eqFrequencies = texts::scale<256, 8>(46, "Hz", R"(
     50.1  51.2  52.6  54.1  55.7  57.2  58.9  60.5  62.2  64.0
     65.8  67.7  69.6  71.5  73.6  75.6  77.8  80.0  82.2  84.6
     87.0  89.4  92.0  94.6  97.2 100.0 102.8 105.7 108.7 111.8
    114.9 118.2 121.5 125.0 128.5 132.1 135.9 139.7 143.5 147.4
    151.4 155.5 159.7 164.0 168.4 173.0 177.7 182.5 187.4 192.5
    197.7 203.1 208.6 214.2 220.0 226.0 232.1 238.4 244.9 251.5
    258.3 265.3 272.5 279.9 287.4 295.2 303.2 311.4 319.9 328.5
    337.4 346.6 355.9 365.6 375.5 385.7 396.1 406.8 417.8 429.2
    440.8 452.7 465.0 477.6 490.5 503.8 517.6 531.8 546.4 561.3
    576.7 592.5 608.8 625.4 642.6 660.2 678.3 696.9 716.0 735.6
    755.7 776.4 797.7 819.6 842.0 865.1 888.8 913.2 938.2 963.9
    990.3 1.02k 1.05k 1.07k 1.10k 1.13k 1.16k 1.20k 1.23k 1.26k
    1.30k 1.33k 1.37k 1.41k 1.45k 1.49k 1.53k 1.57k 1.61k 1.66k
    1.70k 1.75k 1.80k 1.84k 1.89k 1.95k 2.00k 2.06k 2.11k 2.17k
    2.23k 2.29k 2.36k 2.42k 2.49k 2.56k 2.63k 2.70k 2.78k 2.86k
    2.94k 3.02k 3.10k 3.19k 3.28k 3.37k 3.46k 3.56k 3.66k 3.76k
    3.86k 3.97k 4.08k 4.20k 4.31k 4.43k 4.56k 4.68k 4.81k 4.95k
    5.09k 5.23k 5.37k 5.52k 5.68k 5.83k 6.00k 6.16k 6.33k 6.51k
    6.69k 6.88k 7.07k 7.27k 7.47k 7.68k 7.89k 8.11k 8.33k 8.57k
    8.80k 9.05k 9.30k 9.56k 9.83k 10.1k 10.4k 10.6k 10.9k 11.1k
    11.4k 11.7k 12.0k 12.3k 12.6k 12.9k 13.2k 13.4k 13.7k 14.0k
)");

inline constexpr auto eqWidths = texts::list<32, 5>(
    0, [](texts::Writer& writer, int value) { writer.decimal((7 * 31 + 96 * value + 15) / 31, 1); });

// How far a level or a cutoff follows the keyboard.
inline constexpr auto keyFollow = texts::list<128, 6>(64, [](texts::Writer& writer, int value) {
    writer.signedNumber(texts::between({{0, -200}, {64, 0}, {127, 200}}, value)) << '%';
});

// The same for the pitch, in steps that are fine around the centre and at both ends and meet +100%, the
// tempered keyboard, at the raw value 96.
inline constexpr auto pitchKeyFollow = texts::list<128, 6>(64, [](texts::Writer& writer, int value) {
    constexpr texts::Mark marks[] = {{0, -200}, {1, -199}, {32, -100}, {63, -1},  {64, 0},
                                     {65, 1},   {96, 100}, {126, 199}, {127, 200}};
    writer.signedNumber(texts::between(marks, value)) << '%';
});

} // namespace CMA::invented
