#pragma once

#include <algorithm>
#include <cstdint>
#include <iterator>

// The waveforms and arpeggios that take the places of those of older instruments.
namespace ContSrv::invented {

// From the old number on, numbers are counted up from the new one.
struct NumberRun {
    std::uint16_t old;
    std::uint16_t now;
};

constexpr NumberRun oldWaveTable[] = {
    {0, 0},   {1, 24}, {2, 24},  {3, 26},  {4, 32},  {5, 38},  {6, 25},   {7, 27},    {12, 33},
    {17, 39}, {21, 1}, {30, 43}, {36, 50}, {45, 60}, {57, 72}, {86, 118}, {116, 199}, {1000, 1828},
};
inline constexpr std::uint16_t oldWaveSum = 1936;

constexpr NumberRun oldArpeggioTypeTable[] = {
    {0, 6126}, {2, 6129}, {25, 5949}, {54, 5923}, {57, 4298}, {1682, 6476}, {1783, 6460},
};
inline constexpr std::uint16_t oldArpeggioSum = 1787;

template <std::size_t Count>
constexpr std::uint16_t newNumber(const NumberRun (&runs)[Count], std::uint16_t old) {
    const auto run = *std::prev(std::ranges::upper_bound(runs, old, {}, &NumberRun::old));
    return static_cast<std::uint16_t>(run.now + old - run.old);
}

} // namespace ContSrv::invented
