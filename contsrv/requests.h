#pragma once

#include <cstdint>

// The numbered events between the content server, "Port_ContentsService", and its clients. The comments give
// the items of each payload in their order, 32-bit values unless they say otherwise. A reply begins with a
// result code.
namespace ContSrv {

// The clients that the server tells what a load brought.
inline constexpr const char* cmsName = "Port_CmsWork"; // the instrument's
inline constexpr const char* mmsName = "Port_MmsWork"; // the sequencer's

// From a client to the server.
// clang-format off
inline constexpr std::uint32_t Request_GetStorageDeviceCapacity   = 8;   // text device; reply: total, used size
inline constexpr std::uint32_t Request_CancelLoad                 = 23;  // project id
inline constexpr std::uint32_t Request_CancelSave                 = 31;  // project id
inline constexpr std::uint32_t Request_CopyContent                = 40;  // type, source number, destination number
inline constexpr std::uint32_t Request_RenameContent              = 41;  // type, number, text name, u8 rewrite
inline constexpr std::uint32_t Request_RemoveContent              = 42;  // type, number
inline constexpr std::uint32_t Request_MoveContentToUndo          = 43;  // type, number
inline constexpr std::uint32_t Request_ExecuteUndoContent         = 44;  // type, number
inline constexpr std::uint32_t Request_DestroyUndoContent         = 45;  // type; no reply
inline constexpr std::uint32_t Request_OverwriteConfig            = 46;  // type, u8 announce; no reply
inline constexpr std::uint32_t Request_OverwriteFavoriteFile      = 47;  // no reply
inline constexpr std::uint32_t Request_KeybankList                = 48;  // waveform number; reply: see _KeybankListElement
inline constexpr std::uint32_t Request_ContentsSize               = 49;  // type; reply: used, budget in kilobytes
inline constexpr std::uint32_t Request_ReflectNetworkSetup        = 50;  // u8 flag; answered by an event
inline constexpr std::uint32_t Request_FinishSmfSave              = 51;  // port index, project id, result; no reply
inline constexpr std::uint32_t Request_FinishSmfLoad              = 52;  // port index, project id, result; no reply
inline constexpr std::uint32_t Request_SetLastSampleVoice         = 53;  // number; no reply
inline constexpr std::uint32_t Request_LastSampleVoice            = 54;  // reply: the number alone
inline constexpr std::uint32_t Request_LoadSaveFlag               = 55;  // reply: u8 1 during a load or save, alone
inline constexpr std::uint32_t Request_SetCurrentMultiNumber      = 56;  // type, number
inline constexpr std::uint32_t Request_GetSequencerVoiceSum       = 57;  // reply: sample voices, mixing voices
inline constexpr std::uint32_t Request_RemoveContents             = 58;  // type, u8 clear favourites, numbers, 0xFFFFFFFF
inline constexpr std::uint32_t Request_CheckCopyVoiceInMultiStore = 100; // answered by an event

// From the server to one client, or to all.
inline constexpr std::uint32_t EvtTyp_ProgressLoad                = 60;  // project id, progress, content number, result
inline constexpr std::uint32_t EvtTyp_ProgressSave                = 61;  // project id, progress, result
inline constexpr std::uint32_t EvtTyp_FinishNetworkSetup          = 67;  // result
inline constexpr std::uint32_t EvtTyp_LoadSongFromSmf             = 80;  // port index, project id, text path, a, b
inline constexpr std::uint32_t EvtTyp_LoadPatternFromSmf          = 81;  // likewise
inline constexpr std::uint32_t EvtTyp_SaveSongToSmf               = 82;  // likewise
inline constexpr std::uint32_t EvtTyp_SavePatternToSmf            = 83;  // likewise
inline constexpr std::uint32_t EvtTyp_OverwrittenConfiguration    = 84;  // type
inline constexpr std::uint32_t EvtTyp_PostLoadSystem              = 85;  // load system type
inline constexpr std::uint32_t EvtTyp_PostLoadSongChain           = 86;
inline constexpr std::uint32_t EvtTyp_PostLoadSeqChain            = 87;
inline constexpr std::uint32_t EvtTyp_PostLoadSongPattern         = 88;  // load system type
inline constexpr std::uint32_t EvtTyp_PostLoadWaveform            = 89;
inline constexpr std::uint32_t EvtTyp_PostLoadArpeggio            = 90;
inline constexpr std::uint32_t EvtTyp_PostCopyVoiceInMultiStore   = 100;
// clang-format on

// What a load brought: the factory's contents, or those that the user selected.
enum _LoadSystemType : std::uint32_t {
    LoadSystemType_Factory = 0,
    LoadSystemType_Selected = 1,
};

// A running load or save goes from 0 to 1000. Each of these ends it.
inline constexpr std::uint32_t ProgressValue_End = 1000;
inline constexpr std::uint32_t ProgressValue_CancelEnd = 0xFFFFFFFF;
inline constexpr std::uint32_t ProgressValue_ErrorEnd = 0xFFFFFFFE;

} // namespace ContSrv
