/*
 * Reacts to what the content server has loaded and to writes into the additional model, and brings
 * selections and mode back to a defined start. The server's post calls come in from one side, the
 * listener's update from the other, and both meet in executePowerOnMode. Its flag says which side
 * asked, as a load has to select a program even where the mode is already right. Everything works
 * on m_tools, which initialize sets before it adds the listener.
 */
#include "cma/assistant/contentswork.h"

#include "cma/jobs/settings.h"
#include "cma/jobs/stores.h"
#include "cma/jobs/voices.h"
#include "cma/tables/elements.h"

namespace CMA {

namespace {

using Block = ModelParams<std::uint8_t>;

// The order counts: executePowerOnMode compares these values, from 0 to 5, with the stored
// PowerOnMode parameter.
enum PowerOnMode : std::uint8_t {
    PowerOn_Performance,
    PowerOn_VoiceUser1,
    PowerOn_VoicePreset1,
    PowerOn_VoiceGm,
    PowerOn_Master,
    PowerOn_Multi,
};

// The bank is written before the program number, so anyone who acts on the program number and
// reads the block finds the new bank there.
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
    // Also takes values above PowerOn_Multi, since executePowerOnMode sends here whatever its own
    // cases don't name.
    default:
        return voiceBankSelTable[14]; // GM
    }
}

} // namespace

ContentsWork::ContentsWork(EvtSrv::EventPortManager* manager, const char* portName)
    : Work(manager, portName) {}

ContentsWork::~ContentsWork() {
    // Without initialize no updater was added. Otherwise both must go now, as the listener is a
    // member and ends with this object.
    if (!m_tools) return;
    auto* additional = m_tools->getAdditionalModel();
    additional->utility.param8.removeUpdater(&m_listener, false);
    additional->multi.param8.removeUpdater(&m_listener, false);
}

void ContentsWork::initialize(JobTools& tools, MultiStore& multiStore) {
    // A second call changes nothing, so the listener is not added twice and the first tools stay
    // in use.
    if (m_tools) return;
    m_tools = &tools;
    m_multiStore = &multiStore;
    auto* additional = m_tools->getAdditionalModel();
    additional->utility.param8.addUpdater(&m_listener, false, ModelSrv::ModelPartIndex_All);
    additional->multi.param8.addUpdater(&m_listener, false, ModelSrv::ModelPartIndex_All);
}

void ContentsWork::postCopyVoiceInMultiStore() {
    if (m_multiStore) m_multiStore->complete();
}

void ContentsWork::postLoadSystem(const char* path, ContSrv::_LoadSystemType type) {
    if (!m_tools) return;
    loadSystem(*m_tools, path);
    // Other load types end here and keep the user's selections and mode.
    if (type != ContSrv::LoadSystemType_Factory) return;
    // The defaults come first, so that the program chosen by the power-on mode is not overwritten
    // by them.
    resetSelections();
    executePowerOnMode(true);
}

// Needs m_tools, which postLoadSystem has checked.
void ContentsWork::resetSelections() {
    auto& additional = *m_tools->getAdditionalModel();
    for (const auto element : {ProgramSelector::Msb, ProgramSelector::Lsb, ProgramSelector::ProgramNumber})
        additional.voice.param8.writeDefault(element, false);
    for (const auto element : {ProgramSelector::Msb, ProgramSelector::Lsb, ProgramSelector::CurrentNumber})
        additional.performance.param8.writeDefault(element, false);

    // Without telling the server, as nobody has selected this multi.
    auto& multi = additional.multi.param8;
    // With the listener in place, the default number would reach setCurrentMultiNumber whenever
    // the instrument is in multi mode.
    multi.removeUpdater(&m_listener, false);
    multi.writeDefault(ADD::MultiParam8::CurrentNumber, false);
    multi.addUpdater(&m_listener, false, ModelSrv::ModelPartIndex_All);

    additional.demo.param8.writeDefault(ADD::DemoParam8::ProgramNumber, false);
    additional.master.enableUpdate(true);
    additional.master.param8.writeDefault(ADD::MasterParam8::CurrentNumber, false);
    // Relies on the backup elements having consecutive numbers between these two, both included.
    for (std::uint16_t i = ADD::MasterParam8::BackupVoiceBankSelectMsb;
         i <= ADD::MasterParam8::BackupMultiProgramNumber; ++i)
        additional.master.param8.writeDefault(i, false);
    additional.bypass.param8.initialize(false);
    additional.remote.param8.writeDefault(ADD::RemoteParam8::ControlTemplateNumber, true);
}

// Selects the first program of the mode. Another mode is asked for first, which takes a state machine.
void ContentsWork::executePowerOnMode(bool loaded) {
    if (!m_tools) return;
    auto& additional = *m_tools->getAdditionalModel();
    auto& state = m_tools->getGeneralStateTool();
    const auto mode = m_tools->getSystemModel()->system.param8.value(SystemParam8::PowerOnMode);
    // Done before the mode is looked at, so remote ends even if the wanted mode is already on.
    if (state.isStateRemote()) state.changeStateRemoteOff(false);
    switch (mode) {
    case PowerOn_Master:
        if (!state.isStateMaster())
            state.changeStateMasterOn(false);
        else if (!loaded)
            additional.master.param8.writeDefault(ADD::MasterParam8::ProgramNumber, true);
        break;
    case PowerOn_Performance:
        if (!state.isStatePerformance())
            state.changeStatePerformance(false);
        else if (loaded)
            selectFirstProgram(additional.performance.param8, multiBankSelTable[0], true);
        break;
    case PowerOn_Multi:
        if (!state.isStateMulti())
            state.changeStateMulti(false);
        else if (loaded)
            additional.multi.param8.writeAnyway(ADD::MultiParam8::ProgramNumber, 0);
        break;
    default:
        if (!state.isStateVoice()) {
            // On the way into voice mode the selection is written first, so it is in place when
            // the change is asked for. Mode 2, for example, takes voiceBankSelTable[0] and program
            // 0.
            selectFirstProgram(additional.voice.param8, voiceBankOf(mode), false);
            state.changeStateVoice(false);
        } else if (loaded) {
            selectFirstProgram(additional.voice.param8, voiceBankOf(mode), true);
        }
    }
}

void ContentsWork::postLoadWaveform() {
    if (m_tools) reloadUserWaveforms(*m_tools);
}

// The instrument gets the user's arpeggio types again, as what they name is there only now. In performance
// mode it doesn't.
void ContentsWork::postLoadArpeggio() {
    if (!m_tools) return;
    constexpr std::uint16_t FirstUserType = 0x2000;
    if (m_tools->isStatePerformance()) return;
    for (std::uint16_t part = 0; part < m_tools->getGeneralStateTool().partSum(); ++part) {
        auto& types = m_tools->getArpeggioModel()->parts.getElement(part)->param16;
        // Each part has five types. A type of 0x2003 is written back with its own value just to
        // pass it on, while 0x1FFF is below the user range and is left alone.
        for (std::uint16_t i = 0; i < 5; ++i)
            if (const auto type = types.value(i); type >= FirstUserType) types.writeAnyway(i, type);
    }
}

void ContentsWork::Listener::update(ModelSrv::ModelPart* part, const std::uint8_t& value,
                                    std::uint16_t element) {
    // m_tools needs no check here, because the listener is added only after it has been set.
    auto& additional = *m_owner.m_tools->getAdditionalModel();
    // The block is compared as well as the element, since element numbers are counted per block
    // and may coincide.
    if (part == &additional.utility.param8 && element == ADD::UtilityParam8::PowerOnModeTrigger)
        m_owner.executePowerOnMode(false);
    if (part == &additional.multi.param8 && element == ADD::MultiParam8::CurrentNumber &&
        m_owner.m_tools->isStateMulti())
        m_owner.setCurrentMultiNumber(ContSrv::ContType_Multi, value);
}

} // namespace CMA
