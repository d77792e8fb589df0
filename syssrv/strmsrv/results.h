/*
 * Gives the stream layer its result codes: the general ones equal those of the event layer, so a
 * result from an event port can be passed on untranslated, and the last two are failures of its
 * own in a separate category.
 */
#pragma once

#include "syssrv/evtsrv/results.h"

namespace StrmSrv {

inline constexpr std::uint32_t StrmRes_ErrCategory = EvtSrv::EvtRes_ErrCategory + 3;

inline constexpr std::uint32_t StrmRes_Void = EvtSrv::EvtRes_Void;
inline constexpr std::uint32_t StrmRes_Success = EvtSrv::EvtRes_Success;
inline constexpr std::uint32_t StrmRes_UnknownError = EvtSrv::EvtRes_UnknownError;
inline constexpr std::uint32_t StrmRes_CanNotConnect = EvtSrv::EvtRes_CanNotConnect;
inline constexpr std::uint32_t StrmRes_AlreadyConnected = EvtSrv::EvtRes_AlreadyConnected;
inline constexpr std::uint32_t StrmRes_AlreadyDisconnected = EvtSrv::EvtRes_AlreadyDisconnected;
inline constexpr std::uint32_t StrmRes_DoNothing = EvtSrv::EvtRes_DoNothing;
// Numbers count from 0 within the category.
inline constexpr std::uint32_t StrmRes_InvalidId = EvtSrv::failureCode(StrmRes_ErrCategory, 0);
inline constexpr std::uint32_t StrmRes_Filtered = EvtSrv::failureCode(StrmRes_ErrCategory, 1);

} // namespace StrmSrv
