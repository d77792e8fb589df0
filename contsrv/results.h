#pragma once

#include "syssrv/evtsrv/results.h"
#include "syssrv/utilsrv/results.h"

#include <cstdint>

// Result codes of the content server. The general ones are those of the event ports, so that a result travels
// as the result of an event. An operation succeeded exactly when it answers ContRes_Success.
namespace ContSrv {

inline constexpr std::uint32_t ContRes_Void = EvtSrv::EvtRes_Void;
inline constexpr std::uint32_t ContRes_Success = EvtSrv::EvtRes_Success;
inline constexpr std::uint32_t ContRes_UnknownError = EvtSrv::EvtRes_UnknownError;
inline constexpr std::uint32_t ContRes_CanNotConnect = EvtSrv::EvtRes_CanNotConnect;
inline constexpr std::uint32_t ContRes_TimeOut = EvtSrv::EvtRes_TimeOut;
inline constexpr std::uint32_t ContRes_DoNothing = EvtSrv::EvtRes_DoNothing;

inline constexpr std::uint32_t ContSrv_ErrCategory = UtilSrv::UtilRes_ErrCategory + 1;

inline constexpr std::uint32_t ContRes_EmptyContent = EvtSrv::failureCode(ContSrv_ErrCategory, 0);
inline constexpr std::uint32_t ContRes_SequencerMemoryFull = EvtSrv::failureCode(ContSrv_ErrCategory, 1);
inline constexpr std::uint32_t ContRes_ArpeggioMemoryFull = EvtSrv::failureCode(ContSrv_ErrCategory, 2);
inline constexpr std::uint32_t ContRes_WaveMemoryFull = EvtSrv::failureCode(ContSrv_ErrCategory, 3);
inline constexpr std::uint32_t ContRes_KeybankFull = EvtSrv::failureCode(ContSrv_ErrCategory, 4);
inline constexpr std::uint32_t ContRes_WaveformFull = EvtSrv::failureCode(ContSrv_ErrCategory, 5);
inline constexpr std::uint32_t ContRes_MixingVoiceFull = EvtSrv::failureCode(ContSrv_ErrCategory, 6);
inline constexpr std::uint32_t ContRes_SampleVoiceFull = EvtSrv::failureCode(ContSrv_ErrCategory, 7);
inline constexpr std::uint32_t ContRes_BadFileFormat = EvtSrv::failureCode(ContSrv_ErrCategory, 8);
inline constexpr std::uint32_t ContRes_WmdReadError = EvtSrv::failureCode(ContSrv_ErrCategory, 9);
inline constexpr std::uint32_t ContRes_WmdWriteError = EvtSrv::failureCode(ContSrv_ErrCategory, 10);
inline constexpr std::uint32_t ContRes_CloseError = EvtSrv::failureCode(ContSrv_ErrCategory, 11);
inline constexpr std::uint32_t ContRes_ModelError = EvtSrv::failureCode(ContSrv_ErrCategory, 12);
inline constexpr std::uint32_t ContRes_NoEmptyNumber = EvtSrv::failureCode(ContSrv_ErrCategory, 13);
inline constexpr std::uint32_t ContRes_OpenError = EvtSrv::failureCode(ContSrv_ErrCategory, 14);
inline constexpr std::uint32_t ContRes_ReadError = EvtSrv::failureCode(ContSrv_ErrCategory, 15);
inline constexpr std::uint32_t ContRes_SeekError = EvtSrv::failureCode(ContSrv_ErrCategory, 16);
inline constexpr std::uint32_t ContRes_WriteError = EvtSrv::failureCode(ContSrv_ErrCategory, 17);
inline constexpr std::uint32_t ContRes_RemoveError = EvtSrv::failureCode(ContSrv_ErrCategory, 18);
inline constexpr std::uint32_t ContRes_RenameError = EvtSrv::failureCode(ContSrv_ErrCategory, 19);
inline constexpr std::uint32_t ContRes_MountError = EvtSrv::failureCode(ContSrv_ErrCategory, 20);
inline constexpr std::uint32_t ContRes_SymlinkError = EvtSrv::failureCode(ContSrv_ErrCategory, 21);
inline constexpr std::uint32_t ContRes_MakeDirError = EvtSrv::failureCode(ContSrv_ErrCategory, 22);
inline constexpr std::uint32_t ContRes_ChmodError = EvtSrv::failureCode(ContSrv_ErrCategory, 23);
inline constexpr std::uint32_t ContRes_StatError = EvtSrv::failureCode(ContSrv_ErrCategory, 24);
inline constexpr std::uint32_t ContRes_BadDisk = EvtSrv::failureCode(ContSrv_ErrCategory, 25);
inline constexpr std::uint32_t ContRes_DiskFull = EvtSrv::failureCode(ContSrv_ErrCategory, 26);
inline constexpr std::uint32_t ContRes_DiskWriteProtected = EvtSrv::failureCode(ContSrv_ErrCategory, 27);
inline constexpr std::uint32_t ContRes_FileNotFound = EvtSrv::failureCode(ContSrv_ErrCategory, 28);
inline constexpr std::uint32_t ContRes_NotDirectory = EvtSrv::failureCode(ContSrv_ErrCategory, 29);
inline constexpr std::uint32_t ContRes_IllegalFileName = EvtSrv::failureCode(ContSrv_ErrCategory, 30);
inline constexpr std::uint32_t ContRes_NotEmptyDirectory = EvtSrv::failureCode(ContSrv_ErrCategory, 31);
inline constexpr std::uint32_t ContRes_PermissionDenied = EvtSrv::failureCode(ContSrv_ErrCategory, 32);
inline constexpr std::uint32_t ContRes_FileNameTooLong = EvtSrv::failureCode(ContSrv_ErrCategory, 33);
inline constexpr std::uint32_t ContRes_InvalidParameter = EvtSrv::failureCode(ContSrv_ErrCategory, 34);
inline constexpr std::uint32_t ContRes_NoDimmInstalled = EvtSrv::failureCode(ContSrv_ErrCategory, 35);
inline constexpr std::uint32_t ContRes_LoginFailure = EvtSrv::failureCode(ContSrv_ErrCategory, 36);
inline constexpr std::uint32_t ContRes_WaveImageTooLong = EvtSrv::failureCode(ContSrv_ErrCategory, 37);
inline constexpr std::uint32_t ContRes_UseUserVoice = EvtSrv::failureCode(ContSrv_ErrCategory, 38);
inline constexpr std::uint32_t ContRes_FileAlreadyExist = EvtSrv::failureCode(ContSrv_ErrCategory, 41);

} // namespace ContSrv
