#include "widgets/eqresponse.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <span>

namespace {

constexpr double unitsPerDb = 512;
constexpr double unitsPerDoubling = 3072; // of the amplitude, in the sums of groups
constexpr double positionRatio = 1.0292;  // of the frequencies of two neighbours on the axis

double square(double value) {
    return value * value;
}

double powerRatio(double dB) {
    return std::pow(10, dB / 10);
}

// Qs from 0.1 on, forty to each tenfold.
double fineQ(int width) {
    static constexpr double steps[] = {1.00, 1.06, 1.12, 1.18, 1.25, 1.32, 1.40, 1.50, 1.60, 1.70,
                                       1.80, 1.90, 2.00, 2.12, 2.24, 2.36, 2.50, 2.65, 2.80, 3.00,
                                       3.15, 3.35, 3.55, 3.75, 4.00, 4.25, 4.50, 4.75, 5.00, 5.30,
                                       5.60, 6.00, 6.30, 6.70, 7.10, 7.50, 8.00, 8.50, 9.00, 9.50};
    constexpr int count = std::size(steps);
    return steps[width % count] * std::pow(10, width / count - 1);
}

// Every second of those up to 10, then 11, 12 and so on.
double peakQ(int width) {
    return width <= 40 ? fineQ(2 * width) : width - 30;
}

// What the curves are told apart by. Bands of a type that mirrors another one share its curves.
struct Shape {
    SEqBand::Type type;
    int width;
    int step; // of the gain; of a cut, its variant

    auto operator<=>(const Shape&) const = default;
};

// The part of the power that a filter lets through at a frequency so many times lower than the band's.
double passedPower(const Shape& shape, double times) {
    const double off = square(times - 1 / times);
    const auto peak = [&](double q, double dB) {
        return (square(q) * off + powerRatio(dB)) / (square(q) * off + 1);
    };
    switch (shape.type) {
    case SEqBand::peak:
        return peak(peakQ(shape.width), shape.step);
    case SEqBand::cutBelow:
        if (shape.step == 0) return 1 / (1 + square(times));
        return 1 / (square(1 - square(times)) + square(times / fineQ(shape.width)));
    case SEqBand::lowShelf: {
        const double gain = powerRatio(shape.step / 2.0);
        // The second kind has less of its gain at the band's frequency.
        const double bend = shape.width == 0 ? 1 : std::pow(gain, 0.25);
        return (bend + gain * square(times)) / (bend + square(times));
    }
    case SEqBand::notch: // narrower than a peak of the same Q
        return 1 - 1 / (1 + 3 * square(fineQ(shape.width)) * off);
    case SEqBand::bell: // a high peak, made small
        return std::pow(peak(0.1 * std::pow(85, shape.width / 88.0), 30), 1 / 30.0);
    default:
        return 1;
    }
}

// What a band does at positions of the axis, of which the band's own frequency is number 240. Curves of bands
// that do the same on both sides end there.
class Curve {
public:
    static constexpr int band = 240;

    explicit Curve(const Shape& shape) {
        const bool oneSided = shape.type == SEqBand::cutBelow || shape.type == SEqBand::lowShelf;
        for (int position = 0; position <= (oneSided ? 2 * band : band); ++position) {
            const double power = passedPower(shape, std::pow(positionRatio, band - position));
            const double level = std::max(10 * std::log10(power) * unitsPerDb, -32768.0);
            m_values.push_back(static_cast<std::int16_t>(std::lround(level)));
        }
    }

    double at(double position) const {
        const int before = static_cast<int>(std::floor(position));
        return std::lerp(double(valueAt(before)), double(valueAt(before + 1)), position - before);
    }

private:
    int valueAt(int position) const {
        return position >= 0 && position < std::ssize(m_values) ? m_values[position] : 0;
    }

    std::vector<std::int16_t> m_values;
};

// The curve that a band adds, and how much of it. There are curves for gains of up to 32 dB; what lies beyond
// the curves adds nothing.
struct Choice {
    Shape shape;
    double share = 1;
};

std::optional<Choice> choose(const SEqBand& band) {
    if (band.bypass || !band.enabled) return {};
    const int gain = std::abs(band.gain);
    const auto stepOf = [&](int size) { return (gain + size - 1) / size; };
    switch (band.type) {
    case SEqBand::cutBelow:
    case SEqBand::cutAbove:
        if (band.variant > 1 || band.width > 88) return {};
        return Choice{{SEqBand::cutBelow, band.variant ? band.width : 0, band.variant}};
    case SEqBand::notch:
        if (band.width > 112) return {};
        return Choice{{SEqBand::notch, band.width, 0}};
    case SEqBand::peak:
        if (gain == 0 || stepOf(100) > 32 || band.width > 61) return {};
        return Choice{{SEqBand::peak, band.width, stepOf(100)}, band.gain / (100.0 * stepOf(100))};
    case SEqBand::highShelf:
    case SEqBand::lowShelf:
        if (gain == 0 || stepOf(50) > 64) return {};
        return Choice{{SEqBand::lowShelf, band.variant == 1, stepOf(50)}, band.gain < 0 ? -1.0 : 1.0};
    case SEqBand::bell:
        if (gain == 0 || band.width > 88) return {};
        return Choice{{SEqBand::bell, band.width, 0}, band.gain / 100.0};
    default:
        return {};
    }
}

// Adds what a band does to each column. Fails if its type is unknown.
bool addBand(const SEqBand& band, const SEqResponse& axis, std::span<std::int32_t> columns) {
    if (band.type > SEqBand::bell) return false;
    const std::optional<Choice> choice = choose(band);
    if (!choice) return true;
    static std::map<Shape, Curve> curves;
    const Curve& curve = curves.try_emplace(choice->shape, choice->shape).first->second;

    const int last = static_cast<int>(columns.size()) - 1;
    const int length = axis.axisEnd - axis.axisStart;
    const double positionsPerColumn = last > 0 ? double(length) / last : 0;
    const int middle = length != 0 ? (band.frequency - axis.axisStart) * last / length : 0;
    const bool levelBelow = band.type == SEqBand::cutBelow || band.type == SEqBand::lowShelf;
    const bool levelAbove = band.type == SEqBand::cutAbove || band.type == SEqBand::highShelf;

    for (int column = 0; column <= last; ++column) {
        const double way = positionsPerColumn * (column - middle);
        double position = Curve::band - std::abs(way);
        if (levelBelow) position = std::max(Curve::band + way, 0.0);
        if (levelAbove) position = std::max(Curve::band - way, 0.0);
        columns[column] += static_cast<std::int32_t>(std::lround(curve.at(position) * choice->share));
    }
    return true;
}

// The amplitude that a level stands for: from a table, in small steps, as far as equalisers mostly go.
double amplitudeOf(std::int32_t level) {
    constexpr int steps = 600; // for each doubling
    static const std::vector<float> amplitudes = [] {
        std::vector<float> table;
        for (int step = 0; step <= 3 * steps; ++step) table.push_back(std::exp2(float(step) / steps));
        return table;
    }();
    const auto step = static_cast<int>(level * (steps / unitsPerDoubling));
    if (std::abs(step) >= std::ssize(amplitudes)) return std::exp2(level / unitsPerDoubling);
    return step < 0 ? 1 / amplitudes[-step] : amplitudes[step];
}

// Bands that work side by side: what they let through is summed.
bool addGroup(std::span<const SEqBand> group, bool withoutSign, SEqResponse& response) {
    std::vector<double> sums(response.values.size());
    for (const SEqBand& band : group) {
        std::vector<std::int32_t> levels(sums.size());
        if (!addBand(band, response, levels)) return false;
        for (std::size_t column = 0; column < sums.size(); ++column)
            sums[column] += amplitudeOf(levels[column]) - (band.base ? 0 : 1);
    }
    for (std::size_t column = 0; column < sums.size(); ++column) {
        const double sum = withoutSign ? std::abs(sums[column]) : sums[column];
        std::int32_t& value = response.values[column];
        if (sum > 0)
            value += static_cast<std::int32_t>(std::lround(std::log2(sum) * unitsPerDoubling));
        else
            value = SEqResponse::silent;
    }
    return true;
}

} // namespace

bool Calc_EQResponse(SEqResponse& response, const SEqBandSet& set) {
    std::ranges::fill(response.values, 0);

    std::array<std::span<const SEqBand>, 16> groups;
    std::span<const SEqBand> rest(set.bands.data(), std::min<std::size_t>(set.count, set.bands.size()));
    while (!rest.empty()) {
        const std::uint8_t group = rest.front().group;
        const auto end = std::ranges::find_if(rest, [&](const SEqBand& band) { return band.group != group; });
        const std::size_t length = end - rest.begin();
        if (group < groups.size()) groups[group] = rest.first(length);
        rest = rest.subspan(length);
    }

    for (const std::span<const SEqBand> group : groups) {
        if (group.empty()) break;
        const bool added = group.size() == 1 ? addBand(group.front(), response, response.values)
                                             : addGroup(group, set.mode == 1, response);
        if (!added) return false;
    }
    return true;
}
