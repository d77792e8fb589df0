#include "instrument/panel.h"
#include "instrument/virtualports.h"

#include <unistd.h>

#include <iostream>
#include <string>

// An instrument to try the editor with. Each line that it reads is something done at its panel.
int main() {
    const auto ports = VirtualPorts::open(SoftwareInstrument::PortSum);
    if (!ports) {
        std::cerr << "This computer has no MIDI system, so no editor can reach the instrument.\n";
        return 1;
    }
    SoftwareInstrument instrument([&](int port, auto message) { ports->send(port, message); });
    ports->listen([&](int port, auto message) { instrument.receive(port, message); });
    std::cout << "The instrument is on, at the MIDI ports of \"Sonorak\".\n" << panelGuide << std::endl;
    for (std::string line; std::getline(std::cin, line);)
        if (!line.empty() && !operate(instrument, line)) std::cout << panelGuide << std::endl;
    pause(); // it stays on when there is nobody at the panel
}
