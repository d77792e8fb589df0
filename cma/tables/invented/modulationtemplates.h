#pragma once

#include "cma/tables/effecttables.h"

// The ready-made sounds of choruses, flangers, phasers, tremolo and rotary speaker.
// A column holds the raw values of one parameter slot, under its name in short.
namespace CMA::invented {

// clang-format off

inline constexpr EffectTemplate gChorusTemplates[5] = {
//              Spd  -  PM  FB  Ofs  LoF  LoG  HiF  HiG  D/W  MiF  MiG  MiQ  -  In
    {"Basic",  {  7, 0, 54, 64,  28,  22,  64,  46,  64,  64,  34,  64,  10, 0,  1}},
    {"Fast",   { 26, 0, 34, 70,  20,  22,  64,  46,  64,  64,  34,  64,  10, 0,  1}},
    {"Deep",   {  5, 0, 96, 74,  41,  20,  66,  46,  65,  74,  32,  64,  10, 0,  1}},
    {"Mist",   {  3, 0, 72, 52,  55,  18,  61,  52,  68,  78,  36,  62,   7, 0,  1}},
    {"Bright", {  9, 0, 48, 68,  22,  24,  61,  50,  69,  64,  42,  66,  10, 0,  1}},
};

inline constexpr EffectTemplate twoModulatorTemplates[9] = {
//                   Spd   AM   PM  FB  Ofs  LoF  LoG  HiF  HiG  D/W  MiF  MiG  MiQ  -  In
    {"Basic",       {  8,  40,  44, 64,  25,  22,  64,  46,  64,  64,  34,  64,  10, 0,  1}},
    {"Fast",        { 33,  30,  24, 68,  17,  22,  64,  46,  64,  64,  34,  64,  10, 0,  1}},
    {"Deep",        {  6,  64,  92, 74,  38,  20,  65,  46,  65,  74,  34,  64,  10, 0,  1}},
    {"Mist",        {  3,  88,  60, 54,  52,  18,  61,  52,  68,  80,  36,  62,   7, 0,  1}},
    {"Multi",       { 15,  56,  70, 78,  33,  22,  64,  48,  66,  70,  34,  64,  10, 0,  1}},
    {"Panning Mod", { 11, 120,  20, 64,  10,  22,  64,  46,  64,  84,  34,  64,  10, 0,  0}},
    {"Vibrator",    { 58,  16,  64, 64,   8,  22,  64,  46,  64, 127,  34,  64,  10, 0,  0}},
    {"Wonder",      {  4, 104, 104, 88,  46,  20,  64,  51,  68,  82,  30,  61,   7, 0,  1}},
    {"Shimmer",     { 46,  72,  18, 44,  13,  25,  60,  53,  70,  72,  44,  66,  10, 0,  1}},
};

inline constexpr EffectTemplate mardenChorusTemplates[5] = {
//              Spd  Dpt   FB  Ofs  -  LoF  LoG  HiF  HiG  D/W  MiF  MiG  MiQ  -  In
    {"Basic",  {  8,  52,  64,  26, 0,  22,  64,  46,  64,  64,  34,  64,  10, 0,  1}},
    {"Fast",   { 32,  28,  68,  18, 0,  22,  64,  46,  64,  64,  34,  64,  10, 0,  1}},
    {"Deep",   {  6, 100,  72,  39, 0,  20,  65,  46,  65,  74,  34,  64,  10, 0,  1}},
    {"Slow",   {  2,  76,  64,  33, 0,  22,  64,  46,  64,  68,  34,  64,  10, 0,  1}},
    {"Flangy", {  5,  60, 108,   8, 0,  24,  62,  50,  67,  64,  38,  66,  10, 0,  1}},
};

inline constexpr EffectTemplate symphonicTemplates[5] = {
//              Spd  Dpt  Ofs  -  -  LoF  LoG  HiF  HiG  D/W  MiF  MiG  MiQ
    {"Basic",  { 10,  60,  36, 0, 0,  22,  64,  46,  64,  64,  34,  64,  10}},
    {"Fast",   { 28,  36,  26, 0, 0,  22,  64,  46,  64,  64,  34,  64,  10}},
    {"Deep",   {  8, 108,  49, 0, 0,  20,  65,  46,  65,  76,  34,  64,  10}},
    {"Slow",   {  3,  72,  41, 0, 0,  22,  64,  46,  64,  68,  34,  64,  10}},
    {"Analog", { 12,  84,  54, 0, 0,  18,  67,  43,  58,  74,  32,  65,   7}},
};

inline constexpr EffectTemplate ensembleDetuneTemplates[4] = {
//                  Det   L   R  Sprd  -  -  -  -  -  D/W  LoF  LoG  HiF  HiG
    {"Basic",      { 72, 26, 38,  100, 0, 0, 0, 0, 0,  64,  22,  64,  46,  64}},
    {"Soft Wide",  { 69, 48, 65,  127, 0, 0, 0, 0, 0,  68,  20,  64,  44,  61}},
    {"Deep Wide",  { 80, 56, 76,  127, 0, 0, 0, 0, 0,  76,  18,  66,  46,  64}},
    {"Stereo Sim", { 66,  4, 70,  110, 0, 0, 0, 0, 0,  56,  22,  64,  48,  65}},
};

inline constexpr EffectTemplate modelledFlangerTemplates[4] = {
//                 Spd  Man  Dpt   FB  Type  Sprd  Mix
    {"Basic",     {109,  63,  63,  63,    0,   63,  63}},
    {"Deep Mod1", { 50,  40, 118,  92,    0,   90,  96}},
    {"Deep Mod2", { 26,  84, 124, 104,    1,  127, 100}},
    {"Mad Mod",   {196,  70, 100, 120,    2,   64, 120}},
};

inline constexpr EffectTemplate classicFlangerTemplates[4] = {
//                     Spd  Dpt  Wav  Ofs   FB  LoF  LoG  HiF  HiG  D/W  MiF  MiG  MiQ  Phs  Damp  Ana
    {"Basic",         {  5,  72,   0,  30, 140,  22,  64,  46,  64,  64,  34,  64,  10,  94,    9,   2}},
    {"Flange Chorus", {  9,  56,   1,  72, 112,  22,  64,  46,  64,  64,  34,  64,  10,  94,   10,   4}},
    {"Psychedelic",   {  2, 120,   1,  13,  22,  20,  66,  48,  66,  74,  32,  66,  10, 124,    8,   8}},
    {"Jet",           {  1, 127,   0,   6, 184,  24,  61,  51,  68,  70,  42,  67,  10,  64,   10,   3}},
};

inline constexpr EffectTemplate tempoFlangerTemplates[5] = {
//                     Spd  Dpt   FB  Ofs  Rst  LoF  LoG  HiF  HiG  D/W  MiF  MiG  MiQ  Phs
    {"Deep Mod",      { 17, 110, 104,  14,   2,  22,  64,  46,  64,  64,  34,  64,  10,  94}},
    {"Flange Chorus", { 14,  52,  74,  31,   0,  22,  64,  46,  64,  64,  34,  64,  10,  94}},
    {"Metallic",      { 21,  84, 122,   4,   0,  25,  61,  51,  69,  68,  42,  67,  10, 124}},
    {"Psychedelic",   { 29, 120,  14,  10,   2,  20,  66,  48,  66,  74,  32,  66,  10, 124}},
    {"Jet",           { 21, 127, 118,   1,   1,  24,  61,  52,  68,  70,  42,  66,  10,  64}},
};

inline constexpr EffectTemplate dynamicFlangerTemplates[4] = {
//                 Sens  Ofs   FB  Att  Rel  Crv  Dir  Thr  Offs  D/W  -  -  LoF  LoG  HiF  HiG
    {"Follow",    {  70,  40,  94,   7,  71,  64,   0,  20,    0,  74, 0, 0,  22,  64,  46,  64}},
    {"Reverse",   {  76,  90,  98,  12,  76,  64,   1,  20,   10,  74, 0, 0,  22,  64,  46,  64}},
    {"Distorted", { 110,  24, 122,   1,  56,  30,   0,   8,   20,  84, 0, 0,  24,  67,  48,  69}},
    {"Sync",      {  92,  56,  18,   2,  44,  96,   0,  32,    0,  78, 0, 0,  22,  64,  50,  66}},
};

inline constexpr EffectTemplate modelledPhaserMonoTemplates[20] = {
//                    Spd  Man  Dpt  FB  Stg  Mode  Colr
    {"E Piano",      { 82,  64,  72, 34,   0,    0,   64}},
    {"Orange90",     {108,  70,  96, 40,   0,    0,   64}},
    {"Two Phase",    {138,  54,  84, 20,   2,    2,   80}},
    {"Deep Six",     { 59,  60, 112, 70,   1,    1,   72}},
    {"Deep Eight",   { 42,  58, 118, 78,   2,    1,   76}},
    {"Lite Eight",   { 96,  72,  60, 24,   2,    2,   48}},
    {"Deep Sweeper", {  4,  48, 127, 92,   3,    0,   90}},
    {"Orange100",    {119,  66, 104, 58,   0,    1,   64}},
    {"Red Twelve",   { 68,  62, 100, 84,   4,    1,   84}},
    {"Blue Sixteen", { 28,  56, 110, 88,   5,    1,   70}},
    {"Clavi1",       {125,  80,  76, 62,   1,    1,   56}},
    {"Clavi2",       {167,  74,  58, 44,   0,    0,   64}},
    {"E.Guitar1",    { 94,  68,  88, 50,   0,    0,   64}},
    {"E.Guitar2",    {140,  64,  70, 66,   1,    1,   60}},
    {"E.Guitar3",    { 48,  58, 106, 74,   2,    2,   88}},
    {"Vibrato1",     {215,  64,  40,  0,   0,    2,   64}},
    {"Vibrato2",     {226,  70,  52,  8,   1,    2,   64}},
    {"Vibrato3",     {206,  60,  74, 14,   2,    0,   64}},
    {"Ambience1",    { 14,  84,  48, 16,   4,    0,   64}},
    {"Ambience2",    { 25,  90,  64, 30,   5,    2,   64}},
};

inline constexpr EffectTemplate modelledPhaserStereoTemplates[15] = {
//                    Spd  Man  Dpt  FB  Stg  Mode  Colr  Sprd
    {"Deep Sweeper", {  4,  48, 127, 92,   3,    0,   90,  100}},
    {"E.Piano1",     { 82,  64,  72, 34,   0,    0,   64,   90}},
    {"E.Piano2",     {110,  70,  64, 28,   1,    0,   64,  127}},
    {"Clavi1",       {125,  80,  76, 62,   1,    1,   56,   70}},
    {"Clavi2",       {167,  74,  58, 44,   0,    0,   64,   96}},
    {"E.Guitar1",    { 94,  68,  88, 50,   0,    0,   64,   80}},
    {"E.Guitar2",    {140,  64,  70, 66,   1,    1,   60,   64}},
    {"E.Guitar3",    { 48,  58, 106, 74,   2,    1,   88,  112}},
    {"Deep Six",     { 59,  60, 112, 70,   1,    1,   72,   84}},
    {"Deep Eight",   { 42,  58, 118, 78,   2,    1,   76,   96}},
    {"Vibrato1",     {215,  64,  40,  0,   0,    1,   64,    0}},
    {"Vibrato2",     {226,  70,  52,  8,   1,    0,   64,   32}},
    {"Vibrato3",     {206,  60,  74, 14,   2,    0,   64,   64}},
    {"Ambience1",    { 14,  84,  48, 16,   2,    0,   64,  127}},
    {"Ambience2",    { 25,  90,  64, 30,   3,    1,   64,  127}},
};

inline constexpr EffectTemplate tempoPhaserTemplates[2] = {
//                  Spd  Dpt  Shft   FB  Rst  LoF  LoG  HiF  HiG  D/W  Stg  Diff
    {"Basic",      { 17,  72,   64, 100,   2,  22,  64,  46,  64,  64,   6,    1}},
    {"Deep Phase", { 21, 118,   40, 120,   2,  20,  66,  47,  65,  72,  10,    1}},
};

inline constexpr EffectTemplate dynamicPhaserTemplates[3] = {
//               Sens  Offs   FB  Att  Rel  Crv  Dir  Thr  -  D/W  Stg  -  LoF  LoG  HiF  HiG
    {"Follow",  {  72,   20,  98,   7,  71,  64,   0,  20, 0,  84,   6, 0,  22,  64,  46,  64}},
    {"Reverse", {  80,   70, 104,  12,  76,  64,   1,  20, 0,  88,   8, 0,  22,  64,  46,  64}},
    {"Light",   {  48,   30,  76,  17,  80,  64,   0,  28, 0,  64,   4, 0,  22,  64,  48,  65}},
};

inline constexpr EffectTemplate autoPanTemplates[5] = {
//                  Spd  L/R  F/R  Dir  Wav  LoF  LoG  HiF  HiG  -  MiF  MiG  MiQ  -  In
    {"E Piano",    { 50,  72,   0,   0,   1,  22,  64,  46,  64, 0,  34,  64,  10, 0,  1}},
    {"Smooth",     { 12,  90,  20,   0,   1,  22,  64,  46,  64, 0,  34,  64,  10, 0,  1}},
    {"Oval",       { 17, 110,  64,   3,   1,  22,  64,  46,  64, 0,  34,  64,  10, 0,  0}},
    {"Right Turn", { 23, 120,  96,   4,   0,  22,  64,  46,  64, 0,  34,  64,  10, 0,  0}},
    {"Super Slow", {  2, 127,  32,   0,   0,  22,  64,  46,  64, 0,  34,  64,  10, 0,  1}},
};

inline constexpr EffectTemplate tremoloTemplates[6] = {
//                      Spd   AM  PM  -  -  LoF  LoG  HiF  HiG  -  MiF  MiG  MiQ  Phs  In
    {"Fast",           { 64,  80,  0, 0, 0,  22,  64,  46,  64, 0,  34,  64,  10,  64,  1}},
    {"Slow",           { 37,  72,  0, 0, 0,  22,  64,  46,  64, 0,  34,  64,  10,  64,  1}},
    {"Super Fast",     { 90, 100,  4, 0, 0,  22,  64,  48,  65, 0,  34,  64,  10,  64,  1}},
    {"Stereo Vibrato", { 58,  24, 56, 0, 0,  22,  64,  46,  64, 0,  34,  64,  10, 124,  1}},
    {"Spring",         { 68,  64, 20, 0, 0,  20,  62,  45,  67, 0,  38,  67,  10,  94,  0}},
    {"Relax",          { 18,  54,  8, 0, 0,  20,  66,  45,  62, 0,  34,  64,  10, 104,  1}},
};

inline constexpr EffectTemplate rotarySpeakerTemplates[5] = {
//                   R sl  H sl  R fa  H fa  R ac  H ac  R dr  H dr  R/H  -  LoF  LoG  HiF  HiG  Mic  Spd
    {"Basic",       {  14,   16,   61,   65,   64,   30,   24,   30,  64, 0,  18,  64,  46,  64,  94,   0}},
    {"Horn Mic",    {  13,   17,   59,   67,   70,   24,    8,   40, 104, 0,  22,  60,  48,  67,  84,   0}},
    {"Light",       {  11,   12,   57,   60,   80,   40,    0,    0,  74, 0,  18,  64,  48,  65, 104,   0}},
    {"Heavy Rotor", {  17,   14,   66,   62,   48,   36,   78,   50,  34, 0,  14,  69,  43,  62,  91,   0}},
    {"Fast First",  {  14,   16,   63,   67,   52,   20,   30,   44,  68, 0,  18,  64,  47,  66,  97,   1}},
};

// clang-format on

} // namespace CMA::invented
