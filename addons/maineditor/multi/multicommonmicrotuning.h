#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_multicommonmicrotuning.h"

// The user's micro tunings, one at a time.
class MultiCommonMicroTuning final : public CEditor {
    Q_OBJECT

public:
    explicit MultiCommonMicroTuning(ScreenHost* host);
    ~MultiCommonMicroTuning() override;

    void setMemAPI(ZentraIMemAPI* memAPI) override;

public slots:
    void setMicroTuningNumber(int tuning);
    void initializeMicroTuning(); // one step of the history

private:
    Ui::MultiCommonMicroTuning m_ui;
};
