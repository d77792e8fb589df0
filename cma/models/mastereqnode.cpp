#include "cma/models/mastereqnode.h"

#include <algorithm>

namespace CMA {

namespace {

constexpr std::uint16_t EqLowFrequency = 1;
constexpr std::uint16_t EqLowShape = 3;
constexpr std::uint8_t EqLowShape_Peak = 1;
constexpr std::uint8_t LowestPeakFrequency = 10; // 63 Hz

} // namespace

bool MasterEqNode::ExceptionalParam8::correctValue(std::uint8_t* value, std::uint16_t index) {
    if (m_correcting && index == EqLowFrequency && this->value(EqLowShape) == EqLowShape_Peak)
        *value = std::max(*value, LowestPeakFrequency);
    return ModelParams::correctValue(value, index);
}

} // namespace CMA
