#pragma once

#include "syssrv/utilsrv/applicationmanager.h"
#include "syssrv/utilsrv/dlloader.h"
#include "syssrv/utilsrv/thread.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// Runs components without the editor: each in the loop of a manager, which has a thread of its own.
namespace UtilSrv {

// A component: how it starts, with its arguments, and how it ends. What its start returns is given to its
// end.
class SONORAK_TARNSYSSRV_EXPORT LauncherAppInvoker {
public:
    using Init = void* (*)(int count, char** arguments, ApplicationManager* manager);
    using Fin = void (*)(void* handle);

    // The arguments' texts stay the caller's.
    LauncherAppInvoker(const char* name, int count, char** arguments)
        : m_name(name), m_arguments(arguments, arguments + count) {}
    LauncherAppInvoker(const LauncherAppInvoker&) = delete;
    LauncherAppInvoker& operator=(const LauncherAppInvoker&) = delete;
    virtual ~LauncherAppInvoker() = default;

    virtual void init(ApplicationManager* manager) = 0;
    virtual void fin() = 0;

protected:
    void call(Init init, ApplicationManager* manager) {
        if (init) m_handle = init(static_cast<int>(m_arguments.size()), m_arguments.data(), manager);
    }
    void call(Fin fin) {
        if (fin) fin(m_handle);
    }

    std::string m_name;

private:
    std::vector<char*> m_arguments;
    void* m_handle = nullptr;
};

class SONORAK_TARNSYSSRV_EXPORT LauncherStaticAppInvoker : public LauncherAppInvoker {
public:
    LauncherStaticAppInvoker(const char* name, int count, char** arguments, Init init, Fin fin)
        : LauncherAppInvoker(name, count, arguments), m_init(init), m_fin(fin) {}

    void init(ApplicationManager* manager) override { call(m_init, manager); }
    void fin() override { call(m_fin); }

private:
    Init m_init;
    Fin m_fin;
};

// A component in a library of its own, beside the launcher's: "name.so" with the functions name_init and
// name_fin.
class SONORAK_TARNSYSSRV_EXPORT LauncherDynamicAppInvoker : public LauncherAppInvoker, public DLLoader {
public:
    LauncherDynamicAppInvoker(const char* name, int count, char** arguments);

    void init(ApplicationManager* manager) override;
    void fin() override;
};

// The components of one loop.
class SONORAK_TARNSYSSRV_EXPORT LauncherApplicationManager : public ApplicationManager {
public:
    // What ports call themselves starts with a text of this manager's own.
    explicit LauncherApplicationManager(std::uint32_t flags = EvtSrv::ConBehave_Default);
    ~LauncherApplicationManager() override;

    void setPortName(const char* name) { getEventPortManager()->setUniqueName(name); }
    void setPriority(_PolicyType policy, _PriorityType priority, int offset);
    void setLoopPeriod(int milliseconds) { m_loopPeriod = milliseconds; }

    void addAppInvoker(std::unique_ptr<LauncherAppInvoker> invoker) {
        m_invokers.push_back(std::move(invoker));
    }
    std::uint32_t getAppInvokerSum() const { return static_cast<std::uint32_t>(m_invokers.size()); }
    void invokeInit();
    void invokeFin();

    void initPortFinder(PortFinderLoader& loader);
    void finPortFinder(PortFinderLoader& loader);

    // On the loop's thread, when its components have ended.
    virtual void notifyExitLoop() {}

private:
    friend class LauncherStarter;

    // Starts the components, and the loop on a thread.
    void start();
    // Ends the loop, and waits until its components have ended.
    void stop();
    static void* launcher_loop(void* manager);

    static std::atomic<int> uniqueIdCounter;

    std::vector<std::unique_ptr<LauncherAppInvoker>> m_invokers;
    EvtSrv::PortFinder* m_portFinder = nullptr;
    _PolicyType m_policy = PolicyType_Normal;
    _PriorityType m_priority = PriorityType_Normal;
    int m_priorityOffset = 0;
    int m_loopPeriod = defaultLoopPeriod;
    std::unique_ptr<Thread> m_loopThread;
};

// Runs several managers. They and the loader, which may be null, outlive it.
class SONORAK_TARNSYSSRV_EXPORT LauncherStarter {
public:
    using Managers = std::vector<LauncherApplicationManager*>;

    LauncherStarter(Managers managers, PortFinderLoader* loader);
    LauncherStarter(const LauncherStarter&) = delete;
    LauncherStarter& operator=(const LauncherStarter&) = delete;
    ~LauncherStarter();

    void loop();
    void exitLoop();

private:
    Managers m_managers;
    PortFinderLoader* m_loader;
};

} // namespace UtilSrv
