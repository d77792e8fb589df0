#include "console/comparebuffers.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::captureCompareBaseline() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::capturePartCompareBaseline(int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setMultiCompare(bool) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setVoiceCompare(int, bool) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::cancelVoiceCompare(int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getPartCompareData(QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setPartCompareData(const QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getVoiceModeCompareMultiData(QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setVoiceModeCompareMultiData(const QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getVoiceModeCompareArpeggioData(QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setVoiceModeCompareArpeggioData(const QByteArray&) {
    return E_FAIL;
}

bool ZentraIMemAPI::hasStoredCompareData() {
    return false;
}

HRESULT ZentraIMemAPI::getStoredMultiData(QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setStoredMultiData(const QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getStoredArpeggioData(QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setStoredArpeggioData(const QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getStoredPartVoiceData(QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setStoredPartVoiceData(const QByteArray&, int) {
    return E_FAIL;
}

bool ZentraIMemAPI::switchEditorMode(int mode) {
    const MemAPILock lock(*this);
    if (!assistant()->switchMode(mode)) return false;
    m_voiceMode = mode == 0;
    return true;
}

void ZentraIMemAPI::clearStoredModeData() {}

void ZentraIMemAPI::clearStoredVoiceFlags() {}
