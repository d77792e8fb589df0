#pragma once

#include "syssrv/evtsrv/eventportmanager.h"
#include "syssrv/utilsrv/timer.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

namespace UtilSrv {

class Application;

// The port manager of a program without windows, and the loop that runs its events.
//
// Before the port manager reads its settings, each NAME=value in the section "SYSTEM SERVICE" of the file
// "okr.ini" in the current folder sets a variable of the environment, if the file belongs to the user.
class SONORAK_TARNSYSSRV_EXPORT ApplicationManager {
public:
    static constexpr int defaultLoopPeriod = 10;

    explicit ApplicationManager(std::uint32_t flags = EvtSrv::ConBehave_Default);
    ApplicationManager(const ApplicationManager&) = delete;
    ApplicationManager& operator=(const ApplicationManager&) = delete;
    virtual ~ApplicationManager() = default;

    // Ends the port manager.
    void finish() { m_portManager.reset(); }
    EvtSrv::EventPortManager* getEventPortManager() const { return m_portManager.get(); }

    void addApplication(Application* application) { m_applications.push_back(application); }
    void removeApplication(Application* application) { m_applications.erase(application); }
    std::uint32_t getApplicationSum() const { return static_cast<std::uint32_t>(m_applications.size()); }

    // The texts stay the caller's.
    void registerExtensionLibrary(const char* name, const char* library) {
        m_extensionLibraries.emplace_back(name, library);
    }
    // Null for a name that isn't registered.
    const char* getExtensionLibrary(const char* name) const;
    std::uint32_t getExtensionLibrarySum() const {
        return static_cast<std::uint32_t>(m_extensionLibraries.size());
    }

    // Runs until exitLoop(), or until no application asks for another turn. Every pass counts as one period,
    // in milliseconds. With `quiet`, applications get no turn while ports are held.
    void loop(int period, bool quiet);
    // For any thread.
    void exitLoop() { m_running = false; }

protected:
    // The two halves of loop(), so that an exitLoop() between them counts.
    void allowLoop() { m_running = true; }
    void runLoop(int period, bool quiet);

private:
    bool runApplications(int period);

    EvtSrv::SteadyList<Application*> m_applications;
    std::unique_ptr<EvtSrv::EventPortManager> m_portManager;
    std::atomic<bool> m_running = false;
    std::vector<std::pair<const char*, const char*>> m_extensionLibraries;
};

// What takes turns in a loop, with timers of its own.
class SONORAK_TARNSYSSRV_EXPORT Application {
public:
    explicit Application(ApplicationManager* manager) : m_manager(manager) { manager->addApplication(this); }
    Application(const Application&) = delete;
    Application& operator=(const Application&) = delete;
    virtual ~Application() { m_manager->removeApplication(this); }

    // One turn. The answer is whether the application wants another one.
    virtual bool loopBack() { return false; }
    virtual void exitLoop() { m_looping = false; }
    virtual void initLoop() { m_looping = true; }
    virtual bool tick() { return m_looping = m_looping && loopBack(); }

    // A turn, and the time that has passed for the timers.
    bool tick(int elapsed);
    TimerManager* getTimerManager() { return &m_timers; }
    ApplicationManager* getApplicationManager() const { return m_manager; }

private:
    ApplicationManager* m_manager;
    TimerManager m_timers;
    bool m_looping = false;
};

} // namespace UtilSrv
