#pragma once

#include "addons/dialog.h"
#include "widgets/clibrarylist.h"
#include "widgets/forms/ui_storesuperclass.h"
#include "widgets/forms/ui_storeuserbanklist.h"

class CSimpleNotifier;

// Stores the voice of the current part, or the multi, in a place that the user chooses.
class Store final : public AddOnDialog {
    Q_OBJECT

public:
    enum Kind { voice, multi };

    Store(AddOn& addOn, Kind kind);

    HRESULT setMemAPI(IMemAPI* memAPI) override;

protected:
    void prepareDialog() override;

private slots:
    void changed();

private:
    struct Place {
        int bank;
        int program;
    };

    void fillVoices();
    void fillMultis();
    void accept();
    void cancel();
    HRESULT store(const Place& place);

    const Kind m_kind;
    Ui::StoreSuperClass m_ui;
    Ui::StoreUserBankList m_scroll;
    CLibraryList* m_list = nullptr;
    QList<Place> m_places; // of the items
    CSimpleNotifier* m_mode = nullptr;
    CSimpleNotifier* m_online = nullptr;
    CSimpleNotifier* m_type = nullptr;
    int m_part = 0, m_modeBefore = 0, m_typeBefore = 0;
    bool m_storing = false;
};
