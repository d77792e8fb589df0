#pragma once

#include "widgets/forms/partcommongeneral.h"

namespace Forms {

// The forms whose backgrounds are drawn.
inline constexpr const Form* all[] = {&partCommonGeneral};

} // namespace Forms
