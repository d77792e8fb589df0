/*
 * Keeps the wave images that a server sends out or fetches back in strings by wave id, so that a
 * test can look at the bytes of a load and a save can read them again. It also opens some members
 * of the base servers to the tests.
 */
#pragma once

#include "appcs/stationserver.h"

#include <algorithm>
#include <map>
#include <string>

namespace ContSrv {

// A content server with wave memory, as the instrument has it.
class ServerWithMemory : public StationServer {
public:
    using Server::LoadWaveParameter;
    using Server::Parameter;
    using Server::SaveWaveParameter;
    using Server::wakeupSaveLoadThread;
    using StationServer::StationServer;

    // Stops while images and the two overrides still exist; in the base's destructor both would be
    // gone.
    ~ServerWithMemory() override { stop(); }

    std::uint32_t sendWaveImageToMemory(const void* block, std::uint32_t size, std::uint32_t waveId,
                                        std::uint32_t offset) override {
        auto& image = images[waveId];
        // The image only grows, and a block beyond its end leaves zero bytes between.
        image.resize(std::max<std::size_t>(image.size(), offset + size));
        image.replace(offset, size, static_cast<const char*>(block), size);
        return ContRes_Success;
    }
    std::uint32_t receiveWaveImageFromMemory(void* block, std::uint32_t size, std::uint32_t waveId,
                                             std::uint32_t offset) override {
        // copy throws for an offset beyond the end, and gives fewer bytes than size near it; the
        // rest of the block stays as it was.
        if (offset < images[waveId].size()) images[waveId].copy(static_cast<char*>(block), size, offset);
        return ContRes_Success;
    }

    std::map<std::uint32_t, std::string> images; // by wave id
};

} // namespace ContSrv
