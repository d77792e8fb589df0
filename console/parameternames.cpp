/*
 * Registers with the memory API which node and element of the instrument's models stand behind a
 * block, number and index, together with their names. The way in is registerParameterNames: it
 * names the nodes through nameNodes, expands an included list with macros into calls of addGroup
 * and addValues, and adds the functions that put two editor values into words. It ends with
 * pairModes, which maps places of the multi to their counterparts in voice mode. What remains
 * afterwards are the names in the nodes and the maps in the memory API.
 */
#include "console/parameternames.h"

#include "cma/assistant/assistant.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"

#include <algorithm>
#include <initializer_list>
#include <iterator>
#include <span>
#include <string>

using namespace CMA;
using ModelSrv::ModelPart;

// The place of a text, which is a node of its own.
namespace Text {
enum Element { Whole };
}

namespace {

// Only the last two lead to an extra entry in addGroup, one in the map of used indexes and one in
// the map of forced updates. A parameter has one kind of writing, so it cannot be in both through
// the same row.
enum Writing {
    asValue,
    byPosition, // as the position in the list of legal values
    forced,     // told to the instrument also when nothing changes
};

// One row of a group: the number within the block, the name, and the element within the node that
// nodeOf picks. A row that stops after the element is written as a value.
struct Parameter {
    int number;
    const char* name;
    int element;
    Writing writing = asValue;
};

// Here indexes is a count: with 3, the same range and standard value are registered for the
// indexes 0, 1 and 2.
struct Value {
    int number;
    const char* name;
    int indexes;
    int minimum;
    int maximum;
    int standard;
};

// The blocks of a group are named "00kGroup", "01kGroup" and so on, and the first one "kGroup" as well.
template <typename Operation>
void forEachBlock(const std::string& group, int firstBlock, int units, Operation operation) {
    // The plain name stands for the first block, also when there is only one unit.
    operation(group, firstBlock, 0);
    // Adding 100 and dropping the first digit pads to two digits: unit 3 gives "103", then "03",
    // and the block firstBlock + 3. Two digits suffice up to unit 99. With several units the first
    // block is registered twice, under the plain name and under "00".
    for (int unit = 0; units > 1 && unit < units; ++unit)
        operation(std::to_string(100 + unit).substr(1) + group, firstBlock + unit, unit);
}

template <typename NodeOf>
void addGroup(ModelServiceIMemAPI& memory, const char* group, int firstBlock, int units, int indexes,
              NodeOf nodeOf, std::initializer_list<Parameter> parameters) {
    forEachBlock(group, firstBlock, units, [&](const std::string& name, int block, int unit) {
        for (int index = 0; index < indexes; ++index) {
            for (const Parameter& parameter : parameters) {
                const int number = parameter.number;
                // The address of the node is handed over, so nodeOf has to return a reference into
                // the models and not to something temporary. It is asked anew for each parameter,
                // because rows of one group may lie in different nodes.
                memory.addAssistantMap(name, parameter.name, block, number, index,
                                       &nodeOf(unit, index, number), parameter.element);
                if (parameter.writing == byPosition) memory.addIndexUsedMap(block, number, index);
                if (parameter.writing == forced) memory.addForceUpdateMap(block, number, index);
            }
        }
    });
}

void addValues(ModelServiceIMemAPI& memory, const char* group, int firstBlock, int units,
               std::initializer_list<Value> values) {
    forEachBlock(group, firstBlock, units, [&](const std::string& name, int block, int) {
        for (const Value& value : values) {
            // These entries carry no node, only the range and standard value for a block, number
            // and index.
            for (int index = 0; index < value.indexes; ++index)
                memory.addInsideValMap(name, value.name, block, value.number, index, value.minimum,
                                       value.maximum, value.standard);
        }
    });
}

// The size of this list also sets how many parts the loops in nameNodes and pairModes visit, so
// the models need at least 16.
constexpr const char* partNames[] = {"Part1",  "Part2",  "Part3",  "Part4",  "Part5",  "Part6",
                                     "Part7",  "Part8",  "Part9",  "Part10", "Part11", "Part12",
                                     "Part13", "Part14", "Part15", "Part16"};
constexpr const char* elementNames[] = {"Element1", "Element2", "Element3", "Element4",
                                        "Element5", "Element6", "Element7", "Element8"};
constexpr const char* blockNames[] = {"Effect A", "Effect B"};
constexpr const char* inputNames[] = {"AD", "Tessnet"};

// Paths of parameters name the elements and leave out the array around them.
template <typename Array>
void nameElements(Array& array, std::span<const char* const> names) {
    array.setName(nullptr);
    // The number of names decides how far this goes; the array has to hold at least as many
    // elements.
    for (std::size_t i = 0; i < names.size(); ++i) array.getElement(i)->setName(names[i]);
}

std::string keyName(int key) {
    static constexpr const char* notes[] = {"C ", "C#", "D ", "D#", "E ", "F ",
                                            "F#", "G ", "G#", "A ", "A#", "B "};
    // Keys 0 to 72 have a name, which makes 73 of them; outside that range the text is empty.
    if (key < 0 || key > 72) return {};
    // Key 61 has remainder 1 and quotient 5, which gives "C# 5". The parentheses matter: they make
    // a string of the blank and the octave first, whereas adding the blank to the note directly
    // would only move a pointer.
    return notes[key % 12] + (' ' + std::to_string(key / 12));
}

std::string microTuningNumber(int number) {
    // Counts from one for the reader: 0 becomes "1" and 7 becomes "8", and other numbers give an
    // empty text.
    return number < 0 || number > 7 ? std::string() : std::to_string(number + 1);
}

// What a part of a multi and its voice have in common.
constexpr struct {
    // The pairs are written out because the two enumerations differ in names, as with PartMode and
    // MonoPolyMode. Matching by position, as pairAll does, would need both sides to have the same
    // order.
    MultiPartParam8::Element ofPart;
    VoiceCommonParam8::Element ofVoice;
} sharedWithVoice[] = {
    {MultiPartParam8::PartMode, VoiceCommonParam8::MonoPolyMode},
    {MultiPartParam8::Volume, VoiceCommonParam8::Volume},
    {MultiPartParam8::Pan, VoiceCommonParam8::Pan},
    {MultiPartParam8::ReverbSend, VoiceCommonParam8::ReverbSend},
    {MultiPartParam8::ChorusSend, VoiceCommonParam8::ChorusSend},
    {MultiPartParam8::NoteShift, VoiceCommonParam8::NoteShift},
    {MultiPartParam8::PitchBendRangeUpper, VoiceCommonParam8::PitchBendRangeUpper},
    {MultiPartParam8::PitchBendRangeLower, VoiceCommonParam8::PitchBendRangeLower},
    {MultiPartParam8::PortamentoSwitch, VoiceCommonParam8::PortamentoSwitch},
    {MultiPartParam8::PortamentoTime, VoiceCommonParam8::PortamentoTime},
    {MultiPartParam8::PortamentoMode, VoiceCommonParam8::PortamentoMode},
    {MultiPartParam8::AegAttackTime, VoiceCommonParam8::AegAttackTime},
    {MultiPartParam8::AegDecayTime, VoiceCommonParam8::AegDecayTime},
    {MultiPartParam8::AegSustainLevel, VoiceCommonParam8::AegSustainLevel},
    {MultiPartParam8::AegReleaseTime, VoiceCommonParam8::AegReleaseTime},
    {MultiPartParam8::FegAttackTime, VoiceCommonParam8::FegAttackTime},
    {MultiPartParam8::FegDecayTime, VoiceCommonParam8::FegDecayTime},
    {MultiPartParam8::FegReleaseTime, VoiceCommonParam8::FegReleaseTime},
    {MultiPartParam8::FegDepth, VoiceCommonParam8::FegDepth},
    {MultiPartParam8::FilterCutoffFrequency, VoiceCommonParam8::CutoffFrequency},
    {MultiPartParam8::FilterResonanceWidth, VoiceCommonParam8::Resonance},
    {MultiPartParam8::AssignableKnob1Value, VoiceCommonParam8::AssignableKnob1Value},
    {MultiPartParam8::AssignableKnob2Value, VoiceCommonParam8::AssignableKnob2Value},
};

} // namespace

// A null name is for nodes that are to add nothing to a path, such as the common ones. The names
// are literals that last as long as the program, so nodes can refer to them at any time.
void ZentraAssistant::nameNodes() {
    SystemParameterModel& system = *instrument()->getSystemModel();
    system.setName("Global");
    system.system.setName(nullptr);
    system.masterEq.setName("MasterEq");
    system.masterEffect.setName("MasterEffect");
    nameElements(system.audioInputParts, inputNames);
    nameElements(system.adInsertion.blocks, blockNames);

    MultiParameterModel& multi = *instrument()->getMultiModel();
    multi.setName("Multi");
    multi.common.setName(nullptr);
    multi.common.name.setName("Multi Name");
    nameElements(multi.parts, partNames);
    nameElements(multi.audioInputParts, inputNames);
    nameElements(multi.adInsertion.blocks, blockNames);

    ArpeggioParameterModel& arpeggio = *instrument()->getArpeggioModel();
    arpeggio.setName("Arpeggio");
    arpeggio.common.setName(nullptr);
    nameElements(arpeggio.parts, partNames);
    nameElements(arpeggio.partsFlag, partNames);

    AdditionalParameterModel& state = *instrument()->getAdditionalModel();
    nameElements(state.parts, partNames);
    state.bypass.setName(nullptr);

    for (std::uint16_t part = 0; part < std::size(partNames); ++part) {
        multi.parts.getElement(part)->eq.setName("EQ");
        VoiceParameterModel& voice = *instrument()->getVoiceModel(part);
        // A voice has the same name as the part that plays it, so both are found under "Part1" and
        // so on.
        voice.setName(partNames[part]);
        voice.common.setName(nullptr);
        voice.common.name.setName("Voice Name");
        nameElements(voice.insertion.blocks, blockNames);
        nameElements(voice.elements, elementNames);
    }
}

void ZentraAssistant::registerParameterNames() {
    nameNodes();

    ModelServiceIMemAPI& memory = *memapi();
    // The macros below expand the node argument of a group inside a lambda that captures by
    // reference, so it can use these locals by name. Renaming one of them affects the included
    // list.
    SystemParameterModel& system = *instrument()->getSystemModel();
    MultiParameterModel& multi = *instrument()->getMultiModel();
    ArpeggioParameterModel& arpeggio = *instrument()->getArpeggioModel();
    AdditionalParameterModel& state = *instrument()->getAdditionalModel();
    const auto voice = [&](int part) -> VoiceParameterModel& { return *instrument()->getVoiceModel(part); };
    // For groups whose name and type lie in separate nodes. The cast gives both branches the
    // common base type, so that the result is a reference to the node itself.
    const auto nameOrType = [&](int part, int number) -> ModelPart& {
        VoiceParameterModel::CommonNode& common = voice(part).common;
        return number == kVoiceCommon::kName.param ? static_cast<ModelPart&>(common.name) : common.type;
    };

    // clang-format off
#define GROUP(group, firstBlock, units, indexes, places, node)                                               \
    {                                                                                                        \
        using namespace places;                                                                              \
        const auto nodeOf = [&](int unit, int index, int number) -> ModelPart& { return node; };             \
        addGroup(memory, #group, firstBlock, units, indexes, nodeOf, {
// The name becomes a string, and what follows it fills the remaining fields, so the element comes
// first and the writing may be left out. The comma at the end lets rows stand one after another.
#define PARAMETER(number, name, ...) {number, #name, __VA_ARGS__},
#define VALUES(group, firstBlock, units) { addValues(memory, #group, firstBlock, units, {
#define VALUE(number, name, ...) {number, #name, __VA_ARGS__},
// Closes the list, the call and the block that either GROUP or VALUES has opened, so each of those
// needs one END.
#define END }); }
#include "console/parameternames.def"
    // clang-format on

    const auto select = kEditorState::kSelectElement, tuning = kEditorState::kMicroTuningNumber;
    // The functions are registered rather than finished texts, so a value is put into words by
    // calling keyName or microTuningNumber with it.
    memory.addInsideValNameMap(select.block, select.param, keyName);
    memory.addParamNameMap(select.block, select.param, "Drum Key");
    memory.addInsideValNameMap(tuning.block, tuning.param, microTuningNumber);
    memory.addParamNameMap(tuning.block, tuning.param, "Micro Tuning Number");

    pairModes();
}

// In voice mode, the screens of the multi show the system's effects and the voice of the first part.
void ZentraAssistant::pairModes() {
    // The map of voice mode pairs belongs to the derived class. The cast is not checked at run
    // time, so memapi() has to be a ZentraIMemAPI.
    ZentraIMemAPI& memory = static_cast<ZentraIMemAPI&>(*memapi());
    SystemParameterModel& system = *instrument()->getSystemModel();
    MultiParameterModel& multi = *instrument()->getMultiModel();
    ArpeggioParameterModel& arpeggio = *instrument()->getArpeggioModel();
    const auto pair = [&](ModelPart& ofMulti, int element, ModelPart& ofVoice, int voiceElement) {
        memory.addVoiceModeParamMap({&ofMulti, element}, {&ofVoice, voiceElement});
    };
    // Pairs by position, which is right only where both nodes list their elements in the same
    // order. The shorter node sets the limit: with 5 and 3 elements, 0 to 2 are paired.
    const auto pairAll = [&](ModelPart& ofMulti, ModelPart& ofVoice) {
        const int count = std::min(ofMulti.getElementSum(), ofVoice.getElementSum());
        for (int element = 0; element < count; ++element) pair(ofMulti, element, ofVoice, element);
    };

    ModelPart& settings = system.system.param8;
    pair(multi.common.param8, MultiCommonParam8::AnalogInsertionConnectType, settings,
         SystemParam8::AnalogInsertionConnectType);
    // This one leads to the voice of the first part and not to the system, unlike the pair before
    // it.
    pair(multi.common.param8, MultiCommonParam8::KnobFunctionSelect,
         instrument()->getVoiceModel(0)->common.param8, VoiceCommonParam8::KnobFunctionSelect);
    for (std::uint16_t block = 0; block < std::size(blockNames); ++block)
        pairAll(multi.adInsertion.blocks.getElement(block)->param16,
                system.adInsertion.blocks.getElement(block)->param16);
    pairAll(multi.masterEq.param8, system.masterEq.param8);
    pairAll(multi.masterEffect.param8, system.masterEffect.param8);
    pairAll(multi.masterEffect.param16, system.masterEffect.param16);
    pairAll(multi.parts.getElement(0)->voice, instrument()->getAdditionalModel()->voice.param8);
    for (std::uint16_t input = 0; input < std::size(inputNames); ++input)
        pairAll(multi.audioInputParts.getElement(input)->param8,
                system.audioInputParts.getElement(input)->param8);
    // The switch for the whole arpeggio is paired with that of the first part, the one that voice
    // mode plays.
    pair(arpeggio.common.param8, ArpeggioCommonParam8::Switch, arpeggio.parts.getElement(0)->param8,
         ArpeggioPartParam8::Switch);

    // The MIDI output settings of all 16 parts lead to the same two system parameters, so several
    // places of the multi share one counterpart. The rows of sharedWithVoice, in contrast, lead
    // from each part to its own voice.
    for (std::uint16_t part = 0; part < std::size(partNames); ++part) {
        ModelPart& arpeggioPart = arpeggio.parts.getElement(part)->param8;
        pair(arpeggioPart, ArpeggioPartParam8::MidiOutSwitch, settings, SystemParam8::ArpMidiOutSwitch);
        pair(arpeggioPart, ArpeggioPartParam8::MidiOutChannel, settings, SystemParam8::ArpMidiOutChannel);
        for (const auto& [ofPart, ofVoice] : sharedWithVoice)
            pair(multi.parts.getElement(part)->param8, ofPart,
                 instrument()->getVoiceModel(part)->common.param8, ofVoice);
    }
}
