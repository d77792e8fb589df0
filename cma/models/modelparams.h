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

    std::uint32_t deserialize(std::istringstream& stream, std::uint16_t index, ModelSrv::ModelRoot* root,
                              bool force) override {
        if (m_updateEnabled) return Leaf::deserialize(stream, index, root, force);
        return readOver(index, [&](void* value) { Leaf::fromString(stream, value, index); });
    }
    std::uint32_t deserialize(ModelSrv::MemoryHolder& holder, std::uint16_t index, ModelSrv::ModelRoot* root,
                              bool force) override {
        if (m_updateEnabled) return Leaf::deserialize(holder, index, root, force);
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

    // While on, raw values go to the first updater only, and the block keeps its own.
    void enableReflect(bool enable) { m_reflecting = enable; }

    T value(std::uint16_t index) {
        return index < Base::getElementSum() ? storedValue<T>(*this, index) : T{};
    }
    void write(std::uint16_t index, T value, bool force = false) { Base::setValue(&value, index, force); }
    void writeDefault(std::uint16_t index, bool force) {
        Base::setSelectedIndex(index);
        write(index, this->defaultValue(), force);
    }
    // Gives every parameter that exists now its default.
    void initialize(bool force) {
        const bool passesEqual = force || !Base::isServer(); // a client may not know its server's values
        for (std::uint16_t i = 0; i < Base::getElementSum(); ++i) {
            if (!Base::getSpec()->isValid(i)) continue;
            Base::setSelectedIndex(i);
            if (const T standard = this->defaultValue(); passesEqual || value(i) != standard)
                write(i, standard, force);
        }
    }
    // Runs the first updater, which tells the instrument, with a value that the block doesn't take over.
    void pass(std::uint16_t index, T value) {
        Base::setSelectedIndex(index);
        Base::sendToUpdaters(value, false);
    }
    // Runs the first updater, or all of them, as if these parameters had changed. Both ends are included.
    void resend(std::uint16_t first, std::uint16_t last, bool toAll) {
        for (auto i = first; i <= last; ++i) {
            if (!Base::getSpec()->isValid(i)) continue;
            Base::setSelectedIndex(i);
            Base::resendToUpdaters(toAll);
        }
    }
    void resend(std::uint16_t index) { resend(index, index, false); }
    void resendAll(bool toAll) { resend(0, Base::getElementSum() - 1, toAll); }

    using Base::deserialize;
    std::uint32_t deserialize(const void* value, std::uint16_t index, ModelSrv::ModelRoot* root,
                              bool force) override {
        if (!m_reflecting || !Base::isUpdateEnabled()) return Base::deserialize(value, index, root, force);
        if (Base::getUpdaterSum() > 0) Base::execUpdater((*Base::getUpdaters())[0], value, index);
        return Base::getMemorySize(index);
    }

private:
    bool m_reflecting = false;
};

// The block of an effect unit. Where another type or template resets its parameters, all are announced, those
// too that stay as they were.
class SONORAK_TARNCMA_EXPORT EffectNodelParams : public ModelParams<std::uint16_t> {
public:
    using ModelParams::ModelParams;

    std::uint32_t setDefaults(ModelSrv::ModelRoot* root, std::uint16_t first, std::uint16_t last) override {
        return writeDefaults(root, first, last, true);
    }
    // Runs the first updater, or all of them, as if every parameter had changed, and has everybody read the
    // block anew.
    void resendEffect(bool toAll = false) {
        resendAll(toAll);
        sendInitialize(getRoot());
    }
    // Off while a whole effect is written, whose parameters agree only at the end: then it is read anew.
    void enableFollowing(bool enable) {
        getSpec()->enableFollowing(enable);
        if (enable) sendInitialize(getRoot());
    }
};

} // namespace CMA
