#pragma once

#include "host/transport/mididriver.h"

#include <array>
#include <mutex>

// Ports without cables, for tests: a script plays the instrument at the other end.
class SONORAK_TRANSPORT_EXPORT ScriptedMidiDriver final : public MidiDriver {
public:
    // Told each message that goes out. It may answer with receive().
    using Script = std::function<void(const QString& port, std::span<const std::uint8_t> message)>;

    explicit ScriptedMidiDriver(Script script = nullptr);

    // Plugs ports in, and unplugs those that are not in the list: they are lost to those who have them open.
    void setPorts(bool output, const QStringList& names);

    // Outputs that other editors have.
    void setTaken(const QStringList& names);

    // Bytes that come in at a port, on the calling thread.
    void receive(const QString& port, std::span<const std::uint8_t> bytes);

    QStringList portNames(bool output) override;
    std::unique_ptr<MidiInput> openInput(const QString& name, Receiver receiver) override;
    std::unique_ptr<MidiOutput> openOutput(const QString& name) override;
    bool isBusy(const QString& name, bool output) override;

private:
    using Port = std::shared_ptr<const QString>; // another one each time that it is plugged in
    struct Line;
    class Input;
    class Output;

    Port find(bool output, const QString& name);
    bool isPlugged(bool output, const Port& port);

    const Script m_script;
    std::mutex m_lock;
    std::array<std::vector<Port>, 2> m_ports;
    QStringList m_taken;
    std::vector<std::weak_ptr<Line>> m_lines; // of the inputs that are open, and of some that were
};
