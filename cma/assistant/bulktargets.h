#pragma once

#include "cma/models/voiceparametermodel.h"
#include "syssrv/stmcsrv/states.h"

#include <algorithm>
#include <cstdint>
#include <iterator>

// A bulk dump is a header block, the blocks of one program and a footer block. Header and footer name the
// program, the dump's target, in two bytes: its kind or bank, and its number.
namespace CMA {

enum class BulkProgram : std::uint8_t {
    PresetVoice,
    StoredVoice,
    StoredPerformance,
    StoredRemote,
    StoredMaster,
    EditedVoice, // from here on, what is being edited
    PartVoice,
    EditedPerformance,
    EditedMulti,
    EditedRemote,
    EditedMaster,
};

// When a program can be received. Most can be at any time.
struct BulkConditions {
    std::uint32_t state = StmcSrv::StateTyp_Void;
    int voiceType = -1; // of the voice that is being edited
    bool notComparing = false;
};

struct BulkTarget {
    std::uint8_t firstMid;
    std::uint8_t lastMid;
    std::uint8_t lastLow;
    BulkProgram program;
    std::uint8_t bank = 0; // index of the first one in the table of banks
    BulkConditions conditions = {};

    constexpr std::uint8_t bankOf(std::uint8_t mid) const {
        return static_cast<std::uint8_t>(bank + mid - firstMid);
    }
    constexpr bool isEdited() const { return program >= BulkProgram::EditedVoice; }
};

inline constexpr std::uint8_t Target_NormalVoice = 0x0F;
inline constexpr std::uint8_t Target_DrumVoice = 0x2F;
inline constexpr std::uint8_t Target_PartVoice = 0x30;
inline constexpr std::uint8_t Target_MixingVoice = 0x31;
inline constexpr std::uint8_t Target_Performance = 0x4F;
inline constexpr std::uint8_t Target_Multi = 0x5F;
inline constexpr std::uint8_t Target_Master = 0x7F;

namespace BulkMode {
inline constexpr BulkConditions normalVoice{StmcSrv::StateTyp_GeneralVoice, VoiceParameterModel::NormalVoice,
                                            true};
inline constexpr BulkConditions drumVoice{StmcSrv::StateTyp_GeneralVoice, VoiceParameterModel::DrumVoice,
                                          true};
inline constexpr BulkConditions performance{StmcSrv::StateTyp_GeneralPerformance, -1, true};
inline constexpr BulkConditions multi{StmcSrv::StateTyp_GeneralMulti, -1, true};
inline constexpr BulkConditions multiComparing{StmcSrv::StateTyp_GeneralMulti};
inline constexpr BulkConditions master{StmcSrv::StateTyp_MasterOn};
} // namespace BulkMode

// clang-format off
inline constexpr BulkTarget bulkTargets[] = {
    {0x00,               0x07,               0x7F, BulkProgram::PresetVoice,       0},
    {0x09,               0x09,               0x7F, BulkProgram::PresetVoice,       14},
    {0x0A,               0x0D,               0x7F, BulkProgram::StoredVoice,       8},
    {Target_NormalVoice, Target_NormalVoice, 0x00, BulkProgram::EditedVoice,       0, BulkMode::normalVoice},
    {0x20,               0x20,               0x3F, BulkProgram::PresetVoice,       12},
    {0x21,               0x21,               0x00, BulkProgram::PresetVoice,       15},
    {0x28,               0x28,               0x1F, BulkProgram::StoredVoice,       13},
    {Target_DrumVoice,   Target_DrumVoice,   0x00, BulkProgram::EditedVoice,       0, BulkMode::drumVoice},
    {Target_PartVoice,   Target_PartVoice,   0x0F, BulkProgram::PartVoice,         0, BulkMode::multi},
    {Target_MixingVoice, Target_MixingVoice, 0x0F, BulkProgram::StoredVoice,       16, BulkMode::multiComparing},
    {0x40,               0x43,               0x7F, BulkProgram::StoredPerformance, 0},
    {Target_Performance, Target_Performance, 0x00, BulkProgram::EditedPerformance, 0, BulkMode::performance},
    {Target_Multi,       Target_Multi,       0x00, BulkProgram::EditedMulti,       0, BulkMode::multi},
    {0x60,               0x60,               0x31, BulkProgram::StoredRemote},
    {0x6F,               0x6F,               0x00, BulkProgram::EditedRemote},
    {0x70,               0x70,               0x7F, BulkProgram::StoredMaster},
    {Target_Master,      Target_Master,      0x00, BulkProgram::EditedMaster,      0, BulkMode::master},
};
// clang-format on

constexpr const BulkTarget* findBulkTarget(std::uint8_t mid) {
    const auto* target = std::ranges::find_if(
        bulkTargets, [&](const BulkTarget& each) { return mid >= each.firstMid && mid <= each.lastMid; });
    return target == std::end(bulkTargets) ? nullptr : target;
}

} // namespace CMA
