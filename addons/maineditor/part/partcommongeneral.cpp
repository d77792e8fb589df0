/*
 * Shows the general settings of a part and its voice: velocity sense, output, equaliser,
 * portamento, envelope offsets and tuning. Signals from the sliders go straight to the velocity
 * graph. The tuning is followed by two notifiers, one for its number and one for the name of a
 * user tuning, and both end in showMicroTuning. That method goes on to widgetShowHide, because the
 * tuning decides about the root; the mode, the drum voice and the output decide about the rest.
 */
#include "addons/maineditor/part/partcommongeneral.h"

#include "addons/maineditor/screenhost.h"
#include "addons/maineditor/services.h"
#include "addons/maineditor/spotlight.h"
#include "console/zentraimemapi.h"
#include "widgets/c3bandeqcurve.h"
#include "widgets/cfader.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpopupdial.h"
#include "widgets/ctextslider.h"
#include "widgets/cvelocitysense.h"
#include "widgets/cvpopup.h"

#include <algorithm>
#include <array>

namespace {

constexpr int firstUserTuning = 13; // below stand the tunings that every instrument has

// Those that are built on a key.
constexpr std::array tuningsWithRoot = {1, 2, 3, 4, 5, 10, 11, 12};

} // namespace

PartCommonGeneral::PartCommonGeneral(ScreenHost* host) : CPartEditor(host) {
    m_kept = false;
    m_ui.setupUi(this);
    // The graph hears of the offset twice: by changePos for its line and by valueChanged for the
    // value.
    connect(m_ui.senseOffsetSlider, &CFader::changePos, m_ui.velocitySenseGraph,
            &CVelocitySense::offsetDrawLinePos);
    connect(m_ui.senseOffsetSlider, &CFader::valueChanged, m_ui.velocitySenseGraph,
            &CVelocitySense::offsetValue);
    connect(m_ui.senseDepthSlider, &CFader::valueChanged, m_ui.velocitySenseGraph,
            &CVelocitySense::depthValue);
    // The output decides whether the sends and the dry level are shown.
    connect(m_ui.outputSelect, qOverload<int>(&CVPopup::valueChanged), this,
            &PartCommonGeneral::widgetShowHide);
    // The numbers are the bands of the curve: 0 low, 1 middle, 2 high. A dial and its text field
    // must carry the same one.
    lightBands(*m_ui.c3BandEqCurve, {{m_ui.dialLowFreq, 0},
                                     {m_ui.textLowFreq, 0},
                                     {m_ui.dialLowGain, 0},
                                     {m_ui.textLowGain, 0},
                                     {m_ui.dialMidFreq, 1},
                                     {m_ui.textMidFreq, 1},
                                     {m_ui.dialMidGain, 1},
                                     {m_ui.textMidGain, 1},
                                     {m_ui.dialMidQ, 1},
                                     {m_ui.textMidQ, 1},
                                     {m_ui.dialHighFreq, 2},
                                     {m_ui.textHighFreq, 2},
                                     {m_ui.dialHighGain, 2},
                                     {m_ui.textHighGain, 2}});
    // Both notifiers call the same method without a value, so it reads the current tuning itself
    // each time.
    m_tuning = follow(*this, "FEkVoiceCommonParam8/kMicroTuningScale", [this] { showMicroTuning(); });
    m_userTuningName = follow(*this, "FDkSystemMicroTuning/kName", [this] { showMicroTuning(); });
    m_userTuningName->setAlwaysUpdate(true); // a name has no number
}

PartCommonGeneral::~PartCommonGeneral() {
    // showMicroTuning puts a text there under this label, which is about to go.
    host->information().removeText(m_ui.labelMicroTuningName);
}

void PartCommonGeneral::setMemAPI(ZentraIMemAPI* api) {
    CPartEditor::setMemAPI(api);
    nameTunings();
}

// In the list they only have numbers; their names stand beside it.
void PartCommonGeneral::nameTunings() {
    QStringList names;
    // The place in the list is the number of the tuning, so the order matters: 0 to 12 become Pre1
    // to Pre13, and 13, the first user tuning, becomes User1. The last is 20, User8.
    for (int tuning = 0; tuning < firstUserTuning; ++tuning) names << QStringLiteral("Pre%1").arg(tuning + 1);
    for (int tuning = 0; tuning < 8; ++tuning) names << QStringLiteral("User%1").arg(tuning + 1);
    m_ui.microTuning->setLabels(names.join(';'));
}

void PartCommonGeneral::showMicroTuning() {
    if (!memAPI) return;
    const int tuning = m_tuning->getValue();
    QString name = m_tuning->valueText(tuning);
    // Negative for a preset: tuning 4 gives -9, and the name from the tuning's own list stays.
    if (const int userTuning = tuning - firstUserTuning; userTuning >= 0) {
        // To bind it tells of a change again.
        if (std::exchange(m_userTuning, userTuning) != userTuning)
            return void(memAPI->assignProxyElement(m_userTuningName, userTuning));
        name = m_userTuningName->valueText(0);
    }
    m_ui.labelMicroTuningName->setText(name);
    host->information().setText(m_ui.labelMicroTuningName, "Micro Tuning Name\n  " + name);
    // The root may have to appear or go with the new tuning.
    widgetShowHide();
}

void PartCommonGeneral::widgetShowHide() {
    if (isBinding()) return;
    const CEditorUpdateGuard atOnce(*this);
    constexpr int toEffects = 0, byKey = 4; // a drum voice's keys decide
    const int output = m_ui.outputSelect->value();
    // Voice mode always has the sends. In a multi, output 0 or 4 shows them and 2, for example,
    // hides them.
    const bool sends = voiceMode || output == toEffects || output == byKey;
    m_ui.showIn(voiceMode);
    // None of these is shown for a drum voice, whatever the mode.
    setAllVisible({m_ui.partMode,
                   m_ui.keyAssign,
                   m_ui.microTuning,
                   m_ui.labelMicroTuningName,
                   m_ui.portamentSwitch,
                   m_ui.portamentMode,
                   m_ui.portamentoTime,
                   m_ui.textPortamentoTime,
                   m_ui.portamentTimeMode,
                   m_ui.portamentTimeSlopeDial,
                   m_ui.portamentTimeSlopeText,
                   m_ui.aegSustainLevel,
                   m_ui.textAegSustainLevel,
                   m_ui.aegRelease,
                   m_ui.textAegRelease,
                   m_ui.filterAttackTime,
                   m_ui.textFilterAttackTime,
                   m_ui.filterDecay,
                   m_ui.textFilterDecay,
                   m_ui.filterRelease,
                   m_ui.textFilterRelease,
                   m_ui.filterDepth,
                   m_ui.textFilterDepth},
                  !drumVoice);
    // Needs a multi and a voice that is no drum voice.
    setAllVisible({m_ui.filterSustainLevel, m_ui.textFilterSustainLevel}, !drumVoice && !voiceMode);
    // Hidden only where both hold: a drum voice in a multi keeps its note shift, and so does any
    // other voice in voice mode.
    setAllVisible({m_ui.noteShift, m_ui.textNoteShift}, !(drumVoice && voiceMode));
    // Follows the sends, but belongs to the multi alone.
    setAllVisible({m_ui.dryLevel, m_ui.textDryLevel}, sends && !voiceMode);
    setAllVisible({m_ui.choSend, m_ui.textChoSend, m_ui.revSend, m_ui.textRevSend}, sends);
    // Tuning 1 has a root, 0 and 6 have none, nor has any user tuning, as the list ends at 12.
    const bool hasRoot = std::ranges::count(tuningsWithRoot, m_tuning ? m_tuning->value() : 0) != 0;
    m_ui.microTuningRoot->setVisible(hasRoot && !drumVoice);
    m_ui.showPage(voiceMode);
}

// The screen follows the name of a tuning, which belongs to all parts.
QStringList PartCommonGeneral::copyExcludeList() {
    return {"FDkSystemMicroTuning/kName"};
}

// All of these are parameters of the part in a multi, not of the voice.
QStringList PartCommonGeneral::pasteExcludeList() {
    // clang-format off
    return {"FEkMultiPartParam8/kReceiveChannel",      "FEkMultiPartParam8/kVoiceToArpTypeSwitch",
            "FEkMultiPartParam8/kOutputSelect",        "FEkMultiPartParam8/kVoicePanOnOff",
            "FEkMultiPartParam8/kVelocitySenseDepth",  "FEkMultiPartParam8/kVelocitySenseOffset",
            "FEkMultiPartParam8/kNoteLimitLow",        "FEkMultiPartParam8/kNoteLimitHigh",
            "FEkMultiPartParam8/kVelocityLimitLow",    "FEkMultiPartParam8/kVelocityLimitHigh",
            "FEkMultiPartParam8/kDetune",              "FEkMultiPartParam8/kFegSustainLevel",
            "FEkMultiPartParam8/kDryLevel"};
    // clang-format on
}
