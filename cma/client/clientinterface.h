#pragma once

#include "cma/export.h"
#include "cma/jobs/argumentmemory.h"
#include "cma/jobs/jobresults.h"
#include "cma/models/coremodel.h"
#include "contsrv/contenttypes.h"
#include "syssrv/evtsrv/eventport.h"

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <vector>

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
// A request has been carried out when it returns. It answers the job's result where it says so, else the
// event port's, which tells no more than that there is such a job; both call success by the same number.
// Programs are given by bank select MSB, LSB and program, or by the index of their bank, which answers
// JOB::Result_ArgumentError when there is none.
class SONORAK_TARNCMA_EXPORT ClientInterface : public EvtSrv::EventPort {
public:
    // Without a name, the port is given one.
    ClientInterface(EvtSrv::EventPortManager* manager, const char* name);
    ~ClientInterface() override;

    // Store the edited program. These answer the job's result.
    std::uint32_t storeVoice(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program,
                             bool keepProgramChange);
    std::uint32_t storeVoice(std::uint8_t bankIndex, std::uint8_t program, bool keepProgramChange);
    std::uint32_t storeMix(std::uint8_t number, bool select); // also Result_Void is a success
    std::uint32_t storeMixVoice(std::uint16_t part, std::uint8_t msb, std::uint8_t lsb, std::uint8_t program,
                                bool keepProgramChange);
    std::uint32_t storeMixVoice(std::uint16_t part, std::uint8_t bankIndex, std::uint8_t program,
                                bool keepProgramChange);
    std::uint32_t storePerf(std::uint8_t msb, std::uint8_t lsb, std::uint8_t number, bool select);
    std::uint32_t storePerf(std::uint8_t bankIndex, std::uint8_t number, bool select);
    std::uint32_t storeMaster(std::uint8_t number, bool select);
    std::uint32_t storeRemote(std::uint8_t number);
    std::uint32_t storeUtility();

    // Recall the last edit, initialise, and copy from other programs. Without arguments, everything is
    // initialised. Those of voices and the copies into a multi answer the job's result.
    std::uint32_t jobVoiceRecall();
    std::uint32_t jobVoiceInitNormal();
    template <std::same_as<bool>... Flags>
    requires(sizeof...(Flags) == 8) std::uint32_t
        jobVoiceInitNormal(bool waves, bool common, Flags... elements) {
        return initNormalVoice(waves, common, static_cast<std::uint8_t>(maskOf(elements...)));
    }
    std::uint32_t jobVoiceInitDrum();
    std::uint32_t jobVoiceInitDrum(bool waves, bool common, bool oneKey, std::uint8_t key);
    std::uint32_t jobMixRecall();
    std::uint32_t jobMixInit();
    // The flags are those of the sixteen parts, and that of the audio inputs.
    template <std::same_as<bool>... Flags>
    requires(sizeof...(Flags) == 17) std::uint32_t jobMixInit(bool common, Flags... flags) {
        const auto mask = maskOf(flags...);
        return initMix(common, static_cast<std::uint16_t>(mask), mask >> 16);
    }
    std::uint32_t jobMixCopyPart(std::uint8_t fromStored, std::uint8_t multiNumber, std::uint8_t source,
                                 std::uint8_t target);
    std::uint32_t jobMixCopyVoice(std::uint8_t bankIndex, std::uint8_t program, bool chorus, bool reverb,
                                  bool masterEffect, bool masterEq);
    std::uint32_t jobMixCopyPerf(std::uint8_t bankIndex, std::uint8_t program, bool chorus, bool reverb,
                                 bool masterEffect, bool masterEq, bool insertion, bool insertionSwitch,
                                 std::uint16_t part);
    std::uint32_t jobPerfRecall();
    std::uint32_t jobPerfCopyPartCurrent(std::uint8_t source, std::uint8_t target);
    std::uint32_t jobPerfCopyPartUser(std::uint8_t msb, std::uint8_t lsb, std::uint8_t number,
                                      std::uint8_t source, std::uint8_t target);
    std::uint32_t jobPerfCopyPartUser(std::uint8_t bankIndex, std::uint8_t number, std::uint8_t source,
                                      std::uint8_t target);
    std::uint32_t jobPerfCopyVoice(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program, bool chorus,
                                   bool reverb, bool masterEffect, bool masterEq);
    std::uint32_t jobPerfCopyVoice(std::uint8_t bankIndex, std::uint8_t program, bool chorus, bool reverb,
                                   bool masterEffect, bool masterEq);
    std::uint32_t jobPerfInit();
    std::uint32_t jobPerfInit(bool common, bool part1, bool part2, bool part3, bool part4, bool audioInputs);
    std::uint32_t jobMasterInit();
    std::uint32_t jobMasterInit(bool common, bool zones, std::uint8_t zoneLayout, std::uint8_t channelA,
                                std::uint8_t channelB, std::uint8_t splitPoint);

    // Have the instrument send the edited program, or all it has.
    std::uint32_t jobVoiceBulk();
    std::uint32_t jobMixBulk();
    std::uint32_t jobPerfBulk();
    std::uint32_t jobMasterBulk();
    std::uint32_t jobAllBulk();

    std::uint32_t reloadUserWaveform();
    std::uint32_t changeLockStateOfMasterModel(bool lock, bool withResult);
    // The voice of a part of a stored multi; ContentNumber_Void when there is none.
    std::uint32_t getVoiceContentsNumber(std::uint8_t multiNumber, std::uint16_t part,
                                         std::uint32_t& contentNumber);

    // Comparisons and category searches keep the edited program, let others be heard in its place, and bring
    // it back at the end. These answer the job's result.
    std::uint32_t beginComparisonOfVoice(std::uint16_t part);
    std::uint32_t endComparisonOfVoice(std::uint16_t part);
    std::uint32_t reflectVoiceForComparison(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program,
                                            std::uint16_t part);
    std::uint32_t beginCategorySearch(bool keepEdited);
    std::uint32_t endCategorySearch(bool goBack, bool withEdited);
    std::uint32_t changeComparisonOfMulti(std::uint8_t on, bool withResult);
    std::uint32_t reflectMultiForComparison(std::uint8_t number);
    std::uint32_t beginComparisonOfMixCopyPart();
    std::uint32_t endComparisonOfMixCopyPart();
    std::uint32_t beginComparisonOfMixCopyVoice();
    std::uint32_t endComparisonOfMixCopyVoice();
    std::uint32_t beginComparisonOfMixCopyPerf();
    std::uint32_t endComparisonOfMixCopyPerf();
    std::uint32_t beginCategorySearchOfMixVoice(std::uint16_t part, bool keepEdited);
    std::uint32_t endCategorySearchOfMixVoice(std::uint16_t part, bool goBack, bool withEdited);
    std::uint32_t reflectMixVoiceForCategorySearch(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program,
                                                   std::uint16_t part);
    std::uint32_t beginComparisonOfPerfCopyPart();
    std::uint32_t endComparisonOfPerfCopyPart();
    std::uint32_t beginComparisonOfPerfCopyVoice();
    std::uint32_t endComparisonOfPerfCopyVoice();
    std::uint32_t changeComparisonOfPerf(std::uint8_t on, bool withResult);
    std::uint32_t reflectPerfForComparison(std::uint8_t msb, std::uint8_t lsb, std::uint8_t number);
    std::uint32_t beginCategorySearchOfPerf(bool keepEdited);
    std::uint32_t endCategorySearchOfPerf(bool goBack, bool withEdited);
    // Looks for a voice of the performance creator. `part` gets the part that is selected then.
    std::uint32_t beginCategorySearchOfPerfVoice(std::uint16_t userPart, std::uint8_t& part,
                                                 std::uint8_t kind, std::uint8_t origin);
    std::uint32_t endCategorySearchOfPerfVoice(bool goBack);
    std::uint32_t reflectPerfVoiceForCategorySearch(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program,
                                                    std::uint8_t splitPoint, std::uint8_t splitSide);

    // Load stored programs into the models, whole or block by block.
    std::uint32_t reflectMulti(std::uint8_t number, bool withResult);
    std::uint32_t reflectPresetMulti(std::uint16_t number, bool withResult);
    std::uint32_t reflectInitialMulti(std::uint16_t number, bool withResult);
    std::uint32_t reflectMultiCommon(std::uint8_t number, bool flag, bool withResult);
    std::uint32_t reflectMultiPart(std::uint8_t part, bool flag, bool withResult);
    std::uint32_t reflectDemoCommon(std::uint8_t number, bool withResult);
    std::uint32_t reflectDemoPart(std::uint8_t part, bool withResult);
    std::uint32_t reflectPerformanceCommon(std::uint8_t msb, std::uint8_t lsb, std::uint8_t number, bool flag,
                                           bool withResult);
    std::uint32_t reflectPerformancePart(std::uint8_t part, bool flag, bool withResult);
    // Asks again for the voice that the assistant left to the player: what came with its EvtTyp_StopAll.
    std::uint32_t reflect(EvtSrv::MemoryHolder* recorded);

    // Select programs, which loads them as far as the mode lets it.
    std::uint32_t reflectVoice(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program);
    std::uint32_t reflectVoice(std::uint8_t bankIndex, std::uint8_t program);
    std::uint32_t reflectPerf(std::uint8_t msb, std::uint8_t lsb, std::uint8_t number);
    std::uint32_t reflectPerf(std::uint8_t bankIndex, std::uint8_t number);
    std::uint32_t reflectMix(std::uint8_t number);
    std::uint32_t reflectMaster(std::uint8_t number);
    std::uint32_t reflectRemote(std::uint8_t number);
    std::uint32_t reflectUtility() { return JOB::Result_Void; }
    std::uint32_t reflectMixVoice(std::uint16_t part, std::uint8_t msb, std::uint8_t lsb,
                                  std::uint8_t program);
    std::uint32_t reflectMixVoice(std::uint16_t part, std::uint8_t bankIndex, std::uint8_t program);
    std::uint32_t reflectPerfVoice(std::uint16_t part, std::uint8_t msb, std::uint8_t lsb,
                                   std::uint8_t program);
    std::uint32_t reflectPerfVoice(std::uint16_t part, std::uint8_t bankIndex, std::uint8_t program);

    // Result_DoNothing when a comparison runs already, or none does.
    std::uint32_t beginComparisonOfMulti();
    std::uint32_t endComparisonOfMulti();
    std::uint32_t beginComparisonOfPerf();
    std::uint32_t endComparisonOfPerf();
    bool checkModeCompare();
    // True unless the sequencer plays.
    bool checkSequencerPlay();

    // The assistant's models, shared with it. What is created here is the caller's and goes back through the
    // destroy operation.
    CreateResult createClientMultiParameterModel(MultiParameterModel*& model);
    CreateResult createClientWaveParameterModel(WaveParameterModel*& model);
    CreateResult createClientMasterParameterModel(MasterParameterModel*& model);
    CreateResult createClientRemoteParameterModel(RemoteParameterModel*& model);
    CreateResult createClientSystemParameterModel(SystemParameterModel*& model);
    CreateResult createClientArpeggioParameterModel(ArpeggioParameterModel*& model);
    CreateResult createClientAdditionalParameterModel(AdditionalParameterModel*& model);
    // Null for a part that doesn't exist.
    CreateResult createClientVoiceParameterModel(VoiceParameterModel*& model, std::uint16_t part);
    MultiParameterModel* createClientMultiParameterModel() {
        return created(&ClientInterface::createClientMultiParameterModel);
    }
    WaveParameterModel* createClientWaveParameterModel() {
        return created(&ClientInterface::createClientWaveParameterModel);
    }
    MasterParameterModel* createClientMasterParameterModel() {
        return created(&ClientInterface::createClientMasterParameterModel);
    }
    RemoteParameterModel* createClientRemoteParameterModel() {
        return created(&ClientInterface::createClientRemoteParameterModel);
    }
    SystemParameterModel* createClientSystemParameterModel() {
        return created(&ClientInterface::createClientSystemParameterModel);
    }
    ArpeggioParameterModel* createClientArpeggioParameterModel() {
        return created(&ClientInterface::createClientArpeggioParameterModel);
    }
    AdditionalParameterModel* createClientAdditionalParameterModel() {
        return created(&ClientInterface::createClientAdditionalParameterModel);
    }
    VoiceParameterModel* createClientVoiceParameterModel(std::uint16_t part) {
        VoiceParameterModel* model;
        createClientVoiceParameterModel(model, part);
        return model;
    }
    VoiceParameterModel* createClientMetronomeParameterModel();
    // The voices of the first parts, in place of what the vector holds. Answers how many there are.
    std::uint16_t createClientVoiceParameterModel(std::vector<VoiceParameterModel*>& models,
                                                  std::uint16_t count);
    void destroyClientMultiParameterModel(MultiParameterModel* model) { release(model); }
    void destroyClientWaveParameterModel(WaveParameterModel* model) { release(model); }
    void destroyClientMasterParameterModel(MasterParameterModel* model) { release(model); }
    void destroyClientRemoteParameterModel(RemoteParameterModel* model) { release(model); }
    void destroyClientSystemParameterModel(SystemParameterModel* model) { release(model); }
    void destroyClientArpeggioParameterModel(ArpeggioParameterModel* model) { release(model); }
    void destroyClientAdditionalParameterModel(AdditionalParameterModel* model) { release(model); }
    void destroyClientMetronomeParameterModel(VoiceParameterModel* model) { release(model); }
    void destroyClientVoiceParameterModel(VoiceParameterModel* model, std::uint16_t) { release(model); }
    void destroyClientVoiceParameterModel(std::vector<VoiceParameterModel*>& models);

    // The same models for as long as the client lives.
    AdditionalParameterModel* getAddModel() {
        return kept(m_additional, [&] { return createClientAdditionalParameterModel(); });
    }
    SystemParameterModel* getSysModel() {
        return kept(m_system, [&] { return createClientSystemParameterModel(); });
    }
    MultiParameterModel* getMltModel() {
        return kept(m_multi, [&] { return createClientMultiParameterModel(); });
    }
    ArpeggioParameterModel* getArpModel() {
        return kept(m_arpeggio, [&] { return createClientArpeggioParameterModel(); });
    }
    MasterParameterModel* getMstModel() {
        return kept(m_master, [&] { return createClientMasterParameterModel(); });
    }
    RemoteParameterModel* getRmtModel() {
        return kept(m_remote, [&] { return createClientRemoteParameterModel(); });
    }
    WaveParameterModel* getWvfModel() {
        return kept(m_wave, [&] { return createClientWaveParameterModel(); });
    }
    VoiceParameterModel* getMtrModel() {
        return kept(m_metronome, [&] { return createClientMetronomeParameterModel(); });
    }
    VoiceParameterModel* getVceModel(std::uint16_t part) {
        return kept(m_voices[part], [&] { return createClientVoiceParameterModel(part); });
    }

protected:
    std::uint32_t sendEvent(bool withResult, std::uint32_t type, EvtSrv::MemoryHolder* request);
    template <typename... Items>
    std::uint32_t request(bool withResult, std::uint32_t type, std::uint8_t kind, Items... items) {
        JOB::ArgumentMemory arguments(kind);
        (arguments.write(items), ...);
        return sendEvent(withResult, type, &arguments);
    }
    std::uint32_t initNormalVoice(bool waves, bool common, std::uint8_t elementMask);

private:
    struct Releaser {
        void operator()(ModelSrv::ModelRoot* model) const { ModelSrv::ModelRoot::releaseModel(model); }
    };
    template <typename Model>
    using Kept = std::unique_ptr<Model, Releaser>;

    template <typename Model>
    Model* created(CreateResult (ClientInterface::*create)(Model*&)) {
        Model* model;
        (this->*create)(model);
        return model;
    }
    template <typename Model, typename Create>
    static Model* kept(Kept<Model>& model, Create create) {
        if (!model) model.reset(create());
        return model.get();
    }
    static void release(ModelSrv::ModelRoot* model) {
        if (model) ModelSrv::ModelRoot::releaseModel(model);
    }
    // `appended` gets what the job answers behind its result, if it does.
    std::uint32_t ask(std::uint32_t type, EvtSrv::MemoryHolder* request,
                      std::optional<std::uint32_t>& appended);
    void askSize(std::uint32_t type, std::initializer_list<std::uint16_t*> counts);

    template <std::same_as<bool>... Flags>
    static constexpr std::uint32_t maskOf(Flags... flags) {
        std::uint32_t mask = 0;
        int bit = 0;
        ((mask |= std::uint32_t{flags} << bit++), ...);
        return mask;
    }
    std::uint32_t reflectMulti(ContSrv::_ContType type, std::uint32_t number, bool withResult);
    std::uint32_t tryComparison(AdditionalParameterModel::ComparableNode& program, std::uint8_t on);
    std::uint32_t initMix(bool common, std::uint16_t partMask, std::uint8_t audioInputs);

    EvtSrv::EventPortManager* m_manager;
    std::map<std::uint16_t, Kept<VoiceParameterModel>> m_voices;
    Kept<VoiceParameterModel> m_metronome;
    Kept<WaveParameterModel> m_wave;
    Kept<MasterParameterModel> m_master;
    Kept<RemoteParameterModel> m_remote;
    Kept<ArpeggioParameterModel> m_arpeggio;
    Kept<MultiParameterModel> m_multi;
    Kept<SystemParameterModel> m_system;
    Kept<AdditionalParameterModel> m_additional;
};

} // namespace CMA
