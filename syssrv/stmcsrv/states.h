#pragma once

#include <cstdint>

// The modes that the instrument's components agree on, and the numbers of the protocol by which they change.
namespace StmcSrv {

inline constexpr std::uint32_t StateTyp_Void = 0;
inline constexpr std::uint32_t StateTyp_Empty = 1;
inline constexpr std::uint32_t StateTyp_Return = 2;
inline constexpr std::uint32_t StateTyp_GeneralInit = 10;
inline constexpr std::uint32_t StateTyp_GeneralMain = 11;
inline constexpr std::uint32_t StateTyp_GeneralVoice = 13;
inline constexpr std::uint32_t StateTyp_GeneralPerformance = 14;
inline constexpr std::uint32_t StateTyp_GeneralSong = 15;
inline constexpr std::uint32_t StateTyp_GeneralPattern = 16;
inline constexpr std::uint32_t StateTyp_GeneralMulti = 17;
inline constexpr std::uint32_t StateTyp_GeneralDemo = 18;
inline constexpr std::uint32_t StateTyp_GeneralMax = 100;
inline constexpr std::uint32_t StateTyp_MasterOff = 110;
inline constexpr std::uint32_t StateTyp_MasterOn = 111;
inline constexpr std::uint32_t StateTyp_MasterMax = 120;
inline constexpr std::uint32_t StateTyp_RemoteOff = 210;
inline constexpr std::uint32_t StateTyp_RemoteOn = 211;
inline constexpr std::uint32_t StateTyp_RemoteMax = 220;
inline constexpr std::uint32_t StateTyp_AudioStop = 310;
inline constexpr std::uint32_t StateTyp_AudioPlay = 311;
inline constexpr std::uint32_t StateTyp_AudioRecord = 312;
inline constexpr std::uint32_t StateTyp_AudioMax = 320;
inline constexpr std::uint32_t StateTyp_RunningStop = 410;
inline constexpr std::uint32_t StateTyp_RunningPlay = 411;
inline constexpr std::uint32_t StateTyp_RunningRecord = 412;
inline constexpr std::uint32_t StateTyp_RunningMax = 420;
inline constexpr std::uint32_t StateTyp_LocalMin = 1000; // the first that a component may use for itself

inline constexpr std::uint32_t StateAct_Void = 0;
inline constexpr std::uint32_t StateAct_Init = 1;
inline constexpr std::uint32_t StateAct_CheckAndCritical = 2;
inline constexpr std::uint32_t StateAct_Entry = 3;
inline constexpr std::uint32_t StateAct_Exit = 4;
inline constexpr std::uint32_t StateAct_FinishCritical = 5;
inline constexpr std::uint32_t StateAct_FinishProgress = 6;
inline constexpr std::uint32_t StateAct_DenyTransition = 7;
inline constexpr std::uint32_t StateAct_TimeOut = 8;
inline constexpr std::uint32_t StateAct_ChangeState = 9;
inline constexpr std::uint32_t StateAct_ChangeStateReserved = 10;

inline constexpr std::uint32_t StateAct_Debug_SendAction = 20;
inline constexpr std::uint32_t StateAct_Debug_ReceiveAction = 21;
inline constexpr std::uint32_t StateAct_Debug_Result_DenyChangeState = 22;
inline constexpr std::uint32_t StateAct_Debug_Result_InChangeState = 23;
inline constexpr std::uint32_t StateAct_Debug_Result_InChangeStateReserved = 24;
inline constexpr std::uint32_t StateAct_Debug_CurrentInfo_RegisteredMachine = 25;
inline constexpr std::uint32_t StateAct_Debug_CurrentInfo_RegisteredToManager = 26;
inline constexpr std::uint32_t StateAct_Debug_CurrentInfo_CurrentAction = 27;
inline constexpr std::uint32_t StateAct_Debug_CurrentInfo_WaitToFinishMachine = 28;
inline constexpr std::uint32_t StateAct_Debug_ChangeInfo_DeregisterMachine = 29;
inline constexpr std::uint32_t StateAct_Debug_ChangeInfo_RegisterMachine = 30;

inline constexpr std::uint8_t StateActSel_Void = 0;
inline constexpr std::uint8_t StateActSel_Critical = 1;
inline constexpr std::uint8_t StateActSel_Check = 2;
inline constexpr std::uint8_t StateActSel_Exit = 4;
inline constexpr std::uint8_t StateActSel_All = 7;

inline constexpr const char* StateMachine_GeneralManager = "State_General";
inline constexpr const char* StateMachine_MasterManager = "State_Master";
inline constexpr const char* StateMachine_RemoteManager = "State_Remote";
inline constexpr const char* StateMachine_AudioManager = "State_Audio";
inline constexpr const char* StateMachine_RunningManager = "State_Running";
inline constexpr const char* DebugMachineName = "DebugMachine";

inline constexpr std::uint32_t MachineId_Max = 0xFFFFFFFF; // no id

} // namespace StmcSrv
