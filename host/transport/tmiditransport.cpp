/*
 * Turns an accessor's map from ids to "number;name" texts into a list sorted by number, since the
 * map itself is ordered by id.
 */
#include "host/transport/tmiditransport.h"

#include <algorithm>

TMIDIProxyInOut::~TMIDIProxyInOut() = default;
IMIDIPortAccessor::~IMIDIPortAccessor() = default;

void TMIDITransport::MIDIPorts(const IMIDIPortAccessor* accessor, bool output, TMIDIPortList* result) {
    result->clear();
    const TSystemMIDIMap& map = accessor->portMap(output);
    for (auto port = map.begin(); port != map.end(); ++port) {
        // Only the first semicolon separates; a name may contain more.
        const auto separator = port->indexOf(';');
        result->push_back({port->left(separator).toInt(), port.key(), port->mid(separator + 1)});
    }
    std::ranges::sort(*result, {}, &TMIDIPort::number);
}
