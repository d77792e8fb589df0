// A master of the Calvenne or the Drayk is one record: the name, its own parameters from 13 on, and from 19
// on four zones of 16 bytes each. The settings, too, are one record, whose blocks lie at places of their own
// in each generation. The Brevandi has images for everything.

#include "appcs/oldersettings.h"

#include "appcs/brevandiimages.h"
#include "appcs/oldereffects.h"
#include "appcs/oldermultis.h"
#include "cma/jobtools/contentdata.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "contsrv/results.h"

#include <array>

namespace ContSrv {

namespace {

constexpr std::uint16_t zoneSum = 4;

// Two modes have become the one with multis.
constexpr bool callsMulti(std::uint16_t mode) {
    return mode == 2 || mode == 3;
}

// clang-format off
namespace Master {
using namespace CMA::MasterCommonParam8;

// Modes 2 and 3 both become 3, and other values pass unchanged.
constexpr Source mode(int offset) {
    return through([](std::uint16_t old) -> std::uint16_t { return callsMulti(old) ? 3 : old; }, offset);
}
// Numbers are places in the record that readOldMaster() or readBrevandiMaster() leaves in common.
// convertMaster() uses isBrevandi as the index of the column, so the old places have to stay
// first.
constexpr Mapping<2> places[] = {
//   parameter              old        Brevandi
    {ModeChange,           {mode(13),  mode(24)}},
    {BankMsb,              {14,        25}},
    {BankLsb,              {15,        26}},
    {ProgramNumber,        {16,        27}},
    {ZoneOnOff,            {17,        28}},
    {KnobFunctionSelect,   {knobs(18), brevandiKnobs(29)}},
    {SliderFunctionSelect, {fixed(0),  fixed(0)}},
};
} // namespace Master

namespace Zone {
using namespace CMA::MasterZoneParam8;
// The channel shares its byte with two switches and has to be masked: 35 hexadecimal gives channel
// 5, and the bits 4 and 5 go to the switches below.
constexpr Source channel(int offset) {
    return through([](std::uint16_t byte) -> std::uint16_t { return byte & 0x0F; }, offset);
}
// The columns are indexed by the value of OlderMaster and have to keep its order. Places count
// from the beginning of a zone. The first two columns differ only in TransmitRb and
// ControlKnobControlNumber, for which the second has fixed values.
constexpr Mapping<3> places[] = {
//   parameter                      Calvenne    Drayk       Brevandi
    {TransmitChannel,              {channel(0), channel(0), 0}},
    {MidiSwitch,                   {bit(0, 4),  bit(0, 4),  1}},
    {TgSwitch,                     {bit(0, 5),  bit(0, 5),  2}},
    {TransposeOctave,              {1,          1,          3}},
    {TransposeSemitone,            {2,          2,          4}},
    {NoteLimitLow,                 {3,          3,          5}},
    {NoteLimitHigh,                {4,          4,          6}},
    {MidiVolume,                   {7,          7,          7}},
    {MidiPan,                      {8,          8,          8}},
    {MidiBankMsb,                  {9,          9,          9}},
    {MidiBankLsb,                  {10,         10,         10}},
    {MidiProgramNumber,            {11,         11,         11}},
    {TransmitBankSelectForTg,      {bit(5, 0),  bit(5, 0),  12}},
    {TransmitProgramChangeForTg,   {bit(5, 1),  bit(5, 1),  13}},
    {TransmitBankSelectForMidi,    {bit(12, 3), bit(12, 3), 14}},
    {TransmitProgramChangeForMidi, {bit(12, 4), bit(12, 4), 15}},
    {TransmitRb,                   {bit(5, 2),  fixed(0),   16}},
    {TransmitVolumeExpression,     {bit(12, 0), bit(12, 0), 17}},
    {TransmitPan,                  {bit(12, 1), bit(12, 1), 18}},
    {TransmitSustain,              {bit(12, 2), bit(12, 2), 19}},
    {TransmitAssignableSwitch1,    {fixed(0),   fixed(0),   20}},
    {TransmitAssignableSwitch2,    {fixed(0),   fixed(0),   21}},
    {TransmitAt,                   {bit(12, 5), bit(12, 5), 22}},
    {TransmitPb,                   {bit(12, 6), bit(12, 6), 23}},
    {TransmitFc2,                  {bit(13, 0), bit(13, 0), 24}},
    {TransmitFs,                   {bit(13, 1), bit(13, 1), 25}},
    {TransmitFc1,                  {bit(13, 2), bit(13, 2), 26}},
    {TransmitBc,                   {bit(13, 3), bit(13, 3), 27}},
    {TransmitMw,                   {bit(13, 4), bit(13, 4), 28}},
    {TransmitAssignableSlider,     {bit(13, 5), bit(13, 5), 29}},
    {TransmitAssignableKnob,       {bit(13, 6), bit(13, 6), 30}},
    {ControlSliderControlNumber,   {14,         14,         31}},
    {ControlKnobControlNumber,     {15,         fixed(10),  32}},
};
} // namespace Zone
// clang-format on

struct MasterRecords {
    // The name is a copy, but the records below are views, so the bytes they refer to have to
    // outlive this struct.
    std::string name;
    OlderRecord common;
    std::array<OlderRecord, zoneSum> zones;
};

std::uint32_t readOldMaster(OlderRecord record, MasterRecords& master) {
    constexpr std::size_t nameLength = 10, firstZone = 19, zoneLength = 16;
    // 19 + 4 * 16 makes 83 bytes the least. The test has to come before the spans are cut, because
    // first() and subspan() don't check; a longer record is accepted.
    if (record.size() < firstZone + zoneSum * zoneLength) return ContRes_BadFileFormat;
    master.name = nameIn(record.first(nameLength));
    // The whole record, not just the part before the zones, so that the places in the table count
    // from its beginning.
    master.common = record;
    for (std::size_t i = 0; i < zoneSum; ++i)
        master.zones[i] = record.subspan(firstZone + i * zoneLength, zoneLength);
    return ContRes_Success;
}

// Here the parts are separate images of known sizes that follow one another, so the reader has to
// take them in this order. The first failure ends it.
std::uint32_t readBrevandiMaster(OlderRecord record, MasterRecords& master) {
    constexpr std::size_t zoneLength = 36;
    BSTD::ByteReader reader(std::as_bytes(record));
    if (const auto result = takeImages(reader, {{&master.common, 32}}); result != ContRes_Success)
        return result;
    reader.u32(); // the number of zones, always four
    for (auto& zone : master.zones)
        if (const auto result = takeImages(reader, {{&zone, zoneLength}}); result != ContRes_Success)
            return result;
    // The name lies at the front of the common image and can be read only after that has been
    // taken.
    master.name = nameIn(master.common);
    return ContRes_Success;
}

} // namespace

std::uint32_t convertMaster(OlderMaster kind, OlderRecord record, Data& content,
                            CMA::TemporaryCoreModel& models) {
    using namespace CMA::MasterCommonParam8;
    const bool isBrevandi = kind == OlderMaster::Brevandi;
    MasterRecords old;
    // The record is taken apart before the model is touched, so a bad one leaves the model as it
    // was.
    const auto result = isBrevandi ? readBrevandiMaster(record, old) : readOldMaster(record, old);
    if (result != ContRes_Success) return result;

    auto& master = *models.getMasterModel();
    // Parameters that neither table mentions keep what this sets, rather than what the model held
    // before.
    master.initialize(true);
    master.common.name.setString(old.name.c_str(), false);
    auto& common = master.common.param8;
    fill(common, Master::places, isBrevandi, old.common);
    // The old mode decides, as both modes look the same once translated. This has to stay behind
    // fill(), which has just written the old bank numbers; the program number is kept.
    if (callsMulti(old.common[isBrevandi ? 24 : 13])) {
        common.write(BankMsb, 63);
        common.write(BankLsb, 68);
    }
    constexpr std::uint8_t zoneKnobs = 6;
    const bool playsZones = old.common[isBrevandi ? 28 : 17] != 0;
    const auto knobFunction = old.common[isBrevandi ? 29 : 18];
    // Off only when the zones play and the knobs have a function other than the zones' own. The
    // comparison uses the old byte, not the value that the table has made of it.
    common.write(KnobSliderZoneOnOff, !playsZones || knobFunction == zoneKnobs);
    // The kind serves directly as the column of Zone::places.
    for (std::uint16_t i = 0; i < zoneSum; ++i)
        fill(master.zone.getElement(i)->param8, Zone::places, static_cast<std::size_t>(kind), old.zones[i]);
    return CMA::Content::writeMaster(models, content) == CMA::JOB::Result_Success ? ContRes_Success
                                                                                  : ContRes_WriteError;
}

namespace {

// clang-format off
namespace System {
using namespace CMA::SystemParam8;

// Modes 0 to 3 are kept and all others become 0.
constexpr Source powerOnMode(int offset) {
    return through([](std::uint16_t old) -> std::uint16_t { return old <= 3 ? old : 0; }, offset);
}
// Numbers up to 95 are kept; 96 and above become 88.
constexpr Source footSwitch(int offset) {
    return through([](std::uint16_t old) -> std::uint16_t { return old < 96 ? old : 88; }, offset);
}
// Old places count from systemBlock, so place 0 is byte 96 of the record; the others count from
// the beginning of the system image. A parameter with none in a column lies outside that block,
// and fillOldSystem() or fillBrevandiSystem() writes it separately after the table. Whoever adds
// another such row has to add that write too.
constexpr Mapping<2> places[] = {
//   parameter                            old              Brevandi
    {MasterVolume,                        {0,               292}},
    {MasterNoteShift,                     {1,               293}},
    {ControllerReset,                     {6,               294}},
    {MasterTranspose,                     {7,               295}},
    {MasterOctaveShift,                   {8,               296}},
    {LocalSwitch,                         {9,               297}},
    {BasicReceiveChannel,                 {10,              298}},
    {BasicTransmitChannel,                {11,              299}},
    {StereoOutputGain,                    {14,              300}},
    {AssignOutputGain,                    {15,              301}},
    {KeyboardVelocityCurve,               {18,              309}},
    {KeyboardFixedVelocity,               {19,              310}},
    {ReceiveTransmitBankSelect,           {21,              311}},
    {ReceiveTransmitProgramChange,        {22,              312}},
    {MidiInOut,                           {25,              314}},
    {SliderMode,                          {fixed(0),        fixed(0)}},
    {PanelLockSectionAll,                 {fixed(1),        fixed(1)}},
    {PanelLockSectionTranspose,           {fixed(0),        fixed(0)}},
    {PanelLockSectionNumbers,             {fixed(0),        fixed(0)}},
    {KnobSelectDisplaySwitch,             {fixed(1),        fixed(1)}},
    {KnobSliderDisplayTime,               {fixed(2),        fixed(2)}},
    {AutoLoadSwitch,                      {fixed(0),        318}},
    {PowerOnMode,                         {powerOnMode(31), 319}},
    {BulkInterval,                        {fixed(0),        320}},
    {BankPartWrapAround,                  {fixed(0),        fixed(0)}},
    {AnalogInsertionConnectType,          {fixed(1),        none}}, // lies with the insertion effects
    {ArpMidiOutSwitch,                    {52,              325}},
    {ArpMidiOutChannel,                   {53,              326}},
    {RbControlNumber,                     {48,              327}},
    {FsAssign,                            {footSwitch(49),  328}},
    {Assign1ControlNumber,                {54,              329}},
    {Assign2ControlNumber,                {55,              330}},
    {BcControlNumber,                     {56,              331}},
    {Fc1ControlNumber,                    {58,              332}},
    {Fc2ControlNumber,                    {57,              333}},
    {AssignableSwitch1Assign,             {fixed(86),       334}},
    {AssignableSwitch2Assign,             {fixed(87),       335}},
    {FootSwitchSustainPedalSelect,        {59,              336}},
    {PerformanceCreatorLayerType,         {fixed(0),        fixed(0)}},
    {PerformanceCreatorLayerVoiceBank,    {fixed(3),        fixed(3)}},
    {PerformanceCreatorLayerVoiceProgram, {fixed(44),       fixed(44)}},
    {PerformanceCreatorSplitType,         {fixed(0),        fixed(0)}},
    {PerformanceCreatorSplitVoiceBank,    {fixed(2),        fixed(2)}},
    {PerformanceCreatorSplitVoiceProgram, {fixed(57),       fixed(57)}},
    {PerformanceCreatorSplitHiLo,         {fixed(1),        fixed(1)}},
    {PerformanceCreatorDrumType,          {fixed(0),        fixed(0)}},
    {PerformanceCreatorDrumVoiceBank,     {fixed(12),       fixed(12)}},
    {PerformanceCreatorDrumVoiceProgram,  {fixed(0),        fixed(0)}},
    {BulkReceiveSwitch,                   {none,            337}}, // the old ones have them elsewhere
    {DeviceNumber,                        {none,            338}},
    {PowerOnAutoFactorySet,               {fixed(0),        340}},
    {LcdMode,                             {fixed(0),        fixed(0)}},
    {KnobCurve,                           {fixed(2),        fixed(2)}},
};
} // namespace System

namespace Sequencer {
using namespace CMA::SequencerParam8;
// Places count from the beginning of the sequencer's block, not of the record.
constexpr Mapping<2> places[] = {
//   parameter          old       Brevandi
    {ClickSwitch,       {fixed(0), fixed(0)}},
    {ClickOutputSelect, {fixed(1), fixed(1)}},
    {ClickVolume,       {3,        2}},
    {ClickType,         {4,        3}},
    {MidiSync,          {12,       11}},
    {MidiClockOut,      {13,       12}},
    {SequencerControl,  {14,       13}},
};
} // namespace Sequencer

namespace Remote {
using namespace CMA::SystemRemoteParam8;
// The old setting becomes a yes or no: 2 gives 1, and everything else gives 0.
constexpr Source daw(int offset) {
    return through([](std::uint16_t old) -> std::uint16_t { return old == 2; }, offset);
}
// The values 2 and 3 trade places, 1 stays, and anything else becomes 0.
constexpr Source brevandiDaw(int offset) {
    return through([](std::uint16_t old) -> std::uint16_t {
        return old == 1 ? 1 : old == 2 ? 3 : old == 3 ? 2 : 0;
    }, offset);
}
// The old place 0 is the single byte of the remote block. Its counterpart, 339, lies in the system
// image, which is why fillBrevandiSystem() passes that image for this table as well.
constexpr Mapping<2> places[] = {
    {DawSelect,         {daw(0),   brevandiDaw(339)}},
    {ProgramChangeMode, {fixed(0), fixed(0)}},
    {KnobDisplayTime,   {fixed(2), fixed(2)}},
    {SliderMode,        {fixed(0), fixed(0)}},
    {VelocityMeter,     {fixed(1), fixed(1)}},
};
} // namespace Remote

// Where the blocks of old settings begin.
struct SystemPlaces {
    // Counted from the beginning of the record. The device number has no field of its own, since
    // it follows bulkReceive directly.
    std::uint16_t bulkReceive, masterEq, masterEffect, sequencer, remote;
};
constexpr std::size_t systemBlock = 96; // in all of them
// Indexed by the value of OlderSystem, so the rows have to keep its order. In each row remote is
// the largest place, and the check of the size in convertSystem() depends on that.
constexpr SystemPlaces systemPlaces[] = {
    {1222, 204, 224, 1241, 1555}, // Calvenne
    { 243, 156, 176,  262,  544}, // Lorvan Tovren
    { 291, 204, 224,  310,  592}, // Drayk
};
// clang-format on

enum Column : std::uint8_t { Old, Brevandi };

// Expects a record that reaches beyond places.remote, as the spans are cut without further checks.
void fillOldSystem(CMA::SystemParameterModel& model, OlderRecord record, const SystemPlaces& places) {
    const auto system = record.subspan(systemBlock);
    fill(model.system.param8, System::places, Old, system);
    // This and the next are the two that the table marks with none; they are taken from the whole
    // record, not from the system block.
    model.system.param8.write(CMA::SystemParam8::BulkReceiveSwitch, record[places.bulkReceive]);
    model.system.param8.write(CMA::SystemParam8::DeviceNumber, record[places.bulkReceive + 1u]);
    // The first value becomes the upper byte and the second the lower one: 4 and 0 give 1024.
    const auto tune = nibbles(2).in(system) << 8 | nibbles(4).in(system);
    model.system.param16.write(CMA::SystemParam16::MasterTune, static_cast<std::uint16_t>(tune));
    // All the old kinds share one form of effects; only the places of the blocks differ.
    fillMasterEq(model.masterEq, record.subspan(places.masterEq), EffectForm::Calvenne);
    fillSystemEffect(model.masterEffect, record.subspan(places.masterEffect), EffectForm::Calvenne);
    fill(model.sequencer.param8, Sequencer::places, Old, record.subspan(places.sequencer));
    fill(model.remote.param8, Remote::places, Old, record.subspan(places.remote));
}

constexpr std::uint16_t audioInputSum = 2, tuningSum = 8;

// Views of the images in the order in which they follow one another. They own nothing and are
// valid as long as the record is.
struct BrevandiSystem {
    OlderRecord system, insertions;
    std::array<OlderRecord, audioInputSum> audioInputs;
    OlderRecord masterEffects;
    std::array<OlderRecord, tuningSum> tunings;
    OlderRecord sequencer;
};

std::uint32_t readBrevandiSystem(OlderRecord record, BrevandiSystem& old) {
    BSTD::ByteReader reader(std::as_bytes(record));
    auto result = takeImages(
        reader,
        {{&old.system, 348}, {&old.insertions, 92}, {&old.audioInputs[0], 8}, {&old.audioInputs[1], 8}});
    if (result != ContRes_Success) return result;
    // This image may have either of two lengths, so its size is read by hand and its content is
    // passed over. When the size itself can't be read, the test lets it through and the check
    // behind skip() reports the error.
    const auto unused = reader.u32();
    if (reader.ok() && unused != 144 && unused != 168) return ContRes_BadFileFormat;
    reader.skip(unused);
    if (!reader.ok()) return ContRes_SeekError;
    result = takeImages(reader, {{&old.masterEffects, 68}});
    // After a failure the remaining rounds do nothing, so the first error is the one returned.
    for (auto& tuning : old.tunings)
        if (result == ContRes_Success) result = takeImages(reader, {{&tuning, 36}});
    return result == ContRes_Success ? takeImages(reader, {{&old.sequencer, 36}}) : result;
}

void fillBrevandiSystem(CMA::SystemParameterModel& model, const BrevandiSystem& old) {
    constexpr std::size_t path = 32, pathLength = 256;
    const auto text = old.system.subspan(path, pathLength);
    // The path ends at the first zero. Without one it takes all 256 bytes, and the search doesn't
    // run on into the parameters behind them.
    const std::string autoloadPath(text.begin(), std::ranges::find(text, 0));
    model.system.autoloadPath.setString(autoloadPath.c_str(), false);
    fill(model.system.param8, System::places, Brevandi, old.system);
    // The connection type is the first byte of the insertion image, and the effects start at byte
    // 4. It is the row that the table leaves to this function.
    model.system.param8.write(CMA::SystemParam8::AnalogInsertionConnectType, old.insertions[0]);
    model.system.param16.write(CMA::SystemParam16::MasterTune, word(344).in(old.system));
    for (std::uint16_t i = 0; i < audioInputSum; ++i)
        fillBrevandiAudioInput(model.audioInputParts.getElement(i)->param8, old.audioInputs[i]);
    fillInsertions(model.adInsertion.blocks, old.insertions.subspan(4), EffectForm::Brevandi);
    fillMasterEq(model.masterEq, old.masterEffects, EffectForm::Brevandi);
    // The equalizer and the effect share one image, in which the effect begins at byte 20.
    fillSystemEffect(model.masterEffect, old.masterEffects.subspan(20), EffectForm::Brevandi);
    for (std::uint16_t i = 0; i < tuningSum; ++i) {
        auto& tuning = *model.microTunings.getElement(i);
        tuning.name.setString(nameIn(old.tunings[i]).c_str(), false);
        // The values of the keys start at byte 24, behind the name. In an image of 36 bytes that
        // leaves room for 12 keys.
        for (std::uint16_t key = 0; key < tuning.param8.getElementSum(); ++key)
            tuning.param8.write(key, old.tunings[i][24u + key]);
    }
    fill(model.sequencer.param8, Sequencer::places, Brevandi, old.sequencer);
    fill(model.remote.param8, Remote::places, Brevandi, old.system);
}

} // namespace

// Fills the system model that the caller lends and writes the content from there. Either form is
// checked before the model is initialized, so a record that is rejected changes neither the model
// nor the content.
std::uint32_t convertSystem(OlderSystem kind, OlderRecord record, Data& content,
                            CMA::TemporaryCoreModel& models) {
    auto& model = *models.getSystemModel();
    if (kind == OlderSystem::Brevandi) {
        BrevandiSystem old;
        if (const auto result = readBrevandiSystem(record, old); result != ContRes_Success) return result;
        model.initialize(true);
        fillBrevandiSystem(model, old);
    } else {
        // Only the old kinds have a row here, so the image form has to be dealt with before this
        // index is used.
        const auto& places = systemPlaces[static_cast<std::size_t>(kind)];
        // As the remote block lies behind all others, this one test covers the places of the rest.
        // With remote at 592, the record needs at least 593 bytes.
        if (record.size() <= places.remote) return ContRes_BadFileFormat; // the last block, a byte long
        model.initialize(true);
        fillOldSystem(model, record, places);
    }
    return CMA::Content::writeSystem(models, content) == CMA::JOB::Result_Success ? ContRes_Success
                                                                                  : ContRes_WriteError;
}

} // namespace ContSrv
