/*
 * Links each Kind to its control class at compile time. The list in kinds.def is read twice under
 * different KIND macros, first to declare the classes, then to specialise ClassOf, which ControlOf
 * asks for a family's class.
 */
#pragma once

#include "widgets/forms/form.h"

// Stands outside Forms, or the names would declare new classes in there.
#define KIND(kind, control, ...) class control;
#include "widgets/forms/kinds.def"
#undef KIND

namespace Forms {

// The class of the controls of a kind.
template <Kind>
struct ClassOf;
#define KIND(kind, control, ...)                                                                             \
    template <>                                                                                              \
    struct ClassOf<Kind::kind> {                                                                             \
        using Type = control;                                                                                \
    };
#include "widgets/forms/kinds.def"
#undef KIND

template <const Family& family>
using ControlOf = typename ClassOf<family.kind>::Type;

} // namespace Forms
