#pragma once

#include "cma/tables/effects/effecttexts.h"
#include "cma/tables/effecttables.h"
#include "cma/tables/invented/effecttexts.h"

// The effect parameters of which no more is known than name and place.
namespace CMA::invented {

using effects::dryWet;
using effects::initialDelays;
using effects::lags;
using effects::levelsBelowFull;
using effects::rotorHorn;
using texts::cents;
using texts::decibels;
using texts::frequencies;
using texts::offOn;
using texts::pan;
using texts::percent;
using texts::signed64;
using texts::tenths;

// clang-format off

// Reverbs.
inline constexpr EffectParameterSpec
    spaceWidth        {"Width",      0, 104, roomDimensions},
    spaceHeight       {"Height",     0, 104, roomDimensions},
    wallVary          {"Wall Vary",  0,  30},
    spaceType         {"Space Type", 0,   6, spaceTypes},
    reflectionType    {"Type",       0,   5, reflectionTypes},
    reflectionRoomSize{"Room Size",  1, 100, tenths},
    liveness          {"Liveness",   0,  10};

// Delays.
inline constexpr EffectParameterSpec
    delayLevelC   {"Delay Level C",   0, 127},
    transitionRate{"Transition Rate", 0, 127},
    controlType   {"Control Type",    0,   1, controlTypes};

// Choruses, flangers and phasers.
inline constexpr EffectParameterSpec
    detune            {"Detune",               14, 114, cents},
    initialDelayL     {"Initial Delay Lch",     0, 127, delayOffsets},
    initialDelayR     {"Initial Delay Rch",     0, 127, delayOffsets},
    ensembleSpread    {"Spread",                0, 127},
    flangerWave       {"LFO Wave",              0,   1, flangerWaves},
    modulationPhase   {"Modulation Phase",      4, 124, phaseDifferences},
    lfoPhaseDifference{"LFO Phase difference",  4, 124, phaseDifferences},
    phaseDifference   {"Phase Difference",      4, 124, phaseDifferences},
    analogFeel        {"Analog Feel",           0,  10},
    phaseShiftOffset  {"Phase Shift Offset",    0, 127},
    phaserStage       {"Stage",                 4,  12};

// Tremolo and rotary speaker.
inline constexpr EffectParameterSpec
    leftRightDepth   {"L/R Depth",            0, 127},
    frontRearDepth   {"F/R Depth",            0, 127},
    panDirection     {"PAN Direction",        0,   5, panDirections},
    lfoWave          {"LFO Wave",             0,   5, lfoWaves},
    rotorSpeedSlow   {"Rotor Speed Slow",     0, 127, lfoSpeeds},
    hornSpeedSlow    {"Horn Speed Slow",      0, 127, lfoSpeeds},
    rotorSpeedFast   {"Rotor Speed Fast",     0, 127, lfoSpeeds},
    hornSpeedFast    {"Horn Speed Fast",      0, 127, lfoSpeeds},
    rotorAcceleration{"Slow-Fast Time of R",  0, 127},
    hornAcceleration {"Slow-Fast Time of H",  0, 127},
    driveRotor       {"Drive Rotor",          0, 127},
    driveHorn        {"Drive Horn",           0, 127},
    rotorHornBalance {"Rotor/Horn Balance",   1, 127, rotorHorn},
    micAngle         {"Mic L-R Angle",       64, 124, phaseDifferences},
    speedControl     {"Speed Control",        0,   1, rotarySpeeds};

// Distortions.
inline constexpr EffectParameterSpec
    overDrive {"Over Drive",   0, 100, percent},
    ampDevice {"Device",       0,   4, ampDevices},
    ampSpeaker{"Speaker Type", 0,   5, ampSpeakers},
    presence  {"Presence",     0,  20},
    ampType   {"AMP Type",     0,   3, ampTypes},
    edge      {"Edge",         0, 127},
    delayMix  {"Delay Mix",    0, 127},
    compress  {"Compress",     0, 127};

// Compressors and the noise gate.
inline constexpr EffectParameterSpec
    attack            {"Attack",                0,  29, compressorAttacks},
    release           {"Release",               0,  23, compressorReleases},
    threshold         {"Threshold",            79, 121, levelsBelowFull},
    ratio             {"Ratio",                 0,   9, compressorRatios},
    lowAttack         {"Low Attack",            0,  29, compressorAttacks},
    lowThreshold      {"Low Threshold",        79, 121, levelsBelowFull},
    lowRatio          {"Low Ratio",             0,   9, compressorRatios},
    lowGain           {"Low Gain",             46,  82, decibels},
    midAttack         {"Mid Attack",            0,  29, compressorAttacks},
    midThreshold      {"Mid Threshold",        79, 121, levelsBelowFull},
    midRatio          {"Mid Ratio",             0,   9, compressorRatios},
    midGain           {"Mid Gain",             46,  82, decibels},
    highAttack        {"High Attack",           0,  29, compressorAttacks},
    highThreshold     {"High Threshold",       79, 121, levelsBelowFull},
    highRatio         {"High Ratio",            0,   9, compressorRatios},
    highGain          {"High Gain",            46,  82, decibels},
    divideFreqLow     {"Divide Freq Low",      12,  34, frequencies},
    divideFreqHigh    {"Divide Freq High",     36,  54, frequencies},
    commonRelease     {"Common Release",        0,  23, compressorReleases},
    compAttack        {"Comp Attack",           0,  29, compressorAttacks},
    compRelease       {"Comp Release",          0,  23, compressorReleases},
    compThreshold     {"Comp Threshold",       79, 121, levelsBelowFull},
    compRatio         {"Comp Ratio",            0,   9, compressorRatios},
    compOutputLevel   {"Comp Output Level",     0, 127},
    noiseGateAttack   {"Noise Gate Attack",     0,  29, compressorAttacks},
    noiseGateRelease  {"Noise Gate Release",    0,  23, compressorReleases},
    noiseGateThreshold{"Noise Gate Threshold", 55,  97, levelsBelowFull};

// Pedal wah.
inline constexpr EffectParameterSpec
    pedalControl{"Pedal Control", 0, 127};

// Lo-fi effects.
inline constexpr EffectParameterSpec
    samplingFrequency{"Sampling Freq. Ctrl",  0, 127, samplingRates},
    wordLength       {"Word Length",          1,  16, wordLengths},
    outputGain       {"Output Gain",         58,  82, decibels},
    preLpfCutoff     {"Pre-LPF Cutoff",      10,  60, frequencies},
    loFiFilter       {"Filter Type",          0,   5, loFiFilters},
    preLpfResonance  {"Pre-LPF Resonance",   10, 120, tenths},
    bitAssign        {"Bit Assign",           0,   6},
    emphasis         {"Emphasis ",            0,   1, offOn},
    modDepth         {"Mod Depth",            0, 127},
    modSpeed         {"Mod Speed",            0, 127, lfoSpeeds},
    modFeedback      {"Mod Feedback",         1, 127, signed64},
    modMixBalance    {"Mod Mix Balance",      1, 127, dryWet},
    amSpeed          {"AM Speed",             0, 127, lfoSpeeds},
    lpfFrequency     {"LPF Frequency",       10,  60, frequencies},
    lpfResonance     {"LPF Resonance",       10, 120, tenths},
    eqFrequency      {"EQ Frequency",        14,  54, frequencies},
    eqGain           {"EQ Gain",             52,  76, decibels},
    eqWidth          {"EQ Width",             1, 120, tenths},
    clickDensity     {"Click Density",        0,   5},
    clickLevel       {"Click Level",          0, 127},
    noiseTone        {"Noise Tone",           0,   6},
    noiseModSpeed    {"Noise Mod Speed",      0, 127, lfoSpeeds},
    noiseModDepth    {"Noise Mod Depth",      0, 127},
    drySendToNoise   {"Dry Send to Noise",    0, 127},
    noiseLpfCutoff   {"Noise LPF Cutoff",    34,  60, frequencies},
    noiseLpfQ        {"Noise LPF Q",         10, 120, tenths},
    noiseLevel       {"Noise Level",          0, 127},
    dryLevel         {"Dry Level",            0, 127},
    dryLpfCutoff     {"Dry LPF Cutoff",      34,  60, frequencies};

// Modulators and filters.
inline constexpr EffectParameterSpec
    oscillatorCoarse  {"OSC Freq. Coarse",    0, 127, oscillatorFrequencies},
    oscillatorFine    {"OSC Freq. Fine",      0, 127, signed64},
    filterType        {"Filter Type",         0,   3, dynamicFilters},
    resonance         {"Resonance",           0, 127},
    modWaveType       {"Mod Wave Type",       0,   5, lfoWaves},
    modDepthOffsetR   {"Mod Depth Ofst R",    1, 127, signed64},
    synthHpfFrequency {"HPF Frequency",       0,  52, frequencies},
    synthLpfFrequency {"LPF Frequency",      34,  60, frequencies},
    delayTimeOffsetR  {"Delay Time Ofst R",   1, 127, lags},
    delayLevel        {"Delay Level",         0, 127},
    dryMixLevel       {"Dry Mix Level",       0, 127},
    feedbackOffsetR   {"FB Level Ofst R",     1, 127, signed64},
    amWave            {"AM Wave",             0,   5, lfoWaves},
    amInverseR        {"AM Inverse R",        0,   1, offOn},
    isolatorSwitch    {"On/off Switch",       0,   1, offOn},
    lowLevel          {"Low Level",           0, 127},
    midLevel          {"Mid Level",           0, 127},
    highLevel         {"High Level",          0, 127},
    lowMute           {"Low Mute",            0,   1, offOn},
    midMute           {"Mid Mute",            0,   1, offOn},
    highMute          {"High Mute",           0,   1, offOn},
    divideType        {"Divide Type",         0,   5, sliceLengths},
    gateTime          {"Gate Time",           1, 100, percent},
    panEnvelope       {"Pan AEG Type",        0,   4, sliceEnvelopes},
    panEnvelopeMinimum{"Pan AEG Min Level",   0, 127},
    panDepth          {"Pan Depth",           0, 127},
    divideMinimum     {"Divide Min Level",    0, 127},
    panType           {"Pan Type",            0,   5, slicePans},
    envelopePhase     {"AEG Phase",          64, 124, phaseDifferences},
    modGain           {"Mod Gain",            0, 127},
    preModHpfCutoff   {"Pre Mod HPF Cutoff",  0,  52, frequencies},
    modLpfCutoff      {"Mod LPF Cutoff",     34,  60, frequencies},
    modLpfResonance   {"Mod LPF Resonance",  10, 120, tenths},
    feedbackHiDamp    {"Feedback Hi Damp",    1,  10, tenths},
    hiDampOffsetR     {"FB Hi Damp Ofst R",  55,  73, signedTenths};

// Others.
inline constexpr EffectParameterSpec
    mixLevel      {"Mix Level",         0, 127},
    vowel         {"Vowel",             0,   4, vowels},
    moveSpeed     {"Move Speed",        0, 127},
    hiResonance   {"Hi Resonance",      0, 127},
    pedalResponse {"Pedal Response",    0, 127},
    damperControl {"Damper Control",    0, 127},
    pitch1        {"Pitch 1",          40,  88, signed64},
    fine1         {"Fine1",            14, 114, cents},
    initialDelay1 {"Initial Delay 1",   0, 127, initialDelays},
    feedbackLevel1{"Feedback Level 1",  1, 127, signed64},
    pitch2        {"Pitch 2",          40,  88, signed64},
    fine2         {"Fine 2",           14, 114, cents},
    initialDelay2 {"Initial Delay 2",   0, 127, initialDelays},
    feedbackLevel2{"Feedback Level 2",  1, 127, signed64},
    pan1          {"Pan 1",             1, 127, pan},
    outputLevel1  {"Output Level 1",    0, 127},
    pan2          {"Pan 2",             1, 127, pan},
    outputLevel2  {"Output Level 2",    0, 127};

// clang-format on

} // namespace CMA::invented
