/*
 * Connects to the kernel event model as server or client, and lets a receiver listen to its param8
 * block while it lives.
 */
#include "cma/models/kerneleventmodel.h"

namespace CMA {

namespace {

constexpr const char* ModelName = "Model_KernelEvent";

} // namespace

KernelEventModelInterface::KernelEventModelInterface(EvtSrv::EventPortManager* manager, bool asServer) {
    auto* served = asServer ? nullptr : ModelSrv::ModelRoot::getModelClientProxy(manager, ModelName);
    // A client uses the model it is handed, if there is one; a server gets null here and always
    // creates its own.
    m_model = static_cast<KernelEventModel*>(served);
    if (m_model) return;
    m_model = new KernelEventModel(manager);
    if (asServer) {
        m_model->startAsServer(ModelName, true, nullptr);
        // Only a server writes the standard values; a client leaves param8 as it is.
        for (std::uint16_t i = 0; i < m_model->param8.getElementSum(); ++i)
            setParam8(i, kernelEventParam8limit[i].standard);
    } else {
        m_model->startAsClient(ModelName, ModelSrv::ModelRoot::CachePeriod_Stop, EvtSrv::ConBehave_Void);
    }
}

KernelEventModelInterface::~KernelEventModelInterface() {
    ModelSrv::ModelRoot::releaseModel(m_model);
}

KernelEventReceiver::KernelEventReceiver(EvtSrv::EventPortManager* manager)
    : KernelEventModelInterface(manager, false) {
    m_model->param8.addUpdater(this, false, ModelSrv::ModelPartIndex_All);
}

KernelEventReceiver::~KernelEventReceiver() {
    // Runs ahead of the base destructor, which releases the model.
    m_model->param8.removeUpdater(this, false);
}

} // namespace CMA
