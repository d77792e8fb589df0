#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>
#include <vector>

// Finds the messages in a stream of bytes, however the system has cut it: channel messages, and System
// Exclusive messages from F0 to F7. Other system messages are left out, and so is a message that never ends.
class MidiParser {
public:
    using Receiver = std::function<void(std::span<const std::uint8_t> message)>;

    static constexpr std::size_t longestMessage = 1 << 20;

    explicit MidiParser(Receiver receiver);
    void parse(std::span<const std::uint8_t> bytes);

private:
    bool inSystemExclusive() const;
    bool isWhole() const;

    Receiver m_receiver;
    std::vector<std::uint8_t> m_message;
};
