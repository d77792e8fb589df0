#pragma once

#include "host/transport/export.h"

#include <QStringList>

#include <cstdint>
#include <functional>
#include <memory>
#include <span>

// An open input. Once it is destroyed, its receiver is neither called nor running.
class MidiInput {
public:
    virtual ~MidiInput() = default;

    // A port that goes stays lost to those who have it open, also when it comes back.
    virtual bool isConnected() const = 0;
};

class MidiOutput {
public:
    virtual ~MidiOutput() = default;
    virtual bool isConnected() const = 0;

    // Whether an editor in another process had the port before, and still has it. Two that keep in step with
    // the same instrument would confuse it and each other.
    virtual bool isTaken() const = 0;

    // Sends a whole message without waiting for it to leave. False when the port is lost, or has long taken
    // nothing.
    virtual bool send(std::span<const std::uint8_t> message) = 0;
};

// Where the ports of the host come from.
class MidiDriver {
public:
    // Called on any thread with bytes as they come, whole messages or not. None at all stand for a gap, where
    // bytes were lost.
    using Receiver = std::function<void(std::span<const std::uint8_t> bytes)>;

    virtual ~MidiDriver() = default;

    // Each port has a name of its own, which it also has the next time.
    virtual QStringList portNames(bool output) = 0;

    // Null when the port can't be opened, or not soon.
    virtual std::unique_ptr<MidiInput> openInput(const QString& name, Receiver receiver) = 0;
    virtual std::unique_ptr<MidiOutput> openOutput(const QString& name) = 0;

    // Whether a port that couldn't be had is still taken, or closing.
    virtual bool isBusy(const QString& name, bool output) = 0;
};

// The MIDI ports of this computer. When it is destroyed, what was sent last has two seconds to leave.
SONORAK_TRANSPORT_EXPORT std::unique_ptr<MidiDriver> systemMidiDriver();
