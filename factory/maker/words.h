#pragma once

#include "factory/invented/voicekinds.h"

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Factory {

// The words of a list that has bars between them.
std::vector<std::string_view> words(std::string_view list);

// Numbers that look thrown, and are the same in every build.
class Dice {
public:
    explicit Dice(std::uint32_t seed) : m_state(seed * 2654435761u + 12345) {}

    std::uint32_t below(std::uint32_t count);
    int around(int value, int spread) { return value + static_cast<int>(below(2 * spread + 1)) - spread; }
    std::string_view oneOf(std::string_view list);

private:
    std::uint32_t m_state;
};

// Gives out names, and each only once.
class VoiceNames {
public:
    static constexpr std::size_t MaxLength = 20;

    // This name is taken.
    void add(std::string_view name) { m_taken.emplace(name); }
    // The next name for this kind of voice.
    std::string next(const invented::VoiceKind& kind);

private:
    std::set<std::string, std::less<>> m_taken;
    std::map<const invented::VoiceKind*, std::size_t> m_tried;
};

} // namespace Factory
