/*
 * Shares two constant tables; the definitions must have exactly these row counts.
 */
#pragma once

#include "cma/export.h"
#include "cma/tables/paramspec.h"

namespace CMA {

extern SONORAK_TARNCMA_EXPORT const ParamSpec8 remoteCommonParam8Spec[2];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 remoteControllerParam8Spec[2];

} // namespace CMA
