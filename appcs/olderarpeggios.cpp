/*
 * Fills the arpeggio parameters of this instrument from the records of older ones. Tables say
 * where a value lies in each kind of record, and the program picks the column. The five arpeggio
 * types of a part stand outside the tables: olderArpeggiosIn reads them, finds which one is in use
 * and gives them their new numbers. The common block takes the index from there and the part takes
 * the types, so both have to be filled from the same record to agree. Brevandi records have an
 * index of their own, and their types are taken over unchanged.
 */
#include "appcs/olderarpeggios.h"

#include "appcs/invented/oldernumbers.h"
#include "cma/tables/elements.h"

#include <algorithm>

namespace ContSrv {

namespace {

constexpr int usedType = 20, firstType = 42; // of five, two bytes each

// Numbers below oldArpeggioSum go through the runs: 60 lies in the run from 57 on and becomes 4298
// + 3 = 4301. Those of the user, 8192 to 8447, stay, and the rest become 0.
std::uint16_t translateOldArpeggioType(std::uint16_t old) {
    constexpr std::uint16_t firstUser = 8192, lastUser = 8447;
    if (old < invented::oldArpeggioSum) return invented::newNumber(invented::oldArpeggioTypeTable, old);
    return old >= firstUser && old <= lastUser ? old : 0;
}

// clang-format off
namespace Common {
using namespace CMA::ArpeggioCommonParam8;
// Byte 22 is the switch of the whole arpeggio in a multi but that of the part in a voice; the
// other switch is then fixed to 1. The index is none where fillArpeggioCommon writes it itself.
constexpr Mapping<4> places[] = {
//   parameter               voice       multi       Brevandi  Calvenne multi
    {Index,                  {none,       none,       6,        none}},
    {Switch,                 {fixed(1),   22,         0,        22}},
    {SynchroQuantizeValue,   {fixed(0),   fixed(0),   1,        fixed(0)}},
    {QuantizeStrengthOffset, {fixed(128), fixed(128), 2,        fixed(128)}},
    {GateTimeRateOffset,     {fixed(128), fixed(128), 3,        fixed(128)}},
    {VelocityRateOffset,     {fixed(128), fixed(128), 4,        fixed(128)}},
    {SwingOffset,            {fixed(128), fixed(128), 5,        fixed(128)}},
};
// Apart from the table above because it goes to the block of 16-bit parameters. A tempo of 130 is
// the bytes 1, 2 as a pair but 130, 0 as a word.
constexpr Mapping<4> tempo[] = {
    {CMA::ArpeggioCommonParam16::Tempo, {pair(40), pair(40), word(8), fixed(90)}},
};
} // namespace Common

// The older quantize values count from one lower than those of this instrument, so 0 becomes 1.
// Brevandi records have the new count already.
constexpr std::uint16_t nextValue(std::uint16_t value) {
    return value + 1;
}

namespace Part {
using namespace CMA::ArpeggioPartParam8;
// Has no column for a Calvenne multi, which shares that of the multi. The rates in pairs keep
// their low eight bits: the bytes 1 and 72 give 200.
constexpr Mapping<3> places[] = {
//   parameter                    voice                   multi                   Brevandi
    {Switch,                      {22,                     fixed(1),               12}},
    {MidiOutSwitch,               {fixed(0),               18,                     13}},
    {MidiOutChannel,              {fixed(0),               17,                     14}},
    {Loop,                        {fixed(1),               fixed(1),               15}},
    {Hold,                        {23,                     23,                     16}},
    {UnitMultiply,                {24,                     24,                     17}},
    {NoteLimitLow,                {25,                     25,                     18}},
    {NoteLimitHigh,               {26,                     26,                     19}},
    {VelocityLimitLow,            {27,                     27,                     20}},
    {VelocityLimitHigh,           {28,                     28,                     21}},
    {KeyMode,                     {29,                     29,                     22}},
    {VelocityMode,                {30,                     30,                     23}},
    {ChangeTiming,                {31,                     31,                     24}},
    {QuantizeValue,               {through(nextValue, 32), through(nextValue, 32), 25}},
    {QuantizeStrength,            {33,                     33,                     26}},
    {VelocityRate,                {pair(34),               pair(34),               27}},
    {GateTimeRate,                {pair(36),               pair(36),               28}},
    {Swing,                       {pair(38),               pair(38),               29}},
    {OctaveRange,                 {fixed(64),              fixed(64),              30}},
    {OutputOctaveShift,           {fixed(64),              fixed(64),              31}},
    {AccentVelocityThreshold,     {fixed(64),              fixed(64),              32}},
    {AccentStartQuantize,         {fixed(1),               fixed(1),               33}},
    {TriggerMode,                 {fixed(0),               fixed(0),               34}},
    {RandomSfx,                   {fixed(1),               fixed(1),               35}},
    {RandomSfxKeyonControl,       {fixed(1),               fixed(1),               36}},
    {RandomSfxVelocityOffset,     {fixed(64),              fixed(64),              37}},
    {AssignVelocityRateOffsetSf1, {fixed(128),             fixed(128),             38}},
    {AssignGateTimeRateOffsetSf1, {fixed(128),             fixed(128),             39}},
    {AssignVelocityRateOffsetSf2, {fixed(128),             fixed(128),             40}},
    {AssignGateTimeRateOffsetSf2, {fixed(128),             fixed(128),             41}},
    {AssignVelocityRateOffsetSf3, {fixed(128),             fixed(128),             42}},
    {AssignGateTimeRateOffsetSf3, {fixed(128),             fixed(128),             43}},
    {AssignVelocityRateOffsetSf4, {fixed(128),             fixed(128),             44}},
    {AssignGateTimeRateOffsetSf4, {fixed(128),             fixed(128),             45}},
    {AssignVelocityRateOffsetSf5, {fixed(128),             fixed(128),             46}},
    {AssignGateTimeRateOffsetSf5, {fixed(128),             fixed(128),             47}},
    {NoteMute,                    {fixed(0),               fixed(0),               fixed(0)}},
};
} // namespace Part
// clang-format on

} // namespace

// Needs a record of at least 52 bytes, as the last type lies at 50 and 51. That is more than
// recordLength finds for the columns of the tables that go with it, so it has to be checked on its
// own.
OlderArpeggios olderArpeggiosIn(OlderRecord record) {
    const auto used = pair(usedType).in(record);
    std::array<std::uint16_t, 5> types;
    for (std::size_t i = 0; i < types.size(); ++i)
        types[i] = pair(firstType + 2 * static_cast<int>(i)).in(record);
    auto playing = std::ranges::find(types, used);
    // With 70 in use and 3, 60, 60, 0, 0 in the list, 70 takes the place of the 3 and the index is
    // 0. With 60 in use the first match counts, and the index is 1.
    if (playing == types.end()) {
        playing = types.begin();
        *playing = used;
    }
    const auto index = static_cast<std::uint8_t>(playing - types.begin());
    // Only after the search, which compares old numbers; translated ones may coincide, since
    // unknown types all become 0.
    std::ranges::transform(types, types.begin(), translateOldArpeggioType);
    return {types, index};
}

void fillArpeggioCommon(CMA::ArpeggioParameterModel::CommonNode& common, OlderRecord record,
                        OlderProgram program) {
    if (program != OlderProgram::Brevandi)
        common.param8.write(CMA::ArpeggioCommonParam8::Index, olderArpeggiosIn(record).used);
    // The values of OlderProgram have to follow the order of the columns.
    const auto column = static_cast<std::size_t>(program);
    fill(common.param8, Common::places, column, record);
    fill(common.param16, Common::tempo, column, record);
}

void fillArpeggioPart(CMA::ArpeggioParameterModel::PartNode& part, OlderRecord record, OlderProgram program) {
    const bool isBrevandi = program == OlderProgram::Brevandi;
    // Without this, the number of the program would lead beyond the three columns of the part's
    // table.
    if (program == OlderProgram::CalvenneMulti) program = OlderProgram::Multi;
    fill(part.param8, Part::places, static_cast<std::size_t>(program), record);
    // For Brevandi the empty list only lends its size to the loop below.
    const auto old = isBrevandi ? OlderArpeggios{} : olderArpeggiosIn(record);
    // The types are the parameters 0 to 4 of the 16-bit block. Brevandi records begin with them,
    // as words at offsets 0 to 8.
    for (std::uint16_t i = 0; i < old.types.size(); ++i)
        part.param16.write(i, isBrevandi ? word(2 * i).in(record) : old.types[i]);
}

} // namespace ContSrv
