#pragma once

#include "addons/dialog.h"
#include "addons/sync/syncbar.h"
#include "console/csyncmanager.h"

class COnOffButton;

// What a dialog that drives a synchronisation does: it starts and stops it, tells how it goes, and closes
// after a success. While one runs, it can't be closed and nothing in it can be changed.
class TransferDialog : public AddOnDialog {
    Q_OBJECT

public slots:
    void start();
    void stop();

protected:
    enum State { Ready, Running, Stopped, Completed, Restarting };

    struct Controls {
        COnOffButton *start, *stop, *close;
        CExpress* ring;
        QRect guarded; // where nothing can be changed while a synchronisation runs
    };

    TransferDialog(AddOn& addOn, SyncBar::Purpose purpose, QPoint barPlace);

    void setControls(const Controls& controls);
    void setManager(CSyncManager& manager);
    SyncBar& bar() { return m_bar; }
    State state() const { return m_state; }
    void setState(State state);
    // Shows what can be done in this state.
    void updateControls();

    virtual bool canStart() const = 0;
    // Tells the manager what to transfer; false when there is a reason against it.
    virtual bool prepareTransfer(CSyncManager& manager) = 0;
    // Its success was shown for a moment.
    virtual void completed() { close(); }

    void dialogClosing() override;
    void closeEvent(QCloseEvent* event) override;

private:
    bool mayReplaceVoices();
    void showStep(CSyncManager::SyncFeature feature);
    void showProgress(int percent);
    void showError(Bulk::Error error);
    void finished(int percent);

    SyncBar m_bar;
    QWidget m_guard;
    Controls m_controls{};
    CSyncManager* m_manager = nullptr;
    State m_state = Ready;
    bool m_listens = false; // to the manager, from the start of a transfer of its own to the end
};
