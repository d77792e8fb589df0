#pragma once

#include "cma/export.h"

#include <cstdint>

namespace CMA {

struct BankSelect {
    std::uint8_t msb;
    std::uint8_t lsb;

    friend constexpr bool operator==(const BankSelect&, const BankSelect&) = default;
};

// The voice banks that the editor knows and the number of programs in each. The last bank counts only where a
// caller asks for it: in multi mode.
extern SONORAK_TARNCMA_EXPORT const BankSelect voiceBankSelTable[17];
extern SONORAK_TARNCMA_EXPORT const std::uint8_t voiceProgramNumberSum[17];

// The performance banks.
extern SONORAK_TARNCMA_EXPORT const BankSelect multiBankSelTable[4];
extern SONORAK_TARNCMA_EXPORT const std::uint8_t multiProgramNumberSum[4];

} // namespace CMA
