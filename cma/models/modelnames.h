/*
 * Holds the strings that modules share to find each other's live models, so a server and its
 * clients have to use the same one.
 */
#pragma once

// Under which the live models are found.
namespace CMA::ModelName {

inline constexpr const char* Multi = "Model_MultiParameter";
inline constexpr const char* Metronome = "Model_MetronomeParameter";
inline constexpr const char* Wave = "Model_WaveParameter";
inline constexpr const char* Arpeggio = "Model_ArpeggioParameter";
inline constexpr const char* System = "Model_SystemParameter";
inline constexpr const char* Master = "Model_MasterParameter";
inline constexpr const char* Remote = "Model_RemoteParameter";
inline constexpr const char* Additional = "Model_AdditionalParameter";
// The index counts from 0 but the names from 1: Voices[0] is Part1 and Voices[15] is Part16. Keep
// the order, and keep an index below 16.
inline constexpr const char* Voices[16] = {
    "Model_VoiceParameterPart1",  "Model_VoiceParameterPart2",  "Model_VoiceParameterPart3",
    "Model_VoiceParameterPart4",  "Model_VoiceParameterPart5",  "Model_VoiceParameterPart6",
    "Model_VoiceParameterPart7",  "Model_VoiceParameterPart8",  "Model_VoiceParameterPart9",
    "Model_VoiceParameterPart10", "Model_VoiceParameterPart11", "Model_VoiceParameterPart12",
    "Model_VoiceParameterPart13", "Model_VoiceParameterPart14", "Model_VoiceParameterPart15",
    "Model_VoiceParameterPart16",
};

} // namespace CMA::ModelName
