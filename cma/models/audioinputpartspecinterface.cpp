/*
 * Gives the part with id 1 its own spec for OutputSelect; other parameters and parts, or a block
 * without attached leaves, use the base table.
 */
#include "cma/models/audioinputpartspecinterface.h"

#include "cma/models/modelparams.h"
#include "cma/tables/elements.h"
#include "cma/tables/multitables.h"

namespace CMA {

const ParamSpec8& AudioInputPartParam8SpecInterface::spec(std::uint16_t i) const {
    const bool isTessnet = m_leaves && m_leaves->getParentNode()->getId() == TessnetInput;
    return isTessnet && i == AudioInputPartParam8::OutputSelect ? tessnetOutputSelectSpec
                                                                : ParamSpecInterface::spec(i);
}

} // namespace CMA
