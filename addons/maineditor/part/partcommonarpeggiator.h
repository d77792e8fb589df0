/*
 * Shows one arpeggio at a time: choose moves the controls and m_type to another one, and showType
 * fills the labels from a type number.
 */
#pragma once

#include "addons/maineditor/ceditor.h"
#include "widgets/forms/ui_partcommonarpeggiator.h"

class CopyFlash;

// The arpeggiator of a part. Of its five arpeggios one is chosen and shown; Copy and Paste mean that one.
class PartCommonArpeggiator final : public CPartEditor {
    Q_OBJECT

public:
    explicit PartCommonArpeggiator(ScreenHost* host);
    ~PartCommonArpeggiator() override;

    void setMemAPI(ZentraIMemAPI* memAPI) override;
    void refresh() override;

    bool canCopy() override { return true; }
    bool canPaste() override;
    void copy() override;
    void paste() override;

    QStringList copyExcludeList() override;
    QStringList pasteExcludeList() override;

    void setLibraryMark(bool open, int element) override;

public slots:
    void updateMode() override;
    void widgetShowHide() override;

protected:
    void showEvent(QShowEvent* event) override;

private:
    void choose(int arpeggio);
    void showType(int type);
    void flash();

    Ui::PartCommonArpeggiator m_ui;
    const QPixmap m_tabs;
    // Counts from 0, while the parameter names count from 1.
    int m_arpeggio = 0;
    // All come from follow in the constructor. choose gives m_type a new address; the other three
    // keep theirs.
    CSimpleNotifier *m_type, *m_online, *m_tempoSource, *m_midiSync;
    CopyFlash* m_flash;
};
