/*
 * Keeps a queue of timed levels for each channel. endBlock moves their times back by the length of
 * the block, then advance takes those that are due. It stops at the first later entry, as valueAt
 * does, so levels have to be pushed in order of time.
 */
#include "addons/effects/yvubuffer.h"

void YVuBuffer::push(int channel, float level, int time) {
    if (has(channel)) m_channels[channel].pending.push_back({level, time + m_timeBase});
}

float YVuBuffer::get(int channel) const {
    return has(channel) ? m_channels[channel].current : 0;
}

float YVuBuffer::valueAt(int channel, int time) const {
    float level = get(channel);
    if (!has(channel)) return level;
    for (const Entry& entry : m_channels[channel].pending) {
        if (entry.time > time) break;
        level = entry.level;
    }
    return level;
}

void YVuBuffer::set(int channel, float level) {
    if (has(channel)) m_channels[channel] = {level, {}};
}

void YVuBuffer::set(float level) {
    for (Channel& channel : m_channels) channel = {level, {}};
}

void YVuBuffer::advance() {
    for (Channel& channel : m_channels)
        while (!channel.pending.empty() && channel.pending.front().time <= 0) {
            channel.current = channel.pending.front().level;
            channel.pending.pop_front();
        }
}

// After 64 samples a level for time 70 is at 6 and waits.
void YVuBuffer::endBlock(int samples) {
    for (Channel& channel : m_channels)
        for (Entry& entry : channel.pending) entry.time -= samples;
    advance();
}
