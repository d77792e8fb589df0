#pragma once

#include <cstdint>
#include <string_view>

namespace Factory::invented {

// The categories of waveforms, as the instrument numbers them.
enum WaveCategory : std::uint8_t {
    NoWave,
    Ap,
    Ep,
    Kb,
    Cp,
    Or,
    Gt,
    Ba,
    St,
    Br,
    Rd,
    Pi,
    Vo,
    Wv,
    Me,
    Se,
    Pc,
    Dr
};

// Each of the subjects has a waveform of each kind.
struct WaveSet {
    WaveCategory category;
    std::string_view kinds;
    std::string_view subjects;
};

// clang-format off
inline constexpr WaveSet waveSets[] = {
    {Ap, "p L|p R|mp L|mp R|mf L|mf R|f L|f R|ff L|ff R|Key Off|Pedal",
     "Grand|Bright Grand|Stage Grand|Upright|Felt Piano|Saloon|Piano Body"},
    {Ep, "p|mp|mf|f|ff|Key Off|Noise|Amped",
     "Tine|Old Tine|Reed EP|Hard Reed EP|FM Tine|FM Body|FM Hard|Stage EP|Toy EP"},
    {Kb, "p|mp|mf|f|ff|Key Off|L|R",
     "Clavi|Clavi Mute|Clavi Amp|Harpsichord|Harpsi 4ft|Spinet|Pulse Key|Accordion|Musette|Melodeon"},
    {Cp, "p|mf|f|Roll|L|R",
     "Vibes|Vibes Bow|Marimba|Xylophone|Glocken|Celesta|Music Box|Tubular Bell|Hand Bell|Church Bell|Steel Pan|"
     "Kalimba|Timpani|Crotales"},
    {Or, "L|R|Slow|Fast|Soft|Click",
     "Drawbar 16|Drawbar 8|Drawbar 4|Drawbar 2|All Bars|Percussion 2nd|Percussion 3rd|Key Click|Combo Flute|Combo Reed|"
     "Principal|Full Plenum|Flute Stop|Trumpet Stop|Mixture|Sine Organ"},
    {Gt, "p|mp|mf|f|Slide|Hammer|Mute|Harmonic|Noise|Off",
     "Nylon|Steel|12-String|Single Coil|Jazz Box|Bridge|Crunch|Lead Guitar|Power Chord|Bottleneck|Banjo|"
     "Mandolin|Ukulele|Sitar|Oud|Harp"},
    {Ba, "p|mf|f|Slide|Mute|Dead|Harmonic|Off",
     "Upright|Finger Bass|Pick Bass|Slap Thumb|Slap Pull|Fretless|Flatwound|Saw Bass|Square Bass|FM Bass|Sub Bass"},
    {St, "Long L|Long R|Short L|Short R|Tremolo L|Tremolo R|Trill|Attack",
     "Violin|Viola|Cello|Contrabass|Violins|Violas|Cellos|Basses|Section|Chamber|Pizzicato|Erhu|Old Tape|"
     "Ensemble"},
    {Br, "p|mf|f|Short|Fall|Doit|Swell|Mute",
     "Trumpet|Flugelhorn|Trombone|Bass Trombone|French Horn|Tuba|Trumpets|Trombones|Horns|Brass Section|Big Band|"
     "Synth Brass"},
    {Rd, "p|mf|f|Growl|Short|Breath",
     "Soprano Sax|Alto Sax|Tenor Sax|Baritone Sax|Sax Section|Clarinet|Bass Clarinet|Oboe|English Horn|Bassoon|Duduk|"
     "Shanai"},
    {Pi, "p|mf|f|Flutter|Short|Breath",
     "Flute|Alto Flute|Piccolo|Recorder|Pan Flute|Shakuhachi|Tin Whistle|Ocarina|Bottle|Bagpipe|Harmonica"},
    {Vo, "L|R|Soft|Loud|Short|Attack",
     "Aah|Ooh|Eeh|Mmh|Doo|Daa|Boys Aah|Boys Ooh|Female Aah|Male Aah|Gospel|Whisper|Scat|Formant|Robot|Chant"},
    {Wv, "1|2|3|4|5|6|7|8|9|10|11|12",
     "Saw|Square|Pulse|Triangle|Sine|Sync|PWM|Super Saw|Detuned Saw|FM Wave|Digital|Vector|Formant Wave|Spectrum|Noise|"
     "Resonant|Ring|Bit Wave|Organ Wave|Hollow|Glass Wave|Analog Mix"},
    {Me, "1|2|3|4|5|6|7|8",
     "Orchestra Hit|Stab|Sweep|Reverse|Riser|Impact|Atmosphere|Shimmer|Drone|Texture"},
    {Se, "1|2|3|4|5|6",
     "Wind|Rain|Thunder|Sea|Bird|Engine|Train|Applause|Telephone|Laser|Radio|Machine|Scratch|Glass Break|Footsteps|Heartbeat|Crowd|Bubbles"},
    {Pc, "p|mf|f|Roll|Short|Slap",
     "Conga Low|Conga High|Bongo Low|Bongo High|Timbale|Cajon|Djembe|Tabla|Taiko|Agogo|Cowbell|Guiro|Maracas|Cabasa|"
     "Clave|Woodblock|Triangle Bell|Castanets"},
};

// Behind them come the drums, the same number of each until all waveforms have a name.
inline constexpr std::uint16_t waveSum = 2764; // with the one that is none
inline constexpr std::uint16_t drumWaves = 40; // of each piece

// What the keys of a drum voice play: the piece, its place between left and right, how long it sounds, what goes
// into the reverb, and the group within which one key silences the other.
struct DrumPiece {
    std::string_view name;
    std::uint8_t pan, decay, reverb, group;
};
inline constexpr DrumPiece drumPieces[] = {
    {"Kick",          64, 50,  20, 0}, {"Kick Hard",     64, 52,  16, 0}, {"Snare",        66, 54,  70, 0},
    {"Snare Rim",     66, 46,  70, 0}, {"Side Stick",    70, 44,  64, 0}, {"Brush",        66, 58,  60, 0},
    {"Snare Roll",    66, 76,  70, 0}, {"Clap",          60, 52,  84, 0}, {"Hi-Hat Closed", 84, 40, 30, 1},
    {"Hi-Hat Pedal",  84, 38,  30, 1}, {"Hi-Hat Open",   84, 70,  40, 1}, {"Tom Floor",    34, 66,  74, 0},
    {"Tom Low",       46, 64,  74, 0}, {"Tom Mid",       64, 62,  74, 0}, {"Tom High",     82, 60,  74, 0},
    {"Crash",         40, 96,  80, 0}, {"Crash Dark",    92, 96,  80, 0}, {"Ride",         38, 90,  60, 0},
    {"Ride Cup",      38, 84,  60, 0}, {"China",         98, 92,  80, 0}, {"Splash",       54, 74,  78, 0},
    {"Tambourine",    50, 56,  70, 0}, {"Shaker",        90, 44,  50, 0}, {"Conga",        46, 58,  66, 0},
    {"Bongo",         80, 54,  66, 0}, {"Cowbell",       74, 52,  56, 0}, {"Sticks",       64, 40,  60, 0},
    {"Noise Hit",     64, 60,  84, 0},
};

// The piece on each of the 73 keys, from C0 to C6.
inline constexpr std::uint8_t drumKeys[73] = {
//   C   C#  D   D#  E   F   F#  G   G#  A   A#  B
    27,  7,  5,  26, 5,  6,  3,  26, 27, 2,  1,  1,  // C0
     0,  4,  2,  7,  3,  11, 8,  11, 9,  12, 10, 13, // C1
    13, 15, 14, 17, 19, 18, 21, 20, 25, 16, 27, 17,  // C2
    24, 24, 23, 23, 23, 14, 12, 25, 25, 22, 22, 27,  // C3
    27, 22, 22, 26, 26, 26, 24, 23, 27, 21, 22, 21,  // C4
    25, 20, 16, 10,  9,  8,  7,  5,  4,  3,  2,  1,  // C5
     0,
};
// clang-format on

} // namespace Factory::invented
