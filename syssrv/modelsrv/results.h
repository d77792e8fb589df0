#pragma once

#include "syssrv/evtsrv/results.h"

namespace ModelSrv {

inline constexpr std::uint32_t ModelRes_ErrCategory = EvtSrv::EvtRes_ErrCategory + 1;

inline constexpr std::uint32_t ModelRes_Void = EvtSrv::EvtRes_Void;
inline constexpr std::uint32_t ModelRes_Success = EvtSrv::EvtRes_Success;
inline constexpr std::uint32_t ModelRes_UnknownError = EvtSrv::EvtRes_UnknownError;
inline constexpr std::uint32_t ModelRes_DoNothing = EvtSrv::EvtRes_DoNothing;
inline constexpr std::uint32_t ModelRes_StructureFailed = EvtSrv::failureCode(ModelRes_ErrCategory, 0);
inline constexpr std::uint32_t ModelRes_NoId = EvtSrv::failureCode(ModelRes_ErrCategory, 1);
inline constexpr std::uint32_t ModelRes_OutOfRange = EvtSrv::failureCode(ModelRes_ErrCategory, 2);
inline constexpr std::uint32_t ModelRes_IsNotServer = EvtSrv::failureCode(ModelRes_ErrCategory, 10);

} // namespace ModelSrv
