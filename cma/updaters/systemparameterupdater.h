/*
 * Ties the system's settings in the model to the messages that carry them to the instrument.
 * SystemParameterUpdater owns two groups of members: spec tables, which give a value its address
 * and form in a message, and updaters, which react to a change by marking and, for nearly each
 * setting, sending it. The tables are mostly generic templates combined under a new name. They
 * stand ahead of the updaters, so C++ builds them first and destroys them last.
 */
#pragma once

#include "cma/updaters/sysexspecinterfaces.h"
#include "cma/updaters/systemupdaters.h"

namespace CMA {

// A value of 16 bits travels as four halves of bytes.
class SONORAK_TARNCMA_EXPORT SystemParam16SysExSpecInterfaceTable
    : public MIDIMeassageSpecInterface<std::uint16_t> {
public:
    using MIDIMeassageSpecInterface::MIDIMeassageSpecInterface;

    // The result has room for four bytes, one for each half, with the highest first: the tuning
    // 0x07FF goes out as 00 07 0F 0F.
    std::uint32_t convertValue(ModelSrv::ModelPart*, std::uint32_t, std::uint16_t,
                               const std::uint16_t& value) const override {
        return splitHalves(value);
    }
};

using SystemParam8SysExSpecInterfaceTable =
    PackedSpecInterface<MIDIMeassageSpecInterface<std::uint8_t>, systemPacked>;
using SystemMasterSyeExSpecinterfaceTable = MIDIMeassageSpecInterface<std::uint8_t>;
using SystemEffectSyeExSpecinterfaceTable = EffectTypeSpecInterface<MIDIMeassageSpecInterface<std::uint16_t>>;
using SystemAudioInputPartSyeExSpecinterfaceTable =
    NumberedSpecInterface<MIDIMeassageSpecInterface<std::uint8_t>>;
using SystemMicroTuningSyeExSpecinterfaceTable = SystemAudioInputPartSyeExSpecinterfaceTable;
using SystemQuickSetupSyeExSpecinterfaceTable = SystemAudioInputPartSyeExSpecinterfaceTable;
using MicroTuningNameSysExSpecIFaceTable = NumberedSpecInterface<NameSpecInterface>;
using QuickSetupNameSysExSpecIFaceTable = MicroTuningNameSysExSpecIFaceTable;

// Sends what changes in the system's settings, from its construction on.
class SONORAK_TARNCMA_EXPORT SystemParameterUpdater {
public:
    SystemParameterUpdater(Assistant* assistant, TGInterfaceBuffer* tgBuffer,
                           SysExMessageBuffer* sysExBuffer);

private:
    void watch(SystemParameterModel& system);

    // Settings can share a byte here, and the message then carries their joint value: writing 1 to
    // the transpose lock sends 03.
    SystemParam8SysExSpecInterfaceTable m_system8Spec;
    SystemParam16SysExSpecInterfaceTable m_system16Spec;
    SystemMasterSyeExSpecinterfaceTable m_masterEqSpec;
    SystemMasterSyeExSpecinterfaceTable m_masterEffect8Spec;
    SystemEffectSyeExSpecinterfaceTable m_masterEffect16Spec;
    SystemEffectSyeExSpecinterfaceTable m_insertionASpec;
    SystemEffectSyeExSpecinterfaceTable m_insertionBSpec;
    SystemAudioInputPartSyeExSpecinterfaceTable m_audioPartSpec;
    // Values and name of a tuning lie at separate addresses: tuning 7 has 37 as its middle byte
    // for values and 57 for the name.
    SystemMicroTuningSyeExSpecinterfaceTable m_microTuningSpec;
    MicroTuningNameSysExSpecIFaceTable m_microTuningNameSpec;
    QuickSetupNameSysExSpecIFaceTable m_quickSetupNameSpec;
    // A quick setup keeps both under one middle byte, 61 for setup 1: the name fills 00 to 07 and
    // value 1 lies at 09.
    SystemQuickSetupSyeExSpecinterfaceTable m_quickSetupSpec;
    MIDIMeassageSpecInterface<std::uint8_t> m_sequencerSpec;
    MIDIMeassageSpecInterface<std::uint8_t> m_remoteSpec;

    // It has no table above, since its update sends nothing.
    SystemAutoloadPathConvertUpdater m_autoloadPath;
    MicroTuningNameConvertUpdater m_microTuningName;
    QuickSetupNameConvertUpdater m_quickSetupName;
    SystemParam8ConvertUpdater m_system8;
    SystemParam16ConvertUpdater m_system16;
    SystemMasterEqParam8ConvertUpdater m_masterEq;
    SystemMasterEffectParam8ConvertUpdater m_masterEffect8;
    SystemMasterEffectParam16ConvertUpdater m_masterEffect16;
    SystemAdInsAParam16ConvertUpdater m_insertionA;
    SystemAdInsBParam16ConvertUpdater m_insertionB;
    SystemAudioInputPartParam8ConvertUpdater m_audioPart;
    SystemMicroTuningParam8ConvertUpdater m_microTuning;
    SystemQuickSetupParam8ConvertUpdater m_quickSetup;
    SystemSeqSetupParam8ConvertUpdater m_sequencer;
    SystemRemoteParam8ConvertUpdater m_remote;
};

} // namespace CMA
