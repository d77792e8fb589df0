#include "syssrv/utilsrv/applicationmanager.h"

#include "platform/environment.h"
#include "platform/ownfile.h"

#include <algorithm>
#include <mutex>
#include <sstream>
#include <string>
#include <string_view>

namespace UtilSrv {

namespace {

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view space = " \t\r";
    const auto first = text.find_first_not_of(space);
    if (first == text.npos) return {};
    return text.substr(first, text.find_last_not_of(space) - first + 1);
}

void setVariablesFrom(const std::string& settings) {
    std::istringstream lines(settings);
    bool counts = false;
    for (std::string line; std::getline(lines, line);) {
        const auto entry = trimmed(line);
        if (entry.starts_with('[')) counts = entry == "[SYSTEM SERVICE]";
        const auto equals = entry.find('=');
        if (!counts || entry.starts_with(';') || equals == 0 || equals == entry.npos) continue;
        setEnvironmentVariable(std::string(trimmed(entry.substr(0, equals))),
                               std::string(trimmed(entry.substr(equals + 1))));
    }
}

} // namespace

ApplicationManager::ApplicationManager(std::uint32_t flags) {
    if (const auto settings = readOwnFile("okr.ini")) setVariablesFrom(*settings);
    m_portManager = std::make_unique<EvtSrv::EventPortManager>(flags);
}

const char* ApplicationManager::getExtensionLibrary(const char* name) const {
    const auto found = std::ranges::find_if(
        m_extensionLibraries, [&](const auto& entry) { return std::string_view(entry.first) == name; });
    return found == m_extensionLibraries.end() ? nullptr : found->second;
}

void ApplicationManager::loop(int period, bool quiet) {
    allowLoop();
    runLoop(period, quiet);
}

void ApplicationManager::runLoop(int period, bool quiet) {
    m_applications.forEach([](Application* application) { application->initLoop(); });
    const std::lock_guard lock(*m_portManager);
    for (bool goesOn = true; m_running && goesOn;) {
        m_portManager->receiveEvent(period);
        if (!m_applications.empty() && !(quiet && m_portManager->isHold())) goesOn = runApplications(period);
        m_portManager->finishActiveTerm(period);
    }
}

bool ApplicationManager::runApplications(int period) {
    bool goesOn = false;
    m_applications.forEach([&](Application* application) { goesOn = application->tick(period) || goesOn; });
    return goesOn;
}

bool Application::tick(int elapsed) {
    const bool goesOn = tick();
    m_timers.tick(elapsed);
    return goesOn;
}

} // namespace UtilSrv
