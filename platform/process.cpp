#include "platform/process.h"

#include <cerrno>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

extern char** environ;

namespace {

std::string readAll(int file) {
    std::string text;
    char block[4096];
    for (;;) {
        const auto size = read(file, block, sizeof block);
        if (size > 0) text.append(block, static_cast<std::size_t>(size));
        if (size == 0 || (size < 0 && errno != EINTR)) return text;
    }
}

bool hasSucceeded(pid_t process) {
    int status = 0;
    while (waitpid(process, &status, 0) < 0)
        if (errno != EINTR) return false;
    return WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

} // namespace

std::optional<std::string> runProgram(const std::vector<std::string>& command) {
    std::vector<char*> arguments;
    for (const auto& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
    arguments.push_back(nullptr);
    int output[2];
    if (command.empty() || pipe2(output, O_CLOEXEC) != 0) return std::nullopt;

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_adddup2(&files, output[1], STDOUT_FILENO);
    pid_t process = 0;
    const bool isStarted =
        posix_spawn(&process, arguments[0], &files, nullptr, arguments.data(), environ) == 0;
    posix_spawn_file_actions_destroy(&files);
    close(output[1]);
    auto text = isStarted ? readAll(output[0]) : std::string();
    close(output[0]);
    return isStarted && hasSucceeded(process) ? std::optional(std::move(text)) : std::nullopt;
}
