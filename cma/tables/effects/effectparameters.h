/*
 * Supplies the building blocks for effect types: constants that pair a displayed name and a raw
 * range with the way its values are written. Pick a constant by its identifier, not by its
 * displayed name: "Feedback Level" runs from 1 to 127 in feedbackLevel but from 0 to 200 in
 * flangerFeedback. Hall and room reverb times even share name and range and differ only in their
 * texts. Ranges are raw values, so a gain from 52 to 76 reaches twelve steps to either side of 64.
 * Long delay times name a text kind where other rows pass a list.
 */
#pragma once

#include "cma/tables/effects/effecttexts.h"
#include "cma/tables/effecttables.h"
#include "cma/tables/invented/effecttexts.h"

// The parameters that effect types are put together from: name, minimum, maximum and texts. Where the name is
// not unique, neither is the range.
namespace CMA::effects {

using texts::decibels;
using texts::frequencies;
using texts::offOn;
using texts::percent;
using texts::signed64;
using texts::tenths;

// Has no braces, so its whole content comes from the defaults of EffectParameterSpec; as a
// constexpr object it compiles only while that type initialises all its members by itself. Being
// inline, this and the constants below are one object each, however many sources include them.
// Some rows below add a fifth value behind the texts, and it counts: gateEqMidFrequency and
// gateEqMidGain equal eqMidFrequency and eqMidGain in name, range and texts and differ only by
// that 0, so they can't be merged. The trailing blank in "Reverb Time " also matters, as it keeps
// that name distinct from the one of reverbTime.
inline constexpr EffectParameterSpec none;

// clang-format off

// The panel of nearly every effect.
inline constexpr EffectParameterSpec
    eqLowFrequency {"EQ Low Frequency",   4,  40, frequencies},
    eqLowGain      {"EQ Low Gain",       52,  76, decibels},
    eqMidFrequency {"EQ Mid Frequency",  14,  54, frequencies},
    eqMidGain      {"EQ Mid Gain",       52,  76, decibels},
    eqMidWidth     {"EQ Mid Width",       1, 120, tenths},
    eqHighFrequency{"EQ High Frequency", 28,  58, frequencies},
    eqHighGain     {"EQ High Gain",      52,  76, decibels},
    hpfCutoff      {"HPF Cutoff",         0,  52, frequencies},
    lpfCutoff      {"LPF Cutoff",        34,  60, frequencies},
    dryWetBalance  {"Dry/Wet Balance",    1, 127, dryWet},
    inputMode      {"Input Mode",         0,   1, inputModes},
    inputSelect    {"Input Select",       0,   2, inputSelects},
    outputLevel    {"Output Level",       0, 127},
    outputPercent  {"Output Level",       0, 100, percent},
    drive          {"Drive",              0, 127};

// Reverbs.
inline constexpr EffectParameterSpec
    reverbTime        {"Reverb Time",    0,  69, reverbTimes},
    hallReverbTime    {"Reverb Time ",   0,  69, reverbTimesTo18},
    roomReverbTime    {"Reverb Time ",   0,  69, invented::reverbTimesTo10},
    diffusion         {"Diffusion",      0,  10},
    initialDelay      {"Initial Delay",  0, 127, initialDelays},
    shortInitialDelay {"Initial Delay",  0,  63, initialDelays},
    reverbDelay       {"Reverb Delay",   0, 127, initialDelays},
    shortReverbDelay  {"Reverb Delay",   0,  63, initialDelays},
    density           {"Density",        0,   4},
    reflectionDensity {"Density",        0,   3},
    earlyReverbBalance{"ER/Rev Balance", 1, 127, earlyReverb},
    roomSize          {"Room Size",      0,  31},
    reverbHighRatio   {"High Ratio",     1,  10, tenths},
    reverbLowRatio    {"Low Ratio",      1,  14, tenths},
    decay             {"Decay",          0,  63},
    spaceDepth        {"Depth",          0, 104, invented::roomDimensions};

// Delays.
inline constexpr EffectParameterSpec
    delayTimeL        {"Delay Time L",       1, 16383, EffectTextKind_DelayTime},
    delayTimeR        {"Delay Time R",       1, 16383, EffectTextKind_DelayTime},
    delayTimeC        {"Delay Time C",       1, 16383, EffectTextKind_DelayTime},
    delayTimeLtoR     {"Delay Time L>R",     1, 16383, EffectTextKind_DelayTime},
    delayTimeRtoL     {"Delay Time R>L",     1, 16383, EffectTextKind_DelayTime},
    feedbackTime      {"Feedback Time",      1, 16383, EffectTextKind_DelayTime},
    feedbackTime1     {"Feedback Time 1",    1, 16383, EffectTextKind_DelayTime},
    feedbackTime2     {"Feedback Time 2",    1, 16383, EffectTextKind_DelayTime},
    feedbackTimeL     {"Feedback Time L",    1, 16383, EffectTextKind_DelayTime},
    feedbackTimeR     {"Feedback Time R",    1, 16383, EffectTextKind_DelayTime},
    controlDelayTime  {"Delay Time",         1, 14860, EffectTextKind_DelayTime},
    synthDelayTime    {"Delay Time",         1,  3700, EffectTextKind_DelayTime},
    techDelayTime     {"Delay Time",         1,  7400, EffectTextKind_DelayTime},
    tempoDelayTime    {"Delay Time",         0,    19, noteLengths},
    tempoDelayTimeLtoR{"Delay Time L>R",     0,    19, noteLengths},
    tempoDelayTimeRtoL{"Delay Time R>L",     0,    19, noteLengths},
    lag               {"Lag",                1,   127, lags},
    leftRightDiffusion{"L/R Diffusion",      1,   127, lags},
    feedbackLevel     {"Feedback Level",     1,   127, signed64},
    feedbackHighDamp  {"Feedback High Damp", 1,    10, tenths};

// Choruses, flangers and phasers.
inline constexpr EffectParameterSpec
    lfoSpeed          {"LFO Speed",       0, 127, invented::lfoSpeeds},
    tempoLfoSpeed     {"LFO Speed",       5,  29, noteLengths},
    lfoDepth          {"LFO Depth",       0, 127},
    lfoPhaseReset     {"LFO Phase Reset", 0,   2, phaseResets},
    amDepth           {"AM Depth",        0, 127},
    pmDepth           {"PM Depth",        0, 127},
    delayOffset       {"Delay Offset",    0, 127, invented::delayOffsets},
    flangerDelayOffset{"Delay Offset",    0, 139, invented::flangerDelayOffsets},
    flangerFeedback   {"Feedback Level",  0, 200, feedbackPercent},
    phaserDiffusion   {"Diffusion",       0,   1, inputModes};

// Effects that follow the playing level.
inline constexpr EffectParameterSpec
    sensitivity       {"Sensitivity",     0, 127},
    dynamicDelayOffset{"Delay Offset",    0, 127},
    attackTime        {"Attack Time",     0, 127, invented::attackTimes},
    releaseTime       {"Release Time",    0, 127, invented::releaseTimes},
    releaseCurve      {"Release Curve",   0, 127},
    direction         {"Direction",       0,   1, directions},
    thresholdLevel    {"Threshold Level", 0, 127},
    levelOffset       {"Level Offset",    0, 127};

// The modelled flanger and phasers.
inline constexpr EffectParameterSpec
    flangerSpeed{"Speed",    0, 235, invented::flangerSpeeds},
    phaserSpeed {"Speed",    0, 252, invented::phaserSpeeds},
    manual      {"Manual",   0, 127},
    depth       {"Depth",    0, 127},
    feedback    {"Feedback", 0, 127},
    flangerType {"Type",     0,   2, modes},
    monoStage   {"Stage",    0,   5, phaserStages},
    stereoStage {"Stage",    0,   3, phaserStages},
    monoMode    {"Mode",     0,   2, modes},
    stereoMode  {"Mode",     0,   1, modes},
    color       {"Color",    0, 127},
    spread      {"Spread",   0, 127},
    mix         {"Mix",      0, 127};

// The modelled wahs.
inline constexpr EffectParameterSpec
    wahSpeed       {"Speed",             0, 254, invented::wahSpeeds},
    bottom         {"Bottom",            0, 127},
    top            {"Top",               0, 127},
    resonanceOffset{"Resonance Offset", 40,  88, wahResonances},
    wahWave        {"LFO Wave",          0,   1, wahWaves},
    wahType        {"Type",              0,   3, wahTypes},
    overdrive      {"Overdrive",         0,  80, wahDrives},
    wahOutput      {"Output",           24,  84, wahOutputs},
    attackOffset   {"Attack Offset",    59,  69, signed64};

// The modelled compressor.
inline constexpr EffectParameterSpec
    inputLevel         {"Input Level",  0, 200, compressorLevels},
    modelledOutputLevel{"Output Level", 0, 200, compressorLevels},
    modelledRatio      {"Ratio",        0,   4, compressorModelRatios},
    modelledAttack     {"Attack",       0, 200, invented::modelledAttackTimes},
    modelledRelease    {"Release",      0, 200, compressorModelReleases},
    meter              {"Meter",        0,   1, compressorMeters};

// The modelled equaliser: two shelves around three peaks.
inline constexpr EffectParameterSpec
    lowShelfFrequency {"LSH F",  12,  84, eq501Frequencies},
    lowShelfGain      {"LSH G",  60, 300, eq501Gains},
    peak2Width        {"PEQ2 Q",  0,  60, eq501Widths},
    peak2Frequency    {"PEQ2 F", 20, 124, eq501Frequencies},
    peak2Gain         {"PEQ2 G",  0, 360, eq501Gains},
    peak3Width        {"PEQ3 Q",  0,  60, eq501Widths},
    peak3Frequency    {"PEQ3 F", 20, 124, eq501Frequencies},
    peak3Gain         {"PEQ3 G",  0, 360, eq501Gains},
    peak4Width        {"PEQ4 Q",  0,  60, eq501Widths},
    peak4Frequency    {"PEQ4 F", 20, 124, eq501Frequencies},
    peak4Gain         {"PEQ4 G",  0, 360, eq501Gains},
    highShelfFrequency{"HSH F",  60, 120, eq501Frequencies},
    highShelfGain     {"HSH G",  60, 300, eq501Gains},
    eq501Output       {"OUTPUT", 60, 300, eq501Gains};

// The vocoder.
inline constexpr EffectParameterSpec
    formantShift    {"Formant Shift",      62,  66, signed64},
    formantOffset   {"Formant Offset",      1, 127, signed64, 64},
    vocoderAttack   {"Vocoder Attack",      0,  29, invented::compressorAttacks},
    vocoderRelease  {"Vocoder Release",     0,  23, invented::compressorReleases},
    gateSwitch      {"Gate Switch",         0,   1, offOn},
    micGateThreshold{"Mic Gate Threshold", 55,  97, levelsBelowFull, 0},
    hpfFreq         {"HPF Freq",           27,  58, vocoderHpfFrequencies, 0},
    hpfOutputLevel  {"HPF Output Level",    0, 127},
    vocoderBalance  {"Dry/Wet Balance",     1, 127, dryWet, 64},
    micLevel        {"Mic Level",           0, 127},
    instInputLevel  {"Inst Input Level",    0, 127},
    noiseInputLevel {"Noise Input Level",   0, 127},
    band1Gain       {"BPF1 Gain",          46,  82, decibels, 64},
    band2Gain       {"BPF2 Gain",          46,  82, decibels, 64},
    band3Gain       {"BPF3 Gain",          46,  82, decibels, 64},
    band4Gain       {"BPF4 Gain",          46,  82, decibels, 64},
    band5Gain       {"BPF5 Gain",          46,  82, decibels, 64},
    band6Gain       {"BPF6 Gain",          46,  82, decibels, 64},
    band7Gain       {"BPF7 Gain",          46,  82, decibels, 64},
    band8Gain       {"BPF8 Gain",          46,  82, decibels, 64},
    band9Gain       {"BPF9 Gain",          46,  82, decibels, 64},
    band10Gain      {"BPF10 Gain",         46,  82, decibels, 64};

// Others.
inline constexpr EffectParameterSpec
    enhancerHpfCutoff {"HPF Cutoff",       28, 58, frequencies},
    gateEqMidFrequency{"EQ Mid Frequency", 14, 54, frequencies, 0},
    gateEqMidGain     {"EQ Mid Gain",      52, 76, decibels, 0};

// clang-format on

} // namespace CMA::effects
