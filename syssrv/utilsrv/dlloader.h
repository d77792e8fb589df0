#pragma once

#include "syssrv/evtsrv/eventportmanager.h"

#include <cstdint>

namespace UtilSrv {

// A dynamic library, for as long as this object lives. What fails is reported, and answered with 0.
class SONORAK_TARNSYSSRV_EXPORT DLLoader {
public:
    DLLoader() = default;
    explicit DLLoader(const char* file) { open(file); }
    DLLoader(const DLLoader&) = delete;
    DLLoader& operator=(const DLLoader&) = delete;
    virtual ~DLLoader() { close(); }

    void open(const char* file);
    void close();
    std::uintptr_t function(const char* name) const;
    void setHandle(void* handle) { m_handle = handle; }
    void* getHandle() const { return m_handle; }

protected:
    template <typename Function>
    Function functionAs(const char* name) const {
        return reinterpret_cast<Function>(function(name));
    }

private:
    void* m_handle = nullptr;
};

// A library that finds the ports of other processes.
class SONORAK_TARNSYSSRV_EXPORT PortFinderLoader : public DLLoader {
public:
    using DLLoader::DLLoader;

    EvtSrv::PortFinder* createPortFinder();
    void destroyPortFinder(EvtSrv::PortFinder* finder);
};

} // namespace UtilSrv
