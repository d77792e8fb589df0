#pragma once

#include "cma/export.h"
#include "cma/tables/bankselect.h"
#include "cma/tables/paramspec.h"

#include <array>
#include <cstdint>
#include <span>

namespace CMA {

struct EffectCategory {
    const char* longName;
    const char* shortName;
    std::uint16_t firstType; // a category reaches up to the first type of the next
};

enum EffectTextKind : std::uint16_t {
    EffectTextKind_Table = 0,
    EffectTextKind_DelayTime = 1, // a value counts tenths of a millisecond: 1234 reads "123.4ms"
};

// One parameter slot of an effect type. Its default stands in the templates, so defaultValue is 0.
struct EffectParameterSpec : ParamSpec16 {
    constexpr EffectParameterSpec(); // a slot that the type doesn't use
    constexpr EffectParameterSpec(const char* name, std::uint16_t minValue, std::uint16_t maxValue,
                                  DisplayTexts texts = {});
    constexpr EffectParameterSpec(const char* name, std::uint16_t minValue, std::uint16_t maxValue,
                                  DisplayTexts texts, std::uint16_t referenceValue);
    constexpr EffectParameterSpec(const char* name, std::uint16_t minValue, std::uint16_t maxValue,
                                  EffectTextKind textKind);

    std::uint16_t textKind;
};

inline constexpr std::size_t MaxEffectParameters = 32;

// A ready-made sound of an effect type: one value a slot, 0 in slots that the type doesn't use.
struct EffectTemplate {
    const char* name;
    std::array<std::uint16_t, MaxEffectParameters> values;
};

// An effect type: 16 parameter slots, the vocoder's 32, and its templates.
struct EffectParameterSpecTable {
    const char* name;
    std::span<const EffectParameterSpec> parameters;
    std::span<const EffectTemplate> templates;
};

// The effect units. Types are numbered through all categories; a type is called up by its bank select pair.
extern SONORAK_TARNCMA_EXPORT const std::array<EffectParameterSpecTable, 10> reverbParameterSpecTable;
extern SONORAK_TARNCMA_EXPORT const std::array<BankSelect, 10> reverbTypeTable;
extern SONORAK_TARNCMA_EXPORT const EffectCategory reverbCategoryTable[2];

extern SONORAK_TARNCMA_EXPORT const std::array<EffectParameterSpecTable, 23> chorusParameterSpecTable;
extern SONORAK_TARNCMA_EXPORT const std::array<BankSelect, 23> chorusTypeTable;
extern SONORAK_TARNCMA_EXPORT const EffectCategory chorusCategoryTable[7];

extern SONORAK_TARNCMA_EXPORT const std::array<EffectParameterSpecTable, 55> insertionParameterSpecTable;
extern SONORAK_TARNCMA_EXPORT const std::array<BankSelect, 55> insertionTypeTable;
extern SONORAK_TARNCMA_EXPORT const EffectCategory insertionCategoryTable[13];

extern SONORAK_TARNCMA_EXPORT const std::array<EffectParameterSpecTable, 2> insertionLParameterSpecTable;
extern SONORAK_TARNCMA_EXPORT const std::array<BankSelect, 2> insertionLTypeTable;
extern SONORAK_TARNCMA_EXPORT const EffectCategory insertionLCategoryTable[2];

extern SONORAK_TARNCMA_EXPORT const std::array<EffectParameterSpecTable, 9> masterParameterSpecTable;
extern SONORAK_TARNCMA_EXPORT const std::array<BankSelect, 9> masterTypeTable;
extern SONORAK_TARNCMA_EXPORT const EffectCategory masterCategoryTable[5];

// The type that a unit has after it was initialised.
inline constexpr std::uint16_t reverbDefaultType = 1;     // "Quelta Hall"
inline constexpr std::uint16_t chorusDefaultType = 11;    // "G Chorus"
inline constexpr std::uint16_t insertionDefaultType = 0;  // "Thru"
inline constexpr std::uint16_t insertionLDefaultType = 0; // "Thru"
inline constexpr std::uint16_t masterDefaultType = 3;     // "Multi Band Comp"

// What stands beside the effect type: the way back into the mix, switches, connections.
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 effectReverbParam8Spec[2];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 effectChorusParam8Spec[3];
extern SONORAK_TARNCMA_EXPORT const ParamSpec8 effectMasterParam8Spec[1];
extern SONORAK_TARNCMA_EXPORT const ParamSpecTable<std::uint8_t> effectInsertionParam8ParameterSpec[2];

constexpr EffectParameterSpec::EffectParameterSpec() : textKind(EffectTextKind_Table) {
    name = "---";
}

constexpr EffectParameterSpec::EffectParameterSpec(const char* name, std::uint16_t minValue,
                                                   std::uint16_t maxValue, DisplayTexts texts)
    : EffectParameterSpec(name, minValue, maxValue, texts, minValue) {}

constexpr EffectParameterSpec::EffectParameterSpec(const char* name, std::uint16_t minValue,
                                                   std::uint16_t maxValue, DisplayTexts texts,
                                                   std::uint16_t referenceValue)
    : ParamSpec16(name, minValue, maxValue, 0, texts), textKind(EffectTextKind_Table) {
    this->referenceValue = referenceValue;
}

constexpr EffectParameterSpec::EffectParameterSpec(const char* name, std::uint16_t minValue,
                                                   std::uint16_t maxValue, EffectTextKind textKind)
    : EffectParameterSpec(name, minValue, maxValue) {
    this->textKind = textKind;
}

} // namespace CMA
