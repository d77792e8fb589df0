#pragma once

#include "widgets/export.h"

#include <array>
#include <complex>

// What the filter of an element does to each frequency, as curves on the screen show it.
class SONORAK_WIDGETS_EXPORT FilterResponse {
public:
    // clang-format off
    enum EFilterType {
        Lpf24D, Lpf24A, Lpf18, Lpf18S, Lpf12, Lpf6,
        Hpf24D, Hpf12A,
        Bpf12D, Bpfw, Bpf6,
        Bef12, Bef6,
        DualLPF, DualHPF, DualBPF, DualBEF, Lpf12_Bpf6,
        Thru,
    };
    // clang-format on

    // From the values of the parameters. Only filters of two cutoffs have a distance.
    FilterResponse(int type, int cutoff, int resonance, int distance);

    // In dB. A frequency is given as the cutoff that it would be.
    double gainAt(double cutoff) const;

private:
    // A filter with one or two delays: b0 + b1 z + b2 z², over the same with a.
    struct Section {
        std::array<double, 3> b{1, 0, 0};
        std::array<double, 3> a{1, 0, 0};

        std::complex<double> at(std::complex<double> z) const {
            return (b[0] + z * (b[1] + z * b[2])) / (a[0] + z * (a[1] + z * a[2]));
        }
    };

    static Section lowPass(double f, double damping);
    static Section highPass(double f, double damping);
    static Section bandPass(double f, double damping);
    static Section bandElimination(double f, double damping);
    static Section gentleLowPass(double f);

    Section m_first, m_second;
    bool m_parallel = false; // otherwise one works on what the other lets through
};
