#pragma once

#include "appcs/export.h"
#include "appcs/shellcommand.h"

#include <cstdint>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace ContSrv {

// Lists the hosts of the network and what they share, and remembers in memory alone who could log in there.
class SONORAK_TARNAPPCS_EXPORT NetBrowser {
public:
    struct Account {
        std::string user;
        std::string password;
    };

    virtual ~NetBrowser() = default;

    // With the hosts that are remembered.
    void collectHostList(std::vector<std::string>& hosts);
    // Without a user, for the account that is remembered.
    std::uint32_t collectSharedDirectoryList(const std::string& host, const std::string& user,
                                             const std::string& password, std::vector<std::string>& shares);
    std::optional<Account> findAccount(const std::string& host) const;

protected:
    virtual std::uint32_t getHostList(std::vector<std::string>& hosts) = 0;
    // What the user sees of a host in that list; nothing for one that isn't for him.
    virtual std::uint32_t translateHostName(const std::string& host, std::string& name) = 0;
    virtual std::uint32_t getSharedDirectoryList(std::vector<std::string>& shares, const std::string& host,
                                                 const Account& account) = 0;

private:
    void rememberAccount(const std::string& host, const Account& account);
    void forgetAccount(const std::string& host);

    mutable std::mutex m_lock;
    std::map<std::string, Account> m_accounts; // by host
};

// Reads the lists of the system's program "net".
class SONORAK_TARNAPPCS_EXPORT SambaBrowser : public NetBrowser {
public:
    explicit SambaBrowser(ShellCommand::Run run = ShellCommand::runNothing) : m_run(std::move(run)) {}

protected:
    std::uint32_t getHostList(std::vector<std::string>& hosts) override;
    std::uint32_t translateHostName(const std::string& host, std::string& name) override;
    std::uint32_t getSharedDirectoryList(std::vector<std::string>& shares, const std::string& host,
                                         const Account& account) override;

private:
    ShellCommand::Run m_run;
};

} // namespace ContSrv
