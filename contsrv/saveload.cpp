#include "contsrv/saveloadjobs.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <mutex>

namespace ContSrv {

void Server::wakeupSaveLoadThread(std::unique_ptr<Parameter> job) {
    {
        const std::lock_guard lock(*getEventPortManager());
        m_runningProjects.insert(job->getProjectId());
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

void* Server::saveLoadThread(void* server) {
    auto& self = *static_cast<Server*>(server);
    while (const auto job = self.popSaveLoadParameter()) job->run(self);
    return nullptr;
}

void Server::stop() {
    if (!m_saveLoadWorker) return;
    queueJob(nullptr);
    m_saveLoadWorker->join(nullptr);
    m_saveLoadWorker.reset();
}

bool Server::getCancelFlag(std::uint32_t projectId) {
    const std::lock_guard lock(*getEventPortManager());
    return m_cancelledProjects.contains(projectId);
}

std::uint32_t Server::cancelProject(std::uint32_t projectId) {
    const std::lock_guard lock(*getEventPortManager());
    if (!m_runningProjects.contains(projectId)) return ContRes_DoNothing;
    m_cancelledProjects.insert(projectId);
    return ContRes_Success;
}

bool Server::isProjectRunning() {
    const std::lock_guard lock(*getEventPortManager());
    return !m_runningProjects.empty();
}

void Server::sendLoadProgress(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t progress,
                              std::uint32_t result, std::uint32_t contentNumber, bool lock) {
    EvtSrv::MemoryHolder event;
    for (const auto item : {projectId, progress, contentNumber, result}) event.write(item);
    sendProgress(EvtTyp_ProgressLoad, event, clientPortIndex, projectId, progress, lock);
}

void Server::sendSaveProgress(std::uint32_t clientPortIndex, std::uint32_t projectId, std::uint32_t progress,
                              std::uint32_t result, bool lock) {
    EvtSrv::MemoryHolder event;
    for (const auto item : {projectId, progress, result}) event.write(item);
    sendProgress(EvtTyp_ProgressSave, event, clientPortIndex, projectId, progress, lock);
}

void Server::sendProgress(std::uint32_t eventType, EvtSrv::MemoryHolder& event, std::uint32_t clientPortIndex,
                          std::uint32_t projectId, std::uint32_t progress, bool lock) {
    std::unique_lock guard(*getEventPortManager(), std::defer_lock);
    if (lock) guard.lock();
    sendClientPort(clientPortIndex, eventType, &event, nullptr, EvtSrv::EvtBehave_Void);
    if (progress != ProgressValue_End && progress != ProgressValue_CancelEnd &&
        progress != ProgressValue_ErrorEnd)
        return;
    if (!lock) guard.lock();
    m_runningProjects.erase(projectId);
    m_cancelledProjects.erase(projectId);
}

void Server::SaveProjectParameter::run(Server&) {
    project->setPortIndex(clientPortIndex);
    project->writeVSFCubeFile();
}

void Server::SaveWaveParameter::run(Server& server) {
    std::uint32_t progress = 0;
    const auto result = server.saveWaveImage(clientPortIndex, *file, sourceWaveform, keybankIndex, progress);
    if (result == ContRes_Success && progress == ProgressValue_End) return;
    const auto path = file->getFilename();
    file.reset();
    File::remove(path);
}

void Server::LoadWaveParameter::run(Server& server) {
    server.loadWaveImage(clientPortIndex, *file, waveIdLeft, waveIdRight, destinationWaveform, value1,
                         value2);
    server.overwriteConfiguration(ContType_Waveform, true);
    const std::lock_guard lock(*server.getEventPortManager());
    server.notifyClient(cmsName, EvtTyp_PostLoadWaveform);
}

} // namespace ContSrv
