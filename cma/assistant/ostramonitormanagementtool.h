#pragma once

#include "cma/export.h"
#include "cma/models/modelparams.h"

#include <cstdint>
#include <optional>

namespace CMA {

class CoreModel;
class EffectNodeBase;
class GeneralStateManagementTool;
class SendMessageTools;

// The meters on the panel of one modelled effect: asks the tone generator for the readings of the effect that
// the panel shows and puts what its meters display into the additional model. It reads while the monitor is
// switched on; whatever selects another effect or meter switches it off.
class SONORAK_TARNCMA_EXPORT OstraMonitorManagementTool : public ModelSrv::ModelUpdater<std::uint8_t> {
public:
    // `cycleLength` ticks pass between two readings.
    OstraMonitorManagementTool(SendMessageTools& sendTools, const GeneralStateManagementTool& generalState,
                               CoreModel& coreModel, std::uint16_t unit, std::uint8_t cycleLength);
    ~OstraMonitorManagementTool() override;

    using ModelUpdater::update;
    void update(ModelSrv::ModelPart* part, const std::uint8_t& value, std::uint16_t element) override;
    void tick();

private:
    enum Meter : std::uint8_t { LevelMeter, GainReductionMeter, LedWah, NoMeter };
    // An effect as the tone generator knows it, and the meter that it has.
    struct Target {
        std::uint8_t effect;
        std::uint8_t unit;
        std::uint8_t block;
        std::uint8_t meter;
    };

    static std::uint8_t meterOf(EffectNodeBase& effect, std::uint16_t compressorType);
    std::optional<Target> findTarget() const;
    EffectNodeBase& findInsertion(std::uint16_t part, std::uint8_t block) const;
    void updateMeter(bool force);
    std::uint8_t convert(std::uint16_t reading) const;

    SendMessageTools& m_sendTools;
    const GeneralStateManagementTool& m_generalState;
    CoreModel& m_coreModel;
    ModelParams<std::uint8_t>& m_monitor;
    const std::uint8_t m_cycleLength;
    std::uint8_t m_cycle = 0;
    // As they were before the update that is running.
    std::uint8_t m_meter = NoMeter;
    std::uint8_t m_on = 0;
};

} // namespace CMA
