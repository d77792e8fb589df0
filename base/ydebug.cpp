#include "base/ydebug.h"

#include <cstdarg>
#include <cstdio>

namespace BSTD {

void YDebug::dumpError(const char* format, ...) {
    std::va_list arguments;
    va_start(arguments, format);
    std::vfprintf(stderr, format, arguments);
    va_end(arguments);
}

} // namespace BSTD
