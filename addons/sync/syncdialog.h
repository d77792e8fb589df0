#pragma once

#include "addons/sync/setupupper.h"
#include "addons/sync/transferdialog.h"
#include "widgets/forms/ui_syncdialog.h"

// Takes the editor online. The console opens it when an instrument answers, or the user by the online button.
class SyncDialog final : public TransferDialog {
    Q_OBJECT

public:
    explicit SyncDialog(AddOn& addOn);

protected:
    void prepareDialog() override;
    bool canStart() const override { return m_panel && m_panel->portsUsable(); }
    bool prepareTransfer(CSyncManager& manager) override;
    void dialogClosing() override;
    void completed() override;

private slots:
    void updateOffer();

private:
    void restart();

    Ui::SyncDialog m_ui;
    SetupUpper* m_panel = nullptr;
};
