#include "host/transport/scriptedmididriver.h"

#include <utility>

// Its lock is held while the receiver runs, which may send and be answered.
struct ScriptedMidiDriver::Line {
    QString name;
    std::recursive_mutex lock;
    Receiver receiver;
};

class ScriptedMidiDriver::Input final : public MidiInput {
public:
    explicit Input(std::shared_ptr<Line> line) : m_line(std::move(line)) {}
    ~Input() override {
        const std::lock_guard lock(m_line->lock);
        m_line->receiver = nullptr;
    }

private:
    const std::shared_ptr<Line> m_line;
};

class ScriptedMidiDriver::Output final : public MidiOutput {
public:
    Output(ScriptedMidiDriver& driver, const QString& name) : m_driver(driver), m_name(name) {}

    bool send(std::span<const std::uint8_t> message) override {
        if (!m_driver.hasPort(true, m_name)) return false;
        if (m_driver.m_script) m_driver.m_script(m_name, message);
        return true;
    }

private:
    ScriptedMidiDriver& m_driver;
    const QString m_name;
};

ScriptedMidiDriver::ScriptedMidiDriver(Script script) : m_script(std::move(script)) {}

void ScriptedMidiDriver::setPorts(bool output, const QStringList& names) {
    const std::lock_guard lock(m_lock);
    m_names[output] = names;
}

void ScriptedMidiDriver::receive(const QString& port, std::span<const std::uint8_t> bytes) {
    if (!hasPort(false, port)) return;
    std::unique_lock lock(m_lock);
    const auto lines = m_lines;
    lock.unlock();
    for (const auto& open : lines) {
        const auto line = open.lock();
        if (!line || line->name != port) continue;
        const std::lock_guard receiving(line->lock);
        if (line->receiver) line->receiver(bytes);
    }
}

QStringList ScriptedMidiDriver::portNames(bool output) {
    const std::lock_guard lock(m_lock);
    return m_names[output];
}

std::unique_ptr<MidiInput> ScriptedMidiDriver::openInput(const QString& name, Receiver receiver) {
    if (!hasPort(false, name)) return nullptr;
    const auto line = std::make_shared<Line>();
    line->name = name;
    line->receiver = std::move(receiver);
    const std::lock_guard lock(m_lock);
    std::erase_if(m_lines, [](const auto& line) { return line.expired(); });
    m_lines.push_back(line);
    return std::make_unique<Input>(line);
}

std::unique_ptr<MidiOutput> ScriptedMidiDriver::openOutput(const QString& name) {
    if (!hasPort(true, name)) return nullptr;
    return std::make_unique<Output>(*this, name);
}

bool ScriptedMidiDriver::hasPort(bool output, const QString& name) {
    return portNames(output).contains(name);
}
