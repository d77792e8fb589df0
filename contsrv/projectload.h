#pragma once

#include "contsrv/saveloadjobs.h"
#include "contsrv/voicenumbers.h"

#include <map>

namespace ContSrv {

// Loads contents of a project file, in place of those at their destination.
//
// What is loaded, and where it goes, is chosen twice: once to answer the request, which changes nothing, and
// again when the job's turn has come. Only then do the contents that are in the way make room, when all data
// of the file has been found good.
struct Server::LoadProjectParameter : Parameter {
    LoadProjectParameter(std::uint32_t clientPortIndex, std::shared_ptr<ProjectFile> project, _LoadType type,
                         _LoadSystemType systemType, std::uint32_t source, std::uint32_t destination);

    std::uint32_t getProjectId() const override { return project->getProjectId(); }
    void run(Server& server) override;

    // The caller holds the port manager's lock.
    std::uint32_t select(Server& server);

private:
    using Entries = std::vector<ProjectFile::EntryElement>;

    std::uint32_t selectTypes(Server& server);
    std::uint32_t setLoadContentMap(Server& server, _ContType type);
    std::uint32_t setLoadContentMapMulti(Server& server, _ContType type);
    std::uint32_t setLoadContentMapRelated(const Entries& voices);
    std::uint32_t selectSequence(Server& server, _ContType type);
    std::uint32_t selectSampleVoice(Server& server);
    std::uint32_t setWaveImageId(Server& server);
    std::uint32_t checkVoiceContentSum(Server& server);
    std::uint32_t checkSequenceMemory(Server& server, _ContType type);

    bool replacesWaveforms() const { return replacesAll() || (type == LoadType_Waveform && isForAll()); }
    bool replacesAll() const { return type == LoadType_All || type == LoadType_AllWithoutSystem; }
    bool isForAll() const { return destination == ContentNumber_All; }
    NumberRange getReplacedVoices() const;

    std::uint32_t load(Server& server);
    std::uint32_t formatStorage(Server& server);
    std::uint32_t getWaveIdAddress(Server& server);
    void removeContentByLoad(Server& server);
    std::uint32_t loadType(Server& server, _ContType contentType);
    void finishType(Server& server, _ContType contentType, bool isEmpty);
    void sendProgress(Server& server, std::uint32_t progress, std::uint32_t result);
    const Entries& find(_ContType contentType) const;
    Entries take(_ContType contentType);

    std::shared_ptr<ProjectFile> project;
    _LoadType type;
    _LoadSystemType systemType;
    std::uint32_t source;
    std::uint32_t wantedDestination;

    std::uint32_t destination = ContentNumber_Void;
    std::map<_ContType, Entries> selectedEntries;
    WaveformNumbers waveformNumberMap;
    std::uint32_t contentNumber = ContentNumber_Void; // of a single content
    bool hasLeftOut = false;                          // contents that found no room
    bool hasSequence = false;                         // a song or pattern
};

} // namespace ContSrv
