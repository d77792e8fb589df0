#pragma once

// Follows the peaks of a signal from 0 to 1, block by block: up at once, down slowly.
class YLevelDetector {
public:
    void startBlock(int samples) {
        m_remaining = samples;
        m_peak = 0;
    }
    void processSample(double sample) {
        constexpr double fall = 0.08;
        if (sample > m_peak) m_peak = sample;
        if (--m_remaining != 0) return;
        m_smoothed += (m_peak > m_smoothed ? 1.0 : fall) * (m_peak - m_smoothed);
        m_level = m_smoothed;
    }
    // The level stays until the next block is complete.
    void reset() { m_smoothed = 0; }
    double level() const { return m_level; }

private:
    int m_remaining = 0;
    double m_peak = 0, m_smoothed = 0, m_level = 0;
};
