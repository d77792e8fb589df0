#pragma once

#include "contsrv/interface.h"
#include "contsrv/projectfile.h"
#include "contsrv/requests.h"
#include "contsrv/results.h"
#include "contsrv/storagedevice.h"
#include "syssrv/utilsrv/thread.h"
#include "syssrv/utilsrv/threadmutex.h"

#include <deque>
#include <memory>
#include <span>

namespace ContSrv {

class GenericWaveFile;
class WaveformData;

// What a file is to a client that lists a directory.
enum FileKind : std::uint32_t {
    FileKind_Void = 0,
    FileKind_All = 1,
    FileKind_Voice = 2,
    FileKind_Arpeggio = 4,
    FileKind_VoiceEditor = 7,
    FileKind_SeqChain = 8,
    FileKind_Wave = 9,
    FileKind_Aiff = 10,
    FileKind_Smf = 11,
    FileKind_Directory = 12,
};
struct FileType {
    const char* extension;
    FileKind kind;
};

// The content server of one editor: owns the catalogue and the user's contents, which lie in the content
// store below the user root, and answers the requests of its clients (requests.h).
//
// Requests run on their sender's thread. Loads and saves run one after another on a thread of their own,
// which takes the port manager's lock for whatever it tells the clients. So the lock's holder must not wait
// for this thread: who deletes the server under the lock calls stop() before taking it. So does a derived
// server whose members serve the jobs, at the start of its destructor.
class SONORAK_TARNCONTSRV_EXPORT Server : public Interface {
public:
    // The caller holds the port manager's lock. With `local`, only this process finds the catalogue.
    Server(EvtSrv::EventPortManager* manager, const Capacities& capacities, const char* presetRoot,
           const char* userRoot, bool local);
    ~Server() override;

    // Ends the save/load thread once it has done the jobs that wait for it.
    void stop();

    // Greets the two clients that hear of loads as if one had just ended.
    void setClientPortIndex(std::uint32_t index, const char* client) override;
    std::uint32_t receiveMain(const char* sender, std::uint32_t request, EvtSrv::MemoryHolder* holder,
                              EvtSrv::MemoryHolder* reply) override;

    using Interface::getContentInfoList;
    using Interface::getUnusedSampleVoiceNumber;
    using Interface::getWorkDirectory;
    std::uint32_t getContentInfoList(_ContType type, std::vector<_ContentInfo>& list);
    // The directory of the type's data files.
    std::uint32_t getWorkDirectory(std::string& path, _ContType type);
    // The path of a waveform's data file.
    std::uint32_t getWaveformFileName(std::uint32_t waveform, std::string& path);
    std::uint32_t getSampleVoiceName(std::string& name, std::uint32_t waveform);
    bool canUseUserWaveform() const { return getCapacities().waveforms > 1; }
    // Appends the whole content of the one to the other.
    std::uint32_t copyData(Data& from, Data& to);

    // Writes a type's configuration file anew and tells every client. `lock` is for callers on threads of
    // their own.
    std::uint32_t overwriteConfiguration(_ContType type, bool lock);
    // Fills the user's part of the catalogue from the configuration files again.
    void reloadAllConfiguration();
    // Enters a content that comes out of a project file into the catalogue, which gives it its number and the
    // name of its data file.
    std::uint32_t setEntryInformation(_ContType type, ProjectFile::EntryElement& entry);
    // Removes the content with its files. There being none is a success.
    std::uint32_t removeContent(_ContType type, std::uint32_t number, bool clearFavorite);

    // Clients come and go while the server works for them. What it calls `clientPortIndex` is a number of its
    // own, which stays with the client.
    std::uint32_t getClientNumber(const char* name) const;
    void receiveDisconnection(const char* client, EvtSrv::MemoryHolder* holder) override;

    // Makes sure that there is a directory that can be written to, in place of a file.
    std::uint32_t makeDirectory(const std::string& path);
    // Empty a directory of the disk, given with a "/" at its end: of its files, of all but the internal
    // device, and of files without extension. The first failure ends it.
    static std::uint32_t removeAllFile(const std::string& directory, bool recursive);
    static std::uint32_t removeAllStorage(const std::string& directory);
    static std::uint32_t removeTemporaryFile(const std::string& directory, bool recursive);

    // The way of a load or save. A progress of 1000 and more ends it.
    bool getCancelFlag(std::uint32_t projectId);
    void sendLoadProgress(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t progress,
                          std::uint32_t result, std::uint32_t contentNumber, bool lock);
    void sendSaveProgress(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t progress,
                          std::uint32_t result, bool lock);

    // What depends on the instrument and its surroundings is left to a derived server. Here nearly all of it
    // answers ContRes_DoNothing.

    // Convert a content of an older instrument and append it to `to`.
    virtual std::uint32_t convertFromLorvanTovren(_ContType type, Data& from, Data& to) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t convertFromCalvenne(_ContType type, Data& from, Data& to) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t convertFromDrayk(_ContType type, Data& from, Data& to) { return ContRes_DoNothing; }
    virtual std::uint32_t convertFromBrevandiV100(_ContType type, Data& from, Data& to) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t convertFromBrevandiV110(_ContType type, Data& from, Data& to) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t convertFromBrevandiRack(_ContType type, Data& from, Data& to) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t convertWaveformFromCalvenne(Data& from, WaveformData& to) {
        return ContRes_DoNothing;
    }

    // Edit the data of a content. A voice out of a project file is stored only if its waveform numbers could
    // be replaced.
    virtual std::uint32_t exchangeWaveformNumber(Data& voice,
                                                 const std::map<std::uint32_t, std::uint32_t>& waveforms) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t exchangeVoiceName(Data& voice, const char* name) { return ContRes_DoNothing; }
    virtual std::uint32_t exchangeMultiName(Data& multi, const char* name) { return ContRes_DoNothing; }
    virtual bool isUserVoiceInPerformance(Data& performance) { return false; }
    // The wave images of a waveform, in the order of its keybanks. A waveform whose images can't be listed is
    // neither copied nor removed.
    virtual std::uint32_t setWaveInfoToKeybank(WaveformData& waveform,
                                               const std::vector<ProjectFile::_WaveInfo>& waves) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t getWaveInfoFromKeybank(WaveformData& waveform,
                                                 std::vector<ProjectFile::_WaveInfo>& waves) {
        return ContRes_DoNothing;
    }

    // Move a block of at most WaveBlockSize bytes of a wave image to and from wave memory.
    virtual std::uint32_t sendWaveImageToMemory(const void* block, std::uint32_t size, std::uint32_t waveId,
                                                std::uint32_t offset) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t receiveWaveImageFromMemory(void* block, std::uint32_t size, std::uint32_t waveId,
                                                     std::uint32_t offset) {
        return ContRes_DoNothing;
    }

    // Shares and storage devices. What came with a request is never read by a command interpreter, and no
    // password is logged or stored.
    virtual std::uint32_t mountSharedDirectory(const char* host, const char* share, const char* mountRoot,
                                               const char* user, const char* password) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t remountSharedDirectory(const char* mountPoint) { return ContRes_DoNothing; }
    virtual std::uint32_t unmountSharedDirectory(const char* host, const char* share, const char* mountRoot) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t getStorageDeviceCapacity(const char* path, std::uint32_t& total,
                                                   std::uint32_t& used) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t reflectNetworkSetup(bool flag) { return ContRes_Success; }
    virtual std::uint32_t getHostList(std::vector<std::string>& hosts) { return ContRes_DoNothing; }
    virtual std::uint32_t getSharedDirectoryList(const char* host, const char* user, const char* password,
                                                 std::vector<std::string>& shares) {
        return ContRes_DoNothing;
    }
    virtual std::uint32_t executeStorageDeviceFormat(const char* devicePath, const char* mountPoint,
                                                     const char* volumeLabel,
                                                     StorageDevice::_FileSystem fileSystem) {
        return ContRes_DoNothing;
    }
    // Appends a directory or a project or sample file to the list that a client gets, and nothing for others.
    virtual std::uint32_t encodeFileListElement(EvtSrv::MemoryHolder& reply, const std::string& directory,
                                                const char* name);

    // Reads a project file in the content store, or makes one that goes to the disk when it is written. Null,
    // with a reason, for a path whose extension this server doesn't know.
    virtual std::unique_ptr<ProjectFile> createProjectFile(const char* path, std::uint32_t openMode,
                                                           std::uint32_t projectId, std::uint32_t& result);
    // Move one image between a sample file and a waveform. They send their progress themselves, a save but
    // for its end, which the server reports when the file is on the disk.
    virtual std::uint32_t loadWaveImage(std::uint32_t clientPortIndex, GenericWaveFile& file,
                                        std::uint32_t waveIdLeft, std::uint32_t waveIdRight,
                                        std::uint32_t destinationWaveform, std::uint32_t value1,
                                        std::uint32_t value2) {
        return ContRes_DoNothing;
    }
    // Answers the progress that it ended with, too.
    virtual std::uint32_t saveWaveImage(std::uint32_t clientPortIndex, GenericWaveFile& file,
                                        std::uint32_t sourceWaveform, std::uint32_t keybankIndex,
                                        std::uint32_t& progress) {
        return ContRes_DoNothing;
    }

    // Wave memory. A wave id stands for the room of one image until it is released.
    virtual std::uint32_t getDimmSize() { return 0; }
    virtual std::uint32_t getUnusedDimmSize() { return 0; }
    virtual void clearDimm() {}
    virtual std::uint32_t getWaveId(std::uint32_t size) { return WaveId_Void; }
    virtual std::uint32_t getWaveAddress(std::uint32_t waveId) { return WaveAddress_Void; }
    virtual std::uint32_t getWaveSize(std::uint32_t waveId) { return 0; }
    virtual void releaseWaveId(std::uint32_t waveId) {}
    virtual std::uint32_t initializeTessnetDriver() { return ContRes_Success; }

protected:
    // Appends a directory, or a file of one of these types.
    static std::uint32_t encodeFile(EvtSrv::MemoryHolder& reply, const std::string& directory,
                                    const char* name, std::span<const FileType> types);

    // Jobs of the save/load thread (saveloadjobs.h).
    struct Parameter;
    struct HostListParameter;
    struct SharedDirectoryListParameter;
    struct FormatParameter;
    struct LoadProjectParameter;
    struct SaveProjectParameter;
    struct SaveWaveParameter;
    struct LoadWaveParameter;

    // Its project counts as running from now on.
    void wakeupSaveLoadThread(std::unique_ptr<Parameter> job);

private:
    using WaveformNumbers = ProjectFile::WaveformNumbers;

    void fillCatalogue(const std::string& presetDirectory);
    void numberContents();
    void numberContent(_ContType type, std::uint16_t slot, std::uint32_t number);
    // With the projects that only this client can use.
    void forgetClient(const char* name);
    void notifyClient(const char* name, std::uint32_t eventType,
                      EvtSrv::MemoryHolder&& event = EvtSrv::MemoryHolder());
    // To a client that may have left.
    void sendToClient(const char* name, std::uint32_t eventType, EvtSrv::MemoryHolder&& event);
    void sendToClient(std::uint32_t clientPortIndex, std::uint32_t eventType, EvtSrv::MemoryHolder&& event);

    // Project and sample files (serverprojects.cpp).
    std::uint32_t receiveProjectRequest(const char* sender, std::uint32_t request,
                                        EvtSrv::MemoryHolder& holder, EvtSrv::MemoryHolder* reply);
    std::uint32_t takeProjectId();
    std::unique_ptr<ProjectFile> readProjectFile(const std::string& path, std::uint32_t projectId,
                                                 std::uint32_t& result);
    std::uint32_t requestOpenProject(const char* sender, std::uint32_t projectId, const std::string& path);
    std::shared_ptr<ProjectFile> findProject(std::uint32_t projectId);
    void reportContents(std::uint32_t projectId, _ContType type, EvtSrv::MemoryHolder* reply);
    std::uint32_t closeProject(std::uint32_t projectId);
    std::uint32_t executeLoadContent(std::unique_ptr<LoadProjectParameter> job);
    std::uint32_t loadContent(const char* sender, EvtSrv::MemoryHolder& request);
    std::uint32_t loadFactoryData(const char* sender, std::uint32_t projectId, _LoadType type);
    std::uint32_t loadGenericFormat(const char* sender, std::uint32_t projectId,
                                    EvtSrv::MemoryHolder& request);
    std::uint32_t executeLoadWave(std::uint32_t clientPortIndex, std::unique_ptr<GenericWaveFile> file,
                                  std::uint32_t destinationWaveform, std::uint32_t value1,
                                  std::uint32_t value2);
    std::uint32_t askSequencer(std::uint32_t eventType, EvtSrv::MemoryHolder&& event);
    std::uint32_t saveContent(const char* sender, std::uint32_t projectId, const std::string& path,
                              _SaveType type);
    std::uint32_t saveGenericFormat(const char* sender, std::uint32_t projectId,
                                    EvtSrv::MemoryHolder& request);
    void collectContents(ProjectFile& project, _SaveType type);
    void collectType(ProjectFile& project, _ContType type);
    void collectVoices(ProjectFile& project, _VoiceType type);
    void collectWaveforms(ProjectFile& project, std::vector<_ContentInfo> waveforms);

    // Work on the disk (serverstorage.cpp).
    std::uint32_t receiveStorageRequest(const char* sender, std::uint32_t request,
                                        EvtSrv::MemoryHolder& holder, EvtSrv::MemoryHolder* reply);
    void sendList(std::uint32_t clientPortIndex, std::uint32_t eventType,
                  const std::vector<std::string>& names, std::uint32_t result);
    std::uint32_t mountShare(std::string host, std::string share, std::string user, std::string password);
    std::uint32_t unmountShare(std::string host, std::string share);
    std::uint32_t remountShare(std::string name);
    std::uint32_t remountAllSharedDirectory();
    std::uint32_t unmountAllSharedDirectory();
    void reportStorageDevices(EvtSrv::MemoryHolder* reply);
    void reportDeviceCapacity(const std::string& device, EvtSrv::MemoryHolder* reply);
    std::uint32_t getDeviceCapacity(const std::string& name, std::uint32_t& total, std::uint32_t& used);
    std::uint32_t formatStorageDevice(const char* sender, EvtSrv::MemoryHolder& request);
    void changeStorageDevice(const char* sender, EvtSrv::MemoryHolder& request);
    std::uint32_t checkDirectory(std::string path);
    void reportFiles(std::string directory, EvtSrv::MemoryHolder* reply);
    std::uint32_t removeDirectory(std::string path);
    std::uint32_t renameDirectory(std::string from, std::string to);
    std::uint32_t copyProject(std::string from, std::string to);

    void reportKeybanks(std::uint32_t waveform, EvtSrv::MemoryHolder* reply);
    void reportContentsSize(_ContType type, EvtSrv::MemoryHolder* reply);
    void finishSmfSave(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t result);
    void finishSmfLoad(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t result);
    std::uint32_t setCurrentNumber(_ContType type, std::uint32_t number);

    std::string getConfigurationPath(_ContType type) const;
    std::uint32_t writeConfiguration(_ContType type);
    void requestOverwriteConfig(_ContType type, bool announce);
    void checkConfiguration(_ContType type);
    void reloadConfiguration(_ContType type);
    void reloadConfiguration(PresetContentsTable& table, const std::string& path);
    void addContents(_ContType type, std::vector<_ContentInfo> contents);
    std::uint32_t renameContent(_ContType type, std::uint32_t number, const std::string& name, bool rewrite);
    void overwriteFavoriteFile();
    void reloadFavoriteFile();

    std::vector<std::string> getDataFilePaths(_ContType type, const std::string& fileName);
    std::uint32_t getStoredSize(_ContType type, const std::string& fileName);
    std::uint32_t getStoredSize(_ContType type);
    std::uint32_t checkSequencerMemorySize(_ContType type, std::uint32_t added);

    std::uint32_t copyContent(_ContType type, std::uint32_t from, std::uint32_t to);
    std::uint32_t copyPlainContent(_ContType type, std::uint32_t from, std::uint32_t to, bool toUndo);
    std::uint32_t findContent(_ContType type, std::uint32_t number, _ContentInfo& info);
    std::uint32_t replaceContent(_ContType type, std::uint32_t number, _ContentInfo& info, bool toUndo);
    // The voices of a range, and the waveforms that they use.
    void selectVoiceWave(std::vector<_ContentInfo>& voices, std::vector<_ContentInfo>& waveforms,
                         _VoiceType voiceType, std::uint32_t number);
    std::uint32_t copyVoiceContent(std::uint32_t from, std::uint32_t to);
    std::uint32_t copyVoiceContentExchangeWaveformNumber(std::uint32_t from, std::uint32_t to,
                                                         const WaveformNumbers& numbers, bool toUndo);
    std::uint32_t checkVoiceSum(std::size_t mixing, std::size_t sample) const;
    std::uint32_t checkRoomForVoices(const std::vector<_ContentInfo>& voices, _ContType owner,
                                     std::uint32_t number);
    std::uint32_t copySongPatternContent(_ContType type, std::uint32_t from, std::uint32_t to);

    std::uint32_t copyWaveforms(const std::vector<_ContentInfo>& waveforms, WaveformNumbers& numbers);
    std::vector<std::uint32_t> getUnusedWaveformList();
    std::uint32_t getUnusedContentNumber(_ContType type, std::uint32_t& number);
    // An alias number, of the current owner.
    std::uint32_t getUnusedSampleVoiceNumber(std::uint32_t& number);
    std::uint32_t copyWaveformContent(std::uint32_t from, std::uint32_t to);
    std::uint32_t copyWaveImages(std::vector<ProjectFile::_WaveInfo>& waves);
    std::uint32_t copyWaveImage(std::uint32_t from, std::uint32_t size, std::uint32_t& to,
                                std::uint32_t& address);
    static std::uint64_t getWaveImageSize(const std::vector<ProjectFile::_WaveInfo>& waves);
    std::uint32_t releaseWaveImages(const std::string& path);
    void releaseWaves(const std::vector<ProjectFile::_WaveInfo>& waves);

    // Songs and patterns do. A server without room for songs must not touch what has their numbers: the
    // voices of multis.
    bool ownsVoices(_ContType type) const;
    std::uint32_t removeContentAll(_ContType type);
    std::uint32_t removeContents(_ContType type, std::uint32_t first, std::uint32_t last, bool toUndo);
    std::uint32_t removeOwnedVoices(_ContType owner, std::uint32_t number, bool toUndo);
    std::uint32_t requestRemoveContent(_ContType type, std::uint32_t number);
    std::uint32_t requestRemoveContents(EvtSrv::MemoryHolder& request);

    std::uint32_t moveContentToUndo(_ContType type, std::uint32_t number);
    std::uint32_t executeUndoContent(_ContType type, std::uint32_t number);
    void destroyUndoContent(_ContType type);
    std::string getUndoConfigurationPath(_ContType type);
    std::uint32_t moveToUndoDirectory(_ContType type, std::uint32_t number);
    void moveDataFiles(_ContType type, const std::string& from, const std::string& to);
    std::uint32_t restoreUndoDirectory(_ContType type);

    static void* saveLoadThread(void* server);
    void queueJob(std::unique_ptr<Parameter> job);
    std::unique_ptr<Parameter> popSaveLoadParameter();
    std::uint32_t cancelProject(std::uint32_t projectId);
    bool isProjectRunning();
    void sendProgress(std::uint32_t eventType, EvtSrv::MemoryHolder&& event, std::uint32_t clientPortIndex,
                      std::uint32_t projectId, std::uint32_t progress, bool lock);

    std::string m_workDirectory;    // of the user's contents, in the content store
    std::string m_storageDirectory; // of storage devices, on the disk
    StorageDeviceManager m_storageDevices;
    std::uint32_t m_lastSampleVoice = ContentNumber_Void;

    // The port manager's lock guards these.
    std::map<std::uint32_t, std::string> m_clients; // names by number
    std::uint32_t m_nextClient = 0;
    struct Running {
        std::uint32_t loadsAndSaves = 0;
        std::uint32_t cancelled = 0; // the first of them
    };
    std::map<std::uint32_t, Running> m_runningProjects; // by project id
    struct OpenedProject {
        std::shared_ptr<ProjectFile> file;
        std::uint32_t client;
    };
    std::map<std::uint32_t, OpenedProject> m_openedProjects; // by project id
    std::uint32_t m_lastProjectId = 0;
    UtilSrv::ThreadSynchronization m_jobLock;
    std::deque<std::unique_ptr<Parameter>> m_jobQueue; // null ends the thread
    std::unique_ptr<UtilSrv::Thread> m_saveLoadWorker;
};

} // namespace ContSrv
