#pragma once

#include "cma/jobs/modelfreeze.h"
#include "cma/jobs/multis.h"
#include "cma/jobs/requests.h"

// Copy something into the edited multi or performance.
namespace CMA {

std::uint32_t copyPart(JobTools& tools, const CopyMixPart& copy);
std::uint32_t copyPart(JobTools& tools, const CopyPerfPart& copy);
// The effects that a stored voice sounds with in voice mode.
std::uint32_t copyVoice(JobTools& tools, const CopyMixVoice& copy);
std::uint32_t copyVoice(JobTools& tools, const CopyPerfVoice& copy);
// A whole performance, as far as there is room. Its parts get one receive channel, as they play together.
std::uint32_t copyPerformance(JobTools& tools, const CopyMixPerf& copy);

// Lets the user hear copies. Each starts from the program as it was at the begin, which comes back at the
// end.
class CopyComparison {
public:
    explicit CopyComparison(JobTools& tools) : m_tools(tools) {}

    std::uint32_t begin();
    template <typename Copy>
    std::uint32_t run(Copy copy) {
        if (!isMultiFrozen(m_tools)) return copy();
        if (m_edited.isEmpty()) return JOB::Result_EditCompareModeError;
        const ThawScope thaw(m_tools);
        restoreMultiAndState(m_tools, m_edited);
        return copy();
    }
    std::uint32_t end();

private:
    JobTools& m_tools;
    EditedMulti m_edited;
};

} // namespace CMA
