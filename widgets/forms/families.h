#pragma once

#include "widgets/forms/form.h"

#include <Qt>

// The looks of the controls, each told once.
namespace Forms {

inline constexpr ShownIn multiMode{1}, voiceMode{2};

constexpr Caption above(const char* text, int shift = 0) {
    return {text, Caption::Side::above, shift};
}
constexpr Caption before(const char* text, int distance) {
    return {text, Caption::Side::before, distance};
}

// Where the text stands in the page, not beside its control.
constexpr Caption around(const char* text, int middle, int top) {
    return {text, Caption::Side::around, 0, {middle, top}};
}
constexpr Caption upTo(const char* text, int end, int top) {
    return {text, Caption::Side::upTo, 0, {end, top}};
}

constexpr Setting format(const char* printfFormat) {
    return {"formatLabel", printfFormat};
}
constexpr Setting without(const char* pattern) {
    return {"replaceBefore", pattern};
}
constexpr Setting low(const char* address) {
    return {"lowAddress", Address{address}};
}
constexpr Setting high(const char* address) {
    return {"highAddress", Address{address}};
}
inline constexpr Setting thousands{"convertK", true};
inline constexpr Setting typedAsShown{"editType", 2}; // editShown
inline constexpr Setting cut{"trim", true};
inline constexpr Setting cutMark{"trimLabel", "\uFB02"};

inline constexpr QColor orange(255, 153, 0), white(255, 255, 255);

// Every strip of a dial turns its pointer in 121 frames.
inline constexpr Setting dial[] = {
    {"font", Font{"Brevandi font 7 Bold", 5}},
    {"focusPolicy", Qt::ClickFocus},
    {"orientation", Qt::Horizontal},
    {"tableId", 5},
    {"nSubImages", 121},
    {"disabledImageIndex", -1},
    {"popupImage", Picture{":/img/common/brvd_knb_pop_up.png"}},
    {"popupLabelRect", QRect(22, 75, 51, 13)},
    {"popupLabelColor", QColor(255, 187, 51)},
};

constexpr Family dialOf(const char* strip) {
    return {Kind::dial, dial, Setting{"combinedImage", Picture{strip}}};
}

inline constexpr Family largeDialFromLeft = dialOf(":/img/common/brvd_knb_l_left.png");
inline constexpr Family largeDialFromCentre = dialOf(":/img/common/brvd_knb_l_center.png");
inline constexpr Family largeDialWithoutArc = dialOf(":/img/common/brvd_knb_l_indicator_off.png");
inline constexpr Family smallDialFromLeft = dialOf(":/img/common/brvd_knb_s_left.png");

inline constexpr Setting text[] = {
    {"orientation", Qt::Horizontal},
    {"editable", true},
    {"foregroundColor", orange},
    {"alignment", Qt::AlignCenter},
};

inline constexpr Family number{Kind::text, text, format("%.0f")};
inline constexpr Family noteName{Kind::text,
                                 text,
                                 Setting{"editType", 1}, // editString
                                 Setting{"caseSensitivity", Qt::CaseInsensitive},
                                 Setting{"editStrRule", "[A-G# \\-0-8]*"},
                                 Setting{"evaluateRemove", "[ ]"}};

inline constexpr Setting list[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"popupOpacity", 1.0},
    {"spinImage", Picture{":/img/common/brvd_nsw_incdec.png"}},
    {"foregroundColor", orange},
    {"popupForegroundColor", QColor(170, 170, 170)},
    {"oddLineColor", QColor(31, 31, 31)},
    {"evenLineColor", QColor(58, 58, 58)},
    {"selectForegroundColor", white},
    {"selectBackgroundColor", QColor(196, 78, 0)},
    {"focusForegroundColor", white},
    {"focusBackgroundColor", QColor(113, 36, 36)},
};

// A list of this width with a spin beside its text. It opens `lines` lines of 12 pixels at a time, the
// current one over the text.
template <class... Own>
constexpr Family listOf(int width, int lines, const char* background, const char* up, const char* down,
                        Own... own) {
    const int text = width - 17;
    return {Kind::list,
            list,
            Setting{"selectRect", QRect(0, 3, text, 11)},
            Setting{"spinRect", QRect(text, 0, 17, 17)},
            Setting{"textOffset", QPoint(width == 54 ? 7 : 8, 1)},
            Setting{"popupGeometry", QRect(-2, -lines / 2 * 12 - 6, width + 5, lines * 12 + 17)},
            Setting{"popupBackgroundPixmap", Picture{background}},
            Setting{"itemUpImage", Picture{up}},
            Setting{"itemDownImage", Picture{down}},
            own...};
}

inline constexpr Setting horizontal{"orientation", Qt::Horizontal};
inline constexpr Setting darkerSelection{"selectBackgroundColor", QColor(180, 74, 0)};

inline constexpr Family list124 =
    listOf(124, 13, ":/img/common/brvd_pdm_l.png", ":/img/common/brvd_pdm_arw_up_l.png",
           ":/img/common/brvd_pdm_arw_dow_l.png", horizontal);
inline constexpr Family list94 =
    listOf(94, 13, ":/img/common/brvd_pdm_m.png", ":/img/common/brvd_pdm_arw_up_m.png",
           ":/img/common/brvd_pdm_arw_dow_m.png", darkerSelection);
inline constexpr Family list94Short =
    listOf(94, 5, ":/img/common/brvd_pdm_m5.png", ":/img/common/brvd_pdm_arw_up_m.png",
           ":/img/common/brvd_pdm_arw_dow_m.png", darkerSelection);
inline constexpr Family list72 =
    listOf(72, 13, ":/img/common/brvd_pdm_sm.png", ":/img/common/brvd_pdm_arw_up_sm.png",
           ":/img/common/brvd_pdm_arw_dow_sm.png", darkerSelection);
inline constexpr Family list54 =
    listOf(54, 13, ":/img/common/brvd_pdm_s.png", ":/img/common/brvd_pdm_arw_up_s.png",
           ":/img/common/brvd_pdm_arw_dow_s.png", horizontal);
inline constexpr Family list54Short =
    listOf(54, 5, ":/img/common/brvd_pdm_s5.png", ":/img/common/brvd_pdm_arw_up_s.png",
           ":/img/common/brvd_pdm_arw_dow_s.png", horizontal);

inline constexpr Setting onOff[] = {
    {"undoEnable", true},
    {"focusPolicy", Qt::NoFocus},
    {"combinedImage", Picture{":/img/common/brvd_nsw_1_l.png"}},
    {"nSubImages", 2},
    {"onStateTrigger", 1}, // buttonPush
    {"offStateTrigger", 1},
};

inline constexpr Family onOffSwitch{Kind::onOff, onOff};

inline constexpr Setting range[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"sliderImage", Picture{":/img/common/brvd_skb_s.png"}},
    {"moveDomain", QRect(6, 3, 111, 11)},
    {"entireSliderSize", QRect(3, 3, 117, 11)},
    {"fillColor", orange},
    {"fillRect", QRect(0, 2, 111, 7)}, // in the middle of the handles
    {"fillColorAlpha", 108},
};

inline constexpr Family rangeSlider{Kind::rangeSlider, range};

inline constexpr Setting verticalFader[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"thumbImage", Picture{":/img/common/brvd_fkb_s.png"}},
    {"flipValues", true},
};

inline constexpr Family fader86{Kind::fader, verticalFader, Setting{"slideRange", QRect(3, 6, 11, 74)},
                                Setting{"entireSliderSize", QRect(3, 3, 11, 80)}};

inline constexpr Setting voiceName[] = {
    {"font", Font{"Brevandi font 7 Bold", 5}},
    {"trancateMode", 3}, // TrancateBothSpaces
    {"maxLength", 20},
    {"baseColor", QColor(0, 0, 0, 0)},
    {"textColor", orange},
    {"highlightColor", QColor(0, 51, 153)},
    {"highlightedTextColor", QColor(0, 255, 255)},
    {"frame", false},
};

inline constexpr Family nameEditor{Kind::nameEditor, voiceName};

inline constexpr Setting shownText[] = {
    {"alignment", int(Qt::AlignLeft) | int(Qt::AlignVCenter)},
    {"foregroundColor", orange},
};

inline constexpr Family label{Kind::label, shownText};

inline constexpr Setting bandCursors[] = {
    {"crossLrCursorPixmap", Picture{":/img/editor/brvd_cur_crs_x.png"}},
    {"crossLrCursorPixmapCount", 3},
    {"crossUpDownCursorPixmap", Picture{":/img/editor/brvd_cur_crs_y.png"}},
    {"crossUpDownCursorPixmapCount", 3},
    {"upDownCursorPixmap", Picture{":/img/editor/brvd_cur_up_dow.png"}},
    {"upDownCursorPixmapCount", 3},
    {"crossCursorPixmap", Picture{":/img/editor/brvd_cur_crs_scale.png"}},
    {"crossCursorPixmapCount", 16},
};

// A frequency parameter of the part EQ takes 0.9 of the curve's 255 positions for each of its values.
constexpr double eqPosition(int frequencyParameter) {
    return frequencyParameter * 0.9 / 255;
}

inline constexpr Scale partEqScale{{{eqPosition(71), "100"},
                                    {eqPosition(96)},
                                    {eqPosition(131), "500"},
                                    {eqPosition(156), "1k"},
                                    {eqPosition(182)},
                                    {eqPosition(215), "5k"},
                                    {eqPosition(241), "10k"}},
                                   {{0.25, "-12"}, {0.5, "0"}, {0.75, "+12"}}};
inline constexpr Setting partEqAxes[] = {
    {"gainMin", -64},     {"gainMax", 64},     {"graphArea", QRect(18, 10, 210, 79)},
    {"realgainMin", -32}, {"realgainMax", 32}, {"ratioValue", 0.9},
};
inline constexpr auto partEqCurve = joined(bandCursors, partEqAxes);
constexpr Family partEqOf(Kind kind, int bands, const char* handles) {
    return Family{kind, partEqCurve, Setting{"handleImage", Picture{handles}},
                  Setting{"nHandleImages", bands}, Setting{"bandCount", bands}}
        .with(partEqScale);
}
inline constexpr Family threeBandEq = partEqOf(Kind::threeBandEq, 3, ":/img/editor/brvd_mkr_eq_3.png");

inline constexpr Setting greenLine[] = {{"lineColor", QColor(0, 255, 0)}};
inline constexpr Scale quarters{{{0.25}, {0.5}, {0.75}}, {{0.25}, {0.5}, {0.75}}};
inline constexpr Family velocitySense = Family{Kind::velocitySense, greenLine}.with(quarters);

inline constexpr Family frame{Kind::frame, {}};

} // namespace Forms

#include "widgets/forms/windowfamilies.h"

#include "widgets/forms/dialogfamilies.h"
#include "widgets/forms/listfamilies.h"

#include "widgets/forms/effectfamilies.h"
#include "widgets/forms/mixerfamilies.h"
#include "widgets/forms/panelfamilies.h"
#include "widgets/forms/partfamilies.h"
