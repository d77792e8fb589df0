/*
 * Joins what a derived browser finds in the network with the accounts kept here by host. A query
 * that succeeds with a given user stores the account, later calls without a user take it from the
 * map, and a failure then removes it. The lock guards this map alone and isn't held during the
 * queries, which may take long. SambaBrowser answers them by running a command and taking its
 * printed lines apart.
 */
#include "appcs/netbrowser.h"

#include "contsrv/results.h"

#include <algorithm>
#include <sstream>

namespace ContSrv {

void NetBrowser::collectHostList(std::vector<std::string>& hosts) {
    std::vector<std::string> found;
    // If the query fails, the caller's list keeps its entries, and the remembered hosts are still
    // added.
    if (getHostList(found) == ContRes_Success) {
        hosts.clear();
        for (const auto& host : found) {
            std::string name;
            // A name that can't be translated ends the list, but those in front of it stay.
            if (translateHostName(host, name) != ContRes_Success) break;
            if (!name.empty()) hosts.push_back(std::move(name));
        }
    }
    const std::lock_guard lock(m_lock);
    for (const auto& [host, account] : m_accounts)
        if (std::ranges::count(hosts, host) == 0) hosts.push_back(host);
}

std::uint32_t NetBrowser::collectSharedDirectoryList(const std::string& host, const std::string& user,
                                                     const std::string& password,
                                                     std::vector<std::string>& shares) {
    if (host.empty()) return ContRes_LoginFailure;
    if (!user.empty()) {
        const auto result = getSharedDirectoryList(shares, host, {user, password});
        if (result == ContRes_Success) rememberAccount(host, {user, password});
        return result;
    }
    // A copy, so it outlasts the entry if another thread forgets the host during the query.
    const auto account = findAccount(host);
    if (!account) return ContRes_LoginFailure;
    const auto result = getSharedDirectoryList(shares, host, *account);
    // Whatever the failure was, even ContRes_DoNothing, the next call needs a user again.
    if (result != ContRes_Success) forgetAccount(host);
    return result;
}

std::optional<NetBrowser::Account> NetBrowser::findAccount(const std::string& host) const {
    const std::lock_guard lock(m_lock);
    const auto found = m_accounts.find(host);
    return found == m_accounts.end() ? std::nullopt : std::optional(found->second);
}

// The first account of a host stays.
void NetBrowser::rememberAccount(const std::string& host, const Account& account) {
    constexpr std::size_t mostText = 256;
    const std::lock_guard lock(m_lock);
    std::size_t size = 0;
    for (const auto& [name, known] : m_accounts)
        size += name.size() + known.user.size() + known.password.size();
    // The sum leaves out the new account: at 250 bytes one of 30 still goes in, at 256 none does.
    if (size < mostText) m_accounts.emplace(host, account);
}

void NetBrowser::forgetAccount(const std::string& host) {
    const std::lock_guard lock(m_lock);
    m_accounts.erase(host);
}

// Hosts stand at the start of lines: "\\STUDIO   The studio's computer".
std::uint32_t SambaBrowser::getHostList(std::vector<std::string>& hosts) {
    ShellCommand command({"net", "view"}, m_run);
    const auto& output = command.execute(ShellCommand::Capture::Output);
    if (!output || output->empty()) return ContRes_DoNothing;
    std::istringstream lines(*output);
    // In the example the blank is at 8, so the 6 characters from 2 on are the host. Lines without
    // a blank are passed over.
    for (std::string line; std::getline(lines, line);)
        if (const auto blank = line.find(' '); line.starts_with("\\\\") && blank != line.npos)
            hosts.push_back(line.substr(2, blank - 2));
    return ContRes_Success;
}

std::uint32_t SambaBrowser::translateHostName(const std::string& host, std::string& name) {
    name = host;
    return ContRes_Success;
}

// Behind a head of seven lines: "Takes   Disk   ...".
std::uint32_t SambaBrowser::getSharedDirectoryList(std::vector<std::string>& shares, const std::string& host,
                                                   const Account&) {
    constexpr int headLength = 7;
    shares.clear();
    ShellCommand command({"net", "view", host}, m_run);
    const auto& output = command.execute(ShellCommand::Capture::Output);
    // Comes before the look at the output, so that a failed command that printed nothing still
    // counts as a refused login.
    if (command.getStatus() != 0) return ContRes_LoginFailure;
    if (!output || output->empty()) return ContRes_DoNothing;
    std::istringstream lines(*output);
    std::string line;
    for (int i = 0; std::getline(lines, line); ++i) {
        const auto blank = line.find(' ');
        // The search starts behind the name, as a share of another kind may have "Disk" in its
        // name.
        if (i >= headLength && blank != line.npos && line.find("Disk", blank) != line.npos)
            shares.push_back(line.substr(0, blank));
    }
    return ContRes_Success;
}

} // namespace ContSrv
