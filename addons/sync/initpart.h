#pragma once

#include "addons/dialog.h"
#include "addons/keyplayer.h"
#include "host/memapi/editorstate.h"
#include "widgets/forms/ui_initpart.h"

#include <bitset>

class CSimpleNotifier;

// Initialises the voice of the current part, or some of its elements or drum keys.
class InitPart final : public AddOnDialog {
    Q_OBJECT

public:
    struct Choice {
        bool common = true, wave = true;
        std::bitset<8> elements = ~std::bitset<8>();
        std::bitset<73> drumKeys = ~std::bitset<73>();
    };

    // The choice is the one that the dialog opens with, and leaves behind.
    InitPart(AddOn& addOn, Choice& choice);

protected:
    void prepareDialog() override;
    void dialogClosing() override;

private slots:
    void changed();

private:
    Choice choice() const;
    void choose(const Choice& choice);
    bool isDrum() const { return m_type != 0; }
    int page() const { return isDrum() + 2 * (m_modeBefore == EditorMode::Voice); }
    void accept();

    Ui::InitPart m_ui;
    Choice& m_kept;
    std::optional<KeyPlayer> m_player;
    CSimpleNotifier* m_currentType = nullptr;
    CSimpleNotifier* m_mode = nullptr;
    int m_type = 0, m_modeBefore = 0; // of the voice that the dialog was opened for
};
