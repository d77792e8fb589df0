/*
 * Defines how changes in the system's settings are marked and sent. An updater is built in layers:
 * a base that sends one kind of value, SystemUpdater around it, and for the master effect, the A/D
 * insertions and the A/D input VoiceModeUpdater on the outside. Two classes override single steps
 * for settings whose values need special care. The updater of the path stands apart and derives
 * from ModelUpdaterCma directly.
 */
#pragma once

#include "cma/updaters/effectupdaters.h"
#include "cma/updaters/multiupdaters.h"

// The updaters of the system's settings.
namespace CMA {

inline constexpr TGInterfaceTable tgiSystemParam8Table{0xF0000100, {{0, 2}, {8, 9}, {37, 37}}};
inline constexpr TGInterfaceTable tgiSystemParam16Table{0xF0000100, {{0, 0}}};
inline constexpr TGInterfaceTable tgiMicroTuningParam8Table{0xF0000900, {{0, 11}}};
inline constexpr TGInterfaceTable tgiSeqSetupParam8Table{0xF0000210, {{1, 1}}};

// The system's effects and A/D input part are those of voice mode. The tone generator hears of them only
// there.
template <typename T, typename Base>
class SONORAK_TARNCMA_EXPORT VoiceModeUpdater : public SystemUpdater<Base> {
public:
    using SystemUpdater<Base>::SystemUpdater;

    // Just this step is held back, so the message to the instrument goes out in other modes too,
    // as 00 40 01 05 does for the A/D input. T must be the value type that Base sends, or the
    // override would not compile. The call names Base and so passes over an override in
    // SystemUpdater.
    void sendTgInterface(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        if (this->isStateVoice()) Base::sendTgInterface(part, value, index);
    }
};

// The path is the editor's own: it is marked, but not sent.
class SONORAK_TARNCMA_EXPORT SystemAutoloadPathConvertUpdater : public ModelUpdaterCma<char*> {
public:
    explicit SystemAutoloadPathConvertUpdater(Assistant* assistant)
        : ModelUpdaterCma(assistant, ActionStatus_ReflectAny, 0, 0) {}

    void update(ModelSrv::ModelPart*, const char*, std::uint16_t) override {
        // With the edit flag off, a new path leaves no mark.
        if (isEnebleExecEditFlag()) markEdited(getAddModel()->utility.param8, ADD::UtilityParam8::ModeEdit);
    }
};

// Constructors can be inherited from a direct base only, so MarkingUpdater has to be the class
// that SystemUpdater stands for here. A further layer in between would need the using line
// changed.
class SONORAK_TARNCMA_EXPORT SystemParam8ConvertUpdater : public SystemUpdater<InsertionUnitUpdater> {
public:
    using MarkingUpdater::MarkingUpdater;

    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t index) override;
    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                std::uint16_t index) override;

private:
    void releaseSustain();
};

// A class of its own, because the code for the tone generator needs the number of the tuning and a
// signed value, and the stored byte has neither.
class SONORAK_TARNCMA_EXPORT SystemMicroTuningParam8ConvertUpdater
    : public SystemUpdater<UpdaterToSendMeassage<std::uint8_t>> {
public:
    using MarkingUpdater::MarkingUpdater;

    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                std::uint16_t index) override;
};

using SystemParam16ConvertUpdater = SystemUpdater<UpdaterToSendMeassage<std::uint16_t>>;
using SystemAudioInputPartParam8ConvertUpdater =
    VoiceModeUpdater<std::uint8_t, PartUpdater<UpdaterToSendMeassage<std::uint8_t>>>;
using SystemMasterEqParam8ConvertUpdater = SystemUpdater<MasterEqUpdater>;
using SystemMasterEffectParam8ConvertUpdater =
    VoiceModeUpdater<std::uint8_t, UpdaterToSendMeassage<std::uint8_t>>;
using SystemMasterEffectParam16ConvertUpdater = VoiceModeUpdater<std::uint16_t, EffectUpdaterToSendMeassage>;
using SystemAdInsAParam16ConvertUpdater = VoiceModeUpdater<std::uint16_t, AdInsertionUpdater>;
using SystemAdInsBParam16ConvertUpdater = SystemAdInsAParam16ConvertUpdater;
using MicroTuningNameConvertUpdater = SystemUpdater<StringUpdaterToSendMIDIMeassage>;
using QuickSetupNameConvertUpdater = MicroTuningNameConvertUpdater;
using SystemQuickSetupParam8ConvertUpdater = SystemUpdater<UpdaterToSendMIDIMeassage<std::uint8_t>>;
using SystemSeqSetupParam8ConvertUpdater = SystemUpdater<UpdaterToSendMeassage<std::uint8_t>>;
using SystemRemoteParam8ConvertUpdater = SystemQuickSetupParam8ConvertUpdater;

} // namespace CMA
