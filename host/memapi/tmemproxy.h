#pragma once

#include "host/memapi/imemapi.h"

#include <QVariant>

#include <atomic>

// What a notification asks an observer for.
namespace MemOperation {
inline constexpr int showExtra = -1;    // show `extra` as the value
inline constexpr int changed = 0;       // show the parameter's value
inline constexpr int setDefault = 1;    // give the parameter its default value
inline constexpr int paste = 2;         // give it the value from the QDataStream in `data`
inline constexpr int copy = 3;          // write its value to the QDataStream in `data`
inline constexpr int setAltDefault = 4; // give it its alternative default value
} // namespace MemOperation

// An observer of parameters. One that dies is told nothing more, calls on their way included.
class SONORAK_MEMAPI_EXPORT TMemProxyBasic {
public:
    virtual ~TMemProxyBasic();

    // `extra` is not 0 when the observer was bound anew and has to show itself in any case.
    virtual void process(const std::uint8_t* data, int operation, std::uint32_t extra) = 0;

protected:
    TMemProxyBasic() = default;
    TMemProxyBasic(const TMemProxyBasic&) = delete;
    TMemProxyBasic& operator=(const TMemProxyBasic&) = delete;

    // Takes the observer off all parameters, also off those that it had before it was bound anew.
    void stopObserving();

private:
    friend class StdIMemAPI;
    friend void MAPI_postObserverEvent(IMemAPI* memAPI, TMemProxyBasic* observer);

    MemAPIPointer m_observed;
    std::vector<std::uint32_t> m_keys;
    std::shared_ptr<TMemProxyBasic*> m_self; // for a call on its way
    std::atomic<bool> m_posted = false;
};

// Lets an observer process a change on the GUI thread. A call that is on its way already serves for this one
// too.
SONORAK_MEMAPI_EXPORT void MAPI_postObserverEvent(IMemAPI* memAPI, TMemProxyBasic* observer);

// The second base of a widget that shows a parameter: knows which one, and reads and writes it.
//
// The widget's form names the parameter. Binding its window finds the address for a channel and ends in
// connectMemAPI(), which makes the widget an observer, and in process(), which shows the value. A widget of
// several parameters observes each of them and overrides connectMemAPI() for that.
class SONORAK_MEMAPI_EXPORT TMemProxy : public TMemProxyBasic {
public:
    // Where the proxy is bound. The parameter memory that binds it keeps this.
    struct Binding {
        MemAPIPointer memAPI;
        bool bound = false;         // the named address has an address for the channel
        bool filtersEvents = false; // the memory sees the widget's events first
        IMemAPI::TChannelAddress address;
        IMemAPI::TCompleteAddress addressList; // what the named address was parsed into
    };
    Binding binding;

    // While it is not 0, the widget shows values and writes none. See TMemSilentHelper.
    std::uint8_t silent = 0;

    TMemProxy();
    ~TMemProxy() override;

    virtual bool autoUndoDisabled() { return false; }
    virtual TMemProxy* realMemoryProxy() { return this; }

    // Become an observer of the address, and stop being any parameter's.
    virtual void connectMemAPI();
    virtual void disconnectMemAPI();

    // One record for each parameter of the widget (see TParamInfoWriter).
    virtual void copyParameters(QDataStream& stream, int reserved = 0);
    virtual void pasteParameters(QDataStream& stream, int reserved = 0);
    virtual void reset2defaults(int reserved = 0);
    virtual void reset2AltDefaults(int reserved = 0);

    virtual void getInformation(double& value, double& minimum, double& maximum, bool& known);
    virtual void setInformation(double value);

    virtual void applyConnection(int channel);
    virtual bool disableAutoHide() { return false; }

    virtual QString namedAddress() const { return m_namedAddress; }
    // Counts from the next binding on, and replaces what earlier ones found. The name that the proxy has
    // already changes nothing.
    virtual void setNamedAddress(const QString& address);
    virtual bool isUndoEnable() const { return m_undoEnable; }
    virtual void setUndoEnable(bool enable) { m_undoEnable = enable; }
    // Above 0, the user can reset the widget to its defaults.
    virtual int numDefaultKind() const { return m_numDefaultKind; }
    virtual void setNumDefaultKind(int kind) { m_numDefaultKind = kind; }
    virtual bool disabledUI() const { return m_disabledUI; }
    virtual void setDisabledUI(bool disabled) { m_disabledUI = disabled; }

    // The parameters that the widget edits now.
    virtual QList<IMemAPI::TSingleBaseAddress> getAddressList();

    // Whether there is a parameter memory in service.
    bool memAPIReady() const;
    // Whether the widget has a parameter there.
    bool isBound() const { return binding.bound && memAPIReady(); }

    // Hides the widget while its parameter can't be shown, unless disableAutoHide().
    void setWidgetShowState(QWidget* widget);
    void showInformation();
    void hideInformation();

    // The parameter at the proxy's address. Without one, values are 0, texts empty and writes lost.
    int readValue() const;
    int readMinimum() const;
    int readMaximum() const;
    int readDefault(bool alternative = false) const; // the plain default where there is no alternative
    void writeValue(int value);
    QString valueText(int value, int tableId = 0, QPixmap* picture = nullptr) const;

    // The value that a notification wants shown. For a copy, writes it to the stream as well.
    int valueFor(const std::uint8_t* data, int operation, std::uint32_t extra);

private:
    QString m_namedAddress;
    bool m_undoEnable = false;
    int m_numDefaultKind = 1;
    bool m_disabledUI = false;
    bool m_autoHidden = false;
};

// Keeps a widget from writing back the value that it is being shown. Operations that give the parameter a new
// value, such as a reset to the default, let it write.
class TMemSilentHelper {
public:
    TMemSilentHelper(std::uint8_t& silent, int operation)
        : m_silent(silent),
          m_step(operation != MemOperation::setDefault && operation != MemOperation::paste &&
                 operation != MemOperation::setAltDefault) {
        m_silent += m_step;
    }
    ~TMemSilentHelper() { m_silent -= m_step; }
    TMemSilentHelper(const TMemSilentHelper&) = delete;
    TMemSilentHelper& operator=(const TMemSilentHelper&) = delete;

private:
    std::uint8_t& m_silent;
    std::uint8_t m_step;
};

// A parameter's value with its address: what is copied, pasted and undone.
struct TParamInfo : IMemAPI::TSingleBaseAddress {
    int value = 0;
    QVariant variant; // the value again, or a text
};

// Writes one record to a stream.
class SONORAK_MEMAPI_EXPORT TParamInfoWriter {
public:
    TParamInfoWriter(const TParamInfo& info, QDataStream& stream);
    TParamInfoWriter(const TMemProxy& proxy, const QVariant& value, QDataStream& stream);
};

// Reads one record from a stream. It is not ok when the stream has no whole one left.
class SONORAK_MEMAPI_EXPORT TParamInfoReader {
public:
    explicit TParamInfoReader(QDataStream& stream);

    TParamInfo info;
    bool ok = false;
};
