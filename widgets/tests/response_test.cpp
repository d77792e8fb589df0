/*
 * Checks the numbers behind three kinds of graph, without painting anything: LFO waves, filter
 * gains and reverb envelopes. Each test runs through settings with the figures expected for them.
 * Waves come as polygons, so levelAt reads the level between their points, while columns turns an
 * envelope into a string of digits whose shape can be compared at a glance.
 */
#include "widgets/filterresponse.h"
#include "widgets/lfowave.h"
#include "widgets/reverbresponse.h"

#include <gtest/gtest.h>

#include <cmath>
#include <functional>

namespace {

// The level at a point of a cycle; of a jump, where it leads.
double levelAt(const QPolygonF& wave, double at) {
    // The search passes points at or before the position, so where two share an x the later one
    // starts the segment: with (64, 256) and (64, -256), position 64 reads -256. Positions beyond
    // the end use the last segment. The wave needs at least two points, and the segment found must
    // have some width, since the result divides by it.
    qsizetype next = 1;
    while (next + 1 < wave.size() && wave[next].x() <= at) ++next;
    const QPointF from = wave[next - 1], to = wave[next];
    return std::lerp(from.y(), to.y(), (at - from.x()) / (to.x() - from.x()));
}

TEST(LfoWave, FixedWavesHaveTheirForms) {
    using Rule = std::function<double(int)>;
    // The argument is how many positions are high: square(64) gives 256 for 0 to 63 and -256 from
    // there on. The inner lambda copies it because it outlives this call.
    const auto square = [](int high) -> Rule { return [=](int k) { return k < high ? 256 : -256; }; };
    // Peaks at 64 with 256, crosses 0 at 128 (256 - 4 * 64) and has its low of -256 at 192.
    const Rule triangle = [](int k) {
        return k < 64 ? 4 * k : k < 192 ? 256 - 4 * (k - 64) : -256 + 4 * (k - 192);
    };
    const std::pair<int, Rule> waves[] = {
        {0, triangle},
        {1, [](int k) { return k < 128 ? 2 * k : 256 - 2 * (k - 128); }},
        {2, [](int k) { return k; }},
        {3, [](int k) { return -k; }},
        {4, square(64)},
        {5, square(85)},
        {6, square(128)},
        {7, square(170)},
        {8, square(192)},
        {9,
         [](int k) {
             // A triangle with its tips cut off: 32 steps of 8 reach 256, which holds until 96,
             // then 64 steps of 8 lead down to -256 at 160.
             return k < 32    ? 8 * k
                    : k < 96  ? 256
                    : k < 160 ? 256 - 8 * (k - 96)
                    : k < 224 ? -256
                              : -256 + 8 * (k - 224);
         }},
        {13, [](int k) { return k < 128 ? -2 * k : 256 - 2 * (k - 128); }},
        {14, [&](int k) { return -triangle(k); }},
    };
    for (const auto& [number, rule] : waves)
        for (int k = 0; k < LfoWave::length; ++k)
            EXPECT_NEAR(levelAt(LfoWave::fixed(number), k), rule(k), 1) << number << " at " << k;
    // Numbers without a fixed form give an empty polygon, which must not go to levelAt. The levels
    // of 10 and 11 come from sampleAndHold, as the next test shows.
    for (const int number : {-1, 10, 11, 12, 15}) EXPECT_TRUE(LfoWave::fixed(number).isEmpty());
}

TEST(LfoWave, RandomLevelsAreAlwaysTheSame) {
    const std::pair<int, QList<int>> first[] = {{10, {25, 111, 183, 76, 182, 25, -22, -219}},
                                                {11, {-177, 250, -183, 76, -182, 225, -122, -219}}};
    for (const auto& [number, levels] : first) {
        for (int i = 0; i < levels.size(); ++i) {
            EXPECT_EQ(LfoWave::sampleAndHold(number, i), levels[i]);
            // The levels repeat after 256 steps: index 256 of wave 10 gives 25 again, like index
            // 0.
            EXPECT_EQ(LfoWave::sampleAndHold(number, i + 256), levels[i]);
        }
        for (int i = 0; i < 256; ++i) EXPECT_LE(std::abs(LfoWave::sampleAndHold(number, i)), 255);
    }
}

TEST(LfoWave, AUsersStepsSlopeWhereTheyAreToldTo) {
    const QList<int> levels{-100, 100, 50};
    struct Case {
        int slope;
        double middles[3]; // of the steps
    };
    // With slope 1 a step runs towards the next level if that is higher, with 2 if it is lower,
    // with 3 in both cases. Its middle then lies halfway: -100 to 100 gives 0, 100 to 50 gives 75.
    // The last step heads for the first level, so 50 to -100 gives -25.
    const Case cases[] = {{0, {-100, 100, 50}}, {1, {0, 100, 50}}, {2, {-100, 75, -25}}, {3, {0, 75, -25}}};
    for (const auto& [slope, middles] : cases) {
        const QPolygonF wave = LfoWave::ofUser(levels, 3, slope);
        // 256 / 3 leaves steps of 85, but the last runs from 170 to 256. Its reading with slope 2
        // is therefore about -24.1 instead of -25, which the tolerance of 1 allows.
        for (int step = 0; step < 3; ++step)
            EXPECT_NEAR(levelAt(wave, 85 * step + 42.5), middles[step], 1) << slope << ", " << step;
        EXPECT_EQ(wave.last().x(), 256) << "the last step takes the rest";
    }
}

TEST(FilterResponse, EachTypeLetsThroughWhatItsNameSays) {
    // Five octaves take 128 positions, 25.6 each, so three octaves above the cutoff is 128 + 76.8
    // = 204.8.
    constexpr double octave = 128 / 5.0;
    constexpr int cutoff = 128, same = 128; // two cutoffs at the same place
    // Lpf24D neither lifts nor lowers the cutoff at this resonance. Its other rows there fit 0.75
    // dB a step: (96 - 16) * 0.75 = 60 and (0 - 16) * 0.75 = -12.
    constexpr int neutral = 16;
    struct Case {
        FilterResponse::EFilterType type;
        int resonance, distance;
        double octaves; // from the cutoff
        double gain;
    };
    using enum FilterResponse::EFilterType;
    // Away from the cutoff, a gain is the slope times the octaves: 24 dB over 3 octaves makes -72,
    // 18 dB makes -54. Two low passes that both let a tone through double its amplitude, hence the
    // 6 of DualLPF.
    const Case cases[] = {
        {Lpf24D, neutral, same, -4, 0},
        {Lpf24D, neutral, same, 0, 0},
        {Lpf24D, neutral, same, 3, -72},
        {Lpf24D, 0, same, 0, -12},
        {Lpf24D, 96, same, 0, 60},
        {Lpf24A, neutral, same, 0, -6},
        {Lpf24A, neutral, same, 3, -72},
        {Lpf18, neutral, same, 0, -3},
        {Lpf18, neutral, same, 3, -54},
        {Lpf18S, neutral, same, 1, -7},
        {Lpf12, neutral, same, 3, -36},
        {Lpf6, 100, same, 0, -3},
        {Lpf6, 0, same, 3, -18},
        {Hpf24D, neutral, same, -3, -72},
        {Hpf24D, neutral, same, 4, 0},
        {Hpf12A, neutral, same, -3, -36},
        {Bpf12D, neutral, same, 0, 0},
        {Bpf12D, neutral, same, 4, -48},
        {Bpf6, neutral, same, -4, -24},
        {Bpfw, 0, same, 0, -12},
        {Bpfw, 127, same, 0, -1},
        {Bef12, neutral, same, 3, 0},
        {Bef6, neutral, same, 0, -270},
        {DualLPF, neutral, same, -4, 6},
        {DualLPF, neutral, same + 64, 0, 3},
        {DualHPF, neutral, same, 4, 6},
        {DualBPF, neutral, same - 48, -3, 0},
        {DualBEF, neutral, same + 80, 5, -270},
        {Lpf12_Bpf6, neutral, same + 64, -3, 0},
        {Lpf12_Bpf6, neutral, same + 64, 4, 0},
        {Thru, 100, same, 0, 0},
    };
    for (const auto& [type, resonance, distance, octaves, gain] : cases) {
        const double found =
            FilterResponse(type, cutoff, resonance, distance).gainAt(cutoff + octaves * octave);
        EXPECT_NEAR(found, gain, 1.5) << type << ", " << resonance << ", " << octaves;
    }
    EXPECT_EQ(FilterResponse(19, cutoff, 127, 255).gainAt(cutoff), 0);
}

// In eighths of the height of a graph.
std::string columns(ReverbRoom room, const ReverbSettings& settings) {
    std::string columns;
    // Rounds to the nearest eighth: 0.3 becomes 2.4 + 0.5 and the digit 2. A level of 1.2 would
    // already give 10 and leave the digits.
    for (const double level : reverbEnvelope(room, settings))
        columns += static_cast<char>('0' + static_cast<int>(level * 8 + 0.5));
    // Silence at the end is cut off, but silence at the start stays, so that a delay remains
    // visible. If there are only zeros, npos + 1 wraps to 0 and the string becomes empty.
    columns.erase(columns.find_last_not_of('0') + 1);
    return columns;
}

TEST(ReverbResponse, BuildsUpAndDiesAwayAsItsRoomAndSettingsSay) {
    const ReverbSettings hall = presetOf(ReverbRoom::hall), room = presetOf(ReverbRoom::room);
    // Works on a copy of the preset, so hall and room stay unchanged for the other rows.
    const auto with = [](ReverbSettings settings, int ReverbSettings::*changed, int value) {
        settings.*changed = value;
        return settings;
    };
    const struct {
        ReverbRoom room;
        ReverbSettings settings;
        const char* columns;
    } cases[] = {
        {ReverbRoom::hall, hall, "2587777766655544433333322222222222211111111111"},
        {ReverbRoom::room, room, "8765431"},
        {ReverbRoom::hall, with(hall, &ReverbSettings::initialDelay, 127),
         "0002587777766655544433333322222222222211111111111"},
        {ReverbRoom::hall, with(hall, &ReverbSettings::roomSize, 0), "876644332222111"},
        {ReverbRoom::hall, with(hall, &ReverbSettings::time, 69),
         "011112222333444455566667777888777777777777777777777777777777"},
        {ReverbRoom::room, with(room, &ReverbSettings::decay, 63), "03586532"},
        {ReverbRoom::room, with(room, &ReverbSettings::time, 68),
         "000111111222222333334444445555556666667777778888888888888877"},
    };
    for (const auto& [room, settings, expected] : cases) EXPECT_EQ(columns(room, settings), expected);
}

TEST(ReverbResponse, SettingsOutOfRangeCountAsTheNearest) {
    // All four settings are out of range at once. The right-hand sides are the limits, in the
    // order in which the members are declared: 0 at the bottom, and 69, 127, 31 and 63 at the top.
    const std::pair<ReverbSettings, ReverbSettings> same[] = {
        {{-1, -1, -1, -1}, {0, 0, 0, 0}},
        {{16383, 16383, 16383, 16383}, {69, 127, 31, 63}},
    };
    for (const auto& [wrong, nearest] : same)
        EXPECT_EQ(reverbEnvelope(ReverbRoom::hall, wrong), reverbEnvelope(ReverbRoom::hall, nearest));
}

} // namespace
