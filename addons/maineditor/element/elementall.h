/*
 * Declares the screen that holds one row for each of eight elements and passes the part, a refresh
 * and the mark of the wave library on to them.
 */
#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_elementall.h"

class ElementAllParam;

// What matters most of all elements of a part's voice.
class ElementAll final : public CPartEditor {
    Q_OBJECT

public:
    explicit ElementAll(ScreenHost* host);

    void setPart(int part) override;
    void refresh() override;
    void setLibraryMark(bool open, int element) override;
    QStringList copyExcludeList() override;

public slots:
    void widgetShowHide() override;

private:
    Ui::ElementAll m_ui;
    // The index is the number of the element. The rows are children of the screen, which deletes
    // them.
    std::array<ElementAllParam*, 8> m_rows;
    CSimpleNotifier* m_partPan;
};
