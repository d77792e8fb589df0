#pragma once

#include "cma/tables/effecttables.h"

// The ready-made sounds of reverbs and delays.
// A column holds the raw values of one parameter slot, under its name in short.
namespace CMA::invented {

// clang-format off

inline constexpr EffectTemplate queltaHallTemplates[5] = {
//                   Time  Diff  Init  HPF  LPF  Size  High  Low  Dec
    {"Basic",       {  26,   10,    0,   0,  43,   30,    8,  12,  51}},
    {"Small Hall",  {  14,    9,    4,   6,  45,   18,    7,  11,  38}},
    {"Clean",       {  19,    8,   13,  14,  48,   24,    8,   9,  44}},
    {"Church",      {  50,   10,   25,   0,  42,   31,    6,  13,  60}},
    {"Bright Hall", {  23,    9,    9,  16,  53,   28,   10,   9,  48}},
};

inline constexpr EffectTemplate queltaRoomTemplates[4] = {
//                Time  Diff  Init  HPF  LPF  Size  High  Low  Dec
    {"Basic",    {   2,    9,    0,   8,  50,   19,    7,  10,  26}},
    {"Basement", {   6,    7,    2,   6,  43,   14,    5,  12,  32}},
    {"Garage",   {  11,    5,    6,  10,  47,   23,    6,  10,  40}},
    {"Bedroom",  {   0,    8,    0,  12,  44,    8,    4,   9,  14}},
};

inline constexpr EffectTemplate pelmoHallTemplates[5] = {
//                 Time  Diff  Init  HPF  LPF  -  -  -  -  -  Dly  Dens  E/R  Damp  FB
    {"Basic",     {  21,   10,   13,   6,  49, 0, 0, 0, 0, 0,  25,    3,  74,    8, 84}},
    {"Big Hall",  {  40,   10,   29,   4,  47, 0, 0, 0, 0, 0,  49,    4,  88,    7, 90}},
    {"Backstage", {  13,    7,    5,  10,  44, 0, 0, 0, 0, 0,  11,    2,  56,    6, 76}},
    {"Ballad",    {  31,   10,   41,  12,  50, 0, 0, 0, 0, 0,  35,    4,  82,    8, 82}},
    {"Light",     {  11,    8,    8,  15,  52, 0, 0, 0, 0, 0,  15,    2,  64,    9, 72}},
};

inline constexpr EffectTemplate pelmoRoomTemplates[4] = {
//             Time  Diff  Init  HPF  LPF  -  -  -  -  -  Dly  Dens  E/R  Damp  FB
    {"Basic", {   5,    9,    2,   8,  50, 0, 0, 0, 0, 0,   6,    3,  64,    8, 74}},
    {"Open",  {  10,    8,    6,  11,  53, 0, 0, 0, 0, 0,  14,    2,  76,    9, 70}},
    {"Wide",  {  14,   10,    9,   6,  49, 0, 0, 0, 0, 0,  20,    4,  82,    7, 80}},
    {"Tight", {   1,   10,    0,  14,  48, 0, 0, 0, 0, 0,   2,    4,  44,    6, 64}},
};

inline constexpr EffectTemplate pelmoPlateTemplates[5] = {
//                    Time  Diff  Init  HPF  LPF  -  -  -  -  -  Dly  Dens  E/R  Damp   FB
    {"Basic",        {  15,   10,    2,  14,  52, 0, 0, 0, 0, 0,   6,    4,  94,    9,  78}},
    {"Bright Vocal", {  18,   10,   19,  19,  56, 0, 0, 0, 0, 0,  20,    4, 100,   10,  76}},
    {"Smooth Vocal", {  22,   10,   23,  17,  49, 0, 0, 0, 0, 0,  25,    4,  98,    7,  82}},
    {"Short Bright", {   6,   10,    0,  20,  57, 0, 0, 0, 0, 0,   2,    4,  92,   10,  70}},
    {"Metal Splash", {  29,    4,    0,  25,  59, 0, 0, 0, 0, 0,   5,    1, 108,   10, 104}},
};

inline constexpr EffectTemplate mardenHallTemplates[5] = {
//                 Time  Diff  Init  HPF  LPF  -  -  -  -  D/W  Dly  Dens  E/R  Damp  FB
    {"Basic",     {  19,    9,   10,   8,  48, 0, 0, 0, 0,  44,  22,    3,  72,    8, 80}},
    {"Big Hall",  {  35,   10,   25,   4,  46, 0, 0, 0, 0,  50,  44,    4,  86,    7, 88}},
    {"Backstage", {  12,    7,    4,  10,  44, 0, 0, 0, 0,  36,  10,    2,  54,    6, 74}},
    {"Light",     {  10,    8,    6,  15,  52, 0, 0, 0, 0,  30,  13,    2,  64,    9, 70}},
    {"Gymnasium", {  47,    5,   33,  14,  45, 0, 0, 0, 0,  48,  56,    1,  76,    5, 98}},
};

inline constexpr EffectTemplate mardenRoomTemplates[4] = {
//             Time  Diff  Init  HPF  LPF  -  -  -  -  D/W  Dly  Dens  E/R  Damp  FB
    {"Basic", {   6,    9,    2,   8,  49, 0, 0, 0, 0,  40,   7,    3,  62,    8, 74}},
    {"Open",  {  11,    8,    6,  11,  52, 0, 0, 0, 0,  42,  15,    2,  74,    9, 70}},
    {"Wide",  {  15,   10,    9,   6,  48, 0, 0, 0, 0,  46,  22,    4,  80,    7, 80}},
    {"Tight", {   2,   10,    0,  14,  47, 0, 0, 0, 0,  34,   3,    4,  42,    6, 64}},
};

inline constexpr EffectTemplate mardenStageTemplates[3] = {
//             Time  Diff  Init  HPF  LPF  -  -  -  -  D/W  Dly  Dens  E/R  Damp  FB
    {"Basic", {  16,    8,    8,   8,  50, 0, 0, 0, 0,  42,  18,    3,  64,    8, 82}},
    {"Small", {   7,    8,    3,  12,  48, 0, 0, 0, 0,  36,   8,    3,  50,    7, 74}},
    {"Big",   {  30,   10,   20,   6,  49, 0, 0, 0, 0,  48,  38,    4,  78,    8, 90}},
};

inline constexpr EffectTemplate spaceSimulatorTemplates[7] = {
//                  Time  Diff  Init  HPF  LPF  Wid  Hgt  Dpt  Wall  -  Dly  Dens  E/R  Damp   FB  Type
    {"Tunnel",     {  48,    4,   10,  12,  44,  25,  21, 104,    6, 0,  25,    2,  70,    6, 106,    0}},
    {"Basement",   {   8,    6,    3,   8,  42,  34,  15,  43,   12, 0,   9,    3,  60,    5,  86,    1}},
    {"Canyon",     {  56,    2,  102,   6,  48, 104,  93, 104,   30, 0, 127,    0,  84,    7, 112,    2}},
    {"White Room", {  13,    9,    5,  14,  53,  39,  25,  44,    2, 0,  13,    4,  72,   10,  78,    3}},
    {"Small Room", {   3,    8,    1,  12,  48,  19,  15,  22,    8, 0,   3,    3,  52,    7,  70,    4}},
    {"Live Room",  {   9,    9,    4,  10,  52,  43,  25,  50,   14, 0,  10,    4,  64,    9,  76,    5}},
    {"3 Walls",    {   5,    3,    7,  15,  51,  57,  34,  50,   20, 0,  15,    1,  40,    8,  82,    6}},
};

inline constexpr EffectTemplate earlyReflectionTemplates[5] = {
//                Type  Size  Diff  Init  FB  HPF  LPF  -  -  D/W  Live  Dens  Damp
    {"Close",    {   0,   12,    8,    3, 64,   4,  53, 0, 0,  44,    4,    3,    9}},
    {"Far",      {   1,   64,   10,   29, 70,  10,  48, 0, 0,  56,    7,    3,    6}},
    {"Reverse",  {   3,   48,    9,    5, 64,   8,  52, 0, 0,  76,    6,    3,    8}},
    {"Gate",     {   4,   36,   10,    0, 64,   4,  54, 0, 0,  64,    8,    3,   10}},
    {"70s Gate", {   4,   24,    6,    2, 74,  16,  46, 0, 0,  68,    9,    2,    5}},
};

inline constexpr EffectTemplate crossDelayTemplates[4] = {
//                  L>R   R>L  FB  In  Damp  -  -  -  -  D/W  -  -  LoF  LoG  HiF  HiG
    {"Basic",     {2500, 2500, 84,  2,    8, 0, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Short",     {1100, 1400, 78,  2,    9, 0, 0, 0, 0,  36, 0, 0,  22,  64,  46,  64}},
    {"Long",      {4800, 4800, 90,  0,    7, 0, 0, 0, 0,  38, 0, 0,  20,  62,  45,  62}},
    {"Very Long", {8200, 8000, 96,  0,    6, 0, 0, 0, 0,  34, 0, 0,  20,  61,  44,  60}},
};

inline constexpr EffectTemplate tempoCrossDelayTemplates[5] = {
//                       L>R  R>L  FB  In  Damp  Lag  -  -  -  D/W  -  -  LoF  LoG  HiF  HiG
    {"4beat Echo",      { 11,  11, 86,  2,    8,  64, 0, 0, 0,  38, 0, 0,  22,  64,  46,  64}},
    {"Dotted 8th Echo", { 10,  10, 90,  0,    8,  64, 0, 0, 0,  38, 0, 0,  22,  63,  46,  64}},
    {"8beat Echo",      {  8,   8, 82,  2,    9,  64, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Triplet Echo",    {  9,   9, 86,  0,    8,  64, 0, 0, 0,  38, 0, 0,  22,  64,  46,  63}},
    {"2beat Echo",      { 14,  14, 92,  2,    7,  64, 0, 0, 0,  34, 0, 0,  20,  62,  45,  62}},
};

inline constexpr EffectTemplate tempoDelayMonoTemplates[9] = {
//                       Time   FB  Damp  L/R  Lag  -  -  -  -  D/W  -  -  LoF  LoG  HiF  HiG
    {"4beat Echo",      {  11,  88,    8,  64,  64, 0, 0, 0, 0,  38, 0, 0,  22,  64,  46,  64}},
    {"Mono Out 4beat",  {  11,  88,    7,  65,  64, 0, 0, 0, 0,  36, 0, 0,  22,  62,  45,  62}},
    {"Dotted 8th Echo", {  10,  92,    8,  64,  64, 0, 0, 0, 0,  38, 0, 0,  22,  64,  46,  64}},
    {"8beat Echo",      {   8,  82,    9,  64,  64, 0, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Mono Out Dot8",   {  10,  92,    7,  65,  64, 0, 0, 0, 0,  36, 0, 0,  22,  62,  45,  62}},
    {"Mono Out 8beat",  {   8,  82,    8,  65,  64, 0, 0, 0, 0,  38, 0, 0,  22,  62,  45,  62}},
    {"Triplet Echo",    {   9,  86,    8,  64,  64, 0, 0, 0, 0,  38, 0, 0,  22,  64,  46,  64}},
    {"Triplet Mono",    {   9,  86,    7,  65,  64, 0, 0, 0, 0,  36, 0, 0,  22,  62,  45,  62}},
    {"Analog Delay",    {  10, 100,    4,  70,  60, 0, 0, 0, 0,  42, 0, 0,  18,  60,  40,  56}},
};

inline constexpr EffectTemplate tempoDelayStereoTemplates[4] = {
//                       Time  FB  Damp  L/R  Lag  -  -  -  -  D/W  -  -  LoF  LoG  HiF  HiG
    {"4beat Echo",      {  11, 88,    8,  64,  64, 0, 0, 0, 0,  38, 0, 0,  22,  64,  46,  64}},
    {"Dotted 8th Echo", {  10, 92,    8,  68,  64, 0, 0, 0, 0,  38, 0, 0,  22,  64,  46,  64}},
    {"8beat Echo",      {   8, 82,    9,  64,  64, 0, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Triplet Echo",    {   9, 86,    8,  58,  64, 0, 0, 0, 0,  38, 0, 0,  22,  64,  46,  64}},
};

inline constexpr EffectTemplate delayLrTemplates[10] = {
//                       L      R  FB 1   FB 2   FB  Damp  -  -  -  D/W  -  -  LoF  LoG  HiF  HiG
    {"Basic",        {2500,  3750, 2500,  3750,  84,    8, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Mono",         {3000,  3000, 3000,  3000,  86,    8, 0, 0, 0,  38, 0, 0,  22,  64,  46,  64}},
    {"Doubling",     { 220,   340,  220,   340,  64,   10, 0, 0, 0,  52, 0, 0,  22,  64,  46,  64}},
    {"Short",        { 900,  1300,  900,  1300,  76,    9, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Fast",         {1600,  2000, 1600,  2000,  82,    9, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Long",         {4800,  6400, 4800,  6400,  90,    7, 0, 0, 0,  38, 0, 0,  20,  63,  45,  62}},
    {"Very Long",    {9000, 12000, 9000, 12000,  94,    6, 0, 0, 0,  34, 0, 0,  20,  62,  44,  60}},
    {"Analog Delay", {3300,  3450, 3300,  3450, 100,    3, 0, 0, 0,  44, 0, 0,  18,  60,  40,  56}},
    {"Ping Pong",    {2400,  4800, 4800,  4800,  94,    8, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Bounce",       {1250,  3750, 5000,  5000,  98,    7, 0, 0, 0,  42, 0, 0,  22,  62,  47,  66}},
};

inline constexpr EffectTemplate delayLcrTemplates[2] = {
//                       L     R     C  FB T   FB  LvlC  Damp  -  -  D/W  -  -  LoF  LoG  HiF  HiG
    {"Bounce",       {1666, 3333, 5000, 5000,  92,  100,    8, 0, 0,  42, 0, 0,  22,  63,  47,  65}},
    {"Analog Delay", {3000, 3200, 3100, 3100, 102,   90,    3, 0, 0,  44, 0, 0,  18,  60,  40,  56}},
};

inline constexpr EffectTemplate delayLrStereoTemplates[7] = {
//                       L      R  FB L   FB R   FB  Damp  -  -  -  D/W  -  -  LoF  LoG  HiF  HiG
    {"Basic",        {2500,  3750, 2500,  3750,  86,    8, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Doubling",     { 180,   270,  180,   270,  64,   10, 0, 0, 0,  54, 0, 0,  22,  64,  46,  64}},
    {"Short",        { 800,  1200,  800,  1200,  76,    9, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Fast",         {1500,  1900, 1500,  1900,  82,    9, 0, 0, 0,  40, 0, 0,  22,  64,  46,  64}},
    {"Long",         {4600,  6200, 4600,  6200,  90,    7, 0, 0, 0,  38, 0, 0,  20,  63,  45,  62}},
    {"Very Long",    {8800, 11800, 8800, 11800,  94,    6, 0, 0, 0,  34, 0, 0,  20,  62,  44,  60}},
    {"Analog Delay", {3200,  3400, 3200,  3400, 100,    3, 0, 0, 0,  44, 0, 0,  18,  60,  40,  56}},
};

inline constexpr EffectTemplate controlDelayTemplates[1] = {
//             Time  Rate   FB  Damp  -  LoF  LoG  HiF  HiG  D/W  Type
    {"Basic", {3750,   60, 104,    7, 0,  22,  64,  46,  64,  48,    0}},
};

// clang-format on

} // namespace CMA::invented
