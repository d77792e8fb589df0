#pragma once

#include <cstdint>

namespace UtilSrv {

enum _ThreadResult : std::uint32_t {
    ThreadResult_Success = 1,
    ThreadResult_Failed = 2,
    ThreadResult_NotAlive = 6,
    ThreadResult_TimedOut = 7,
};

} // namespace UtilSrv
