#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_elementamplitudelevelpanaeg.h"

// The level and pan of an element, and its amplitude envelope.
class ElementAmplitudeLevelPanAEG final : public CElementEditor {
    Q_OBJECT

public:
    explicit ElementAmplitudeLevelPanAEG(ScreenHost* host);

    QStringList copyExcludeList() override;

public slots:
    void widgetShowHide() override;

private:
    void followKeys();

    Ui::ElementAmplitudeLevelPanAEG m_ui;
    CSimpleNotifier* m_partPan;
    int m_sensitivity = 0, m_adjustment = 0; // where the thumbs of their faders stand
};
