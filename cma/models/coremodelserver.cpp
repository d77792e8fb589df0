/*
 * Builds the models, starts serving them and then gives the system and additional models their
 * first values. Insertion switches are set in between, which also records the part that each
 * insertion unit belongs to. Updaters are not made here; enable merely switches those that already
 * exist.
 */
#include "cma/models/coremodelserver.h"

#include "cma/models/modelnames.h"
#include "cma/tables/elements.h"

namespace CMA {

CoreModelServer::CoreModelServer(EvtSrv::EventPortManager* manager, const CoreModelSpec& spec)
    : m_multi(new MultiParameterModel(manager, spec.multi)), m_voices(manager, spec.voice, true),
      m_wave(new WaveParameterModel(manager, spec.wave)), m_arpeggio(new ArpeggioParameterModel(manager)),
      m_system(new SystemParameterModel(manager, spec.system)),
      m_master(new MasterParameterModel(manager, spec.master)),
      m_remote(new RemoteParameterModel(manager, spec.remote)),
      m_additional(new AdditionalParameterModel(manager)) {
    // The metronome's model has to be in the map before start, which fetches it from there.
    constexpr auto metronomePart = VoiceParameterModel::MetronomePart;
    m_voices.add(
        ModelPtr<VoiceParameterModel>(new VoiceParameterModel(manager, metronomePart, spec.metronome)));
    start(spec.localOnly);
    m_system->initialize(true);
    switchInsertionsOn();
    m_additional->initialize(false);
}

CoreModelServer::~CoreModelServer() = default;

void CoreModelServer::start(bool localOnly) {
    const auto startModel = [&](ModelSrv::ModelRoot& model, const char* name) {
        localOnly ? model.startAsLocalServer(name, false) : model.startAsServer(name, false, nullptr);
    };
    startModel(*m_multi, ModelName::Multi);
    localOnly ? m_voices.startAsLocalServer(ModelName::Voices, false)
              : m_voices.startAsServer(ModelName::Voices, false);
    startModel(*getMetronomeModel(), ModelName::Metronome);
    startModel(*m_wave, ModelName::Wave);
    startModel(*m_arpeggio, ModelName::Arpeggio);
    startModel(*m_system, ModelName::System);
    startModel(*m_master, ModelName::Master);
    startModel(*m_remote, ModelName::Remote);
    startModel(*m_additional, ModelName::Additional);
}

void CoreModelServer::switchInsertionsOn() {
    using MultiPartParam8::InsertionSwitch;
    // Clears the switches first, so that parts are granted insertions in ascending order,
    // independent of earlier values.
    m_multi->insertionSwitchAllOff();
    std::uint8_t unit = 0;
    for (std::uint16_t part = 0; part < m_multi->getPartSum(); ++part) {
        auto& block = m_multi->parts.getElement(part)->param8;
        block.writeDefault(InsertionSwitch, true);
        // Reads the switch back, as the write may not have left it on. Units are numbered without
        // gaps: if parts 0 and 2 end up on, they get units 0 and 1.
        if (block.value(InsertionSwitch) == 1) m_insertionUnits.setUnitPart(unit++, part);
    }
}

void CoreModelServer::enable(std::initializer_list<Updater> updaters, bool on) {
    // An empty slot is skipped and the request is not remembered, so switching off has no effect
    // on an updater that is created later.
    for (const auto updater : updaters)
        if (m_updaters[updater]) m_updaters[updater]->enable(on);
}

} // namespace CMA
