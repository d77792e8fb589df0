#pragma once

#include "cma/export.h"

#include <cstdint>

namespace CMA {

// What the instrument selected last by its control messages: a part, and the target of a bulk dump.
class SONORAK_TARNCMA_EXPORT ReceivedMidiCtrlManagementTool {
public:
    static constexpr std::uint8_t NoTarget = 0xFF;

    explicit ReceivedMidiCtrlManagementTool(std::uint16_t partSum) : m_partSum(partSum) {}
    virtual ~ReceivedMidiCtrlManagementTool() = default;

    std::uint16_t getPartSetControl() const { return m_part; }
    // A part that doesn't exist changes nothing.
    void setPartSetControl(std::uint16_t part) {
        if (part < m_partSum) m_part = part;
    }

    void setBulkCtrlTarget(std::uint8_t mid, std::uint8_t low) {
        m_targetMid = mid;
        m_targetLow = low;
    }
    void clearBulkCtrlTarget() { setBulkCtrlTarget(NoTarget, NoTarget); }
    std::uint8_t getBulkCtrlTargetMid() const { return m_targetMid; }
    std::uint8_t getBulkCtrlTargetLow() const { return m_targetLow; }

private:
    std::uint16_t m_partSum;
    std::uint16_t m_part = 0;
    std::uint8_t m_targetMid = NoTarget;
    std::uint8_t m_targetLow = NoTarget;
};

} // namespace CMA
