#pragma once

#include "cma/export.h"
#include "contsrv/contenttypes.h"

#include <cstdint>

// Whole programs between the store, the live models and scratch sets.
namespace CMA {

class CoreModel;
class JobTools;
class TemporaryCoreModel;

// Store a program of the set, under its name. Where it can't be stored, nothing has changed:
// Result_OpenContentsError.
[[nodiscard]] SONORAK_TARNCMA_EXPORT std::uint32_t storeVoice(JobTools& tools, CoreModel& from,
                                                              std::uint16_t part, std::uint32_t number);
[[nodiscard]] SONORAK_TARNCMA_EXPORT std::uint32_t storeMulti(JobTools& tools, CoreModel& from,
                                                              ContSrv::_ContType type, std::uint32_t number,
                                                              std::uint32_t partSum);
[[nodiscard]] SONORAK_TARNCMA_EXPORT std::uint32_t storeMaster(JobTools& tools, CoreModel& from,
                                                               std::uint32_t number);
[[nodiscard]] SONORAK_TARNCMA_EXPORT std::uint32_t storeRemote(JobTools& tools, CoreModel& from,
                                                               std::uint32_t number);

// Make a program of the set the edited one. A multi gets the stored voices that it selects.
SONORAK_TARNCMA_EXPORT std::uint32_t editVoice(JobTools& tools, TemporaryCoreModel& from, std::uint16_t part);
SONORAK_TARNCMA_EXPORT std::uint32_t editMulti(JobTools& tools, TemporaryCoreModel& from,
                                               std::uint32_t partSum);
SONORAK_TARNCMA_EXPORT std::uint32_t editMaster(JobTools& tools, TemporaryCoreModel& from);
SONORAK_TARNCMA_EXPORT std::uint32_t editRemote(JobTools& tools, TemporaryCoreModel& from);

// Read a stored program into the set, or an initial one where none is stored. `partSum` gets how many parts
// it has. The voice is that of the first part.
SONORAK_TARNCMA_EXPORT std::uint32_t readVoice(JobTools& tools, std::uint32_t number,
                                               TemporaryCoreModel& into);
SONORAK_TARNCMA_EXPORT std::uint32_t readMulti(JobTools& tools, ContSrv::_ContType type, std::uint32_t number,
                                               TemporaryCoreModel& into, std::uint32_t* partSum = nullptr);
SONORAK_TARNCMA_EXPORT std::uint32_t readMaster(JobTools& tools, std::uint32_t number,
                                                TemporaryCoreModel& into);
SONORAK_TARNCMA_EXPORT std::uint32_t readRemote(JobTools& tools, std::uint32_t number,
                                                TemporaryCoreModel& into);

} // namespace CMA
