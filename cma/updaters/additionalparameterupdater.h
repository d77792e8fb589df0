#pragma once

#include "cma/updaters/additionalupdaters.h"
#include "cma/updaters/sysexspecinterfaces.h"

namespace CMA {

// Has the models and the instrument follow the editor's own state, from its construction on. It comes behind
// the updaters of all models, which it runs.
class SONORAK_TARNCMA_EXPORT AdditionalParameterUpdater {
public:
    AdditionalParameterUpdater(Assistant* assistant, SysExMessageBuffer* sysExBuffer,
                               SendMessageTools* tools);

private:
    MIDIMeassageSpecInterface<std::uint8_t> m_commonSpec;
    AdditionalPartParam8MIDIMeassageSpecInterface m_partSpec;
    MIDIMeassageSpecInterface<std::uint8_t> m_elementSpec;
    AdditionalVoiceParam8MIDIMeassageSpecInterface m_voiceSpec;
    CommonParamsSysExSpecIFaceTableForMultiMode<std::uint8_t> m_multiSpec;
    PackedSpecInterface<MIDIMeassageSpecInterface<std::uint8_t>, bypassPacked> m_bypassSpec;
    MIDIMeassageSpecInterface<std::uint8_t> m_tempoSpec;
    MIDIMeassageSpecInterface<std::uint8_t> m_remoteSpec;

    AdditionaVoiceParam8Updater m_voice;
    AdditionalCommonParam8Updater m_common;
    AdditionalPartParam8Updater m_part;
    AdditionalElementParam8Updater m_element;
    AdditionaMultiParam8Updater m_multi;
    AdditionalBypassParam8Updater m_bypass;
    AdditionalTempoParam8Updater m_tempo8;
    AdditionalRemoteParam8Updater m_remote;
    AdditionalSystemParam8Updater m_system;
    AdditionalUtilityParam8Updater m_utility;
    AdditionalTempoParam16Updater m_tempo16;
    AdditionalFavoriteParam8Updater m_favorite;
};

} // namespace CMA
