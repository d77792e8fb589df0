/*
 * Makes the list of voices, with number, category, sound and name, from the tables of voice kinds.
 * One VoiceMaker serves the presets and then the user voices, so a name given to one is not given
 * to another. Names depend on how many were asked for before, hence a change in the order of the
 * calls in makeVoices renames voices.
 */
#include "factory/maker/voices.h"

#include "cma/tables/voicetables.h"
#include "contsrv/voicenumbers.h"
#include "factory/invented/gmvoices.h"
#include "factory/maker/words.h"

#include <algorithm>

namespace Factory {

namespace {

using namespace invented;

constexpr std::uint32_t BankSize = 128;
constexpr std::uint32_t PresetBanks = 0x3F0000;
constexpr std::uint32_t PresetBankSum = 8;
constexpr std::uint32_t UserBankSum = 3; // the fourth is left to the user
constexpr std::uint32_t PresetDrums = 0x3F2000;
constexpr std::uint32_t PresetDrumSum = 64;
constexpr std::uint32_t UserDrumSum = 32;
constexpr std::uint32_t GmDrumVoice = 0x7F0000;
constexpr std::uint32_t TemplateVoices[] = {0x418080, 0x418180}; // of the first part of two templates

std::span<const VoiceKind> kindsOf(Category main) {
    // A binary search: voiceKinds has to be sorted by main category.
    const auto kinds = std::ranges::equal_range(voiceKinds, main, {}, &VoiceKind::main);
    return {kinds.begin(), kinds.end()};
}

class VoiceMaker {
public:
    VoiceMaker() {
        // The General MIDI names are fixed and are taken before others are made up, so that no
        // made-up name equals one of them.
        for (const auto& voice : gmVoices) m_names.add(voice.name);
        m_names.add(gmDrumVoice);
    }

    // A bank has voices of every category and sub-category, in their order.
    void addBank(std::vector<Voice>& voices, std::uint32_t number) {
        // The numbers run on through the categories, so the entries of voicesInBank together must
        // not exceed the 128 programs of a bank.
        for (std::size_t main = 0; main < std::size(voicesInBank); ++main)
            for (std::uint32_t i = 0; i < voicesInBank[main]; ++i)
                add(voices, number++, kindsOf(static_cast<Category>(main)), i, voicesInBank[main]);
    }
    void addDrums(std::vector<Voice>& voices, std::uint32_t number, std::uint32_t count) {
        for (std::uint32_t i = 0; i < count; ++i) add(voices, number + i, kitKinds, i, count);
    }
    void add(std::vector<Voice>& voices, std::uint32_t number, std::span<const VoiceKind> kinds,
             std::size_t i, std::size_t count) {
        // Spreads the kinds evenly over the voices. With 3 kinds and 8 voices, 0 to 2 get the
        // first kind, 3 to 5 the second, 6 and 7 the third.
        const auto& kind = kinds[i * kinds.size() / count];
        voices.push_back({number, kind.main, kind.sub, kind.sound, m_names.next(kind)});
    }

private:
    VoiceNames m_names;
};

void addGmVoices(std::vector<Voice>& voices) {
    std::uint32_t number = 0;
    for (const auto& voice : gmVoices) {
        // The result is used without a test, so each pair of categories among the General MIDI
        // voices must occur in voiceKinds.
        const auto kind = std::ranges::find(kindsOf(voice.main), voice.sub, &VoiceKind::sub);
        voices.push_back({number++, voice.main, voice.sub, kind->sound, std::string(voice.name)});
    }
    // The empty sound is what makes this a drum voice.
    voices.push_back({GmDrumVoice, Percussion, 0, {}, std::string(gmDrumVoice)});
}

} // namespace

// The sub-category "Arpeggio" stands in front of the last, which is none.
bool Voice::playsArpeggio() const {
    // The first test also guards the table, which is read only for categories up to Ethnic. With a
    // maximum of 5, sub-category 4 is the one.
    return main <= Ethnic && sub + 1 == CMA::voiceSubCategoryMaximum[main];
}

ContSrv::_ContentInfo makeRecord(std::uint32_t number, unsigned main, unsigned sub, const std::string& name,
                                 const std::string& fileName) {
    // Category 2 with sub-category 3 gives 35 in front of the name, as in "35:Name".
    return {number, std::to_string(main * 16 + sub) + ':' + name, fileName, 0, {}};
}

Voices makeVoices() {
    Voices voices;
    VoiceMaker maker;
    for (std::uint32_t bank = 0; bank < PresetBankSum; ++bank)
        maker.addBank(voices.presets, PresetBanks + bank * 0x100);
    maker.addDrums(voices.presets, PresetDrums, PresetDrumSum);
    addGmVoices(voices.presets);
    for (const auto number : TemplateVoices) maker.add(voices.presets, number, kindsOf(Pad), 0, 1);
    for (std::uint32_t bank = 0; bank < UserBankSum; ++bank)
        maker.addBank(voices.users, ContSrv::normalVoiceNumber(bank * BankSize));
    maker.addDrums(voices.users, ContSrv::drumVoiceNumber(0), UserDrumSum);
    return voices;
}

} // namespace Factory
