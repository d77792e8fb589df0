// Commands to the instrument, and the editor's state for add-ons.

#include "cma/tables/messages.h"
#include "console/cmidireceive.h"
#include "console/csynchronousbulksender.h"
#include "console/instrumentcommands.h"
#include "console/userswork.h"
#include "console/waitcursor.h"
#include "console/waitingtime.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "contsrv/voicenumbers.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/preferences.h"

namespace {

using ZentraEditorMidi::Address;
using enum ZentraEditorMidi::MessageKind;
namespace Messages = CMA::Messages;

// Where bank select MSB, LSB and program of a part begin.
Address voiceSelection(int part, bool isVoiceMode) {
    const auto number = static_cast<std::uint8_t>(part);
    // The part is the middle byte, and chooseVoice counts the last one up: part 3 of a multi gets
    // its MSB at 37 03 01, its LSB at 37 03 02 and its program at 37 03 03.
    return isVoiceMode ? Address{0x65, number, 0x00} : Address{0x37, number, 0x01};
}

// A MIDI data byte has seven bits, so higher ones are cut off: 130 becomes 2.
std::uint8_t byteOf(int value) {
    return static_cast<std::uint8_t>(value & 0x7F);
}

} // namespace

bool ZentraIMemAPI::isSynchronised() {
    return get(kEditorState::kOnline) == OnlineState::Synchronised;
}

HRESULT ZentraIMemAPI::sendStoreSystemCommand() {
    if (!isSynchronised()) return S_OK;
    const HRESULT result = sendToInstrument(ParameterChange, Messages::SystemStored);
    if (result != S_OK) return result;
    set(kEditFlag::kGlobal, 0);
    m_usersWork->stored(UsersWork::Master);
    return S_OK;
}

HRESULT ZentraIMemAPI::sendStoreCommandAndWait(int number) {
    if (!isSynchronised()) return S_OK;
    const auto commands = m_commands; // stays until the wait is over
    const WaitCursor cursor;
    // Expected before the command is sent, so that a quick answer through wakeStoreWaiter isn't
    // missed. The wait ends after 20 s at the latest, and the bulk sender starts only after a
    // confirmed store.
    commands->store.expect();
    const HRESULT result = sendToInstrument(ParameterChangeRequest, Messages::MultiStored, {byteOf(number)});
    if (result != S_OK) {
        commands->store.arrive();
        return result;
    }
    if (!commands->store.wait(waitingTime(20000), Reply::Input::Dropped)) return E_FAIL;
    return startBulkSender();
}

void ZentraIMemAPI::sendVoicesOfMulti() {
    // One that was chosen at the panel and hasn't been read yet keeps its own.
    if (m_receive->isMultiDue() || !m_usersWork->mayDiffer(ContSrv::MixingVoiceAliases.first)) return;
    m_bulkSender->sendVoicesOfMulti();
}

void ZentraIMemAPI::leaveVoicesOfMulti() {
    m_usersWork->setVoicesOfMultiShared(false);
    m_bulkSender->leaveVoicesOfMulti();
}

void ZentraIMemAPI::wakeStoreWaiter() {
    m_commands->store.arrive();
}

void ZentraIMemAPI::wakeMultiWaiter() {
    m_commands->multiChosen.arrive();
}

// The instrument hasn't heard what it was told, or has forgotten it.
void ZentraIMemAPI::endWaits() {
    // voicesSent and voicesSeen aren't touched here; abandonReplies ends those as well.
    m_commands->store.fail();
    endProgramSelects();
}

void ZentraIMemAPI::endProgramSelects() {
    m_commands->multiChosen.fail();
    for (auto& select : m_commands->voiceSelects) select.reply.fail();
}

// Nothing waits for the instrument any longer.
void ZentraIMemAPI::abandonReplies() {
    m_commands->store.abandon();
    m_commands->multiChosen.abandon();
    m_commands->voicesSent.abandon();
    m_commands->voicesSeen.abandon();
    for (auto& select : m_commands->voiceSelects) select.reply.abandon();
}

// Such a voice gets the effects of the one that the selected part has loaded.
bool ZentraIMemAPI::mayStoredEffectsDiffer() {
    return !m_voiceMode && m_usersWork->mayDiffer(voiceOfPart(get(kPartSoloParam8::kCurrentSelectPart)));
}

// The edited voice is stored at the place that is selected, if the user may write there. Both ends have the
// same there then, if the instrument answers.
HRESULT ZentraIMemAPI::selectPartVoice(int part, int bank, int program) {
    int msb, lsb;
    if (!isPart(part) || bankSelectFromBankIndex(bank, msb, lsb) != S_OK) return E_FAIL;
    // Asked before the choice, which may replace the voice that the selected part has loaded and
    // so change the answer.
    const bool isSent = isUserBank(bank) && mayStoredEffectsDiffer() && isSynchronised();
    const std::uint32_t number = voiceNumber(bank, program);
    // In voice mode a mixing voice is only chosen, not written. Otherwise the store comes first,
    // since choosing the place loads what is stored there: the other way round, the edits would be
    // lost.
    if (isUserBank(bank) && (bank != mixingVoices || !m_voiceMode)) {
        const MemAPILock lock(*this);
        const bool isStored = assistant() && (m_voiceMode ? assistant()->storeVoice(number)
                                                          : assistant()->storePartVoice(part, number));
        if (!isStored) return E_FAIL;
        markEdited();
    }
    // The editor may be closed during the wait. QPointer turns null when its object is destroyed,
    // and the method then leaves without touching a member.
    const QPointer console(face());
    const HRESULT result = chooseVoice(part, msb, lsb, program, true, false);
    if (!console) return result;
    if (failed(result)) m_usersWork->voiceKept(number);
    if (failed(result) || !isSent) return result;
    m_bulkSender->enqueue({bank, program, {}});
    return startBulkSender();
}

HRESULT ZentraIMemAPI::selectVoice(int bank, int program) {
    return selectPartVoice(0, bank, program);
}

// Both ends load what is stored there.
HRESULT ZentraIMemAPI::sendPartVoiceSelect(int part, int msb, int lsb, int program, bool wait, bool force) {
    // The same condition as for sending in chooseVoice, but taken before its wait, during which
    // the state may change.
    const bool isHeard = force || (isSynchronised() && !isMidiOutputSuspended());
    const HRESULT result = chooseVoice(part, msb, lsb, program, wait, force);
    // The three numbers are packed as voiceChosen takes them apart: 63, 0 and 5 give 0x3F0005.
    if (isHeard && result == S_OK) voiceChosen(msb << 16 | lsb << 8 | program, false);
    return result;
}

void ZentraIMemAPI::voiceChosen(std::uint32_t voice, bool atInstrument) {
    int bank = 0;
    bankIndexFromBankSelect(voice >> 16, voice >> 8 & 0xFF, bank);
    if (m_usersWork->mayDiffer(voice)) m_bulkSender->voiceChosen(bank, voice & 0xFF, atInstrument);
}

// Where the new selection goes depends on the state. Online with output open, it is only sent, and
// the editor's values aren't touched here. Online but suspended, it is only set in the editor.
// Offline with `force`, it is both set and sent.
HRESULT ZentraIMemAPI::chooseVoice(int part, int msb, int lsb, int program, bool wait, bool force) {
    if (!isPart(part)) return E_FAIL;
    const auto commands = m_commands; // stays until the wait is over
    Reply& reply = commands->voiceSelects[part].reply;
    reply.expect(); // before the editor may leave the state in which it is answered
    const bool isOnline = isSynchronised();
    const bool sends = force || (isOnline && !isMidiOutputSuspended());
    if (!sends || !isOnline) {
        const MemAPILock lock(*this);
        set(kMultiPartVoice::kBankSelectMsb.at(part), msb);
        set(kMultiPartVoice::kBankSelectLsb.at(part), lsb);
        set(kMultiPartVoice::kProgramNumber.at(part), program);
    }
    HRESULT result = S_OK;
    if (sends) {
        Address address = voiceSelection(part, isVoiceMode());
        // The program goes last: as in MIDI generally, a bank select takes effect with the program
        // change that follows.
        for (const int value : {msb, lsb, program}) {
            result = sendToInstrument(ParameterChangeRequest, address, {byteOf(value)});
            ++address.low;
        }
        // Without `wait`, S_OK means only that the selection was sent; with it, no answer within
        // five seconds is E_FAIL.
        if (result == S_OK && wait && !reply.wait(waitingTime(5000), Reply::Input::Kept)) result = E_FAIL;
    }
    // Also where nothing was sent or the time ran out, or isSelectingVoice would keep reporting
    // this part.
    reply.arrive();
    return result;
}

void ZentraIMemAPI::beginVoiceSelect(int part) {
    if (isPart(part)) m_commands->voiceSelects[part].reply.expect();
}

void ZentraIMemAPI::endVoiceSelect(int part) {
    if (isPart(part)) m_commands->voiceSelects[part].reply.arrive();
}

bool ZentraIMemAPI::isSelectingVoice(int part) const {
    return isPart(part) && m_commands->voiceSelects[part].reply.isExpected();
}

void ZentraIMemAPI::startVoiceSelectTimer(int part) {
    const MemAPILock lock(*this);
    if (isPart(part)) m_commands->voiceSelects[part].sinceOwnChoice.start();
}

// Asking uses the timer up: started at 0 s and asked at 3 s it says false, asked again at 4 s
// true. A timer that isn't running and a part out of range count as expired.
bool ZentraIMemAPI::voiceSelectTimerExpired(int part) {
    const MemAPILock lock(*this);
    if (!isPart(part)) return true;
    auto& timer = m_commands->voiceSelects[part].sinceOwnChoice;
    const bool expired = !timer.isValid() || timer.hasExpired(waitingTime(5000).count());
    timer.invalidate();
    return expired;
}

// Until the instrument has it, what the user edits would still belong to the one before.
HRESULT ZentraIMemAPI::selectMultiOnInstrument(int number) {
    if (!isSynchronised() || isVoiceMode() || isMidiOutputSuspended()) return E_FAIL;
    const auto commands = m_commands; // stays until the wait is over
    commands->multiChosen.expect();
    const HRESULT result = sendToInstrument(ParameterChangeRequest, Messages::MultiNumber, {byteOf(number)});
    // The wait only holds the caller back, for five seconds at most. Its outcome doesn't count:
    // S_OK means that the number was sent.
    if (result == S_OK) commands->multiChosen.wait(waitingTime(5000), Reply::Input::Kept);
    return result;
}

HRESULT ZentraIMemAPI::setArpeggioType(int part, int slot, int type) {
    std::int16_t block, param;
    if (!isPart(part) || arpeggioTypeParam(slot, block, param) != S_OK) return E_FAIL;
    if (!isSynchronised()) return MAPI_setIndParam(block, param, static_cast<std::int16_t>(part), type);
    // Each slot takes two addresses, as a type is sent in two bytes of seven bits. Slot 1 of a
    // multi's part is at 3A, and type 300 goes out as 2 and 44, since 2 * 128 + 44 = 300.
    const auto offset = static_cast<std::uint8_t>(2 * slot);
    Address address{0x38, static_cast<std::uint8_t>(part), static_cast<std::uint8_t>(0x38 + offset)};
    if (isVoiceMode()) {
        const bool isDrum = get(kVoiceCommon::kType) != 0;
        address = {static_cast<std::uint8_t>(isDrum ? 0x46 : 0x40), 0x30,
                   static_cast<std::uint8_t>(0x45 + offset)};
    }
    return sendToInstrument(ParameterChangeRequest, address, {byteOf(type >> 7), byteOf(type)});
}

HRESULT ZentraIMemAPI::sendModeToInstrument() {
    // Held over the whole step, so the mode noted for the instrument is the one that was sent. If
    // sending fails, the note stays as it was, and isInstrumentsMode goes on comparing with that.
    const MemAPILock lock(*this);
    const int mode = get(kEditorState::kMode);
    const HRESULT result = sendToInstrument(ParameterChange, Messages::Mode, {byteOf(mode)});
    if (result != S_OK) return result;
    set(kEditorState::kModeOnHardwareSide, mode);
    m_receive->modeSent(mode);
    return result;
}

bool ZentraIMemAPI::isInstrumentsMode() {
    const MemAPILock lock(*this);
    return get(kEditorState::kMode) == get(kEditorState::kModeOnHardwareSide);
}

HRESULT ZentraIMemAPI::requestCompareStateFromInstrument() {
    sendToInstrument(ParameterRequest, Messages::CompareState);
    return S_OK;
}

HRESULT ZentraIMemAPI::sendKeyboardSetting(int value) {
    // S_FALSE still counts as success in COM's SUCCEEDED, yet tells the caller that nothing was
    // sent.
    if (!isSynchronised()) return S_FALSE;
    return sendToInstrument(ParameterChangeRequest, Messages::QuickSetup, {byteOf(value)});
}

HRESULT ZentraIMemAPI::resendParameter(Address address) {
    return isSynchronised() && sendAnswer(address) ? S_OK : E_FAIL;
}

bool ZentraIMemAPI::sendAnswer(Address request) {
    const auto device = preference(Preferences::deviceNumber);
    const MemAPILock lock(*this);
    // Plays the instrument's part: the assistant gets a request made up here and treats it like
    // one that has come in.
    return device && assistant() &&
           assistant()->receiveSysEx(ZentraEditorMidi::makeMessage(ParameterRequest, *device, request));
}

HRESULT ZentraIMemAPI::applyModeFromPreferences() {
    const auto playsMultis = preference(Preferences::startMode);
    if (!playsMultis) return E_FAIL;
    const int mode = *playsMultis != 0 ? EditorMode::Multi : EditorMode::Voice;
    if (get(kEditorState::kMode) == mode) return S_OK;
    set(kEditorState::kMode, mode);
    return switchEditorMode(mode) ? S_OK : E_FAIL;
}

bool ZentraIMemAPI::isVoiceMode() {
    return m_voiceMode;
}

bool ZentraIMemAPI::initializeCurrentModeData() {
    {
        const MemAPILock lock(*this);
        if (!m_voiceMode) return !assistant() || assistant()->selectCurrentMulti(0);
        if (assistant() && !assistant()->initializeSystemEffects()) return false;
    }
    // Success codes other than S_OK pass too, as an HRESULT is negative only on failure.
    return sendPartVoiceSelect(0, 63, 0, 0, true, false) >= 0;
}

// Gives parts whose bank doesn't exist a voice that does.
void ZentraIMemAPI::validatePartVoiceBanks() {
    for (int part = 0; part < (m_voiceMode ? 1 : partCount); ++part) {
        int bank;
        const int msb = get(kMultiPartVoice::kBankSelectMsb.at(part));
        const int lsb = get(kMultiPartVoice::kBankSelectLsb.at(part));
        if (bankIndexFromBankSelect(msb, lsb, bank) != S_OK) sendPartVoiceSelect(part, 63, 0, 0, true, false);
    }
}

HRESULT ZentraIMemAPI::setElementTypeCorrection(int part, int element, bool on) {
    const MemAPILock lock(*this);
    return assistant() && assistant()->setElementTypeCorrection(part, element, on) ? S_OK : E_FAIL;
}

HRESULT ZentraIMemAPI::emitCancelCompare() {
    if (!face()) return E_FAIL;
    face()->emitCancelCompare();
    return S_OK;
}

HRESULT ZentraIMemAPI::emitCancelLibrary() {
    if (!face()) return E_FAIL;
    face()->emitCancelLibrary();
    return S_OK;
}

void ZentraIMemAPI::resetMenuBarLock() {
    // However many locks are open. Their unlocks may still come and then find 0, which lockMenuBar
    // ignores.
    m_commands->menuBarLocks = 0;
    emit face()->enableMenuBar();
}

void ZentraIMemAPI::lockMenuBar(bool lock) {
    int& locks = m_commands->menuBarLocks;
    // Locks are counted, so nested ones act once: lock, lock, unlock, unlock counts 1, 2, 1, 0,
    // disabling at the first and enabling at the last. An unlock at 0 does nothing, or the next
    // lock would only bring the count back to 0.
    if (lock && ++locks == 1) emit face()->disableMenuBar();
    if (!lock && locks > 0 && --locks == 0) emit face()->enableMenuBar();
}

bool ZentraIMemAPI::isMenuBarLocked() {
    return m_commands->menuBarLocks > 0;
}

void ZentraIMemAPI::setModalState(bool on) {
    // Only the change from off to on ends the notes. From then on callNoteCallback passes nothing
    // on, releases included, so the end of a held note would go unheard.
    if (!m_commands->modal.exchange(on) && on) emit face()->noteAllOff();
}

HRESULT ZentraIMemAPI::setNoteMonitorCallback(NoteCallback callback, QObject* receiver) {
    if (!callback || !receiver) return E_FAIL;
    const std::lock_guard guard(m_commands->callbacksLock);
    // Whatever the names suggest, the monitor callback gets what comes with `on` and the input
    // callback the rest; callNoteCallback picks between them.
    m_commands->noteOn = {callback, receiver};
    return S_OK;
}

HRESULT ZentraIMemAPI::setNoteInputCallback(NoteCallback callback, QObject* receiver) {
    if (!callback || !receiver) return E_FAIL;
    const std::lock_guard guard(m_commands->callbacksLock);
    m_commands->noteOff = {callback, receiver};
    return S_OK;
}

HRESULT ZentraIMemAPI::clearNoteMonitorCallback() {
    // callNoteCallback holds this lock during its call, so this waits for one under way on another
    // thread. Afterwards the old receiver isn't called any more.
    const std::lock_guard guard(m_commands->callbacksLock);
    m_commands->noteOn = {};
    return S_OK;
}

HRESULT ZentraIMemAPI::clearNoteInputCallback() {
    const std::lock_guard guard(m_commands->callbacksLock);
    m_commands->noteOff = {};
    return S_OK;
}

void ZentraIMemAPI::callNoteCallback(bool on, int channel, int key, int velocity) {
    if (m_commands->modal) return;
    const std::lock_guard guard(m_commands->callbacksLock);
    const auto& callback = on ? m_commands->noteOn : m_commands->noteOff;
    if (callback.function && callback.receiver) callback.function(callback.receiver, channel, key, velocity);
}
