/*
 * Keeps a set of models that come into being when first asked for, and puts them into starting
 * states. The getters go through create or, for voices, through m_voices, where each new voice
 * also has its type watched. For the multi and the voices, the first initialization is kept as an
 * image of the memory and later ones copy it back. Changes that depend on the mode follow after
 * that, so they aren't part of the image.
 */
#include "cma/models/temporarycoremodel.h"

#include "cma/models/voicetypechangeupdater.h"
#include "cma/tables/elements.h"

#include <algorithm>

namespace CMA {

namespace {

template <typename Initialize>
void putInitialValues(ModelSrv::ModelRoot& model, std::vector<std::uint8_t>& image, Initialize initialize) {
    constexpr auto All = ModelSrv::ModelPartIndex_All;
    auto* memory = static_cast<std::uint8_t*>(model.getMemory(All));
    // Copying bytes bypasses the blocks' writes: nothing is corrected or announced. The image must
    // come from a model with the same layout.
    if (!image.empty()) {
        std::ranges::copy(image, memory);
        return;
    }
    std::fill_n(memory, model.getMemorySize(All), 0); // what another program left where this one has nothing
    initialize();
    // Taken only after initialize has filled the memory, so an image that isn't empty is complete.
    image.assign(memory, memory + model.getMemorySize(All));
}

} // namespace

TemporaryCoreModel::TemporaryCoreModel(EvtSrv::EventPortManager* manager, const CoreModelSpec& spec)
    : m_manager(manager), m_spec(spec), m_voices(manager, spec.voice, false),
      m_voiceTypeChange(std::make_unique<VoiceTypeChangeUpdater>(m_voices)) {}

// Defaulted here because deleting the VoiceTypeChangeUpdater needs its full type, which this
// source includes.
TemporaryCoreModel::~TemporaryCoreModel() = default;

template <typename Model, typename... Arguments>
Model* TemporaryCoreModel::create(ModelPtr<Model>& model, const Arguments&... arguments) {
    // A model is started once, when it is made. It stays owned by the pointer passed in; callers
    // get a plain pointer to it.
    if (!model) {
        model.reset(new Model(m_manager, arguments...));
        model->start(false);
    }
    return model.get();
}

MultiParameterModel* TemporaryCoreModel::getMultiModel() {
    return create(m_multi, m_spec.multi);
}

VoiceParameterModel* TemporaryCoreModel::getVoiceModel(std::uint16_t part) {
    // Must be asked before parts(part), after which the voice is there in any case. Thus a voice
    // is watched once, however often it is fetched.
    const bool exists = m_voices.contains(part);
    auto* voice = m_voices.parts(part);
    if (!exists) m_voiceTypeChange->watch(voice->common.type);
    return voice;
}

VoiceParameterModel* TemporaryCoreModel::getMetronomeModel() {
    // A voice model outside m_voices, so its type isn't watched.
    return create(m_metronome, VoiceParameterModel::MetronomePart, m_spec.metronome);
}

WaveParameterModel* TemporaryCoreModel::getWaveformModel() {
    return create(m_wave, m_spec.wave);
}

ArpeggioParameterModel* TemporaryCoreModel::getArpeggioModel() {
    return create(m_arpeggio);
}

SystemParameterModel* TemporaryCoreModel::getSystemModel() {
    return create(m_system, m_spec.system);
}

MasterParameterModel* TemporaryCoreModel::getMasterModel() {
    return create(m_master, m_spec.master);
}

RemoteParameterModel* TemporaryCoreModel::getRemoteModel() {
    return create(m_remote, m_spec.remote);
}

AdditionalParameterModel* TemporaryCoreModel::getAdditionalModel() {
    return create(m_additional);
}

InsertionUnitManagementTool* TemporaryCoreModel::getInsertionUnitManagementTool() {
    // Built from the switches as they stand at the first call; later calls return the same tool
    // without reading them again.
    if (m_insertionUnits) return m_insertionUnits.get();
    using MultiPartParam8::InsertionSwitch;
    m_insertionUnits = std::make_unique<InsertionUnitManagementTool>();
    auto* multi = getMultiModel();
    // Lower parts come first. With parts 0, 2 and 5 switched on and two free units, 0 and 2 get
    // them and 5 goes without.
    for (std::uint16_t part = 0; part < multi->getPartSum(); ++part) {
        std::uint8_t unit = 0;
        const bool switchedOn = multi->parts.getElement(part)->param8.value(InsertionSwitch) == 1;
        if (switchedOn && m_insertionUnits->findFreeUnit(unit)) m_insertionUnits->setUnitPart(unit, part);
    }
    return m_insertionUnits.get();
}

void TemporaryCoreModel::enableVoiceTypeChange(bool enable) {
    m_voiceTypeChange->enable(enable);
}

MultiParameterModel& TemporaryCoreModel::initializeMulti(std::uint32_t mode) {
    auto& multi = *getMultiModel();
    putInitialValues(multi, m_initialMulti, [&] { multi.initialize(false); });
    const bool isVoice = mode == StmcSrv::StateTyp_GeneralVoice;
    if (!isVoice && mode != StmcSrv::StateTyp_GeneralPerformance) return multi;
    // In voice mode only part 0 keeps its insertion switch, in performance mode the first
    // PerformancePartSum parts do. Other modes have returned above with the plain initial values.
    for (std::uint16_t part = isVoice ? 1 : MultiParameterModel::PerformancePartSum;
         part < multi.getPartSum(); ++part)
        multi.parts.getElement(part)->param8.write(MultiPartParam8::InsertionSwitch, 0);
    multi.audioInputParts.getElement(0)->param8.write(AudioInputPartParam8::InsertionSwitch, 1);
    return multi;
}

VoiceParameterModel& TemporaryCoreModel::initializeVoice(std::uint16_t part, std::uint8_t voiceType) {
    auto& voice = *getVoiceModel(part);
    // One image per voice type serves all parts, so what initialize writes may depend on the type
    // but not on the part.
    putInitialValues(voice, m_initialVoices[voiceType], [&] { voice.initialize(voiceType); });
    return voice;
}

ArpeggioParameterModel& TemporaryCoreModel::initializeArpeggio() {
    auto& arpeggio = *getArpeggioModel();
    arpeggio.initialize(false, false, false);
    return arpeggio;
}

ArpeggioParameterModel& TemporaryCoreModel::initializeArpeggio(std::uint16_t part, std::uint8_t voiceType) {
    auto& arpeggio = *getArpeggioModel();
    arpeggio.common.initialize(false);
    // Switches off every part, the wanted one included, so that one has to be initialized after
    // the loop. The others keep the rest of their values.
    for (std::uint16_t i = 0; i < arpeggio.getPartSum(); ++i)
        arpeggio.parts.getElement(i)->param8.write(ArpeggioPartParam8::Switch, 0);
    arpeggio.parts.getElement(part)->initialize(voiceType, false);
    // Has to follow common.initialize, which would otherwise replace it with the default.
    arpeggio.common.param8.write(ArpeggioCommonParam8::Switch, 1);
    return arpeggio;
}

} // namespace CMA
