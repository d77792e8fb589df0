/*
 * Declares the arpeggio tables with their lengths, so that code including this can loop over them
 * without seeing the rows; a definition with another number of rows contradicts its declaration
 * and doesn't compile.
 */
#pragma once

#include "cma/export.h"
#include "cma/tables/paramspec.h"

namespace CMA {

extern SONORAK_TARNCMA_EXPORT const ParamSpec8 arpeggioCommonParam8Spec[7];
extern SONORAK_TARNCMA_EXPORT const ParamSpec16 arpeggioCommonParam16Spec[1];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 arpeggioPartParam8Spec[37];
extern SONORAK_TARNCMA_EXPORT const ParamSpec16 normalArpeggioPartParam16Spec[5];
extern SONORAK_TARNCMA_EXPORT const ParamSpec16
    drumArpeggioPartParam16Spec[5]; // defaults of a drum part alone
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 arpeggioCommonFlagParam8Spec[2];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 arpeggioPartFlagParam8Spec[2];

} // namespace CMA
