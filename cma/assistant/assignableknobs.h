#pragma once

#include "cma/models/watchingupdater.h"

namespace CMA {

class Assistant;

// Lets the assignable knobs act like the control changes that the system has assigned to them. In voice mode
// the voice has them, else the parts.
class SONORAK_TARNCMA_EXPORT AssignableKnobs {
public:
    explicit AssignableKnobs(Assistant& assistant);

private:
    Watches m_watches;
};

} // namespace CMA
