/*
 * Opens the message model as its server or as a client, and ties a receiver to the id for as long
 * as it lives.
 */
#include "cma/models/messagemodel.h"

namespace CMA {

MessageModelInterface::MessageModelInterface(EvtSrv::EventPortManager* manager, const char* name,
                                             bool asServer) {
    auto* served = asServer ? nullptr : ModelSrv::ModelRoot::getModelClientProxy(manager, name);
    m_model = static_cast<MessageModel*>(served);
    // A client that found no model goes on and starts one of its own, without the name.
    if (m_model) return;
    m_model = new MessageModel(manager);
    if (asServer)
        m_model->startAsServer(name, true, nullptr);
    else
        m_model->start(false);
}

MessageModelInterface::~MessageModelInterface() {
    ModelSrv::ModelRoot::releaseModel(m_model);
}

MessageReceiver::MessageReceiver(EvtSrv::EventPortManager* manager, const char* name)
    : MessageModelInterface(manager, name, false) {
    m_model->id.addUpdater(this, false, ModelSrv::ModelPartIndex_All);
}

MessageReceiver::~MessageReceiver() {
    // Must happen here, while the base class still holds the model that its destructor releases.
    m_model->id.removeUpdater(this, false);
}

} // namespace CMA
