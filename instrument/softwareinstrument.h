#pragma once

#include "cma/tables/sysexaddress.h"
#include "instrument/export.h"

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <memory>
#include <span>
#include <vector>

// The instrument, as far as an editor can tell: the other end of the cable, with the factory content and the
// first multi loaded. It hears and says whole MIDI messages.
class SONORAK_INSTRUMENT_EXPORT SoftwareInstrument {
public:
    static constexpr int PortSum = 5;
    static constexpr int NotePort = 0;
    static constexpr int SystemExclusivePort = 3;

    // Takes what the instrument says, on its own thread.
    using Output = std::function<void(int port, std::span<const std::uint8_t> message)>;

    explicit SoftwareInstrument(Output output);
    SoftwareInstrument(const SoftwareInstrument&) = delete;
    SoftwareInstrument& operator=(const SoftwareInstrument&) = delete;
    ~SoftwareInstrument();

    // These return at once, and what they bring is done in their order.
    void receive(int port, std::span<const std::uint8_t> message);
    // Something happens at the panel or the keyboard: an address with its new data, or a channel message.
    void operate(std::span<const std::uint8_t> bytes);
    void operate(CMA::SysExAddress address, std::initializer_list<std::uint8_t> data) {
        std::vector bytes{address.high, address.mid, address.low};
        bytes.insert(bytes.end(), data);
        operate(bytes);
    }

    // It hears only messages for this number. It counts from 0, which it is at first.
    void setDeviceNumber(std::uint8_t device);

    // Waits until all of it is done and answered.
    void finish();

    enum class Fault : std::uint8_t {
        None,
        Slow,      // every message takes its time
        Silent,    // it hears, and says nothing
        Dropping,  // every third message is lost
        Garbling,  // every third message has a wrong byte
        StuckMode, // it falls back into a mode that editors don't know
    };
    // Something goes wrong with what the instrument says, after so many more messages. Counts at once.
    void disturb(Fault fault, int messagesBefore = 0);

private:
    class Worker;
    const std::unique_ptr<Worker> m_worker;
};
