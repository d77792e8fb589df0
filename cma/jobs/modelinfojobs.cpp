/*
 * Answers requests for the dimensions of the live models. Each function collects the counts of one
 * model into a list, and one job template, instantiated once per function, writes that list into
 * the reply. The reply carries neither names nor a length, so a client has to know the order.
 */
#include "cma/jobs/modelinfojobs.h"

#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"
#include "syssrv/evtsrv/memoryholder.h"

namespace CMA {

namespace ModelCounts {

// The order within the braces is the order in the reply.
Counts ofMulti(CoreModel& models) {
    auto& multi = *models.getMultiModel();
    return {multi.getPartSum(), multi.getAudioInputPartSum(), multi.getInsertionEffectSum()};
}
Counts ofVoices(CoreModel& models) {
    const auto& voices = *models.getVoiceModels();
    return {voices.getPartSum(), voices.getElementSum(), voices.getInsBlockSum()};
}
Counts ofWave(CoreModel& models) {
    auto& wave = *models.getWaveformModel();
    return {wave.getPartSum(), wave.getElementSum(), wave.getKeybankSum()};
}
Counts ofSystem(CoreModel& models) {
    auto& system = *models.getSystemModel();
    return {system.getAudioInputPartSum(), system.getMicroTuningSum(), system.getQuickSetupSum()};
}
// The braces make a list that holds the one count, not a list of that many zeros.
Counts ofMaster(CoreModel& models) {
    return {models.getMasterModel()->getZoneSum()};
}
Counts ofRemote(CoreModel& models) {
    return {models.getRemoteModel()->getControllerSum()};
}

} // namespace ModelCounts

// Ignores the argument, and without a reply holder returns an error before it looks at a model.
// The items are std::uint16_t, which sets the width of each write.
template <ModelCounts::Counts (*countsOf)(CoreModel&)>
std::uint32_t GetModelInfo<countsOf>::execEvent(EvtSrv::MemoryHolder*, EvtSrv::MemoryHolder* ret) {
    if (!ret) return JOB::Result_UnknownError;
    for (const auto count : countsOf(*m_tools->getCoreModel())) ret->write(count);
    return JOB::Result_Success;
}

// The template's body is visible only here, so each alias in the header needs its line below;
// without it, users of that alias would not link.
template class GetModelInfo<ModelCounts::ofMulti>;
template class GetModelInfo<ModelCounts::ofVoices>;
template class GetModelInfo<ModelCounts::ofWave>;
template class GetModelInfo<ModelCounts::ofSystem>;
template class GetModelInfo<ModelCounts::ofMaster>;
template class GetModelInfo<ModelCounts::ofRemote>;

} // namespace CMA
