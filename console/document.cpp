#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::MAPI_saveViaStream(QDataStream&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::MAPI_loadViaStream(QDataStream&) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::resetUserArea() {
    return E_FAIL;
}

bool ZentraIMemAPI::saveDocumentData(QByteArray&) {
    return false;
}

bool ZentraIMemAPI::loadDocumentData(const QByteArray&) {
    return false;
}
