/*
 * Shows the common LFO of a part's voice, with a graph of the wave and sliders for the steps of a
 * user wave. Most controls send their changes straight to the graph by the connections made in
 * connectGraph, and the template buttons draw into the sliders. widgetShowHide decides which
 * steps, element switches and speed controls are visible, and hands the graph the speed that
 * counts. setPart passes on the step count by itself after the base class has changed the part.
 * Changes of the insertion types only have the destination lists shown again.
 */
#include "addons/maineditor/part/partcommonlfo.h"

#include "addons/maineditor/screenhost.h"
#include "addons/maineditor/services.h"
#include "addons/maineditor/spotlight.h"
#include "console/zentraimemapi.h"
#include "widgets/ccommonlfo.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cpluralsliders.h"
#include "widgets/cpopupdial.h"
#include "widgets/cradiobutton.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

#include <QFrame>

namespace {

constexpr int firstOfElements = 64; // among the destinations

// The signal is overloaded, so the version with a number has to be picked for connect. One
// constant serves all lists here.
constexpr auto listChanged = qOverload<int>(&CVPopup::valueChanged);

} // namespace

PartCommonLFO::PartCommonLFO(ScreenHost* host) : CPartEditor(host) {
    m_kept = false;
    m_ui.setupUi(this);
    // The order is that of the steps: widgetShowHide takes the index as the step's number, counted
    // from 0.
    m_steps = {m_ui.textUserLFO1,  m_ui.textUserLFO2,  m_ui.textUserLFO3,  m_ui.textUserLFO4,
               m_ui.textUserLFO5,  m_ui.textUserLFO6,  m_ui.textUserLFO7,  m_ui.textUserLFO8,
               m_ui.textUserLFO9,  m_ui.textUserLFO10, m_ui.textUserLFO11, m_ui.textUserLFO12,
               m_ui.textUserLFO13, m_ui.textUserLFO14, m_ui.textUserLFO15, m_ui.textUserLFO16};
    connectGraph();
    connectTemplates();
    connect(m_ui.lfoSync, &QAbstractButton::toggled, this, &PartCommonLFO::widgetShowHide);
    // The step count decides how many text fields are seen, and each destination whether its
    // element switches are.
    for (const CVPopup* list :
         {m_ui.lfoTotalStep, m_ui.lfoBox1Destination, m_ui.lfoBox2Destination, m_ui.lfoBox3Destination})
        connect(list, listChanged, this, &PartCommonLFO::widgetShowHide);
    // The numbers are the stages of the graph in their order in time: 0 delay, 1 fade in, 2 hold,
    // 3 fade out. A control and its text field share one.
    new Spotlight(m_ui.lfoGraph, {{m_ui.lfoDelay, 0},
                                  {m_ui.textDelay, 0},
                                  {m_ui.lfoFadein, 1},
                                  {m_ui.textFadein, 1},
                                  {m_ui.lfoHold, 2},
                                  {m_ui.textHold, 2},
                                  {m_ui.lfoFadeout, 3},
                                  {m_ui.textFadeout, 3}});
    for (const QString& type : insertionTypes()) follow(*this, type, [this] { nameDestinations(); });
}

PartCommonLFO::~PartCommonLFO() {
    // The host keeps a text under each template button. The buttons are found by type within this
    // frame, and must still exist when their texts are withdrawn.
    for (COnOffButton* button : m_ui.partCommonLFODrum->findChildren<COnOffButton*>())
        host->information().removeText(button);
}

// The graph shows the wave as its controls have it.
void PartCommonLFO::connectGraph() {
    CCommonLFO* graph = m_ui.lfoGraph;
    CPluralSliders* steps = m_ui.userLfo;
    for (const CRadioButton* wave : m_ui.radioGroup->findChildren<CRadioButton*>())
        connect(wave, &CRadioButton::valueChanged, graph, &CCommonLFO::changeWave);
    connect(m_ui.lfoPhase, &CDial::memoryAPIValueChange, graph, &CCommonLFO::changePhase);
    connect(m_ui.lfoSpeed, &CDial::memoryAPIValueChange, graph, &CCommonLFO::changeInterval);
    connect(m_ui.playMode, listChanged, graph, &CCommonLFO::changePlaymode);
    connect(m_ui.tempoSpeed, listChanged, graph, &CCommonLFO::changeTempoSpeed);

    // The slope goes both ways: from the list to the graph and the sliders, and by the last
    // connection from the sliders back to the list, so that the list agrees when the sliders
    // change it.
    connect(m_ui.lfoSlope, listChanged, graph, &CCommonLFO::userSlope);
    connect(m_ui.lfoSlope, listChanged, steps, &CPluralSliders::sliderSlopeChange);
    // Both draw the steps, so both need the count; setPart passes it to the same two slots.
    connect(m_ui.lfoTotalStep, listChanged, graph, &CCommonLFO::userStep);
    connect(m_ui.lfoTotalStep, listChanged, steps, &CPluralSliders::sliderStepChange);
    connect(steps, &CPluralSliders::sliderValueChanged, graph, &CCommonLFO::userValues);
    connect(steps, &CPluralSliders::slopeChanged, m_ui.lfoSlope, &CVPopup::valueChange);
}

void PartCommonLFO::connectTemplates() {
    // Each row ties a button to the slider method that draws its template and to the name in its
    // information text. The loop below does the rest, so a further template needs only a row.
    const struct {
        COnOffButton* button;
        void (CPluralSliders::*draw)();
        const char* name;
    } templates[] = {{m_ui.templateAll0, &CPluralSliders::sliderDefault, "all 0"},
                     {m_ui.templateAllMinus64, &CPluralSliders::sliderAllMinus64, "all -64"},
                     {m_ui.templateAll63, &CPluralSliders::sliderAll63, "all 63"},
                     {m_ui.templateSawup, &CPluralSliders::sliderSawup, "saw Up"},
                     {m_ui.templateSawdown, &CPluralSliders::sliderSawdown, "saw down"},
                     {m_ui.templateEvenstep, &CPluralSliders::sliderEvenstep, "even step"},
                     {m_ui.templateOddstep, &CPluralSliders::sliderOddstep, "odd step"},
                     {m_ui.templateRandom, &CPluralSliders::sliderRandom, "random"}};
    for (const auto& [button, draw, name] : templates) {
        connect(button, &QAbstractButton::clicked, m_ui.userLfo, draw);
        host->information().setText(button, QString("User LFO Template\n  ") + name);
    }
}

void PartCommonLFO::setPart(int newPart) {
    // The rest relies on the controls having the values of the new part, so the base call comes
    // first.
    CPartEditor::setPart(newPart);
    m_ui.userLfo->valueChange();
    // The list need not report a change when the new part has the same count as the old one, so
    // the graph and the sliders are told directly.
    m_ui.lfoGraph->userStep(m_ui.lfoTotalStep->value());
    m_ui.userLfo->sliderStepChange(m_ui.lfoTotalStep->value());
}

void PartCommonLFO::updateVoiceType() {
    nameDestinations();
    CPartEditor::updateVoiceType();
}

void PartCommonLFO::nameDestinations() {
    // The names in these lists depend on the insertion types, while the chosen values stay as they
    // are.
    for (CVPopup* list : {m_ui.lfoBox1Destination, m_ui.lfoBox2Destination, m_ui.lfoBox3Destination})
        showAgain(*list);
}

void PartCommonLFO::widgetShowHide() {
    if (isBinding()) return;
    const CEditorUpdateGuard atOnce(*this);
    m_ui.partCommonLFODrum->setVisible(!drumVoice);
    // The list's value is not the count itself; getSliderCount turns it into one. For 8 steps the
    // fields 0 to 7 are visible and 8 to 15 hidden.
    const int steps = CPluralSliders::getSliderCount(m_ui.lfoTotalStep->value());
    for (int step = 0; step < int(m_steps.size()); ++step) m_steps[step]->setVisible(step < steps);
    // A destination of 64 or more belongs to the elements and shows their switches; 63 hides them.
    // Each of the three boxes is judged by its own destination.
    m_ui.frameLFO1ElementSwMod->setVisible(m_ui.lfoBox1Destination->value() >= firstOfElements);
    m_ui.frameLFO2ElementSwMod->setVisible(m_ui.lfoBox2Destination->value() >= firstOfElements);
    m_ui.frameLFO3ElementSwMod->setVisible(m_ui.lfoBox3Destination->value() >= firstOfElements);

    // With sync on, the tempo list takes the place of the speed and random speed controls; with it
    // off, they return.
    const bool byTempo = m_ui.lfoSync->isChecked();
    m_ui.tempoSpeed->setVisible(byTempo);
    setAllVisible({m_ui.lfoSpeed, m_ui.textLFOSpeed, m_ui.randomSpeed, m_ui.textRandomSpeed}, !byTempo);
    m_ui.lfoGraph->setTempoSyncState(byTempo);
    // The switch itself carries no speed, and the graph may last have heard from the control that
    // is now hidden. So it gets the value of the one in force.
    if (byTempo)
        m_ui.lfoGraph->changeTempoSpeed(m_ui.tempoSpeed->value());
    else
        m_ui.lfoGraph->changeInterval(m_ui.lfoSpeed->value());
    m_ui.lfoGraph->changeSpeed(byTempo);
    m_ui.showPage();
}

// The constructor follows these only to keep the destination names up to date; they are no
// settings of the LFO.
QStringList PartCommonLFO::copyExcludeList() {
    return insertionTypes(); // followed only
}
