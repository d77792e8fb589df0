#include "console/instrumentcommands.h"
#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::applyModeFromPreferences() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::sendStoreSystemCommand() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::sendStoreCommandAndWait(int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::selectPartVoice(int, int, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::selectVoice(int, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::selectMultiOnInstrument(int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::sendPartVoiceSelect(int, int, int, int, bool, bool) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setArpeggioType(int, int, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::sendModeToInstrument() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::requestCompareStateFromInstrument() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::sendKeyboardSetting(int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::resendParameter(ZentraEditorMidi::Address) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::emitCancelCompare() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::emitCancelLibrary() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setElementTypeCorrection(int, int, bool) {
    return E_FAIL;
}

void ZentraIMemAPI::resetMenuBarLock() {}

void ZentraIMemAPI::lockMenuBar(bool) {}

bool ZentraIMemAPI::isMenuBarLocked() {
    return false;
}

bool ZentraIMemAPI::isVoiceMode() {
    return false;
}

HRESULT ZentraIMemAPI::setNoteMonitorCallback(NoteCallback, QObject*) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setNoteInputCallback(NoteCallback, QObject*) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::clearNoteMonitorCallback() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::clearNoteInputCallback() {
    return E_FAIL;
}

void ZentraIMemAPI::setModalState(bool) {}

bool ZentraIMemAPI::initializeCurrentModeData() {
    return false;
}

void ZentraIMemAPI::validatePartVoiceBanks() {}

void ZentraIMemAPI::beginVoiceSelect(int) {}

void ZentraIMemAPI::endVoiceSelect(int) {}

bool ZentraIMemAPI::isSelectingVoice(int) const {
    return false;
}

void ZentraIMemAPI::startVoiceSelectTimer(int) {}

bool ZentraIMemAPI::voiceSelectTimerExpired(int) {
    return true;
}

void ZentraIMemAPI::wakeStoreWaiter() {}

void ZentraIMemAPI::callNoteCallback(bool, int, int, int) {}
