/*
 * Gives the shapes of LFO waves for drawing. Waves with a fixed form and those of the user come as
 * corners from left to right, while a sample-and-hold wave comes as a single level for each cycle.
 */
#include "widgets/lfowave.h"

#include <array>
#include <random>

namespace LfoWave {
namespace {

QPolygonF turned(QPolygonF wave) {
    for (QPointF& corner : wave) corner.ry() *= -1;
    return wave;
}

// The argument is where the wave falls: 128 keeps it high for half of the cycle, 85 for about a
// third.
QPolygonF square(int highUntil) {
    return {{0, 256}, {double(highUntil), 256}, {double(highUntil), -256}, {256, -256}};
}

using Levels = std::array<int, length>;

// The generator starts from its default seed, so each run gives the same levels. The remainder, 0
// to 507, becomes -252 to 255; the given levels then replace the first ones.
Levels randomLevels(std::initializer_list<int> first) {
    Levels levels;
    std::minstd_rand random;
    for (int& level : levels) level = static_cast<int>(random() % 508) - 252;
    std::ranges::copy(first, levels.begin());
    return levels;
}

} // namespace

QPolygonF fixed(int number) {
    switch (number) {
    case 0:
        return {{0, 0}, {64, 256}, {192, -256}, {256, 0}};
    case 1:
        return {{0, 0}, {128, 256}, {256, 0}};
    case 2:
        return {{0, 0}, {256, 256}};
    case 3:
        return turned(fixed(2));
    case 4:
        return square(64);
    case 5:
        return square(85);
    case 6:
        return square(128);
    case 7:
        return square(170);
    case 8:
        return square(192);
    case 9:
        return {{0, 0}, {32, 256}, {96, 256}, {160, -256}, {224, -256}, {256, 0}};
    case 13:
        return {{0, 0}, {128, -256}, {128, 256}, {256, 0}};
    case 14:
        return turned(fixed(0));
    default:
        return {};
    }
}

// The cycle must not be negative, since % would keep its sign. After 256 cycles the levels repeat.
int sampleAndHold(int number, int cycle) {
    static const Levels first = randomLevels({25, 111, 183, 76, 182, 25, -22, -219});
    static const Levels second = randomLevels({-177, 250, -183, 76, -182, 225, -122, -219});
    return (number == sampleAndHold1 ? first : second)[cycle % length];
}

// Needs at least count levels, and a count from 1 to 256. The last step leads back to the first
// level and ends at 256 whatever the division loses: 12 steps are 21 wide, and the last goes from
// 231 to 256.
QPolygonF ofUser(const QList<int>& levels, int count, int slope) {
    QPolygonF wave;
    for (int i = 0; i < count; ++i) {
        const int level = levels[i], next = levels[(i + 1) % count];
        const int end = i + 1 < count ? (i + 1) * (length / count) : length;
        wave << QPointF(i * (length / count), level)
             << QPointF(end, slopes(slope, level, next) ? next : level);
    }
    return wave;
}

} // namespace LfoWave
