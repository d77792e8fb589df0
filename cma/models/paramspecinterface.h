#pragma once

#include "cma/export.h"
#include "cma/tables/paramspec.h"
#include "syssrv/modelsrv/parameterspecinterface.h"

#include <span>
#include <string_view>

namespace CMA {

// A text made on the spot. It stays until the thread's next one.
SONORAK_TARNCMA_EXPORT const char* keepText(std::string_view text);

// Answers for the parameters of a block from their table. A value without a text reads as its number.
//
// Parameters that take the values of a list only refuse all others; a step leads to the next value of the
// list, from wherever the value stands.
template <typename T>
class SONORAK_TARNCMA_EXPORT ParamSpecInterface : public ModelSrv::ParameterSpecInterface<T> {
    using Base = ModelSrv::ParameterSpecInterface<T>;

public:
    explicit ParamSpecInterface(std::span<const ParamSpec<T>> table) : m_table(table) {}

    void attachLeaves(ModelSrv::ModelParameters<T>* leaves) override {}
    bool leafChanged(const T& value, std::uint16_t i, ModelSrv::ModelParameters<T>* leaves) override {
        return false;
    }
    std::uint16_t firstParameterIndex() override { return 0; }
    bool isSelectorIndex(std::uint16_t i) override { return false; }
    void enableFollowing(bool enable) override {}
    std::uint32_t currentType() override { return 0; }
    std::uint32_t typeCount() override { return 0; }
    const char* typeName(std::uint32_t type, std::uint8_t length) override { return ""; }
    std::uint32_t currentTemplate() override { return 0; }
    std::uint32_t templateCount() override { return 0; }
    const char* templateName(std::uint32_t number, std::uint8_t length) override { return ""; }

    std::uint16_t parameterSum() override { return static_cast<std::uint16_t>(m_table.size()); }
    const char* name(std::uint16_t i) override { return spec(i).name; }
    std::uint32_t valueCount(std::uint16_t i) override { return spec(i).valueCount; }
    T defaultValue(std::uint16_t i) override { return spec(i).defaultValue; }
    T maxValue(std::uint16_t i) override { return spec(i).maxValue; }
    T minValue(std::uint16_t i) override { return spec(i).minValue; }
    T referenceValue(std::uint16_t i) override { return spec(i).referenceValue; }
    bool hasTexts(std::uint16_t i) override { return !spec(i).texts.empty(); }
    bool isValid(std::uint16_t i) override { return true; }

    const char* textOfIndex(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                            std::uint32_t k) override;
    const char* textOfValue(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                            const T& value) override;
    std::uint32_t indexOfValue(std::uint16_t i, const T& value) override {
        return spec(i).indexOfValue(value);
    }
    T valueOfIndex(std::uint16_t i, std::uint32_t k) override { return spec(i).valueOfIndex(k); }
    void increment(ModelSrv::ModelPart* owner, std::uint16_t i, T& value) override;
    void decrement(ModelSrv::ModelPart* owner, std::uint16_t i, T& value) override;
    bool correct(ModelSrv::ModelPart* owner, std::uint16_t i, T& value) override;

protected:
    // The parameter as it is described now. One that the table doesn't have is described as absent.
    virtual const ParamSpec<T>& spec(std::uint16_t i) const { return specOf(m_table, i); }
    static const ParamSpec<T>& specOf(std::span<const ParamSpec<T>> table, std::uint16_t i) {
        static constexpr ParamSpec<T> absent;
        return i < table.size() ? table[i] : absent;
    }

private:
    std::span<const ParamSpec<T>> m_table;
};

// Answers from the variant that the voice type selects at the moment of the question.
template <typename T>
class SONORAK_TARNCMA_EXPORT ParamSpecTableInterface : public ParamSpecInterface<T> {
public:
    explicit ParamSpecTableInterface(std::span<const ParamSpecTable<T>> tables)
        : ParamSpecInterface<T>(tables.front().params), m_tables(tables) {}

    // The leaf that holds the voice type. Without one, and before the model is started, variant 0 answers.
    void setTypeSource(ModelSrv::ModelPart* source) { m_typeSource = source; }
    std::uint32_t currentTable() const;

    std::uint32_t typeCount() override { return static_cast<std::uint32_t>(m_tables.size()); }
    bool isValid(std::uint16_t i) override {
        return i == ModelSrv::ModelPartIndex_All || this->spec(i).valueCount != 0;
    }

protected:
    const ParamSpec<T>& spec(std::uint16_t i) const override {
        return this->specOf(m_tables[currentTable()].params, i);
    }

private:
    std::span<const ParamSpecTable<T>> m_tables;
    ModelSrv::ModelPart* m_typeSource = nullptr;
};

extern template class ParamSpecInterface<std::uint8_t>;
extern template class ParamSpecInterface<std::uint16_t>;
extern template class ParamSpecInterface<std::uint32_t>;
extern template class ParamSpecTableInterface<std::uint8_t>;
extern template class ParamSpecTableInterface<std::uint16_t>;

} // namespace CMA
