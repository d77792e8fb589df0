/*
 * Builds the screen for an element's LFO and equaliser, feeding its graphs from the controls and
 * hiding those the equaliser type doesn't use. A change of type first reaches the curve and then
 * widgetShowHide(), which sets the curve's range and the visible bands. For a drum voice the LFO
 * part is hidden and the equaliser stays.
 */
#include "addons/maineditor/element/elementlfoeq.h"

#include "addons/maineditor/services.h"
#include "addons/maineditor/spotlight.h"
#include "widgets/c2bandeqcurve.h"
#include "widgets/ccommonlfo.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"
#include "widgets/cradiobutton.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

ElementLFOEQ::ElementLFOEQ(ScreenHost* host) : CElementEditor(host) {
    m_kept = false;
    m_ui.setupUi(this);
    constexpr auto listChanged = qOverload<int>(&CVPopup::valueChanged);
    // Qt runs slots in the order they were connected, so the curve gets its new type before
    // widgetShowHide() sets its range.
    connect(m_ui.eqType, listChanged, m_ui.band2Equalizer, &C2BandEqCurve::setTypeParameter);
    connect(m_ui.eqType, listChanged, this, &ElementLFOEQ::widgetShowHide);
    for (const CRadioButton* wave : {m_ui.lfoButton1, m_ui.lfoButton2, m_ui.lfoButton3})
        connect(wave, &CRadioButton::valueChanged, m_ui.lfoGraph, &CCommonLFO::changeWave);
    connect(m_ui.lfoSpeed, &CDial::memoryAPIValueChange, m_ui.lfoGraph, &CCommonLFO::changeInterval);
    new Spotlight(m_ui.lfoGraph,
                  {{m_ui.lfoDelay, 0}, {m_ui.textLfoDelay, 0}, {m_ui.lfoFadein, 1}, {m_ui.textFadein, 1}});
    lightBands(*m_ui.band2Equalizer, {{m_ui.lowFreq, 0},
                                      {m_ui.textLowFreq, 0},
                                      {m_ui.lowGain, 0},
                                      {m_ui.textLowGain, 0},
                                      {m_ui.resonance, 0},
                                      {m_ui.textResonance, 0},
                                      {m_ui.highFreq, 1},
                                      {m_ui.textHighFreq, 1},
                                      {m_ui.highGain, 1},
                                      {m_ui.textHighGain, 1}});
}

void ElementLFOEQ::widgetShowHide() {
    if (isBinding()) return;
    const CEditorUpdateGuard atOnce(*this);
    enum { shelves, peak }; // of the equaliser's types, those with bands
    const int type = m_ui.eqType->value();
    // Only these two types set a range; with another type no new one is given to the curve.
    if (type == shelves) m_ui.band2Equalizer->setCustomMinMax(true, 46, 182);
    if (type == peak) m_ui.band2Equalizer->setCustomMinMax(true, 83, 251);
    m_ui.LFOFrame->setVisible(!drumVoice);
    // Type 0 shows the low and the high controls, type 1 the low ones and the resonance, and type
    // 2 or above none of the three groups.
    setAllVisible({m_ui.lowFreq, m_ui.textLowFreq, m_ui.lowGain, m_ui.textLowGain},
                  type == shelves || type == peak);
    setAllVisible({m_ui.resonance, m_ui.textResonance}, type == peak);
    setAllVisible({m_ui.highFreq, m_ui.textHighFreq, m_ui.highGain, m_ui.textHighGain}, type == shelves);
    m_ui.showPage();
}
