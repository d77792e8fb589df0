#pragma once

#include "host/transport/hostmidi.h"
#include "host/transport/mididriver.h"

#include <array>
#include <atomic>
#include <memory>
#include <mutex>
#include <set>
#include <vector>

// The MIDI side of the host: lists the ports of a driver, opens them for plug-ins and carries events.
class SONORAK_TRANSPORT_EXPORT MidiHost final : public IMPMidiOutput,
                                                public IMPPortList,
                                                public IMPPortConnection {
public:
    static ComPtr<MidiHost> create(std::shared_ptr<MidiDriver> driver);

    HRESULT QueryInterface(const GUID& iid, void** object) override;
    std::uint32_t AddRef() override;
    std::uint32_t Release() override;

    HRESULT send(std::span<const MidiEvent> events) override;
    HRESULT ports(bool output, TMIDIPortList* list) override;
    HRESULT connect(PortOperation operation, const QUuid& port, const QString& purpose, const GUID& client,
                    IUnknown* clientObject, int slot) override;

    // Whether there are other ports than at the last call, or than were told since, or one can be had that
    // was refused. The host asks now and then, and notifies its plug-ins. Opens what has been away and is
    // there again.
    bool portsChanged();

    // Whether messages may have been lost in a slot for dumps since the last call, as far as portsChanged()
    // has found out.
    bool messagesLost();

private:
    struct Port : TMIDIPort {
        bool output;
    };
    struct OpenPort;
    struct Connection {
        IUnknown* client;
        int slot;
        std::shared_ptr<OpenPort> port;
    };

    explicit MidiHost(std::shared_ptr<MidiDriver> driver);
    ~MidiHost() = default;

    const Port& portNamed(const QString& name, bool output);
    std::shared_ptr<OpenPort> openPort(const Port& port, IUnknown* client, IMPEventFilter* filter);
    void noteLosses(const Connection& connection);
    std::shared_ptr<OpenPort> openOutput(std::int32_t number);

    std::atomic<std::uint32_t> m_references = 0;
    const std::shared_ptr<MidiDriver> m_driver;

    // Guards what follows. No port is closed under it, since that waits for a plug-in that may be sending.
    std::mutex m_lock;
    std::vector<Port> m_ports; // every port ever seen, so that its number stays its own
    std::vector<Connection> m_connections;
    std::array<QStringList, 2> m_lastNames;
    bool m_toldMore = false; // ports() has named others
    std::set<std::int32_t> m_refused;
    bool m_messagesLost = false;
};
