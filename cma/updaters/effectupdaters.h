#pragma once

#include "cma/tables/multitables.h"
#include "cma/updaters/insertionupdaters.h"
#include "cma/updaters/markingupdaters.h"

// The updaters of the effects that multis, performances and the system have.
namespace CMA {

inline constexpr TGInterfaceTable tgiReverbParam8Table{0xF0000500, {{0, 1}}};
inline constexpr TGInterfaceTable tgiChorusParam8Table{0xF0000500, {{0, 2}}};
inline constexpr TGInterfaceTable tgiMasterEqParam8Table{0xF0000500, {{0, 17}}};
inline constexpr TGInterfaceTable tgiMasterEffectParam8Table{0xF0000500, {{0, 0}}};
inline constexpr TGInterfaceTable tgiEffectParam16Table{0xF0000500, {{4, 20}}};

// The master EQ. While it is bypassed, the tone generator has the one that changes nothing.
class SONORAK_TARNCMA_EXPORT MasterEqUpdater : public UpdaterToSendMeassage<std::uint8_t> {
public:
    using UpdaterToSendMeassage::UpdaterToSendMeassage;

    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                std::uint16_t index) override {
        const auto& sent = isBypassed(*getAddModel(), ADD::BypassParam8::MasterEq)
                               ? masterEqParam8Spec[index].defaultValue
                               : value;
        return UpdaterToSendMeassage::drawUpTgIParameterCode(part, sent, index);
    }
};

// An insertion effect of the A/D input, which is a part of its own to the insertion units.
class SONORAK_TARNCMA_EXPORT AdInsertionUpdater : public InsertionBlockUpdater<EffectUpdaterToSendMeassage> {
public:
    using InsertionBlockUpdater::InsertionBlockUpdater;

    std::uint16_t tgCommandOption(ModelSrv::ModelPart*) override {
        return InsertionUnitManagementTool::AdInputPart;
    }
};

using EffectReverbParam8ConvertUpdater = ProgramUpdater<UpdaterToSendMeassage<std::uint8_t>>;
using EffectChorusParam8ConvertUpdater = EffectReverbParam8ConvertUpdater;
using EffectReverbParam16ConvertUpdater =
    ProgramUpdater<BypassableUpdater<EffectUpdaterToSendMeassage, ADD::BypassParam8::ReverbEffect>>;
using EffectChorusParam16ConvertUpdater =
    ProgramUpdater<BypassableUpdater<EffectUpdaterToSendMeassage, ADD::BypassParam8::ChorusEffect>>;
using MultiAdInsAParam16ConvertUpdater = MultiUpdater<AdInsertionUpdater>;
using MultiAdInsBParam16ConvertUpdater = MultiAdInsAParam16ConvertUpdater;
using MasterEqParam8ConvertUpdater = MultiUpdater<MasterEqUpdater>;
using MasterEffectParam8ConvertUpdater = MultiUpdater<UpdaterToSendMeassage<std::uint8_t>>;
using MultiMasterEffectParam16ConvertUpdater = MultiUpdater<EffectUpdaterToSendMeassage>;

} // namespace CMA
