// Every parameter that the instrument knows, in every mode.

#include "cma/models/additionalparametermodel.h"
#include "cma/models/arpeggioparametermodel.h"
#include "cma/models/masterparametermodel.h"
#include "cma/models/multiparametermodel.h"
#include "cma/models/remoteparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/models/voiceparametermodel.h"
#include "cma/tables/elements.h"
#include "cma/tests/backend.h"

#include <variant>

namespace CMA {
namespace {

using Block8 = ModelParams<std::uint8_t>;
using Block16 = ModelParams<std::uint16_t>;
using Effect = EffectNodeParams;
using Name = ModelSrv::ModelPart;

// How the instrument works while parameters change.
struct Circumstances {
    // Index into placeSum of each Area. It repeats the entry's own position here, 0 to 3, so a new
    // entry needs the next number and a further column in the areas table.
    std::size_t column;
    // Becomes the last part of the test's name, where GoogleTest takes letters, digits and
    // underscores and wants no duplicates.
    const char* name;
    std::uint32_t mode;
    // Given to the voice of part 0 in performance and multi too, so that the voice model is in a
    // known state whatever the mode.
    std::uint8_t voiceType;
};
// The drum entry differs from the first in its voice type alone, which is what separates the first
// two columns of the table, for instance 137 element parameters against 31.
constexpr Circumstances circumstances[] = {
    {0, "NormalVoice", StmcSrv::StateTyp_GeneralVoice, VoiceParameterModel::NormalVoice},
    {1, "DrumVoice", StmcSrv::StateTyp_GeneralVoice, VoiceParameterModel::DrumVoice},
    {2, "Performance", StmcSrv::StateTyp_GeneralPerformance, VoiceParameterModel::NormalVoice},
    {3, "Multi", StmcSrv::StateTyp_GeneralMulti, VoiceParameterModel::NormalVoice},
};

// Finds a block in whichever assistant it is given. Thus one table row serves the sending and the
// receiving editor alike.
template <typename Block>
using BlockOf = Block& (*)(Assistant&);

// One block of parameters that is tested as a whole. Where a model holds several like it, such as
// elements or parts, a single one stands for them.
struct Area {
    // Shown when an expectation fails, but also a key: destinationOf and differsOnPurpose compare
    // these texts, so renaming a row can change what is tested.
    const char* name;
    // The alternative decides by overload how the block is written and compared: names as text,
    // effects type by type, and both widths of plain parameters through the templates.
    std::variant<BlockOf<Block8>, BlockOf<Block16>, BlockOf<Effect>, BlockOf<Name>> block;
    // How many parameters the instrument has a place for; of effects, whether it has one.
    std::array<int, std::size(circumstances)> placeSum;
};

// The voice of part 0, which is the one that the fixtures initialize.
VoiceParameterModel& voice(Assistant& a) {
    return *a.getVoiceModel(0);
}
MultiParameterModel& multi(Assistant& a) {
    return *a.getMultiModel();
}
SystemParameterModel& sys(Assistant& a) {
    return *a.getSystemModel();
}
AdditionalParameterModel& add(Assistant& a) {
    return *a.getAdditionalModel();
}

// clang-format off
#define AREA(Type, path) [](Assistant& a) -> Type& { return path; }
// A lambda without captures converts just to the function pointer with its own return type, so the
// Type given to AREA selects the variant's alternative. A 0 in a column says that nothing may be
// sent in that mode, which is tested as strictly as the other counts. For names the number counts
// messages, for effects it is 0 or 1, and for the rest it counts parameters that caused at least
// one message.
const Area areas[] = {
//   area                                                                                       voice drum perf multi
    {"voice",                  AREA(Block8,  voice(a).common.param8),                           { 88,  38,   0,  88}},
    {"voice name",             AREA(Name,    voice(a).common.name),                             { 20,  20,   0,  20}},
    {"element",                AREA(Block8,  voice(a).elements.getElement(7)->param8),          {137,  31,   0, 137}},
    {"element wave",           AREA(Block16, voice(a).elements.getElement(7)->param16),         {  1,   1,   0,   1}},
    {"effect connection",      AREA(Block8,  voice(a).insertion.param8),                        {  1,   1,   0,   1}},
    {"insertion effect A",     AREA(Effect,  voice(a).insertion.blocks.getElement(0)->param16), {  1,   1,   0,   1}},
    {"insertion effect B",     AREA(Effect,  voice(a).insertion.blocks.getElement(1)->param16), {  1,   1,   0,   1}},
    {"vocoder",                AREA(Effect,  voice(a).insertion.param16),                       {  1,   1,   0,   1}},
    {"audition",               AREA(Block8,  voice(a).audition.param8),                         {  2,   2,   0,   2}},
    {"audition phrase",        AREA(Block16, voice(a).audition.param16),                        {  1,   1,   0,   1}},
    {"arpeggio",               AREA(Block8,  a.getArpeggioModel()->common.param8),              {  1,   1,   7,   7}},
    {"arpeggio tempo",         AREA(Block16, a.getArpeggioModel()->common.param16),             {  1,   1,   1,   1}},
    {"arpeggio part",          AREA(Block8,  a.getArpeggioModel()->parts.getElement(0)->param8),{ 34,  34,  37,  37}},
    {"arpeggio part types",    AREA(Block16, a.getArpeggioModel()->parts.getElement(0)->param16),{ 5,   5,   5,   5}},
    {"multi",                  AREA(Block8,  multi(a).common.param8),                           {  0,   0,  32,   5}},
    {"multi name",             AREA(Name,    multi(a).common.name),                             {  0,   0,   0,  20}},
    {"reverb",                 AREA(Effect,  multi(a).reverb.param16),                          {  1,   1,   1,   1}},
    {"reverb return",          AREA(Block8,  multi(a).reverb.param8),                           {  2,   2,   2,   2}},
    {"chorus",                 AREA(Effect,  multi(a).chorus.param16),                          {  1,   1,   1,   1}},
    {"chorus return",          AREA(Block8,  multi(a).chorus.param8),                           {  3,   3,   3,   3}},
    {"A/D effect A",           AREA(Effect,  multi(a).adInsertion.blocks.getElement(0)->param16),{ 1,   1,   1,   1}},
    {"A/D effect B",           AREA(Effect,  multi(a).adInsertion.blocks.getElement(1)->param16),{ 1,   1,   1,   1}},
    {"master EQ",              AREA(Block8,  multi(a).masterEq.param8),                         {  0,   0,  17,  17}},
    {"master effect",          AREA(Effect,  multi(a).masterEffect.param16),                    {  0,   0,   1,   1}},
    {"master effect switch",   AREA(Block8,  multi(a).masterEffect.param8),                     {  0,   0,   1,   1}},
    {"part voice",             AREA(Block8,  multi(a).parts.getElement(3)->voice),              {  0,   0,   3,   3}},
    {"part EQ",                AREA(Block8,  multi(a).parts.getElement(0)->eq.param8),          {  7,   7,   7,   7}},
    {"part",                   AREA(Block8,  multi(a).parts.getElement(3)->param8),             {  0,   0,  58,  56}},
    {"audio input part",       AREA(Block8,  multi(a).audioInputParts.getElement(0)->param8),   {  7,   7,   8,   8}},
    {"system",                 AREA(Block8,  sys(a).system.param8),                             { 48,  48,  48,  48}},
    {"master tune",            AREA(Block16, sys(a).system.param16),                            {  1,   1,   1,   1}},
    {"system audio input part",   AREA(Block8,  sys(a).audioInputParts.getElement(0)->param8),   {  7,   7,   7,   7}},
    {"system A/D effect A",    AREA(Effect,  sys(a).adInsertion.blocks.getElement(0)->param16), {  1,   1,   1,   1}},
    {"system A/D effect B",    AREA(Effect,  sys(a).adInsertion.blocks.getElement(1)->param16), {  1,   1,   1,   1}},
    {"system master EQ",       AREA(Block8,  sys(a).masterEq.param8),                           { 17,  17,  17,  17}},
    {"system master effect",   AREA(Effect,  sys(a).masterEffect.param16),                      {  1,   1,   1,   1}},
    {"its switch",             AREA(Block8,  sys(a).masterEffect.param8),                       {  1,   1,   1,   1}},
    {"micro tuning",           AREA(Block8,  sys(a).microTunings.getElement(7)->param8),        { 12,  12,  12,  12}},
    {"micro tuning name",      AREA(Name,    sys(a).microTunings.getElement(7)->name),          { 20,  20,  20,  20}},
    {"quick setup",            AREA(Block8,  sys(a).quickSetups.getElement(2)->param8),         {  4,   4,   4,   4}},
    {"quick setup name",       AREA(Name,    sys(a).quickSetups.getElement(2)->name),           {  8,   8,   8,   8}},
    {"sequencer",              AREA(Block8,  sys(a).sequencer.param8),                          {  7,   7,   7,   7}},
    {"system remote",          AREA(Block8,  sys(a).remote.param8),                             {  5,   5,   5,   5}},
    {"master",                 AREA(Block8,  a.getMasterModel()->common.param8),                {  8,   8,   8,   8}},
    {"master name",            AREA(Name,    a.getMasterModel()->common.name),                  { 20,  20,  20,  20}},
    {"master zone",            AREA(Block8,  a.getMasterModel()->zone.getElement(3)->param8),   { 33,  33,  33,  33}},
    {"remote",                 AREA(Block8,  a.getRemoteModel()->common.param8),                {  2,   2,   2,   2}},
    {"remote template name",   AREA(Name,    a.getRemoteModel()->common.templateName),          { 13,  13,  13,  13}},
    {"remote program name",    AREA(Name,    a.getRemoteModel()->common.vstiName),              { 12,  12,  12,  12}},
    {"controller",             AREA(Block8,  a.getRemoteModel()->controllers.getElement(11)->param8), { 2, 2, 2, 2}},
    {"controller name",        AREA(Name,    a.getRemoteModel()->controllers.getElement(11)->parameterName), {15, 15, 15, 15}},
    {"controller id",          AREA(Name,    a.getRemoteModel()->controllers.getElement(11)->parameterId), { 1, 1, 1, 1}},
    {"selected part",          AREA(Block8,  add(a).common.param8),                             {  2,   2,   2,   2}},
    {"part in the editor",     AREA(Block8,  add(a).parts.getElement(3)->param8),               {  3,   3,   3,   3}},
    {"selected voice",         AREA(Block8,  add(a).voice.param8),                              {  3,   3,   0,   3}},
    {"selected multi",         AREA(Block8,  add(a).multi.param8),                              {  0,   0,   0,   2}},
    {"selected template",      AREA(Block8,  add(a).remote.param8),                             {  2,   2,   2,   2}},
    {"selected quick setup",   AREA(Block8,  add(a).utility.param8),                            {  1,   1,   1,   1}},
    {"bypassed effects",       AREA(Block8,  add(a).bypass.param8),                             {  4,   4,   4,   4}},
    {"tempo source",           AREA(Block8,  add(a).tempo.param8),                              {  1,   1,   1,   1}},
    {"favourite",              AREA(Block8,  add(a).favorite.param8),                           {  1,   1,   1,   1}},
};
#undef AREA
// clang-format on

class RoundTrip : public testing::TestWithParam<Circumstances> {
protected:
    // The mode comes first and the voice is initialized within it. The messages that both cause
    // are then dropped, so that a test counts nothing but its own writes.
    RoundTrip() {
        assistant.changeState(GetParam().mode, 0);
        voice(assistant).initialize(GetParam().voiceType, true);
        sent();
    }

    // Messages without those that name the part in front of others.
    int sent() {
        // Taking the messages empties the bridge, so each call covers what was sent since the one
        // before. A call whose result is ignored serves to discard.
        return static_cast<int>(std::ranges::count_if(sender.bridge.takeMessages(), [](const auto& message) {
            return !message.starts_with("F0 7D 10 7F 0D 0D 00 00 ");
        }));
    }
    // Returns the number of messages, not of parameters: the 20 of a voice name are 20 messages
    // from one deserialize, while the controller id goes out in a single one.
    int sendAll(Name& name) {
        // One byte of the memory is left for the terminating null, so the text fills the name
        // completely.
        const std::string text(name.getMemorySize(ModelSrv::ModelPartIndex_All) - 1, 'x');
        name.deserialize(text.c_str(), ModelSrv::ModelPartIndex_All, name.getRoot(), true);
        return sent();
    }
    // One write of the type is enough to learn whether the mode has a place for the effect. The
    // comparison turns any number of messages into 1 and none into 0, as the table expects.
    int sendAll(Effect& effect) {
        effect.writeAnyway(EffectParameterSpecTableInterface::Type, 1);
        return sent() > 0;
    }
    // Writes back the value that each parameter already has, so no knowledge of its range is
    // needed.
    template <typename T>
    int sendAll(ModelParams<T>& block) {
        int count = 0;
        for (std::uint16_t i = 0; i < block.getElementSum(); ++i) {
            block.writeAnyway(i, block.value(i));
            // A parameter counts once however many messages it causes: if one write sends three,
            // the count rises by 1. Because sent() empties the bridge, they can't be credited to
            // the next parameter either.
            count += sent() > 0; // some set others off
        }
        return count;
    }

    // Must stay in front of the reference below, which is bound to this object's assistant;
    // members are initialized in the order of their declaration.
    BackEnd sender;
    Assistant& assistant = *sender.assistant;
};

// All areas run on the same assistant in the order of the table, so what one writes, such as
// effect type 1, is still there for those after it. A wrong count doesn't stop the loop, and the
// area's name tells which row failed.
TEST_P(RoundTrip, EachParameterIsSentWhereTheInstrumentHasAPlaceForIt) {
    for (const auto& area : areas) {
        const auto count = std::visit([&](auto block) { return sendAll(block(assistant)); }, area.block);
        EXPECT_EQ(count, area.placeSum[GetParam().column]) << area.name;
    }
}

// Sends to a second editor, as the instrument would.
class Arrival : public RoundTrip {
protected:
    // Both editors have to start from the same mode, voice and multi, as the tests compare their
    // values afterwards. The base class has prepared the sender alone, hence the loop over both.
    Arrival() {
        receiver.assistant->changeState(GetParam().mode, 0);
        receiver.assistant->getGeneralStateTool().setMasterState(StmcSrv::StateTyp_MasterOn);
        for (auto* each : {&assistant, &*receiver.assistant}) {
            voice(*each).initialize(GetParam().voiceType, true);
            multi(*each).initialize(true); // the common offsets of a performance move nothing then
        }
        // Both bridges are emptied after the last initialization. Otherwise the first transmit
        // would deliver messages of the setup, or take the receiver's own for an unwanted reply.
        sent();
        receiver.bridge.takeMessages();
    }

    // What the second editor heard. It says nothing to it, but for the selected part.
    std::vector<std::string> transmit() {
        // Delivers in the order of sending and looks at the receiver after each message, so that a
        // failure belongs to the message that caused it. The messages are returned because the
        // callers ask for them again, and an empty result tells them that the mode has no place
        // for the parameter or that nothing was sent.
        auto messages = sender.bridge.takeMessages();
        for (const auto& message : messages) {
            deliver(fromHexText(message));
            const bool isPartSelected = message.starts_with("F0 7D 10 7F 0D 0D 00 00 ");
            // For the selected part exactly one message is expected, equal to the one delivered;
            // for the others the list must be empty.
            EXPECT_EQ(receiver.bridge.takeMessages(),
                      isPartSelected ? std::vector{message} : std::vector<std::string>{});
        }
        return messages;
    }
    // Asked for what it heard, the second editor says the same.
    void expectAnswers(const std::vector<std::string>& messages) {
        // An answer reflects the state at the time of the request, and the requests come after all
        // deliveries. So this suits messages that no later one in the list has overwritten.
        for (const auto& message : messages) {
            auto request = fromHexText(message);
            // Turns the message into a request for the same address: the third byte changes, the
            // first eight stay, and the data gives way to the closing F7. For example, F0 7D 10 7F
            // 0D 0D 00 00 05 F7 becomes F0 7D 30 7F 0D 0D 00 00 F7.
            request[2] = 0x30;
            request.resize(8);
            request.push_back(0xF7);
            deliver(request);
            const auto answers = receiver.bridge.takeMessages();
            // The last answer is the one compared, as others may precede it. Without any answer
            // the empty text is compared, which fails the expectation instead of reading from an
            // empty list.
            EXPECT_EQ(answers.empty() ? "" : answers.back(), message);
        }
    }
    void deliver(const std::vector<std::uint8_t>& message) {
        receiver.assistant->receiveSystemExclusive(message.size(), message.data(), GroupWord_Received, 255);
    }

    // In voice mode, the A/D input belongs to the system.
    const Area& destinationOf(const Area& area) const {
        // Gives the row whose block should hold the value in the receiver. The sender still writes
        // to the block of the original row.
        const std::string_view name(area.name);
        const bool isSystem = GetParam().mode == StmcSrv::StateTyp_GeneralVoice &&
                              (name.starts_with("A/D effect") || name == "audio input part");
        // In voice mode "A/D effect A" leads to "system A/D effect A". The table must keep a row
        // under each such name, since the result of the search is dereferenced. The projected name
        // is compared with a std::string, thus by its text and not by its pointer.
        return isSystem ? *std::ranges::find(areas, "system " + std::string(name), &Area::name) : area;
    }
    bool differsOnPurpose(const Area& area, std::uint16_t index) const {
        using namespace MultiPartParam8;
        const std::string_view name(area.name);
        // Of the three values, those at 0 and 1 are delivered but not compared, because the
        // receiver doesn't show them until the one at 2 has come.
        if (name == "part voice") return index != 2; // a bank counts when its program arrives
        // The parts of a performance can't refuse these.
        return name == "part" && GetParam().mode == StmcSrv::StateTyp_GeneralPerformance &&
               (index == ReceiveBankSelect || index == ReceiveProgramChange || index == ReceivePan);
    }

    // A name is checked in both ways: the receiver must repeat each message when asked, and its
    // memory must hold the whole text.
    void expectArrival(const Area& area, Name& sent, Name& received) {
        const std::string text(sent.getMemorySize(ModelSrv::ModelPartIndex_All) - 1, 'y');
        sent.deserialize(text.c_str(), ModelSrv::ModelPartIndex_All, sent.getRoot(), true);
        const auto messages = transmit();
        // Nothing sent means that this mode has no place for the name, as with the multi name in a
        // performance. How many messages are due is the business of RoundTrip.
        if (messages.empty()) return;
        expectAnswers(messages);
        EXPECT_EQ(static_cast<const char*>(received.getMemory(ModelSrv::ModelPartIndex_All)), text)
            << area.name;
    }
    void expectArrival(const Area& area, Effect& sent, Effect& received) {
        using Selector = EffectParameterSpecTableInterface;
        // Runs from the highest type down to 0; with a count of 5 that is 4, 3, 2, 1, 0. The
        // decrement within the condition keeps an unsigned counter from passing below zero inside
        // the body.
        for (auto type = sent.getSpec()->typeCount(); type-- > 0;) {
            // The type goes first, and the spec is fetched anew for each parameter after it, so
            // validity and maximum are asked for with the new type in place.
            sent.write(Selector::Type, static_cast<std::uint16_t>(type));
            // Starts behind the selectors, as writing the maximum there would replace the type
            // just chosen.
            for (std::uint16_t i = Selector::SelectorSum; i < sent.getElementSum(); ++i)
                if (sent.getSpec()->isValid(i)) sent.write(i, sent.getSpec()->maxValue(i));
            const auto messages = transmit();
            // Leaves the function, not just this type: if the first type sends nothing, the mode
            // has no place for the effect.
            if (messages.empty()) return;
            // Several writes to one effect can overtake each other, so just the last message is
            // sure to match the state that the receiver answers with.
            expectAnswers({messages.back()});
            // Compares the selectors and the parameters not valid for this type as well, so the
            // receiver has to agree on the whole block.
            for (std::uint16_t i = 0; i < sent.getElementSum(); ++i)
                EXPECT_EQ(received.value(i), sent.value(i)) << area.name << " " << type << " " << i;
        }
    }
    // Tries both ends of the range and then restores the former value, so that the next parameter
    // meets the block as it was. A parameter from 0 to 127 that stands at 64 is written as 127, 0
    // and 64.
    template <typename T>
    void expectArrival(const Area& area, ModelParams<T>& sent, ModelParams<T>& received) {
        for (std::uint16_t i = 0; i < sent.getElementSum(); ++i) {
            const auto before = sent.value(i);
            for (const auto value : {sent.getSpec()->maxValue(i), sent.getSpec()->minValue(i), before}) {
                sent.write(i, value);
                expectValue(area, i, sent, received);
            }
        }
    }
    template <typename T>
    void expectValue(const Area& area, std::uint16_t index, ModelParams<T>& sent, ModelParams<T>& received) {
        // Transmits before it decides whether to compare. The values that differ on purpose must
        // still reach the receiver, since a later one may depend on them, and it must still take
        // them silently.
        const auto messages = transmit();
        if (messages.empty() || differsOnPurpose(area, index)) return;
        expectAnswers(messages);
        EXPECT_EQ(received.value(index), sent.value(index)) << area.name << " " << index;
    }

    // Constructed after the base class has run, so its mode and models are set in the constructor
    // of this class.
    BackEnd receiver;
};

// Each area is written in the sender and looked up in the receiver, across the same table that
// RoundTrip counts with. Together the two tests and the four circumstances make eight runs.
TEST_P(Arrival, WhatOneEditorSendsAnotherTakesSilently) {
    for (const auto& area : areas)
        std::visit(
            [&](auto block) {
                // The editor's own state is told by operations, which not every mode takes.
                if (block(assistant).getRoot() == assistant.getAdditionalModel()) return;
                // The type is that of the sending block, so both rows must hold the same kind of
                // block; std::get throws if they don't.
                const auto destination = std::get<decltype(block)>(destinationOf(area).block);
                // The two functions are called on different assistants here: the area's own on the
                // sender, the destination's on the receiver.
                expectArrival(area, block(assistant), destination(*receiver.assistant));
            },
            area.block);
}

// The generator passes each entry's name on, which gives runs such as
// Instrument/Arrival.WhatOneEditorSendsAnotherTakesSilently/DrumVoice.
INSTANTIATE_TEST_SUITE_P(Instrument, Arrival, testing::ValuesIn(circumstances),
                         [](const auto& info) { return std::string(info.param.name); });
INSTANTIATE_TEST_SUITE_P(Instrument, RoundTrip, testing::ValuesIn(circumstances),
                         [](const auto& info) { return std::string(info.param.name); });

} // namespace
} // namespace CMA
