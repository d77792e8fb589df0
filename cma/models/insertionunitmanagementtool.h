#pragma once

#include "cma/export.h"

#include <array>
#include <cstdint>

namespace CMA {

// Which of the instrument's insertion effect units serves which part. A part has one unit at most.
class SONORAK_TARNCMA_EXPORT InsertionUnitManagementTool {
public:
    static constexpr std::uint8_t UnitSum = 8;
    static constexpr std::uint16_t FreeUnit = 0x7F;  // in place of a part
    static constexpr std::uint16_t AdInputPart = 64; // beside the parts 0 to 15

    InsertionUnitManagementTool() { m_parts.fill(FreeUnit); }

    std::uint16_t getUnitSum() const { return UnitSum; }

    // False, with the number of units in place of a unit, when there is none.
    bool findUnitOfPart(std::uint16_t part, std::uint8_t& unit) const;
    bool findFreeUnit(std::uint8_t& unit) const { return findUnitOfPart(FreeUnit, unit); }

    void setUnitPart(std::uint8_t unit, std::uint16_t part);
    std::uint16_t getUnitPart(std::uint8_t unit) const { return unit < UnitSum ? m_parts[unit] : FreeUnit; }

    // The tone generator numbers the units like the editor.
    std::uint8_t tgiUnitCode(std::uint8_t unit) const { return unit; }
    std::uint8_t tgiUnitSubCode(std::uint8_t unit) const { return unit; }

private:
    std::array<std::uint16_t, UnitSum> m_parts;
};

} // namespace CMA
