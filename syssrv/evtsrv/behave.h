#pragma once

#include <cstdint>

namespace EvtSrv {

// Which transports a port manager opens and a connection may use.
inline constexpr std::uint32_t ConBehave_Void = 0;
inline constexpr std::uint32_t ConBehave_DisableSameAddressArea = 0x1;
inline constexpr std::uint32_t ConBehave_DisableOtherThread = 0x2;
inline constexpr std::uint32_t ConBehave_DisableOtherProcess = 0x4;
inline constexpr std::uint32_t ConBehave_DisableOverNetwork = 0x8;
inline constexpr std::uint32_t ConBehave_DisableCgcp = 0x10;
inline constexpr std::uint32_t ConBehave_DisableTcp = 0x100;
inline constexpr std::uint32_t ConBehave_DisableUdp = 0x200;
inline constexpr std::uint32_t ConBehave_DisableIPv6 = 0x400;
inline constexpr std::uint32_t ConBehave_DisableIPv4 = 0x800;
inline constexpr std::uint32_t ConBehave_UseCgcp = 0xF;
inline constexpr std::uint32_t ConBehave_UseOverNetwork = 0x17;
inline constexpr std::uint32_t ConBehave_UseNothing = 0x1F;
inline constexpr std::uint32_t ConBehave_Default = 0x610;
// For a port manager whose ports are used within their own process and thread only: it listens on nothing.
inline constexpr std::uint32_t ConBehave_DirectOnly = 0x61E;

// What a receiver does with an event that it can't take at once.
inline constexpr std::uint32_t EvtBehave_Void = 0;
inline constexpr std::uint32_t EvtBehave_DiscardSync = 0x1;    // drop it during a wait for a reply
inline constexpr std::uint32_t EvtBehave_BypassSync = 0x2;     // deliver it even during such a wait
inline constexpr std::uint32_t EvtBehave_DiscardSuspend = 0x4; // drop it when the port is held
inline constexpr std::uint32_t EvtBehave_BypassSuspend = 0x8;  // deliver it even to a held port
inline constexpr std::uint32_t EvtBehave_CanDelay = 0x10;      // may be batched until the next flush

} // namespace EvtSrv
