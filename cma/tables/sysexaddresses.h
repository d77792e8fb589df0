/*
 * Turns short texts into tables of SysExAddress while compiling; a parameter's index in its list
 * is its index in the table. In the notation, the two numbers before a colon are the high and
 * middle byte and hold until the next colon. After it come low bytes, singly or as a range; a star
 * repeats an entry, and a dash alone marks a parameter without an address. Tables of the same list
 * keep one length and order in every mode, so an index that fits one fits the others. The data
 * bytes that go with the addresses are counted in cma/tables/sysexsizes.h.
 */
#pragma once

#include "cma/tables/addressnotation.h"

// Where the instrument keeps each parameter of each block, by the mode in which the editor works. A block
// that there are several of stands here with the middle byte of the first; the others follow.
namespace CMA {

// All effects are laid out alike: the type in 00 and 01, its category in 02, then two bytes a parameter.
template <std::size_t N>
consteval std::array<SysExAddress, N> effectAddresses(std::uint8_t high, std::uint8_t mid) {
    // Every entry starts as the default address, whose high byte FF makes exists() false, and 0, 2
    // and 3 stay that way. N must be at least 6, or a write below leaves the array, which stops
    // the compiler.
    std::array<SysExAddress, N> table{};
    table[1] = {high, mid, 0x00};
    table[4] = {high, mid, 0x02};
    table[5] = {high, mid, 0x03};
    // From index 5 on the low byte is 2k - 7: index 6 gives 05, and index 20, the last of 21
    // entries, gives 33, which is 21 in hexadecimal. That parameter ends in byte 22, so the 8-bit
    // parameters of reverb, chorus and master effect can begin at 23.
    for (std::size_t k = 6; k < N; ++k) table[k] = {high, mid, static_cast<std::uint8_t>(2 * k - 7)};
    return table;
}

// Names: one character a parameter, with one data byte.
inline constexpr auto sysExNormalVoiceNameAddrTable = addresses<20>("40 00: 00-13");
inline constexpr auto sysExDrumVoiceNameAddrTable = addresses<20>("46 00: 00-13");
inline constexpr auto sysExMultiNameAddrTable = addresses<20>("36 00: 00-13");
inline constexpr auto sysExMicroTuningNameAddrTable = addresses<20>("00 50: 00-13");
// The settings of the quick setup follow at once, from 08 on, so the name cannot grow without
// running into them.
inline constexpr auto sysExQuickSetupNameAddrTable = addresses<8>("00 60: 00-07");
inline constexpr auto sysExPerfNameAddrTable = addresses<20>("30 00: 00-13");
inline constexpr auto sysExMasterNameAddrTable = addresses<20>("33 00: 00-13");
inline constexpr auto sysExRemoteTemplateNameAddrTable = addresses<13>("01 00: 00-0C");
// The template name, this name and the two common parameters fill the block 01 00 without a gap:
// 00-0C, 0D-18, then 19 and 1A.
inline constexpr auto sysExRemoteVSTiNameAddrTable = addresses<12>("01 00: 0D-18");
inline constexpr auto sysExRemoteControllerNameAddrTable = addresses<15>("01 10: 09-17");
// Only the first entry has an address; the other five hold their places so that the list keeps its
// six indices.
inline constexpr auto sysExRemoteControllerIdAddrTable = addresses<6>("01 10: 00 -*5");

// Editor-side operations.
inline constexpr auto sysExAddCommonParam8AddrTable = addresses<7>("64 03: 00 -*2 64 01: 00 -*3");
// Entries 5 and 6 have the same address, 70 05 00, so a search by address alone cannot tell them
// apart.
inline constexpr auto sysExAddPartParam8AddrTable = addresses<9>("-*3 64 00: 00 - 70 05: 00*2 -*2");
inline constexpr auto sysExAddElementParam8AddrTable = addresses<1>("-");
inline constexpr auto sysExAddVoiceParam8AddrTable = addresses<7>("65 00: 00-02 -*4");
inline constexpr auto sysExAddPrfrmParam8AddrTable = addresses<5>("-*5");
inline constexpr auto sysExAddMultiParam8AddrTable = addresses<6>("- 64 04: 00 -*4");
// All four entries stand at one address; an incoming 70 03 00 does not say by its address which of
// them is meant.
inline constexpr auto sysExAddBypassParam8AddrTable = addresses<4>("70 03: 00*4");
inline constexpr auto sysExAddTempoParam8AddrTable = addresses<1>("70 07: 00");
inline constexpr auto sysExAddRemoteParam8AddrTable = addresses<4>("01 20: 00 01 21: 00 -*2");

// System.
inline constexpr auto sysExSystemParam8AddrTable =
    addresses<53>("00 00: 00 01 06-0B 0D 0E 11 12 14 15 18-1A 1A*2 1B-20 23 28-35 37-39 3B-3E 40 -*5");
// The value takes four data bytes, 02 to 05, which is why the 8-bit table above jumps from 01 to
// 06.
inline constexpr auto sysExSystemParam16AddrTable = addresses<1>("00 00: 02");
inline constexpr auto sysExSystemSeqSetupParam8AddrTable = addresses<7>("00 05: 00-03 0B-0D");
inline constexpr auto sysExSystemRemoteParam8AddrTable = addresses<5>("00 06: 00-04");
// Every second byte, because each value takes two: it can reach 227, and a single data byte of 7
// bits ends at 127.
inline constexpr auto sysExSystemMicroTuningParam8AddrTable =
    addresses<12>("00 30: 00 02 04 06 08 0A 0C 0E 10 12 14 16");
inline constexpr auto sysExSystemQuickSetupParam8AddrTable = addresses<4>("00 60: 08-0B");

// Master and remote.
inline constexpr auto sysExRemoteCommonParam8AddrTable = addresses<2>("01 00: 19 1A");
inline constexpr auto sysExRemoteControllerParam8AddrTable = addresses<2>("01 10: 18 19");
// Entries 5 and 6 share the byte 1E, so sending one of them sends the other as well.
inline constexpr auto sysExMasterCommonParam8AddrTable = addresses<8>("33 00: 19-1E 1E 1F");
// A repeated byte holds several parameters: entries 0 to 2 are in 00, 12 to 16 in 0B, 17 to 23 in
// 0C and 24 to 30 in 0D.
inline constexpr auto sysExMasterZoneParam8AddrTable =
    addresses<33>("32 00: 00*3 01-04 06-0B 0B*4 0C*7 0D*7 0E 0F");

// Voices. The keys of a drum voice are its elements.
inline constexpr auto sysExNormalVoiceInsParam8AddrTable = addresses<1>("40 00: 4E");
inline constexpr auto sysExDrumVoiceInsParam8AddrTable = addresses<1>("46 00: 46");
// At entry 39 the table goes on from the block 40 00 to 40 06. There the first 18 entries are six
// groups of three, five bytes apart (00 01 03, then 05 06 08), and the middle one of each group
// takes two bytes.
inline constexpr auto sysExNormalVoiceCommonParam8AddrTable = addresses<93>(
    "40 00: 18 19 - 1E*2 1F-26 28-2B 39-3C -*2 40-4D -*2 40 06: 00 01 03 05 06 08 0A 0B 0D 0F 10 12 14 15 "
    "17 19 1A 1C 1E-2A 2C 2D 2F 30 32-44");
// Dashes keep the indices equal to those of the normal voice. Entries 37 and 38, at 47 and 48,
// have an address only here; the last 36 have one only there.
inline constexpr auto sysExDrumVoiceCommonParam8AddrTable = addresses<93>(
    "46 00: 18 19 - 1E*2 1F - 21 22 -*6 2A 2B 39-3C -*2 40 -*4 42 43 -*5 44 45 47 48 46 08: 00 01 03 05 "
    "06 08 0A 0B 0D 0F 10 12 14 15 17 19 1A 1C -*36");
inline constexpr auto sysExNormalVoiceAuditionParam8AddrTable = addresses<2>("40 07: 02 03");
inline constexpr auto sysExDrumVoiceAuditionParam8AddrTable = addresses<2>("46 07: 02 03");
inline constexpr auto sysExNormalVoiceAuditionParam16AddrTable = addresses<1>("40 07: 00");
inline constexpr auto sysExDrumVoiceAuditionParam16AddrTable = addresses<1>("46 07: 00");
// Bytes 03 and 04 are left out, since the 16-bit parameter stands in them. Entries 22 to 27 share
// 19, and 28 to 30 share 1B. The order is that of the parameters, not of the bytes: 40 comes
// between 32 and 33. From entry 84 on, the element continues in a second block, 42 00.
inline constexpr auto sysExNormalVoiceElementParam8AddrTable = addresses<137>(
    "41 00: 00-02 05-15 17-19 19*5 1B*3 1D 1E 20-23 25-2D 2F-32 40 33-37 39 3B 3D 3F 41-43 45-4E 50 52 54 "
    "56 58-5E 42 00: 00 01 03 05-07 0A 0C 0E-13 15 17 19 1B 1D-28 2A 2C 2E 30-34 36 37 39-45");
// A drum key has just one block, so all its addresses begin with 47 00. The step from 05 to 08
// leaves room for the two bytes of its 16-bit parameter.
inline constexpr auto sysExDrumVoiceElementParam8AddrTable = addresses<137>(
    "47 00: 00 01 - 03-05 08-0A -*9 0B 0C 0E 0F -*11 10 11 -*2 13-15 -*4 19 -*15 1C-1E -*22 20 22 23 - 25 "
    "-*29 27-29 2B 2C 2E -*12");
inline constexpr auto sysExNormalVoiceElementParam16AddrTable = addresses<1>("41 00: 03");
inline constexpr auto sysExDrumVoiceElementParam16AddrTable = addresses<1>("47 00: 06");

// Multis and performances.
inline constexpr auto sysExPerfCommonParam8AddrTable =
    addresses<41>("30 00: 18 19 1E 1F 21-26 28-2B 2E 2F 31-33 35 36 38-3C -*2 3F 40 - 42 43 1E -*6 4C");
// Entries 2 and 33 both stand in 1E, here as in the performance's table.
inline constexpr auto sysExMultiCommonParam8AddrTable =
    addresses<41>("-*2 36 00: 1E -*25 3F 40 -*3 1E -*6 4C");
// These three bytes fill the gap between 00 and 04 in the table of the part's 8-bit parameters.
inline constexpr auto sysExPerfPartVoiceAddrTable = addresses<3>("31 00: 01-03");
inline constexpr auto sysExMultiPartVoiceAddrTable = addresses<3>("37 00: 01-03");
// Entry 54 is outside the part: it stands at 4D in the common block 30 00, as one number for the
// insertion switches of all parts. Its address is therefore the same for each part, and the part's
// number must not be added to its middle byte. Bytes 20, 21 and 22 hold five, six and seven
// parameters.
inline constexpr auto sysExPerfPartParam8AddrTable = addresses<58>(
    "31 00: 00 04-0F 11 13 14 16 17 19-1D 1F 20*5 21*6 22*7 23-2C 2E 2F 30 00: 4D 31 00: 1E 3D 3E");
inline constexpr auto sysExMultiPartParam8AddrTable = addresses<58>(
    "- 37 00: 04-0F 11 13 14 16 17 19-1D 1F 20*5 21*6 22*7 23-2C 2E 2F 36 00: 4D - 37 00: 3D 3E");
inline constexpr auto sysExPerfPartEqParam8AddrTable = addresses<7>("31 00: 31 33 35 37-39 3B");
inline constexpr auto sysExMultiPartEqParam8AddrTable = addresses<7>("37 00: 31 33 35 37-39 3B");
// Spaced like the EQ of a part, but four bytes lower: 31 there is 2D here, and 3B is 37.
inline constexpr auto sysExNormalVoicePartEqParam8AddrTable = addresses<7>("40 00: 2D 2F 31 33-35 37");
inline constexpr auto sysExDrumVoicePartEqParam8AddrTable = addresses<7>("46 00: 2D 2F 31 33-35 37");
inline constexpr auto sysExPerfAudioPartParam8AddrTable = addresses<8>("35 40: 00-04 06 07 30 00: 4D");
inline constexpr auto sysExMultiAudioPartParam8AddrTable = addresses<8>("39 40: 00-04 06 07 36 00: 4D");
// The dash stands for the insertion switches, which performances and multis have at 4D of their
// common block.
inline constexpr auto sysExVoiceAudioPartParam8AddrTable = addresses<8>("00 40: 00-04 06 07 -");

// Arpeggio.
inline constexpr auto sysExPerfArpCommonParam8AddrTable = addresses<7>("30 30: 03-05 07 09 0B 00");
inline constexpr auto sysExMultiArpCommonParam8AddrTable = addresses<7>("36 30: 03-05 07 09 0B 00");
inline constexpr auto sysExNormalVoiceArpCommonParam8AddrTable = addresses<7>("-*6 40 30: 00");
inline constexpr auto sysExDrumVoiceArpCommonParam8AddrTable = addresses<7>("-*6 46 30: 00");
inline constexpr auto sysExPerfArpCommonParam16AddrTable = addresses<1>("30 30: 01");
inline constexpr auto sysExMultiArpCommonParam16AddrTable = addresses<1>("36 30: 01");
inline constexpr auto sysExNormalVoiceArpCommonParam16AddrTable = addresses<1>("40 30: 01");
inline constexpr auto sysExDrumVoiceArpCommonParam16AddrTable = addresses<1>("46 30: 01");
// Not in the order of the bytes: 1E and 1F come before 1C and 1D, and 03 is the last entry.
inline constexpr auto sysExPerfArpPartParam8AddrTable =
    addresses<37>("34 00: 00-02 06-12 14 1A 1E 1F 1C 1D 20-24 26 28 2A 2C 2E 30 32 34 36 03");
inline constexpr auto sysExMultiArpPartParam8AddrTable =
    addresses<37>("38 00: 00-02 06-12 14 1A 1E 1F 1C 1D 20-24 26 28 2A 2C 2E 30 32 34 36 03");
// The bytes are those of a performance's arpeggio part plus 0D, so 06 there is 13 here and 36 is
// 43. They follow the common parameters in the same block, 40 30. A voice has no address for
// entries 1, 2 and 36.
inline constexpr auto sysExNormalVoiceArpPartParam8AddrTable =
    addresses<37>("40 30: 0D -*2 13-1F 21 27 2B 2C 29 2A 2D-31 33 35 37 39 3B 3D 3F 41 43 -");
inline constexpr auto sysExDrumVoiceArpPartParam8AddrTable =
    addresses<37>("46 30: 0D -*2 13-1F 21 27 2B 2C 29 2A 2D-31 33 35 37 39 3B 3D 3F 41 43 -");
inline constexpr auto sysExPerfArpPartParam16AddrTable = addresses<5>("34 00: 38 3A 3C 3E 40");
inline constexpr auto sysExMultiArpPartParam16AddrTable = addresses<5>("38 00: 38 3A 3C 3E 40");
// The offset of 0D holds here too: 38 of a performance's part becomes 45.
inline constexpr auto sysExNormalVoiceArpPartParam16AddrTable = addresses<5>("40 30: 45 47 49 4B 4D");
inline constexpr auto sysExDrumVoiceArpPartParam16AddrTable = addresses<5>("46 30: 45 47 49 4B 4D");

// Effects of 8-bit parameters and master EQ.
inline constexpr auto sysExPerfReverbParam8AddrTable = addresses<2>("30 01: 23 24");
inline constexpr auto sysExMultiReverbParam8AddrTable = addresses<2>("36 01: 23 24");
inline constexpr auto sysExNormalVoiceReverbParam8AddrTable = addresses<2>("40 01: 23 24");
inline constexpr auto sysExDrumVoiceReverbParam8AddrTable = addresses<2>("46 01: 23 24");
inline constexpr auto sysExPerfChorusParam8AddrTable = addresses<3>("30 02: 23-25");
inline constexpr auto sysExMultiChorusParam8AddrTable = addresses<3>("36 02: 23-25");
inline constexpr auto sysExNormalVoiceChorusParam8AddrTable = addresses<3>("40 02: 23-25");
inline constexpr auto sysExDrumVoiceChorusParam8AddrTable = addresses<3>("46 02: 23-25");
inline constexpr auto sysExPerfMasterEffectParam8AddrTable = addresses<1>("30 11: 23");
inline constexpr auto sysExMultiMasterEffectParam8AddrTable = addresses<1>("36 11: 23");
// Normal and drum voices share one table, because in voice mode the master effect stands in a
// block of the system, 00 21. The master EQ does likewise in 00 20.
inline constexpr auto sysExVoiceMasterEffectParam8AddrTable = addresses<1>("00 21: 23");
// Entry 7 has no address in any mode, and its size in sysExMasterEqParam8SpecTable is 0 to match.
inline constexpr auto sysExPerfMasterEqParam8AddrTable = addresses<18>("30 10: 00-06 - 08-0A 0C-0E 10-13");
inline constexpr auto sysExMultiMasterEqParam8AddrTable = addresses<18>("36 10: 00-06 - 08-0A 0C-0E 10-13");
inline constexpr auto sysExVoiceMasterEqParam8AddrTable = addresses<18>("00 20: 00-06 - 08-0A 0C-0E 10-13");

// Effects of 16-bit parameters. Insertion A and B of a performance or multi, and of the system, are those of
// the audio input.
inline constexpr auto sysExPerfReverbParam16AddrTable = effectAddresses<21>(0x30, 0x01);
inline constexpr auto sysExMultiReverbParam16AddrTable = effectAddresses<21>(0x36, 0x01);
inline constexpr auto sysExNormalVoiceReverbParam16AddrTable = effectAddresses<21>(0x40, 0x01);
inline constexpr auto sysExDrumVoiceReverbParam16AddrTable = effectAddresses<21>(0x46, 0x01);
inline constexpr auto sysExPerfChorusParam16AddrTable = effectAddresses<21>(0x30, 0x02);
inline constexpr auto sysExMultiChorusParam16AddrTable = effectAddresses<21>(0x36, 0x02);
inline constexpr auto sysExNormalVoiceChorusParam16AddrTable = effectAddresses<21>(0x40, 0x02);
inline constexpr auto sysExDrumVoiceChorusParam16AddrTable = effectAddresses<21>(0x46, 0x02);
inline constexpr auto sysExPerfInsAParam16AddrTable = effectAddresses<21>(0x30, 0x03);
inline constexpr auto sysExMultiInsAParam16AddrTable = effectAddresses<21>(0x36, 0x03);
inline constexpr auto sysExADInsAParam16AddrTable = effectAddresses<21>(0x00, 0x03);
inline constexpr auto sysExNormalVoiceInsAParam16AddrTable = effectAddresses<21>(0x40, 0x03);
inline constexpr auto sysExDrumVoiceInsAParam16AddrTable = effectAddresses<21>(0x46, 0x03);
inline constexpr auto sysExPerfInsBParam16AddrTable = effectAddresses<21>(0x30, 0x04);
inline constexpr auto sysExMultiInsBParam16AddrTable = effectAddresses<21>(0x36, 0x04);
inline constexpr auto sysExADInsBParam16AddrTable = effectAddresses<21>(0x00, 0x04);
inline constexpr auto sysExNormalVoiceInsBParam16AddrTable = effectAddresses<21>(0x40, 0x04);
inline constexpr auto sysExDrumVoiceInsBParam16AddrTable = effectAddresses<21>(0x46, 0x04);
// With 37 entries there are 32 parameters of two bytes instead of 16: the last address is 41, and
// its second byte is 42.
inline constexpr auto sysExNormalVoiceInsLParam16AddrTable = effectAddresses<37>(0x40, 0x05);
inline constexpr auto sysExDrumVoiceInsLParam16AddrTable = effectAddresses<37>(0x46, 0x05);
inline constexpr auto sysExPerfMasterEffectParam16AddrTable = effectAddresses<21>(0x30, 0x11);
inline constexpr auto sysExMultiMasterEffectParam16AddrTable = effectAddresses<21>(0x36, 0x11);
inline constexpr auto sysExVoiceMasterEffectParam16AddrTable = effectAddresses<21>(0x00, 0x21);

} // namespace CMA
