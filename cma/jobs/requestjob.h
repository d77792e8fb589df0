#pragma once

#include "cma/assistant/assistant.h"
#include "cma/jobs/argumentmemory.h"

namespace CMA {

// Has the assistant run a job with these arguments, each with the width of its type.
template <typename... Arguments>
std::uint32_t requestJob(Assistant& assistant, std::uint32_t eventType, std::uint8_t kind,
                         Arguments... arguments) {
    JOB::ArgumentMemory memory(kind);
    (memory.write(arguments), ...);
    memory.rewind();
    return assistant.receiveMain("", eventType, &memory, nullptr);
}

} // namespace CMA
