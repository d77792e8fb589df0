/*
 * Carries out a recall for the host by driving the synchronisation manager and passing its signals
 * on as progress texts and percentages. The MAPI functions at the end are the way in: they bring
 * the host's call to the recall's thread. m_host is set while a recall runs and guards against a
 * second one. Success, error and cancellation all go through end(), which reports the outcome and
 * gives up the promise that a host thread may be waiting for.
 */
#include "console/ctotalrecall.h"

#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"
#include "host/qtplugserver/hostplugin.h"
#include "platform/sharedmemory.h"
#include "utilities/application.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int Complete = 100;

QString textOf(Bulk::Error error) {
    switch (error) {
    case Bulk::Error::FirmwareVersion:
        return "Firmware Version Error";
    case Bulk::Error::IncorrectHardware:
        return "Incorrect Hardware";
    case Bulk::Error::Busy:
        return "Sync Error - Busy";
    default:
        return "Sync Error";
    }
}

} // namespace

CTotalRecall::CTotalRecall(ZentraIMemAPI& memAPI) : m_memAPI(memAPI), m_manager(*memAPI.autoSyncManager()) {
    moveToThread(memAPI.face()->thread());
    connect(&m_manager, &CSyncManager::syncNext, this, &CTotalRecall::setNext);
    connect(&m_manager, &CSyncManager::syncProgress, this, &CTotalRecall::setProgress);
    connect(&m_manager, &CSyncManager::syncError, this, &CTotalRecall::errorOccured);
    connect(&m_manager, &CSyncManager::syncAbort, this, &CTotalRecall::endSync);
}

void CTotalRecall::start(IMPClientProgressHandler& host, Promise running) {
    // A second recall is refused towards its own host, and the running one goes on undisturbed.
    if (m_host) {
        host.progress(0, 0, Complete, textOf(Bulk::Error::Busy));
        host.end(0, E_FAIL);
        return;
    }
    // This state is set before the manager starts, because its signals may arrive while start() is
    // still running.
    m_host = &host;
    m_running = std::move(running);
    m_progress = 0;
    m_step.clear();
    if (!m_manager.readPreferences()) return end(0, "Failed in the start");
    if (!m_manager.start()) errorOccured(Bulk::Error::Busy); // for other reasons it has ended by now
}

void CTotalRecall::cancel() {
    end(m_progress, "Canceled");
}

void CTotalRecall::setNext(CSyncManager::SyncFeature feature, ZentraEditorMidi::SyncDirection direction) {
    const bool isVoice = m_memAPI.get(kEditorState::kMode) == EditorMode::Voice;
    switch (feature) {
    case CSyncManager::SyncFeature_GlobalData:
        m_step = " Global : ";
        break;
    case CSyncManager::SyncFeature_CurrentData:
        m_step = isVoice ? " Current Voice : " : " Current Mix : ";
        break;
    case CSyncManager::SyncFeature_AllVoices:
        m_step = " Voice : ";
        break;
    default:
        return m_step.clear();
    }
    m_step += direction == ZentraEditorMidi::SyncDirection::Receive ? "Sonorak > PC" : "PC > Sonorak";
}

void CTotalRecall::setProgress(int percent) {
    // 100 is left to end(). So m_progress stays below it, and a cancelled recall is reported as a
    // failure.
    if (!m_host || percent >= Complete) return;
    m_progress = percent;
    m_host->progress(0, percent, Complete, "Synchronizing" + m_step);
}

void CTotalRecall::endSync(int percent) {
    if (percent < Complete) return cancel();
    end(Complete, "Complete");
}

void CTotalRecall::errorOccured(Bulk::Error error) {
    end(0, textOf(error));
}

// The manager reports its end as well, but then nobody listens.
void CTotalRecall::end(int percent, const QString& outcome) {
    auto* host = std::exchange(m_host, nullptr);
    if (!host) return;
    m_manager.finish(false);
    host->progress(0, percent, Complete, outcome);
    if (percent < Complete) host->end(0, E_FAIL);
    // Comes last, as it lets a waiting MAPI_totalRecall() return, and the host's handler has to
    // last until the reports above are made.
    m_running.reset();
}

// What the host calls

HRESULT ZentraIMemAPI::MAPI_totalRecall(void*, bool, std::uint32_t, IMPClientProgressHandler* host,
                                        HRESULT*) {
    if (!host) return E_POINTER;
    auto running = std::make_shared<std::promise<void>>();
    // The promise never gets a value. Its destruction makes the future ready, and wait(), unlike
    // get(), doesn't throw because of that.
    const auto ended = running->get_future();
    if (NS_Utilities::mainThreadRunning()) {
        // Waiting here would block the thread on which the recall has to run.
        m_totalRecall->start(*host, std::move(running));
        return S_OK;
    }
    // The lambda takes over the only reference to the promise; one kept here would make the wait
    // below endless. If start() refuses, its copy and the lambda's are dropped, which ends the
    // wait as well.
    QMetaObject::invokeMethod(
        m_totalRecall.get(),
        [recall = m_totalRecall.get(), host, running = std::move(running)] { recall->start(*host, running); },
        Qt::QueuedConnection);
    ended.wait();
    return S_OK;
}

HRESULT ZentraIMemAPI::MAPI_recallFeatureSet(std::uint32_t* count, char16_t** names, std::uint32_t* current,
                                             bool* flag, std::uint32_t* reserved) {
    constexpr char16_t name[] = u"According to Editor Setting";
    if (count) *count = 0xFFFFFFFF;
    if (names) {
        *names = static_cast<char16_t*>(sharedAllocate(sizeof name));
        // Copies the whole array with its closing zero: 28 characters, for which sizeof gave 56
        // bytes.
        std::ranges::copy(name, *names);
    }
    if (current) *current = 0;
    if (flag) *flag = false;
    if (reserved) *reserved = 0;
    return S_OK;
}

HRESULT ZentraIMemAPI::MAPI_cancelRecall() {
    // Runs at once on the recall's own thread. From another thread it is queued, so S_OK may be
    // returned before the recall has ended.
    QMetaObject::invokeMethod(m_totalRecall.get(), &CTotalRecall::cancel);
    return S_OK;
}
