#pragma once

#include "cma/export.h"
#include "cma/tables/paramspec.h"

#include <cstdint>

namespace CMA {

extern SONORAK_TARNCMA_EXPORT const ParamSpec8 multiCommonParam8Spec[41];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 multiPartVoiceParam8Spec[3];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 multiPartEqParam8Spec[7];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 multiPartParam8Spec[58];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 audioInputPartParam8Spec[8];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 masterEqParam8Spec[18];

// "Output Select" of the Tessnet input part, which has no way into the vocoder; the audio-input tables hold
// that of the A/D input part.
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 tessnetOutputSelectSpec;

// The highest "Performance Category 1(Sub)" of each "Performance Category 1(Main)".
inline constexpr std::uint8_t performanceSubCategoryMaximum[] = {8, 4, 5, 5, 3, 11, 4, 0};

// Program numbers with their place in the bank: "001(A01)" to "128(H16)".
extern SONORAK_TARNCMA_EXPORT const DisplayTexts programNumberWithGroupTexts;

} // namespace CMA
