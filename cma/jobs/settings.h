#pragma once

#include <cstdint>

// The system settings and the remote templates.
namespace CMA {

class JobTools;

// After the content server has loaded their file. One that can't be read leaves the initial settings. The
// voice of the click comes with them.
void loadSystem(JobTools& tools, const char* path);
[[nodiscard]] std::uint32_t storeSystem(JobTools& tools);

// Loads a stored template, or the initial one where none is stored.
std::uint32_t loadRemote(JobTools& tools, std::uint8_t number);

} // namespace CMA
