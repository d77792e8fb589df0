/*
 * Drives a back end and its bulk dump assistant by raw messages, so that a test can play the other
 * end of the line. Messages built by request or dump go in through receive; what the assistant
 * sends lands in the bridge, and the numbers it reports land in the listener. Both pile up until
 * ask, sent or told takes them, so a test empties them before the step it wants to watch.
 */
#pragma once

#include "bulk-dump-assistant/bda/bulkdumpassistant.h"
#include "bulk-dump-assistant/bda/utilities.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/jobresults.h"
#include "cma/models/messagemodel.h"
#include "cma/tests/backend.h"

namespace BDA {

using Message = std::vector<std::uint8_t>;

// A back end with its bulk dump assistant, which hears and says nothing but bytes.
class BulkPeer {
    class Bridge : public BulkDumpBridge {
    public:
        using BulkDumpBridge::BulkDumpBridge;
        void send(std::span<const std::uint8_t> message, DevicePortNum port) override {
            messages.emplace_back(message.begin(), message.end());
            ports.push_back(port);
        }

        std::vector<Message> messages;
        std::vector<DevicePortNum> ports;
    };
    class Listener : public CMA::MessageReceiver {
    public:
        explicit Listener(EvtSrv::EventPortManager* manager)
            : MessageReceiver(manager, CMA::BDA::ModelName) {}
        void updateMessageId(std::uint16_t id) override { ids.push_back(id); }

        std::vector<int> ids;
    };

public:
    explicit BulkPeer(const std::string& root) : backEnd(root) {}

    static Message request(Address address) {
        return {0xF0, 0x7D, 0x20, 0x7F, 0x0D, address.high, address.mid, address.low, 0xF7};
    }
    // The size goes into two 7-bit halves, so 200 bytes become 01 48, and 16383 is the most that
    // fits.
    static Message dump(Address address, std::span<const std::uint8_t> data = {}) {
        Message message{0xF0,
                        0x7D,
                        0x00,
                        0x7F,
                        0x0D,
                        std::uint8_t(data.size() >> 7),
                        std::uint8_t(data.size() & 0x7F),
                        address.high,
                        address.mid,
                        address.low};
        message.insert(message.end(), data.begin(), data.end());
        // calcCheckSum needs a message of full length, so a 0 holds the checksum's place; the last
        // two bytes don't enter the sum.
        message.insert(message.end(), {0, 0xF7});
        message[message.size() - 2] = Utility::calcCheckSum(message);
        return message;
    }

    BulkMsgType receive(std::span<const std::uint8_t> message, DevicePortNum port = DevicePort_Instrument) {
        return assistant.receiveBulkDump(message, port);
    }
    // The dumps that answer a request.
    std::vector<Message> ask(Address address) {
        // Leftovers of earlier steps go first, so the answer holds just what this request set off.
        sent();
        receive(request(address));
        return sent();
    }
    std::vector<Message> sent() {
        bridge.ports.clear();
        return std::exchange(bridge.messages, {});
    }
    // The numbers of the messages since the last call.
    std::vector<int> told() { return std::exchange(listener.ids, {}); }

    // Members are built in the order of their declaration: the back end precedes all that take its
    // manager, and the assistant precedes the bridge that gets its address.
    CMA::BackEnd backEnd;

private:
    CMA::MessageModelInterface m_messages{&backEnd.manager, CMA::BDA::ModelName, true};

public:
    CMA::JobTools& tools = *backEnd.assistant->getJobTools();
    BulkDumpAssistant assistant{&backEnd.manager, backEnd.assistant->getBulkReceiver(), &tools,
                                backEnd.assistant->getWork()};
    Bridge bridge{&assistant};
    Listener listener{&backEnd.manager};
};

} // namespace BDA
