/*
 * Runs loads and saves on a worker thread and counts, for each project, those that haven't ended.
 * wakeupSaveLoadThread() counts a job and queues it, saveLoadThread() runs it, and an end value
 * that passes through sendProgress() takes it off the count. A cancel marks the jobs counted so
 * far, which getCancelFlag() tells. m_jobLock guards the queue, the port manager's lock the
 * counts.
 */
#include "contsrv/requestitems.h"
#include "contsrv/saveloadjobs.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <mutex>

namespace ContSrv {

// Counted before it is queued: the worker could otherwise end the job first, find no entry to
// lower, and leave the project running for good.
void Server::wakeupSaveLoadThread(std::unique_ptr<Parameter> job) {
    {
        const std::lock_guard lock(*getEventPortManager());
        ++m_runningProjects[job->getProjectId()].loadsAndSaves;
    }
    queueJob(std::move(job));
}

void Server::queueJob(std::unique_ptr<Parameter> job) {
    const std::lock_guard lock(m_jobLock);
    m_jobQueue.push_back(std::move(job));
    m_jobLock.sendSignal();
}

std::unique_ptr<Server::Parameter> Server::popSaveLoadParameter() {
    const std::lock_guard lock(m_jobLock);
    while (m_jobQueue.empty()) m_jobLock.wait();
    auto job = std::move(m_jobQueue.front());
    m_jobQueue.pop_front();
    return job;
}

// A null job ends the loop. Each job is destroyed, with the file that it owns, before the next is
// taken.
void* Server::saveLoadThread(void* server) {
    auto& self = *static_cast<Server*>(server);
    while (const auto job = self.popSaveLoadParameter()) job->run(self);
    return nullptr;
}

// The null goes behind the waiting jobs, so they still run. A second call finds no worker and does
// nothing.
void Server::stop() {
    if (!m_saveLoadWorker) return;
    queueJob(nullptr);
    m_saveLoadWorker->join(nullptr);
    m_saveLoadWorker.reset();
}

bool Server::getCancelFlag(std::uint32_t projectId) {
    const std::lock_guard lock(*getEventPortManager());
    const auto running = m_runningProjects.find(projectId);
    return running != m_runningProjects.end() && running->second.cancelled > 0;
}

// Those that are asked for from now on go on.
std::uint32_t Server::cancelProject(std::uint32_t projectId) {
    const std::lock_guard lock(*getEventPortManager());
    const auto running = m_runningProjects.find(projectId);
    if (running == m_runningProjects.end()) return ContRes_DoNothing;
    // With 2 jobs counted, cancelled becomes 2. A third job raises only loadsAndSaves, to 3. After
    // two ends they stand at 0 and 1, and the third runs uncancelled.
    running->second.cancelled = running->second.loadsAndSaves;
    return ContRes_Success;
}

bool Server::isProjectRunning() {
    const std::lock_guard lock(*getEventPortManager());
    return !m_runningProjects.empty();
}

void Server::sendLoadProgress(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t progress,
                              std::uint32_t result, std::uint32_t contentNumber, bool lock) {
    sendProgress(EvtTyp_ProgressLoad, payload(projectId, progress, contentNumber, result), clientPortIndex,
                 projectId, progress, lock);
}

void Server::sendSaveProgress(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t progress,
                              std::uint32_t result, bool lock) {
    sendProgress(EvtTyp_ProgressSave, payload(projectId, progress, result), clientPortIndex, projectId,
                 progress, lock);
}

// With `lock` set, the lock is held from the message until the count is lowered, so no other
// thread that takes it finds an ended job still counted.
void Server::sendProgress(std::uint32_t eventType, EvtSrv::MemoryHolder&& event,
                          std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t progress,
                          bool lock) {
    std::unique_lock guard(*getEventPortManager(), std::defer_lock);
    if (lock) guard.lock();
    sendToClient(clientPortIndex, eventType, std::move(event));
    if (progress != ProgressValue_End && progress != ProgressValue_CancelEnd &&
        progress != ProgressValue_ErrorEnd)
        return;
    if (!lock) guard.lock();
    const auto running = m_runningProjects.find(projectId);
    if (running == m_runningProjects.end()) return;
    auto& [loadsAndSaves, cancelled] = running->second;
    if (cancelled > 0) --cancelled;
    if (--loadsAndSaves == 0) m_runningProjects.erase(running);
}

void Server::SaveProjectParameter::run(Server& server) {
    if (type != SaveType_Void) {
        // The lock keeps the catalogue still while contents are gathered. The file is written
        // without it.
        const std::lock_guard lock(*server.getEventPortManager());
        server.collectContents(*project, type);
    }
    project->setPortIndex(clientPortIndex);
    project->writeVSFCubeFile();
}

// The end is reported when the file is where it belongs.
void Server::SaveWaveParameter::run(Server& server) {
    std::uint32_t progress = ProgressValue_ErrorEnd;
    auto result = server.saveWaveImage(clientPortIndex, *file, sourceWaveform, keybankIndex, progress);
    const auto* disk = file->getDiskFile();
    if (result == ContRes_Success && progress == ProgressValue_End && disk) result = disk->save();
    // If disk->save() fails after a complete image, End becomes ErrorEnd here and the next line
    // removes the file. A cancelled save keeps CancelEnd.
    if (result != ContRes_Success && progress != ProgressValue_CancelEnd) progress = ProgressValue_ErrorEnd;
    if (progress != ProgressValue_End) File::remove(file->getFilename());
    server.sendSaveProgress(clientPortIndex, getProjectId(), progress, result, true);
}

void Server::LoadWaveParameter::run(Server& server) {
    const auto result = server.loadWaveImage(clientPortIndex, *file, waveIdLeft, waveIdRight,
                                             destinationWaveform, value1, value2);
    // A failed load gives back the room that was taken for it. Either id may be void.
    if (result != ContRes_Success)
        for (const auto id : {waveIdLeft, waveIdRight})
            if (id != WaveId_Void) server.releaseWaveId(id);
    server.overwriteConfiguration(ContType_Waveform, true);
    const std::lock_guard lock(*server.getEventPortManager());
    server.notifyClient(cmsName, EvtTyp_PostLoadWaveform);
}

} // namespace ContSrv
