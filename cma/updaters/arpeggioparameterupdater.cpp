/*
 * Connects the arpeggio model to the instrument. Four specs, two for the common blocks and two for
 * the parts' blocks, hold the addresses for every mode, and four updaters send with them. The
 * constructor does all the work: it builds the specs, gives them the assistant and then has the
 * updaters watch the model.
 */
#include "cma/updaters/arpeggioparameterupdater.h"

#include "cma/models/arpeggioparametermodel.h"
#include "cma/tables/sysexaddresses.h"
#include "cma/tables/sysexsizes.h"

namespace CMA {

// Each spec takes its address tables in the order performance, multi, normal voice, drum voice,
// followed by one spec table for all of them. Swapped tables of the same type would still compile
// but address the wrong mode.
ArpeggioParameterUpdater::ArpeggioParameterUpdater(Assistant* assistant, SysExMessageBuffer* sysExBuffer)
    : m_common8Spec(sysExPerfArpCommonParam8AddrTable, sysExMultiArpCommonParam8AddrTable,
                    sysExNormalVoiceArpCommonParam8AddrTable, sysExDrumVoiceArpCommonParam8AddrTable,
                    sysExArpCommonParam8SpecTable),
      m_common16Spec(sysExPerfArpCommonParam16AddrTable, sysExMultiArpCommonParam16AddrTable,
                     sysExNormalVoiceArpCommonParam16AddrTable, sysExDrumVoiceArpCommonParam16AddrTable,
                     sysExArpCommonParam16SpecTable),
      m_part8Spec(sysExPerfArpPartParam8AddrTable, sysExMultiArpPartParam8AddrTable,
                  sysExNormalVoiceArpPartParam8AddrTable, sysExDrumVoiceArpPartParam8AddrTable,
                  sysExArpPartParam8SpecTable),
      m_part16Spec(sysExPerfArpPartParam16AddrTable, sysExMultiArpPartParam16AddrTable,
                   sysExNormalVoiceArpPartParam16AddrTable, sysExDrumVoiceArpPartParam16AddrTable,
                   sysExArpPartParam16SpecTable),
      m_common8(m_common8Spec, assistant, sysExBuffer), m_common16(m_common16Spec, assistant, sysExBuffer),
      m_part8(m_part8Spec, assistant, sysExBuffer), m_part16(m_part16Spec, assistant, sysExBuffer) {
    // The specs get the assistant before the first watch, so no change can reach an updater whose
    // spec lacks it.
    m_common8Spec.initAssistant(assistant);
    m_common16Spec.initAssistant(assistant);
    m_part8Spec.initAssistant(assistant);
    m_part16Spec.initAssistant(assistant);
    auto& arpeggio = *assistant->getArpeggioModel();
    m_common8.watch(arpeggio.common.param8);
    m_common16.watch(arpeggio.common.param16);
    // One updater per value width serves all parts: with four parts, m_part8 watches four blocks
    // and m_part16 another four.
    for (std::uint16_t part = 0; part < arpeggio.getPartSum(); ++part) {
        m_part8.watch(arpeggio.parts.getElement(part)->param8);
        m_part16.watch(arpeggio.parts.getElement(part)->param16);
    }
}

} // namespace CMA
