#include "bulk-dump-assistant/bda/bulkexecutermaster.h"
#include "cma/models/masterparametermodel.h"

namespace BDA {

namespace {

using List8 = CMA::ModelParams<std::uint8_t>;

constexpr const char* wrongLength = "error : invalid length. (%s): correct = [%02x], data = [%02x]\n";

// clang-format off
constexpr TextLeaf name   = [](const BlockModels& m) -> ModelSrv::ModelPart& { return m.master->common.name; };
constexpr Params8  common = [](const BlockModels& m) -> List8& { return m.master->common.param8; };
constexpr Params8  zone   = [](const BlockModels& m) -> List8& { return m.master->zone.getElement(m.index)->param8; };

constexpr BlockField commonFields[] = {
    { 0, text(20),   name},        // master name
    {25, Byte,       common,   0}, // Mode Change
    {26, Byte,       common,   1}, // Bank MSB for Voice/Perf Mode
    {27, Byte,       common,   2}, // Bank LSB for Voice/Perf Mode
    {28, Byte,       common,   3}, // Program Number
    {29, Byte,       common,   4}, // Zone on/off
    {30, LowNibble,  common,   5}, // Knob Function Select
    {30, HighNibble, common,   6}, // Slider Function Select
    {31, Byte,       common,   7}, // Knob/Slider Zone on/off
};

constexpr BlockField zoneFields[] = {
    { 0, LowNibble, zone,   0}, // Transmit Channel
    { 0, bit(4),    zone,   1}, // MIDI Switch
    { 0, bit(5),    zone,   2}, // TG Switch
    { 1, Byte,      zone,   3}, // Transpose (Octave)
    { 2, Byte,      zone,   4}, // Transpose (Semitone)
    { 3, Byte,      zone,   5}, // Note Limit Low
    { 4, Byte,      zone,   6}, // Note Limit High
    { 6, Byte,      zone,   7}, // MIDI Volume
    { 7, Byte,      zone,   8}, // MIDI Pan
    { 8, Byte,      zone,   9}, // MIDI Bank MSB
    { 9, Byte,      zone,  10}, // MIDI Bank LSB
    {10, Byte,      zone,  11}, // MIDI Program Number
    {11, bit(0),    zone,  12}, // Transmit Bank Select for TG
    {11, bit(1),    zone,  13}, // Transmit Program Change for TG
    {11, bit(2),    zone,  16}, // Transmit RB
    {11, bit(3),    zone,  14}, // Transmit Bank Select for MIDI
    {11, bit(4),    zone,  15}, // Transmit Program Change for MIDI
    {12, bit(0),    zone,  17}, // Transmit Volume/Expression
    {12, bit(1),    zone,  18}, // Transmit Pan
    {12, bit(2),    zone,  19}, // Transmit Sustain
    {12, bit(3),    zone,  20}, // Transmit Assignable Switch 1
    {12, bit(4),    zone,  21}, // Transmit Assignable Switch 2
    {12, bit(5),    zone,  22}, // Transmit AT
    {12, bit(6),    zone,  23}, // Transmit PB
    {13, bit(0),    zone,  24}, // Transmit FC2
    {13, bit(1),    zone,  25}, // Transmit FS
    {13, bit(2),    zone,  26}, // Transmit FC1
    {13, bit(4),    zone,  28}, // Transmit MW
    {13, bit(5),    zone,  29}, // Transmit Assignable Slider
    {13, bit(6),    zone,  30}, // Transmit Assignable Knob
    {14, Byte,      zone,  31}, // Control Slider Control Number
    {15, Byte,      zone,  32}, // Control knob Control Number
};
// clang-format on

} // namespace

constexpr BlockLayout masterCommon{"Master Common", BlockModel_Master, 32, commonFields, wrongLength};
constexpr BlockLayout masterZone{"Master Zone", BlockModel_Master, 16, zoneFields, wrongLength};
static_assert(areSound({masterCommon, masterZone}));

} // namespace BDA
