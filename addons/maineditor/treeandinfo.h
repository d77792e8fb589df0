#pragma once

#include "widgets/cbgframe.h"
#include "widgets/forms/ui_treeandinfo.h"

class MainEditorIEditorExtensions;
class NavigationTree;
class TreeADTessnet;
class TreeMultiCommon;
class TreePart;
class ZentraIMemAPI;

// The column beside a screen: one of three trees, and below it what the pointer is over.
class TreeAndInfo final : public CBgFrame {
    Q_OBJECT

public:
    TreeAndInfo(QWidget& parent, MainEditorIEditorExtensions& mainWindow);

    void setMemAPI(ZentraIMemAPI* memAPI);
    void refresh();

    // 13 numbers of the window's view state.
    void saveState(QDataStream& stream) const;
    void restoreState(QDataStream& stream);

    bool canCopy() const;
    bool canPaste() const;
    void copy();
    void paste();

    COnOffButton* slideButton() const { return m_ui.slideScreenButton; }
    CLabelDisplay* information() const { return m_ui.info; }

    void arpeggioLibraryOpen(bool open);
    void waveLibraryOpen(bool open, int element);

private slots:
    void infoVisible(bool visible);

private:
    void followChoice();
    void show(NavigationTree* tree);

    MainEditorIEditorExtensions& m_window;
    ZentraIMemAPI* m_memAPI = nullptr;
    Ui::TreeAndInfo m_ui;
    TreeMultiCommon* m_multiCommon;
    TreePart* m_part;
    TreeADTessnet* m_audioInput;
    NavigationTree* const m_trees[3]; // as the view state numbers them
    NavigationTree* m_shown = nullptr;
    bool m_voiceMode = false;
};
