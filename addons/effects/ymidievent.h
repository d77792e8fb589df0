#pragma once

#include "addons/effects/export.h"

#include <array>
#include <cstdint>
#include <vector>

// What is played while an effect works: notes, controllers and pitch bend, at every sample of the block that
// is being processed. Messages count from the next block on.
class SONORAK_EFFECTS_EXPORT YMidiEvent {
public:
    struct Notes {
        std::array<std::uint8_t, 128> velocities{}; // 0: off
        std::vector<std::uint8_t> held;             // as they were pressed

        int last() const { return held.empty() ? -1 : held.back(); }
        std::vector<std::uint8_t> ascending() const;
        bool operator==(const Notes&) const = default;
    };
    using Controllers = std::array<std::uint8_t, 128>;

    // A message for a sample of the next block. Its channel doesn't matter.
    void midiToBuffer(std::uint8_t status, std::uint8_t first, std::uint8_t second, int time);

    void beginBlock();
    void endBlock();

    // Without a time, those at the end of the block.
    const Notes& notes() const { return m_notes.atEnd(); }
    const Notes& notesAt(int time) const { return m_notes.at(time); }
    // Whether they are others than at the last call.
    bool changedAt(int time);
    const Controllers& controllers() const { return m_controllers.atEnd(); }
    const Controllers& controllersAt(int time) const { return m_controllers.at(time); }
    int bend() const { return m_bend.atEnd(); } // 8192 in the middle
    int bendAt(int time) const { return m_bend.at(time); }
    // When the notes change next; -1 when they don't in this block.
    int nextNoteTime(int time) const { return m_notes.nextTime(time); }

    // The controller that the effect follows.
    void setController(int number);
    int selectedControllerAt(int time) const { return controllersAt(time)[m_selected]; }

private:
    // A state, and its changes within a block.
    template <class State>
    class Timeline {
    public:
        explicit Timeline(State first = {}) : m_start(first), m_end(first), m_latest(first) {}

        const State& latest() const { return m_latest; }
        void push(State state, int time);
        void beginBlock();
        void endBlock();
        const State& atEnd() const { return m_end; }
        const State& at(int time) const {
            const State* state = &m_start;
            for (std::size_t i = 0; i < m_inBlock && m_changes[i].time <= time; ++i)
                state = &m_changes[i].state;
            return *state;
        }
        int nextTime(int time) const {
            for (std::size_t i = 0; i < m_inBlock; ++i)
                if (m_changes[i].time > time) return m_changes[i].time;
            return -1;
        }

    private:
        struct Change {
            State state;
            int time;
        };
        State m_start, m_end, m_latest;
        std::vector<Change> m_changes;
        std::size_t m_inBlock = 0; // the changes behind them are for the next one
    };

    Timeline<Notes> m_notes;
    Timeline<Controllers> m_controllers;
    Timeline<int> m_bend{8192};
    Notes m_compared;
    std::uint8_t m_selected = 0;
};
