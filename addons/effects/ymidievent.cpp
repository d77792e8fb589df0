/*
 * Turns MIDI messages into timelines of complete states, so that a state can be looked up for any
 * sample of a block. Each message copies the latest state, changes it and queues the result.
 * beginBlock makes the queue current, and endBlock removes what was used.
 */
#include "addons/effects/ymidievent.h"

#include <algorithm>
#include <utility>

std::vector<std::uint8_t> YMidiEvent::Notes::ascending() const {
    std::vector<std::uint8_t> notes = held;
    std::ranges::sort(notes);
    return notes;
}

template <class State>
void YMidiEvent::Timeline<State>::push(State state, int time) {
    m_latest = state;
    // Lookups stop at the first later change, so messages have to arrive in order of time.
    m_changes.push_back({std::move(state), time});
}

template <class State>
void YMidiEvent::Timeline<State>::beginBlock() {
    m_start = m_end;
    // Fixing the number here leaves changes pushed during the block for the next one.
    m_inBlock = m_changes.size();
    if (!m_changes.empty()) m_end = m_changes.back().state;
}

template <class State>
void YMidiEvent::Timeline<State>::endBlock() {
    m_changes.erase(m_changes.begin(), m_changes.begin() + static_cast<std::ptrdiff_t>(m_inBlock));
    m_inBlock = 0;
}

void YMidiEvent::midiToBuffer(std::uint8_t status, std::uint8_t first, std::uint8_t second, int time) {
    constexpr int noteOff = 0x80, noteOn = 0x90, controlChange = 0xB0, pitchBend = 0xE0, allNotesOff = 123;
    // Data bytes have seven bits; this also keeps the first one within the arrays of 128.
    if ((first | second) & 0x80) return;
    const int kind = status & 0xF0;
    if (kind == noteOff || kind == noteOn) {
        Notes notes = m_notes.latest();
        // Removing the note first prevents duplicates and moves a repeated one to the end: 60, 64
        // and again 60 leaves 64, 60.
        std::erase(notes.held, first);
        // A note on with velocity 0 therefore counts as a note off.
        notes.velocities[first] = kind == noteOn ? second : 0;
        if (notes.velocities[first] != 0) notes.held.push_back(first);
        m_notes.push(std::move(notes), time);
    } else if (kind == controlChange) {
        Controllers controllers = m_controllers.latest();
        controllers[first] = second;
        m_controllers.push(controllers, time);
        if (first == allNotesOff) m_notes.push({}, time);
    } else if (kind == pitchBend) {
        // The second byte holds the upper seven bits: 64 and 0 give 8192, the middle.
        m_bend.push(second * 128 + first, time);
    }
}

void YMidiEvent::beginBlock() {
    m_notes.beginBlock();
    m_controllers.beginBlock();
    m_bend.beginBlock();
}

void YMidiEvent::endBlock() {
    m_notes.endBlock();
    m_controllers.endBlock();
    m_bend.endBlock();
}

bool YMidiEvent::changedAt(int time) {
    const Notes& notes = notesAt(time);
    // The comparison includes velocities and the order of pressing, and each call replaces what
    // the next one compares with.
    return std::exchange(m_compared, notes) != notes;
}

void YMidiEvent::setController(int number) {
    m_selected = static_cast<std::uint8_t>(std::clamp(number, 0, 127));
}
