#pragma once

#include "appcs/contentconverter.h"
#include "appcs/netbrowser.h"
#include "contsrv/server.h"

namespace ContSrv {

inline constexpr std::uint8_t ClavierType_76 = 0; // the instrument's keys
inline constexpr std::uint8_t ClavierType_88 = 1;

// The content server of the instrument's back end. It knows the files of older instruments too, whose drum
// voices, mixing voices and sample voices have types of their own and lie with the voices here.
class SONORAK_TARNAPPCS_EXPORT StationServer : public Server {
public:
    // The caller holds the port manager's lock.
    StationServer(EvtSrv::EventPortManager* manager, const Capacities& capacities, const char* presetRoot,
                  const char* userRoot, bool local, std::uint8_t clavierType);
    ~StationServer() override;

    std::uint32_t createDataFilename(_ContType type, std::uint32_t number, std::string& name) override;
    std::uint32_t getContentNumberFromFilename(_ContType type, const char* name) override;
    std::uint32_t convertFromLorvanTovren(_ContType type, Data& from, Data& to) override;
    std::uint32_t convertFromCalvenne(_ContType type, Data& from, Data& to) override;
    std::uint32_t convertFromDrayk(_ContType type, Data& from, Data& to) override;
    std::uint32_t convertFromBrevandiV100(_ContType type, Data& from, Data& to) override;
    std::uint32_t convertFromBrevandiV110(_ContType type, Data& from, Data& to) override;
    std::uint32_t convertFromBrevandiRack(_ContType type, Data& from, Data& to) override;
    std::uint32_t convertWaveformFromCalvenne(Data& from, WaveformData& to) override;
    std::uint32_t exchangeWaveformNumber(Data& voice,
                                         const std::map<std::uint32_t, std::uint32_t>& waveforms) override;
    std::uint32_t exchangeVoiceName(Data& voice, const char* name) override;
    std::uint32_t exchangeMultiName(Data& multi, const char* name) override;
    bool isUserVoiceInPerformance(Data& performance) override;
    std::uint32_t encodeFileListElement(EvtSrv::MemoryHolder& reply, const std::string& directory,
                                        const char* name) override;
    // Files of older instruments can only be read.
    std::unique_ptr<ProjectFile> createProjectFile(const char* path, std::uint32_t openMode,
                                                   std::uint32_t projectId, std::uint32_t& result) override;

    // Wave memory, which doesn't exist beside the editor: there is always room, and what it gives back is
    // silence. Waveforms and their keybanks are kept as on the instrument.
    std::uint32_t setWaveInfoToKeybank(WaveformData& waveform,
                                       const std::vector<ProjectFile::_WaveInfo>& waves) override;
    std::uint32_t getWaveInfoFromKeybank(WaveformData& waveform,
                                         std::vector<ProjectFile::_WaveInfo>& waves) override;
    std::uint32_t sendWaveImageToMemory(const void*, std::uint32_t, std::uint32_t, std::uint32_t) override {
        return ContRes_Success;
    }
    std::uint32_t receiveWaveImageFromMemory(void*, std::uint32_t, std::uint32_t, std::uint32_t) override {
        return ContRes_Success;
    }
    std::uint32_t getDimmSize() override { return 0x40000000; }
    std::uint32_t getUnusedDimmSize() override { return getDimmSize(); }
    std::uint32_t getWaveId(std::uint32_t size) override { return size; }
    std::uint32_t getWaveAddress(std::uint32_t waveId) override { return waveId; }
    std::uint32_t getWaveSize(std::uint32_t) override { return 0; }

    // `key` is the only one that plays the sample, or ContentNumber_All. A waveform that doesn't exist is
    // made, and named after the file.
    std::uint32_t loadWaveImage(std::uint32_t clientPortIndex, GenericWaveFile& file,
                                std::uint32_t waveIdLeft, std::uint32_t waveIdRight,
                                std::uint32_t destinationWaveform, std::uint32_t key, std::uint32_t) override;
    std::uint32_t saveWaveImage(std::uint32_t clientPortIndex, GenericWaveFile& file,
                                std::uint32_t sourceWaveform, std::uint32_t keybankIndex,
                                std::uint32_t& progress) override;

    std::uint32_t getHostList(std::vector<std::string>& hosts) override;
    std::uint32_t getSharedDirectoryList(const char* host, const char* user, const char* password,
                                         std::vector<std::string>& shares) override;
    std::uint32_t mountSharedDirectory(const char* host, const char* share, const char* mountRoot,
                                       const char* user, const char* password) override;
    std::uint32_t remountSharedDirectory(const char* mountPoint) override;
    std::uint32_t unmountSharedDirectory(const char* host, const char* share, const char* mountRoot) override;
    std::uint32_t getStorageDeviceCapacity(const char* path, std::uint32_t& total,
                                           std::uint32_t& used) override;
    std::uint32_t executeStorageDeviceFormat(const char* devicePath, const char* mountPoint,
                                             const char* volumeLabel,
                                             StorageDevice::_FileSystem fileSystem) override;

private:
    ContentConverter m_converter;
    SambaBrowser m_browser;
};

} // namespace ContSrv
