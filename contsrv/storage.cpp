#include "contsrv/storage.h"

#include "contsrv/requestitems.h"
#include "contsrv/results.h"
#include "contsrv/utility.h"

#include <cstring>

namespace ContSrv {

using EvtSrv::MemoryHolder;

namespace {

template <typename... Texts>
bool isMissing(const Texts*... texts) {
    return (!texts || ...);
}

bool isOneOf(const char* path, std::initializer_list<const char*> names) {
    for (const auto* name : names)
        if (std::strcmp(path, name) == 0) return true;
    return false;
}

void replaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (auto at = text.find(from); at != text.npos; at = text.find(from, at))
        text.replace(at, from.size(), to);
}

// Takes every "name/.." out.
void resolveParents(std::string& path) {
    path += '/';
    for (auto at = path.find("/../", 1); at != path.npos; at = path.find("/../", 1)) {
        const auto slash = path.rfind('/', at - 1);
        const auto name = slash == path.npos ? 0 : slash;
        path.erase(name, at + 3 - name);
    }
    path.pop_back();
}

} // namespace

Storage::Storage(EvtSrv::EventPortManager* manager, bool rootCheck)
    : Interface(manager, nullptr), m_rootCheck(rootCheck) {
    getStorageDirectory(m_currentDirectory);
    m_root = m_currentDirectory.substr(0, m_currentDirectory.rfind('/'));
}

std::uint32_t Storage::convertPath(const char* path, std::string& out) const {
    out = path;
    if (Utility::isRelativePath(out)) out.insert(0, m_currentDirectory);
    out += '/';
    replaceAll(out, "//", "/");
    replaceAll(out, "/./", "/");
    out.pop_back();
    resolveParents(out);
    const bool isBelowRoot = out == m_root || out.starts_with(m_root + "/");
    return m_rootCheck && !isBelowRoot ? ContRes_IllegalFileName : ContRes_Success;
}

template <typename... Items>
std::uint32_t Storage::askForPath(std::uint32_t request, const char* path, const Items&... items) {
    std::string full;
    const auto result = convertPath(path, full);
    return result == ContRes_Success ? ask(request, payload(full, items...)) : result;
}

std::uint32_t Storage::requestHostList() {
    return send(Request_HostList, payload());
}

std::uint32_t Storage::requestSharedDirectoryList(const char* host, const char* user, const char* password) {
    if (isMissing(host, user, password)) return ContRes_InvalidParameter;
    return send(Request_SharedDirectoryList, payload(host, user, password));
}

std::uint32_t Storage::mountSharedDirectory(const char* host, const char* share, const char* user,
                                            const char* password) {
    if (isMissing(host, share, user, password)) return ContRes_InvalidParameter;
    return send(Request_MountSharedDirectory, payload(host, share, user, password));
}

std::uint32_t Storage::remountSharedDirectory(const char* name) {
    if (!name) return ContRes_InvalidParameter;
    return ask(Request_RemountSharedDirectory, payload(name));
}

std::uint32_t Storage::remountAllSharedDirectory() {
    return ask(Request_RemountAllSharedDirectory, payload());
}

std::uint32_t Storage::unmountSharedDirectory(const char* host, const char* share) {
    if (isMissing(host, share)) return ContRes_InvalidParameter;
    return send(Request_UnmountSharedDirectory, payload(host, share));
}

std::uint32_t Storage::unmountAllSharedDirectory() {
    return ask(Request_UnmountAllSharedDirectory, payload());
}

std::uint32_t Storage::requestStorageDeviceList(std::vector<std::string>& names) {
    auto data = payload();
    MemoryHolder reply;
    const auto result = sendServerPort(Request_StorageDeviceList, &data, &reply, EvtSrv::EvtBehave_Void);
    if (result == ContRes_Success) decodeStringList(reply, names);
    return result;
}

std::uint32_t Storage::getStorageDeviceCapacity(const char* name, std::uint32_t& total, std::uint32_t& used) {
    if (!name) return ContRes_InvalidParameter;
    MemoryHolder reply;
    const auto result = ask(Request_GetStorageDeviceCapacity, payload(name), reply);
    total = reply.read<std::uint32_t>();
    used = reply.read<std::uint32_t>();
    return result;
}

std::uint32_t Storage::formatStorageDevice(const char* a, const char* label, const char* device) {
    if (isMissing(a, label, device)) return ContRes_InvalidParameter;
    return ask(Request_FormatStorageDevice, payload(a, label, device));
}

std::uint32_t Storage::reflectNetworkSetup() {
    return send(Request_ReflectNetworkSetup, payload(std::uint8_t{0}));
}

std::uint32_t Storage::getCurrentDirectory(std::string& path) const {
    path = m_currentDirectory;
    return ContRes_Success;
}

std::uint32_t Storage::changeDirectory(const char* path) {
    if (!path) return ContRes_IllegalFileName;
    if (isOneOf(path, {"."})) return ContRes_Success;
    std::string full;
    auto result = convertPath(path, full);
    if (result == ContRes_Success) result = ask(Request_CheckDirectory, payload(full));
    if (result == ContRes_Success) m_currentDirectory = full + "/";
    return result;
}

std::uint32_t Storage::getFileList(std::vector<_FileListElement>& list, const char* directory) {
    auto path = m_currentDirectory;
    auto result = directory ? convertPath(directory, path) : ContRes_Success;
    if (result != ContRes_Success) return result;
    auto data = payload(path);
    MemoryHolder reply;
    result = sendServerPort(Request_FileList, &data, &reply, EvtSrv::EvtBehave_Void);
    if (result != ContRes_Success) return result;
    while (const auto kind = reply.read<std::uint32_t>()) {
        auto& element = list.emplace_back();
        element.kind = kind;
        element.name = reply.readString();
        element.permissions = reply.read<std::uint32_t>();
        element.userId = static_cast<std::uint16_t>(reply.read<std::uint32_t>());
        element.groupId = static_cast<std::uint16_t>(reply.read<std::uint32_t>());
        element.size = reply.read<std::uint32_t>();
    }
    return ContRes_Success;
}

std::uint32_t Storage::makeDirectory(const char* path, std::uint32_t value) {
    if (!path || isOneOf(path, {".", ".."})) return ContRes_IllegalFileName;
    return askForPath(Request_MakeDirectory, path, value);
}

std::uint32_t Storage::removePath(std::uint32_t request, const char* path) {
    std::string full;
    const auto result = path ? convertPath(path, full) : ContRes_IllegalFileName;
    return result == ContRes_Success ? send(request, payload(full)) : result;
}

std::uint32_t Storage::removeDirectory(const char* path) {
    return removePath(Request_RemoveDirectory, path && isOneOf(path, {"."}) ? nullptr : path);
}

std::uint32_t Storage::removeProject(const char* path) {
    return removePath(Request_RemoveProject, path);
}

std::uint32_t Storage::renamePath(std::uint32_t request, const char* from, const char* to) {
    std::string target;
    const auto result = isMissing(from, to) ? ContRes_IllegalFileName : convertPath(to, target);
    return result == ContRes_Success ? askForPath(request, from, target) : result;
}

std::uint32_t Storage::renameDirectory(const char* from, const char* to) {
    return renamePath(Request_RenameDirectory, from, to);
}

std::uint32_t Storage::renameProject(const char* from, const char* to) {
    return renamePath(Request_RenameProject, from, to);
}

// Within one process the server has put its result into the request when the call returns. From another one
// finishCopyProject() brings it.
std::uint32_t Storage::copyProject(const char* from, const char* to) {
    if (isMissing(from, to)) return ContRes_IllegalFileName;
    std::string source;
    std::string target;
    auto result = convertPath(from, source);
    if (result == ContRes_Success) result = convertPath(to, target);
    if (result != ContRes_Success) return result;
    auto data = payload(source, target);
    result = sendServerPort(Request_CopyProject, &data, nullptr, EvtSrv::EvtBehave_Void);
    data.rewind();
    const bool holdsResult = data.getSize() == sizeof(std::uint32_t);
    return result == ContRes_Success && holdsResult ? data.read<std::uint32_t>() : result;
}

std::uint32_t Storage::askForProject(std::uint32_t request, MemoryHolder&& data, std::uint32_t& id) {
    MemoryHolder reply;
    const auto result = ask(request, std::move(data), reply);
    if (!reply.isEnd()) id = reply.read<std::uint32_t>();
    return result;
}

std::uint32_t Storage::openProject(const char* path) {
    std::uint32_t id;
    openProject(path, id);
    return id;
}

std::uint32_t Storage::openProject(const char* path, std::uint32_t& id) {
    id = ProjectId_Void;
    std::string full;
    auto result = path ? convertPath(path, full) : ContRes_IllegalFileName;
    if (result == ContRes_Success) result = askForProject(Request_OpenProject, payload(full), id);
    if (result != ContRes_Success) id = ProjectId_Void;
    return result;
}

std::uint32_t Storage::requestContentsList(std::uint32_t id, _ContType type,
                                           std::vector<_ContentListElement>& list) {
    if (id == ProjectId_Void) return ContRes_InvalidParameter;
    auto data = payload(id, type);
    MemoryHolder reply;
    const auto result = sendServerPort(Request_ContentsList, &data, &reply, EvtSrv::EvtBehave_Void);
    while (result == ContRes_Success && !reply.isEnd()) {
        const auto number = reply.read<std::uint32_t>();
        if (number == ContentNumber_Void) break;
        auto& element = list.emplace_back();
        element.contentNumber = number;
        element.name = reply.readString();
        element.firstMark = reply.read<std::uint16_t>();
        element.secondMark = reply.read<std::uint16_t>();
        element.dataSize = reply.read<std::uint32_t>();
    }
    return result;
}

std::uint32_t Storage::loadContent(std::uint32_t id, _LoadType type, std::uint32_t source,
                                   std::uint32_t destination) {
    if (id == ProjectId_Void || !canLoadInto(source, destination)) return ContRes_InvalidParameter;
    return ask(Request_LoadContent, payload(id, type, source, destination));
}

std::uint32_t Storage::cancelLoadContent(std::uint32_t id) {
    return id == ProjectId_Void ? ContRes_InvalidParameter : ask(Request_CancelLoad, payload(id));
}

std::uint32_t Storage::closeProject(std::uint32_t id) {
    return id == ProjectId_Void ? ContRes_InvalidParameter : ask(Request_CloseProject, payload(id));
}

std::uint32_t Storage::loadGenericFormat(const char* path, _LoadType type, std::uint32_t& id, std::uint32_t a,
                                         std::uint32_t b, std::uint32_t c) {
    id = ProjectId_Void;
    if (!path) return ContRes_IllegalFileName;
    if (type != LoadType_Pattern && type != LoadType_Song && type != LoadType_Wave && type != LoadType_Aiff)
        return ContRes_InvalidParameter;
    std::string full;
    const auto result = convertPath(path, full);
    return result == ContRes_Success
               ? askForProject(Request_LoadGenericFormat, payload(full, type, a, b, c), id)
               : result;
}

std::uint32_t Storage::loadFactoryData(_LoadType type) {
    return send(Request_LoadFactoryData, payload(type));
}

std::uint32_t Storage::loadDemoData(_LoadType type) {
    return ask(Request_LoadDemoData, payload(type));
}

std::uint32_t Storage::saveContent(const char* path, _SaveType type, std::uint32_t& id) {
    id = ProjectId_Void;
    std::string full;
    const auto result = path ? convertPath(path, full) : ContRes_IllegalFileName;
    return result == ContRes_Success ? askForProject(Request_SaveContent, payload(full, type), id) : result;
}

std::uint32_t Storage::cancelSaveContent(std::uint32_t id) {
    return id == ProjectId_Void ? ContRes_InvalidParameter : ask(Request_CancelSave, payload(id));
}

std::uint32_t Storage::saveGenericFormat(const char* path, _SaveType type, std::uint32_t& id, std::uint32_t a,
                                         std::uint32_t b) {
    id = ProjectId_Void;
    std::string full;
    const auto result = path ? convertPath(path, full) : ContRes_IllegalFileName;
    if (result != ContRes_Success) return result;
    if (type < SaveType_SongSmf || type > SaveType_Aiff) return ContRes_InvalidParameter;
    return askForProject(Request_SaveGenericFormat, payload(full, type, a, b), id);
}

std::uint32_t Storage::receiveMain(const char*, std::uint32_t event, MemoryHolder* data, MemoryHolder*) {
    const auto next = [&] { return data->read<std::uint32_t>(); };
    switch (event) {
    case EvtTyp_ProgressLoad: {
        const auto id = next();
        const auto progress = next();
        const auto contentNumber = next();
        progressLoad(id, progress, next(), contentNumber);
        break;
    }
    case EvtTyp_ProgressSave: {
        const auto id = next();
        const auto progress = next();
        progressSave(id, progress, next());
        break;
    }
    case EvtTyp_ChangedStorageDevice:
        changedStorageDevice();
        break;
    case EvtTyp_HostList:
    case EvtTyp_SharedDirectoryList: {
        std::vector<std::string> list;
        decodeStringList(*data, list);
        event == EvtTyp_HostList ? receiveHostList(list, next()) : receiveSharedDirectoryList(list, next());
        break;
    }
    case EvtTyp_FinishStorageDeviceFormat:
        finishStorageDeviceFormat(next());
        break;
    case EvtTyp_FinishRemoveDirectory:
        finishRemoveDirectory(next());
        break;
    case EvtTyp_FinishNetworkSetup:
        finishNetworkSetup(next());
        break;
    case EvtTyp_FinishMountSharedDirectory:
        finishMountSharedDirectory(next());
        break;
    case EvtTyp_FinishUnmountSharedDirectory:
        finishUnmountSharedDirectory(next());
        break;
    case EvtTyp_FinishCopyProject:
        finishCopyProject(next());
        break;
    }
    return EvtSrv::EvtRes_Success;
}

} // namespace ContSrv
