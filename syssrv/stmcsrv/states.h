/*
 * Plain numbers stand for the states and for the actions of a change, and two constexpr lookups
 * turn them into text. The states are sparse, so their lookup searches a table of pairs; the
 * actions lie in two dense runs, so theirs indexes one array for each run. The tables are kept by
 * hand beside the constants, so a new number needs its text added here as well. A number without a
 * text yields an empty string and never a null pointer.
 */
#pragma once

#include <cstdint>
#include <iterator>

// The modes that the instrument's components agree on, and the numbers of the protocol by which they change.
namespace StmcSrv {

inline constexpr std::uint32_t StateTyp_Void = 0;
inline constexpr std::uint32_t StateTyp_Empty = 1;
inline constexpr std::uint32_t StateTyp_Return = 2;
// Each family has a range of its own that ends at its Max, with unnamed numbers in between:
// General names states up to 18 and ends at 100, which leaves 19 to 99. The highest Max is 420, so
// the local states from 1000 on can't meet a family.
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

// The run from 0 to 10 has no holes, because cvn_get_action_message() takes the number itself as
// an index. A new action 11 needs a text at the end of the first array there, and the
// static_assert has to name the new last constant.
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

// The second run goes from 20 to 30, again without holes. Its texts are found by their distance
// from this constant, so the array has to keep the order of these numbers.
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

// The selectors are bits and can be combined: Critical and Exit together make 5, and All is 1 + 2
// + 4 = 7. A further selector would be 8, and All would have to grow with it.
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

// The names of states and actions as messages show them; an empty text for any other value.
constexpr const char* cvn_get_state_message(std::uint32_t state) {
    struct Name {
        std::uint32_t state;
        const char* text;
    };
    // The rows may stand in any order, but nothing checks that a state has one. StateTyp_LocalMin
    // has none, so 1000 gives the empty text.
    constexpr Name names[] = {
        {StateTyp_Void, "Void"},
        {StateTyp_Empty, "Empty"},
        {StateTyp_Return, "Return"},
        {StateTyp_GeneralInit, "GeneralInit"},
        {StateTyp_GeneralMain, "GeneralMain"},
        {StateTyp_GeneralVoice, "GeneralVoice"},
        {StateTyp_GeneralPerformance, "GeneralPerformance"},
        {StateTyp_GeneralSong, "GeneralSong"},
        {StateTyp_GeneralPattern, "GeneralPattern"},
        {StateTyp_GeneralMulti, "GeneralMulti"},
        {StateTyp_GeneralDemo, "GeneralDemo"},
        {StateTyp_GeneralMax, "GeneralMax"},
        {StateTyp_MasterOff, "MasterOff"},
        {StateTyp_MasterOn, "MasterOn"},
        {StateTyp_MasterMax, "MasterMax"},
        {StateTyp_RemoteOff, "RemoteOff"},
        {StateTyp_RemoteOn, "RemoteOn"},
        {StateTyp_RemoteMax, "RemoteMax"},
        {StateTyp_AudioStop, "AudioStop"},
        {StateTyp_AudioPlay, "AudioPlay"},
        {StateTyp_AudioRecord, "AudioRecord"},
        {StateTyp_AudioMax, "AudioMax"},
        {StateTyp_RunningStop, "RunningStop"},
        {StateTyp_RunningPlay, "RunningPlay"},
        {StateTyp_RunningRecord, "RunningRecord"},
        {StateTyp_RunningMax, "RunningMax"},
    };
    for (const auto& name : names)
        if (name.state == state) return name.text;
    return "";
}

constexpr const char* cvn_get_action_message(std::uint32_t action) {
    constexpr const char* actions[] = {
        "Void",    "Init",           "CheckAndCritical",    "Entry",
        "Exit",    "FinishCritical", "FinishProgress",      "DenyTransition",
        "TimeOut", "ChangeState",    "ChangeStateReserved",
    };
    constexpr const char* reports[] = {
        "SendAction",          "ReceiveAction",         "DenyChangeState",
        "InChangeState",       "InChangeStateReserved", "RegisteredMachine",
        "RegisteredToManager", "CurrentAction",         "WaitToFinishMachine",
        "DeregisterMachine",   "RegisterMachine",
    };
    // Eleven texts for the numbers 0 to 10: a forgotten or surplus one stops the build, while two
    // swapped ones pass unnoticed.
    static_assert(std::size(actions) == StateAct_ChangeStateReserved + 1);
    if (action < std::size(actions)) return actions[action];
    // The subtraction is unsigned, so a number below 20 wraps round: 15 gives 4294967291, which is
    // far past the array, and one comparison covers both sides. 30 gives 10, the last text, and 31
    // gives 11, which has none.
    const auto report = action - StateAct_Debug_SendAction;
    return report < std::size(reports) ? reports[report] : "";
}

} // namespace StmcSrv
