#pragma once

#include "cma/tables/textlists.h"

namespace CMA::invented {

// The host sequencers that the remote mode controls.
inline constexpr auto daws = texts::words("DAW 1", "DAW 2", "DAW 3", "DAW 4");

} // namespace CMA::invented
