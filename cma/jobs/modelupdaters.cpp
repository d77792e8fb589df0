/*
 * Creates the updaters of the live models and ties each to the parameter blocks it works on. Each
 * one goes into a named slot of the model server, by which it can be found again. The correcting
 * updaters form one set that is created in a single call; the others are created singly or in
 * pairs, as they need a job that does the loading. setMmsEventPort relies on this: it looks up the
 * slot that createProgramChangeUpdaters fills, and so has to come after it.
 */
#include "cma/jobs/modelupdaters.h"

#include "cma/jobs/changeupdaters.h"
#include "cma/models/voicetypechangeupdater.h"
#include "cma/tables/elements.h"
#include "cma/updaters/correctupdaters.h"

namespace CMA {

namespace {

// Where a program number stands in a block: behind a bank select, or alone.
constexpr std::uint16_t bankedProgramNumber = ProgramSelector::ProgramNumber;
// Used for multis and masters, whose blocks have no bank select in front of the number.
constexpr std::uint16_t plainProgramNumber = 0;

using Dependence = DependentCorrectUpdater::Dependence;

// Each entry pairs two parameters of the same block, here a main category with its sub category.
// The indices count only within the type of block that the updater watches.
constexpr Dependence voiceDependences[] = {
    {VoiceCommonParam8::VoiceCategory1Main, VoiceCommonParam8::VoiceCategory1Sub},
};
constexpr Dependence multiDependences[] = {
    {MultiCommonParam8::PerformanceCategoryMain, MultiCommonParam8::PerformanceCategorySub},
};
// One table is enough for the multi's and the system's master EQ, as both blocks use the same
// indices.
constexpr Dependence masterEqDependences[] = {
    {MasterEqParam8::EqShape1, MasterEqParam8::EqFrequency1},
};
// Each of the three voice choices has a bank and program of its own, so each needs its own pair.
constexpr Dependence systemDependences[] = {
    {SystemParam8::PerformanceCreatorLayerVoiceBank, SystemParam8::PerformanceCreatorLayerVoiceProgram},
    {SystemParam8::PerformanceCreatorSplitVoiceBank, SystemParam8::PerformanceCreatorSplitVoiceProgram},
    {SystemParam8::PerformanceCreatorDrumVoiceBank, SystemParam8::PerformanceCreatorDrumVoiceProgram},
};

} // namespace

// The models have to exist with their final number of parts, as the parts are watched one by one
// here.
void createCorrectUpdaters(CoreModelServer& models, GeneralStateManagementTool& state,
                           GroupIdManagementTool& groupId) {
    // The updater created first stands for the whole set. Without this check a second call would
    // run through all the watch calls again.
    if (models.getUpdater(CoreModelServer::VoiceTypeChange)) return;
    models.create<VoiceTypeChangeUpdater>(CoreModelServer::VoiceTypeChange, *models.getVoiceModels());
    // A single updater watches the common blocks of all parts, since the same dependence holds in
    // each.
    auto& voiceCommon =
        models.create<DependentCorrectUpdater>(CoreModelServer::VoiceCommonCorrect, voiceDependences);
    for (std::uint16_t part = 0; part < models.getVoiceModels()->getPartSum(); ++part)
        voiceCommon.watch(models.getVoiceModels()->parts(part)->common.param8);
    models.create<VoiceElementCorrectUpdater>(CoreModelServer::VoiceElementCorrect, *models.getVoiceModels());
    models.create<DependentCorrectUpdater>(CoreModelServer::MultiCommonCorrect, multiDependences)
        .watch(models.getMultiModel()->common.param8);
    // Besides the multi it gets the voices, the state and the group ids, as the only one of this
    // set that needs the tools.
    models.create<MultiPartCorrectUpdater>(CoreModelServer::MultiPartCorrect, *models.getMultiModel(),
                                           *models.getVoiceModels(), state, groupId);
    // Again one updater for several blocks: the multi's EQ and the system's.
    auto& masterEq =
        models.create<DependentCorrectUpdater>(CoreModelServer::MasterEqCorrect, masterEqDependences);
    masterEq.watch(models.getMultiModel()->masterEq.param8);
    masterEq.watch(models.getSystemModel()->masterEq.param8);
    models.create<DependentCorrectUpdater>(CoreModelServer::SystemCorrect, systemDependences)
        .watch(models.getSystemModel()->system.param8);

    // These four differ only in the block and in where its program number stands: voice and
    // performance have it behind a bank select, multi and master alone.
    models.create<CurrentNumberCorrectUpdater>(
        CoreModelServer::AddVoiceCorrect, models.getAdditionalModel()->voice.param8, bankedProgramNumber);
    models.create<CurrentNumberCorrectUpdater>(CoreModelServer::AddMultiCorrect,
                                               models.getAdditionalModel()->multi.param8, plainProgramNumber);
    models.create<CurrentNumberCorrectUpdater>(CoreModelServer::AddPerformanceCorrect,
                                               models.getAdditionalModel()->performance.param8,
                                               bankedProgramNumber);
    models.create<CurrentNumberCorrectUpdater>(
        CoreModelServer::AddMasterCorrect, models.getAdditionalModel()->master.param8, plainProgramNumber);
}

// Only the remote's block and the job are needed; the general state plays no part here.
void createRemoteChangeUpdater(CoreModelServer& models, JobReceiver& remoteReflect) {
    models.create<NumberChangeUpdater<ReflectRemote>>(
        CoreModelServer::RemoteChange, models.getAdditionalModel()->remote.param8, remoteReflect);
}

// Two slots with different tasks: the first has the job for loading a master, the second works on
// the live master's own parameters and gets no job. The values that resendProgramOfMaster writes
// belong to that live master.
void createMasterChangeUpdaters(CoreModelServer& models, JobReceiver& masterReflect,
                                GeneralStateManagementTool& state) {
    models.create<NumberChangeUpdater<ReflectMaster>>(
        CoreModelServer::MasterChange, models.getAdditionalModel()->master.param8, masterReflect);
    models.create<MasterProgramChangeUpdater>(CoreModelServer::MasterProgramChange, *models.getMasterModel(),
                                              *models.getAdditionalModel(), state);
}

// Gets the whole additional model, where the multi's and the demo's updaters get just their own
// block.
void createPerformanceChangeUpdater(CoreModelServer& models, JobReceiver& performanceReflect) {
    models.create<PerformanceChangeUpdater>(CoreModelServer::PerformanceChange, *models.getAdditionalModel(),
                                            performanceReflect);
}

void createMultiChangeUpdater(CoreModelServer& models, JobReceiver& multiReflect) {
    models.create<MultiChangeUpdater>(CoreModelServer::MultiChange, models.getAdditionalModel()->multi.param8,
                                      multiReflect);
}

// The same type of updater as for multis, told apart by its slot, its block and the job it is
// given.
void createDemoChangeUpdater(CoreModelServer& models, JobReceiver& demoReflect) {
    models.create<MultiChangeUpdater>(CoreModelServer::DemoChange, models.getAdditionalModel()->demo.param8,
                                      demoReflect);
}

// The two share the voice job and the state but take their numbers from different places: the
// first from the additional model, the second from the parts of the multi.
void createProgramChangeUpdaters(CoreModelServer& models, JobReceiver& voiceReflect,
                                 GeneralStateManagementTool& state) {
    models.create<ProgramChangeUpdater>(CoreModelServer::ProgramChange, *models.getAdditionalModel(),
                                        voiceReflect, state);
    models.create<PartProgramChangeUpdater>(CoreModelServer::PartProgramChange, *models.getMultiModel(),
                                            voiceReflect, state);
}

// Has the same models and kind of job as the wave number's updater below, but a slot of its own,
// so either can be created without the other.
void createWaveSelectChangeUpdater(CoreModelServer& models, JobReceiver& waveformReflect) {
    models.create<WaveSelectChangeUpdater>(CoreModelServer::WaveSelectChange, *models.getVoiceModels(),
                                           waveformReflect);
}

void createWaveNumberChangeUpdater(CoreModelServer& models, JobReceiver& waveformReflect) {
    models.create<WaveNumberChangeUpdater>(CoreModelServer::WaveNumberChange, *models.getVoiceModels(),
                                           waveformReflect);
}

// Gets the system model, which also holds the click type that MetronomeReflect::reflectClickVoice
// reads.
void createMetronomeChangeUpdater(CoreModelServer& models, JobReceiver& metronomeReflect) {
    models.create<MetronomeChangeUpdater>(CoreModelServer::MetronomeChange, *models.getSystemModel(),
                                          metronomeReflect);
}

// Does nothing while the slot is empty, so the port isn't kept for an updater created later. The
// cast holds because createProgramChangeUpdaters puts a ProgramChangeUpdater in this slot; another
// type there would break it. The updater for the parts isn't given the port.
void setMmsEventPort(CoreModelServer& models, EvtSrv::EventPort* port, std::uint32_t clientIndex) {
    if (auto* updater = models.getUpdater(CoreModelServer::ProgramChange))
        static_cast<ProgramChangeUpdater*>(updater)->setMmsEventPort(port, clientIndex);
}

} // namespace CMA
