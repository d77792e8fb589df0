/*
 * Loads, restores and initializes the live master, then makes it call up its mode or program.
 * Loading and initializing follow the same path: note the mode in force, change the master while
 * system correction is off, and write one element back at the end. Which element that is depends
 * on the earlier mode, so the mode has to be read before any value changes. Program changes are
 * off while restoreMaster reads data and while initializeMaster resets the common block; the
 * closing write comes after that.
 */
#include "cma/jobs/masters.h"

#include "cma/jobs/storedcontent.h"
#include "cma/jobs/switchedoff.h"
#include "cma/jobtools/contentdata.h"
#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/groupidmanagementtool.h"
#include "cma/tables/elements.h"

#include <utility>

namespace CMA {

namespace {

// As masters name the modes.
enum MasterMode : std::uint8_t { Mode_Voice, Mode_Performance, Mode_Multi = 3, Mode_None = 0xFF };

// The first state that holds wins. With none, the result 0xFF differs from the three real modes,
// so a master that names one of them gets a full mode change.
std::uint8_t modeOfState(JobTools& tools) {
    if (tools.isStateVoice()) return Mode_Voice;
    if (tools.isStatePerformance()) return Mode_Performance;
    return tools.isStateMulti() ? Mode_Multi : Mode_None;
}

// The system's values aren't corrected meanwhile.
class MasterScope {
public:
    explicit MasterScope(JobTools& tools)
        : m_loading(tools.getActionStateTool(), ActionStatus_ReflectMaster),
          m_correct(*tools.getCoreModel(), &CoreModel::enableSystemCorrect) {}

private:
    ActionStatusScope m_loading;
    SwitchedOff m_correct;
};

// Expects freshly initialized zones: the split and layer cases don't write zone 0's switches, nor
// the limits they don't mention.
void layOutZones(MasterParameterModel& master, const InitMaster& selection) {
    using namespace MasterZoneParam8;
    const auto zone = [&](std::uint16_t i) -> ModelParams<std::uint8_t>& {
        return master.zone.getElement(i)->param8;
    };
    const auto play = [&](std::uint16_t i, std::uint8_t channel) {
        zone(i).write(TransmitChannel, channel);
        zone(i).write(MidiSwitch, 1);
        zone(i).write(TgSwitch, 1);
    };
    master.common.param8.write(MasterCommonParam8::ZoneOnOff, 1);
    if (selection.layout == InitMaster::Layout_FourZones) {
        // Each zone ends one note below the start of the next: 0-35, 36-59, 60-83 and 84-127. The
        // 128 starts no zone and only yields the last upper limit.
        constexpr std::uint8_t lowestNotes[] = {0, 36, 60, 84, 128};
        for (std::uint8_t i = 0; i < 4; ++i) {
            play(i, i);
            zone(i).write(NoteLimitLow, lowestNotes[i]);
            zone(i).write(NoteLimitHigh, lowestNotes[i + 1] - 1);
        }
    } else if (selection.layout == InitMaster::Layout_Split) {
        // With a split point of 60, channel B gets the notes up to 59 and channel A those from 60.
        // For 0 the limit stays 0, as 0 - 1 doesn't fit a byte.
        const auto split = selection.splitPoint;
        zone(0).write(TransmitChannel, selection.channelB);
        zone(0).write(NoteLimitHigh, split == 0 ? 0 : split - 1);
        play(1, selection.channelA);
        zone(1).write(NoteLimitLow, split);
    } else {
        zone(0).write(TransmitChannel, selection.channelA);
        play(1, selection.channelB);
    }
}

} // namespace

std::uint8_t modeOfMaster(JobTools& tools) {
    return tools.getMasterModel()->common.param8.value(MasterCommonParam8::ModeChange);
}

// Writes back the value the element already has, hence writeAnyway. If the mode was 0 and the
// master says 1, ModeChange is written; if it says 0 again, ProgramNumber is.
void resendProgramOfMaster(JobTools& tools, std::uint8_t previousMode) {
    const auto element = modeOfMaster(tools) == previousMode ? MasterCommonParam8::ProgramNumber
                                                             : MasterCommonParam8::ModeChange;
    auto& common = tools.getMasterModel()->common.param8;
    common.writeAnyway(element, common.value(element));
}

bool restoreMaster(JobTools& tools, ContSrv::Data& data) {
    const SwitchedOff silent(*tools.getCoreModel(), &CoreModel::enableMasterProgramChange);
    const auto result = Content::readMaster(*tools.getCoreModel(), data);
    // Has to happen while `silent` still lives.
    tools.getMasterModel()->flush(0);
    return result == JOB::Result_Success;
}

std::uint32_t initializeMaster(JobTools& tools, const InitMaster& selection) {
    const GroupIdScope scope(tools.getGroupIdTool(), GroupId_Mirror);
    const MasterScope loading(tools);
    const auto previousMode = modeOfMaster(tools);
    auto& master = *tools.getMasterModel();
    if (selection.all || selection.common) {
        // Lives only for this block, so it is gone before the program is resent below.
        const SwitchedOff silent(*tools.getCoreModel(), &CoreModel::enableMasterProgramChange);
        master.common.initialize(true);
    }
    if (selection.all || selection.zones)
        for (std::uint16_t i = 0; i < master.getZoneSum(); ++i) master.zone.getElement(i)->initialize(true);
    if (selection.zones && !selection.all) layOutZones(master, selection);
    if (selection.all || selection.common) resendProgramOfMaster(tools, previousMode);
    return JOB::Result_Success;
}

std::uint32_t MasterLoader::load(std::uint8_t number) {
    auto result = JOB::Result_Success;
    {
        const MasterScope loading(m_tools);
        // Read before the content replaces the master. The exchange clears the flag, so later
        // loads compare with the master before them.
        const auto previousMode =
            std::exchange(m_isFirst, false) ? modeOfState(m_tools) : modeOfMaster(m_tools);
        ContSrv::Data content;
        if (!readContent(m_tools, ContSrv::ContType_Master, number, content) ||
            !restoreMaster(m_tools, content)) {
            result = JOB::Result_OpenContentsError;
            // The error is still returned, but the initial master goes through the same steps as a
            // loaded one.
            m_tools.getMasterModel()->initialize(true);
        }
        resendProgramOfMaster(m_tools, previousMode);
        m_tools.setMasterEdited(false);
    }
    m_tools.sendSysExGeneralOperateChangeMaster();
    return result;
}

} // namespace CMA
