/*
 * Joins the document's life cycle, the news of bulk transfers and the watch over the instrument's
 * connection. News of transfers pass through postNews, which queues them with the current
 * m_transfer number, so that forgetTransfer can invalidate what is still under way. Two timers
 * report silence: one ends the transfer, the other takes the editor offline at its second expiry.
 * Loading, saving and erasing keep m_freshDocument, m_dirty and the edit flags in step. initialize
 * has to run after the constructor, as the followers, the undo timer and the heart beat begin
 * there.
 */
#include "console/zentraqobject.h"

#include "console/csyncmanager.h"
#include "console/editorprojectfile.h"
#include "console/userswork.h"
#include "console/waitcursor.h"
#include "console/zentraimemapi.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/follow.h"
#include "host/memapi/iclientservices.h"
#include "utilities/dialogs.h"

#include <QApplication>
#include <QTimer>

#include <utility>

namespace {

// Kinds of documents, as they are registered.
enum DocumentKind { EditorDocument, MultiPartDocument, AllData };

} // namespace

ZentraQObject::ZentraQObject(ZentraIMemAPI* memAPI) : ModelServiceQObject(memAPI), m_memAPI(memAPI) {
    DSL_registerExtension(".K2E", "Sonorak Editor Files");
    DSL_registerExtension(".N6E", "Drayk Multi Part Editor Files");
    DSL_registerExtension(".K2A", "Sonorak All Files");
    // Connected the default way, so that the slot runs on this object's thread even if the timer
    // emits on another.
    connect(&m_heartBeat, &CTimerThread::timeOut, this, &ZentraQObject::heartBeatTimeOut);
    // On the timer's thread, which knows what transfer it watches.
    connect(&m_bulkWatch, &CTimerThread::timeOut, this, &ZentraQObject::bulkTimeOut, Qt::DirectConnection);
}

// Defaulted here because the header only declares QTimer, and its unique_ptr needs the complete
// type to delete it.
ZentraQObject::~ZentraQObject() = default;

void ZentraQObject::initialize() {
    follow(*m_memAPI, *this, kEditorState::kMode, [this](int mode) {
        changingMode(mode);
    })->setAlwaysUpdate(true);
    follow(*m_memAPI, *this, kEditFlag::kAll, [this](int flag) { editFlagChanged(flag); });
    // A QTimer belongs to the thread that creates it, so it can't be made in the constructor.
    // Until it exists, startUndoTimer does nothing.
    m_undoTimer = std::make_unique<QTimer>();
    connect(m_undoTimer.get(), &QTimer::timeout, this, &ZentraQObject::newUndoAction);
    m_activeSense = std::make_unique<ActiveSenseRequest>(*m_memAPI);
    startHeartBeatTimer();
}

void ZentraQObject::emitNoteOn(int channel, int key, int velocity) {
    m_memAPI->callNoteCallback(true, channel, key, velocity);
    emit noteOn(channel, key, velocity);
}

void ZentraQObject::emitNoteOff(int channel, int key, int velocity) {
    m_memAPI->callNoteCallback(false, channel, key, velocity);
    emit noteOff(channel, key, velocity);
}

void ZentraQObject::postNews(std::function<void()> news) {
    // The number is taken at posting and compared at delivery: news posted under 3 are dropped if
    // forgetTransfer has made it 4 by then.
    const auto tell = [this, news = std::move(news), transfer = m_transfer.load()] {
        if (transfer == m_transfer) news();
    };
    QMetaObject::invokeMethod(this, tell, Qt::QueuedConnection);
}

// Progress returns to -1, which no percentage equals, so that the next transfer's first report
// gets through even if it repeats the last one.
void ZentraQObject::forgetTransfer() {
    stopBulkTimer();
    m_lastProgress = -1;
    ++m_transfer;
}

void ZentraQObject::emitBulkTypeChange(Bulk::BulkType type) {
    postNews([this, type] { emit bulkTypeChange(type); });
}

void ZentraQObject::emitBulkProgress(int percent) {
    // Reports of 40, 40 and 41 post two news. A repeated 100 thus doesn't end the transfer twice.
    if (m_lastProgress.exchange(percent) == percent) return;
    postNews([this, percent] {
        emit bulkProgress(percent);
        if (percent >= 100) emit bulkEnd(true);
    });
}

void ZentraQObject::emitBulkError(Bulk::Error error) {
    // Stopping is part of the posted news, so that a late error of a forgotten transfer can't stop
    // its successor.
    postNews([this, error] {
        m_memAPI->stopBulk();
        emit bulkError(error);
        emit bulkEnd(false);
    });
}

bool ZentraQObject::isBulkTransmitting() const {
    return !m_memAPI->isReady();
}

void ZentraQObject::startBulkTimer() {
    m_bulkWatch.startTimer();
}

void ZentraQObject::stopBulkTimer() {
    m_bulkWatch.stopTimer();
}

void ZentraQObject::startHeartBeatTimer() {
    // Cleared before the start, so that the next expiry counts as the first one again.
    m_missedHeartBeat = false;
    m_heartBeat.startTimer();
}

void ZentraQObject::stopHeartBeatTimer() {
    m_heartBeat.stopTimer();
}

// As long as half a blink of the cursor, or what that is where cursors don't blink.
void ZentraQObject::startUndoTimer() {
    // Starting a running QTimer restarts it, so the timeout comes only once edits pause. A flash
    // time of 1060 ms gives 531 ms; 0 gives 501 ms.
    const int blink = QApplication::cursorFlashTime();
    if (m_undoTimer) m_undoTimer->start((blink > 0 ? blink : 1000) / 2 + 1);
}

void ZentraQObject::clearAllEditFlags() {
    for (const auto& flag : {kEditFlag::kAll, kEditFlag::kGlobal, kEditFlag::kMulti}) m_memAPI->set(flag, 0);
    for (int part = 0; part < ZentraIMemAPI::partCount; ++part) m_memAPI->set(kEditFlag::kVoice.at(part), 0);
    m_memAPI->clearStoredVoiceFlags();
}

void ZentraQObject::documentSaved() {
    // Held over both the question and the clearing, which belong together. If edits remain, flags
    // and compare baseline stay as they are.
    const MemAPILock lock(*m_memAPI);
    m_dirty = m_memAPI->isEditedSinceSaved();
    if (m_dirty) return;
    clearAllEditFlags();
    m_memAPI->captureCompareBaseline();
}

// What is loaded afterwards finds room for its own.
void ZentraQObject::clearInsEffArpSw() {
    for (int part = 0; part < ZentraIMemAPI::partCount; ++part) {
        m_memAPI->set(kMultiPartParam8::kInsertionSwitch.at(part), 0);
        m_memAPI->set(kArpeggioPartParam8::kSwitch.at(part), 0);
    }
    for (const int input : {0, 1}) m_memAPI->set(kMultiAudioInputPartParam8::kInsertionSwitch.at(input), 0);
}

bool ZentraQObject::eventFilter(QObject* watched, QEvent* event) {
    // True keeps the event from reaching the watched object.
    return m_memAPI->captureUndo(watched, event);
}

// Null without client services; dialogs then have no parent.
QWidget* ZentraQObject::mainWindow() const {
    QWidget* window = nullptr;
    if (IClientServices* services = m_memAPI->MAPI_cs()) services->mainEditorWindow(&window);
    return window;
}

void ZentraQObject::DSL_newSession() {
    if (failed(DSL_discardCurrentDocument(mainWindow(), 0))) return;
    {
        const WaitCursor cursor;
        if (m_memAPI->resetUserArea() != S_OK) return tell(tr("The new document could not be begun."));
    }
    // Set before the signal, so that receivers who ask already see a fresh document.
    m_freshDocument = true;
    emit documentBegun();
    m_memAPI->setOnlineSyncSuppressed(false);
    m_memAPI->startOnlineSync(false, false);
}

HRESULT ZentraQObject::DSL_loadTest(QDataStream& stream, int kind) {
    // Reads the device beneath the stream, which avoids QDataStream's own framing of byte arrays.
    // Nothing is loaded here; the content is only examined for its kind.
    const QByteArray file = readProject(*stream.device());
    QStringList multis;
    switch (kind) {
    case EditorDocument:
        return m_memAPI->isDocumentData(file) ? S_OK : E_FAIL;
    case AllData:
        return m_memAPI->getAllFileMultiNames(file, multis);
    default:
        return m_memAPI->isMultiPartData(file) ? S_OK : E_FAIL;
    }
}

HRESULT ZentraQObject::DSL_saveViaStream(QDataStream& stream, int kind) {
    const WaitCursor cursor;
    QByteArray file;
    // For other kinds the first condition already fails, so nothing is composed or written. A
    // short write counts as failure too.
    const bool isSaved = kind == EditorDocument && m_memAPI->saveDocumentData(file) &&
                         stream.device()->write(file) == file.size();
    m_memAPI->MAPI_flushUndoBuffers();
    if (!isSaved) return E_FAIL;
    m_freshDocument = false;
    return S_OK;
}

HRESULT ZentraQObject::DSL_loadViaStream(QDataStream& stream, int kind) {
    const QByteArray file = readProject(*stream.device());
    HRESULT result = E_FAIL;
    if (kind == AllData) {
        // No wait cursor yet, as the user has to choose first; loadChosenMulti sets it afterwards.
        result = loadChosenMulti(file);
    } else {
        const WaitCursor cursor;
        const bool done =
            kind == EditorDocument ? m_memAPI->loadDocumentData(file) : m_memAPI->loadMultiPartData(file);
        if (done) result = S_OK;
    }
    // Compared with S_OK because a cancelled choice returns S_FALSE, which isn't a failure but has
    // loaded nothing either.
    if (result != S_OK) return result;
    if (kind != EditorDocument) m_memAPI->usersWork().edited(UsersWork::Multi | UsersWork::StoredVoices);
    m_memAPI->MAPI_flushUndoBuffers();
    m_freshDocument = false;
    emit documentBegun();
    return S_OK;
}

HRESULT ZentraQObject::loadChosenMulti(const QByteArray& file) {
    QStringList multis;
    if (m_memAPI->getAllFileMultiNames(file, multis) != S_OK) return E_FAIL;
    const QString chosen = NS_Utilities::dialogs().item(mainWindow(), tr("Multi data select"), multis);
    if (chosen.isEmpty()) return S_FALSE;
    const WaitCursor cursor;
    // The entry starts with a number counted from one: "3 : Strings" gives index 2.
    return m_memAPI->loadAllFileMulti(file, chosen.section(" : ", 0, 0).toInt() - 1);
}

// A host that loads its project doesn't wait for the user.
void ZentraQObject::tellLeftOut() {
    const auto tellIt = [this] {
        tell(tr("Some voices of the document found no place, and were left out."));
    };
    QMetaObject::invokeMethod(this, tellIt, Qt::QueuedConnection);
}

void ZentraQObject::tell(const QString& text) {
    NS_Utilities::showMessage(mainWindow(), QMessageBox::Warning, {}, text);
}

// What comes out of a file of another kind isn't saved in a document yet.
void ZentraQObject::DSL_eraseCurrentDocument(int kind) {
    m_memAPI->MAPI_flushUndoBuffers();
    // Has to precede documentSaved, which leaves the flags alone while edits are pending.
    m_memAPI->forgetEdits();
    documentSaved();
    m_saved = false;
    m_name.clear();
    // Has to follow documentSaved, which clears the flags. For multi part files and all data,
    // m_dirty becomes true and kAll 1.
    m_dirty = kind != EditorDocument;
    m_memAPI->set(kEditFlag::kAll, m_dirty);
}

void ZentraQObject::DSL_updateDocumentStatus(QString& path) {
    documentSaved();
    m_name = path;
    m_saved = true;
}

void ZentraQObject::newUndoAction() {
    m_memAPI->forgetFocusedWidget();
}

void ZentraQObject::changingMode(int mode) {
    // The models may be in another mode than the one that was announced last: a document brings its own.
    const bool isInMode = m_memAPI->isVoiceMode() == (mode == EditorMode::Voice);
    // Returns only if both the announced mode and the models agree. After modeLeft has stored -1,
    // any real mode gets through.
    if (m_mode.exchange(mode) == mode && isInMode) return;

    // Remembered before the state falls back to Found, as the decisions below need the earlier
    // one.
    const bool wasSynchronised = m_memAPI->isSynchronised();
    if (wasSynchronised) m_memAPI->set(kEditorState::kOnline, OnlineState::Found);
    // A synchronisation that has begun in the other mode would bring that back, or mix the two.
    auto& manager = *m_memAPI->autoSyncManager();
    const bool isTold = !m_memAPI->isInstrumentsMode() && (wasSynchronised || m_memAPI->isSynchronising());
    // A running synchronisation may go on if it doesn't depend on the mode. With none running,
    // there is nothing to renew unless the editor was synchronised.
    const bool goesOn = manager.isRunning() ? !manager.dependsOnMode() : !wasSynchronised;
    // So would one that has begun when nothing of the user's was at stake, as the instrument was in another
    // mode.
    const auto isAtStake = [&] {
        return manager.isRunning() && manager.receivesProgram() &&
               m_memAPI->usersWork().isWithin(CSyncManager::Current);
    };
    // Asked before and after the switch, because the answer can change with the mode.
    const bool wasAtStake = isAtStake();
    m_memAPI->switchEditorMode(mode);
    // Told successfully, the instrument is synchronised anew; if telling fails, it ends here.
    // Otherwise a synchronisation goes on unless the switch itself put work at stake: false before
    // and true after leads to a restart.
    if (isTold ? m_memAPI->sendModeToInstrument() != S_OK : goesOn && (wasAtStake || !isAtStake())) return;
    // Asked before cancel, which would change the answer.
    const bool startsAnew = manager.isRunning() || manager.isWaiting();
    manager.cancel();
    m_memAPI->usersWork().setModeIsShared(true);
    m_memAPI->setOnlineSyncSuppressed(false);
    m_memAPI->startOnlineSync(startsAnew, startsAnew);
}

// Runs directly on the timer's thread, so postNews takes the transfer's number at expiry. Queued
// first, a late expiry could be charged to the next transfer.
void ZentraQObject::bulkTimeOut() {
    emitBulkError(Bulk::Error::TimeOut);
}

// The instrument is gone when it is silent for a second period.
void ZentraQObject::heartBeatTimeOut() {
    // Restarts the timer directly, since startHeartBeatTimer would clear the flag just set and the
    // second expiry would never be recognised.
    if (!m_missedHeartBeat.exchange(true)) return m_heartBeat.startTimer();
    goOffline();
}

void ZentraQObject::goOffline() {
    // Asked before kOnline changes: only a lost synchronisation makes an offer due.
    if (m_memAPI->isSynchronised()) m_memAPI->setOfferDue();
    if (m_memAPI->get(kEditorState::kOnline) == OnlineState::Offline) return;
    m_memAPI->set(kEditorState::kOnline, OnlineState::Offline);
    emit selfJob(false);
}

// Others stay as they are: at a port that can only receive, they would be offered a synchronisation as often
// as they decline it.
void ZentraQObject::messagesLost() {
    m_memAPI->instrumentReturns();
    if (!m_memAPI->isSynchronised() && !isBulkTransmitting()) return;
    goOffline();
    m_memAPI->endWaits();
    m_memAPI->autoSyncManager()->messagesLost();
    m_memAPI->dataSyncManager()->messagesLost();
    // Asked again, as the steps above may have ended the transfer.
    if (isBulkTransmitting()) emitBulkError(Bulk::Error::General);
}

void ZentraQObject::editFlagChanged(int flag) {
    DSL_setDocumentDirty(flag != 0);
}

void ZentraQObject::callOffPreventOpenSyncDialog() {
    m_memAPI->setOnlineSyncSuppressed(false);
    // An instrument found while offers were suppressed gets its offer by going offline, since its
    // next answer then brings it.
    if (m_memAPI->isOfferDue() && m_memAPI->get(kEditorState::kOnline) == OnlineState::Found) goOffline();
}
