#include "syssrv/utilsrv/launcher.h"

#include "platform/module.h"

#include <mutex>
#include <ranges>

namespace UtilSrv {

namespace {

constexpr int anchor = 0; // lies in this library

} // namespace

std::atomic<int> LauncherApplicationManager::uniqueIdCounter = 0;

LauncherDynamicAppInvoker::LauncherDynamicAppInvoker(const char* name, int count, char** arguments)
    : LauncherAppInvoker(name, count, arguments),
      DLLoader((moduleDirectory(&anchor) / (m_name + ".so")).c_str()) {}

void LauncherDynamicAppInvoker::init(ApplicationManager* manager) {
    call(functionAs<Init>((m_name + "_init").c_str()), manager);
}

void LauncherDynamicAppInvoker::fin() {
    call(functionAs<Fin>((m_name + "_fin").c_str()));
}

LauncherApplicationManager::LauncherApplicationManager(std::uint32_t flags) : ApplicationManager(flags) {
    getEventPortManager()->addUniqueName(std::to_string(uniqueIdCounter++) + "-");
}

LauncherApplicationManager::~LauncherApplicationManager() {
    stop();
    finish(); // before the libraries go that its ports come from
    while (!m_invokers.empty()) m_invokers.pop_back();
}

void LauncherApplicationManager::setPriority(_PolicyType policy, _PriorityType priority, int offset) {
    m_policy = policy;
    m_priority = priority;
    m_priorityOffset = offset;
}

void LauncherApplicationManager::invokeInit() {
    for (const auto& invoker : m_invokers) invoker->init(this);
}

void LauncherApplicationManager::invokeFin() {
    for (const auto& invoker : std::views::reverse(m_invokers)) invoker->fin();
}

void LauncherApplicationManager::initPortFinder(PortFinderLoader& loader) {
    m_portFinder = loader.createPortFinder();
    if (m_portFinder) getEventPortManager()->setPortFinder(m_portFinder);
}

void LauncherApplicationManager::finPortFinder(PortFinderLoader& loader) {
    if (!m_portFinder) return;
    getEventPortManager()->clearPortFinder(m_portFinder);
    loader.destroyPortFinder(std::exchange(m_portFinder, nullptr));
}

void LauncherApplicationManager::start() {
    {
        const std::lock_guard lock(*getEventPortManager());
        invokeInit();
    }
    allowLoop(); // here, so that stop() counts from now on
    m_loopThread = std::make_unique<Thread>(launcher_loop, this, m_policy, m_priority, m_priorityOffset);
}

void LauncherApplicationManager::stop() {
    exitLoop();
    if (m_loopThread) m_loopThread->join(nullptr);
    m_loopThread.reset();
}

void* LauncherApplicationManager::launcher_loop(void* manager) {
    auto& self = *static_cast<LauncherApplicationManager*>(manager);
    self.runLoop(self.m_loopPeriod, true);
    // Without the lock: a component may wait for threads of its own that need it to end.
    self.invokeFin();
    self.notifyExitLoop();
    return nullptr;
}

LauncherStarter::LauncherStarter(Managers managers, PortFinderLoader* loader)
    : m_managers(std::move(managers)), m_loader(loader) {
    if (!m_loader) return;
    for (auto* manager : m_managers) manager->initPortFinder(*m_loader);
}

LauncherStarter::~LauncherStarter() {
    exitLoop();
    if (!m_loader) return;
    for (auto* manager : std::views::reverse(m_managers)) manager->finPortFinder(*m_loader);
}

void LauncherStarter::loop() {
    for (auto* manager : m_managers) manager->start();
}

void LauncherStarter::exitLoop() {
    for (auto* manager : std::views::reverse(m_managers)) manager->stop();
}

} // namespace UtilSrv
