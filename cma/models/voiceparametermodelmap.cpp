/*
 * Keeps one voice model per part in a map and hands the same call on to all of them. Voices get in
 * through the constructor, through add, or through parts, which makes a missing one on demand.
 * Those that the constructor or add puts in still have to be started by one of the start methods.
 */
#include "cma/models/voiceparametermodelmap.h"

namespace CMA {

VoiceParameterModelMap::VoiceParameterModelMap(EvtSrv::EventPortManager* manager, const VoiceModelSpec& spec,
                                               bool createAll)
    : m_manager(manager), m_spec(spec) {
    // createAll sits in the loop condition, so without it not one pass is made and the map begins
    // empty.
    for (std::uint16_t part = 0; createAll && part < spec.partSum; ++part)
        add(ModelPtr<VoiceParameterModel>(new VoiceParameterModel(manager, part, spec)));
}

VoiceParameterModel* VoiceParameterModelMap::parts(std::uint16_t part) {
    if (const auto found = m_models.find(part); found != m_models.end()) return found->second.get();
    auto* model = new VoiceParameterModel(m_manager, part, m_spec);
    // The map owns the voice from here on; the plain pointer stays usable for the start and the
    // return.
    add(ModelPtr<VoiceParameterModel>(model));
    model->start(false);
    return model;
}

void VoiceParameterModelMap::add(ModelPtr<VoiceParameterModel> model) {
    // The part is read before the move, which empties the pointer. A voice already held for that
    // part is replaced.
    const auto part = model->getPart();
    m_models[part] = std::move(model);
}

void VoiceParameterModelMap::startAsServer(std::span<const char* const> names, bool dynamic) {
    for (const auto& [part, model] : m_models)
        if (part < names.size()) model->startAsServer(names[part], dynamic, nullptr);
}

void VoiceParameterModelMap::startAsLocalServer(std::span<const char* const> names, bool dynamic) {
    for (const auto& [part, model] : m_models)
        if (part < names.size()) model->startAsLocalServer(names[part], dynamic);
}

void VoiceParameterModelMap::start() {
    for (const auto& [part, model] : m_models) model->start(false);
}

void VoiceParameterModelMap::initialize() {
    for (const auto& [part, model] : m_models) model->initialize(VoiceParameterModel::NormalVoice);
}

} // namespace CMA
