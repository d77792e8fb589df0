#pragma once

#include "contsrv/interface.h"
#include "contsrv/projectfile.h"
#include "contsrv/requests.h"
#include "contsrv/storagedevice.h"
#include "syssrv/utilsrv/thread.h"
#include "syssrv/utilsrv/threadmutex.h"

#include <deque>
#include <memory>

namespace ContSrv {

class GenericWaveFile;
class WaveformData;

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

    // The way of a load or save. A progress of 1000 and more ends it.
    bool getCancelFlag(std::uint32_t projectId);
    void sendLoadProgress(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t progress,
                          std::uint32_t result, std::uint32_t contentNumber, bool lock);
    void sendSaveProgress(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t progress,
                          std::uint32_t result, bool lock);

    // What depends on the instrument and its surroundings is left to a derived server. Here nearly all of it
    // answers ContRes_DoNothing.

    // Convert a content of an older instrument and append it to `to`.
    virtual std::uint32_t convertFromLorvanTovren(_ContType type, Data& from, Data& to);
    virtual std::uint32_t convertFromCalvenne(_ContType type, Data& from, Data& to);
    virtual std::uint32_t convertFromDrayk(_ContType type, Data& from, Data& to);
    virtual std::uint32_t convertFromBrevandiV100(_ContType type, Data& from, Data& to);
    virtual std::uint32_t convertFromBrevandiV110(_ContType type, Data& from, Data& to);
    virtual std::uint32_t convertFromBrevandiRack(_ContType type, Data& from, Data& to);
    virtual std::uint32_t convertWaveformFromCalvenne(Data& from, WaveformData& to);

    // Edit the data of a content. A voice out of a project file is stored only if its waveform numbers could
    // be replaced.
    virtual std::uint32_t exchangeWaveformNumber(Data& voice,
                                                 const std::map<std::uint32_t, std::uint32_t>& waveforms);
    virtual std::uint32_t exchangeVoiceName(Data& voice, const char* name);
    virtual std::uint32_t exchangeMultiName(Data& multi, const char* name);
    virtual bool isUserVoiceInPerformance(Data& performance);
    // The wave images of a waveform, in the order of its keybanks. A waveform whose images can't be listed is
    // neither copied nor removed.
    virtual std::uint32_t setWaveInfoToKeybank(WaveformData& waveform,
                                               const std::vector<ProjectFile::_WaveInfo>& waves);
    virtual std::uint32_t getWaveInfoFromKeybank(WaveformData& waveform,
                                                 std::vector<ProjectFile::_WaveInfo>& waves);

    // Move a block of at most 4096 bytes of a wave image to and from wave memory.
    virtual std::uint32_t sendWaveImageToMemory(const void* block, std::uint32_t size, std::uint32_t waveId,
                                                std::uint32_t offset);
    virtual std::uint32_t receiveWaveImageFromMemory(void* block, std::uint32_t size, std::uint32_t waveId,
                                                     std::uint32_t offset);

    // Shares and storage devices. What came with a request is never read by a command interpreter, and no
    // password is logged or stored.
    virtual std::uint32_t mountSharedDirectory(const char* host, const char* share, const char* mountRoot,
                                               const char* user, const char* password);
    virtual std::uint32_t remountSharedDirectory(const char* mountPoint);
    virtual std::uint32_t unmountSharedDirectory(const char* host, const char* share, const char* mountRoot);
    virtual std::uint32_t getStorageDeviceCapacity(const char* path, std::uint32_t& total,
                                                   std::uint32_t& used);
    virtual std::uint32_t reflectNetworkSetup(bool flag);
    virtual std::uint32_t getHostList(std::vector<std::string>& hosts);
    virtual std::uint32_t getSharedDirectoryList(const char* host, const char* user, const char* password,
                                                 std::vector<std::string>& shares);
    virtual std::uint32_t executeStorageDeviceFormat(const char* devicePath, const char* mountPoint,
                                                     const char* volumeLabel,
                                                     StorageDevice::_FileSystem fileSystem);
    // Appends a directory or a project or sample file to the list that a client gets, and nothing for others.
    virtual std::uint32_t encodeFileListElement(EvtSrv::MemoryHolder& reply, const std::string& directory,
                                                const char* name);

    // Null, with a reason, for a path whose extension this server doesn't know.
    virtual std::unique_ptr<ProjectFile> createProjectFile(const char* path, std::uint32_t openMode,
                                                           std::uint32_t projectId, std::uint32_t& result);
    // Move one image between a sample file and a waveform. They send their progress themselves.
    virtual std::uint32_t loadWaveImage(std::uint32_t clientPortIndex, GenericWaveFile& file,
                                        std::uint32_t waveIdLeft, std::uint32_t waveIdRight,
                                        std::uint32_t destinationWaveform, std::uint32_t value1,
                                        std::uint32_t value2);
    // Answers the progress that it ended with, too.
    virtual std::uint32_t saveWaveImage(std::uint32_t clientPortIndex, GenericWaveFile& file,
                                        std::uint32_t sourceWaveform, std::uint32_t keybankIndex,
                                        std::uint32_t& progress);

    // Wave memory. A wave id stands for the room of one image until it is released.
    virtual std::uint32_t getDimmSize();
    virtual std::uint32_t getUnusedDimmSize();
    virtual void clearDimm();
    virtual std::uint32_t getWaveId(std::uint32_t size);
    virtual std::uint32_t getWaveAddress(std::uint32_t waveId);
    virtual std::uint32_t getWaveSize(std::uint32_t waveId);
    virtual void releaseWaveId(std::uint32_t waveId);
    virtual std::uint32_t initializeTessnetDriver();

protected:
    // Jobs of the save/load thread (saveloadjobs.h).
    struct Parameter;
    struct SaveProjectParameter;
    struct SaveWaveParameter;
    struct LoadWaveParameter;

    void wakeupSaveLoadThread(std::unique_ptr<Parameter> job);
};

} // namespace ContSrv
