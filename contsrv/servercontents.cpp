#include "contsrv/configuration.h"
#include "contsrv/server.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <algorithm>
#include <mutex>

namespace ContSrv {

using ModelSrv::ModelPartId_Void;

std::uint32_t Server::getContentInfoList(_ContType type, std::vector<_ContentInfo>& list) {
    auto* table = getModelRoot()->userTable(type);
    return table ? getContentInfoList(*table, list, false, 0, ModelPartId_Void) : ContRes_DoNothing;
}

std::uint32_t Server::getWorkDirectory(std::string& path, _ContType type) {
    (path = m_workDirectory) += getSubDirectoryName(type);
    return ContRes_Success;
}

std::uint32_t Server::getWaveformFileName(std::uint32_t waveform, std::string& path) {
    const auto slot = getContentId(ContType_Waveform, waveform);
    if (slot == ModelPartId_Void) return ContRes_DoNothing;
    getWorkDirectory(path, ContType_Waveform);
    return getFilename(ContType_Waveform, slot, path);
}

std::uint32_t Server::getSampleVoiceName(std::string& name, std::uint32_t waveform) {
    const auto number = std::to_string(waveform);
    name = "272:Waveform " + std::string(number.size() < 4 ? 4 - number.size() : 0, '0') + number;
    return ContRes_Success;
}

std::uint32_t Server::copyData(Data& from, Data& to) {
    to.write(from.getData(), from.getSize());
    return ContRes_Success;
}

std::string Server::getConfigurationPath(_ContType type) const {
    return m_workDirectory + getConfigurationName(type);
}

std::uint32_t Server::writeConfiguration(_ContType type) {
    std::vector<_ContentInfo> contents;
    const auto result = getContentInfoList(type, contents);
    return result == ContRes_Success
               ? Configuration(getConfigurationPath(type), OpenMode_Write).setContentInfo(std::move(contents))
               : result;
}

std::uint32_t Server::overwriteConfiguration(_ContType type, bool lock) {
    std::unique_lock guard(*getEventPortManager(), std::defer_lock);
    if (lock) guard.lock();
    const auto result = writeConfiguration(type);
    if (result != ContRes_Success) return result;
    EvtSrv::MemoryHolder event;
    event.write<std::uint32_t>(type);
    sendClientPort(EvtTyp_OverwrittenConfiguration, &event, nullptr, EvtSrv::EvtBehave_Void);
    return ContRes_Success;
}

void Server::requestOverwriteConfig(_ContType type, bool announce) {
    announce ? overwriteConfiguration(type, false) : writeConfiguration(type);
}

void Server::reloadAllConfiguration() {
    for (const auto type :
         {ContType_Multi, ContType_Master, ContType_Performance, ContType_Voice, ContType_Arpeggio,
          ContType_Pattern, ContType_Song, ContType_Remote, ContType_Waveform})
        reloadConfiguration(type);
    reloadFavoriteFile();
}

// A damaged file leaves the catalogue as it is.
void Server::reloadConfiguration(_ContType type) {
    const auto path = getConfigurationPath(type);
    std::vector<_ContentInfo> contents;
    if (File::exists(path)) {
        const Configuration configuration(path, OpenMode_Read);
        if (configuration.getResult() != ContRes_Success) return;
        contents = configuration.getContentInfo();
    }
    Interface::removeContent(type, ModelPartId_Void, true);
    addContents(type, std::move(contents));
}

// A content for which there is no slot doesn't keep the others out.
void Server::addContents(_ContType type, std::vector<_ContentInfo> contents) {
    std::uint32_t result;
    for (auto& info : contents) addContentInformation(type, info, result);
}

void Server::checkConfiguration(_ContType type) {
    Interface::removeContent(type, ModelPartId_Void, true);
    if (File::exists(getConfigurationPath(type))) {
        reloadConfiguration(type);
        return;
    }
    removeContentAll(type);
    overwriteConfiguration(type, false);
}

void Server::reloadConfiguration(PresetContentsTable& table, const std::string& path) {
    if (!File::exists(path)) return;
    const Configuration configuration(path, OpenMode_Read);
    std::uint16_t index = 0;
    for (const auto& info : configuration.getContentInfo()) {
        if (index == table.getElementSum()) return;
        _PresetContentInfo record{info.contentNumber, info.favoriteFlag, {}, {}};
        info.contentName.copy(record.contentName, sizeof record.contentName - 1);
        info.fileName.copy(record.fileName, sizeof record.fileName - 1);
        table.setValue(&record, index++, false);
    }
}

std::uint32_t Server::renameContent(_ContType type, std::uint32_t number, const std::string& name,
                                    bool rewrite) {
    const auto slot = getContentId(type, number);
    if (slot == ModelPartId_Void) return ContRes_DoNothing;
    auto result = setContentName(type, slot, name.c_str());
    if (result == ContRes_EmptyContent) {
        _ContentInfo info{number, name, {}, 0, {}};
        addContentInformation(type, info, result);
    }
    if (result == ContRes_Success && rewrite) overwriteConfiguration(type, false);
    return result;
}

void Server::overwriteFavoriteFile() {
    auto& presets = getModelRoot()->presetVoices;
    std::vector<std::uint8_t> flags;
    for (std::uint16_t i = 0; i < presets.getElementSum(); ++i)
        flags.push_back(static_cast<std::uint8_t>(presets.record(i).favoriteFlag));
    File(m_workDirectory + DataFileName_Favorite, OpenMode_Write).fwrite(flags.data(), 1, flags.size());
}

void Server::reloadFavoriteFile() {
    auto& presets = getModelRoot()->presetVoices;
    std::vector<std::uint8_t> flags(presets.getElementSum());
    File(m_workDirectory + DataFileName_Favorite, OpenMode_Read).fread(flags.data(), 1, flags.size());
    for (std::uint16_t i = 0; i < flags.size(); ++i) {
        auto record = presets.record(i);
        record.favoriteFlag = flags[i];
        presets.setValue(&record, i, false);
    }
    overwriteFavoriteEditFlag(ContType_Voice);
}

std::uint32_t Server::setEntryInformation(_ContType type, ProjectFile::EntryElement& entry) {
    entry.fileName.clear(); // a project file has no say in where its contents go
    if (!getModelRoot()->userTable(type)) {
        if (entry.contentNumber == ContentNumber_Unused) return ContRes_DoNothing;
        createDataFilename(type, entry.contentNumber, entry.fileName);
        return ContRes_Success;
    }
    if (entry.contentNumber == ContentNumber_Temporary) return createTemporaryFilename(type, entry.fileName);

    const std::lock_guard lock(*getEventPortManager());
    std::uint32_t result;
    addContentInformation(type, entry, result);
    return result;
}

} // namespace ContSrv
