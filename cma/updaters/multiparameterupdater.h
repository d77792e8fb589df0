/*
 * Holds together what is needed to report edits of a multi or performance: specs that know the
 * addresses for each mode, and updaters that use them to build messages. The owner only has to
 * construct it and keep it alive, for there is nothing to call afterwards.
 */
#pragma once

#include "cma/updaters/effectupdaters.h"
#include "cma/updaters/multiupdaters.h"
#include "cma/updaters/sysexspecinterfaces.h"

namespace CMA {

// Sends what changes in the multi or performance, from its construction on.
class SONORAK_TARNCMA_EXPORT MultiParameterUpdater {
public:
    // The pointers are kept by the updaters and not owned, so the assistant and both buffers must
    // outlive this object. The updaters share the buffers.
    MultiParameterUpdater(Assistant* assistant, TGInterfaceBuffer* tgBuffer, SysExMessageBuffer* sysExBuffer);

private:
    void watch(MultiParameterModel& multi);

    // The specs stand ahead of the updaters on purpose: members are constructed in this order and
    // destroyed in reverse, so a spec exists for as long as its updater does.
    CommonNameSysExSpecIFaceTableForPerfMode m_nameSpec;
    MultiCommonParam8SysExSpecInterfaceTable m_commonSpec;
    PartParamsSysExSpecIFaceTableForMultiMode<std::uint8_t> m_partVoiceSpec;
    PartParam8SysExSpecIFaceTableForMultiMode m_partSpec;
    AudioPartParam8SysExSpecIFaceTableForMultiMode m_audioPartSpec;
    CommonParamsSysExSpecIFaceTableForAllMode<std::uint8_t> m_reverb8Spec;
    EffectParamsSysExSpecIFaceTableForAllMode m_reverb16Spec;
    CommonParamsSysExSpecIFaceTableForAllMode<std::uint8_t> m_chorus8Spec;
    EffectParamsSysExSpecIFaceTableForAllMode m_chorus16Spec;
    EffectParamsSysExSpecIFaceTableForAllMode m_insertionASpec;
    EffectParamsSysExSpecIFaceTableForAllMode m_insertionBSpec;
    CommonParamsSysExSpecIFaceTableForMultiMode<std::uint8_t> m_masterEqSpec;
    CommonParamsSysExSpecIFaceTableForMultiMode<std::uint8_t> m_masterEffect8Spec;
    MasterEffectParamsSysExSpecIFaceTableForMultiMode m_masterEffect16Spec;
    PartEqParamsSysExSpecIFaceTableForAllMode m_partEqSpec;

    // Each is bound to its spec above by the constructor.
    MultiCommonNameConvertUpdater m_name;
    MultiCommonParam8ConvertUpdater m_common;
    EffectReverbParam16ConvertUpdater m_reverb16;
    EffectReverbParam8ConvertUpdater m_reverb8;
    EffectChorusParam16ConvertUpdater m_chorus16;
    EffectChorusParam8ConvertUpdater m_chorus8;
    MultiAdInsAParam16ConvertUpdater m_insertionA;
    MultiAdInsBParam16ConvertUpdater m_insertionB;
    MasterEqParam8ConvertUpdater m_masterEq;
    MasterEffectParam8ConvertUpdater m_masterEffect8;
    MultiMasterEffectParam16ConvertUpdater m_masterEffect16;
    MultiPartVoiceConvertUpdater m_partVoice;
    MultiPartEqParam8ConvertUpdater m_partEq;
    MultiPartParam8ConvertUpdater m_part;
    MultiAudioInputPartParam8ConvertUpdater m_audioPart;
};

} // namespace CMA
