/*
 * Turns raw readings from the tone generator into the segments or LEDs that a panel meter lights.
 * The tool listens to its own block of monitor parameters: update() reacts to a new effect, meter
 * or switch, and tick() counts the time between readings. Both lead to updateMeter(), which finds
 * the effect that the block names, requests two readings and writes them back converted. A reading
 * is taken only if the meter in the block is the one that the effect has.
 */
#include "cma/assistant/ostramonitormanagementtool.h"

#include "cma/models/coremodel.h"
#include "cma/models/generalstatemanagementtool.h"
#include "cma/tables/elements.h"
#include "cma/updaters/sendmessagetools.h"

#include <algorithm>
#include <cmath>

namespace CMA {

namespace {

using namespace ADD::OstraMonitorParam8;

constexpr std::uint8_t MasterEffect = 1; // of "Effect"

// In dB. A meter lights its segments up to the first threshold that the level is below.
constexpr double segmentThresholds[] = {-22, -20,  -18, -16,  -14, -12,  -10, -8.5, -7,  -6,  -5,
                                        -4,  -3.5, -3,  -2.5, -2,  -1.5, -1,  -0.5, 0,   0.3, 0.6,
                                        1.0, 1.3,  1.6, 2.0,  2.2, 2.4,  2.6, 2.8,  3.0, 20.0};
// The pedal positions from which on each LED is the one that is lit.
constexpr std::uint16_t wahThresholds[] = {0, 1, 4682, 9363, 14044, 18725, 23406, 28087};

// The result is the number of thresholds that the level has reached. Level 1 with offset 3.0 is
// 3.0 dB and gives 31, level 0 is minus infinity and gives 0, and 20 dB or more gives 32.
std::uint8_t segment(double level, double offset) {
    const auto decibels = 10 * std::log10(level) + offset;
    const auto* above = std::ranges::upper_bound(segmentThresholds, decibels);
    return static_cast<std::uint8_t>(above - segmentThresholds);
}

} // namespace

OstraMonitorManagementTool::OstraMonitorManagementTool(SendMessageTools& sendTools,
                                                       const GeneralStateManagementTool& generalState,
                                                       CoreModel& coreModel, std::uint16_t unit,
                                                       std::uint8_t cycleLength)
    : m_sendTools(sendTools), m_generalState(generalState), m_coreModel(coreModel),
      m_monitor(coreModel.getAdditionalModel()->ostra.monitor.getElement(unit)->param8),
      m_cycleLength(cycleLength) {
    // The block then holds a pointer to this tool, which the destructor takes out again. The core
    // model therefore has to outlive the tool.
    m_monitor.addUpdater(this, true, ModelSrv::ModelPartIndex_All);
}

OstraMonitorManagementTool::~OstraMonitorManagementTool() {
    m_monitor.removeUpdater(this, false);
}

void OstraMonitorManagementTool::update(ModelSrv::ModelPart*, const std::uint8_t& value,
                                        std::uint16_t element) {
    switch (element) {
    case Effect:
    case Part:
    case Block:
        // This write comes back to update() as a change of Switch, which is where m_on is cleared.
        m_monitor.write(Switch, 0);
        break;
    case Type:
        // Here m_meter is still the meter before this change, so it must be compared before the
        // next line replaces it.
        if (const auto target = findTarget(); !target || target->meter != m_meter) m_monitor.write(Switch, 0);
        m_meter = value;
        break;
    case Switch:
        if (value != m_on && value == 1) {
            // The first reading is forced, so switching on shows current values or zeros at once.
            updateMeter(true);
            m_cycle = 0;
        }
        m_on = value;
        break;
    }
}

void OstraMonitorManagementTool::tick() {
    if (m_on != 1) return;
    // With a cycle length of 3, three ticks pass and the fourth reads. With 0, every tick reads.
    if (m_cycle++ < m_cycleLength) return;
    updateMeter(false);
    m_cycle = 0;
}

// None when the part has no insertion unit.
std::optional<OstraMonitorManagementTool::Target> OstraMonitorManagementTool::findTarget() const {
    constexpr std::uint16_t InsertionCompressor = 0x20;
    constexpr std::uint16_t MasterCompressor = 2;
    if (m_monitor.value(Effect) == MasterEffect) {
        auto& effect = m_generalState.isStateVoice() ? m_coreModel.getSystemModel()->masterEffect
                                                     : m_coreModel.getMultiModel()->masterEffect;
        return Target{MasterEffect, 0, 0, meterOf(effect, MasterCompressor)};
    }
    const std::uint16_t part = m_monitor.value(Part);
    const auto block = m_monitor.value(Block);
    std::uint8_t unit = 0;
    // Leaves before the effect is looked up.
    if (!m_coreModel.getInsertionUnitManagementTool()->findUnitOfPart(part, unit)) return std::nullopt;
    return Target{0, unit, block, meterOf(findInsertion(part, block), InsertionCompressor)};
}

EffectNodeBase& OstraMonitorManagementTool::findInsertion(std::uint16_t part, std::uint8_t block) const {
    if (part != InsertionUnitManagementTool::AdInputPart)
        return *m_coreModel.getVoiceModel(part)->insertion.blocks.getElement(block);
    auto& input = m_generalState.isStateVoice() ? m_coreModel.getSystemModel()->adInsertion
                                                : m_coreModel.getMultiModel()->adInsertion;
    return *input.blocks.getElement(block);
}

// The compressor shows what its first parameters select, all others are wahs.
std::uint8_t OstraMonitorManagementTool::meterOf(EffectNodeBase& effect, std::uint16_t compressorType) {
    constexpr std::uint16_t MeterSelect = 10;
    if (effect.param16.value(EffectParameterSpecTableInterface::Type) != compressorType) return LedWah;
    const auto selected = effect.param16.value(MeterSelect);
    // Relies on the order of Meter: 0 is the level, 1 the gain reduction. A larger value must not
    // pass as LedWah, which is 2.
    return selected <= GainReductionMeter ? static_cast<std::uint8_t>(selected) : std::uint8_t{NoMeter};
}

void OstraMonitorManagementTool::updateMeter(bool force) {
    const auto target = findTarget();
    std::uint16_t first = 0;
    std::uint16_t second = 0;
    if (target && target->meter == m_meter) {
        m_sendTools.requestTgiParameter(target->effect, target->unit, target->block, first, second);
        first = convert(first);
        second = convert(second);
    } else if (!force) {
        return;
    }
    m_monitor.write(Value1, first, force);
    m_monitor.write(Value2, second, force);
}

std::uint8_t OstraMonitorManagementTool::convert(std::uint16_t reading) const {
    const bool isMaster = m_monitor.value(Effect) == MasterEffect;
    const double level = reading;
    switch (m_meter) {
    case LevelMeter:
        // For an insertion effect, a reading of 32767 with adjustment 1 is level 1, so 3.0 dB and
        // segment 31. Only the master effect adds an offset of its own.
        return segment(level * m_monitor.value(OutMeterAdjustment) / 32767,
                       3.0 + (isMaster ? m_monitor.value(OutMeterOffset) : 0));
    case GainReductionMeter:
        return segment(level * m_monitor.value(GrMeterAdjustment) / 13684,
                       2.23 + (isMaster ? m_monitor.value(GrMeterOffset) : 0));
    case LedWah:
        // Reading 5000 has reached 0, 1 and 4682, so LED 2 is lit. The threshold 0 keeps the
        // result from falling below 0.
        return static_cast<std::uint8_t>(std::ranges::upper_bound(wahThresholds, reading) - wahThresholds -
                                         1);
    default:
        return 0;
    }
}

} // namespace CMA
