/*
 * Recalls, stores, initialises and locks the master, whose common data hold a mode and a program
 * and whose zones split or layer the keyboard. Recalling and initialising follow one pattern: note
 * the previous mode, change the model while program changes from its updates are disabled, then
 * have `resendProgram` send the mode or the program once. Storing writes the edited model out and
 * then updates the selection. Locking merely turns updates of the models off or on.
 */
#include "cma/jobs/masterjobs.h"

#include "cma/assistant/groupidmanagementtool.h"
#include "cma/jobs/storedcontent.h"
#include "cma/jobs/switchscope.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

// As masters name the modes.
enum MasterMode : std::uint8_t { Mode_Voice, Mode_Performance, Mode_Multi = 3, Mode_None = 0xFF };

} // namespace

std::uint8_t MasterJobBase::modeOfMaster() const {
    return getMstModel()->common.param8.value(MasterCommonParam8::ModeChange);
}

// Writes a value back unchanged, just to have it sent. Going from multi (3) to multi, the program
// number is enough; from voice (0) to multi, the mode is written instead. `previousMode` must be
// taken before the model changes.
void MasterJobBase::resendProgram(std::uint8_t previousMode) {
    const auto element =
        modeOfMaster() == previousMode ? MasterCommonParam8::ProgramNumber : MasterCommonParam8::ModeChange;
    auto& common = getMstModel()->common.param8;
    common.write(element, common.value(element), true);
}

std::uint32_t MasterReflect::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!isStateMaster()) return JOB::Result_CurrentStateError;
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    return reflectMaster(arg->read<std::uint8_t>());
}

// If the content can't be read or recalled, an initial master takes its place. The program, the
// cleared edit flag and the message follow all the same, and the error is returned at the end.
std::uint32_t MasterReflect::reflectMaster(std::uint8_t number) {
    auto result = JOB::Result_Success;
    {
        const SwitchScope reflecting(*m_tools, &JobTools::changeStatusReflectMasterExecut, true);
        // Before the first recall, the mode is taken from the current state instead of the model.
        // In none of the three modes, 0xFF equals no mode of a master, so the mode is sent. This
        // has to precede the recall, which overwrites the model.
        const auto previousMode = m_isFirstReflect ? modeOfState() : modeOfMaster();
        m_isFirstReflect = false;
        ContSrv::Data content;
        if (!readContent(*m_tools, ContSrv::ContType_Master, number, content) ||
            !recallMasterData(&content)) {
            result = JOB::Result_OpenContentsError;
            getMstModel()->initialize(true);
        }
        resendProgram(previousMode);
        m_tools->clearEditFlagToMaster();
    }
    m_tools->sendSysExGeneralOperateChangeMaster();
    return result;
}

std::uint8_t MasterReflect::modeOfState() const {
    if (isStateVoice()) return Mode_Voice;
    if (isStatePerformance()) return Mode_Performance;
    return isStateMulti() ? Mode_Multi : Mode_None;
}

bool MasterReflect::recallMasterData(ContSrv::Data* data) {
    // Keeps a partly recalled master from changing programs. The flush still belongs inside the
    // scope; `resendProgram` does the change afterwards.
    const SwitchScope scope(*m_tools, &JobTools::enableMasterProgramChangeFromParamUpdate, false);
    const auto result = m_tools->deserializeMasterDataToTemporaryModel(m_tools->getCoreModel(), data);
    getMstModel()->flush(0);
    return result == JOB::Result_Success;
}

std::uint32_t MasterReflect::getMasterData(std::uint32_t number, ContSrv::Data& out, bool makeInitial) {
    if (readContent(*m_tools, ContSrv::ContType_Master, number, out)) return JOB::Result_Success;
    if (!makeInitial) return JOB::Result_OpenContentsError;
    // The initial master is built in models of its own, which leaves the edited one untouched and
    // which are deleted on return.
    const std::unique_ptr<TemporaryCoreModel> models(m_tools->createTemporaryModel());
    m_tools->initTemporaryMasterModel(models.get());
    return m_tools->serializeMasterDataFromTemporaryModel(models.get(), &out);
}

std::uint32_t JobMasterStore::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!isStateMaster()) return JOB::Result_CurrentStateError;
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto number = arg->read<std::uint8_t>();
    const bool select = arg->read<std::uint8_t>() != 0;
    auto result = storeMasterContent(number);
    if (result == JOB::Result_Success) result = m_tools->setMasterContentName(number, nullptr);
    if (result != JOB::Result_Success) return result;
    auto& selection = getAddModel()->master.param8;
    m_tools->clearEditFlagToMaster();
    // The stored master becomes the current one in any case; the program number follows only if
    // the request asks for it.
    selection.write(ADD::MasterParam8::CurrentNumber, number, true);
    if (select) selection.write(ADD::MasterParam8::ProgramNumber, number, true);
    return result;
}

std::uint32_t JobMasterStore::storeMasterContent(std::uint32_t number) {
    return writeContent(*m_tools, ContSrv::ContType_Master, number, [this](ContSrv::Data& content) {
        // It is given the core model, so the master as edited is what gets stored.
        m_tools->serializeMasterDataFromTemporaryModel(m_tools->getCoreModel(), &content);
    });
}

std::uint32_t JobMasterInit::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    Selection selection{};
    // The order of both lists is the order of the bytes in the request: three flags, then layout,
    // channels A and B, and the split point.
    for (auto* flag : {&selection.all, &selection.common, &selection.zones})
        *flag = arg->read<std::uint8_t>() != 0;
    for (auto* value : {&selection.layout, &selection.channelA, &selection.channelB, &selection.splitPoint})
        *value = arg->read<std::uint8_t>();
    const auto result = initializeMaster(selection);
    m_tools->setEditFlagToMaster();
    return result;
}

std::uint32_t JobMasterInit::initializeMaster(const Selection& selection) {
    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Mirror);
    const SwitchScope reflecting(*m_tools, &JobTools::changeStatusReflectMasterExecut, true);
    // Read before the common data are initialised, which may reset the mode.
    const auto previousMode = modeOfMaster();
    auto& master = *getMstModel();
    if (selection.all || selection.common) {
        // Ends with this block, so that the program changes are enabled again when `resendProgram`
        // writes below.
        const SwitchScope silent(*m_tools, &JobTools::enableMasterProgramChangeFromParamUpdate, false);
        master.common.initialize(true);
    }
    if (selection.all || selection.zones)
        for (std::uint16_t i = 0; i < master.getZoneSum(); ++i) master.zone.getElement(i)->initialize(true);
    // With `all`, the zones keep their initial values and the layout is ignored.
    if (selection.zones && !selection.all) layOutZones(selection);
    if (selection.all || selection.common) resendProgram(previousMode);
    return JOB::Result_Success;
}

// Expects zones that have just been initialised, as it writes only what differs. In the layouts
// with two zones, for instance, zone 0 keeps its initial switches.
void JobMasterInit::layOutZones(const Selection& selection) {
    using namespace MasterZoneParam8;
    auto& master = *getMstModel();
    const auto zone = [&](std::uint16_t i) -> ModelParams<std::uint8_t>& {
        return master.zone.getElement(i)->param8;
    };
    const auto play = [&](std::uint16_t i, std::uint8_t channel) {
        zone(i).write(TransmitChannel, channel);
        zone(i).write(MidiSwitch, 1);
        zone(i).write(TgSwitch, 1);
    };
    master.common.param8.write(MasterCommonParam8::ZoneOnOff, 1);
    if (selection.layout == Layout_FourZones) {
        // Five bounds for four zones: zone 1 gets notes 36 to 59, and zone 3 gets 84 to 127, as
        // 128 is one past the highest MIDI note. Zone i transmits on channel i.
        constexpr std::uint8_t lowestNotes[] = {0, 36, 60, 84, 128};
        for (std::uint8_t i = 0; i < 4; ++i) {
            play(i, i);
            zone(i).write(NoteLimitLow, lowestNotes[i]);
            zone(i).write(NoteLimitHigh, lowestNotes[i + 1] - 1);
        }
    } else if (selection.layout == Layout_Split) {
        const auto split = selection.splitPoint;
        zone(0).write(TransmitChannel, selection.channelB);
        // A split at 60 gives zone 0 the notes up to 59 on channel B and zone 1 those from 60 on
        // channel A. At 0, subtracting would wrap to 255 in a byte, so the limit stays 0.
        zone(0).write(NoteLimitHigh, split == 0 ? 0 : split - 1);
        play(1, selection.channelA);
        zone(1).write(NoteLimitLow, split);
    } else {
        // Any other layout layers two zones: their note limits aren't written, so both keep the
        // initial range.
        zone(0).write(TransmitChannel, selection.channelA);
        play(1, selection.channelB);
    }
}

// Any byte but 0 locks. Both models stay locked until a request with 0 arrives, as nothing here
// releases them by itself.
std::uint32_t LockStateOfMasterModel::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const bool lock = arg->read<std::uint8_t>() != 0;
    getAddModel()->master.enableUpdate(!lock);
    getMstModel()->enableUpdate(!lock);
    return JOB::Result_Success;
}

} // namespace CMA
