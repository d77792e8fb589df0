/*
 * Works out what follows from a content's type, number or slot: file names, placeholder names,
 * voice number ranges and slot ranges. File names are built and parsed from one table indexed by
 * type. Each owner of voices has a block of 0x100 numbers, while the user voice slots run in the
 * order normal, drum, mixing, sample, with sizes taken from m_capacities. The setCurrent calls
 * store two offsets in the model that tie the voice aliases to one owner's block, and
 * getVoiceContentNumber adds them again, so an owner must be set before aliases are resolved.
 */
#include "contsrv/interface.h"
#include "contsrv/results.h"
#include "contsrv/voicenumbers.h"

#include <charconv>
#include <string_view>

namespace ContSrv {

namespace {

// A data file is named after its number, in so many digits, or it is the only one of its type.
struct TypeNames {
    const char* configuration;
    const char* subDirectory;
    const char* extension;
    // A minimum width: shorter numbers are padded with zeros and longer ones are not cut. With 0
    // and a label, the label is the whole file name.
    int digits;
    const char* label; // null: the type has no data file names
};

// clang-format off
constexpr TypeNames typeNames[] = {
    {"",                 "",              "",     0, nullptr},
    {"template.cfg",     "template/",     ".mlt", 3, "Template"},
    {"master.cfg",       "master/",       ".mst", 3, "Master"},
    {"performance.cfg",  "performance/",  ".pfm", 3, "Performance"},
    {"voice.cfg",        "voice/",        ".vce", 6, "Voice"},
    {"waveform.cfg",     "waveform/",     ".wfm", 4, "Waveform"},
    {"arpeggio.cfg",     "arpeggio/",     ".arp", 3, "Arpeggio"},
    {"pattern.cfg",      "pattern/",      ".ptn", 3, "Pattern"},
    {"song.cfg",         "song/",         ".sng", 3, "Song"},
    {"remote.cfg",       "remote/",       ".rmt", 3, "Remote"},
    {"waveform.cfg",     "waveform/",     ".wfm", 0, nullptr}, // the presets
    {"arpeggio.cfg",     "arpeggio/",     ".arp", 0, nullptr},
    {"song.cfg",         "song/",         ".sng", 0, nullptr},
    {"pattern.cfg",      "pattern/",      ".ptn", 0, nullptr},
    {"",                 "",              "",     0, DataFileName_System},
    {"",                 "",              "",     0, DataFileName_Favorite},
    {"",                 "",              "",     0, DataFileName_SongChain},
    {"",                 "",              "",     0, DataFileName_SeqChain},
    {"",                 "pattern/",      ".pch", 3, "Pattern"},
    {"",                 "pattern/",      ".pmt", 3, "Pattern"},
    {"",                 "song/",         ".smt", 3, "Song"},
    {"",                 "",              ".wim", 4, "Waveform"},
    {"",                 "song/",         ".smt", 0, nullptr}, // further presets
    {"template.cfg",     "template/",     ".mlt", 0, nullptr},
    {"inittemplate.cfg", "inittemplate/", ".mlt", 0, nullptr},
};
// clang-format on
static_assert(std::size(typeNames) == ContType_InitTemplate + 1);

// Rows must stand in the order of _ContType. The assertion above checks only how many there are,
// so two swapped rows would still compile. A type beyond the table gets the row of ContType_Void.
const TypeNames& namesOf(_ContType type) {
    return typeNames[type < std::size(typeNames) ? type : ContType_Void];
}

// Song 7 becomes 007-Song.sng, and voice 4132, which is 0x1024, becomes 001024-Voice.vce. The type
// must have a label, which callers check first.
std::string numberedName(_ContType type, std::uint32_t number) {
    const auto& names = namesOf(type);
    const std::uint32_t base = type == ContType_Voice ? 16 : 10;
    // Ten characters hold the largest 32-bit number in decimal, 4294967295; hexadecimal needs at
    // most eight.
    char digits[10];
    auto* first = std::end(digits);
    // Digits come out lowest first, so the buffer is filled from its end. The second condition
    // adds the leading zeros and also makes 0 print as digits.
    for (; number > 0 || std::end(digits) - first < names.digits; number /= base)
        *--first = "0123456789ABCDEF"[number % base];
    std::string name(first, std::end(digits));
    return ((name += '-') += names.label) += names.extension;
}

constexpr std::uint32_t voicesOf(NumberRange owners, std::uint32_t n) {
    return owners.first + 0x100 * n;
}
// The voices of 128 preset multis fill half of a bank's MSB.
constexpr std::uint32_t voicesOfPresetMulti(std::uint32_t n) {
    // Multi 130 is the third of the second group of 128, so it starts at 0x10000 + 0x200 above the
    // first.
    return PresetMultiVoices.first + 0x10000 * (n / 128) + 0x100 * (n % 128);
}

// Maps a bank selector, the drum bank or ContentNumber_All to voice numbers; any other n is taken
// as a single voice.
constexpr NumberRange userBank(std::uint32_t n) {
    // Bank constants count downwards from ContentNumber_Bank1, which covers voices 0 to 127; the
    // value one below it covers 128 to 255.
    if (n <= ContentNumber_Bank1 && n >= ContentNumber_Bank4) {
        const auto first = 128 * (ContentNumber_Bank1 - n);
        return {normalVoiceNumber(first), normalVoiceNumber(first + 127)};
    }
    if (n == ContentNumber_BankDrum) return DrumVoices;
    return n == ContentNumber_All ? NumberRange{NormalVoices.first, DrumVoices.last} : NumberRange{n, n};
}

// Callers compute first even when n is ContentNumber_All. The unsigned arithmetic may wrap then,
// which does no harm because the value is not used.
constexpr NumberRange ownedVoices(std::uint32_t n, std::uint32_t first, NumberRange all) {
    return n == ContentNumber_All ? all : NumberRange{first, first + 0xFF};
}

// The range is inclusive at both ends. What n means depends on the type: a bank, an owner's
// number, or for the default case a single voice.
constexpr NumberRange voiceNumberRange(Interface::_VoiceType type, std::uint32_t n) {
    switch (type) {
    case Interface::VoiceType_UserBank:
        return userBank(n);
    case Interface::VoiceType_Song:
        return ownedVoices(n, voicesOf(SongVoices, n), SongVoices);
    case Interface::VoiceType_Pattern:
        return ownedVoices(n, voicesOf(PatternVoices, n), PatternVoices);
    case Interface::VoiceType_Sequencer:
        // Covers all owners, so n has no effect.
        return SequencerVoices;
    case Interface::VoiceType_Multi:
        // Multis and songs share the same blocks, so multi n and song n have the same voices. Only
        // ContentNumber_All differs, giving the whole sequencer range.
        return ownedVoices(n, voicesOf(SongVoices, n), SequencerVoices);
    case Interface::VoiceType_PresetSong:
        return ownedVoices(n, voicesOf(PresetSongVoices, n), PresetSongVoices);
    case Interface::VoiceType_PresetMulti:
        return ownedVoices(n, voicesOfPresetMulti(n), PresetMultiVoices);
    case Interface::VoiceType_InitialMulti:
        return ownedVoices(n, voicesOf(InitialMultiVoices, n), InitialMultiVoices);
    default:
        return n == ContentNumber_All ? NumberRange{NormalVoices.first, SequencerVoices.last}
                                      : NumberRange{n, n};
    }
}

} // namespace

const char* Interface::getConfigurationName(_ContType type) {
    return namesOf(type).configuration;
}

const char* Interface::getSubDirectoryName(_ContType type) {
    return namesOf(type).subDirectory;
}

const char* Interface::getDataFileExtension(_ContType type) {
    return namesOf(type).extension;
}

std::uint32_t Interface::createDataFilename(_ContType type, std::uint32_t number, std::string& name) {
    const auto& names = namesOf(type);
    // Without a label the caller's name is left as it is; setContentInformation calls this without
    // looking at the result.
    if (!names.label) return ContRes_DoNothing;
    name = names.digits > 0 ? numberedName(type, number) : names.label;
    return ContRes_Success;
}

// Builds a name of the same form as a data file but with a reserved number: 999 or 9999 by digit
// count, ContentNumber_Temporary for voices. Types with one file get a tmp_ prefix instead.
std::uint32_t Interface::createTemporaryFilename(_ContType type, std::string& name) {
    const auto& names = namesOf(type);
    if (!names.label) return ContRes_DoNothing;
    if (type == ContType_Voice)
        name = numberedName(type, ContentNumber_Temporary);
    else if (names.digits > 0)
        name = numberedName(type, names.digits == 3 ? 999 : 9999);
    else
        name = std::string("tmp_") + names.label;
    return ContRes_Success;
}

// The reverse of numberedName: a name must begin with its number, and what follows the digits is
// not checked.
std::uint32_t Interface::getContentNumberFromFilename(_ContType type, const char* name) {
    const std::string_view text(name);
    std::uint32_t number = 0;
    if (namesOf(type).digits == 0) return ContentNumber_Void;
    if (type != ContType_Voice) {
        // Reading stops at the first character that is not a digit, so 007-Song.sng gives 7. With
        // no leading digits, number keeps its initial 0.
        std::from_chars(text.data(), text.data() + text.size(), number);
        return number;
    }
    constexpr std::size_t digits = 6;
    if (text.size() < digits) return ContentNumber_Void;
    // Voices need exactly six hexadecimal digits. Limiting the read to six keeps a following
    // letter from A to F out of the number, and the pointer test rejects a shorter run.
    const auto read = std::from_chars(text.data(), text.data() + digits, number, 16);
    return read.ptr == text.data() + digits ? number : ContentNumber_Void;
}

// Replaces the first occurrence of from: 007-Song.sng with .sng and .smt becomes 007-Song.smt. If
// from is not found, name stays unchanged.
std::uint32_t Interface::exchangeExtension(std::string& name, const char* from, const char* to) {
    const auto place = name.find(from);
    if (place == std::string::npos) return ContRes_DoNothing;
    name.replace(place, std::string_view(from).size(), to);
    return ContRes_Success;
}

std::uint32_t Interface::getContentsCapacity(_ContType type) {
    switch (type) {
    case ContType_Arpeggio:
    case ContType_Pattern:
    case ContType_Song:
        return 1024;
    case ContType_Multi:
    case ContType_Master:
    case ContType_Performance:
    case ContType_Voice:
    case ContType_Waveform:
    case ContType_Remote:
        return 4096;
    default:
        return 0;
    }
}

const char* Interface::getEmptyContnetName(_ContType type, std::uint16_t slot) const {
    switch (type) {
    case ContType_Multi:
        return "Initialized Multi";
    case ContType_Master:
        return "Initialized Master";
    case ContType_Performance:
        return "112:InitializedPerform";
    case ContType_Voice:
        // Only slots between the two limits are drum voices. Mixing and sample voices get the same
        // placeholder as normal ones.
        return slot >= getDrumVoiceIdMin() && slot < getMixingVoiceIdMin() ? "272:Initialized Drum"
                                                                           : "272:Initialized Voice";
    case ContType_Waveform:
        return "0:";
    case ContType_Arpeggio:
        return "303:";
    case ContType_Remote:
        return "Init Template";
    default:
        return "";
    }
}

// Adds the part to the owner's block, with MixingVoiceBit setting it apart from the sample voices
// in the same block. An owner at or past its capacity gives ContentNumber_Void.
std::uint32_t Interface::getMixingVoiceNumber(_ContType owner, std::uint32_t n, std::uint32_t part) const {
    // Parts repeat after 16, so part 17 gives the same voice as part 1.
    const auto voice = MixingVoiceBit + (part & 0x0F);
    if ((owner == ContType_Multi && n < m_capacities.multis) ||
        (owner == ContType_Song && n < m_capacities.songs))
        return voicesOf(SongVoices, n) + voice;
    if (owner == ContType_Pattern && n < m_capacities.patterns) return voicesOf(PatternVoices, n) + voice;
    return ContentNumber_Void;
}

std::uint32_t Interface::getSampleVoiceNumber(_ContType owner, std::uint32_t n, std::uint32_t index) const {
    // Keeps the index within 128 voices per owner: 130 becomes 2. getSampleVoiceContainer uses the
    // same mask to get the index back.
    const auto voice = index & 0x7F;
    if (owner == ContType_Song && n < m_capacities.songs) return voicesOf(SongVoices, n) + voice;
    if (owner == ContType_Pattern && n < m_capacities.patterns) return voicesOf(PatternVoices, n) + voice;
    return ContentNumber_Void;
}

std::uint32_t Interface::getMixingVoiceCapacity(_ContType owner) const {
    const bool owns = owner == ContType_Multi || owner == ContType_Pattern || owner == ContType_Song;
    // Sixteen agrees with the 0x0F mask in getMixingVoiceNumber, so change them together. Any
    // other owner gets the size of the whole pool.
    return owns ? 16 : m_capacities.mixingVoices;
}

std::uint32_t Interface::getSampleVoiceCapacity(_ContType owner) const {
    const bool owns = owner == ContType_Pattern || owner == ContType_Song;
    // Likewise tied to the 0x7F mask on sample voice indexes. Multis are not counted as owners
    // here, and getSampleVoiceNumber refuses them too.
    return owns ? 128 : m_capacities.sampleVoices;
}

// ContentNumber_All covers four banks of 128, hence 0 to 511. ContentNumber_Bank1 gives 0 to 127
// and the value one below it 128 to 255; any other n is its own range.
void Interface::getPerformanceContentNumberLimit(std::uint32_t n, std::uint32_t& low, std::uint32_t& high) {
    low = high = n;
    if (n == ContentNumber_All) {
        low = 0;
        high = 511;
    } else if (n <= ContentNumber_Bank1 && n >= ContentNumber_Bank4) {
        low = 128 * (ContentNumber_Bank1 - n);
        high = low + 127;
    }
}

void Interface::getVoiceContentNumberLimit(_VoiceType type, std::uint32_t n, std::uint32_t& low,
                                           std::uint32_t& high) {
    const auto range = voiceNumberRange(type, n);
    low = range.first;
    high = range.last;
}

std::uint16_t Interface::getNormalVoiceIdMax() const {
    return static_cast<std::uint16_t>(getDrumVoiceIdMin() - 1);
}

// Normal voices start at slot 0, so their count is the first drum slot. Each later range starts
// where the one before ends: with 400 normal and 100 drum voices, drums hold 400 to 499 and mixing
// voices start at 500.
std::uint16_t Interface::getDrumVoiceIdMin() const {
    return m_capacities.normalVoices;
}

std::uint16_t Interface::getDrumVoiceIdMax() const {
    return static_cast<std::uint16_t>(getMixingVoiceIdMin() - 1);
}

std::uint16_t Interface::getMixingVoiceIdMin() const {
    return static_cast<std::uint16_t>(getDrumVoiceIdMin() + m_capacities.drumVoices);
}

std::uint16_t Interface::getMixingVoiceIdMax() const {
    return static_cast<std::uint16_t>(getSampleVoiceIdMin() - 1);
}

std::uint16_t Interface::getSampleVoiceIdMin() const {
    return static_cast<std::uint16_t>(getMixingVoiceIdMin() + m_capacities.mixingVoices);
}

std::uint16_t Interface::getSampleVoiceIdMax() const {
    // Takes the end from the total rather than from the sample voice count, so userVoices() has to
    // agree with the four separate capacities.
    return static_cast<std::uint16_t>(m_capacities.userVoices() - 1);
}

// Used with getUserVoiceIdMax to bound the search for a free slot. A number of no known kind gets
// 0 here and the last sample slot there, which is the whole range.
std::uint16_t Interface::getUserVoiceIdMin(std::uint32_t number) const {
    if (DrumVoices.contains(number)) return getDrumVoiceIdMin();
    if (isMixingVoice(number)) return getMixingVoiceIdMin();
    return isSampleVoice(number) ? getSampleVoiceIdMin() : 0;
}

std::uint16_t Interface::getUserVoiceIdMax(std::uint32_t number) const {
    if (isNormalVoice(number)) return getNormalVoiceIdMax();
    if (DrumVoices.contains(number)) return getDrumVoiceIdMax();
    return isMixingVoice(number) ? getMixingVoiceIdMax() : getSampleVoiceIdMax();
}

// Performances and the normal and drum voices are fixed: their slots keep number and file name
// when reset, and may carry a favorite flag. Everything else can be emptied completely.
bool Interface::isRemovable(_ContType type, std::uint16_t slot) const {
    return type != ContType_Performance && !(type == ContType_Voice && slot < getMixingVoiceIdMin());
}

void Interface::encodeStringList(EvtSrv::MemoryHolder& holder, const std::vector<std::string>& list) {
    for (const auto& text : list) holder.writeString(text);
    // The empty string ends the list, so no entry may itself be empty: decodeStringList would stop
    // there and leave the rest unread.
    holder.writeString("");
}

void Interface::decodeStringList(EvtSrv::MemoryHolder& holder, std::vector<std::string>& list) {
    // Appends to list, and depends on the closing empty string to know where to stop.
    for (auto text = holder.readString(); !text.empty(); text = holder.readString()) list.emplace_back(text);
}

// Stores the distance from each alias range to the block starting at first: entry 0 for mixing
// voices, entry 1 for sample voices. Readers of voiceOffset must use the same indexes.
std::uint32_t Interface::setCurrentVoices(std::uint32_t first) {
    if (!m_model) return ContRes_ModelError;
    // If the aliases lie above the block the subtraction wraps, and adding the offset to an alias
    // wraps back to the right number.
    const std::uint32_t offsets[] = {first + MixingVoiceBit - MixingVoiceAliases.first,
                                     first - SampleVoiceAliases.first};
    m_model->voiceOffset.setValue(&offsets[0], 0, false);
    m_model->voiceOffset.setValue(&offsets[1], 1, false);
    return ContRes_Success;
}

std::uint32_t Interface::setCurrentMultiNumber(std::uint32_t n) {
    // Uses the song blocks, because multi n and song n share their voices.
    return setCurrentVoices(voicesOf(SongVoices, n));
}

std::uint32_t Interface::setCurrentPatternNumber(std::uint32_t n) {
    return setCurrentVoices(voicesOf(PatternVoices, n));
}

std::uint32_t Interface::setCurrentPresetSongNumber(std::uint32_t n) {
    return setCurrentVoices(voicesOf(PresetSongVoices, n));
}

std::uint32_t Interface::setCurrentPresetMultiNumber(std::uint32_t n) {
    // Preset multis are grouped by 128, so their block cannot be found with voicesOf.
    return setCurrentVoices(voicesOfPresetMulti(n));
}

std::uint32_t Interface::setCurrentInitialMultiNumber(std::uint32_t n) {
    return setCurrentVoices(voicesOf(InitialMultiVoices, n));
}

// Turns an alias into the real number for the current owner: the third mixing alias becomes that
// owner's block start plus MixingVoiceBit plus 2. Other numbers, and all numbers while there is no
// model, are returned unchanged.
std::uint32_t Interface::getVoiceContentNumber(std::uint32_t number) {
    const bool mixing = MixingVoiceAliases.contains(number);
    if (!m_model || (!mixing && !SampleVoiceAliases.contains(number))) return number;
    std::uint32_t offset = 0;
    m_model->voiceOffset.getValue(&offset, mixing ? 0 : 1, false);
    return number + offset;
}

} // namespace ContSrv
