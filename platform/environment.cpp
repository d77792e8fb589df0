/*
 * Wraps calls of the C library and the standard clock in C++ types.
 */
#include "platform/environment.h"

#include <chrono>
#include <cstdlib>

#include <unistd.h>

std::optional<std::string> environmentVariable(const std::string& name) {
    const char* value = std::getenv(name.c_str());
    // Copies the text, since a later change of the environment may overwrite it.
    return value ? std::optional<std::string>(value) : std::nullopt;
}

int environmentNumber(const std::string& name, int standard) {
    const auto value = environmentVariable(name);
    // "12ms" gives 12, "ms" gives 0.
    return value ? static_cast<int>(std::strtol(value->c_str(), nullptr, 10)) : standard;
}

void setEnvironmentVariable(const std::string& name, const std::string& value) {
    ::setenv(name.c_str(), value.c_str(), 1);
}

void unsetEnvironmentVariable(const std::string& name) {
    ::unsetenv(name.c_str());
}

std::string hostName() {
    char name[256] = {};
    // The byte held back keeps the name zero-terminated even when it is cut off.
    return ::gethostname(name, sizeof name - 1) == 0 ? name : "";
}

std::uint32_t processId() {
    return static_cast<std::uint32_t>(::getpid());
}

std::uint32_t millisecondCount() {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    // Keeps the low 32 bits; unsigned subtraction of two counts stays right across one wrap.
    return static_cast<std::uint32_t>(std::chrono::duration_cast<std::chrono::milliseconds>(now).count());
}
