/*
 * Drops Model_Set events while the model is read-only but reports success, so the sender cannot
 * tell that nothing was written.
 */
#include "cma/models/custommodelroot.h"

namespace CMA {

std::uint32_t CustomModelRoot::receiveMain(const char* sender, std::uint32_t eventType,
                                           ModelSrv::MemoryHolder* holder, ModelSrv::MemoryHolder* reply) {
    if (m_readOnly && eventType == EvtTyp_Model_Set) return EvtSrv::EvtRes_Success;
    return ModelRoot::receiveMain(sender, eventType, holder, reply);
}

} // namespace CMA
