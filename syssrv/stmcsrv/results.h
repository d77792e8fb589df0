#pragma once

#include "syssrv/evtsrv/results.h"

namespace StmcSrv {

inline constexpr std::uint32_t StateRes_ErrCategory = EvtSrv::EvtRes_ErrCategory + 2;

inline constexpr std::uint32_t StateRes_Void = EvtSrv::EvtRes_Void;
inline constexpr std::uint32_t StateRes_Success = EvtSrv::EvtRes_Success;
inline constexpr std::uint32_t StateRes_UnknownError = EvtSrv::EvtRes_UnknownError;
inline constexpr std::uint32_t StateRes_DoNothing = EvtSrv::EvtRes_DoNothing;
inline constexpr std::uint32_t StateRes_InProgress = EvtSrv::EvtRes_InProgress;
inline constexpr std::uint32_t StateRes_DenyTransition = EvtSrv::failureCode(StateRes_ErrCategory, 0);
inline constexpr std::uint32_t StateRes_InTransition = EvtSrv::failureCode(StateRes_ErrCategory, 1);
inline constexpr std::uint32_t StateRes_ResumedAlready = EvtSrv::failureCode(StateRes_ErrCategory, 2);

constexpr const char* cvn_get_result_message(std::uint32_t result) {
    switch (result) {
    case StateRes_DenyTransition:
        return "DenyTransition";
    case StateRes_InTransition:
        return "InTransition";
    case StateRes_ResumedAlready:
        return "ResumedAlready";
    default:
        return EvtSrv::cvn_get_result_message(result);
    }
}

} // namespace StmcSrv
