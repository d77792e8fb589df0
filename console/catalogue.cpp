// Names, categories and favourites of what the instrument and its user have stored.

#include "console/csynchronousbulksender.h"
#include "console/waitcursor.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "contsrv/contenttypes.h"

namespace {

using Text = const char*;

// The index is the category's number, 0 to 17. The two tables below have the same order, so a
// category that is added or moved here must be so in all three: number 8 is "Synth Lead" here,
// "Ld" in short, and the row that begins with "Analog", "Digital", "Hip Hop".
constexpr Text mainCategories[] = {"Acoustic Piano",
                                   "Keyboard",
                                   "Organ",
                                   "Guitar",
                                   "Bass",
                                   "Strings",
                                   "Brass",
                                   "Sax / Woodwind",
                                   "Synth Lead",
                                   "SynthPad/Choir",
                                   "Synth Comp",
                                   "Chromatic Percussion",
                                   "Drum / Percussion",
                                   "Sound Effect",
                                   "Musical Effect",
                                   "Ethnic",
                                   "Vocoder",
                                   "No Assign"};
constexpr Text mainCategoriesInShort[] = {"Pn", "Kb", "Or", "Gt", "Bs", "St", "Br", "SW", "Ld",
                                          "Pd", "Sc", "Cp", "Dr", "Se", "Me", "Et", "Vc", ""};
// Rows with fewer names are filled up with empty ones, which count as found: main category 4 has
// five names, so its number 5 gives S_OK with an empty text, while 6 is refused.
constexpr int subCategoryCount = 6;
// clang-format off
constexpr Text subCategories[][subCategoryCount] = {
    {"Acoustic",          "Layer",          "Modern",              "Vintage",      "Arpeggio",  "No Assign"},
    {"Electric Piano",    "FM Piano",       "Clavi",               "Synth",        "Arpeggio",  "No Assign"},
    {"Tone Wheel",        "Combo",          "Pipe",                "Synth",        "Arpeggio",  "No Assign"},
    {"Acoustic",          "Electric Clean", "Electric Distortion", "Synth",        "Arpeggio",  "No Assign"},
    {"Acoustic",          "Electric",       "Synth",               "Arpeggio",     "No Assign", ""},
    {"Solo",              "Ensemble",       "Pizzicato",           "Synth",        "Arpeggio",  "No Assign"},
    {"Solo",              "Brass Ensemble", "Orchestra",           "Synth",        "Arpeggio",  "No Assign"},
    {"Saxophone",         "Flute",          "Woodwind",            "Reed / Pipe",  "Arpeggio",  "No Assign"},
    {"Analog",            "Digital",        "Hip Hop",             "Dance",        "Arpeggio",  "No Assign"},
    {"Analog",            "Warm",           "Bright",              "Choir",        "Arpeggio",  "No Assign"},
    {"Analog",            "Digital",        "Fade",                "Hook",         "Arpeggio",  "No Assign"},
    {"Mallet Percussion", "Bell",           "Synth Bell",          "Pitched Drum", "Arpeggio",  "No Assign"},
    {"Drums",             "Percussion",     "Synth",               "Arpeggio",     "No Assign", ""},
    {"Moving",            "Ambient",        "Nature",              "Sci-Fi",       "Arpeggio",  "No Assign"},
    {"Moving",            "Ambient",        "Sweep",               "Hit",          "Arpeggio",  "No Assign"},
    {"Bowed",             "Plucked",        "Struck",              "Blown",        "Arpeggio",  "No Assign"},
    {"No Assign",         "",               "",                    "",             "",          ""},
    {"No Assign",         "",               "",                    "",             "",          ""},
};
// clang-format on
constexpr Text voiceBanks[] = {"Preset", "User"};
constexpr Text waveformBanks[] = {"Preset", "User Wave"};
constexpr Text arpeggioCategories[] = {"ApKb",  "Organ", "GtPl", "GtMG",  "Bass", "BaMG", "Strng",
                                       "Brass", "RdPp",  "Lead", "PdMe",  "CPrc", "DrPc", "Seq",
                                       "Chord", "Hybrd", "Cntr", "DrEnd", "NoAsg"};
constexpr Text arpeggioSubCategories[] = {"Rock", "R&B",   "Elect", "Jazz",  "World", "Genrl",
                                          "Comb", "Zone",  "Z.Pad", "Filtr", "Exprs", "Pan",
                                          "Mod",  "Pbend", "Asign", "NoAsg"};
constexpr Text waveformCategories[] = {"--", "Ap", "Ep", "Kb", "Cp", "Or", "Gt", "Ba", "St",
                                       "Br", "Rd", "Pi", "Vo", "Wv", "Me", "Se", "Pc", "Dr"};

// Negative numbers are refused before the cast to an unsigned index, which would make a huge one
// of -1. On E_FAIL the name keeps what the caller had in it: with voiceBanks, 0 and 1 are found,
// while 2 leaves the text alone.
HRESULT nameFrom(std::span<const Text> names, int number, QString& name) {
    if (number < 0 || number >= static_cast<int>(names.size())) return E_FAIL;
    name = names[static_cast<std::size_t>(number)];
    return S_OK;
}

// Something there is always to show.
HRESULT categoryFrom(std::span<const Text> names, int number, QString& name) {
    const HRESULT result = nameFrom(names, number, name);
    // Only the text is replaced. The caller still gets E_FAIL and can tell an unknown number from
    // a category that is really called "No Assign", which comes with S_OK.
    if (result != S_OK) name = "No Assign";
    return result;
}

// Works on its own copy and changes only the texts. The keys stay, as getVoiceNameList() finds
// bank and program in them.
ZentraIMemAPI::Names trimmed(ZentraIMemAPI::Names names) {
    for (QString& name : names) name = name.trimmed();
    return names;
}

} // namespace

HRESULT ZentraIMemAPI::getMainCategoryName(int main, QString& name) {
    return categoryFrom(mainCategories, main, name);
}

HRESULT ZentraIMemAPI::getSubCategoryName(int main, int sub, QString& name) {
    // A row may only be taken for a main category that exists. Otherwise an empty span goes on, in
    // which no number is found, so main 18 ends as "No Assign" with E_FAIL and nothing behind the
    // table is read. Main 3 with sub 1 gives "Electric Clean".
    const bool exists = main >= 0 && main < static_cast<int>(std::size(subCategories));
    return categoryFrom(exists ? std::span<const Text>(subCategories[main]) : std::span<const Text>(), sub,
                        name);
}

// Unlike with the long name, an unknown number leaves the text as it was.
HRESULT ZentraIMemAPI::getMainCategoryShortName(int main, QString& name) {
    return nameFrom(mainCategoriesInShort, main, name);
}

HRESULT ZentraIMemAPI::getPresetUserName(int user, QString& name) {
    return nameFrom(voiceBanks, user, name);
}

HRESULT ZentraIMemAPI::getArpeggioCategoryName(int category, QString& name) {
    return nameFrom(arpeggioCategories, category, name);
}

HRESULT ZentraIMemAPI::getArpeggioSubCategoryName(int category, QString& name) {
    return nameFrom(arpeggioSubCategories, category, name);
}

HRESULT ZentraIMemAPI::getWaveformBankName(int user, QString& name) {
    return nameFrom(waveformBanks, user, name);
}

HRESULT ZentraIMemAPI::getWaveformCategoryShortName(int category, QString& name) {
    return nameFrom(waveformCategories, category, name);
}

// Packs a voice into one number: bank select MSB from bit 16 on, LSB from bit 8 on, the program
// below. MSB 63, LSB 8 and program 5 make 0x3F0805. An unknown bank or a program outside 0 to 127
// gives ContentNumber_Void, which getVoiceName() takes for a failure.
std::uint32_t ZentraIMemAPI::voiceNumber(int bank, int program) {
    int msb = 0;
    int lsb = 0;
    const bool exists = bankSelectFromBankIndex(bank, msb, lsb) == S_OK && program >= 0 && program < 128;
    return exists ? static_cast<std::uint32_t>(msb << 16 | lsb << 8 | program) : ContSrv::ContentNumber_Void;
}

// Packs like voiceNumber(), but takes what the part's parameters hold now and doesn't check it.
// One lock covers the three reads, so that a change by another thread can't join the bank of one
// voice to the program of another.
std::uint32_t ZentraIMemAPI::voiceOfPart(int part) {
    const MemAPILock lock(*this);
    return static_cast<std::uint32_t>(get(kMultiPartVoice::kBankSelectMsb.at(part)) << 16 |
                                      get(kMultiPartVoice::kBankSelectLsb.at(part)) << 8 |
                                      get(kMultiPartVoice::kProgramNumber.at(part)));
}

HRESULT ZentraIMemAPI::getVoiceName(int bank, int program, QString& name) {
    const MemAPILock lock(*this);
    const auto number = voiceNumber(bank, program);
    if (number == ContSrv::ContentNumber_Void || !assistant()) return E_FAIL;
    name = assistant()->voiceName(number).trimmed();
    return S_OK;
}

// A single voice has no use for mixing voices, which belong to multis.
ZentraIMemAPI::BankNames ZentraIMemAPI::getVoiceNameList() {
    const MemAPILock lock(*this);
    BankNames names;
    if (!assistant()) return names;
    const Names voices = trimmed(assistant()->voiceNameList());
    for (auto voice = voices.begin(); voice != voices.end(); ++voice) {
        int bank;
        // Undoes the packing of voiceNumber(): 0x3F0805 gives MSB 63 and LSB 8 here, and program 5
        // in the next statement. Voices whose bank select belongs to no known bank are left out.
        if (bankIndexFromBankSelect(voice.key() >> 16, voice.key() >> 8 & 0xFF, bank) != S_OK) continue;
        if (bank != mixingVoices || !m_voiceMode) names[bank][voice.key() & 0xFF] = *voice;
    }
    return names;
}

HRESULT ZentraIMemAPI::isVoiceFavorite(int bank, int program, bool& favorite) {
    const MemAPILock lock(*this);
    bool inSecondCategory;
    const bool known = assistant() && assistant()->voiceFavoriteState(voiceNumber(bank, program), favorite,
                                                                      inSecondCategory);
    return known ? S_OK : E_FAIL;
}

HRESULT ZentraIMemAPI::setVoiceFavorite(int bank, int program, bool favorite) {
    const MemAPILock lock(*this);
    // Stands outside the condition so that a suspension lasts until the method returns: if
    // takeStar() returns true, the assistant's change and markEdited() both run with MIDI output
    // suspended. Declared after the lock, it ends while the lock is still held.
    std::optional<SuspendedMidiOutput> goesLater;
    if (m_bulkSender->takeStar(bank, program)) goesLater.emplace(*this);
    if (!assistant() || !assistant()->setVoiceFavorite(voiceNumber(bank, program), favorite)) return E_FAIL;
    return markEdited();
}

HRESULT ZentraIMemAPI::clearVoiceFavorites() {
    // Comes before the lock, so that it also covers the time spent waiting for that.
    const WaitCursor cursor;
    const MemAPILock lock(*this);
    if (!assistant() || !assistant()->clearVoiceFavorites(!isMidiOutputSuspended())) return E_FAIL;
    return markEdited();
}

HRESULT ZentraIMemAPI::getArpeggioName(int number, QString& name) {
    const MemAPILock lock(*this);
    if (!assistant()) return E_FAIL;
    name = assistant()->arpeggioName(number).trimmed();
    return S_OK;
}

ZentraIMemAPI::Names ZentraIMemAPI::getArpeggioNameList() {
    const MemAPILock lock(*this);
    // Without an assistant the list is empty, and the caller can't tell this from a list that has
    // no names. The lists of multis and templates behave alike.
    return assistant() ? trimmed(assistant()->arpeggioNameList()) : Names();
}

HRESULT ZentraIMemAPI::getWaveformName(int user, int number, QString& name) {
    const MemAPILock lock(*this);
    // Other numbers have to be refused before user becomes a bool, where 2 would pass for the
    // user's bank.
    if (user < 0 || user > 1 || !assistant()) return E_FAIL;
    name = assistant()->waveformName(user != 0, number).trimmed();
    return S_OK;
}

// The instrument has no waveforms of the user.
ZentraIMemAPI::BankNames ZentraIMemAPI::getWaveformNameList() {
    const MemAPILock lock(*this);
    // Key 0 is "Preset" in waveformBanks, and the value of user with which getWaveformName() reads
    // the same bank.
    return assistant() ? BankNames{{0, trimmed(assistant()->waveformNameList())}} : BankNames();
}

ZentraIMemAPI::Names ZentraIMemAPI::getMultiNameList() {
    const MemAPILock lock(*this);
    return assistant() ? trimmed(assistant()->multiNameList()) : Names();
}

ZentraIMemAPI::Names ZentraIMemAPI::getTemplateNameList() {
    const MemAPILock lock(*this);
    return assistant() ? trimmed(assistant()->templateNameList()) : Names();
}
