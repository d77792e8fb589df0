/*
 * Lays out which parameter sits in which slot of an effect, one constexpr array per layout. The
 * position in the array is the slot number, counted from 0, and templates hold their values under
 * the same number, so moving a parameter here means moving its value in the templates too. The
 * type lists in effecttables.cpp join the arrays to names, bank selects and templates, and one
 * array can serve several types. An unused slot between others is written as none, while unused
 * slots at the end are left out and get the defaults of EffectParameterSpec.
 */
#pragma once

#include "cma/tables/effects/effectparameters.h"
#include "cma/tables/effecttables.h"
#include "cma/tables/invented/effectparameters.h"

#include <array>

// The parameter slots of every effect type, four a row, as an insertion effect has them.
namespace CMA::effects {

using namespace invented;

using Slots = std::array<EffectParameterSpec, 16>;

// clang-format off

inline constexpr Slots noParameters;

// Reverbs.
inline constexpr Slots queltaHall = {
    hallReverbTime, diffusion, initialDelay,    hpfCutoff,
    lpfCutoff,      roomSize,  reverbHighRatio, reverbLowRatio,
    decay,
};
// Differs from queltaHall only in slot 0, which has a reverb time parameter of its own. Slots 9 to
// 15 are left out, yet they still belong to the array, and template values there are checked
// against the default spec.
inline constexpr Slots queltaRoom = {
    roomReverbTime, diffusion, initialDelay,    hpfCutoff,
    lpfCutoff,      roomSize,  reverbHighRatio, reverbLowRatio,
    decay,
};
// Serves the Marden types of the reverb family as well as the Pelmo ones. Slot 9 is none because
// these are send effects, so the Marden templates, which carry a balance there for insertion use,
// go through without<9, ...> before they are paired with this layout.
inline constexpr Slots pelmoReverb = {
    reverbTime,         diffusion,        initialDelay,  hpfCutoff,
    lpfCutoff,          none,             none,          none,
    none,               none,             reverbDelay,   density,
    earlyReverbBalance, feedbackHighDamp, feedbackLevel,
};
// Matches pelmoReverb slot for slot except for 2 and 10, which take the short delays, and 9, which
// holds the dry/wet balance. The Marden templates are paired with both layouts, so a delay in them
// has to lie in the range of the short and of the ordinary parameter.
inline constexpr Slots mardenReverb = {
    reverbTime,         diffusion,        shortInitialDelay, hpfCutoff,
    lpfCutoff,          none,             none,              none,
    none,               dryWetBalance,    shortReverbDelay,  density,
    earlyReverbBalance, feedbackHighDamp, feedbackLevel,
};
// Keeps the slot numbers of pelmoReverb and uses slots that are free there: 5 to 8 for the room
// and its walls, and 15 for the space type.
inline constexpr Slots spaceSimulator = {
    reverbTime,         diffusion,        initialDelay,  hpfCutoff,
    lpfCutoff,          spaceWidth,       spaceHeight,   spaceDepth,
    wallVary,           none,             reverbDelay,   density,
    earlyReverbBalance, feedbackHighDamp, feedbackLevel, spaceType,
};
// Type and room size come first, so diffusion and initial delay sit one slot later than in the
// reverbs above and the two filters two slots later. The balance stays in slot 9, where the chorus
// family takes it out.
inline constexpr Slots earlyReflection = {
    reflectionType,   reflectionRoomSize, diffusion, initialDelay,
    feedbackLevel,    hpfCutoff,          lpfCutoff, none,
    none,             dryWetBalance,      liveness,  reflectionDensity,
    feedbackHighDamp,
};

// Delays.
inline constexpr Slots crossDelay = {
    delayTimeLtoR,    delayTimeRtoL, feedbackLevel,   inputSelect,
    feedbackHighDamp, none,          none,            none,
    none,             dryWetBalance, none,            none,
    eqLowFrequency,   eqLowGain,     eqHighFrequency, eqHighGain,
};
// The same layout as crossDelay with the times given as note lengths or the like by tempo
// parameters, plus the lag in slot 5.
inline constexpr Slots tempoCrossDelay = {
    tempoDelayTimeLtoR, tempoDelayTimeRtoL, feedbackLevel,   inputSelect,
    feedbackHighDamp,   lag,                none,            none,
    none,               dryWetBalance,      none,            none,
    eqLowFrequency,     eqLowGain,          eqHighFrequency, eqHighGain,
};
// A single delay time serves both sides, so the feedback level moves up to slot 1. The mono and
// the stereo type share this layout and differ in bank select and templates.
inline constexpr Slots tempoDelay = {
    tempoDelayTime, feedbackLevel, feedbackHighDamp, leftRightDiffusion,
    lag,            none,          none,             none,
    none,           dryWetBalance, none,             none,
    eqLowFrequency, eqLowGain,     eqHighFrequency,  eqHighGain,
};
inline constexpr Slots delayLr = {
    delayTimeL,     delayTimeR,       feedbackTime1,   feedbackTime2,
    feedbackLevel,  feedbackHighDamp, none,            none,
    none,           dryWetBalance,    none,            none,
    eqLowFrequency, eqLowGain,        eqHighFrequency, eqHighGain,
};
// The third delay time shifts what follows: there is one feedback time, in slot 3, and the level
// of the third delay in slot 5 pushes the damping to slot 6, where delayLr has it in 5.
inline constexpr Slots delayLcr = {
    delayTimeL,     delayTimeR,    delayTimeC,       feedbackTime,
    feedbackLevel,  delayLevelC,   feedbackHighDamp, none,
    none,           dryWetBalance, none,             none,
    eqLowFrequency, eqLowGain,     eqHighFrequency,  eqHighGain,
};
// Has its parameters in the same slots as delayLr, with a feedback time for each side. The chorus,
// insertion and master families all use it, so a change here reaches three type lists.
inline constexpr Slots delayLrStereo = {
    delayTimeL,     delayTimeR,       feedbackTimeL,   feedbackTimeR,
    feedbackLevel,  feedbackHighDamp, none,            none,
    none,           dryWetBalance,    none,            none,
    eqLowFrequency, eqLowGain,        eqHighFrequency, eqHighGain,
};
// The equaliser sits in slots 5 to 8 as in the choruses, not in 12 to 15 as in the other delays.
inline constexpr Slots controlDelay = {
    controlDelayTime, transitionRate, feedbackLevel, feedbackHighDamp,
    none,             eqLowFrequency, eqLowGain,     eqHighFrequency,
    eqHighGain,       dryWetBalance,  controlType,
};

// Choruses.
inline constexpr Slots gChorus = {
    lfoSpeed,    none,           pmDepth,        feedbackLevel,
    delayOffset, eqLowFrequency, eqLowGain,      eqHighFrequency,
    eqHighGain,  dryWetBalance,  eqMidFrequency, eqMidGain,
    eqMidWidth,  none,           inputMode,
};
// Equals gChorus except for slot 1, which holds the amplitude depth and is none there. The
// choruses from gChorus to symphonic share their equaliser slots: 5 to 8 for low and high, 10 to
// 12 for mid.
inline constexpr Slots twoModulator = {
    lfoSpeed,    amDepth,        pmDepth,        feedbackLevel,
    delayOffset, eqLowFrequency, eqLowGain,      eqHighFrequency,
    eqHighGain,  dryWetBalance,  eqMidFrequency, eqMidGain,
    eqMidWidth,  none,           inputMode,
};
inline constexpr Slots mardenChorus = {
    lfoSpeed,   lfoDepth,       feedbackLevel,  delayOffset,
    none,       eqLowFrequency, eqLowGain,      eqHighFrequency,
    eqHighGain, dryWetBalance,  eqMidFrequency, eqMidGain,
    eqMidWidth, none,           inputMode,
};
// Without a feedback level the delay offset moves up to slot 2, and slots 3 and 4 are none so that
// the equaliser keeps its place.
inline constexpr Slots symphonic = {
    lfoSpeed,   lfoDepth,       delayOffset,    none,
    none,       eqLowFrequency, eqLowGain,      eqHighFrequency,
    eqHighGain, dryWetBalance,  eqMidFrequency, eqMidGain,
    eqMidWidth,
};
// Has no mid band, and its low and high bands sit in slots 10 to 13 because the detuning and its
// delays come first.
inline constexpr Slots ensembleDetune = {
    detune,          initialDelayL, initialDelayR,  ensembleSpread,
    none,            none,          none,           none,
    none,            dryWetBalance, eqLowFrequency, eqLowGain,
    eqHighFrequency, eqHighGain,
};

// Flangers and phasers.
inline constexpr Slots modelledFlanger = {
    flangerSpeed, manual, depth, feedback,
    flangerType,  spread, mix,
};
// Fills all sixteen slots. Slot 14 is the feedback damping here, where the choruses with an input
// mode have that mode, so slot 14 cannot be read alike across types.
inline constexpr Slots classicFlanger = {
    lfoSpeed,        lfoDepth,        flangerWave,      flangerDelayOffset,
    flangerFeedback, eqLowFrequency,  eqLowGain,        eqHighFrequency,
    eqHighGain,      dryWetBalance,   eqMidFrequency,   eqMidGain,
    eqMidWidth,      modulationPhase, feedbackHighDamp, analogFeel,
};
inline constexpr Slots tempoFlanger = {
    tempoLfoSpeed, lfoDepth,           feedbackLevel,  delayOffset,
    lfoPhaseReset, eqLowFrequency,     eqLowGain,      eqHighFrequency,
    eqHighGain,    dryWetBalance,      eqMidFrequency, eqMidGain,
    eqMidWidth,    lfoPhaseDifference,
};
// The parameters that follow the input level, from attack to threshold, are in slots 3 to 7, as in
// dynamicPhaser and dynamicRingModulator. The level offset is in 8 here and in the ring modulator,
// but in 1 in the phaser.
inline constexpr Slots dynamicFlanger = {
    sensitivity,    dynamicDelayOffset, feedbackLevel,   attackTime,
    releaseTime,    releaseCurve,       direction,       thresholdLevel,
    levelOffset,    dryWetBalance,      none,            none,
    eqLowFrequency, eqLowGain,          eqHighFrequency, eqHighGain,
};
// Has no slot for the share of the effect, so the chorus family uses this layout and the stereo
// one unchanged.
inline constexpr Slots modelledPhaserMono = {
    phaserSpeed, manual,   depth, feedback,
    monoStage,   monoMode, color,
};
// Keeps the slots of the mono phaser, with stage and mode parameters of its own in 4 and 5, and
// adds the spread in slot 7.
inline constexpr Slots modelledPhaserStereo = {
    phaserSpeed, manual,     depth, feedback,
    stereoStage, stereoMode, color, spread,
};
inline constexpr Slots tempoPhaser = {
    tempoLfoSpeed, lfoDepth,       phaseShiftOffset, feedbackLevel,
    lfoPhaseReset, eqLowFrequency, eqLowGain,        eqHighFrequency,
    eqHighGain,    dryWetBalance,  phaserStage,      phaserDiffusion,
};
inline constexpr Slots dynamicPhaser = {
    sensitivity,    levelOffset,   feedbackLevel,   attackTime,
    releaseTime,    releaseCurve,  direction,       thresholdLevel,
    none,           dryWetBalance, phaserStage,     none,
    eqLowFrequency, eqLowGain,     eqHighFrequency, eqHighGain,
};

// Tremolo and rotary speaker.
inline constexpr Slots autoPan = {
    lfoSpeed,   leftRightDepth, frontRearDepth, panDirection,
    lfoWave,    eqLowFrequency, eqLowGain,      eqHighFrequency,
    eqHighGain, none,           eqMidFrequency, eqMidGain,
    eqMidWidth, none,           inputMode,
};
// Like autoPan it has no dry/wet balance. Slot 9 stays none all the same, which keeps the mid band
// in slots 10 to 12.
inline constexpr Slots tremolo = {
    lfoSpeed,   amDepth,         pmDepth,        none,
    none,       eqLowFrequency,  eqLowGain,      eqHighFrequency,
    eqHighGain, none,            eqMidFrequency, eqMidGain,
    eqMidWidth, phaseDifference, inputMode,
};
inline constexpr Slots rotarySpeaker = {
    rotorSpeedSlow,    hornSpeedSlow,    rotorSpeedFast, hornSpeedFast,
    rotorAcceleration, hornAcceleration, driveRotor,     driveHorn,
    rotorHornBalance,  none,             eqLowFrequency, eqLowGain,
    eqHighFrequency,   eqHighGain,       micAngle,       speedControl,
};

// Distortions.
inline constexpr Slots ampSimulator1 = {
    overDrive,     ampDevice,     ampSpeaker, presence,
    outputPercent, none,          none,       none,
    none,          dryWetBalance,
};
inline constexpr Slots ampSimulator2 = {
    drive, ampType,       lpfCutoff, outputLevel,
    none,  none,          none,      none,
    none,  dryWetBalance,
};
// Slots 11 to 14 hold the same attack, release, threshold and ratio parameters as slots 0 to 3 of
// classicCompressor, so a change to one of those specs changes both effects.
inline constexpr Slots compDistortion = {
    drive,       eqLowFrequency, eqLowGain,      lpfCutoff,
    outputLevel, none,           eqMidFrequency, eqMidGain,
    eqMidWidth,  dryWetBalance,  edge,           attack,
    release,     threshold,      ratio,
};
// Begins with the five slots of ampSimulator1 and puts the delay into the slots that are free
// there, with the balance in slot 9 for both.
inline constexpr Slots compDistortionDelay = {
    overDrive,     ampDevice,     ampSpeaker, presence,
    outputPercent, delayTimeL,    delayTimeR, feedbackTime,
    feedbackLevel, dryWetBalance, delayMix,   feedbackHighDamp,
    compress,
};

// Compressors.
inline constexpr Slots modelledCompressor = {
    inputLevel,      modelledOutputLevel, modelledRatio, modelledAttack,
    modelledRelease, meter,
};
inline constexpr Slots classicCompressor = {
    attack,      release, threshold, ratio,
    outputLevel,
};
// Three bands of four slots, each in the order attack, threshold, ratio, gain, so the mid ratio is
// slot 4 + 2 = 6. The two dividing frequencies and the one release for all bands follow from slot
// 12.
inline constexpr Slots multiBandComp = {
    lowAttack,     lowThreshold,   lowRatio,      lowGain,
    midAttack,     midThreshold,   midRatio,      midGain,
    highAttack,    highThreshold,  highRatio,     highGain,
    divideFreqLow, divideFreqHigh, commonRelease,
};
// Slots 0 to 4 follow the order of classicCompressor but use specs of their own. The mid band is
// moved to slots 13 to 15 to make room for the noise gate, and it shares only its width with the
// other effects.
inline constexpr Slots gateCompressorEq = {
    compAttack,         compRelease,        compThreshold,   compRatio,
    compOutputLevel,    eqLowFrequency,     eqLowGain,       eqHighFrequency,
    eqHighGain,         none,               noiseGateAttack, noiseGateRelease,
    noiseGateThreshold, gateEqMidFrequency, gateEqMidGain,   eqMidWidth,
};

// Wahs.
inline constexpr Slots modelledAutoWah = {
    wahSpeed, bottom,  top,       resonanceOffset,
    wahWave,  wahType, overdrive, wahOutput,
};
// The three wahs agree in slots 1 to 3 and 5 to 7. What moves the filter is in slot 0, and slot 4
// holds the wave for the auto wah and the direction for the other two.
inline constexpr Slots modelledTouchWah = {
    sensitivity, bottom,  top,          resonanceOffset,
    direction,   wahType, overdrive,    wahOutput,
    none,        none,    attackOffset,
};
inline constexpr Slots modelledPedalWah = {
    pedalControl, bottom,  top,       resonanceOffset,
    direction,    wahType, overdrive, wahOutput,
};

// Lo-fi effects.
inline constexpr Slots loFi = {
    samplingFrequency, wordLength,      outputGain, preLpfCutoff,
    loFiFilter,        preLpfResonance, bitAssign,  emphasis,
    none,              dryWetBalance,   none,       none,
    none,              none,            inputMode,
};
inline constexpr Slots noisy = {
    modDepth,     modSpeed,      modFeedback, modMixBalance,
    drive,        amSpeed,       amDepth,     lpfFrequency,
    lpfResonance, dryWetBalance, eqFrequency, eqGain,
    eqWidth,
};
inline constexpr Slots digitalTurntable = {
    clickDensity,  clickLevel,     noiseTone,      noiseModSpeed,
    noiseModDepth, drySendToNoise, noiseLpfCutoff, noiseLpfQ,
    noiseLevel,    none,           dryLevel,       dryLpfCutoff,
};

// Modulators, filters and slicers.
inline constexpr Slots ringModulator = {
    oscillatorCoarse, oscillatorFine, lfoWave,         lfoDepth,
    lfoSpeed,         hpfCutoff,      lpfCutoff,       none,
    none,             dryWetBalance,  none,            none,
    eqLowFrequency,   eqLowGain,      eqHighFrequency, eqHighGain,
};
inline constexpr Slots dynamicRingModulator = {
    sensitivity,    hpfCutoff,     lpfCutoff,       attackTime,
    releaseTime,    releaseCurve,  direction,       thresholdLevel,
    levelOffset,    dryWetBalance, none,            none,
    eqLowFrequency, eqLowGain,     eqHighFrequency, eqHighGain,
};
// The filter type in slot 0 pushes the sensitivity to slot 1, and attack to threshold sit in slots
// 4 to 8, one later than in the other dynamic effects.
inline constexpr Slots dynamicFilter = {
    filterType,     sensitivity,   levelOffset,     resonance,
    attackTime,     releaseTime,   releaseCurve,    direction,
    thresholdLevel, dryWetBalance, none,            none,
    eqLowFrequency, eqLowGain,     eqHighFrequency, eqHighGain,
};
// Slot 9 holds the dry mix level instead of a dry/wet balance. The slots ending in R directly
// follow the value they go with, as slot 3 follows the depth in slot 2.
inline constexpr Slots autoSynth = {
    modSpeed,          modWaveType,       modDepth,       modDepthOffsetR,
    synthHpfFrequency, synthLpfFrequency, synthDelayTime, delayTimeOffsetR,
    delayLevel,        dryMixLevel,       feedbackLevel,  feedbackOffsetR,
    amSpeed,           amWave,            amDepth,        amInverseR,
};
// The mute of a band is three slots after its level: 1 and 4 for low, 2 and 5 for mid, 3 and 6 for
// high.
inline constexpr Slots isolator = {
    isolatorSwitch, lowLevel, midLevel, highLevel,
    lowMute,        midMute,  highMute,
};
inline constexpr Slots slice = {
    divideType,     gateTime,      panEnvelope,     panEnvelopeMinimum,
    panDepth,       divideMinimum, panType,         drive,
    envelopePhase,  dryWetBalance, none,            none,
    eqLowFrequency, eqLowGain,     eqHighFrequency, eqHighGain,
};
// Holds two balances: slot 3 mixes the modulation, and slot 9 is the usual dry/wet balance.
inline constexpr Slots techModulation = {
    modSpeed,         modDepth,      modGain,         modMixBalance,
    preModHpfCutoff,  modLpfCutoff,  modLpfResonance, techDelayTime,
    delayTimeOffsetR, dryWetBalance, feedbackLevel,   feedbackOffsetR,
    feedbackHiDamp,   hiDampOffsetR,
};

// Equalisers, voices and pitch.
inline constexpr Slots modelledEq = {
    lowShelfFrequency, lowShelfGain,   peak2Width,     peak2Frequency,
    peak2Gain,         peak3Width,     peak3Frequency, peak3Gain,
    peak4Width,        peak4Frequency, peak4Gain,      highShelfFrequency,
    highShelfGain,     eq501Output,
};
inline constexpr Slots harmonicEnhancer = {
    enhancerHpfCutoff, drive, mixLevel,
};
inline constexpr Slots talkingModulator = {
    vowel, moveSpeed, drive, outputLevel,
};
inline constexpr Slots damperResonance = {
    hpfCutoff,   lpfCutoff,     eqLowFrequency, eqLowGain,
    hiResonance, pedalResponse, none,           none,
    none,        dryWetBalance, none,           none,
    none,        none,          none,           damperControl,
};
// Two voices of four slots each, starting at 0 and 4. Their pans and output levels come in pairs
// after the balance, at 10 and 12.
inline constexpr Slots pitchChange = {
    pitch1, fine1,         initialDelay1, feedbackLevel1,
    pitch2, fine2,         initialDelay2, feedbackLevel2,
    none,   dryWetBalance, pan1,          outputLevel1,
    pan2,   outputLevel2,
};
// Twice the length of the other layouts. The ten band gains fill slots 14 to 23, so band n is in
// slot 13 + n, and slots 24 to 31 keep the default spec.
inline constexpr std::array<EffectParameterSpec, 32> vocoder = {
    formantShift,    formantOffset,    vocoderAttack, vocoderRelease,
    gateSwitch,      micGateThreshold, hpfFreq,       hpfOutputLevel,
    none,            vocoderBalance,   micLevel,      instInputLevel,
    noiseInputLevel, outputLevel,      band1Gain,     band2Gain,
    band3Gain,       band4Gain,        band5Gain,     band6Gain,
    band7Gain,       band8Gain,        band9Gain,     band10Gain,
};

// clang-format on

} // namespace CMA::effects
