#include "console/cmidireceive.h"
#include "console/zentraimemapi.h"

bool ZentraIMemAPI::takeReadyFlag() {
    return m_ready.exchange(false);
}

void ZentraIMemAPI::setReadyFlag() {
    m_ready = true;
    // Posted: whoever gives the flag back may take it again at once.
    QMetaObject::invokeMethod(m_receive.get(), &CMidiReceive::refresh, Qt::QueuedConnection);
}

HRESULT ZentraIMemAPI::startOnlineSync(bool, bool) {
    return E_FAIL;
}

void ZentraIMemAPI::setOnlineSyncSuppressed(bool) {}

CAutoSyncManager* ZentraIMemAPI::autoSyncManager() {
    return nullptr;
}

CDataSyncManager* ZentraIMemAPI::dataSyncManager() {
    return nullptr;
}

CIdentityRequest* ZentraIMemAPI::identityRequest() {
    return m_identityRequest.get();
}
