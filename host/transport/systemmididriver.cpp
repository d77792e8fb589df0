/*
 * Lists the ports of the ALSA sequencer under lasting names and opens them by these. Each request
 * asks the sequencer anew: ports() passes what systemPorts() finds through the names kept for its
 * direction, and find() takes the address at the place of the name. So a name leads to the address
 * that the port has now, and one that is gone leads to null or false.
 */
#include "host/transport/alsaport.h"
#include "host/transport/portnames.h"

#include <array>
#include <utility>
#include <vector>

namespace {

// The two lists run in step: the name at a place belongs to the address at the same place.
struct SystemPorts {
    QStringList names;
    std::vector<AlsaAddress> addresses;
};

SystemPorts systemPorts(snd_seq_t* sequencer, bool output) {
    constexpr unsigned inputs = SND_SEQ_PORT_CAP_READ | SND_SEQ_PORT_CAP_SUBS_READ;
    constexpr unsigned outputs = SND_SEQ_PORT_CAP_WRITE | SND_SEQ_PORT_CAP_SUBS_WRITE;
    constexpr unsigned types =
        SND_SEQ_PORT_TYPE_MIDI_GENERIC | SND_SEQ_PORT_TYPE_SYNTH | SND_SEQ_PORT_TYPE_APPLICATION;
    // Directions are those of the host, so what it can read is an input. Both bits are needed: a
    // port that can be read but not subscribed to is left out.
    const auto wanted = output ? outputs : inputs;

    SystemPorts ports;
    snd_seq_client_info_t* client;
    snd_seq_port_info_t* port;
    snd_seq_client_info_alloca(&client);
    snd_seq_port_info_alloca(&port);
    // A query goes on behind the number in the info, and -1 stands before the first. The port is
    // set back for each client, or its low port numbers would be skipped.
    snd_seq_client_info_set_client(client, -1);
    while (snd_seq_query_next_client(sequencer, client) >= 0) {
        snd_seq_port_info_set_client(port, snd_seq_client_info_get_client(client));
        snd_seq_port_info_set_port(port, -1);
        while (snd_seq_query_next_port(sequencer, port) >= 0) {
            if ((snd_seq_port_info_get_capability(port) & wanted) != wanted) continue;
            if ((snd_seq_port_info_get_type(port) & types) == 0) continue;
            const AlsaAddress address{snd_seq_port_info_get_client(port), snd_seq_port_info_get_port(port)};
            ports.names.append(QString("%1:%2 %3:%4")
                                   .arg(QString::fromUtf8(snd_seq_client_info_get_name(client)),
                                        QString::fromUtf8(snd_seq_port_info_get_name(port)))
                                   .arg(address.client)
                                   .arg(address.port));
            ports.addresses.push_back(address);
        }
    }
    return ports;
}

class SystemMidiDriver final : public MidiDriver {
public:
    ~SystemMidiDriver() override { waitForClosingAlsaPorts(); }

    QStringList portNames(bool output) override { return ports(output).names; }

    std::unique_ptr<MidiInput> openInput(const QString& name, Receiver receiver) override {
        const auto address = find(false, name);
        return address ? openAlsaInput(*address, std::move(receiver)) : nullptr;
    }

    std::unique_ptr<MidiOutput> openOutput(const QString& name) override {
        const auto address = find(true, name);
        return address ? openAlsaOutput(*address) : nullptr;
    }

    bool isBusy(const QString& name, bool output) override {
        const auto address = find(output, name);
        return address && isAlsaPortBusy(m_sequencer.get(), *address);
    }

private:
    SystemPorts ports(bool output) {
        // Without a sequencer nothing is found, so opening gives null and isBusy() doesn't get as
        // far as using the handle.
        if (!m_sequencer) return {};
        auto ports = systemPorts(m_sequencer.get(), output);
        // There is one name for each that goes in, in the same order, so the addresses still fit.
        // The list has to be the full one of this direction, since ports that are not in it lose
        // their names.
        ports.names = m_names[output].of(ports.names);
        return ports;
    }
    std::optional<AlsaAddress> find(bool output, const QString& name) {
        const auto known = ports(output);
        const auto place = known.names.indexOf(name);
        return place < 0 ? std::nullopt : std::optional(known.addresses[place]);
    }

    const AlsaSequencer m_sequencer = openAlsaSequencer(); // only to ask for the ports
    std::array<LastingPortNames, 2> m_names;               // of inputs and outputs
};

} // namespace

std::unique_ptr<MidiDriver> systemMidiDriver() {
    return std::make_unique<SystemMidiDriver>();
}
