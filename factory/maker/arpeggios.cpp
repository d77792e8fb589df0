#include "factory/maker/arpeggios.h"

#include "factory/invented/arpeggiokinds.h"
#include "factory/maker/words.h"

#include <algorithm>

namespace Factory {

namespace {

using namespace invented;

constexpr std::uint16_t SetLength = 5;
constexpr std::uint16_t LongSetLength = 8;  // the first set
constexpr std::uint16_t ShortSetLength = 2; // the second
// The first sets and the last one belong to certain voices.
constexpr std::uint32_t FirstVoices[] = {0x3F0007, 0x3F0000};
constexpr std::uint32_t LastVoice = 0x3F2001;

struct ArpeggioSet {
    unsigned category;
    unsigned sub;
    std::string name;
    Category voices, otherVoices;
    std::uint16_t first = 0; // the number of its first arpeggio
    std::uint16_t length = 0;
};

// The styles of a category follow each other, and each goes through its figures.
void addSets(std::vector<ArpeggioSet>& sets, unsigned category, const ArpeggioKind& kind) {
    std::vector<std::pair<unsigned, std::string_view>> all;
    for (unsigned sub = kind.firstSub; sub <= kind.lastSub; ++sub)
        for (const auto style : words(styles[sub])) all.emplace_back(sub, style);
    const auto figures = words(kind.figures);
    std::size_t inStyle = 0;
    for (std::size_t i = 0, last = 0; i < kind.sets; ++i, ++inStyle) {
        const auto number = i * all.size() / kind.sets;
        if (number != last) inStyle = 0;
        last = number;
        const auto& [sub, style] = all[number];
        auto name = std::string(style) + ' ' + std::string(figures[inStyle % figures.size()]);
        if (inStyle >= figures.size()) name += ' ' + std::to_string(inStyle / figures.size() + 1);
        sets.push_back({category, sub, std::move(name), kind.voices, kind.otherVoices});
    }
}

std::vector<ArpeggioSet> makeSets() {
    std::vector<ArpeggioSet> sets;
    for (unsigned category = 0; category < std::size(arpeggioKinds); ++category)
        addSets(sets, category, arpeggioKinds[category]);
    std::uint16_t first = 1;
    for (auto& set : sets) {
        const auto left = arpeggioSum + 1 - first;
        const auto length = &set == &sets[0] ? LongSetLength : &set == &sets[1] ? ShortSetLength : SetLength;
        set.first = first;
        set.length = static_cast<std::uint16_t>(std::min<int>(length, left));
        first += set.length;
    }
    return sets;
}

// The last phrase of a whole set leads over to what follows.
std::string phraseName(const ArpeggioSet& set, int i) {
    const bool leadsOver = set.length >= SetLength && i == set.length - 1;
    return set.name + ' ' + (leadsOver ? "Fill" : std::string(1, static_cast<char>('A' + i)));
}

// Percussion stands for the drum voices.
bool suits(const ArpeggioSet& set, const Voice& voice) {
    if (set.voices == Percussion || voice.isDrum()) return set.voices == Percussion && voice.isDrum();
    return voice.main == set.voices || voice.main == set.otherVoices;
}

// Only voices that a part can select by itself belong to arpeggios.
bool isInBank(const Voice& voice) {
    const auto bank = voice.number >> 16;
    return bank == 0x3F || bank == 0x00;
}

// Sets go round among the preset voices that they suit.
Voice& voiceOf(const std::vector<ArpeggioSet>& sets, std::size_t i, std::vector<Voice>& presets) {
    std::vector<Voice*> suitable;
    const auto wanted = i < std::size(FirstVoices) ? FirstVoices[i] : i + 1 == sets.size() ? LastVoice : 0;
    for (auto& voice : presets)
        if (wanted ? voice.number == wanted : isInBank(voice) && suits(sets[i], voice))
            suitable.push_back(&voice);
    return *suitable.at(i % suitable.size());
}

void startWith(Voice& voice, const ArpeggioSet& set) {
    voice.arpeggio = set.first;
    voice.arpeggios = std::min(set.length, SetLength);
}

// A voice that no set belongs to starts with any that suits it.
void chooseSet(Voice& voice, const std::vector<ArpeggioSet>& sets) {
    if (voice.arpeggio != 0) return;
    std::vector<const ArpeggioSet*> suitable;
    for (const auto& set : sets)
        if (suits(set, voice)) suitable.push_back(&set);
    if (!suitable.empty()) startWith(voice, *suitable[Dice(voice.number).below(suitable.size())]);
}

} // namespace

Arpeggios makeArpeggios(Voices& voices) {
    Arpeggios arpeggios;
    const auto sets = makeSets();
    for (std::size_t i = 0; i < sets.size(); ++i) {
        const auto& set = sets[i];
        auto& voice = voiceOf(sets, i, voices.presets);
        if (voice.arpeggio == 0) startWith(voice, set);
        for (int phrase = 0; phrase < set.length; ++phrase) {
            arpeggios.records.push_back(
                makeRecord(set.first + phrase, set.category, set.sub, phraseName(set, phrase)));
            arpeggios.voices.push_back(voice.number);
        }
    }
    for (auto* list : {&voices.presets, &voices.users})
        for (auto& voice : *list) chooseSet(voice, sets);
    return arpeggios;
}

} // namespace Factory
