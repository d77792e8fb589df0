/*
 * Declares the sender for the remote control template, along with the specs and updaters that it
 * is put together from. A spec describes how a kind of leaf becomes a message, and an updater
 * watches leaves and uses its spec when they change. Most of the types are aliases of general
 * ones; only the id of a controller needs a class, because its text is sent whole.
 */
#pragma once

#include "cma/updaters/markingupdaters.h"
#include "cma/updaters/sysexspecinterfaces.h"

namespace CMA {

using RemoteTemplateNameSysExSpecIfTable = NameSpecInterface;
using RemoteVSTiNameSysExSpecIfTable = NameSpecInterface;
using RemoteControllerNameSysExSpecIfTable = NumberedSpecInterface<NameSpecInterface>;
using RemoteControllerParamSysExSpecIfTable = NumberedSpecInterface<MIDIMeassageSpecInterface<std::uint8_t>>;

// The id of the parameter that a controller moves. Its first character takes the others along.
class SONORAK_TARNCMA_EXPORT RemoteControllerIdSysExSpecIfTable
    : public RemoteControllerNameSysExSpecIfTable {
public:
    using NumberedSpecInterface::NumberedSpecInterface;

    // Has to run before setValue(), which reads through the pointer that is set here.
    void init(ModelSrv::ModelPart* part, std::uint32_t state) override;
    // Writes the whole id from the leaf, so the state, index and value passed in play no part.
    void setValue(std::uint32_t state, std::uint16_t index, SysExMessageBuffer& message,
                  std::uint32_t value) const override;

private:
    // Borrowed from the leaf, not owned. It is null until init() and then follows the leaf
    // initialized last.
    const char* m_id = nullptr;
};

using RemoteTemplateNameConvertUpdater = RemoteUpdater<StringUpdaterToSendMIDIMeassage>;
using RemoteVSTiNameConvertUpdater = RemoteTemplateNameConvertUpdater;
using RemoteControllerNameConvertUpdater = RemoteTemplateNameConvertUpdater;
using RemoteControllerIdConvertUpdater = RemoteTemplateNameConvertUpdater;
using RemoteCommonParam8ConvertUpdater = RemoteUpdater<UpdaterToSendMIDIMeassage<std::uint8_t>>;
using RemoteControllerParam8ConvertUpdater = RemoteCommonParam8ConvertUpdater;

// Sends what changes in the template for remote control, from its construction on.
class SONORAK_TARNCMA_EXPORT RemoteParameterUpdater {
public:
    // The assistant must have its remote model by now, since the constructor dereferences it to
    // reach the leaves.
    RemoteParameterUpdater(Assistant* assistant, SysExMessageBuffer* sysExBuffer);

private:
    // Members are constructed in the order of their declaration. The specs stand before the
    // updaters because these receive them in their constructors.
    RemoteTemplateNameSysExSpecIfTable m_templateNameSpec;
    RemoteVSTiNameSysExSpecIfTable m_vstiNameSpec;
    RemoteControllerNameSysExSpecIfTable m_controllerNameSpec;
    RemoteControllerIdSysExSpecIfTable m_controllerIdSpec;
    MIDIMeassageSpecInterface<std::uint8_t> m_commonSpec;
    RemoteControllerParamSysExSpecIfTable m_controllerSpec;

    RemoteTemplateNameConvertUpdater m_templateName;
    RemoteVSTiNameConvertUpdater m_vstiName;
    RemoteCommonParam8ConvertUpdater m_common;
    RemoteControllerNameConvertUpdater m_controllerName;
    RemoteControllerIdConvertUpdater m_controllerId;
    RemoteControllerParam8ConvertUpdater m_controller;
};

} // namespace CMA
