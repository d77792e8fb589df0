/*
 * Declares the master program's common and zone parameter tables for use elsewhere.
 */
#pragma once

#include "cma/export.h"
#include "cma/tables/paramspec.h"

namespace CMA {

extern SONORAK_TARNCMA_EXPORT const ParamSpec8 masterCommonParam8Spec[8];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 masterZoneParam8Spec[33];

} // namespace CMA
