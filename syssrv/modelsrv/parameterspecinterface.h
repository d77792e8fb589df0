#pragma once

#include "syssrv/modelsrv/modelpart.h"

#include <string_view>

namespace ModelSrv {

template <typename T>
class ModelParameters;

// Describes the parameters of a block: what they are called, what they may be, and how a value reads on the
// display. `i` is the parameter's index in the block. A length of 255 asks for the full text, any other for
// the short one where a parameter has it.
template <typename T>
class SONORAK_TARNSYSSRV_EXPORT ParameterSpecInterface {
public:
    virtual ~ParameterSpecInterface() = default;

    // The block that this object describes.
    virtual void attachLeaves(ModelParameters<T>* leaves) = 0;
    // A selector such as an effect type has changed: true when the parameters behind it need new values.
    virtual bool leafChanged(const T& value, std::uint16_t i, ModelParameters<T>* leaves) = 0;
    virtual std::uint16_t firstParameterIndex() = 0; // the first one that depends on the selector
    virtual bool isSelectorIndex(std::uint16_t i) = 0;
    virtual void enableFollowing(bool enable) = 0;
    virtual std::uint32_t currentType() = 0;
    virtual std::uint32_t typeCount() = 0;
    virtual const char* typeName(std::uint32_t type, std::uint8_t length) = 0;
    virtual std::uint32_t currentTemplate() = 0;
    virtual std::uint32_t templateCount() = 0;
    virtual const char* templateName(std::uint32_t number, std::uint8_t length) = 0;
    virtual std::uint16_t parameterSum() = 0;
    virtual const char* name(std::uint16_t i) = 0;
    virtual std::uint32_t valueCount(std::uint16_t i) = 0;
    virtual T defaultValue(std::uint16_t i) = 0;
    virtual T maxValue(std::uint16_t i) = 0;
    virtual T minValue(std::uint16_t i) = 0;
    virtual T referenceValue(std::uint16_t i) = 0; // what the display treats as zero or centre
    virtual bool hasTexts(std::uint16_t i) = 0;
    // The text of the k-th legal value, counted from 0.
    virtual const char* textOfIndex(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                                    std::uint32_t k) = 0;
    virtual const char* textOfValue(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                                    const T& value) = 0;
    // The parameter exists in the current variant.
    virtual bool isValid(std::uint16_t i) = 0;

    virtual bool indexOfText(std::uint16_t i, std::uint8_t length, std::uint8_t format, const char* text,
                             std::uint32_t& k) {
        const auto count = hasTexts(i) ? valueCount(i) : 0;
        for (std::uint32_t candidate = 0; candidate < count; ++candidate) {
            if (std::string_view(textOfIndex(i, length, format, candidate)) != text) continue;
            k = candidate;
            return true;
        }
        return false;
    }
    virtual std::uint32_t indexOfValue(std::uint16_t i, const T& value) { return value - minValue(i); }
    virtual bool valueOfText(std::uint16_t i, std::uint8_t length, std::uint8_t format, const char* text,
                             T& value) {
        std::uint32_t k = 0;
        if (!indexOfText(i, length, format, text, k)) return false;
        value = valueOfIndex(i, k);
        return true;
    }
    virtual T valueOfIndex(std::uint16_t i, std::uint32_t k) { return static_cast<T>(minValue(i) + k); }
    virtual void increment(ModelPart* owner, std::uint16_t i, T& value) {
        if (value < maxValue(i)) ++value;
    }
    virtual void decrement(ModelPart* owner, std::uint16_t i, T& value) {
        if (value > minValue(i)) --value;
    }
    // Makes the value legal; false refuses it.
    virtual bool correct(ModelPart* owner, std::uint16_t i, T& value) {
        if (value > maxValue(i))
            value = maxValue(i);
        else if (value < minValue(i))
            value = minValue(i);
        return true;
    }
};

} // namespace ModelSrv
