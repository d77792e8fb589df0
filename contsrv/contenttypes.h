#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace ContSrv {

// What a content is. A content is addressed by its type and its number. Stored files hold these values.
enum _ContType : std::uint32_t {
    ContType_Void = 0,
    ContType_Multi = 1,
    ContType_Master = 2,
    ContType_Performance = 3,
    ContType_Voice = 4,
    ContType_Waveform = 5,
    ContType_Arpeggio = 6,
    ContType_Pattern = 7,
    ContType_Song = 8,
    ContType_Remote = 9,
    ContType_PresetWaveform = 10,
    ContType_PresetArpeggio = 11,
    ContType_PresetSong = 12,
    ContType_PresetPattern = 13,
    ContType_System = 14,
    ContType_Favorite = 15,
    ContType_SongChain = 16,
    ContType_SeqChain = 17,
    ContType_PatternChain = 18,
    ContType_PatternMixing = 19,
    ContType_SongMixing = 20,
    ContType_WaveImage = 21,
    ContType_PresetSongMixing = 22,
    ContType_PresetTemplate = 23,
    ContType_InitTemplate = 24,
    // These exist in project files only.
    ContType_MultiModel = 25,
    ContType_ArpeggioModel = 26,
    ContType_VoiceModel = 27,
    ContType_SystemModel = 28,
    ContType_EditorData = 29,
    ContType_MicroTuningModel = 30,
    ContType_VoiceModeMultiModel = 31,
    ContType_VoiceModeArpeggioModel = 32,
    ContType_VoiceModeVoiceModel = 33,
    ContType_MasterEqModel = 34,
    ContType_MasterEffectModel = 35,
    ContType_AdInsertionModel = 36,
    ContType_AudioInputModel = 37,
    ContType_BypassModel = 38,
    ContType_AssignableModel = 39,
    ContType_FavoriteData = 40,
    ContType_AdditionalCommonModel = 41,
    ContType_AdditionalPartsModel = 42,
};

// The catalogue keeps whatever state it is given; the instrument knows more than these two.
enum _ContFavoriteFlag : std::uint32_t {
    ContFavoriteFlag_Off = 0,
    ContFavoriteFlag_On = 1,
};

inline constexpr std::uint32_t ContentNumber_Void = 0xFFFFFFFF; // no content; an empty slot
inline constexpr std::uint32_t ContentNumber_All = 0xFFFFFFFE;
inline constexpr std::uint32_t ContentNumber_Unused = 0xFFFFFFFD; // for a new content: the first free one
inline constexpr std::uint32_t ContentNumber_Bank1 = 0xFFFFFFFC;
inline constexpr std::uint32_t ContentNumber_Bank2 = 0xFFFFFFFB;
inline constexpr std::uint32_t ContentNumber_Bank3 = 0xFFFFFFFA;
inline constexpr std::uint32_t ContentNumber_Bank4 = 0xFFFFFFF9;
inline constexpr std::uint32_t ContentNumber_BankDrum = 0xFFFFFFF8;
inline constexpr std::uint32_t ContentNumber_Temporary = 0x00FFFFFF; // a type's scratch file
inline constexpr std::uint32_t ContentNumber_DummyWaveform = 0;      // always there, never the user's

constexpr bool isBankNumber(std::uint32_t number) {
    return number >= ContentNumber_Bank4 && number <= ContentNumber_Bank1;
}
constexpr bool isSingleContentNumber(std::uint32_t number) {
    return number != ContentNumber_All && number != ContentNumber_BankDrum && !isBankNumber(number);
}
// A whole bank goes into a whole bank, and everything replaces everything.
constexpr bool canLoadInto(std::uint32_t source, std::uint32_t destination) {
    if (source == ContentNumber_BankDrum || source == ContentNumber_All) return destination == source;
    return !isBankNumber(source) || isBankNumber(destination);
}

inline constexpr const char* DataFileName_System = "system.sys";
inline constexpr const char* DataFileName_Favorite = "favorite.fvt";
inline constexpr const char* DataFileName_SongChain = "songchain.sch";
inline constexpr const char* DataFileName_SeqChain = "seqchain.sqc";

// What tells the kind of a project or sample file.
inline constexpr const char* ProjectExtension_All = ".K2A";
inline constexpr const char* ProjectExtension_Voice = ".K2V";
inline constexpr const char* ProjectExtension_SeqChain = ".K2C";
inline constexpr const char* ProjectExtension_VoiceEditor = ".K2E";
inline constexpr const char* ProjectExtension_Wave = ".wav";
inline constexpr const char* ProjectExtension_Aiff = ".aif";
inline constexpr const char* ProjectExtension_Smf = ".mid";
inline constexpr const char* ProjectExtension_DraykAll = ".R7A";
inline constexpr const char* ProjectExtension_DraykVoice = ".R7V";
inline constexpr const char* ProjectExtension_DraykSeqChain = ".R7C";
inline constexpr const char* ProjectExtension_DraykVoiceEditor = ".R7E";
inline constexpr const char* ProjectExtension_BrevandiRackVoiceEditor = ".K1E";
inline constexpr const char* ProjectExtension_BrevandiAll = ".K0A";
inline constexpr const char* ProjectExtension_BrevandiVoice = ".K0V";
inline constexpr const char* ProjectExtension_BrevandiWaveform = ".K0W";
inline constexpr const char* ProjectExtension_BrevandiArpeggio = ".K0G";
inline constexpr const char* ProjectExtension_BrevandiPattern = ".K0P";
inline constexpr const char* ProjectExtension_BrevandiSong = ".K0S";
inline constexpr const char* ProjectExtension_BrevandiVoiceEditor = ".K0E";
inline constexpr const char* ProjectExtension_LorvanTovrenAll = ".N7A";
inline constexpr const char* ProjectExtension_CalvenneAll = ".L7A";
inline constexpr const char* ProjectExtension_CalvenneVoice = ".L7V";
inline constexpr const char* ProjectExtension_CalvenneWaveform = ".L7W";
inline constexpr const char* ProjectExtension_CalvenneArpeggio = ".L7G";
inline constexpr const char* ProjectExtension_CalvennePattern = ".L7P";
inline constexpr const char* ProjectExtension_CalvenneSong = ".L7S";
inline constexpr const char* ProjectExtension_CalvenneVoiceEditor = ".L7E";

// What the catalogue knows of one content.
struct _ContentInfo {
    std::uint32_t contentNumber = ContentNumber_Void;
    std::string contentName; // with the category in front, such as "272:Init Voice"
    std::string fileName;    // without directory
    std::uint8_t favoriteFlag = 0;
    std::vector<std::string> relatedFiles; // names of the files that the content refers to
};

} // namespace ContSrv
