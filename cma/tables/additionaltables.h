#pragma once

#include "cma/export.h"
#include "cma/tables/paramspec.h"

#include <cstdint>

// The state of the editor itself, beside the parameters of the instrument.
namespace CMA::ADD {

extern SONORAK_TARNCMA_EXPORT const ParamSpec8 commonParam8Spec[7];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 partParam8Spec[9];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 elementParam8Spec[1];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 voiceParam8Spec[7];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 perfParam8Spec[5];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 multiParam8Spec[6];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 demoParam8Spec[1];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 masterParam8Spec[10];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 remoteParam8Spec[4];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 utilityParam8Spec[6];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 systemParam8Spec[14];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 ostraParam8Spec[3];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 ostraMonitorParam8Spec[11];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 bypassParam8Spec[4];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 dialogResultParam8Spec[1];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 tempoParam8Spec[1];
extern SONORAK_TARNCMA_EXPORT const ParamSpec16 tempoParam16Spec[1];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 favoriteParam8Spec[4];

// The bit of each effect in the byte that tells the instrument which ones are bypassed.
inline constexpr std::uint8_t bypassBits[] = {2, 3, 0, 4};

} // namespace CMA::ADD
