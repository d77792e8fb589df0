#include "console/zentraqobject.h"

#include "console/zentraimemapi.h"
#include "utilities/application.h"

namespace {

template <typename Routine>
void onGuiThread(QObject& target, Routine routine) {
    if (NS_Utilities::mainThreadRunning())
        routine();
    else
        QMetaObject::invokeMethod(&target, routine, Qt::QueuedConnection);
}

} // namespace

ZentraQObject::ZentraQObject(ZentraIMemAPI* memAPI) : ModelServiceQObject(memAPI), m_memAPI(memAPI) {
    DSL_registerExtension(".K2E", "Sonorak Editor Files");
    DSL_registerExtension(".N6E", "Drayk Multi Part Editor Files");
    DSL_registerExtension(".K2A", "Sonorak All Files");
}

ZentraQObject::~ZentraQObject() = default;

void ZentraQObject::initialize() {}

void ZentraQObject::emitNoteOn(int channel, int key, int velocity) {
    m_memAPI->callNoteCallback(true, channel, key, velocity);
    emit noteOn(channel, key, velocity);
}

void ZentraQObject::emitNoteOff(int channel, int key, int velocity) {
    m_memAPI->callNoteCallback(false, channel, key, velocity);
    emit noteOff(channel, key, velocity);
}

void ZentraQObject::emitBulkTypeChange(Bulk::BulkType type) {
    onGuiThread(*this, [this, type] { emit bulkTypeChange(type); });
}

void ZentraQObject::emitBulkProgress(int percent) {
    if (m_lastProgress.exchange(percent) == percent) return;
    emit bulkProgress(percent);
    if (percent >= 100) emitBulkEnd(true);
}

void ZentraQObject::emitBulkError(Bulk::Error error) {
    m_pendingError = error;
    onGuiThread(*this, [this] {
        const Bulk::Error pending = m_pendingError.exchange(Bulk::Error::None);
        if (pending == Bulk::Error::None) return;
        m_memAPI->stopBulk();
        emit bulkError(pending);
        emit bulkEnd(false);
    });
}

void ZentraQObject::emitBulkEnd(bool ok) {
    onGuiThread(*this, [this, ok] {
        const Bulk::Error pending = m_pendingError;
        if (pending != Bulk::Error::None)
            emitBulkError(pending);
        else
            emit bulkEnd(ok);
    });
}

bool ZentraQObject::isBulkError() const {
    return m_pendingError != Bulk::Error::None;
}

bool ZentraQObject::isBulkTransmitting() const {
    return !m_memAPI->isReady();
}

void ZentraQObject::startBulkTimer() {}

void ZentraQObject::stopBulkTimer() {}

void ZentraQObject::startHeartBeatTimer() {}

void ZentraQObject::stopHeartBeatTimer() {}

void ZentraQObject::startUndoTimer() {}

void ZentraQObject::clearAllEditFlags() {}

void ZentraQObject::initialAllCompareData() {
    m_memAPI->captureCompareBaseline();
}

void ZentraQObject::clearInsEffArpSw() {}

bool ZentraQObject::eventFilter(QObject* watched, QEvent* event) {
    return m_memAPI->captureUndo(watched, event);
}

void ZentraQObject::DSL_newSession() {}

HRESULT ZentraQObject::DSL_saveViaStream(QDataStream&, int) {
    return E_FAIL;
}

HRESULT ZentraQObject::DSL_loadViaStream(QDataStream&, int) {
    return E_FAIL;
}

void ZentraQObject::DSL_eraseCurrentDocument(int) {}

void ZentraQObject::DSL_updateDocumentStatus(QString&) {}

void ZentraQObject::newUndoAction() {
    m_memAPI->forgetFocusedWidget();
}

void ZentraQObject::changingMode(int) {}

void ZentraQObject::bulkTimeOut() {
    emitBulkError(Bulk::Error::TimeOut);
}

void ZentraQObject::heartBeatTimeOut() {}

void ZentraQObject::editFlagChanged(int flag) {
    DSL_setDocumentDirty(flag != 0);
}

void ZentraQObject::callOffPreventOpenSyncDialog() {
    m_memAPI->setOnlineSyncSuppressed(false);
}
