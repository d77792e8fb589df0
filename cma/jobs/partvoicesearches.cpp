/*
 * Lets the user try voices on a part of a multi or performance and go back afterwards. For a
 * multi, saveVoiceSelect keeps the part's selection, its arpeggio and the edit state, execEvent
 * selects and loads a tried voice, and restoreVoiceSelect writes the kept values back. For a
 * performance, beginComparison chooses between this search and the performance creator, and
 * m_isCreating remembers the choice until endComparison.
 */
#include "cma/jobs/partvoicesearches.h"

#include "cma/assistant/groupidmanagementtool.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

#include <utility>

namespace CMA {

namespace {

constexpr std::uint16_t PartSum = AdditionalParameterModel::PartSum;

} // namespace

std::uint32_t MultiTryComparisonOfVoiceCtgrySrch::execEvent(EvtSrv::MemoryHolder* arg,
                                                            EvtSrv::MemoryHolder*) {
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto voice = readSelection(*arg);
    const auto part = arg->read<std::uint16_t>();
    // The part indexes the models below, so it is checked before anything is written.
    if (part >= PartSum) return JOB::Result_ArgumentError;
    // Off just while the selection is written. It has to be on again on every way out, or later
    // changes of the part would stay without program changes.
    m_tools->enableProgramChangeFromParamUpdate(part, false);
    select(part, voice);
    m_tools->setEditFlagToMulti();
    m_tools->enableProgramChangeFromParamUpdate(part, true);
    return reflectVoiceContents(JobTools::getVoiceContentNumber(voice.msb, voice.lsb, voice.program), part,
                                true);
}

// The instrument gets all of it, as it takes the bank only with a program.
void MultiTryComparisonOfVoiceCtgrySrch::select(std::uint16_t part, const ProgramSelection& voice) {
    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Answer);
    auto& selection = getMltModel()->parts.getElement(part)->voice;
    selection.write(ProgramSelector::Msb, voice.msb, true);
    selection.write(ProgramSelector::Lsb, voice.lsb, true);
    selection.write(ProgramSelector::ProgramNumber, voice.program, true);
}

// Has to run before the first try, which overwrites the selection that is read here.
void MultiTryComparisonOfVoiceCtgrySrch::saveVoiceSelect(std::uint16_t part) {
    getCurrentVoiceContentNumber(part, m_savedSelect.msb, m_savedSelect.lsb, m_savedSelect.program);
    m_savedEditState = getAddModel()->common.param8.value(ADD::CommonParam8::ModeEditCompare);
    m_savedArpeggio = {};
    m_tools->serializeDataFromArpeggioPartNode(&m_savedArpeggio, part);
}

void MultiTryComparisonOfVoiceCtgrySrch::restoreVoiceSelect(std::uint16_t part, bool keepProgramChange) {
    m_tools->enableProgramChangeFromParamUpdate(part, keepProgramChange);
    select(part, m_savedSelect);
    // Where the selection was written without program changes, this message goes out for the part
    // instead, in the multi state only.
    if (!keepProgramChange && isStateMulti())
        m_tools->sendSysExGeneralOperateCopyMixVoice(static_cast<std::uint8_t>(part));
    m_tools->enableProgramChangeFromParamUpdate(part, true);

    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Answer);
    // saveVoiceSelect left the data at its end, so reading has to start over.
    m_savedArpeggio.rewind();
    m_tools->deserializeDataToOptionalNode(&m_savedArpeggio, getArpModel()->parts.getElement(part), false);
    // Written last, so that the saved state is what stays, whatever the writes above did to it.
    getAddModel()->common.param8.write(ADD::CommonParam8::ModeEditCompare, m_savedEditState);
}

std::uint32_t PerfTryComparisonOfVoiceCtgrySrch::execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder*) {
    if (!isStatePerformance()) return JOB::Result_CurrentStateError;
    if (!arg) return JOB::Result_NoneArgumentBufferError;
    const auto voice = readSelection(*arg);
    // Both are read in either case, but the plain search doesn't use them.
    const auto splitPoint = arg->read<std::uint8_t>();
    const auto splitSide = arg->read<std::uint8_t>();
    if (m_isCreating) return m_creator.reflectVoice(voice, splitPoint, splitSide);

    const GroupIdScope scope(m_tools->getGroupIdTool(), GroupId_Silent);
    // A refused selection ends the try before any voice is loaded. Otherwise the number is read
    // back from the part, so that the voice loaded is the one the part now selects.
    const auto result = setCurrentVoiceContentNumber(m_part, voice.msb, voice.lsb, voice.program, false);
    if (result != JOB::Result_Success) return result;
    return reflectVoiceContents(getCurrentVoiceContentNumber(m_part), m_part, true);
}

std::uint32_t PerfTryComparisonOfVoiceCtgrySrch::beginComparison(EvtSrv::MemoryHolder& arg) {
    if (!isStatePerformance()) return JOB::Result_CurrentStateError;
    const bool keepEdited = arg.read<std::uint8_t>() != 0;
    const auto part = arg.read<std::uint16_t>();
    const auto kind = arg.read<std::uint8_t>();
    const auto origin = arg.read<std::uint8_t>();
    const auto targetPart = arg.read<std::uint8_t>();
    if (part >= PartSum || targetPart >= PartSum || kind > PerformanceCreator::Kind_Drum)
        return JOB::Result_ArgumentError;
    m_part = static_cast<std::uint8_t>(part);
    // Kind 2, a split, goes to the creator, for example. Kind 0 is a search on the user's own
    // part, which leaves origin and target unused, though the target still has to be a valid part.
    m_isCreating = kind != PerformanceCreator::Kind_None;
    if (m_isCreating)
        m_creator.begin(static_cast<PerformanceCreator::Kind>(kind), origin, m_part, targetPart, keepEdited);
    else
        beginSearch(part, keepEdited);
    return JOB::Result_Success;
}

std::uint32_t PerfTryComparisonOfVoiceCtgrySrch::endComparison(EvtSrv::MemoryHolder& arg) {
    // Comes before the state check, so that the link between the split sides ends even when the
    // rest is refused. It also has to end before the old program returns, as the user's part would
    // otherwise follow the values restored to the target.
    m_creator.stopSplit();
    if (!isStatePerformance()) return JOB::Result_CurrentStateError;
    const bool goBack = arg.read<std::uint8_t>() != 0;
    const bool withEdited = arg.read<std::uint8_t>() != 0;
    // Reading the flag also clears it, so the creator is ended once for each beginning.
    if (std::exchange(m_isCreating, false)) return m_creator.end(goBack, withEdited);
    endSearch(m_part, goBack, withEdited);
    return JOB::Result_Success;
}

} // namespace CMA
