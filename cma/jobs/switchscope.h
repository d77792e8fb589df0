#pragma once

#include "cma/jobtools/jobtools.h"

namespace CMA {

// Works one of the switches of the job tools, and works it the other way when it goes.
class SwitchScope {
public:
    using Switch = void (JobTools::*)(bool);

    SwitchScope(JobTools& tools, Switch change, bool on) : m_tools(tools), m_change(change), m_on(on) {
        (m_tools.*m_change)(m_on);
    }
    SwitchScope(const SwitchScope&) = delete;
    SwitchScope& operator=(const SwitchScope&) = delete;
    ~SwitchScope() { (m_tools.*m_change)(!m_on); }

private:
    JobTools& m_tools;
    Switch m_change;
    bool m_on;
};

} // namespace CMA
