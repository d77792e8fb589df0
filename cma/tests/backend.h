#pragma once

#include "base/ydebug.h"
#include "cma/assistant/assistant.h"
#include "cma/models/coremodelserver.h"
#include "cma/updaters/sendmessagebridge.h"
#include "contsrv/server.h"
#include "contsrv/work.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <gtest/gtest.h>

#include <optional>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

namespace CMA {

inline std::string hexText(std::span<const std::uint8_t> bytes) {
    std::string text;
    for (const auto byte : bytes) {
        constexpr const char* digits = "0123456789ABCDEF";
        if (!text.empty()) text += ' ';
        text += {digits[byte >> 4], digits[byte & 0x0F]};
    }
    return text;
}

inline std::vector<std::uint8_t> fromHexText(const std::string& hexText) {
    std::vector<std::uint8_t> bytes;
    std::istringstream stream(hexText);
    for (unsigned byte; stream >> std::hex >> byte;) bytes.push_back(static_cast<std::uint8_t>(byte));
    return bytes;
}

// Keeps what leaves the library, as hexadecimal text.
class RecordingBridge : public SendMessageBridge {
public:
    void sendMIDIChannelMessage(EvtSrv::MemoryHolder& message, std::uint16_t) override { keep(message); }
    using SendMessageBridge::sendMIDICommonMessage;
    void sendMIDICommonMessage(EvtSrv::MemoryHolder& message, std::uint16_t) override { keep(message); }
    bool hasToneGenerator() const override { return true; }
    void sendTgCommand(std::uint32_t code, std::uint8_t* data) override {
        m_tgCommands.emplace_back(code, hexText({data, 3}));
    }

    // What was sent since the last call: "F0 7D 10 7F 0D 0A 00 01 05 F7".
    std::vector<std::string> takeMessages() { return std::exchange(m_messages, {}); }
    // The code and the first three bytes of each command to the tone generator.
    std::vector<std::pair<std::uint32_t, std::string>> takeTgCommands() {
        return std::exchange(m_tgCommands, {});
    }

private:
    void keep(const EvtSrv::MemoryHolder& message) {
        m_messages.push_back(hexText(SysExMessageBuffer::messageOf(message)));
    }

    std::vector<std::string> m_messages;
    std::vector<std::pair<std::uint32_t, std::string>> m_tgCommands;
};

// A whole back end without any window: port manager, content server and assistant, as large as the
// instrument.
class BackEnd {
public:
    BackEnd() : BackEnd(&bridge) {}
    // One beside another, with contents of its own.
    explicit BackEnd(const std::string& root) : BackEnd(&bridge, false, root) {}
    // With another bridge than the recording one.
    explicit BackEnd(SendMessageBridge* other, bool ownsBridge = false,
                     const std::string& root = "/BackEndTest")
        : root(root) {
        BSTD::YDebug::setErrorMode(false); // the catalogues of the presets are missing
        const std::lock_guard lock(manager);
        server.emplace(&manager, ContSrv::instrumentCapacities, (root + "/Preset").c_str(),
                       (root + "/UserTemplate").c_str(), true);
        assistant.emplace(&manager, instrumentModelSpec, other, nullptr, nullptr, nullptr, ownsBridge);
        bridge.takeTgCommands();
    }
    BackEnd(const BackEnd&) = delete;
    BackEnd& operator=(const BackEnd&) = delete;
    ~BackEnd() {
        server->stop();
        const std::lock_guard lock(manager);
        assistant.reset();
        server.reset();
        ContSrv::File::remove(root + "/*");
    }

    const std::string root;
    EvtSrv::EventPortManager manager;
    RecordingBridge bridge;
    std::optional<ContSrv::Server> server;
    std::optional<Assistant> assistant;
};

class BackEndTest : public testing::Test {
protected:
    BackEnd backEnd;
    Assistant& assistant = *backEnd.assistant;
    RecordingBridge& bridge = backEnd.bridge;
};

} // namespace CMA
