#pragma once

#include "genericeditor/export.h"
#include "host/transport/hostmidi.h"

#include <array>
#include <atomic>

class IMemAPI;

// A pair of the host's MIDI ports, as the console uses it.
class SONORAK_GENERICEDITOR_EXPORT TInputOutput final : public TMIDIProxyInOut, public IMIDIPortAccessor {
public:
    // `services` answers for the host's ports, `client` for the plug-in's event filter. Both outlive this
    // object. The pairs of a plug-in are numbered from 0.
    TInputOutput(IUnknown* services, IMPMidiOutput* midi, IUnknown* client, int slot);
    ~TInputOutput() override;

    void setMemAPI(IMemAPI* memAPI) { m_memAPI = memAPI; }

    // Asks the host for its ports again. A port that is still there keeps its number.
    void refreshPorts();
    void close() { bindPort({}, 0), bindPort({}, 1); }

    std::int32_t inputNumber() const { return m_ports[0].number; }

    int readMIDI(int length, const std::uint8_t* bytes, bool prependF0, bool channelMessage) override;
    bool writeMIDI(int length, const std::uint8_t* bytes) override;
    QUuid portId(int which) const override;
    HRESULT bindPorts(const QUuid ids[2], int slot) override;
    void setAcceptsChannelMessages(bool accepts) override { m_acceptsChannelMessages = accepts; }
    bool acceptsChannelMessages() const override { return m_acceptsChannelMessages; }

    void destroy() override { delete this; }
    QUuid portIdByName(const QString& text, bool output) const override;
    QString portName(const QUuid& id) const override;
    int portCount(bool output) const override { return static_cast<int>(m_maps[output].size()); }
    const TSystemMIDIMap& portMap(bool output) const override { return m_maps[output]; }

private:
    // Inputs at 0, outputs at 1, here and below.
    struct Port {
        // Read while messages come and go, on any thread; 0 for none.
        std::atomic<std::int32_t> number = 0;
        QUuid id;
        bool open = false;
    };

    HRESULT bindPort(const QUuid& id, int which);
    std::int32_t numberOf(const QUuid& id, int which) const;

    ComPtr<IMPPortList> m_portList;
    ComPtr<IMPPortConnection> m_connection;
    IMPMidiOutput* const m_midi;
    IUnknown* const m_client;
    const int m_slot;
    std::atomic<IMemAPI*> m_memAPI = nullptr;
    std::atomic<bool> m_acceptsChannelMessages = false;
    std::array<Port, 2> m_ports;
    std::array<TMIDIPortList, 2> m_lists;
    std::array<TSystemMIDIMap, 2> m_maps;
};
