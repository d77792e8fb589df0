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
inline constexpr std::uint32_t Request_HostList                   = 0;   // answered by an event
inline constexpr std::uint32_t Request_SharedDirectoryList        = 1;   // texts host, user, password; answered by an event
inline constexpr std::uint32_t Request_MountSharedDirectory       = 2;   // texts host, share, user, password; answered by an event
inline constexpr std::uint32_t Request_RemountSharedDirectory     = 3;   // text name of its directory
inline constexpr std::uint32_t Request_RemountAllSharedDirectory  = 4;
inline constexpr std::uint32_t Request_UnmountSharedDirectory     = 5;   // texts host, share; answered by an event
inline constexpr std::uint32_t Request_UnmountAllSharedDirectory  = 6;
inline constexpr std::uint32_t Request_StorageDeviceList          = 7;   // reply: texts up to an empty one, alone
inline constexpr std::uint32_t Request_GetStorageDeviceCapacity   = 8;   // text device; reply: total, used size
inline constexpr std::uint32_t Request_FormatStorageDevice        = 9;   // texts nothing, label, device; an event tells the end
inline constexpr std::uint32_t Request_CheckDirectory             = 10;  // text path
inline constexpr std::uint32_t Request_FileList                   = 11;  // text directory; reply: see _FileListElement
inline constexpr std::uint32_t Request_MakeDirectory              = 12;  // text path, nothing
inline constexpr std::uint32_t Request_RemoveDirectory            = 13;  // text path; answered by an event
inline constexpr std::uint32_t Request_RenameDirectory            = 14;  // texts old, new path
inline constexpr std::uint32_t Request_RemoveProject              = 15;  // as 13
inline constexpr std::uint32_t Request_RenameProject              = 16;  // as 14
inline constexpr std::uint32_t Request_CopyProject                = 17;  // texts old, new path; without reply, an event tells the end
inline constexpr std::uint32_t Request_OpenProject                = 20;  // text path; reply: project id
inline constexpr std::uint32_t Request_ContentsList               = 21;  // project id, type; reply: see _ContentListElement
inline constexpr std::uint32_t Request_LoadContent                = 22;  // project id, load type, source, destination number
inline constexpr std::uint32_t Request_CancelLoad                 = 23;  // project id
inline constexpr std::uint32_t Request_CloseProject               = 24;  // project id
inline constexpr std::uint32_t Request_LoadGenericFormat          = 25;  // text path, load type, a, b, c; reply: project id
inline constexpr std::uint32_t Request_LoadFactoryData            = 26;  // load type; reply: project id
inline constexpr std::uint32_t Request_LoadDemoData               = 27;  // as 26
inline constexpr std::uint32_t Request_SaveContent                = 30;  // text path, save type; reply: project id
inline constexpr std::uint32_t Request_CancelSave                 = 31;  // project id
inline constexpr std::uint32_t Request_SaveGenericFormat          = 32;  // text path, save type, a, b; reply: project id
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
inline constexpr std::uint32_t Request_ChangeStorageDevice        = 62;  // texts action, device, mount point, file system, label
inline constexpr std::uint32_t Request_CheckCopyVoiceInMultiStore = 100; // answered by an event

// From the server to one client, or to all.
inline constexpr std::uint32_t EvtTyp_ProgressLoad                = 60;  // project id, progress, content number, result
inline constexpr std::uint32_t EvtTyp_ProgressSave                = 61;  // project id, progress, result
inline constexpr std::uint32_t EvtTyp_ChangedStorageDevice        = 62;
inline constexpr std::uint32_t EvtTyp_HostList                    = 63;  // texts up to an empty one, result
inline constexpr std::uint32_t EvtTyp_SharedDirectoryList         = 64;  // likewise
inline constexpr std::uint32_t EvtTyp_FinishStorageDeviceFormat   = 65;  // result
inline constexpr std::uint32_t EvtTyp_FinishRemoveDirectory       = 66;  // result
inline constexpr std::uint32_t EvtTyp_FinishNetworkSetup          = 67;  // result
inline constexpr std::uint32_t EvtTyp_FinishMountSharedDirectory  = 68;  // result
inline constexpr std::uint32_t EvtTyp_FinishUnmountSharedDirectory = 69; // result
inline constexpr std::uint32_t EvtTyp_FinishCopyProject           = 70;  // result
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

// What a load takes out of a project or sample file.
enum _LoadType : std::uint32_t {
    LoadType_Multi = 1,
    LoadType_Performance = 3,
    LoadType_Voice = 4,
    LoadType_Waveform = 5,
    LoadType_Arpeggio = 6,
    LoadType_Pattern = 7, // from a project or a standard MIDI file
    LoadType_Song = 8,    // likewise
    LoadType_All = 9,
    LoadType_AllWithoutSystem = 10,
    LoadType_NormalVoice = 11, // as LoadType_Voice
    LoadType_Wave = 12,        // from a sample file
    LoadType_Aiff = 13,        // likewise
    LoadType_SampleVoice = 14,
    LoadType_SongsAndPatterns = 15,
    LoadType_SongOfAnySize = 16, // as LoadType_Song and -Pattern, whatever room there is
    LoadType_PatternOfAnySize = 17,
    LoadType_SeqChain = 18,
    LoadType_Remote = 19,
};

// What a save puts into a project or sample file.
enum _SaveType : std::uint32_t {
    SaveType_Void = 0,
    SaveType_All = 1,
    SaveType_Voice = 2, // with the waveforms that they use
    SaveType_Arpeggio = 3,
    SaveType_Pattern = 4, // with their voices
    SaveType_Song = 5,    // likewise
    SaveType_Waveform = 6,
    SaveType_SongSmf = 7,
    SaveType_PatternSmf = 8,
    SaveType_Wave = 9,
    SaveType_Aiff = 10,
    SaveType_SeqChain = 11,
};

// What a load brought: the factory's contents, or those that the user selected.
enum _LoadSystemType : std::uint32_t {
    LoadSystemType_Factory = 0,
    LoadSystemType_Selected = 1,
};

// A running load or save goes from 0 to 1000. Each of these ends it.
inline constexpr std::uint32_t ProgressValue_End = 1000;
inline constexpr std::uint32_t ProgressValue_CancelEnd = 0xFFFFFFFF;
inline constexpr std::uint32_t ProgressValue_ErrorEnd = 0xFFFFFFFE;

inline constexpr std::uint32_t ProjectId_Void = 0xFFFFFFFF; // no load or save

} // namespace ContSrv
