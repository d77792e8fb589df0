/*
 * Keeps one map from addresses to receivers and sends each incoming message through it. The
 * constructor fills the map from the system, multi and voice blocks and then from the panel
 * operations; both public methods are const and only read it. A change and a request take the same
 * route: the message is checked, its address is reduced to that of the first block in its series,
 * and the mode is asked whether it has the parameter. Each of the two then judges the length of
 * the data itself before it calls the receiver.
 */
#include "cma/receivers/systemexclusiveholder.h"

#include "cma/receivers/panelreceivers.h"
#include "cma/receivers/receivedblocks.h"

namespace CMA {

namespace {

constexpr std::uint8_t EndOfExclusive = 0xF7;

// Equal blocks: their addresses differ in the middle byte, which counts on from that of the first.
struct Series {
    std::uint8_t high;
    std::uint8_t mid;
    std::uint16_t sum;
};
constexpr Series series[] = {
    {0x00, 0x30, instrumentModelSpec.system.microTuningSum},
    {0x00, 0x50, instrumentModelSpec.system.microTuningSum},
    {0x00, 0x60, instrumentModelSpec.system.quickSetupSum},
    {0x01, 0x10, instrumentModelSpec.remote.controllerSum},
    {0x31, 0x00, MultiParameterModel::PerformancePartSum},
    {0x32, 0x00, instrumentModelSpec.master.zoneSum},
    {0x34, 0x00, MultiParameterModel::PerformancePartSum},
    {0x35, 0x40, instrumentModelSpec.multi.audioInputPartSum},
    {0x37, 0x00, instrumentModelSpec.multi.partSum},
    {0x38, 0x00, instrumentModelSpec.multi.partSum},
    {0x41, 0x00, VoiceParameterModel::NormalElementSum},
    {0x42, 0x00, VoiceParameterModel::NormalElementSum},
    {0x47, 0x00, instrumentModelSpec.voice.elementSum},
    {0x71, 0x00, 0x29}, // the banks of favourite voices, with gaps
};

// Only the first block of a series has entries in the map, so the caller takes this number off the
// middle byte again. Under 0x71, which has 0x29 blocks, a middle byte of 0x05 gives 5 and 0x28
// gives 40. With 0x29 nothing matches: the result is 0 and the address is looked up as it stands.
std::uint8_t numberInSeries(SysExAddress address) {
    for (const auto& s : series)
        if (s.high == address.high && address.mid >= s.mid && address.mid - s.mid < s.sum)
            return address.mid - s.mid;
    return 0;
}

constexpr std::uint32_t keyOf(SysExAddress address) {
    return std::uint32_t{address.high} << 16 | std::uint32_t{address.mid} << 8 | address.low;
}

// Parameters of one mode are received in that mode, and those of a voice while the part plays such a voice.
template <std::uint8_t voiceType>
bool playsVoice(const Assistant& assistant) {
    // The modes are tested first, so the voice model of the receiving part is asked for only in
    // voice and multi mode.
    return (assistant.isStateVoice() || assistant.isStateMulti()) &&
           assistant.getVoiceModel(getReceivePart(assistant))->getVoiceType() == voiceType;
}

struct Area {
    std::uint8_t first;
    std::uint8_t last;
    bool (*isOpen)(const Assistant&);
};
// Both ends of a range belong to it. A high byte outside them all, such as 0x00 or 0x01, leaves
// isOpen null, and its parameters are received in every mode.
constexpr Area areas[] = {
    {0x30, 0x31, [](const Assistant& assistant) { return assistant.isStatePerformance(); }},
    {0x32, 0x33, [](const Assistant& assistant) { return assistant.isStateMaster(); }},
    {0x34, 0x35, [](const Assistant& assistant) { return assistant.isStatePerformance(); }},
    {0x36, 0x39, [](const Assistant& assistant) { return assistant.isStateMulti(); }},
    {0x40, 0x42, playsVoice<VoiceParameterModel::NormalVoice>},
    {0x46, 0x47, playsVoice<VoiceParameterModel::DrumVoice>},
    {0x64, 0x64, [](const Assistant& assistant) { return assistant.isStateMulti(); }},
    {0x65, 0x65, [](const Assistant& assistant) { return assistant.isStateVoice(); }},
};

} // namespace

// The order of the lists counts, as a later entry for a taken address is dropped. The position in
// an address table becomes the index that the receiver gets, and gaps in the table still use up a
// position.
SystemExclusiveHolder::SystemExclusiveHolder() {
    for (const auto blocks : {systemReceivers(), multiReceivers(), voiceReceivers()})
        for (const auto& block : blocks)
            for (const auto addresses : {block.addresses, block.moreAddresses})
                for (std::uint16_t i = 0; i < addresses.size(); ++i)
                    if (addresses[i].exists())
                        add(addresses[i], {block.receiver, i, block.sizes[i], Length::Exact});
    for (const auto& operation : panelOperations()) {
        auto address = operation.address;
        for (std::uint16_t i = 0; i < operation.addressSum; ++i, ++address.low)
            add(address, {operation.receiver, i, operation.dataSize, Length::AtLeast});
    }
}

void SystemExclusiveHolder::add(SysExAddress address, Entry entry) {
    const auto* area = std::ranges::find_if(
        areas, [&](const Area& a) { return address.high >= a.first && address.high <= a.last; });
    if (area != std::end(areas)) entry.isOpen = area->isOpen;
    m_entries.emplace(keyOf(address), entry); // the first one at an address stays
}

template <typename Receive>
std::uint32_t SystemExclusiveHolder::route(Assistant& assistant, Message message, Receive receive) const {
    // The first byte with its top bit set has to be F7, with three address bytes or more before
    // it. In 71 05 02 40 F7 it is found at position 4, which leaves 40 as the data.
    const auto end = std::ranges::find_if(message, [](std::uint8_t byte) { return byte >= 0x80; });
    if (end - message.begin() < 3 || end == message.end() || *end != EndOfExclusive)
        return JOB::Result_DoNothing;
    const SysExAddress address{message[0], message[1], message[2]};
    const auto number = numberInSeries(address);
    const auto entry =
        m_entries.find(keyOf({address.high, static_cast<std::uint8_t>(address.mid - number), address.low}));
    if (entry == m_entries.end()) return JOB::Result_DoNothing;
    if (entry->second.isOpen && !entry->second.isOpen(assistant)) return JOB::Result_CurrentStateError;
    return receive(
        entry->second,
        ReceivedMessage{assistant, address, entry->second.index, number, 0, {message.begin() + 3, end}});
}

std::uint32_t SystemExclusiveHolder::receivedParameterChange(Assistant* assistant, Message message) const {
    return route(*assistant, message, [&](const Entry& entry, ReceivedMessage in) {
        const bool isLonger = in.data.size() > entry.dataSize;
        if (in.data.size() < entry.dataSize || (isLonger && entry.length == Length::Exact))
            return JOB::Result_DoNothing;
        // Entries that accept longer messages lose the surplus here, so a receiver finds exactly
        // dataSize bytes.
        in.data = in.data.first(entry.dataSize);
        in.voicePart = getReceivePart(*assistant);
        return entry.receiver.receivedParameterChange(in);
    });
}

// Voices are answered for by that of the first part.
std::uint32_t SystemExclusiveHolder::receivedRequest(Assistant* assistant, Message message) const {
    return route(*assistant, message, [&](const Entry& entry, const ReceivedMessage& in) {
        return in.data.empty() ? entry.receiver.receivedRequest(in) : JOB::Result_DoNothing;
    });
}

} // namespace CMA
