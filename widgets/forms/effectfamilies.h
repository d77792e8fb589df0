#pragma once

// The looks of the effect screens and of what all parts have in common. Included by families.h.
namespace Forms {

// The title of an effect's block chooses its page: idle or pressed, and in red while the page is open.
inline constexpr Setting blockTitles[] = {
    {"focusPolicy", Qt::NoFocus}, {"checkable", false},  {"nSubImages", 2},
    {"nImageCategories", 2},      {"onStateTrigger", 1}, // buttonPush
};
inline constexpr Family blockTitle{Kind::onOff, blockTitles};

inline constexpr Setting clickFocus[] = {{"focusPolicy", Qt::ClickFocus}};
inline constexpr Family block{Kind::focusFrame, clickFocus};
inline constexpr Family pages{Kind::pages, {}};

// A pan may also be typed as a number from -64 to 63.
inline constexpr Setting withoutTexts{"useTableId", false}, from64{"rangeOffset", -64};

inline constexpr Setting parameterNames[] = {
    {"alignment", int(Qt::AlignLeft) | int(Qt::AlignVCenter)},
    {"foregroundColor", QColor(179, 179, 179)},
    {"trim", true},
    {"trimLabel", "\uFB02"},
};
inline constexpr Family parameterName{Kind::express, parameterNames};
inline constexpr Family parameterDial{
    Kind::dial,
    dial,
    Setting{"combinedImage", Picture{":/img/common/brvd_knb_s_indicator_off.png"}},
    cutMark,
    Setting{"replaceBefore", "([-+0-9.]+k{0,1})(ms|Hz|dB|deg)$"},
    Setting{"replaceAfter", "\\1"}};
inline constexpr Family vocoderDial{
    Kind::dial, dial, Setting{"combinedImage", Picture{":/img/common/brvd_knb_s_left.png"}}, cutMark};
inline constexpr Family parameterText{Kind::text, text, cut, cutMark, format("%g"), thousands, typedAsShown};

// Where the output of an element or of a drum key goes.
inline constexpr Setting outputChoice[] = {
    {"undoEnable", true},
    {"nSubImages", 2},
    {"onTrigger", 1}, // buttonPush
    {"radioDrawWidgetRect", QRect(0, 3, 11, 7)},
};
inline constexpr Family outputButton{Kind::radio, outputChoice};

inline constexpr Setting elementColumns[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"undoEnable", true},
    {"buttonImage", Picture{":/img/editor/brvd_nsw_efc_element.png"}},
    {"subImages", 2},
    {"buttonCount", 8},
    {"startButtonPoint", QPoint(3, 3)},
    {"buttonInterval", 9},
};
inline constexpr Family elementColumn{Kind::buttonRow, elementColumns};
inline constexpr Family elementLamp{Kind::onOff, pressedSwitch, Setting{"undoEnable", true},
                                    Setting{"widgetPicDrawPoint", QPoint(3, 3)},
                                    face(":/img/editor/brvd_nsw_efc_element.png")};

inline constexpr Setting shapes[] = {
    {"focusPolicy", Qt::ClickFocus}, {"undoEnable", true}, {"nSubImages", 2}, {"onTrigger", 1}, // buttonPush
};
inline constexpr Family shapeButton{Kind::radio, shapes};

// A frequency parameter of the master EQ takes 3.8 of the curve's 255 positions for each of its values.
constexpr double masterEqPosition(int frequencyParameter) {
    return frequencyParameter * 3.8 / 255;
}
inline constexpr Scale masterEqScale{{{masterEqPosition(14), "100"},
                                      {masterEqPosition(20)},
                                      {masterEqPosition(28), "500"},
                                      {masterEqPosition(34), "1k"},
                                      {masterEqPosition(40)},
                                      {masterEqPosition(48), "5k"},
                                      {masterEqPosition(54), "10k"}},
                                     {{0.25, "-12"}, {0.5, "0"}, {0.75, "+12"}}};
inline constexpr Family fiveBandEq = Family{
    Kind::fiveBandEq,
    bandCursors,
    Setting{"handleImage", Picture{":/img/editor/brvd_mkr_eq_5.png"}},
    Setting{"nHandleImages", 5},
    Setting{"bandCount", 5},
    Setting{"gainMin", -24},
    Setting{"gainMax", 24},
    Setting{"graphArea", QRect(18, 10, 335, 79)},
    Setting{"realgainMin", -12},
    Setting{"realgainMax", 12},
    Setting{"ratioValue", 3.8}}.with(masterEqScale);

inline constexpr Setting bandGains[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"undoEnable", true},
    {"sliderImage", Picture{":/img/common/brvd_fkb_s.png"}},
    {"sliderBackImage", Picture{":/img/editor/brvd_bak_vocoder_graph.png"}},
    {"sliderCount", 10},
    {"startSliderPoint", QPoint(9, 0)},
    {"sliderRect", QRect(0, 0, 11, 43)},
    {"sliderRange", QRect(0, 4, 11, 37)},
    {"knobSlider", QRect(0, 0, 11, 7)},
    {"sliderInterval", 18},
    {"minValue", 46},
    {"maxValue", 82},
    {"flipValues", true},
    {"sliderSlope", 3}, // kUpandDown
    {"isDrawAuxiliaryLine", false},
};
inline constexpr Family vocoderBands{Kind::stepBank, bandGains};

// What an effect screen shows for a part or an audio input only.
inline constexpr ShownIn always{}, ofAPart{1}, ofTheMulti{2};

} // namespace Forms
