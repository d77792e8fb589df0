/*
 * Builds the object graph behind Assistant, connects its parts, and takes it down again in a fixed
 * order. The core model comes first, then the tools that send, the jobs, the link and the
 * updaters, since each stage is handed pointers or references to earlier ones. After that the
 * change updaters and program selectors are attached to the models, and the models get their start
 * values. The destructor detaches the selectors before anything else goes. Most of the remaining
 * methods pass calls on to the core model or the send tools.
 */
#include "cma/assistant/assistant.h"

#include "cma/assistant/assignableknobs.h"
#include "cma/assistant/contentswork.h"
#include "cma/assistant/editorstate.h"
#include "cma/assistant/ostramonitormanagementtool.h"
#include "cma/assistant/systemexclusiveholder.h"
#include "cma/jobs/jobs.h"
#include "cma/jobs/modelupdaters.h"
#include "cma/jobs/settings.h"
#include "cma/jobs/voiceinit.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/coremodelserver.h"
#include "cma/models/deviceidmanagementtool.h"
#include "cma/tables/elements.h"
#include "cma/updaters/instrumentlink.h"
#include "cma/updaters/parametersender.h"
#include "cma/updaters/sendmessagebridge.h"
#include "cma/updaters/sendmessagetools.h"
#include "cma/updaters/tonegenerator.h"

#include <string_view>

namespace CMA {

namespace {

// Given to both monitors. They are ticked once per call of cycleOstraMonitoring, so the number
// counts those calls and is no time by itself.
constexpr std::uint8_t TicksBetweenReadings = 50; // of the effects' meters

} // namespace

// The order of the members matters: the sender and the editor state take a reference to the tone
// generator, so it must be built before them and destroyed after them.
struct Assistant::Updaters {
    // Calls getLink(), which dereferences m_link, so the link must exist before this struct is
    // made.
    Updaters(Assistant& assistant, SysExMessageBuffer& buffer)
        : toneGenerator(assistant.getLink()), sender(assistant.getLink(), toneGenerator, buffer),
          knobs(assistant), editorState(assistant, toneGenerator) {}

    ToneGenerator toneGenerator;
    ParameterSender sender;
    AssignableKnobs knobs;
    EditorState editorState;
};

// The initializers run in the order in which the header declares the members. m_deviceId reads the
// system model through m_coreModel, and m_sendTools takes the pointer held by m_deviceId, so
// moving these declarations would hand over something that does not exist yet.
Assistant::Assistant(EvtSrv::EventPortManager* manager, const CoreModelSpec& spec, SendMessageBridge* bridge,
                     StmcSrv::StateMachine* general, StmcSrv::StateMachine* master,
                     StmcSrv::StateMachine* remote, bool ownsBridge)
    : EventPort(manager), m_coreModel(std::make_unique<CoreModelServer>(manager, spec)),
      m_work(std::make_unique<ContentsWork>(manager, ContSrv::cmsName)),
      m_generalState(manager, general, master, remote, StmcSrv::StateTyp_GeneralMain),
      m_receivedControl(spec.voice.partSum),
      m_deviceId(std::make_unique<DeviceIdManagementTool>(getSystemModel())), m_bridge(bridge),
      m_sendTools(
          std::make_unique<SendMessageTools>(bridge, &m_actionState, &m_receivedControl, m_deviceId.get())),
      m_systemExclusive(std::make_unique<SystemExclusiveHolder>()), m_ownsBridge(ownsBridge) {
    makePublic(CmaEventPortName, nullptr);

    // The job tools keep to raw pointers into this object, and the jobs get a reference to the job
    // tools. Hence they are built in this order and reset in the opposite one.
    m_jobTools =
        std::make_unique<JobTools>(m_coreModel.get(), m_sendTools.get(), &m_generalState, &m_actionState,
                                   &m_groupId, &m_receivedControl, m_work.get(), manager);
    m_jobs = std::make_unique<Jobs>(*m_jobTools);
    // The link gets m_parameterBankSelects, not m_bankSelects: banks chosen by parameter changes
    // are held apart from those that wait for a program change message.
    m_link =
        std::make_unique<InstrumentLink>(*m_coreModel, m_generalState, m_groupId, m_actionState, *m_deviceId,
                                         *m_sendTools, *m_bridge, m_receivedControl, m_parameterBankSelects);
    m_updaters = std::make_unique<Updaters>(*this, m_sysExBuffer);
    for (const auto element : {ADD::SystemParam8::AudioVolume, ADD::SystemParam8::AdInputSwitch}) {
        auto& system = getAdditionalModel()->system.param8;
        system.requestUpdateToServer(system.getRoot(), element, false, nullptr);
    }
    createChangeUpdaters();
    m_deviceId->registerToModel();
    m_work->initialize(*m_jobTools, m_jobs->multiStore());
    for (std::uint16_t unit = 0; unit < 2; ++unit)
        m_monitors.push_back(std::make_unique<OstraMonitorManagementTool>(
            *m_sendTools, m_generalState, *m_coreModel, unit, TicksBetweenReadings));
    // The blocks are given the address of a member of this object, not an object of their own, so
    // each registration here needs its removal in the destructor.
    forEachProgramSelection([](ModelParams<std::uint8_t>& block, BankSelectManagementTool& received) {
        block.addUpdater(&received, false, ModelSrv::ModelPartIndex_All);
    });
    initializeVoices();
    loadRemote(*m_jobTools,
               getAdditionalModel()->remote.param8.value(ADD::RemoteParam8::ControlTemplateNumber));
    getAdditionalModel()->system.param8.writeAnyway(ADD::SystemParam8::AudioPlaySwitch, 1);
    constexpr std::uint8_t SystemCommand = 1;
    m_sendTools->sendTgiSystemSwitch(SystemCommand, 1);
    m_sendTools->sendTgiSystemSwitch(SystemCommand, 127);
}

// They come behind those that send, and carry out the requests that some parameters are.
void Assistant::createChangeUpdaters() {
    // findJob gives null for an event that no job has, and the results are dereferenced here. So
    // m_jobs must be complete by now and hold a job for each of these events; m_bulkReceivers is
    // still empty at this point. One waveform job serves both waveform updaters.
    auto& waveformReflect = *findJob(EvtTyp_ReflectOfWaveform);
    createCorrectUpdaters(*m_coreModel, m_generalState, m_groupId);
    createProgramChangeUpdaters(*m_coreModel, *findJob(EvtTyp_ReflectOfVoice), m_generalState);
    createWaveSelectChangeUpdater(*m_coreModel, waveformReflect);
    createWaveNumberChangeUpdater(*m_coreModel, waveformReflect);
    createMetronomeChangeUpdater(*m_coreModel, *findJob(EvtTyp_ReflectOfMetronome));
    createMasterChangeUpdaters(*m_coreModel, *findJob(EvtTyp_ReflectOfMaster), m_generalState);
    createRemoteChangeUpdater(*m_coreModel, *findJob(EvtTyp_ReflectOfRemote));
}

// Goes through all parts that the multi model has, without the limit of sixteen that
// forEachProgramSelection sets. Needs m_jobTools. Each part gets a normal voice first and then has
// its part switch set to 0.
void Assistant::initializeVoices() {
    for (std::uint16_t part = 0; part < getMultiModel()->getPartSum(); ++part) {
        initializeVoice(*m_jobTools, part, VoiceParameterModel::NormalVoice);
        getMultiModel()->parts.getElement(part)->param8.writeAnyway(MultiPartParam8::PartSwitch, 0);
    }
}

// The body does by hand what the order of the members would not: the selectors leave the models
// while both still exist, then the objects that refer to others go before those they refer to.
Assistant::~Assistant() {
    forEachProgramSelection([](ModelParams<std::uint8_t>& block, BankSelectManagementTool& received) {
        block.removeUpdater(&received, false);
    });
    m_monitors.clear();
    m_updaters.reset();
    // Drops the pointers only. The jobs in this list belong to those who added them.
    m_bulkReceivers.clear();
    m_work.reset();
    m_jobs.reset();
    m_jobTools.reset();
    makeLocal(nullptr);
    // Without ownsBridge the bridge stays with the caller, who must keep it alive for as long as
    // this object lives.
    if (m_ownsBridge) delete m_bridge;
}

// Pairs each block that holds a program selection with the bank select tool for it. Constructor
// and destructor both go through here, so that what was added is also what is removed; the number
// of parts must therefore not change in between.
template <typename Operation>
void Assistant::forEachProgramSelection(Operation operation) {
    operation(getAdditionalModel()->voice.param8, m_bankSelects.voice);
    operation(getAdditionalModel()->performance.param8, m_bankSelects.performance);
    // m_bankSelects.parts is used with channels 0 to 15 only, so further parts get no tool. A
    // model with 20 parts would give 16 rounds, one with 8 parts 8.
    const auto partSum = std::min<std::uint16_t>(getMultiModel()->getPartSum(), ChannelSum);
    for (std::uint16_t part = 0; part < partSum; ++part)
        operation(getMultiModel()->parts.getElement(part)->voice, m_bankSelects.parts[part]);
}

std::uint32_t Assistant::receiveConnection(const char* clientName, EvtSrv::MemoryHolder* arg,
                                           EvtSrv::MemoryHolder* ret) {
    const auto result = EventPort::receiveConnection(clientName, arg, ret);
    // The null test must come first, since a string_view cannot be made from a null pointer. Only
    // the first connection under this name counts: once m_playerPort is set, a later one leaves
    // port and index as they are. The base class has already handled the connection, and its
    // result is returned in either case.
    if (clientName && std::string_view(clientName) == CmaToMmsEventPortName && !m_playerPort) {
        m_playerPort = this;
        m_playerClientIndex = getClientPortIndex(clientName);
        setMmsEventPort(*m_coreModel, m_playerPort, m_playerClientIndex);
    }
    return result;
}

void Assistant::cycleOstraMonitoring() {
    for (const auto& monitor : m_monitors) monitor->tick();
}

TGInterfaceBuffer* Assistant::getVoiceTgiBuffer() const {
    return m_sendTools->getVoiceTgiBuffer();
}
TGInterfaceBuffer* Assistant::getWaveformTgiBuffer() const {
    return m_sendTools->getWaveformTgiBuffer();
}
ContSrv::Work* Assistant::getWork() const {
    return m_work.get();
}

MultiParameterModel* Assistant::getMultiModel() const {
    return m_coreModel->getMultiModel();
}
VoiceParameterModel* Assistant::getVoiceModel(std::uint16_t part) const {
    return m_coreModel->getVoiceModel(part);
}
// There is one metronome model, so the argument makes no difference.
VoiceParameterModel* Assistant::getMetronomeModel(std::uint16_t) const {
    return m_coreModel->getMetronomeModel();
}
// Works only once the constructor has stored m_updaters, so the members of Updaters cannot use it
// while they are being constructed.
ParameterSender& Assistant::getSender() const {
    return m_updaters->sender;
}
VoiceParameterModelMap* Assistant::getVoiceModels() const {
    return m_coreModel->getVoiceModels();
}
WaveParameterModel* Assistant::getWaveformModel() const {
    return m_coreModel->getWaveformModel();
}
ArpeggioParameterModel* Assistant::getArpeggioModel() const {
    return m_coreModel->getArpeggioModel();
}
SystemParameterModel* Assistant::getSystemModel() const {
    return m_coreModel->getSystemModel();
}
MasterParameterModel* Assistant::getMasterModel() const {
    return m_coreModel->getMasterModel();
}
RemoteParameterModel* Assistant::getRemoteModel() const {
    return m_coreModel->getRemoteModel();
}
AdditionalParameterModel* Assistant::getAdditionalModel() const {
    return m_coreModel->getAdditionalModel();
}
InsertionUnitManagementTool* Assistant::getInsertionUnitTool() const {
    return m_coreModel->getInsertionUnitManagementTool();
}

// tgiMidiCommand puts the result into the low bits of 0x01000000: group word 11 gives 3 and so
// 0x01000003, group word 10 gives 0 and so 0x01000000. A word not listed, such as 5, gives 8. The
// value 7 does not come from here; it is kept for OwnerId_PhysicalController.
std::uint32_t Assistant::ownerIdFromGroupId(std::uint16_t groupWord) {
    switch (groupWord) {
    case 1:
    case 2:
        return 2;
    case 3:
    case 10:
    case 25:
    case 26:
    case 27:
    case 29:
        return 0;
    case 4:
        return 1;
    case 11:
    case 12:
    case 17:
    case 18:
        return 3;
    default:
        return 8;
    }
}

bool Assistant::isEnableDeviceNumber() const {
    return m_deviceId->isEnableDeviceNumber();
}
std::uint8_t Assistant::getDeviceNumber() const {
    return m_deviceId->getDeviceNumber();
}

} // namespace CMA
