#pragma once

#include <cstdint>

namespace CMA {

struct BankSelect {
    std::uint8_t msb;
    std::uint8_t lsb;

    friend constexpr bool operator==(const BankSelect&, const BankSelect&) = default;
};

// The voice banks that the editor knows, and the number of programs in each. The last bank counts only where
// a caller asks for it: in multi mode.
inline constexpr BankSelect voiceBankSelTable[17] = {
    {0x3F, 0x00}, {0x3F, 0x01}, {0x3F, 0x02}, {0x3F, 0x03}, {0x3F, 0x04}, {0x3F, 0x05}, // PRE1 to PRE6
    {0x3F, 0x06}, {0x3F, 0x07},                                                         // PRE7, PRE8
    {0x3F, 0x08}, {0x3F, 0x09}, {0x3F, 0x0A}, {0x3F, 0x0B},                             // USR1 to USR4
    {0x3F, 0x20}, {0x3F, 0x28},                                                         // PDR, UDR: drums
    {0x00, 0x00}, {0x7F, 0x00},                                                         // GM, GMDR: drums
    {0x3F, 0x3C},
};
inline constexpr std::uint8_t voiceProgramNumberSum[17] = {
    128, 128, 128, 128, 128, 128, // PRE1 to PRE6
    128, 128,                     // PRE7, PRE8
    128, 128, 128, 128,           // USR1 to USR4
    64,  32,                      // PDR, UDR
    128, 1,                       // GM, GMDR
    16,
};

// The voices that play the click, one for each click type.
inline constexpr BankSelect clickVoiceBank{0xFF, 0x00};

// The first sixteen as messages about favourite voices name them.
inline constexpr std::uint8_t favoriteBanks[16] = {0x00, 0x01, 0x02, 0x03, 0x04, 0x05, 0x06, 0x07,
                                                   0x0A, 0x0B, 0x0C, 0x0D, 0x20, 0x28, 0x09, 0x21};

// The performance banks.
inline constexpr BankSelect multiBankSelTable[4] = {{0x3F, 0x40}, {0x3F, 0x41}, {0x3F, 0x42}, {0x3F, 0x43}};
inline constexpr std::uint8_t multiProgramNumberSum[4] = {128, 128, 128, 128};

} // namespace CMA
