#pragma once

#include "cma/tables/sysexaddress.h"

#include <span>

namespace CMA {

struct InstrumentLink;

// Take what the instrument tells about a parameter, or answer what it asks. Both return a job result:
// Result_DoNothing for an address that nothing stands at, or data of another length than it has.
std::uint32_t receiveParameter(const InstrumentLink& link, SysExAddress address,
                               std::span<const std::uint8_t> data);
std::uint32_t answerParameter(const InstrumentLink& link, SysExAddress address);

} // namespace CMA
