/*
 * Offers 32 ready-made line-ups, each a name with nine voice categories in part order. A part gets
 * only a category here, not a voice, so a row stays valid whatever voices are filed under that
 * category. The table is a compile-time constant, and inline makes the sources that include it
 * share one copy. Its size is written out: a 33rd row fails to compile until the 32 is raised,
 * while a removed row leaves an entry with an empty name and nine Piano parts.
 */
#pragma once

#include "factory/invented/voicekinds.h"

#include <array>
#include <string_view>

namespace Factory::invented {

// A multi to start from: what its first nine parts play. Behind them comes a drum voice.
struct Template {
    // Views a string literal, which lives as long as the program, so nothing has to own or free
    // the text. A name does not limit the number of parts: "Jazz Trio" opens with Bass, Piano and
    // Guitar and still fills the other six.
    std::string_view name;
    // The index is the part's position, so in "Rock Band" parts[0] is Bass and parts[1] and
    // parts[2] are both Guitar. Repeats are allowed. A tenth category does not compile, but a row
    // with too few does: the rest become value 0, which is Piano.
    std::array<Category, 9> parts;
};
// clang-format off
inline constexpr Template templates[32] = {
    {"Rock Band",         {Bass, Guitar, Guitar, Organ, Piano, Strings, Brass, Lead, Pad}},
    {"Pop Band",          {Bass, Piano, Guitar, Keyboard, Strings, Pad, Lead, Brass, Chromatic}},
    {"Funk Band",         {Bass, Guitar, Keyboard, Organ, Brass, Woodwind, Lead, Strings, Comp}},
    {"Soul Revue",        {Bass, Organ, Guitar, Brass, Woodwind, Piano, Strings, Keyboard, Pad}},
    {"Jazz Trio",         {Bass, Piano, Guitar, Woodwind, Brass, Chromatic, Organ, Strings, Pad}},
    {"Big Band",          {Bass, Piano, Brass, Brass, Woodwind, Woodwind, Guitar, Chromatic, Strings}},
    {"Organ Trio",        {Organ, Guitar, Woodwind, Bass, Brass, Keyboard, Piano, Chromatic, Pad}},
    {"Latin Combo",       {Bass, Piano, Brass, Woodwind, Guitar, Chromatic, Percussion, Strings, Organ}},
    {"Reggae Band",       {Bass, Organ, Guitar, Keyboard, Brass, Woodwind, Lead, Percussion, Pad}},
    {"Country Band",      {Bass, Guitar, Guitar, Piano, Strings, Woodwind, Organ, Ethnic, Pad}},
    {"Folk Group",        {Guitar, Bass, Strings, Woodwind, Ethnic, Piano, Chromatic, Pad, Percussion}},
    {"Gospel Choir",      {Piano, Organ, Bass, Pad, Guitar, Brass, Strings, Keyboard, Chromatic}},
    {"Chamber Group",     {Strings, Strings, Strings, Woodwind, Woodwind, Piano, Brass, Chromatic, Pad}},
    {"Orchestra",         {Strings, Strings, Woodwind, Woodwind, Brass, Brass, Chromatic, Percussion, Pad}},
    {"Film Score",        {Strings, Brass, Pad, Woodwind, Percussion, Piano, Chromatic, MusicalEffect, SoundEffect}},
    {"Piano & Strings",   {Piano, Strings, Pad, Woodwind, Chromatic, Bass, Guitar, Brass, Keyboard}},
    {"House",             {Bass, Piano, Comp, Lead, Pad, Organ, Strings, MusicalEffect, Comp}},
    {"Techno",            {Bass, Comp, Lead, MusicalEffect, Percussion, Pad, Comp, SoundEffect, Lead}},
    {"Trance",            {Bass, Lead, Pad, Comp, Lead, Strings, MusicalEffect, Piano, Pad}},
    {"Drum & Bass",       {Bass, Pad, Keyboard, Comp, MusicalEffect, Strings, Lead, SoundEffect, Bass}},
    {"Hip Hop",           {Bass, Keyboard, Lead, Strings, Brass, Comp, Piano, MusicalEffect, Percussion}},
    {"Slow Jam",          {Bass, Keyboard, Pad, Guitar, Strings, Chromatic, Lead, Woodwind, Comp}},
    {"Chill Out",         {Pad, Keyboard, Bass, Guitar, Chromatic, Woodwind, MusicalEffect, Lead, SoundEffect}},
    {"Ambient",           {Pad, Pad, MusicalEffect, SoundEffect, Chromatic, Strings, Piano, Lead, Ethnic}},
    {"Synth Pop",         {Bass, Lead, Comp, Pad, Strings, Keyboard, Brass, Chromatic, Lead}},
    {"Disco",             {Bass, Strings, Guitar, Keyboard, Brass, Piano, Comp, Woodwind, Lead}},
    {"World Fusion",      {Ethnic, Ethnic, Bass, Percussion, Woodwind, Pad, Chromatic, Guitar, Strings}},
    {"Metal",             {Guitar, Guitar, Bass, Lead, Strings, Organ, Pad, Piano, MusicalEffect}},
    {"Sixties Beat",      {Bass, Guitar, Organ, Guitar, Piano, Woodwind, Brass, Strings, Ethnic}},
    {"Musical Theatre",   {Piano, Bass, Strings, Woodwind, Brass, Chromatic, Guitar, Organ, Percussion}},
    {"Master Keyboard",   {Piano, Pad, Keyboard, Organ, Bass, Lead, Strings, Brass, Comp}},
    {"Sound Design",      {SoundEffect, MusicalEffect, SoundEffect, MusicalEffect, Pad, Lead, Percussion, Comp, Ethnic}},
};
// clang-format on

} // namespace Factory::invented
