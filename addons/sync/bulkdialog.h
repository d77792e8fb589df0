#pragma once

#include "addons/sync/transferdialog.h"
#include "widgets/forms/ui_bulkdialog.h"

#include <optional>

class CSimpleNotifier;

// Transfers chosen data, in one direction, while the editor is online.
class BulkDialog final : public TransferDialog {
    Q_OBJECT

public:
    struct Choice {
        bool isReceiving = false;
        bool current = true, global = false;
        std::array<bool, 4> userBanks{};
        bool userDrum = false, favorites = false;
    };

    // The choice is the one that the dialog opens with, and leaves behind.
    BulkDialog(AddOn& addOn, Choice& choice);

protected:
    void prepareDialog() override;
    bool canStart() const override;
    bool prepareTransfer(CSyncManager& manager) override;
    void dialogClosing() override;

private slots:
    void updateState();

private:
    Choice choice() const;
    void setAll(bool on);
    void showDirection();
    // Editor and instrument are in the same mode.
    bool modesAgree() const;

    Ui::BulkDialog m_ui;
    Choice& m_kept;
    CSimpleNotifier* m_online = nullptr;
    CSimpleNotifier* m_instrumentMode = nullptr;
};
