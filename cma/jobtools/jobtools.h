#pragma once

#include "cma/export.h"
#include "cma/models/coremodel.h"
#include "cma/models/generalstatemanagementtool.h"
#include "cma/models/groupidmanagementtool.h"
#include "cma/models/jobresults.h"
#include "contsrv/contenttypes.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace ContSrv {
class Data;
class DataFile;
class Work;
} // namespace ContSrv

namespace CMA {

class ActionStateManagementTool;
class ReceivedMidiCtrlManagementTool;
class SendMessageTools;
class TemporaryCoreModel;

// What every job works with: the live models, scratch sets of models, stored contents, and the switches that
// keep the models from answering while a job writes them. There is one for all jobs; it is used by one thread
// at a time.
//
// Parts count from 0; where a part 16 is allowed, it is the metronome's voice.
class SONORAK_TARNCMA_EXPORT JobTools {
public:
    JobTools(CoreModel* coreModel, SendMessageTools* sendTools, GeneralStateManagementTool* generalState,
             ActionStateManagementTool* actionState, GroupIdManagementTool* groupId,
             ReceivedMidiCtrlManagementTool* receivedControl, ContSrv::Work* work,
             EvtSrv::EventPortManager* manager)
        : m_coreModel(coreModel), m_sendTools(sendTools), m_generalState(generalState),
          m_actionState(actionState), m_groupId(groupId), m_receivedControl(receivedControl), m_work(work),
          m_manager(manager) {}
    JobTools(const JobTools&) = delete;
    JobTools& operator=(const JobTools&) = delete;

    CoreModel* getCoreModel() const { return m_coreModel; }
    SendMessageTools* getSendMessageTools() const { return m_sendTools; }
    ContSrv::Work* getWork() const { return m_work; }
    GroupIdManagementTool& getGroupIdTool() const { return *m_groupId; }
    ActionStateManagementTool& getActionStateTool() const { return *m_actionState; }
    GeneralStateManagementTool& getGeneralStateTool() const { return *m_generalState; }

    MultiParameterModel* getMultiModel() const { return m_coreModel->getMultiModel(); }
    VoiceParameterModel* getVoiceModel(std::uint16_t part) const { return m_coreModel->getVoiceModel(part); }
    ArpeggioParameterModel* getArpeggioModel() const { return m_coreModel->getArpeggioModel(); }
    SystemParameterModel* getSystemModel() const { return m_coreModel->getSystemModel(); }
    MasterParameterModel* getMasterModel() const { return m_coreModel->getMasterModel(); }
    RemoteParameterModel* getRemoteModel() const { return m_coreModel->getRemoteModel(); }
    AdditionalParameterModel* getAdditionalModel() const { return m_coreModel->getAdditionalModel(); }
    // A scratch set, as large as the live one. Its models are made when they are first asked for.
    std::unique_ptr<TemporaryCoreModel> createTemporaryModel();

    std::uint32_t currentState() const { return m_generalState->generalState(); }
    bool isStateVoice() const { return m_generalState->isStateVoice(); }
    bool isStatePerformance() const { return m_generalState->isStatePerformance(); }
    bool isStateMulti() const { return m_generalState->isStateMulti(); }
    bool isStateDemo() const { return m_generalState->isStateDemo(); }
    bool isStateMaster() const { return m_generalState->isStateMaster(); }
    // Something else is heard in the place of what is edited.
    bool isComparing() const;
    void setCompareStateFlag(bool comparing);

    // Mark the programs as edited or not.
    void setMultiEdited(bool edited);
    void setVoiceEdited(std::uint16_t part, bool edited);
    void setMasterEdited(bool edited);
    void setRemoteEdited(bool edited);

    void turnoffAllArpeggioSwitch();
    void turnoffMultiMuteSoloSwitch();
    void turnoffVoiceMuteSoloSwitch(std::uint16_t part);
    void turnoffAssignableFuncSwitch(std::uint16_t part);
    // While a program is loaded, the instrument resets its controllers whatever the user has set.
    void changeoverControllerReset(bool restore);

    // Stored contents

    static std::uint32_t getVoiceContentNumber(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program);
    static std::uint32_t getVoiceContentNumber(std::uint8_t bankIndex, std::uint8_t program);
    static std::uint32_t getPerfContentNumber(std::uint8_t msb, std::uint8_t lsb, std::uint8_t program);
    static std::uint32_t getPerfContentNumber(std::uint8_t bankIndex, std::uint8_t program);

    // A file is opened, its data taken, and both given back; only then is the data stored. Null stands for
    // what can't be opened. Giving back answers Result_Success or Result_UnknownError.
    std::unique_ptr<ContSrv::DataFile> openContentDataFile(ContSrv::_ContType type, std::uint32_t number,
                                                           std::uint32_t mode);
    std::unique_ptr<ContSrv::DataFile> openContentDataFile(const char* path, std::uint32_t mode);
    std::unique_ptr<ContSrv::Data> catchContentData(ContSrv::DataFile* file);
    [[nodiscard]] std::uint32_t releaseContentData(ContSrv::DataFile* file,
                                                   std::unique_ptr<ContSrv::Data> data);
    std::uint32_t closeContentDataFile(std::unique_ptr<ContSrv::DataFile> file);

    // Bank 0 has presets, 1 what the user has. An empty content has a name too.
    std::uint32_t getWaveformContentName(std::uint32_t number, std::uint8_t bank, std::string& name);
    std::uint32_t getArpeggioContentName(std::uint32_t number, std::uint8_t bank, std::string& name);
    // Give a content the name that the program has.
    std::uint32_t setVoiceContentName(std::uint32_t number, VoiceParameterModel& voice);
    std::uint32_t setMultiContentName(ContSrv::_ContType type, std::uint32_t number,
                                      MultiParameterModel& multi);
    std::uint32_t setMasterContentName(std::uint32_t number, MasterParameterModel& master);
    std::uint32_t setRemoteContentName(std::uint32_t number, RemoteParameterModel& remote);

    [[nodiscard]] std::uint32_t copyMixingVoiceAll(ContSrv::_ContType sourceType, std::uint32_t sourceNumber,
                                                   ContSrv::_ContType targetType, std::uint32_t targetNumber);
    std::uint32_t removeMixingVoice(ContSrv::_ContType type, std::uint32_t number, std::uint32_t voice);
    std::uint32_t checkMixingVoiceStoreSpace(bool notify);

    // Messages. The instrument stores what the user stores, and nothing else: `send` is one of the "store"
    // operations of the send tools.
    template <typename... Data>
    void sendStore(void (SendMessageTools::*send)(Data...), Data... data) {
        if (m_groupId->isGroupId(GroupId_Edit)) (m_sendTools->*send)(data...);
    }
    // The edited program is another one. They are for their own modes; in demo mode, a new multi is a new
    // demo.
    void sendSysExGeneralOperateChangeVoice();
    void sendSysExGeneralOperateChangePerf();
    void sendSysExGeneralOperateChangeMulti();
    void sendSysExGeneralOperateChangeMaster();

    // Bulk dumps that the instrument sends (receivedbulk.cpp tells their targets). Each block of a dump is
    // checked before it is applied to a scratch set, which is filled with the stored program at the header
    // and stored, or made the edited program, at the footer.
    std::uint32_t checkModeForReceivedSysExBulk(TemporaryCoreModel* set, std::uint8_t high, std::uint8_t mid,
                                                std::uint8_t low);
    // Whether a program can be received now, in a dump with this target.
    std::uint32_t checkBulkCtrlTarget(std::uint8_t mid, std::uint8_t low) const;
    std::uint32_t loadForReceivedSysExBulk(TemporaryCoreModel* set, std::uint8_t targetMid,
                                           std::uint8_t targetLow);
    std::uint32_t storeForReceivedSysExBulk(TemporaryCoreModel* set, std::uint8_t targetMid,
                                            std::uint8_t targetLow);

    // What a part and its voice tell each other when either changes

    // The tone generator gets the voice that was transferred, and the part and its voice come to agree. A
    // part of a multi takes settings from a new voice. It keeps them while the multi is loaded, and with a
    // voice that it has had before.
    enum class PartSettings { OfVoice, Kept };
    void storeTgBulkVoice(std::uint16_t part, std::uint8_t voiceType,
                          PartSettings settings = PartSettings::OfVoice);
    void storeTgBulkVoice(std::uint16_t part, PartSettings settings = PartSettings::OfVoice);
    // A voice is stored as it sounds in its part.
    void copyPartParamToVoice(std::uint16_t part, std::uint8_t voiceType);

private:
    CoreModel* m_coreModel;
    SendMessageTools* m_sendTools;
    GeneralStateManagementTool* m_generalState;
    ActionStateManagementTool* m_actionState;
    GroupIdManagementTool* m_groupId;
    ReceivedMidiCtrlManagementTool* m_receivedControl;
    ContSrv::Work* m_work;
    EvtSrv::EventPortManager* m_manager;
};

// A voice is on its way to the tone generator for as long as this lives. What is left of the last transfer
// isn't part of the next one.
class VoiceTransferScope {
public:
    explicit VoiceTransferScope(JobTools& tools);
    VoiceTransferScope(const VoiceTransferScope&) = delete;
    VoiceTransferScope& operator=(const VoiceTransferScope&) = delete;
    ~VoiceTransferScope();

private:
    JobTools& m_tools;
};

} // namespace CMA
