#pragma once

#include "addons/dialog.h"
#include "widgets/forms/ui_setup.h"

class SetupUpper;

// The user's preferences: the instrument's ports, the mouse, and the keyboard on the screen.
class Setup final : public AddOnDialog {
    Q_OBJECT

public:
    explicit Setup(AddOn& addOn);

protected:
    void prepareDialog() override;

private:
    void accept();

    Ui::Setup m_ui;
    SetupUpper* m_panel = nullptr;
};
