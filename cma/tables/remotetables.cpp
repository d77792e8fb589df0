/*
 * Defines as compile-time constants the names, ranges, defaults and texts of the remote
 * parameters, in the row order of their address tables, so that one index serves both.
 */
#include "cma/tables/remotetables.h"

#include "cma/tables/tablechecks.h"
#include "cma/tables/textlists.h"

namespace CMA {
namespace {

constexpr auto outSelects = texts::words("Remote", "CC");
constexpr auto polarities = texts::words("normal", "reverse");

} // namespace

// clang-format off
constexpr ParamSpec8 remoteCommonParam8Spec[] = {
//   name                      min  max  default  texts
    {"Knob/Slider Out Select",   0,   1,       0, outSelects},
    {"Slider Remote Polarity",   0,   1,       0, polarities},
};

// Without texts, both rows show the number itself.
constexpr ParamSpec8 remoteControllerParam8Spec[] = {
    {"Control Change Number",  0, 127, 0},
    {"Parameter Display Type", 0,   1, 0},
};
// clang-format on

static_assert(checks::isSound(remoteCommonParam8Spec));
static_assert(checks::isSound(remoteControllerParam8Spec));

} // namespace CMA
