#include "syssrv/utilsrv/dlloader.h"

#include "base/ydebug.h"
#include "platform/module.h"

#include <cerrno>
#include <utility>

namespace UtilSrv {

void DLLoader::open(const char* file) {
    close();
    errno = 0;
    m_handle = loadLibrary(file);
    if (!m_handle)
        BSTD::YDebug::dumpError("DLLoader failed to open library [%s] / error [%d].\n", file, errno);
}

void DLLoader::close() {
    if (m_handle) unloadLibrary(std::exchange(m_handle, nullptr));
}

std::uintptr_t DLLoader::function(const char* name) const {
    if (!m_handle) return 0;
    errno = 0;
    auto* address = libraryFunction(m_handle, name);
    if (!address)
        BSTD::YDebug::dumpError("DLLoader failed to get function [%s] / error [%d].\n", name, errno);
    return reinterpret_cast<std::uintptr_t>(address);
}

EvtSrv::PortFinder* PortFinderLoader::createPortFinder() {
    const auto create = functionAs<EvtSrv::PortFinder* (*)()>("launcher_createPortFinder");
    return create ? create() : nullptr;
}

void PortFinderLoader::destroyPortFinder(EvtSrv::PortFinder* finder) {
    const auto destroy = functionAs<void (*)(EvtSrv::PortFinder*)>("launcher_destroyPortFinder");
    if (destroy) destroy(finder);
}

} // namespace UtilSrv
