/*
 * Holds an array of numbers as one part of a model, in a single block of memory with the elements
 * side by side. An index names one element or, as ModelPartIndex_All, the whole array, and
 * forEachElement() turns either into calls for single elements. The base class does the walking,
 * storing and announcing, and leaves the format and the correction of one element to virtual
 * methods. ModelLeaves fills in the format and the steps for plain numbers, and ModelLeavesLimit
 * puts a range check in front of setting and stepping.
 */
#pragma once

#include "syssrv/modelsrv/modelleaf.h"

namespace ModelSrv {

// A part that holds an array of values. A value for all elements is applied, compared and announced element
// by element, in order; an element that is refused is left out alone.
template <typename T>
class SONORAK_TARNSYSSRV_EXPORT ModelLeavesBase : public ModelUpdateManager<ModelPart, T> {
    using Base = ModelUpdateManager<ModelPart, T>;

public:
    // The name table isn't copied: it must hold at least elementSum entries and outlive the part.
    ModelLeavesBase(ModelPart* parent, const char* name, std::uint16_t elementSum,
                    const char* const* elementNames = nullptr)
        : Base(parent, name), m_elementNames(elementNames), m_elementSum(elementSum) {}

    void* getMemory(std::uint16_t index) override {
        // The offset is in bytes: for a 2-byte T, index 3 lies 6 bytes in. The index isn't checked
        // here; getMemorySize() is what reports 0 for one that doesn't exist.
        return Base::m_memory && index != ModelPartIndex_All ? Base::m_memory + index * sizeof(T)
                                                             : Base::m_memory;
    }
    // An element that doesn't exist takes no memory, so nothing is read from or written to it.
    std::uint32_t getMemorySize(std::uint16_t index) override {
        if (index == ModelPartIndex_All) return m_elementSum * sizeof(T);
        return index < m_elementSum ? sizeof(T) : 0;
    }
    std::uint16_t getElementSum() override { return m_elementSum; }
    std::uint32_t getElementNames(std::vector<std::string>& names) override {
        // Without a table the caller's list stays as it is; otherwise the names are added behind
        // those already there.
        if (!m_elementNames) return ModelRes_DoNothing;
        names.insert(names.end(), m_elementNames, m_elementNames + m_elementSum);
        return ModelRes_Success;
    }

    bool correctMemory(void* value, std::uint16_t index) override {
        bool accepted = true;
        forEachElement(index, [&](std::uint16_t i, std::uint32_t place) {
            T element = elementAt(value, place);
            // The call stands before the && so that elements after a refused one are still
            // corrected.
            accepted = correctValue(&element, i) && accepted;
            std::memcpy(static_cast<std::uint8_t*>(value) + place * sizeof(T), &element, sizeof element);
        });
        return accepted;
    }
    // Writes the bare elements without a count, so decode() must be given the same index on a part
    // of the same size.
    std::uint32_t encode(MemoryHolder& holder, const void* value, std::uint16_t index) override {
        forEachElement(index, [&](std::uint16_t, std::uint32_t place) {
            const T element = elementAt(value, place);
            encodeValue(holder, &element);
        });
        return ModelRes_Success;
    }
    std::uint32_t decode(MemoryHolder& holder, void* value, std::uint16_t index) override {
        forEachElement(index, [&](std::uint16_t, std::uint32_t place) {
            // Starts at zero, which is what gets stored if decodeValue() sets nothing.
            T element{};
            decodeValue(holder, &element);
            std::memcpy(static_cast<std::uint8_t*>(value) + place * sizeof(T), &element, sizeof element);
        });
        return ModelRes_Success;
    }
    std::uint32_t toString(std::ostringstream& stream, const void* value, std::uint16_t index) override {
        forEachElement(index, [&](std::uint16_t i, std::uint32_t place) {
            const T element = elementAt(value, place);
            valueToString(stream, &element, i);
        });
        return ModelRes_Success;
    }
    std::uint32_t fromString(std::istringstream& stream, void* value, std::uint16_t index) override {
        std::uint32_t result = ModelRes_Success;
        forEachElement(index, [&](std::uint16_t i, std::uint32_t place) {
            // Starts from what value already holds, so that a valueFromString() that sets nothing
            // leaves the element unchanged.
            T element = elementAt(value, place);
            if (const auto read = valueFromString(stream, &element, i); read != ModelRes_Success)
                result = read;
            // One failure doesn't end the walk: the later elements are still read, and the last
            // failure is what gets returned.
            std::memcpy(static_cast<std::uint8_t*>(value) + place * sizeof(T), &element, sizeof element);
        });
        return result;
    }
    std::uint32_t invert(void* value, std::uint16_t index) override {
        forEachElement(index, [&](std::uint16_t, std::uint32_t place) {
            auto* bytes = static_cast<std::uint8_t*>(value) + place * sizeof(T);
            // Turns the byte order of each element but keeps the elements in place: two 2-byte
            // elements 12 34 | 56 78 become 34 12 | 78 56. Doing it twice restores them.
            std::reverse(bytes, bytes + sizeof(T));
        });
        return getMemorySize(index);
    }

    using Base::deserialize;
    using Base::serialize;
    std::uint32_t deserialize(const void* value, std::uint16_t index, ModelRoot* root, bool force) override {
        // For a single index, value holds that element alone, so it is taken from place 0 and not
        // from place index.
        if (index != ModelPartIndex_All) return applyElement(elementAt(value, 0), index, root, force);
        std::uint32_t size = 0;
        // Each element is compared and announced by itself. If one of three 2-byte elements
        // differs, there is one announcement without force, and the returned size is still 6.
        for (std::uint16_t i = 0; i < m_elementSum; ++i)
            size += applyElement(elementAt(value, i), i, root, force);
        return size;
    }
    std::uint32_t readFrom(MemoryHolder& holder, std::uint16_t index, ModelRoot* root, bool force) override {
        // Each element is read by a call of its own. Their results aren't passed on, and an index
        // that doesn't exist takes nothing from the holder.
        forEachElement(index,
                       [&](std::uint16_t i, std::uint32_t) { Base::readFrom(holder, i, root, force); });
        return ModelRes_Success;
    }
    std::uint32_t readFrom(std::istringstream& stream, std::uint16_t index, ModelRoot* root,
                           bool force) override {
        forEachElement(index,
                       [&](std::uint16_t i, std::uint32_t) { Base::readFrom(stream, i, root, force); });
        return ModelRes_Success;
    }

    std::uint32_t update(const void* value, std::uint16_t index) override {
        if (Base::isInProcessUnsubscribe()) return ModelRes_Success;
        // Stays so if the index names no element; otherwise the result is success, even with no
        // updater to tell.
        std::uint32_t result = ModelRes_DoNothing;
        forEachElement(index, [&](std::uint16_t i, std::uint32_t place) {
            // Copied before the updaters run, so that one of them changing the memory behind value
            // doesn't alter what the next is told.
            const T element = elementAt(value, place);
            Base::forEachUpdater([&](ModelUpdater<T>& updater) { updater.update(this, element, i); });
            result = ModelRes_Success;
        });
        return result;
    }
    std::uint32_t execUpdater(ModelUpdater<T>* updater, const void* value, std::uint16_t index) override {
        std::uint32_t result = ModelRes_DoNothing;
        forEachElement(index, [&](std::uint16_t i, std::uint32_t place) {
            updater->update(this, elementAt(value, place), i);
            result = ModelRes_Success;
        });
        return result;
    }

    // For all elements, value must point to elementSum values in a row.
    virtual std::uint32_t setValue(const T* value, std::uint16_t index, bool force) {
        return Base::setToServer(value, index, Base::getRoot(), force);
    }
    virtual std::uint32_t getValue(T* out, std::uint16_t index, bool force) {
        return Base::getFromServer(out, index, Base::getRoot(), force);
    }
    // Here a step changes nothing and still reports success; a class with arithmetic overrides it,
    // mostly by way of step().
    virtual std::uint32_t incValue(std::uint16_t index, bool force) { return ModelRes_Success; }
    virtual std::uint32_t decValue(std::uint16_t index, bool force) { return ModelRes_Success; }
    // This and the next three define how one element is written and read. The walk over the array,
    // and the copying to and from raw bytes, is done by the callers above.
    virtual std::uint32_t encodeValue(MemoryHolder& holder, const T* value) { return ModelRes_Success; }
    virtual std::uint32_t decodeValue(MemoryHolder& holder, T* value) { return ModelRes_Success; }
    virtual std::uint32_t valueToString(std::ostringstream& stream, const T* value, std::uint16_t index) {
        return ModelRes_Success;
    }
    virtual std::uint32_t valueFromString(std::istringstream& stream, T* value, std::uint16_t index) {
        return ModelRes_Success;
    }
    // May change the value and accept it, or refuse it with false. The number classes below don't
    // override it, which is why their limits don't bind loaded values.
    virtual bool correctValue(T* value, std::uint16_t index) { return true; }
    virtual bool getMaxValue(T&, std::uint16_t index) { return false; }
    virtual bool getMinValue(T&, std::uint16_t index) { return false; }

    // Gives the sender a value that the part doesn't take over.
    void pass(std::uint16_t index, T value) {
        // Without a sender the value is dropped; it isn't stored in either case.
        if (auto* sender = Base::sender()) sender->update(this, value, index);
    }
    // Tells all updaters an element's value as if it had changed.
    void resendToUpdaters(std::uint16_t index) {
        T value{};
        // Index has to name one element, since value has room for just one. With no updaters, the
        // read is spared.
        if (Base::getUpdaterSum() > 0 && getValue(&value, index, false) == ModelRes_Success)
            Base::forEachUpdater([&](ModelUpdater<T>& updater) { updater.update(this, value, index); });
    }

protected:
    static T elementAt(const void* value, std::uint32_t place) {
        T element;
        // Copied bytewise, since raw bytes needn't be aligned for T. Place counts elements, not
        // bytes.
        std::memcpy(&element, static_cast<const std::uint8_t*>(value) + place * sizeof(T), sizeof element);
        return element;
    }

    // Calls the operation with the index of each element meant and its place in the value.
    template <typename Operation>
    void forEachElement(std::uint16_t index, Operation operation) {
        if (index != ModelPartIndex_All) {
            // A single element is the only one in its value, so its place is 0: index 4 gives (4,
            // 0), while all of three elements give (0, 0), (1, 1) and (2, 2). An index that
            // doesn't exist gives no call.
            if (index < m_elementSum) operation(index, 0);
            return;
        }
        for (std::uint16_t i = 0; i < m_elementSum; ++i) operation(i, i);
    }

    // The element one step up or down, and written back.
    std::uint32_t step(std::uint16_t index, int by, bool force) {
        if (index >= m_elementSum) return ModelRes_OutOfRange;
        T value{};
        const auto result = getValue(&value, index, false);
        if (result != ModelRes_Success) return result;
        // Wraps in the type's own range: for an 8-bit unsigned T, 255 + 1 gives 0.
        value = static_cast<T>(value + by);
        // A virtual call, so in ModelLeavesLimit the stepped value passes the range check.
        return setValue(&value, index, force);
    }

private:
    // Does for one element what deserialize does for any part. Single values are most of what is written.
    std::uint32_t applyElement(T value, std::uint16_t index, ModelRoot* root, bool force) {
        if (index >= m_elementSum || !Base::m_memory) return 0;
        auto* stored = Base::m_memory + index * sizeof(T);
        // Correction comes first, so the comparison is between the stored value and the one that
        // would really be stored. Force announces an equal value too, but not a refused one.
        if (correctValue(&value, index) && (force || std::memcmp(stored, &value, sizeof value) != 0)) {
            // Stored before the announcement, so whoever reads the part in response finds the new
            // value.
            std::memcpy(stored, &value, sizeof value);
            this->sendUpdate(&value, index, root, SubscriberId_Void);
        }
        // Counts an unchanged or refused element as well, because its bytes were used up all the
        // same.
        return sizeof(T);
    }

    const char* const* m_elementNames;
    std::uint16_t m_elementSum;
};

// Plain numbers without limits.
template <typename T, std::uint16_t N>
class SONORAK_TARNSYSSRV_EXPORT ModelLeaves : public ModelLeavesBase<T> {
    using Base = ModelLeavesBase<T>;

public:
    // Makes the element sum equal to N, so an index that forEachElement() passes on is also a
    // valid row in the limits of ModelLeavesLimit.
    ModelLeaves(ModelPart* parent, const char* name, const char* const* elementNames = nullptr)
        : Base(parent, name, N, elementNames) {}

    std::uint32_t incValue(std::uint16_t index, bool force) override { return Base::step(index, 1, force); }
    std::uint32_t decValue(std::uint16_t index, bool force) override { return Base::step(index, -1, force); }
    std::uint32_t encodeValue(MemoryHolder& holder, const T* value) override {
        holder.write(*value);
        return ModelRes_Success;
    }
    std::uint32_t decodeValue(MemoryHolder& holder, T* value) override {
        *value = holder.read<T>();
        return ModelRes_Success;
    }
    std::uint32_t valueToString(std::ostringstream& stream, const T* value, std::uint16_t) override {
        writeNumberItem(stream, *value);
        return ModelRes_Success;
    }
    std::uint32_t valueFromString(std::istringstream& stream, T* value, std::uint16_t) override {
        // This result is what fromString() gathers over the elements.
        return readNumberItem(stream, *value);
    }
};

template <typename T>
struct limit_t {
    // Must not be above maximum, as std::clamp requires.
    T minimum;
    T maximum;
    T standard; // for the owner, who initialises the element with it
};

// Numbers with a row of limits for each. They bind setValue and the steps, not what is loaded or arrives as
// an event.
template <typename T, std::uint16_t N, const limit_t<T>* Limits>
class SONORAK_TARNSYSSRV_EXPORT ModelLeavesLimit : public ModelLeaves<T, N> {
    using Base = ModelLeaves<T, N>;

public:
    ModelLeavesLimit(ModelPart* parent, const char* name, std::uint8_t limitPolicy = ModelLimitPolicy_Limit,
                     const char* const* elementNames = nullptr)
        : Base(parent, name, elementNames), m_limitPolicy(limitPolicy) {}

    std::uint32_t setValue(const T* value, std::uint16_t index, bool force) override {
        // Stays so if the index names no element or Cut refuses them all. Otherwise the result is
        // that of the last element passed on.
        std::uint32_t result = ModelRes_OutOfRange;
        Base::forEachElement(index, [&](std::uint16_t i, std::uint32_t place) {
            const T limited = std::clamp(value[place], Limits[i].minimum, Limits[i].maximum);
            // Elements go out one at a time. With limits 0 to 10 for both, the values 5 and 20 are
            // sent as 5 and 10 under Limit; under Cut only the 5 is sent, and the refusal of 20
            // doesn't show in the result.
            if (limited == value[place] || m_limitPolicy != ModelLimitPolicy_Cut)
                result = Base::setValue(&limited, i, force);
        });
        return result;
    }
    std::uint32_t incValue(std::uint16_t index, bool force) override {
        // The member pointer picks the column of the limits row, so one method serves both
        // directions.
        return stepUnlessAt(&limit_t<T>::maximum, index, 1, force);
    }
    std::uint32_t decValue(std::uint16_t index, bool force) override {
        return stepUnlessAt(&limit_t<T>::minimum, index, -1, force);
    }
    bool getMaxValue(T& value, std::uint16_t index) override {
        // The index isn't checked, so it must be below N.
        value = Limits[index].maximum;
        return true;
    }
    bool getMinValue(T& value, std::uint16_t index) override {
        value = Limits[index].minimum;
        return true;
    }

private:
    std::uint32_t stepUnlessAt(T limit_t<T>::*limit, std::uint16_t index, int by, bool force) {
        // Comes before the row of limits is read, which has no entry for such an index.
        if (index >= N) return ModelRes_OutOfRange;
        T value{};
        const auto result = Base::getValue(&value, index, false);
        // An element at its limit is left alone and reported as success. Without this, an 8-bit
        // unsigned element with the maximum 255 would step to 0, which the range check might let
        // through.
        const bool steps = result == ModelRes_Success && value != Limits[index].*limit;
        // Reads the element again and sets it through setValue(). One loaded as 50 with a maximum
        // of 10 steps down to 49, which becomes 10 under Limit and is refused under Cut.
        return steps ? Base::step(index, by, force) : result;
    }

    std::uint8_t m_limitPolicy;
};

} // namespace ModelSrv
