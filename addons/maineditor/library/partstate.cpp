/*
 * Saves what choosing a voice or an arpeggio replaces in a part, and writes it back. The
 * constructor reads everything at once; restore() selects the stored voice, lays the saved data
 * over it and sets the marks last. A voice edited alone is saved with the whole multi and all
 * arpeggios, a part of a multi with its own share. For the latter, editsOf() also tells whether
 * the multi was edited in between.
 */
#include "addons/maineditor/library/partstate.h"

#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/services.h"
#include "console/userswork.h"
#include "console/zentraimemapi.h"

namespace {

constexpr ParameterAddress knobs[] = {kMultiPartParam8::kAssignableKnob1Value,
                                      kMultiPartParam8::kAssignableKnob2Value};

// What is edited of a multi, beside its voices: those have marks.
QByteArray editsOf(ZentraIMemAPI& memAPI) {
    // Used for comparison alone: common data, one byte for each part's edited mark, and the
    // arpeggios, joined into one array.
    QByteArray multi, arpeggio;
    memAPI.getMultiCommonData(multi);
    memAPI.getArpeggioData(arpeggio);
    for (int part = 0; part < ZentraIMemAPI::partCount; ++part)
        multi += static_cast<char>(memAPI.get(kEditFlag::kVoice.at(part)));
    return multi + arpeggio;
}

} // namespace

// A voice edited alone takes all arpeggios, whatever the caller asks for. The initialiser relies
// on m_voiceMode being declared before m_arpeggios.
PartState::PartState(ZentraIMemAPI& memAPI, int part, Arpeggios arpeggios)
    : m_part(part), m_voiceMode(memAPI.isVoiceMode()), m_arpeggios(m_voiceMode ? All : arpeggios),
      m_msb(memAPI.get(kMultiPartVoice::kBankSelectMsb.at(part))),
      m_lsb(memAPI.get(kMultiPartVoice::kBankSelectLsb.at(part))),
      m_program(memAPI.get(kMultiPartVoice::kProgramNumber.at(part))),
      m_edited(memAPI.get(kEditFlag::kVoice.at(part))), m_isPlaced(memAPI.usersWork().isVoicePlaced(part)),
      m_isMultiEdited(memAPI.get(kEditFlag::kMulti)),
      m_isOwn(memAPI.usersWork().isWithin(CSyncManager::Current)) {
    for (int i = 0; i < 2; ++i) m_knobs[i] = memAPI.get(knobs[i].at(part));
    memAPI.getPartVoiceData(m_voice, part);
    memAPI.getPartCompareData(m_comparedVoice, part);
    if (m_arpeggios == All)
        memAPI.getArpeggioData(m_arpeggio);
    else
        memAPI.getPartArpeggioData(m_arpeggio, part);
    if (m_voiceMode) {
        memAPI.getMultiCommonData(m_multi);
        memAPI.getVoiceModeCompareMultiData(m_comparedMulti);
        memAPI.getVoiceModeCompareArpeggioData(m_comparedArpeggio);
    } else {
        memAPI.getPartVoiceOffsets(m_offsets, part);
        m_edits = editsOf(memAPI);
    }
}

bool PartState::selectVoice(ZentraIMemAPI& memAPI) const {
    return memAPI.sendPartVoiceSelect(m_part, m_msb, m_lsb, m_program, true, false) == S_OK;
}

QByteArray PartState::storedVoice(ZentraIMemAPI& memAPI) const {
    // Stays empty if the bank can't be resolved. store() compares two such results, and two empty
    // ones count as no change.
    QByteArray voice;
    int bank;
    if (memAPI.bankIndexFromBankSelect(m_msb, m_lsb, bank) == S_OK)
        memAPI.getContentData(voice, bank, m_program);
    return voice;
}

void PartState::restore(MainEditorIEditorExtensions& mainWindow) const {
    ZentraIMemAPI& memAPI = *mainWindow.memAPI();
    if (memAPI.isVoiceMode() != m_voiceMode) return; // what it knows belongs to the other mode
    const CBulkEditGuard sendsAll(mainWindow, false);
    const SuspendedUpdates quiet(memAPI);
    // It has to precede the data below, since selecting a voice replaces what the part holds.
    selectVoice(memAPI); // here too, should the instrument not have answered
    memAPI.setPartCompareData(m_comparedVoice, m_part);
    if (m_voiceMode) {
        memAPI.setVoiceModeCompareArpeggioData(m_comparedArpeggio);
        memAPI.setVoiceModeCompareMultiData(m_comparedMulti);
    }
    memAPI.setPartVoiceData(m_voice, m_part);
    if (m_arpeggios == All)
        memAPI.setArpeggioData(m_arpeggio);
    else
        memAPI.setPartArpeggioData(m_arpeggio, m_part);
    if (m_voiceMode)
        memAPI.setMultiCommonData(m_multi);
    else
        memAPI.setPartVoiceOffsets(m_offsets, m_part);
    // After the voice data, which still contains the old name.
    if (constexpr auto name = kVoiceCommon::kName; !m_newName.isNull())
        memAPI.MAPI_setStringParam(name.block, name.param, static_cast<std::int16_t>(m_part), m_newName);
    for (int i = 0; i < 2; ++i) memAPI.restoreKnob(knobs[i].at(m_part), m_knobs[i]);
    // This must come after the writes above and before editsOf() below, which includes this mark:
    // with 0 saved and 1 left standing, the multi would seem edited.
    memAPI.set(kEditFlag::kVoice.at(m_part), m_edited);
    if (!m_isPlaced) memAPI.usersWork().voiceStrays(m_part);
    // What else was edited meanwhile, at the instrument, say, stays the user's own.
    if (m_voiceMode || editsOf(memAPI) != m_edits) return;
    if (!m_isMultiEdited) memAPI.set(kEditFlag::kMulti, 0);
    if (!m_isOwn) memAPI.usersWork().chosen(UsersWork::Multi);
}
