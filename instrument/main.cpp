#include "instrument/softwareinstrument.h"
#include "instrument/virtualports.h"

#include <unistd.h>

#include <iostream>
#include <sstream>
#include <string>
#include <vector>

namespace {

constexpr const char* guide =
    "Set a parameter by its address and data, such as 37 02 0C 40, or play a note, such as 90 3C 64.";

// Bytes as hexadecimal text; none when it is anything else.
std::vector<std::uint8_t> bytesOf(const std::string& line) {
    std::vector<std::uint8_t> bytes;
    std::istringstream stream(line);
    for (unsigned byte; stream >> std::hex >> byte && byte <= 0xFF;)
        bytes.push_back(static_cast<std::uint8_t>(byte));
    return stream.eof() ? bytes : std::vector<std::uint8_t>();
}

} // namespace

// An instrument to try the editor with. Each line that it reads is something done at its panel.
int main() {
    const auto ports = VirtualPorts::open(SoftwareInstrument::PortSum);
    if (!ports) {
        std::cerr << "This computer has no MIDI system, so no editor can reach the instrument.\n";
        return 1;
    }
    SoftwareInstrument instrument([&](int port, auto message) { ports->send(port, message); });
    ports->listen([&](int port, auto message) { instrument.receive(port, message); });
    std::cout << "The instrument is on, at the MIDI ports of \"Sonorak\".\n" << guide << std::endl;
    for (std::string line; std::getline(std::cin, line);) {
        const auto bytes = bytesOf(line);
        if (bytes.size() >= 2)
            instrument.operate(bytes);
        else if (!line.empty())
            std::cout << guide << std::endl;
    }
    pause(); // it stays on when there is nobody at the panel
}
