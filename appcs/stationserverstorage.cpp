/*
 * Answers requests about network shares and storage devices. Hosts, shares and accounts come from
 * m_browser. Mounting makes a directory below the mount root, named after user, host and share,
 * and succeeds only if an entry can be read in it; unmounting removes nothing. Formatting is left
 * to StorageFormatter.
 */
#include "appcs/stationserver.h"
#include "appcs/storageformatter.h"
#include "contsrv/netpath.h"
#include "contsrv/utility.h"

// Shares and storage devices. Nothing mounts a share beside the editor: there is but its mount point.
namespace ContSrv {

std::uint32_t StationServer::getHostList(std::vector<std::string>& hosts) {
    m_browser.collectHostList(hosts);
    return ContRes_Success;
}

std::uint32_t StationServer::getSharedDirectoryList(const char* host, const char* user, const char* password,
                                                    std::vector<std::string>& shares) {
    const auto text = [](const char* value) { return std::string(value ? value : ""); };
    return m_browser.collectSharedDirectoryList(text(host), text(user), text(password), shares);
}

std::uint32_t StationServer::mountSharedDirectory(const char* host, const char* share, const char* mountRoot,
                                                  const char* user, const char* password) {
    if (!host || !share || !mountRoot || !user || !password) return ContRes_DoNothing;
    std::string userName = user;
    // If the user or the password is missing, the account known for the host gives the user name;
    // without such an account the name stays as it came.
    if (userName.empty() || !*password)
        if (const auto account = m_browser.findAccount(host)) userName = account->user;
    std::string name, mountPoint = mountRoot;
    // One directory, wherever the texts would lead.
    if (Netpath::generate(userName, "", host, share, name) != 0 || name.find('/') != name.npos)
        return ContRes_IllegalFileName;
    // No separator is added, so mountRoot has to end in one: "/mnt/" and "a" give "/mnt/a", but
    // "/mnt" would give "/mnta".
    mountPoint += name;
    auto result = Utility::mkdir(mountPoint, 0700);
    if (result != ContRes_Success) return result;
    const auto listing = Utility::opendir(mountPoint, result);
    // An entry in the directory is the sign of a mounted share. An empty or unreadable directory
    // is removed again, so that a failed mount leaves no mount point behind.
    if (result == ContRes_Success && Utility::readdir(listing.get())) return ContRes_Success;
    Utility::remove(mountPoint);
    return ContRes_MountError;
}

std::uint32_t StationServer::remountSharedDirectory(const char* mountPoint) {
    std::string user, password, host, share;
    if (!mountPoint || Netpath::parse(mountPoint, user, password, host, share) != 0) return ContRes_DoNothing;
    // A known account keeps the mount point and answers an error; only without one is the mount
    // point removed.
    if (m_browser.findAccount(host)) return ContRes_MountError;
    Utility::remove(mountPoint);
    return ContRes_DoNothing;
}

std::uint32_t StationServer::unmountSharedDirectory(const char* host, const char* share, const char*) {
    return host && share && m_browser.findAccount(host) ? ContRes_MountError : ContRes_DoNothing;
}

std::uint32_t StationServer::getStorageDeviceCapacity(const char*, std::uint32_t& total,
                                                      std::uint32_t& used) {
    total = used = 0;
    return ContRes_Success;
}

std::uint32_t StationServer::executeStorageDeviceFormat(const char* devicePath, const char* mountPoint,
                                                        const char* volumeLabel,
                                                        StorageDevice::_FileSystem fileSystem) {
    // Only the device is required; the mount point and the label may be null and become empty
    // texts.
    if (!devicePath) return ContRes_InvalidParameter;
    return StorageFormatter().format(devicePath, mountPoint ? mountPoint : "", volumeLabel ? volumeLabel : "",
                                     fileSystem);
}

} // namespace ContSrv
