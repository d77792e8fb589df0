#pragma once

#include "widgets/forms/form.h"

class C3BandEqCurve;
class CFader;
class CLabelDisplay;
class CNameEditor;
class COnOffButton;
class CPopupDial;
class CTextSlider;
class CTwinSlider;
class CVPopup;
class CVelocitySense;
class QFrame;

namespace Forms {

// The class of the controls of a kind.
// clang-format off
template <Kind> struct ClassOf;
template <> struct ClassOf<Kind::dial> { using Type = CPopupDial; };
template <> struct ClassOf<Kind::text> { using Type = CTextSlider; };
template <> struct ClassOf<Kind::list> { using Type = CVPopup; };
template <> struct ClassOf<Kind::onOff> { using Type = COnOffButton; };
template <> struct ClassOf<Kind::fader> { using Type = CFader; };
template <> struct ClassOf<Kind::rangeSlider> { using Type = CTwinSlider; };
template <> struct ClassOf<Kind::nameEditor> { using Type = CNameEditor; };
template <> struct ClassOf<Kind::label> { using Type = CLabelDisplay; };
template <> struct ClassOf<Kind::threeBandEq> { using Type = C3BandEqCurve; };
template <> struct ClassOf<Kind::velocitySense> { using Type = CVelocitySense; };
template <> struct ClassOf<Kind::frame> { using Type = QFrame; };
// clang-format on

template <const Family& family>
using ControlOf = typename ClassOf<family.kind>::Type;

} // namespace Forms
