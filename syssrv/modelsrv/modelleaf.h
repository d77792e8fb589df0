/*
 * Holds a single number as a part of a model, in three layers. The base layer copies the value out
 * of raw bytes, announces it to updaters and passes reads and writes on to the server calls of its
 * own base. The middle layer adds the binary and text forms and steps of one, built on getValue
 * and setValue. The last layer checks a value against its limits before it is passed on.
 */
#pragma once

#include "syssrv/evtsrv/memoryholder.h"
#include "syssrv/modelsrv/modelupdater.h"
#include "syssrv/modelsrv/textitems.h"

#include "base/ydebug.h"

namespace ModelSrv {

// What a limited leaf does with a value outside its range.
inline constexpr std::uint8_t ModelLimitPolicy_Limit = 0; // takes the nearest legal one
inline constexpr std::uint8_t ModelLimitPolicy_Cut = 1;   // refuses it

// A part that holds one value.
template <typename T>
class SONORAK_TARNSYSSRV_EXPORT ModelLeafBase : public ModelUpdateManager<ModelPart, T> {
    using Base = ModelUpdateManager<ModelPart, T>;

public:
    using Base::Base;

    std::uint32_t getMemorySize(std::uint16_t) override { return sizeof(T); }
    std::uint32_t update(const void* value, std::uint16_t) override {
        // While an unsubscribe is in process nobody is told, and that counts as success.
        if (Base::isInProcessUnsubscribe()) return ModelRes_Success;
        T copy;
        // Copied bytewise, as value needn't be aligned for T. The copy also keeps a change that an
        // updater makes to the memory behind value from reaching the updaters after it.
        std::memcpy(&copy, value, sizeof copy);
        Base::forEachUpdater(
            [&](ModelUpdater<T>& updater) { updater.update(this, copy, ModelPartIndex_All); });
        return ModelRes_Success;
    }
    // Tells just the given updater, and does so even during an unsubscribe.
    std::uint32_t execUpdater(ModelUpdater<T>* updater, const void* value, std::uint16_t) override {
        T copy;
        std::memcpy(&copy, value, sizeof copy);
        updater->update(this, copy, ModelPartIndex_All);
        return ModelRes_Success;
    }

    // Virtual, so that the limits of ModelLeafLimit also hold for callers who know only this base.
    virtual std::uint32_t setValue(const T* value, bool force) {
        return Base::setToServer(value, ModelPartIndex_All, Base::getRoot(), force);
    }
    virtual std::uint32_t getValue(T* out, bool force) {
        return Base::getFromServer(out, ModelPartIndex_All, Base::getRoot(), force);
    }
    // Leads to the virtual form below, so a derived class needs to override only that one. It must
    // then name this form in a using declaration, or its override hides it.
    virtual std::uint32_t incValue() { return incValue(false); }
    virtual std::uint32_t incValue(bool force) { return reportUndefined(); }
    virtual std::uint32_t decValue() { return decValue(false); }
    virtual std::uint32_t decValue(bool force) { return reportUndefined(); }
    // False means that there is no limit; the argument is left as it was.
    virtual bool getMaxValue(T&) { return false; }
    virtual bool getMinValue(T&) { return false; }

private:
    static std::uint32_t reportUndefined() {
        BSTD::YDebug::dumpError("not defined!!");
        return ModelRes_DoNothing;
    }
};

template <typename T>
class SONORAK_TARNSYSSRV_EXPORT ModelLeaf : public ModelLeafBase<T> {
    using Base = ModelLeafBase<T>;

public:
    using Base::Base;
    using Base::decValue;
    using Base::incValue;

    std::uint32_t encode(MemoryHolder& holder, const void* value, std::uint16_t) override {
        T copy;
        std::memcpy(&copy, value, sizeof copy);
        holder.write(copy);
        return ModelRes_Success;
    }
    // Has to read the same type that encode() writes, or the items after it are read from the
    // wrong place.
    std::uint32_t decode(MemoryHolder& holder, void* value, std::uint16_t) override {
        const auto item = holder.read<T>();
        std::memcpy(value, &item, sizeof item);
        return ModelRes_Success;
    }
    std::uint32_t toString(std::ostringstream& stream, const void* value, std::uint16_t) override {
        T copy;
        std::memcpy(&copy, value, sizeof copy);
        writeNumberItem(stream, copy);
        return ModelRes_Success;
    }
    std::uint32_t fromString(std::istringstream& stream, void* value, std::uint16_t) override {
        T number{};
        const auto result = readNumberItem(stream, number);
        // Stored whatever the result is, so a caller must check the result before relying on
        // value.
        std::memcpy(value, &number, sizeof number);
        return result;
    }

    // Step in the type's own arithmetic, so the highest value is followed by 0.
    std::uint32_t incValue(bool force) override { return step(1, force); }
    std::uint32_t decValue(bool force) override { return step(-1, force); }

private:
    std::uint32_t step(int by, bool force) {
        T value;
        // Value has no initial content, so it is used only after a successful read.
        const auto result = Base::getValue(&value, false);
        if (result != ModelRes_Success) return result;
        // The sum is made as int and cut back to T: for an 8-bit unsigned T, 0 - 1 gives 255.
        value = static_cast<T>(value + by);
        return Base::setValue(&value, force);
    }
};

// A value between two limits. They bind setValue and the steps, not what is loaded or arrives as an event.
template <typename T, T Minimum, T Maximum>
class SONORAK_TARNSYSSRV_EXPORT ModelLeafLimit : public ModelLeaf<T> {
    using Base = ModelLeaf<T>;

public:
    ModelLeafLimit(ModelPart* parent, const char* name, std::uint8_t limitPolicy = ModelLimitPolicy_Limit)
        : Base(parent, name), m_limitPolicy(limitPolicy) {}
    using Base::decValue;
    using Base::incValue;

    std::uint32_t setValue(const T* value, bool force) override {
        // Minimum must not be above Maximum, as std::clamp requires. With limits 0 and 100, a
        // value of 130 becomes 100 under Limit; under Cut it is refused and nothing is sent.
        const T limited = std::clamp(*value, Minimum, Maximum);
        if (limited != *value && m_limitPolicy == ModelLimitPolicy_Cut) return ModelRes_OutOfRange;
        return Base::setValue(&limited, force);
    }
    std::uint32_t incValue(bool force) override { return stepUnlessAt(Maximum, 1, force); }
    std::uint32_t decValue(bool force) override { return stepUnlessAt(Minimum, -1, force); }
    bool getMaxValue(T& value) override {
        value = Maximum;
        return true;
    }
    bool getMinValue(T& value) override {
        value = Minimum;
        return true;
    }

private:
    std::uint32_t stepUnlessAt(T limit, int by, bool force) {
        T value;
        const auto result = Base::getValue(&value, false);
        // Standing at the limit counts as success, with nothing sent. The test also prevents a
        // wrap: with an 8-bit Maximum of 255, the step would give 0, which may be legal and would
        // be set.
        if (result != ModelRes_Success || value == limit) return result;
        value = static_cast<T>(value + by);
        // Goes through the check again, because a loaded value may lie outside. With limits 0 and
        // 100, a step down from 150 gives 149, which becomes 100 under Limit and is refused under
        // Cut.
        return setValue(&value, force);
    }

    std::uint8_t m_limitPolicy;
};

} // namespace ModelSrv
