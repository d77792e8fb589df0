#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_multicommonmasterfxeq.h"

class EffectParam;

// The master effect, and the equaliser that everything goes through in the end.
class MultiCommonMasterFXEQ final : public CEditor {
    Q_OBJECT

public:
    explicit MultiCommonMasterFXEQ(ScreenHost* host);

    void setMemAPI(ZentraIMemAPI* memAPI) override;

public slots:
    void widgetShowHide() override;

private:
    Ui::MultiCommonMasterFXEQ m_ui;
    EffectParam* m_page;
};
