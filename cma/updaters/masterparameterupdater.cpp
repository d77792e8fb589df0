/*
 * Connects the master model to the instrument, with one spec and one updater each for the name,
 * the common parameters and the zones. Once the constructor has run, the watched blocks drive the
 * sending.
 */
#include "cma/updaters/masterparameterupdater.h"

#include "cma/models/masterparametermodel.h"
#include "cma/tables/sysexaddresses.h"
#include "cma/tables/sysexsizes.h"

namespace CMA {

MasterParameterUpdater::MasterParameterUpdater(Assistant* assistant, SysExMessageBuffer* sysExBuffer)
    : m_nameSpec(sysExMasterNameAddrTable),
      m_commonSpec(sysExMasterCommonParam8AddrTable, sysExMasterCommonParam8SpecTable),
      m_zoneSpec(sysExMasterZoneParam8AddrTable, sysExMasterZoneParam8SpecTable),
      m_name(m_nameSpec, assistant, sysExBuffer), m_common(m_commonSpec, assistant, sysExBuffer),
      m_zone(m_zoneSpec, assistant, sysExBuffer) {
    auto& master = *assistant->getMasterModel();
    m_name.watch(master.common.name);
    m_common.watch(master.common.param8);
    // All zones share one updater and one spec, so the spec has to tell from the block which zone
    // is meant.
    for (std::uint16_t i = 0; i < master.getZoneSum(); ++i) m_zone.watch(master.zone.getElement(i)->param8);
}

} // namespace CMA
