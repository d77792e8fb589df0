#pragma once

#include "cma/models/paramnode.h"
#include "cma/tables/multitables.h"

namespace CMA {

// The equaliser behind the whole mix.
class SONORAK_TARNCMA_EXPORT MasterEqNode : public ModelSrv::ModelNode {
    ParamSpecInterface<std::uint8_t> m_param8Spec{masterEqParam8Spec};

public:
    // A low band that is a peak doesn't reach as low as a shelf.
    class SONORAK_TARNCMA_EXPORT ExceptionalParam8 : public ModelParams<std::uint8_t> {
    public:
        using ModelParams::ModelParams;

        // Off while a stored equaliser is loaded, which stays as it was stored.
        void changeCorrectType(bool correct) { m_correcting = correct; }

        bool correctValue(std::uint8_t* value, std::uint16_t index) override;

    private:
        bool m_correcting = true;
    };

    MasterEqNode(ModelSrv::ModelPart* parent, const char* name)
        : ModelNode(parent, name), param8(this, "param8", &m_param8Spec) {}

    void initialize(bool force) { param8.initialize(force); }

    ExceptionalParam8 param8;
};

} // namespace CMA
