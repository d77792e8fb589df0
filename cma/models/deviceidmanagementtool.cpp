/*
 * Holds a copy of one system parameter: the constructor reads it, and after registerToModel()
 * update() replaces it whenever the model reports that element.
 */
#include "cma/models/deviceidmanagementtool.h"

#include "cma/models/systemparametermodel.h"
#include "cma/tables/elements.h"

namespace CMA {

using SystemParam8::DeviceNumber;

DeviceIdManagementTool::DeviceIdManagementTool(SystemParameterModel* system)
    : m_system(system), m_setting(system->system.param8.value(DeviceNumber)) {}

DeviceIdManagementTool::~DeviceIdManagementTool() {
    if (m_registered) m_system->system.param8.removeUpdater(this, false);
}

void DeviceIdManagementTool::registerToModel() {
    if (m_registered) return;
    m_registered = true;
    // Registers for the whole block, which is why update() has to pick out its own element.
    m_system->system.param8.addUpdater(this, true, ModelSrv::ModelPartIndex_All);
}

void DeviceIdManagementTool::update(ModelSrv::ModelPart*, const std::uint8_t& value, std::uint16_t element) {
    if (element == DeviceNumber) m_setting = value;
}

} // namespace CMA
