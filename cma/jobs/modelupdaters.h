#pragma once

#include "cma/models/coremodelserver.h"

namespace EvtSrv {
class EventPort;
}

// Hand the live models the updaters that keep them consistent and carry out what some parameters ask for.
// Doing it again changes nothing. The updaters use the jobs and tools until the models go.
namespace CMA {

class GeneralStateManagementTool;
class GroupIdManagementTool;
class JobReceiver;

SONORAK_TARNCMA_EXPORT void createCorrectUpdaters(CoreModelServer& models, GeneralStateManagementTool& state,
                                                  GroupIdManagementTool& groupId);
SONORAK_TARNCMA_EXPORT void createRemoteChangeUpdater(CoreModelServer& models, JobReceiver& remoteReflect);
SONORAK_TARNCMA_EXPORT void createMasterChangeUpdaters(CoreModelServer& models, JobReceiver& masterReflect,
                                                       GeneralStateManagementTool& state);
SONORAK_TARNCMA_EXPORT void createPerformanceChangeUpdater(CoreModelServer& models,
                                                           JobReceiver& performanceReflect);
SONORAK_TARNCMA_EXPORT void createMultiChangeUpdater(CoreModelServer& models, JobReceiver& multiReflect);
SONORAK_TARNCMA_EXPORT void createDemoChangeUpdater(CoreModelServer& models, JobReceiver& demoReflect);
SONORAK_TARNCMA_EXPORT void createProgramChangeUpdaters(CoreModelServer& models, JobReceiver& voiceReflect,
                                                        GeneralStateManagementTool& state);
SONORAK_TARNCMA_EXPORT void createWaveSelectChangeUpdater(CoreModelServer& models,
                                                          JobReceiver& waveformReflect);
SONORAK_TARNCMA_EXPORT void createWaveNumberChangeUpdater(CoreModelServer& models,
                                                          JobReceiver& waveformReflect);
SONORAK_TARNCMA_EXPORT void createMetronomeChangeUpdater(CoreModelServer& models,
                                                         JobReceiver& metronomeReflect);
// Where the player client is connected, it loads the voices of voice mode from then on.
SONORAK_TARNCMA_EXPORT void setMmsEventPort(CoreModelServer& models, EvtSrv::EventPort* port,
                                            std::uint32_t clientIndex);

} // namespace CMA
