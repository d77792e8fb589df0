#include "contsrv/server.h"
#include "contsrv/utility.h"
#include "contsrv/waveformdata.h"

#include <algorithm>
#include <tuple>

namespace ContSrv {

using EvtSrv::MemoryHolder;

namespace {

template <typename T>
T readItem(MemoryHolder& request) {
    if constexpr (std::is_same_v<T, std::string>)
        return std::string(request.readString());
    else if constexpr (std::is_same_v<T, bool>)
        return request.read<std::uint8_t>() != 0;
    else
        return static_cast<T>(request.read<std::uint32_t>());
}

// Runs an operation with the arguments that the request holds, in their order.
template <typename Result, typename... Arguments>
Result execute(Server& server, Result (Server::*operation)(Arguments...), MemoryHolder& request) {
    std::tuple<std::decay_t<Arguments>...> arguments{readItem<std::decay_t<Arguments>>(request)...};
    return std::apply([&](const auto&... each) { return (server.*operation)(each...); }, arguments);
}

// The request's own buffer may be the one for the reply, so its items have been taken before.
template <typename... Items>
void answer(MemoryHolder* reply, Items... items) {
    if (!reply) return;
    reply->clear();
    (reply->write(items), ...);
}

} // namespace

std::uint32_t Server::receiveMain(const char* sender, std::uint32_t request, MemoryHolder* holder,
                                  MemoryHolder* reply) {
    const auto run = [&](auto operation) { return execute(*this, operation, *holder); };
    switch (request) {
    case Request_GetStorageDeviceCapacity:
        reportDeviceCapacity(std::string(holder->readString()), reply);
        break;
    case Request_CancelLoad:
    case Request_CancelSave:
        answer(reply, run(&Server::cancelProject));
        break;
    case Request_CopyContent:
        answer(reply, run(&Server::copyContent));
        break;
    case Request_RenameContent:
        answer(reply, run(&Server::renameContent));
        break;
    case Request_RemoveContent:
        answer(reply, run(&Server::requestRemoveContent));
        break;
    case Request_MoveContentToUndo:
        answer(reply, run(&Server::moveContentToUndo));
        break;
    case Request_ExecuteUndoContent:
        answer(reply, run(&Server::executeUndoContent));
        break;
    case Request_DestroyUndoContent:
        run(&Server::destroyUndoContent);
        break;
    case Request_OverwriteConfig:
        run(&Server::requestOverwriteConfig);
        break;
    case Request_OverwriteFavoriteFile:
        overwriteFavoriteFile();
        break;
    case Request_KeybankList:
        reportKeybanks(holder->read<std::uint32_t>(), reply);
        break;
    case Request_ContentsSize:
        reportContentsSize(readItem<_ContType>(*holder), reply);
        break;
    case Request_ReflectNetworkSetup: {
        MemoryHolder event;
        event.write(run(&Server::reflectNetworkSetup));
        sendClientPort(getClientPortIndex(sender), EvtTyp_FinishNetworkSetup, &event, nullptr,
                       EvtSrv::EvtBehave_Void);
        break;
    }
    case Request_FinishSmfSave:
        run(&Server::finishSmfSave);
        break;
    case Request_FinishSmfLoad:
        run(&Server::finishSmfLoad);
        break;
    case Request_SetLastSampleVoice:
        m_lastSampleVoice = holder->read<std::uint32_t>();
        break;
    case Request_LastSampleVoice:
        answer(reply, m_lastSampleVoice);
        break;
    case Request_LoadSaveFlag:
        answer(reply, std::uint8_t{isProjectRunning()});
        break;
    case Request_SetCurrentMultiNumber:
        answer(reply, run(&Server::setCurrentNumber));
        break;
    case Request_GetSequencerVoiceSum: {
        std::uint32_t mixing = 0, sample = 0;
        const auto result = getSequencerVoiceSum(mixing, sample, ContentNumber_Void);
        answer(reply, result, sample, mixing);
        break;
    }
    case Request_RemoveContents:
        answer(reply, requestRemoveContents(*holder));
        break;
    case Request_CheckCopyVoiceInMultiStore:
        sendClientPort(getClientPortIndex(sender), EvtTyp_PostCopyVoiceInMultiStore, nullptr, nullptr,
                       EvtSrv::EvtBehave_Void);
        break;
    default:
        return EvtSrv::EvtRes_DoNothing;
    }
    return EvtSrv::EvtRes_Success;
}

void Server::reportDeviceCapacity(const std::string& device, MemoryHolder* reply) {
    std::uint32_t total = 0;
    std::uint32_t used = 0;
    const auto result = getDeviceCapacity(device, total, used);
    answer(reply, result, total, used);
}

std::uint32_t Server::getDeviceCapacity(const std::string& name, std::uint32_t& total, std::uint32_t& used) {
    const auto path = m_storageDirectory + name;
    FileStatus status;
    const auto result = Utility::stat(path, status);
    if (result != ContRes_Success) return result;
    if (name != "internal") return getStorageDeviceCapacity(path.c_str(), total, used);
    const auto* device = m_storageDevices.findDeviceByName(name);
    if (!device || device->getFileSystem() == StorageDevice::FileSystem_None ||
        device->getMountPoint().empty())
        return ContRes_DoNothing;
    return getStorageDeviceCapacity(device->getMountPoint().c_str(), total, used);
}

// Reply: result, u16 count, u16 pitch offset table, then for each keybank u8 lowest and highest key, lowest
// and highest velocity, centre key and sample blocks, sample rate, sample length, and its two flags as u8.
void Server::reportKeybanks(std::uint32_t waveform, MemoryHolder* reply) {
    std::string path;
    auto result = getWaveformFileName(waveform, path);
    std::unique_ptr<WaveformData> data;
    if (result == ContRes_Success) {
        WaveformFile file(path, OpenMode_Read);
        data = file.openWaveformData();
        result = file.getResult();
    }
    if (!data) {
        answer(reply, result, std::uint16_t{0}, std::uint16_t{0});
        return;
    }
    answer(reply, ContRes_Success, data->getKeybankSum(), data->getPitchOffsetTableNumber());
    WaveformData::Keybank bank;
    for (std::uint16_t i = 0; reply && data->getKeybank(bank, i) == ContRes_Success; ++i) {
        for (const auto item : {bank.noteLow, bank.noteHigh, bank.velocityLow, bank.velocityHigh,
                                bank.centerNote, bank.sampleBlockCount})
            reply->write(item);
        reply->write(bank.sampleRate);
        reply->write(bank.sampleLength);
        reply->write<std::uint8_t>(bank.flags & 1);
        reply->write<std::uint8_t>(bank.flags >> 1 & 1);
    }
}

// Songs and patterns share their budget.
void Server::reportContentsSize(_ContType type, MemoryHolder* reply) {
    const auto budget = getContentsCapacity(type);
    auto used = budget > 0 ? getStoredSize(type) : 0;
    if (type == ContType_Song) used += getStoredSize(ContType_Pattern);
    if (type == ContType_Pattern) used += getStoredSize(ContType_Song);
    answer(reply, used > 0 ? ContRes_Success : ContRes_DoNothing, std::min(used, budget), budget);
}

void Server::finishSmfSave(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t result) {
    const auto progress = result == ContRes_Success ? ProgressValue_End : ProgressValue_ErrorEnd;
    sendSaveProgress(clientPortIndex, projectId, progress, result, false);
}

void Server::finishSmfLoad(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t result) {
    const auto progress = result == ContRes_Success ? ProgressValue_End : ProgressValue_ErrorEnd;
    sendLoadProgress(clientPortIndex, projectId, progress, result, ContentNumber_Void, false);
}

std::uint32_t Server::setCurrentNumber(_ContType type, std::uint32_t number) {
    switch (type) {
    case ContType_Multi:
    case ContType_Song:
        return setCurrentMultiNumber(number);
    case ContType_Pattern:
        return setCurrentPatternNumber(number);
    case ContType_PresetSong:
        return setCurrentPresetSongNumber(number);
    case ContType_PresetTemplate:
        return setCurrentPresetMultiNumber(number);
    case ContType_InitTemplate:
        return setCurrentInitialMultiNumber(number);
    default:
        return ContRes_DoNothing;
    }
}

} // namespace ContSrv
