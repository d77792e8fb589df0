/*
 * Moves whole programs three ways: from a model set into the store, from a set into the live
 * models, and from the store into a set. The moves go through a serialised buffer, which a
 * Content::write function fills from the models and a Content::read or restore function unpacks.
 * Storing sets the content's name after the write has succeeded, and editing sets the edited flag
 * after the program is loaded. Reading a multi, master or remote number that holds nothing
 * initialises the set and still returns Result_Success, so the result doesn't tell the two cases
 * apart.
 */
#include "cma/jobs/transfers.h"

#include "cma/jobs/masters.h"
#include "cma/jobs/multis.h"
#include "cma/jobs/storedcontent.h"
#include "cma/jobtools/contentdata.h"
#include "cma/jobtools/contentrecords.h"
#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/temporarycoremodel.h"

namespace CMA {

namespace {

using ContSrv::Data;
using namespace JOB;

} // namespace

std::uint32_t storeVoice(JobTools& tools, CoreModel& from, std::uint16_t part, std::uint32_t number) {
    auto* voice = Content::voiceOf(from, part);
    // A part without a voice ends here, before the store is touched. The pointer also supplies the
    // name below.
    if (!voice) return Result_UnknownError;
    const auto result = writeContent(tools, ContSrv::ContType_Voice, number,
                                     [&](Data& data) { (void)Content::writeVoice(from, data, part); });
    if (result == Result_Success) tools.setVoiceContentName(number, *voice);
    return result;
}

std::uint32_t storeMulti(JobTools& tools, CoreModel& from, ContSrv::_ContType type, std::uint32_t number,
                         std::uint32_t partSum) {
    const auto result = writeContent(tools, type, number,
                                     [&](Data& data) { (void)Content::writeMulti(from, data, partSum); });
    // The name follows the content, so a failed write leaves the old name with the old program.
    if (result == Result_Success) tools.setMultiContentName(type, number, *from.getMultiModel());
    return result;
}

std::uint32_t storeMaster(JobTools& tools, CoreModel& from, std::uint32_t number) {
    const auto result = writeContent(tools, ContSrv::ContType_Master, number,
                                     [&](Data& data) { (void)Content::writeMaster(from, data); });
    if (result == Result_Success) tools.setMasterContentName(number, *from.getMasterModel());
    return result;
}

std::uint32_t storeRemote(JobTools& tools, CoreModel& from, std::uint32_t number) {
    const auto result = writeContent(tools, ContSrv::ContType_Remote, number,
                                     [&](Data& data) { (void)Content::writeRemote(from, data); });
    if (result == Result_Success) tools.setRemoteContentName(number, *from.getRemoteModel());
    return result;
}

std::uint32_t editVoice(JobTools& tools, TemporaryCoreModel& from, std::uint16_t part) {
    // Parts from MetronomePart on are refused before anything is serialised or loaded.
    if (part >= VoiceParameterModel::MetronomePart) return Result_ArgumentError;
    Data data;
    // The set is serialised completely before the live voice is replaced, so a failure here leaves
    // the live models as they were.
    const auto result = Content::writeVoice(from, data, part);
    if (result != Result_Success) return result;
    {
        // This status covers just the restore and ends with the block, before the edited flag is
        // set. Outside voice mode the load runs as part of reflecting a multi.
        const ActionStatusScope loading(tools.getActionStateTool(),
                                        tools.isStateVoice() ? 0 : ActionStatus_ReflectMulti);
        restoreVoice(tools, part, data);
    }
    tools.setVoiceEdited(part, true);
    return Result_Success;
}

std::uint32_t editMulti(JobTools& tools, TemporaryCoreModel& from, std::uint32_t partSum) {
    EditedMulti edited;
    const auto result = Content::writeMulti(from, edited.program, partSum);
    if (result != Result_Success) return result;
    restoreMulti(tools, edited);
    tools.setMultiEdited(true);
    return Result_Success;
}

std::uint32_t editMaster(JobTools& tools, TemporaryCoreModel& from) {
    Data data;
    const auto result = Content::writeMaster(from, data);
    if (result != Result_Success) return result;
    // Restoring the master replaces the mode, so the old one has to be read first. The resend
    // afterwards needs it.
    const auto previousMode = modeOfMaster(tools);
    restoreMaster(tools, data);
    resendProgramOfMaster(tools, previousMode);
    tools.setMasterEdited(true);
    return Result_Success;
}

std::uint32_t editRemote(JobTools& tools, TemporaryCoreModel& from) {
    Data data;
    const auto result = Content::writeRemote(from, data);
    if (result != Result_Success) return result;
    // A remote is unpacked straight into the live core model, with no restore function in between.
    Content::readRemote(*tools.getCoreModel(), data);
    tools.setRemoteEdited(true);
    return Result_Success;
}

std::uint32_t readVoice(JobTools& tools, std::uint32_t number, TemporaryCoreModel& into) {
    auto data = readStoredVoice(tools, number);
    // The voice goes to part 0 of the set, whatever part it is meant for later.
    return Content::readVoice(into, data, 0);
}

std::uint32_t readMulti(JobTools& tools, ContSrv::_ContType type, std::uint32_t number,
                        TemporaryCoreModel& into, std::uint32_t* partSum) {
    Data data;
    std::uint32_t count;
    // Callers that don't need the count pass null. Pointing at a local lets both paths below write
    // it unconditionally.
    if (!partSum) partSum = &count;
    if (readContent(tools, type, number, data)) return Content::readMulti(into, data, *partSum);
    // Nothing is stored under this number: the set gets an initial multi that depends on the
    // current state, and an initial arpeggio with it.
    into.initializeMulti(tools.currentState());
    into.initializeArpeggio();
    // No content supplies the count here. A performance gets the fixed PerformancePartSum, other
    // types the part count of the model just initialised.
    const bool isPerformance = type == ContSrv::ContType_Performance;
    *partSum = isPerformance ? MultiParameterModel::PerformancePartSum : into.getMultiModel()->getPartSum();
    return Result_Success;
}

std::uint32_t readMaster(JobTools& tools, std::uint32_t number, TemporaryCoreModel& into) {
    Data data;
    if (readContent(tools, ContSrv::ContType_Master, number, data)) return Content::readMaster(into, data);
    into.getMasterModel()->initialize(false);
    return Result_Success;
}

std::uint32_t readRemote(JobTools& tools, std::uint32_t number, TemporaryCoreModel& into) {
    Data data;
    if (readContent(tools, ContSrv::ContType_Remote, number, data)) return Content::readRemote(into, data);
    into.getRemoteModel()->initialize(false);
    return Result_Success;
}

} // namespace CMA
