/*
 * Describes one form of 515 by 540 pixels as constexpr tables, which a Ui reads to make the
 * screen. Its rows come from partcommongeneral.def, where CONTROL and CHILD each become a Control,
 * the latter with its parent's name.
 */
#pragma once

#include "widgets/forms/families.h"

namespace Forms {

// The index of a background is the bit that ShownIn tests, so the order counts.
inline constexpr Picture partCommonGeneralBackgrounds[] = {
    {":/img/editor/brvd_bak_general.png"},
    {":/img/editor/brvd_bak_voi_general.png"},
};

// The two sections at {4, 175, 252, 138} share one place; their mode decides which is seen.
inline constexpr Section partCommonGeneralSections[] = {
    {{4, 4, 507, 88}},
    {{4, 96, 507, 75}, "PITCH / PORTAMENTO"},
    {{4, 175, 252, 138}, "VELOCITY / NOTE LIMIT", multiMode},
    {{4, 175, 252, 138}, "", voiceMode},
    {{4, 317, 252, 75}, "AMPLITUDE EG"},
    {{4, 396, 252, 140}, "FILTER"},
    {{260, 175, 251, 275}, "PART EQ"},
    {{260, 454, 251, 82}, "OUTPUT"},
};

inline constexpr Control partCommonGeneralControls[] = {
#define CONTROL(name, ...) Control(#name, nullptr, __VA_ARGS__),
#define CHILD(parent, name, ...) Control(#name, #parent, __VA_ARGS__),
#include "widgets/forms/partcommongeneral.def"
};

inline constexpr Form partCommonGeneral{"PartCommonGeneral",
                                        {515, 540},
                                        partCommonGeneralBackgrounds,
                                        partCommonGeneralSections,
                                        partCommonGeneralControls};

} // namespace Forms
