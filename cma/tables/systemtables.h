/*
 * Declares the tables that describe the system settings, and holds the starting values of three
 * quick setups, with one value for each of the four quick setup parameters.
 */
#pragma once

#include "cma/export.h"
#include "cma/tables/paramspec.h"

#include <cstdint>

namespace CMA {

// The lengths belong to the types, so a definition with more or fewer rows doesn't compile.
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 systemParam8Spec[53];
extern SONORAK_TARNCMA_EXPORT const ParamSpec16 systemParam16Spec[1];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 systemAudioInputPartParam8Spec[7];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 systemMicroTuningParam8Spec[12];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 systemSeqParam8Spec[7];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 systemQuickSetupParam8Spec[4];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 systemRemoteParam8Spec[5];

// What each quick setup starts with, in the order of its parameters.
inline constexpr std::uint8_t quickSetupDefaults[3][4] = {{0, 2, 0, 0}, {1, 2, 0, 1}, {1, 0, 1, 0}};

} // namespace CMA
