#pragma once

#include "cma/tables/sysexaddress.h"

#include <span>

// The System Exclusive messages between editor and instrument:
//
//   F0 7D sn 7F 0D         hh mm ll  data...            F7      s: kind, n: device, hh mm ll: address
//   F0 7D 0n 7F 0D  bh bl  hh mm ll  data...  checksum  F7      bh bl: number of data bytes
//   F0 7D 6n 02 F7                                              a bulk dump has been taken
//
// Parameter changes and requests are of the first form, bulk dumps of the second. The instrument's later
// model says 7F 0E.
namespace CMA {

inline constexpr std::uint8_t MakerId = 0x7D;

enum class MessageKind : std::uint8_t {
    BulkDump = 0x00,
    ParameterChange = 0x10,
    BulkDumpRequest = 0x20,
    ParameterRequest = 0x30,
    ParameterChangeRequest = 0x40, // a command: the instrument reports what comes of it
    BulkAcknowledge = 0x60,
};

// The third byte tells kind and device.
constexpr std::uint8_t statusByte(MessageKind kind, int device) {
    return static_cast<std::uint8_t>(static_cast<int>(kind) | (device & 0x0F));
}
constexpr MessageKind kindOf(std::span<const std::uint8_t> message) {
    return static_cast<MessageKind>(message[2] & 0xF0);
}

} // namespace CMA

// What editor and instrument tell each other beside parameters and programs, by the addresses of the
// parameter changes that say it. Those at 70 00 are notices of what has happened, or commands to do it.
namespace CMA::Messages {

inline constexpr SysExAddress RemoteTemplate{0x01, 0x20, 0x00}, RemoteTemplateStored{0x01, 0x21, 0x00};

inline constexpr SysExAddress MasterProgram{0x0A, 0x00, 0x00};
inline constexpr SysExAddress Mode{0x0A, 0x00, 0x01};         // a number of EditorMode, or another one
inline constexpr SysExAddress CompareState{0x0A, 0x00, 0x02}; // 1: the stored program is heard
inline constexpr SysExAddress VoicePart{0x0D, 0x00, 0x00};    // whose voice the next messages mean

inline constexpr SysExAddress PartMute{0x64, 0x00, 0x00}, PartSolo{0x64, 0x01, 0x00};
inline constexpr SysExAddress MultiSetup{0x64, 0x02, 0x00}, SelectedPart{0x64, 0x03, 0x00};
inline constexpr SysExAddress MultiNumber{0x64, 0x04, 0x00};

// The single voice. Its program comes last, and loads it.
inline constexpr SysExAddress VoiceBankMsb{0x65, 0x00, 0x00}, VoiceBankLsb{0x65, 0x00, 0x01};
inline constexpr SysExAddress VoiceProgram{0x65, 0x00, 0x02};

inline constexpr SysExAddress VoiceStored{0x70, 0x00, 0x00}; // part, bank, program: it is chosen there now
inline constexpr SysExAddress MixingVoiceCopied{0x70, 0x00, 0x03};
inline constexpr SysExAddress MultiChanged{0x70, 0x00, 0x04}, VoiceChanged{0x70, 0x00, 0x05}; // as a whole
inline constexpr SysExAddress SystemStored{0x70, 0x00, 0x07};
inline constexpr SysExAddress CurrentMultiStored{0x70, 0x00, 0x08}, MultiStored{0x70, 0x00, 0x09};

// The instrument says that it is there, when it is asked and by itself.
inline constexpr SysExAddress Presence{0x70, 0x00, 0x06}, Alive{0x70, 0x01, 0x00};

inline constexpr SysExAddress QuickSetup{0x70, 0x02, 0x00};
inline constexpr SysExAddress EffectBypass{0x70, 0x03, 0x00};
inline constexpr SysExAddress AssignableSwitches{0x70, 0x05, 0x00};
inline constexpr SysExAddress ModeNotice{0x70, 0x06, 0x00}; // after a change of mode
inline constexpr SysExAddress TempoSource{0x70, 0x07, 0x00};

} // namespace CMA::Messages
