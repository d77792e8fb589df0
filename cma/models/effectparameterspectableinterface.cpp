/*
 * Describes the elements of an effect unit's 16-bit block and keeps its selectors in agreement. A
 * change arrives in leafChanged(), whose follow methods write the other selectors, and those
 * writes come back here until nothing disagrees. Specs, names and defaults depend on the stored
 * Type and Preset, read through m_leaves, so the answer for one index can differ after a selector
 * write. With m_following off, Lsb still sets Type and Type still sets Category, but bank select
 * and preset stay as they were loaded.
 */
#include "cma/models/effectparameterspectableinterface.h"

#include "cma/models/modelparams.h"

#include <algorithm>
#include <iterator>
#include <string>

namespace CMA {

namespace {

constexpr std::uint8_t FullText = 255;

// Type, Category and Preset have zeros here because their limits depend on the family, and the
// preset's on the current type too; valueCount() and maxValue() work them out.
constexpr ParamSpec16 selectorSpecs[] = {
    {"MSB", 0, 255, 0}, {"LSB", 0, 255, 0}, {"Type", 0, 0, 0}, {"Category", 0, 0, 0}, {"Preset", 0, 0, 0},
};

std::uint32_t write(ModelSrv::ModelParameters<std::uint16_t>& leaves, std::uint16_t i, std::uint16_t value,
                    bool force) {
    return leaves.setValue(&value, i, force);
}

} // namespace

bool EffectParameterSpecTableInterface::leafChanged(const std::uint16_t& value, std::uint16_t i,
                                                    Leaves* leaves) {
    // Msb alone sets nothing off: a bank select takes effect when its Lsb arrives, so Msb has to
    // be written first.
    if (i == Lsb) followBankSelect(*leaves, value);
    if (i == Type) followType(*leaves, value);
    if (i == Category) followCategory(*leaves, value);
    return i == Preset && m_following;
}

void EffectParameterSpecTableInterface::followBankSelect(Leaves& leaves, std::uint16_t lsb) {
    // Tells followType(), which runs within the next write, to leave the preset alone, as it is
    // set here afterwards.
    m_inBankSelect = true;
    write(leaves, Type, typeOfBankSelect(storedValue<std::uint16_t>(leaves, Msb), lsb), true);
    if (m_following) write(leaves, Preset, 0, true);
    m_inBankSelect = false;
}

void EffectParameterSpecTableInterface::followType(Leaves& leaves, std::uint16_t type) {
    write(leaves, Category, categoryOfType(type), true);
    if (!m_following) return;
    const auto [msb, lsb] = bankSelectOf(type);
    const bool agrees =
        storedValue<std::uint16_t>(leaves, Msb) == msb && storedValue<std::uint16_t>(leaves, Lsb) == lsb;
    if (!agrees) {
        // If type 5 is chosen directly, Msb and Lsb get its bank select, Lsb by force so that
        // followBankSelect() runs even when only Msb differed. That writes type 5 again, which now
        // agrees, and then preset 0.
        write(leaves, Msb, msb, false);
        write(leaves, Lsb, lsb, true);
    } else if (!m_inBankSelect) {
        write(leaves, Preset, 0, true);
    }
}

void EffectParameterSpecTableInterface::followCategory(Leaves& leaves, std::uint16_t category) {
    // The category that followType() writes matches the type and ends the chain here. Otherwise
    // choosing a type would jump to the first one of its category.
    if (!m_following || category == categoryOfType(storedValue<std::uint16_t>(leaves, Type))) return;
    write(leaves, Type, m_family.categories[category].firstType, false);
}

std::uint16_t EffectParameterSpecTableInterface::selected(Selector selector, std::uint32_t count) const {
    // Before leaves are attached, or with a stored number past the end, entry 0 is used, so the
    // table lookups stay in range.
    const auto value = m_leaves ? storedValue<std::uint16_t>(*m_leaves, selector) : std::uint16_t{0};
    return value < count ? value : 0;
}

const EffectParameterSpecTable& EffectParameterSpecTableInterface::typeTable() const {
    return m_family.types[selected(Type, static_cast<std::uint32_t>(m_family.types.size()))];
}

const EffectParameterSpec* EffectParameterSpecTableInterface::slot(std::uint16_t i) const {
    const auto parameters = typeTable().parameters;
    // For a selector the unsigned subtraction wraps to a huge number, so the one comparison below
    // turns away selectors and surplus parameters alike.
    const std::size_t number = i - std::size_t{SelectorSum};
    return number < parameters.size() ? &parameters[number] : nullptr;
}

const ParamSpec<std::uint16_t>& EffectParameterSpecTableInterface::spec(std::uint16_t i) const {
    const auto* parameter = slot(i);
    return parameter ? *parameter : specOf(selectorSpecs, i);
}

BankSelect EffectParameterSpecTableInterface::bankSelectOf(std::uint32_t type) const {
    return type < m_family.bankSelects.size() ? m_family.bankSelects[type] : BankSelect{0, 0};
}

const char* EffectParameterSpecTableInterface::typeName(std::uint32_t type, std::uint8_t) {
    return type < typeCount() ? m_family.types[type].name : "";
}

std::uint32_t EffectParameterSpecTableInterface::templateCount() {
    return static_cast<std::uint32_t>(typeTable().templates.size());
}

const char* EffectParameterSpecTableInterface::templateName(std::uint32_t number, std::uint8_t) {
    const auto templates = typeTable().templates;
    return number < templates.size() ? templates[number].name : "";
}

std::uint16_t EffectParameterSpecTableInterface::parameterSum() {
    // Counted on the first type, so the size of the block doesn't change with the selected effect.
    return static_cast<std::uint16_t>(SelectorSum + m_family.types.front().parameters.size());
}

std::uint32_t EffectParameterSpecTableInterface::valueCount(std::uint16_t i) {
    switch (i) {
    case Msb:
    case Lsb:
        return 255;
    case Type:
        return typeCount();
    case Category:
        return categoryCount();
    case Preset:
        return templateCount();
    default:
        return spec(i).valueCount;
    }
}

std::uint16_t EffectParameterSpecTableInterface::maxValue(std::uint16_t i) {
    const bool counted = i == Type || i == Category || i == Preset;
    return counted ? static_cast<std::uint16_t>(valueCount(i) - 1) : spec(i).maxValue;
}

std::uint16_t EffectParameterSpecTableInterface::defaultValue(std::uint16_t i) {
    switch (i) {
    case Msb:
        return typeBankSelectMsb(m_family.defaultType);
    case Lsb:
        return typeBankSelectLsb(m_family.defaultType);
    case Type:
        return m_family.defaultType;
    case Category:
        return categoryOfType(m_family.defaultType);
    case Preset:
        return 0;
    default:
        // A parameter's default is its value in the current preset, so it changes with Type and
        // Preset. An index that the current effect doesn't use gives 0.
        return slot(i) ? typeTable().templates[currentTemplate()].values[i - SelectorSum] : std::uint16_t{0};
    }
}

bool EffectParameterSpecTableInterface::hasTexts(std::uint16_t i) {
    const auto* parameter = slot(i);
    if (!parameter) return i == Type || i == Category || i == Preset;
    return parameter->textKind == EffectTextKind_DelayTime || !parameter->texts.empty();
}

const char* EffectParameterSpecTableInterface::textOfIndex(std::uint16_t i, std::uint8_t length,
                                                           std::uint8_t format, std::uint32_t k) {
    switch (i) {
    case Msb:
    case Lsb:
        return "";
    case Type:
        return typeName(k, length);
    case Category:
        return categoryName(k, length);
    case Preset:
        return templateName(k, length);
    default:
        break;
    }
    const auto* parameter = slot(i);
    if (!parameter || parameter->textKind != EffectTextKind_DelayTime)
        return ParamSpecInterface::textOfIndex(i, length, format, k);
    // Delay times are worked out in tenths instead of read from a table: a minimum of 1 and k =
    // 122 make 123, shown as "12.3ms".
    const auto tenths = parameter->minValue + k;
    return keepText(std::to_string(tenths / 10) + '.' + std::to_string(tenths % 10) + "ms");
}

bool EffectParameterSpecTableInterface::isValid(std::uint16_t i) {
    return i == ModelSrv::ModelPartIndex_All || i < SelectorSum || spec(i).valueCount != 0;
}

bool EffectParameterSpecTableInterface::correct(ModelSrv::ModelPart* owner, std::uint16_t i,
                                                std::uint16_t& value) {
    // A type or category out of range is refused, while a preset is lowered to the last one: with
    // 5 templates, 9 becomes 4 and is accepted.
    if (i == Type || i == Category) return value <= maxValue(i);
    if (i != Preset) return ParamSpecInterface::correct(owner, i, value);
    value = std::min(value, maxValue(i));
    return true;
}

const char* EffectParameterSpecTableInterface::categoryName(std::uint32_t category,
                                                            std::uint8_t length) const {
    if (category >= categoryCount()) return "";
    const auto& names = m_family.categories[category];
    return length == FullText ? names.longName : names.shortName;
}

std::uint16_t EffectParameterSpecTableInterface::categoryOfType(std::uint32_t type) const {
    // Needs categories sorted by firstType. With first types 0, 4 and 9, type 5 finds the entry
    // for 9 and steps back to category 1. A type ahead of the first category would give -1, which
    // is raised to 0.
    const auto next = std::ranges::upper_bound(m_family.categories, type, {}, &EffectCategory::firstType);
    return static_cast<std::uint16_t>(std::max<std::ptrdiff_t>(next - m_family.categories.begin() - 1, 0));
}

std::uint16_t EffectParameterSpecTableInterface::templateValue(std::uint16_t i, std::uint8_t msb,
                                                               std::uint8_t lsb, std::uint16_t number) {
    if (i < SelectorSum) return defaultValue(i);
    const auto templates = m_family.types[typeOfBankSelect(msb, lsb)].templates;
    return i < parameterSum() && number < templates.size() ? templates[number].values[i - SelectorSum] : 0;
}

std::uint16_t EffectParameterSpecTableInterface::typeOfBankSelect(std::uint16_t msb,
                                                                  std::uint16_t lsb) const {
    // Searches from the end, so of two types with the same bank select the higher number wins.
    for (auto type = m_family.bankSelects.size(); type-- > 0;)
        if (m_family.bankSelects[type].msb == msb && m_family.bankSelects[type].lsb == lsb)
            return static_cast<std::uint16_t>(type);
    return 0;
}

} // namespace CMA
