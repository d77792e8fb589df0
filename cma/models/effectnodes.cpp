#include "cma/models/effectnodes.h"

namespace CMA {

// The bank select pulls type, preset and parameters along. It is written in any case, as they may have been
// loaded without agreeing with it.
void EffectNodeBase::initialize(bool force) {
    param16.writeDefault(EffectParameterSpecTableInterface::Msb, force);
    param16.writeDefault(EffectParameterSpecTableInterface::Lsb, true);
}

void SystemEffectNode::initialize(bool force) {
    param8.initialize(force);
    EffectNodeBase::initialize(force);
}

void ADInsertionNode::initialize(bool force) {
    for (std::uint16_t i = 0; i < blocks.getElementSum(); ++i) blocks.getElement(i)->initialize(force);
}

void ADInsertionNode::enableUpdate(bool enable) {
    for (std::uint16_t i = 0; i < blocks.getElementSum(); ++i)
        blocks.getElement(i)->param16.enableUpdate(enable);
}

} // namespace CMA
