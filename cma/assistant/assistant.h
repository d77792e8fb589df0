#pragma once

#include "cma/assistant/registeredparametermanagementtool.h"
#include "cma/export.h"
#include "cma/jobs/requests.h"
#include "cma/models/actionstatemanagementtool.h"
#include "cma/models/bankselectmanagementtool.h"
#include "cma/models/generalstatemanagementtool.h"
#include "cma/models/groupidmanagementtool.h"
#include "cma/models/receivedmidictrlmanagementtool.h"
#include "cma/updaters/sysexmessagebuffer.h"
#include "syssrv/evtsrv/eventport.h"

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

namespace ContSrv {
class Work;
}

namespace CMA {

class AdditionalParameterModel;
class ArpeggioParameterModel;
class ContentsWork;
class CoreModelServer;
class DeviceIdManagementTool;
struct InstrumentLink;
class InsertionUnitManagementTool;
class JobReceiver;
class JobTools;
class Jobs;
class MasterParameterModel;
class MultiParameterModel;
class OstraMonitorManagementTool;
class ParameterSender;
class RemoteParameterModel;
class SendMessageBridge;
class SendMessageTools;
class SystemExclusiveHolder;
class SystemParameterModel;
class TGInterfaceBuffer;
class VoiceParameterModel;
class VoiceParameterModelMap;
class WaveParameterModel;
struct CoreModelSpec;

// The instrument as the editor knows it: all models, what keeps them in step with the instrument, and the
// jobs on whole programs, which are asked for at the port "Port_CoreModelandAssistant".
//
// It starts no thread and takes no lock: its callers hold the memory-API lock. Results of the receive
// operations are those of ModelSrv.
class SONORAK_TARNCMA_EXPORT Assistant : public EvtSrv::EventPort {
public:
    // Who a tone-generator command speaks for.
    enum OwnerId : std::uint32_t { OwnerId_PhysicalController = 7 };

    Assistant(EvtSrv::EventPortManager* manager, const CoreModelSpec& spec, SendMessageBridge* bridge,
              StmcSrv::StateMachine* general, StmcSrv::StateMachine* master, StmcSrv::StateMachine* remote,
              bool ownsBridge);
    ~Assistant() override;

    std::uint32_t receiveMain(const char* sender, std::uint32_t eventType, EvtSrv::MemoryHolder* arg,
                              EvtSrv::MemoryHolder* ret) override;
    std::uint32_t receiveConnection(const char* clientName, EvtSrv::MemoryHolder* arg,
                                    EvtSrv::MemoryHolder* ret) override;

    SendMessageBridge* getSendMessageUnit() const { return m_bridge; }
    SendMessageTools* getSendMessageTools() const { return m_sendTools.get(); }
    TGInterfaceBuffer* getVoiceTgiBuffer() const;
    TGInterfaceBuffer* getWaveformTgiBuffer() const;
    JobTools* getJobTools() const { return m_jobTools.get(); }
    Jobs& getJobs() const { return *m_jobs; }
    // Has one of the jobs carry out a request.
    template <typename Request>
    void ask(const Request& request) {
        auto argument = argumentOf(request);
        receiveMain("", Request::event, &argument, nullptr);
    }
    // For jobs that others add and keep.
    std::vector<JobReceiver*>* getBulkReceiver() { return &m_bulkReceivers; }
    // The first job for this event.
    bool getJobReceiver(std::uint32_t eventType, std::vector<JobReceiver*>& out) const;
    ContSrv::Work* getWork() const;

    const InstrumentLink& getLink() const { return *m_link; }
    ParameterSender& getSender() const;
    MultiParameterModel* getMultiModel() const;
    VoiceParameterModel* getVoiceModel(std::uint16_t part) const;
    VoiceParameterModel* getMetronomeModel(std::uint16_t) const;
    VoiceParameterModelMap* getVoiceModels() const;
    WaveParameterModel* getWaveformModel() const;
    ArpeggioParameterModel* getArpeggioModel() const;
    SystemParameterModel* getSystemModel() const;
    MasterParameterModel* getMasterModel() const;
    RemoteParameterModel* getRemoteModel() const;
    AdditionalParameterModel* getAdditionalModel() const;
    InsertionUnitManagementTool* getInsertionUnitTool() const;

    // Output contexts; prefer a GroupIdScope.
    std::uint16_t currentGroupId() const { return m_groupId.getGroupId(); }
    void suspendOutputMidi(std::uint16_t groupId) { m_groupId.pushGroupId(groupId); }
    void resumeOutputMidi() { m_groupId.popGroupId(); }
    GroupIdManagementTool& getGroupIdTool() { return m_groupId; }
    ActionStateManagementTool& getActionStateTool() { return m_actionState; }
    GeneralStateManagementTool& getGeneralStateTool() { return m_generalState; }
    static std::uint32_t ownerIdFromGroupId(std::uint16_t groupWord);
    static std::uint32_t tgiMidiCommand(std::uint16_t groupWord) {
        return 0x01000000 | ownerIdFromGroupId(groupWord);
    }
    static std::uint32_t tgiMidiCommandOfPhyController() { return 0x01000000 | OwnerId_PhysicalController; }

    std::uint32_t currentState() const { return m_generalState.generalState(); }
    bool isStateVoice() const { return m_generalState.isStateVoice(); }
    bool isStatePerformance() const { return m_generalState.isStatePerformance(); }
    bool isStateMulti() const { return m_generalState.isStateMulti(); }
    bool isStateDemo() const { return m_generalState.isStateDemo(); }
    bool isStateMaster() const { return m_generalState.isStateMaster(); }
    void changeState(std::uint32_t state, std::uint32_t);
    void changeStateMaster(std::uint32_t state, std::uint32_t);
    void changeStateRemote(std::uint32_t state, std::uint32_t) { m_generalState.setRemoteState(state); }
    void changeStateAudio(std::uint32_t state, std::uint32_t) { m_generalState.setAudioState(state); }
    void changeStateRunning(std::uint32_t state, std::uint32_t) { m_generalState.setRunningState(state); }
    // For the state machine that has switched master off: asks for the mode that was to follow.
    std::uint32_t changeCacheStateToManager(bool) { return m_generalState.changeCacheStateToManager(); }
    void enableMultiParamCorrectAndProgramChange(bool on);

    bool isEnableDeviceNumber() const;
    std::uint8_t getDeviceNumber() const;

    // Take what arrives. The group word tells where it comes from.
    std::uint32_t receiveSystemExclusive(std::uint32_t length, const std::uint8_t* message,
                                         std::uint16_t groupWord, std::uint8_t port);
    std::uint32_t receiveSystemExclusiveOtherThanVeltrix(std::uint32_t length, const std::uint8_t* message,
                                                         std::uint16_t groupWord, std::uint8_t port);
    std::uint32_t receiveNoteOn(std::uint8_t channel, std::uint8_t key, std::uint8_t velocity,
                                std::uint16_t groupWord);
    std::uint32_t receiveNoteOff(std::uint8_t channel, std::uint8_t key, std::uint8_t velocity,
                                 std::uint16_t groupWord);
    std::uint32_t receivePitchBend(std::uint8_t channel, std::uint8_t lsb, std::uint8_t msb,
                                   std::uint16_t groupWord);
    std::uint32_t receiveAfterTouch(std::uint8_t channel, std::uint8_t pressure);
    std::uint32_t receivePolyAfter(std::uint8_t, std::uint8_t, std::uint8_t) {
        return ModelSrv::ModelRes_DoNothing;
    }
    std::uint32_t receiveSystemCommon(const std::uint8_t*, std::uint32_t, std::uint16_t) {
        return ModelSrv::ModelRes_DoNothing;
    }
    std::uint32_t receiveRealTimeMessage(std::uint8_t status, std::uint16_t groupWord);
    std::uint32_t receiveProgramChange(std::uint8_t channel, std::uint8_t program, std::uint16_t groupWord);
    std::uint32_t receiveControlChange(std::uint8_t control, std::uint8_t value, std::uint16_t groupWord,
                                       std::uint8_t channel);

    void setPartSetControl(std::uint8_t part) { m_receivedControl.setPartSetControl(part); }
    std::uint8_t getPartSetControl() const {
        return static_cast<std::uint8_t>(m_receivedControl.getPartSetControl());
    }
    // The bank select for the channel's next program change, and that of a voice which is selected by
    // parameter changes.
    BankSelectManagementTool& receivedBankSelect(std::uint8_t channel, std::uint16_t groupWord);
    BankSelectManagementTool* getBankSelectManagementTool(std::uint8_t channel);
    RegisteredParameterManagementTool& getRegisteredParameterManagementTool(std::uint8_t channel) {
        return m_parameterNumbers[channel & 0x0F];
    }
    // Whether the channel's part has this receive switch on. Only parts of multis and performances have any.
    bool isReceivedByPart(std::uint8_t channel, std::uint16_t receiveSwitch) const;

    // Time passes for the meters of the modelled effects.
    void cycleOstraMonitoring();

    // One MIDI message to the tone generator.
    void sendToTg(std::uint32_t code, int status, std::uint8_t first, std::uint8_t second);

private:
    struct Updaters;
    // What the user is shown of a job that changes what is stored.
    enum class JobProgress : std::uint8_t { Started, Succeeded, Failed };

    JobReceiver* findJob(std::uint32_t eventType) const;
    static constexpr std::uint8_t ChannelSum = 16;

    template <typename Operation>
    void forEachProgramSelection(Operation operation);
    void changeToGm();
    void createChangeUpdaters();
    void initializeVoices();
    void reportProgress(JobProgress progress);

    std::unique_ptr<CoreModelServer> m_coreModel;
    std::unique_ptr<ContentsWork> m_work;
    SysExMessageBuffer m_sysExBuffer{nullptr, 128};
    GeneralStateManagementTool m_generalState;
    ActionStateManagementTool m_actionState;
    GroupIdManagementTool m_groupId;
    ReceivedMidiCtrlManagementTool m_receivedControl;
    std::unique_ptr<DeviceIdManagementTool> m_deviceId;
    SendMessageBridge* m_bridge;
    std::unique_ptr<SendMessageTools> m_sendTools;
    std::unique_ptr<JobTools> m_jobTools;
    std::unique_ptr<Jobs> m_jobs;
    std::vector<JobReceiver*> m_bulkReceivers;
    std::unique_ptr<InstrumentLink> m_link;
    std::unique_ptr<Updaters> m_updaters;
    std::unique_ptr<SystemExclusiveHolder> m_systemExclusive;
    BankSelects m_bankSelects;
    BankSelects m_parameterBankSelects;
    std::array<RegisteredParameterManagementTool, ChannelSum> m_parameterNumbers;
    std::vector<std::unique_ptr<OstraMonitorManagementTool>> m_monitors;
    EvtSrv::EventPort* m_playerPort = nullptr;
    std::uint32_t m_playerClientIndex = 0;
    bool m_ownsBridge;
};

} // namespace CMA
