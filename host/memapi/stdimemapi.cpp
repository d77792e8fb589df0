/*
 * Keeps observers in lists by parameter key and passes a change on to those under its key:
 * directly on the GUI thread, through a posted event from other threads. A registration is
 * recorded both here and in the observer, so the two sides have to change together, under the
 * lock. That lock stays held while observers run. What the host hands over, such as preferences,
 * services and workspace, is just stored for later callers.
 */
#include "host/memapi/stdimemapi.h"

#include "host/memapi/tmemproxy.h"
#include "platform/environment.h"

#include <QBuffer>
#include <QCoreApplication>
#include <QThread>
#include <QVarLengthArray>
#include <QWidget>

#include <algorithm>

namespace {

constexpr std::uint32_t blinkMilliseconds = 500;

// Null for a code without a text of its own, which makes MAPI_translateErrorCode show the number.
const char* textOf(HRESULT code) {
    switch (code) {
    case S_OK:
        return "The operation has succeeded.";
    case E_ABORT:
        return "The operation was cancelled.";
    case E_ACCESSDENIED:
        return "Access was denied.";
    case E_INVALIDARG:
        return "The data is not valid.";
    case E_NOTIMPL:
        return "The operation is not available.";
    case E_OUTOFMEMORY:
        return "There is not enough memory.";
    case E_FAIL:
        return "The operation has failed.";
    default:
        return nullptr;
    }
}

} // namespace

StdIMemAPI::StdIMemAPI() = default;

StdIMemAPI::~StdIMemAPI() {
    // Comes before the loop below, while the observer lists still stand, so that observers owned
    // by m_qself can leave them as they die.
    m_qself.reset(); // with the observers that belong to it
    const std::lock_guard guard(m_lock);
    // Observers that outlive the memory are left without keys, so none refers to a list that is
    // about to go.
    for (auto& [key, observers] : m_observers)
        for (TMemProxyBasic* observer : observers) observer->m_keys.clear();
}

HRESULT StdIMemAPI::initialize() {
    return S_OK;
}

HRESULT StdIMemAPI::terminate() {
    m_closingDown = true;
    return S_OK;
}

// A code without a text is padded to eight hexadecimal digits: 1 becomes "Error 0x00000001.". The
// cast formats a negative failure code as its plain 32 bits.
HRESULT StdIMemAPI::MAPI_translateErrorCode(HRESULT code, QString* text) {
    if (!text) return E_POINTER;
    const char* known = textOf(code);
    *text = known ? QString(known)
                  : QStringLiteral("Error 0x%1.").arg(static_cast<std::uint32_t>(code), 8, 16, QChar('0'));
    return S_OK;
}

HRESULT StdIMemAPI::MAPI_forceRecursiveUpdate(QWidget* root) {
    if (!root) return E_POINTER;
    const MemAPILock lock(*this);
    // Widgets may remove others when they are shown.
    const QObjectList children = root->findChildren<QObject*>();
    // A guarded pointer turns null when its widget is deleted, and the cast below then skips it.
    // The root comes last.
    QList<QPointer<QObject>> widgets(children.begin(), children.end());
    widgets.append(root);
    for (const QPointer<QObject>& widget : widgets)
        if (auto* proxy = dynamic_cast<TMemProxy*>(widget.data()))
            proxy->process(nullptr, MemOperation::changed, 1);
    return S_OK;
}

HRESULT StdIMemAPI::MAPI_pushUndoObject(std::unique_ptr<QBuffer>) {
    return E_NOTIMPL;
}

HRESULT StdIMemAPI::MAPI_setIgnoreIntermediateChanges(bool ignore) {
    m_ignoresIntermediateChanges = ignore;
    return S_OK;
}

// True starts closing down for good, as nothing resets the flag; false just asks. The answer is 1
// before closing has begun and 0 afterwards, also after terminate().
int StdIMemAPI::MAPI_closingDown(bool begin) {
    if (begin) m_closingDown = true;
    return !m_closingDown;
}

HRESULT StdIMemAPI::MAPI_setOnline(std::uint32_t flags) {
    m_online = flags;
    return S_OK;
}

// A key the observer already holds returns S_OK without a second entry, so one change does not
// reach it twice.
HRESULT StdIMemAPI::MAPI_registerObserver(TMemProxyBasic* observer, std::uint32_t key, TObserverProxy*) {
    if (!observer) return E_POINTER;
    const MemAPILock lock(*this);
    if (std::ranges::count(observer->m_keys, key)) return S_OK;
    m_observers[key].push_back(observer);
    observer->m_keys.push_back(key);
    observer->m_observed = this;
    return S_OK;
}

// The observer's own keys decide: one it does not hold gives E_FAIL. An emptied list stays in the
// map, which notifyObservers relies on.
HRESULT StdIMemAPI::MAPI_unregisterObserver(TMemProxyBasic* observer, std::uint32_t key) {
    if (!observer) return E_POINTER;
    const MemAPILock lock(*this);
    if (!std::erase(observer->m_keys, key)) return E_FAIL;
    std::erase(m_observers[key], observer);
    return S_OK;
}

void StdIMemAPI::forgetObserver(TMemProxyBasic& observer) {
    const MemAPILock lock(*this);
    for (const std::uint32_t key : observer.m_keys) std::erase(m_observers[key], &observer);
    observer.m_keys.clear();
}

// Answers with the observer registered longest. An emptied list counts as none, like a key that
// was never used.
TMemProxyBasic* StdIMemAPI::MAPI_findObserver(std::uint32_t key, HRESULT* error) {
    const MemAPILock lock(*this);
    const auto found = m_observers.find(key);
    const bool any = found != m_observers.end() && !found->second.empty();
    report(error, any ? S_OK : E_FAIL);
    return any ? found->second.front() : nullptr;
}

void StdIMemAPI::notifyObservers(const TSingleBaseAddress& address) {
    const MemAPILock lock(*this);
    const auto found = m_observers.find(observerKey(address));
    if (found == m_observers.end()) return;
    // Without an application object there is no event loop to post to, so observers are called on
    // the current thread.
    const bool direct = !qApp || qApp->thread() == QThread::currentThread();

    // Observers may come and go while others are told.
    const std::vector<TMemProxyBasic*>& observers = found->second;
    // One registered while others are told is not in this copy and waits for the next change.
    const QVarLengthArray<TMemProxyBasic*, 32> told(observers.begin(), observers.end());
    for (TMemProxyBasic* observer : told) {
        // An earlier observer may have removed or destroyed this one, so the live list is searched
        // before the pointer is used. The reference to it holds, as lists are not erased from the
        // map and a rehash does not move them.
        if (std::ranges::find(observers, observer) == observers.end()) continue;
        if (direct)
            observer->process(nullptr, MemOperation::changed, 0);
        else
            MAPI_postObserverEvent(this, observer);
    }
}

void StdIMemAPI::MAPI_lock(bool lock) {
    if (lock)
        m_lock.lock();
    else
        m_lock.unlock();
}

// Null preferences replace the earlier ones, whereas null services leave the earlier ones in
// place.
HRESULT StdIMemAPI::MAPI_associate(TMIDIProxyInOut*, IPrefsQuery* prefs, int, IClientServices* services) {
    const MemAPILock lock(*this);
    m_prefs = prefs;
    if (services) m_services = services;
    return S_OK;
}

HRESULT StdIMemAPI::MAPI_setWorkspace(QWidget* workspace) {
    m_workspace = workspace;
    return S_OK;
}

QWidget* StdIMemAPI::MAPI_workspace(HRESULT* error) {
    report(error, m_workspace ? S_OK : E_FAIL);
    return m_workspace;
}

// Derived from the clock, so callers blink in step without a shared timer: 0 to 499 ms is lit, 500
// to 999 dark, and 1250 / 500 = 2 is even, so lit again.
HRESULT StdIMemAPI::MAPI_blinkingTimer(bool* lit, HRESULT* error) {
    report(error, lit ? S_OK : E_POINTER);
    if (!lit) return E_POINTER;
    *lit = millisecondCount() / blinkMilliseconds % 2 == 0;
    return S_OK;
}

// Fails until a deriving class has filled m_qself. Disconnecting also fails if there was no such
// connection.
HRESULT StdIMemAPI::MAPI_signalSlot(const char* signal, QObject* receiver, const char* slot, bool connect) {
    if (!m_qself || !receiver) return E_FAIL;
    const bool done = connect ? static_cast<bool>(QObject::connect(m_qself.get(), signal, receiver, slot))
                              : QObject::disconnect(m_qself.get(), signal, receiver, slot);
    return done ? S_OK : E_FAIL;
}

HRESULT StdIMemAPI::MAPI_slotSignal(const char* slot, QObject* sender, const char* signal, bool connect) {
    if (!m_qself || !sender) return E_FAIL;
    const bool done = connect ? static_cast<bool>(QObject::connect(sender, signal, m_qself.get(), slot))
                              : QObject::disconnect(sender, signal, m_qself.get(), slot);
    return done ? S_OK : E_FAIL;
}

const std::uint8_t* StdIMemAPI::MAPI_meterTable(int, int&, HRESULT* error) {
    report(error, E_NOTIMPL);
    return nullptr;
}

QObject* StdIMemAPI::MAPI_fsNotifier(HRESULT* error) {
    report(error, E_NOTIMPL);
    return nullptr;
}

MemAPITask::~MemAPITask() = default;

// The address takes the index before the parameter: block 1, param 2, index 0 becomes {1, 0, 2}.
void MemAPITask::alertProxy(std::int16_t block, std::int16_t param, std::int16_t index) {
    if (!m_stopped) m_memAPI->notifyObservers({block, index, param});
}
