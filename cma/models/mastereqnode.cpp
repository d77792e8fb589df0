/*
 * Keeps the first band of the master equaliser from reaching below a limit while it is a peak,
 * before ModelParams corrects the value as usual.
 */
#include "cma/models/mastereqnode.h"

#include "cma/tables/elements.h"

#include <algorithm>

namespace CMA {

namespace {

constexpr std::uint8_t EqShape1_Peak = 1;
constexpr std::uint8_t LowestPeakFrequency = 10; // 63 Hz

} // namespace

bool MasterEqNode::ExceptionalParam8::correctValue(std::uint8_t* value, std::uint16_t index) {
    using namespace MasterEqParam8;
    // A written 5 becomes 10 for a peak and stays 5 for another shape.
    if (m_correcting && index == EqFrequency1 && this->value(EqShape1) == EqShape1_Peak)
        *value = std::max(*value, LowestPeakFrequency);
    return ModelParams::correctValue(value, index);
}

} // namespace CMA
