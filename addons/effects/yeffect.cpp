/*
 * Keeps the settings of an effect and passes each on to the core, if there is one. Since they are
 * also remembered here, a core can be attached at any point and catch up. Parameters are stored as
 * places, but the core is given plain values.
 */
#include "addons/effects/yeffect.h"

#include <utility>

YEffect::YEffect(YParameterStorage parameters, int meters)
    : m_parameters(std::move(parameters)), m_meters(meters) {}

YEffect::~YEffect() = default;

void YEffect::attachCore(std::unique_ptr<YPluginCore> core) {
    // The previous core is destroyed here; a null pointer just detaches it.
    m_core = std::move(core);
    if (!m_core) return;
    // This goes before the calls below, because a core may use effect() in any of them.
    m_core->m_effect = this;
    m_core->setChannels(m_inputs, m_outputs);
    m_core->setSampleRate(m_sampleRate);
    m_core->setMaxBlockSize(m_maxBlockSize);
    m_core->setBypass(m_bypass);
    m_core->setPreset(m_parameters.currentPreset());
    for (int i = 0; i < m_parameters.parameterCount(); ++i) m_core->setParameter(i, plainValue(i));
}

void YEffect::setParameter(int index, float value) {
    m_parameters.setValue(index, value);
    if (m_core) m_core->setParameter(index, plainValue(index));
    if (onChange) onChange(index);

    // Counts parameters set in order. With three of them, indexes 0, 1, 2 move this to 1, 2, 3,
    // and 3 completes the row; a skipped or repeated index starts over.
    m_nextInRow = index == 0 ? 1 : index == m_nextInRow && index > 0 ? index + 1 : 0;
    if (index > 0 && m_nextInRow == m_parameters.parameterCount()) {
        // Cleared before the call, so that parameters set inside it can begin a new row.
        m_nextInRow = 0;
        allParametersLoaded();
    }
}

// The plain value stays.
void YEffect::setRange(int index, float minimum, float maximum) {
    // Read before the range changes, since the storage keeps the place. On a linear curve, 5 moves
    // from place 0.5 in 0 to 10 to 0.25 in 0 to 20.
    const float plain = plainValue(index);
    if (m_parameters.setRange(index, minimum, maximum)) setPlainValue(index, plain);
}

void YEffect::setPreset(int preset) {
    if (m_core) m_core->setPreset(preset);
    // The switch comes before the loop, which reads the values of the new preset and sends them
    // out through setParameter.
    m_parameters.setCurrentPreset(preset);
    for (int i = 0; i < m_parameters.parameterCount(); ++i) setParameter(i, m_parameters.value(i));
    presetLoaded(preset);
}

void YEffect::setChannels(int inputs, int outputs) {
    if (std::pair(inputs, outputs) == std::pair(m_inputs, m_outputs)) return;
    m_inputs = inputs;
    m_outputs = outputs;
    if (m_core) m_core->setChannels(inputs, outputs);
}

void YEffect::setSampleRate(double rate) {
    m_sampleRate = rate;
    if (m_core) m_core->setSampleRate(rate);
}

void YEffect::setMaxBlockSize(int samples) {
    m_maxBlockSize = samples;
    if (m_core) m_core->setMaxBlockSize(samples);
}

void YEffect::setBypass(bool on) {
    m_bypass = on;
    if (m_core) m_core->setBypass(on);
}

void YEffect::activate() {
    if (m_core) m_core->start();
}

void YEffect::deactivate() {
    if (m_core) m_core->stop();
}

void YEffect::process(YPluginCore::Input inputs, YPluginCore::Output outputs, int samples) {
    m_meters.setTimeBase(m_timeBase);
    // Brings in the queued messages before the core asks for them; endBlock drops them once it is
    // done.
    m_midi.beginBlock();
    if (m_core) m_core->process(inputs, outputs, samples);
    m_meters.endBlock(samples);
    m_midi.endBlock();
}
