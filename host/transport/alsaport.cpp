#include "host/transport/alsaport.h"

#include <QDebug>

#include <sys/eventfd.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <condition_variable>
#include <fstream>
#include <list>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr auto longestPause = 500ms; // of whoever opens a port where a device hangs

// When a program ends with a port open, the kernel waits ten seconds for a device that hangs, but not when it
// has begun to close the port. So what waits in a queue then has somewhat less time than the program.
constexpr std::chrono::milliseconds longestEnd = 2s, longestFarewell = longestEnd - 300ms;

using Converter =
    std::unique_ptr<snd_midi_event_t, decltype([](snd_midi_event_t* each) { snd_midi_event_free(each); })>;

// Between events and the bytes of MIDI.
Converter makeConverter(std::size_t longestPiece) {
    snd_midi_event_t* converter = nullptr;
    snd_midi_event_new(longestPiece, &converter);
    snd_midi_event_no_status(converter, 1); // no message leaves its status to the one before
    return Converter(converter);
}

constexpr const char* editorName = "Sonorak Editor";

// Opens and closes ports on threads of its own, since a device that hangs holds up whoever does that. Nobody
// has to wait for them, not even the end of the program.
class PortWork {
public:
    static PortWork& instance() {
        static PortWork& work = *new PortWork;
        return work;
    }

    template <class Work>
    void start(AlsaAddress port, Work work) {
        const std::lock_guard lock(m_lock);
        const auto job = m_jobs.insert(m_jobs.end(), {port, Clock::now()});
        std::thread([this, job, work = std::optional(std::move(work))]() mutable {
            (*work)();
            work.reset();
            const std::lock_guard lock(m_lock);
            m_jobs.erase(job);
            m_changed.notify_all();
        }).detach();
    }

    // Waits for jobs that aren't older than this. True when none is left at the port.
    bool finish(std::optional<AlsaAddress> port, Clock::duration longestTime) {
        std::unique_lock lock(m_lock);
        for (;;) {
            const auto isThere = [&](const Job& job) { return !port || job.port == *port; };
            const auto job = std::ranges::find_if(m_jobs, [&](const Job& job) {
                return isThere(job) && Clock::now() - job.start < longestTime;
            });
            if (job == m_jobs.end()) return std::ranges::none_of(m_jobs, isThere);
            m_changed.wait_until(lock, job->start + longestTime);
        }
    }

private:
    struct Job {
        AlsaAddress port;
        Clock::time_point start;
    };

    std::mutex m_lock;
    std::condition_variable m_changed;
    std::list<Job> m_jobs;
};

// Knows which outputs belong to editors in other processes.
class EarlierEditors {
public:
    static EarlierEditors& instance() {
        static EarlierEditors& editors = *new EarlierEditors;
        return editors;
    }

    // For a client of this process that has just connected to the output: the first editor there has it.
    void find(snd_seq_t* client, AlsaAddress output) {
        const snd_seq_addr_t root{static_cast<unsigned char>(output.client),
                                  static_cast<unsigned char>(output.port)};
        snd_seq_query_subscribe_t* query;
        snd_seq_query_subscribe_alloca(&query);
        snd_seq_query_subscribe_set_root(query, &root);
        snd_seq_query_subscribe_set_type(query, SND_SEQ_QUERY_SUBS_WRITE);
        std::vector<Editor> editors; // in the order in which they have connected
        for (int i = 0;; ++i) {
            snd_seq_query_subscribe_set_index(query, i);
            if (snd_seq_query_port_subscribers(client, query) < 0) break;
            const auto editor = editorAt(client, snd_seq_query_subscribe_get_addr(query)->client);
            if (editor) editors.push_back(*editor);
            if (editor && editor->client == snd_seq_client_id(client)) break;
        }
        const std::lock_guard lock(m_lock);
        if (!editors.empty()) m_own.insert(editors.back());
        std::erase_if(editors, [this](const Editor& editor) { return m_own.contains(editor); });
        m_editors[output] = editors.empty() ? std::nullopt : std::optional(editors.front());
    }

    // Whether it is still there.
    bool isAt(AlsaAddress output, snd_seq_t* sequencer) {
        const std::lock_guard lock(m_lock);
        const auto& editor = m_editors[output];
        return editor && editorAt(sequencer, editor->client) == editor;
    }

private:
    // A number is given to others later; the thread that has opened the client tells them apart.
    struct Editor {
        int client;
        int thread;
        auto operator<=>(const Editor&) const = default;
    };

    // None for other programs.
    static std::optional<Editor> editorAt(snd_seq_t* sequencer, int client) {
        snd_seq_client_info_t* info;
        snd_seq_client_info_alloca(&info);
        if (snd_seq_get_any_client_info(sequencer, client, info) < 0 ||
            snd_seq_client_info_get_name(info) != std::string(editorName))
            return std::nullopt;
        return Editor{client, snd_seq_client_info_get_pid(info)};
    }

    std::mutex m_lock;
    std::set<Editor> m_own; // all that this process ever had at an output
    std::map<AlsaAddress, std::optional<Editor>> m_editors;
};

// A client with one port, number 0, which is for this program only and connected to another one.
AlsaSequencer connectPort(AlsaAddress other, bool isOutput) {
    constexpr unsigned capabilities = SND_SEQ_PORT_CAP_READ | SND_SEQ_PORT_CAP_WRITE;
    constexpr unsigned type = SND_SEQ_PORT_TYPE_MIDI_GENERIC | SND_SEQ_PORT_TYPE_APPLICATION;
    constexpr std::size_t largestPool = 2000;
    auto client = openAlsaSequencer();
    if (!client || snd_seq_create_simple_port(client.get(), "MIDI", capabilities, type) != 0) return nullptr;
    if (!isOutput) snd_seq_set_client_pool_input(client.get(), largestPool);
    const auto connect = isOutput ? snd_seq_connect_to : snd_seq_connect_from;
    if (connect(client.get(), 0, other.client, other.port) < 0) return nullptr;
    if (isOutput) EarlierEditors::instance().find(client.get(), other);
    return client;
}

AlsaSequencer connectPortSoon(AlsaAddress other, bool isOutput) {
    auto& work = PortWork::instance();
    if (!work.finish(other, longestPause)) return nullptr;
    auto client = std::make_shared<AlsaSequencer>();
    work.start(other, [=] { *client = connectPort(other, isOutput); });
    if (work.finish(other, longestPause)) return std::move(*client);
    // It comes too late, and closing it may take as long.
    work.start(other, [client = std::move(client)] {});
    return nullptr;
}

// The connections of that port; they end with the other side.
int connections(const AlsaSequencer& client, int (*count)(const snd_seq_port_info_t*)) {
    snd_seq_port_info_t* info;
    snd_seq_port_info_alloca(&info);
    return snd_seq_get_port_info(client.get(), 0, info) < 0 ? 0 : count(info);
}

// The number in a text such as this, behind these beginnings of lines, each in the section of the one before:
//
//   Output 0
//     Tx bytes     : 8240
//     Avail        : 4096
std::optional<std::size_t> readKernelText(const std::string& path, std::initializer_list<std::string> way) {
    std::ifstream file(path);
    auto step = way.begin();
    for (std::string line; std::getline(file, line);) {
        if (line.starts_with(*step)) {
            if (++step == way.end()) return std::stoul(line.substr(line.find(':') + 1));
        } else if (step != way.begin() &&
                   line.find_first_not_of(' ') <= std::prev(step)->find_first_not_of(' ')) {
            break;
        }
    }
    return std::nullopt;
}

class AlsaInput final : public MidiInput {
public:
    AlsaInput(AlsaSequencer client, AlsaAddress source, MidiDriver::Receiver receiver)
        : m_client(std::move(client)), m_source(source), m_receiver(std::move(receiver)),
          m_thread([this] { run(); }) {}

    ~AlsaInput() override {
        eventfd_write(m_stop, 1);
        m_thread.join();
        close(m_stop);
        PortWork::instance().start(m_source, [client = std::move(m_client)] {});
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

    AlsaSequencer m_client;
    const AlsaAddress m_source;
    const MidiDriver::Receiver m_receiver;
    const Converter m_decoder = makeConverter(0);
    const int m_stop = eventfd(0, EFD_CLOEXEC);
    std::thread m_thread;
};

// Hands on what is sent in pieces, as fast as the other side takes them: a device or a program that has no
// room loses what comes, and nobody is told.
class AlsaSender {
public:
    AlsaSender(AlsaSequencer client, AlsaAddress destination)
        : m_client(std::move(client)), m_destination(destination), m_thread([this] { run(); }) {}

    // Takes as long as it must.
    ~AlsaSender() {
        {
            const std::lock_guard lock(m_lock);
            m_end = Clock::now() + longestFarewell;
        }
        m_changed.notify_one();
        m_thread.join();
    }

    bool isConnected() const { return connections(m_client, snd_seq_port_info_get_read_use) > 0; }
    bool isTaken() const { return EarlierEditors::instance().isAt(m_destination, m_client.get()); }

    bool send(std::span<const std::uint8_t> message) {
        if (!isConnected() || m_hangs) return false;
        const std::lock_guard lock(m_lock);
        if (m_queue.size() + message.size() > longestQueue) return false;
        m_queue.insert(m_queue.end(), message.begin(), message.end());
        m_changed.notify_one();
        return true;
    }

private:
    static constexpr int firstCard = 16, firstProgram = 128; // as clients
    static constexpr std::size_t longestQueue = 8 << 20;
    static constexpr auto longestHang = 5s;   // after which nothing more is taken for the other side
    static constexpr auto timeOfByte = 320us; // on a MIDI cable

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
        const Converter encoder = makeConverter(m_longestPiece);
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
        for (const auto start = Clock::now();; std::this_thread::sleep_for(1ms)) {
            if (!isConnected() || isOver()) return false;
            if (hasRoom(length)) {
                m_hangs = false;
                return true;
            }
            m_hangs = Clock::now() - start > longestHang;
        }
    }

    bool isOver() {
        const std::lock_guard lock(m_lock);
        return m_end && Clock::now() > *m_end;
    }

    bool hasRoom(std::size_t length) {
        if (m_isDevice) {
            if (const auto room = roomOfDevice()) return *room >= length;
        } else if (const auto cells = cellsOfProgram()) {
            return *cells < mostCells;
        }
        // Nobody tells: it gets no more than a cable carries.
        if (Clock::now() < m_nextTime) return false;
        m_nextTime = Clock::now() + length * timeOfByte;
        return true;
    }

    // What the kernel's buffer for the device can take.
    std::optional<std::size_t> roomOfDevice() const {
        constexpr int clientsOfCard = 4, portsOfDevice = 32;
        const auto& [client, port] = m_destination;
        return readKernelText("/proc/asound/card" + std::to_string((client - firstCard) / clientsOfCard) +
                                  "/midi" + std::to_string(port / portsOfDevice),
                              {"Output " + std::to_string(port % portsOfDevice), "  Avail"});
    }

    // What a program hasn't read yet stands in at least 200 cells, and it loses all of it when they run out.
    // A piece takes 75, and others may send to the program, too.
    static constexpr std::size_t mostCells = 100;
    std::optional<std::size_t> cellsOfProgram() const {
        return readKernelText("/proc/asound/seq/clients", {"Client " + std::to_string(m_destination.client),
                                                           "  Input pool", "    Cells in use"});
    }

    const AlsaSequencer m_client;
    const AlsaAddress m_destination;
    const bool m_isDevice = m_destination.client >= firstCard && m_destination.client < firstProgram;
    // What others send to the same port falls between two pieces, and damages a message there. So most
    // messages are one piece. The kernel's buffer for a device has 4,096 bytes.
    const std::size_t m_longestPiece = m_isDevice ? 3072 : 2048;
    Clock::time_point m_nextTime; // for a side that doesn't tell its room
    std::atomic<bool> m_hangs = false;

    std::mutex m_lock; // guards what follows
    std::condition_variable m_changed;
    std::vector<std::uint8_t> m_queue;
    std::optional<Clock::time_point> m_end; // once the port is closed
    std::thread m_thread;
};

class AlsaOutput final : public MidiOutput {
public:
    AlsaOutput(AlsaSequencer client, AlsaAddress destination)
        : m_destination(destination), m_sender(std::make_unique<AlsaSender>(std::move(client), destination)) {
    }
    ~AlsaOutput() override {
        PortWork::instance().start(m_destination, [sender = std::move(m_sender)] {});
    }

    bool isConnected() const override { return m_sender->isConnected(); }
    bool isTaken() const override { return m_sender->isTaken(); }
    bool send(std::span<const std::uint8_t> message) override { return m_sender->send(message); }

private:
    const AlsaAddress m_destination;
    std::unique_ptr<AlsaSender> m_sender;
};

void ignoreError(const char*, int, const char*, int, const char*, ...) {}

} // namespace

AlsaSequencer openAlsaSequencer() {
    // Whoever asks for a port tells when there is none.
    snd_lib_error_set_handler(ignoreError);
    snd_seq_t* client = nullptr;
    if (snd_seq_open(&client, "default", SND_SEQ_OPEN_DUPLEX, SND_SEQ_NONBLOCK) < 0) return nullptr;
    snd_seq_set_client_name(client, editorName);
    return AlsaSequencer(client);
}

std::unique_ptr<MidiInput> openAlsaInput(AlsaAddress source, MidiDriver::Receiver receiver) {
    auto client = connectPortSoon(source, false);
    return client ? std::make_unique<AlsaInput>(std::move(client), source, std::move(receiver)) : nullptr;
}

std::unique_ptr<MidiOutput> openAlsaOutput(AlsaAddress destination) {
    auto client = connectPortSoon(destination, true);
    return client ? std::make_unique<AlsaOutput>(std::move(client), destination) : nullptr;
}

bool isAlsaPortBusy(snd_seq_t* sequencer, AlsaAddress port) {
    return !PortWork::instance().finish(port, 0s) || EarlierEditors::instance().isAt(port, sequencer);
}

void waitForClosingAlsaPorts() {
    PortWork::instance().finish({}, longestEnd);
}
