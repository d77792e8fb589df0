#pragma once

#include "cma/export.h"

#include <cstdint>

namespace CMA {

// What is going on while models are written. Updaters ask before they send.
inline constexpr std::uint32_t ActionStatus_VoiceTransfer = 0x1;    // voice data to the tone generator
inline constexpr std::uint32_t ActionStatus_WaveformTransfer = 0x2; // waveform data to the tone generator
inline constexpr std::uint32_t ActionStatus_ReflectMaster = 0x4;
inline constexpr std::uint32_t ActionStatus_ReflectRemote = 0x8;
inline constexpr std::uint32_t ActionStatus_ReflectMulti = 0x10;
inline constexpr std::uint32_t ActionStatus_ReflectVoice = 0x20;
inline constexpr std::uint32_t ActionStatus_ReflectWaveform = 0x40;
inline constexpr std::uint32_t ActionStatus_ReflectAny = 0x7C;
inline constexpr std::uint32_t ActionStatus_ResetControllers = 0x80; // knobs are announced, not turned
inline constexpr std::uint32_t ActionStatus_AssignControl = 0x100;   // an assignable control writes its value

// The bits are flags, not counters: one reset clears a bit that was set twice.
class SONORAK_TARNCMA_EXPORT ActionStateManagementTool {
public:
    virtual ~ActionStateManagementTool() = default;

    void setStatus(std::uint32_t mask) { m_status |= mask; }
    void resetStatus(std::uint32_t mask) { m_status &= ~mask; }
    bool isStatus(std::uint32_t mask) const { return (m_status & mask) != 0; }

private:
    std::uint32_t m_status = 0;
};

// Sets status bits for as long as it lives and leaves those alone that were set before.
class ActionStatusScope {
public:
    ActionStatusScope(ActionStateManagementTool& tool, std::uint32_t mask) : m_tool(tool) {
        for (std::uint32_t bit = 1; bit != 0 && bit <= mask; bit <<= 1)
            if ((mask & bit) && !tool.isStatus(bit)) m_set |= bit;
        tool.setStatus(m_set);
    }
    ActionStatusScope(const ActionStatusScope&) = delete;
    ActionStatusScope& operator=(const ActionStatusScope&) = delete;
    ~ActionStatusScope() { m_tool.resetStatus(m_set); }

private:
    ActionStateManagementTool& m_tool;
    std::uint32_t m_set = 0;
};

} // namespace CMA
