/*
 * Carries out the menu commands of the main editor and decides which of them are possible. The
 * can...() methods judge by mode, edit flags, open library and running comparison.
 * updateMenuEnable() brings their answers into the host's menus, and the do...() methods ask again
 * before they act, since the menus may lag behind. Copy and paste go to the area that last took
 * the copy focus, except that an open library comes first. Overlays that take the controls from
 * the user share setOverlay(), which also locks the menu bar.
 */
#include "addons/addon.h"
#include "addons/maineditor/ceditor.h"
#include "addons/maineditor/copiedpart.h"
#include "addons/maineditor/filters.h"
#include "addons/maineditor/mainwindow.h"
#include "addons/maineditor/modesync.h"
#include "addons/maineditor/panels.h"
#include "addons/maineditor/treeandinfo.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/tmemproxy.h"

#include <QApplication>
#include <QBuffer>
#include <QClipboard>
#include <QLabel>
#include <QMainWindow>
#include <QMenuBar>
#include <QMimeData>
#include <QPainter>

#include <algorithm>

namespace {

constexpr const char* mainFeatures = "{95304b36-33f5-4803-b8d7-8dffc9e2c22b}";
constexpr const char* initFeatures = "{e3d8c25a-d22e-4f31-bc92-eb36645b1d80}";
constexpr const char* storeFeatures = "{3372118d-df1e-44f0-94af-c0dce4c1cd2d}";
// An index means something only together with its feature: 2 is the part's initialization under
// initFeatures, the global store under storeFeatures and undo under mainFeatures.
constexpr int initMixing = 1, initPart = 2, hardwareUtility = 4, storeGlobal = 2, storeMixing = 3,
              storeVoice = 4;
constexpr int undoItem = 2, redoItem = 3, copyItem = 4, pasteItem = 5, mixingCompareItem = 6,
              voiceCompareItem = 7;

QString translated(const char* text) {
    return QCoreApplication::translate("mainEditorAddOn", text);
}

// The action of a feature's item, wherever it lies in the menu.
QAction* findAction(QMenu* menu, const QVariant& data) {
    // Searches depth first and compares an entry before its submenu. The result is null when
    // nothing carries the data.
    for (QAction* action : menu->actions()) {
        if (action->data() == data) return action;
        if (QAction* found = action->menu() ? findAction(action->menu(), data) : nullptr) return found;
    }
    return nullptr;
}

void enableAll(QMenu* menu, bool enabled) {
    for (QAction* action : menu->actions()) {
        action->setEnabled(enabled);
        if (action->menu()) enableAll(action->menu(), enabled);
    }
}

} // namespace

// Menus of the host

QAction* MainEditorIEditorExtensions::menuAction(const char* title, const char* feature, int index) const {
    // Null when the host has no services, doesn't know the menu or has no such item; the callers
    // have to test for it.
    QMenu* menu = nullptr;
    if (!services() || failed(services()->menu(translated(title), &menu))) return nullptr;
    return findAction(menu, featureData(QUuid::fromString(QLatin1String(feature)), index));
}

void MainEditorIEditorExtensions::trigger(const char* feature, int index) {
    if (QAction* action = menuAction("&Edit", feature, index)) {
        action->setEnabled(true); // as the caller has found; the menus may not have followed yet
        action->trigger();
    }
}

void MainEditorIEditorExtensions::updateMenuEnable(bool now) {
    // Put off until the event loop runs again, so callers in the middle of a change don't have
    // their half-finished state evaluated.
    if (!now) return m_menuUpdate.start(0);
    QWidget* workspace = nullptr;
    if (!m_memAPI || !services() || failed(services()->mainEditorWindow(&workspace)) || !workspace) return;
    auto* frame = qobject_cast<QMainWindow*>(workspace->parentWidget());
    if (!frame) return;
    // While the bar is locked it is disabled as a whole and its items keep their state. They are
    // judged anew by the first update after the lock has gone.
    frame->menuBar()->setEnabled(!m_memAPI->isMenuBarLocked());
    if (m_memAPI->isMenuBarLocked()) return;

    const auto enableMenu = [this](const char* title, bool enabled) {
        QMenu* menu = nullptr;
        if (succeeded(services()->menu(translated(title), &menu))) enableAll(menu, enabled);
    };
    const auto enable = [this](const char* title, const char* feature, int index, bool enabled) {
        if (QAction* action = menuAction(title, feature, index)) action->setEnabled(enabled);
    };
    // Whole menus come first, single items after them. With a library open, for instance, the Edit
    // menu is switched off completely, and then Copy comes back if the library can copy. In the
    // other order, enableAll() would undo the single decisions.
    enableMenu("&File", !m_libraryOpen);
    enableMenu("&Edit", !m_libraryOpen);
    enableMenu("&Bulk", !m_libraryOpen && !isComparing());
    enable("&File", initFeatures, hardwareUtility, !m_libraryOpen && isOnline());
    enable("&Edit", mainFeatures, undoItem, canUndo());
    enable("&Edit", mainFeatures, redoItem, canRedo());
    enable("&Edit", mainFeatures, copyItem, canCopy());
    enable("&Edit", mainFeatures, pasteItem, canPaste());
    enable("&Edit", mainFeatures, mixingCompareItem, canMixingCompare());
    enable("&Edit", mainFeatures, voiceCompareItem, canVoiceCompare());
    enable("&Edit", initFeatures, initMixing, canInitializeMixing());
    enable("&Edit", initFeatures, initPart, canInitializePartVoice());
    enable("&Edit", storeFeatures, storeGlobal, canStoreGlobal());
    enable("&Edit", storeFeatures, storeMixing, canStoreMixing());
    enable("&Edit", storeFeatures, storeVoice, canStoreVoice());

    // These items concern the mixing of a multi, so voice mode hides them rather than greying them
    // out.
    const auto showInMultiMode = [this](const char* feature, int index) {
        if (QAction* action = menuAction("&Edit", feature, index)) action->setVisible(!voiceMode());
    };
    showInMultiMode(initFeatures, initMixing);
    showInMultiMode(storeFeatures, storeMixing);
    showInMultiMode(mainFeatures, mixingCompareItem);
    if (QAction* action = menuAction("&Edit", initFeatures, initPart))
        action->setText(
            QCoreApplication::translate("CEventFilter", voiceMode() ? "I&nitialize Current Voice..."
                                                                    : "I&nitialize Current Part Voice..."));
}

void MainEditorIEditorExtensions::checkCompareActions() {
    const auto check = [this](int index, Compare kind) {
        QAction* action = menuAction("&Edit", mainFeatures, index);
        if (!action) return;
        action->setCheckable(true);
        // Both items are compared with the same running kind, so at most one of them is checked.
        action->setChecked(m_comparison.running() == kind);
    };
    check(mixingCompareItem, Compare::mixing);
    check(voiceCompareItem, Compare::voice);
}

// What can be done now

bool MainEditorIEditorExtensions::canUndoRedo(bool undo) const {
    // Compared with S_OK rather than tested for success, because another success code such as
    // S_FALSE has to count as no.
    return m_memAPI && !m_libraryOpen && !isComparing() && m_memAPI->canUndoRedo(undo) == S_OK;
}

bool MainEditorIEditorExtensions::hasPartContext() const {
    // Voice mode has a single voice, so there is a part to work on even when the common row is
    // chosen.
    return showsPartTab() && (m_choice.hasPart() || voiceMode());
}

bool MainEditorIEditorExtensions::canMixingCompare() const {
    // A comparison that runs can be ended whatever the other conditions say; otherwise the user
    // could get stuck in it. They matter just for starting one.
    return m_comparison.running() == Compare::mixing ||
           (m_memAPI && !m_libraryOpen && !voiceMode() && m_memAPI->get(kEditFlag::kAll));
}

bool MainEditorIEditorExtensions::canVoiceCompare() const {
    return m_comparison.running() == Compare::voice || (m_memAPI && !m_libraryOpen && hasPartContext() &&
                                                        m_memAPI->get(kEditFlag::kVoice.at(editedPart())));
}

bool MainEditorIEditorExtensions::canCopyOrPaste(CopyFocus focus, bool paste) const {
    if (!m_memAPI || isComparing()) return false;
    // An open library decides alone, whatever the focus says, and only a voice library takes part.
    if (m_libraryOpen) {
        Library* library = openedLibrary();
        return library && m_libraryKind == LibraryKind::voice &&
               (paste ? library->canPaste() : library->canCopy());
    }
    switch (focus) {
    case CopyFocus::mixer:
        return !voiceMode() && showsPartTab() && selection() == Selection::part &&
               (!paste || (m_clipboardPart && m_clipboardPart->fits(*m_memAPI, currentPart())));
    case CopyFocus::tree:
        return paste ? m_tree->canPaste() : m_tree->canCopy();
    case CopyFocus::screen:
        return m_editor && (paste ? m_editor->canPaste() : m_editor->canCopy());
    default:
        return false;
    }
}

void MainEditorIEditorExtensions::takeCopyFocus(const CEditor& screen) {
    if (&screen == m_editor) m_copyFocus = CopyFocus::screen;
}

QObject* MainEditorIEditorExtensions::makeCopyMenu(QObject* parent) {
    return new CEditCopyableEventFilter(this, parent);
}

// Moves the copy focus to the area under the point. Elsewhere the result is false and the old
// focus stays.
bool MainEditorIEditorExtensions::focusAt(const QPoint& global) {
    switch (areaAt(global)) {
    case Area::library:
        m_copyFocus = CopyFocus::library;
        return true;
    case Area::mixer:
        m_copyFocus = CopyFocus::mixer;
        return true;
    case Area::tree:
        m_copyFocus = CopyFocus::tree;
        return true;
    case Area::editor:
        m_copyFocus = CopyFocus::screen;
        return true;
    default:
        return false;
    }
}

bool MainEditorIEditorExtensions::canDrumInitialize(const QPoint& global) {
    // The order matters: selectDrumKeyAt() selects a key as well as answering, so it runs only
    // when initializing is possible at all.
    return !isComparing() && canInitializePartVoice() && m_keyboard->selectDrumKeyAt(global);
}

// Commands

void MainEditorIEditorExtensions::doUndo() {
    if (canUndo()) m_memAPI->MAPI_performUndoRedo(true);
}
void MainEditorIEditorExtensions::doRedo() {
    if (canRedo()) m_memAPI->MAPI_performUndoRedo(false);
}
void MainEditorIEditorExtensions::doMultiInitialize() {
    // The condition is tested here because trigger() enables the action by force and would run it
    // in any state.
    if (canInitializeMixing()) trigger(initFeatures, initMixing);
}
void MainEditorIEditorExtensions::doVoiceInitialize() {
    if (canInitializePartVoice()) trigger(initFeatures, initPart);
}
void MainEditorIEditorExtensions::doGlobalStore() {
    if (canStoreGlobal()) trigger(storeFeatures, storeGlobal);
}
void MainEditorIEditorExtensions::doMultiStore() {
    if (canStoreMixing()) trigger(storeFeatures, storeMixing);
}
void MainEditorIEditorExtensions::doVoiceStore() {
    if (canStoreVoice()) trigger(storeFeatures, storeVoice);
}
void MainEditorIEditorExtensions::doDrumInitializekey() {
    m_keyboard->initializeDrumKey(false);
}
void MainEditorIEditorExtensions::doDrumInitializeKeyWithWav() {
    m_keyboard->initializeDrumKey(true);
}

void MainEditorIEditorExtensions::doCopy() {
    if (!canCopy()) return;
    // Comes before the focus, which may still name the area used before the library was opened.
    if (Library* library = openedLibrary()) return library->doCopy();
    if (m_copyFocus == CopyFocus::tree) m_tree->copy();
    if (m_copyFocus == CopyFocus::screen) m_editor->copy();
    // Tree and screen have done their copying by now; what follows is for the mixer alone.
    if (m_copyFocus != CopyFocus::mixer) return;
    flashPart();
    // The clipboard takes ownership of the data, hence release().
    QApplication::clipboard()->setMimeData(CopiedPart::of(*m_memAPI, currentPart()).toMimeData().release());
    updateMenuEnable();
}

void MainEditorIEditorExtensions::doPaste() {
    if (!canPaste()) return;
    if (Library* library = openedLibrary()) return library->doPaste();
    if (m_copyFocus == CopyFocus::tree) m_tree->paste();
    if (m_copyFocus == CopyFocus::screen) m_editor->paste();
    if (m_copyFocus != CopyFocus::mixer) return;
    flashPart();
    // Lives until the end of the method and so spans the whole paste, which writes many
    // parameters.
    CBulkEditGuard guard(*this, false);
    m_clipboardPart->pasteInto(*m_memAPI, currentPart());
    updateMenuEnable();
}

// Frames the part that was copied, or pasted into, for a moment.
void MainEditorIEditorExtensions::flashPart() {
    // The rows start at 96 and are 27 high, so part 3 is framed at 96 + 27 * 3 = 177.
    m_copyFlash->show({2, 96 + 27 * currentPart(), m_expanded ? 285 : 800, 21});
}

void MainEditorIEditorExtensions::muteAll() {
    if (!m_memAPI) return;
    QList<ParameterAddress> parameters;
    for (int part = 0; part < 16; ++part) parameters << kPartMuteParam8::kMuteSwitch.at(part);
    const bool anyMuted =
        std::ranges::any_of(parameters, [this](const auto& mute) { return m_memAPI->get(mute) != 0; });
    // Saved before anything changes, with the solo switch included, so one undo covers either
    // outcome below.
    saveForUndo(*m_memAPI, parameters + QList<ParameterAddress>{kPartSoloParam8::kSoloSwitch});
    // With solo on, the command only ends solo and leaves the mutes alone; they change at the next
    // call.
    if (m_memAPI->get(kPartSoloParam8::kSoloSwitch))
        return void(m_memAPI->set(kPartSoloParam8::kSoloSwitch, 0));
    // One muted part is enough to unmute all 16; if none is muted, all become muted.
    for (const ParameterAddress& mute : parameters) m_memAPI->set(mute, !anyMuted);
}

void MainEditorIEditorExtensions::soloChange(int part, bool on) {
    if (!m_memAPI) return;
    saveForUndo(*m_memAPI, {kPartSoloParam8::kCurrentSelectPart, kPartSoloParam8::kSoloSwitch});
    // The part and its solo switch belong together, so updates are held back until both are
    // written. They have to be enabled again on the way out.
    m_memAPI->MAPI_setUpdatesEnabled(false);
    m_memAPI->set(kPartSoloParam8::kCurrentSelectPart, part);
    m_memAPI->set(kPartSoloParam8::kSoloSwitch, on);
    m_memAPI->MAPI_setUpdatesEnabled(true);
}

void MainEditorIEditorExtensions::switchElement(int element) {
    // The switch belongs to the elements of a normal voice, so a drum voice is left alone, as is
    // the common row or an audio input.
    if (!m_memAPI || isComparing() || m_drumVoice || selection() != Selection::part) return;
    const ParameterAddress address = kVoiceElementParam8::kElementAssign.of(element).at(editedPart());
    saveForUndo(*m_memAPI, {address});
    m_memAPI->set(address, !m_memAPI->get(address));
}

// Comparing

void MainEditorIEditorExtensions::compare(Compare kind) {
    const bool possible = kind == Compare::mixing ? canMixingCompare() : canVoiceCompare();
    // Nothing is toggled while the left button is held down, as a control may be in the middle of
    // a drag.
    if (m_memAPI && possible && !(QApplication::mouseButtons() & Qt::LeftButton)) m_comparison.toggle(kind);
    // Needed even when nothing was toggled: triggering a checkable action has already flipped its
    // mark, and this sets it back to the truth.
    checkCompareActions();
}

void MainEditorIEditorExtensions::cancelCompare() {
    m_comparison.end();
    checkCompareActions();
}

// After the panels.
void MainEditorIEditorExtensions::followComparison(Compare kind, bool on) {
    m_information.setInfoHideMessage(!on ? "" : kind == Compare::mixing ? "Mixing Compare" : "Voice Compare");
    if (!on) updateSelectPart();
    // Updated at once rather than by the timer, so that the menus fit the comparison before the
    // user can reach them.
    updateMenuEnable(true);
    checkCompareActions();
    setFocus();
}

// What takes the controls from the user

void MainEditorIEditorExtensions::setOverlay(Overlay& overlay, bool on) {
    QWidget* workspace = nullptr;
    if (services()) services()->mainEditorWindow(&workspace);
    // A request for the state that already holds does nothing, so calls to lockMenuBar() come in
    // pairs. Hiding works without a workspace; showing needs one.
    if (!m_memAPI || on == overlay.isShown() || (on && !workspace)) return;
    on ? overlay.show(*workspace) : overlay.hide();
    m_memAPI->lockMenuBar(on);
}

void MainEditorIEditorExtensions::updateLockOverlay() {
    // Two reasons share one overlay. If the instrument stops its audition while it still compares,
    // the overlay stays.
    setOverlay(m_lockOverlay, m_instrumentCompares || m_instrumentAuditions);
}

void MainEditorIEditorExtensions::selfCompare(bool on) {
    m_instrumentCompares = on;
    updateLockOverlay();
}

void MainEditorIEditorExtensions::selfAudition(bool on) {
    // Here the editor drops from online to found instead of covering itself, and the audition
    // isn't noted, so no overlay is left behind.
    if (on && voiceMode() && isOnline())
        return void(m_memAPI->set(kEditorState::kOnline, OnlineState::Found));
    m_instrumentAuditions = on;
    updateLockOverlay();
}

void MainEditorIEditorExtensions::selfJob(bool on) {
    setOverlay(m_jobOverlay, on);
}

void MainEditorIEditorExtensions::waitBulk(bool on) {
    const bool before = m_waitOverlay.isShown();
    setOverlay(m_waitOverlay, on);
    // setOverlay() may have refused or found nothing to do. The ready flag and the modal state
    // change only together with the overlay, so taking and setting the flag stay balanced.
    if (m_waitOverlay.isShown() == before) return;
    if (on)
        m_memAPI->takeReadyFlag();
    else
        m_memAPI->setReadyFlag();
    m_memAPI->setModalState(on);
}
