/*
 * Builds constexpr families for the dials, switches, sliders, lamps and labels of effect panels.
 * Each joins a Kind to a shared array of settings and adds what sets it apart, such as its strip
 * of pictures. Nothing is loaded here: pictures are still paths, and makeControl turns them into
 * pixmaps and writes the settings as Qt properties. The shared settings are written first, then
 * the family's own, then the row's, so a later one with the same name wins. The arrays of
 * rectangles hold the places of names, which a row can hand over through named().
 */
#pragma once

// The looks of the panels of the modelled effects. Included by families.h.
namespace Forms {

inline constexpr Setting panelKnobs[] = {
    {"focusPolicy", Qt::ClickFocus}, {"orientation", Qt::Horizontal}, {"tableId", 5}, {"nSubImages", 121},
    {"nImageCategories", 2}, // normal, and greyed while the value doesn't count
};
// The strip has to hold 121 pictures for each of the two categories. With 121, the middle picture
// has 60 on either side.
constexpr Family panelKnob(const char* strip, QPoint centre = {15, 14}) {
    return {Kind::plainDial, panelKnobs, Setting{"combinedImage", Picture{strip}}, Setting{"centre", centre}};
}
inline constexpr Family knobFromLeft = panelKnob(":/img/comn_knb_left.png");
inline constexpr Family knobFromCentre = panelKnob(":/img/comn_knb_center.png");
inline constexpr Family knobOfOutput = panelKnob(":/img/comn_knb_out.png");

// Its values have names around the knob, which turns from one angle to another, clockwise from the top.
constexpr Setting from(double degree) {
    return {"minimumDegree", degree};
}
constexpr Setting to(double degree) {
    return {"maximumDegree", degree};
}
// The rectangles reach the control as a QList<QRect>, so its namePlaces property must take that
// type.
constexpr Setting named(Places places) {
    return {"namePlaces", places};
}
inline constexpr Setting nameFont{"font", Font{"Brevandi font 7 Reg", 5}};
inline constexpr Setting selectors[] = {
    nameFont,
    {"focusPolicy", Qt::ClickFocus},
    {"orientation", Qt::Horizontal},
    {"tableId", 5},
    {"nSubImages", 121},
};
// Unlike panelKnob, this sets no nImageCategories, and it adds the font for the names.
constexpr Family selector(const char* strip, QPoint centre) {
    return {Kind::plainDial, selectors, Setting{"combinedImage", Picture{strip}}, Setting{"centre", centre}};
}
// Three of these selectors share one strip and differ only in their centre; ratioSelector has a
// strip of its own.
inline constexpr Family wahSelector = selector(":/img/comn_lsw.png", {18, 19});
inline constexpr Family ratioSelector = selector(":/img/comn_lsw_s.png", {18, 20});
inline constexpr Family stageSelector = selector(":/img/comn_lsw.png", {26, 28});
inline constexpr Family flangerSelector = selector(":/img/comn_lsw.png", {22, 29});

// A column at the right of the dial, 10 pixels from one name to the next.
inline constexpr QRect wahTypes[] = {{40, 0, 25, 10}, {40, 10, 25, 10}, {40, 20, 25, 10}, {40, 30, 25, 10}};
inline constexpr QRect ratios[] = {
    {1, 24, 6, 8}, {1, 9, 6, 8}, {15, 0, 7, 8}, {30, 9, 9, 8}, {30, 24, 11, 8}};
// Clockwise, from below left at {11, 43} up to the top at {22, 4}.
inline constexpr QRect stages[] = {{11, 43, 9, 7}, {1, 36, 9, 7}, {0, 25, 7, 7},
                                   {2, 14, 10, 7}, {11, 7, 9, 7}, {22, 4, 9, 7}};
inline constexpr QRect flangerTypes[] = {{0, 15, 7, 7}, {18, 4, 9, 7}, {38, 15, 8, 7}};

// A switch whose cap slides to the value under the pointer.
inline constexpr Setting slides[] = {
    nameFont,
    {"focusPolicy", Qt::ClickFocus},
    {"orientation", Qt::Horizontal},
    {"tableId", 5},
};
// The number of positions is also the number of pictures in the strip, so the two must change
// together: comn_ssw_2 goes with 2, comn_ssw_3 with 3.
constexpr Family slideOf(const char* strip, int positions, QRect slide) {
    return {Kind::pictureSlider, slides, Setting{"combinedImage", Picture{strip}},
            Setting{"nSubImages", positions}, Setting{"slide", slide}};
}
inline constexpr Family directionSlide = slideOf(":/img/comn_ssw_2.png", 2, {15, 1, 28, 12});
inline constexpr Family waveSlide = slideOf(":/img/comn_ssw_2.png", 2, {23, 1, 28, 12});
inline constexpr Family meterSlide = slideOf(":/img/comn_ssw_2.png", 2, {16, 4, 28, 12});
inline constexpr Family threeModes = slideOf(":/img/comn_ssw_3.png", 3, {1, 8, 35, 13});
inline constexpr Family twoModes = slideOf(":/img/comn_ssw_2.png", 2, {1, 8, 28, 12});

// One name on either side of the slide: directionSlide covers x from 15 to 42, and the names end
// at 10 and begin at 47.
inline constexpr QRect directions[] = {{0, 0, 11, 14}, {47, 0, 24, 14}};
inline constexpr QRect waves[] = {{0, 0, 19, 14}, {55, 0, 18, 14}};
inline constexpr QRect meters[] = {{0, 3, 12, 14}, {48, 3, 15, 14}};
// These names stand above the slide: they end at y 6, and it begins at y 8.
inline constexpr QRect threeModeNames[] = {{3, 0, 9, 7}, {14, 0, 9, 7}, {25, 0, 9, 7}};
inline constexpr QRect twoModeNames[] = {{4, 0, 9, 7}, {17, 0, 9, 7}};

// A value that the mouse drags, but that nobody types.
inline constexpr Setting panelValues[] = {
    {"focusPolicy", Qt::ClickFocus}, {"orientation", Qt::Horizontal}, {"tableId", 5},
    {"foregroundColor", orange},     {"alignment", Qt::AlignCenter},  {"magnification", 0.25},
};
inline constexpr Family panelValue{Kind::text, panelValues};

// One frame for each place of the thumb. A notch of the wheel is one step.
inline constexpr Setting filmSliders[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"orientation", Qt::Horizontal},
    {"stepsSingly", true},
};
// The thumb takes 13 of the 75 pixels, which leaves it 62 to travel; in reverbSlider it takes 9 of
// 64, which leaves 55.
inline constexpr Family wahSlider{
    Kind::fader, filmSliders, Setting{"stripPixmap", Picture{":/img/owah_sld.png"}},
    Setting{"entireSliderSize", QRect(0, 0, 75, 10)}, Setting{"knobSlider", QRect(0, 0, 13, 10)}};
inline constexpr Family reverbSlider{
    Kind::fader, filmSliders, Setting{"stripPixmap", Picture{":/img/orev_sld.png"}},
    Setting{"entireSliderSize", QRect(0, 0, 64, 14)}, Setting{"knobSlider", QRect(0, 0, 9, 14)}};
// The value of a slider, which goes along with its thumb.
inline constexpr Setting floatingValues[] = {{"foregroundColor", orange}, {"valueWidth", 27}};
inline constexpr Family valueAboveThumb{Kind::floatingValue, floatingValues};

// Without shared settings, this lamp and the needle below get no focus policy or tableId from
// their family, as the slides do.
inline constexpr Family levelLamp{Kind::pictureSlider,
                                  {},
                                  Setting{"combinedImage", Picture{":/img/owah_led.png"}},
                                  Setting{"nSubImages", 8}};
inline constexpr Family levelNeedle{Kind::pictureSlider,
                                    {},
                                    Setting{"combinedImage", Picture{":/img/comp_vum.png"}},
                                    Setting{"nSubImages", 31}};

// The family sets no property; whatever the graph needs set must stand in its row.
inline constexpr Family reverbGraph{Kind::reverb, {}};
inline constexpr Setting informationLines[] = {
    {"foregroundColor", QColor(190, 190, 190)},
    {"alignment", int(Qt::AlignLeft) | int(Qt::AlignVCenter)},
};
inline constexpr Family shownName{Kind::label, informationLines};
// The alignment is written after shownText, so the value stands at the right whatever that array
// says.
inline constexpr Family shownValue{Kind::label, shownText,
                                   Setting{"alignment", int(Qt::AlignRight) | int(Qt::AlignVCenter)}};

} // namespace Forms
