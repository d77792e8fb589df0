/*
 * Sets up the nodes of a remote template and passes switches on to them. Initializing goes through
 * the common node and then each controller, texts and parameters alike. The reflect and update
 * switches reach only the param8 blocks, so a new block must be added to both loops or calls as
 * well as to initialize.
 */
#include "cma/models/remoteparametermodel.h"

namespace CMA {

RemoteParameterModel::CommonNode::CommonNode(ModelSrv::ModelPart* parent, const char* name)
    : ModelNode(parent, name), templateName(this, "templateName"), vstiName(this, "vstiName"),
      param8(this, "param8", &m_param8Spec) {}

void RemoteParameterModel::CommonNode::initialize(bool force) {
    // Exactly 13 characters, all that the leaf's 14 leave beside the terminating zero.
    templateName.setString("init template", force);
    vstiName.setString("", force);
    param8.initialize(force);
}

RemoteParameterModel::ControllerNode::ControllerNode(ModelSrv::ModelPart* parent, const char* name)
    : ModelNode(parent, name), parameterName(this, "parameterName"), parameterId(this, "parameterId"),
      param8(this, "param8", &m_param8Spec) {}

void RemoteParameterModel::ControllerNode::initialize(bool force) {
    parameterName.setString("init", force);
    // Nine digits, which fill the leaf of 10; a longer default needs a larger leaf.
    parameterId.setString("200000000", force);
    param8.initialize(force);
}

void RemoteParameterModel::initialize(bool force) {
    common.initialize(force);
    for (std::uint16_t i = 0; i < getControllerSum(); ++i) controllers.getElement(i)->initialize(force);
}

void RemoteParameterModel::enableReflect(bool enable) {
    common.param8.enableReflect(enable);
    for (std::uint16_t i = 0; i < getControllerSum(); ++i)
        controllers.getElement(i)->param8.enableReflect(enable);
}

void RemoteParameterModel::enableUpdate(bool enable) {
    common.param8.enableUpdate(enable);
    for (std::uint16_t i = 0; i < getControllerSum(); ++i)
        controllers.getElement(i)->param8.enableUpdate(enable);
}

} // namespace CMA
