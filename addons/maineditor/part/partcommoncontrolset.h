#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_partcommoncontrolset.h"

// Which controllers turn what in a part's voice, and what the part receives in a multi.
class PartCommonControlSet final : public CPartEditor {
    Q_OBJECT

public:
    explicit PartCommonControlSet(ScreenHost* host);

    void setPart(int part) override;

    QStringList copyExcludeList() override;
    QStringList pasteExcludeList() override;

public slots:
    void widgetShowHide() override;
    void updateVoiceType() override;

private:
    struct Set {
        CVPopup *source, *destination;
        CPluralButtons* elements;
        CDepth* graph;
        CLabelDisplay *left, *centre, *right; // of the graph's scale
    };
    void showSource(const Set& set);
    void nameDestinations();

    Ui::PartCommonControlSet m_ui;
    std::array<Set, 6> m_sets;
};
