#pragma once

#include "cma/models/temporarycoremodel.h"
#include "factory/invented/templates.h"
#include "factory/maker/voices.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Factory {

// Makes programs as the instrument stores them, each from the initial one.
class ProgramMaker {
public:
    using Content = std::vector<std::uint8_t>;

    Content makeVoice(const Voice& voice);
    // Its parts play preset voices.
    Content makeMulti(const invented::Template& plan, std::uint32_t number, std::span<const Voice> presets);

private:
    void setArpeggios(const Voice& voice);

    EvtSrv::EventPortManager m_manager{EvtSrv::ConBehave_DirectOnly};
    CMA::TemporaryCoreModel m_models{&m_manager, CMA::instrumentModelSpec};
};

} // namespace Factory
