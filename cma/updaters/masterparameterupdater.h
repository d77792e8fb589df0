/*
 * Puts together the types that send the master program: specs that supply the addresses, and
 * updaters that send and mark the edit. MasterParameterUpdater owns both and links them to the
 * model.
 */
#pragma once

#include "cma/updaters/markingupdaters.h"
#include "cma/updaters/sysexspecinterfaces.h"

namespace CMA {

using MasterCommonNameSysExSpecInterfaceTable = NameSpecInterface;
using MasterCommonParam8SysExSpecInterfaceTable =
    PackedSpecInterface<MIDIMeassageSpecInterface<std::uint8_t>, masterCommonPacked>;
using MasterZoneParam8SysExSpecInterfaceTable =
    PackedSpecInterface<NumberedSpecInterface<MIDIMeassageSpecInterface<std::uint8_t>>, masterZonePacked>;

using MasterCommonNameConvertUpdater = MasterUpdater<StringUpdaterToSendMIDIMeassage>;
using MasterCommonParam8ConvertUpdater = MasterUpdater<UpdaterToSendMIDIMeassage<std::uint8_t>>;
using MasterZoneParam8ConvertUpdater = MasterCommonParam8ConvertUpdater;

// Sends what changes in the master program, from its construction on.
class SONORAK_TARNCMA_EXPORT MasterParameterUpdater {
public:
    // Reads the master model from the assistant at once, so the model has to exist by then.
    MasterParameterUpdater(Assistant* assistant, SysExMessageBuffer* sysExBuffer);

private:
    // The specs have to stay ahead of the updaters, which are constructed with them. In the
    // reverse order the updaters would be handed specs that don't exist yet.
    MasterCommonNameSysExSpecInterfaceTable m_nameSpec;
    MasterCommonParam8SysExSpecInterfaceTable m_commonSpec;
    MasterZoneParam8SysExSpecInterfaceTable m_zoneSpec;

    MasterCommonNameConvertUpdater m_name;
    MasterCommonParam8ConvertUpdater m_common;
    MasterZoneParam8ConvertUpdater m_zone;
};

} // namespace CMA
