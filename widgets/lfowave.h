#pragma once

#include "widgets/export.h"

#include <QList>
#include <QPolygonF>

// The waves of an LFO as lines: one cycle from 0 to 256, with levels from -256 to 256. A jump is two corners
// one above the other.
namespace LfoWave {

enum Number { sampleAndHold1 = 10, sampleAndHold2 = 11, user = 12, none = 15 };

// Where one level slopes to the next instead of jumping.
enum Slope { off, up, down, upAndDown };
constexpr bool slopes(int slope, int level, int next) {
    return next > level ? slope & up : next < level && slope & down;
}

inline constexpr int length = 256, highest = 256;

// Those with a fixed form; empty for others.
SONORAK_WIDGETS_EXPORT QPolygonF fixed(int number);

// The level that such a wave holds in one of its cycles.
SONORAK_WIDGETS_EXPORT int sampleAndHold(int number, int cycle);

// How many steps a user's wave has by the choices of its list.
constexpr int stepCount(int choice) {
    constexpr int counts[] = {2, 3, 4, 6, 8, 12};
    return choice >= 0 && choice < 6 ? counts[choice] : 16;
}

// Goes through the levels in equal steps, and up or down to the next one in a slope where that is wanted.
SONORAK_WIDGETS_EXPORT QPolygonF ofUser(const QList<int>& levels, int count, int slope);

} // namespace LfoWave
