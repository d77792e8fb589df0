/*
 * Builds the lookup tables of the effect families: reverb, chorus, insertion, the vocoder's
 * insertion and master. For each family one list of EffectType rows joins name, bank select,
 * parameter layout and templates; the spec table and the bank select table are both derived from
 * it, so an index means the same type in both. Static assertions check the rows during
 * compilation, so a template value outside its parameter's range stops the build. The category
 * tables point at rows by index, so the order of the rows matters and a row added in the middle
 * moves the starts that come after it.
 */
#include "cma/tables/effecttables.h"

#include "cma/tables/effects/effecttypes.h"
#include "cma/tables/invented/modulationtemplates.h"
#include "cma/tables/invented/roomtemplates.h"
#include "cma/tables/invented/soundtemplates.h"
#include "cma/tables/tablechecks.h"
#include "cma/tables/textlists.h"

#include <algorithm>
#include <utility>

namespace CMA {
namespace {

using namespace effects;

// Has 32 slots like the vocoder layout, so that both types of the insertion L family have the same
// number of parameters.
constexpr std::array<EffectParameterSpec, 32> noVocoderParameters;
// A type without parameters still needs a template, since isSound rejects an empty list. The empty
// braces set its values to 0, which the default spec has to accept.
constexpr EffectTemplate noTemplate[] = {{"No Template", {}}};
constexpr EffectTemplate noVocoderTemplate[] = {{"---", {}}};

// A send effect has the type without the slot that sets the share of the effect in the sound.
template <std::size_t Slot>
constexpr Slots withoutSlot(Slots parameters) {
    // The parameters came in by value, so the layout that the insertion family uses stays as it
    // is.
    parameters[Slot] = none;
    return parameters;
}
template <std::size_t Slot, std::size_t Count>
constexpr std::array<EffectTemplate, Count> withoutSlot(const EffectTemplate (&templates)[Count]) {
    // to_array copies the templates, so the originals keep their share for the insertion effects.
    auto result = std::to_array(templates);
    // The slot is none in the matching layout, and the range check demands a value that none
    // allows. A balance left in place could fail that check.
    for (EffectTemplate& effectTemplate : result) effectTemplate.values[Slot] = 0;
    return result;
}
// A variable template instead of a plain call, because EffectType keeps only spans: the arrays
// need static storage, and a returned temporary would be gone after the expression. Equal
// arguments name the same object, so the reverb and chorus lists share without<9,
// mardenHallTemplates>.
template <std::size_t Slot, const auto& Data>
constexpr auto without = withoutSlot<Slot>(Data);

// One row of a family. The name and both spans refer to data that the row does not own, so the
// arrays behind them must have static storage. The parameter span carries its own length, which
// lets layouts of 16 and 32 slots stand in the same kind of list.
struct EffectType {
    const char* name;
    BankSelect bankSelect;
    std::span<const EffectParameterSpec> parameters;
    std::span<const EffectTemplate> templates;
};

// clang-format off
constexpr EffectType reverbTypes[] = {
//   name               bank select   parameters      templates
    {"No Effect",       {0x00, 0x00}, noParameters,   noTemplate},
    {"Quelta Hall",     {0x01, 0x00}, queltaHall,     queltaHallTemplates},
    {"Pelmo Hall",      {0x01, 0x01}, pelmoReverb,    pelmoHallTemplates},
    {"Marden Hall",     {0x01, 0x02}, pelmoReverb,    without<9, mardenHallTemplates>},
    {"Quelta Room",     {0x01, 0x10}, queltaRoom,     queltaRoomTemplates},
    {"Pelmo Room",      {0x01, 0x11}, pelmoReverb,    pelmoRoomTemplates},
    {"Marden Room",     {0x01, 0x12}, pelmoReverb,    without<9, mardenRoomTemplates>},
    {"Pelmo Plate",     {0x01, 0x20}, pelmoReverb,    pelmoPlateTemplates},
    {"Marden Stage",    {0x01, 0x30}, pelmoReverb,    without<9, mardenStageTemplates>},
    {"Space Simulator", {0x01, 0x40}, spaceSimulator, spaceSimulatorTemplates},
};

// The rows are grouped by category, in the order of chorusCategoryTable. They are not sorted by
// bank select: Delay LCR (0x50) comes before Delay LR Stereo (0x48), so a search by bank select
// has to be linear. Most types lose slot 9, the dry/wet balance. The OSTRA flanger has its mix in
// slot 6, and the index must be the same for the layout and for its templates.
constexpr EffectType chorusTypes[] = {
//   name                   bank select   parameters                   templates
    {"No Effect",           {0x00, 0x00}, noParameters,                noTemplate},
    {"Marden Hall",         {0x01, 0x02}, without<9, mardenReverb>,    without<9, mardenHallTemplates>},
    {"Marden Room",         {0x01, 0x12}, without<9, mardenReverb>,    without<9, mardenRoomTemplates>},
    {"Marden Stage",        {0x01, 0x30}, without<9, mardenReverb>,    without<9, mardenStageTemplates>},
    {"Cross Delay",         {0x02, 0x00}, without<9, crossDelay>,      without<9, crossDelayTemplates>},
    {"Tempo Cross Delay",   {0x02, 0x10}, without<9, tempoCrossDelay>, without<9, tempoCrossDelayTemplates>},
    {"Tempo Delay Mono",    {0x02, 0x20}, without<9, tempoDelay>,      without<9, tempoDelayMonoTemplates>},
    {"Tempo Delay Stereo",  {0x02, 0x28}, without<9, tempoDelay>,      without<9, tempoDelayStereoTemplates>},
    {"Delay LR",            {0x02, 0x40}, without<9, delayLr>,         without<9, delayLrTemplates>},
    {"Delay LCR",           {0x02, 0x50}, without<9, delayLcr>,        without<9, delayLcrTemplates>},
    {"Delay LR Stereo",     {0x02, 0x48}, without<9, delayLrStereo>,   without<9, delayLrStereoTemplates>},
    {"G Chorus",            {0x03, 0x00}, without<9, gChorus>,         without<9, gChorusTemplates>},
    {"2 Modulator",         {0x03, 0x10}, without<9, twoModulator>,    without<9, twoModulatorTemplates>},
    {"Marden Chorus",       {0x03, 0x20}, without<9, mardenChorus>,    without<9, mardenChorusTemplates>},
    {"Symphonic",           {0x03, 0x30}, without<9, symphonic>,       without<9, symphonicTemplates>},
    {"Ensemble Detune",     {0x03, 0x40}, without<9, ensembleDetune>,  without<9, ensembleDetuneTemplates>},
    {"OSTRA Flanger",       {0x04, 0x00}, without<6, modelledFlanger>, without<6, modelledFlangerTemplates>},
    {"Classic Flanger",     {0x04, 0x10}, without<9, classicFlanger>,  without<9, classicFlangerTemplates>},
    {"Tempo Flanger",       {0x04, 0x20}, without<9, tempoFlanger>,    without<9, tempoFlangerTemplates>},
    {"OSTRA Phaser Mono",   {0x05, 0x00}, modelledPhaserMono,          modelledPhaserMonoTemplates},
    {"OSTRA Phaser Stereo", {0x05, 0x10}, modelledPhaserStereo,        modelledPhaserStereoTemplates},
    {"Tempo Phaser",        {0x05, 0x20}, without<9, tempoPhaser>,     without<9, tempoPhaserTemplates>},
    {"Early Reflection",    {0x0D, 0x50}, without<9, earlyReflection>, without<9, earlyReflectionTemplates>},
};

// Here the layouts and templates are used whole, with the share of the effect left in. A type that
// also exists as a send effect has the same bank select in both lists, so a bank select names a
// type only together with its family. The row numbers are what insertionCategoryTable refers to.
constexpr EffectType insertionTypes[] = {
//   name                      bank select   parameters            templates
    {"Thru",                   {0x00, 0x00}, noParameters,         noTemplate},
    {"Marden Hall",            {0x01, 0x02}, mardenReverb,         mardenHallTemplates},
    {"Marden Room",            {0x01, 0x12}, mardenReverb,         mardenRoomTemplates},
    {"Marden Stage",           {0x01, 0x30}, mardenReverb,         mardenStageTemplates},
    {"Cross Delay",            {0x02, 0x00}, crossDelay,           crossDelayTemplates},
    {"Tempo Cross Delay",      {0x02, 0x10}, tempoCrossDelay,      tempoCrossDelayTemplates},
    {"Tempo Delay Mono",       {0x02, 0x20}, tempoDelay,           tempoDelayMonoTemplates},
    {"Tempo Delay Stereo",     {0x02, 0x28}, tempoDelay,           tempoDelayStereoTemplates},
    {"Control Delay",          {0x02, 0x30}, controlDelay,         controlDelayTemplates},
    {"Delay LR",               {0x02, 0x40}, delayLr,              delayLrTemplates},
    {"Delay LCR",              {0x02, 0x50}, delayLcr,             delayLcrTemplates},
    {"Delay LR Stereo",        {0x02, 0x48}, delayLrStereo,        delayLrStereoTemplates},
    {"G Chorus",               {0x03, 0x00}, gChorus,              gChorusTemplates},
    {"2 Modulator",            {0x03, 0x10}, twoModulator,         twoModulatorTemplates},
    {"Marden Chorus",          {0x03, 0x20}, mardenChorus,         mardenChorusTemplates},
    {"Symphonic",              {0x03, 0x30}, symphonic,            symphonicTemplates},
    {"Ensemble Detune",        {0x03, 0x40}, ensembleDetune,       ensembleDetuneTemplates},
    {"OSTRA Flanger",          {0x04, 0x00}, modelledFlanger,      modelledFlangerTemplates},
    {"Classic Flanger",        {0x04, 0x10}, classicFlanger,       classicFlangerTemplates},
    {"Tempo Flanger",          {0x04, 0x20}, tempoFlanger,         tempoFlangerTemplates},
    {"Dynamic Flanger",        {0x04, 0x30}, dynamicFlanger,       dynamicFlangerTemplates},
    {"OSTRA Phaser Mono",      {0x05, 0x00}, modelledPhaserMono,   modelledPhaserMonoTemplates},
    {"OSTRA Phaser Stereo",    {0x05, 0x10}, modelledPhaserStereo, modelledPhaserStereoTemplates},
    {"Tempo Phaser",           {0x05, 0x20}, tempoPhaser,          tempoPhaserTemplates},
    {"Dynamic Phaser",         {0x05, 0x30}, dynamicPhaser,        dynamicPhaserTemplates},
    {"Auto Pan",               {0x06, 0x00}, autoPan,              autoPanTemplates},
    {"Tremolo",                {0x06, 0x10}, tremolo,              tremoloTemplates},
    {"Rotary Speaker",         {0x06, 0x20}, rotarySpeaker,        rotarySpeakerTemplates},
    {"AMP Simulator 1",        {0x07, 0x00}, ampSimulator1,        ampSimulator1Templates},
    {"AMP Simulator 2",        {0x07, 0x10}, ampSimulator2,        ampSimulator2Templates},
    {"Comp Distortion",        {0x07, 0x20}, compDistortion,       compDistortionTemplates},
    {"Comp Distortion Delay",  {0x07, 0x30}, compDistortionDelay,  compDistortionDelayTemplates},
    {"OSTRA Compressor 376",   {0x08, 0x00}, modelledCompressor,   modelledCompressorTemplates},
    {"Classic Compressor",     {0x08, 0x10}, classicCompressor,    classicCompressorTemplates},
    {"Multi Band Comp",        {0x08, 0x20}, multiBandComp,        multiBandCompTemplates},
    {"OSTRA Auto Wah",         {0x0A, 0x00}, modelledAutoWah,      modelledAutoWahTemplates},
    {"OSTRA Touch Wah",        {0x0A, 0x10}, modelledTouchWah,     modelledTouchWahTemplates},
    {"OSTRA Pedal Wah",        {0x0A, 0x20}, modelledPedalWah,     modelledPedalWahTemplates},
    {"Lo-Fi",                  {0x0B, 0x00}, loFi,                 loFiTemplates},
    {"Noisy",                  {0x0B, 0x10}, noisy,                noisyTemplates},
    {"Digital Turntable",      {0x0B, 0x20}, digitalTurntable,     digitalTurntableTemplates},
    {"Ring Modulator",         {0x0C, 0x00}, ringModulator,        ringModulatorTemplates},
    {"Dynamic Ring Modulator", {0x0C, 0x10}, dynamicRingModulator, dynamicRingModulatorTemplates},
    {"Dynamic Filter",         {0x0C, 0x20}, dynamicFilter,        dynamicFilterTemplates},
    {"Auto Synth",             {0x0C, 0x30}, autoSynth,            autoSynthTemplates},
    {"Isolator",               {0x0C, 0x40}, isolator,             isolatorTemplates},
    {"Slice",                  {0x0C, 0x50}, slice,                sliceTemplates},
    {"Tech Modulation",        {0x0C, 0x60}, techModulation,       techModulationTemplates},
    {"OSTRA EQ 501",           {0x0D, 0x00}, modelledEq,           modelledEqTemplates},
    {"Harmonic Enhancer",      {0x0D, 0x10}, harmonicEnhancer,     harmonicEnhancerTemplates},
    {"Talking Modulator",      {0x0D, 0x20}, talkingModulator,     talkingModulatorTemplates},
    {"Damper Resonance",       {0x0D, 0x30}, damperResonance,      damperResonanceTemplates},
    {"Pitch Change",           {0x0D, 0x40}, pitchChange,          pitchChangeTemplates},
    {"Early Reflection",       {0x0D, 0x50}, earlyReflection,      earlyReflectionTemplates},
    {"Noise Gate+Comp+Eq",     {0x0D, 0x70}, gateCompressorEq,     gateCompressorEqTemplates},
};

// Kept apart from the other insertion types because the vocoder needs 32 parameters. Its "Thru"
// has the same bank select as the one above but uses the longer empty layout.
constexpr EffectType insertionLTypes[] = {
//   name       bank select   parameters           templates
    {"Thru",    {0x00, 0x00}, noVocoderParameters, noVocoderTemplate},
    {"Vocoder", {0x0D, 0x60}, vocoder,             vocoderTemplates},
};

// Has no row for an absent effect, so index 0 is already a real type, and the on/off switch is a
// separate parameter in effectMasterParam8Spec. The bank selects are those of the insertion types
// of the same name. Four types have templates of their own for this family, and the other five
// share the insertion templates.
constexpr EffectType masterTypes[] = {
//   name                     bank select   parameters           templates
    {"Delay LR Stereo",       {0x02, 0x48}, delayLrStereo,       delayLrStereoTemplates},
    {"Comp Distortion Delay", {0x07, 0x30}, compDistortionDelay, masterCompDistortionDelayTemplates},
    {"OSTRA Compressor 376",  {0x08, 0x00}, modelledCompressor,  masterModelledCompressorTemplates},
    {"Multi Band Comp",       {0x08, 0x20}, multiBandComp,       masterMultiBandCompTemplates},
    {"Lo-Fi",                 {0x0B, 0x00}, loFi,                loFiTemplates},
    {"Ring Modulator",        {0x0C, 0x00}, ringModulator,       ringModulatorTemplates},
    {"Dynamic Filter",        {0x0C, 0x20}, dynamicFilter,       masterDynamicFilterTemplates},
    {"Isolator",              {0x0C, 0x40}, isolator,            isolatorTemplates},
    {"Slice",                 {0x0C, 0x50}, slice,               sliceTemplates},
};
// clang-format on

constexpr bool isInRange(const EffectParameterSpec& spec, std::uint16_t value) {
    // Both limits belong to the range.
    return spec.minValue <= value && value <= spec.maxValue;
}

// Tells whether a row is complete: at least one template, a name for each template, values within
// the limits of their slots, and complete texts for the parameters. It is evaluated by the
// compiler, where reading past the end of the template values would be a compile error rather than
// a false result.
constexpr bool isSound(const EffectType& type) {
    const auto fits = [&](const EffectTemplate& effectTemplate) {
        // Pairs spec i with value i. The values are cut to the number of parameters because
        // ranges::equal also compares lengths, and one template type serves both 16 and 32 slots.
        // Values after the cut are not looked at, so a 16-slot type has only its first 16 checked.
        return effectTemplate.name &&
               std::ranges::equal(type.parameters,
                                  std::span(effectTemplate.values).first(type.parameters.size()), isInRange);
    };
    return !type.templates.empty() && std::ranges::all_of(type.templates, fits) &&
           std::ranges::all_of(type.parameters, checks::textsAreComplete<std::uint16_t>);
}

// Each type is an expression of its own, so that no family grows beyond a compiler's limits.
template <const auto& Types, std::size_t... Index>
constexpr bool areSound(std::index_sequence<Index...>) {
    // Wrapping each result in bool_constant forces a constant evaluation per row, while the fold
    // alone would count as one evaluation for the whole list.
    return (std::bool_constant<isSound(Types[Index])>::value && ...);
}
template <const auto& Types>
constexpr bool areSound() {
    // Supplies the indices 0 to size - 1 to the overload above. The argument is what selects that
    // overload.
    return areSound<Types>(std::make_index_sequence<std::size(Types)>());
}
// A family is checked only where it is named here, so a new type list needs an assertion of its
// own. The assertion names the family but not the faulty row.
static_assert(areSound<reverbTypes>());
static_assert(areSound<chorusTypes>());
static_assert(areSound<insertionTypes>());
static_assert(areSound<insertionLTypes>());
static_assert(areSound<masterTypes>());

// Turns a type list into the spec table of the same length and order, leaving out the bank select.
// Count is deduced from the list, so the table cannot be shorter or longer than it.
template <std::size_t Count>
constexpr auto specTable(const EffectType (&types)[Count]) {
    std::array<EffectParameterSpecTable, Count> table;
    std::ranges::transform(types, table.begin(), [](const EffectType& type) {
        return EffectParameterSpecTable{type.name, type.parameters, type.templates};
    });
    return table;
}

// Collects the bank selects in row order, the counterpart of specTable. Since both walk the same
// list, row 46 of the insertion types is "Slice" in one table and 0x0C, 0x50 in the other.
template <std::size_t Count>
constexpr auto typeTable(const EffectType (&types)[Count]) {
    std::array<BankSelect, Count> table;
    // The member pointer serves as the operation, so each row yields its bank select. The loop
    // covers the whole table, which matters because the table starts out without an initialiser.
    std::ranges::transform(types, table.begin(), &EffectType::bankSelect);
    return table;
}

// Differs from the drum version below only in the default, 1 against 0. Name, range and texts are
// to be kept alike in both.
constexpr ParamSpec8 insertion[] = {{"Insertion Connect Type", 0, 3, 1, texts::insertionConnections}};
constexpr ParamSpec8 drumInsertion[] = {{"Insertion Connect Type", 0, 3, 0, texts::insertionConnections}};

} // namespace

// The sizes in these declarations are written out, while the functions deduce theirs. A row added
// to or removed from a type list therefore fails to compile until the number is changed here and
// in the matching bank select table.
constexpr std::array<EffectParameterSpecTable, 10> reverbParameterSpecTable = specTable(reverbTypes);
constexpr std::array<EffectParameterSpecTable, 23> chorusParameterSpecTable = specTable(chorusTypes);
constexpr std::array<EffectParameterSpecTable, 55> insertionParameterSpecTable = specTable(insertionTypes);
constexpr std::array<EffectParameterSpecTable, 2> insertionLParameterSpecTable = specTable(insertionLTypes);
constexpr std::array<EffectParameterSpecTable, 9> masterParameterSpecTable = specTable(masterTypes);

// Entry i belongs to entry i of the spec table of the same family, so an index found by bank
// select can be used directly to get the parameters.
constexpr std::array<BankSelect, 10> reverbTypeTable = typeTable(reverbTypes);
constexpr std::array<BankSelect, 23> chorusTypeTable = typeTable(chorusTypes);
constexpr std::array<BankSelect, 55> insertionTypeTable = typeTable(insertionTypes);
constexpr std::array<BankSelect, 2> insertionLTypeTable = typeTable(insertionLTypes);
constexpr std::array<BankSelect, 9> masterTypeTable = typeTable(masterTypes);

// clang-format off
constexpr EffectCategory reverbCategoryTable[] = {
    {"---",    "---", 0},
    {"Reverb", "Rev", 1},
};
// The number is the index of the category's first row in chorusTypes, and a category reaches to
// the start of the next one. Delay covers rows 4 to 10, since Chorus starts at 11, and the last
// category runs to the end of the list. Inserting a delay would raise the starts from Chorus on by
// one.
constexpr EffectCategory chorusCategoryTable[] = {
    {"---",     "---",  0},
    {"Reverb",  "Rev",  1},
    {"Delay",   "Dly",  4},
    {"Chorus",  "Cho", 11},
    {"Flanger", "Flg", 16},
    {"Phaser",  "Pha", 19},
    {"Misc",    "Msc", 22},
};
// Refers to insertionTypes, which has more rows than chorusTypes, so the same category can start
// elsewhere: Control Delay is only in this list and moves Chorus from 11 to 12. Tech covers rows
// 41 to 47, from Ring Modulator to Tech Modulation, and Misc the rows from 48 to 54.
constexpr EffectCategory insertionCategoryTable[] = {
    {"---",         "---",  0},
    {"Reverb",      "Rev",  1},
    {"Delay",       "Dly",  4},
    {"Chorus",      "Cho", 12},
    {"Flanger",     "Flg", 17},
    {"Phaser",      "Pha", 21},
    {"Trem&Rotary", "T&R", 25},
    {"Distortion",  "Dst", 28},
    {"Compressor",  "Cmp", 32},
    {"Wah",         "Wah", 35},
    {"Lo-Fi",       "L-F", 38},
    {"Tech",        "Tec", 41},
    {"Misc",        "Msc", 48},
};
// Row 0 is "Thru" and row 1 the vocoder, so each category holds a single type.
constexpr EffectCategory insertionLCategoryTable[] = {
    {"---",  "---", 0},
    {"Misc", "Msc", 1},
};
// Starts with a real category at 0, as masterTypes has no empty first row. Compressor covers rows
// 2 and 3, and Tech rows 5 to 8.
constexpr EffectCategory masterCategoryTable[] = {
    {"Delay",      "Dly", 0},
    {"Distortion", "Dst", 1},
    {"Compressor", "Cmp", 2},
    {"Lo-Fi",      "L-F", 4},
    {"Tech",       "Tec", 5},
};

constexpr ParamSpec8 effectReverbParam8Spec[] = {
//   name             min  max  default  texts
    {"Reverb Return",   0, 127,      64},
    {"Reverb Pan",      1, 127,      64, texts::pan},
};
// The columns are those of the reverb table above. The pan starts at 1, which puts its default,
// 64, exactly in the middle of 1 to 127, while the levels start at 0. Chorus To Reverb defaults to
// 0, so by default the chorus sends nothing to the reverb.
constexpr ParamSpec8 effectChorusParam8Spec[] = {
    {"Chorus Return",    0, 127, 96},
    {"Chorus Pan",       1, 127, 64, texts::pan},
    {"Chorus To Reverb", 0, 127,  0},
};
// The default is 0, the first of the off/on texts.
constexpr ParamSpec8 effectMasterParam8Spec[] = {
    {"Master Effect ON/OFF", 0, 1, 0, texts::offOn},
};
// clang-format on

constexpr ParamSpecTable<std::uint8_t> effectInsertionParam8ParameterSpec[] = {{insertion}, {drumInsertion}};

} // namespace CMA
