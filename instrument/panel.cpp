/*
 * Turns a typed line of hexadecimal numbers, such as 90 3C 64, into bytes and queues them as one
 * action at the panel.
 */
#include "instrument/panel.h"

#include <sstream>
#include <vector>

bool operate(SoftwareInstrument& instrument, const std::string& line) {
    std::vector<std::uint8_t> bytes;
    std::istringstream stream(line);
    for (unsigned byte; stream >> std::hex >> byte && byte <= 0xFF;)
        bytes.push_back(static_cast<std::uint8_t>(byte));
    if (!stream.eof() || bytes.size() < 2) return false;
    instrument.operate(bytes);
    return true;
}
