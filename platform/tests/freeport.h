#pragma once

#include "platform/environment.h"
#include "platform/sockets.h"

#include <string>

// A port of this computer that nobody uses at the moment, as variables give it. Outgoing connections, which
// take their ports from 32768 on, don't come in between, and other tests look elsewhere.
inline std::string freePort(bool forDatagrams = false) {
    static auto next = static_cast<std::uint16_t>(10000 + processId() % 200 * 100);
    for (;;) {
        const auto address = *SocketAddress::internet("127.0.0.1", next++);
        if (forDatagrams ? Socket::datagrams(address) : Socket::listen(address))
            return std::to_string(address.port());
    }
}
