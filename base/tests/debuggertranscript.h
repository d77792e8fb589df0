#pragma once

#include "base/ydebug.h"
#include "platform/debugger.h"

#include <string>
#include <utility>

// Keeps what the debugger is given, with "test> " in front of each message, as long as it lives.
class DebuggerTranscript {
public:
    explicit DebuggerTranscript(const char* prefix = "test") {
        text().clear();
        BSTD::YDebug::useSyslog(prefix);
        setDebuggerOutput([](const char* message) { text() += message; });
    }
    ~DebuggerTranscript() {
        BSTD::YDebug::useStdout();
        setDebuggerOutput(nullptr);
    }

    // What has come since the last call.
    std::string take() { return std::exchange(text(), {}); }

private:
    static std::string& text() {
        static std::string text;
        return text;
    }
};
