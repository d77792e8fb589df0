#pragma once

#include "cma/tables/effecttables.h"

// The ready-made sounds of distortions, compressors, wahs, filters and all others.
// A column holds the raw values of one parameter slot, under its name in short.
namespace CMA::invented {

// clang-format off

inline constexpr EffectTemplate ampSimulator1Templates[13] = {
//                    Drv  Dev  Spk  Pres  Out  -  -  -  -  D/W
    {"Stack1",       { 62,   2,   1,   12,  46, 0, 0, 0, 0, 127}},
    {"Stack2",       { 80,   3,   1,   14,  38, 0, 0, 0, 0, 127}},
    {"Twin Boost",   { 40,   1,   3,   15,  60, 0, 0, 0, 0, 127}},
    {"Old Amp",      { 34,   1,   2,    6,  64, 0, 0, 0, 0, 127}},
    {"Transistor",   { 50,   0,   2,   13,  52, 0, 0, 0, 0, 127}},
    {"Modern",       { 92,   3,   1,   17,  32, 0, 0, 0, 0, 127}},
    {"US-Clean",     {  8,   1,   3,   14,  82, 0, 0, 0, 0, 127}},
    {"J-Clean",      {  4,   0,   0,   16,  88, 0, 0, 0, 0, 127}},
    {"Fuzz",         { 96,   4,   2,   10,  28, 0, 0, 0, 0, 127}},
    {"Small Blues",  { 46,   1,   2,    9,  56, 0, 0, 0, 0, 127}},
    {"Buzzy Bottom", { 74,   4,   1,    4,  40, 0, 0, 0, 0, 104}},
    {"Beat Crunch",  { 54,   2,   4,   12,  50, 0, 0, 0, 0,  88}},
    {"Beat Drive",   { 70,   3,   5,   15,  42, 0, 0, 0, 0,  94}},
};

inline constexpr EffectTemplate ampSimulator2Templates[8] = {
//                  Drv  Amp  LPF  Out  -  -  -  -  -  D/W
    {"Stack1",     { 60,   1,  48,  56, 0, 0, 0, 0, 0, 127}},
    {"Stack2",     { 86,   1,  50,  44, 0, 0, 0, 0, 0, 127}},
    {"Combo",      { 42,   2,  49,  68, 0, 0, 0, 0, 0, 127}},
    {"Crunch",     { 54,   2,  51,  60, 0, 0, 0, 0, 0, 127}},
    {"Hi Gain",    {116,   1,  51,  34, 0, 0, 0, 0, 0, 127}},
    {"British",    { 72,   1,  47,  50, 0, 0, 0, 0, 0, 127}},
    {"Tube Drive", { 64,   3,  46,  58, 0, 0, 0, 0, 0, 127}},
    {"Tube Clean", { 14,   3,  52,  90, 0, 0, 0, 0, 0, 127}},
};

inline constexpr EffectTemplate compDistortionTemplates[6] = {
//                  Drv  LoF  LoG  LPF  Out  -  MiF  MiG  MiQ  D/W  Edge  Att  Rel  Thr  Rat
    {"Basic",      { 56,  20,  66,  48,  62, 0,  34,  66,  10, 127,   70,   4,  10, 103,   4}},
    {"Booster",    { 30,  18,  67,  52,  86, 0,  38,  67,   7, 127,   50,   2,   8, 107,   3}},
    {"School Boy", { 74,  22,  62,  46,  54, 0,  36,  69,  10, 127,   84,   7,   9,  99,   5}},
    {"Detroit",    { 48,  16,  68,  45,  64, 0,  32,  67,   7, 127,   60,  10,  11, 105,   4}},
    {"Long Lead",  { 98,  20,  64,  49,  46, 0,  37,  70,   9, 127,   96,   1,  17,  91,   7}},
    {"80s Clean",  {  6,  18,  62,  56, 100, 0,  43,  61,   7, 127,   20,   3,  10,  97,   6}},
};

inline constexpr EffectTemplate compDistortionDelayTemplates[8] = {
//                   Drv  Dev  Spk  Pres  Out     L     R  FB T   FB  D/W  Mix  Damp  Comp
    {"Hard1",       { 78,   3,   1,   14,  17, 2800, 4200, 4200,  88, 127,  40,    7,   64}},
    {"Hard2",       { 90,   3,   1,   17,  20, 1900, 3800, 3800,  94, 127,  46,    6,   80}},
    {"Grunge",      { 96,   4,   2,    8,  18, 1100, 1300, 1300,  74, 127,  20,    5,   70}},
    {"Voodoo",      { 70,   4,   1,   10,  24, 4600, 4800, 4800, 104, 127,  56,    5,   50}},
    {"Texas",       { 44,   1,   2,   12,  38, 1500, 1650, 1650,  78, 127,  30,    6,   58}},
    {"Rockabilly",  { 26,   1,   3,   13,  52, 1200, 1200, 1200,  70, 127,  60,    7,   40}},
    {"LA Session",  { 36,   2,   1,   15,  42, 3600, 4800, 4800,  90, 127,  44,    8,   90}},
    {"Thin Techno", { 84,   0,   4,   18,  30, 1250, 2500, 2500, 100, 114,  50,    9,  100}},
};

inline constexpr EffectTemplate modelledCompressorTemplates[16] = {
//                         In  Out  Rat  Att  Rel  Mtr
    {"Basic",            {106, 106,   2,  83,  83,   0}},
    {"Comp Sustainer",   {137, 100,   3,  55, 147,   1}},
    {"60sDrumKit",       {126, 113,   3,  25,  61,   0}},
    {"Natural Kick",     {100, 126,   1, 124,  72,   0}},
    {"Old Piano",        {113, 109,   2,  96, 116,   0}},
    {"Valve Tone Bass",  {121, 116,   1, 105, 102,   0}},
    {"Hard Basic",       {136, 104,   4,  41,  83,   1}},
    {"Fast Atk + Boost", {126, 136,   2,  15,  67,   0}},
    {"Soft Atk + Boost", {116, 141,   1, 138,  98,   0}},
    {"Attack & Tight",   {121, 121,   3, 151,  38,   0}},
    {"Hard Atk + Boost", {141, 136,   4, 163,  54,   1}},
    {"Vocal Comp 117x",  {116, 112,   1,  54, 119,   1}},
    {"Unplugged",        {104, 116,   0, 113, 125,   0}},
    {"Attack Comp",      {124, 115,   2, 173,  77,   1}},
    {"Punchy Master",    { 92, 108,   0, 163,  90,   0}},
    {"Pinched",          {159,  92,   4,  10, 171,   1}},
};

inline constexpr EffectTemplate classicCompressorTemplates[9] = {
//                        Att  Rel  Thr  Rat  Out
    {"Basic",            {  9,   9, 103,   3,  90}},
    {"Attack",           { 19,   7,  99,   4,  96}},
    {"For Vintage Keys", { 14,  12, 101,   3, 100}},
    {"Pack Comp",        {  4,  11,  93,   5,  84}},
    {"Gate",             {  0,   2, 113,   9,  74}},
    {"Tight Pop Rhythm", {  7,   6, 105,   4,  98}},
    {"Cutting Comp",     {  2,   7,  97,   6,  88}},
    {"Basic Bass",       { 12,  10, 107,   4, 104}},
    {"Old Record Piano", {  1,  16,  87,   7,  78}},
};

inline constexpr EffectTemplate multiBandCompTemplates[7] = {
//                     LAt  LTh  LRa  LGa  MAt  MTh  MRa  MGa  HAt  HTh  HRa  HGa  XLo  XHi  Rel
    {"Basic",         { 14, 103,   3,  68,  10, 103,   3,  67,   5, 101,   3,  68,  20,  44,  10}},
    {"Maximizer",     { 12,  97,   5,  72,   9,  97,   5,  71,   4,  95,   5,  72,  19,  46,   8}},
    {"Wild",          {  4,  89,   7,  76,   2,  91,   7,  74,   1,  89,   7,  76,  22,  43,   6}},
    {"Attacky",       { 22,  99,   4,  70,  21,  99,   4,  69,  19,  97,   4,  71,  20,  45,   7}},
    {"Hard",          {  7,  93,   6,  73,   4,  95,   6,  72,   2,  93,   6,  72,  21,  44,   7}},
    {"Hip Club",      { 17,  95,   5,  75,  14, 105,   2,  65,   7,  97,   4,  71,  16,  48,   9}},
    {"Slap Bass(ch)", {  9,  97,   5,  71,  16, 103,   3,  64,   1,  93,   5,  73,  18,  42,   8}},
};

inline constexpr EffectTemplate gateCompressorEqTemplates[1] = {
//             Att  Rel  Thr  Rat  Out  LoF  LoG  HiF  HiG  -  G at  G re  G th  MiF  MiG  MiQ
    {"Basic", {  7,  10, 103,   3,  96,  16,  62,  52,  66, 0,    1,   11,   71,  42,  66,  10}},
};

inline constexpr EffectTemplate modelledAutoWahTemplates[3] = {
//                Spd  Bot  Top  Reso  Wav  Type  Drv  Out
    {"Low",      {102,   0, 112,   68,   0,    2,   2,  64}},
    {"High",     {135,  10, 127,   66,   0,    0,   1,  64}},
    {"For Bass", { 77,   0,  96,   60,   1,    3,   6,  66}},
};

inline constexpr EffectTemplate modelledTouchWahTemplates[4] = {
//                Sens  Bot  Top  Reso  Dir  Type  Drv  Out  -  -  Att
    {"Follow",   {  61,   0, 127,   64,   0,    0,   2,  64, 0, 0,  64}},
    {"Hi Q",     {  56,   8, 120,   82,   0,    1,   1,  58, 0, 0,  65}},
    {"For Bass", {  48,   0, 100,   62,   0,    3,   8,  66, 0, 0,  63}},
    {"Reverse",  {  66,  10, 127,   68,   1,    1,   2,  64, 0, 0,  64}},
};

inline constexpr EffectTemplate modelledPedalWahTemplates[2] = {
//            Ped  Bot  Top  Reso  Dir  Type  Drv  Out
    {"Low",  {  0,   0, 120,   64,   0,    2,   1,  64}},
    {"High", {  0,   0, 127,   67,   0,    0,   1,  64}},
};

inline constexpr EffectTemplate loFiTemplates[4] = {
//                 Rate  Bits  Gain  LPF  Type  Reso  Asgn  Emph  -  D/W  -  -  -  -  In
    {"Lo-Fi",     {   3,   10,   67,  51,    1,   10,    2,    0, 0,  94, 0, 0, 0, 0,  1}},
    {"Old Phone", {   5,    8,   70,  44,    3,   24,    1,    1, 0, 127, 0, 0, 0, 0,  0}},
    {"Overload",  {   2,    6,   78,  53,    4,   30,    4,    1, 0, 104, 0, 0, 0, 0,  1}},
    {"Max Lo-Fi", {  13,    4,   72,  46,    5,   16,    6,    0, 0, 127, 0, 0, 0, 0,  0}},
};

inline constexpr EffectTemplate noisyTemplates[3] = {
//                     Dpt  Spd   FB  Mix  Drv  AM s   AM  LPF  Reso  D/W  EQ F  EQ G  EQ Q
    {"Noisy",         { 70,  11,  84,  74,  64,    0,   0,  49,   20,  64,   36,   67,   10}},
    {"Tremolo Noise", { 48,  17,  72,  64,  40,   61, 100,  47,   14,  74,   32,   64,    7}},
    {"Fuzz Noise",    {100,  36, 110,  94, 118,    7,  20,  45,   40,  84,   38,   72,   14}},
};

inline constexpr EffectTemplate digitalTurntableTemplates[3] = {
//                        Dens  Clk  Tone  Spd  Dpt  Send  LPF   Q  Nois  -  Dry  D LP
    {"Old Record1",      {   2,  64,    2,  12,  40,   10,  48, 10,   44, 0, 110,   50}},
    {"Old Record2",      {   4,  92,    4,   8,  70,   28,  45, 16,   64, 0, 100,   46}},
    {"Short Wave Radio", {   1,  20,    6,  42, 110,   60,  41, 60,   80, 0,  90,   42}},
};

inline constexpr EffectTemplate ringModulatorTemplates[4] = {
//               Crs  Fine  Wav  Dpt  Spd  HPF  LPF  -  -  D/W  -  -  LoF  LoG  HiF  HiG
    {"Basic",   { 84,   64,   1,  20,  17,   4,  54, 0, 0,  64, 0, 0,  22,  64,  46,  64}},
    {"Slow",    { 15,   64,   0,  64,   3,   0,  57, 0, 0,  84, 0, 0,  22,  64,  46,  64}},
    {"Tremolo", { 36,   64,   1,   0,   0,   0,  58, 0, 0, 104, 0, 0,  22,  64,  46,  64}},
    {"Crazy",   {109,   84,   5, 120,  68,  16,  56, 0, 0, 108, 0, 0,  24,  61,  50,  68}},
};

inline constexpr EffectTemplate dynamicRingModulatorTemplates[4] = {
//                  Sens  HPF  LPF  Att  Rel  Crv  Dir  Thr  Offs  D/W  -  -  LoF  LoG  HiF  HiG
    {"Basic",      {  72,   4,  54,   7,  71,  64,   0,  20,   20,  64, 0, 0,  22,  64,  46,  64}},
    {"Metallic",   {  96,  18,  57,   2,  63,  40,   0,  16,   60,  74, 0, 0,  25,  60,  51,  69}},
    {"Sputter",    { 124,  14,  52,   0,  30, 110,   1,  36,   90,  88, 0, 0,  22,  64,  48,  66}},
    {"Sharp Edge", { 110,  22,  59,   0,  46,  20,   0,  28,   40,  80, 0, 0,  28,  62,  53,  70}},
};

inline constexpr EffectTemplate dynamicFilterTemplates[4] = {
//              Type  Sens  Offs  Reso  Att  Rel  Crv  Dir  Thr  D/W  -  -  LoF  LoG  HiF  HiG
    {"Basic",  {   0,   70,   20,   60,   7,  71,  64,   0,  20, 127, 0, 0,  22,  64,  46,  64}},
    {"HiPass", {   1,   64,   16,   50,   7,  75,  64,   0,  20, 127, 0, 0,  22,  64,  46,  64}},
    {"LoPass", {   0,   92,    8,   84,   3,  66,  50,   0,  16, 127, 0, 0,  20,  66,  46,  64}},
    {"Squish", {   2,  104,   30,  100,   1,  50,  90,   1,  24, 114, 0, 0,  22,  64,  48,  67}},
};

inline constexpr EffectTemplate autoSynthTemplates[3] = {
//                     Spd  Wave  Dpt  D R  HPF  LPF  Time  T R  Dly  Dry   FB  FB R  AM s  AM w  AM  Inv
    {"Echo",          { 10,    0,  20,  74,  10,  52, 2800,  84,  90, 100,  94,   64,    0,    1,  0,   0}},
    {"Space Walking", {  3,    1,  80,  34,  18,  54, 3400,  24, 110,  60, 108,   54,    5,    1, 64,   1}},
    {"Roboto Delay",  { 71,    4,  96,  88,  22,  48, 1250,  76, 100,  70, 114,   80,   66,    4, 90,   1}},
};

inline constexpr EffectTemplate isolatorTemplates[3] = {
//                On  Low  Mid  High  L mu  M mu  H mu
    {"Mid Only", { 1,   0, 100,    0,    1,    0,    1}},
    {"Near",     { 1,  76, 110,   58,    0,    0,    0}},
    {"Flat",     { 1, 100, 100,  100,    0,    0,    0}},
};

inline constexpr EffectTemplate sliceTemplates[4] = {
//                  Len  Gate  AEG  Min  Pan  Min  Type  Drv  Phs  D/W  -  -  LoF  LoG  HiF  HiG
    {"Slice Beat", {  3,   50,   4,   0,   0,   0,    0,   0,  64, 127, 0, 0,  22,  64,  46,  64}},
    {"8th Pan",    {  1,   90,   2,  40, 120,  60,    1,   0,  64, 114, 0, 0,  22,  64,  46,  64}},
    {"16th Mute",  {  3,   30,   0,   0,  60,   0,    2,  10,  94, 127, 0, 0,  22,  64,  48,  65}},
    {"Rock",       {  1,   70,   1,  30,  40,  30,    3,  70,  64, 104, 0, 0,  20,  67,  47,  66}},
};

inline constexpr EffectTemplate techModulationTemplates[5] = {
//                   Spd  Dpt  Gain  Mix  HPF  LPF  Reso  Time  T R  D/W   FB  FB R  Damp  D R
    {"Star Train",  { 17,  70,   80,  74,  10,  53,   20, 1800,  84,  64,  94,   64,    8,  64}},
    {"Numerator",   { 85,  96,   90,  88,  18,  50,   50,  625,  52,  74, 108,   56,    7,  66}},
    {"Active Dist", { 33,  60,  124,  94,  14,  48,   30,  300,  72,  80,  84,   68,    6,  63}},
    {"Astonish",    {  5, 120,  100, 104,  22,  56,   80, 4800,  14,  76, 116,   74,    9,  61}},
    {"Drift Armor", {  2,  88,   70,  82,   6,  46,   14, 7000, 124,  70, 102,   44,    5,  65}},
};

inline constexpr EffectTemplate modelledEqTemplates[3] = {
//                     F1   G1  Q2  F2   G2  Q3  F3   G3  Q4   F4   G4   F5   G5  Out
    {"Flat",          {48, 180, 30, 72, 180, 30, 72, 180, 30,  72, 180,  90, 180, 180}},
    {"Radio Speaker", {60,  60, 12, 68, 210, 18, 80, 240, 18,  92, 200,  98,  60, 180}},
    {"Dance Bd & Sn", {28, 230, 18, 51, 140, 24, 83, 200, 18, 100, 210, 112, 220, 160}},
};

inline constexpr EffectTemplate harmonicEnhancerTemplates[3] = {
//                HPF  Drv  Mix
    {"Edge",     { 40,  64,  50}},
    {"Hi Edge",  { 49,  72,  60}},
    {"Mid Edge", { 34,  56,  44}},
};

inline constexpr EffectTemplate talkingModulatorTemplates[1] = {
//             Vow  Spd  Drv  Out
    {"Basic", {  0,  64,  70,  64}},
};

inline constexpr EffectTemplate damperResonanceTemplates[1] = {
//             HPF  LPF  LoF  LoG  Reso  Resp  -  -  -  D/W  -  -  -  -  -  Ctrl
    {"Basic", { 10,  54,  18,  64,   60,   70, 0, 0, 0,  34, 0, 0, 0, 0, 0,    0}},
};

inline constexpr EffectTemplate pitchChangeTemplates[8] = {
//                 P 1  F 1  Dl 1  FB 1  P 2  F 2  Dl 2  FB 2  -  D/W  Pn 1  Ou 1  Pn 2  Ou 2
    {"Detune",    { 64,  72,    0,   64,  64,  56,    7,   64, 0,  60,   14,   90,  114,   90}},
    {"Oct Echo",  { 76,  64,  127,   94,  52,  64,   95,   88, 0,  48,   34,   80,   94,   80}},
    {"Octaver",   { 52,  64,    0,   64,  40,  64,    0,   64, 0,  58,   64,  100,   64,   50}},
    {"Plus 4th",  { 69,  64,    0,   64,  69,  68,    9,   64, 0,  60,   24,   90,  104,   70}},
    {"Minus 4th", { 59,  64,    0,   64,  59,  60,    9,   64, 0,  60,   24,   90,  104,   70}},
    {"Oval",      { 71,  68,   57,  100,  59,  60,   76,  100, 0,  54,    1,   84,  127,   84}},
    {"Step Up",   { 66,  64,   79,  116,  66,  64,  121,  116, 0,  52,   14,   90,  114,   90}},
    {"Step Down", { 62,  64,   79,  116,  62,  64,  121,  116, 0,  52,   14,   90,  114,   90}},
};

inline constexpr EffectTemplate vocoderTemplates[1] = {
//              Shft  Offs  Att  Rel  Gate  Thr  HPF  H ou  -  D/W  Mic  Inst  Nois  Out
    {"Basic", {   64,   64,   0,   1,    1,  73,  44,   40, 0, 127, 100,  110,   20,  96,
//              B1  B2  B3  B4  B5  B6  B7  B8  B9  B10
                64, 64, 64, 64, 64, 64, 66, 66, 67,  67}},
};

// The master effect works on the whole mix, with more care.
inline constexpr EffectTemplate masterCompDistortionDelayTemplates[8] = {
//                   Drv  Dev  Spk  Pres  Out     L     R  FB T   FB  D/W  Mix  Damp  Comp
    {"Hard1",       { 39,   3,   1,   14,  10, 2800, 4200, 4200,  88, 127,  28,    7,   64}},
    {"Hard2",       { 45,   3,   1,   17,  12, 1900, 3800, 3800,  94, 127,  32,    6,   80}},
    {"Grunge",      { 48,   4,   2,    8,  11, 1100, 1300, 1300,  74, 127,  14,    5,   70}},
    {"Voodoo",      { 35,   4,   1,   10,  14, 4600, 4800, 4800, 104, 127,  39,    5,   50}},
    {"Texas",       { 22,   1,   2,   12,  23, 1500, 1650, 1650,  78, 127,  21,    6,   58}},
    {"Rockabilly",  { 13,   1,   3,   13,  31, 1200, 1200, 1200,  70, 127,  42,    7,   40}},
    {"LA Session",  { 18,   2,   1,   15,  25, 3600, 4800, 4800,  90, 127,  31,    8,   90}},
    {"Thin Techno", { 42,   0,   4,   18,  18, 1250, 2500, 2500, 100, 114,  35,    9,  100}},
};

inline constexpr EffectTemplate masterModelledCompressorTemplates[16] = {
//                         In  Out  Rat  Att  Rel  Mtr
    {"Basic",            { 94, 114,   2,  83,  83,   0}},
    {"Comp Sustainer",   {125, 108,   3,  55, 147,   1}},
    {"60sDrumKit",       {114, 121,   3,  25,  61,   0}},
    {"Natural Kick",     { 88, 134,   1, 124,  72,   0}},
    {"Old Piano",        {101, 117,   2,  96, 116,   0}},
    {"Valve Tone Bass",  {109, 124,   1, 105, 102,   0}},
    {"Hard Basic",       {124, 112,   4,  41,  83,   1}},
    {"Fast Atk + Boost", {114, 144,   2,  15,  67,   0}},
    {"Soft Atk + Boost", {104, 149,   1, 138,  98,   0}},
    {"Attack & Tight",   {109, 129,   3, 151,  38,   0}},
    {"Hard Atk + Boost", {129, 144,   4, 163,  54,   1}},
    {"Vocal Comp 117x",  {104, 120,   1,  54, 119,   1}},
    {"Unplugged",        { 92, 124,   0, 113, 125,   0}},
    {"Attack Comp",      {112, 123,   2, 173,  77,   1}},
    {"Punchy Master",    { 80, 116,   0, 163,  90,   0}},
    {"Pinched",          {147, 100,   4,  10, 171,   1}},
};

inline constexpr EffectTemplate masterMultiBandCompTemplates[7] = {
//                     LAt  LTh  LRa  LGa  MAt  MTh  MRa  MGa  HAt  HTh  HRa  HGa  XLo  XHi  Rel
    {"Basic",         { 14, 109,   3,  66,  10, 109,   3,  65,   5, 107,   3,  66,  20,  44,  10}},
    {"Maximizer",     { 12, 103,   5,  68,   9, 103,   5,  67,   4, 101,   5,  68,  19,  46,   8}},
    {"Wild",          {  4,  95,   7,  70,   2,  97,   7,  69,   1,  95,   7,  70,  22,  43,   6}},
    {"Attacky",       { 22, 105,   4,  67,  21, 105,   4,  66,  19, 103,   4,  67,  20,  45,   7}},
    {"Hard",          {  7,  99,   6,  68,   4, 101,   6,  68,   2,  99,   6,  68,  21,  44,   7}},
    {"Hip Club",      { 17, 101,   5,  69,  14, 111,   2,  64,   7, 103,   4,  67,  16,  48,   9}},
    {"Slap Bass(ch)", {  9, 103,   5,  67,  16, 109,   3,  64,   1,  99,   5,  68,  18,  42,   8}},
};

inline constexpr EffectTemplate masterDynamicFilterTemplates[4] = {
//              Type  Sens  Offs  Reso  Att  Rel  Crv  Dir  Thr  D/W  -  -  LoF  LoG  HiF  HiG
    {"Basic",  {   0,   48,   32,   36,   7,  71,  64,   0,  28, 127, 0, 0,  22,  64,  46,  64}},
    {"HiPass", {   1,   64,   16,   50,   7,  75,  64,   0,  20, 127, 0, 0,  22,  64,  46,  64}},
    {"LoPass", {   0,   92,    8,   84,   3,  66,  50,   0,  16, 127, 0, 0,  20,  66,  46,  64}},
    {"Squish", {   2,  104,   30,  100,   1,  50,  90,   1,  24, 114, 0, 0,  22,  64,  48,  67}},
};

// clang-format on

} // namespace CMA::invented
