#pragma once

#include <benchmark/benchmark.h>

#include <cstdint>

// Counts what the program takes from the heap.
std::uint64_t heapAllocations();

// Adds the allocations of one round to a benchmark's figures.
class AllocationsPerRound {
public:
    explicit AllocationsPerRound(benchmark::State& state) : m_state(state), m_before(heapAllocations()) {}
    ~AllocationsPerRound() {
        const auto count = static_cast<double>(heapAllocations() - m_before);
        m_state.counters["allocations"] = count / static_cast<double>(m_state.iterations());
    }

private:
    benchmark::State& m_state;
    std::uint64_t m_before;
};
