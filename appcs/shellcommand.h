#pragma once

#include "appcs/export.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace ContSrv {

// A program and its arguments. They reach it as they stand, so that no name among them can do more than that.
class SONORAK_TARNAPPCS_EXPORT ShellCommand {
public:
    using Command = std::vector<std::string>;
    enum class Capture : std::uint8_t { Nothing, Output, OutputAndErrors };
    // Runs the command, with what is captured in the file, and answers its exit status.
    using Run = std::function<int(const Command& command, Capture capture, const std::string& path)>;

    // Beside the editor there are no such programs: every command succeeds and says nothing.
    static int runNothing(const Command&, Capture, const std::string&) { return 0; }

    explicit ShellCommand(Command command, Run run = runNothing)
        : m_command(std::move(command)), m_run(std::move(run)) {}
    // Removes the file with the output.
    ~ShellCommand();
    ShellCommand(const ShellCommand&) = delete;
    ShellCommand& operator=(const ShellCommand&) = delete;

    // Runs the command once, and answers what was captured then. The file for it is made in the directory
    // that TEMP names, for the user alone; where it can't be made, nothing runs.
    const std::optional<std::string>& execute(Capture capture);
    int getStatus() const { return m_status; }

private:
    Command m_command;
    Run m_run;
    int m_status = 0;
    bool m_isExecuted = false;
    std::string m_path;
    std::optional<std::string> m_output;
};

} // namespace ContSrv
