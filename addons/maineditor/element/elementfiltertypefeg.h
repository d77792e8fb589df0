#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_elementfiltertypefeg.h"

// The filter of an element, and its envelope.
class ElementFilterTypeFEG final : public CElementEditor {
    Q_OBJECT

public:
    explicit ElementFilterTypeFEG(ScreenHost* host);

public slots:
    void widgetShowHide() override;

private:
    Ui::ElementFilterTypeFEG m_ui;
};
