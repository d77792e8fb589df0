/*
 * Computes the gain curve of a filter from one or two digital sections. The constructor turns
 * cutoff and resonance into the coefficients of m_first and m_second, and gainAt evaluates both at
 * one frequency and joins them as m_parallel says. Both go through frequencyOf, so a cutoff and
 * the same place on the curve's axis mean the same frequency.
 */
#include "widgets/filterresponse.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double sampleRate = 44100;
constexpr double stepsPerOctave = 128.0 / 5;

double frequencyOf(double cutoff) {
    return 0.88355125 * std::exp2(cutoff / stepsPerOctave);
}

double angleOf(double frequency) {
    return 2 * std::numbers::pi * frequency / sampleRate;
}

// What the sections are made with.
double coefficient(double frequency) {
    // Limited to half the sample rate, where the result reaches 2; beyond it the sine would fall
    // again and bring the cutoff back down.
    return 2 * std::sin(angleOf(std::min(frequency, sampleRate / 2)) / 2);
}

// The second of two cutoffs lies up to eight octaves away on either side.
double secondCutoff(int cutoff, int distance) {
    // 128 means no distance, and 0 eight octaves down. 255 counts as 128 steps instead of 127 to
    // reach eight octaves up. A distance of 144 is one octave, 25.6 steps, rounded to 26.
    const double octaves = (distance == 255 ? 128 : distance - 128) / 16.0;
    return cutoff + std::floor(octaves * stepsPerOctave + 0.5);
}

// At 0 Hz, where z is 1, these add up to f * f because the damping cancels out, so lowPass has a
// gain of 1 there.
std::array<double, 3> resonator(double f, double damping) {
    return {1, damping * f + f * f - 2, 1 - damping * f};
}

} // namespace

FilterResponse::Section FilterResponse::lowPass(double f, double damping) {
    return {{f * f, 0, 0}, resonator(f, damping)};
}

FilterResponse::Section FilterResponse::highPass(double f, double damping) {
    return {{1, -2, 1}, resonator(f, damping)};
}

FilterResponse::Section FilterResponse::bandPass(double f, double damping) {
    return {{f, -f, 0}, resonator(f, damping)};
}

FilterResponse::Section FilterResponse::bandElimination(double f, double damping) {
    return {{1, f * f - 2, 1}, resonator(f, damping)};
}

FilterResponse::Section FilterResponse::gentleLowPass(double f) {
    return {{f, 0, 0}, {1, f - 1, 0}};
}

FilterResponse::FilterResponse(int type, int cutoff, int resonance, int distance) {
    // Resonance 16 gives 1, and each further step takes off 0.375 dB. Resonance 0 gives the same
    // as fixedDamping.
    const double damping = std::pow(10, (16 - resonance) * 0.375 / 20);
    const double fixedDamping = std::pow(10, 0.3);
    const double frequency = frequencyOf(cutoff);
    const double f = coefficient(frequency);
    const double second = coefficient(frequencyOf(secondCutoff(cutoff, distance)));
    // DualBEF is left out: in a sum, each section would fill the notch of the other.
    m_parallel = type == DualLPF || type == DualHPF || type == DualBPF || type == Lpf12_Bpf6;

    // A section that a type does not set, as both with Thru, keeps its default and lets everything
    // through unchanged.
    switch (type) {
    case Lpf24D:
        m_first = m_second = lowPass(f, damping);
        break;
    case Lpf24A:
        m_first = lowPass(f, damping);
        m_second = lowPass(f, fixedDamping);
        break;
    case Lpf18:
        m_first = lowPass(f, damping);
        m_second = gentleLowPass(f);
        break;
    case Lpf18S:
        m_first = lowPass(coefficient(frequency * std::exp2(3.3041666666666667)), damping);
        m_second = gentleLowPass(f);
        break;
    case Lpf12:
        m_first = lowPass(f, damping);
        break;
    case Lpf6:
        m_first = gentleLowPass(f);
        break;
    case Hpf24D:
        m_first = m_second = highPass(f, damping);
        break;
    case Hpf12A:
        m_first = highPass(f, damping);
        break;
    case Bpf12D:
        m_first = m_second = bandPass(f, damping);
        break;
    case Bpfw: { // the resonance sets how far the cutoffs lie apart
        // Resonance 127 gives 4, so the cutoffs lie four octaves apart; 0 puts both at the same
        // frequency.
        const double half = std::exp2(resonance * 2 / 127.0);
        m_first = lowPass(coefficient(frequency * half), fixedDamping);
        m_second = highPass(coefficient(frequency / half), fixedDamping);
        break;
    }
    case Bpf6:
        m_first = bandPass(f, damping);
        break;
    case Bef12:
        m_first = m_second = bandElimination(f, damping);
        break;
    case Bef6:
        m_first = bandElimination(f, damping);
        break;
    case DualLPF:
        m_first = lowPass(f, damping);
        m_second = lowPass(second, damping);
        break;
    case DualHPF:
        m_first = highPass(f, damping);
        m_second = highPass(second, damping);
        break;
    case DualBPF:
        m_first = bandPass(f, damping);
        m_second = bandPass(second, damping);
        break;
    case DualBEF:
        m_first = bandElimination(f, damping);
        m_second = bandElimination(second, damping);
        break;
    case Lpf12_Bpf6:
        m_first = lowPass(f, damping);
        m_second = bandPass(second, damping);
        break;
    }
}

double FilterResponse::gainAt(double cutoff) const {
    const std::complex<double> z = std::polar(1.0, -angleOf(frequencyOf(cutoff)));
    const std::complex<double> first = m_first.at(z), second = m_second.at(z);
    constexpr double silence = 1e-27; // -270 dB
    // The norm is the squared amplitude, hence 10 and not 20. The sections are joined as complex
    // numbers first, so their phases count.
    return 10 * std::log10(std::max(std::norm(m_parallel ? first + second : first * second), silence));
}
