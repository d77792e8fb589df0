#pragma once

#include "cma/export.h"
#include "syssrv/modelsrv/modelroot.h"

#include <memory>

namespace CMA {

// The root of every model of the instrument. While it is read-only, it answers the writes of clients without
// applying them; what its own process writes directly still applies.
class SONORAK_TARNCMA_EXPORT CustomModelRoot : public ModelSrv::ModelRoot {
public:
    using ModelRoot::ModelRoot;

    bool isReadOnly() const { return m_readOnly; }
    void setupReadOnly() { m_readOnly = true; }
    void cancelReadOnly() { m_readOnly = false; }
    void enableReadOnly(bool enable) { m_readOnly = enable; }

    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, ModelSrv::MemoryHolder* holder,
                              ModelSrv::MemoryHolder* reply) override;

private:
    bool m_readOnly = false;
};

// Owns a model that serves others: stops it, and deletes it unless one of its clients still has a reference.
struct ModelReleaser {
    void operator()(ModelSrv::ModelRoot* model) const {
        model->stop(true);
        ModelSrv::ModelRoot::releaseModel(model);
    }
};
template <typename Model>
using ModelPtr = std::unique_ptr<Model, ModelReleaser>;

} // namespace CMA
