#include "host/transport/midiparser.h"

#include "host/transport/hostmidi.h"

#include <utility>

MidiParser::MidiParser(Receiver receiver) : m_receiver(std::move(receiver)) {}

void MidiParser::parse(std::span<const std::uint8_t> bytes) {
    if (bytes.empty()) m_message.clear(); // no message goes on behind a gap
    for (const std::uint8_t byte : bytes) {
        if (byte >= 0xF8) continue; // clock and active sensing stand anywhere, also inside a message
        if (byte >= 0x80 && !(byte == 0xF7 && inSystemExclusive())) {
            m_message.clear();
            if (byte <= 0xF0) m_message.push_back(byte);
            continue;
        }
        if (m_message.empty()) continue;
        m_message.push_back(byte);
        if (isWhole()) {
            // The receiver may be sent more before it returns.
            const auto message = std::exchange(m_message, {});
            if (message.front() != 0xF0)
                m_message = {message.front()}; // the next may come without its status
            m_receiver(message);
        } else if (m_message.size() == longestMessage) {
            m_message.clear();
        }
    }
}

bool MidiParser::inSystemExclusive() const {
    return !m_message.empty() && m_message.front() == 0xF0;
}

bool MidiParser::isWhole() const {
    if (inSystemExclusive()) return m_message.back() == 0xF7;
    return m_message.size() == 1u + channelMessageKind(m_message.front()).dataLength;
}
