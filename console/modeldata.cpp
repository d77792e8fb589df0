#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::bankIndexFromBankSelect(int, int, int&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::bankSelectFromBankIndex(int, int&, int&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getBankName(int, QString&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getBankShortName(int, QString&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getMultiCommonData(QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setMultiCommonData(const QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getPartData(QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setPartData(const QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getPartVoiceOffsets(QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setPartVoiceOffsets(const QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getArpeggioData(QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setArpeggioData(const QByteArray&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getPartArpeggioData(QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setPartArpeggioData(const QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getPartArpeggioFlags(QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setPartArpeggioFlags(const QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getPartVoiceData(QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setPartVoiceData(const QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getContentData(QByteArray&, int, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setContentData(const QString&, const QByteArray&, int, int) {
    return E_FAIL;
}

bool ZentraIMemAPI::isDrumBank(int) {
    return false;
}

bool ZentraIMemAPI::isUserBank(int) {
    return false;
}

HRESULT ZentraIMemAPI::resetParamToDefault(std::int16_t, std::int16_t, std::int16_t) {
    return E_FAIL;
}

bool ZentraIMemAPI::initializeMicroTuning(int) {
    return false;
}

bool ZentraIMemAPI::initializeAllMicroTunings() {
    return false;
}

HRESULT ZentraIMemAPI::resetControllerAssignments() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::clearEffectBypass() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::initializeMixing(bool, bool, bool, std::bitset<partCount>, std::bitset<2>, bool, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::initializePartVoice(int, bool, bool, bool, std::bitset<8>) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::initializeDrumKeys(int, bool, bool, bool, std::bitset<drumKeyCount>) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::arpeggioTypeParam(int, std::int16_t&, std::int16_t&) {
    return E_FAIL;
}
