/*
 * Connects the blocks of the system model with the updaters that report their changes. Each block
 * gets a spec, built from a table of addresses and mostly one of sizes, and an updater that uses
 * this spec. The constructor builds these pairs and then lets watch() attach every updater to its
 * block. The updaters share the buffers passed in, so the content for one change has to be handed
 * over before another is written.
 */
#include "cma/updaters/systemparameterupdater.h"

#include "cma/models/systemparametermodel.h"
#include "cma/tables/sysexaddresses.h"
#include "cma/tables/sysexsizes.h"

namespace CMA {

// Members are initialised in the order of their declaration in the class, not in the order of this
// list. Keep the specs declared ahead of the updaters, which take them as arguments. The updaters
// for names, quick setups and the remote block get no tone generator buffer, and the one for the
// autoload path gets neither buffer.
SystemParameterUpdater::SystemParameterUpdater(Assistant* assistant, TGInterfaceBuffer* tgBuffer,
                                               SysExMessageBuffer* sysExBuffer)
    : m_system8Spec(sysExSystemParam8AddrTable, sysExSystemParam8SpecTable),
      m_system16Spec(sysExSystemParam16AddrTable, sysExSystemParam16SpecTable),
      m_masterEqSpec(sysExVoiceMasterEqParam8AddrTable, sysExMasterEqParam8SpecTable),
      m_masterEffect8Spec(sysExVoiceMasterEffectParam8AddrTable, sysExMasterEffectParam8SpecTable),
      m_masterEffect16Spec(sysExVoiceMasterEffectParam16AddrTable, sysExMasterEffectParam16SpecTable),
      m_insertionASpec(sysExADInsAParam16AddrTable, sysExADInsAParam16SpecTable),
      m_insertionBSpec(sysExADInsBParam16AddrTable, sysExADInsBParam16SpecTable),
      m_audioPartSpec(sysExVoiceAudioPartParam8AddrTable, sysExMultiAudioPartParam8SpecTable),
      m_microTuningSpec(sysExSystemMicroTuningParam8AddrTable, sysExMicroTuningParam8SpecTable),
      m_microTuningNameSpec(sysExMicroTuningNameAddrTable),
      m_quickSetupNameSpec(sysExQuickSetupNameAddrTable),
      m_quickSetupSpec(sysExSystemQuickSetupParam8AddrTable, sysExQuickSetupParam8SpecTable),
      m_sequencerSpec(sysExSystemSeqSetupParam8AddrTable, sysExSeqSetupParam8SpecTable),
      m_remoteSpec(sysExSystemRemoteParam8AddrTable, sysExRemoteParam8SpecTable), m_autoloadPath(assistant),
      m_microTuningName(m_microTuningNameSpec, assistant, sysExBuffer),
      m_quickSetupName(m_quickSetupNameSpec, assistant, sysExBuffer),
      m_system8(m_system8Spec, tgiSystemParam8Table, assistant, tgBuffer, sysExBuffer),
      m_system16(m_system16Spec, tgiSystemParam16Table, assistant, tgBuffer, sysExBuffer),
      m_masterEq(m_masterEqSpec, tgiMasterEqParam8Table, assistant, tgBuffer, sysExBuffer),
      m_masterEffect8(m_masterEffect8Spec, tgiMasterEffectParam8Table, assistant, tgBuffer, sysExBuffer),
      m_masterEffect16(m_masterEffect16Spec, tgiEffectParam16Table, assistant, tgBuffer, sysExBuffer),
      m_insertionA(m_insertionASpec, tgiInsertionParam16Table, assistant, tgBuffer, sysExBuffer),
      m_insertionB(m_insertionBSpec, tgiInsertionParam16Table, assistant, tgBuffer, sysExBuffer),
      m_audioPart(m_audioPartSpec, tgiAudioInputPartParam8Table, assistant, tgBuffer, sysExBuffer),
      m_microTuning(m_microTuningSpec, tgiMicroTuningParam8Table, assistant, tgBuffer, sysExBuffer),
      m_quickSetup(m_quickSetupSpec, assistant, sysExBuffer),
      m_sequencer(m_sequencerSpec, tgiSeqSetupParam8Table, assistant, tgBuffer, sysExBuffer),
      m_remote(m_remoteSpec, assistant, sysExBuffer) {
    // Runs when all updaters are constructed. The system model is dereferenced at once, so the
    // assistant must already have it.
    watch(*assistant->getSystemModel());
}

void SystemParameterUpdater::watch(SystemParameterModel& system) {
    m_autoloadPath.watch(system.system.autoloadPath);
    m_system8.watch(system.system.param8);
    m_system16.watch(system.system.param16);
    // Only the first audio input part is watched, and the model must have at least that one.
    m_audioPart.watch(system.audioInputParts.getElement(0)->param8);
    m_masterEq.watch(system.masterEq.param8);
    m_masterEffect16.watch(system.masterEffect.param16);
    m_masterEffect8.watch(system.masterEffect.param8);
    // The position decides: block 0 belongs to insertion A and block 1 to B. Both use the same
    // tone generator table but have address tables of their own, so exchanging them would send
    // changes to the other block's addresses.
    m_insertionA.watch(system.adInsertion.blocks.getElement(0)->param16);
    m_insertionB.watch(system.adInsertion.blocks.getElement(1)->param16);
    // One pair of updaters serves all micro tunings. Which of them has changed can't be told from
    // the updater and has to come from the changed part.
    for (std::uint16_t i = 0; i < system.getMicroTuningSum(); ++i) {
        m_microTuningName.watch(system.microTunings.getElement(i)->name);
        m_microTuning.watch(system.microTunings.getElement(i)->param8);
    }
    // The quick setups share their two updaters in the same way. With a sum of 0 the loop attaches
    // nothing.
    for (std::uint16_t i = 0; i < system.getQuickSetupSum(); ++i) {
        m_quickSetupName.watch(system.quickSetups.getElement(i)->name);
        m_quickSetup.watch(system.quickSetups.getElement(i)->param8);
    }
    m_sequencer.watch(system.sequencer.param8);
    m_remote.watch(system.remote.param8);
}

} // namespace CMA
