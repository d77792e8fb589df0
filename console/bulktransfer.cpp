#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::startBulkSender() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::queueBulkBlock(int, int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::queueBulkType(int) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::sendQueuedBulk() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::receiveQueuedBulk() {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::stopBulk() {
    return E_FAIL;
}
