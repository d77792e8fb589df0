/*
 * Computes 60 levels from 0 to 1 that show how a reverb swells and dies away. Each room has a
 * stored response that belongs to its preset. Envelope finds from the settings how far that
 * response is stretched, and maps each moment back to one in it; Response then gives the level
 * there in decibels. reverbEnvelope limits the settings to their ranges before any of this.
 */
#include "widgets/reverbresponse.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace {

constexpr double samplesPerMillisecond = 44.1;
constexpr int segmentSamples = 4000;
// This is 20 / ln 10, for growth that is given in natural logarithms.
constexpr double decibelsPerNeper = 8.6858896;

// A stretch of the tail: how loud it begins, and how that grows by each sample.
struct Segment {
    double amplitude;
    // The exponent by sample: 21268 with -8.5859108e-05 comes to about 15086 after 4000 samples,
    // where the next segment begins.
    double growth;
};

// The impulse response of a room at its preset. It rises in a straight line to its loudest sample, and then
// falls in segments.
struct Response {
    ReverbSettings preset;
    int loudestSample;
    // Times loudestSample it gives the first amplitude of the tail, as 2808 * 8.55235 is about
    // 24015, so that rise and tail meet.
    double rise; // by each sample
    std::span<const Segment> tail;

    double onset() const { return loudestSample / samplesPerMillisecond; }
    int milliseconds() const {
        return static_cast<int>(onset() + tail.size() * segmentSamples / samplesPerMillisecond);
    }
    double decibelsAt(int millisecond) const;
    double decibelsAt(double milliseconds) const;
};

constexpr Segment hallTail[] = {
    {21268, -8.5859108e-05}, {15086, -5.5616089e-05}, {12077, -3.6750029e-05}, {10426, -2.859895e-05},
    {9299, -9.6546908e-05},  {6320, -0.0001023373},   {4197, -7.4134252e-05},  {3120, -0.000141996},
    {1768, -0.00014447029},  {992, -3.1946889e-05},   {873, -8.717215e-05},    {616, -3.38471e-05},
    {538, -6.9761343e-05},   {407, -6.0905521e-05},   {319, -2.296696e-05},    {291, -5.4500539e-05},
    {234, -1.770651e-05},    {218, -8.1592316e-06},   {211, -2.620852e-05},
};
constexpr Segment roomTail[] = {
    {24015, -0.000244}, {9051, -0.000323}, {2489, -0.00032}, {691, -0.000324}, {189, -0.000318},
};
// The value of ReverbRoom is the index, so the rows have to keep the order of that enum.
constexpr Response responses[] = {
    {{26, 0, 30, 51}, 8199, 2.5939751, hallTail},
    {{2, 0, 19, 26}, 2808, 8.55235, roomTail},
};

const Response& responseOf(ReverbRoom room) {
    return responses[static_cast<int>(room)];
}

// The type of the argument picks the overload: this one reads the tables at a whole millisecond.
// At 0 the logarithm would be minus infinity, so the value is extended from those at 1 and 2. Past
// the last segment its growth goes on.
double Response::decibelsAt(int millisecond) const {
    // The line goes on to where there is no sound yet.
    if (millisecond == 0) return 2 * decibelsAt(1) - decibelsAt(2);
    const int sample = static_cast<int>(millisecond * samplesPerMillisecond);
    const int since = sample - loudestSample;
    if (since <= 0) return 20 * std::log10(rise * sample);
    const int part = std::min<int>(since / segmentSamples, tail.size() - 1);
    const auto& [amplitude, growth] = tail[part];
    return 20 * std::log10(amplitude) + (since - part * segmentSamples) * growth * decibelsPerNeper;
}

// Interpolates between whole milliseconds; the calls with int arguments go to the other overload.
// Beyond the stored response the level keeps falling as in the last segment.
double Response::decibelsAt(double milliseconds) const {
    const int last = this->milliseconds() - 1;
    const int before = static_cast<int>(milliseconds);
    if (before < last) return std::lerp(decibelsAt(before), decibelsAt(before + 1), milliseconds - before);
    return decibelsAt(last) +
           (milliseconds - last - 1) * samplesPerMillisecond * tail.back().growth * decibelsPerNeper;
}

// The steps grow with the time: 47 gives 5 seconds, 48 gives 5.5, 57 gives 10, 58 gives 11, 67
// gives 20, and then come 25 and 30.
double secondsOfTime(int time) {
    if (time < 48) return 0.3 + 0.1 * time;
    if (time < 58) return 5.5 + 0.5 * (time - 48);
    return time < 68 ? 11 + (time - 58) : time == 68 ? 25 : 30;
}

// Each step of the room's size is worth 3.5 percent.
double reverbMilliseconds(const Response& response, int time, int roomSize) {
    const int larger = roomSize - response.preset.roomSize;
    const double factor = larger >= 0 ? std::pow(1.035, larger) : std::pow(0.965, -larger);
    return std::floor(factor * secondsOfTime(time) * 1000 + 0.5);
}

// From 0.1 at 0 to 200 at 127, rounded to tenths: 64 gives 100.8.
double delayMilliseconds(int delay) {
    return std::round((0.1 + 199.9 * delay / 127) * 10) / 10;
}

// The response of a room stretched to its settings, first up to the loudest moment and then from there on.
class Envelope {
public:
    Envelope(const Response& response, const ReverbSettings& settings) : m_response(response) {
        const ReverbSettings& preset = response.preset;
        const double usual = reverbMilliseconds(response, preset.time, preset.roomSize);
        const double length = reverbMilliseconds(response, settings.time, settings.roomSize);
        const double usualRise = response.onset() / usual;
        // A step of decay makes the rise about 4.5 percent longer. The limit keeps it within 0.4
        // of the length, so that 1 - rise below stays well above zero.
        const double rise = std::min(std::exp((settings.decay - preset.decay) * 0.044) * usualRise, 0.4);
        m_loudest = length * rise;
        // How many milliseconds of the stored tail pass in one of the stretched tail. At the
        // preset, length equals usual and rise equals usualRise, so this is 1 and the loudest
        // moment is the onset.
        m_stretch = (1 - usualRise) * usual / length / (1 - rise);
    }

    double loudest() const { return m_loudest; }

    // The rise as it is, the tail over 60 decibels.
    double at(double milliseconds) const {
        const double onset = m_response.onset();
        if (milliseconds > m_loudest) {
            const double decibels = m_response.decibelsAt(onset + (milliseconds - m_loudest) * m_stretch);
            // 30 decibels and less give 0, 90 and more give 1. The hall's first amplitude, 21268,
            // is about 86.6 decibels and gives 0.94.
            return std::clamp((decibels - 30) / 60, 0.0, 1.0);
        }
        const double below = m_response.decibelsAt(milliseconds * onset / m_loudest) -
                             m_response.decibelsAt(static_cast<int>(onset));
        // Turns decibels back into a ratio of amplitudes, so 6 below gives about a half. The
        // reference is the whole millisecond before the onset, so the ratio can pass 1 slightly
        // and is cut.
        return std::min(std::pow(10, below / 20), 1.0);
    }

private:
    const Response& m_response;
    double m_loudest; // in milliseconds
    double m_stretch;
};

} // namespace

ReverbSettings presetOf(ReverbRoom room) {
    return responseOf(room).preset;
}

std::array<double, 60> reverbEnvelope(ReverbRoom room, const ReverbSettings& settings) {
    const Envelope envelope(responseOf(room),
                            {std::clamp(settings.time, 0, 69), 0, std::clamp(settings.roomSize, 0, 31),
                             std::clamp(settings.decay, 0, 63)});
    // Sixty points over four seconds, about 66.7 milliseconds apart.
    constexpr double step = 4000.0 / 60;
    const double delay = delayMilliseconds(std::clamp(settings.initialDelay, 0, 127));
    // Shifts the points so that one falls on the loudest moment, which could otherwise lie between
    // two. With the hall's preset and no initial delay, the loudest is at 185.9 and first is 52.6,
    // so the third point meets it.
    const double first = std::fmod(envelope.loudest() + delay, step) - delay;
    std::array<double, 60> levels{};
    for (int i = 0; i < 60; ++i) {
        const double time = first + i * step;
        // Times below zero belong to the initial delay, and their levels stay 0.
        if (time >= 0) levels[i] = envelope.at(time);
    }
    return levels;
}
