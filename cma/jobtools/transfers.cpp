/*
 * Carries programs between temporary models, the stored contents and the live models, with
 * serialized Data as the form in between. Storing serializes a set into a content and names the
 * content only once the write has succeeded. Reflecting serializes a set and recalls the data into
 * the live models as if it were a program, then marks the result as edited. Loading fetches the
 * data of a content and deserializes it into a set.
 */
#include "cma/assistant/actionstatemanagementtool.h"
#include "cma/jobs/masterjobs.h"
#include "cma/jobs/multirecallbase.h"
#include "cma/jobs/remotejobs.h"
#include "cma/jobs/storedcontent.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

using ContSrv::Data;
using namespace JOB;

} // namespace

std::uint32_t JobTools::storeVoiceFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number,
                                                     std::uint16_t part) {
    // Looked up before the write, since the name and categories are needed afterwards and a
    // missing set or part must not touch the content.
    auto* voice = getTemporaryVoiceModel(set, part);
    if (!voice) return Result_UnknownError;
    const auto result = writeContent(*this, ContSrv::ContType_Voice, number, [&](Data& data) {
        serializeVoiceDataFromTemporaryModel(set, &data, part);
    });
    // A failed write leaves here, so the name list doesn't announce a voice that isn't there.
    if (result != Result_Success) return result;
    auto& common = voice->common;
    setVoiceContentName(number, part, common.name.getString().c_str(),
                        common.param8.value(VoiceCommonParam8::VoiceCategory1Main),
                        common.param8.value(VoiceCommonParam8::VoiceCategory1Sub), 0, 0);
    return Result_Success;
}

// Unlike for voices, the result of naming is the result of the whole store. Performances are named
// with their two categories; any other type is named as a template.
std::uint32_t JobTools::storeMultiFromTemporaryModel(CoreModel* set, ContSrv::_ContType type,
                                                     std::uint32_t number, std::uint32_t partSum) {
    if (!set) return Result_UnknownError;
    const auto result = writeContent(
        *this, type, number, [&](Data& data) { serializeMultiDataFromTemporaryModel(set, &data, partSum); });
    if (result != Result_Success) return result;
    auto& common = set->getMultiModel()->common;
    const auto name = common.name.getString();
    if (type != ContSrv::ContType_Performance) return setTemplateName(number, name.c_str());
    return setPerformanceContentName(number, name.c_str(),
                                     common.param8.value(MultiCommonParam8::PerformanceCategoryMain),
                                     common.param8.value(MultiCommonParam8::PerformanceCategorySub));
}

std::uint32_t JobTools::storeMasterFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number) {
    if (!set) return Result_UnknownError;
    const auto result = writeContent(*this, ContSrv::ContType_Master, number,
                                     [&](Data& data) { serializeMasterDataFromTemporaryModel(set, &data); });
    // The content is named only after a successful write, but the result of the write is returned
    // either way.
    if (result == Result_Success)
        setMasterContentName(number, set->getMasterModel()->common.name.getString().c_str());
    return result;
}

std::uint32_t JobTools::storeRemoteFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number) {
    if (!set) return Result_UnknownError;
    const auto result = writeContent(*this, ContSrv::ContType_Remote, number,
                                     [&](Data& data) { serializeRemoteDataFromTemporaryModel(set, &data); });
    auto& common = set->getRemoteModel()->common;
    if (result == Result_Success)
        setRemoteContentName(number, common.templateName.getString().c_str(),
                             common.vstiName.getString().c_str());
    return result;
}

std::uint32_t JobTools::reflectVoiceFromTemporaryModel(TemporaryCoreModel* set, std::uint16_t part) {
    // Only parts below the metronome's can receive a voice.
    if (part >= VoiceParameterModel::MetronomePart) return Result_ArgumentError;
    Data data;
    // Serializing comes first, so that a failure returns before the live models have been changed.
    const auto result = serializeVoiceDataFromTemporaryModel(set, &data, part);
    if (result != Result_Success) return result;
    {
        // The status tells the tools that values come from a recall. Outside of voice mode the
        // multi flag is added, because then the part's own values take precedence over those of
        // the voice. The inner block ends the status before the edit flag is set.
        const ActionStatusScope scope(*m_actionState,
                                      isStateVoice() ? ActionStatus_ReflectVoice
                                                     : ActionStatus_ReflectVoice | ActionStatus_ReflectMulti);
        VoiceReflect job(this);
        job.recallVoiceData(&data, part);
        // Has to follow the recall, as it works on the voice that the part has by then.
        job.reflectWaveformFiles(part);
    }
    setEditFlagToVoice(part);
    return Result_Success;
}

// The parts get the stored voices that the multi selects.
std::uint32_t JobTools::reflectMultiFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t partSum) {
    // Only the multi with its arpeggio data is serialized from the set; its voices aren't handed
    // over.
    EditedMulti edited;
    const auto result = serializeMultiDataFromTemporaryModel(set, &edited.program, partSum);
    if (result != Result_Success) return result;
    MultiRecallBase(this).recallEditedMulti(edited);
    setEditFlagToMulti();
    return Result_Success;
}

std::uint32_t JobTools::reflectMasterFromTemporaryModel(TemporaryCoreModel* set) {
    Data data;
    const auto result = serializeMasterDataFromTemporaryModel(set, &data);
    if (result != Result_Success) return result;
    // Must be read before the recall, which overwrites the live mode. With it resendProgram can
    // tell whether the mode changed: if it was 1 and is 1 again, program 12 still has to be told
    // once more, behind the other values.
    const auto previousMode = getMasterModel()->common.param8.value(MasterCommonParam8::ModeChange);
    MasterReflect job(this);
    job.recallMasterData(&data);
    job.resendProgram(previousMode);
    setEditFlagToMaster();
    return Result_Success;
}

std::uint32_t JobTools::reflectRemoteFromTemporaryModel(TemporaryCoreModel* set) {
    Data data;
    const auto result = serializeRemoteDataFromTemporaryModel(set, &data);
    if (result != Result_Success) return result;
    // A remote program needs no reflect job: it is deserialized straight into the live models,
    // without an action status.
    deserializeRemoteDataToTemporaryModel(m_coreModel, &data);
    setEditFlagToRemote();
    return Result_Success;
}

// What isn't stored is loaded as an initial program.

std::uint32_t JobTools::loadVoiceFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number,
                                                    std::uint16_t) {
    if (!set) return Result_UnknownError;
    Data data;
    VoiceReflect(this).getVoiceData(number, data, true);
    // The voice goes to part 0 of the set; the part given by the caller is not used.
    return deserializeVoiceDataToTemporaryModel(set, &data, 0);
}

std::uint32_t JobTools::loadMultiFromTemporaryModel(TemporaryCoreModel* set, ContSrv::_ContType type,
                                                    std::uint32_t number, std::uint32_t* partSum) {
    if (!set) return Result_UnknownError;
    Data data;
    std::uint32_t count;
    // Callers that don't need the number of parts may pass null; a local variable then takes it,
    // and the code below can write through the pointer in any case.
    if (!partSum) partSum = &count;
    if (readContent(*this, type, number, data))
        return deserializeMultiDataToTemporaryModel(set, &data, *partSum);
    // The initial multi follows the current state of the instrument, not the type of the content
    // asked for. The arpeggio is reset with it, so nothing of an earlier program stays in the set.
    initTemporaryMultiModel(set, currentState());
    initTemporaryArpeggioModel(set);
    // A performance has a fixed number of parts; for other types the multi is asked, which is why
    // it must be initialized by now.
    const bool isPerformance = type == ContSrv::ContType_Performance;
    *partSum = isPerformance ? MultiParameterModel::PerformancePartSum : set->getMultiModel()->getPartSum();
    return Result_Success;
}

std::uint32_t JobTools::loadMasterFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number) {
    Data data;
    // The job only fetches the data here; the master goes into the given set and not into the live
    // models.
    MasterReflect(this).getMasterData(number, data, true);
    return deserializeMasterDataToTemporaryModel(set, &data);
}

std::uint32_t JobTools::loadRemoteFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number) {
    Data data;
    RemoteReflect(this).getRemoteData(number, data, true);
    return deserializeRemoteDataToTemporaryModel(set, &data);
}

} // namespace CMA
