// What the catalogue tells of contents, and the user's favourites.

#include "cma/tables/bankselect.h"
#include "cma/tables/elements.h"
#include "console/userswork.h"
#include "console/zentraassistant.h"
#include "console/zentrabackend.h"
#include "console/zentraimemapi.h"
#include "contsrv/voicenumbers.h"
#include "contsrv/work.h"

namespace {

using namespace ContSrv;

// These values are not bits to be combined: 1 means both categories, 2 the first and 3 the second.
// Test them with ==, since 3 & 2 would take the second category for the first.
constexpr auto InBothCategories = static_cast<_ContFavoriteFlag>(1);
constexpr auto InFirstCategory = static_cast<_ContFavoriteFlag>(2);
constexpr auto InSecondCategory = static_cast<_ContFavoriteFlag>(3);

// The length is given, so the text doesn't depend on a closing zero. An empty name gives an empty
// QString, which is not a null one.
QString textOf(const std::string& name) {
    return QString::fromLatin1(name.data(), static_cast<qsizetype>(name.size()));
}

// Empty contents have a name too, but there are numbers that name none.
QString nameOf(Work& work, _ContType type, std::uint32_t number) {
    // Other results give a null QString, by which voiceNameList() tells a number that names
    // nothing from one with an empty name.
    std::string name;
    const auto result = work.getContentName(type, number, name);
    return result == ContRes_Success || result == ContRes_EmptyContent ? textOf(name) : QString();
}

// A preset is whatever lies outside the ranges of the user's voices and the mixing voices.
bool isPreset(const _ContentInfo& voice) {
    const auto number = voice.contentNumber;
    return !NormalVoices.contains(number) && !DrumVoices.contains(number) &&
           !MixingVoiceAliases.contains(number);
}

} // namespace

QString ZentraAssistant::voiceName(std::uint32_t number) const {
    return nameOf(*work(), ContType_Voice, number);
}

QString ZentraAssistant::arpeggioName(int number) const {
    // Both kinds share one row of numbers, with the user's behind the presets. The catalogue
    // counts the user's from 0, so firstUserArpeggio + 3 asks for user arpeggio 3.
    const bool isUser = number >= ZentraIMemAPI::firstUserArpeggio;
    return nameOf(*work(), isUser ? ContType_Arpeggio : ContType_PresetArpeggio,
                  static_cast<std::uint32_t>(isUser ? number - ZentraIMemAPI::firstUserArpeggio : number));
}

QString ZentraAssistant::waveformName(bool user, int number) const {
    // User waveforms get a null name without a look into the catalogue.
    return user ? QString() : nameOf(*work(), ContType_PresetWaveform, static_cast<std::uint32_t>(number));
}

void ZentraAssistant::setUserArpeggioName(int number, const QString& name, bool last) {
    work()->setContentName(ContType_Arpeggio, static_cast<std::uint32_t>(number), name.toLatin1(), last);
}

void ZentraAssistant::setMultiName(int number, const QString& name, bool last) {
    work()->setContentName(ContType_Multi, static_cast<std::uint32_t>(number), name.toLatin1(), last);
}

ZentraAssistant::Names ZentraAssistant::voiceNameList() const {
    Names names;
    for (std::size_t bank = 0; bank < std::size(CMA::voiceBankSelTable); ++bank) {
        // The two bank tables go by the same index, so their rows must stay in the same order.
        const auto [msb, lsb] = CMA::voiceBankSelTable[bank];
        // A voice number holds the bank's MSB, its LSB and the program in a byte each. MSB 63, LSB
        // 8 and program 5 give 0x3F0805.
        const std::uint32_t first = std::uint32_t{msb} << 16 | std::uint32_t{lsb} << 8;
        for (std::uint32_t program = 0; program < CMA::voiceProgramNumberSum[bank]; ++program)
            if (const QString name = voiceName(first | program); !name.isNull())
                names[static_cast<int>(first | program)] = name;
    }
    return names;
}

// By their places in the list.
ZentraAssistant::Names ZentraAssistant::contentNames(std::uint32_t type, int first) const {
    // The keys count up from first in the order of the list and take no notice of the content
    // numbers. With first = 1, the third content gets key 3.
    std::vector<_ContentInfo> contents;
    work()->getContentInfoList(static_cast<_ContType>(type), contents);
    Names names;
    for (const auto& content : contents) names[first++] = textOf(content.contentName);
    return names;
}

ZentraAssistant::Names ZentraAssistant::arpeggioNameList() const {
    // Presets are keyed from 1. Their last key has to stay below firstUserArpeggio, or the user's
    // names would replace presets under the same keys.
    Names names = contentNames(ContType_PresetArpeggio, 1);
    names.insert(contentNames(ContType_Arpeggio, ZentraIMemAPI::firstUserArpeggio));
    return names;
}

// The first waveform stands for none.
ZentraAssistant::Names ZentraAssistant::waveformNameList() const {
    Names names = contentNames(ContType_PresetWaveform, 0);
    names.remove(0);
    return names;
}

// There may be gaps between the multis that the user has stored.
ZentraAssistant::Names ZentraAssistant::multiNameList() const {
    std::vector<_ContentInfo> multis;
    work()->getContentInfoList(ContType_Multi, multis);
    Names names;
    // Keyed by the content number, not by the place as in contentNames(), so a gap leaves the
    // later multis under their own numbers.
    for (const auto& multi : multis) names[static_cast<int>(multi.contentNumber)] = textOf(multi.contentName);
    return names;
}

bool ZentraAssistant::removeMultis() {
    std::vector<std::uint32_t> numbers;
    for (const int number : multiNameList().keys()) numbers.push_back(static_cast<std::uint32_t>(number));
    const auto result = work()->removeContents(ContType_Multi, numbers, false);
    // ContRes_DoNothing counts as success as well.
    return result == ContRes_Success || result == ContRes_DoNothing;
}

bool ZentraAssistant::removeVoices() {
    // One call with ContentNumber_All stands for all voices, so no list of numbers is gathered as
    // for the multis.
    const auto result = work()->removeContent(ContType_Voice, ContentNumber_All);
    return result == ContRes_Success || result == ContRes_DoNothing;
}

ZentraAssistant::Names ZentraAssistant::templateNameList() const {
    return contentNames(ContType_InitTemplate, 0);
}

bool ZentraAssistant::voiceFavoriteState(std::uint32_t number, bool& first, bool& second) const {
    _ContentInfo voice;
    // On failure, first and second keep what the caller had in them, so look at the result before
    // using them.
    if (work()->getContentInformation(ContType_Voice, number, voice) != ContRes_Success) return false;
    first = voice.favoriteFlag == InBothCategories || voice.favoriteFlag == InFirstCategory;
    second = voice.favoriteFlag == InBothCategories || voice.favoriteFlag == InSecondCategory;
    return true;
}

// The instrument hears of it when the last of the four values is written.
void ZentraAssistant::announceFavorite(std::uint32_t number, bool favorite) {
    using namespace CMA::ADD::FavoriteParam8;
    // The voice number has to be complete before the flag is written. Number 0x3F0805 is split
    // into 63, 8 and 5.
    auto& block = instrument()->getAdditionalModel()->favorite.param8;
    block.write(BankSelectMsb, static_cast<std::uint8_t>(number >> 16));
    block.write(BankSelectLsb, static_cast<std::uint8_t>(number >> 8));
    block.write(ProgramNumber, static_cast<std::uint8_t>(number));
    block.writeAnyway(FavoriteFlag, favorite);
}

bool ZentraAssistant::setVoiceFavorite(std::uint32_t number, bool favorite) {
    // Favourites set here go into the first category; the second is not used.
    const auto flag = favorite ? InFirstCategory : ContFavoriteFlag_Off;
    // The catalogue comes first. If it refuses, neither the instrument nor the record of the
    // user's work hears of the change.
    if (work()->setContentFavoriteFlag(ContType_Voice, number, flag, true) != ContRes_Success) return false;
    announceFavorite(number, favorite);
    usersWork().favoriteChanged(number);
    return true;
}

// Presets and the user's voices have a file each for their favourites, which is saved when all are cleared.
bool ZentraAssistant::clearVoiceFavorites(bool announce) {
    std::vector<_ContentInfo> voices;
    work()->getContentInfoList(ContType_Voice, voices);
    // The last number seen of each kind: the user's at index 0, presets at index 1.
    // ContentNumber_Void means that there was none.
    std::uint32_t last[] = {ContentNumber_Void, ContentNumber_Void};
    for (const auto& voice : voices) {
        // Void entries name no voice, and their number would also be mistaken for the empty mark
        // in last.
        if (voice.contentNumber == ContentNumber_Void) continue;
        work()->clearContentFavoriteFlag(ContType_Voice, voice.contentNumber, false);
        if (announce) announceFavorite(voice.contentNumber, false);
        last[isPreset(voice)] = voice.contentNumber;
        usersWork().favoriteChanged(voice.contentNumber);
    }
    // The loop above clears with false, which leaves the saving out. Clearing the last voice of
    // each kind once more with true saves each file once, not once per voice.
    for (const auto number : last)
        if (number != ContentNumber_Void) work()->clearContentFavoriteFlag(ContType_Voice, number, true);
    return true;
}

QByteArray ZentraAssistant::readFavoriteFile() const {
    return readWholeFile(m_backEnd->userRoot + "/contents/current/" + DataFileName_Favorite);
}

void ZentraAssistant::writeFavoriteFile(const QByteArray& favorites) {
    const std::string path = m_backEnd->userRoot + "/contents/current/" + DataFileName_Favorite;
    // No bytes means that there is no favourites file, so it is removed rather than left empty.
    // This matches what readFavoriteFile() hands out for later restoring.
    if (favorites.isEmpty())
        File::remove(path);
    else
        File::setFile(path, favorites.data(), static_cast<std::uint32_t>(favorites.size()));
    // The file has changed beneath the running server, so the configuration is loaded again, after
    // a removal too.
    reloadAllConfiguration();
}

void ZentraAssistant::reloadAllConfiguration() {
    server()->reloadAllConfiguration();
}
