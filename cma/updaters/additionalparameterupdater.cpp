/*
 * Wires the blocks of the additional model to the updaters that react to them. The constructor
 * does all the work: it builds the address and size specs, builds the updaters from these or from
 * the message tools, and then has each watch its blocks. From then on control starts in the
 * models, and nothing here is called again.
 */
#include "cma/updaters/additionalparameterupdater.h"

#include "cma/tables/sysexaddresses.h"
#include "cma/tables/sysexsizes.h"

namespace CMA {

// The specs must be declared ahead of the updaters in the class, because that order, not the one
// of this list, decides which is initialized first.
AdditionalParameterUpdater::AdditionalParameterUpdater(Assistant* assistant, SysExMessageBuffer* sysExBuffer,
                                                       SendMessageTools* tools)
    : m_commonSpec(sysExAddCommonParam8AddrTable, sysExAddCommonParam8SpecTable),
      m_partSpec(sysExAddPartParam8AddrTable, sysExAddPartParam8SpecTable),
      m_elementSpec(sysExAddElementParam8AddrTable, sysExAddElementParam8SpecTable),
      m_voiceSpec(sysExAddVoiceParam8AddrTable, sysExAddVoiceParam8SpecTable),
      m_multiSpec(sysExAddPrfrmParam8AddrTable, sysExAddMultiParam8AddrTable, sysExAddMultiParam8SpecTable),
      m_bypassSpec(sysExAddBypassParam8AddrTable, sysExAddBypassParam8SpecTable),
      m_tempoSpec(sysExAddTempoParam8AddrTable, sysExAddTempoParam8SpecTable),
      m_remoteSpec(sysExAddRemoteParam8AddrTable, sysExAddRemoteParam8SpecTable),
      m_voice(m_voiceSpec, assistant, sysExBuffer, std::uint8_t{0}, ActionStatus_VoiceTransfer),
      m_common(m_commonSpec, assistant, sysExBuffer), m_part(m_partSpec, assistant, sysExBuffer),
      m_element(m_elementSpec, assistant, sysExBuffer), m_multi(m_multiSpec, assistant, sysExBuffer),
      m_bypass(m_bypassSpec, assistant, sysExBuffer), m_tempo8(m_tempoSpec, assistant, sysExBuffer),
      m_remote(m_remoteSpec, assistant, sysExBuffer, SendOption_Remote), m_system(*tools), m_utility(*tools),
      m_tempo16(*tools), m_favorite(*tools) {
    auto& additional = *assistant->getAdditionalModel();
    m_common.watch(additional.common.param8);
    // One updater serves all parts and one all elements, so they have to find out from the changed
    // block which part or element is meant.
    for (std::uint16_t i = 0; i < AdditionalParameterModel::PartSum; ++i) {
        auto& part = *additional.parts.getElement(i);
        m_part.watch(part.param8);
        for (std::uint16_t e = 0; e < AdditionalParameterModel::ElementSum; ++e)
            m_element.watch(part.elements.getElement(e)->param8);
    }
    m_voice.watch(additional.voice.param8);
    m_multi.watch(additional.multi.param8);
    m_bypass.watch(additional.bypass.param8);
    m_tempo8.watch(additional.tempo.param8);
    m_system.watch(additional.system.param8);
    m_utility.watch(additional.utility.param8);
    // The tempo has two blocks of different width, each with an updater of its own.
    m_tempo16.watch(additional.tempo.param16);
    m_favorite.watch(additional.favorite.param8);
    m_remote.watch(additional.remote.param8);
}

} // namespace CMA
