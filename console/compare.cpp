// What edited programs are compared with, and the way from a multi to a single voice and back.

#include "console/cmidireceive.h"
#include "console/comparebuffers.h"
#include "console/userswork.h"
#include "console/waitcursor.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int allParts = EditedProgram::allParts;

// As a baseline, no voice is an edited one.
EditedProgram unedited(EditedProgram program) {
    std::ranges::fill(program.voiceFlags, 0);
    return program;
}

} // namespace

// In voice mode `part` doesn't matter: the voice is read with the multi and arpeggio data around
// it. In a multi, allParts reads these and the voices of all parts, while part 5 gives firstPart
// 5, one voice and neither of the two, which write then leaves alone.
std::optional<EditedProgram> EditedProgram::read(ZentraIMemAPI& memAPI, int part) {
    const MemAPILock lock(memAPI);
    const bool isWhole = part == allParts || memAPI.isVoiceMode();
    EditedProgram program;
    bool isRead = true;
    if (isWhole)
        isRead = memAPI.getMultiCommonData(program.multi) == S_OK &&
                 memAPI.getArpeggioData(program.arpeggio) == S_OK;
    else
        program.firstPart = part;
    program.voices.resize(isWhole && !memAPI.isVoiceMode() ? ZentraIMemAPI::partCount : 1);
    // The number moves on only in the last statement, so data and flag come from the same part.
    // After a failure no more voices are read and the result is empty.
    for (int each = program.firstPart; QByteArray & voice : program.voices) {
        isRead = isRead && memAPI.getPartVoiceData(voice, each) == S_OK;
        program.voiceFlags.push_back(memAPI.get(kEditFlag::kVoice.at(each++)));
    }
    return isRead ? std::optional(std::move(program)) : std::nullopt;
}

// Can stop halfway and leave some of the program written; compareWith writes the former one back
// then. voiceFlags needs an entry for each voice.
bool EditedProgram::write(ZentraIMemAPI& memAPI) const {
    const MemAPILock lock(memAPI);
    const SuspendedUpdates updates(memAPI);
    const ExchangeScope exchange(memAPI);
    if (voices.empty() || (!multi.isEmpty() && memAPI.setMultiCommonData(multi) != S_OK) ||
        (!arpeggio.isEmpty() && memAPI.setArpeggioData(arpeggio) != S_OK))
        return false;
    for (std::size_t i = 0; i < voices.size(); ++i)
        if (memAPI.setPartVoiceData(voices[i], firstPart + static_cast<int>(i)) != S_OK) return false;
    // Flags come after all voices, so whatever writing the data does to them is overruled.
    for (std::size_t i = 0; i < voices.size(); ++i)
        memAPI.set(kEditFlag::kVoice.at(firstPart + static_cast<int>(i)), voiceFlags[i]);
    return true;
}

// Baselines

HRESULT ZentraIMemAPI::captureCompareBaseline() {
    const MemAPILock lock(*this);
    if (!captureEditedProgram()) return E_FAIL;
    EditedProgram& other = m_voiceMode ? m_compare->multiBaseline : m_compare->voiceBaseline;
    // The other mode's program isn't loaded, so its baseline comes from the copy that enterMode
    // has kept, or is empty if there is none.
    other = unedited(m_compare->otherMode.value_or(EditedProgram()));
    // In multi mode captureEditedProgram has done this already; in voice mode the multi baseline
    // has changed only just now.
    if (m_voiceMode) keepPartBaselines();
    return S_OK;
}

bool ZentraIMemAPI::captureEditedProgram() {
    auto edited = EditedProgram::read(*this);
    if (!edited) return false;
    (m_voiceMode ? m_compare->voiceBaseline : m_compare->multiBaseline) = unedited(std::move(*edited));
    if (!m_voiceMode) keepPartBaselines();
    return true;
}

void ZentraIMemAPI::keepPartBaselines() {
    // Cleared first, as a multi baseline without voices would leave the old ones in place.
    m_compare->partBaselines.fill({});
    std::ranges::copy(m_compare->multiBaseline.voices, m_compare->partBaselines.begin());
}

void ZentraIMemAPI::keepVoiceInMultiBaseline(int part) {
    const auto index = static_cast<std::size_t>(part);
    m_compare->multiBaseline.voices.at(index) = m_compare->partBaselines[index];
}

HRESULT ZentraIMemAPI::capturePartCompareBaseline(int part) {
    const MemAPILock lock(*this);
    if (!isPart(part)) return E_FAIL;
    // Only the part's own baseline changes here. The one of the whole multi follows where the
    // caller uses keepVoiceInMultiBaseline, as editedProgramReceived does.
    if (!m_voiceMode) return getPartVoiceData(m_compare->partBaselines[static_cast<std::size_t>(part)], part);
    // Voice mode has only part 0 to capture: other parts change nothing and count as done.
    return part != 0 || captureEditedProgram() ? S_OK : E_FAIL;
}

// What the instrument has sent counts from then on, and there is no edited program to go back to. Screens
// hear of that after the transfer: they send the program then, which would break it off.
void ZentraIMemAPI::editedProgramReceived(int part) {
    bool wasComparing;
    {
        const MemAPILock lock(*this);
        wasComparing = m_compare->comparison.has_value();
        // Dropped without being written back, unlike in bringEditedBack, which would overwrite
        // what has just come.
        m_compare->comparison.reset();
        if (part == allParts) {
            captureEditedProgram();
        } else if (capturePartCompareBaseline(part) == S_OK && !m_voiceMode) {
            keepVoiceInMultiBaseline(part);
        }
        // One that was chosen at the panel has lost its marks already, and may have been edited since.
        for (int each = 0; each < partCount && !isReading(); ++each)
            if (part == allParts || part == each) set(kEditFlag::kVoice.at(each), 0);
    }
    MAPI_flushUndoBuffers();
    if (wasComparing) m_receive->whenQuiet(*face(), [this](bool) { emitCancelCompare(); });
}

void ZentraIMemAPI::editedProgramReread(int part) {
    {
        const MemAPILock lock(*this);
        if (m_voiceMode) part = 0;
        // A voice with edits keeps its baseline, or the edits would count as the stored state.
        // allParts, which gets this far only in multi mode, captures nothing.
        if (part != allParts && get(kEditFlag::kVoice.at(part)) == 0) {
            capturePartCompareBaseline(part);
            if (!m_voiceMode && get(kEditFlag::kMulti) == 0) keepVoiceInMultiBaseline(part);
        }
    }
    MAPI_flushUndoBuffers();
}

// The baseline of a voice; null where there is none.
QByteArray* ZentraIMemAPI::voiceBaseline(int part) {
    // The pointer leads into m_compare, so callers keep the lock while they use it. In a multi it
    // is never null, but the baseline may be empty.
    if (!m_voiceMode) return &m_compare->partBaselines[static_cast<std::size_t>(part)];
    auto& voices = m_compare->voiceBaseline.voices;
    return part == 0 && !voices.empty() ? &voices.front() : nullptr;
}

HRESULT ZentraIMemAPI::getPartCompareData(QByteArray& data, int part) {
    const MemAPILock lock(*this);
    if (!isPart(part)) return E_FAIL;
    const QByteArray* baseline = voiceBaseline(part);
    data = baseline ? *baseline : QByteArray();
    return S_OK;
}

HRESULT ZentraIMemAPI::setPartCompareData(const QByteArray& data, int part) {
    const MemAPILock lock(*this);
    if (!isPart(part)) return E_FAIL;
    if (QByteArray* baseline = voiceBaseline(part)) *baseline = data;
    return S_OK;
}

// The voice baseline holds multi and arpeggio data too, since EditedProgram::read takes them along
// in voice mode. This method and the next three reach them there and fail in a multi.
HRESULT ZentraIMemAPI::getVoiceModeCompareMultiData(QByteArray& data) {
    const MemAPILock lock(*this);
    if (!m_voiceMode) return E_FAIL;
    data = m_compare->voiceBaseline.multi;
    return S_OK;
}

HRESULT ZentraIMemAPI::setVoiceModeCompareMultiData(const QByteArray& data) {
    const MemAPILock lock(*this);
    if (!m_voiceMode) return E_FAIL;
    m_compare->voiceBaseline.multi = data;
    return S_OK;
}

HRESULT ZentraIMemAPI::getVoiceModeCompareArpeggioData(QByteArray& data) {
    const MemAPILock lock(*this);
    if (!m_voiceMode) return E_FAIL;
    data = m_compare->voiceBaseline.arpeggio;
    return S_OK;
}

HRESULT ZentraIMemAPI::setVoiceModeCompareArpeggioData(const QByteArray& data) {
    const MemAPILock lock(*this);
    if (!m_voiceMode) return E_FAIL;
    m_compare->voiceBaseline.arpeggio = data;
    return S_OK;
}

// Comparing

HRESULT ZentraIMemAPI::setMultiCompare(bool on) {
    const MemAPILock lock(*this);
    const auto& comparison = m_compare->comparison;
    if (comparison && comparison->part != allParts) return E_FAIL;
    if (on == comparison.has_value()) return S_OK;
    if (!on) return bringEditedBack() ? S_OK : E_FAIL;
    return !m_voiceMode && compareWith(m_compare->multiBaseline, allParts) ? S_OK : E_FAIL;
}

HRESULT ZentraIMemAPI::setVoiceCompare(int part, bool on) {
    const MemAPILock lock(*this);
    const auto& comparison = m_compare->comparison;
    if (!isPart(part) || (m_voiceMode && part != 0)) return E_FAIL;
    if (comparison && comparison->part == allParts) return E_FAIL;
    if (on == comparison.has_value()) return S_OK;
    if (!on) return bringEditedBack() ? S_OK : E_FAIL;
    if (m_voiceMode) return compareWith(m_compare->voiceBaseline, part) ? S_OK : E_FAIL;
    // A program of one voice: with multi and arpeggio left empty, write changes this part and
    // nothing else.
    EditedProgram baseline;
    baseline.firstPart = part;
    baseline.voices = {*voiceBaseline(part)};
    baseline.voiceFlags = {0};
    return compareWith(baseline, part) ? S_OK : E_FAIL;
}

HRESULT ZentraIMemAPI::cancelVoiceCompare(int) {
    const MemAPILock lock(*this);
    auto& comparison = m_compare->comparison;
    if (!comparison || comparison->part == allParts) return S_FALSE;
    // Forgets the edited voice without writing it back, so the baseline that was loaded stays.
    comparison.reset();
    return S_OK;
}

bool ZentraIMemAPI::compareWith(const EditedProgram& baseline, int part) {
    const SuspendedUpdates updates(*this);
    // Read before the baseline overwrites it. The comparison begins only if the whole baseline
    // could be written; if that failed halfway, the edited program is written over it again.
    auto edited = EditedProgram::read(*this, part);
    if (!edited) return false;
    if (!baseline.write(*this)) {
        edited->write(*this);
        return false;
    }
    m_compare->comparison = {part, std::move(*edited)};
    return true;
}

bool ZentraIMemAPI::isComparing() {
    const MemAPILock lock(*this);
    return m_compare->comparison.has_value();
}

bool ZentraIMemAPI::bringEditedBack() {
    // Taken out before writing, so the comparison is over even if writing fails.
    const auto comparison = std::exchange(m_compare->comparison, std::nullopt);
    return comparison && comparison->edited.write(*this);
}

// Before what is edited is needed itself.
void ZentraIMemAPI::endCompare() {
    {
        const MemAPILock lock(*this);
        if (!m_compare->comparison) return;
        bringEditedBack();
    }
    emitCancelCompare();
}

// Modes

bool ZentraIMemAPI::switchEditorMode(int mode) {
    const bool toVoice = mode == EditorMode::Voice;
    if (!assistant()) return false;
    if (toVoice == m_voiceMode) return true;
    {
        const SuspendedMidiOutput silence(*this); // the instrument may have another program already
        emitCancelLibrary();                      // which brings an edited voice back
        // Has to come before enterMode, which keeps what is loaded for the way back: during a
        // comparison that would be the baseline instead of the user's edits.
        endCompare();
    }
    const WaitCursor cursor;
    emit face()->modeChanging(true);
    const bool done = enterMode(toVoice);
    emit face()->modeChanging(false);
    return done;
}

// Each mode keeps its program until the editor comes back to it.
bool ZentraIMemAPI::enterMode(bool voiceMode) {
    const MemAPILock lock(*this);
    const SuspendedMidiOutput silence(*this);
    const SuspendedUpdates updates(*this);
    const ExchangeScope exchange(*this);
    // Read while m_voiceMode still names the mode being left, as the result depends on it. The
    // exchange keeps that program and takes out the one kept for the mode entered: from multi to
    // voice, the multi goes in and the last voice comes out, or nothing on the first visit.
    const auto entered = std::exchange(m_compare->otherMode, EditedProgram::read(*this));
    m_voiceMode = voiceMode;
    bool done = assistant()->switchMode(voiceMode ? 0 : EditorMode::Multi);
    if (entered) {
        // The write stands first in the condition, so it happens even if switchMode has failed.
        done = entered->write(*this) && done;
    } else {
        done = initializeCurrentModeData() && done;
        // Without a kept program the mode starts afresh, so its initial data becomes the baseline
        // and counts as unedited.
        captureEditedProgram();
        for (int part = 0; part < (voiceMode ? 1 : partCount); ++part) set(kEditFlag::kVoice.at(part), 0);
    }
    announceMode();
    validatePartVoiceBanks();
    MAPI_flushUndoBuffers();
    return done;
}

void ZentraIMemAPI::clearStoredModeData() {
    const MemAPILock lock(*this);
    // The next switch then finds nothing and starts that mode with initial data.
    m_compare->otherMode.reset();
}

void ZentraIMemAPI::clearStoredVoiceFlags() {
    const MemAPILock lock(*this);
    // The program itself stays, and on the way back write sets the flags of its voices to 0.
    if (m_compare->otherMode) m_compare->otherMode = unedited(std::move(*m_compare->otherMode));
}
