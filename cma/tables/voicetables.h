#pragma once

#include "cma/export.h"
#include "cma/tables/paramspec.h"

#include <cstdint>

namespace CMA {

// The blocks of a voice, each for a normal voice and for a drum voice. An element of a drum voice is a key.
extern SONORAK_TARNCMA_EXPORT const ParamSpecTable<std::uint8_t> voiceCommonParam8SpecTable[2];     // 93
extern SONORAK_TARNCMA_EXPORT const ParamSpecTable<std::uint8_t> voiceElementParam8SpecTable[2];    // 137
extern SONORAK_TARNCMA_EXPORT const ParamSpecTable<std::uint16_t> voiceElementParam16SpecTable[2];  // 1
extern SONORAK_TARNCMA_EXPORT const ParamSpecTable<std::uint8_t> voiceAuditionParam8SpecTable[2];   // 2
extern SONORAK_TARNCMA_EXPORT const ParamSpecTable<std::uint16_t> voiceAuditionParam16SpecTable[2]; // 1

// The highest "Voice Category (Sub)" of each "Voice Category (Main)".
inline constexpr std::uint8_t voiceSubCategoryMaximum[] = {5, 5, 5, 5, 4, 5, 5, 5, 5,
                                                           5, 5, 5, 4, 5, 5, 5, 0, 0};

// The texts of two element parameters where the display has little room, counted like the full ones.
extern SONORAK_TARNCMA_EXPORT const DisplayTexts filterTypeShortTexts;
extern SONORAK_TARNCMA_EXPORT const DisplayTexts xaControlShortTexts;

} // namespace CMA
