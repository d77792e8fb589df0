/*
 * Runs a program at most once and keeps what it printed, which passes through a temporary file
 * whose path the object holds until it is destroyed.
 */
#include "appcs/shellcommand.h"

#include "contsrv/utility.h"
#include "platform/environment.h"

#include <utility>

namespace ContSrv {

ShellCommand::~ShellCommand() {
    if (!m_path.empty()) Utility::remove(m_path);
}

const std::optional<std::string>& ShellCommand::execute(Capture capture) {
    // Later calls answer the first one's output, whatever capture they ask for.
    if (std::exchange(m_isExecuted, true)) return m_output;
    if (capture != Capture::Nothing) {
        auto path = environmentVariable("TEMP").value_or("") + '/';
        if (Utility::mkstemp(path) != ContRes_Success) return m_output;
        m_path = path;
    }
    m_status = m_run(m_command, capture, m_path);
    std::vector<std::byte> bytes;
    if (!m_path.empty() && Utility::read(m_path, bytes) == ContRes_Success)
        m_output.emplace(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    return m_output;
}

} // namespace ContSrv
