/*
 * Turns note messages from the console into signals that light and put out parts and keys.
 * Callbacks are posted to the object's own thread, where noteOn records the channel that lit each
 * lamp and noteOff compares against that record. A change between voice and multi mode puts
 * everything out.
 */
#include "addons/maineditor/notelamps.h"

#include "addons/maineditor/choice.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"

#include <utility>

namespace {

// The range of an 88-key piano; it also keeps the index within m_noteChannels.
constexpr int lowestNote = 21, highestNote = 108, allChannels = 16;

} // namespace

NoteLamps::NoteLamps(const Choice& choice) : m_choice(choice) {
    m_partChannels.fill(-1);
    m_noteChannels.fill(-1);
}

NoteLamps::~NoteLamps() {
    if (!m_memAPI) return;
    // The callbacks hold a plain pointer to this object, so they must go before it does.
    m_memAPI->clearNoteMonitorCallback();
    m_memAPI->clearNoteInputCallback();
}

// Notes come on the console's receive thread.
template <NoteLamps::Receive receive>
void NoteLamps::post(QObject* lamps, int channel, int note, int velocity) {
    QMetaObject::invokeMethod(
        lamps, [=] { (static_cast<NoteLamps*>(lamps)->*receive)(channel, note, velocity); },
        Qt::QueuedConnection);
}

void NoteLamps::setMemAPI(ZentraIMemAPI& memAPI) {
    m_memAPI = &memAPI;
    // Installed apart from setOn, so that notes already lit still go out after monitoring stops.
    m_memAPI->setNoteInputCallback(post<&NoteLamps::noteOff>, this);
    connect(memAPI.face(), &ZentraQObject::noteAllOff, this, &NoteLamps::putOut);
    connect(&m_choice, &Choice::changed, this, [this] {
        // exchange returns the old mode, so a change of part alone leaves the lamps lit.
        if (std::exchange(m_voiceMode, m_choice.voiceMode()) != m_choice.voiceMode()) putOut();
    });
}

void NoteLamps::setOn(bool on) {
    if (!m_memAPI) return;
    if (on)
        m_memAPI->setNoteMonitorCallback(post<&NoteLamps::noteOn>, this);
    else
        m_memAPI->clearNoteMonitorCallback();
}

void NoteLamps::noteOn(int channel, int note, int velocity) {
    // In MIDI, a note-on with velocity 0 means note off.
    if (velocity == 0) return noteOff(channel, note, 0);
    if (note < lowestNote || note > highestNote) return;
    if (m_voiceMode) {
        const int own = m_memAPI->get(kSystemParam8::kBasicReceiveChannel);
        if (own != channel && own != allChannels) return;
        m_voiceChannel = m_noteChannels[note] = channel;
        emit partChanged(0, true);
        emit keyOn(channel, note, velocity);
        return;
    }
    // Several parts may share a channel and all light up, but the key lights for the edited part
    // alone.
    for (int part = 0; part < 16; ++part) {
        if (m_memAPI->get(kMultiPartParam8::kReceiveChannel.at(part)) != channel) continue;
        m_partChannels[part] = channel;
        emit partChanged(part, true);
        if (part != m_choice.part()) continue;
        m_noteChannels[note] = channel;
        emit keyOn(channel, note, velocity);
    }
}

void NoteLamps::noteOff(int channel, int note, int velocity) {
    if (note < lowestNote || note > highestNote) return;
    if (m_voiceMode && channel == m_voiceChannel) emit partChanged(0, false);
    for (int part = 0; part < 16 && !m_voiceMode; ++part)
        if (m_partChannels[part] == channel) emit partChanged(part, false);
    // If channel 2 lit note 60, a note-off for 60 on channel 3 leaves the key lit.
    if (m_noteChannels[note] != channel) return;
    m_noteChannels[note] = -1;
    emit keyOff(channel, note, velocity);
}

void NoteLamps::putOut() {
    m_partChannels.fill(-1);
    m_noteChannels.fill(-1);
    m_voiceChannel = -1;
    emit allOff();
}
