#pragma once

#include "factory/invented/voicekinds.h"

#include <cstdint>
#include <string_view>

namespace Factory::invented {

inline constexpr std::uint16_t arpeggioSum = 6779;

// The sub-categories of arpeggios, with the styles that name them. From the seventh on they say how an
// arpeggio is played, and from the tenth on what it moves.
inline constexpr std::string_view styles[] = {
    "Rock|Blues|Shuffle|Boogie|Ballad|Country|Indie|Surf",
    "Funk|Soul|Gospel|Hip Hop|Late|Disco|Motor",
    "House|Techno|Trance|Dub|Electro|Chill|Garage|Break",
    "Swing|Bop|Fusion|Stage|Cool|Waltz",
    "Bossa|Samba|Salsa|Reggae|Tango|Afro|Celtic",
    "Even|Triplet|Easy|Busy|Wide|Sparse",
    "Duo|Trio|Band",
    "Left|Right|Split",
    "Low|High",
    "Sweep|Wah|Pulse|Gate",
    "Swell|Fade",
    "Bounce|Circle",
    "Vibrato|Wheel",
    "Bend|Dive|Slide",
    "Knob|Random",
};

// Arpeggios come in sets of phrases that belong together. This is how many sets a category has, the
// sub-categories that they are spread over, what they play, and the voices that they are made for: drum
// voices for Percussion.
struct ArpeggioKind {
    std::uint16_t sets;
    std::uint8_t firstSub, lastSub;
    std::string_view figures;
    Category voices, otherVoices;
};
// clang-format off
inline constexpr ArpeggioKind arpeggioKinds[] = {
    {140, 0,  5, "Piano|Keys|Comp",                        Piano,      Keyboard},
    { 36, 0,  5, "Organ",                                  Organ,      Organ},
    {100, 0,  5, "Pick|Strum|Chops",                       Guitar,     Guitar},
    { 70, 0,  5, "Riff|Mutes",                             Guitar,     Guitar},
    {110, 0,  5, "Bass|Line|Root",                         Bass,       Bass},
    { 50, 0,  5, "Slap|Sub",                               Bass,       Bass},
    { 42, 0,  5, "Bows",                                   Strings,    Strings},
    { 54, 0,  5, "Horns|Brass",                            Brass,      Brass},
    { 30, 0,  5, "Reeds",                                  Woodwind,   Woodwind},
    { 42, 0,  5, "Lead",                                   Lead,       Lead},
    { 38, 0,  5, "Pad",                                    Pad,        MusicalEffect},
    { 26, 0,  5, "Bells",                                  Chromatic,  Ethnic},
    {340, 0,  5, "Beat|Drums|Kit|Loop|Perc|Ride|Toms|Hats", Percussion, Percussion},
    { 90, 0,  5, "Steps|Seq|Arp",                          Comp,       Lead},
    { 50, 0,  5, "Chord|Stab",                             Comp,       Pad},
    { 50, 6,  8, "Jam|Layer|Keys|Answer",                  Keyboard,   Piano},
    { 50, 9, 14, "Fast|Slow|Odd",                          Pad,        SoundEffect},
    { 38, 0,  5, "End",                                    Percussion, Percussion},
};
// clang-format on

} // namespace Factory::invented
