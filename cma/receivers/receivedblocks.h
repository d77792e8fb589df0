#pragma once

#include "cma/assistant/sendmessagetools.h"
#include "cma/receivers/midibase.h"
#include "cma/tables/packedparameters.h"

#include <algorithm>
#include <limits>

// The receivers of parameters. `BlockOf` finds the block that a message is about.
namespace CMA {

// The number that the data bytes make up, the highest first, with the lowest bits of each.
constexpr std::uint32_t joinData(std::span<const std::uint8_t> data, int bits) {
    std::uint32_t value = 0;
    for (const auto byte : data) value = value << bits | (byte & ((1u << bits) - 1));
    return value;
}

// Sends a parameter as if it had changed: its block's first updater does.
template <typename T>
void answer(ModelParams<T>& block, std::uint16_t index) {
    block.setSelectedIndex(index);
    block.resendToUpdaters(false);
}

// A block whose parameters have data bytes of their own. The model corrects what is out of range.
template <auto BlockOf>
struct ReceivedBlock {
    using Value = decltype(BlockOf(std::declval<In>()).value(0));

    static std::uint32_t receivedParameterChange(In in) {
        constexpr std::uint32_t maximum = std::numeric_limits<Value>::max();
        return write(in, std::min(joinData(in.data, 7), maximum));
    }
    static std::uint32_t write(In in, std::uint32_t value) {
        BlockOf(in).write(in.index, static_cast<Value>(value), true);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        answer(BlockOf(in), in.index);
        return JOB::Result_Success;
    }
};

// A block where some parameters share a data byte, the last one of their message.
template <auto BlockOf, const auto& Packed>
struct ReceivedPackedBlock : ReceivedBlock<BlockOf> {
    static std::uint32_t receivedParameterChange(In in) {
        const auto* parameter = findPacked(Packed, in.index);
        return parameter ? unpack(in, parameter, in.data.back())
                         : ReceivedBlock<BlockOf>::receivedParameterChange(in);
    }
    // Writes all parameters of the byte, of which `parameter` is the first.
    static std::uint32_t unpack(In in, const PackedParameter* parameter, std::uint8_t data) {
        auto& block = BlockOf(in);
        const auto write = [&] { block.write(parameter->index, parameter->valueIn(data), true); };
        {
            // No more than one message leaves for all of them.
            const GroupIdScope scope(in.assistant.getGroupIdTool(), GroupId_Silent);
            for (; parameter + 1 != std::end(Packed) && parameter[1].byte == parameter->byte; ++parameter)
                write();
        }
        write();
        return JOB::Result_Success;
    }
};

// An effect unit. Both bytes of its type come together, and the second one makes the others follow.
template <auto BlockOf>
struct ReceivedEffect : ReceivedBlock<BlockOf> {
    using enum EffectParameterSpecTableInterface::Selector;

    static std::uint32_t receivedParameterChange(In in) {
        if (in.index != Lsb) return ReceivedBlock<BlockOf>::receivedParameterChange(in);
        BlockOf(in).write(Msb, in.data[0]);
        BlockOf(in).write(Lsb, in.data[1], true);
        return JOB::Result_Success;
    }
};

// In voice mode, blocks that belong to multis otherwise are received at addresses of the voice.
template <typename T>
struct ForVoiceMode {
    static std::uint32_t receivedParameterChange(In in) {
        return in.assistant.isStateVoice() ? T::receivedParameterChange(in) : JOB::Result_CurrentStateError;
    }
    static std::uint32_t receivedRequest(In in) {
        return in.assistant.isStateVoice() ? T::receivedRequest(in) : JOB::Result_CurrentStateError;
    }
};

// Where a block is received: at the addresses of its parameters, with so many data bytes. Where several
// parameters have one address, the first stands for all.
struct ReceivedAddresses {
    Receiver receiver;
    std::span<const std::uint8_t> sizes;
    std::span<const SysExAddress> addresses;
    std::span<const SysExAddress> moreAddresses{};
};

std::span<const ReceivedAddresses> multiReceivers();
std::span<const ReceivedAddresses> voiceReceivers();
std::span<const ReceivedAddresses> systemReceivers();

} // namespace CMA
