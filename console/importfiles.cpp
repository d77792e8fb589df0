#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::loadAllFileMulti(const QByteArray&, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::getAllFileMultiNames(const QByteArray&, QStringList&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::readImportFileEntries(const QString&, QMap<std::uint32_t, QString>&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::extractImportFileEntry(const QString&, std::uint32_t, QByteArray&) {
    return E_FAIL;
}
