/*
 * Holds the updaters for the voices of all parts, together with the specs they work from. Building
 * the object is all a user does, as the constructor registers the updaters on the voice models.
 * They take themselves off again on destruction, so the object has to go before those models do.
 */
#pragma once

#include "cma/updaters/insertionupdaters.h"
#include "cma/updaters/sysexspecinterfaces.h"

namespace CMA {

// Sends what changes in the voices of the parts, from its construction on.
class SONORAK_TARNCMA_EXPORT VoiceParameterUpdater {
public:
    VoiceParameterUpdater(Assistant* assistant, TGInterfaceBuffer* tgBuffer, SysExMessageBuffer* sysExBuffer);

private:
    // Called by the constructor for the voice of each part, after the members are built.
    void watch(VoiceParameterModel& voice);

    // The specs stand before the updaters because members are built in this order and the updaters
    // are constructed from them.
    CommonNameSysExSpecIFaceTableForVoiceMode m_nameSpec;
    VoiceCommonParam8SysExSpecInterfaceTable m_commonSpec;
    CommonParamsSysExSpecIFaceTableForVoiceMode<std::uint8_t> m_audition8Spec;
    CommonParamsSysExSpecIFaceTableForVoiceMode<std::uint16_t> m_audition16Spec;
    ElementParamsSysExSpecIFaceTableForVoiceMode<std::uint8_t> m_element8Spec;
    ElementParamsSysExSpecIFaceTableForVoiceMode<std::uint16_t> m_element16Spec;
    CommonParamsSysExSpecIFaceTableForVoiceMode<std::uint8_t> m_insertion8Spec;
    InsLParamsSysExSpecIFaceTableForVoiceMode m_insertionLSpec;
    InsParamsSysExSpecIFaceTableForVoiceMode m_insertionASpec;
    InsParamsSysExSpecIFaceTableForVoiceMode m_insertionBSpec;

    VoiceCommonNameConvertUpdater m_name;
    // Needs the message tools alone, so there is no spec for it above.
    VoiceCommonTypeConvertUpdater m_type;
    VoiceCommonParam8ConvertUpdater m_common;
    VoiceAuditionParam8ConvertUpdater m_audition8;
    VoiceAuditionParam16ConvertUpdater m_audition16;
    VoiceElementParam8ConvertUpdater m_element8;
    VoiceElementParam16ConvertUpdater m_element16;
    EffectInsertionParam8ConvertUpdater m_insertion8;
    EffectInsertionLParam16ConvertUpdater m_insertionL;
    EffectInsertionAParam16ConvertUpdater m_insertionA;
    EffectInsertionBParam16ConvertUpdater m_insertionB;
};

} // namespace CMA
