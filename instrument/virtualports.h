#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <thread>

struct _snd_seq;

// MIDI ports that other programs find and connect to: "Sonorak MIDI 1" to "Sonorak MIDI 5" of the client
// "Sonorak".
class VirtualPorts {
public:
    // Takes whole System Exclusive messages, on a thread of its own.
    using Receiver = std::function<void(int port, std::span<const std::uint8_t> message)>;

    // Null where there is no MIDI system.
    static std::unique_ptr<VirtualPorts> open(int count);
    ~VirtualPorts();

    // To be called once.
    void listen(Receiver receiver);

    void send(int port, std::span<const std::uint8_t> message);

private:
    VirtualPorts(_snd_seq* client, int count);
    void receive();

    _snd_seq* const m_client;
    const int m_count;
    Receiver m_receiver;
    std::atomic<bool> m_stopping = false;
    std::thread m_thread;
};
