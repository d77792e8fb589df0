/*
 * Packs the outcome of a call into one 32-bit number, with helpers to build such a code, to test
 * it and to turn it into text. The constants are written out in the same layout that failureCode
 * builds, so isFailure, which looks at a single bit, works on both. Only codes listed in the table
 * of names have a text.
 */
#pragma once

#include <cstdint>

// Result codes of the system services. Bit 31 marks a failure, bits 16 to 23 hold its category and the low
// 16 bits its number.
namespace EvtSrv {

inline constexpr std::uint32_t EvtRes_ErrCategory = 0x10;

// The parts are laid over each other without masking: failureCode(0x10, 0x0A) gives 0x8010000A,
// the same as EvtRes_CanNotConnect. The number must fit into 16 bits and the category into 8, or
// one runs into the bits of the other.
constexpr std::uint32_t failureCode(std::uint32_t category, std::uint32_t number) {
    return 0x80000000 | category << 16 | number;
}
// Bit 31 alone decides, so EvtRes_Retry, EvtRes_Delay and EvtRes_InProgress count as failures too,
// while 0 does not.
constexpr bool isFailure(std::uint32_t result) {
    return (result & 0x80000000) != 0;
}

// The two codes without the failure bit still carry category 0x10, so neither is zero. Test a
// result with isFailure instead of comparing it with 0.
inline constexpr std::uint32_t EvtRes_Void = 0x00100000;
inline constexpr std::uint32_t EvtRes_Success = 0x00100001;
inline constexpr std::uint32_t EvtRes_UnknownError = 0x80100000;
inline constexpr std::uint32_t EvtRes_CanNotConnect = 0x8010000A;
inline constexpr std::uint32_t EvtRes_DenyConnect = 0x8010000B;
inline constexpr std::uint32_t EvtRes_AlreadyConnected = 0x8010000C;
inline constexpr std::uint32_t EvtRes_AlreadyDisconnected = 0x8010000D;
inline constexpr std::uint32_t EvtRes_AlreadyPublic = 0x8010000E;
inline constexpr std::uint32_t EvtRes_AlreadyLocal = 0x8010000F;
inline constexpr std::uint32_t EvtRes_LpcPortError = 0x80100014;
inline constexpr std::uint32_t EvtRes_ThreadPortError = 0x80100015;
inline constexpr std::uint32_t EvtRes_IpcPortError = 0x80100016;
inline constexpr std::uint32_t EvtRes_NetworkPortError = 0x80100017;
inline constexpr std::uint32_t EvtRes_CgcpPortError = 0x80100018;
inline constexpr std::uint32_t EvtRes_TimeOut = 0x8010001E;
inline constexpr std::uint32_t EvtRes_OutOfIndex = 0x80100028;
inline constexpr std::uint32_t EvtRes_InvalidName = 0x80100029;
inline constexpr std::uint32_t EvtRes_DoNothing = 0x80100032;
inline constexpr std::uint32_t EvtRes_InProgress = 0x80100033;
inline constexpr std::uint32_t EvtRes_Suspend = 0x80100034;
inline constexpr std::uint32_t EvtRes_Discard = 0x80100035;
inline constexpr std::uint32_t EvtRes_Delay = 0x80100036;
inline constexpr std::uint32_t EvtRes_Retry = 0x80100037;
inline constexpr std::uint32_t EvtRes_DiscardReturn = 0x80100038;
inline constexpr std::uint32_t EvtRes_ContinuousReceive = 0x8010003C;
inline constexpr std::uint32_t EvtRes_Terminated = 0x80100046;

// The name of an event-service code as messages show it, such as "Retry"; an empty text for any other value.
constexpr const char* cvn_get_result_message(std::uint32_t code) {
    struct Name {
        std::uint32_t code;
        const char* text;
    };
    // A new constant needs a row here as well, or messages show nothing for it.
    constexpr Name names[] = {
        {EvtRes_Void, "Void"},
        {EvtRes_Success, "Success"},
        {EvtRes_UnknownError, "UnknownError"},
        {EvtRes_CanNotConnect, "CanNotConnect"},
        {EvtRes_DenyConnect, "DenyConnect"},
        {EvtRes_AlreadyConnected, "AlreadyConnected"},
        {EvtRes_AlreadyDisconnected, "AlreadyDisconnected"},
        {EvtRes_AlreadyPublic, "AlreadyPublic"},
        {EvtRes_AlreadyLocal, "AlreadyLocal"},
        {EvtRes_LpcPortError, "LpcPortError"},
        {EvtRes_ThreadPortError, "ThreadPortError"},
        {EvtRes_IpcPortError, "IpcPortError"},
        {EvtRes_NetworkPortError, "NetworkPortError"},
        {EvtRes_CgcpPortError, "CgcpPortError"},
        {EvtRes_TimeOut, "TimeOut"},
        {EvtRes_OutOfIndex, "OutOfIndex"},
        {EvtRes_InvalidName, "InvalidName"},
        {EvtRes_DoNothing, "DoNothing"},
        {EvtRes_InProgress, "InProgress"},
        {EvtRes_Suspend, "Suspend"},
        {EvtRes_Discard, "Discard"},
        {EvtRes_Delay, "Delay"},
        {EvtRes_Retry, "Retry"},
        {EvtRes_DiscardReturn, "DiscardReturn"},
        {EvtRes_ContinuousReceive, "ContinuousReceive"},
        {EvtRes_Terminated, "Terminated"},
    };
    for (const auto& name : names)
        if (name.code == code) return name.text;
    // Codes of other categories, such as 0x8011000A, end here. The result is never null, and the
    // texts are literals, so they outlive the local table.
    return "";
}

} // namespace EvtSrv
