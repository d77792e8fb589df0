#pragma once

#include "addons/effects/export.h"

#include <deque>
#include <vector>

// The levels of an effect's meters. A level is pushed for a sample of the block that is being processed, and
// becomes the current one when that sample is over. Channels that aren't there read as 0.
class SONORAK_EFFECTS_EXPORT YVuBuffer {
public:
    explicit YVuBuffer(int channels = 0) : m_channels(channels) {}

    int channelCount() const { return static_cast<int>(m_channels.size()); }

    void push(int channel, float level, int time);
    float get(int channel) const;
    // The level at a later time; nothing is taken.
    float valueAt(int channel, int time) const;
    // At once. What was pushed before doesn't come any more.
    void set(int channel, float level);
    void set(float level);

    void setTimeBase(int time) { m_timeBase = time; } // added to that of all that is pushed
    void advance();                                   // takes what is due
    void endBlock(int samples);

private:
    struct Entry {
        float level;
        int time;
    };
    struct Channel {
        float current = 0;
        std::deque<Entry> pending;
    };

    bool has(int channel) const { return channel >= 0 && channel < channelCount(); }

    std::vector<Channel> m_channels;
    int m_timeBase = 0;
};
