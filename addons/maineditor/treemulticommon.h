#pragma once

#include "addons/maineditor/navigationtree.h"
#include "widgets/forms/ui_treemulticommon.h"

// The tree of what all parts have in common. Voice mode has only the global settings, with the master effect
// among them.
class TreeMultiCommon final : public NavigationTree {
    Q_OBJECT

public:
    TreeMultiCommon(QWidget* parent, MainEditorIEditorExtensions& mainWindow);

    void voiceMode(bool voice) override;

    // Four numbers of the window's view state.
    void saveState(QDataStream& stream) const;
    void restoreState(QDataStream& stream);

protected:
    void openChosen() override;

private:
    struct Item {
        CRadioButton* button;
        const char* picture;
        const char* screen;
    };
    struct Group {
        CRadioButton* tab;
        QList<Item> items;
    };

    static int checkedItem(const Group& group);

    Ui::TreeMultiCommon m_ui;
    Group m_groups[2]; // global settings, multi common
    int m_group = 0;
};

// That of an audio input.
class TreeADTessnet final : public NavigationTree {
    Q_OBJECT

public:
    TreeADTessnet(QWidget* parent, MainEditorIEditorExtensions& mainWindow);
    void setPart(int audioInput);

protected:
    void openChosen() override;
    void bind(CEditor& screen) override;

private:
    int m_audioInput = 0;
};
