#pragma once

#include "cma/models/coremodel.h"
#include "cma/models/generalstatemanagementtool.h"
#include "cma/models/groupidmanagementtool.h"
#include "cma/models/triggerupdater.h"

// Some parameters depend on others. These updaters bring them in line when the leading one changes.
namespace CMA {

// Writes a parameter again whose range depends on the one that changed. The block's own rules correct it.
class DependentCorrectUpdater : public TriggerUpdater<std::uint8_t> {
public:
    struct Dependence {
        std::uint16_t leading;
        std::uint16_t dependent;
    };

    explicit DependentCorrectUpdater(std::span<const Dependence> dependences) : m_dependences(dependences) {}

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    std::span<const Dependence> m_dependences;
};

// Gives the bands of an element's equaliser the values that suit its new type.
class VoiceElementCorrectUpdater : public TriggerUpdater<std::uint8_t> {
public:
    explicit VoiceElementCorrectUpdater(VoiceParameterModelMap& voices);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;
};

// Has "Current Number", which stands behind "Program Number", follow it.
class CurrentNumberCorrectUpdater : public TriggerUpdater<std::uint8_t> {
public:
    CurrentNumberCorrectUpdater(ModelParams<std::uint8_t>& block, std::uint16_t programNumber)
        : m_block(block), m_programNumber(programNumber) {
        watch(block);
    }

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    ModelParams<std::uint8_t>& m_block;
    std::uint16_t m_programNumber;
};

// Tells what a part plays with to whoever transmits its voice; the voice itself keeps its values.
class MultiPartCorrectUpdater : public TriggerUpdater<std::uint8_t> {
public:
    MultiPartCorrectUpdater(MultiParameterModel& multi, VoiceParameterModelMap& voices,
                            GeneralStateManagementTool& state, GroupIdManagementTool& groupId);

protected:
    void trigger(ModelSrv::ModelPart* part, std::uint8_t value, std::uint16_t index) override;

private:
    ModelParams<std::uint8_t>& m_multiCommon;
    VoiceParameterModelMap& m_voices;
    GeneralStateManagementTool& m_state;
    GroupIdManagementTool& m_groupId;
};

} // namespace CMA
