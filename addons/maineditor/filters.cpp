/*
 * Defines the context menus of the main window and the on-screen keys as tables of rows, with
 * rules for when a row is visible or disabled. The main window's menus share one table, and their
 * classes differ in which rows they show and in what they choose before opening. Whether a row can
 * be used is asked of the window in one place for all of these.
 */
#include "addons/maineditor/filters.h"

#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/mainwindow.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cradiobutton.h"

#include <algorithm>
#include <array>

namespace {

// The values are row numbers of mainEditorMenu, so both must keep the same order, separators
// included; a row added to one alone would shift the rules of those after it.
enum Row {
    undo,
    redo,
    copy,
    paste,
    separator1,
    initializeMixing,
    initializePartVoice,
    initializeVoice,
    separator2,
    storeGlobal,
    storeMixing,
    storeVoice,
    separator3,
    mixer,
    edit,
};

// The two voice rows share their slot and shortcut; fitsSelection() lets through at most one of
// them.
constexpr CEventFilter::Entry mainEditorMenu[] = {
    {"&Undo", "doUndo()", "Ctrl+Z"},
    {"&Redo", "doRedo()", "Ctrl+Y"},
    {"&Copy", "doCopy()", "Ctrl+C"},
    {"&Paste", "doPaste()", "Ctrl+V"},
    {},
    {"&Initialize Current Mixing...", "doMultiInitialize()", "Ctrl+Delete"},
    {"I&nitialize Current Part Voice...", "doVoiceInitialize()", "Delete"},
    {"I&nitialize Current Voice...", "doVoiceInitialize()", "Delete"},
    {},
    {"Store Global", "doGlobalStore()"},
    {"Store Mixing...", "doMultiStore()"},
    {"&Store Voice...", "doVoiceStore()"},
    {},
    {"&Mixer", "mixerMode()", "Ctrl+Right"},
    {"&Edit", "editMode()", "Ctrl+Left"},
};

constexpr CEventFilter::Entry keyboardMenu[] = {
    {"Initialize key", "doDrumInitializekey()"},
    {"Initialize key(with Wave)", "doDrumInitializeKeyWithWav()"},
};

// What concerns no part.
constexpr std::array general{undo, redo, storeGlobal, storeMixing, mixer, edit};

bool isGeneral(int row) {
    return std::ranges::find(general, row) != general.end();
}

} // namespace

CMainEditorEventFilter::CMainEditorEventFilter(MainEditorIEditorExtensions* mainWindow, QObject* parent)
    : CEventFilter(mainWindow, mainEditorMenu, parent), m_window(*mainWindow) {}

bool CMainEditorEventFilter::isEntryVisible(int) {
    return true;
}

bool CMainEditorEventFilter::fitsSelection(int row, bool withMixing) const {
    // Decided before the selection is looked at, so this row can show with no part selected.
    if (row == initializeMixing) return withMixing && !m_window.voiceMode();
    if (m_window.selection() != Selection::part) return isGeneral(row);
    // With a part selected, one of the remaining rows is dropped: initializePartVoice in voice
    // mode, initializeVoice otherwise.
    return row != (m_window.voiceMode() ? initializePartVoice : initializeVoice);
}

bool CMainEditorEventFilter::isEntryDisabled(int row) {
    switch (row) {
    case undo:
        return !m_window.canUndo();
    case redo:
        return !m_window.canRedo();
    case copy:
        return !m_window.canCopyAt(position());
    case paste:
        return !m_window.canPasteAt(position());
    case initializeMixing:
        return !m_window.canInitializeMixing();
    case initializePartVoice:
    case initializeVoice:
        return !m_window.canInitializePartVoice();
    case storeGlobal:
        return !m_window.canStoreGlobal();
    case storeMixing:
        return !m_window.canStoreMixing();
    case storeVoice:
        return !m_window.canStoreVoice();
    case mixer:
        return !m_window.canSwitchToMixerMode();
    case edit:
        return !m_window.canSwitchToEditMode();
    // Only the separators get here.
    default:
        return false;
    }
}

bool CMixerOtherEventFilter::isEntryVisible(int row) {
    return isGeneral(row) || (row == initializeMixing && !window().voiceMode());
}

bool CEditEventFilter::isEntryVisible(int row) {
    return row != copy && row != paste && fitsSelection(row, false);
}

bool CEditCopyableEventFilter::isEntryVisible(int row) {
    // Copy and paste are tested first because fitsSelection() would refuse them when no part is
    // selected.
    return row == copy || row == paste || fitsSelection(row, false);
}

void CEditCopyableEventFilter::aboutToOpen(QObject* watched) {
    if (auto* button = qobject_cast<CRadioButton*>(watched)) button->click();
}

bool CTreeRadioEventFilter::isEntryVisible(int row) {
    const bool nothingSelected = window().selection() == Selection::nothing;
    // fitsSelection() already allows copy and paste for a part; this adds the case where nothing
    // is selected, and any other selection still hides them.
    return (nothingSelected && (row == copy || row == paste)) || fitsSelection(row, false);
}

void CTreeRadioEventFilter::aboutToOpen(QObject* watched) {
    if (auto* button = qobject_cast<CRadioButton*>(watched)) m_choose(*button);
}

CKeyboardEventFilter::CKeyboardEventFilter(MainEditorIEditorExtensions* mainWindow, QObject* parent)
    : CEventFilter(mainWindow, keyboardMenu, parent), m_window(*mainWindow) {}

bool CKeyboardEventFilter::isEntryDisabled(int) {
    // One answer serves both rows, since it depends on the position and not on the row.
    return !m_window.canDrumInitialize(position());
}
