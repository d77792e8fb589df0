#pragma once

#include "cma/export.h"
#include "cma/jobs/eventtypes.h"
#include "cma/jobs/jobresults.h"

#include <cstdint>
#include <vector>

namespace EvtSrv {
class MemoryHolder;
}

namespace CMA {

class AdditionalParameterModel;
class ArpeggioParameterModel;
class JobTools;
class MasterParameterModel;
class MultiParameterModel;
template <typename T>
class ModelParams;
class RemoteParameterModel;
class SystemParameterModel;
class VoiceParameterModel;
class WaveParameterModel;

// An operation on whole programs, asked for by an event of one type at the assistant's port. It answers one
// of the results of CMA::JOB.
class SONORAK_TARNCMA_EXPORT JobReceiver {
public:
    JobReceiver(JobTools* tools, std::uint32_t eventType) : m_tools(tools), m_eventType(eventType) {}
    JobReceiver(const JobReceiver&) = default;
    virtual ~JobReceiver() = default;

    // The main operation. The holder is read from behind the kind; either holder may be null.
    virtual std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) {
        return JOB::Result_Void;
    }
    // The operation of another kind.
    virtual std::uint32_t execOther(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret, std::uint8_t kind) {
        return JOB::Result_Void;
    }

    // Result_DoNothing when the event is not this job's.
    std::uint32_t receiveEvent(std::uint32_t eventType, EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret);
    std::uint32_t getEventType() const { return m_eventType; }
    // Another job that this one runs with its own arguments; not owned.
    void addSubReceiver(JobReceiver* receiver) { m_subReceivers.push_back(receiver); }

protected:
    JobReceiver* getSubReceiver(std::uint32_t eventType) const;
    std::uint32_t execSubEvent(std::uint32_t eventType, EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret);

    AdditionalParameterModel* getAddModel() const;
    SystemParameterModel* getSysModel() const;
    MultiParameterModel* getMltModel() const;
    ArpeggioParameterModel* getArpModel() const;
    VoiceParameterModel* getVceModel(std::uint16_t part) const;
    MasterParameterModel* getMstModel() const;
    RemoteParameterModel* getRmtModel() const;
    WaveParameterModel* getWvfModel() const;
    VoiceParameterModel* getMtrModel() const;

    std::uint32_t currentState() const;
    bool isStateVoice() const;
    bool isStatePerformance() const;
    bool isStateMulti() const;
    bool isStateDemo() const;
    bool isStateMaster() const;
    bool isStateRemote() const;
    bool isStateCompare() const;

    // The voice that a part plays now: bank select and program, or its content number.
    std::uint32_t getCurrentVoiceContentNumber(std::uint16_t part, std::uint8_t& msb, std::uint8_t& lsb,
                                               std::uint8_t& program) const;
    std::uint32_t getCurrentVoiceContentNumber(std::uint16_t part) const;
    // Unless the program change is kept, the voice is not loaded by it.
    std::uint32_t setCurrentVoiceContentNumber(std::uint16_t part, std::uint8_t msb, std::uint8_t lsb,
                                               std::uint8_t program, bool keepProgramChange);

    JobTools* m_tools;

private:
    ModelParams<std::uint8_t>* voiceSelection(std::uint16_t part) const;

    std::uint32_t m_eventType;
    std::vector<JobReceiver*> m_subReceivers;
};

} // namespace CMA
