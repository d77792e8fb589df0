#pragma once

#include "cma/models/insertionunitmanagementtool.h"
#include "cma/updaters/voiceupdaters.h"

// The updaters of insertion effects. The tone generator hears of an effect only while one of its insertion
// units serves the part.
namespace CMA {

// Runs the block's first updater, or all of them, as if every parameter of the effect had changed, and has
// everybody read the block anew.
SONORAK_TARNCMA_EXPORT void resendEffect(EffectNodelParams& block, bool toAll = false);

// How a voice's effects are connected, the last way of four.
inline constexpr std::uint8_t ConnectType_Vocoder = 3;

inline bool isBypassed(AdditionalParameterModel& additional, std::uint16_t effect) {
    return additional.bypass.param8.value(effect) == 1;
}

// An effect that the tone generator has only while the user doesn't bypass it.
template <typename Base, std::uint16_t Bypass>
class SONORAK_TARNCMA_EXPORT BypassableUpdater : public Base {
public:
    using Base::Base;

    std::uint16_t tgiFxTypeData(ModelSrv::ModelPart* part) override {
        return isBypassed(*this->getAddModel(), Bypass) ? 0 : Base::tgiFxTypeData(part);
    }
};

// An effect block whose unit is that of the part in the command's option.
template <typename Base>
class SONORAK_TARNCMA_EXPORT InsertionBlockUpdater
    : public BypassableUpdater<Base, ADD::BypassParam8::InsertionEffect> {
    using Bypassable = BypassableUpdater<Base, ADD::BypassParam8::InsertionEffect>;

public:
    using Bypassable::Bypassable;

    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint16_t& value,
                                std::uint16_t index) override {
        return units().findUnitOfPart(this->tgCommandOption(part), m_unit) &&
               Base::drawUpTgIParameterCode(part, value, index);
    }
    std::uint8_t tgiParamCode2(std::uint16_t) override { return units().tgiUnitCode(m_unit); }

protected:
    InsertionUnitManagementTool& units() { return *this->m_assistant->getInsertionUnitTool(); }

private:
    std::uint8_t m_unit = 0; // of the part that the last command was for
};

// How a voice's effects are connected decides which of them it uses.
class SONORAK_TARNCMA_EXPORT EffectInsertionParam8ConvertUpdater
    : public VoiceUpdater<UpdaterToSendBulkMeassage<std::uint8_t>> {
public:
    using VoiceUpdater::VoiceUpdater;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                std::uint16_t index) override;

private:
    void updateToConnectType(ModelSrv::ModelPart* part, std::uint8_t type);
};

using EffectInsertionAParam16ConvertUpdater =
    VoiceUpdater<InsertionBlockUpdater<EffectUpdaterToSendBulkMeassage>>;
using EffectInsertionBParam16ConvertUpdater = EffectInsertionAParam16ConvertUpdater;

// The vocoder, which only the first unit can be.
class SONORAK_TARNCMA_EXPORT EffectInsertionLParam16ConvertUpdater
    : public EffectInsertionAParam16ConvertUpdater {
    using Base = EffectInsertionAParam16ConvertUpdater;

public:
    using Base::Base;

    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint16_t& value,
                                std::uint16_t index) override {
        return units().getUnitPart(0) == tgCommandOption(part) &&
               Base::drawUpTgIParameterCode(part, value, index);
    }
};

inline constexpr TGInterfaceTable tgiInsertionParam8Table{0xF0000600, {{0, 0}}};
inline constexpr TGInterfaceTable tgiInsertionParam16Table{0xF0000600, {{4, 20}}};
inline constexpr TGInterfaceTable tgiInsertionLParam16Table{0xF0000600, {{4, 36}}};

} // namespace CMA
