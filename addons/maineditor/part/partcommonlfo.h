#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_partcommonlfo.h"

// The LFO that all elements of a part's voice share, and the wave that the user draws for it.
class PartCommonLFO final : public CPartEditor {
    Q_OBJECT

public:
    explicit PartCommonLFO(ScreenHost* host);
    ~PartCommonLFO() override;

    void setPart(int part) override;
    QStringList copyExcludeList() override;

public slots:
    void widgetShowHide() override;
    void updateVoiceType() override;

private:
    void connectGraph();
    void connectTemplates();
    void nameDestinations();

    Ui::PartCommonLFO m_ui;
    std::array<CTextSlider*, 16> m_steps; // of the user's wave
};
