/*
 * Joins the voice blocks of the parts to the updaters that send their changes. The constructor
 * first builds specs from the address tables, then the updaters on top of the specs, and last has
 * watch() register the updaters on the voice of each part. From then on a change in a watched
 * block reaches its updater without a further call here.
 */
#include "cma/updaters/voiceparameterupdater.h"

#include "cma/models/voiceparametermodelmap.h"
#include "cma/tables/sysexaddresses.h"
#include "cma/tables/sysexsizes.h"

namespace CMA {

// Each spec takes the address table of normal voices first and that of drum voices second. The
// specs have to exist before the updaters that are given them. That rests on the order of the
// members in the class, not on the order of this list.
VoiceParameterUpdater::VoiceParameterUpdater(Assistant* assistant, TGInterfaceBuffer* tgBuffer,
                                             SysExMessageBuffer* sysExBuffer)
    : m_nameSpec(sysExNormalVoiceNameAddrTable, sysExDrumVoiceNameAddrTable),
      m_commonSpec(sysExNormalVoiceCommonParam8AddrTable, sysExDrumVoiceCommonParam8AddrTable,
                   sysExVoiceCommonParam8SpecTable),
      m_audition8Spec(sysExNormalVoiceAuditionParam8AddrTable, sysExDrumVoiceAuditionParam8AddrTable,
                      sysExVoiceAuditionParam8SpecTable),
      m_audition16Spec(sysExNormalVoiceAuditionParam16AddrTable, sysExDrumVoiceAuditionParam16AddrTable,
                       sysExVoiceAuditionParam16SpecTable),
      m_element8Spec(sysExNormalVoiceElementParam8AddrTable, sysExDrumVoiceElementParam8AddrTable,
                     sysExVoiceElementParam8SpecTable),
      m_element16Spec(sysExNormalVoiceElementParam16AddrTable, sysExDrumVoiceElementParam16AddrTable,
                      sysExVoiceElementParam16SpecTable),
      m_insertion8Spec(sysExNormalVoiceInsParam8AddrTable, sysExDrumVoiceInsParam8AddrTable,
                       sysExInsParam8SpecTable),
      m_insertionLSpec(sysExNormalVoiceInsLParam16AddrTable, sysExDrumVoiceInsLParam16AddrTable,
                       sysExInsLParam16SpecTable),
      m_insertionASpec(sysExNormalVoiceInsAParam16AddrTable, sysExDrumVoiceInsAParam16AddrTable,
                       sysExMultiInsAParam16SpecTable),
      m_insertionBSpec(sysExNormalVoiceInsBParam16AddrTable, sysExDrumVoiceInsBParam16AddrTable,
                       sysExMultiInsBParam16SpecTable),
      m_name(m_nameSpec, assistant, sysExBuffer), m_type(*assistant->getSendMessageTools()),
      m_common(m_commonSpec, tgiVoiceCommonParam8Table, assistant, tgBuffer, sysExBuffer),
      m_audition8(m_audition8Spec, assistant, sysExBuffer),
      m_audition16(m_audition16Spec, assistant, sysExBuffer),
      m_element8(m_element8Spec, tgiVoiceElementParam8Table, assistant, tgBuffer, sysExBuffer),
      m_element16(m_element16Spec, tgiVoiceElementParam16Table, assistant, tgBuffer, sysExBuffer),
      m_insertion8(m_insertion8Spec, tgiInsertionParam8Table, assistant, tgBuffer, sysExBuffer),
      m_insertionL(m_insertionLSpec, tgiInsertionLParam16Table, assistant, tgBuffer, sysExBuffer),
      m_insertionA(m_insertionASpec, tgiInsertionParam16Table, assistant, tgBuffer, sysExBuffer),
      m_insertionB(m_insertionBSpec, tgiInsertionParam16Table, assistant, tgBuffer, sysExBuffer) {
    // By now all updaters are built, so they can be registered. The loop covers as many parts as
    // the voice models report, not a fixed number.
    auto& voices = *assistant->getVoiceModels();
    for (std::uint16_t part = 0; part < voices.getPartSum(); ++part) watch(*voices.parts(part));
}

// Registers the same updaters again for every voice, adding to what they watch already. Calling it
// twice for one voice would register them twice.
void VoiceParameterUpdater::watch(VoiceParameterModel& voice) {
    m_name.watch(voice.common.name);
    // The type has no spec, as its updater triggers the sending of a whole voice instead of one
    // parameter.
    m_type.watch(voice.common.type);
    m_common.watch(voice.common.param8);
    m_insertion8.watch(voice.insertion.param8);
    m_insertionL.watch(voice.insertion.param16);
    // The two insertion blocks hold the same kind of parameters, but each has addresses of its
    // own, so they can't share an updater.
    m_insertionA.watch(voice.insertion.blocks.getElement(0)->param16);
    m_insertionB.watch(voice.insertion.blocks.getElement(1)->param16);
    m_audition8.watch(voice.audition.param8);
    m_audition16.watch(voice.audition.param16);
    // The element number isn't handed over here. The updater for the 8-bit parameters reads it
    // from the parent node of the changed block.
    for (std::uint16_t i = 0; i < voice.getElementSum(); ++i) {
        m_element8.watch(voice.elements.getElement(i)->param8);
        m_element16.watch(voice.elements.getElement(i)->param16);
    }
}

} // namespace CMA
