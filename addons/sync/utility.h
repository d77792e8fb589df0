#pragma once

#include "addons/dialog.h"
#include "widgets/forms/ui_utility.h"

// The instrument's own settings for tuning and MIDI, while the editor is online.
class Utility final : public AddOnDialog {
    Q_OBJECT

public:
    explicit Utility(AddOn& addOn);

protected:
    void prepareDialog() override;

private slots:
    void onlineChanged(int state);

private:
    void accept();
    void updateTune();

    Ui::Utility m_ui;
};
