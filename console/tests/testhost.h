/*
 * Stands in for the host in console tests, with preferences kept in memory and MIDI ports opened
 * through a MidiDriver. TestHost associates two port slots and one shared set of preferences with
 * a console, then asks it to refresh its ports and set them from the preferences. Messages from an
 * opened input run through receive() and readMIDI() into the console under the port's slot, while
 * writeMIDI() sends to the opened output. The console and the driver are held by reference, so
 * both must outlive these objects.
 */
#pragma once

#include "console/zentraimemapi.h"
#include "host/memapi/iprefsquery.h"
#include "host/transport/mididriver.h"
#include "host/transport/tmiditransport.h"

#include <QMap>

#include <array>
#include <mutex>

class TestPreferences final : public IPrefsQuery {
public:
    QVariant* value(QVariant* out, int number) override {
        const std::lock_guard guard(m_lock);
        *out = m_values.value(number);
        return out;
    }
    HRESULT setValue(int number, const QVariant& value) override {
        const std::lock_guard guard(m_lock);
        m_values[number] = value;
        return S_OK;
    }
    // Preference 9 holds the output's id and 8 the input's; text that is no UUID gives a null one.
    QUuid* midiPort(QUuid* out, bool output) override {
        *out = QUuid(text(output ? 9 : 8));
        return out;
    }
    HRESULT hostPreferences(void**) override { return E_NOTIMPL; }
    HRESULT save(QDataStream&) override { return S_OK; }
    HRESULT load(QDataStream&) override { return E_NOTIMPL; }
    HRESULT readSettings(QSettings*) override { return E_NOTIMPL; }
    HRESULT writeSettings(QSettings*) override { return E_NOTIMPL; }
    HRESULT selectSet(bool) override { return E_NOTIMPL; }

private:
    std::mutex m_lock;
    QMap<int, QVariant> m_values;
};

// A pair of ports of a driver, for a console. The driver has to bring whole messages.
class TestPort final : public TMIDIProxyInOut, public IMIDIPortAccessor {
public:
    TestPort(ZentraIMemAPI& memAPI, MidiDriver& driver, int slot)
        : m_memAPI(memAPI), m_driver(driver), m_slot(slot) {
        refreshPorts();
    }

    void refreshPorts() {
        for (const bool output : {false, true}) {
            m_maps[output].clear();
            int number = 0;
            // An entry maps an id to text such as "2;Synth", counted from 1 for each direction.
            // Two ports of one name and direction share an id, so the later replaces the earlier.
            for (const QString& name : m_driver.portNames(output))
                m_maps[output][idOf(name, output)] = QStringLiteral("%1;%2").arg(++number).arg(name);
        }
    }

    int readMIDI(int length, const std::uint8_t* bytes, bool prependF0, bool channelMessage) override {
        return m_memAPI.MAPI_readMIDIFromPort(m_slot, bytes, length, prependF0, channelMessage) == S_OK
                   ? length
                   : 0;
    }
    bool writeMIDI(int length, const std::uint8_t* bytes) override {
        return m_output && m_output->send({bytes, static_cast<std::size_t>(length)});
    }
    QUuid portId(int which) const override { return m_ids[which]; }
    HRESULT bindPorts(const QUuid ids[2], int) override {
        // Drops the number: "2;Synth" gives "Synth", and a name with semicolons of its own stays
        // whole. An unknown id gives an empty name.
        const auto name = [&](bool output) { return m_maps[output].value(ids[output]).section(';', 1); };
        m_input = m_driver.openInput(name(false), [this](auto message) { receive(message); });
        m_output = m_driver.openOutput(name(true));
        // A port that failed to open shows as a null id here, since the result is S_OK either way.
        m_ids = {m_input ? ids[0] : QUuid(), m_output ? ids[1] : QUuid()};
        return S_OK;
    }
    void setAcceptsChannelMessages(bool accepts) override { m_acceptsChannelMessages = accepts; }
    bool acceptsChannelMessages() const override { return m_acceptsChannelMessages; }

    void destroy() override { delete this; }
    QUuid portIdByName(const QString& text, bool output) const override { return m_maps[output].key(text); }
    QString portName(const QUuid& id) const override {
        return m_maps[0].value(id, m_maps[1].value(id, QStringLiteral("<unknown port name>")));
    }
    int portCount(bool output) const override { return static_cast<int>(m_maps[output].size()); }
    const TSystemMIDIMap& portMap(bool output) const override { return m_maps[output]; }

private:
    // The same name and direction give the same id in each run; the suffix keeps an input and an
    // output of one name apart.
    static QUuid idOf(const QString& name, bool output) {
        return QUuid::createUuidV5(QUuid(), name + (output ? "<[Out]>" : "<[Inp]>"));
    }
    // The console gets SysEx without its F0 and is told to prepend it: F0 41 10 F7 goes on as the
    // three bytes 41 10 F7. The message needs at least one byte.
    void receive(std::span<const std::uint8_t> message) {
        const bool isSysEx = message[0] == 0xF0;
        if (!isSysEx && !m_acceptsChannelMessages) return;
        const auto bytes = isSysEx ? message.subspan(1) : message;
        readMIDI(static_cast<int>(bytes.size()), bytes.data(), isSysEx, !isSysEx);
    }

    ZentraIMemAPI& m_memAPI;
    MidiDriver& m_driver;
    const int m_slot;
    std::atomic<bool> m_acceptsChannelMessages = false;
    std::array<TSystemMIDIMap, 2> m_maps;
    std::array<QUuid, 2> m_ids;
    std::unique_ptr<MidiOutput> m_output;
    // Declared last and so destroyed first, while the members that its callback uses still exist.
    std::unique_ptr<MidiInput> m_input;
};

// Gives a console the ports of a driver, as the host does when it starts, and takes them away.
class TestHost {
public:
    TestHost(ZentraIMemAPI& memAPI, MidiDriver& driver)
        : m_memAPI(memAPI), ports{{memAPI, driver, 0}, {memAPI, driver, 1}} {
        for (const int slot : {0, 1}) memAPI.MAPI_associate(&ports[slot], &preferences, slot, nullptr);
        memAPI.refreshMidiPorts();
        memAPI.MAPI_setPortsFromPreferences();
    }
    // Detaches both slots while the ports and preferences still exist, as members are destroyed
    // after this body.
    ~TestHost() {
        for (const int slot : {0, 1}) m_memAPI.MAPI_associate(nullptr, nullptr, slot, nullptr);
    }

private:
    ZentraIMemAPI& m_memAPI;

public:
    TestPreferences preferences;
    TestPort ports[2];
};
