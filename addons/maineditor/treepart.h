#pragma once

#include "addons/maineditor/navigationtree.h"
#include "widgets/forms/ui_treepart.h"

class QLabel;

// The tree of a part. A normal voice has tabs for its eight elements, a drum voice one for the chosen key.
class TreePart final : public NavigationTree {
    Q_OBJECT

public:
    TreePart(QWidget* parent, MainEditorIEditorExtensions& mainWindow);

    void setMemAPI(ZentraIMemAPI* memAPI) override;
    void setPart(int part);
    void voiceMode(bool voice) override;
    void compareMode(bool on) override;

    void arpeggioLibraryOpen(bool open);
    void waveLibraryOpen(bool open, int element);

    // Seven numbers of the window's view state.
    void saveState(QDataStream& stream) const;
    void restoreState(QDataStream& stream);

    // Copies the screens of what was clicked last, or has the keys since: a tab's all, or an item's one.
    bool canCopy() const { return m_scope != Scope::none; }
    bool canPaste() const;
    void copy();
    void paste();

protected:
    void openChosen() override;
    void bind(CEditor& screen) override;
    void keysMovedTo(const CRadioButton& button) override;
    void updateEditFlags() override;

    bool eventFilter(QObject* watched, QEvent* event) override;

private slots:
    void updateDrumKey();
    void updateVoiceChange();

private:
    enum Group { common, element, all };
    enum class Scope { none, tab, item };

    struct Item {
        CRadioButton* button;
        const char* picture;
        const char* screen; // null for one with items below it
    };

    int elementOrKey() const;
    CRadioButton* chosenTab() const;
    const Item& chosenItem() const;
    void chooseTab(Group group, Scope scope);
    void showVoiceType();
    void showPictures();

    QByteArrayList copiedScreens() const;
    QString mimeType() const;
    void flash(const QWidget& button);

    Ui::TreePart m_ui;
    QList<Item> m_commonItems, m_elementItems, m_filterItems, m_amplitudeItems;
    QList<CRadioButton*> m_elements;
    Group m_group = common;
    Scope m_scope = Scope::none;
    int m_part = 0;
    int m_element = 0;
    int m_drumKey = 0;
    bool m_drumVoice = false;
    QPointer<CEditor> m_suspended; // while its part gets another voice
    CSimpleNotifier* m_voiceChange = nullptr;
    CSimpleNotifier* m_voiceFlag = nullptr;
    QLabel* m_switchVeil; // over the element switches, while programs are compared
    CopyFlash* m_flash;
};
