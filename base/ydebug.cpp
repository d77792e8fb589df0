/*
 * Formats messages and sends them to a standard stream or, behind a prefix, to the debugger. Each
 * family first asks for its mode, which comes from the environment unless it was set by a call,
 * then picks its stream and hands over to write(). One lock guards the shared buffer, the prefix
 * and the destination, and it keeps messages whole.
 */
#include "base/ydebug.h"

#include "platform/debugger.h"
#include "platform/environment.h"

#include <algorithm>
#include <chrono>
#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <mutex>

namespace BSTD {

// Constant initialization gives these flags their values before any constructor of a static object
// runs, so even such a constructor can dump.
constinit std::atomic<bool> YDebug::m_traceEnabled{true};
constinit std::atomic<bool> YDebug::m_errorEnabled{true};
constinit std::atomic<bool> YDebug::m_traceInitialized{false};
constinit std::atomic<bool> YDebug::m_errorInitialized{false};
constinit std::atomic<bool> YDebug::m_useStdoutFlg{true};

namespace {

// "prefix> " and behind it the message on its way to the debugger.
char outputBuffer[1024];
int prefixLength = 0;

char outputDestination[256];
int destinationLength = 0;

// Recursive, because dumpTime(), dumpErrorError() and getOutputDestination() call functions that
// take the lock again while they hold it.
std::recursive_mutex& outputLock() {
    static std::recursive_mutex lock;
    return lock;
}

bool currentMode(std::atomic<bool>& enabled, std::atomic<bool>& initialized, const char* variable) {
    // Once the mode is settled no lock is needed. The flag is set after the mode, so whoever sees
    // it also sees the right mode.
    if (initialized) return enabled;
    const std::lock_guard lock(outputLock());
    if (!initialized) {
        // A variable that is not set leaves the default, which is on.
        if (const auto value = environmentVariable(variable)) enabled = *value == "1";
        initialized = true;
    }
    return enabled;
}

bool chooseMode(std::atomic<bool>& enabled, std::atomic<bool>& initialized, bool on) {
    const std::lock_guard lock(outputLock());
    enabled = on;
    // Marks the mode as settled, so the environment is not consulted any more.
    initialized = true;
    return on;
}

void write(std::FILE* stream, const char* format, std::va_list arguments) {
    const std::lock_guard lock(outputLock());
    if (stream) {
        std::vfprintf(stream, format, arguments);
    } else {
        // Longer messages are cut: behind a prefix of 5 characters, 1019 bytes hold 1018
        // characters and the terminator.
        std::vsnprintf(outputBuffer + prefixLength, sizeof outputBuffer - prefixLength, format, arguments);
        writeToDebugger(outputBuffer);
    }
}

void dumpTime(void (*dump)(const char* format, ...)) {
    using namespace std::chrono;
    // Held from reading the clock to writing, so times appear in the order in which they were
    // read.
    const std::lock_guard lock(outputLock());
    const auto now = floor<milliseconds>(system_clock::now().time_since_epoch());
    // Takes off the full hours: 14:05:09.042 becomes "05m09.042s / ".
    const hh_mm_ss time(now - floor<hours>(now));
    dump("%02dm%02d.%03ds / ", static_cast<int>(time.minutes().count()),
         static_cast<int>(time.seconds().count()), static_cast<int>(time.subseconds().count()));
}

} // namespace

void YDebug::dumpTrace(const char* format, ...) {
    if (!getTraceMode()) return;
    std::va_list arguments;
    va_start(arguments, format);
    write(m_useStdoutFlg ? stdout : nullptr, format, arguments);
    va_end(arguments);
}

void YDebug::dumpError(const char* format, ...) {
    if (!getErrorMode()) return;
    std::va_list arguments;
    va_start(arguments, format);
    write(m_useStdoutFlg ? stderr : nullptr, format, arguments);
    va_end(arguments);
}

void YDebug::dumpTraceTime() {
    if (getTraceMode()) dumpTime(dumpTrace);
}

void YDebug::dumpErrorTime() {
    if (getErrorMode()) dumpTime(dumpError);
}

void YDebug::dumpTraceError(int errorNumber) {
    dumpTrace("%s\n", std::strerror(errorNumber));
}

void YDebug::dumpErrorError(int errorNumber) {
    // Needed here as well, since the direct output below does not pass through dumpError() and its
    // check.
    if (!getErrorMode()) return;
    const std::lock_guard lock(outputLock());
    // With the debugger as destination the text goes to standard error too. Otherwise dumpError()
    // alone writes it there, so it appears once.
    if (!m_useStdoutFlg) std::fprintf(stderr, "%s\n", std::strerror(errorNumber));
    dumpError("%s\n", std::strerror(errorNumber));
}

bool YDebug::setTraceMode(bool on) {
    return chooseMode(m_traceEnabled, m_traceInitialized, on);
}

bool YDebug::setErrorMode(bool on) {
    return chooseMode(m_errorEnabled, m_errorInitialized, on);
}

bool YDebug::getTraceMode() {
    return currentMode(m_traceEnabled, m_traceInitialized, "BSTD_TRACE");
}

bool YDebug::getErrorMode() {
    return currentMode(m_errorEnabled, m_errorInitialized, "BSTD_ERROR");
}

void YDebug::useStdout() {
    m_useStdoutFlg = true;
}

void YDebug::useSyslog(const char* prefix) {
    const std::lock_guard lock(outputLock());
    // The precision limits the result to 1021 + 2 characters, so the returned length always lies
    // within the buffer. The prefix must not be null.
    prefixLength = std::snprintf(outputBuffer, sizeof outputBuffer, "%.1021s> ", prefix);
    std::snprintf(outputDestination, sizeof outputDestination, "%s", prefix);
    // Measured after the cut, as snprintf returns the uncut length.
    destinationLength = static_cast<int>(std::strlen(outputDestination));
    m_useStdoutFlg = false;
}

bool YDebug::setOutputDestination(const char* destination) {
    if (!destination) return false;
    if (*destination) {
        useSyslog(destination);
    } else {
        useStdout();
    }
    return true;
}

bool YDebug::getOutputDestination(char* destination, int size) {
    const std::lock_guard lock(outputLock());
    const int length = getOutputDestinationLength();
    // The size has to cover the terminator: "app" needs 4. This also refuses zero and negative
    // sizes.
    if (size <= length) return false;
    std::copy_n(outputDestination, length, destination);
    destination[length] = '\0';
    return true;
}

int YDebug::getOutputDestinationLength() {
    const std::lock_guard lock(outputLock());
    // The stored prefix survives useStdout(), but counts as empty while the standard streams are
    // in use.
    return m_useStdoutFlg ? 0 : destinationLength;
}

} // namespace BSTD
