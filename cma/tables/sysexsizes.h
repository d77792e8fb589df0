/*
 * Lists sizes in the order of the address tables, so that the same index finds a parameter's
 * address and its number of data bytes. A star repeats a size: "0 2 0*2 1" means 0, 2, 0, 0, 1.
 * Many of the tables serve several modes and give a size even where one mode lacks the parameter,
 * so the address has to be asked whether it exists there. Entries that share bytes each give the
 * full size of what they share.
 */
#pragma once

#include "cma/tables/addressnotation.h"

// How many data bytes of 7 bits each parameter has in a message; 0 where it has none.
namespace CMA {

// A shorter name uses the first entries only, such as 8 for a quick setup.
inline constexpr auto nameSizes = dataSizes<20>("1*20"); // of every name: a byte for each character
inline constexpr auto sysExAddBypassParam8SpecTable = dataSizes<4>("1*4");
inline constexpr auto sysExAddCommonParam8SpecTable = dataSizes<7>("1 0 1 2 0*3");
inline constexpr auto sysExAddElementParam8SpecTable = dataSizes<1>("0");
inline constexpr auto sysExAddMultiParam8SpecTable = dataSizes<6>("0 1 0*4");
inline constexpr auto sysExAddPartParam8SpecTable = dataSizes<9>("0*2 2*2 0 2*2 0*2");
inline constexpr auto sysExAddRemoteParam8SpecTable = dataSizes<4>("1*2 0*2");
inline constexpr auto sysExAddTempoParam8SpecTable = dataSizes<1>("1");
inline constexpr auto sysExAddVoiceParam8SpecTable = dataSizes<7>("1*3 0*4");
inline constexpr auto sysExArpCommonParam16SpecTable = dataSizes<1>("2");
inline constexpr auto sysExArpCommonParam8SpecTable = dataSizes<7>("1*2 2*4 1");
inline constexpr auto sysExArpPartParam16SpecTable = dataSizes<5>("2*5");
// The ten entries of size 2 in a row are 26 to 35; in a performance they stand at 24, 26 and so on
// up to 36.
inline constexpr auto sysExArpPartParam8SpecTable = dataSizes<37>("1*15 2*3 1*8 2*10 1");
inline constexpr auto sysExInsParam8SpecTable = dataSizes<1>("1");
inline constexpr auto sysExMasterCommonParam8SpecTable = dataSizes<8>("1*8");
inline constexpr auto sysExMasterEffectParam8SpecTable = dataSizes<1>("1");
inline constexpr auto sysExMasterEqParam8SpecTable = dataSizes<18>("1*7 0 1*10");
inline constexpr auto sysExMasterZoneParam8SpecTable = dataSizes<33>("1*33");
inline constexpr auto sysExMicroTuningParam8SpecTable = dataSizes<12>("2*12");
inline constexpr auto sysExMultiAudioPartParam8SpecTable = dataSizes<8>("1*7 4");
inline constexpr auto sysExMultiChorusParam8SpecTable = dataSizes<3>("1*3");
inline constexpr auto sysExMultiCommonParam8SpecTable = dataSizes<41>("1*26 0*2 1*2 0 1*3 0*6 1");
inline constexpr auto sysExMultiPartEqParam8SpecTable = dataSizes<7>("2 1 2 1*2 2 1");
// The 2 is entry 13, at 11 and 12; the 4 is entry 54, the number with the insertion switches of
// all parts.
inline constexpr auto sysExMultiPartParam8SpecTable = dataSizes<58>("1*13 2 1*40 4 1*3");
inline constexpr auto sysExMultiPartVoiceSpecTable = dataSizes<3>("1*3");
inline constexpr auto sysExMultiReverbParam8SpecTable = dataSizes<2>("1*2");
inline constexpr auto sysExQuickSetupParam8SpecTable = dataSizes<4>("1*4");
inline constexpr auto sysExRemoteCommonParam8SpecTable = dataSizes<2>("1*2");
inline constexpr auto sysExRemoteControllerParam8SpecTable = dataSizes<2>("1*2");
inline constexpr auto sysExRemoteParam8SpecTable = dataSizes<5>("1*5");
inline constexpr auto sysExSeqSetupParam8SpecTable = dataSizes<7>("1*7");
inline constexpr auto sysExSystemParam16SpecTable = dataSizes<1>("4");
inline constexpr auto sysExSystemParam8SpecTable = dataSizes<53>("1*48 0*5");
inline constexpr auto sysExVoiceAuditionParam16SpecTable = dataSizes<1>("2");
inline constexpr auto sysExVoiceAuditionParam8SpecTable = dataSizes<2>("1*2");
// Entries 37 and 38 count 1 for the sake of drum voices, although a normal voice has no address
// for them.
inline constexpr auto sysExVoiceCommonParam8SpecTable =
    dataSizes<93>("1*2 0 1*18 0*2 1*17 2 1*2 2 1*2 2 1*2 2 1*2 2 1*2 2 1*37");
inline constexpr auto sysExVoiceElementParam16SpecTable = dataSizes<1>("2");
// The first nine 2s are entries 22 to 30: six share the bytes 19 and 1A of a normal voice's
// element, three share 1B and 1C.
inline constexpr auto sysExVoiceElementParam8SpecTable =
    dataSizes<137>("1*22 2*9 1*24 2*4 1*13 2*5 1*8 2 1*3 2*3 1*5 2*5 1*11 2*4 1*4 2 1 2 1*13");

// Mirrors effectAddresses: nothing for entries 0, 2 and 3, two bytes for the type, one for the
// category, then 16 parameters of two bytes.
inline constexpr auto sysExMultiReverbParam16SpecTable = dataSizes<21>("0 2 0*2 1 2*16");
inline constexpr auto sysExMultiChorusParam16SpecTable = dataSizes<21>("0 2 0*2 1 2*16");
inline constexpr auto sysExMultiInsAParam16SpecTable = dataSizes<21>("0 2 0*2 1 2*16");
inline constexpr auto sysExMultiInsBParam16SpecTable = dataSizes<21>("0 2 0*2 1 2*16");
inline constexpr auto sysExADInsAParam16SpecTable = dataSizes<21>("0 2 0*2 1 2*16");
inline constexpr auto sysExADInsBParam16SpecTable = dataSizes<21>("0 2 0*2 1 2*16");
inline constexpr auto sysExMasterEffectParam16SpecTable = dataSizes<21>("0 2 0*2 1 2*16");
inline constexpr auto sysExInsLParam16SpecTable = dataSizes<37>("0 2 0*2 1 2*32");

} // namespace CMA
