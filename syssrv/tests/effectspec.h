#pragma once

#include "syssrv/modelsrv/modelparameters.h"

#include <array>

// An effect: a type, its depth, and a time whose range and default the type decides. Element 3 doesn't exist.
class EffectSpec : public ModelSrv::ParameterSpecInterface<std::uint16_t> {
public:
    void attachLeaves(ModelSrv::ModelParameters<std::uint16_t>*) override {}
    bool leafChanged(const std::uint16_t& value, std::uint16_t,
                     ModelSrv::ModelParameters<std::uint16_t>*) override {
        const bool changed = m_type != value;
        m_type = value;
        return changed;
    }
    std::uint16_t firstParameterIndex() override { return 1; }
    bool isSelectorIndex(std::uint16_t i) override { return i == 0; }
    void enableFollowing(bool) override {}
    std::uint32_t currentType() override { return m_type; }
    std::uint32_t typeCount() override { return 2; }
    const char* typeName(std::uint32_t type, std::uint8_t) override { return type ? "hall" : "room"; }
    std::uint32_t currentTemplate() override { return 0; }
    std::uint32_t templateCount() override { return 0; }
    const char* templateName(std::uint32_t, std::uint8_t) override { return ""; }
    std::uint16_t parameterSum() override { return 4; }
    const char* name(std::uint16_t i) override { return std::array{"type", "depth", "time", "--"}[i]; }
    std::uint32_t valueCount(std::uint16_t i) override { return maxValue(i) - minValue(i) + 1; }
    std::uint16_t defaultValue(std::uint16_t i) override { return i == 2 ? 300 + m_type : minValue(i); }
    std::uint16_t maxValue(std::uint16_t i) override { return std::array{1, 2, 600, 0}[i]; }
    std::uint16_t minValue(std::uint16_t i) override { return i == 2 ? 100 : 0; }
    std::uint16_t referenceValue(std::uint16_t) override { return 0; }
    bool hasTexts(std::uint16_t i) override { return i == 1; }
    const char* textOfIndex(std::uint16_t, std::uint8_t, std::uint8_t, std::uint32_t k) override {
        return std::array{"very light", "medium", "10"}[k];
    }
    const char* textOfValue(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                            const std::uint16_t& value) override {
        return textOfIndex(i, length, format, indexOfValue(i, value));
    }
    bool isValid(std::uint16_t i) override { return i != 3; }

private:
    std::uint32_t m_type = 0;
};
