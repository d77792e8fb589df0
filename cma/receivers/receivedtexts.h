#pragma once

#include "cma/assistant/sendmessagetools.h"
#include "cma/receivers/midibase.h"

#include <string>

namespace CMA {

enum class Colons { Kept, Blanked };

// A text, which travels character by character. One that would leave a gap behind the text is dropped.
template <auto TextOf, Colons colons, auto Send = &SendMessageTools::sendParameterChange>
struct ReceivedText {
    static std::uint32_t receivedParameterChange(In in) {
        std::string text = TextOf(in).getString();
        const bool isBlanked = colons == Colons::Blanked && in.data[0] == ':';
        const char character = isBlanked ? ' ' : static_cast<char>(in.data[0]);
        if (in.index < text.size()) text[in.index] = character;
        if (in.index == text.size()) text += character;
        TextOf(in).setString(text.c_str(), true);
        return JOB::Result_Success;
    }
    static std::uint32_t receivedRequest(In in) {
        const std::string text = TextOf(in).getString();
        // One that is no data byte is negative here: then none is sent.
        const auto character = static_cast<std::int8_t>(in.index < text.size() ? text[in.index] : 0);
        const auto [high, mid, low] = in.address;
        (in.assistant.getSendMessageTools()->*Send)(high, mid, low, character, -1, -1, -1);
        return JOB::Result_Success;
    }
};

} // namespace CMA
