#pragma once

#include "base/export.h"

namespace BSTD {

// The one channel through which every library reports failures and traces. Callers end their formats
// with "\n". The variables BSTD_ERROR and BSTD_TRACE, read at the first output, switch a family on when
// they are "1" and off when they are anything else.
class SONORAK_TARNBSTD_EXPORT YDebug {
public:
    static void dumpError(const char* format, ...) __attribute__((format(printf, 1, 2)));
};

} // namespace BSTD
