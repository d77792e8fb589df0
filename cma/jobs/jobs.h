#pragma once

#include "cma/jobs/copies.h"
#include "cma/jobs/jobreceiver.h"
#include "cma/jobs/masters.h"
#include "cma/jobs/searches.h"
#include "cma/jobs/stores.h"

namespace CMA {

// The assistant's jobs, and what they keep between two requests.
class Jobs {
public:
    using List = std::vector<std::unique_ptr<JobReceiver>>;

    explicit Jobs(JobTools& tools);
    Jobs(const Jobs&) = delete;
    Jobs& operator=(const Jobs&) = delete;

    // Those that change what is stored, or much of what is edited, show the user their progress.
    const List& quiet() const { return m_quiet; }
    const List& shown() const { return m_shown; }

    MasterLoader& masters() { return m_masters; }
    MultiStore& multiStore() { return m_multiStore; }

    // What the user only tries gives way to what is edited, before the mode changes.
    void endTrials();

private:
    // What is compared thaws, and is the edited program again.
    void endComparisons();

    using Mode = bool (JobTools::*)() const;

    // Has requests of that kind answered by the operation, which gets the holder of the reply if it wants it.
    // Without a result, it succeeds. In other modes than the given one, the request is refused.
    template <typename Request, typename Operation>
    void on(List& list, Operation operation, Mode isInMode = nullptr);
    template <typename Request, typename Copy>
    void addCopy(Mode isInMode, Copy copy);
    template <typename Search, typename Request>
    std::uint32_t endSearch(Search& search, const Request& request);
    template <std::uint32_t Event>
    void addSizes(std::vector<std::uint16_t> counts);

    JobTools& m_tools;
    List m_quiet;
    List m_shown;
    VoiceRecall m_voiceRecall{m_tools};
    MultiRecall m_multiRecall{m_tools, StmcSrv::StateTyp_GeneralMulti};
    MultiRecall m_performanceRecall{m_tools, StmcSrv::StateTyp_GeneralPerformance};
    VoiceComparison m_voiceComparison{m_tools};
    VoiceComparison m_voiceTrial{m_tools};
    MultiComparison m_multiComparison{m_tools};
    MultiTrial m_multiTrial{m_tools, StmcSrv::StateTyp_GeneralMulti};
    MultiTrial m_performanceTrial{m_tools, StmcSrv::StateTyp_GeneralPerformance};
    VoiceSearch m_voiceSearch{m_tools, m_voiceRecall};
    VoiceSearch m_partVoiceSearch{m_tools};
    PerformanceSearch m_performanceSearch{m_tools, m_performanceRecall};
    PerformanceVoiceSearch m_performanceVoiceSearch{m_tools};
    std::vector<std::unique_ptr<CopyComparison>> m_copies;
    MultiStore m_multiStore{m_tools};
    MasterLoader m_masters{m_tools};
};

} // namespace CMA
