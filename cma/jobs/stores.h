#pragma once

#include "cma/jobs/requests.h"

// Store the edited programs for the user, and make them the current ones. A store that fails changes nothing,
// neither the selection nor the mark that a program is edited.
namespace CMA {

class JobTools;

[[nodiscard]] std::uint32_t storeEditedVoice(JobTools& tools, const StoreVoice& place);
// The voice of a part, as it sounds in its multi: with the part's settings.
[[nodiscard]] std::uint32_t storeEditedMixVoice(JobTools& tools, const StoreMixVoice& place);
[[nodiscard]] std::uint32_t storeEditedPerformance(JobTools& tools, const StorePerf& place);
[[nodiscard]] std::uint32_t storeEditedMaster(JobTools& tools, const StoreMaster& place);
[[nodiscard]] std::uint32_t storeEditedRemote(JobTools& tools, const StoreRemote& place);

// A multi is stored completely only when the content server has answered, which it does while it is asked.
class MultiStore {
public:
    explicit MultiStore(JobTools& tools) : m_tools(tools) {}

    // The reply gets the result, as the answer is Result_Void where all went well.
    [[nodiscard]] std::uint32_t store(const StoreMix& place, EvtSrv::MemoryHolder* reply);
    void complete();

private:
    static constexpr std::uint8_t NoNumber = 0xFF;

    [[nodiscard]] std::uint32_t writeMulti(const StoreMix& place);

    JobTools& m_tools;
    StoreMix m_place{.number = NoNumber};
};

} // namespace CMA
