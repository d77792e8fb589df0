#include "host/transport/alsaport.h"

#include <QDebug>

#include <sys/eventfd.h>
#include <unistd.h>

#include <array>
#include <chrono>
#include <condition_variable>
#include <fstream>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

using Converter =
    std::unique_ptr<snd_midi_event_t, decltype([](snd_midi_event_t* each) { snd_midi_event_free(each); })>;

// Between events and the bytes of MIDI.
Converter makeConverter(std::size_t longestPiece) {
    snd_midi_event_t* converter = nullptr;
    snd_midi_event_new(longestPiece, &converter);
    snd_midi_event_no_status(converter, 1); // no message leaves its status to the one before
    return Converter(converter);
}

// A client with one port, number 0, which is for this program only.
AlsaSequencer makePort() {
    auto client = openAlsaSequencer();
    constexpr unsigned capabilities = SND_SEQ_PORT_CAP_READ | SND_SEQ_PORT_CAP_WRITE;
    constexpr unsigned type = SND_SEQ_PORT_TYPE_MIDI_GENERIC | SND_SEQ_PORT_TYPE_APPLICATION;
    if (client && snd_seq_create_simple_port(client.get(), "MIDI", capabilities, type) != 0) return nullptr;
    return client;
}

// The connections of that port; they end with the other side.
int connections(const AlsaSequencer& client, int (*count)(const snd_seq_port_info_t*)) {
    snd_seq_port_info_t* info;
    snd_seq_port_info_alloca(&info);
    return snd_seq_get_port_info(client.get(), 0, info) < 0 ? 0 : count(info);
}

// The number in a text such as this, behind the last of these beginnings of lines, which follow each other:
//
//   Output 0
//     Tx bytes     : 8240
//     Avail        : 4096
std::optional<std::size_t> readKernelText(const std::string& path, std::initializer_list<std::string> way) {
    std::ifstream file(path);
    auto step = way.begin();
    for (std::string line; std::getline(file, line);)
        if (line.starts_with(*step) && ++step == way.end())
            return std::stoul(line.substr(line.find(':') + 1));
    return std::nullopt;
}

class AlsaInput final : public MidiInput {
public:
    AlsaInput(AlsaSequencer client, MidiDriver::Receiver receiver)
        : m_client(std::move(client)), m_receiver(std::move(receiver)), m_thread([this] { run(); }) {}

    ~AlsaInput() override {
        eventfd_write(m_stop, 1);
        m_thread.join();
        close(m_stop);
    }

    bool isConnected() const override { return connections(m_client, snd_seq_port_info_get_write_use) > 0; }

private:
    void run() {
        std::array<pollfd, 2> sources{};
        snd_seq_poll_descriptors(m_client.get(), &sources[0], 1, POLLIN);
        sources[1] = {m_stop, POLLIN, 0};
        while (poll(sources.data(), sources.size(), -1) < 0 || !sources[1].revents) {
            snd_seq_event_t* event = nullptr;
            int result;
            while ((result = snd_seq_event_input(m_client.get(), &event)) >= 0) receive(*event);
            if (result == -ENOSPC) reportLoss();
        }
    }

    void reportLoss() {
        qWarning("MIDI messages came faster than they were read, and are lost.");
        m_receiver({});
    }

    void receive(const snd_seq_event_t& event) {
        std::array<std::uint8_t, 16> buffer;
        std::span<const std::uint8_t> bytes;
        if (event.type == SND_SEQ_EVENT_SYSEX)
            bytes = {static_cast<const std::uint8_t*>(event.data.ext.ptr), event.data.ext.len};
        else if (const auto length =
                     snd_midi_event_decode(m_decoder.get(), buffer.data(), buffer.size(), &event);
                 length > 0)
            bytes = std::span(buffer).first(static_cast<std::size_t>(length));
        if (!bytes.empty()) m_receiver(bytes);
    }

    const AlsaSequencer m_client;
    const MidiDriver::Receiver m_receiver;
    const Converter m_decoder = makeConverter(0);
    const int m_stop = eventfd(0, EFD_CLOEXEC);
    std::thread m_thread;
};

// Hands on what is sent in pieces, as fast as the other side takes them: a device or a program that has no
// room loses what comes, and nobody is told.
class AlsaOutput final : public MidiOutput {
public:
    AlsaOutput(AlsaSequencer client, AlsaAddress destination)
        : m_client(std::move(client)), m_destination(destination), m_thread([this] { run(); }) {}

    ~AlsaOutput() override {
        {
            const std::lock_guard lock(m_lock);
            m_end = Clock::now() + longestFarewell;
        }
        m_changed.notify_one();
        m_thread.join();
    }

    bool isConnected() const override { return connections(m_client, snd_seq_port_info_get_read_use) > 0; }

    bool send(std::span<const std::uint8_t> message) override {
        if (!isConnected()) return false;
        const std::lock_guard lock(m_lock);
        if (m_queue.size() + message.size() > longestQueue) return false;
        m_queue.insert(m_queue.end(), message.begin(), message.end());
        m_changed.notify_one();
        return true;
    }

private:
    static constexpr std::size_t longestPiece = 256;
    static constexpr std::size_t longestQueue = 8 << 20; // more waits only for an instrument that hangs
    static constexpr auto longestFarewell = 500ms;       // for what waits when the port is closed
    static constexpr auto timeOfByte = 320us;            // on a MIDI cable
    static constexpr int firstDevice = 16, firstProgram = 128;

    void run() {
        std::unique_lock lock(m_lock);
        for (;;) {
            m_changed.wait(lock, [this] { return m_end || !m_queue.empty(); });
            if (m_queue.empty()) return;
            const auto bytes = std::exchange(m_queue, {});
            lock.unlock();
            sendAll(bytes);
            lock.lock();
        }
    }

    void sendAll(std::span<const std::uint8_t> bytes) {
        const Converter encoder = makeConverter(longestPiece);
        while (!bytes.empty()) {
            snd_seq_event_t event;
            snd_seq_ev_clear(&event);
            const auto length = static_cast<std::size_t>(
                snd_midi_event_encode(encoder.get(), bytes.data(), static_cast<long>(bytes.size()), &event));
            if (event.type == SND_SEQ_EVENT_NONE || !waitForRoom(length)) return;
            snd_seq_ev_set_source(&event, 0);
            snd_seq_ev_set_subs(&event);
            snd_seq_ev_set_direct(&event);
            snd_seq_event_output_direct(m_client.get(), &event);
            bytes = bytes.subspan(length);
        }
    }

    // False when the other side has gone, or there is no more time for it.
    bool waitForRoom(std::size_t length) {
        for (;; std::this_thread::sleep_for(1ms)) {
            if (!isConnected() || isOver()) return false;
            if (m_isDevice ? hasDeviceRoom(length) : hasProgramRoom()) return true;
        }
    }

    bool isOver() {
        const std::lock_guard lock(m_lock);
        return m_end && Clock::now() > *m_end;
    }

    bool hasDeviceRoom(std::size_t length) {
        if (m_room < length) {
            const auto room = readDeviceRoom();
            if (!room) std::this_thread::sleep_for(length * timeOfByte);
            m_room = room.value_or(length);
        }
        if (m_room < length) return false;
        m_room -= length;
        return true;
    }

    // What the kernel's buffer for the device can take; none when the system doesn't say.
    std::optional<std::size_t> readDeviceRoom() const {
        constexpr int clientsOfCard = 4, portsOfDevice = 32;
        const auto& [client, port] = m_destination;
        return readKernelText("/proc/asound/card" + std::to_string((client - firstDevice) / clientsOfCard) +
                                  "/midi" + std::to_string(port / portsOfDevice),
                              {"Output " + std::to_string(port % portsOfDevice), "  Avail"});
    }

    // What a program hasn't read yet stands in at least 200 cells, and it loses all of it when they run out.
    // A piece takes 11, and others may send to the program, too.
    bool hasProgramRoom() const {
        constexpr std::size_t mostCells = 100;
        const auto cells =
            readKernelText("/proc/asound/seq/clients", {"Client " + std::to_string(m_destination.client),
                                                        "  Input pool", "    Cells in use"});
        return cells.value_or(0) < mostCells;
    }

    const AlsaSequencer m_client;
    const AlsaAddress m_destination;
    const bool m_isDevice = m_destination.client >= firstDevice && m_destination.client < firstProgram;
    std::size_t m_room = 0; // that the device is known to have

    std::mutex m_lock; // guards what follows
    std::condition_variable m_changed;
    std::vector<std::uint8_t> m_queue;
    std::optional<Clock::time_point> m_end; // once the port is closed
    std::thread m_thread;
};

void ignoreError(const char*, int, const char*, int, const char*, ...) {}

} // namespace

AlsaSequencer openAlsaSequencer() {
    // Whoever asks for a port tells when there is none.
    snd_lib_error_set_handler(ignoreError);
    snd_seq_t* client = nullptr;
    if (snd_seq_open(&client, "default", SND_SEQ_OPEN_DUPLEX, SND_SEQ_NONBLOCK) < 0) return nullptr;
    snd_seq_set_client_name(client, "Sonorak Editor");
    return AlsaSequencer(client);
}

std::unique_ptr<MidiInput> openAlsaInput(AlsaAddress source, MidiDriver::Receiver receiver) {
    constexpr std::size_t largestPool = 2000;
    auto client = makePort();
    if (!client) return nullptr;
    snd_seq_set_client_pool_input(client.get(), largestPool);
    if (snd_seq_connect_from(client.get(), 0, source.client, source.port) < 0) return nullptr;
    return std::make_unique<AlsaInput>(std::move(client), std::move(receiver));
}

std::unique_ptr<MidiOutput> openAlsaOutput(AlsaAddress destination) {
    auto client = makePort();
    if (!client || snd_seq_connect_to(client.get(), 0, destination.client, destination.port) < 0)
        return nullptr;
    return std::make_unique<AlsaOutput>(std::move(client), destination);
}
