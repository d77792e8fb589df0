#pragma once

#include "syssrv/modelsrv/results.h"

// What a job answers. The errors share their category with those of models: the event that was sent tells
// which is meant.
namespace CMA::JOB {

inline constexpr std::uint32_t Result_Void = ModelSrv::ModelRes_Void;
inline constexpr std::uint32_t Result_Success = ModelSrv::ModelRes_Success;
inline constexpr std::uint32_t Result_UnknownError = ModelSrv::ModelRes_UnknownError;
inline constexpr std::uint32_t Result_DoNothing = ModelSrv::ModelRes_DoNothing; // also: not this job's event

constexpr std::uint32_t jobError(std::uint32_t number) {
    return EvtSrv::failureCode(ModelSrv::ModelRes_ErrCategory, number);
}
inline constexpr std::uint32_t Result_OpenContentsError = jobError(0);
inline constexpr std::uint32_t Result_NoneArgumentBufferError = jobError(1);
inline constexpr std::uint32_t Result_ArgumentError = jobError(2);
inline constexpr std::uint32_t Result_CurrentStateError = jobError(3);
inline constexpr std::uint32_t Result_VoiceTypeError = jobError(4);
inline constexpr std::uint32_t Result_EditCompareModeError = jobError(5);
inline constexpr std::uint32_t Result_IllegalContentsNumberError = jobError(6);
inline constexpr std::uint32_t Result_MixingVoiceContentsError = jobError(7);
inline constexpr std::uint32_t Result_SampleVoiceContentsError = jobError(8);
inline constexpr std::uint32_t Result_SampleAuditionError = jobError(9);
inline constexpr std::uint32_t Result_MixingVoiceFullError = jobError(10);

} // namespace CMA::JOB
