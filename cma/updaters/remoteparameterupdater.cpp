/*
 * Connects the leaves of the remote control template with updaters that send their changes, using
 * the address and spec tables for remote parameters. One updater and one spec serve the same kind
 * of leaf in all controllers, so the spec has to be initialized for a leaf before it writes that
 * leaf's data.
 */
#include "cma/updaters/remoteparameterupdater.h"

#include "cma/models/remoteparametermodel.h"
#include "cma/tables/sysexaddresses.h"
#include "cma/tables/sysexsizes.h"

namespace CMA {

void RemoteControllerIdSysExSpecIfTable::init(ModelSrv::ModelPart* part, std::uint32_t state) {
    // The base class goes first with its own preparation. Afterwards m_id points at the text of
    // this leaf, which setValue() reads without being told the leaf again.
    NumberedSpecInterface::init(part, state);
    m_id = static_cast<const char*>(part->getMemory(ModelSrv::ModelPartIndex_All));
}

void RemoteControllerIdSysExSpecIfTable::setValue(std::uint32_t, std::uint16_t, SysExMessageBuffer& message,
                                                  std::uint32_t) const {
    // The count is fixed, whatever the length of the text: "AB" goes out as A, B and seven zeros.
    // The memory behind m_id must therefore hold at least nine characters.
    constexpr int Length = 9; // and the leaf has zeros behind the text
    for (int i = 0; i < Length; ++i) message.setData(static_cast<std::uint8_t>(m_id[i]), 1);
}

RemoteParameterUpdater::RemoteParameterUpdater(Assistant* assistant, SysExMessageBuffer* sysExBuffer)
    : m_templateNameSpec(sysExRemoteTemplateNameAddrTable), m_vstiNameSpec(sysExRemoteVSTiNameAddrTable),
      m_controllerNameSpec(sysExRemoteControllerNameAddrTable),
      m_controllerIdSpec(sysExRemoteControllerIdAddrTable),
      m_commonSpec(sysExRemoteCommonParam8AddrTable, sysExRemoteCommonParam8SpecTable),
      m_controllerSpec(sysExRemoteControllerParam8AddrTable, sysExRemoteControllerParam8SpecTable),
      m_templateName(m_templateNameSpec, assistant, sysExBuffer, SendOption_Remote),
      m_vstiName(m_vstiNameSpec, assistant, sysExBuffer, SendOption_Remote),
      m_common(m_commonSpec, assistant, sysExBuffer, SendOption_Remote),
      m_controllerName(m_controllerNameSpec, assistant, sysExBuffer, SendOption_Remote),
      m_controllerId(m_controllerIdSpec, assistant, sysExBuffer, SendOption_Remote),
      m_controller(m_controllerSpec, assistant, sysExBuffer, SendOption_Remote) {
    auto& remote = *assistant->getRemoteModel();
    m_templateName.watch(remote.common.templateName);
    m_vstiName.watch(remote.common.vstiName);
    m_common.watch(remote.common.param8);
    // The same three updaters watch one leaf each per controller, so their number doesn't grow
    // with getControllerSum().
    for (std::uint16_t i = 0; i < remote.getControllerSum(); ++i) {
        auto& controller = *remote.controllers.getElement(i);
        m_controllerName.watch(controller.parameterName);
        m_controllerId.watch(controller.parameterId);
        m_controller.watch(controller.param8);
    }
}

} // namespace CMA
