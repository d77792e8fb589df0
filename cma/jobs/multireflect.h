#pragma once

#include "cma/jobs/multirecallbase.h"

namespace CMA {

// Loads a stored multi.
class SONORAK_TARNCMA_EXPORT MultiReflect : public MultiRecallBase {
public:
    using MultiRecallBase::MultiRecallBase;

    // Content type, number and `withRecall`.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

// The same for a while, before the edited multi is stored: its marks stay.
class SONORAK_TARNCMA_EXPORT MultiReflectAtPreStore : public MultiRecallBase {
public:
    using MultiRecallBase::MultiRecallBase;

    // The multi's number.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

// Loads all but the voices of the parts.
class SONORAK_TARNCMA_EXPORT MultiCommonReflect : public MultiRecallBase {
public:
    using MultiRecallBase::MultiRecallBase;

    // The multi's number, a byte that isn't used, and `withRecall`.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

// The same for the multi of a demo song.
class SONORAK_TARNCMA_EXPORT DemoCommonReflect : public MultiRecallBase {
public:
    using MultiRecallBase::MultiRecallBase;

    // The demo's number and `withRecall`.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

// Loads the voice that a part selects.
class SONORAK_TARNCMA_EXPORT MultiPartReflect : public MultiRecallBase {
public:
    using MultiRecallBase::MultiRecallBase;

    // Behind the last part: the instrument is to hear that the program has changed.
    static constexpr std::uint8_t AllPartsDone = 16;

    // The part, or AllPartsDone.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};
using DemoPartReflect = MultiPartReflect;

// Loads a stored performance.
class SONORAK_TARNCMA_EXPORT PerformanceReflect : public MultiRecallBase {
public:
    using MultiRecallBase::MultiRecallBase;

    // Bank select MSB and LSB, and number.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

class SONORAK_TARNCMA_EXPORT PerformanceCommonReflect : public MultiRecallBase {
public:
    using MultiRecallBase::MultiRecallBase;

    // Bank select MSB and LSB, and number.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

class SONORAK_TARNCMA_EXPORT PerformancePartReflect : public MultiPartReflect {
public:
    using MultiPartReflect::MultiPartReflect;

    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;
};

// Answers which voice a part of a stored multi plays.
class SONORAK_TARNCMA_EXPORT GetVceContNumberFromMltCont : public JobReceiver {
public:
    using JobReceiver::JobReceiver;

    // Content type, number and part. The reply gets the voice's content number, or ContentNumber_Void.
    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override;

private:
    std::uint32_t getVoiceContentNumberOfPart(ContSrv::_ContType type, std::uint32_t number,
                                              std::uint16_t part, std::uint32_t& out);
};

} // namespace CMA
