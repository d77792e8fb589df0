#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_partcommongeneral.h"

// What a part and its voice have in general.
class PartCommonGeneral final : public CPartEditor {
    Q_OBJECT

public:
    explicit PartCommonGeneral(ScreenHost* host);
    ~PartCommonGeneral() override;

    void setMemAPI(ZentraIMemAPI* memAPI) override;

    QStringList copyExcludeList() override;
    QStringList pasteExcludeList() override;

public slots:
    void widgetShowHide() override;

private:
    void nameTunings();
    void showMicroTuning();

    Ui::PartCommonGeneral m_ui;
    CSimpleNotifier *m_tuning, *m_userTuningName;
    int m_userTuning = -1; // whose name is followed
};
