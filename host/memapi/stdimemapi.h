/*
 * Provides the common base of parameter memories and the task object that reports changes to it. A
 * deriving class stores the values and then calls notifyObservers, directly or through
 * MemAPITask::alertProxy, to reach the observers registered under the parameter's key. The
 * observer lists are guarded by the recursive lock that MAPI_lock and MAPI_tryLock expose, while
 * the flags and the host's pointers are atomic and read without it.
 */
#pragma once

#include "host/memapi/imemapi.h"

#include <QPointer>

#include <atomic>
#include <mutex>
#include <unordered_map>

// What every parameter memory has: its lock, its observers, and what the host handed over. Operations that
// belong to a product answer E_NOTIMPL, or nothing, until a deriving class gives them a meaning.
class SONORAK_MEMAPI_EXPORT StdIMemAPI : public IMemAPI {
public:
    // Defined in the source file because deleting m_task needs the complete MemAPITask, which
    // comes further down in this header.
    StdIMemAPI();
    ~StdIMemAPI() override;

    virtual HRESULT initialize();
    // Deriving classes call it last: from then on nobody is told anything.
    virtual HRESULT terminate();

    HRESULT MAPI_stringList(int, QStringList*) override { return E_NOTIMPL; }
    HRESULT MAPI_translateErrorCode(HRESULT code, QString* text) override;
    HRESULT MAPI_forceRecursiveUpdate(QWidget* root) override;
    HRESULT MAPI_associateEditor(std::int16_t, std::int16_t, std::int16_t, int, const QUuid&, int) override {
        return E_NOTIMPL;
    }
    HRESULT MAPI_getAssociatedEditor(std::int16_t, std::int16_t, std::int16_t, int, QUuid&, int&) override {
        return E_NOTIMPL;
    }
    HRESULT MAPI_registerWindowControl(const char*, const QUuid&, int) override { return E_NOTIMPL; }
    HRESULT MAPI_sendWindowControl(const char*, std::uint16_t) override { return E_NOTIMPL; }
    HRESULT MAPI_performUndoRedo(bool) override { return E_NOTIMPL; }
    HRESULT MAPI_save4undo(TMemProxy*) override { return E_NOTIMPL; }
    HRESULT MAPI_pushUndoObject(std::unique_ptr<QBuffer> records) override;
    HRESULT MAPI_flushUndoBuffers() override { return E_NOTIMPL; }
    HRESULT MAPI_recallFeatureSet(std::uint32_t*, char16_t**, std::uint32_t*, bool*,
                                  std::uint32_t*) override {
        return E_NOTIMPL;
    }
    HRESULT MAPI_cancelRecall() override { return E_NOTIMPL; }
    // Kept for callers to ask; notifyObservers does not look at it.
    bool MAPI_ignoreIntermediateChanges() override { return m_ignoresIntermediateChanges; }
    HRESULT MAPI_setIgnoreIntermediateChanges(bool ignore) override;
    int MAPI_closingDown(bool begin) override;
    // Null until a deriving class fills m_qself; MAPI_signalSlot and MAPI_slotSignal fail until
    // then.
    QObject* MAPI_qself() override { return m_qself.get(); }
    std::uint32_t MAPI_online() override { return m_online; }
    HRESULT MAPI_setOnline(std::uint32_t flags) override;
    HRESULT MAPI_registerObserver(TMemProxyBasic* observer, std::uint32_t key,
                                  TObserverProxy* proxy) override;
    HRESULT MAPI_unregisterObserver(TMemProxyBasic* observer, std::uint32_t key) override;
    TMemProxyBasic* MAPI_findObserver(std::uint32_t key, HRESULT* error) override;
    void MAPI_lock(bool lock) override;
    // Does not wait. After a true answer the same thread has to call MAPI_lock(false).
    bool MAPI_tryLock() override { return m_lock.try_lock(); }
    // Calls are counted, so two suspends need two resumes.
    void MAPI_suspendNotifications(bool suspend) override { m_suspensions += suspend ? 1 : -1; }
    bool MAPI_blocked() override { return false; }
    HRESULT MAPI_associate(TMIDIProxyInOut* proxy, IPrefsQuery* prefs, int index,
                           IClientServices* services) override;
    HRESULT MAPI_setWorkspace(QWidget* workspace) override;
    QWidget* MAPI_workspace(HRESULT* error) override;
    // Null for any index, in keeping with MAPI_proxiesNeeded, which asks for none.
    TMIDIProxyInOut* MAPI_ioProxy(int) const override { return nullptr; }
    std::uint32_t MAPI_proxiesNeeded() const override { return 0; }
    IClientServices* MAPI_cs() override { return m_services; }
    IPrefsQuery* MAPI_prefs() override { return m_prefs; }
    HRESULT MAPI_blinkingTimer(bool* lit, HRESULT* error) override;
    HRESULT MAPI_signalSlot(const char* signal, QObject* receiver, const char* slot, bool connect) override;
    HRESULT MAPI_slotSignal(const char* slot, QObject* sender, const char* signal, bool connect) override;
    HRESULT MAPI_serviceFrequentTasks() override { return E_NOTIMPL; }
    // S_FALSE is a success code: the message was not acted on, but that is no error.
    HRESULT MAPI_MPNotify(const tagMPMSG&) override { return S_FALSE; }
    HRESULT MAPI_saveViaStream(QDataStream&) override { return E_NOTIMPL; }
    HRESULT MAPI_loadViaStream(QDataStream&) override { return E_NOTIMPL; }
    // Succeeds without writing to either flag, so a caller has to set both beforehand.
    HRESULT MAPI_getIndParamEditState(std::int16_t, std::int16_t, std::int16_t, bool&, bool&) override {
        return S_OK;
    }
    HRESULT MAPI_saveIStream(IStream*) override { return E_NOTIMPL; }
    HRESULT MAPI_loadIStream(IStream*) override { return E_NOTIMPL; }
    HRESULT MAPI_readMIDIFromPort(int, const void*, int, bool, bool) override { return E_NOTIMPL; }
    HRESULT MAPI_setPortsFromPreferences() override { return E_NOTIMPL; }
    HRESULT MAPI_getAD824FromInpatch(std::int16_t, std::int16_t, std::int16_t, bool*, TSingleBaseAddress*,
                                     HRESULT*) override {
        return E_NOTIMPL;
    }
    HRESULT MAPI_setAD824FromInpatch(std::int16_t, std::int16_t, std::int16_t, int) override {
        return E_NOTIMPL;
    }
    HRESULT MAPI_reqMeterData(bool, TMemProxyBasic*, std::int16_t, std::int16_t, std::int16_t) override {
        return E_NOTIMPL;
    }
    // Leaves the length as it is; null and E_NOTIMPL tell that there is no table.
    const std::uint8_t* MAPI_meterTable(int table, int& length, HRESULT* error) override;
    HRESULT MAPI_reqTimeCodeCounter(bool, TMemProxyBasic*) override { return E_NOTIMPL; }
    QObject* MAPI_fsNotifier(HRESULT* error) override;
    bool MAPI_guideMode() override { return false; }
    int MAPI_knobMode() override { return 0; }
    int MAPI_sliderMode() override { return 0; }
    // Gives 1 while the count is zero or less, and 0 while suspends outnumber resumes: after two
    // suspends and one resume the count is 1 and the answer 0.
    int MAPI_suspended() override { return m_suspensions <= 0; }

    // Lets every observer of a parameter process its change, before it returns on the GUI thread, and as soon
    // as that comes to it otherwise.
    void notifyObservers(const TSingleBaseAddress& address);

protected:
    // What a call with an `error` writes there.
    static void report(HRESULT* error, HRESULT result) {
        // Callers that do not want the result may pass null.
        if (error) *error = result;
    }

    // Can serve as parent for objects that should go with the memory; the destructor resets it
    // before the observer lists go.
    std::unique_ptr<QObject> m_qself;
    std::unique_ptr<MemAPITask> m_task;
    std::atomic<IPrefsQuery*> m_prefs = nullptr; // of the host, which may take them back on any thread
    std::atomic<IClientServices*> m_services = nullptr;

private:
    // Gives observers access to forgetObserver, which other classes cannot call.
    friend class TMemProxyBasic;
    void forgetObserver(TMemProxyBasic& observer);

    // Recursive because notifyObservers holds it while observers run, and these may register,
    // unregister or set values in turn.
    std::recursive_mutex m_lock;
    // By observerKey, in order of registration. The observers are not owned, and an entry here has
    // its counterpart in the observer's m_keys.
    std::unordered_map<std::uint32_t, std::vector<TMemProxyBasic*>> m_observers;
    std::atomic<bool> m_closingDown = false;
    std::atomic<int> m_suspensions = 0;
    std::atomic<std::uint32_t> m_online = 0;
    std::atomic<bool> m_ignoresIntermediateChanges = false;
    // Turns null when the widget is destroyed, after which MAPI_workspace reports E_FAIL.
    QPointer<QWidget> m_workspace;
};

// Tells the observers of a parameter memory what changed.
class SONORAK_MEMAPI_EXPORT MemAPITask {
public:
    // The memory is not owned and has to outlive the calls to alertProxy that come before stop().
    explicit MemAPITask(StdIMemAPI* memAPI) : m_memAPI(memAPI) {}
    virtual ~MemAPITask();

    // From now on nobody is told anything.
    virtual void stop() { m_stopped = true; }

    // Does nothing after stop(). Before that it ends in notifyObservers, with the same rules for
    // threads.
    void alertProxy(std::int16_t block, std::int16_t param, std::int16_t index);

private:
    StdIMemAPI* m_memAPI;
    std::atomic<bool> m_stopped = false;
};
