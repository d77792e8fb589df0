#pragma once

#include <csignal>
#include <string>
#include <vector>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

// A process that runs beside a test until this object goes.
class ChildProcess {
public:
    // The program's path, then its arguments.
    explicit ChildProcess(std::vector<std::string> command) {
        std::vector<char*> arguments;
        for (auto& argument : command) arguments.push_back(argument.data());
        arguments.push_back(nullptr);
        if (::posix_spawn(&m_pid, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) m_pid = 0;
    }
    ChildProcess(const ChildProcess&) = delete;
    ChildProcess& operator=(const ChildProcess&) = delete;
    ~ChildProcess() { kill(); }

    bool isStarted() const { return m_pid > 0; }
    void kill() {
        if (m_pid > 0) ::kill(m_pid, SIGKILL);
        wait();
    }
    // The exit code, -1 when a signal has ended the process.
    int wait() {
        int status = 0;
        if (m_pid > 0) ::waitpid(m_pid, &status, 0);
        m_pid = 0;
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

private:
    pid_t m_pid = 0;
};
