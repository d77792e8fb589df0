/*
 * Two constant tables hold short display names for effect parameters, one for the insertion
 * effects and one for the vocoder. A name is found in two steps: the effect's type is the index of
 * a row, and the row is searched for the parameter's number. The type itself isn't part of the
 * data, so a row added or removed in the middle would shift the names of all later types. The rows
 * cover types 0 to 54 and, for the vocoder, 0 and 1; a larger type has no row and has to be ruled
 * out before indexing.
 */
#pragma once

#include "console/parameternames.h"

#include <initializer_list>
#include <span>

// How the parameters of a voice's effects are called where a controller or the LFO can move them. Those that
// have no name here are shown by their number.
namespace invented {

// One pair of a row. The number means something only together with the type: 6 is "Time" in row 6,
// "LFO Speed" in row 12 and "Overdrive" in row 28. An empty row, as for Thru, is valid and names
// nothing. The rows are initializer lists, which only refer to their pairs. Those of the constant
// tables last for the whole program, but a list made from braces inside a function loses its pairs
// when the function returns, so it mustn't be handed out from there.
struct ModulationName {
    // In the tables the numbers run from 6 to 21, rising within each row but with gaps, so they
    // can't serve as an index into the row. Row 28 has 6, 9, 10 and 15: a search for 15 passes
    // over three pairs and ends at "Dry/Wet", while one for 7 finds nothing, which is a normal
    // result. Within a row each number stands once; a second pair with the same number would be
    // hidden from a search that stops at the first match.
    int param; // its number in the effect's group
    // Points to a string literal, which lasts for the whole program, so a copied pair stays valid
    // and nothing has to be freed. The names are abbreviated to at most 11 characters, the length
    // of "Sensitivity" and "EQ MidWidth". The text alone identifies no parameter: "FB Level" is
    // number 8 in row 4 but 10 in row 9. Rows can also be nearly alike, as 21 and 22, which share
    // six names and differ by "Spread" at 13. The tables fill the pairs by position, so the number
    // has to stay the first member.
    const char* name;
};

using ModulationNames = std::initializer_list<ModulationName>;

// clang-format off

// By the type of the insertion effect.
inline constexpr ModulationNames insertionModulationNames[] = {
    // 0: Thru
    {},
    {{9, "HPF Cutoff"}, {10, "LPF Cutoff"}, {15, "Dry/Wet "}, {18, "ER/Rev"}, {20, "FB Level"}},
    {{9, "HPF Cutoff"}, {10, "LPF Cutoff"}, {15, "Dry/Wet "}, {18, "ER/Rev"}, {20, "FB Level"}},
    {{9, "HPF Cutoff"}, {10, "LPF Cutoff"}, {15, "Dry/Wet "}, {18, "ER/Rev"}, {20, "FB Level"}},
    {{8, "FB Level"}, {10, "FB Hi Damp"}, {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"},
     {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    {{8, "FB Level"}, {10, "FB Hi Damp"}, {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"},
     {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    {{6, "Time"}, {7, "FB Level"}, {8, "FB Hi Damp"}, {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"},
     {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    {{6, "Time"}, {7, "FB Level"}, {8, "FB Hi Damp"}, {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"},
     {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    {{6, "Time"}, {7, "Rate"}, {8, "FB Level"}, {9, "FB Hi Damp"}, {11, "EQ LoFreq"}, {12, "EQ LoGain"},
     {13, "EQ HiFreq"}, {14, "EQ HiGain"}, {15, "Dry/Wet"}, {16, "Ctrl Type"}},
    {{10, "FB Level"}, {11, "FB Hi Damp"}, {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"},
     {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    // 10: Delay LCR
    {{10, "FB Level"}, {11, "Level C"}, {12, "FB Hi Damp"}, {15, "Dry/Wet"}, {18, "EQ LoFreq"},
     {19, "EQ LoGain"}, {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    {{10, "FB Level"}, {11, "FB Hi Damp"}, {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"},
     {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    {{6, "LFO Speed"}, {8, "PM Depth"}, {9, "FB Level"}, {11, "EQ LoFreq"}, {12, "EQ LoGain"},
     {13, "EQ HiFreq"}, {14, "EQ HiGain"}, {15, "Dry/Wet"}, {16, "EQ MidFreq"}, {17, "EQ MidGain"},
     {18, "EQ MidWidth"}},
    {{6, "LFO Speed"}, {7, "AM Depth"}, {8, "PM Depth"}, {9, "FB Level"}, {11, "EQ LoFreq"},
     {12, "EQ LoGain"}, {13, "EQ HiFreq"}, {14, "EQ HiGain"}, {15, "Dry/Wet"}, {16, "EQ MidFreq"},
     {17, "EQ MidGain"}, {18, "EQ MidWidth"}},
    {{6, "LFO Speed"}, {7, "LFO Depth"}, {8, "FB Level"}, {11, "EQ LoFreq"}, {12, "EQ LoGain"},
     {13, "EQ HiFreq"}, {14, "EQ HiGain"}, {15, "Dry/Wet"}, {16, "EQ MidFreq"}, {17, "EQ MidGain"},
     {18, "EQ MidWidth"}},
    {{6, "LFO Speed"}, {7, "LFO Depth"}, {11, "EQ LoFreq"}, {12, "EQ LoGain"}, {13, "EQ HiFreq"},
     {14, "EQ HiGain"}, {15, "Dry/Wet"}, {16, "EQ MidFreq"}, {17, "EQ MidGain"}, {18, "EQ MidWidth"}},
    {{15, "Dry/Wet"}, {16, "EQ LoFreq"}, {17, "EQ LoGain"}, {18, "EQ HiFreq"}, {19, "EQ HiGain"}},
    {{6, "Speed"}, {7, "Manual"}, {8, "Depth"}, {9, "Feedback"}, {11, "Spread"}, {12, "Mix"}},
    {{6, "LFO Speed"}, {7, "LFO Depth"}, {10, "FB Level"}, {11, "EQ LoFreq"}, {12, "EQ LoGain"},
     {13, "EQ HiFreq"}, {14, "EQ HiGain"}, {15, "Dry/Wet"}, {16, "EQ MidFreq"}, {17, "EQ MidGain"},
     {18, "EQ MidWidth"}, {20, "FB Hi Damp"}, {21, "Analog"}},
    {{6, "LFO Speed"}, {7, "LFO Depth"}, {8, "FB Level"}, {11, "EQ LoFreq"}, {12, "EQ LoGain"},
     {13, "EQ HiFreq"}, {14, "EQ HiGain"}, {15, "Dry/Wet"}, {16, "EQ MidFreq"}, {17, "EQ MidGain"},
     {18, "EQ MidWidth"}},
    // 20: Dynamic Flanger
    {{6, "Sensitivity"}, {8, "FB Level"}, {9, "Atk Time"}, {10, "Rel Time"}, {13, "Dyna Thrsh"},
     {14, "Dyna Level"}, {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"}, {20, "EQ HiFreq"},
     {21, "EQ HiGain"}},
    {{6, "Speed"}, {7, "Manual"}, {8, "Depth"}, {9, "Feedback"}, {10, "Stage"}, {12, "Color"}},
    {{6, "Speed"}, {7, "Manual"}, {8, "Depth"}, {9, "Feedback"}, {10, "Stage"}, {12, "Color"},
     {13, "Spread"}},
    {{6, "LFO Speed"}, {7, "LFO Depth"}, {9, "FB Level"}, {11, "EQ LoFreq"}, {12, "EQ LoGain"},
     {13, "EQ HiFreq"}, {14, "EQ HiGain"}, {15, "Dry/Wet"}, {16, "Stage"}},
    {{6, "Sensitivity"}, {7, "Dyna Level"}, {8, "FB Level"}, {9, "Atk Time"}, {10, "Rel Time"},
     {13, "Dyna Thrsh"}, {15, "Dry/Wet"}, {16, "Stage"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"},
     {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    {{6, "LFO Speed"}, {7, "L/R Depth"}, {8, "F/R Depth"}, {11, "EQ LoFreq"}, {12, "EQ LoGain"},
     {13, "EQ HiFreq"}, {14, "EQ HiGain"}, {16, "EQ MidFreq"}, {17, "EQ MidGain"}, {18, "EQ MidWidth"}},
    {{6, "LFO Speed"}, {7, "AM Depth"}, {8, "PM Depth"}, {11, "EQ LoFreq"}, {12, "EQ LoGain"},
     {13, "EQ HiFreq"}, {14, "EQ HiGain"}, {16, "EQ MidFreq"}, {17, "EQ MidGain"}, {18, "EQ MidWidth"}},
    {{6, "Rotor Slow"}, {7, "Horn Slow"}, {8, "RotorFast"}, {9, "Horn Fast"}, {10, "Rotor Time"},
     {11, "Horn Time"}, {12, "Drive R"}, {13, "Drive H"}, {14, "R/H "}, {16, "EQ LoFreq"}, {17, "EQ LoGain"},
     {18, "EQ HiFreq"}, {19, "EQ HiGain"}},
    {{6, "Overdrive"}, {9, "Presence"}, {10, "Out Level"}, {15, "Dry/Wet"}},
    {{6, "Overdrive"}, {8, "LPF Cutoff"}, {9, "Out Level"}, {15, "Dry/Wet"}},
    // 30: Comp Distortion
    {{6, "Overdrive"}, {7, "EQ LoFreq"}, {8, "EQ LoGain"}, {9, "LPF Cutoff"}, {10, "Out Level"},
     {12, "EQ MidFreq"}, {13, "EQ MidGain"}, {14, "EQ MidWidth"}, {15, "Dry/Wet"}, {16, "Edge"},
     {17, "Attack"}, {18, "Release"}, {19, "Threshold"}, {20, "Ratio"}},
    {{6, "Overdrive"}, {9, "Presence"}, {10, "Out Level"}, {14, "FB Level"}, {15, "Dry/Wet"},
     {16, "Delay Mix"}, {17, "FB Hi Damp"}, {18, "Compress"}},
    {{6, "In Level"}, {7, "Out Level"}, {8, "Ratio"}, {9, "Attack"}, {10, "Release"}},
    {{6, "Attack"}, {7, "Release"}, {8, "Threshold"}, {9, "Ratio"}, {10, "Out Level"}},
    {{6, "Lo Atk"}, {7, "Lo Thr"}, {8, "Lo Ratio"}, {9, "Lo Gain"}, {10, "Mid Atk"}, {11, "Mid Thr"},
     {12, "Mid Ratio"}, {13, "Mid Gain"}, {14, "Hi Atk"}, {15, "HiThr"}, {16, "Hi Ratio"}, {17, "Hi Gain"},
     {18, "Divide Lo"}, {19, "Divide Hi"}, {20, "Release"}},
    {{6, "Speed"}, {7, "Bottom"}, {8, "Top"}, {9, "Reso"}, {12, "Overdrive"}, {13, "Output"}},
    {{6, "Sensitivity"}, {7, "Bottom"}, {8, "Top"}, {9, "Reso "}, {12, "Overdrive"}, {13, "Output"},
     {16, "Attack "}},
    {{6, "Pedal Ctrl"}, {7, "Bottom"}, {8, "Top"}, {9, "Reso "}, {12, "Overdrive"}, {13, "Output"}},
    {{6, "Sample Frq"}, {7, "Word Lngth"}, {8, "Gain"}, {9, "PreCutoff"}, {11, "PreReso"}, {15, "Dry/Wet"}},
    {{6, "Mod Depth"}, {7, "Mod Speed"}, {8, "Mod FB"}, {9, "Mod Mix"}, {10, "Drive"}, {11, "AM Speed"},
     {12, "AM Depth"}, {13, "LPF Cutoff"}, {14, "LPF Reso"}, {15, "Dry/Wet"}, {16, "EQ Freq"},
     {17, "EQ Gain"}, {18, "EQ Width"}},
    // 40: Digital Turntable
    {{7, "ClickLevel"}, {9, "Noise Spd"}, {10, "Noise Dpth"}, {11, "Dry Send"}, {12, "Noise LPF"},
     {13, "NoiseLPFQ"}, {14, "Noise Lvl"}, {16, "Dry Level"}, {17, "Dry LPF "}},
    {{6, "Coarse"}, {7, "Fine"}, {9, "LFO Depth"}, {10, "LFO Speed"}, {11, "HPF Cutoff"}, {12, "LPF Cutoff"},
     {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"}, {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    {{6, "Sensitivity"}, {7, "HPF Cutoff"}, {8, "LPF Cutoff"}, {9, "Atk Time"}, {10, "Rel Time"},
     {13, "Dyna Thrsh"}, {14, "Dyna Level"}, {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"},
     {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    {{7, "Sensitivity"}, {8, "Dyna Level"}, {9, "Reso"}, {10, "AttckTime"}, {11, "Rel Time"},
     {14, "Dyna Thrsh"}, {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"}, {20, "EQ HiFreq"},
     {21, "EQ HiGain"}},
    {{6, "Mod Speed"}, {8, "Mod Depth"}, {9, "Mod Dpth R"}, {10, "HPF Cutoff"}, {11, "LPF Cutoff"},
     {12, "Time"}, {14, "Delay Lvl"}, {15, "Dry Mix Lvl"}, {16, "FB Level"}, {17, "FB Lvl R"},
     {18, "AM Speed"}, {20, "AM Depth"}},
    {{6, "Switch"}, {7, "Low Level"}, {8, "Mid Level"}, {9, "High Level"}, {10, "Low Mute"}, {11, "Mid Mute"},
     {12, "High Mute"}},
    {{7, "Gate Time"}, {9, "Pan AEGLvl"}, {10, "Pan Depth"}, {11, "Divide Lvl"}, {13, "Drive"},
     {15, "Dry/Wet"}, {18, "EQ LoFreq"}, {19, "EQ LoGain"}, {20, "EQ HiFreq"}, {21, "EQ HiGain"}},
    {{6, "Mod Speed"}, {7, "Mod Depth"}, {8, "Mod Gain"}, {9, "Mod Mix"}, {10, "HPF Cutoff"},
     {11, "LPF Cutoff"}, {12, "LPF Reso"}, {13, "Time"}, {15, "Dry/Wet"}, {16, "FB Level"}, {17, "FB Lvl R"},
     {18, "FB Hi Damp"}, {19, "FB Hi DampR"}},
    {{7, "EQ1 Gain"}, {10, "EQ2 Gain"}, {13, "EQ3 Gain"}, {16, "EQ4 Gain"}, {18, "EQ5 Gain"}, {19, "Output"}},
    {{6, "HPF Cutoff"}, {7, "Drive"}, {8, "Mix Level"}},
    // 50: Talking Modulator
    {{6, "Vowel"}, {7, "Move Spd"}, {8, "Drive"}, {9, "Out Level"}},
    {{21, "Damper"}},
    {{9, "FB Level 1"}, {13, "FB Lvl 2"}, {15, "Dry/Wet"}, {16, "Pan 1"}, {17, "Out Lvl 1"}, {18, "Pan 2"},
     {19, "Out Lvl 2"}},
    {{10, "FB Level"}, {11, "HPF Cutoff"}, {12, "LPF Cutoff"}, {15, "Dry/Wet"}, {18, "FB Hi Damp"}},
    {{6, "Comp Atk"}, {7, "Comp Rel"}, {8, "Comp Thrsh"}, {9, "Comp Ratio"}, {10, "Comp OutLvl"},
     {11, "EQ LoFreq"}, {12, "EQ LoGain"}, {13, "EQ HiFreq"}, {14, "EQ HiGain"}, {16, "Gate Atk"},
     {17, "Gate Rel"}, {18, "Gate Thrsh"}, {19, "EQ MidFreq"}, {20, "EQ MidGain"}, {21, "EQ MidWidth"}},
};

// By the type of the vocoder.
inline constexpr ModulationNames vocoderModulationNames[] = {
    {},
    {{7, "FrmOffs"}, {8, "VocoAtk"}, {9, "VocoRel"}, {13, "HpfLvl"}, {15, "Dry/Wet"}, {18, "NoisLvl"}},
};

// clang-format on

} // namespace invented
