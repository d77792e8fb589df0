#pragma once

#include "cma/models/waveparametermodel.h"
#include "cma/updaters/updatertosendmeassage.h"

namespace CMA {

// A block of the waveform that is worked on, as the tone generator takes it: the element stands in the code,
// and, for the block of a keybank, the keybank.
template <typename T, bool IsKeybank>
class SONORAK_TARNCMA_EXPORT WaveUpdater : public UpdaterToSendTGInterface<T> {
public:
    using UpdaterToSendTGInterface<T>::UpdaterToSendTGInterface;

    bool drawUpTgIParameterCode(ModelSrv::ModelPart*, const T& value, std::uint16_t) override {
        auto& waveform = *this->getWvfModel();
        const auto keybank = IsKeybank ? waveform.getCurrentKeybank() : std::uint16_t{0};
        this->m_tgBuffer->addParameInterface({static_cast<std::uint8_t>(waveform.getCurrentElement()),
                                              static_cast<std::uint8_t>(keybank >> 8),
                                              static_cast<std::uint8_t>(keybank)},
                                             std::uint32_t{value});
        return true;
    }
    std::uint16_t tgCommandOption(ModelSrv::ModelPart*) override {
        return this->getWvfModel()->getCurrentPart();
    }
};

using WaveCommonParam16ConvertUpdater = WaveUpdater<std::uint16_t, false>;
using WaveKeybankParam8ConvertUpdater = WaveUpdater<std::uint8_t, true>;
using WaveKeybankParam16ConvertUpdater = WaveUpdater<std::uint16_t, true>;
using WaveKeybankParam32ConvertUpdater = WaveUpdater<std::uint32_t, true>;

// Tells the tone generator of changes in the waveform that is worked on. The instrument has no place for it.
class SONORAK_TARNCMA_EXPORT WaveParameterUpdater {
public:
    WaveParameterUpdater(Assistant* assistant, TGInterfaceBuffer* tgBuffer);

private:
    WaveCommonParam16ConvertUpdater m_common16;
    WaveKeybankParam8ConvertUpdater m_keybank8;
    WaveKeybankParam16ConvertUpdater m_keybank16;
    WaveKeybankParam32ConvertUpdater m_keybank32;
};

} // namespace CMA
