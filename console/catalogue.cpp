#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::getVoiceName(int, int, QString&) {
    return E_FAIL;
}

ZentraIMemAPI::BankNames ZentraIMemAPI::getVoiceNameList() {
    return {};
}

HRESULT ZentraIMemAPI::isVoiceFavorite(int, int, bool&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::setVoiceFavorite(int, int, bool) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::clearVoiceFavorites() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getMainCategoryName(int, QString&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getSubCategoryName(int, int, QString&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getMainCategoryShortName(int, QString&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getPresetUserName(int, QString&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getArpeggioName(int, QString&) {
    return E_FAIL;
}

ZentraIMemAPI::Names ZentraIMemAPI::getArpeggioNameList() {
    return {};
}

HRESULT ZentraIMemAPI::getArpeggioCategoryName(int, QString&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getArpeggioSubCategoryName(int, QString&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getWaveformBankName(int, QString&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getWaveformName(int, int, QString&) {
    return E_FAIL;
}

ZentraIMemAPI::BankNames ZentraIMemAPI::getWaveformNameList() {
    return {};
}

HRESULT ZentraIMemAPI::getWaveformCategoryShortName(int, QString&) {
    return E_FAIL;
}

ZentraIMemAPI::Names ZentraIMemAPI::getMultiNameList() {
    return {};
}

ZentraIMemAPI::Names ZentraIMemAPI::getTemplateNameList() {
    return {};
}
