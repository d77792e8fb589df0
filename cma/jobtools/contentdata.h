#pragma once

#include "cma/export.h"
#include "cma/models/jobresults.h"

#include <cstdint>

namespace ContSrv {
class Data;
}

namespace CMA {
class CoreModel;
}

// Whole programs between a set of models and the bytes that are stored of them (contentdata.cpp tells their
// layout). They answer Result_Success or Result_UnknownError.
namespace CMA::Content {

struct Record;

// The content ends behind the program.
[[nodiscard]] SONORAK_TARNCMA_EXPORT std::uint32_t writeVoice(CoreModel& models, ContSrv::Data& data,
                                                              std::uint16_t part);
[[nodiscard]] SONORAK_TARNCMA_EXPORT std::uint32_t writeMulti(CoreModel& models, ContSrv::Data& data,
                                                              std::uint32_t partSum);
[[nodiscard]] SONORAK_TARNCMA_EXPORT std::uint32_t writeMaster(CoreModel& models, ContSrv::Data& data);
[[nodiscard]] SONORAK_TARNCMA_EXPORT std::uint32_t writeRemote(CoreModel& models, ContSrv::Data& data);
// The instrument's settings; they have no end of their own.
SONORAK_TARNCMA_EXPORT std::uint32_t writeSystem(CoreModel& models, ContSrv::Data& data);

// A program that is cut changes nothing. The parts of a multi keep their voices; `partSum` gets how many it
// has. A voice is read into scratch models only, as live ones take it step by step (cma/jobs/voices.cpp).
SONORAK_TARNCMA_EXPORT std::uint32_t readVoice(CoreModel& models, ContSrv::Data& data, std::uint16_t part);
SONORAK_TARNCMA_EXPORT std::uint32_t readMulti(CoreModel& models, ContSrv::Data& data,
                                               std::uint32_t& partSum);
SONORAK_TARNCMA_EXPORT std::uint32_t readMaster(CoreModel& models, ContSrv::Data& data);
SONORAK_TARNCMA_EXPORT std::uint32_t readRemote(CoreModel& models, ContSrv::Data& data);
// Settings that are cut leave the models with some of their values only.
SONORAK_TARNCMA_EXPORT std::uint32_t readSystem(CoreModel& models, ContSrv::Data& data);

// Leave a program's data at the wanted record. False when there is none.
SONORAK_TARNCMA_EXPORT bool findInVoice(ContSrv::Data& data, const Record& record, std::uint32_t index = 0);
SONORAK_TARNCMA_EXPORT bool findInMulti(ContSrv::Data& data, const Record& record, std::uint32_t index = 0);

} // namespace CMA::Content
