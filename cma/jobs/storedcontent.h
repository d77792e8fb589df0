#pragma once

#include "cma/jobtools/jobtools.h"
#include "contsrv/data.h"

namespace CMA {

// The bytes of a stored content; null when there are none.
std::unique_ptr<ContSrv::Data> readContent(JobTools& tools, ContSrv::_ContType type, std::uint32_t number);

// Stores the bytes as a content, whose old bytes stay until then. Result_Success or Result_OpenContentsError.
std::uint32_t writeContent(JobTools& tools, ContSrv::_ContType type, std::uint32_t number,
                           std::unique_ptr<ContSrv::Data> content);

} // namespace CMA
