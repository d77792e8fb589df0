#pragma once

#include "console/activesenserequest.h"
#include "console/bulktypes.h"
#include "console/ctimerthread.h"
#include "console/export.h"
#include "console/midimessages.h"
#include "modelservice/modelserviceqobject.h"

#include <functional>

class QTimer;
class ZentraIMemAPI;

// The console as the GUI thread sees it: its signals, the editor's document, and the watch over the
// instrument.
//
// The emit operations may be called on every thread. Signals of transfers reach their receivers on the GUI
// thread.
class SONORAK_CONSOLE_EXPORT ZentraQObject final : public ModelServiceQObject {
    Q_OBJECT

public:
    explicit ZentraQObject(ZentraIMemAPI* memAPI);
    ~ZentraQObject() override;

    // What needs the GUI thread.
    void initialize();

    void emitUpdateUndoRedoStatus() { emit updateUndoRedoStatus(); }
    void emitBeforeTypeChange() { emit beforeTypeChange(); }
    void emitCancelCompare() { emit cancelCompare(); }
    void emitCancelLibrary() { emit cancelLibrary(); }
    void emitMeterLevelReceived(ZentraEditorMidi::Address meter, int levels) {
        emit meterLevelReceived(meter, levels);
    }
    void emitWaitBulk(bool wait) { emit waitBulk(wait); }
    void emitPerformedUndoRedo(bool undo, const QList<IMemAPI::TSingleBaseAddress>& addresses) {
        emit performedUndoRedo(undo, addresses);
    }
    void emitNoteOn(int channel, int key, int velocity);
    void emitNoteOff(int channel, int key, int velocity);

    // News of a transfer. They are posted, and dropped when the transfer is stopped before they arrive.
    void emitBulkTypeChange(Bulk::BulkType type);
    void emitBulkProgress(int percent);    // 100 also ends the transfer
    void emitBulkError(Bulk::Error error); // also ends the transfer
    void forgetTransfer();
    bool isBulkTransmitting() const; // somebody has taken the ready flag

    // The watch over a transfer, and over the instrument: each of its messages starts that one again.
    void startBulkTimer();
    void stopBulkTimer();
    void startHeartBeatTimer();
    void stopHeartBeatTimer();
    // The instrument has left the mode that the editor was told last, and what it played there.
    void modeLeft() { m_mode = -1; }
    void goOffline(); // until the next answer of the instrument, which offers a synchronisation
    void messagesLost();
    // Edits that follow each other quickly become one step back.
    void startUndoTimer();

    void clearAllEditFlags();
    void clearInsEffArpSw();
    // Nothing counts as edited any more, but for what was edited while the document was written.
    void documentSaved();
    // Tells the user that a loaded document had more than the store could take.
    void tellLeftOut();

    // A fresh document has been neither saved nor loaded.
    bool isFreshDocument() const { return m_freshDocument; }

    bool eventFilter(QObject* watched, QEvent* event) override;

    // Kinds of documents: the editor's own, those of the older instrument's multi part editor, and files with
    // all data of this instrument, of which one multi is loaded. Only the first can be saved.
    void DSL_newSession() override;
    HRESULT DSL_loadTest(QDataStream& stream, int kind) override;
    HRESULT DSL_saveViaStream(QDataStream& stream, int kind) override;
    HRESULT DSL_loadViaStream(QDataStream& stream, int kind) override;
    void DSL_eraseCurrentDocument(int kind) override;
    void DSL_updateDocumentStatus(QString& path) override;

signals:
    void performedUndoRedo(bool undo, QList<IMemAPI::TSingleBaseAddress> addresses);
    void updateUndoRedoStatus();
    void beforeTypeChange();
    void cancelCompare();
    void cancelLibrary();
    void bulkTypeChange(Bulk::BulkType type);
    void bulkProgress(int percent);
    void bulkError(Bulk::Error error);
    void bulkEnd(bool ok);
    void waitBulk(bool wait);
    void voiceChanged(int part);
    void voiceStored(int part); // at the panel, which has chosen it there
    void meterLevelReceived(ZentraEditorMidi::Address meter, int levels); // one in each byte
    void selfCompare(bool on);
    void selfAudition(bool on);
    void selfJob(bool on);
    void disableMenuBar();
    void enableMenuBar();
    void syncDialogStart();
    void syncDialogRestart();
    void noteOn(int channel, int key, int velocity);
    void noteOff(int channel, int key, int velocity);
    void noteAllOff();
    void modeChanging(bool begins);
    void portReconfigured();
    void documentBegun();   // a new one, or a loaded one
    void projectRestored(); // by the host, with its preferences

public slots:
    void newUndoAction();
    void changingMode(int mode);
    void bulkTimeOut();
    void heartBeatTimeOut();
    void editFlagChanged(int flag);
    void callOffPreventOpenSyncDialog();

private:
    HRESULT loadChosenMulti(const QByteArray& file);
    QWidget* mainWindow() const;
    void tell(const QString& text);
    void postNews(std::function<void()> news);

    ZentraIMemAPI* m_memAPI;
    std::atomic<int> m_transfer = 0; // counts those that were stopped
    std::atomic<int> m_lastProgress = -1;
    std::atomic<bool> m_freshDocument = true;
    std::atomic<int> m_mode = 0;

    CTimerThread m_heartBeat{3000};
    CTimerThread m_bulkWatch{10000};
    std::atomic<bool> m_missedHeartBeat = false;
    std::unique_ptr<ActiveSenseRequest> m_activeSense;
    std::unique_ptr<QTimer> m_undoTimer;
};
