#pragma once

#include "contsrv/interface.h"
#include "contsrv/requests.h"

namespace ContSrv {

// An entry of a directory.
struct _FileListElement {
    std::string name;
    std::uint32_t kind; // a FileKind
    std::uint32_t permissions;
    std::uint16_t userId;
    std::uint16_t groupId;
    std::uint32_t size;
};

// A content of an opened project file.
struct _ContentListElement {
    std::string name;
    std::uint32_t contentNumber;
    std::uint16_t firstMark;
    std::uint16_t secondMark;
    std::uint32_t dataSize;
};

// A client of the content server that works with what lies on the disk: storage devices, network shares,
// directories and project files, whose contents it loads into the server and saves from there.
//
// Paths are relative to the current directory, also with a "/" in front, unless a drive's letter and a colon
// begin them. The server does the work; what takes long is answered later, by the hooks at the end.
class SONORAK_TARNCONTSRV_EXPORT Storage : public Interface {
public:
    // With the check, paths that lead out of the storage directory are refused.
    Storage(EvtSrv::EventPortManager* manager, bool rootCheck);

    std::uint32_t receiveMain(const char* sender, std::uint32_t event, EvtSrv::MemoryHolder* data,
                              EvtSrv::MemoryHolder* reply) override;

    std::uint32_t requestHostList();
    std::uint32_t requestSharedDirectoryList(const char* host, const char* user, const char* password);
    std::uint32_t mountSharedDirectory(const char* host, const char* share, const char* user,
                                       const char* password);
    std::uint32_t remountSharedDirectory(const char* name);
    std::uint32_t remountAllSharedDirectory();
    std::uint32_t unmountSharedDirectory(const char* host, const char* share);
    std::uint32_t unmountAllSharedDirectory();
    std::uint32_t requestStorageDeviceList(std::vector<std::string>& names); // appends
    std::uint32_t getStorageDeviceCapacity(const char* name, std::uint32_t& total, std::uint32_t& used);
    std::uint32_t formatStorageDevice(const char* a, const char* label, const char* device);
    std::uint32_t reflectNetworkSetup();

    // Ends with "/".
    std::uint32_t getCurrentDirectory(std::string& path) const;
    std::uint32_t changeDirectory(const char* path);
    std::uint32_t getFileList(std::vector<_FileListElement>& list, const char* directory); // appends
    std::uint32_t makeDirectory(const char* path, std::uint32_t value);
    std::uint32_t removeDirectory(const char* path);
    std::uint32_t renameDirectory(const char* from, const char* to);
    std::uint32_t removeProject(const char* path);
    std::uint32_t renameProject(const char* from, const char* to);
    std::uint32_t copyProject(const char* from, const char* to);

    // Without an id, a failure answers ProjectId_Void.
    std::uint32_t openProject(const char* path);
    std::uint32_t openProject(const char* path, std::uint32_t& id);
    std::uint32_t requestContentsList(std::uint32_t id, _ContType type,
                                      std::vector<_ContentListElement>& list); // appends
    std::uint32_t loadContent(std::uint32_t id, _LoadType type, std::uint32_t source,
                              std::uint32_t destination);
    std::uint32_t cancelLoadContent(std::uint32_t id);
    std::uint32_t closeProject(std::uint32_t id);
    std::uint32_t loadGenericFormat(const char* path, _LoadType type, std::uint32_t& id, std::uint32_t a,
                                    std::uint32_t b, std::uint32_t c);
    std::uint32_t loadFactoryData(_LoadType type);
    std::uint32_t loadDemoData(_LoadType type);
    std::uint32_t saveContent(const char* path, _SaveType type, std::uint32_t& id);
    std::uint32_t cancelSaveContent(std::uint32_t id);
    std::uint32_t saveGenericFormat(const char* path, _SaveType type, std::uint32_t& id, std::uint32_t a,
                                    std::uint32_t b);

    virtual void changedStorageDevice() {}
    virtual void progressLoad(std::uint32_t id, std::uint32_t progress, std::uint32_t result,
                              std::uint32_t contentNumber) {}
    virtual void progressSave(std::uint32_t id, std::uint32_t progress, std::uint32_t result) {}
    virtual void receiveHostList(const std::vector<std::string>& list, std::uint32_t result) {}
    virtual void receiveSharedDirectoryList(const std::vector<std::string>& list, std::uint32_t result) {}
    virtual void finishStorageDeviceFormat(std::uint32_t result) {}
    virtual void finishRemoveDirectory(std::uint32_t result) {}
    virtual void finishNetworkSetup(std::uint32_t result) {}
    virtual void finishMountSharedDirectory(std::uint32_t result) {}
    virtual void finishUnmountSharedDirectory(std::uint32_t result) {}
    virtual void finishCopyProject(std::uint32_t result) {}

private:
    std::uint32_t convertPath(const char* path, std::string& out) const;
    // Request with one path, or with two; `ask` waits for the answer.
    template <typename... Items>
    std::uint32_t askForPath(std::uint32_t request, const char* path, const Items&... items);
    std::uint32_t removePath(std::uint32_t request, const char* path);
    std::uint32_t renamePath(std::uint32_t request, const char* from, const char* to);
    std::uint32_t askForProject(std::uint32_t request, EvtSrv::MemoryHolder&& data, std::uint32_t& id);

    std::string m_currentDirectory;
    std::string m_root;
    bool m_rootCheck;
};

} // namespace ContSrv
