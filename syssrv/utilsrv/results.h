#pragma once

#include "syssrv/evtsrv/results.h"

namespace UtilSrv {

inline constexpr std::uint32_t UtilRes_ErrCategory = EvtSrv::EvtRes_ErrCategory + 4;

inline constexpr std::uint32_t UtilRes_Void = EvtSrv::EvtRes_Void;
inline constexpr std::uint32_t UtilRes_Success = EvtSrv::EvtRes_Success;
inline constexpr std::uint32_t UtilRes_UnknownError = EvtSrv::EvtRes_UnknownError;
inline constexpr std::uint32_t UtilRes_ExecuteError = EvtSrv::failureCode(UtilRes_ErrCategory, 0);
inline constexpr std::uint32_t UtilRes_UnexecuteError = EvtSrv::failureCode(UtilRes_ErrCategory, 1);
inline constexpr std::uint32_t UtilRes_NoCommand = EvtSrv::failureCode(UtilRes_ErrCategory, 2);

} // namespace UtilSrv
