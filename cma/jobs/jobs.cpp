/*
 * Builds the jobs that answer the assistant's events and holds the recalls, comparisons, trials
 * and searches they work on. The constructor registers a function for each request through on,
 * which gathers requests of one event in one Job and files them by kind. For an incoming event,
 * receiveEvent leads to the function of that kind; the wrapper made by on checks the mode, reads
 * the request from the argument and turns the outcome into a result. Since several functions share
 * the same members and live models, ending a search first ends a comparison that is still going
 * on.
 */
#include "cma/jobs/jobs.h"

#include "cma/jobs/settings.h"
#include "cma/jobs/transfers.h"
#include "cma/jobs/voiceinit.h"
#include "cma/models/temporarycoremodel.h"
#include "contsrv/voicenumbers.h"
#include "contsrv/work.h"

#include <algorithm>
#include <array>
#include <functional>

namespace CMA {

namespace {

// Pointers to member functions that on calls before each request; a request registered without one
// is answered in any mode.
constexpr auto inPerformanceMode = &JobTools::isStatePerformance;
constexpr auto inMultiMode = &JobTools::isStateMulti;
constexpr auto inMasterMode = &JobTools::isStateMaster;

constexpr LoadFor purposeOf(bool isSelected) {
    return isSelected ? LoadFor::Selection : LoadFor::Return;
}

// A job made of a function for each of its requests.
class Job : public JobReceiver {
public:
    using Answer = std::function<std::uint32_t(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret)>;

    using JobReceiver::JobReceiver;

    // A second function for the same kind replaces the first.
    void setAnswer(JOB::Kind kind, Answer answer) { m_answers[kind] = std::move(answer); }

    std::uint32_t execEvent(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) override {
        const auto& answer = m_answers[JOB::Kind_Main];
        return answer ? answer(arg, ret) : JOB::Result_Void;
    }
    std::uint32_t execOther(EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret,
                            std::uint8_t kind) override {
        // A kind without a function is an argument error in a job that knows a begin, as its
        // clients do send kinds. In a job without begin it gives Result_Void, the same as an
        // operation that doesn't exist.
        if (kind < m_answers.size() && m_answers[kind]) return m_answers[kind](arg, ret);
        return m_answers[JOB::Kind_Begin] ? JOB::Result_ArgumentError : JOB::Result_Void;
    }

private:
    // Sized by Kind_Begin, which therefore has to stay the highest kind that gets a function;
    // setAnswer doesn't check the index.
    std::array<Answer, JOB::Kind_Begin + 1> m_answers; // by kind
};

std::uint32_t reflectPart(JobTools& tools, std::uint8_t part) {
    // A mark that closes a series of part requests, so it is tested before the number is taken for
    // a part. The messages wait for it and are not repeated per part; during a comparison they are
    // left out.
    if (part == ReflectMultiPart::AllPartsDone) {
        if (tools.isComparing()) return JOB::Result_Success;
        tools.sendSysExGeneralOperateChangeMulti();
        tools.sendSysExGeneralOperateChangePerf();
        return JOB::Result_Success;
    }
    if (part >= programPartSum(tools)) return JOB::Result_ArgumentError;
    // Lets the voice be written even while a comparison has the models frozen. It must live until
    // loadPartVoice is done.
    const ThawScope thaw(tools);
    loadPartVoice(tools, part, LoadFor::Selection);
    return JOB::Result_Success;
}

// Reads the program into a temporary model, so the live one isn't touched. voice is written only
// on success and otherwise keeps what the caller put there.
std::uint32_t findVoiceOfPart(JobTools& tools, const GetVoiceOfPart& request, std::uint32_t& voice) {
    if (request.type != ContSrv::ContType_Multi && request.type != ContSrv::ContType_Performance &&
        request.type != ContSrv::ContType_PresetTemplate)
        return JOB::Result_ArgumentError;
    const auto stored = tools.createTemporaryModel();
    std::uint32_t partSum;
    if (readMulti(tools, request.type, request.number, *stored, &partSum) != JOB::Result_Success)
        return JOB::Result_OpenContentsError;
    // Can't be checked earlier, since the number of parts is known only after the program has been
    // read.
    if (request.part >= partSum) return JOB::Result_ArgumentError;
    auto& selected = stored->getMultiModel()->parts.getElement(request.part)->voice;
    voice = contentNumberOf({selected.value(ProgramSelector::Msb), selected.value(ProgramSelector::Lsb),
                             selected.value(ProgramSelector::ProgramNumber)});
    return JOB::Result_Success;
}

std::uint32_t replyVoiceOfPart(JobTools& tools, const GetVoiceOfPart& request, EvtSrv::MemoryHolder* reply) {
    if (!reply) return JOB::Result_NoneArgumentBufferError;
    std::uint32_t voice = ContSrv::ContentNumber_Void;
    const auto result = findVoiceOfPart(tools, request, voice);
    // Written on failure too, then as ContentNumber_Void, so a client finds one item in the reply
    // whatever the result is.
    reply->write(voice);
    return result;
}

// Those of the edited multi. An editor may keep them under another number than the instrument gives it.
void removeOwnVoices(JobTools& tools) {
    // The multi is found by way of its first mixing voice: the work translates the instrument's
    // number into its own, and multiOf takes the multi from that.
    const auto first = tools.getWork()->getVoiceContentNumber(ContSrv::MixingVoiceAliases.first);
    tools.removeMixingVoice(ContSrv::ContType_Multi, ContSrv::multiOf(first), ContSrv::ContentNumber_All);
}

std::uint32_t initializeMix(JobTools& tools, const InitMix& request) {
    const auto result = initializeEditedMulti(tools, ProgramKind::Multi,
                                              {.all = request.all,
                                               .common = request.common,
                                               .parts = request.parts,
                                               .audioInputParts = request.audioInputParts,
                                               .gm = request.gm});
    if (result != JOB::Result_Success) return result;
    // Only a complete initialization for GM drops the mixing voices, and only after it succeeded.
    // A partial one leaves them, as parts that were not initialized may still use them.
    if (request.all && request.gm) removeOwnVoices(tools);
    tools.sendSysExGeneralOperateChangeMulti();
    return result;
}

std::uint32_t initializePerformance(JobTools& tools, const InitPerf& request) {
    if (!tools.isStatePerformance()) return JOB::Result_CurrentStateError;
    // One bit for each part, part 1 lowest: part1 and part3 alone give 1 | 4 = 5. The shifts bind
    // tighter than the bitwise or, so no parentheses are needed.
    const int parts = request.part1 | request.part2 << 1 | request.part3 << 2 | request.part4 << 3;
    return initializeEditedMulti(tools, ProgramKind::Performance,
                                 {.all = request.all,
                                  .common = request.common,
                                  .parts = static_cast<std::uint16_t>(parts),
                                  .audioInputParts = request.audioInputs});
}

} // namespace

// Operation may take the reply as a second argument, return nothing, or return a result; the
// wrapper tells these apart at compile time. An operation that returns nothing is always answered
// with success, so one that can fail has to return its result.
template <typename Request, typename Operation>
void Jobs::on(List& list, Operation operation, Mode isInMode) {
    // Everything is captured by value, because the wrapper is called long after on has returned.
    const auto answer = [this, operation, isInMode](EvtSrv::MemoryHolder* arg, EvtSrv::MemoryHolder* ret) {
        // Comes before the argument is read, so a request in the wrong mode gets
        // Result_CurrentStateError even if its data is bad.
        if (isInMode && !(m_tools.*isInMode)()) return JOB::Result_CurrentStateError;
        Request request{};
        // A missing argument is fine only for a request without fields, which has nothing to read.
        if (!arg && !std::is_empty_v<Request>) return JOB::Result_NoneArgumentBufferError;
        if (arg && !readItems(*arg, request)) return JOB::Result_ArgumentError;
        if constexpr (std::is_invocable_v<Operation, const Request&, EvtSrv::MemoryHolder*>) {
            return operation(request, ret);
        } else if constexpr (std::is_void_v<std::invoke_result_t<Operation, const Request&>>) {
            operation(request);
            return JOB::Result_Success;
        } else {
            return operation(request);
        }
    };
    // Looks in this one list only. Requests of an event have to go to the same list, or they would
    // end up in two jobs of which neither knows all the kinds.
    auto job = std::ranges::find(list, Request::event, &JobReceiver::getEventType);
    if (job == list.end()) job = list.insert(job, std::make_unique<Job>(Request::event));
    // The cast holds because on itself puts a Job there. A receiver of another class in the list
    // must not share its event type with a request registered here.
    static_cast<Job&>(**job).setAnswer(kindOf<Request>(), answer);
}

// clang-format off
Jobs::Jobs(JobTools& tools) : m_tools(tools) {
    // The functions below may hold t by reference, as it names something that outlives the
    // constructor. Local helpers such as voiceOf end with the constructor, so they are captured by
    // value.
    auto& t = m_tools;
    const auto voiceOf = [](auto& r) { return ProgramSelection{r.msb, r.lsb, r.program}; };
    const auto performanceOf = [](auto& r) { return ProgramSelection{r.msb, r.lsb, r.number}; };

    // Voices
    const auto reflectVoice = [this](auto& r) {
        // Has to come before the load, which overwrites the edited voice. A voice that is merely
        // returned to is no new choice, and nothing is kept for it.
        if (r.isSelected) m_voiceRecall.keepIfEdited();
        loadVoice(m_tools, r.part, r.number, purposeOf(r.isSelected));
    };
    on<ReflectVoice>                       (m_quiet, reflectVoice);
    on<ReflectFoundVoice>                  (m_quiet, reflectVoice);
    // The request has the form of one for a part, but only the metronome part is accepted; any
    // other is an argument error.
    on<ReflectMetronome>                   (m_quiet, [=, &t](auto& r) {
        const bool isMetronome = r.part == VoiceParameterModel::MetronomePart;
        return isMetronome ? loadClickVoice(t, contentNumberOf(voiceOf(r))) : JOB::Result_ArgumentError;
    });
    on<ReflectWaveform>                    (m_quiet, [&](auto& r) { loadWaveform(t, r.part, r.element, r.waveform, r.bank); });
    on<Ask<EvtTyp_UserWaveformReload>>     (m_quiet, [&](auto&) { reloadUserWaveforms(t); });
    on<BeginVoiceComparison>               (m_quiet, [this](auto& r) { return m_voiceComparison.begin(r.part); });
    on<EndVoiceComparison>                 (m_quiet, [this](auto& r) { return m_voiceComparison.end(r.part); });
    on<BeginVoiceTrial>                    (m_quiet, [this](auto& r) { return m_voiceTrial.beginTrial(r.part); });
    on<TryVoice>                           (m_quiet, [=, this](auto& r) { return m_voiceTrial.tryVoice(r.part, voiceOf(r)); });
    on<EndVoiceTrial>                      (m_quiet, [this](auto& r) { return m_voiceTrial.endTrial(r.part); });
    on<BeginVoiceSearch>                   (m_quiet, [this](auto& r) { return m_voiceSearch.begin(r.part, r.keepEdited); });
    on<EndVoiceSearch>                     (m_quiet, [this](auto& r) { return endSearch(m_voiceSearch, r); });
    on<BeginMixVoiceSearch>                (m_quiet, [this](auto& r) { return m_partVoiceSearch.begin(r.part, r.keepEdited); });
    on<ReflectFoundMixVoice>               (m_quiet, [=, this](auto& r) { return m_partVoiceSearch.tryVoice(r.part, voiceOf(r)); });
    on<EndMixVoiceSearch>                  (m_quiet, [this](auto& r) { return endSearch(m_partVoiceSearch, r); });
    on<StoreVoice>                         (m_shown, [&](auto& r) { return storeEditedVoice(t, r); });
    on<StoreMixVoice>                      (m_shown, [&](auto& r) { return storeEditedMixVoice(t, r); });
    on<EnableVoiceRecall>                  (m_shown, [this](auto& r) { return m_voiceRecall.enable(r.isEnabled); });
    on<Begin<EvtTyp_JobVoiceRecall>>       (m_shown, [this](auto&) { return m_voiceRecall.keep(); });
    on<End<EvtTyp_JobVoiceRecall>>         (m_shown, [this](auto&) { return m_voiceRecall.recall(); });
    // These receivers are classes of their own and not a Job, so no request of their event types
    // can be added with on.
    m_quiet.push_back(std::make_unique<JobVoiceInitNormal>(t));
    m_quiet.push_back(std::make_unique<JobVoiceInitDrum>(t));

    // Multis and demos
    on<ReflectMulti>                       (m_quiet, [&, this](auto& r) {
        if (r.isSelected) m_multiRecall.keepIfEdited();
        loadMulti(t, r.type, r.number, purposeOf(r.isSelected));
    });
    on<ReflectMultiAtPreStore>             (m_quiet, [&](auto& r) {
        // The current multi is set before the load, so that the loading already runs with the new
        // number.
        setCurrentMulti(t, r.number);
        loadMulti(t, ContSrv::ContType_Multi, r.number, LoadFor::Trial);
    });
    on<ReflectMultiCommon>                 (m_quiet, [&, this](auto& r) {
        if (r.isSelected) m_multiRecall.keepIfEdited();
        loadMultiCommon(t, ContSrv::ContType_Multi, r.number, purposeOf(r.isSelected));
    });
    on<ReflectDemoCommon>                  (m_quiet, [&](auto& r) { loadMultiCommon(t, ContSrv::ContType_PresetSongMixing, r.number, purposeOf(r.isSelected)); });
    on<ReflectMultiPart>                   (m_quiet, [&](auto& r) { return reflectPart(t, r.part); });
    on<ReflectDemoPart>                    (m_quiet, [&](auto& r) { return reflectPart(t, r.part); });
    on<GetVoiceOfPart>                     (m_quiet, [&](auto& r, EvtSrv::MemoryHolder* reply) { return replyVoiceOfPart(t, r, reply); });
    on<Begin<EvtTyp_RecallCompareOfMulti>> (m_quiet, [this](auto&) { return m_multiComparison.begin(); });
    on<End<EvtTyp_RecallCompareOfMulti>>   (m_quiet, [this](auto&) { return m_multiComparison.end(); });
    on<Begin<EvtTyp_TryComparisonOfMulti>> (m_quiet, [this](auto&) { return m_multiTrial.begin(); });
    // A multi is chosen by its number alone, so the bank fields stay 0.
    on<TryMulti>                           (m_quiet, [this](auto& r) { return m_multiTrial.tryProgram({0, 0, r.number}); });
    on<End<EvtTyp_TryComparisonOfMulti>>   (m_quiet, [this](auto&) { return m_multiTrial.end(); });
    on<Ask<EvtTyp_ExecInsEffAllOff>>       (m_quiet, [&](auto&) { t.getMultiModel()->insertionSwitchAllOff(); });
    on<Ask<EvtTyp_ExecArpSwAllOff>>        (m_quiet, [&](auto&) { t.turnoffAllArpeggioSwitch(); });
    on<InitMix>                            (m_shown, [&](auto& r) { return initializeMix(t, r); });
    on<StoreMix>                           (m_shown, [this](auto& r, EvtSrv::MemoryHolder* reply) { return m_multiStore.store(r, reply); });
    on<Begin<EvtTyp_JobMixRecall>>         (m_shown, [this](auto&) { return m_multiRecall.keep(); });
    on<End<EvtTyp_JobMixRecall>>           (m_shown, [this](auto&) { return m_multiRecall.recall(); });
    addCopy<CopyMixPart>                   (inMultiMode, [&](auto& r) { return copyPart(t, r); });
    addCopy<CopyMixVoice>                  (inMultiMode, [&](auto& r) { return copyVoice(t, r); });
    addCopy<CopyMixPerf>                   (inMultiMode, [&](auto& r) { return copyPerformance(t, r); });

    // Performances
    on<ReflectPerf>                        (m_quiet, [=, &t](auto& r) { loadPerformance(t, performanceOf(r)); }, inPerformanceMode);
    on<ReflectFoundPerf>                   (m_quiet, [=, &t](auto& r) { loadPerformance(t, performanceOf(r)); }, inPerformanceMode);
    on<ReflectPerfCommon>                  (m_quiet, [&, this](auto& r) {
        // Without a condition, as this request has no isSelected and the common block is loaded as
        // a selection each time.
        m_performanceRecall.keepIfEdited();
        const auto number = JobTools::getPerfContentNumber(r.msb, r.lsb, r.number);
        loadMultiCommon(t, ContSrv::ContType_Performance, number, LoadFor::Selection);
    }, inPerformanceMode);
    on<ReflectPerfPart>                    (m_quiet, [&](auto& r) { return reflectPart(t, r.part); }, inPerformanceMode);
    on<Begin<EvtTyp_RecallCompareOfPerf>>  (m_quiet, [this](auto&) { return m_multiComparison.begin(); });
    on<End<EvtTyp_RecallCompareOfPerf>>    (m_quiet, [this](auto&) { return m_multiComparison.end(); });
    on<Begin<EvtTyp_TryComparisonOfPerf>>  (m_quiet, [this](auto&) { return m_performanceTrial.begin(); });
    on<TryPerf>                            (m_quiet, [=, this](auto& r) { return m_performanceTrial.tryProgram(performanceOf(r)); });
    on<End<EvtTyp_TryComparisonOfPerf>>    (m_quiet, [this](auto&) { return m_performanceTrial.end(); });
    on<BeginPerfSearch>                    (m_quiet, [this](auto& r) { return m_performanceSearch.begin(r.keepEdited); });
    on<EndPerfSearch>                      (m_quiet, [this](auto& r) { return endSearch(m_performanceSearch, r); });
    on<BeginPerfVoiceSearch>               (m_quiet, [this](auto& r) { return m_performanceVoiceSearch.begin(r); });
    on<ReflectFoundPerfVoice>              (m_quiet, [this](auto& r) { return m_performanceVoiceSearch.tryVoice(r); }, inPerformanceMode);
    on<EndPerfVoiceSearch>                 (m_quiet, [this](auto& r) { return endSearch(m_performanceVoiceSearch, r); });
    on<InitPerf>                           (m_shown, [&](auto& r) { return initializePerformance(t, r); });
    on<StorePerf>                          (m_shown, [&](auto& r) { return storeEditedPerformance(t, r); }, inPerformanceMode);
    on<EnablePerfRecall>                   (m_shown, [this](auto& r) { return m_performanceRecall.enable(r.isEnabled); });
    on<Begin<EvtTyp_JobPerfRecall>>        (m_shown, [this](auto&) { return m_performanceRecall.keep(); });
    on<End<EvtTyp_JobPerfRecall>>          (m_shown, [this](auto&) { return m_performanceRecall.recall(); });
    addCopy<CopyPerfPart>                  (inPerformanceMode, [&](auto& r) { return copyPart(t, r); });
    addCopy<CopyPerfVoice>                 (inPerformanceMode, [&](auto& r) { return copyVoice(t, r); });

    // Masters, remote templates and the system
    on<ReflectMaster>                      (m_quiet, [this](auto& r) { return m_masters.load(r.number); }, inMasterMode);
    // The master's edit state and the master model are locked and released together, so that
    // neither changes without the other. isLocked true means updates off.
    on<LockMaster>                         (m_quiet, [&](auto& r) {
        t.getAdditionalModel()->master.enableUpdate(!r.isLocked);
        t.getMasterModel()->enableUpdate(!r.isLocked);
    });
    on<ReflectRemote>                      (m_quiet, [&](auto& r) { return loadRemote(t, r.number); });
    on<Ask<EvtTyp_ReflectOfSystem>>        (m_quiet, [](auto&) { return JOB::Result_Void; });
    on<InitMaster>                         (m_shown, [&](auto& r) {
        const auto result = initializeMaster(t, r);
        t.setMasterEdited(true);
        return result;
    });
    on<StoreMaster>                        (m_shown, [&](auto& r) { return storeEditedMaster(t, r); }, inMasterMode);
    on<StoreRemote>                        (m_shown, [&](auto& r) { return storeEditedRemote(t, r); });
    on<Ask<EvtTyp_StoreOfSystem>>          (m_shown, [&](auto&) { return storeSystem(t); });

    // How large the live models are, for a client that makes a copy of them
    auto& voices = *t.getCoreModel()->getVoiceModels();
    auto& multi = *t.getMultiModel();
    auto& wave = *t.getCoreModel()->getWaveformModel();
    auto& system = *t.getSystemModel();
    addSizes<EvtTyp_GetInfoFromMultiModel> ({multi.getPartSum(), multi.getAudioInputPartSum(), multi.getInsertionEffectSum()});
    addSizes<EvtTyp_GetInfoFromVoiceModel> ({voices.getPartSum(), voices.getElementSum(), voices.getInsBlockSum()});
    addSizes<EvtTyp_GetInfoFromWaveModel>  ({wave.getPartSum(), wave.getElementSum(), wave.getKeybankSum()});
    addSizes<EvtTyp_GetInfoFromSystemModel>({system.getAudioInputPartSum(), system.getMicroTuningSum(), system.getQuickSetupSum()});
    addSizes<EvtTyp_GetInfoFromMasterModel>({t.getMasterModel()->getZoneSum()});
    addSizes<EvtTyp_GetInfoFromRemoteModel>({t.getRemoteModel()->getControllerSum()});
}
// clang-format on

// During a comparison, a copy starts from what was edited at its begin.
template <typename Request, typename Copy>
void Jobs::addCopy(Mode isInMode, Copy copy) {
    // Each copy request gets a comparison of its own, so an end stops only the copies of its
    // event. The functions keep a reference to it, which stays valid when m_copies grows because
    // the vector moves just the pointers.
    auto& comparison = m_copies.emplace_back(std::make_unique<CopyComparison>(m_tools));
    on<Begin<Request::event>>(m_shown, [&trial = *comparison](auto&) { return trial.begin(); });
    // Only the copy itself is tied to the mode. Begin and end work in any, so a comparison can
    // still be ended after the mode has changed.
    on<Request>(
        m_shown,
        [copy, &trial = *comparison](auto& request) { return trial.run([&] { return copy(request); }); },
        isInMode);
    on<End<Request::event>>(m_shown, [&trial = *comparison](auto&) { return trial.end(); });
}

// The reply gets each count as an item of 16 bits.
template <std::uint32_t Event>
void Jobs::addSizes(std::vector<std::uint16_t> counts) {
    on<Ask<Event>>(m_quiet, [counts](auto&, EvtSrv::MemoryHolder* reply) {
        // A client that gives no holder for the reply gets an error, as the counts are all there
        // is to answer.
        if (!reply) return JOB::Result_UnknownError;
        for (const auto count : counts) reply->write(count);
        return JOB::Result_Success;
    });
}

// It would write into frozen models otherwise.
template <typename Search, typename Request>
std::uint32_t Jobs::endSearch(Search& search, const Request& request) {
    // Searches for a voice run per part and their requests carry one; the search for a performance
    // has a single state. Comparisons are ended only if this search is on, so a stray end request
    // doesn't disturb a comparison that belongs to something else.
    if constexpr (requires { request.part; }) {
        if (search.isOn(request.part)) endComparisons();
        return search.end(request.part, request.goBack, request.withEdited);
    } else {
        if (search.isOn()) endComparisons();
        return search.end(request.goBack, request.withEdited);
    }
}

void Jobs::endComparisons() {
    using EditState = AdditionalParameterModel::EditStateParam8;
    // Cheap way out for the usual case; below, whatever is running is ended without asking which
    // it is. The results are dropped, as an end without a begin, such as that of a CopyComparison,
    // just answers Result_DoNothing.
    if (!m_tools.isComparing()) return;
    m_multiTrial.end();
    m_performanceTrial.end();
    for (const auto& copy : m_copies) copy->end();
    for (std::uint16_t part = 0; part < AdditionalParameterModel::PartSum; ++part)
        m_voiceTrial.endTrial(part);
    // The others end with the mark of the program that is compared.
    const auto end = [](EditState& state) {
        // Comparing goes back to Edited, since the program compared was an edited one. Other
        // states stay, so an unedited program doesn't become edited here.
        if (state.value(EditState::ModeEditCompare) == EditState::Comparing)
            state.write(EditState::ModeEditCompare, EditState::Edited);
    };
    auto& additional = *m_tools.getAdditionalModel();
    end(additional.common.param8);
    for (std::uint16_t part = 0; part < AdditionalParameterModel::PartSum; ++part)
        end(additional.parts.getElement(part)->param8);
}

void Jobs::endTrials() {
    // Comparisons go first, for the searches write the earlier program back when they end and need
    // models that take updates.
    endComparisons();
    for (std::uint16_t part = 0; part < AdditionalParameterModel::PartSum; ++part)
        for (auto* search : {&m_voiceSearch, &m_partVoiceSearch})
            if (search->isOn(part)) search->end(part, true, true);
    if (m_performanceSearch.isOn()) m_performanceSearch.end(true, true);
    if (m_performanceVoiceSearch.isOn()) m_performanceVoiceSearch.end(true, true);
}

} // namespace CMA
