/*
 * Takes a message from its address on and finds out who handles it. Addresses in the table of
 * panel operations go to that operation's receiver, if the current mode allows it; all others are
 * treated as ordinary parameters over the assistant's link. Changes and requests share the parsing
 * and the lookup, and differ in the data they accept.
 */
#include "cma/assistant/systemexclusiveholder.h"

#include "cma/assistant/panelreceivers.h"
#include "cma/receivers/parameterreceiver.h"
#include "cma/updaters/instrumentlink.h"

#include <algorithm>

namespace CMA {

namespace {

constexpr std::uint8_t EndOfExclusive = 0xF7;

// The search by high byte needs the table sorted by it; within the rows found, the first that
// covers the address wins. A row with low byte 0x10 and a lowSum of 4 covers 0x10 to 0x13.
const PanelOperation* findOperation(SysExAddress address) {
    const auto operations = std::ranges::equal_range(
        panelOperations(), address.high, {}, [](const PanelOperation& each) { return each.address.high; });
    const auto found = std::ranges::find_if(operations, [&](const PanelOperation& each) {
        const auto& first = each.address;
        return address.mid >= first.mid && address.mid < first.mid + each.midSum &&
               address.low >= first.low && address.low < first.low + each.lowSum;
    });
    return found == operations.end() ? nullptr : &*found;
}

// Some operations belong to a mode.
bool isOpen(const Assistant& assistant, const PanelOperation& operation) {
    // Addresses under 0x64 are open only in the multi mode, those under 0x65 only in the voice
    // mode, and the rest in every mode.
    constexpr std::uint8_t OfMulti = 0x64, OfVoice = 0x65;
    if (operation.address.high == OfMulti) return assistant.isStateMulti();
    return operation.address.high != OfVoice || assistant.isStateVoice();
}

// Calls the operation with the address and the data, if the message has both.
template <typename Operation>
std::uint32_t parse(SystemExclusiveHolder::Message message, Operation operation) {
    // The first byte with its top bit set ends the data and has to be F7; anything after it is
    // ignored. 64 00 01 05 F7 gives the address 64 00 01 and one byte of data, while 64 00 F7 is
    // too short and does nothing.
    const auto end = std::ranges::find_if(message, [](std::uint8_t byte) { return byte >= 0x80; });
    if (end - message.begin() < 3 || end == message.end() || *end != EndOfExclusive)
        return JOB::Result_DoNothing;
    return operation(SysExAddress{message[0], message[1], message[2]},
                     SystemExclusiveHolder::Message(message.begin() + 3, end));
}

ReceivedMessage messageFor(const PanelOperation& operation, Assistant& assistant, SysExAddress address,
                           SystemExclusiveHolder::Message data) {
    // The receiver also gets the distance from the operation's first low byte: 0x12 in a row that
    // begins at 0x10 gives 2.
    return {assistant, address, static_cast<std::uint16_t>(address.low - operation.address.low), data};
}

} // namespace

std::uint32_t SystemExclusiveHolder::receivedParameterChange(Assistant* assistant, Message message) const {
    return parse(message, [&](SysExAddress address, Message data) {
        const auto* operation = findOperation(address);
        if (!operation) return receiveParameter(assistant->getLink(), address, data);
        // The mode is checked before the size, so a short message in the wrong mode gives
        // Result_CurrentStateError.
        if (!isOpen(*assistant, *operation)) return JOB::Result_CurrentStateError;
        // Too little data is refused, which makes the cut to dataSize below valid. Surplus bytes
        // are dropped, or refused if the operation takes no more.
        if (data.size() < operation->dataSize ||
            (data.size() > operation->dataSize && !operation->takesMoreData))
            return JOB::Result_DoNothing;
        return operation->receiver.receivedParameterChange(
            messageFor(*operation, *assistant, address, data.first(operation->dataSize)));
    });
}

std::uint32_t SystemExclusiveHolder::receivedRequest(Assistant* assistant, Message message) const {
    return parse(message, [&](SysExAddress address, Message data) {
        const auto* operation = findOperation(address);
        // A request consists of the address alone, for operations and ordinary parameters alike.
        if (!data.empty()) return JOB::Result_DoNothing;
        if (!operation) return answerParameter(assistant->getLink(), address);
        if (!isOpen(*assistant, *operation)) return JOB::Result_CurrentStateError;
        return operation->receiver.receivedRequest(messageFor(*operation, *assistant, address, {}));
    });
}

} // namespace CMA
