/*
 * Finds and assigns entries of a fixed array indexed by unit.
 */
#include "cma/models/insertionunitmanagementtool.h"

#include <algorithm>

namespace CMA {

bool InsertionUnitManagementTool::findUnitOfPart(std::uint16_t part, std::uint8_t& unit) const {
    // The lowest match wins; without one, the distance to the end is 8, which equals UnitSum.
    unit = static_cast<std::uint8_t>(std::ranges::find(m_parts, part) - m_parts.begin());
    return unit < UnitSum;
}

void InsertionUnitManagementTool::setUnitPart(std::uint8_t unit, std::uint16_t part) {
    if (unit < UnitSum) m_parts[unit] = part;
}

} // namespace CMA
