#pragma once

#include "cma/models/coremodel.h"

namespace CMA {

// Switches a group of the models' updaters off for as long as it lives.
class SwitchedOff {
public:
    using Switch = void (CoreModel::*)(bool);

    SwitchedOff(CoreModel& models, Switch enable) : m_models(models), m_enable(enable) {
        (m_models.*m_enable)(false);
    }
    SwitchedOff(const SwitchedOff&) = delete;
    SwitchedOff& operator=(const SwitchedOff&) = delete;
    ~SwitchedOff() { (m_models.*m_enable)(true); }

private:
    CoreModel& m_models;
    Switch m_enable;
};

} // namespace CMA
