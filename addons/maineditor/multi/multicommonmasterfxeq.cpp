/*
 * Combines a master effect page with a five-band equaliser in one editor. The constructor builds
 * the form, embeds the effect page and ties the equaliser's controls to their bands. setMemAPI
 * then passes the API to both the editor and the page, and a change of shape in the outer bands
 * shows or hides their Q controls.
 */
#include "addons/maineditor/multi/multicommonmasterfxeq.h"

#include "addons/maineditor/effect/effectparam.h"
#include "addons/maineditor/services.h"
#include "addons/maineditor/spotlight.h"
#include "widgets/cmastereqcurve.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"
#include "widgets/cradiobutton.h"
#include "widgets/ctextslider.h"

MultiCommonMasterFXEQ::MultiCommonMasterFXEQ(ScreenHost* host) : CEditor(host) {
    m_kept = false;
    m_ui.setupUi(this);
    // The page sits on a widget of the form, so setupUi has to run before this.
    m_page = new EffectParam(EffectParam::master, m_ui.masterFXBackground);
    for (CRadioButton* shape : {m_ui.lowShape1, m_ui.highShape1, m_ui.lowShape2, m_ui.highShape2})
        connect(shape, &QAbstractButton::toggled, this, &MultiCommonMasterFXEQ::widgetShowHide);
    // Bands count from 0 for low to 4 for high. A control and its text field carry the same
    // number, so that either one stands for the band.
    lightBands(*m_ui.masterEq, {
                                   {m_ui.lowFreq, 0},     {m_ui.textLowFreq, 0},
                                   {m_ui.lowGain, 0},     {m_ui.textLowGain, 0},
                                   {m_ui.lowQ, 0},        {m_ui.textLowQ, 0},
                                   {m_ui.lowMidFreq, 1},  {m_ui.textLowMidFreq, 1},
                                   {m_ui.lowMidGain, 1},  {m_ui.textLowMidGain, 1},
                                   {m_ui.lowMidQ, 1},     {m_ui.textLowMidQ, 1},
                                   {m_ui.midFreq, 2},     {m_ui.textMidFreq, 2},
                                   {m_ui.midGain, 2},     {m_ui.textMidGain, 2},
                                   {m_ui.midQ, 2},        {m_ui.textMidQ, 2},
                                   {m_ui.highMidFreq, 3}, {m_ui.textHighMidFreq, 3},
                                   {m_ui.highMidGain, 3}, {m_ui.textHighMidGain, 3},
                                   {m_ui.highMidQ, 3},    {m_ui.textHighMidQ, 3},
                                   {m_ui.highFreq, 4},    {m_ui.textHighFreq, 4},
                                   {m_ui.highGain, 4},    {m_ui.textHighGain, 4},
                                   {m_ui.highQ, 4},       {m_ui.textHighQ, 4},
                               });
}

void MultiCommonMasterFXEQ::setMemAPI(ZentraIMemAPI* api) {
    CEditor::setMemAPI(api);
    m_page->setMemAPI(api);
}

// A shelf has no Q.
void MultiCommonMasterFXEQ::widgetShowHide() {
    // The guard lives to the end of the function and so spans both visibility changes and
    // showPage.
    const CEditorUpdateGuard atOnce(*this);
    // The first shape is the one with a Q. The three middle bands have no shape buttons and are
    // not touched here.
    setAllVisible({m_ui.lowQ, m_ui.textLowQ}, m_ui.lowShape1->isChecked());
    setAllVisible({m_ui.highQ, m_ui.textHighQ}, m_ui.highShape1->isChecked());
    m_ui.showPage();
}
