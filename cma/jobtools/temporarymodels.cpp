/*
 * Makes a second set of models beside the live ones, gives access to its members and brings them
 * to their initial state. createTemporaryModel takes the sizes from the live models, and its
 * caller keeps the set until destroyTemporaryModel. The getters turn a null set into a null model,
 * and the init methods rely on that: they fetch the model, initialize it if there is one and
 * return it.
 */
#include "cma/jobtools/jobtools.h"
#include "cma/models/temporarycoremodel.h"
#include "cma/tables/elements.h"
#include "syssrv/stmcsrv/states.h"

namespace CMA {

// The caller owns the result and has to give it back to destroyTemporaryModel.
TemporaryCoreModel* JobTools::createTemporaryModel() {
    auto& multi = *getMultiModel();
    const auto& voices = *getVoiceModels();
    auto& wave = *getWaveformModel();
    auto& system = *getSystemModel();
    CoreModelSpec spec;
    // All sums come from the live models, so that the set has the same number of parts, elements
    // and zones as they have.
    spec.multi = {multi.getPartSum(), multi.getAudioInputPartSum(), multi.getInsertionEffectSum()};
    spec.voice = {voices.getPartSum(), voices.getInsBlockSum(), voices.getElementSum()};
    spec.wave = {wave.getPartSum(), wave.getElementSum(), wave.getKeybankSum()};
    spec.system.audioInputPartSum = system.getAudioInputPartSum();
    spec.system.microTuningSum = system.getMicroTuningSum();
    spec.master = {getMasterModel()->getZoneSum()};
    spec.remote = {getRemoteModel()->getControllerSum()};
    return new TemporaryCoreModel(m_manager, spec);
}

// A null set is allowed, as delete does nothing with it. Pointers got from the set must not be
// used after this.
void JobTools::destroyTemporaryModel(TemporaryCoreModel* set) {
    delete set;
}

MultiParameterModel* JobTools::getTemporaryMultiModel(TemporaryCoreModel* set) {
    return set ? set->getMultiModel() : nullptr;
}
VoiceParameterModel* JobTools::getTemporaryVoiceModel(TemporaryCoreModel* set, std::uint16_t part) {
    // The metronome has a model apart from the numbered voices, so its part number is caught
    // before the range test. Higher numbers give null.
    if (part == VoiceParameterModel::MetronomePart) return getTemporaryMetronomeModel(set);
    return set && part < VoiceParameterModel::MetronomePart ? set->getVoiceModel(part) : nullptr;
}
VoiceParameterModelMap* JobTools::getTemporaryVoiceModels(TemporaryCoreModel* set) {
    return set ? set->getVoiceModels() : nullptr;
}
VoiceParameterModel* JobTools::getTemporaryMetronomeModel(TemporaryCoreModel* set) {
    return set ? set->getMetronomeModel() : nullptr;
}
WaveParameterModel* JobTools::getTemporaryWaveformModel(TemporaryCoreModel* set) {
    return set ? set->getWaveformModel() : nullptr;
}
ArpeggioParameterModel* JobTools::getTemporaryArpeggioModel(TemporaryCoreModel* set) {
    return set ? set->getArpeggioModel() : nullptr;
}
SystemParameterModel* JobTools::getTemporarySystemModel(TemporaryCoreModel* set) {
    return set ? set->getSystemModel() : nullptr;
}
MasterParameterModel* JobTools::getTemporaryMasterModel(TemporaryCoreModel* set) {
    return set ? set->getMasterModel() : nullptr;
}
RemoteParameterModel* JobTools::getTemporaryRemoteModel(TemporaryCoreModel* set) {
    return set ? set->getRemoteModel() : nullptr;
}

// A program of voice or performance mode has the insertion effects of its own parts, and that of the A/D
// input.
MultiParameterModel* JobTools::initTemporaryMultiModel(TemporaryCoreModel* set, std::uint32_t state) {
    if (!set) return nullptr;
    // The whole multi is initialized first, as the switches written below are exceptions to that
    // initial state. In the other states it is returned just so.
    auto* multi = set->initializeMulti();
    const bool isVoice = state == StmcSrv::StateTyp_GeneralVoice;
    if (!isVoice && state != StmcSrv::StateTyp_GeneralPerformance) return multi;
    // A voice has only part 0 to itself and a performance parts 0 to 3. From there on the
    // insertion switches are turned off, while those of the program's own parts stay as
    // initialized.
    for (std::uint16_t part = isVoice ? 1 : 4; part < multi->getPartSum(); ++part)
        multi->parts.getElement(part)->param8.write(MultiPartParam8::InsertionSwitch, 0);
    multi->audioInputParts.getElement(0)->param8.write(AudioInputPartParam8::InsertionSwitch, 1);
    return multi;
}

VoiceParameterModel* JobTools::initTemporaryVoiceModel(TemporaryCoreModel* set, std::uint16_t part,
                                                       bool normalVoice) {
    // Only the numbered voices are initialized here. The metronome's model is returned as it
    // stands, and a part beyond it gives null.
    if (!set || part >= VoiceParameterModel::MetronomePart) return getTemporaryVoiceModel(set, part);
    return set->initializeVoice(part, normalVoice ? VoiceParameterModel::NormalVoice
                                                  : VoiceParameterModel::DrumVoice);
}

VoiceParameterModelMap* JobTools::initTemporaryVoiceModels(TemporaryCoreModel* set) {
    auto* voices = getTemporaryVoiceModels(set);
    if (voices) voices->initialize();
    return voices;
}

VoiceParameterModel* JobTools::initTemporaryMetronomeModel(TemporaryCoreModel* set) {
    auto* metronome = getTemporaryMetronomeModel(set);
    // The metronome takes no choice of type: it is always set up as a normal voice.
    if (metronome) metronome->initialize(VoiceParameterModel::NormalVoice);
    return metronome;
}

WaveParameterModel* JobTools::initTemporaryWaveformModel(TemporaryCoreModel* set) {
    auto* wave = getTemporaryWaveformModel(set);
    if (wave) wave->initialize();
    return wave;
}

ArpeggioParameterModel* JobTools::initTemporaryArpeggioModel(TemporaryCoreModel* set) {
    auto* arpeggio = getTemporaryArpeggioModel(set);
    if (arpeggio) arpeggio->initialize(false, false, false);
    return arpeggio;
}

ArpeggioParameterModel* JobTools::initTemporaryArpeggioModel(TemporaryCoreModel* set, bool singlePart,
                                                             std::uint16_t part, bool normalVoice) {
    // Without a single part the type of voice and the part number don't matter, and the whole
    // arpeggio model is initialized.
    if (!singlePart) return initTemporaryArpeggioModel(set);
    auto* arpeggio = getTemporaryArpeggioModel(set);
    // A part out of range changes nothing, yet the model is still returned. The caller can't tell
    // this from success by the pointer.
    if (!arpeggio || part >= arpeggio->getPartSum()) return arpeggio;
    arpeggio->common.initialize(false);
    // All parts are switched off, so that no other part plays along with the chosen one.
    for (std::uint16_t i = 0; i < arpeggio->getPartSum(); ++i)
        arpeggio->parts.getElement(i)->param8.write(ArpeggioPartParam8::Switch, 0);
    // Comes after the loop, which would otherwise write 0 over a switch set here. Apart from their
    // switch, the other parts keep their contents.
    arpeggio->parts.getElement(part)->initialize(
        normalVoice ? VoiceParameterModel::NormalVoice : VoiceParameterModel::DrumVoice, false);
    // Written after the common block was initialized above, so that its initial state can't undo
    // it.
    arpeggio->common.param8.write(ArpeggioCommonParam8::Switch, 1);
    return arpeggio;
}

SystemParameterModel* JobTools::initTemporarySystemModel(TemporaryCoreModel* set) {
    auto* system = getTemporarySystemModel(set);
    if (system) system->initialize(false);
    return system;
}

MasterParameterModel* JobTools::initTemporaryMasterModel(TemporaryCoreModel* set) {
    auto* master = getTemporaryMasterModel(set);
    if (master) master->initialize(false);
    return master;
}

RemoteParameterModel* JobTools::initTemporaryRemoteModel(TemporaryCoreModel* set) {
    auto* remote = getTemporaryRemoteModel(set);
    if (remote) remote->initialize(false);
    return remote;
}

} // namespace CMA
