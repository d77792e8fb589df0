/*
 * Describes the modelled effects as tables and turns a table into a working YEffect. Each table
 * row ties a parameter to a slot of the instrument's effect, or to none. make runs describe over
 * the rows to get names, ranges and texts from the CMA tables, adds the presets, and attaches an
 * OstraCore. That core copies its input to its output and drives the meters from a MIDI
 * controller, which the parameter whose name starts with "Midi" selects. A parameter's index is
 * its row in the table, and presets, core and storage all rely on that order.
 */
#include "addons/effects/ostraeffects.h"

#include "addons/effects/yleveldetector.h"
#include "cma/tables/effecttables.h"

#include <algorithm>
#include <string_view>

namespace {

using Parameter = OstraEffect::Parameter;
using enum YParameterStorage::Kind;

// Marks a row without a slot. describe must test for it before it uses the slot as an index into
// the instrument's table.
constexpr int onlyHere = -1;
// Compared as a prefix, because the compressor's row is called "Midi " with a space at the end.
constexpr std::string_view midi = "Midi"; // the controller that the meters follow

// clang-format off
constexpr Parameter touchWahParameters[] = {
    {"Sens", 0},       {"Bottom", 1},     {"Top", 2},    {"Reso.", 3},   {"Direction", 4, list},
    {"Type", 5, list}, {"Over Drive", 6}, {"Output", 7}, {"Attack", 10}, {"Midi", onlyHere, list},
};
// Rows stand in the order of the editor's parameters, which needn't be that of the slots. In the
// touch wah, Attack is parameter 8 but slot 10. Moving a row means moving the matching value in
// every preset of the effect.
constexpr Parameter autoWahParameters[] = {
    {"Speed", 0, continuous, "Hz"}, {"Bottom", 1},     {"Top", 2},        {"Reso.", 3},
    {"LFO Wave", 4, list},          {"Type", 5, list}, {"Over Drive", 6}, {"Output", 7},
    {"Midi", onlyHere, list},
};
constexpr Parameter pedalWahParameters[] = {
    {"Bottom", 1},     {"Top", 2},        {"Reso.", 3},  {"Direction", 4, list},
    {"Type", 5, list}, {"Over Drive", 6}, {"Output", 7}, {"Midi", onlyHere, list},
};
// The inputs, times and ratio are lists here, so describe writes out a text for each of their
// values in advance instead of giving them a range and a curve.
constexpr Parameter compressorParameters[] = {
    {"Input", 0, list},        {"Output", 1, list},  {"Comp Ratio", 2, list, "  : 1"}, {"Attack time", 3, list},
    {"Release time", 4, list}, {"Meter", 5, list}, {"Midi ", onlyHere, list},
};
// Shared by both phasers. The mono one takes the first seven rows, so SPREAD has to stay last.
constexpr Parameter phaserParameters[] = {
    {"SPEED", 0, continuous, "Hz"}, {"MANUAL", 1},     {"DEPTH", 2}, {"FEEDBACK", 3},
    {"STAGE", 4, list},             {"MODE", 5, list}, {"COLOR", 6}, {"SPREAD", 7}, // the last one in stereo
};
constexpr Parameter flangerParameters[] = {
    {"SPEED", 0, continuous, "Hz"}, {"MANUAL", 1}, {"DEPTH", 2}, {"FEEDBACK", 3}, {"TYPE", 4, list},
    {"SPREAD", 5},                  {"MIX", 6},
};
constexpr Parameter reverbParameters[] = {
    {"Reverb Time", 0, continuous, "s"}, {"Diffusion", 1},  {"Initial Delay", 2, continuous, "ms"},
    {"HPF", 3, continuous, "Hz"},        {"LPF", 4, continuous, "Hz"},
    {"Room Size", 5},                    {"High Ratio", 6}, {"Low Ratio", 7},
    {"Decay", 8},                        {"Graph Select", onlyHere, list},
};
constexpr Parameter equaliserParameters[] = {
    {"EQ1 F", 0, continuous, "Hz"},  {"EQ1 G", 1, continuous, "dB"},  {"EQ2 Q", 2, list},
    {"EQ2 F", 3, continuous, "Hz"},  {"EQ2 G", 4, continuous, "dB"},  {"EQ3 Q", 5, list},
    {"EQ3 F", 6, continuous, "Hz"},  {"EQ3 G", 7, continuous, "dB"},  {"EQ4 Q", 8, list},
    {"EQ4 F", 9, continuous, "Hz"},  {"EQ4 G", 10, continuous, "dB"}, {"EQ5 F", 11, continuous, "Hz"},
    {"EQ5 G", 12, continuous, "dB"}, {"OUTPUT LEVEL", 13, continuous, "dB"},
};

// Presets, one value for each parameter.
constexpr float brightTouch[] = {61, 0, 127, 64, 0, 0, 2, 64, 64, 4},
                mildTouch[] = {52, 0, 127, 64, 0, 1, 2, 64, 64, 4},
                overdrivenTouch[] = {61, 0, 127, 64, 0, 0, 11, 68, 64, 4},
                brightAuto[] = {145, 0, 127, 64, 1, 0, 1, 64, 4},
                mildAuto[] = {126, 0, 127, 64, 1, 1, 1, 64, 4},
                wideAuto[] = {63, 0, 127, 64, 0, 2, 1, 64, 4},
                overdrivenAuto[] = {137, 0, 127, 64, 1, 0, 11, 68, 4},
                brightPedal[] = {0, 127, 64, 0, 0, 1, 64, 4}, mildPedal[] = {0, 127, 64, 0, 1, 1, 64, 4},
                overdrivenPedal[] = {0, 127, 64, 0, 0, 11, 68, 4},
                compressing[] = {106, 106, 2, 83, 83, 0, 11}, phasing[] = {126, 63, 63, 63, 0, 0, 63, 63},
                flanging[] = {117, 63, 63, 63, 0, 63, 63}, hall[] = {26, 10, 0, 0, 43, 30, 8, 12, 51, 0},
                room[] = {2, 9, 0, 8, 50, 19, 7, 10, 26, 0},
                flat[] = {48, 180, 30, 72, 180, 30, 72, 180, 30, 72, 180, 90, 180, 180};

// A preset's values are plain ones, matched to the rows by position. The last value of the
// compressor's preset is 11, so its meters follow controller 11, "Expression". Both phasers share
// one preset; its eighth value is for SPREAD, which the mono phaser doesn't have.
constexpr OstraEffect::Preset
    touchWahPresets[] = {{"Bright", brightTouch}, {"Mild", mildTouch}, {"Overdrive", overdrivenTouch}},
    autoWahPresets[] = {{"Bright", brightAuto},
                        {"Mild", mildAuto},
                        {"Wide", wideAuto},
                        {"Overdrive", overdrivenAuto}},
    pedalWahPresets[] = {{"Bright", brightPedal}, {"Mild", mildPedal}, {"Overdrive", overdrivenPedal}},
    compressorPresets[] = {{"Init1", compressing}}, phaserPresets[] = {{"Init1", phasing}},
    flangerPresets[] = {{"Init1", flanging}}, hallPresets[] = {{"Init1", hall}},
    roomPresets[] = {{"Init1", room}}, equaliserPresets[] = {{"Init1", flat}};
// clang-format on

// MIDI controllers that have a name. The others are called by their number.
struct ControllerName {
    int number;
    const char* name;
};
// clang-format off
constexpr ControllerName controllerNames[] = {
    {0, "Bank Select MSB"},   {1, "Modulation"},       {5, "Portamento Time"},
    {6, "Data Entry MSB"},    {7, "Main Volume"},      {10, "Pan"},
    {11, "Expression"},       {32, "Bank Select LSB"}, {38, "Data Entry LSB"},
    {64, "Hold1"},            {65, "Portamento"},      {66, "Sostenuto"},
    {67, "Soft Pedal"},       {71, "Harmonic Content"}, {72, "Release Time"},
    {73, "Attack Time"},      {74, "Brightness"},      {75, "Decay Time"},
    {76, "Vibrato Rate"},     {77, "Vibrato Depth"},   {78, "Vibrato Delay"},
    {84, "Portamento Control"}, {91, "Effect1 Depth"}, {93, "Effect2 Depth"},
    {94, "Effect3 Depth"},    {96, "RPN Increment"},   {97, "RPN Decrement"},
    {98, "NRPN LSB"},         {99, "NRPN MSB"},        {100, "RPN LSB"},
    {101, "RPN MSB"},         {120, "All Sound Off"},  {121, "Reset All Controllers"},
    {123, "All Note Off"},    {124, "Omni Off"},       {125, "Omni On"},
    {126, "Mono"},            {127, "Poly"},
};
// clang-format on

std::vector<std::string> allControllerNames() {
    // One name for each of the 128 controllers, so that the position in the list is the
    // controller's number. The core depends on this when it passes the plain value on as a
    // controller: 7 is "Main Volume", and 2, which has no entry above, becomes "No.2".
    std::vector<std::string> names;
    for (int number = 0; number < 128; ++number) {
        // When nothing matches, find returns the end of the array, which must not be dereferenced.
        const auto* known = std::ranges::find(controllerNames, number, &ControllerName::number);
        names.push_back(known != std::end(controllerNames) ? known->name : "No." + std::to_string(number));
    }
    return names;
}

// As the instrument writes it, but without a sign before zero and with one for infinity.
std::string textFor(const CMA::EffectParameterSpec& slot, float plain) {
    // Takes the place of the "@" in the instrument's texts. It is longer than one byte in UTF-8,
    // so it is a string and not a character.
    constexpr std::string_view infinity = "\u2020"; // in the editor's fonts
    // The value is clamped before it serves as an index, since a panel may pass one that belongs
    // to another effect. The fraction is then cut off.
    const int value = static_cast<int>(std::clamp<float>(plain, slot.minValue, slot.maxValue));
    std::string text(slot.texts.at(value));
    // A slot value without a text of its own is written as the bare number.
    if (text.empty()) return std::to_string(value);
    // Only a plus before zero goes: "+0.0" becomes "0.0", while "+1.0" keeps its sign.
    if (text[0] == '+' && EffectValues::leadingNumber(text) == 0) text.erase(0, 1);
    if (const auto at = text.find('@'); at != text.npos) text.replace(at, 1, infinity);
    return text;
}

// Turns a table row into a parameter of the storage in one of three ways. A row without a slot
// gets fixed names, a list gets one name for each value of its slot, and anything else gets a
// range, a curve and a function that writes its text on demand.
YParameterStorage::Parameter describe(const OstraEffect& effect, const Parameter& row) {
    YParameterStorage::Parameter parameter{row.name, row.label, row.kind};
    if (row.slot == onlyHere) {
        // Rows without a slot are either the choice of a controller or the reverbs' choice of a
        // graph, so whatever isn't named "Midi" gets the three graph names.
        parameter.names = std::string_view(row.name).starts_with(midi)
                              ? allControllerNames()
                              : std::vector<std::string>{"REV ENV", "REV TIME", "REV FREQ"};
        return parameter;
    }
    // Until a room is bound, its times read as those of a hall.
    const bool isRoomTime = &effect == &OstraEffects::reverbRoom && row.slot == 0;
    // Comparing addresses is enough to recognise the room, because each effect is a single
    // constant that is passed by reference. Only slot 0 is replaced; the other slots of the room
    // use its own type.
    const auto& type = isRoomTime ? OstraEffects::reverbHall.type : effect.type;
    const CMA::EffectParameterSpec& slot = type.parameters[row.slot];
    if (row.kind == list) {
        // Both ends belong to the range, and the first name is the one for minValue.
        for (int value = slot.minValue; value <= slot.maxValue; ++value)
            parameter.names.push_back(textFor(slot, static_cast<float>(value)));
        return parameter;
    }
    parameter.minimum = slot.minValue;
    parameter.maximum = slot.maxValue;
    // The slot takes whole numbers, so a position between two of them has to settle on one.
    parameter.curve = &EffectValues::rounded;
    // The function keeps a reference to the slot and is called long after describe has returned.
    // The slot must therefore live in the CMA tables and never be a local copy.
    parameter.text = [&slot](float plain) { return textFor(slot, plain); };
    return parameter;
}

// Processes no sound of its own: the instrument makes the effect, and this core only passes audio
// on and feeds the meters. It has one detector for each meter of its table.
class OstraCore final : public YPluginCore {
public:
    // The wahs have one meter and the compressor two. The others have none, so their detector list
    // is empty and process only copies.
    explicit OstraCore(const OstraEffect& table) : m_table(table), m_detectors(table.meters) {}

    // Parameters other than the controller choice have no influence on the core. The index is
    // checked first, since it may lie outside the table.
    void setParameter(int index, float plain) override {
        const bool isKnown = index >= 0 && index < static_cast<int>(m_table.parameters.size());
        if (isKnown && std::string_view(m_table.parameters[index].name).starts_with(midi))
            effect().midi().setController(static_cast<int>(plain));
    }

    // Channels are copied in pairs, up to the smaller of the two counts; further outputs are left
    // as they are.
    void process(Input inputs, Output outputs, int samples) override {
        for (std::size_t i = 0; i < std::min(inputs.size(), outputs.size()); ++i)
            std::copy_n(inputs[i], samples, outputs[i]);
        for (int meter = 0; meter < static_cast<int>(m_detectors.size()); ++meter) {
            YLevelDetector& detector = m_detectors[meter];
            // The detector learns the length of the block before it gets the samples.
            detector.startBlock(samples);
            // The controller is read at each sample, so a message in the middle of a block counts
            // from its own time on. Its 0 to 127 become 0 to 1. With two meters, both follow the
            // same controller.
            for (int i = 0; i < samples; ++i)
                detector.processSample(effect().midi().selectedControllerAt(i) / 127.0f);
            // Pushed with time 0, so the level counts as due at the beginning of the block and
            // isn't held back.
            effect().meters().push(meter, static_cast<float>(detector.level()), 0);
        }
    }

    // Switching bypass on clears the detectors as well as the meters. Without the reset, an old
    // level would still be falling when processing resumes. Switching it off needs nothing.
    void setBypass(bool on) override {
        if (!on) return;
        for (YLevelDetector& detector : m_detectors) detector.reset();
        effect().meters().set(0);
    }

private:
    // Kept by reference, so the table has to outlive the core. The tables in this file are
    // constants that last as long as the program.
    const OstraEffect& m_table;
    std::vector<YLevelDetector> m_detectors;
};

} // namespace

// Searches the rows by slot and returns the row's index. Slot 10 of the touch wah gives 8, and
// slot 7 of the mono phaser gives -1, because its table ends before SPREAD. The test for a
// negative slot is needed since -1 would otherwise match a row that only the editor has.
int OstraEffect::parameterWithSlot(int slot) const {
    const auto found = std::ranges::find(parameters, slot, &Parameter::slot);
    return found != parameters.end() && slot >= 0 ? static_cast<int>(found - parameters.begin()) : -1;
}

// With 8 steps, level 0 gives 0.5 / 8 = 0.0625 and level 7 gives 0.9375. A level beyond the steps,
// such as 100, is held at 1.
float OstraEffect::meterToNormalised(int level) const {
    return std::clamp((static_cast<float>(level) + 0.5f) / static_cast<float>(meterSteps), 0.0f, 1.0f);
}

namespace OstraEffects {

// clang-format off
const OstraEffect
    touchWah{"OSTRA_Wah_Touch",
             {0x6FF672DD, 0x60B1, 0x4C8C, {0x90, 0xDB, 0xBB, 0x79, 0xC1, 0xA3, 0x37, 0x38}},
             CMA::insertionParameterSpecTable[36],
             touchWahParameters,
             touchWahPresets,
             1,
             8},
    autoWah{"OSTRA_Wah_Auto",
            {0x92CFD0B7, 0x155C, 0x4524, {0x8E, 0xBC, 0x03, 0x84, 0xBC, 0xA4, 0x41, 0xA8}},
            CMA::insertionParameterSpecTable[35],
            autoWahParameters,
            autoWahPresets,
            1,
            8},
    pedalWah{"OSTRA_Wah_Pedal",
             {0x6F3D7A35, 0x134B, 0x4086, {0x93, 0xBA, 0x5F, 0xB9, 0xE9, 0xC0, 0xB6, 0x58}},
             CMA::insertionParameterSpecTable[37],
             pedalWahParameters,
             pedalWahPresets,
             1,
             8},
    compressor{"OSTRA_Comp376",
               {0x571AC43B, 0xF1E4, 0x483F, {0xB5, 0x16, 0x3D, 0xBB, 0x61, 0x9A, 0x46, 0x7F}},
               CMA::insertionParameterSpecTable[32],
               compressorParameters,
               compressorPresets,
               2,
               31},
    phaserMono{"OSTRA_Phaser_Mono",
               {0x0B6364F7, 0x5001, 0x444B, {0xA9, 0xDD, 0x8C, 0xC0, 0x20, 0xE1, 0x2A, 0x3B}},
               CMA::insertionParameterSpecTable[21],
               std::span(phaserParameters).first(7),
               phaserPresets},
    phaserStereo{"OSTRA_Phaser_Stereo",
                 {0xD577377B, 0x3003, 0x49BB, {0xB0, 0xEC, 0x5C, 0x01, 0x69, 0x4F, 0xBD, 0xA7}},
                 CMA::insertionParameterSpecTable[22],
                 phaserParameters,
                 phaserPresets},
    flanger{"OSTRA_Flanger",
            {0x0642D776, 0xAA2E, 0x4A3A, {0x95, 0xD3, 0x9F, 0x61, 0x9A, 0x81, 0x18, 0x6E}},
            CMA::insertionParameterSpecTable[17],
            flangerParameters,
            flangerPresets},
    reverbHall{"OSTRA_Reverb_Hall",
               {0xB0C4803F, 0xA6D3, 0x4503, {0xB7, 0xED, 0x5E, 0xA1, 0x8B, 0x21, 0xEA, 0x4A}},
               CMA::reverbParameterSpecTable[1],
               reverbParameters,
               hallPresets},
    reverbRoom{"OSTRA_Reverb_Room",
               {0xFE6DE772, 0x986C, 0x4181, {0xAE, 0xC5, 0x97, 0x73, 0xAA, 0x39, 0xEA, 0x08}},
               CMA::reverbParameterSpecTable[4],
               reverbParameters,
               roomPresets},
    equaliser{"OSTRA_EQ501",
              {0x6CF6426E, 0x4B07, 0x453C, {0xAF, 0x0D, 0xF3, 0x64, 0x44, 0x04, 0x9E, 0x2F}},
              CMA::insertionParameterSpecTable[48],
              equaliserParameters,
              equaliserPresets};
// clang-format on

std::unique_ptr<YEffect> make(const OstraEffect& effect) {
    // The storage numbers its parameters in the order in which they are added here, which has to
    // remain that of the rows.
    std::vector<YParameterStorage::Parameter> parameters;
    for (const Parameter& row : effect.parameters) parameters.push_back(describe(effect, row));
    // The values are copied out of the table's spans into containers of the storage's own preset
    // type.
    std::vector<YParameterStorage::Preset> presets;
    for (const OstraEffect::Preset& preset : effect.presets)
        presets.push_back({preset.name, {preset.values.begin(), preset.values.end()}});
    auto made = std::make_unique<YEffect>(YParameterStorage(std::move(parameters), presets), effect.meters);
    // The core keeps a reference to the effect's table, so make must not be called with a
    // temporary OstraEffect.
    made->attachCore(std::make_unique<OstraCore>(effect));
    return made;
}

} // namespace OstraEffects
