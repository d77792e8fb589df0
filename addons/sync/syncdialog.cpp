#include "addons/sync/syncdialog.h"

#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/follow.h"
#include "host/memapi/iprefsquery.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/conoffbutton.h"
#include "widgets/cradiobutton.h"

#include <QTimer>

SyncDialog::SyncDialog(AddOn& addOn) : TransferDialog(addOn, SyncBar::Synchronizing, {220, 426}) {
    m_ui.setupUi(this);
    NS_Utilities::adjustFont(this);
}

void SyncDialog::prepareDialog() {
    m_panel = new SetupUpper(*this, *memAPI(), SetupUpper::Purpose::Synchronisation);
    m_panel->move(225, 81);
    m_panel->loadSettings();
    m_panel->show();
    setControls({m_ui.btnStart, m_ui.btnStop, m_ui.btnClose, m_ui.frameEnter, {217, 125, 580, 264}});
    setManager(*memAPI()->autoSyncManager());
    updateControls();
    connect(m_panel, &SetupUpper::updatePortEnable, this, &SyncDialog::updateControls);
    follow(*memAPI(), *this, kEditorState::kOnline, [this] { updateOffer(); });
    follow(*memAPI(), *this, kEditorState::kModeOnHardwareSide, [this] {
        if (state() != Running && state() != Completed) m_panel->showCurrentAnew();
    });
    connect(memAPI()->autoSyncManager(), &CSyncManager::syncAbort, this, &SyncDialog::updateOffer,
            Qt::QueuedConnection);
    connect(memAPI()->face(), &ZentraQObject::syncDialogStart, this, &SyncDialog::start);
    connect(memAPI()->face(), &ZentraQObject::syncDialogRestart, this, &SyncDialog::restart);
    connect(memAPI()->face(), &ZentraQObject::documentBegun, m_panel, &SetupUpper::showGroupsAnew);
}

// The instrument has another mode, say, or was switched on again.
void SyncDialog::updateOffer() {
    if (state() != Running && state() != Completed) m_panel->updateGroups();
}

// What would replace other work of the user's than he has agreed to waits for him.
void SyncDialog::restart() {
    const bool isAgreed = m_panel->followMode();
    bar().setPercent(0);
    setState(isAgreed ? Restarting : Stopped);
    if (isAgreed) QTimer::singleShot(1, this, &SyncDialog::start);
}

// Another mode may have been chosen at the instrument in the last moment. In one that the editor doesn't know,
// the player is left alone.
void SyncDialog::completed() {
    const int online = memAPI()->get(kEditorState::kOnline);
    if (online == OnlineState::Synchronised) return void(close());
    const bool isKnown = EditorMode::isKnown(memAPI()->get(kEditorState::kModeOnHardwareSide));
    if (online == OnlineState::Found && isKnown) return restart();
    bar().setPercent(0);
    setState(Stopped);
}

bool SyncDialog::prepareTransfer(CSyncManager& manager) {
    if (!m_panel->applySettings()) return false;
    for (std::size_t i = 0; i < m_panel->groups().size(); ++i) {
        const auto [isOn, toEditor] = m_panel->groups()[i].choice();
        manager.groupDirection[i] = toEditor;
        manager.groupEnabled[i] = isOn;
    }
    return true;
}

void SyncDialog::dialogClosing() {
    TransferDialog::dialogClosing();
    // For a moment the console doesn't open it again.
    constexpr int pauseMilliseconds = 2000;
    memAPI()->setOnlineSyncSuppressed(true);
    QTimer::singleShot(pauseMilliseconds, memAPI()->face(), &ZentraQObject::callOffPreventOpenSyncDialog);
    m_panel->applySettings();
    if (IPrefsQuery* preferences = memAPI()->MAPI_prefs()) preferences->keep();
}
