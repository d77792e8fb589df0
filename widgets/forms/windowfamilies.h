/*
 * Describes as constant tables how groups of controls look and react. An array of Setting pairs
 * holds what several families can share; a Family joins a Kind with such an array and may add
 * settings of its own. The header includes nothing itself, so Setting, Family, Picture and the Qt
 * names have to be declared before it.
 */
#pragma once

// The looks of the main window's trees and of its panel for mode and connection. Included by families.h.
namespace Forms {

inline constexpr Setting pressedRadio[] = {
    {"nSubImages", 2}, {"onTrigger", 1}, // buttonPush
};

// Its pictures are chosen at run time: dim while another group of the tree is chosen.
inline constexpr Family treeButton{Kind::radio, pressedRadio};

// Shared by the four switch families below, so that a change here reaches all of them. Turning on
// and turning off have the same trigger.
inline constexpr Setting pressedSwitch[] = {
    {"focusPolicy", Qt::NoFocus},
    {"nSubImages", 2},
    {"onStateTrigger", 1}, // buttonPush
    {"offStateTrigger", 1},
};

inline constexpr Family slideSwitch{Kind::onOff, pressedSwitch,
                                    Setting{"combinedImage", Picture{":/img/center/brvd_psw_inf_slide.png"}},
                                    Setting{"nImageCategories", 2}};
// Alone among the families on pressedSwitch in setting checked.
inline constexpr Family viewSwitch{Kind::onOff, pressedSwitch, Setting{"checked", true},
                                   Setting{"combinedImage", Picture{":/img/center/brvd_nsw_inf_view.png"}}};
// A switch that is drawn in the background.
inline constexpr Family invisibleSwitch{Kind::onOff, pressedSwitch, Setting{"checkable", false}};

// Each flag becomes an int before the two are joined, since | on the Qt flags themselves gives a
// Qt::Alignment.
inline constexpr Setting information[] = {
    {"font", Font{"Brevandi font Rogan 8", 6}},
    {"alignment", int(Qt::AlignLeft) | int(Qt::AlignTop)},
    {"foregroundColor", QColor(255, 102, 102)},
    {"lineSpace", 1},
};
inline constexpr Family informationText{Kind::label, information};

inline constexpr Setting elementLamps[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"undoEnable", true},
    {"buttonImage", Picture{":/img/common/brvd_nsw_2_s.png"}},
    {"subImages", 2},
    {"buttonCount", 8},
    {"startButtonPoint", QPoint(3, 3)},
    {"buttonInterval", 18},
};
inline constexpr Family elementSwitches{Kind::buttonRow, elementLamps};
// Has the picture and the offset (3, 3) of elementLamps; to keep the two alike, change both.
inline constexpr Family drumKeySwitch{Kind::onOff, pressedSwitch, Setting{"undoEnable", true},
                                      Setting{"widgetPicDrawPoint", QPoint(3, 3)},
                                      Setting{"combinedImage", Picture{":/img/common/brvd_nsw_2_s.png"}}};

inline constexpr Setting drumKeyArrows[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"pageStep", 12},
    {"combinedImage", Picture{":/img/center/brvd_nsw_inf_drumkey_select.png"}},
};
inline constexpr Family drumKeySpin{Kind::spin, drumKeyArrows};

inline constexpr Setting whiteText[] = {
    {"font", Font{"Brevandi font 7 Bold", 5}},
    {"foregroundColor", white},
    {"alignment", int(Qt::AlignHCenter) | int(Qt::AlignVCenter)},
};
inline constexpr Family drumKeyName{Kind::express, whiteText};

inline constexpr Family pictureFrame{Kind::pictureFrame, {}};

// A picture without a widget.
inline constexpr Family picture{Kind::express, {}};
// The family picture has no settings, so a row names its pixmap with this. Being constexpr, it can
// stand in a constant table.
constexpr Setting shows(const char* path) {
    return {"backgroundPixmap", Picture{path}};
}

// Repeats the two settings of pressedRadio and adds the picture, so a new way of triggering has to
// be entered in both arrays.
inline constexpr Setting modeLamp[] = {
    {"nSubImages", 2},
    {"onTrigger", 1}, // buttonPush
    {"combinedImage", Picture{":/img/common/brvd_nsw_2_s.png"}},
};
inline constexpr Family modeButton{Kind::radio, modeLamp};

} // namespace Forms
