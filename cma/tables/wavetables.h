#pragma once

#include "cma/export.h"
#include "cma/tables/paramspec.h"

namespace CMA {

extern SONORAK_TARNCMA_EXPORT const ParamSpec16 waveCommonParam16Spec[2];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 waveKeybankParam8Spec[19];
extern SONORAK_TARNCMA_EXPORT const ParamSpec16 waveKeybankParam16Spec[6];
extern SONORAK_TARNCMA_EXPORT const ParamSpec32 waveKeybankParam32Spec[9];

} // namespace CMA
