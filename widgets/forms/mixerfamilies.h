#pragma once

// The views and looks of the mixers and of the keyboard panel. Included by families.h.
namespace Forms {

// A mixer has a narrow view, beside the editor area or a library, and a wide one. Each differs between the
// parts of a multi, the one of voice mode, and the audio inputs in either mode. This is the order of the
// backgrounds.
enum MixerView {
    partsNarrow,
    partsWide,
    voiceNarrow,
    voiceWide,
    audioNarrow,
    audioWide,
    voiceAudioNarrow,
    voiceAudioWide
};
constexpr ShownIn in(std::initializer_list<MixerView> views) {
    ShownIn shown{0};
    for (const MixerView view : views) shown.backgrounds |= 1u << view;
    return shown;
}
inline constexpr ShownIn narrowView = in({partsNarrow, voiceNarrow, audioNarrow, voiceAudioNarrow}),
                         wideView = in({partsWide, voiceWide, audioWide, voiceAudioWide}),
                         ofParts = in({partsNarrow, partsWide}), ofVoice = in({voiceNarrow, voiceWide}),
                         ofAudio = in({audioNarrow, audioWide, voiceAudioNarrow, voiceAudioWide});

inline constexpr Family smallDialFromCentre = dialOf(":/img/common/brvd_knb_s_center.png");

inline constexpr Setting levelStrip[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"orientation", Qt::Horizontal},
    {"stripPixmap", Picture{":/img/common/brvd_sld_level_all.png"}},
    {"entireSliderSize", QRect(1, 3, 52, 9)},
    {"knobSlider", QRect(0, 0, 9, 9)},
};
inline constexpr Family levelFader{Kind::fader, levelStrip};

// A lamp that is lit while the effect runs; some parameters say that it is bypassed.
inline constexpr Setting lampPicture = face(":/img/common/brvd_nsw_3.png");
inline constexpr Family effectLamp{Kind::onOff, pressedSwitch, lampPicture, Setting{"undoEnable", true}};
inline constexpr Family bypassLamp{Kind::onOff, pressedSwitch, lampPicture, Setting{"undoEnable", true},
                                   Setting{"invertedLogic", true}};
inline constexpr Family partSwitch{Kind::onOff, pressedSwitch, Setting{"undoEnable", true},
                                   face(":/img/common/brvd_nsw_1_l.png")};

// Effect types stand in categories, "Comp:Comp 376".
inline constexpr Setting categories[] = {
    {"selectRect", QRect(0, 3, 107, 11)},
    {"spinRect", QRect(107, 0, 17, 17)},
    {"textOffset", QPoint(8, 1)},
    {"popupGeometry", QRect(-59, -118, 186, 249)},
    {"popupBackgroundPixmap", Picture{":/img/common/brvd_pdm_ll.png"}},
    {"itemUpImage", Picture{":/img/common/brvd_pdm_arw_up_l.png"}},
    {"itemDownImage", Picture{":/img/common/brvd_pdm_arw_dow_l.png"}},
    {"categoryTextOffset", QPoint(0, 1)},
    {"popupItems", 17},
    {"categoryWidth", 38},
    {"categoryHSpacer", 5},
    {"categorizeWidth", 3},
    {"partitionColor", QColor(120, 120, 120)},
    {"categorizeColor", QColor(255, 102, 0)},
    {"categorySplit", ":"},
    {"trim", true},
    {"trimLabel", "\uFB02"},
};
inline constexpr auto listWithCategories = joined(list, categories);
inline constexpr Family effectTypeList{Kind::list, listWithCategories};
inline constexpr Family list96 =
    listOf(96, 13, ":/img/common/brvd_pdm_rev.png", ":/img/common/brvd_pdm_arw_up_rev.png",
           ":/img/common/brvd_pdm_arw_dow_rev.png", horizontal);
constexpr Setting undoesToo(const char* addresses) {
    return {"undoNamedAddressList", Address{addresses}};
}
// All that another type of an effect changes.
#define FORMS_EFFECT(group)                                                                                  \
    group "/kTemplateNumber;" group "/kParameter1;" group "/kParameter2;" group "/kParameter3;" group        \
          "/kParameter4;" group "/kParameter5;" group "/kParameter6;" group "/kParameter7;" group            \
          "/kParameter8;" group "/kParameter9;" group "/kParameter10;" group "/kParameter11;" group          \
          "/kParameter12;" group "/kParameter13;" group "/kParameter14;" group "/kParameter15;" group        \
          "/kParameter16"

// The name of a voice or multi, which opens its library; it is lit while that is open.
inline constexpr Family nameButton{Kind::textField, {}};
inline constexpr Setting litField[] = {{"backgroundColor", QColor(113, 36, 36)}, {"hidden", true}};
inline constexpr Family openMark{Kind::express, litField};
inline constexpr Setting fieldText[] = {
    {"foregroundColor", white},
    {"alignment", int(Qt::AlignLeft) | int(Qt::AlignVCenter)},
    {"trim", true},
    {"trimLabel", "\uFB02"},
};
inline constexpr Family fieldLabel{Kind::express, fieldText};

// Lies over a row, its dials too, while that is chosen.
inline constexpr Setting chosen[] = {{"backgroundColor", QColor(255, 102, 102, 70)}, {"hidden", true}};
inline constexpr Family chosenBar{Kind::express, chosen};

inline constexpr Family soloSwitch{Kind::onOff, pressedSwitch, face(":/img/mixer/brvd_nsw_solo.png")};
inline constexpr Family muteAllButton{Kind::onOff, pushed, face(":/img/mixer/brvd_nsw_mute_all.png")};
inline constexpr Setting column[] = {
    {"focusPolicy", Qt::ClickFocus},
    {"undoEnable", true},
    {"buttonImage", Picture{":/img/mixer/brvd_nsw_mute.png"}},
    {"subImages", 2},
    {"buttonCount", 16},
    {"buttonInterval", 12},
    {"startButtonPoint", QPoint(0, 8)},
};
inline constexpr Family muteColumn{Kind::buttonRow, column};

// The keyboard panel

inline constexpr Setting pianoSettings[] = {
    {"noteNumMin", 21},
    {"noteNumMax", 108},
    {"velocityMin", 0},
    {"undoEnable", true},
    {"velocityMax", 127},
    {"octaveWidth", 91},
    {"whiteKeySize", QSize(13, 55)},
    {"blackKeySize", QSize(10, 32)},
    {"pushKeyColor", QColor(255, 102, 102)},
    {"elementSelectKeyColor", QColor(110, 64, 0)},
    {"elementSelectPlusOnColor", QColor(255, 180, 80)},
    {"disableKeyColor", QColor(51, 51, 51)},
    {"disableKeyColorAlpha", 179},
    {"elementOnKeyColor", QColor(204, 102, 102)},
    {"elementOnKeyColorAlpha", 127},
};
inline constexpr Family pianoKeyboard{Kind::keyboard, pianoSettings};

inline constexpr Setting greyCaption[] = {
    {"foregroundColor", QColor(153, 153, 153)},
    {"alignment", Qt::AlignCenter},
};
inline constexpr Family sourceLabel{Kind::express, greyCaption, cut, cutMark};
// Captions and values of the knobs' pages. Some values are numbers.
inline constexpr Setting knobWord[] = {
    {"foregroundColor", QColor(153, 153, 153)},
    {"alignment", int(Qt::AlignLeft) | int(Qt::AlignVCenter)},
};
inline constexpr Family knobCaption{Kind::express, knobWord};
inline constexpr Family knobGain{Kind::text, text, format("%.2f")};
inline constexpr Family knobPan{Kind::text, text, format("%.0f"), typedAsShown};
inline constexpr Family knobFrequency{Kind::text, text, format("%g"), thousands, typedAsShown};
inline constexpr Family knobPreset{Kind::text, text,   format("%.0f"), Setting{"editable", false},
                                   cut,        cutMark};
// Hides controls with what the page has behind them.
inline constexpr Setting panelColour[] = {{"backgroundColor", QColor(25, 26, 28)}};
inline constexpr Family knobCover{Kind::express, panelColour};
inline constexpr Family monitorSwitch{Kind::onOff, pressedSwitch, face(":/img/lower/brvd_nsw_midi.png")};

inline constexpr Setting redNumber[] = {
    {"font", Font{"Brevandi font 10", 8}},
    {"foregroundColor", QColor(255, 102, 102)},
    {"alignment", Qt::AlignCenter},
};
inline constexpr Family partNumber{Kind::express, redNumber};

inline constexpr Setting oneOfSome[] = {{"nSubImages", 2}, {"onTrigger", 1}}; // buttonPush
inline constexpr Family choiceButton{Kind::radio, oneOfSome};
constexpr Setting chooses(int value) {
    return {"onValue", value};
}

inline constexpr Setting namedPushButton[] = {
    {"focusPolicy", Qt::NoFocus},
    {"checkable", false},
    {"nSubImages", 2},
    {"nImageCategories", 2},
};
inline constexpr Family quickSetupButton{Kind::onOff, namedPushButton};

} // namespace Forms
