/*
 * Opens an ALSA sequencer client with a row of ports, gathers the System Exclusive messages that
 * arrive there, and sends messages to whoever has subscribed to a port. After open, listen starts
 * the one thread that reads; the receiver gets its messages on that thread. send works on the
 * caller's thread and goes past ALSA's output buffer. The destructor ends the thread before it
 * closes the client, because the thread reads from it until then.
 */
#include "instrument/virtualports.h"

#include <alsa/asoundlib.h>

#include <algorithm>
#include <chrono>
#include <string>
#include <vector>

namespace {

using namespace std::chrono_literals;

// A client keeps what it hasn't read yet in small cells, and loses all of them when they don't suffice. So
// long messages travel in pieces, with time to read them in between.
constexpr std::size_t PieceLength = 256;
constexpr auto PieceTime = 2ms;
constexpr std::size_t MostCells = 2000;

void ignoreError(const char*, int, const char*, int, const char*, ...) {}

} // namespace

std::unique_ptr<VirtualPorts> VirtualPorts::open(int count) {
    snd_lib_error_set_handler(ignoreError); // the caller tells
    snd_seq_t* client = nullptr;
    if (snd_seq_open(&client, "default", SND_SEQ_OPEN_DUPLEX, SND_SEQ_NONBLOCK) < 0) return nullptr;
    return std::unique_ptr<VirtualPorts>(new VirtualPorts(client, count));
}

VirtualPorts::VirtualPorts(_snd_seq* client, int count) : m_client(client), m_count(count) {
    constexpr unsigned capabilities = SND_SEQ_PORT_CAP_READ | SND_SEQ_PORT_CAP_SUBS_READ |
                                      SND_SEQ_PORT_CAP_WRITE | SND_SEQ_PORT_CAP_SUBS_WRITE |
                                      SND_SEQ_PORT_CAP_DUPLEX;
    snd_seq_set_client_name(m_client, "Sonorak");
    snd_seq_set_client_pool_input(m_client, MostCells);
    for (int port = 1; port <= count; ++port)
        snd_seq_create_simple_port(m_client, ("Sonorak MIDI " + std::to_string(port)).c_str(), capabilities,
                                   SND_SEQ_PORT_TYPE_MIDI_GENERIC | SND_SEQ_PORT_TYPE_SYNTHESIZER);
}

VirtualPorts::~VirtualPorts() {
    m_stopping = true;
    // The thread leaves poll at least every 100 ms and then sees m_stopping, so this waits about
    // that long, plus the time of a receiver call under way. Without a call of listen there is no
    // thread to join.
    if (m_thread.joinable()) m_thread.join();
    snd_seq_close(m_client);
}

void VirtualPorts::listen(Receiver receiver) {
    m_receiver = std::move(receiver);
    m_thread = std::thread([this] { receive(); });
}

void VirtualPorts::receive() {
    std::vector<std::vector<std::uint8_t>> messages(m_count);
    pollfd descriptor{};
    snd_seq_poll_descriptors(m_client, &descriptor, 1, POLLIN);
    while (!m_stopping) {
        poll(&descriptor, 1, 100);
        snd_seq_event_t* event = nullptr;
        // The client is non-blocking: once nothing is left to read, this returns a negative code
        // and the outer loop goes back to poll.
        while (snd_seq_event_input(m_client, &event) >= 0 && event) {
            if (event->type != SND_SEQ_EVENT_SYSEX || event->dest.port >= m_count) continue;
            const auto* piece = static_cast<const std::uint8_t*>(event->data.ext.ptr);
            const auto length = event->data.ext.len;
            auto& message = messages[event->dest.port];
            // A leading 0xF0 starts the port's message afresh and drops one that never ended. Each
            // port has its own buffer, so pieces for different ports may arrive interleaved.
            if (length > 0 && piece[0] == 0xF0) message.clear();
            message.insert(message.end(), piece, piece + length);
            if (length > 0 && piece[length - 1] == 0xF7) m_receiver(event->dest.port, message);
        }
    }
}

void VirtualPorts::send(int port, std::span<const std::uint8_t> message) {
    snd_seq_event_t event;
    const auto sendEvent = [&] {
        snd_seq_ev_set_source(&event, port);
        snd_seq_ev_set_subs(&event);
        snd_seq_ev_set_direct(&event);
        snd_seq_event_output_direct(m_client, &event);
    };
    snd_seq_ev_clear(&event);
    // The message must hold at least one byte. Short messages fit into a single event, which the
    // encoder fills in from the raw bytes.
    if (message[0] != 0xF0) {
        snd_midi_event_t* encoder = nullptr;
        snd_midi_event_new(message.size(), &encoder);
        snd_midi_event_encode(encoder, message.data(), static_cast<long>(message.size()), &event);
        snd_midi_event_free(encoder);
        return sendEvent();
    }
    // 600 bytes go out as 256, 256 and 88, with a pause after the first two pieces only.
    while (!message.empty()) {
        const auto piece = message.first(std::min(message.size(), PieceLength));
        message = message.subspan(piece.size());
        snd_seq_ev_set_sysex(&event, piece.size(), const_cast<std::uint8_t*>(piece.data()));
        sendEvent();
        if (!message.empty()) std::this_thread::sleep_for(PieceTime);
    }
}
