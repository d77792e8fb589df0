#pragma once

#include "cma/jobs/jobreceiver.h"
#include "cma/models/coremodel.h"
#include "cma/models/generalstatemanagementtool.h"
#include "cma/models/triggerupdater.h"

namespace EvtSrv {
class EventPort;
}

// Some parameters are requests: a program number asks for that program, a mode for a change to it. These
// updaters carry them out. The jobs get their arguments without a kind in front.
namespace CMA {

template <typename T>
class JobTrigger : public TriggerUpdater<T> {
protected:
    explicit JobTrigger(JobReceiver& job) : m_job(job) {}

    template <typename Request>
    void run(const Request& request) {
        EvtSrv::MemoryHolder arguments;
        writeItems(arguments, request);
        arguments.rewind();
        EvtSrv::MemoryHolder reply;
        m_job.execEvent(&arguments, &reply);
    }

private:
    JobReceiver& m_job;
};

// Loads the master program or remote template of a new number.
template <typename Request>
class NumberChangeUpdater : public JobTrigger<std::uint8_t> {
public:
    NumberChangeUpdater(ModelParams<std::uint8_t>& block, JobReceiver& job) : JobTrigger(job) {
        watch(block);
    }

protected:
    void trigger(ModelSrv::ModelPart*, std::uint8_t value, std::uint16_t index) override {
        constexpr std::uint16_t number = 0;
        if (index == number) run(Request{value});
    }
};

// Loads the multi or demo of a new program number.
class MultiChangeUpdater : public JobTrigger<std::uint8_t> {
public:
    MultiChangeUpdater(ModelParams<std::uint8_t>& block, JobReceiver& job) : JobTrigger(job) { watch(block); }

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;
};

class PerformanceChangeUpdater : public JobTrigger<std::uint8_t> {
public:
    PerformanceChangeUpdater(AdditionalParameterModel& additional, JobReceiver& job);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    ModelParams<std::uint8_t>& m_block;
};

// A master program calls up a mode, and a program in it.
class MasterProgramChangeUpdater : public TriggerUpdater<std::uint8_t> {
public:
    MasterProgramChangeUpdater(MasterParameterModel& master, AdditionalParameterModel& additional,
                               GeneralStateManagementTool& state);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    void changeMode(std::uint8_t mode);
    void selectProgram(std::uint8_t program);

    ModelParams<std::uint8_t>& m_block;
    AdditionalParameterModel& m_additional;
    GeneralStateManagementTool& m_state;
};

// Loads the voice that is selected in voice mode, or lets the player do it once that is connected.
class ProgramChangeUpdater : public JobTrigger<std::uint8_t> {
public:
    ProgramChangeUpdater(AdditionalParameterModel& additional, JobReceiver& voiceReflect,
                         GeneralStateManagementTool& state);

    void setMmsEventPort(EvtSrv::EventPort* port, std::uint32_t clientIndex);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    ModelParams<std::uint8_t>& m_block;
    GeneralStateManagementTool& m_state;
    EvtSrv::EventPort* m_playerPort = nullptr;
    std::uint32_t m_playerClientIndex = 0;
};

// Loads the voice that is selected for a part of a multi or performance.
class PartProgramChangeUpdater : public JobTrigger<std::uint8_t> {
public:
    PartProgramChangeUpdater(MultiParameterModel& multi, JobReceiver& voiceReflect,
                             GeneralStateManagementTool& state);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    GeneralStateManagementTool& m_state;
};

// Load the waveform of an element: preset or user, and its number.
class WaveSelectChangeUpdater : public JobTrigger<std::uint8_t> {
public:
    WaveSelectChangeUpdater(VoiceParameterModelMap& voices, JobReceiver& waveformReflect);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;
};

class WaveNumberChangeUpdater : public JobTrigger<std::uint16_t> {
public:
    WaveNumberChangeUpdater(VoiceParameterModelMap& voices, JobReceiver& waveformReflect);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint16_t value, std::uint16_t index) override;
};

// Loads the voice of a new click type.
class MetronomeChangeUpdater : public JobTrigger<std::uint8_t> {
public:
    MetronomeChangeUpdater(SystemParameterModel& system, JobReceiver& metronomeReflect);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;
};

} // namespace CMA
