#pragma once

#include "cma/export.h"
#include "cma/jobs/requests.h"
#include "cma/models/coremodel.h"
#include "cma/tables/bankselect.h"
#include "syssrv/evtsrv/eventport.h"

#include <concepts>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <tuple>

namespace CMA {

// Where a client's model comes from.
enum CreateResult : std::uint32_t {
    CreateResult_NewOfAskedSize = 0,
    CreateResult_Shared = 1,
    CreateResult_New = 2,
};

// The way in which the rest of the editor asks the assistant for jobs on whole programs, and shares its
// models.
//
// A request has been carried out when it returns. Those that `ask` answer the job's result. Those that `tell`
// answer the event port's, which says no more than that there is such a job; both call success by the same
// number. Programs are given by bank select MSB, LSB and program, or by the index of their bank, which
// answers JOB::Result_ArgumentError when there is none.
class SONORAK_TARNCMA_EXPORT ClientInterface : public EvtSrv::EventPort {
    using Byte = std::uint8_t;
    using Result = std::uint32_t;

public:
    // Without a name, the port is given one.
    ClientInterface(EvtSrv::EventPortManager* manager, const char* name);
    ~ClientInterface() override;

    // Any request of cma/jobs/requests.h. The operations below are names for the usual ones.
    template <typename Request>
    Result ask(const Request& request) {
        std::optional<std::uint32_t> appended;
        return ask(request, appended);
    }
    template <typename Request>
    Result tell(const Request& request) {
        auto argument = argumentOf(request);
        return sendServerPort(Request::event, &argument, nullptr, EvtSrv::EvtBehave_Void);
    }
    template <typename Request>
    Result askOrTell(bool withResult, const Request& request) {
        return withResult ? ask(request) : tell(request);
    }

    // Store the edited program.
    Result storeVoice(Byte msb, Byte lsb, Byte program, bool load) {
        return ask(StoreVoice{msb, lsb, program, load});
    }
    Result storeVoice(Byte bankIndex, Byte program, bool load) {
        return withBank(voiceBanks, bankIndex,
                        [&](BankSelect b) { return storeVoice(b.msb, b.lsb, program, load); });
    }
    Result storeMix(Byte number, bool select); // also Result_Void is a success
    Result storeMixVoice(std::uint16_t part, Byte msb, Byte lsb, Byte program, bool load) {
        return ask(StoreMixVoice{part, msb, lsb, program, load});
    }
    Result storeMixVoice(std::uint16_t part, Byte bankIndex, Byte program, bool load) {
        return withBank(voiceBanksOfMultis, bankIndex,
                        [&](BankSelect b) { return storeMixVoice(part, b.msb, b.lsb, program, load); });
    }
    Result storePerf(Byte msb, Byte lsb, Byte number, bool select) {
        return ask(StorePerf{msb, lsb, number, select});
    }
    Result storePerf(Byte bankIndex, Byte number, bool select) {
        return withBank(performanceBanks, bankIndex,
                        [&](BankSelect b) { return storePerf(b.msb, b.lsb, number, select); });
    }
    Result storeMaster(Byte number, bool select) { return ask(StoreMaster{number, select}); }
    Result storeRemote(Byte number) { return ask(StoreRemote{number, true}); }
    Result storeUtility() { return ask(Ask<EvtTyp_StoreOfSystem>{}); }

    // Recall the last edit, initialise, and copy from other programs. Without arguments, everything is
    // initialised.
    Result jobVoiceRecall() { return ask(End<EvtTyp_JobVoiceRecall>{}); }
    Result jobVoiceInitNormal() { return ask(InitNormalVoice{true, true, true, 0xFF}); }
    template <std::same_as<bool>... Flags>
    requires(sizeof...(Flags) == 8) Result jobVoiceInitNormal(bool waves, bool common, Flags... elements) {
        return ask(InitNormalVoice{false, waves, common, static_cast<Byte>(maskOf(elements...))});
    }
    Result jobVoiceInitDrum() { return ask(InitDrumVoice{true, true, true, true, 0xFF}); }
    Result jobVoiceInitDrum(bool waves, bool common, bool oneKey, Byte key) {
        return ask(InitDrumVoice{false, waves, common, oneKey, key});
    }
    Result jobMixRecall() { return tell(End<EvtTyp_JobMixRecall>{}); }
    Result jobMixInit() { return tell(InitMix{true, false, true, 0xFFFF, 0xFF}); }
    // The flags are those of the sixteen parts, and that of the audio inputs.
    template <std::same_as<bool>... Flags>
    requires(sizeof...(Flags) == 17) Result jobMixInit(bool common, Flags... flags) {
        const auto mask = maskOf(flags...);
        return tell(
            InitMix{false, false, common, static_cast<std::uint16_t>(mask), static_cast<Byte>(mask >> 16)});
    }
    Result jobMixCopyPart(Byte fromStored, Byte multiNumber, Byte source, Byte target) {
        return ask(CopyMixPart{fromStored != 0, multiNumber, source, target});
    }
    Result jobMixCopyVoice(Byte bankIndex, Byte program, bool chorus, bool reverb, bool masterEffect,
                           bool masterEq) {
        return ask(CopyMixVoice{bankIndex, program, {chorus, reverb, masterEffect, masterEq}});
    }
    Result jobMixCopyPerf(Byte bankIndex, Byte program, bool chorus, bool reverb, bool masterEffect,
                          bool masterEq, bool insertion, bool insertionSwitch, std::uint16_t part) {
        return ask(CopyMixPerf{
            bankIndex, program, {chorus, reverb, masterEffect, masterEq}, insertion, insertionSwitch, part});
    }
    Result jobPerfRecall() { return tell(End<EvtTyp_JobPerfRecall>{}); }
    Result jobPerfCopyPartCurrent(Byte source, Byte target) {
        return tell(CopyPerfPart{.fromEdited = true, .source = source, .target = target});
    }
    Result jobPerfCopyPartUser(Byte msb, Byte lsb, Byte number, Byte source, Byte target) {
        return tell(CopyPerfPart{false, msb, lsb, number, source, target});
    }
    Result jobPerfCopyPartUser(Byte bankIndex, Byte number, Byte source, Byte target) {
        return withBank(performanceBanks, bankIndex, [&](BankSelect b) {
            return jobPerfCopyPartUser(b.msb, b.lsb, number, source, target);
        });
    }
    Result jobPerfCopyVoice(Byte msb, Byte lsb, Byte program, bool chorus, bool reverb, bool masterEffect,
                            bool masterEq) {
        return tell(CopyPerfVoice{msb, lsb, program, {chorus, reverb, masterEffect, masterEq}});
    }
    Result jobPerfCopyVoice(Byte bankIndex, Byte program, bool chorus, bool reverb, bool masterEffect,
                            bool masterEq) {
        return withBank(voiceBanks, bankIndex, [&](BankSelect b) {
            return jobPerfCopyVoice(b.msb, b.lsb, program, chorus, reverb, masterEffect, masterEq);
        });
    }
    Result jobPerfInit() { return tell(InitPerf{true, true, true, true, true, true, true}); }
    Result jobPerfInit(bool common, bool part1, bool part2, bool part3, bool part4, bool audioInputs) {
        return tell(InitPerf{false, common, part1, part2, part3, part4, audioInputs});
    }
    Result jobMasterInit() { return tell(InitMaster{.all = true, .common = true, .zones = true}); }
    Result jobMasterInit(bool common, bool zones, Byte zoneLayout, Byte channelA, Byte channelB,
                         Byte splitPoint) {
        return tell(InitMaster{false, common, zones, zoneLayout, channelA, channelB, splitPoint});
    }

    // Have the instrument send the edited program, or all it has.
    Result jobVoiceBulk();
    Result jobMixBulk() { return tell(Ask<EvtTyp_JobMixBulk>{}); }
    Result jobPerfBulk() { return tell(Ask<EvtTyp_JobPerfBulk>{}); }
    Result jobMasterBulk() { return tell(Ask<EvtTyp_JobMasterBulk>{}); }
    Result jobAllBulk() { return tell(Ask<EvtTyp_JobAllBulk>{}); }

    Result reloadUserWaveform() { return tell(Ask<EvtTyp_UserWaveformReload>{}); }
    Result changeLockStateOfMasterModel(bool lock, bool withResult) {
        return askOrTell(withResult, LockMaster{lock});
    }
    // The voice of a part of a stored multi; ContentNumber_Void when there is none.
    Result getVoiceContentsNumber(Byte multiNumber, std::uint16_t part, std::uint32_t& contentNumber);

    // Comparisons and category searches keep the edited program, let others be heard in its place, and bring
    // it back at the end.
    Result beginComparisonOfVoice(std::uint16_t part) { return ask(BeginVoiceTrial{part}); }
    Result endComparisonOfVoice(std::uint16_t part) { return ask(EndVoiceTrial{part}); }
    Result reflectVoiceForComparison(Byte msb, Byte lsb, Byte program, std::uint16_t part) {
        return ask(TryVoice{msb, lsb, program, part});
    }
    Result beginCategorySearch(bool keepEdited) { return ask(BeginVoiceSearch{0, keepEdited}); }
    Result endCategorySearch(bool goBack, bool withEdited) {
        return ask(EndVoiceSearch{0, goBack, withEdited});
    }
    Result changeComparisonOfMulti(Byte on, bool withResult) {
        return changeComparison<EvtTyp_TryComparisonOfMulti>(on, withResult);
    }
    Result reflectMultiForComparison(Byte number) { return ask(TryMulti{number}); }
    Result beginComparisonOfMixCopyPart() { return ask(Begin<EvtTyp_JobMixCopy_Part>{}); }
    Result endComparisonOfMixCopyPart() { return ask(End<EvtTyp_JobMixCopy_Part>{}); }
    Result beginComparisonOfMixCopyVoice() { return ask(Begin<EvtTyp_JobMixCopy_Voice>{}); }
    Result endComparisonOfMixCopyVoice() { return ask(End<EvtTyp_JobMixCopy_Voice>{}); }
    Result beginComparisonOfMixCopyPerf() { return ask(Begin<EvtTyp_JobMixCopy_Perf>{}); }
    Result endComparisonOfMixCopyPerf() { return ask(End<EvtTyp_JobMixCopy_Perf>{}); }
    Result beginCategorySearchOfMixVoice(std::uint16_t part, bool keepEdited) {
        return ask(BeginMixVoiceSearch{part, keepEdited});
    }
    Result endCategorySearchOfMixVoice(std::uint16_t part, bool goBack, bool withEdited) {
        return ask(EndMixVoiceSearch{part, goBack, withEdited});
    }
    Result reflectMixVoiceForCategorySearch(Byte msb, Byte lsb, Byte program, std::uint16_t part) {
        return ask(ReflectFoundMixVoice{msb, lsb, program, part});
    }
    Result beginComparisonOfPerfCopyPart() { return ask(Begin<EvtTyp_JobPerfCopy_Part>{}); }
    Result endComparisonOfPerfCopyPart() { return ask(End<EvtTyp_JobPerfCopy_Part>{}); }
    Result beginComparisonOfPerfCopyVoice() { return ask(Begin<EvtTyp_JobPerfCopy_Voice>{}); }
    Result endComparisonOfPerfCopyVoice() { return ask(End<EvtTyp_JobPerfCopy_Voice>{}); }
    Result changeComparisonOfPerf(Byte on, bool withResult) {
        return changeComparison<EvtTyp_TryComparisonOfPerf>(on, withResult);
    }
    Result reflectPerfForComparison(Byte msb, Byte lsb, Byte number) {
        return ask(TryPerf{msb, lsb, number});
    }
    Result beginCategorySearchOfPerf(bool keepEdited) { return ask(BeginPerfSearch{keepEdited}); }
    Result endCategorySearchOfPerf(bool goBack, bool withEdited) {
        return ask(EndPerfSearch{goBack, withEdited});
    }
    // Looks for a voice of the performance creator. `part` gets the part that is selected then.
    Result beginCategorySearchOfPerfVoice(std::uint16_t userPart, Byte& part, Byte kind, Byte origin);
    Result endCategorySearchOfPerfVoice(bool goBack) { return ask(EndPerfVoiceSearch{goBack, true}); }
    Result reflectPerfVoiceForCategorySearch(Byte msb, Byte lsb, Byte program, Byte splitPoint,
                                             Byte splitSide) {
        return ask(ReflectFoundPerfVoice{msb, lsb, program, splitPoint, splitSide});
    }

    // Load stored programs into the models, whole or block by block.
    Result reflectMulti(Byte number, bool withResult) {
        return askOrTell(withResult, ReflectMulti{ContSrv::ContType_Multi, number, true});
    }
    Result reflectPresetMulti(std::uint16_t number, bool withResult) {
        return askOrTell(withResult, ReflectMulti{ContSrv::ContType_PresetTemplate, number, true});
    }
    Result reflectInitialMulti(std::uint16_t number, bool withResult) {
        return askOrTell(withResult, ReflectMulti{ContSrv::ContType_InitTemplate, number, true});
    }
    Result reflectMultiCommon(Byte number, bool flag, bool withResult) {
        return askOrTell(withResult, ReflectMultiCommon{number, flag, true});
    }
    Result reflectMultiPart(Byte part, bool flag, bool withResult) {
        return askOrTell(withResult, ReflectMultiPart{part, flag});
    }
    Result reflectDemoCommon(Byte number, bool withResult) {
        return askOrTell(withResult, ReflectDemoCommon{number, true});
    }
    Result reflectDemoPart(Byte part, bool withResult) {
        return askOrTell(withResult, ReflectDemoPart{part});
    }
    Result reflectPerformanceCommon(Byte msb, Byte lsb, Byte number, bool flag, bool withResult) {
        return askOrTell(withResult, ReflectPerfCommon{msb, lsb, number, flag});
    }
    Result reflectPerformancePart(Byte part, bool flag, bool withResult) {
        return askOrTell(withResult, ReflectPerfPart{part, flag});
    }
    // Asks again for the voice that the assistant left to the player: what came with its EvtTyp_StopAll.
    Result reflect(EvtSrv::MemoryHolder* recorded);

    // Select programs, which loads them as far as the mode lets it.
    Result reflectVoice(Byte msb, Byte lsb, Byte program);
    Result reflectVoice(Byte bankIndex, Byte program);
    Result reflectPerf(Byte msb, Byte lsb, Byte number);
    Result reflectPerf(Byte bankIndex, Byte number);
    Result reflectMix(Byte number);
    Result reflectMaster(Byte number);
    Result reflectRemote(Byte number);
    Result reflectUtility() { return JOB::Result_Void; }
    Result reflectMixVoice(std::uint16_t part, Byte msb, Byte lsb, Byte program);
    Result reflectMixVoice(std::uint16_t part, Byte bankIndex, Byte program);
    Result reflectPerfVoice(std::uint16_t part, Byte msb, Byte lsb, Byte program) {
        return reflectMixVoice(part, msb, lsb, program);
    }
    Result reflectPerfVoice(std::uint16_t part, Byte bankIndex, Byte program);

    // Result_DoNothing when a comparison runs already, or none does.
    Result beginComparisonOfMulti();
    Result endComparisonOfMulti();
    Result beginComparisonOfPerf();
    Result endComparisonOfPerf();
    bool checkModeCompare();
    // True unless the sequencer plays.
    bool checkSequencerPlay();

    // The assistant's models, shared with it. What is created here is the caller's and is destroyed here. The
    // voice is null for a part that doesn't exist; behind the last part comes that of the metronome.
    CreateResult createClientModel(MultiParameterModel*& model);
    CreateResult createClientModel(WaveParameterModel*& model);
    CreateResult createClientModel(MasterParameterModel*& model);
    CreateResult createClientModel(RemoteParameterModel*& model);
    CreateResult createClientModel(SystemParameterModel*& model);
    CreateResult createClientModel(ArpeggioParameterModel*& model);
    CreateResult createClientModel(AdditionalParameterModel*& model);
    CreateResult createClientModel(VoiceParameterModel*& model, std::uint16_t part);
    static void destroyClientModel(ModelSrv::ModelRoot* model) {
        if (model) ModelSrv::ModelRoot::releaseModel(model);
    }
    // The same models for as long as the client lives.
    template <typename Model>
    Model& getModel() {
        auto& kept = std::get<Kept<Model>>(m_models);
        if (!kept) {
            Model* model;
            createClientModel(model);
            kept.reset(model);
        }
        return *kept;
    }
    VoiceParameterModel* getVoiceModel(std::uint16_t part);

private:
    struct Destroyer {
        void operator()(ModelSrv::ModelRoot* model) const { destroyClientModel(model); }
    };
    template <typename Model>
    using Kept = std::unique_ptr<Model, Destroyer>;

    static constexpr std::span<const BankSelect> voiceBanks{voiceBankSelTable, 16};
    static constexpr std::span<const BankSelect> voiceBanksOfMultis{voiceBankSelTable};
    static constexpr std::span<const BankSelect> performanceBanks{multiBankSelTable};

    template <typename Operation>
    static Result withBank(std::span<const BankSelect> banks, Byte index, Operation operation) {
        return index < banks.size() ? operation(banks[index]) : JOB::Result_ArgumentError;
    }
    template <std::same_as<bool>... Flags>
    static constexpr std::uint32_t maskOf(Flags... flags) {
        std::uint32_t mask = 0;
        int bit = 0;
        ((mask |= std::uint32_t{flags} << bit++), ...);
        return mask;
    }
    template <std::uint32_t Event>
    Result changeComparison(Byte on, bool withResult) {
        if (on > 1) return JOB::Result_ArgumentError;
        return on == 1 ? askOrTell(withResult, Begin<Event>{}) : askOrTell(withResult, End<Event>{});
    }
    // `appended` gets what the job answers behind its result, if it does.
    template <typename Request>
    Result ask(const Request& request, std::optional<std::uint32_t>& appended) {
        auto argument = argumentOf(request);
        return send(Request::event, argument, appended);
    }
    Result send(std::uint32_t event, EvtSrv::MemoryHolder& argument, std::optional<std::uint32_t>& appended);
    template <std::uint32_t Event>
    void askSize(std::initializer_list<std::uint16_t*> counts);
    Result tryComparison(AdditionalParameterModel::ComparableNode& program, Byte on);

    EvtSrv::EventPortManager* m_manager;
    std::tuple<Kept<MultiParameterModel>, Kept<WaveParameterModel>, Kept<MasterParameterModel>,
               Kept<RemoteParameterModel>, Kept<SystemParameterModel>, Kept<ArpeggioParameterModel>,
               Kept<AdditionalParameterModel>>
        m_models;
    std::map<std::uint16_t, Kept<VoiceParameterModel>> m_voices;
};

} // namespace CMA
