// A multi of the Calvenne or the Drayk is one record, and so is a performance:
//
//     0  name and category
//    20  arpeggio
//    52  common parameters
//    96  which parts use their insertion effects
//   101  reverb, chorus and two insertion effects of the A/D input, the master equaliser and effect
//   365  16 parts, or 4 in a performance, and behind them two audio inputs
//
// The Brevandi has an image for each of them.

#include "appcs/oldermultis.h"

#include "appcs/brevandiimages.h"
#include "appcs/olderarpeggios.h"
#include "appcs/oldereffects.h"
#include "appcs/oldernames.h"
#include "cma/jobtools/contentdata.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "contsrv/results.h"

#include <vector>

namespace ContSrv {

namespace {

// clang-format off
namespace Common {
using namespace CMA::MultiCommonParam8;

// Main and sub category come from the same byte 12, looked up once for each. A number that the
// table of names doesn't have gets the first entry, so there is always a category.
constexpr Source categoryMain = through([](std::uint16_t old) -> std::uint16_t {
    return olderPerformanceCategory(static_cast<std::uint8_t>(old)).main;
}, 12);
constexpr Source categorySub = through([](std::uint16_t old) -> std::uint16_t {
    return olderPerformanceCategory(static_cast<std::uint8_t>(old)).sub;
}, 12);
// The columns follow the order of OlderMulti, whose value picks one. Offsets count from the start
// of the record, not from the common parameters at 52; for the Brevandi they count from the start
// of its common image. The first two columns differ in RbMode alone. Much of what a performance
// stores is a constant for these two, since their records give no value for it here.
constexpr Mapping<4> places[] = {
//   parameter                    Calvenne    Drayk       performance   Brevandi
    {PerformanceCategoryMain,    {fixed(7),   fixed(7),   categoryMain, 24}},
    {PerformanceCategorySub,     {fixed(0),   fixed(0),   categorySub,  25}},
    {KnobFunctionSelect,         {knobs(52),  knobs(52),  knobs(52),    brevandiKnobs(26)}},
    {Pan,                        {fixed(64),  fixed(64),  53,           27}},
    {AegAttackTime,              {fixed(64),  fixed(64),  73,           28}},
    {AegDecayTime,               {fixed(64),  fixed(64),  55,           29}},
    {AegSustainLevel,            {fixed(64),  fixed(64),  56,           30}},
    {AegReleaseTime,             {fixed(64),  fixed(64),  74,           31}},
    {FegAttackTime,              {fixed(64),  fixed(64),  57,           32}},
    {FegDecayTime,               {fixed(64),  fixed(64),  58,           33}},
    {FegReleaseTime,             {fixed(64),  fixed(64),  59,           34}},
    {FegDepth,                   {fixed(64),  fixed(64),  61,           35}},
    {CutoffFrequency,            {fixed(64),  fixed(64),  71,           36}},
    {Resonance,                  {fixed(64),  fixed(64),  72,           37}},
    {EqLowFrequency,             {fixed(64),  fixed(64),  fixed(64),    38}},
    {EqLowGain,                  {fixed(64),  fixed(64),  fixed(64),    39}},
    {EqMidFrequency,             {fixed(64),  fixed(64),  fixed(64),    40}},
    {EqMidGain,                  {fixed(64),  fixed(64),  fixed(64),    41}},
    {EqMidResonance,             {fixed(64),  fixed(64),  fixed(64),    42}},
    {EqHighFrequency,            {fixed(64),  fixed(64),  fixed(64),    43}},
    {EqHighGain,                 {fixed(64),  fixed(64),  fixed(64),    44}},
    {Volume,                     {fixed(127), fixed(127), 82,           45}},
    {PortamentoTime,             {fixed(64),  fixed(64),  83,           46}},
    {PortamentoSwitch,           {fixed(0),   fixed(0),   84,           47}},
    {ReverbSend,                 {fixed(40),  fixed(40),  85,           48}},
    {ChorusSend,                 {fixed(0),   fixed(0),   86,           49}},
    {AssignableKnob1Value,       {fixed(64),  fixed(64),  69,           50}},
    {AssignableKnob2Value,       {fixed(64),  fixed(64),  70,           51}},
    {AssignableSwitch1Mode,      {fixed(1),   fixed(1),   fixed(1),     52}},
    {AssignableSwitch2Mode,      {fixed(1),   fixed(1),   fixed(1),     53}},
    {RbMode,                     {93,         fixed(1),   93,           54}},
    {SplitPoint,                 {fixed(60),  fixed(60),  fixed(60),    fixed(60)}},
    {SplitSwitch,                {fixed(0),   fixed(0),   fixed(0),     fixed(0)}},
    {SliderFunctionSelect,       {fixed(0),   fixed(0),   fixed(0),     fixed(0)}},
    {Assign2ControlNumber,       {fixed(0),   fixed(0),   fixed(0),     fixed(0)}},
    {BcControlNumber,            {fixed(0),   fixed(0),   fixed(0),     fixed(0)}},
    {Fc1ControlNumber,           {fixed(0),   fixed(0),   fixed(0),     fixed(0)}},
    {Fc2ControlNumber,           {fixed(0),   fixed(0),   fixed(0),     fixed(0)}},
    {AssignableSwitch1Assign,    {fixed(0),   fixed(0),   fixed(0),     fixed(0)}},
    {AssignableSwitch2Assign,    {fixed(0),   fixed(0),   fixed(0),     fixed(0)}},
    {AnalogInsertionConnectType, {95,         95,         95,           64}},
};
} // namespace Common

namespace Part {
using namespace CMA::MultiPartParam8;

// Channels 0 to 15 stay, and every higher number becomes 127: 9 gives 9, 16 gives 127.
constexpr Source channel(int offset) {
    constexpr std::uint16_t off = 127;
    return through([](std::uint16_t old) { return old < 16 ? old : off; }, offset);
}
// The columns follow PartColumn, and the first two differ only in the part switch and the receive
// channel. Where they have "none", convertOld writes the parameter itself after this table has
// been applied. Bit 1 of byte 31 isn't in the table either: it decides whether the part gets the
// arpeggio.
constexpr Mapping<3> places[] = {
//   parameter                  multi        performance  Brevandi
    {PartSwitch,               {fixed(1),    bit(31, 0),  12}},
    {ReceiveChannel,           {channel(3),  none,        13}},
    {PartMode,                 {4,           4,           14}},
    {VelocityLimitLow,         {5,           5,           15}},
    {VelocityLimitHigh,        {6,           6,           16}},
    {NoteLimitLow,             {7,           7,           17}},
    {NoteLimitHigh,            {8,           8,           18}},
    {PitchBendRangeUpper,      {9,           9,           19}},
    {PitchBendRangeLower,      {10,          10,          20}},
    {VelocitySenseDepth,       {11,          11,          21}},
    {VelocitySenseOffset,      {12,          12,          22}},
    {Volume,                   {13,          13,          23}},
    {Pan,                      {14,          14,          24}},
    {Detune,                   {nibbles(16), nibbles(16), 25}},
    {ReverbSend,               {18,          18,          26}},
    {ChorusSend,               {19,          19,          27}},
    {DryLevel,                 {21,          21,          28}},
    {NoteShift,                {22,          22,          29}},
    {VoiceToArpTypeSwitch,     {fixed(0),    fixed(0),    30}},
    {ArpTypeToVoiceSwitch,     {fixed(0),    fixed(0),    31}},
    {PortamentoSwitch,         {26,          26,          32}},
    {PortamentoTime,           {27,          27,          33}},
    {PortamentoMode,           {28,          28,          34}},
    {OutputSelect,             {output(30),  output(30),  output(35)}},
    {ReceiveControlChange,     {bit(31, 2),  bit(31, 2),  36}},
    {ReceiveBankSelect,        {bit(31, 3),  bit(31, 3),  37}},
    {ReceiveProgramChange,     {bit(31, 4),  bit(31, 4),  38}},
    {ReceiveAt,                {bit(31, 5),  bit(31, 5),  39}},
    {ReceivePb,                {bit(31, 6),  bit(31, 6),  40}},
    {ReceiveVolumeExpression,  {bit(32, 0),  bit(32, 0),  41}},
    {ReceivePan,               {bit(32, 1),  bit(32, 1),  42}},
    {ReceiveSustainSostenuto,  {bit(32, 3),  bit(32, 3),  43}},
    {ReceiveMw,                {bit(32, 5),  bit(32, 5),  44}},
    {ReceiveFc1,               {bit(33, 2),  bit(33, 2),  45}},
    {ReceiveFc2,               {bit(33, 0),  bit(33, 0),  46}},
    {ReceiveFs,                {bit(33, 1),  bit(33, 1),  47}},
    {ReceiveBc,                {bit(33, 3),  bit(33, 3),  48}},
    {ReceiveRb,                {bit(33, 6),  bit(33, 6),  49}},
    {ReceiveAssignableKnob1,   {bit(33, 4),  bit(33, 4),  50}},
    {ReceiveAssignableKnob2,   {bit(33, 5),  bit(33, 5),  51}},
    {ReceiveAssignableSwitch1, {fixed(1),    fixed(1),    52}},
    {ReceiveAssignableSwitch2, {fixed(1),    fixed(1),    53}},
    {VoicePanOnOff,            {36,          36,          54}},
    {AegAttackTime,            {35,          35,          55}},
    {AegDecayTime,             {37,          37,          56}},
    {AegSustainLevel,          {34,          34,          57}},
    {AegReleaseTime,           {38,          38,          58}},
    {FegAttackTime,            {40,          40,          59}},
    {FegDecayTime,             {42,          42,          60}},
    {FegSustainLevel,          {39,          39,          61}},
    {FegReleaseTime,           {43,          43,          62}},
    {FegDepth,                 {44,          44,          63}},
    {FilterCutoffFrequency,    {23,          23,          64}},
    {FilterResonanceWidth,     {24,          24,          65}},
    {InsertionSwitch,          {none,        none,        66}},
    {SplitHiLo,                {fixed(0),    fixed(0),    fixed(0)}},
    {AssignableKnob1Value,     {fixed(64),   fixed(64),   fixed(64)}},
    {AssignableKnob2Value,     {fixed(64),   fixed(64),   fixed(64)}},
};
} // namespace Part

namespace PartEq {
using namespace CMA::MultiPartEqParam8;
// The old frequencies take two bytes each, at 46, 50 and 54 of the part. In the second column the
// offsets count from the start of a separate equaliser block, in which each value has one byte.
constexpr Mapping<2> places[] = {
//   parameter         old       Brevandi
    {EqLowGain,       {48,       1}},
    {EqMidGain,       {52,       3}},
    {EqMidResonance,  {53,       4}},
    {EqHighGain,      {56,       6}},
    {EqLowFrequency,  {pair(46), 0}},
    {EqMidFrequency,  {pair(50), 2}},
    {EqHighFrequency, {pair(54), 5}},
};
} // namespace PartEq

namespace AudioInput {
using namespace CMA::AudioInputPartParam8;
// The insertion switch is left out on purpose of the table's users: both conversions write it
// after the table, one from a bit of the common bytes, the other from byte 7 of the input's image.
constexpr Mapping<2> places[] = {
//   parameter      old       Brevandi
    {Mode,         {fixed(2), fixed(2)}}, // there is no other
    {Volume,       {1,        1}},
    {Pan,          {2,        2}},
    {ReverbSend,   {3,        3}},
    {ChorusSend,   {4,        4}},
    {DryLevel,     {6,        5}},
    {OutputSelect, {output(7), output(6)}},
};
} // namespace AudioInput
// clang-format on

constexpr std::uint16_t mostParts = 16, audioInputSum = 2;

// The columns of the parts.
enum PartColumn : std::uint8_t { OfMulti, OfPerformance, OfBrevandi };

// The first three bytes are the bank and the number of its voice.
void fillPart(CMA::MultiParameterModel::PartNode& part, PartColumn column, OlderRecord record) {
    for (std::uint16_t i = 0; i < 3; ++i) part.voice.write(i, record[i]);
    // The Brevandi keeps this equaliser as a block of its own from byte 4 of the part on. The
    // older parts have its values among the others, so there the whole part is passed.
    if (column == OfBrevandi)
        fillBrevandiPartEq(part.eq.param8, record.subspan(4));
    else
        fill(part.eq.param8, PartEq::places, 0, record);
    fill(part.param8, Part::places, column, record);
}

// Every failure of the writer becomes the same ContRes_WriteError, so callers can't tell the
// causes apart.
std::uint32_t writeMulti(CMA::TemporaryCoreModel& models, Data& content, std::uint32_t partSum) {
    const auto result = CMA::Content::writeMulti(models, content, partSum);
    return result == CMA::JOB::Result_Success ? ContRes_Success : ContRes_WriteError;
}

// Converts the records that have fixed offsets: checks the length once, fills the multi and the
// arpeggio from the same record, and has both written together at the end. Nothing reaches the
// content before that last step.
std::uint32_t convertOld(OlderMulti kind, OlderRecord record, Data& content,
                         CMA::TemporaryCoreModel& models) {
    constexpr std::size_t nameLength = 10, firstPart = 365, partLength = 58, audioInputLength = 8;
    const bool isPerformance = kind == OlderMulti::Performance;
    const std::uint16_t partSum = isPerformance ? CMA::MultiParameterModel::PerformancePartSum : mostParts;
    // The inputs don't follow the parts at once. Sixteen parts end at 365 + 16 * 58 = 1293 and
    // four at 597; in both cases 174 bytes that aren't read lie between them and the inputs.
    const std::size_t firstAudioInput = isPerformance ? 771 : 1467;
    // One check covers every offset used below, as the inputs come last: a multi needs 1467 + 16 =
    // 1483 bytes, a performance 787. Longer records are accepted and the rest is ignored.
    if (record.size() < firstAudioInput + audioInputSum * audioInputLength) return ContRes_BadFileFormat;

    auto& multi = models.initializeMulti();
    // Has to come before the parts are filled, because their switches are set one by one later.
    // Those that the loop doesn't reach, as in a performance with its few parts, stay off.
    multi.insertionSwitchAllOff();
    multi.common.name.setString(nameIn(record.first(nameLength)).c_str(), false);
    fill(multi.common.param8, Common::places, static_cast<std::size_t>(kind), record);
    // These pieces are open at the end, and each function reads only what belongs to it. The
    // offsets fit together: two insertions of 34 bytes from 174 on end at 242, where the equaliser
    // begins, and its 20 bytes end at 262.
    fillSystemEffect(multi.reverb, record.subspan(101), EffectForm::Calvenne);
    fillSystemEffect(multi.chorus, record.subspan(137), EffectForm::Calvenne);
    fillInsertions(multi.adInsertion.blocks, record.subspan(174), EffectForm::Calvenne);
    fillMasterEq(multi.masterEq, record.subspan(242), EffectForm::Calvenne);
    fillSystemEffect(multi.masterEffect, record.subspan(262), EffectForm::Calvenne);

    auto& arpeggio = models.initializeArpeggio();
    // Only a multi of the Calvenne counts as the kind without a tempo. A performance takes the
    // other way, even one from a Calvenne.
    const auto program = kind == OlderMulti::Calvenne ? OlderProgram::CalvenneMulti : OlderProgram::Multi;
    // The whole record is passed, since the arpeggio's offsets count from its start as well.
    fillArpeggioCommon(arpeggio.common, record, program);

    // Seven bits a byte: the parts from the last bit on, and in front of them the A/D input.
    const auto usesInsertion = [&](int part) { return record[99 - part / 7] >> part % 7 & 1; };
    // By the rule above, part 0 is bit 0 of byte 99, part 6 is bit 6 of it, part 7 is bit 0 of
    // byte 98 and part 15 is bit 1 of byte 97. The number 21 leads to bit 0 of byte 96.
    constexpr int adInput = 21;
    for (std::uint16_t i = 0; i < partSum; ++i) {
        const auto old = record.subspan(firstPart + i * partLength, partLength);
        auto& part = *multi.parts.getElement(i);
        fillPart(part, isPerformance ? OfPerformance : OfMulti, old);
        // A performance has no channels in the table, so each part gets its own index. This must
        // follow fillPart, which would write a stored channel if the column ever got one.
        if (isPerformance)
            part.param8.write(CMA::MultiPartParam8::ReceiveChannel, static_cast<std::uint8_t>(i));
        part.param8.write(CMA::MultiPartParam8::InsertionSwitch, usesInsertion(i));
        const bool playsArpeggio = bit(31, 1).in(old);
        // There is one set of arpeggio settings for all parts, hence the whole record and not the
        // part's piece. Parts whose bit is clear keep what the initialised model holds.
        if (playsArpeggio) fillArpeggioPart(*arpeggio.parts.getElement(i), record, program);
    }
    for (std::uint16_t i = 0; i < audioInputSum; ++i)
        fill(multi.audioInputParts.getElement(i)->param8, AudioInput::places, 0,
             record.subspan(firstAudioInput + i * audioInputLength));
    // The bit belongs to the first input alone; the second gets no switch here.
    multi.audioInputParts.getElement(0)->param8.write(CMA::AudioInputPartParam8::InsertionSwitch,
                                                      usesInsertion(adInput));
    return writeMulti(models, content, partSum);
}

// These are views into the record and own nothing, so the record must outlive them. Both vectors
// have the same length, one entry for each part.
struct BrevandiMulti {
    OlderRecord common, reverb, chorus, insertions, masterEq, masterEffect;
    std::vector<OlderRecord> parts;
    std::array<OlderRecord, audioInputSum> audioInputs;
    OlderRecord arpeggioCommon;
    std::vector<OlderRecord> arpeggioParts;
};

// Cuts the record into its images without copying. The reader only moves forward, so the calls
// must keep the order of the data: common blocks, number of parts, the parts, audio inputs, common
// arpeggio, and then the arpeggios of the parts.
std::uint32_t readBrevandiMulti(OlderRecord record, BrevandiMulti& old) {
    BSTD::ByteReader reader(std::as_bytes(record));
    auto result = takeImages(reader, {{&old.common, 68},
                                      {&old.reverb, 48},
                                      {&old.chorus, 48},
                                      {&old.insertions, 88},
                                      {&old.masterEq, 20},
                                      {&old.masterEffect, 48}});
    if (result != ContRes_Success) return result;
    const auto partSum = reader.u32();
    // A number that can't be read is a read error, one that is too high a format error.
    if (!reader.ok()) return ContRes_ReadError;
    // Checked before the vectors are resized, so a wrong number can't ask for a huge allocation or
    // lead past the parts of the model. 16 passes and 17 doesn't; 0 is allowed and gives no parts.
    if (partSum > mostParts) return ContRes_BadFileFormat;
    old.parts.resize(partSum);
    old.arpeggioParts.resize(partSum);
    // The vector has its final size by now, so the addresses handed out stay valid. After the
    // first failure the remaining turns do nothing, and its result is the one returned.
    for (auto& part : old.parts)
        if (result == ContRes_Success) result = takeImages(reader, {{&part, 68}});
    if (result == ContRes_Success)
        result = takeImages(reader,
                            {{&old.audioInputs[0], 8}, {&old.audioInputs[1], 8}, {&old.arpeggioCommon, 12}});
    // A second loop, because the arpeggios aren't stored beside their parts but behind all of
    // them.
    for (auto& part : old.arpeggioParts)
        if (result == ContRes_Success) result = takeImages(reader, {{&part, 48}});
    return result;
}

std::uint32_t convertBrevandi(OlderRecord record, Data& content, CMA::TemporaryCoreModel& models) {
    BrevandiMulti old;
    // All images are taken before the models are touched, so a record that is cut changes neither
    // the models nor the content.
    if (const auto result = readBrevandiMulti(record, old); result != ContRes_Success) return result;

    auto& multi = models.initializeMulti();
    multi.insertionSwitchAllOff();
    multi.common.name.setString(nameIn(old.common).c_str(), false);
    // The common image starts with the name, and the offsets of this column count from the same
    // place.
    fill(multi.common.param8, Common::places, static_cast<std::size_t>(OlderMulti::Brevandi), old.common);
    fillSystemEffect(multi.reverb, old.reverb, EffectForm::Brevandi);
    fillSystemEffect(multi.chorus, old.chorus, EffectForm::Brevandi);
    fillInsertions(multi.adInsertion.blocks, old.insertions, EffectForm::Brevandi);
    fillMasterEq(multi.masterEq, old.masterEq, EffectForm::Brevandi);
    fillSystemEffect(multi.masterEffect, old.masterEffect, EffectForm::Brevandi);

    auto& arpeggio = models.initializeArpeggio();
    fillArpeggioCommon(arpeggio.common, old.arpeggioCommon, OlderProgram::Brevandi);
    // Each part has an arpeggio image of its own and gets it without a condition, unlike in
    // convertOld. The insertion switch needs no extra step, as this column of the table reads it
    // from byte 66.
    for (std::uint16_t i = 0; i < old.parts.size(); ++i) {
        fillPart(*multi.parts.getElement(i), OfBrevandi, old.parts[i]);
        fillArpeggioPart(*arpeggio.parts.getElement(i), old.arpeggioParts[i], OlderProgram::Brevandi);
    }
    for (std::uint16_t i = 0; i < audioInputSum; ++i) {
        auto& input = multi.audioInputParts.getElement(i)->param8;
        fillBrevandiAudioInput(input, old.audioInputs[i]);
        // Written here and not in the shared function, which leaves the switch alone for its other
        // callers.
        input.write(CMA::AudioInputPartParam8::InsertionSwitch, old.audioInputs[i][7]);
    }
    // The number of parts is the one found in the record, so a performance needs no case of its
    // own.
    return writeMulti(models, content, static_cast<std::uint32_t>(old.parts.size()));
}

} // namespace

// Only the Brevandi has images to be read in sequence. The other three kinds share one layout, and
// there the kind also chooses the column of common parameters.
std::uint32_t convertMulti(OlderMulti kind, OlderRecord record, Data& multi,
                           CMA::TemporaryCoreModel& models) {
    return kind == OlderMulti::Brevandi ? convertBrevandi(record, multi, models)
                                        : convertOld(kind, record, multi, models);
}

// Column 1 expects the block itself, so a caller that holds a larger image has to cut it first, as
// fillPart does.
void fillBrevandiPartEq(CMA::ModelParams<std::uint8_t>& eq, OlderRecord record) {
    fill(eq, PartEq::places, 1, record);
}

// Reads bytes 1 to 6 of the block and sets the mode to a constant.
void fillBrevandiAudioInput(CMA::ModelParams<std::uint8_t>& part, OlderRecord record) {
    fill(part, AudioInput::places, 1, record);
}

} // namespace ContSrv
