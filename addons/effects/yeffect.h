#pragma once

#include "addons/effects/ymidievent.h"
#include "addons/effects/yparameterstorage.h"
#include "addons/effects/yvubuffer.h"

#include <functional>
#include <memory>
#include <span>

class YEffect;

// What an effect does with sound. It gets plain values, and tells levels through the effect's meters.
class SONORAK_EFFECTS_EXPORT YPluginCore {
public:
    virtual ~YPluginCore() = default;

    // One buffer for each channel, all of this length.
    using Input = std::span<const float* const>;
    using Output = std::span<float* const>;
    virtual void process(Input inputs, Output outputs, int samples) {}

    virtual void setParameter(int index, float plain) {}
    virtual void setPreset(int preset) {}
    virtual void setChannels(int inputs, int outputs) {}
    virtual void setSampleRate(double rate) {}
    virtual void setMaxBlockSize(int samples) {}
    virtual void setBypass(bool on) {}
    virtual void start() {}
    virtual void stop() {}
    virtual int latency() const { return 0; } // in samples
    virtual int tail() const { return 0; }

protected:
    YEffect& effect() const { return *m_effect; }

private:
    friend class YEffect;
    YEffect* m_effect = nullptr; // while attached
};

// An effect: its parameters, what is played into it, the levels of its meters, and a core for the sound.
class SONORAK_EFFECTS_EXPORT YEffect {
public:
    YEffect(YParameterStorage parameters, int meters);
    virtual ~YEffect();
    YEffect(const YEffect&) = delete;
    YEffect& operator=(const YEffect&) = delete;

    const YParameterStorage& parameters() const { return m_parameters; }
    YVuBuffer& meters() { return m_meters; }
    YMidiEvent& midi() { return m_midi; }
    // It gets everything that the effect knows already.
    void attachCore(std::unique_ptr<YPluginCore> core);

    void setParameter(int index, float value); // from 0 to 1
    void setPlainValue(int index, float plain) { setParameter(index, m_parameters.fromPlain(index, plain)); }
    float plainValue(int index) const { return m_parameters.plainValue(index); }
    void setRange(int index, float minimum, float maximum);
    void setPreset(int preset);

    void setChannels(int inputs, int outputs);
    void setSampleRate(double rate);
    void setMaxBlockSize(int samples);
    void setBypass(bool on);
    void setTimeBase(int time) { m_timeBase = time; } // of the levels in the next block
    void activate();
    void deactivate();
    int latency() const { return m_core ? m_core->latency() : 0; }
    int tail() const { return m_core ? m_core->tail() : 0; }
    void process(YPluginCore::Input inputs, YPluginCore::Output outputs, int samples);

    // Called after a parameter has got another value or range.
    std::function<void(int index)> onChange;

protected:
    virtual void presetLoaded(int preset) {}
    // All parameters were set one after the other, from the first to the last.
    virtual void allParametersLoaded() {}

private:
    YParameterStorage m_parameters;
    YVuBuffer m_meters;
    YMidiEvent m_midi;
    std::unique_ptr<YPluginCore> m_core;
    int m_nextInRow = 0; // while all parameters are loaded
    int m_inputs = 1, m_outputs = 1;
    double m_sampleRate = 44100;
    int m_maxBlockSize = 1024;
    bool m_bypass = false;
    int m_timeBase = 0;
};
