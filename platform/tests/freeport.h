#pragma once

#include "platform/sockets.h"

#include <string>

// A port of this computer that nobody uses at the moment, as variables give it.
inline std::string freePort(bool forDatagrams = false) {
    const auto any = *SocketAddress::internet("127.0.0.1", 0);
    return std::to_string((forDatagrams ? Socket::datagrams(any) : Socket::listen(any)).port());
}
