#pragma once

// The looks of the screens of a part and of its elements. Included by families.h.
namespace Forms {

// The first background of an element's screen is that of a normal voice.
inline constexpr ShownIn ofNormalVoice{1}, ofDrumVoice{2};

constexpr Setting undoable{"undoEnable", true};
inline constexpr Family smallOnOff{Kind::onOff, pressedSwitch, undoable,
                                   face(":/img/common/brvd_nsw_1_s.png")};

// One switch for each element, side by side. The distance comes last, as it lays them out.
inline constexpr Setting switchesInARow[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"undoEnable", true},
    {"buttonImage", Picture{":/img/common/brvd_nsw_1_s.png"}},
    {"subImages", 2},
    {"buttonCount", 8},
    {"startButtonPoint", QPoint(3, 3)},
    {"vertical", false},
    {"buttonInterval", 26},
};
inline constexpr Family elementRow{Kind::buttonRow, switchesInARow};

// The text under a graph that tells its scale; the screen writes it.
inline constexpr Setting scaleText[] = {{"foregroundColor", QColor(125, 128, 133)}};
inline constexpr Family scaleLabel{Kind::label, scaleText};
constexpr Setting aligned(Qt::AlignmentFlag side) {
    return {"alignment", int(side) | int(Qt::AlignVCenter)};
}

// How far a source turns its destination.
inline constexpr Family depthGraph = Family{Kind::depth, greenLine}.with(quarters);
inline constexpr Family fader95{Kind::fader, verticalFader, Setting{"slideRange", QRect(3, 6, 11, 83)},
                                Setting{"entireSliderSize", QRect(3, 3, 11, 89)}};
inline constexpr Setting stopsInTheMiddle{"stopCenterAbsolutely", true};

// A slope through a centre key, with a fader for the key below it and one for the slope at its right.
inline constexpr Family keyFollow = Family{Kind::keyFollow, greenLine}.with(quarters);
inline constexpr Setting lying[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"orientation", Qt::Horizontal},
    {"thumbImage", Picture{":/img/common/brvd_skb_s.png"}},
    {"slideRange", QRect(6, 3, 119, 11)},
    {"entireSliderSize", QRect(3, 3, 125, 11)},
};
inline constexpr Family centreKeyFader{Kind::fader, lying};
// Without a fader for the centre key, that stays in the middle.
inline constexpr Setting fixedCentre{"centerPosition", 53}, withoutCentreLine{"isDrawCenterline", false};
constexpr Setting lineColour(QColor colour) {
    return {"lineColor", colour};
}

// Graphs with handles

inline constexpr QColor red(255, 0, 0), green(0, 255, 0), amberHandle(254, 157, 0), amberLine(234, 113, 0);

inline constexpr Setting handles[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"isAntialiasing", true},
    {"lrCursorPixmap", Picture{":/img/editor/brvd_cur_l_r.png"}},
    {"lrCursorPixmapCount", 3},
    {"upDownCursorPixmap", Picture{":/img/editor/brvd_cur_up_dow.png"}},
    {"upDownCursorPixmapCount", 3},
    {"crossCursorPixmap", Picture{":/img/editor/brvd_cur_crs_scale.png"}},
    {"crossCursorPixmapCount", 16},
    {"graphRect", QRect(0, 0, 301, 77)},
};
inline constexpr Scale inHalves{{}, {{0.25}, {0.5}, {0.75}}};

constexpr Family graphOf(Kind kind, QColor handle, QColor line, const Scale& scale) {
    return Family{kind, handles, Setting{"handleColor", handle}, Setting{"lineColor", line},
                  Setting{"textColor", handle}}
        .with(scale);
}

// The envelopes of pitch, amplitude and filter lie on top of each other. Each screen edits one of them; the
// others show through, without handles.
enum EnvelopeType { pitchEnvelope, amplitudeEnvelope, filterEnvelope = 3 };
constexpr Family envelope(EnvelopeType type, QColor handle, QColor line, bool isEdited) {
    return {Kind::envelope,
            handles,
            Setting{"envelopeType", int(type)},
            Setting{"isShowHideHandle", !isEdited},
            Setting{"showHideHandle", isEdited},
            Setting{"handleColor", handle},
            Setting{"lineColor", line},
            Setting{"textColor", handle}};
}
inline constexpr Family pitchEdited = envelope(pitchEnvelope, green, green, true).with(inHalves);
inline constexpr Family pitchBehind = envelope(pitchEnvelope, green, green, false);
inline constexpr Family amplitudeEdited = envelope(amplitudeEnvelope, red, red, true).with(inHalves);
inline constexpr Family amplitudeBehind = envelope(amplitudeEnvelope, red, red, false);
inline constexpr Family filterEdited = envelope(filterEnvelope, amberHandle, amberLine, true).with(inHalves);
inline constexpr Family filterBehind = envelope(filterEnvelope, amberHandle, amberLine, false);
constexpr Setting halfDamperAlpha(int alpha) {
    return {"alpha", alpha};
}

inline constexpr Family filterCurve = graphOf(Kind::filter, green, green, quarters);

constexpr double keyPosition(int note) {
    return note / 127.0;
}
inline constexpr Scale keys{{{keyPosition(12)},
                             {keyPosition(24), "C0"},
                             {keyPosition(36)},
                             {keyPosition(48), "C2"},
                             {keyPosition(60)},
                             {keyPosition(72), "C4"},
                             {keyPosition(84)},
                             {keyPosition(96), "C6"},
                             {keyPosition(108)},
                             {keyPosition(120), "C8"}},
                            {{0.25}, {0.5}, {0.75}}};
inline constexpr Family filterScaling = graphOf(Kind::scaling, amberLine, amberLine, keys);
inline constexpr Family amplitudeScaling = graphOf(Kind::scaling, red, red, keys);

inline constexpr Family lfoGraph = graphOf(Kind::lfo, amberHandle, amberLine, inHalves);
constexpr Setting withHandles(int count) {
    return {"handleCount", count};
}

inline constexpr Family twoBandEq = partEqOf(Kind::twoBandEq, 2, ":/img/editor/brvd_mkr_eq_2.png");

// One picture for each value: a velocity curve, the length of a note.
inline constexpr Family pictureChoice{Kind::pictureSlider, clickFocus};
inline constexpr Setting velocityCurves{"combinedImage", Picture{":/img/editor/brvd_txt_curve.png"}},
    noteLengths{"combinedImage", Picture{":/img/editor/brvd_txt_tempo_osc.png"}};
constexpr Setting pictures(int count) {
    return {"nSubImages", count};
}

// The wave that the user draws for the LFO.
inline constexpr Setting userSteps[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"undoEnable", true},
    {"sliderImage", Picture{":/img/common/brvd_fkb_s.png"}},
    {"sliderBackImage", Picture{":/img/editor/brvd_bak_lfo_graph.png"}},
    {"sliderCount", 16},
    {"startSliderPoint", QPoint(9, 0)},
    {"sliderRect", QRect(0, 0, 11, 133)},
    {"sliderRange", QRect(0, 4, 11, 127)},
    {"knobSlider", QRect(0, 0, 11, 7)},
    {"sliderInterval", 18},
    {"minValue", 0},
    {"maxValue", 127},
    {"flipValues", true},
};
inline constexpr Family userWave{Kind::stepBank, userSteps};

// Drawn by what lies below it.
inline constexpr Family tabButton{Kind::radio, pressedRadio};
// What another place decides.
inline constexpr Family shownField{Kind::textField, shownText};
inline constexpr Family centredText{Kind::label, shownText, Setting{"alignment", Qt::AlignCenter}};
// The caption that changes with the filter type.
inline constexpr Setting captionLike[] = {
    {"font", CaptionFont{}},
    {"foregroundColor", QColor(190, 190, 190)},
    {"alignment", int(Qt::AlignLeft) | int(Qt::AlignBottom)},
};
inline constexpr Family writtenCaption{Kind::label, captionLike};

} // namespace Forms
