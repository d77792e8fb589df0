#pragma once

#include "cma/jobtools/jobtools.h"
#include "contsrv/data.h"

#include <functional>

namespace CMA {

// Gives `out` the bytes of a stored content, to be read from the first on. False when there are none.
SONORAK_TARNCMA_EXPORT bool readContent(JobTools& tools, ContSrv::_ContType type, std::uint32_t number,
                                        ContSrv::Data& out);

// Stores what `write` puts into an empty buffer, in the place of what the content was. Where it can't be
// stored, nothing is written: Result_OpenContentsError.
[[nodiscard]] SONORAK_TARNCMA_EXPORT std::uint32_t
writeContent(JobTools& tools, ContSrv::_ContType type, std::uint32_t number,
             const std::function<void(ContSrv::Data&)>& write);

} // namespace CMA
