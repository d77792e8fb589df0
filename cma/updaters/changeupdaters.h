#pragma once

#include "cma/assistant/generalstatemanagementtool.h"
#include "cma/jobs/jobreceiver.h"
#include "cma/models/coremodel.h"
#include "cma/updaters/triggerupdater.h"

namespace EvtSrv {
class EventPort;
}

// Some parameters are requests: a program number asks for that program, a mode for a change to it. These
// updaters carry them out. The jobs get their arguments without a kind in front.
namespace CMA {

// Loads the master program or remote template of a new number.
class NumberChangeUpdater : public TriggerUpdater<std::uint8_t> {
public:
    NumberChangeUpdater(ModelParams<std::uint8_t>& block, JobReceiver& job) : m_job(job) { watch(block); }

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    JobReceiver& m_job;
};

// Loads the multi or demo of a new program number.
class MultiChangeUpdater : public TriggerUpdater<std::uint8_t> {
public:
    MultiChangeUpdater(ModelParams<std::uint8_t>& block, JobReceiver& job) : m_job(job) { watch(block); }

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    JobReceiver& m_job;
};

class PerformanceChangeUpdater : public TriggerUpdater<std::uint8_t> {
public:
    PerformanceChangeUpdater(AdditionalParameterModel& additional, JobReceiver& job);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    ModelParams<std::uint8_t>& m_block;
    JobReceiver& m_job;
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
class ProgramChangeUpdater : public TriggerUpdater<std::uint8_t> {
public:
    ProgramChangeUpdater(AdditionalParameterModel& additional, JobReceiver& voiceReflect,
                         GeneralStateManagementTool& state);

    void setMmsEventPort(EvtSrv::EventPort* port, std::uint32_t clientIndex);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    ModelParams<std::uint8_t>& m_block;
    JobReceiver& m_voiceReflect;
    GeneralStateManagementTool& m_state;
    EvtSrv::EventPort* m_playerPort = nullptr;
    std::uint32_t m_playerClientIndex = 0;
};

// Loads the voice that is selected for a part of a multi or performance.
class PartProgramChangeUpdater : public TriggerUpdater<std::uint8_t> {
public:
    PartProgramChangeUpdater(MultiParameterModel& multi, JobReceiver& voiceReflect,
                             GeneralStateManagementTool& state);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    JobReceiver& m_voiceReflect;
    GeneralStateManagementTool& m_state;
};

// Load the waveform of an element: preset or user, and its number.
class WaveSelectChangeUpdater : public TriggerUpdater<std::uint8_t> {
public:
    WaveSelectChangeUpdater(VoiceParameterModelMap& voices, JobReceiver& waveformReflect);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    JobReceiver& m_waveformReflect;
};

class WaveNumberChangeUpdater : public TriggerUpdater<std::uint16_t> {
public:
    WaveNumberChangeUpdater(VoiceParameterModelMap& voices, JobReceiver& waveformReflect);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint16_t value, std::uint16_t index) override;

private:
    JobReceiver& m_waveformReflect;
};

// Gives a voice as many elements as its new type has.
class VoiceTypeChangeUpdater : public TriggerUpdater<std::uint8_t> {
public:
    explicit VoiceTypeChangeUpdater(VoiceParameterModelMap& voices);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;
};

// Loads the voice of a new click type.
class MetronomeChangeUpdater : public TriggerUpdater<std::uint8_t> {
public:
    MetronomeChangeUpdater(SystemParameterModel& system, JobReceiver& metronomeReflect);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    JobReceiver& m_metronomeReflect;
};

} // namespace CMA
