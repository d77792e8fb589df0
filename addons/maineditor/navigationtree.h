#pragma once

#include "addons/maineditor/mainwindow.h"

#include <QHash>
#include <QPointer>

#include <functional>

class CRadioButton;

// Tabs, each with items that open screens. The chosen tab and item are joined by a line; what belongs to
// other tabs is dim. The tree makes each screen when it is first opened, and keeps it.
class NavigationTree : public CBgFrame {
    Q_OBJECT

public:
    NavigationTree(QWidget* parent, MainEditorIEditorExtensions& mainWindow);
    ~NavigationTree() override;

    virtual void setMemAPI(ZentraIMemAPI* memAPI);
    void refresh();
    virtual void compareMode(bool on);
    virtual void voiceMode(bool voice) { updateEditFlags(); }

    // The tree is the one that is shown, and so is its screen.
    void selected(bool on);

    // The page that lies open in the tree's effect screen.
    int effectPage() const;
    void setEffectPage(int page);

protected:
    // Opens what is chosen; called when the tree is shown and after each choice.
    virtual void openChosen() = 0;
    // A new screen, and one that is shown again, belong to what the tree is about.
    virtual void bind(CEditor& screen) {}

    // What a click does to the tree's own state; it opens what is chosen then.
    void connectButton(CRadioButton* button, std::function<void()> chosen);
    // The arrow keys lead from a tab to the chosen item, and back.
    void joinByKeys(const QList<CRadioButton*>& tabs, const QList<CRadioButton*>& items);
    virtual void keysMovedTo(const CRadioButton& button) {}

    void open(const char* screenClass);
    CEditor* screen(const char* screenClass);
    CEditor* existing(const char* screenClass) const { return m_screens.value(screenClass); }
    CEditor* current() const { return m_current; }
    bool isActive() const { return m_active; }

    void showLine(const QWidget* tab, const QWidget* item);
    static void showTab(CRadioButton* button, const char* letter);
    static void showItem(CRadioButton* button, const char* name, bool on);

    bool eventFilter(QObject* watched, QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;

    MainEditorIEditorExtensions& m_window;
    ZentraIMemAPI* m_memAPI = nullptr;

protected slots:
    virtual void updateEditFlags();

private:
    void choose(CRadioButton& button);

    struct KeyRow {
        QList<CRadioButton*> tabs, items;
    };

    QHash<QByteArray, QPointer<CEditor>> m_screens;
    QPointer<CEditor> m_current;
    QObject* m_screenMenu;
    QObject* m_buttonMenu;
    QHash<CRadioButton*, std::function<void()>> m_choices;
    QList<KeyRow> m_keyRows;
    QPoint m_lineFrom, m_lineTo;
    int m_effectPage = 0;
    bool m_active = false;
    bool m_comparing = false;
};
