#pragma once

#include "addons/ceventfilter.h"

#include <functional>

class CRadioButton;
class MainEditorIEditorExtensions;

// The context menus of the main window. Their rows differ by where the user clicks.

class CMainEditorEventFilter : public CEventFilter {
public:
    CMainEditorEventFilter(MainEditorIEditorExtensions* mainWindow, QObject* parent);

protected:
    bool isEntryVisible(int row) override;
    bool isEntryDisabled(int row) override;

    // Whether a row is shown for what is selected; the row's own rules come first.
    bool fitsSelection(int row, bool withMixing) const;

    MainEditorIEditorExtensions& window() const { return m_window; }

private:
    MainEditorIEditorExtensions& m_window;
};

// On the window itself and the keyboard.
class CMixerOtherEventFilter final : public CMainEditorEventFilter {
public:
    using CMainEditorEventFilter::CMainEditorEventFilter;

protected:
    bool isEntryVisible(int row) override;
};

// On screens, trees and the frame around them.
class CEditEventFilter : public CMainEditorEventFilter {
public:
    using CMainEditorEventFilter::CMainEditorEventFilter;

protected:
    bool isEntryVisible(int row) override;
};

// On screens with a clipboard of their own.
class CEditCopyableEventFilter final : public CEditEventFilter {
public:
    using CEditEventFilter::CEditEventFilter;

protected:
    bool isEntryVisible(int row) override;
    void aboutToOpen(QObject* watched) override;
};

// On the tabs and items of the trees: what is clicked is chosen first.
class CTreeRadioEventFilter final : public CMainEditorEventFilter {
public:
    using Choose = std::function<void(CRadioButton& button)>;

    CTreeRadioEventFilter(MainEditorIEditorExtensions* mainWindow, QObject* parent, Choose choose)
        : CMainEditorEventFilter(mainWindow, parent), m_choose(std::move(choose)) {}

protected:
    bool isEntryVisible(int row) override;
    void aboutToOpen(QObject* watched) override;

private:
    const Choose m_choose;
};

// On the rows of the mixers and their select buttons: the row is chosen first.
class CBarEventFilter final : public CMainEditorEventFilter {
public:
    using Choose = std::function<void()>;

    CBarEventFilter(MainEditorIEditorExtensions* mainWindow, QObject* parent, Choose choose)
        : CMainEditorEventFilter(mainWindow, parent), m_choose(std::move(choose)) {}

protected:
    bool isEntryVisible(int row) override { return fitsSelection(row, true); }
    void aboutToOpen(QObject*) override { m_choose(); }

private:
    const Choose m_choose;
};

// On the on-screen keys.
class CKeyboardEventFilter final : public CEventFilter {
public:
    CKeyboardEventFilter(MainEditorIEditorExtensions* mainWindow, QObject* parent);

protected:
    bool isEntryDisabled(int row) override;

private:
    MainEditorIEditorExtensions& m_window;
};
