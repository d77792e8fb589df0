/*
 * Turns keys on the screen into three-byte MIDI messages for the part being edited. keyOn()
 * settles the channel and remembers the key; keyOff() uses that same channel, so a change of part
 * in between leaves no note sounding. Both first end another note that is still held.
 */
#include "addons/keyplayer.h"

#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/preferences.h"

#include <algorithm>

KeyPlayer::KeyPlayer(ZentraIMemAPI& memAPI) : m_memAPI(&memAPI) {}

void KeyPlayer::keyOn(int key, int velocity) {
    if (m_held) keyOff(*m_held, velocity);
    m_channel = channelOfPart();
    m_held = key;
    send(0x90, key, velocity);
}

void KeyPlayer::keyOff(int key, int velocity) {
    // The inner call gets the held key itself, so it goes no deeper.
    if (m_held && m_held != key) keyOff(*m_held, 0);
    m_held.reset();
    send(0x80, key, velocity);
}

int KeyPlayer::channelOfPart() const {
    constexpr int channels = 16; // above them stands "all" or "off"
    auto* console = static_cast<ZentraIMemAPI*>(static_cast<IMemAPI*>(m_memAPI));
    if (!console) return 0;
    const int channel =
        console->isVoiceMode()
            ? console->get(kSystemParam8::kBasicReceiveChannel)
            : console->get(kMultiPartParam8::kReceiveChannel.at(console->get(kEditorState::kSelectPart)));
    return channel < channels ? channel : 0;
}

void KeyPlayer::send(int status, int key, int velocity) {
    auto* console = static_cast<ZentraIMemAPI*>(static_cast<IMemAPI*>(m_memAPI));
    if (!console) return;
    // A fixed velocity replaces the given one for note-off, too; without a stored value the given
    // one stays.
    if (console->preference(Preferences::velocityIsFixed).value_or(0) != 0)
        velocity = console->preference(Preferences::fixedVelocity).value_or(velocity);
    if (status == 0x90) velocity = std::clamp(velocity, 1, 127); // with 0, it would end the note
    const std::uint8_t message[] = {static_cast<std::uint8_t>(status | m_channel),
                                    static_cast<std::uint8_t>(key), static_cast<std::uint8_t>(velocity)};
    console->MAPI_writeMIDI(message, sizeof message);
}
