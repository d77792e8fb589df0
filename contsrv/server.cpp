/*
 * Builds the catalogue when the server starts and keeps track of its clients. The constructor
 * numbers the slots, reads the preset and user configurations and then starts the worker, which
 * has to be joined before the members go. A client gets a number of the server's own. A message
 * for it goes from that number to the name and from there to the port, so one for a client that
 * left is dropped. These functions take the port manager's lock inside each other, so it must be
 * re-entrant.
 */
#include "contsrv/saveloadjobs.h"

#include "contsrv/voicenumbers.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <algorithm>
#include <cstring>

namespace ContSrv {

// m_storageDevices is built from m_storageDirectory, so that member must stay declared before it.
Server::Server(EvtSrv::EventPortManager* manager, const Capacities& capacities, const char* presetRoot,
               const char* userRoot, bool local)
    : Interface(manager, capacities, presetRoot, local),
      m_workDirectory(std::string(userRoot) + "/contents/current/"),
      m_storageDirectory(std::string(userRoot) + "/contents/storage/"), m_storageDevices(m_storageDirectory) {
    fillCatalogue(std::string(presetRoot) + "/contents/");
    // Started last, when the catalogue is filled and the members that the worker uses are built. A
    // derived server's overrides aren't reached from this constructor.
    m_saveLoadWorker = std::make_unique<UtilSrv::Thread>(saveLoadThread, this);
}

Server::~Server() {
    stop();
}

void Server::fillCatalogue(const std::string& presetDirectory) {
    auto& model = *getModelRoot();
    clearFavoriteEditFlag();
    setCurrentMultiNumber(0);
    setWorkDirectory(m_workDirectory.c_str());
    setStorageDirectory(m_storageDirectory.c_str());
    setPresetDirectory(presetDirectory.c_str());
    setClavierType(1);

    numberContents();

    const std::pair<PresetContentsTable&, const char*> presets[] = {
        {model.clickVoices, "click_voice.cfg"},  {model.presetVoices, "voice.cfg"},
        {model.presetWaveforms, "waveform.cfg"}, {model.presetArpeggios, "arpeggio.cfg"},
        {model.presetPatterns, "pattern.cfg"},   {model.presetSongs, "song.cfg"},
        {model.presetMultis, "template.cfg"},    {model.initialMultis, "inittemplate.cfg"},
    };
    for (const auto& [table, name] : presets) reloadConfiguration(table, presetDirectory + name);
    reloadFavoriteFile();

    // ContType_Waveform is left out, as its contents are dropped below.
    for (const auto type : {ContType_Multi, ContType_Master, ContType_Performance, ContType_Voice,
                            ContType_Arpeggio, ContType_Pattern, ContType_Song, ContType_Remote})
        checkConfiguration(type);
    // Wave memory starts empty.
    removeContentAll(ContType_Waveform);
    // False, as the constructor's caller holds the lock already.
    overwriteConfiguration(ContType_Waveform, false);
    // Sample voices go too. They are listed first, so that removing one doesn't disturb the walk,
    // and the configuration is written once after the last, or not at all if there were none.
    std::vector<_ContentInfo> sampleVoices;
    getSampleVoiceInfoList(model.userVoices, sampleVoices);
    for (const auto& voice : sampleVoices) removeContent(ContType_Voice, voice.contentNumber, true);
    if (!sampleVoices.empty()) overwriteConfiguration(ContType_Voice, false);
}

// Performances, normal and drum voices have their numbers and data files for good. All other slots start
// empty.
void Server::numberContents() {
    for (std::uint16_t i = 0; i < getCapacities().performances; ++i)
        numberContent(ContType_Performance, i, i);
    // Slots below getDrumVoiceIdMin() are normal voices, those from there up to
    // getMixingVoiceIdMin() drum voices, and the rest stay without a number. If drum voices began
    // at slot 100, slot 103 would get drumVoiceNumber(3).
    for (std::uint16_t i = 0; i < getCapacities().userVoices(); ++i) {
        auto number = ContentNumber_Void;
        if (i < getDrumVoiceIdMin())
            number = normalVoiceNumber(i);
        else if (i < getMixingVoiceIdMin())
            number = drumVoiceNumber(i - getDrumVoiceIdMin());
        numberContent(ContType_Voice, i, number);
    }
    watchVoiceNumbers();
}

void Server::numberContent(_ContType type, std::uint16_t slot, std::uint32_t number) {
    auto& node = *getContentNode(type, slot);
    node.contentNumber.setValue(&number, false);
    // A slot without a number has no data file to name.
    if (number == ContentNumber_Void) return;
    std::string fileName;
    createDataFilename(type, number, fileName);
    node.fileName.setString(fileName.c_str(), false);
}

void Server::setClientPortIndex(std::uint32_t index, const char* client) {
    if (!client) return;
    {
        const std::lock_guard lock(*getEventPortManager());
        // A client that connects again loses its old number and projects first, so a name is
        // listed only once.
        forgetClient(client);
        // Numbers count up and aren't reused when a client leaves, so a late message to an old
        // number can't reach a newcomer.
        m_clients[m_nextClient++] = client;
    }
    const auto greet = [&](std::uint32_t eventType, EvtSrv::MemoryHolder* event) {
        sendClientPort(index, eventType, event, nullptr, EvtSrv::EvtBehave_Void);
    };
    if (std::strcmp(client, mmsName) == 0) {
        greet(EvtTyp_PostLoadSongChain, nullptr);
        greet(EvtTyp_PostLoadSeqChain, nullptr);
    } else if (std::strcmp(client, cmsName) == 0) {
        EvtSrv::MemoryHolder event;
        event.write<std::uint32_t>(LoadSystemType_Factory);
        greet(EvtTyp_PostLoadSystem, &event);
    }
}

std::uint32_t Server::getClientNumber(const char* name) const {
    const std::lock_guard lock(*getEventPortManager());
    const auto client =
        std::ranges::find(m_clients, name, &std::pair<const std::uint32_t, std::string>::second);
    return client == m_clients.end() ? EvtSrv::EvtPortIndex_Max : client->first;
}

void Server::forgetClient(const char* name) {
    const auto number = getClientNumber(name);
    m_clients.erase(number);
    // Only the map's share is dropped. A file that is still held elsewhere lives on until that
    // holder lets go.
    std::erase_if(m_openedProjects, [&](const auto& project) { return project.second.client == number; });
}

void Server::receiveDisconnection(const char* client, EvtSrv::MemoryHolder* holder) {
    {
        // Forgotten first, so that jobs still at work for this client find no name to send to
        // while the base class deals with the disconnection.
        const std::lock_guard lock(*getEventPortManager());
        forgetClient(client);
    }
    Interface::receiveDisconnection(client, holder);
}

void Server::sendToClient(const char* name, std::uint32_t eventType, EvtSrv::MemoryHolder&& event) {
    sendClientPort(getClientPortIndex(name), eventType, &event, nullptr, EvtSrv::EvtBehave_Void);
}

void Server::sendToClient(std::uint32_t clientPortIndex, std::uint32_t eventType,
                          EvtSrv::MemoryHolder&& event) {
    // Held over both lookups and the send, so that another thread can't forget the client in
    // between.
    const std::lock_guard lock(*getEventPortManager());
    const auto found = m_clients.find(clientPortIndex);
    if (found == m_clients.end()) return;
    const auto name = found->second; // the client may leave when it hears this
    sendToClient(name.c_str(), eventType, std::move(event));
}

// To every client while none has this name.
void Server::notifyClient(const char* name, std::uint32_t eventType, EvtSrv::MemoryHolder&& event) {
    const auto index = getClientPortIndex(name);
    if (index == EvtSrv::EvtPortIndex_Max)
        sendClientPort(eventType, &event, nullptr, EvtSrv::EvtBehave_Void);
    else
        sendClientPort(index, eventType, &event, nullptr, EvtSrv::EvtBehave_Void);
}

} // namespace ContSrv
