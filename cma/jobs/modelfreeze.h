#pragma once

#include "cma/export.h"

#include <cstdint>
#include <vector>

namespace CMA {

class JobTools;

// While the user compares what is edited with something else, the models are frozen: whatever is written,
// they keep what is played, and the selection that belongs to it.

// Freezes what a voice of the part consists of, or lets it take values again.
SONORAK_TARNCMA_EXPORT void enableVoiceUpdates(JobTools& tools, std::uint16_t part, bool on);
// The same for the multi or performance with the voices of all its parts.
SONORAK_TARNCMA_EXPORT void enableModelUpdates(JobTools& tools, bool on);
SONORAK_TARNCMA_EXPORT bool isMultiFrozen(JobTools& tools);

// Lets frozen models take values for as long as it lives.
class SONORAK_TARNCMA_EXPORT ThawScope {
public:
    explicit ThawScope(JobTools& tools);
    ThawScope(const ThawScope&) = delete;
    ThawScope& operator=(const ThawScope&) = delete;
    ~ThawScope();

private:
    JobTools& m_tools;
    bool m_isMultiFrozen;
    std::vector<std::uint16_t> m_frozenVoices;
};

} // namespace CMA
