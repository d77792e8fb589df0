#include "cma/assistant/contentswork.h"

#include "cma/assistant/generalstatemanagementtool.h"
#include "cma/jobs/multistore.h"
#include "cma/jobs/systemjobs.h"
#include "cma/jobs/waveformreflect.h"
#include "cma/models/coremodel.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

using Block = ModelParams<std::uint8_t>;

enum PowerOnMode : std::uint8_t {
    PowerOn_Performance,
    PowerOn_VoiceUser1,
    PowerOn_VoicePreset1,
    PowerOn_VoiceGm,
    PowerOn_Master,
    PowerOn_Multi,
};

void selectFirstProgram(Block& block, BankSelect bank, bool force) {
    block.write(ProgramSelector::Msb, bank.msb, force);
    block.write(ProgramSelector::Lsb, bank.lsb, force);
    block.write(ProgramSelector::ProgramNumber, 0, force);
}

BankSelect voiceBankOf(std::uint8_t powerOnMode) {
    switch (powerOnMode) {
    case PowerOn_VoiceUser1:
        return voiceBankSelTable[8];
    case PowerOn_VoicePreset1:
        return voiceBankSelTable[0];
    default:
        return voiceBankSelTable[14]; // GM
    }
}

} // namespace

ContentsWork::ContentsWork(EvtSrv::EventPortManager* manager, const char* portName)
    : Work(manager, portName) {}

ContentsWork::~ContentsWork() {
    if (!m_coreModel) return;
    auto* additional = m_coreModel->getAdditionalModel();
    additional->utility.param8.removeUpdater(&m_listener, false);
    additional->multi.param8.removeUpdater(&m_listener, false);
}

void ContentsWork::initialize(GeneralStateManagementTool* generalState, CoreModel* coreModel,
                              SystemReflect* systemReflect, UserWaveformReload* waveformReload,
                              JobMixStore* multiStore) {
    if (m_coreModel) return;
    m_generalState = generalState;
    m_coreModel = coreModel;
    m_systemReflect = systemReflect;
    m_waveformReload = waveformReload;
    m_multiStore = multiStore;
    auto* additional = m_coreModel->getAdditionalModel();
    additional->utility.param8.addUpdater(&m_listener, false, ModelSrv::ModelPartIndex_All);
    additional->multi.param8.addUpdater(&m_listener, false, ModelSrv::ModelPartIndex_All);
}

void ContentsWork::postCopyVoiceInMultiStore() {
    if (m_multiStore) m_multiStore->completeMixStore();
}

void ContentsWork::postLoadSystem(const char* path, ContSrv::_LoadSystemType type) {
    if (!m_coreModel) return;
    m_systemReflect->loadSystemFile(path);
    if (type != ContSrv::LoadSystemType_Factory) return;
    resetSelections();
    executePowerOnMode(true);
}

void ContentsWork::resetSelections() {
    auto& additional = *m_coreModel->getAdditionalModel();
    for (const auto element : {ProgramSelector::Msb, ProgramSelector::Lsb, ProgramSelector::ProgramNumber})
        additional.voice.param8.writeDefault(element, false);
    for (const auto element : {ProgramSelector::Msb, ProgramSelector::Lsb, ProgramSelector::CurrentNumber})
        additional.performance.param8.writeDefault(element, false);

    // Without telling the server, as nobody has selected this multi.
    auto& multi = additional.multi.param8;
    multi.removeUpdater(&m_listener, false);
    multi.writeDefault(ADD::MultiParam8::CurrentNumber, false);
    multi.addUpdater(&m_listener, false, ModelSrv::ModelPartIndex_All);

    additional.demo.param8.writeDefault(ADD::DemoParam8::ProgramNumber, false);
    additional.master.enableUpdate(true);
    additional.master.param8.writeDefault(ADD::MasterParam8::CurrentNumber, false);
    for (std::uint16_t i = ADD::MasterParam8::BackupVoiceBankSelectMsb;
         i <= ADD::MasterParam8::BackupMultiProgramNumber; ++i)
        additional.master.param8.writeDefault(i, false);
    additional.bypass.param8.initialize(false);
    additional.remote.param8.writeDefault(ADD::RemoteParam8::ControlTemplateNumber, true);
}

// Selects the first program of the mode. Another mode is asked for first, which takes a state machine.
void ContentsWork::executePowerOnMode(bool loaded) {
    if (!m_coreModel) return;
    auto& additional = *m_coreModel->getAdditionalModel();
    const auto mode = m_coreModel->getSystemModel()->system.param8.value(SystemParam8::PowerOnMode);
    switch (mode) {
    case PowerOn_Master:
        if (!m_generalState->isStateMaster())
            m_generalState->changeStateMasterOn(false);
        else if (!loaded)
            additional.master.param8.writeDefault(ADD::MasterParam8::ProgramNumber, true);
        break;
    case PowerOn_Performance:
        if (!m_generalState->isStatePerformance())
            m_generalState->changeStatePerformance(false);
        else if (loaded)
            selectFirstProgram(additional.performance.param8, multiBankSelTable[0], true);
        break;
    case PowerOn_Multi:
        if (!m_generalState->isStateMulti())
            m_generalState->changeStateMulti(false);
        else if (loaded)
            additional.multi.param8.write(ADD::MultiParam8::ProgramNumber, 0, true);
        break;
    default:
        if (!m_generalState->isStateVoice()) {
            selectFirstProgram(additional.voice.param8, voiceBankOf(mode), false);
            m_generalState->changeStateVoice(false);
        } else if (loaded) {
            selectFirstProgram(additional.voice.param8, voiceBankOf(mode), true);
        }
    }
}

void ContentsWork::postLoadWaveform() {
    if (m_waveformReload) m_waveformReload->reloadUserWaveforms();
}

// The instrument gets the user's arpeggio types again, as what they name is there only now.
void ContentsWork::postLoadArpeggio() {
    if (!m_coreModel) return;
    constexpr std::uint16_t FirstUserType = 0x2000;
    std::uint16_t partSum = 0;
    if (m_generalState->isStateVoice()) partSum = 1;
    if (m_generalState->isStateMulti() || m_generalState->isStateDemo()) partSum = 16;
    for (std::uint16_t part = 0; part < partSum; ++part) {
        auto& types = m_coreModel->getArpeggioModel()->parts.getElement(part)->param16;
        for (std::uint16_t i = 0; i < 5; ++i)
            if (const auto type = types.value(i); type >= FirstUserType) types.write(i, type, true);
    }
}

void ContentsWork::Listener::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                    std::uint16_t element) {
    auto& additional = *m_owner.m_coreModel->getAdditionalModel();
    if (part == &additional.utility.param8 && element == ADD::UtilityParam8::PowerOnModeTrigger)
        m_owner.executePowerOnMode(false);
    if (part == &additional.multi.param8 && element == ADD::MultiParam8::CurrentNumber &&
        m_owner.m_generalState->isStateMulti())
        m_owner.setCurrentMultiNumber(ContSrv::ContType_Multi, value);
}

} // namespace CMA
