/*
 * Saves the open editor windows to a stream and opens them again later. Reading a list only queues
 * its rows in m_reopening; a posted call to reopenWindows then opens them one at a time. Hiding
 * keeps such a list in memory, and reopenKeptWindows feeds it back along the same path. While
 * m_busy is set, windows are still being opened, and a request to save or restore leaves the queue
 * alone.
 */
#include "genericeditor/compimpinitialise.h"
#include "genericeditor/cuserinterfaceserver.h"
#include "genericeditor/guicall.h"
#include "genericeditor/tinputoutput.h"
#include "host/memapi/ieditorextensions.h"

#include <algorithm>
#include <utility>

// A list of open windows is a row of QVariants, four for each window: its key, its place, its own state and
// its window state. Four invalid ones end it.

namespace {

constexpr int lowestHeight = 100; // of a window that was saved flat

// The caller must hold the lock, and holds it again on return. User input waits, but other events
// may delete windows or the server itself.
void letEventsRun(IMemAPI& memAPI) {
    memAPI.MAPI_lock(false);
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    memAPI.MAPI_lock(true);
}

} // namespace

HRESULT CUserInterfaceServer::saveEditorWindows(QDataStream* stream) {
    writeWindowList(*stream);
    return S_OK;
}

HRESULT CUserInterfaceServer::restoreEditorWindows(QDataStream* stream) {
    if (!m_busy) readWindowList(*stream);
    return S_OK;
}

HRESULT CUserInterfaceServer::reopenEditorWindows(bool now) {
    if (now)
        reopenKeptWindows();
    else
        scheduleReopen(true);
    return S_OK;
}

void CUserInterfaceServer::writeWindowList(QDataStream& stream) {
    // While windows are being reopened the set is incomplete, so only the end mark is written,
    // which reads back as an empty list.
    if (!m_busy && m_workspace && m_owner.memAPI()) {
        const MemAPILock lock(*m_owner.memAPI());
        for (const QObject* child : m_workspace->children()) {
            const EditorWindow* window = find(child);
            if (!window || !window->kept || window->widget->isHidden()) continue;
            QVariant state;
            if (auto* extensions = dynamic_cast<IEditorExtensions*>(window->widget))
                extensions->saveState(&state);
            stream << QVariant(window->key) << QVariant(QRect(m_workspace->pos(), window->widget->size()))
                   << state << QVariant(static_cast<int>(window->widget->windowState()));
        }
    }
    for (int i = 0; i < 4; ++i) stream << QVariant();
}

void CUserInterfaceServer::readWindowList(QDataStream& stream) {
    std::vector<KeptWindow> windows;
    for (;;) {
        QVariant key, place, state, windowState;
        // The window state is read only to bring the stream to the next row; it isn't applied. A
        // row cut short fails the status check below and is dropped.
        for (QVariant* each : {&key, &place, &state, &windowState}) readPlainValue(stream, *each);
        if (key.isNull() || stream.status() != QDataStream::Ok) break;
        windows.push_back({key.toString(), place.toRect(), state});
    }
    // The first pair takes its ports from the preferences before the windows are queued, the input
    // in ids[0] and the output in ids[1].
    if (TInputOutput* port = m_owner.portObject(0)) {
        QUuid ids[2];
        m_owner.preferences().midiPort(&ids[0], false);
        m_owner.preferences().midiPort(&ids[1], true);
        port->bindPorts(ids, 0);
    }
    m_reopening = std::move(windows);
    scheduleReopen(true);
}

void CUserInterfaceServer::keepWindowsOnHide() {
    m_keptWindows.clear();
    if (m_busy || !m_owner.memAPI()) return;
    QDataStream stream(&m_keptWindows, QIODevice::WriteOnly);
    // reopenKeptWindows has to set the same stream version, or the values may not read back.
    stream.setVersion(QDataStream::Qt_4_8);
    writeWindowList(stream);
}

void CUserInterfaceServer::reopenKeptWindows() {
    if (!NS_Utilities::mainThreadRunning()) return;
    // The exchange empties the kept list, so it is restored once at most.
    if (const QByteArray kept = std::exchange(m_keptWindows, {}); !kept.isEmpty()) {
        QDataStream stream(kept);
        stream.setVersion(QDataStream::Qt_4_8);
        restoreEditorWindows(&stream);
    }
    scheduleReopen(false);
}

void CUserInterfaceServer::scheduleReopen(bool force) {
    // With nothing to open, the interface counts as busy only if a reopening is already posted.
    if (!force && !m_owner.opensStartFeatures && m_reopening.empty()) {
        m_owner.uiBusy = m_reopenPosted;
        return;
    }
    // The flag lets several requests share one posted call, and the QPointer covers this object's
    // deletion before that call runs.
    if (!std::exchange(m_reopenPosted, true))
        postToGuiThread([self = QPointer(this)] {
            if (self) self->reopenWindows();
        });
}

// The memory's lock is open between the windows, so that they appear one after the other.
void CUserInterfaceServer::reopenWindows() {
    const QPointer self(this);
    // Cleared at the start, so that a request made while events run below posts a further call.
    m_reopenPosted = false;
    m_owner.uiBusy = true;
    if (m_workspace && m_owner.memAPI()) {
        m_busy = true;
        m_owner.opensStartFeatures = false;
        // The start features open only when no saved windows are queued.
        if (m_reopening.empty()) openStartFeatures();
        while (self && m_workspace && !m_reopening.empty()) {
            KeptWindow next = std::move(m_reopening.front());
            m_reopening.erase(m_reopening.begin());
            // A saved size of 800 by 1 opens as 800 by 100.
            if (next.place.height() <= 1) next.place.setHeight(lowestHeight);

            IMemAPI& memAPI = *m_owner.memAPI();
            const MemAPILock lock(memAPI);
            letEventsRun(memAPI);
            // The events may have deleted this object, so no member may be touched before this
            // check.
            if (!self) return;
            const QPointer window = openFromKey(next.key, {true, nullptr, &next.place, true});
            if (auto* extensions = dynamic_cast<IEditorExtensions*>(window.data()))
                extensions->restoreState(&next.state);
            letEventsRun(memAPI);
            if (!self) return;
            delete m_startPicture.data();
            if (window) window->show();
        }
        if (!self) return;
        destroyHiddenWindows();
        // Cleared before the announcement, so that a list can be saved or restored in answer to
        // it.
        m_busy = false;
        m_owner.announceUiStage(IGenericEditorPluginInterface::windowsReopened);
    }
    m_owner.uiBusy = false;
}

QWidget* CUserInterfaceServer::openFromKey(const QString& key, const Opening& opening) {
    // A key holds the feature's number, then the add-on's id: "6;{id}" opens feature 6 of that
    // add-on. A key with fewer parts or an id that isn't loaded gives null.
    const QStringList parts = key.split(';', Qt::SkipEmptyParts);
    if (parts.size() < 2) return nullptr;
    QWidget* window = nullptr;
    Opening own = opening;
    own.out = &window;
    for (const LoadedAddOn& addOn : m_owner.addOns())
        if (addOn.id == QUuid(parts[1])) openFeature(addOn, parts[0].toInt(), own);
    return window;
}
