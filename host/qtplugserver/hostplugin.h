#pragma once

#include "platform/unknown.h"

#include <QRect>
#include <QString>
#include <QWidget>

#include <span>
#include <vector>

class IMPMidiOutput;

// What a host program and a plug-in call of each other, beside MIDI (host/transport/hostmidi.h).

inline constexpr GUID CLSID_SonorakEditor{
    0xEE0A0A7D, 0x8501, 0x4B81, {0xB5, 0x27, 0x25, 0xFA, 0xEA, 0x4F, 0x59, 0xA3}};
inline constexpr GUID CLSID_SonorakEditorPage{
    0xE4C05F83, 0xD9E7, 0x49F7, {0xBE, 0xD9, 0xF8, 0xBC, 0xF8, 0xB4, 0x43, 0x48}};

inline constexpr GUID IID_IMPInitialise{
    0x0958ECA1, 0x6709, 0x4267, {0x96, 0x96, 0x33, 0xD5, 0x6F, 0xEC, 0x4F, 0x6A}};

class IMPInitialise : public IUnknown {
public:
    static constexpr std::uint32_t knownFlags = 0x40;

    // The services object answers for the ports, the preferences and the notifications of the host. Of the
    // flags those remain that the plug-in knows.
    virtual HRESULT initialise(IUnknown* services, IMPMidiOutput* midi, std::uint32_t* flags) = 0;
    // The host calls it also after a failure, and before its last Release.
    virtual HRESULT uninitialise() = 0;

protected:
    ~IMPInitialise() = default;
};

inline constexpr GUID IID_IMPServices{
    0xFF804522, 0x7B40, 0x44D4, {0x8C, 0x42, 0xBE, 0xB6, 0x56, 0xA2, 0x81, 0x01}};

// Shows the host's user how a command gets on that takes a while.
class IMPClientProgressHandler {
public:
    virtual void progress(std::uint32_t command, int done, int total, const QString& text) = 0;
    virtual void end(std::uint32_t command, HRESULT result) = 0; // of one that failed

protected:
    ~IMPClientProgressHandler() = default;
};

struct RecallOptions {
    QString features = QStringLiteral("All;Current");
    std::uint32_t count = 1;
    std::uint32_t current = 0;
    bool offline = false;
    std::uint32_t reserved = 0;
};

class IMPServices : public IUnknown {
public:
    // Sends or fetches everything that the instrument keeps of a feature.
    virtual HRESULT forwardCommand(bool save, IMPClientProgressHandler* progress, std::uint32_t feature) = 0;
    virtual HRESULT numberText(int number, QString* text) = 0;
    virtual HRESULT abortPending() = 0;
    // Addresses of picture files.
    virtual HRESULT hostIcons(QString* off, QString* on) = 0;
    virtual HRESULT options(RecallOptions* options) = 0;

protected:
    ~IMPServices() = default;
};

// The host has something to tell; messages begin with the id of what it is.
struct tagMPMSG {
    GUID id;
};

inline constexpr GUID hostPortsChanged{
    0x9DD48DE6, 0x9F3F, 0x4E80, {0xBC, 0xB5, 0x44, 0x82, 0xA5, 0xB5, 0x24, 0x0A}};

// Messages may have been lost in the slot for dumps, although its ports work again, if they are there.
inline constexpr GUID hostMessagesLost{
    0x3A58864B, 0x4AA4, 0x4020, {0xBF, 0x7C, 0x87, 0x23, 0xFE, 0xCF, 0xB8, 0xC7}};

inline constexpr GUID IID_IMPNotificationSink{
    0x0958ECAB, 0x6709, 0x4267, {0x96, 0x96, 0x33, 0xD5, 0x6F, 0xEC, 0x4F, 0x6A}};

class IMPNotificationSink : public IUnknown {
public:
    virtual HRESULT notify(const tagMPMSG& message) = 0;

protected:
    ~IMPNotificationSink() = default;
};

inline constexpr GUID IID_IMPNotificationSource{
    0x5B8E0C11, 0x63D2, 0x4B6E, {0x8A, 0x4F, 0x0D, 0x91, 0x27, 0xC3, 0x5E, 0x7B}};

// Where a plug-in subscribes to the host's notifications. The subscription holds a reference to the sink.
class IMPNotificationSource : public IUnknown {
public:
    virtual HRESULT advise(IMPNotificationSink* sink, std::uint32_t* cookie) = 0; // never 0
    virtual HRESULT unadvise(std::uint32_t cookie) = 0;

protected:
    ~IMPNotificationSource() = default;
};

// Bytes within a document of the host.
struct IStream : public IUnknown {
    // Both tell how many bytes there were. S_FALSE from a read says that the stream has ended before.
    virtual HRESULT read(std::span<char> bytes, std::size_t* count) = 0;
    virtual HRESULT write(std::span<const char> bytes, std::size_t* count) = 0;

protected:
    ~IStream() = default;
};

inline constexpr GUID IID_IPersistStream{0x00000109, 0x0000, 0x0000, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};

// An object that keeps its state in documents of the host.
class IPersistStream : public IUnknown {
public:
    virtual HRESULT GetClassID(GUID* id) = 0;
    virtual HRESULT IsDirty() = 0; // S_OK when there is something to save
    virtual HRESULT Load(IStream* stream) = 0;
    virtual HRESULT Save(IStream* stream, bool clearDirty) = 0;
    virtual HRESULT GetSizeMax(std::uint64_t* bytes) = 0;

protected:
    ~IPersistStream() = default;
};

inline constexpr GUID IID_ISpecifyPropertyPages{
    0xB196B28B, 0xBAB4, 0x101A, {0xB6, 0x9C, 0x00, 0xAA, 0x00, 0x34, 0x1D, 0x07}};

class ISpecifyPropertyPages : public IUnknown {
public:
    virtual HRESULT GetPages(std::vector<GUID>* classes) = 0;

protected:
    ~ISpecifyPropertyPages() = default;
};

inline constexpr GUID IID_IPropertyPage{
    0xB196B28D, 0xBAB4, 0x101A, {0xB6, 0x9C, 0x00, 0xAA, 0x00, 0x34, 0x1D, 0x07}};

struct PageInfo {
    QString title;
    QSize size;
};

// The windows of a plug-in inside a window of the host. Calls from other threads than the GUI thread are
// carried out there later and answer at once.
class IPropertyPage : public IUnknown {
public:
    virtual HRESULT GetPageInfo(PageInfo* info) = 0;
    // The one object whose page this is. Until it is known, nothing can be shown.
    virtual HRESULT SetObjects(std::span<IUnknown* const> objects) = 0;
    virtual HRESULT Activate(WId parent, const QRect& place) = 0;
    virtual HRESULT Show(bool visible) = 0;
    virtual HRESULT Move(const QRect& place) = 0;
    virtual HRESULT Deactivate() = 0;

protected:
    ~IPropertyPage() = default;
};
