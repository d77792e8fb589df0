#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_elementlfoeq.h"

// The LFO and the equaliser of an element.
class ElementLFOEQ final : public CElementEditor {
    Q_OBJECT

public:
    explicit ElementLFOEQ(ScreenHost* host);

public slots:
    void widgetShowHide() override;

private:
    Ui::ElementLFOEQ m_ui;
};
