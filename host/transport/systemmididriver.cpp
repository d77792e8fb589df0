#include "host/transport/mididriver.h"
#include "host/transport/portnames.h"

#include <rtmidi/RtMidi.h>

#include <QDebug>

#include <utility>

namespace {

constexpr const char* clientName = "Sonorak Editor";

// Null on a system without MIDI.
template <typename T>
std::unique_ptr<T> makeClient() {
    std::vector<RtMidi::Api> apis; // the system's own first
    RtMidi::getCompiledApi(apis);
    try {
        return std::make_unique<T>(apis.empty() ? RtMidi::UNSPECIFIED : apis.front(), clientName);
    } catch (const RtMidiError&) { // it has printed the reason
        return nullptr;
    }
}

QStringList allPortNames(RtMidi& client) {
    QStringList names;
    for (unsigned port = 0; port < client.getPortCount(); ++port)
        names.append(QString::fromStdString(client.getPortName(port)));
    return lastingPortNames(names);
}

void reportError(RtMidiError::Type type, const std::string& text, void* failed) {
    qWarning("%s", text.c_str());
    *static_cast<bool*>(failed) = true;
}

bool openPort(RtMidi& client, const QString& name) {
    const auto port = allPortNames(client).indexOf(name);
    if (port >= 0) client.openPort(static_cast<unsigned>(port), "MIDI");
    return client.isPortOpen();
}

class SystemInput final : public MidiInput {
public:
    SystemInput(std::unique_ptr<RtMidiIn> client, MidiDriver::Receiver receiver)
        : m_receiver(std::move(receiver)), m_client(std::move(client)) {
        m_client->setErrorCallback(reportError, &m_failed);
        m_client->setCallback([](double time, std::vector<unsigned char>* bytes,
                                 void* input) { static_cast<SystemInput*>(input)->m_receiver(*bytes); },
                              this);
        m_client->ignoreTypes(false, true, true); // without this, no System Exclusive comes
    }

    bool open(const QString& name) { return openPort(*m_client, name); }

private:
    const MidiDriver::Receiver m_receiver;
    bool m_failed = false;
    const std::unique_ptr<RtMidiIn> m_client;
};

class SystemOutput final : public MidiOutput {
public:
    explicit SystemOutput(std::unique_ptr<RtMidiOut> client) : m_client(std::move(client)) {
        m_client->setErrorCallback(reportError, &m_failed);
    }

    bool open(const QString& name) { return openPort(*m_client, name); }

    bool send(std::span<const std::uint8_t> message) override {
        m_failed = false;
        m_client->sendMessage(message.data(), message.size());
        return !m_failed;
    }

private:
    bool m_failed = false;
    const std::unique_ptr<RtMidiOut> m_client;
};

class SystemMidiDriver final : public MidiDriver {
public:
    QStringList portNames(bool output) override {
        RtMidi* client = m_outputs.get();
        if (!output) client = m_inputs.get();
        if (!client) return {};
        QStringList names = allPortNames(*client);
        names.removeIf([](const QString& name) { return name.startsWith(clientName); });
        return names;
    }

    std::unique_ptr<MidiInput> openInput(const QString& name, Receiver receiver) override {
        auto client = makeClient<RtMidiIn>();
        if (!client) return nullptr;
        auto input = std::make_unique<SystemInput>(std::move(client), std::move(receiver));
        return input->open(name) ? std::move(input) : nullptr;
    }

    std::unique_ptr<MidiOutput> openOutput(const QString& name) override {
        auto client = makeClient<RtMidiOut>();
        if (!client) return nullptr;
        auto output = std::make_unique<SystemOutput>(std::move(client));
        return output->open(name) ? std::move(output) : nullptr;
    }

private:
    // Only to ask for the ports; each open port has a client of its own.
    const std::unique_ptr<RtMidiIn> m_inputs = makeClient<RtMidiIn>();
    const std::unique_ptr<RtMidiOut> m_outputs = makeClient<RtMidiOut>();
};

} // namespace

std::unique_ptr<MidiDriver> systemMidiDriver() {
    return std::make_unique<SystemMidiDriver>();
}
