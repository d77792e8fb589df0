#pragma once

#include "cma/export.h"
#include "syssrv/modelsrv/modelleafstring.h"
#include "syssrv/modelsrv/modelparameters.h"

#include <cstring>

namespace CMA {

// What the model's memory holds; 0 before the model is started.
template <typename T>
T storedValue(ModelSrv::ModelPart& part, std::uint16_t index) {
    T value{};
    if (const void* memory = part.getMemory(index)) std::memcpy(&value, memory, sizeof value);
    return value;
}

// A leaf that can be frozen: it then takes no value, neither written nor loaded. What is loaded is read over.
template <typename Leaf>
class SONORAK_TARNCMA_EXPORT FreezableLeaf : public Leaf {
public:
    using Leaf::Leaf;

    void enableUpdate(bool enable) { m_updateEnabled = enable; }
    bool isUpdateEnabled() const { return m_updateEnabled; }

    std::uint32_t readFrom(std::istringstream& stream, std::uint16_t index, ModelSrv::ModelRoot* root,
                           bool force) override {
        if (m_updateEnabled) return Leaf::readFrom(stream, index, root, force);
        return readOver(index, [&](void* value) { Leaf::fromString(stream, value, index); });
    }
    std::uint32_t readFrom(ModelSrv::MemoryHolder& holder, std::uint16_t index, ModelSrv::ModelRoot* root,
                           bool force) override {
        if (m_updateEnabled) return Leaf::readFrom(holder, index, root, force);
        return readOver(index, [&](void* value) { Leaf::decode(holder, value, index); });
    }
    std::uint32_t deserialize(const void* value, std::uint16_t index, ModelSrv::ModelRoot* root,
                              bool force) override {
        return m_updateEnabled ? Leaf::deserialize(value, index, root, force) : Leaf::getMemorySize(index);
    }

private:
    template <typename Read>
    std::uint32_t readOver(std::uint16_t index, Read read) {
        const auto size = Leaf::getMemorySize(index);
        if (size == 0) return ModelSrv::ModelRes_DoNothing;
        ModelSrv::ValueBuffer unused(size);
        read(unused.get());
        return ModelSrv::ModelRes_Success;
    }

    bool m_updateEnabled = true;
};

template <std::uint32_t N>
using ModelLeafStr = FreezableLeaf<ModelSrv::ModelLeafString<N>>;

// The parameter block of the instrument's models.
template <typename T>
class SONORAK_TARNCMA_EXPORT ModelParams : public FreezableLeaf<ModelSrv::ModelParameters<T>> {
    using Base = FreezableLeaf<ModelSrv::ModelParameters<T>>;

public:
    using Base::Base;

    // While on, raw values go to the sender only, and the block keeps its own.
    void enableReflect(bool enable) { m_reflecting = enable; }

    T value(std::uint16_t index) {
        return index < Base::getElementSum() ? storedValue<T>(*this, index) : T{};
    }
    void write(std::uint16_t index, T value, bool force = false) { Base::setValue(&value, index, force); }
    // Announces the value also when it is there already.
    void writeAnyway(std::uint16_t index, T value) { write(index, value, true); }
    void writeDefault(std::uint16_t index, bool force) {
        const T standard = this->defaultValue(index);
        Base::setValue(&standard, index, force);
    }
    // Gives every parameter that exists now its default.
    void initialize(bool force) {
        const bool passesEqual = force || !Base::isServer(); // a client may not know its server's values
        for (std::uint16_t i = 0; i < Base::getElementSum(); ++i) {
            if (!Base::getSpec()->isValid(i)) continue;
            if (const T standard = this->defaultValue(i); passesEqual || value(i) != standard)
                write(i, standard, force);
        }
    }

    // Sends parameters as if they had changed. Both ends are included.
    void resend(std::uint16_t first, std::uint16_t last) {
        for (auto i = first; i <= last; ++i)
            if (Base::getSpec()->isValid(i)) Base::pass(i, value(i));
    }
    void resend(std::uint16_t index) { resend(index, index); }
    void resendAll() { resend(0, Base::getElementSum() - 1); }
    // The same for all updaters.
    void announce(std::uint16_t first, std::uint16_t last) {
        for (auto i = first; i <= last; ++i)
            if (Base::getSpec()->isValid(i)) Base::resendToUpdaters(i);
    }
    void announce(std::uint16_t index) { announce(index, index); }
    void announceAll() { announce(0, Base::getElementSum() - 1); }

    using Base::deserialize;
    std::uint32_t deserialize(const void* value, std::uint16_t index, ModelSrv::ModelRoot* root,
                              bool force) override {
        if (!m_reflecting || !Base::isUpdateEnabled()) return Base::deserialize(value, index, root, force);
        if (auto* sender = Base::sender()) Base::execUpdater(sender, value, index);
        return Base::getMemorySize(index);
    }

private:
    bool m_reflecting = false;
};

// The block of an effect unit. Where another type or template resets its parameters, all are announced, those
// too that stay as they were.
class SONORAK_TARNCMA_EXPORT EffectNodeParams : public ModelParams<std::uint16_t> {
public:
    using ModelParams::ModelParams;

    std::uint32_t setDefaults(ModelSrv::ModelRoot* root, std::uint16_t first, std::uint16_t last) override {
        return writeDefaults(root, first, last, true);
    }
    // Sends the whole effect, or announces it to all, and has everybody read the block anew.
    void resendEffect() {
        resendAll();
        sendInitialize(getRoot());
    }
    void announceEffect() {
        announceAll();
        sendInitialize(getRoot());
    }
    // Off while a whole effect is written, whose parameters agree only at the end: then it is read anew.
    void enableFollowing(bool enable) {
        getSpec()->enableFollowing(enable);
        if (enable) sendInitialize(getRoot());
    }
};

} // namespace CMA
