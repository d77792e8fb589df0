#pragma once

#include "addons/dialog.h"
#include "widgets/forms/ui_initmixing.h"

#include <bitset>
#include <optional>

// Initialises the edited multi, or areas of it.
class InitMixing final : public AddOnDialog {
    Q_OBJECT

public:
    struct Choice {
        int from = 0; // in the list: normal, GM, then the templates
        bool master = true, audioInput = true;
        std::bitset<16> parts = ~std::bitset<16>();
    };

    // What was chosen in the last dialog; this one leaves its own choice there.
    InitMixing(AddOn& addOn, std::optional<Choice>& kept);

protected:
    void prepareDialog() override;
    void dialogClosing() override;

private:
    Choice choice() const;
    void choose(const Choice& choice);
    void changed();
    void accept();

    Ui::InitMixing m_ui;
    std::optional<Choice>& m_kept;
    QList<int> m_templates;          // their numbers
    bool m_followsSelection = false; // the selected part is chosen, not by the user
};
