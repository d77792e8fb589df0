#include "console/zentraimemapi.h"

bool ZentraIMemAPI::takeReadyFlag() {
    return false;
}

void ZentraIMemAPI::setReadyFlag() {}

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
