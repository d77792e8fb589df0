#pragma once

#include "console/bulktypes.h"
#include "console/csyncmanager.h"

#include <future>
#include <memory>

class IMPClientProgressHandler;

// Brings editor and instrument back into step for a project of the host, in the way that the user has chosen
// for the online synchronisation. The host hears how it gets on.
//
// Lives on the GUI thread.
class CTotalRecall final : public QObject {
    Q_OBJECT

public:
    // Given up when the recall is over, which breaks it.
    using Promise = std::shared_ptr<std::promise<void>>;

    explicit CTotalRecall(ZentraIMemAPI& memAPI);

    void start(IMPClientProgressHandler& host, Promise running);
    void cancel();

private:
    void setNext(CSyncManager::SyncFeature feature, ZentraEditorMidi::SyncDirection direction);
    void setProgress(int percent);
    void endSync(int percent);
    void errorOccured(Bulk::Error error);
    void end(int percent, const QString& outcome);

    ZentraIMemAPI& m_memAPI;
    CAutoSyncManager& m_manager;
    IMPClientProgressHandler* m_host = nullptr; // while a recall runs
    Promise m_running;
    QString m_step;
    int m_progress = 0;
};
