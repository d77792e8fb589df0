/*
 * Serves the requests that open, list, load, save and close projects, and gathers the contents
 * that go into a saved one. A request is decoded here and checked as far as possible at once; the
 * long work then goes to the save and load thread as a job that owns its file, or to the sequencer
 * as an event for MIDI files. Opened projects are kept by id in m_openedProjects, and the shared
 * state is guarded by the event port manager's lock. Success for a load or save therefore means
 * that it was started, not that it has finished.
 */
#include "contsrv/diskfile.h"
#include "contsrv/projectload.h"
#include "contsrv/requestitems.h"
#include "contsrv/samplefile.h"
#include "contsrv/utility.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <mutex>

namespace ContSrv {

using EvtSrv::MemoryHolder;

// Items must be taken from the holder in the order the sender wrote them, since each read moves on
// to the next. A request not listed here returns EvtRes_DoNothing with the holder unread.
std::uint32_t Server::receiveProjectRequest(const char* sender, std::uint32_t request, MemoryHolder& holder,
                                            MemoryHolder* reply) {
    const auto run = [&](auto operation) { return execute(*this, operation, holder); };
    // Where a load or save gets its id, failures have one too.
    const auto start = [&](auto operation) {
        // The id is taken before the operation runs because jobs and sequencer events carry it. By
        // the time the answer is written, the job may already be with the other thread.
        const auto projectId = takeProjectId();
        const auto result = operation(projectId);
        answer(reply, result, projectId);
        return std::pair(result, projectId);
    };
    switch (request) {
    case Request_OpenProject:
        start([&](auto id) { return requestOpenProject(sender, id, readItem<std::string>(holder)); });
        break;
    case Request_ContentsList: {
        // Read in a statement of its own, as C++ does not fix the order in which function
        // arguments are evaluated.
        const auto projectId = holder.read<std::uint32_t>();
        reportContents(projectId, readItem<_ContType>(holder), reply);
        break;
    }
    case Request_LoadContent:
        answer(reply, loadContent(sender, holder));
        break;
    case Request_CloseProject:
        answer(reply, run(&Server::closeProject));
        break;
    case Request_LoadGenericFormat:
        start([&](auto id) { return loadGenericFormat(sender, id, holder); });
        break;
    case Request_LoadFactoryData:
    case Request_LoadDemoData: {
        const auto [result, id] =
            start([&](auto id) { return loadFactoryData(sender, id, readItem<_LoadType>(holder)); });
        // Without a reply the sender would not learn of a failed start, so the error goes out as a
        // final progress message under the same id.
        if (!reply && result != ContRes_Success)
            sendLoadProgress(getClientNumber(sender), id, ProgressValue_ErrorEnd, result, ContentNumber_All,
                             false);
        break;
    }
    case Request_SaveContent: {
        // The path comes before the type in the request. Reading both inside the call to
        // saveContent would leave their order to the compiler.
        const auto path = readItem<std::string>(holder);
        start([&](auto id) { return saveContent(sender, id, path, readItem<_SaveType>(holder)); });
        break;
    }
    case Request_SaveGenericFormat:
        start([&](auto id) { return saveGenericFormat(sender, id, holder); });
        break;
    default:
        return EvtSrv::EvtRes_DoNothing;
    }
    return EvtSrv::EvtRes_Success;
}

std::uint32_t Server::takeProjectId() {
    // The lock makes increment and read one step, so two threads cannot get the same number. After
    // 7 the next caller gets 8.
    const std::lock_guard lock(*getEventPortManager());
    return ++m_lastProjectId;
}

// Loads the file through a DiskFile first and then builds the project from the store path. The
// extension is thus checked on the store path, and only after the load has succeeded. The project
// holds its own buffer, so it does not need the DiskFile after the return.
std::unique_ptr<ProjectFile> Server::readProjectFile(const std::string& path, std::uint32_t projectId,
                                                     std::uint32_t& result) {
    DiskFile file(path);
    result = file.load();
    return result == ContRes_Success
               ? createProjectFile(file.getStorePath().c_str(), OpenMode_Read, projectId, result)
               : nullptr;
}

std::uint32_t Server::requestOpenProject(const char* sender, std::uint32_t projectId,
                                         const std::string& path) {
    FileStatus status;
    auto result = Utility::stat(path, status);
    if (result != ContRes_Success) return result;
    if (!status.isRegular) return ContRes_IllegalFileName;
    // The file is read before the lock is taken, so other threads that need the lock do not wait
    // for the disk. On failure nothing is entered in the map and result tells why.
    if (auto project = readProjectFile(path, projectId, result)) {
        const std::lock_guard lock(*getEventPortManager());
        m_openedProjects[projectId] = {std::move(project), getClientNumber(sender)};
    }
    return result;
}

// Returns a shared pointer, copied while the lock is still held. The caller can go on using the
// project after the lock is released, even if closeProject erases the map entry meanwhile. An
// unknown id gives null.
std::shared_ptr<ProjectFile> Server::findProject(std::uint32_t projectId) {
    const std::lock_guard lock(*getEventPortManager());
    const auto project = m_openedProjects.find(projectId);
    return project == m_openedProjects.end() ? nullptr : project->second.file;
}

void Server::reportContents(std::uint32_t projectId, _ContType type, MemoryHolder* reply) {
    if (!reply) return;
    std::vector<ProjectFile::EntryElement> entries;
    // An unknown id is not reported as an error: the list stays empty and the reply holds just the
    // closing ContentNumber_Void.
    if (const auto project = findProject(projectId)) project->getEntryList(entries, type, ContentNumber_All);
    reply->clear();
    for (const auto& entry : entries) {
        reply->write(entry.contentNumber);
        reply->writeString(entry.contentName);
        reply->write(entry.firstMark);
        reply->write(entry.secondMark);
        reply->write(entry.dataSize);
    }
    // The entries have no count in front, so the reader needs this end mark to know where the list
    // stops.
    reply->write(ContentNumber_Void);
}

std::uint32_t Server::closeProject(std::uint32_t projectId) {
    const std::lock_guard lock(*getEventPortManager());
    // A running project is refused before the map is touched. Closing an id a second time finds
    // nothing to erase and gives ContRes_DoNothing.
    if (m_runningProjects.contains(projectId)) return ContRes_CloseError;
    return m_openedProjects.erase(projectId) > 0 ? ContRes_Success : ContRes_DoNothing;
}

std::uint32_t Server::executeLoadContent(std::unique_ptr<LoadProjectParameter> job) {
    // Held over both selection and wakeup, so closeProject cannot slip in between them. If the
    // selection fails, the job is destroyed on return and gives up its hold on the project.
    const std::lock_guard lock(*getEventPortManager());
    const auto result = job->select(*this);
    if (result == ContRes_Success) wakeupSaveLoadThread(std::move(job));
    return result;
}

std::uint32_t Server::loadContent(const char* sender, MemoryHolder& request) {
    // The request holds project id, type, source and destination in this order. With an unknown
    // project the rest is left unread.
    auto project = findProject(request.read<std::uint32_t>());
    if (!project) return ContRes_DoNothing;
    const auto type = readItem<_LoadType>(request);
    const auto source = request.read<std::uint32_t>();
    const auto destination = request.read<std::uint32_t>();
    return executeLoadContent(std::make_unique<LoadProjectParameter>(
        getClientNumber(sender), std::move(project), type, LoadSystemType_Selected, source, destination));
}

// Presets are in the content store where there is no instrument.
std::uint32_t Server::loadFactoryData(const char* sender, std::uint32_t projectId, _LoadType type) {
    std::string path;
    getPresetDirectory(path);
    path += "Factory.K2A";
    std::uint32_t result;
    // Both branches set result, so it is valid whenever project is null. The project is not
    // entered in m_openedProjects; it belongs to the job alone.
    auto project = File::exists(path) ? createProjectFile(path.c_str(), OpenMode_Read, projectId, result)
                                      : readProjectFile(path, projectId, result);
    if (!project) return result;
    return executeLoadContent(
        std::make_unique<LoadProjectParameter>(getClientNumber(sender), std::move(project), type,
                                               LoadSystemType_Factory, ContentNumber_All, ContentNumber_All));
}

std::uint32_t Server::loadGenericFormat(const char* sender, std::uint32_t projectId, MemoryHolder& request) {
    const auto path = readItem<std::string>(request);
    const auto type = readItem<_LoadType>(request);
    // All three numbers are read whatever the type, though a song uses only the first and a
    // pattern the first two. The remaining ones matter to wave files alone.
    const auto a = request.read<std::uint32_t>();
    const auto b = request.read<std::uint32_t>();
    const auto c = request.read<std::uint32_t>();
    const auto client = getClientNumber(sender);
    if (type == LoadType_Song)
        return askSequencer(EvtTyp_LoadSongFromSmf, payload(client, projectId, path, a, ContentNumber_Void));
    if (type == LoadType_Pattern)
        return askSequencer(EvtTyp_LoadPatternFromSmf, payload(client, projectId, path, a, b));
    if (type != LoadType_Wave && type != LoadType_Aiff) return ContRes_DoNothing;

    std::uint32_t result;
    auto file = openSampleFile(path, type == LoadType_Wave, OpenMode_Read, projectId, result);
    return file ? executeLoadWave(client, std::move(file), a, b, c) : result;
}

// Claims the wave memory before the job is started, so a lack of space is reported at once and not
// in the middle of a load. The checks run before any id is taken, which lets them return without
// cleaning up.
std::uint32_t Server::executeLoadWave(std::uint32_t clientPortIndex, std::unique_ptr<GenericWaveFile> file,
                                      std::uint32_t destinationWaveform, std::uint32_t value1,
                                      std::uint32_t value2) {
    if (getDimmSize() == 0) return ContRes_NoDimmInstalled;
    if (!file->isLoadableFormat()) return ContRes_BadFileFormat;
    const auto size = file->getImageSize();
    if (size > getUnusedDimmSize()) return ContRes_WaveMemoryFull;
    const bool isStereo = file->getSampleBlockCount() == 2;
    // A stereo image is split evenly: 1000 units become two waves of 500. A mono file asks for one
    // id with the full size, and right stays WaveId_Void without being an error.
    const auto left = getWaveId(isStereo ? size / 2 : size);
    const auto right = isStereo && left != WaveId_Void ? getWaveId(size / 2) : WaveId_Void;
    if (left == WaveId_Void || (isStereo && right == WaveId_Void)) {
        // If only the right half failed, the left one is already reserved and would stay taken.
        // The right id is not requested when the left one fails, so it needs no release here.
        if (left != WaveId_Void) releaseWaveId(left);
        return ContRes_WaveMemoryFull;
    }
    wakeupSaveLoadThread(std::make_unique<LoadWaveParameter>(clientPortIndex, std::move(file), left, right,
                                                             destinationWaveform, value1, value2));
    return ContRes_Success;
}

// Standard MIDI files are the sequencer's. It tells the end by a request.
std::uint32_t Server::askSequencer(std::uint32_t eventType, MemoryHolder&& event) {
    // Checks that the sequencer is connected, as otherwise no one would send the closing request.
    // Success means just that the event was sent.
    if (getClientPortIndex(mmsName) == EvtSrv::EvtPortIndex_Max) return ContRes_DoNothing;
    sendToClient(mmsName, eventType, std::move(event));
    return ContRes_Success;
}

std::uint32_t Server::saveContent(const char* sender, std::uint32_t projectId, const std::string& path,
                                  _SaveType type) {
    FileStatus status;
    // A failing stat is no obstacle, since the target of a save need not exist yet. An existing
    // regular file passes too; only a directory is refused.
    if (Utility::stat(path, status) == ContRes_Success && status.isDirectory) return ContRes_IllegalFileName;
    std::uint32_t result;
    // Fails for a name without a project extension, and result then holds ContRes_IllegalFileName.
    auto project = createProjectFile(path.c_str(), OpenMode_Write, projectId, result);
    if (project)
        wakeupSaveLoadThread(
            std::make_unique<SaveProjectParameter>(getClientNumber(sender), std::move(project), type));
    return result;
}

std::uint32_t Server::saveGenericFormat(const char* sender, std::uint32_t projectId, MemoryHolder& request) {
    const auto path = readItem<std::string>(request);
    const auto type = readItem<_SaveType>(request);
    const auto a = request.read<std::uint32_t>();
    const auto b = request.read<std::uint32_t>();
    const auto client = getClientNumber(sender);
    // A song has one number, so the second place in the payload is filled with ContentNumber_Void.
    // Both numbers have been read from the request by then.
    if (type == SaveType_SongSmf)
        return askSequencer(EvtTyp_SaveSongToSmf, payload(client, projectId, path, a, ContentNumber_Void));
    if (type == SaveType_PatternSmf)
        return askSequencer(EvtTyp_SavePatternToSmf, payload(client, projectId, path, a, b));
    if (type != SaveType_Wave && type != SaveType_Aiff) return ContRes_DoNothing;

    std::uint32_t result;
    auto file = openSampleFile(path, type == SaveType_Wave, OpenMode_Write, projectId, result);
    if (file) wakeupSaveLoadThread(std::make_unique<SaveWaveParameter>(client, std::move(file), a, b));
    return result;
}

// Fills the project with what the save type covers. A type without a case adds nothing.
void Server::collectContents(ProjectFile& project, _SaveType type) {
    // For content kept in one fixed file: a list with a single entry, numbered 0, stands in for a
    // content list.
    const auto collectFile = [&](_ContType contentType, const char* name, const char* fileName) {
        project.saveContentData(contentType, {{0, name, fileName, 0, {}}});
    };
    switch (type) {
    case SaveType_All:
        collectFile(ContType_System, "System", DataFileName_System);
        collectFile(ContType_Favorite, "Favorite", DataFileName_Favorite);
        collectFile(ContType_SeqChain, "SeqChain", DataFileName_SeqChain);
        // Voices and waveforms have passes of their own here, so collectVoices, which would add
        // the waveforms again, is not used for a full save.
        for (const auto each :
             {ContType_Multi, ContType_Master, ContType_Performance, ContType_Arpeggio, ContType_Pattern,
              ContType_Song, ContType_Voice, ContType_Waveform, ContType_Remote})
            collectType(project, each);
        break;
    case SaveType_Voice:
        collectVoices(project, VoiceType_UserBank);
        break;
    case SaveType_Arpeggio:
        collectType(project, ContType_Arpeggio);
        break;
    case SaveType_Pattern:
        collectType(project, ContType_Pattern);
        // The patterns' own voices are added after the patterns, together with the waveforms
        // selected for them.
        collectVoices(project, VoiceType_Pattern);
        break;
    case SaveType_Song:
        collectType(project, ContType_Song);
        collectVoices(project, VoiceType_Song);
        break;
    case SaveType_Waveform:
        collectType(project, ContType_Waveform);
        break;
    case SaveType_SeqChain:
        collectFile(ContType_SeqChain, "SeqChain", DataFileName_SeqChain);
        break;
    default:
        break;
    }
}

// With the further files that contents of the type have.
void Server::collectType(ProjectFile& project, _ContType type) {
    std::vector<_ContentInfo> contents;
    getContentInfoList(type, contents);
    if (type == ContType_Waveform) return collectWaveforms(project, std::move(contents));
    // Must come before the companions, because the lambda below changes the list in place and the
    // original file names are then lost.
    project.saveContentData(type, contents);
    const auto collectCompanions = [&](_ContType companion) {
        for (auto& info : contents) {
            info.favoriteFlag = 0;
            info.relatedFiles.clear();
            // The number and name stay and only the extension changes. For a pattern the second
            // call replaces the extension that the first one left, so the calls do not add up.
            changeFileExtension(info.fileName, getDataFileExtension(companion));
        }
        project.saveContentData(companion, contents);
    };
    if (type == ContType_Song) {
        collectCompanions(ContType_SongMixing);
        // There is one chain file for the songs together, not one for each, so it is saved outside
        // the companion loop.
        project.saveContentData(ContType_SongChain, {{0, "SongChain", DataFileName_SongChain, 0, {}}});
    }
    if (type == ContType_Pattern) {
        collectCompanions(ContType_PatternChain);
        collectCompanions(ContType_PatternMixing);
    }
}

void Server::collectWaveforms(ProjectFile& project, std::vector<_ContentInfo> waveforms) {
    // The waveform entries go in first, under their own file names; the loop then turns the same
    // list into the one for the wave images. The list is passed by value, so the caller's copy is
    // not altered.
    project.saveContentData(ContType_Waveform, waveforms);
    for (auto& info : waveforms) {
        info.favoriteFlag = 0;
        info.relatedFiles.clear();
        changeFileExtension(info.fileName, getDataFileExtension(ContType_WaveImage));
    }
    project.saveContentData(ContType_WaveImage, waveforms);
}

void Server::collectVoices(ProjectFile& project, _VoiceType type) {
    std::vector<_ContentInfo> voices;
    std::vector<_ContentInfo> waveforms;
    selectVoiceWave(voices, waveforms, type, ContentNumber_All);
    project.saveContentData(ContType_Voice, voices);
    // With no waveforms selected, neither a waveform nor a wave image list is added to the
    // project.
    if (!waveforms.empty()) collectWaveforms(project, std::move(waveforms));
}

} // namespace ContSrv
