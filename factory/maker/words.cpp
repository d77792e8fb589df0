/*
 * Splits lists, throws repeatable numbers and makes up names that are short enough and not yet
 * taken.
 */
#include "factory/maker/words.h"

#include <stdexcept>

namespace Factory {

// An empty list gives one empty word, not none.
std::vector<std::string_view> words(std::string_view list) {
    std::vector<std::string_view> result;
    for (std::size_t end; (end = list.find('|')) != list.npos; list.remove_prefix(end + 1))
        result.push_back(list.substr(0, end));
    result.push_back(list);
    return result;
}

std::uint32_t Dice::below(std::uint32_t count) {
    m_state = m_state * 1664525 + 1013904223;
    // Scales the state to the range, so its high bits decide: 0x80000000 with a count of 10 gives
    // 5. A count of 0 gives 0.
    return static_cast<std::uint32_t>(std::uint64_t{m_state} * count >> 32);
}

std::string_view Dice::oneOf(std::string_view list) {
    const auto choice = words(list);
    return choice[below(static_cast<std::uint32_t>(choice.size()))];
}

// First come the subjects alone, then each with an attribute, so that neighbours share neither.
std::string VoiceNames::next(const invented::VoiceKind& kind) {
    const auto subjects = words(kind.subjects);
    const auto attributes = words(kind.attributes);
    auto& tried = m_tried[&kind];
    while (tried < subjects.size() * (attributes.size() + 1)) {
        const auto round = tried / subjects.size();
        const auto subject = tried % subjects.size();
        ++tried;
        std::string name(subjects[subject]);
        // The attribute shifts with the round: with 4 attributes, subject 0 gets number 1 in round
        // 1 and number 0 in round 4.
        if (round > 0) name = std::string(attributes[(subject + round) % attributes.size()]) + ' ' + name;
        // A name that is too long or taken is passed over for good, since its try is already
        // counted.
        if (name.size() <= MaxLength && m_taken.insert(name).second) return name;
    }
    throw std::runtime_error("Too few names like \"" + std::string(kind.subjects) + '"');
}

} // namespace Factory
