/*
 * Sets up the filter screen of an element or a drum key and shows only the controls that the
 * chosen filter type uses. The constructor wires faders to the graphs that draw them and ties
 * controls to points of the filter and envelope graphs. From then on a change of the type popup
 * runs widgetShowHide(), which works out a few conditions from the type and drumVoice and applies
 * them to groups of controls. Drum voices get a fixed type and a smaller set.
 */
#include "addons/maineditor/element/elementfiltertypefeg.h"

#include "addons/maineditor/services.h"
#include "addons/maineditor/spotlight.h"
#include "widgets/cenvelopeedit.h"
#include "widgets/cfader.h"
#include "widgets/cfilteredit.h"
#include "widgets/cfollow.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cpixmapslider.h"
#include "widgets/cpopupdial.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

ElementFilterTypeFEG::ElementFilterTypeFEG(ScreenHost* host) : CElementEditor(host) {
    m_kept = false;
    // The widgets behind m_ui exist only after setupUi(), so it comes before the connections and
    // spotlights that take their pointers.
    m_ui.setupUi(this);
    connect(m_ui.filterType, qOverload<int>(&CVPopup::valueChanged), this,
            &ElementFilterTypeFEG::widgetShowHide);
    connect(m_ui.cutoffKeyFollowSens, &CFader::changePos, m_ui.cutoffkeyFollowGraph,
            &CFollow::sensitivityParam);
    connect(m_ui.hpfkeyFollow, &CFader::changePos, m_ui.hpfkeyFollowGraph, &CFollow::sensitivityParam);
    connect(m_ui.timeCenterKey, &CFader::changePos, m_ui.timeFollowGraph, &CFollow::centerNotePos);
    connect(m_ui.timeKeyFollowSens, &CFader::changePos, m_ui.timeFollowGraph, &CFollow::sensitivityParam);
    // Controls with the same number belong to the same part of the graph: cutoff and resonance
    // share 0, the distance has 1.
    new Spotlight(m_ui.filterGraph, {{m_ui.filterCutoff, 0},
                                     {m_ui.textCutoffFrequency, 0},
                                     {m_ui.filterResonance, 0},
                                     {m_ui.textFilterResonance, 0},
                                     {m_ui.filterDistance, 1},
                                     {m_ui.textFilterDistance, 1}});
    // clang-format off
    new Spotlight(m_ui.filterEG, {{m_ui.fegHoldTime, 0},     {m_ui.textHoldTime, 0},
                                  {m_ui.fegHoldLevel, 0},    {m_ui.textFegHoldLevel, 0},
                                  {m_ui.fegAttackTime, 1},   {m_ui.textAttackTime, 1},
                                  {m_ui.fegAttackLevel, 1},  {m_ui.textFegAttackLevel, 1},
                                  {m_ui.fegDecay1Time, 2},   {m_ui.textDecay1Time, 2},
                                  {m_ui.fegDecay1Level, 2},  {m_ui.textFegDecay1Level, 2},
                                  {m_ui.fegDecay2Time, 3},   {m_ui.textDecay2Time, 3},
                                  {m_ui.fegDecay2Level, 3},  {m_ui.textFegDecay2Level, 3},
                                  {m_ui.fegReleaseTime, 4},  {m_ui.textReleaseTime, 4},
                                  {m_ui.fegReleaseLevel, 4}, {m_ui.textFegReleaseLevel, 4}});
    // clang-format on
}

void ElementFilterTypeFEG::widgetShowHide() {
    // Signals that arrive while the controls are being bound change nothing here, so the layout
    // needs another call once binding is over.
    if (isBinding()) return;
    const CEditorUpdateGuard atOnce(*this);
    using enum FilterResponse::EFilterType;
    // The popup is hidden for a drum voice, so its value is left unread and Lpf24D stands in.
    const int type = drumVoice ? Lpf24D : m_ui.filterType->value();
    // A number outside this range counts as unknown, and then an element is offered both the
    // high-pass controls and the distance.
    const bool isKnown = type >= Lpf24D && type <= Thru;
    const bool filters = type != Thru;
    const bool hasHpf = drumVoice || !isKnown || type == Lpf12 || type == Lpf6;
    const bool hasTwoCutoffs = !isKnown || (type >= DualLPF && type <= Lpf12_Bpf6);

    m_ui.resonanseWidth->setText(type == Bpfw ? "WIDTH" : "RESONANCE");
    m_ui.filterGraph->setType(type);
    m_ui.filterType->setVisible(!drumVoice);
    setAllVisible({m_ui.filterCutoff, m_ui.textCutoffFrequency, m_ui.filterCutoffVeloSense,
                   m_ui.textFilterCutoffVelocitySensitivity},
                  filters);
    setAllVisible({m_ui.filterDistance, m_ui.textFilterDistance}, hasTwoCutoffs && !drumVoice);
    // Lpf6 has a cutoff here but no resonance: that control and its label stay hidden while the
    // cutoff and high-pass ones show.
    setAllVisible({m_ui.resonanseWidth, m_ui.filterResonance, m_ui.textFilterResonance},
                  filters && type != Lpf6);
    setAllVisible({m_ui.filterResonanceVeloSensitivity, m_ui.textFilterResonanceVeloSensitivity},
                  filters && !drumVoice);
    setAllVisible({m_ui.filterGain, m_ui.textFilterGain}, !drumVoice);
    setAllVisible({m_ui.hpfCutoffFrequency, m_ui.textHpfCutoff}, hasHpf);
    setAllVisible({m_ui.cutoffkeyFollowGraph, m_ui.textCutoffKeyFollowSensitivity, m_ui.cutoffKeyFollowSens},
                  filters && !drumVoice);
    setAllVisible({m_ui.hpfkeyFollowGraph, m_ui.hpfkeyFollow, m_ui.textHpfCutoffKeyFollowSensitivity},
                  hasHpf && !drumVoice);
    m_ui.FEGFrame->setVisible(!drumVoice);
    m_ui.showPage();
}
