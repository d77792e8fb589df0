/*
 * Builds the tree of waveform parameters and switches all of its parameter blocks at once. Both
 * enable methods go through one walk over the tree, so a new block has to be added to that walk to
 * obey them.
 */
#include "cma/models/waveparametermodel.h"

namespace CMA {

WaveParameterModel::WaveParameterModel(EvtSrv::EventPortManager* manager, const WaveformModelSpec& spec)
    : CustomModelRoot(manager), m_spec(spec), parts(this, "parts", spec.partSum, m_spec),
      currentPart(this, "currentPart"), currentElement(this, "currentElement"),
      currentKeybank(this, "currentKeybank") {}

// Visits param16 of each element and then three blocks per keybank. With 2 parts, 4 elements and 8
// keybanks that makes 2 * 4 * (1 + 3 * 8) = 200 calls.
template <typename Operation>
void WaveParameterModel::forEachBlock(Operation operation) {
    for (std::uint16_t part = 0; part < getPartSum(); ++part) {
        auto& elements = parts.getElement(part)->elements;
        for (std::uint16_t i = 0; i < getElementSum(); ++i) {
            auto* element = elements.getElement(i);
            operation(element->common.param16);
            for (std::uint16_t k = 0; k < getKeybankSum(); ++k) {
                auto* keybank = element->keybanks.getElement(k);
                operation(keybank->param8);
                operation(keybank->param16);
                operation(keybank->param32);
            }
        }
    }
}

void WaveParameterModel::enableReflect(bool enable) {
    forEachBlock([&](auto& block) { block.enableReflect(enable); });
}

void WaveParameterModel::enableUpdate(bool enable) {
    forEachBlock([&](auto& block) { block.enableUpdate(enable); });
}

void WaveParameterModel::setCurrentPart(std::uint16_t part) {
    // The leaf holds 8 bits, so 256 would wrap to 0.
    const auto value = static_cast<std::uint8_t>(part);
    currentPart.setValue(&value, false);
}

void WaveParameterModel::setCurrentElement(std::uint16_t element) {
    const auto value = static_cast<std::uint8_t>(element);
    currentElement.setValue(&value, false);
}

} // namespace CMA
