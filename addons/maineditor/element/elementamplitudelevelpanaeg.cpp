/*
 * Ties the controls for an element's level, pan and amplitude envelope to the graphs that picture
 * them. The constructor connects the faders of the key follow to their curves and lets a spotlight
 * mark the envelope's point that belongs to a control. widgetShowHide then fits the screen to the
 * kind of voice, the half damper and whether the part lets its elements pan. The last positions of
 * the sensitivity and of the release's adjustment are kept, because the release's curve needs
 * both.
 */
#include "addons/maineditor/element/elementamplitudelevelpanaeg.h"

#include "addons/maineditor/services.h"
#include "addons/maineditor/spotlight.h"
#include "widgets/cenvelopeedit.h"
#include "widgets/cfader.h"
#include "widgets/cfollow.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpixmapslider.h"
#include "widgets/cpopupdial.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

namespace {

constexpr int adjustsNothing = 38; // where the thumb of the release's adjustment stands in the middle

} // namespace

ElementAmplitudeLevelPanAEG::ElementAmplitudeLevelPanAEG(ScreenHost* host)
    : CElementEditor(host), m_adjustment(adjustsNothing) {
    m_kept = false;
    m_ui.setupUi(this);
    followKeys();
    // The sustain time is visible just while this is on.
    connect(m_ui.halfDamper, &QAbstractButton::toggled, this, &ElementAmplitudeLevelPanAEG::widgetShowHide);
    // The envelope of a drum key begins with its attack.
    const auto light = [this](int handle) {
        // For a drum voice the attack's handle 1 becomes 0 and decay 1's handle 2 becomes 1, as
        // its envelope lacks the initial point. A negative handle passes unchanged. drumVoice is
        // read at each call, so a change of voice needs no new connection.
        m_ui.voiceAmplitude->setSpotlight(drumVoice && handle >= 0 ? handle - 1 : handle);
    };
    // clang-format off
    new Spotlight(this,
                  {{m_ui.aegInitLevel, 0},   {m_ui.textAegInitLevel, 0},   {m_ui.aegAttackTime, 1},
                   {m_ui.textAttackTime, 1}, {m_ui.aegAttackLevel, 1},     {m_ui.textAegAttackLevel, 1},
                   {m_ui.aegDecay1Time, 2},  {m_ui.textDecay1Time, 2},     {m_ui.aegDecay1Level, 2},
                   {m_ui.textAegDecay1Level, 2}, {m_ui.aegDecay2Time, 3},  {m_ui.textDecay2Time, 3},
                   {m_ui.aegDecay2Level, 3}, {m_ui.textAegDecay2Level, 3}, {m_ui.aegReleaseTime, 4},
                   {m_ui.textReleaseTime, 4}, {m_ui.aegSustainTime, 5},    {m_ui.textAegSustainTime, 5}},
                  light);
    // clang-format on
    m_partPan = follow(*this, "FEkMultiPartParam8/kVoicePanOnOff", [this] { widgetShowHide(); });
}

// The release follows the keys like the other times, but for its adjustment.
void ElementAmplitudeLevelPanAEG::followKeys() {
    connect(m_ui.levelKeyFollowSens, &CFader::changePos, m_ui.levelkeyFollowGraph,
            &CFollow::sensitivityParam);
    // Both time curves share the centre key, so this fader moves the two.
    connect(m_ui.timeCenterKey, &CFader::changePos, m_ui.timeKeyFollowGraph, &CFollow::centerNotePos);
    connect(m_ui.timeCenterKey, &CFader::changePos, m_ui.timeKeyFollowGraph2, &CFollow::centerNotePos);
    const auto showRelease = [this] {
        // The adjustment shifts the sensitivity by its distance from the middle: with the
        // sensitivity at 50, an adjustment of 38 leaves 50, 48 gives 60 and 30 gives 42. All of
        // these are thumb positions, not parameter values.
        m_ui.timeKeyFollowGraph2->sensitivityParam(m_sensitivity + m_adjustment - adjustsNothing);
    };
    // The sensitivity moves both curves, so its position is stored before the release is computed
    // from it.
    connect(m_ui.timeKeyFollowSens, &CFader::changePos, this, [=, this](int position) {
        m_sensitivity = position;
        m_ui.timeKeyFollowGraph->sensitivityParam(position);
        showRelease();
    });
    // Moves the release's curve alone; the other times don't depend on the adjustment.
    connect(m_ui.timeKeyFollowReleaseAdj, &CFader::changePos, this, [=, this](int position) {
        m_adjustment = position;
        showRelease();
    });
}

void ElementAmplitudeLevelPanAEG::widgetShowHide() {
    // While the controls are being bound, their values may still belong to different elements or
    // parts.
    if (isBinding()) return;
    const CEditorUpdateGuard atOnce(*this);
    // A single voice can pan in any case; in the multi the part's switch decides.
    const bool pans = voiceMode || m_partPan->value() != 0;
    // clang-format off
    setAllVisible({m_ui.ampVelocityCurve, m_ui.pixmapAmpCurve, m_ui.textAmpVelocityCurve, m_ui.ampOffset,
                   m_ui.textAmpOffset, m_ui.levelkeyFollowGraph, m_ui.levelKeyFollowSens,
                   m_ui.textLevelKeyFollowSensitivity, m_ui.filterEG, m_ui.pitchEG, m_ui.aegReleaseTime,
                   m_ui.textReleaseTime, m_ui.aegInitLevel, m_ui.textAegInitLevel, m_ui.aegAttackLevel,
                   m_ui.textAegAttackLevel, m_ui.aegDecay2Level, m_ui.textAegDecay2Level, m_ui.halfDamper,
                   m_ui.aegTimeVeloSense, m_ui.textAegTimeVeloSense, m_ui.aegTimeVelocitySegment,
                   m_ui.timeKeyFollowGraph, m_ui.timeKeyFollowGraph2, m_ui.timeCenterKey,
                   m_ui.timeKeyFollowSens, m_ui.timeKeyFollowReleaseAdj, m_ui.textTimeKeyFollowCenterNote,
                   m_ui.textTimeKeyFollowSensitivity, m_ui.textTimeKeyFollowReleaseAdjustment},
                  !drumVoice);
    // clang-format on
    setAllVisible({m_ui.ampPan, m_ui.textAmpPan, m_ui.ampAlternatePan, m_ui.textAmpAlternatePan,
                   m_ui.ampRandomPan, m_ui.textAmpRandomPan},
                  pans);
    // This needs both conditions, so it has to come apart from the other pan controls, which drum
    // voices keep.
    setAllVisible({m_ui.ampScallingPan, m_ui.textAmpScallingPan}, pans && !drumVoice);
    // The button keeps its state while it is hidden for a drum voice, so the kind of voice has to
    // be tested here as well.
    setAllVisible({m_ui.aegSustainTime, m_ui.textAegSustainTime}, m_ui.halfDamper->isChecked() && !drumVoice);
    // The type must fit the spotlight, which counts the handles one lower for drum voices.
    m_ui.voiceAmplitude->setEnvelopeType(drumVoice ? CEnvelopeEdit::drumAmplitude : CEnvelopeEdit::amplitude);
    m_ui.showPage();
}

// The screen follows whether the part lets its elements pan.
QStringList ElementAmplitudeLevelPanAEG::copyExcludeList() {
    return {"FEkMultiPartParam8/kVoicePanOnOff"};
}
