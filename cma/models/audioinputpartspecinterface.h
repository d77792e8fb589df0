#pragma once

#include "cma/models/paramspecinterface.h"

namespace CMA {

// Describes the parameters of an audio-input part. The second one, the Tessnet input, has no way into the
// vocoder.
class SONORAK_TARNCMA_EXPORT AudioInputPartParam8SpecInterface : public ParamSpecInterface<std::uint8_t> {
public:
    static constexpr std::uint16_t TessnetInput = 1;

    using ParamSpecInterface::ParamSpecInterface;

    void attachLeaves(ModelSrv::ModelParameters<std::uint8_t>* leaves) override { m_leaves = leaves; }

protected:
    const ParamSpec8& spec(std::uint16_t i) const override;

private:
    ModelSrv::ModelParameters<std::uint8_t>* m_leaves = nullptr;
};

} // namespace CMA
