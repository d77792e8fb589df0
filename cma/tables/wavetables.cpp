#include "cma/tables/wavetables.h"

#include "cma/tables/tablechecks.h"

namespace CMA {

// clang-format off
constexpr ParamSpec16 waveCommonParam16Spec[] = {
//   name                                 min    max  default
    {"KEYBANK TOTAL COUNT",                 0, 65535,       0},
    {"NOTE -> PITCH OFFSET TABLE NUMBER",   0, 16383,       0},
};

constexpr ParamSpec8 waveKeybankParam8Spec[] = {
//   name                   min  max  default
    {"NOTE LIMIT LOW",        0, 127,       0},
    {"NOTE LIMIT HIGH",       0, 127,       0},
    {"VELOCITY LIMIT LOW",    1, 127,       1},
    {"VELOCITY LIMIT HIGH",   1, 127,       1},
    {"VOLUME",                0, 255,       0},
    {"PAN",                   1, 127,       1},
    {"PROTECT",               0, 127,       0},
    {"PITCH FIXED",           0,   1,       0},
    {"CENTER NOTE",           0, 127,       0},
    {"TUNE COARSE ",          0, 127,       0},
    {"TUNE FINE",             0, 127,       0},
    {"SAMPLE BLOCK COUNT",    1,   2,       1},
    {"LOOP TUNE",             0, 127,       0},
    {"FORMAT",                0,  10,       0},
    {"PLAY MODE",             0,   3,       0},
    {"LOOP FRACTION",         0,  63,       0},
    {"LPC COEF",              0,  31,       0},
    {"PITCH UP LIMIT",        0,   1,       0},
    {"WXC WAVE LOOP",         0, 127,       0},
};

constexpr ParamSpec16 waveKeybankParam16Spec[] = {
    {"WXC Z-1",   0, 65535, 0},
    {"WXC Z-2",   0, 65535, 0},
    {"WXC Z-3",   0, 65535, 0},
    {"WXC COEF1", 0, 65535, 0},
    {"WXC COEF2", 0, 65535, 0},
    {"WXC COEF3", 0, 65535, 0},
};

constexpr ParamSpec32 waveKeybankParam32Spec[] = {
    {"SAMPLE RATE",                        0, 4294967295, 0},
    {"START SAMPLE POINT",                 0, 4294967295, 0},
    {"LOOP START SAMPLE POINT",            0, 4294967295, 0},
    {"LOOP END SAMPLE POINT",              0, 4294967295, 0},
    {"SAMPLE LENGTH",                      0, 4294967295, 0},
    {"WAVE START ADDRESS MONO/STEREO L",   0, 4294967295, 0},
    {"WAVE START ADDRESS STEREO R",        0, 4294967295, 0},
    {"WMD ID START ADDRESS MONO/STEREO L", 0, 4294967295, 0},
    {"WMD ID START ADDRESS STEREO R",      0, 4294967295, 0},
};
// clang-format on

static_assert(checks::isSound(waveCommonParam16Spec));
static_assert(checks::isSound(waveKeybankParam8Spec));
static_assert(checks::isSound(waveKeybankParam16Spec));
static_assert(checks::isSound(waveKeybankParam32Spec));

} // namespace CMA
