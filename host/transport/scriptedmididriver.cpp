/*
 * Plays a MIDI system in memory: messages sent to an output go to the script, and receive() hands
 * bytes to the inputs that are open at a port. A plugged port is a shared string, compared by
 * pointer, so a port that was unplugged and came back under the same name isn't the one that was
 * opened. m_lock guards the lists, and neither the script nor a receiver runs under it, so both
 * may call the driver again. The inputs and outputs refer to the driver, which must outlive them.
 */
#include "host/transport/scriptedmididriver.h"

#include <algorithm>
#include <utility>

// Its lock is held while the receiver runs, which may send and be answered.
struct ScriptedMidiDriver::Line {
    Port port;
    std::recursive_mutex lock;
    Receiver receiver;
};

class ScriptedMidiDriver::Input final : public MidiInput {
public:
    Input(ScriptedMidiDriver& driver, std::shared_ptr<Line> line)
        : m_driver(driver), m_line(std::move(line)) {}
    // Waits for a receiver that is running on another thread, so that none is called once the
    // input is gone. A line that receive() still holds then has no receiver.
    ~Input() override {
        const std::lock_guard lock(m_line->lock);
        m_line->receiver = nullptr;
    }

    bool isConnected() const override { return m_driver.isPlugged(false, m_line->port); }

private:
    ScriptedMidiDriver& m_driver;
    const std::shared_ptr<Line> m_line;
};

class ScriptedMidiDriver::Output final : public MidiOutput {
public:
    Output(ScriptedMidiDriver& driver, Port port) : m_driver(driver), m_port(std::move(port)) {}

    bool isConnected() const override { return m_driver.isPlugged(true, m_port); }
    bool isTaken() const override { return m_driver.isBusy(*m_port, true); }

    bool send(std::span<const std::uint8_t> message) override {
        if (!isConnected()) return false;
        if (m_driver.m_script) m_driver.m_script(*m_port, message);
        return true;
    }

private:
    ScriptedMidiDriver& m_driver;
    const Port m_port;
};

ScriptedMidiDriver::ScriptedMidiDriver(Script script) : m_script(std::move(script)) {}

void ScriptedMidiDriver::setPorts(bool output, const QStringList& names) {
    std::vector<Port> ports;
    for (const QString& name : names) {
        // A port that stays keeps its pointer, and with it those who have it open stay connected.
        // find() takes m_lock itself, which isn't recursive, so this has to come before the lock
        // below.
        const auto port = find(output, name);
        ports.push_back(port ? port : std::make_shared<const QString>(name));
    }
    const std::lock_guard lock(m_lock);
    m_ports[output] = std::move(ports);
}

void ScriptedMidiDriver::setTaken(const QStringList& names) {
    const std::lock_guard lock(m_lock);
    m_taken = names;
}

void ScriptedMidiDriver::receive(const QString& name, std::span<const std::uint8_t> bytes) {
    const auto port = find(false, name);
    std::unique_lock lock(m_lock);
    // Works on a copy, since a receiver may open another input, which changes m_lines and needs
    // m_lock.
    const auto lines = m_lines;
    lock.unlock();
    for (const auto& open : lines) {
        const auto line = open.lock();
        // Inputs opened before the port was unplugged hold another pointer and get nothing, even
        // if the name is back.
        if (!line || line->port != port) continue;
        const std::lock_guard receiving(line->lock);
        if (line->receiver) line->receiver(bytes);
    }
}

QStringList ScriptedMidiDriver::portNames(bool output) {
    const std::lock_guard lock(m_lock);
    QStringList names;
    for (const Port& port : m_ports[output]) names.append(*port);
    return names;
}

std::unique_ptr<MidiInput> ScriptedMidiDriver::openInput(const QString& name, Receiver receiver) {
    const auto line = std::make_shared<Line>();
    line->port = find(false, name);
    if (!line->port) return nullptr;
    line->receiver = std::move(receiver);
    const std::lock_guard lock(m_lock);
    // Closed inputs leave expired entries behind, which are cleared here so that the list doesn't
    // grow with each opening.
    std::erase_if(m_lines, [](const auto& line) { return line.expired(); });
    m_lines.push_back(line);
    return std::make_unique<Input>(*this, line);
}

std::unique_ptr<MidiOutput> ScriptedMidiDriver::openOutput(const QString& name) {
    const auto port = find(true, name);
    return port ? std::make_unique<Output>(*this, port) : nullptr;
}

bool ScriptedMidiDriver::isBusy(const QString& name, bool output) {
    const std::lock_guard lock(m_lock);
    return output && m_taken.contains(name);
}

ScriptedMidiDriver::Port ScriptedMidiDriver::find(bool output, const QString& name) {
    const std::lock_guard lock(m_lock);
    const auto found = std::ranges::find_if(m_ports[output], [&](const Port& port) { return *port == name; });
    return found == m_ports[output].end() ? nullptr : *found;
}

bool ScriptedMidiDriver::isPlugged(bool output, const Port& port) {
    const std::lock_guard lock(m_lock);
    return std::ranges::find(m_ports[output], port) != m_ports[output].end();
}
