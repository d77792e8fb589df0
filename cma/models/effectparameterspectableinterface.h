#pragma once

#include "cma/models/paramspecinterface.h"
#include "cma/tables/effecttables.h"

namespace CMA {

// The tables of one kind of effect unit.
struct EffectFamily {
    std::span<const EffectParameterSpecTable> types;
    std::span<const BankSelect> bankSelects; // of each type
    std::span<const EffectCategory> categories;
    std::uint16_t defaultType;
};

inline constexpr EffectFamily reverbFamily{reverbParameterSpecTable, reverbTypeTable, reverbCategoryTable,
                                           reverbDefaultType};
inline constexpr EffectFamily chorusFamily{chorusParameterSpecTable, chorusTypeTable, chorusCategoryTable,
                                           chorusDefaultType};
inline constexpr EffectFamily insertionFamily{insertionParameterSpecTable, insertionTypeTable,
                                              insertionCategoryTable, insertionDefaultType};
inline constexpr EffectFamily insertionLFamily{insertionLParameterSpecTable, insertionLTypeTable,
                                               insertionLCategoryTable, insertionLDefaultType};
inline constexpr EffectFamily masterEffectFamily{masterParameterSpecTable, masterTypeTable,
                                                 masterCategoryTable, masterDefaultType};

// Answers for the block of an effect unit. The first elements select the effect, and the others are the
// parameters that it happens to have.
//
// Bank select, type, category and preset follow each other: whichever changes, the others agree with it when
// the write returns, and all parameters have the preset's values. Whoever loads a whole block switches the
// following off around it and always on again.
class SONORAK_TARNCMA_EXPORT EffectParameterSpecTableInterface : public ParamSpecInterface<std::uint16_t> {
    using Leaves = ModelSrv::ModelParameters<std::uint16_t>;

public:
    enum Selector : std::uint16_t { Msb, Lsb, Type, Category, Preset, SelectorSum };

    explicit EffectParameterSpecTableInterface(const EffectFamily& family)
        : ParamSpecInterface({}), m_family(family) {}

    void attachLeaves(Leaves* leaves) override { m_leaves = leaves; }
    bool leafChanged(const std::uint16_t& value, std::uint16_t i, Leaves* leaves) override;
    std::uint16_t firstParameterIndex() override { return SelectorSum; }
    bool isSelectorIndex(std::uint16_t i) override { return i != Msb && i < SelectorSum; }
    void enableFollowing(bool enable) override { m_following = enable; }
    std::uint32_t currentType() override { return selected(Type, typeCount()); }
    std::uint32_t typeCount() override { return static_cast<std::uint32_t>(m_family.types.size()); }
    const char* typeName(std::uint32_t type, std::uint8_t length) override;
    std::uint32_t currentTemplate() override { return selected(Preset, templateCount()); }
    std::uint32_t templateCount() override;
    const char* templateName(std::uint32_t number, std::uint8_t length) override;
    std::uint16_t parameterSum() override;
    std::uint32_t valueCount(std::uint16_t i) override;
    std::uint16_t defaultValue(std::uint16_t i) override;
    std::uint16_t maxValue(std::uint16_t i) override;
    bool hasTexts(std::uint16_t i) override;
    const char* textOfIndex(std::uint16_t i, std::uint8_t length, std::uint8_t format,
                            std::uint32_t k) override;
    bool isValid(std::uint16_t i) override;
    bool correct(ModelSrv::ModelPart* owner, std::uint16_t i, std::uint16_t& value) override;

    std::uint32_t categoryCount() const { return static_cast<std::uint32_t>(m_family.categories.size()); }
    std::uint32_t currentCategory() { return selected(Category, categoryCount()); }
    const char* categoryName(std::uint32_t category, std::uint8_t length) const;
    std::uint16_t categoryOfType(std::uint32_t type) const;
    // What a template of the type with this bank select holds for a parameter.
    std::uint16_t templateValue(std::uint16_t i, std::uint8_t msb, std::uint8_t lsb, std::uint16_t number);
    // Bank selects that no effect has call up type 0.
    std::uint16_t typeOfBankSelect(std::uint16_t msb, std::uint16_t lsb) const;
    std::uint8_t typeBankSelectMsb(std::uint32_t type) const { return bankSelectOf(type).msb; }
    std::uint8_t typeBankSelectLsb(std::uint32_t type) const { return bankSelectOf(type).lsb; }

protected:
    const ParamSpec<std::uint16_t>& spec(std::uint16_t i) const override;

private:
    std::uint16_t selected(Selector selector, std::uint32_t count) const;
    const EffectParameterSpecTable& typeTable() const;
    const EffectParameterSpec* slot(std::uint16_t i) const;
    BankSelect bankSelectOf(std::uint32_t type) const;

    void followBankSelect(Leaves& leaves, std::uint16_t lsb);
    void followType(Leaves& leaves, std::uint16_t type);
    void followCategory(Leaves& leaves, std::uint16_t category);

    const EffectFamily& m_family;
    Leaves* m_leaves = nullptr;
    bool m_following = true;
    bool m_inBankSelect = false; // which sets the preset itself
};

} // namespace CMA
