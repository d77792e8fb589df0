/*
 * Numbers the events that name a job, grouped roughly by the upper hex digit, such as 0x10 for
 * stores and 0x90 for jobs on a multi. JobReceiver compares an incoming type with its own, and
 * Jobs::on puts requests of equal type into one job, so a value used twice would mix the answers
 * of two jobs. Clients send these numbers, so a changed value has to change on both sides.
 */
#pragma once

#include <cstdint>

// The jobs that are requested at the assistant's port, and the events of the player client.
namespace CMA {

// Answered with counts from the live models as 16-bit items. The reply carries no names, so a
// client has to read the items in the order in which the Jobs constructor lists them.
inline constexpr std::uint32_t EvtTyp_GetInfoFromSystemModel = 0x01;
inline constexpr std::uint32_t EvtTyp_GetInfoFromMasterModel = 0x02;
inline constexpr std::uint32_t EvtTyp_GetInfoFromRemoteModel = 0x03;
inline constexpr std::uint32_t EvtTyp_GetInfoFromMultiModel = 0x04;
inline constexpr std::uint32_t EvtTyp_GetInfoFromVoiceModel = 0x05;
inline constexpr std::uint32_t EvtTyp_GetInfoFromWaveModel = 0x06;

inline constexpr std::uint32_t EvtTyp_StoreOfSystem = 0x10;
inline constexpr std::uint32_t EvtTyp_StoreOfMaster = 0x11;
inline constexpr std::uint32_t EvtTyp_StoreOfRemote = 0x12;
inline constexpr std::uint32_t EvtTyp_JobPerformanceStore = 0x13;
inline constexpr std::uint32_t EvtTyp_StoreOfMix = 0x14;
inline constexpr std::uint32_t EvtTyp_StoreOfMixVoice = 0x15;
inline constexpr std::uint32_t EvtTyp_StoreOfVoice = 0x16;

// EvtTyp_ReflectOfSystem differs from its neighbours: Jobs answers it with Result_Void and loads
// nothing.
inline constexpr std::uint32_t EvtTyp_ReflectOfSystem = 0x20;
inline constexpr std::uint32_t EvtTyp_ReflectOfMaster = 0x21;
inline constexpr std::uint32_t EvtTyp_ReflectOfRemote = 0x22;
inline constexpr std::uint32_t EvtTyp_ReflectOfVoice = 0x23;
inline constexpr std::uint32_t EvtTyp_ReflectOfPerf = 0x24;
inline constexpr std::uint32_t EvtTyp_ReflectOfMulti = 0x25;
inline constexpr std::uint32_t EvtTyp_ReflectOfMetronome = 0x26;
inline constexpr std::uint32_t EvtTyp_ReflectOfWaveform = 0x27;
inline constexpr std::uint32_t EvtTyp_ReflectOfMultiAtPreStore = 0x28;

inline constexpr std::uint32_t EvtTyp_ReflectOfPerfCommonBlock = 0x30;
inline constexpr std::uint32_t EvtTyp_ReflectOfPerfPartBlock = 0x31;
inline constexpr std::uint32_t EvtTyp_ReflectOfMultiCommonBlock = 0x32;
inline constexpr std::uint32_t EvtTyp_ReflectOfMultiPartBlock = 0x33;
inline constexpr std::uint32_t EvtTyp_ReflectOfDemoCommonBlock = 0x34;
inline constexpr std::uint32_t EvtTyp_ReflectOfDemoPartBlock = 0x35;
// A comparison or trial uses one type for its begin and its end; the kind byte at the front of the
// argument tells them apart. The comparisons of multi and performance share one object in Jobs.
inline constexpr std::uint32_t EvtTyp_RecallCompareOfMulti = 0x36;
inline constexpr std::uint32_t EvtTyp_RecallCompareOfVoice = 0x37;
inline constexpr std::uint32_t EvtTyp_RecallCompareOfPerf = 0x38;
inline constexpr std::uint32_t EvtTyp_TryComparisonOfMulti = 0x39;
inline constexpr std::uint32_t EvtTyp_TryComparisonOfVoice = 0x3A;
inline constexpr std::uint32_t EvtTyp_TryComparisonOfPerf = 0x3B;
inline constexpr std::uint32_t EvtTyp_TryComparisonOfVoiceCtgrySrch = 0x3C;
inline constexpr std::uint32_t EvtTyp_TryComparisonOfPerfCtgrySrch = 0x3D;
inline constexpr std::uint32_t EvtTyp_TryComparisonOfPerfVceCtgrySrch = 0x3E;
inline constexpr std::uint32_t EvtTyp_TryComparisonOfMultiVceCtgrySrch = 0x3F;

inline constexpr std::uint32_t EvtTyp_GetProgramNumberForAppointPart = 0x40;
inline constexpr std::uint32_t EvtTyp_ChangeLockStateOfMasterModel = 0x41;

inline constexpr std::uint32_t EvtTyp_UserWaveformReload = 0x50;

inline constexpr std::uint32_t EvtTyp_ExecInsEffAllOff = 0x60;
inline constexpr std::uint32_t EvtTyp_ExecArpSwAllOff = 0x61;

inline constexpr std::uint32_t EvtTyp_StopAll = 0x70;
inline constexpr std::uint32_t EvtTyp_StopArpeggio = 0x71;

inline constexpr std::uint32_t EvtTyp_JobVoiceInit_Normal = 0x80;
inline constexpr std::uint32_t EvtTyp_JobVoiceInit_Drum = 0x81;
// The begin kind keeps what is edited and the end kind brings it back. The recalls of the multi
// and the performance work alike.
inline constexpr std::uint32_t EvtTyp_JobVoiceRecall = 0x82;

inline constexpr std::uint32_t EvtTyp_JobMixInit = 0x90;
inline constexpr std::uint32_t EvtTyp_JobMixRecall = 0x91;
inline constexpr std::uint32_t EvtTyp_JobMixVoiceRecall = 0x92;
// A copy type has three kinds: begin and end frame a comparison, and the main kind does the copy,
// inside such a frame or without one.
inline constexpr std::uint32_t EvtTyp_JobMixCopy_Part = 0x93;
inline constexpr std::uint32_t EvtTyp_JobMixCopy_Voice = 0x94;
inline constexpr std::uint32_t EvtTyp_JobMixCopy_Perf = 0x95;

inline constexpr std::uint32_t EvtTyp_JobPerfInit = 0xA0;
inline constexpr std::uint32_t EvtTyp_JobPerfRecall = 0xA1;
inline constexpr std::uint32_t EvtTyp_JobPerfCopy_Part = 0xA2;
inline constexpr std::uint32_t EvtTyp_JobPerfCopy_Voice = 0xA3;

inline constexpr std::uint32_t EvtTyp_JobMasterInit = 0xB0;

inline constexpr std::uint32_t EvtTyp_JobSystemBulk = 0xD0;
inline constexpr std::uint32_t EvtTyp_JobMixBulk = 0xD1;
inline constexpr std::uint32_t EvtTyp_JobNormalVoiceBulk = 0xD2;
inline constexpr std::uint32_t EvtTyp_JobDrumVoiceBulk = 0xD3;
inline constexpr std::uint32_t EvtTyp_JobPerfBulk = 0xD4;
inline constexpr std::uint32_t EvtTyp_JobMasterBulk = 0xD5;
inline constexpr std::uint32_t EvtTyp_JobRemoteBulk = 0xD6;
inline constexpr std::uint32_t EvtTyp_JobAllBulk = 0xD7;

// Port names are matched as text, so both sides must use the same string.
inline constexpr const char* CmaEventPortName = "Port_CoreModelandAssistant";
inline constexpr const char* CmaToMmsEventPortName = "Port_CmaToMms"; // the player client

} // namespace CMA
