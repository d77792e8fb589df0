/*
 * Runs the screen for the wave, pitch and output of an element or a drum key. Besides its own
 * controls it follows parameters of the voice and of the part, because the part's output and
 * insertion switch help decide whether the sends are shown. The output and tempo controls and the
 * part's notifiers lead to widgetShowHide(), which sets visibility and ends in showWave(); the
 * wave notifiers call showWave() alone. That method looks the wave up and writes its labels and
 * the text for the information panel, which the destructor takes back.
 */
#include "addons/maineditor/element/elementoscillatorpitch.h"

#include "addons/maineditor/element/wave.h"
#include "addons/maineditor/screenhost.h"
#include "addons/maineditor/services.h"
#include "addons/maineditor/spotlight.h"
#include "widgets/cenvelopeedit.h"
#include "widgets/cexpress.h"
#include "widgets/cfader.h"
#include "widgets/cfollow.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpixmapslider.h"
#include "widgets/cpopupdial.h"
#include "widgets/cradiobutton.h"
#include "widgets/ctextslider.h"
#include "widgets/ctwinslider.h"
#include "widgets/cvpopup.h"

namespace {

constexpr int toEffects = 0, byKey = 4; // outputs of a part

// Twelve keys make an octave, counted from 0: key 61 gives 61 % 12 = 1 and 61 / 12 = 5, so "C#5".
// The key must not be negative, as the remainder indexes the table.
QString keyName(int key) {
    constexpr const char* names[] = {"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
    return names[key % 12] + QString::number(key / 12);
}

} // namespace

ElementOscillatorPitch::ElementOscillatorPitch(ScreenHost* host) : CElementEditor(host) {
    m_kept = false;
    m_ui.setupUi(this);
    connect(m_ui.pitchCenterKey, &CFader::changePos, m_ui.pitchFollowGraph, &CFollow::centerNotePos);
    connect(m_ui.pitchKeyFollowSens, &CFader::changePos, m_ui.pitchFollowGraph, &CFollow::sensitivityParam);
    connect(m_ui.timeCenterKey, &CFader::changePos, m_ui.timeFollowGraph, &CFollow::centerNotePos);
    connect(m_ui.timeKeyFollowSens, &CFader::changePos, m_ui.timeFollowGraph, &CFollow::sensitivityParam);
    connect(m_ui.tempoSyncButton, &QAbstractButton::toggled, this, &ElementOscillatorPitch::widgetShowHide);
    connect(m_ui.outputSelect, qOverload<int>(&CVPopup::valueChanged), this,
            &ElementOscillatorPitch::widgetShowHide);
    connect(m_ui.btnElementOutThru, &QAbstractButton::toggled, this, &ElementOscillatorPitch::widgetShowHide);
    // The element is read at the click, not now, so the library opens for the one the screen then
    // has.
    connect(m_ui.labelWaveLibrary, &CLabelDisplay::clicked, this,
            [this] { this->host->waveLibrary(element); });
    // clang-format off
    new Spotlight(m_ui.pitchEG, {{m_ui.pegHoldTime, 0},         {m_ui.textHoldTime, 0},
                                 {m_ui.pegHoldLevel, 0},        {m_ui.textPegHoldLevel, 0},
                                 {m_ui.pegAttackTime, 1},       {m_ui.textAttackTime, 1},
                                 {m_ui.pegAttackLevel, 1},      {m_ui.textPegAttackLevel, 1},
                                 {m_ui.pegDecay1Time, 2},       {m_ui.textDecay1Time, 2},
                                 {m_ui.pegDecay1Level, 2},      {m_ui.textPegDecay1Level, 2},
                                 {m_ui.pegDecay2Time, 3},       {m_ui.textDecay2Time, 3},
                                 {m_ui.pegDecay2Level, 3},      {m_ui.textPegDecay2Level, 3},
                                 {m_ui.pegReleaseTime, 4},      {m_ui.textReleaseTime, 4},
                                 {m_ui.pegReleaseLevel, 4},     {m_ui.textPegReleaseLevel, 4}});
    // clang-format on

    const auto showHide = [this] { widgetShowHide(); };
    // showWave() has no check for binding of its own, unlike widgetShowHide(), so it is made here.
    const auto wave = [this] {
        if (!isBinding()) showWave();
    };
    m_waveBank = follow(*this, "FCkVoiceElementParam8/kWaveSelect", wave);
    m_waveNumber = follow(*this, "FCkVoiceElementParam16/kWaveNumber", wave);
    m_partOutput = follow(*this, "FEkMultiPartParam8/kOutputSelect", showHide);
    m_partInsertion = follow(*this, "FEkMultiPartParam8/kInsertionSwitch", showHide);
    // Only the callback matters here, so the notifier isn't kept, while the four above are read
    // again later.
    follow(*this, "FCkVoiceElementParam8/kElementAssign",
           [this](int on) { lightOutputs(*m_ui.elementOutBtnGroup, on != 0); });
}

ElementOscillatorPitch::~ElementOscillatorPitch() {
    // The label is still alive here, as child widgets are deleted later by the base class.
    // Removing the text now also resets the panel if it is showing this label.
    host->information().removeText(m_ui.labelWaveLibrary);
}

// A drum key has sends of its own while it goes past the insertion effects, if the part leaves them to it.
void ElementOscillatorPitch::widgetShowHide() {
    if (isBinding()) return;
    const CEditorUpdateGuard atOnce(*this);
    const int partOutput = m_partOutput->value();
    // In voice mode the part's switch isn't asked and insertion counts as present, so only the
    // key's own button can take it past the effects.
    const bool hasInsertion = voiceMode || m_partInsertion->value() != 0;
    const bool isPast = drumVoice && (m_ui.btnElementOutThru->isChecked() || !hasInsertion);
    const bool byItself = voiceMode || partOutput == byKey;
    // With a part output of 4 the key's own output decides, and 0 there allows the sends; with a
    // part output of 0 they are allowed whatever the key has chosen. In voice mode the key's own
    // output decides. Either way isPast must hold too.
    const bool sends = byItself ? m_ui.outputSelect->value() == toEffects : partOutput == toEffects;
    const bool byTempo = m_ui.tempoSyncButton->isChecked();

    m_ui.showIn(drumVoice);
    setAllVisible({m_ui.keyOnDelay, m_ui.textKeyonDelay}, !drumVoice && !byTempo);
    setAllVisible({m_ui.tempoPopup, m_ui.pixmapTempo}, !drumVoice && byTempo);
    setAllVisible({m_ui.dialChorusSend, m_ui.textChorusSend, m_ui.dialReverbSend, m_ui.textReverbSend},
                  isPast && sends);
    m_ui.outputSelect->setVisible(isPast && byItself);
    m_ui.showPage(drumVoice);
    showWave();
}

void ElementOscillatorPitch::showWave() {
    if (!memAPI) return;
    const Wave wave(*memAPI, m_waveBank->getValue(), m_waveNumber->getValue());
    m_ui.labelWaveBank->setText(wave.bank);
    m_ui.labelCategory->setText(wave.category);
    m_ui.labelWaveNumber->setText(wave.number);
    m_ui.labelWaveName->setText(wave.name);
    const QString place = voiceMode ? QString() : QStringLiteral("Part%1 - ").arg(part + 1);
    const QString source =
        drumVoice ? "Drum Key " + keyName(element) : QStringLiteral("Element%1").arg(element + 1);
    host->information().setText(m_ui.labelWaveLibrary, wave.information(place + source));
}

void ElementOscillatorPitch::setLibraryMark(bool open, int) {
    m_ui.openWaveLibrary->setVisible(open);
}

// What the screen follows of the part isn't the element's.
QStringList ElementOscillatorPitch::copyExcludeList() {
    return {"FEkMultiPartParam8/kOutputSelect", "FEkMultiPartParam8/kInsertionSwitch"};
}

QStringList ElementOscillatorPitch::pasteExcludeList() {
    return {"FCkVoiceElementParam8/kOutputSelect"};
}
