/*
 * Passes each text to a replaceable function, held in an atomic that is never null.
 */
#include "platform/debugger.h"

#include <atomic>

#include <syslog.h>

namespace {

void writeToSystemLog(const char* text) {
    ::syslog(LOG_USER | LOG_INFO, "%s", text);
}

// Set at compile time, so static initialisers elsewhere can already write.
constinit std::atomic<DebuggerOutput> debuggerOutput{writeToSystemLog};

} // namespace

void writeToDebugger(const char* text) {
    debuggerOutput.load()(text);
}

DebuggerOutput setDebuggerOutput(DebuggerOutput output) {
    return debuggerOutput.exchange(output ? output : writeToSystemLog);
}
