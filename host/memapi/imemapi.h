#pragma once

#include "host/memapi/export.h"
#include "platform/unknown.h"

#include <QDataStream>
#include <QPixmap>
#include <QStringList>
#include <QUuid>

#include <memory>
#include <string>
#include <vector>

class IClientServices;
class IMPClientProgressHandler;
class IPrefsQuery;
class MemAPITask;
class QBuffer;
class QWidget;
class TMIDIProxyInOut;
class TMemProxy;
class TMemProxyBasic;
struct IStream;
struct TObserverProxy;
struct TResponseHandler;
struct tagMPMSG;

inline constexpr GUID IID_IMemAPI{
    0x276D36C7, 0xA738, 0x442A, {0xA2, 0xE4, 0xA5, 0x4D, 0x6C, 0x41, 0xE3, 0x04}};

// The parameter memory of an instrument: everything that windows and add-ons read, write and observe.
//
// A parameter's address is three numbers. They are stored as block, index, parameter, but calls take them as
// block, parameter, index. Calls with an `error` write 0 or a failure there when one is given.
class SONORAK_MEMAPI_EXPORT IMemAPI : public IUnknown {
public:
    struct TSingleBaseAddress {
        std::int16_t block = -1;
        std::int16_t index = -1;
        std::int16_t param = -1;

        friend bool operator==(const TSingleBaseAddress&, const TSingleBaseAddress&) = default;
        friend std::size_t qHash(const TSingleBaseAddress& address, std::size_t seed = 0) {
            return qHashMulti(seed, address.block, address.index, address.param);
        }
    };

    // One item of a named address. It serves the channels from the first one on.
    struct TChannelAddress : TSingleBaseAddress {
        std::int16_t firstChannel = 0;
        std::int16_t channelCount = 0;
    };

    // What a named address was parsed into.
    using TCompleteAddress = std::vector<TChannelAddress>;

    enum EPostAction { postNothing = 0, postChange = 1 };

    struct TLibData;
    struct TSymbolQuery;

    static constexpr std::uint32_t allFlags = 0xFFFFFFFF;

    // What observers of a parameter register under.
    static constexpr std::uint32_t observerKey(const TSingleBaseAddress& address) {
        return static_cast<std::uint32_t>(address.block) << 22 |
               static_cast<std::uint32_t>(address.param) << 11 | static_cast<std::uint32_t>(address.index);
    }

    virtual HRESULT MAPI_stringList(int list, QStringList* texts) = 0;
    virtual HRESULT MAPI_translateErrorCode(HRESULT code, QString* text) = 0;
    virtual HRESULT MAPI_forceRecursiveUpdate(QWidget* root) = 0;
    virtual HRESULT MAPI_associateEditor(std::int16_t block, std::int16_t param, std::int16_t index, int kind,
                                         const QUuid& feature, int instance) = 0;
    virtual HRESULT MAPI_getAssociatedEditor(std::int16_t block, std::int16_t param, std::int16_t index,
                                             int kind, QUuid& feature, int& instance) = 0;
    virtual HRESULT MAPI_registerWindowControl(const char* name, const QUuid& feature, int value) = 0;
    virtual HRESULT MAPI_sendWindowControl(const char* name, std::uint16_t value) = 0;

    // A step of the history is a closed buffer of records (see TParamInfoWriter).
    virtual HRESULT MAPI_performUndoRedo(bool undo) = 0;
    virtual HRESULT MAPI_save4undo(TMemProxy* proxy) = 0;
    virtual HRESULT MAPI_pushUndoObject(std::unique_ptr<QBuffer> records) = 0;
    virtual HRESULT MAPI_flushUndoBuffers() = 0;

    virtual HRESULT MAPI_totalRecall(void* data, bool save, std::uint32_t feature,
                                     IMPClientProgressHandler* progress, HRESULT* error) = 0;
    virtual HRESULT MAPI_recallFeatureSet(std::uint32_t* count, char16_t** names, std::uint32_t* current,
                                          bool* flag, std::uint32_t* reserved) = 0;
    virtual HRESULT MAPI_cancelRecall() = 0;

    virtual bool MAPI_ignoreIntermediateChanges() = 0;
    virtual HRESULT MAPI_setIgnoreIntermediateChanges(bool ignore) = 0;

    // Answers 0 once the memory is closing down; true begins that.
    virtual int MAPI_closingDown(bool begin) = 0;

    // The object with the memory's signals; it is the editor's document too.
    virtual QObject* MAPI_qself() = 0;

    virtual std::uint32_t MAPI_online() = 0; // bit 0: online
    virtual HRESULT MAPI_setOnline(std::uint32_t flags) = 0;

    virtual HRESULT MAPI_pairCopy(std::int16_t block, int from, int to, bool both) = 0;
    virtual HRESULT MAPI_pairBreak(std::int16_t block, int from, int to) = 0;

    virtual std::int16_t MAPI_getNumElements(HRESULT* error = nullptr) = 0;
    virtual int MAPI_getNumParams(std::int16_t block, HRESULT* error = nullptr) = 0;
    virtual std::int16_t MAPI_getNumChannels(std::int16_t block, HRESULT* error = nullptr) = 0;

    virtual HRESULT MAPI_getLibData(bool preset, int library, std::int16_t number, std::int16_t block,
                                    std::uint8_t* data, int size, int* length) = 0;
    virtual HRESULT MAPI_setLibData(int library, std::int16_t number, std::int16_t block,
                                    const std::uint8_t* data, int length, bool notify) = 0;
    virtual HRESULT MAPI_getLibInfo(int library, std::int16_t number, QObject** object, TLibData* data,
                                    bool preset, std::uint8_t kind) = 0;

    // An observer is told of changes until it unregisters or dies. Registering twice under a key counts once.
    virtual HRESULT MAPI_registerObserver(TMemProxyBasic* observer, std::uint32_t key,
                                          TObserverProxy* proxy = nullptr) = 0;
    virtual HRESULT MAPI_unregisterObserver(TMemProxyBasic* observer, std::uint32_t key) = 0;
    virtual TMemProxyBasic* MAPI_findObserver(std::uint32_t key, HRESULT* error = nullptr) = 0;

    virtual int MAPI_getIndParamDefault(std::int16_t block, std::int16_t param, std::int16_t index,
                                        bool alternative = false, HRESULT* error = nullptr) = 0;
    virtual int MAPI_getIndParamMin(std::int16_t block, std::int16_t param, std::int16_t index,
                                    HRESULT* error = nullptr) = 0;
    virtual int MAPI_getIndParamMax(std::int16_t block, std::int16_t param, std::int16_t index,
                                    HRESULT* error = nullptr) = 0;
    virtual int MAPI_getIndParam(std::int16_t block, std::int16_t param, std::int16_t index,
                                 bool useDefault = false, HRESULT* error = nullptr) = 0;
    virtual HRESULT MAPI_setIndParam(std::int16_t block, std::int16_t param, std::int16_t index, int value,
                                     std::uint32_t flags = allFlags, EPostAction post = postChange) = 0;

    virtual std::uint32_t MAPI_dirtyAllFlags(HRESULT* error = nullptr) = 0;
    virtual std::uint32_t MAPI_lcdFlags(HRESULT* error = nullptr) = 0;
    virtual std::uint32_t MAPI_smFlags(HRESULT* error = nullptr) = 0;

    // Bindings: a proxy takes the address that its named address has for a channel; a tree binds all proxies
    // in it.
    virtual HRESULT MAPI_parse(TCompleteAddress& address, const QString& text) = 0;
    virtual HRESULT MAPI_assignServerChannel(TMemProxy* proxy, int channel) = 0;
    virtual HRESULT MAPI_assignServer(QObject* root, int channel) = 0;

    // One lock for all threads, which a thread may take several times. MemAPILock holds it for a scope.
    virtual void MAPI_lock(bool lock) = 0;
    virtual bool MAPI_tryLock() = 0;

    // While suspended, changes made on the GUI thread are told later instead of at once. Suspensions nest.
    virtual void MAPI_suspendNotifications(bool suspend) = 0;

    virtual HRESULT MAPI_setIncomingMidiMsgParamChangeHandle(TResponseHandler* handler) = 0;
    virtual MemAPITask* MAPI_memApiTaskObject(HRESULT* error = nullptr) = 0;
    virtual bool MAPI_blocked() = 0;

    virtual HRESULT MAPI_writeMIDI(const void* message, int length) = 0;
    virtual HRESULT MAPI_readMIDI(const void* message, int length, bool prependF0, bool channelMessage) = 0;

    // The host hands over a pair of MIDI ports, its preferences and its services.
    virtual HRESULT MAPI_associate(TMIDIProxyInOut* proxy, IPrefsQuery* prefs, int index,
                                   IClientServices* services) = 0;
    virtual HRESULT MAPI_setWorkspace(QWidget* workspace) = 0;
    virtual QWidget* MAPI_workspace(HRESULT* error = nullptr) = 0;
    virtual TMIDIProxyInOut* MAPI_ioProxy(int index) const = 0;
    virtual std::uint32_t MAPI_proxiesNeeded() const = 0;
    virtual IClientServices* MAPI_cs() = 0;
    virtual IPrefsQuery* MAPI_prefs() = 0;

    virtual HRESULT MAPI_getIndParamDirectMemAPI(int& value, std::int16_t block, std::int16_t param,
                                                 std::int16_t index) = 0;
    virtual int MAPI_getElementDirty(std::int16_t block, std::uint32_t flags) = 0;
    virtual HRESULT MAPI_getIndParamDirty(std::int16_t block, std::int16_t param, std::int16_t index,
                                          std::uint32_t flags, bool clear) = 0;
    virtual float MAPI_getIndFloatParam(int param, float value, int kind) = 0;

    // How a value reads on the instrument's display. Mind the order of the address.
    virtual HRESULT MAPI_getDisplayStringForValue(std::int16_t index, int tableId, QString* text,
                                                  QPixmap* picture, int value, int reserved,
                                                  std::int16_t block, std::int16_t param) = 0;

    virtual int MAPI_frequency(HRESULT* error = nullptr) = 0;
    virtual HRESULT MAPI_faderConvertLinearToNonLinear(int& value, std::int16_t block, std::int16_t param,
                                                       int range) = 0;
    virtual HRESULT MAPI_faderConvertNonLinearToLinear(int& value, std::int16_t block, std::int16_t param,
                                                       int range) = 0;
    virtual void* MAPI_xtndInterface(HRESULT* error = nullptr) = 0;
    virtual HRESULT MAPI_translateSymbolicNames(TSymbolQuery* query) = 0;
    virtual int MAPI_maxAllChannels(HRESULT* error = nullptr) = 0;

    // Whether blinking controls are lit at this moment: all of them together.
    virtual HRESULT MAPI_blinkingTimer(bool* lit, HRESULT* error = nullptr) = 0;

    virtual HRESULT MAPI_postParamChangeMIDImsg(std::int16_t block, std::int16_t param, std::int16_t index,
                                                int value) = 0;
    // Whether a value copied from one index may be pasted at another.
    virtual bool MAPI_identicalElements(std::int16_t block, std::int16_t param, std::int16_t index,
                                        HRESULT* error = nullptr) = 0;

    // Connect a signal of MAPI_qself() to a receiver, or a sender's signal to its slot, both as SIGNAL() and
    // SLOT() write them; or take the connection off.
    virtual HRESULT MAPI_signalSlot(const char* signal, QObject* receiver, const char* slot,
                                    bool connect) = 0;
    virtual HRESULT MAPI_slotSignal(const char* slot, QObject* sender, const char* signal, bool connect) = 0;

    virtual HRESULT MAPI_serviceFrequentTasks() = 0;
    virtual HRESULT MAPI_MPNotify(const tagMPMSG& message) = 0;

    // The editor's state within the host's own documents.
    virtual HRESULT MAPI_saveViaStream(QDataStream& stream) = 0;
    virtual HRESULT MAPI_loadViaStream(QDataStream& stream) = 0;

    // Leaves a flag alone unless the parameter can't be shown, or edited, now.
    virtual HRESULT MAPI_getIndParamEditState(std::int16_t block, std::int16_t param, std::int16_t index,
                                              bool& shown, bool& editable) = 0;

    // E_NOTIMPL leaves the host's stream to the two operations above.
    virtual HRESULT MAPI_saveIStream(IStream* stream) = 0;
    virtual HRESULT MAPI_loadIStream(IStream* stream) = 0;

    virtual HRESULT MAPI_readMIDIFromPort(int port, const void* message, int length, bool prependF0,
                                          bool channelMessage) = 0;
    virtual HRESULT MAPI_setPortsFromPreferences() = 0;

    virtual HRESULT MAPI_getAD824FromInpatch(std::int16_t block, std::int16_t param, std::int16_t index,
                                             bool* found, TSingleBaseAddress* address, HRESULT* error) = 0;
    virtual HRESULT MAPI_setAD824FromInpatch(std::int16_t block, std::int16_t param, std::int16_t index,
                                             int value) = 0;
    virtual HRESULT MAPI_reqMeterData(bool start, TMemProxyBasic* observer, std::int16_t block,
                                      std::int16_t param, std::int16_t index) = 0;
    virtual const std::uint8_t* MAPI_meterTable(int table, int& length, HRESULT* error = nullptr) = 0;
    virtual HRESULT MAPI_reqTimeCodeCounter(bool start, TMemProxyBasic* observer) = 0;
    virtual QObject* MAPI_fsNotifier(HRESULT* error = nullptr) = 0;

    // The pointer is over a widget, or has left it.
    virtual HRESULT MAPI_showInformation(TMemProxy* proxy) = 0;
    virtual HRESULT MAPI_hideInformation(TMemProxy* proxy) = 0;

    // How the user wants controls to follow the mouse.
    virtual bool MAPI_guideMode() = 0;
    virtual int MAPI_knobMode() = 0;
    virtual int MAPI_sliderMode() = 0;
    virtual int MAPI_spinButtonMode() = 0;

    virtual ~IMemAPI();

    // Not 0 in service, 0 while notifications are suspended.
    virtual int MAPI_suspended() = 0;

protected:
    IMemAPI();

private:
    friend class MemAPIPointer;
    std::shared_ptr<IMemAPI*> m_self;
};

// A pointer to a parameter memory that is null once the memory is gone.
class MemAPIPointer {
public:
    MemAPIPointer() = default;
    MemAPIPointer(IMemAPI* memAPI) : m_target(memAPI ? memAPI->m_self : nullptr) {}

    operator IMemAPI*() const { return m_target ? *m_target : nullptr; }
    IMemAPI* operator->() const { return *this; }

private:
    std::shared_ptr<IMemAPI*> m_target;
};

// Holds the lock of a parameter memory while it lives.
class MemAPILock {
public:
    explicit MemAPILock(IMemAPI& memAPI) : m_memAPI(memAPI) { m_memAPI.MAPI_lock(true); }
    ~MemAPILock() { m_memAPI.MAPI_lock(false); }
    MemAPILock(const MemAPILock&) = delete;
    MemAPILock& operator=(const MemAPILock&) = delete;

private:
    IMemAPI& m_memAPI;
};
