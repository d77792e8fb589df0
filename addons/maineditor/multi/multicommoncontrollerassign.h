#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_multicommoncontrollerassign.h"

// What the ribbon, pedals, knobs and switches of the instrument send.
class MultiCommonControllerAssign final : public CEditor {
    Q_OBJECT

public:
    explicit MultiCommonControllerAssign(ScreenHost* host);

    void setMemAPI(ZentraIMemAPI* memAPI) override;

private:
    Ui::MultiCommonControllerAssign m_ui;
};
