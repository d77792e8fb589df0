/*
 * Builds and recognises the instrument's System Exclusive messages. makeMessage lays out the
 * frame, which for a dump also carries a size and a checksum. changedParameter and dumpedBlock
 * check length and kind before they take an address from a message, and give a default Address
 * otherwise.
 */
#include "console/midimessages.h"

#include "bulk-dump-assistant/bda/utilities.h"

namespace ZentraEditorMidi {

namespace {

// Five leading bytes, three of address and the closing 0xF7, without data.
constexpr std::size_t shortestChange = 9;

// Reads the first bytes unchecked, so callers compare the size first.
bool isOfKind(std::span<const std::uint8_t> message, MessageKind kind) {
    return message[0] == 0xF0 && message[1] == CMA::MakerId && CMA::kindOf(message) == kind;
}

} // namespace

Message makeMessage(MessageKind kind, int device, Address address, std::span<const std::uint8_t> data) {
    Message message{0xF0, CMA::MakerId, CMA::statusByte(kind, device), 0x7F, 0x0D};
    const bool isDump = kind == MessageKind::BulkDump;
    if (isDump) {
        // Seven bits a byte: 300 bytes of data give 2 and 44.
        message.push_back(static_cast<std::uint8_t>(data.size() >> 7 & 0x7F));
        message.push_back(static_cast<std::uint8_t>(data.size() & 0x7F));
    }
    for (const std::uint8_t byte : {address.high, address.mid, address.low}) message.push_back(byte);
    message.insert(message.end(), data.begin(), data.end());
    if (isDump) message.push_back(0);
    message.push_back(0xF7);
    // Calculated last, over the complete message with 0 in the checksum's place.
    if (isDump) message[message.size() - 2] = BDA::Utility::calcCheckSum(message);
    return message;
}

Address changedParameter(std::span<const std::uint8_t> message) {
    const bool isChange = message.size() >= shortestChange &&
                          isOfKind(message, MessageKind::ParameterChange) && message[3] == 0x7F &&
                          (message[4] == 0x0D || message[4] == 0x0E);
    return isChange ? BDA::addressAt(message, BDA::BulkRequest_Address) : Address{};
}

Address dumpedBlock(std::span<const std::uint8_t> message) {
    const bool isDump = message.size() >= BDA::BulkDump_Frame && isOfKind(message, MessageKind::BulkDump);
    return isDump ? BDA::addressAt(message, BDA::BulkDump_Address) : Address{};
}

bool isBulkAcknowledge(std::span<const std::uint8_t> message) {
    return message.size() == 5 && isOfKind(message, MessageKind::BulkAcknowledge) && message[3] == 0x02 &&
           message[4] == 0xF7;
}

} // namespace ZentraEditorMidi
