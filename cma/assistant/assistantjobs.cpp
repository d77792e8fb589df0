#include "base/ydebug.h"
#include "cma/assistant/assistant.h"
#include "cma/jobs/jobvoiceinit.h"
#include "cma/jobs/jobvoicestore.h"
#include "cma/jobs/masterjobs.h"
#include "cma/jobs/metronomereflect.h"
#include "cma/jobs/modelinfojobs.h"
#include "cma/jobs/multicomparisons.h"
#include "cma/jobs/multicopies.h"
#include "cma/jobs/multiinit.h"
#include "cma/jobs/multireflect.h"
#include "cma/jobs/multistore.h"
#include "cma/jobs/partvoicesearches.h"
#include "cma/jobs/remotejobs.h"
#include "cma/jobs/switchjobs.h"
#include "cma/jobs/systemjobs.h"
#include "cma/models/additionalparametermodel.h"

namespace CMA {

// Each job and the event that asks for it. An event goes to the reflect jobs first, then to those that others
// added, then to the jobs that change what is stored.
void Assistant::createJobs() {
    // Lets others run the job as a part of theirs.
    const auto reuse = [this](JobReceiver& job, std::initializer_list<std::uint32_t> eventTypes) {
        for (const auto eventType : eventTypes) getJob<JobReceiver>(eventType).addSubReceiver(&job);
    };
    // clang-format off
    addJob<WaveformReflect>                       (m_reflectReceivers, EvtTyp_ReflectOfWaveform);
    addJob<UserWaveformReload>                    (m_reflectReceivers, EvtTyp_UserWaveformReload);
    addJob<VoiceReflect>                          (m_reflectReceivers, EvtTyp_ReflectOfVoice);
    addJob<MultiReflect>                          (m_reflectReceivers, EvtTyp_ReflectOfMulti);
    addJob<MultiCommonReflect>                    (m_reflectReceivers, EvtTyp_ReflectOfMultiCommonBlock);
    addJob<MultiPartReflect>                      (m_reflectReceivers, EvtTyp_ReflectOfMultiPartBlock);
    addJob<PerformanceReflect>                    (m_reflectReceivers, EvtTyp_ReflectOfPerf);
    addJob<PerformanceCommonReflect>              (m_reflectReceivers, EvtTyp_ReflectOfPerfCommonBlock);
    addJob<PerformancePartReflect>                (m_reflectReceivers, EvtTyp_ReflectOfPerfPartBlock);
    addJob<DemoCommonReflect>                     (m_reflectReceivers, EvtTyp_ReflectOfDemoCommonBlock);
    addJob<DemoPartReflect>                       (m_reflectReceivers, EvtTyp_ReflectOfDemoPartBlock);
    addJob<SystemReflect>                         (m_reflectReceivers, EvtTyp_ReflectOfSystem);
    addJob<MetronomeReflect>                      (m_reflectReceivers, EvtTyp_ReflectOfMetronome);
    addJob<MasterReflect>                         (m_reflectReceivers, EvtTyp_ReflectOfMaster);
    addJob<RemoteReflect>                         (m_reflectReceivers, EvtTyp_ReflectOfRemote);
    addJob<VoiceTryComparison>                    (m_reflectReceivers, EvtTyp_TryComparisonOfVoice);
    addJob<VoiceTryComparisonOfCtgrySrch>         (m_reflectReceivers, EvtTyp_TryComparisonOfVoiceCtgrySrch);
    addJob<PerfTryComparison>                     (m_reflectReceivers, EvtTyp_TryComparisonOfPerf);
    addJob<PerfTryComparisonOfCtgrySrch>          (m_reflectReceivers, EvtTyp_TryComparisonOfPerfCtgrySrch);
    addJob<PerfTryComparisonOfVoiceCtgrySrch>     (m_reflectReceivers, EvtTyp_TryComparisonOfPerfVceCtgrySrch);
    addJob<MultiReflectAtPreStore>                (m_reflectReceivers, EvtTyp_ReflectOfMultiAtPreStore);
    addJob<MultiTryComparison>                    (m_reflectReceivers, EvtTyp_TryComparisonOfMulti);
    addJob<MultiTryComparisonOfVoiceCtgrySrch>    (m_reflectReceivers, EvtTyp_TryComparisonOfMultiVceCtgrySrch);
    addJob<GetVceContNumberFromMltCont>           (m_reflectReceivers, EvtTyp_GetProgramNumberForAppointPart);
    addJob<ExecInsEffAllOff>                      (m_reflectReceivers, EvtTyp_ExecInsEffAllOff);
    addJob<ExecArpSwAllOff>                       (m_reflectReceivers, EvtTyp_ExecArpSwAllOff);
    addJob<GetMultiModelInfo>                     (m_reflectReceivers, EvtTyp_GetInfoFromMultiModel);
    addJob<GetVoiceModelInfo>                     (m_reflectReceivers, EvtTyp_GetInfoFromVoiceModel);
    addJob<GetWaveModelInfo>                      (m_reflectReceivers, EvtTyp_GetInfoFromWaveModel);
    addJob<GetSystemModelInfo>                    (m_reflectReceivers, EvtTyp_GetInfoFromSystemModel);
    addJob<GetMasterModelInfo>                    (m_reflectReceivers, EvtTyp_GetInfoFromMasterModel);
    addJob<GetRemoteModelInfo>                    (m_reflectReceivers, EvtTyp_GetInfoFromRemoteModel);
    addJob<VoiceRecallCompare>                    (m_reflectReceivers, EvtTyp_RecallCompareOfVoice);
    addJob<MixRecallCompare>                      (m_reflectReceivers, EvtTyp_RecallCompareOfMulti);
    addJob<PerformanceRecallCompare>              (m_reflectReceivers, EvtTyp_RecallCompareOfPerf);
    addJob<LockStateOfMasterModel>                (m_reflectReceivers, EvtTyp_ChangeLockStateOfMasterModel);
    addJob<JobVoiceInitNormal>                    (m_reflectReceivers, EvtTyp_JobVoiceInit_Normal);
    addJob<JobVoiceInitDrum>                      (m_reflectReceivers, EvtTyp_JobVoiceInit_Drum);
    addJob<JobVoiceStore>                         (m_jobReceivers, EvtTyp_StoreOfVoice);
    reuse(addJob<JobVoiceRecall>                  (m_jobReceivers, EvtTyp_JobVoiceRecall),
          {EvtTyp_ReflectOfVoice, EvtTyp_TryComparisonOfVoiceCtgrySrch});
    addJob<JobMixVoiceStore>                      (m_jobReceivers, EvtTyp_StoreOfMixVoice);
    addJob<JobMixInit>                            (m_jobReceivers, EvtTyp_JobMixInit);
    addJob<JobMixStore>                           (m_jobReceivers, EvtTyp_StoreOfMix);
    addJob<JobMixCopyPart>                        (m_jobReceivers, EvtTyp_JobMixCopy_Part);
    addJob<JobMixCopyVoice>                       (m_jobReceivers, EvtTyp_JobMixCopy_Voice);
    addJob<JobMixCopyPerf>                        (m_jobReceivers, EvtTyp_JobMixCopy_Perf);
    reuse(addJob<JobMixRecall>                    (m_jobReceivers, EvtTyp_JobMixRecall),
          {EvtTyp_ReflectOfMulti, EvtTyp_ReflectOfMultiCommonBlock});
    addJob<JobPerformanceInit>                    (m_jobReceivers, EvtTyp_JobPerfInit);
    addJob<JobPerformanceStore>                   (m_jobReceivers, EvtTyp_JobPerformanceStore);
    addJob<JobPerformanceCopyPart>                (m_jobReceivers, EvtTyp_JobPerfCopy_Part);
    addJob<JobPerformanceCopyVoice>               (m_jobReceivers, EvtTyp_JobPerfCopy_Voice);
    reuse(addJob<JobPerformanceRecall>            (m_jobReceivers, EvtTyp_JobPerfRecall),
          {EvtTyp_ReflectOfPerf, EvtTyp_ReflectOfPerfCommonBlock, EvtTyp_TryComparisonOfPerfCtgrySrch});
    addJob<SystemStore>                           (m_jobReceivers, EvtTyp_StoreOfSystem);
    addJob<JobMasterInit>                         (m_jobReceivers, EvtTyp_JobMasterInit);
    addJob<JobMasterStore>                        (m_jobReceivers, EvtTyp_StoreOfMaster);
    addJob<JobRemoteStore>                        (m_jobReceivers, EvtTyp_StoreOfRemote);
    // clang-format on
}

namespace {

// Asks each job until one knows the event. Jobs may be asked for others meanwhile.
std::uint32_t execute(const std::vector<JobReceiver*>& receivers, std::uint32_t eventType,
                      EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) {
    for (std::size_t i = 0; i < receivers.size(); ++i) {
        const auto result = receivers[i]->receiveEvent(eventType, arg, ret);
        if (result != JOB::Result_DoNothing) return result;
    }
    return JOB::Result_DoNothing;
}

} // namespace

std::uint32_t Assistant::receiveMain(const char*, std::uint32_t eventType, EvtSrv::MemoryHolder* arg,
                                     EvtSrv::MemoryHolder* ret) {
    if (ret) ret->write(JOB::Result_Void); // the jobs append what else they answer
    auto result = execute(m_reflectReceivers, eventType, arg, ret);
    if (result == JOB::Result_DoNothing) result = execute(m_bulkReceivers, eventType, arg, ret);
    if (result == JOB::Result_DoNothing) {
        reportProgress(JobProgress::Started);
        result = execute(m_jobReceivers, eventType, arg, ret);
        if (result == JOB::Result_Success) {
            reportProgress(JobProgress::Succeeded);
        } else if (EvtSrv::isFailure(result)) {
            BSTD::YDebug::dumpError("%s:%d [%s] ", "assistantjobs.cpp", __LINE__,
                                    "CMA::Assistant::receiveMain");
            BSTD::YDebug::dumpError("The event(job) Unknown error. \n");
            reportProgress(JobProgress::Failed);
        }
    }
    if (result == JOB::Result_DoNothing) return EvtSrv::EvtRes_DoNothing;
    if (ret) {
        ret->rewind();
        ret->write(result);
    }
    return EvtSrv::EvtRes_Success;
}

void Assistant::reportProgress(JobProgress progress) {
    constexpr std::uint16_t Execute = 0;
    auto* additional = getAdditionalModel();
    additional->dialogResult.param8.write(Execute, static_cast<std::uint8_t>(progress), true);
    additional->flush(0);
}

JobReceiver* Assistant::findJob(std::uint32_t eventType) const {
    for (const auto* receivers : {&m_reflectReceivers, &m_jobReceivers, &m_bulkReceivers})
        for (auto* receiver : *receivers)
            if (receiver->getEventType() == eventType) return receiver;
    return nullptr;
}

bool Assistant::getJobReceiver(std::uint32_t eventType, std::vector<JobReceiver*>& out) const {
    auto* receiver = findJob(eventType);
    if (receiver) out.push_back(receiver);
    return receiver != nullptr;
}

} // namespace CMA
