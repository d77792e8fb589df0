/*
 * Defines constant families of controls, each a kind with a table of shared settings and, for
 * some, a few of its own. Small functions make single settings for families and rows to add. Names
 * such as shows, listOf, pressedSwitch and orange must be declared before this point.
 */
#pragma once

// The looks of the dialogs that lie over the page. Included by families.h.
namespace Forms {

// Holds only the path, which keeps the tables constant; the pixmap is loaded when Builder applies
// the setting.
constexpr Setting face(const char* path) {
    return {"combinedImage", Picture{path}};
}
// A plain string counts as text, so Builder passes it over and Translator writes it translated.
constexpr Setting labels(const char* texts) {
    return {"labels", texts};
}

inline constexpr Setting pushed[] = {
    {"focusPolicy", Qt::NoFocus},
    {"checkable", false},
    {"nSubImages", 2},
};
// Brings no picture of its own, unlike closeButton; a row can add one with face().
inline constexpr Family pushButton{Kind::onOff, pushed};
inline constexpr Family closeButton{Kind::onOff, pushed, face(":/img/common/brvd_nsw_close.png")};
inline constexpr Family enterRing{Kind::express, {}, shows(":/img/brvd_bak_enter.png")};

inline constexpr Family wordSwitch{Kind::onOff, pressedSwitch, face(":/img/brvd_nsw_set_off_on.png")};
inline constexpr Family allWordSwitch{Kind::onOff, pressedSwitch,
                                      face(":/img/brvd_nsw_set_alloff_allon.png")};
inline constexpr Family lampSwitch{Kind::onOff, pressedSwitch, face(":/img/common/brvd_nsw_3.png")};
inline constexpr Family lampChoice{Kind::radio, pressedRadio, face(":/img/common/brvd_nsw_3.png")};
inline constexpr Family invisibleChoice{Kind::radio, pressedRadio};

inline constexpr Setting lamps[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"buttonImage", Picture{":/img/common/brvd_nsw_3.png"}},
    {"subImages", 2},
    {"startButtonPoint", QPoint(3, 3)},
    {"vertical", false},
};
inline constexpr Family lampRow{Kind::buttonRow, lamps};
// The number of buttons and their spacing are not part of the lamps table, so a row of this family
// gives them itself.
constexpr Setting buttons(int count) {
    return {"buttonCount", count};
}
constexpr Setting distance(int pixels) {
    return {"buttonInterval", pixels};
}

inline constexpr Family list124Short =
    listOf(124, 5, ":/img/common/brvd_pdm_l5.png", ":/img/common/brvd_pdm_arw_up_l.png",
           ":/img/common/brvd_pdm_arw_dow_l.png", horizontal);
inline constexpr Family list72Short =
    listOf(72, 5, ":/img/common/brvd_pdm_sm5.png", ":/img/common/brvd_pdm_arw_up_sm.png",
           ":/img/common/brvd_pdm_arw_dow_sm.png", darkerSelection);

// The sizes depend on each other: seven white keys of 13 pixels make the octave width of 91. Notes
// 21 to 108 are 88 keys, both ends included.
inline constexpr Setting drumKeys[] = {
    {"noteNumMin", 21},
    {"noteNumMax", 108},
    {"octaveWidth", 91},
    {"whiteKeySize", QSize(13, 55)},
    {"blackKeySize", QSize(10, 32)},
    {"elementOnKeyColor", orange},
    {"elementOnKeyColorAlpha", 160},
    {"pushKeyColor", QColor(255, 102, 0)},
    {"disableKeyColor", QColor(25, 26, 28)},
    {"disableKeyColorAlpha", 120},
};
inline constexpr Family drumKeyboard{Kind::drumKeyboard, drumKeys};

// The two flags are joined as ints because Qt's own operator would return a QFlags object instead
// of a number.
inline constexpr Setting greyText[] = {
    {"foregroundColor", QColor(140, 140, 140)},
    {"alignment", int(Qt::AlignLeft) | int(Qt::AlignVCenter)},
};
inline constexpr Family greyLine{Kind::express, greyText};
inline constexpr Setting largeText[] = {
    {"font", Font{"Brevandi font 10", 8}},
    {"alignment", Qt::AlignCenter},
};
inline constexpr Family barText{Kind::label, largeText};

} // namespace Forms
