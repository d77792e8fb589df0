/*
 * Lists the 128 melodic voices of General MIDI in the order of their program numbers, each with
 * its name and the category and sub-category it is filed under, and names one drum voice beside
 * them. The position in the table is the only record of the program number, so the rows can't be
 * sorted or closed up. There are four entries to a row: the entry at row r and column c, both from
 * 0, is program 4r + c as sent over MIDI. Tubular Bells at row 3, column 2 is thus 14, or 15 when
 * counted from 1.
 */
#pragma once

#include "factory/invented/voicekinds.h"

namespace Factory::invented {

// An aggregate filled by position, as name, main, sub. The table has a fixed size of 128, so an
// entry too many doesn't compile, but one too few does: all later voices move down by one program
// and the last entry is left with an empty name.
struct GmVoice {
    // Refers to a string literal, which lives as long as the program, so copies of the entry stay
    // valid. The longest names here have 20 characters.
    std::string_view name;
    // Chosen for each voice by itself and not derived from the program number. General MIDI groups
    // its programs by eights, but a group can be split here: Dulcimer, program 15 from 0, is
    // Ethnic among Chromatic neighbours, and Timpani, 47, is Chromatic among Strings.
    Category main;
    // Counts from 0 within main, so it means nothing without it: Harpsichord has 2 in Keyboard and
    // Church Organ has 2 in Organ, and these are different places. The table uses 0 to 3. Several
    // voices may share one pair, as Harpsichord and Clavi do.
    std::uint8_t sub;
};

// clang-format off
inline constexpr GmVoice gmVoices[128] = {
    {"Acoustic Grand Piano", Piano, 0},     {"Bright Piano", Piano, 0},          {"Electric Grand Piano", Piano, 2}, {"Honky-tonk Piano", Piano, 3},
    {"Electric Piano 1", Keyboard, 0},      {"Electric Piano 2", Keyboard, 1},   {"Harpsichord", Keyboard, 2},       {"Clavi", Keyboard, 2},
    {"Celesta", Chromatic, 0},              {"Glockenspiel", Chromatic, 0},      {"Music Box", Chromatic, 0},        {"Vibraphone", Chromatic, 0},
    {"Marimba", Chromatic, 0},              {"Xylophone", Chromatic, 0},         {"Tubular Bells", Chromatic, 1},    {"Dulcimer", Ethnic, 2},
    {"Drawbar Organ", Organ, 0},            {"Percussive Organ", Organ, 0},      {"Rock Organ", Organ, 0},           {"Church Organ", Organ, 2},
    {"Reed Organ", Organ, 2},               {"Accordion", Woodwind, 3},          {"Harmonica", Woodwind, 3},         {"Tango Accordion", Woodwind, 3},
    {"Nylon Guitar", Guitar, 0},            {"Steel Guitar", Guitar, 0},         {"Jazz Guitar", Guitar, 1},         {"Clean Guitar", Guitar, 1},
    {"Muted Guitar", Guitar, 1},            {"Overdriven Guitar", Guitar, 2},    {"Distortion Guitar", Guitar, 2},   {"Guitar Harmonics", Guitar, 1},
    {"Acoustic Bass", Bass, 0},             {"Finger Bass", Bass, 1},            {"Pick Bass", Bass, 1},             {"Fretless Bass", Bass, 1},
    {"Slap Bass 1", Bass, 1},               {"Slap Bass 2", Bass, 1},            {"Synth Bass 1", Bass, 2},          {"Synth Bass 2", Bass, 2},
    {"Violin", Strings, 0},                 {"Viola", Strings, 0},               {"Cello", Strings, 0},              {"Contrabass", Strings, 0},
    {"Tremolo Strings", Strings, 1},        {"Pizzicato Strings", Strings, 2},   {"Orchestral Harp", Strings, 2},    {"Timpani", Chromatic, 3},
    {"String Ensemble 1", Strings, 1},      {"String Ensemble 2", Strings, 1},   {"Synth Strings 1", Strings, 3},    {"Synth Strings 2", Strings, 3},
    {"Choir Aahs", Pad, 3},                 {"Voice Oohs", Pad, 3},              {"Synth Voice", Pad, 3},            {"Orchestra Hit", MusicalEffect, 3},
    {"Trumpet", Brass, 0},                  {"Trombone", Brass, 0},              {"Tuba", Brass, 0},                 {"Muted Trumpet", Brass, 0},
    {"French Horn", Brass, 0},              {"Brass Section", Brass, 1},         {"Synth Brass 1", Brass, 3},        {"Synth Brass 2", Brass, 3},
    {"Soprano Sax", Woodwind, 0},           {"Alto Sax", Woodwind, 0},           {"Tenor Sax", Woodwind, 0},         {"Baritone Sax", Woodwind, 0},
    {"Oboe", Woodwind, 2},                  {"English Horn", Woodwind, 2},       {"Bassoon", Woodwind, 2},           {"Clarinet", Woodwind, 2},
    {"Piccolo", Woodwind, 1},               {"Flute", Woodwind, 1},              {"Recorder", Woodwind, 3},          {"Pan Flute", Ethnic, 3},
    {"Blown Bottle", Woodwind, 3},          {"Shakuhachi", Ethnic, 3},           {"Whistle", Woodwind, 3},           {"Ocarina", Woodwind, 3},
    {"Square Lead", Lead, 0},               {"Sawtooth Lead", Lead, 0},          {"Calliope Lead", Lead, 1},         {"Chiff Lead", Lead, 1},
    {"Charang Lead", Lead, 0},              {"Voice Lead", Lead, 1},             {"Fifths Lead", Lead, 0},           {"Bass + Lead", Lead, 0},
    {"New Age Pad", Pad, 2},                {"Warm Pad", Pad, 1},                {"Polysynth Pad", Pad, 0},          {"Choir Pad", Pad, 3},
    {"Bowed Pad", Pad, 2},                  {"Metallic Pad", Pad, 2},            {"Halo Pad", Pad, 2},               {"Sweep Pad", Pad, 0},
    {"Rain", MusicalEffect, 1},             {"Soundtrack", MusicalEffect, 1},    {"Crystal", Chromatic, 2},          {"Atmosphere", MusicalEffect, 1},
    {"Brightness", MusicalEffect, 0},       {"Goblins", MusicalEffect, 1},       {"Echoes", MusicalEffect, 0},       {"Sci-fi", SoundEffect, 3},
    {"Sitar", Ethnic, 1},                   {"Banjo", Ethnic, 1},                {"Shamisen", Ethnic, 1},            {"Koto", Ethnic, 1},
    {"Kalimba", Ethnic, 2},                 {"Bagpipe", Ethnic, 3},              {"Fiddle", Ethnic, 0},              {"Shanai", Ethnic, 3},
    {"Tinkle Bell", Chromatic, 1},          {"Agogo", Percussion, 1},            {"Steel Drums", Chromatic, 3},      {"Woodblock", Percussion, 1},
    {"Taiko Drum", Percussion, 0},          {"Melodic Tom", Percussion, 0},      {"Synth Drum", Percussion, 2},      {"Reverse Cymbal", MusicalEffect, 2},
    {"Guitar Fret Noise", SoundEffect, 0},  {"Breath Noise", SoundEffect, 1},    {"Seashore", SoundEffect, 2},       {"Bird Tweet", SoundEffect, 2},
    {"Telephone Ring", SoundEffect, 0},     {"Helicopter", SoundEffect, 0},      {"Applause", SoundEffect, 0},       {"Gunshot", SoundEffect, 0},
};
// Stands apart from the table because a drum kit isn't one of the 128 melodic programs. It is a
// bare name, without a category or sub-category. The Percussion entries in the table, such as
// Woodblock, are melodic voices and not kits.
inline constexpr std::string_view gmDrumVoice = "Standard Kit";
// clang-format on

} // namespace Factory::invented
