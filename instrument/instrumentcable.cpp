/*
 * Joins software instruments to one scripted MIDI driver. What a program sends to a port is looked
 * up by the port's name and handed to that plug's instrument with the port's index. What an
 * instrument says goes back the other way, from index to name.
 */
#include "instrument/instrumentcable.h"

InstrumentCable::InstrumentCable(int instruments)
    : m_plugs(instruments),
      m_driver(std::make_shared<ScriptedMidiDriver>([this](const QString& port, auto message) {
          for (const auto& plug : m_plugs)
              if (const auto number = plug.ports.indexOf(port); number >= 0)
                  plug.instrument->receive(static_cast<int>(number), message);
      })) {
    for (int i = 0; i < instruments; ++i) {
        // The output lambda keeps this reference, which holds because m_plugs gets its size once
        // and isn't resized.
        auto& plug = m_plugs[i];
        const QString name = i == 0 ? QString() : QString::number(i + 1) + ' ';
        for (int port = 1; port <= SoftwareInstrument::PortSum; ++port)
            plug.ports.append(QStringLiteral("VELTRIX Sonorak %1Port%2").arg(name).arg(port));
        plug.instrument = std::make_unique<SoftwareInstrument>(
            [this, &plug](int port, auto message) { m_driver->receive(plug.ports[port], message); });
    }
    announcePorts();
}

// The instruments fall silent before the ports go.
InstrumentCable::~InstrumentCable() {
    // m_driver is declared after m_plugs and would go first, while the instruments' threads still
    // speak through it.
    for (auto& plug : m_plugs) plug.instrument.reset();
}

void InstrumentCable::setPlugged(bool plugged, int number) {
    m_plugs[number].isIn = plugged;
    announcePorts();
}

void InstrumentCable::announcePorts() {
    QStringList names;
    for (const auto& plug : m_plugs)
        if (plug.isIn) names += plug.ports;
    m_driver->setPorts(false, names);
    m_driver->setPorts(true, names);
}
