/*
 * Describes the basic sounds that voices are made from, as typical parameter values together with
 * the amount by which single voices may differ from them. Two lists name the parameters and give
 * their spread, one for the elements of a voice and one for the voice as a whole. Each row of the
 * sound table then holds plain numbers in the order of these lists, so a value gets its meaning
 * and its spread only from its index. Lists and rows therefore have to change together. Beside the
 * numbers a row has the waveforms to use, the number of elements and the effects that suit the
 * sound.
 */
#pragma once

#include "factory/invented/waves.h"

#include <array>
#include <cstdint>
#include <string_view>

namespace Factory::invented {

// A parameter that tells sounds apart, and how far voices with the same sound go away from it. A value of 0
// is never varied: what a sound lacks, its voices lack too.
struct SoundParameter {
    // Identifies the parameter only together with the list that it is in. LFO Speed is in both: at
    // index 16 of the element list with a spread of 5, and at index 6 of the common list with a
    // spread of 10. For Piano these hold 30 and 32, so a search by name has to know which of the
    // two it is after.
    std::string_view name;
    // The greatest distance to either side, in the units of the value: Piano has a cutoff of 190,
    // and a spread of 24 gives 166 to 214. Limits aren't part of this type, and a sum can leave
    // the byte: the cutoff of 240 in Pipe Organ could reach 264, and the resonance of 2 in FM
    // Piano could fall to -8. The sum needs a wider signed type and a bound. A spread of 0 is for
    // numbers that select something, such as a filter type or a controller destination, where a
    // neighbouring number is another choice and not a slightly different sound.
    std::uint8_t spread;
};

// The order here is the order of the numbers in Sound::element, and the size sets the length of
// that array. A parameter put in after Filter Type without a new number in the rows would take the
// 190 that is the cutoff of Piano, and each later value would move to the wrong name. One added at
// the end compiles with the old rows, but they then hold 0 for it, and 0 is never varied. The
// count is written out, so it has to be raised as well; entries short of it would have an empty
// name and no spread.
inline constexpr std::array<SoundParameter, 20> elementParameters{{
    {"Filter Type", 0},
    {"Filter Cutoff Frequency", 24},
    {"Filter Resonance/Width/Band", 10},
    {"Filter Cutoff Velocity Sensitivity", 8},
    {"FEG Attack Time", 8},
    {"FEG Decay1 Time", 14},
    {"FEG Decay1 Level", 20},
    {"FEG Decay2 Level", 12},
    {"FEG Depth", 10},
    {"AEG Attack Time", 6},
    {"AEG Decay1 Time", 12},
    {"AEG Decay1 Level", 10},
    {"AEG Decay2 Time", 12},
    {"AEG Decay2 Level", 8},
    {"AEG Release Time", 8},
    {"Level Velocity Sensitivity", 8},
    {"LFO Speed", 5},
    {"LFO AMod Depth", 4},
    {"LFO PMod Depth", 2},
    {"LFO FMod Depth", 6},
}};

// The first controller is the modulation wheel, the fourth an assignable knob.
inline constexpr std::array<SoundParameter, 11> commonParameters{{
    {"Mono/Poly Mode", 0},
    {"Portamento Switch", 0},
    {"Portamento Time", 14},
    {"Volume", 8},
    {"Reverb Send", 8},
    {"Chorus Send", 10},
    {"LFO Speed", 10},
    {"Controller Set1 Destination", 0},
    {"Controller Set1 Depth", 8},
    {"Controller Set4 Destination", 0},
    {"Controller Set4 Depth", 8},
}};

// An aggregate filled by position, so the order of the fields is the order of the columns in the
// table. The braces turn down a constant above 255 at compile time, and also too many numbers in
// an array, but too few are filled up with 0 in silence. The effect fields hold alternatives
// separated by '|': Piano offers 4, 3, 3 and 3, which makes 108 combinations if each is chosen by
// itself. A field without a separator, like the first one of Tone Wheel, is a single choice, and
// "Thru" counts as a choice like the others.
struct Sound {
    // The only thing that tells one row from another, so it has to stay unique in the table. It
    // names a sound and not a voice, even where the same words are also a General MIDI voice, as
    // with Clavi and Brass Section. Comparison is by exact text, including upper and lower case.
    std::string_view name;
    // The group of waveforms that the elements draw on. It isn't a key to the sound: Piano and
    // Layered Piano have the same one, and what separates them is the number of elements, the use
    // of velocity and the parameter values.
    WaveCategory waves;
    // From 2 to 6 for sounds with elements of their own, and 0 for the kit, which has none. Code
    // that divides by this number, for instance to share out velocity among the elements, has to
    // leave out the kit first.
    std::uint8_t elements;
    // Decides what a higher number of elements does. Piano has 3 with ranges of their own, so the
    // strength of the stroke picks which one is heard, while the 4 of Layered Piano sound on every
    // stroke and add up. The sounds that split by velocity have 2 to 4 elements here, the layered
    // ones 3 to 6. For the kit the value is without effect, as there are no elements.
    bool byVelocity; // each element has a velocity range of its own, or all sound together
    // Values in the order of elementParameters, so element[1] is the cutoff. There is one set for
    // the sound, not one for each element: Dance Lead has 6 elements and still 20 numbers. Zeros
    // carry meaning, since they are exempt from the spread. Piano has 0 as its last amplitude
    // level and keeps it, so its notes still die away while held, although the spread there is 8;
    // Electric Bass has 30 in the same place and may get 22 to 38.
    std::array<std::uint8_t, elementParameters.size()> element;
    // Values in the order of commonParameters, for the voice as a whole. In the sounds with
    // elements the first two are either 1, 0 or 0, 1: portamento is switched on just where the
    // mode is 0, as in Solo Strings and Analog Lead. Its time is set even where the switch is 0,
    // so it is varied there too, 64 to between 50 and 78. A controller keeps its destination, and
    // only its depth moves: the wheel of Piano stays at 98, with a depth of 76 to 92.
    std::array<std::uint8_t, commonParameters.size()> common;
    // Effects to choose from.
    std::string_view insertionA, insertionB, chorus, reverb;
};

// A constant, so that the table and the code that looks for this row share one spelling; it has to
// stand before the table, which uses it. The row is an exception: it has no elements, and its 31
// parameter values are all 0 because of the empty braces. These zeros mean that nothing is given.
// Read as settings, they would make a voice with a volume of 0. Only the four effect lists of the
// row hold something to use, so code that goes through all the sounds has to tell it apart by this
// name or by its 0 elements.
inline constexpr std::string_view kitSound = "Kit";

// clang-format off
inline constexpr Sound sounds[] = {
//                                       filter              | filter envelope           | amplitude envelope            |    | LFO             ||                                    wheel    knob
//   name               waves el  by vel   type  cut res  vel   att dec lv1 lv2 depth      att dec lv1 dec lv2 rel          vel  spd amp pit flt    poly port time  vol rev cho  lfo   to dpt   to dpt
    {"Piano",           Ap, 3, true,     {{   4, 190,  4,  84,    0, 70, 170, 140,  82,      0, 90, 104, 100,  0, 56,        92,  30,  0,  0,  0}}, {{1, 0, 64, 118, 24, 10, 32,  98, 84,  99, 74}},
     "Classic Compressor|OSTRA EQ 501|Damper Resonance|Harmonic Enhancer", "Thru|Multi Band Comp|OSTRA Compressor 376", "Symphonic|Delay LR|G Chorus", "Quelta Hall|Marden Stage|Quelta Room"},
    {"Layered Piano",   Ap, 4, false,    {{   4, 170,  4,  78,   20, 80, 170, 150,  78,     12, 96, 110, 104, 40, 70,        84,  26,  0,  0,  6}}, {{1, 0, 64, 108, 40, 36, 28,  73, 80,  98, 76}},
     "Ensemble Detune|Symphonic|Harmonic Enhancer", "Thru|Damper Resonance|Multi Band Comp", "Symphonic|Marden Chorus|Tempo Cross Delay", "Quelta Hall|Pelmo Hall"},
    {"Electric Piano",  Ep, 3, true,     {{   4, 160,  8,  88,    0, 60, 160, 134,  80,      0, 84, 100,  96,  0, 52,        96,  34, 12,  0,  0}}, {{1, 0, 64, 112, 18, 40, 36,  78, 96,  98, 78}},
     "Auto Pan|Tremolo|OSTRA Phaser Mono|OSTRA Phaser Stereo|AMP Simulator 2", "Thru|G Chorus|Classic Compressor", "G Chorus|Symphonic|Tempo Phaser", "Quelta Room|Pelmo Plate|Marden Room"},
    {"FM Piano",        Ep, 4, false,    {{   4, 200,  2,  96,    0, 50, 180, 140,  86,      0, 80,  96,  98,  0, 58,        98,  30,  6,  0,  0}}, {{1, 0, 64, 108, 30, 56, 30,  78, 84,  98, 80}},
     "Ensemble Detune|2 Modulator|Symphonic|Harmonic Enhancer", "Thru|Tempo Delay Stereo|Multi Band Comp", "Symphonic|2 Modulator|Ensemble Detune", "Quelta Hall|Pelmo Plate"},
    {"Clavi",           Kb, 2, true,     {{   2, 176, 16,  80,    0, 46, 150, 120,  88,      0, 70,  96,  76,  0, 30,        90,  38,  0,  0,  0}}, {{1, 0, 64, 114, 12, 12, 34,  98, 90,  99, 84}},
     "OSTRA Touch Wah|OSTRA Pedal Wah|OSTRA Auto Wah|OSTRA Phaser Mono", "Thru|AMP Simulator 1|Classic Compressor", "Tempo Phaser|G Chorus|Classic Flanger", "Quelta Room|Marden Room"},
    {"Synth Keys",      Wv, 3, false,    {{   1, 130, 24,  76,    0, 56, 140, 120,  92,      0, 74, 108,  90, 40, 46,        80,  30,  0,  0,  0}}, {{1, 0, 64, 104, 18, 30, 32,  77, 74,  98, 90}},
     "G Chorus|Tempo Delay Stereo|Ensemble Detune|Lo-Fi", "Thru|Classic Compressor|Tempo Phaser", "Tempo Cross Delay|G Chorus|Symphonic", "Pelmo Plate|Quelta Room"},
    {"Tone Wheel",      Or, 4, false,    {{  21, 230,  0,  64,    0, 64, 255, 255,  64,      2, 64, 127,  64, 127, 14,       64,  34,  0,  0,  0}}, {{1, 0, 64, 104, 14,  0, 36,   1, 96,  65, 78}},
     "Rotary Speaker", "Thru|AMP Simulator 2|Comp Distortion", "Symphonic|Delay LR|Marden Chorus", "Quelta Room|Marden Stage|Quelta Hall"},
    {"Combo Organ",     Or, 3, false,    {{   4, 200,  6,  64,    0, 64, 255, 255,  64,      0, 64, 127,  64, 127, 12,       64,  42,  0,  4,  0}}, {{1, 0, 64, 102, 20, 12, 40,  77, 78,  98, 80}},
     "Rotary Speaker|AMP Simulator 2|Tremolo", "Thru|G Chorus|OSTRA Phaser Mono", "G Chorus|Delay LCR|Classic Flanger", "Marden Room|Pelmo Plate"},
    {"Pipe Organ",      Or, 5, false,    {{  21, 240,  0,  64,    0, 64, 255, 255,  64,     18, 64, 127,  64, 127, 44,       64,  28,  0,  0,  0}}, {{1, 0, 64, 100, 72,  0, 28,  66, 84,  65, 76}},
     "Marden Hall|Early Reflection|OSTRA EQ 501", "Thru|Harmonic Enhancer", "Symphonic|Marden Hall", "Quelta Hall|Pelmo Hall|Space Simulator"},
    {"Synth Organ",     Wv, 3, false,    {{   4, 150, 10,  70,    0, 50, 190, 170,  78,      0, 64, 127,  64, 120, 16,       68,  32,  0,  2,  4}}, {{1, 0, 64, 104, 20, 26, 34,  77, 76,  98, 86}},
     "Symphonic|Tempo Phaser|Rotary Speaker|Ring Modulator", "Thru|Classic Compressor|Tempo Delay Mono", "Tempo Delay Stereo|2 Modulator", "Quelta Room|Pelmo Plate"},

    {"Plucked Guitar",  Gt, 4, true,     {{   4, 186,  6,  88,    0, 60, 160, 130,  84,      0, 84,  92,  92,  0, 50,        94,  32,  0,  0,  0}}, {{1, 0, 64, 112, 26, 16, 30,  77, 72,  98, 76}},
     "Harmonic Enhancer|OSTRA EQ 501|Classic Compressor", "Thru|G Chorus|Early Reflection", "Symphonic|G Chorus|Delay LR", "Quelta Room|Marden Stage|Quelta Hall"},
    {"Clean Guitar",    Gt, 3, true,     {{   4, 170,  8,  86,    0, 60, 156, 130,  82,      0, 82,  98,  90,  0, 44,        90,  34,  0,  0,  0}}, {{1, 0, 64, 110, 20, 32, 34,  77, 74,  98, 80}},
     "AMP Simulator 2|Classic Compressor|OSTRA Compressor 376", "G Chorus|Tremolo|OSTRA Phaser Stereo|Thru", "G Chorus|Tempo Delay Stereo|Delay LCR", "Pelmo Plate|Quelta Room"},
    {"Driven Guitar",   Gt, 2, true,     {{   4, 160, 10,  76,    0, 70, 180, 160,  72,      0, 90, 118, 104, 60, 28,        78,  38,  0,  2,  0}}, {{1, 0, 64,  98, 18, 22, 38,  77, 82,   1, 92}},
     "AMP Simulator 1|Comp Distortion|Comp Distortion Delay", "OSTRA Pedal Wah|Classic Flanger|Noise Gate+Comp+Eq|Thru", "Delay LCR|Tempo Cross Delay|OSTRA Flanger", "Marden Stage|Pelmo Plate"},
    {"Synth Guitar",    Wv, 4, false,    {{   1, 140, 22,  84,    0, 58, 150, 120,  92,      0, 80, 100,  96, 10, 56,        84,  30,  0,  0,  6}}, {{1, 0, 64, 102, 34, 44, 30,  98, 88,  99, 82}},
     "Tempo Phaser|Ensemble Detune|Dynamic Flanger", "Tempo Delay Stereo|Thru|Lo-Fi", "Tempo Cross Delay|2 Modulator", "Quelta Hall|Space Simulator"},

    {"Upright Bass",    Ba, 2, true,     {{   4, 130,  4,  86,    0, 60, 150, 130,  80,      0, 82,  96,  90,  0, 36,        92,  28,  0,  0,  0}}, {{1, 0, 64, 118, 10,  0, 28,  77, 70,  98, 74}},
     "Classic Compressor|OSTRA EQ 501", "Thru|Harmonic Enhancer", "Symphonic|Delay LR", "Quelta Room|Marden Room"},
    {"Electric Bass",   Ba, 2, true,     {{   4, 140,  8,  84,    0, 56, 150, 126,  84,      0, 80, 104,  92, 30, 28,        88,  30,  0,  0,  0}}, {{1, 0, 50, 116,  6,  4, 30,  77, 72,  98, 80}},
     "OSTRA Compressor 376|Classic Compressor|AMP Simulator 2", "Thru|OSTRA EQ 501|OSTRA Touch Wah", "G Chorus|Symphonic", "Quelta Room|Marden Room"},
    {"Synth Bass",      Wv, 3, false,    {{   0,  90, 40,  82,    0, 52, 120, 110, 100,      0, 72, 112,  84, 60, 20,        78,  30,  0,  0,  0}}, {{0, 1, 34, 112,  4,  6, 30,  98, 88,  99, 92}},
     "Comp Distortion|Classic Compressor|Dynamic Filter|Lo-Fi", "Thru|Multi Band Comp|OSTRA Phaser Mono", "Classic Flanger|G Chorus", "Quelta Room|Pelmo Room"},

    {"Solo Strings",    St, 2, true,     {{   4, 170,  4,  84,   24, 60, 200, 190,  74,     26, 70, 120,  70, 112, 40,       82,  40,  4,  6,  0}}, {{0, 1, 28, 108, 40,  8, 40,  77, 86,  73, 80}},
     "Harmonic Enhancer|OSTRA EQ 501|Early Reflection", "Thru|Delay LR Stereo", "Symphonic|Delay LCR", "Quelta Hall|Marden Stage"},
    {"String Ensemble", St, 4, false,    {{   4, 176,  4,  80,   30, 70, 200, 190,  72,     40, 70, 122,  70, 118, 62,       78,  34,  0,  4,  0}}, {{1, 0, 64, 104, 52, 10, 34,  98, 82,  73, 80}},
     "Symphonic|Harmonic Enhancer|OSTRA EQ 501", "Thru|Marden Hall", "Symphonic|Ensemble Detune", "Quelta Hall|Pelmo Hall|Space Simulator"},
    {"Pizzicato",       St, 3, true,     {{   4, 180,  4,  90,    0, 50, 150, 130,  80,      0, 66,  60,  70,  0, 50,        92,  30,  0,  0,  0}}, {{1, 0, 64, 114, 50,  6, 30,  66, 80,  98, 76}},
     "Early Reflection|Harmonic Enhancer", "Thru|Marden Stage", "Symphonic|Delay LR", "Quelta Hall|Marden Hall"},
    {"Synth Strings",   St, 4, false,    {{   1, 136, 16,  72,   40, 74, 180, 170,  80,     46, 70, 120,  70, 114, 66,       72,  30,  0,  3,  8}}, {{1, 0, 64, 100, 44, 50, 30,  98, 84,  99, 78}},
     "Ensemble Detune|Symphonic|OSTRA Phaser Stereo", "Thru|Tempo Phaser|Harmonic Enhancer", "Symphonic|2 Modulator|OSTRA Phaser Stereo", "Quelta Hall|Pelmo Plate"},

    {"Solo Brass",      Br, 3, true,     {{   4, 150,  4,  90,   26, 60, 190, 180,  82,     14, 70, 120,  70, 114, 28,       86,  40,  3,  5,  0}}, {{0, 1, 24, 110, 36,  6, 38,  77, 86,  98, 80}},
     "Classic Compressor|OSTRA EQ 501|Harmonic Enhancer", "Thru|Early Reflection", "Symphonic|Delay LCR", "Marden Stage|Quelta Hall"},
    {"Brass Section",   Br, 4, true,     {{   4, 160,  4,  92,   20, 58, 190, 180,  84,     12, 70, 122,  70, 116, 30,       86,  36,  0,  3,  0}}, {{1, 0, 64, 106, 34,  8, 36,  98, 86,  73, 80}},
     "Multi Band Comp|Harmonic Enhancer|Classic Compressor", "Thru|Early Reflection", "Symphonic|Delay LR", "Marden Stage|Quelta Hall|Pelmo Plate"},
    {"Synth Brass",     Wv, 4, false,    {{   1, 110, 18,  84,   24, 60, 160, 150,  98,      8, 70, 118,  74, 108, 34,       80,  32,  0,  0,  0}}, {{1, 0, 50, 102, 24, 36, 32,  98, 88,  99, 80}},
     "Ensemble Detune|G Chorus|Multi Band Comp", "Thru|Tempo Delay Stereo", "G Chorus|Symphonic|Tempo Cross Delay", "Pelmo Plate|Quelta Hall"},

    {"Saxophone",       Rd, 3, true,     {{   4, 166,  6,  88,   16, 60, 190, 180,  78,     12, 70, 120,  70, 114, 26,       88,  40,  4,  6,  0}}, {{0, 1, 22, 110, 30, 10, 40,  77, 88,  98, 80}},
     "Classic Compressor|OSTRA EQ 501|Harmonic Enhancer", "Thru|Delay LR Stereo", "Delay LCR|Symphonic", "Pelmo Plate|Marden Stage"},
    {"Flute",           Pi, 2, true,     {{   4, 180,  2,  80,   18, 60, 200, 190,  72,     20, 70, 122,  70, 116, 30,       78,  38,  8,  5,  0}}, {{0, 1, 20, 108, 42, 10, 38,  77, 84,  73, 80}},
     "Harmonic Enhancer|Early Reflection|OSTRA EQ 501", "Thru|Tempo Delay Stereo", "Delay LCR|Symphonic", "Quelta Hall|Marden Stage"},
    {"Reeds",           Rd, 2, true,     {{   4, 170,  2,  84,   20, 60, 196, 186,  74,     18, 70, 122,  70, 116, 28,       82,  36,  4,  4,  0}}, {{0, 1, 20, 108, 38,  6, 36,  77, 82,  73, 80}},
     "OSTRA EQ 501|Early Reflection", "Thru|Harmonic Enhancer", "Symphonic|Delay LR", "Quelta Hall|Marden Room"},

    {"Analog Lead",     Wv, 3, false,    {{   0, 130, 30,  76,    8, 60, 170, 150,  90,      0, 70, 122,  74, 116, 26,       72,  40,  0,  3,  0}}, {{0, 1, 44, 102, 22, 26, 40,  77, 88,  98, 88}},
     "Tempo Delay Stereo|Comp Distortion|G Chorus", "Thru|OSTRA Phaser Mono|Classic Compressor", "Tempo Cross Delay|Delay LCR|Classic Flanger", "Pelmo Plate|Quelta Hall"},
    {"Digital Lead",    Wv, 3, false,    {{  15, 180, 14,  80,    4, 56, 180, 160,  82,      0, 70, 120,  76, 112, 30,       76,  38,  0,  4,  4}}, {{0, 1, 30, 100, 26, 30, 38,  77, 86,  99, 84}},
     "Ring Modulator|Tempo Delay Stereo|Lo-Fi|Auto Synth", "Thru|Ensemble Detune|Harmonic Enhancer", "Tempo Cross Delay|Tempo Flanger|2 Modulator", "Pelmo Plate|Space Simulator"},
    {"Dance Lead",      Wv, 6, false,    {{   2, 170, 22,  74,    0, 54, 180, 160,  84,      0, 70, 122,  74, 116, 44,       70,  36,  0,  0,  6}}, {{1, 0, 30,  96, 34, 40, 36,  98, 90,  99, 86}},
     "Ensemble Detune|Slice|Tempo Delay Stereo", "Multi Band Comp|Thru|Tech Modulation", "Tempo Cross Delay|Tempo Phaser|Symphonic", "Quelta Hall|Pelmo Hall"},

    {"Warm Pad",        Wv, 5, false,    {{   1, 108, 12,  70,   60, 80, 180, 170,  86,     66, 74, 120,  80, 116, 80,       68,  24,  0,  2, 10}}, {{1, 0, 64,  96, 52, 50, 24,  98, 84,  99, 78}},
     "Symphonic|Ensemble Detune|OSTRA Phaser Stereo", "Thru|Tempo Phaser|Auto Pan", "Symphonic|2 Modulator|Ensemble Detune", "Quelta Hall|Pelmo Hall|Space Simulator"},
    {"Bright Pad",      Wv, 5, false,    {{   4, 186, 10,  74,   50, 80, 200, 180,  80,     58, 74, 118,  80, 112, 84,       70,  26,  6,  2, 12}}, {{1, 0, 64,  92, 60, 54, 26,  98, 82,  68, 84}},
     "Tempo Phaser|Ensemble Detune|Harmonic Enhancer|Auto Pan", "Tempo Cross Delay|Thru|Slice", "2 Modulator|Tempo Cross Delay|Symphonic", "Space Simulator|Quelta Hall|Pelmo Hall"},
    {"Choir",           Vo, 4, false,    {{   4, 160,  4,  76,   40, 74, 196, 186,  76,     50, 72, 122,  76, 118, 70,       74,  30,  4,  3,  0}}, {{1, 0, 64, 100, 64, 26, 30,  98, 80,  73, 80}},
     "Symphonic|Ensemble Detune|Harmonic Enhancer", "Thru|Marden Hall", "Symphonic|Ensemble Detune", "Quelta Hall|Pelmo Hall|Marden Hall"},

    {"Synth Comp",      Wv, 4, false,    {{   1, 120, 28,  84,    0, 50, 140, 120,  98,      0, 68, 100,  80, 20, 36,        82,  30,  0,  0,  0}}, {{1, 0, 40, 104, 22, 30, 32,  98, 88,  99, 90}},
     "G Chorus|Tempo Delay Stereo|Dynamic Filter|Slice", "Thru|Classic Compressor|Lo-Fi", "Tempo Cross Delay|G Chorus|Tempo Flanger", "Pelmo Plate|Quelta Room"},
    {"Fading Comp",     Wv, 4, false,    {{   1, 140, 16,  78,   30, 90, 170, 130,  86,     24, 98, 112, 108, 10, 74,        76,  26,  0,  0,  8}}, {{1, 0, 40, 100, 40, 44, 26,  98, 84,  73, 84}},
     "Ensemble Detune|Symphonic|Tempo Phaser", "Tempo Cross Delay|Thru|Auto Pan", "2 Modulator|Tempo Cross Delay", "Quelta Hall|Space Simulator"},

    {"Mallet",          Cp, 3, true,     {{   4, 196,  2,  92,    0, 50, 160, 130,  82,      0, 78,  84,  90,  0, 64,        96,  36,  6,  0,  0}}, {{1, 0, 64, 112, 36, 12, 36,  78, 92,  98, 76}},
     "Tremolo|Auto Pan|Early Reflection", "Thru|Harmonic Enhancer", "Symphonic|Delay LR", "Quelta Hall|Marden Stage|Quelta Room"},
    {"Bell",            Cp, 4, false,    {{   4, 216,  2,  90,    0, 70, 180, 150,  76,      0, 96, 100, 106,  0, 86,        90,  26,  6,  0,  0}}, {{1, 0, 64, 100, 56, 28, 26,  78, 84,  73, 76}},
     "Ring Modulator|Ensemble Detune|Harmonic Enhancer", "Thru|Tempo Delay Stereo", "Symphonic|2 Modulator|Tempo Cross Delay", "Quelta Hall|Pelmo Hall|Space Simulator"},
    {"Struck Drum",     Pc, 4, true,     {{   4, 190,  8,  94,    0, 44, 140, 120,  86,      0, 66,  60,  64,  0, 50,        98,  30,  0,  0,  0}}, {{1, 0, 64, 114, 26,  6, 30,  80, 74,  98, 80}},
     "Multi Band Comp|Classic Compressor|Noise Gate+Comp+Eq", "Thru|Lo-Fi|Early Reflection", "Delay LCR|Classic Flanger", "Quelta Room|Marden Room"},
    {"Effect",          Se, 5, false,    {{   8, 150, 26,  70,   60, 90, 200, 130,  94,     50, 90, 118,  96, 100, 90,       66,  16, 10,  8, 24}}, {{1, 0, 64, 100, 60, 40, 14,  80, 90,  98, 90}},
     "Auto Synth|Ring Modulator|Control Delay|Noisy", "Tech Modulation|Auto Pan|Pitch Change|Thru", "Tempo Flanger|Cross Delay|2 Modulator", "Space Simulator|Pelmo Hall"},
    {"Moving Effect",   Me, 5, false,    {{   0, 120, 36,  70,   70, 96, 220, 140,  98,     60, 86, 120,  90, 108, 92,       66,  12,  6,  3, 30}}, {{1, 0, 64,  96, 64, 52, 12,  98, 92,  99, 88}},
     "Tempo Phaser|Tempo Flanger|Auto Synth|Slice", "Tempo Cross Delay|Auto Pan|Thru", "Tempo Flanger|2 Modulator|Tempo Cross Delay", "Space Simulator|Quelta Hall|Pelmo Hall"},
    {"Hit",             Me, 4, false,    {{   4, 200,  8,  90,    0, 60, 160, 130,  80,      0, 74,  80,  80,  0, 60,        94,  30,  0,  0,  0}}, {{1, 0, 64, 112, 44, 10, 30,  66, 84,  98, 78}},
     "Multi Band Comp|Comp Distortion|Early Reflection", "Thru|Lo-Fi", "Delay LCR|Tempo Delay Stereo", "Quelta Hall|Pelmo Plate"},
    {"Vocoder",         Wv, 3, false,    {{   4, 200, 10,  70,    0, 64, 200, 190,  70,      4, 70, 122,  72, 118, 30,       66,  32,  0,  0,  0}}, {{1, 0, 40, 106, 26, 34, 32,  98, 78,  99, 80}},
     "Ensemble Detune|Symphonic", "Thru|Harmonic Enhancer", "Symphonic|Tempo Delay Stereo", "Pelmo Plate|Quelta Hall"},

    // Drum voices have only the effects of it.
    {kitSound,          Dr, 0, false, {}, {},
     "Multi Band Comp|Classic Compressor|Noise Gate+Comp+Eq|OSTRA Compressor 376|Lo-Fi", "Thru|Comp Distortion|Dynamic Filter|Isolator", "Delay LCR|Tempo Cross Delay|Classic Flanger", "Quelta Room|Marden Room|Pelmo Plate|Marden Stage"},
};

// clang-format on

} // namespace Factory::invented
