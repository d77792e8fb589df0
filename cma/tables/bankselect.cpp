#include "cma/tables/bankselect.h"

namespace CMA {

constexpr BankSelect voiceBankSelTable[] = {
    {0x3F, 0x00}, {0x3F, 0x01}, {0x3F, 0x02}, {0x3F, 0x03}, // PRE1 to PRE8
    {0x3F, 0x04}, {0x3F, 0x05}, {0x3F, 0x06}, {0x3F, 0x07}, //
    {0x3F, 0x08}, {0x3F, 0x09}, {0x3F, 0x0A}, {0x3F, 0x0B}, // USR1 to USR4
    {0x3F, 0x20}, {0x3F, 0x28},                             // PDR, UDR: drum voices
    {0x00, 0x00}, {0x7F, 0x00},                             // GM, GMDR
    {0x3F, 0x3C},
};
constexpr std::uint8_t voiceProgramNumberSum[] = {
    128, 128, 128, 128, 128, 128, 128, 128, // PRE1 to PRE8
    128, 128, 128, 128,                     // USR1 to USR4
    64,  32,                                // PDR, UDR
    128, 1,                                 // GM, GMDR
    16,
};

constexpr BankSelect multiBankSelTable[] = {{0x3F, 0x40}, {0x3F, 0x41}, {0x3F, 0x42}, {0x3F, 0x43}};
constexpr std::uint8_t multiProgramNumberSum[] = {128, 128, 128, 128};

} // namespace CMA
