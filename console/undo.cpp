#include "console/undohistory.h"
#include "console/zentraimemapi.h"

HRESULT ZentraIMemAPI::MAPI_performUndoRedo(bool) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::MAPI_save4undo(TMemProxy*) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::MAPI_pushUndoObject(std::unique_ptr<QBuffer>) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::MAPI_flushUndoBuffers() {
    return S_OK;
}

HRESULT ZentraIMemAPI::canUndoRedo(bool) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::connectPerformedUndoRedo(QObject*, const char*) {
    return E_FAIL;
}

HRESULT ZentraIMemAPI::connectUpdateUndoRedoStatus(QObject*, const char*) {
    return E_FAIL;
}

bool ZentraIMemAPI::pushUndoBuffer(std::unique_ptr<QBuffer>, bool, bool) {
    return false;
}

bool ZentraIMemAPI::captureUndo(QObject*, QEvent*) {
    return false;
}

void ZentraIMemAPI::forgetFocusedWidget() {}
