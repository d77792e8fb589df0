/*
 * Switches the live models between taking and refusing values, for one part's voice or for
 * everything at once. ThawScope builds on these switches: it notes what is frozen, enables all of
 * it, and freezes just the noted models again at its end.
 */
#include "cma/jobs/modelfreeze.h"

#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodel.h"

namespace CMA {

namespace {

constexpr std::uint16_t PartSum = AdditionalParameterModel::PartSum;

void enableMultiUpdates(JobTools& tools, bool on) {
    tools.getMultiModel()->enableUpdate(on);
    tools.getArpeggioModel()->enableUpdate(on);
    tools.getAdditionalModel()->performance.enableUpdate(on);
    tools.getAdditionalModel()->multi.enableUpdate(on);
    tools.getAdditionalModel()->demo.enableUpdate(on);
}

} // namespace

void enableVoiceUpdates(JobTools& tools, std::uint16_t part, bool on) {
    auto& multi = *tools.getMultiModel();
    tools.getVoiceModel(part)->enableUpdate(on);
    // Outside voice mode the multi is shared with other parts, so freezing one part stops only its
    // own voice selection there. Enabling takes the wide path below in either case.
    if (!on && !tools.isStateVoice()) {
        multi.parts.getElement(part)->voice.enableUpdate(false);
        return;
    }
    multi.enableUpdate(on);
    tools.getArpeggioModel()->enableUpdate(on);
    tools.getAdditionalModel()->voice.enableUpdate(on);
}

void enableModelUpdates(JobTools& tools, bool on) {
    enableMultiUpdates(tools, on);
    for (std::uint16_t part = 0; part < PartSum; ++part) tools.getVoiceModel(part)->enableUpdate(on);
}

// The common block stands for the whole multi.
bool isMultiFrozen(JobTools& tools) {
    return !tools.getMultiModel()->common.param8.isUpdateEnabled();
}

ThawScope::ThawScope(JobTools& tools) : m_tools(tools), m_isMultiFrozen(isMultiFrozen(tools)) {
    for (std::uint16_t part = 0; part < PartSum; ++part)
        if (!tools.getVoiceModel(part)->common.param8.isUpdateEnabled()) m_frozenVoices.push_back(part);
    // Comes after the checks above; otherwise each model would look enabled and nothing would be
    // frozen again.
    enableModelUpdates(tools, true);
}

ThawScope::~ThawScope() {
    if (m_isMultiFrozen) enableMultiUpdates(m_tools, false);
    // If only part 2 was frozen, only part 2 is frozen again. The mode at this moment decides how
    // far that reaches.
    for (const auto part : m_frozenVoices) enableVoiceUpdates(m_tools, part, false);
}

} // namespace CMA
