#pragma once

#include "host/transport/scriptedmididriver.h"
#include "instrument/softwareinstrument.h"

#include <vector>

// A computer's MIDI ports with software instruments plugged in: "VELTRIX Sonorak Port1" to "Port5" are the
// first, "VELTRIX Sonorak 2 Port1" begins the second. Whoever has ports open closes them before this goes.
class SONORAK_INSTRUMENT_EXPORT InstrumentCable {
public:
    explicit InstrumentCable(int instruments = 1);
    InstrumentCable(const InstrumentCable&) = delete;
    InstrumentCable& operator=(const InstrumentCable&) = delete;
    ~InstrumentCable();

    std::shared_ptr<MidiDriver> driver() const { return m_driver; }
    SoftwareInstrument& instrument(int number = 0) { return *m_plugs[number].instrument; }
    void setPlugged(bool plugged, int number = 0);

private:
    struct Plug {
        QStringList ports;
        bool isIn = true;
        std::unique_ptr<SoftwareInstrument> instrument;
    };
    void announcePorts();

    std::vector<Plug> m_plugs;
    const std::shared_ptr<ScriptedMidiDriver> m_driver;
};
