/*
 * Wires the blocks of the multi model to the updaters that report their changes. The constructor
 * first builds the specs from address tables, one per mode, then the updaters, each with its spec,
 * and most of them also with a table for the tone generator. Next it gives the assistant to the
 * specs that are to have it, and at last watch() attaches the updaters to the model. From then on
 * the updaters do the work, and this class only keeps them and their specs alive.
 */
#include "cma/updaters/multiparameterupdater.h"

#include "cma/tables/sysexaddresses.h"
#include "cma/tables/sysexsizes.h"

namespace CMA {

// The initializers follow the order of the members in the class, which is the order C++ constructs
// them in: the specs have to be complete before the updaters receive them. The order of the
// address tables matters as well, since they share a type as far as the calls show: performance,
// multi, then normal voice and drum voice where the spec has them. The insertion effects have the
// same addresses in both kinds of voice, so one table is passed twice. Updaters without a table
// for the tone generator, those of the name and of the parts' voices, get no buffer for it either.
MultiParameterUpdater::MultiParameterUpdater(Assistant* assistant, TGInterfaceBuffer* tgBuffer,
                                             SysExMessageBuffer* sysExBuffer)
    : m_nameSpec(sysExMultiNameAddrTable),
      m_commonSpec(sysExPerfCommonParam8AddrTable, sysExMultiCommonParam8AddrTable,
                   sysExMultiCommonParam8SpecTable),
      m_partVoiceSpec(sysExPerfPartVoiceAddrTable, sysExMultiPartVoiceAddrTable,
                      sysExMultiPartVoiceSpecTable),
      m_partSpec(sysExPerfPartParam8AddrTable, sysExMultiPartParam8AddrTable, sysExMultiPartParam8SpecTable),
      m_audioPartSpec(sysExPerfAudioPartParam8AddrTable, sysExMultiAudioPartParam8AddrTable,
                      sysExVoiceAudioPartParam8AddrTable, sysExMultiAudioPartParam8SpecTable),
      m_reverb8Spec(sysExPerfReverbParam8AddrTable, sysExMultiReverbParam8AddrTable,
                    sysExNormalVoiceReverbParam8AddrTable, sysExDrumVoiceReverbParam8AddrTable,
                    sysExMultiReverbParam8SpecTable),
      m_reverb16Spec(sysExPerfReverbParam16AddrTable, sysExMultiReverbParam16AddrTable,
                     sysExNormalVoiceReverbParam16AddrTable, sysExDrumVoiceReverbParam16AddrTable,
                     sysExMultiReverbParam16SpecTable),
      m_chorus8Spec(sysExPerfChorusParam8AddrTable, sysExMultiChorusParam8AddrTable,
                    sysExNormalVoiceChorusParam8AddrTable, sysExDrumVoiceChorusParam8AddrTable,
                    sysExMultiChorusParam8SpecTable),
      m_chorus16Spec(sysExPerfChorusParam16AddrTable, sysExMultiChorusParam16AddrTable,
                     sysExNormalVoiceChorusParam16AddrTable, sysExDrumVoiceChorusParam16AddrTable,
                     sysExMultiChorusParam16SpecTable),
      m_insertionASpec(sysExPerfInsAParam16AddrTable, sysExMultiInsAParam16AddrTable,
                       sysExADInsAParam16AddrTable, sysExADInsAParam16AddrTable, sysExADInsAParam16SpecTable),
      m_insertionBSpec(sysExPerfInsBParam16AddrTable, sysExMultiInsBParam16AddrTable,
                       sysExADInsBParam16AddrTable, sysExADInsBParam16AddrTable, sysExADInsBParam16SpecTable),
      m_masterEqSpec(sysExPerfMasterEqParam8AddrTable, sysExMultiMasterEqParam8AddrTable,
                     sysExMasterEqParam8SpecTable),
      m_masterEffect8Spec(sysExPerfMasterEffectParam8AddrTable, sysExMultiMasterEffectParam8AddrTable,
                          sysExMasterEffectParam8SpecTable),
      m_masterEffect16Spec(sysExPerfMasterEffectParam16AddrTable, sysExMultiMasterEffectParam16AddrTable,
                           sysExMasterEffectParam16SpecTable),
      m_partEqSpec(sysExPerfPartEqParam8AddrTable, sysExMultiPartEqParam8AddrTable,
                   sysExNormalVoicePartEqParam8AddrTable, sysExDrumVoicePartEqParam8AddrTable,
                   sysExMultiPartEqParam8SpecTable),
      m_name(m_nameSpec, assistant, sysExBuffer),
      m_common(m_commonSpec, tgiMultiCommonParam8Table, assistant, tgBuffer, sysExBuffer),
      m_reverb16(m_reverb16Spec, tgiEffectParam16Table, assistant, tgBuffer, sysExBuffer),
      m_reverb8(m_reverb8Spec, tgiReverbParam8Table, assistant, tgBuffer, sysExBuffer),
      m_chorus16(m_chorus16Spec, tgiEffectParam16Table, assistant, tgBuffer, sysExBuffer),
      m_chorus8(m_chorus8Spec, tgiChorusParam8Table, assistant, tgBuffer, sysExBuffer),
      m_insertionA(m_insertionASpec, tgiInsertionParam16Table, assistant, tgBuffer, sysExBuffer),
      m_insertionB(m_insertionBSpec, tgiInsertionParam16Table, assistant, tgBuffer, sysExBuffer),
      m_masterEq(m_masterEqSpec, tgiMasterEqParam8Table, assistant, tgBuffer, sysExBuffer),
      m_masterEffect8(m_masterEffect8Spec, tgiMasterEffectParam8Table, assistant, tgBuffer, sysExBuffer),
      m_masterEffect16(m_masterEffect16Spec, tgiEffectParam16Table, assistant, tgBuffer, sysExBuffer),
      m_partVoice(m_partVoiceSpec, assistant, sysExBuffer, std::uint8_t{0}, ActionStatus_VoiceTransfer),
      m_partEq(m_partEqSpec, tgiMultiPartEqParam8Table, assistant, tgBuffer, sysExBuffer),
      m_part(m_partSpec, tgiMultiPartParam8Table, assistant, tgBuffer, sysExBuffer),
      m_audioPart(m_audioPartSpec, tgiAudioInputPartParam8Table, assistant, tgBuffer, sysExBuffer) {
    // Has to come before watch(), so that no reported change meets a spec that still lacks its
    // assistant. In the base class initAssistant() does nothing, so a spec whose class overrides
    // it must be listed here to get one.
    m_reverb8Spec.initAssistant(assistant);
    m_reverb16Spec.initAssistant(assistant);
    m_chorus8Spec.initAssistant(assistant);
    m_chorus16Spec.initAssistant(assistant);
    m_insertionASpec.initAssistant(assistant);
    m_insertionBSpec.initAssistant(assistant);
    m_partEqSpec.initAssistant(assistant);
    watch(*assistant->getMultiModel());
}

// Every block needs its own line here, as an updater that isn't attached hears of no change. Where
// a block has values of 8 and of 16 bits, each size has its own updater.
void MultiParameterUpdater::watch(MultiParameterModel& multi) {
    m_name.watch(multi.common.name);
    m_common.watch(multi.common.param8);
    m_reverb16.watch(multi.reverb.param16);
    m_reverb8.watch(multi.reverb.param8);
    m_chorus16.watch(multi.chorus.param16);
    m_chorus8.watch(multi.chorus.param8);
    // Element 0 is insertion A and element 1 is insertion B. The specs differ in their addresses,
    // so swapping the two would send each effect to the other's place.
    m_insertionA.watch(multi.adInsertion.blocks.getElement(0)->param16);
    m_insertionB.watch(multi.adInsertion.blocks.getElement(1)->param16);
    m_masterEq.watch(multi.masterEq.param8);
    m_masterEffect8.watch(multi.masterEffect.param8);
    m_masterEffect16.watch(multi.masterEffect.param16);
    // The same three updaters are attached to each part. They learn which part has changed from
    // the node they are given, so they can't hold anything that belongs to a single part.
    for (std::uint16_t i = 0; i < multi.getPartSum(); ++i) {
        auto& part = *multi.parts.getElement(i);
        m_partVoice.watch(part.voice);
        m_partEq.watch(part.eq.param8);
        m_part.watch(part.param8);
    }
    // The A/D input has a block of its own outside the list of parts, of which only the first
    // element is watched.
    m_audioPart.watch(multi.audioInputParts.getElement(0)->param8);
}

} // namespace CMA
