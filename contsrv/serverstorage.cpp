#include "contsrv/diskfile.h"
#include "contsrv/netpath.h"
#include "contsrv/requestitems.h"
#include "contsrv/saveloadjobs.h"
#include "contsrv/utility.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <mutex>

namespace ContSrv {

using EvtSrv::MemoryHolder;

namespace {

constexpr std::uint32_t DirectoryPermissions = 0755;

bool exists(const std::string& path) {
    FileStatus status;
    return Utility::stat(path, status) == ContRes_Success;
}

bool isDirectory(const std::string& path) {
    FileStatus status;
    return Utility::stat(path, status) == ContRes_Success && status.isDirectory;
}

// The names of what a directory holds, without itself and the one above.
std::vector<std::string> namesIn(const std::string& directory, std::uint32_t& result) {
    std::vector<std::string> names;
    const auto listing = Utility::opendir(directory, result);
    while (const auto* entry = Utility::readdir(listing.get()))
        if (const std::string_view name = entry->d_name; name != "." && name != "..")
            names.emplace_back(name);
    return names;
}

template <typename IsWanted>
std::uint32_t removeFiles(const std::string& directory, bool recursive, IsWanted isWanted) {
    auto result = ContRes_Success;
    for (const auto& name : namesIn(directory, result)) {
        const auto path = directory + name;
        if (isDirectory(path))
            result = recursive ? removeFiles(path + "/", recursive, isWanted) : ContRes_Success;
        else
            result = isWanted(name) ? Utility::remove(path) : ContRes_Success;
        if (result != ContRes_Success) break;
    }
    return result;
}

} // namespace

std::uint32_t Server::receiveStorageRequest(const char* sender, std::uint32_t request, MemoryHolder& holder,
                                            MemoryHolder* reply) {
    const auto run = [&](auto operation) { return execute(*this, operation, holder); };
    switch (request) {
    case Request_HostList:
        queueJob(std::make_unique<HostListParameter>(getClientNumber(sender)));
        break;
    case Request_SharedDirectoryList: {
        auto job = std::make_unique<SharedDirectoryListParameter>(getClientNumber(sender));
        for (auto* text : {&job->host, &job->user, &job->password}) *text = holder.readString();
        queueJob(std::move(job));
        break;
    }
    case Request_MountSharedDirectory:
        sendToClient(sender, EvtTyp_FinishMountSharedDirectory, payload(run(&Server::mountShare)));
        break;
    case Request_RemountSharedDirectory:
        answer(reply, run(&Server::remountShare));
        break;
    case Request_RemountAllSharedDirectory:
        answer(reply, remountAllSharedDirectory());
        break;
    case Request_UnmountSharedDirectory:
        sendToClient(sender, EvtTyp_FinishUnmountSharedDirectory, payload(run(&Server::unmountShare)));
        break;
    case Request_UnmountAllSharedDirectory:
        answer(reply, unmountAllSharedDirectory());
        break;
    case Request_StorageDeviceList:
        reportStorageDevices(reply);
        break;
    case Request_GetStorageDeviceCapacity:
        reportDeviceCapacity(std::string(holder.readString()), reply);
        break;
    case Request_FormatStorageDevice:
        answer(reply, formatStorageDevice(sender, holder));
        break;
    case Request_CheckDirectory:
        answer(reply, run(&Server::checkDirectory));
        break;
    case Request_FileList:
        reportFiles(std::string(holder.readString()), reply);
        break;
    case Request_MakeDirectory:
        answer(reply, Utility::mkdir(std::string(holder.readString()), DirectoryPermissions));
        break;
    case Request_RemoveDirectory:
    case Request_RemoveProject:
        sendToClient(sender, EvtTyp_FinishRemoveDirectory, payload(run(&Server::removeDirectory)));
        break;
    case Request_RenameDirectory:
    case Request_RenameProject:
        answer(reply, run(&Server::renameDirectory));
        break;
    case Request_CopyProject: {
        // Without a reply, the result goes into the request, where a client in this process finds it at once.
        const auto result = run(&Server::copyProject);
        answer(reply ? reply : &holder, result);
        if (!reply) sendToClient(sender, EvtTyp_FinishCopyProject, payload(result));
        break;
    }
    case Request_ChangeStorageDevice:
        changeStorageDevice(sender, holder);
        break;
    default:
        return receiveProjectRequest(sender, request, holder, reply);
    }
    return EvtSrv::EvtRes_Success;
}

void Server::HostListParameter::run(Server& server) {
    std::vector<std::string> names;
    const auto result = server.getHostList(names);
    server.sendList(clientPortIndex, EvtTyp_HostList, names, result);
}

void Server::SharedDirectoryListParameter::run(Server& server) {
    std::vector<std::string> names;
    const auto result = server.getSharedDirectoryList(host.c_str(), user.c_str(), password.c_str(), names);
    server.sendList(clientPortIndex, EvtTyp_SharedDirectoryList, names, result);
}

void Server::sendList(std::uint32_t client, std::uint32_t eventType, const std::vector<std::string>& names,
                      std::uint32_t result) {
    MemoryHolder event;
    encodeStringList(event, names);
    event.write(result);
    sendToClient(client, eventType, std::move(event));
}

std::uint32_t Server::mountShare(std::string host, std::string share, std::string user,
                                 std::string password) {
    return mountSharedDirectory(host.c_str(), share.c_str(), m_storageDirectory.c_str(), user.c_str(),
                                password.c_str());
}

std::uint32_t Server::unmountShare(std::string host, std::string share) {
    return unmountSharedDirectory(host.c_str(), share.c_str(), m_storageDirectory.c_str());
}

// A name of another kind is nothing that was mounted.
std::uint32_t Server::remountShare(std::string name) {
    return Netpath::is_netpath(name) ? remountSharedDirectory((m_storageDirectory + name).c_str())
                                     : ContRes_Success;
}

std::uint32_t Server::remountAllSharedDirectory() {
    std::uint32_t listed;
    for (const auto& name : namesIn(m_storageDirectory, listed)) remountShare(name);
    return ContRes_Success;
}

// Answers for the last one.
std::uint32_t Server::unmountAllSharedDirectory() {
    auto result = ContRes_DoNothing;
    std::uint32_t listed;
    for (const auto& name : namesIn(m_storageDirectory, listed)) {
        const auto path = m_storageDirectory + name;
        if (!isDirectory(path)) continue;
        result = Utility::umount(path.c_str());
        if (result == ContRes_Success) result = Utility::remove(path);
    }
    return result;
}

void Server::reportStorageDevices(MemoryHolder* reply) {
    if (!reply) return;
    const std::lock_guard lock(*getEventPortManager());
    std::vector<std::string> names;
    for (const auto& device : m_storageDevices.getDevices()) names.push_back(device->getDisplayName());
    reply->clear();
    encodeStringList(*reply, names);
}

void Server::reportDeviceCapacity(const std::string& device, MemoryHolder* reply) {
    std::uint32_t total = 0;
    std::uint32_t used = 0;
    const auto result = getDeviceCapacity(device, total, used);
    answer(reply, result, total, used);
}

std::uint32_t Server::getDeviceCapacity(const std::string& name, std::uint32_t& total, std::uint32_t& used) {
    auto path = m_storageDirectory + name;
    const auto result = checkDirectory(path);
    if (result != ContRes_Success) return result;
    if (name == "internal") {
        const std::lock_guard lock(*getEventPortManager());
        const auto* device = m_storageDevices.findDeviceByName(name);
        if (!device || device->getFileSystem() == StorageDevice::FileSystem_None ||
            device->getMountPoint().empty())
            return ContRes_DoNothing;
        path = device->getMountPoint();
    }
    return getStorageDeviceCapacity(path.c_str(), total, used);
}

// The first text isn't used.
std::uint32_t Server::formatStorageDevice(const char* sender, MemoryHolder& request) {
    request.readString();
    const std::string label(request.readString());
    const std::string name(request.readString());
    const std::lock_guard lock(*getEventPortManager());
    const auto* device = name.empty() ? nullptr : m_storageDevices.findDeviceByName(name);
    if (!device) return ContRes_DoNothing;
    auto job = std::make_unique<FormatParameter>(getClientNumber(sender));
    job->devicePath = device->getDevicePath();
    job->mountPoint = device->getMountPoint();
    job->fileSystem = device->getFileSystem();
    job->label = label;
    queueJob(std::move(job));
    return ContRes_Success;
}

void Server::FormatParameter::run(Server& server) {
    const auto result = server.executeStorageDeviceFormat(
        devicePath.c_str(), mountPoint.empty() ? nullptr : mountPoint.c_str(), label.c_str(), fileSystem);
    const std::lock_guard lock(*server.getEventPortManager());
    if (result == ContRes_Success) server.m_storageDevices.relabelDevice(devicePath, label);
    server.sendToClient(clientPortIndex, EvtTyp_FinishStorageDeviceFormat, payload(result));
}

// Action, device path, and as far as they are known mount point, file system and volume label. Without a
// device, only the sender hears of it.
void Server::changeStorageDevice(const char* sender, MemoryHolder& request) {
    std::string texts[5];
    for (auto& text : texts) text = request.readString();
    const auto& [action, device, mountPoint, fileSystem, label] = texts;
    const bool isConnected = action == "connect";
    if (device.empty()) {
        setMessageId(isConnected ? 1 : 2);
        sendToClient(sender, EvtTyp_ChangedStorageDevice, payload());
        return;
    }
    const std::lock_guard lock(*getEventPortManager());
    if (!isConnected)
        m_storageDevices.removeDevice(device);
    else if (!mountPoint.empty())
        m_storageDevices.addDevice(device, mountPoint, fileSystem, label);
    setMessageId(2);
    sendClientPort(EvtTyp_ChangedStorageDevice, nullptr, nullptr, EvtSrv::EvtBehave_Void);
}

std::uint32_t Server::checkDirectory(std::string path) {
    FileStatus status;
    return Utility::stat(path, status);
}

// The storage directory is where browsing begins, so it and the devices in it have no way up.
void Server::reportFiles(std::string directory, MemoryHolder* reply) {
    if (!reply) return;
    reply->clear();
    if (!directory.ends_with('/')) directory += '/';
    auto result = ContRes_Success;
    const auto names = namesIn(directory, result);
    if (result == ContRes_Success) {
        const auto above = directory.substr(0, directory.rfind('/', directory.size() - 2) + 1);
        if (directory != m_storageDirectory && above != m_storageDirectory)
            Server::encodeFileListElement(*reply, directory, "..");
        for (const auto& name : names)
            if (name != "lost+found") encodeFileListElement(*reply, directory, name.c_str());
    }
    reply->write<std::uint32_t>(FileKind_Void);
}

std::uint32_t Server::makeDirectory(const std::string& path) {
    FileStatus status;
    if (Utility::stat(path, status) == ContRes_Success) {
        if (status.isDirectory)
            return status.permissions & 0200 ? ContRes_Success : Utility::chmod(path, 0700);
        const auto result = Utility::remove(path);
        return result == ContRes_Success ? Utility::mkdir(path, 0700) : result;
    }
    return Utility::mkdir(path, DirectoryPermissions);
}

std::uint32_t Server::removeAllFile(const std::string& directory, bool recursive) {
    return removeFiles(directory, recursive, [](const auto&) { return true; });
}

std::uint32_t Server::removeTemporaryFile(const std::string& directory, bool recursive) {
    return removeFiles(directory, recursive, [](const auto& name) { return name.find('.') == name.npos; });
}

std::uint32_t Server::removeAllStorage(const std::string& directory) {
    auto result = ContRes_Success;
    for (const auto& name : namesIn(directory, result)) {
        if (name == "internal") continue;
        const auto path = directory + name;
        if (isDirectory(path)) result = removeAllFile(path + "/", true);
        if (result == ContRes_Success) result = Utility::remove(path);
        if (result != ContRes_Success) break;
    }
    return result;
}

std::uint32_t Server::removeDirectory(std::string path) {
    auto result = checkDirectory(path);
    if (result == ContRes_Success) result = Utility::remove(path);
    std::string extension;
    if (result != ContRes_Success || !getPairFileExtension(path, extension)) return result;
    changeFileExtension(path, extension);
    return exists(path) ? Utility::remove(path) : result;
}

// A pair that the replaced file had would be the wrong one for the new file.
std::uint32_t Server::renameDirectory(std::string from, std::string to) {
    const auto result = Utility::rename(from, to);
    std::string extension;
    if (result != ContRes_Success || !getPairFileExtension(from, extension)) return result;
    changeFileExtension(from, extension);
    changeFileExtension(to, extension);
    if (exists(from)) return Utility::rename(from, to);
    return exists(to) ? Utility::remove(to) : result;
}

std::uint32_t Server::copyProject(std::string from, std::string to) {
    const auto result = Utility::copy(from, to);
    std::string extension;
    if (result != ContRes_Success || !getPairFileExtension(from, extension)) return result;
    changeFileExtension(from, extension);
    changeFileExtension(to, extension);
    return exists(from) ? Utility::copy(from, to) : result;
}

} // namespace ContSrv
