#pragma once

#include "base/export.h"

#include <atomic>

namespace BSTD {

// The one channel through which every library reports failures and traces. Callers end their formats
// with "\n". Messages of different threads never mix.
//
// The variables BSTD_ERROR and BSTD_TRACE, read at the first output, switch a family on when they are
// "1" and off when they are anything else. A call of setErrorMode or setTraceMode counts more.
class SONORAK_TARNBSTD_EXPORT YDebug {
public:
    static void dumpTrace(const char* format, ...) __attribute__((format(printf, 1, 2)));
    static void dumpError(const char* format, ...) __attribute__((format(printf, 1, 2)));

    // Minutes, seconds and milliseconds of the clock, to stand in front of a message.
    static void dumpTraceTime();
    static void dumpErrorTime();

    // The system's text for a number of errno.
    static void dumpTraceError(int errorNumber);
    static void dumpErrorError(int errorNumber);

    static bool setTraceMode(bool on);
    static bool setErrorMode(bool on);
    static bool getTraceMode();
    static bool getErrorMode();

    // Messages go to standard output and standard error, or as "prefix> message" to the debugger.
    static void useStdout();
    static void useSyslog(const char* prefix);

    // The same choice as a text: the prefix, or nothing for the standard streams.
    static bool setOutputDestination(const char* destination);
    static bool getOutputDestination(char* destination, int size);
    static int getOutputDestinationLength();

private:
    static std::atomic<bool> m_traceEnabled;
    static std::atomic<bool> m_errorEnabled;
    static std::atomic<bool> m_traceInitialized;
    static std::atomic<bool> m_errorInitialized;
    static std::atomic<bool> m_useStdoutFlg;
};

} // namespace BSTD
