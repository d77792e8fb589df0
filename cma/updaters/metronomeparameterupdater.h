#pragma once

#include "cma/updaters/voiceupdaters.h"

namespace CMA {

// The metronome's voice is the editor's alone: the instrument has no place for it, and the tone generator
// gets it as a whole.
using MetronomeCommands = TGInterfaceUpdater<std::uint8_t, ModelUpdaterCma<std::uint8_t>>;

class SONORAK_TARNCMA_EXPORT MetronomeCommonParam8ConvertUpdater
    : public VoiceCommonCommands<MetronomeCommands> {
public:
    using VoiceCommonCommands::VoiceCommonCommands;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
};

class SONORAK_TARNCMA_EXPORT MetronomeElementParam8ConvertUpdater
    : public VoiceElementCommands<MetronomeCommands> {
public:
    using VoiceElementCommands::VoiceElementCommands;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
};

class SONORAK_TARNCMA_EXPORT MetronomeParameterUpdater {
public:
    MetronomeParameterUpdater(Assistant* assistant, TGInterfaceBuffer* tgBuffer);

private:
    MetronomeCommonParam8ConvertUpdater m_common;
    MetronomeElementParam8ConvertUpdater m_element8;
};

} // namespace CMA
