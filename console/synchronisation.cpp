/*
 * Decides who may use the connection to the instrument, and starts the online synchronisation. One
 * atomic pointer, m_transferring, names the present user, and is null while there is none. Whoever
 * takes it with beginTransfer() gives it back with endTransfer(), which queues
 * serveWaitingTransfers() so that what had to wait gets its turn. startOnlineSync() goes on in the
 * GUI thread: it leaves its wish in m_deferredSync while the connection is busy, and otherwise
 * starts by itself or leaves the choice to the dialog of the add-on.
 */
#include "console/cmidireceive.h"
#include "console/csynchronousbulksender.h"
#include "console/csyncmanager.h"
#include "console/syncchoice.h"
#include "console/userswork.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/iclientservices.h"
#include "host/memapi/preferences.h"
#include "host/qtplugserver/hostplugin.h"
#include "utilities/application.h"

namespace {

// The window in which the user synchronises editor and instrument. The add-on has the same id.
constexpr QUuid syncFeature{0xE3D8C25A, 0xD22E, 0x4F31, 0xBC, 0x92, 0xEB, 0x36, 0x64, 0x5B, 0x1D, 0x80};
constexpr int syncDialog = 6;

} // namespace

// The ready flag

bool ZentraIMemAPI::takeReadyFlag() {
    return beginTransfer(this);
}

void ZentraIMemAPI::setReadyFlag() {
    endTransfer(this);
}

bool ZentraIMemAPI::beginTransfer(const void* user) {
    const void* nobody = nullptr;
    // Fails also for the user who has it already: there is no nesting.
    return m_transferring.compare_exchange_strong(nobody, user);
}

void ZentraIMemAPI::endTransfer(const void* user) {
    // Only the holder can free it; a call by anyone else changes nothing and serves nobody.
    if (!m_transferring.compare_exchange_strong(user, nullptr)) return;
    // Posted: whoever gives the flag back may take it again at once.
    QMetaObject::invokeMethod(
        face(), [this] { serveWaitingTransfers(); }, Qt::QueuedConnection);
}

bool ZentraIMemAPI::isReading() const {
    return m_transferring == m_receive.get() || m_bulkSender->isLooking();
}

bool ZentraIMemAPI::isStartAwaited() const {
    return m_autoSyncManager->isWaiting() || m_dataSyncManager->isWaiting();
}

bool ZentraIMemAPI::isSynchronising() const {
    // A put-off call with false counts as well, since the optional is asked whether it holds
    // something, not what.
    return m_autoSyncManager->isRunning() || m_deferredSync;
}

bool ZentraIMemAPI::isProgramGoing() const {
    return m_autoSyncManager->sendsProgram() || m_dataSyncManager->sendsProgram() ||
           m_bulkSender->isSendingProgram();
}

bool ZentraIMemAPI::isProgramDue() const {
    return isProgramGoing() || m_bulkSender->isProgramDue();
}

// One that hasn't set off yet comes later anyway.
void ZentraIMemAPI::repeatProgram() {
    if (m_autoSyncManager->hasProgram() || m_dataSyncManager->hasProgram() ||
        m_bulkSender->isSendingProgram())
        m_bulkSender->repeatProgram();
}

void ZentraIMemAPI::instrumentReturns() {
    m_bulkSender->instrumentReturns();
    m_usersWork->instrumentReturns();
}

void ZentraIMemAPI::serveWaitingTransfers() {
    m_receive->resendTurned();
    m_autoSyncManager->startAfterWait();
    m_dataSyncManager->startAfterWait();
    m_bulkSender->proceed();
    // Emptied before the call, since startOnlineSync() fills it again if the connection is busy
    // once more.
    if (const auto on = std::exchange(m_deferredSync, std::nullopt)) startOnlineSync(*on, false);
    m_receive->refresh();
}

void ZentraIMemAPI::endTransfers() {
    m_autoSyncManager->cancel();
    m_dataSyncManager->cancel();
    stopBulk();
    emit face()->bulkEnd(false);
}

// Losses

HRESULT ZentraIMemAPI::MAPI_MPNotify(const tagMPMSG& message) {
    if (message.id != hostMessagesLost) return S_FALSE;
    messagesLost();
    return S_OK;
}

void ZentraIMemAPI::messagesLost() {
    // A synchronisation that begins before the news arrive brings what was lost.
    const auto tell = [this, before = m_onlineSyncs.load()] {
        // With 4 at the loss and 5 by now, one has begun in between, and nothing is said.
        if (m_onlineSyncs == before) face()->messagesLost();
    };
    QMetaObject::invokeMethod(face(), tell, Qt::QueuedConnection);
}

// The online synchronisation

HRESULT ZentraIMemAPI::startOnlineSync(bool on, bool force) {
    if (!NS_Utilities::mainThreadRunning()) {
        // Started again in the GUI thread; S_OK here says only that the call is queued, not how it
        // ends.
        QMetaObject::invokeMethod(
            face(), [=, this] { startOnlineSync(on, force); }, Qt::QueuedConnection);
        return S_OK;
    }
    NS_Utilities::acceptTypedText();
    IClientServices* const services = MAPI_cs();
    IGenericEditorPluginInterface* addOn = nullptr;
    const bool hasDialog = services && services->findAddOn(syncFeature, &addOn) == S_OK;
    QWidget* dialog = nullptr;
    if (hasDialog) services->findEditorWindow(syncFeature, syncDialog, &dialog);
    const bool isBusy = !isReady() && !(dialog && isReading()); // the dialog waits for that by itself
    // S_FALSE leaves nothing behind, while the busy case below remembers the wish.
    if ((dialog && isBusy) || (hasDialog && m_onlineSyncSuppressed)) return S_FALSE;
    m_isOfferDue = false;
    if (isBusy) {
        // The last wish replaces an earlier one, and comes back from serveWaitingTransfers()
        // without force.
        m_deferredSync = on;
        return S_OK;
    }
    if (!preference(Preferences::deviceNumber)) return E_FAIL;
    if (!hasDialog) {
        if (!isSynchronised()) m_autoSyncManager->startAutomatically();
        return S_OK;
    }

    emitCancelLibrary(); // an edited voice comes back before it is asked whose work the program is
    const bool hasData = get(kEditorState::kOnline) != OnlineState::Offline && !m_usersWork->isUntouched();
    // An open dialog sees for itself whether something of the user's is at stake.
    const bool isSafe = (force && dialog) || SyncChoice::areOfferedAsStored(*this);
    // Without force it starts by itself only if hasData; otherwise the user gets the window and
    // decides there.
    const bool starts = on && isSafe && (force || hasData);
    const bool choosesGroups = std::ranges::any_of(
        syncPreferences, [this](const auto& group) { return preference(group.isOn) != 0; });
    if (starts && dialog && (force || choosesGroups)) {
        emit face()->syncDialogRestart();
    } else if (starts && !choosesGroups) {
        // With no group switched on there is nothing to choose, so no window opens.
        m_autoSyncManager->startAutomatically();
    } else if (services->createEditorWindow(syncFeature, syncDialog, &dialog, nullptr, true) == S_OK) {
        if (starts) emit face()->syncDialogStart();
        if (dialog) dialog->repaint();
    }
    return S_OK;
}

void ZentraIMemAPI::setOnlineSyncSuppressed(bool suppressed) {
    m_onlineSyncSuppressed = suppressed;
}

CAutoSyncManager* ZentraIMemAPI::autoSyncManager() {
    return m_autoSyncManager.get();
}

CDataSyncManager* ZentraIMemAPI::dataSyncManager() {
    return m_dataSyncManager.get();
}

CIdentityRequest* ZentraIMemAPI::identityRequest() {
    return m_identityRequest.get();
}
