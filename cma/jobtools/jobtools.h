#pragma once

#include "cma/export.h"
#include "cma/jobs/jobresults.h"
#include "contsrv/contenttypes.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace ContSrv {
class Data;
class DataFile;
class WaveformData;
class WaveformFile;
class Work;
} // namespace ContSrv
namespace EvtSrv {
class EventPort;
class EventPortManager;
} // namespace EvtSrv
namespace ModelSrv {
class ModelNode;
}

namespace CMA {

class ActionStateManagementTool;
class AdditionalParameterModel;
class ArpeggioParameterModel;
class CoreModel;
class GeneralStateManagementTool;
class GroupIdManagementTool;
class MasterParameterModel;
class MultiParameterModel;
class RecevedMidiCtrlManagementTool;
class RemoteParameterModel;
class SendMessageTools;
class SystemParameterModel;
class TemporaryCoreModel;
class VoiceParameterModel;
class VoiceParameterModelMap;
class WaveParameterModel;

// What every job works with: the live models, scratch sets of models, stored contents, and the switches that
// keep the models from answering while a job writes them. There is one for all jobs; it is used by one thread
// at a time.
//
// Status bits, updater switches and edit flags are flags, not counters. Parts count from 0; where a part 16
// is allowed, it is the metronome's voice.
class SONORAK_TARNCMA_EXPORT JobTools {
public:
    JobTools(CoreModel* coreModel, SendMessageTools* sendTools, GeneralStateManagementTool* generalState,
             ActionStateManagementTool* actionState, GroupIdManagementTool* groupId,
             RecevedMidiCtrlManagementTool* receivedControl, ContSrv::Work* work,
             EvtSrv::EventPortManager* manager);
    JobTools(const JobTools&) = delete;
    JobTools& operator=(const JobTools&) = delete;
    virtual ~JobTools();

    EvtSrv::EventPortManager* getEventPortManager() const { return m_manager; }
    CoreModel* getCoreModel() const { return m_coreModel; }
    SendMessageTools* getSendMessageTools() const { return m_sendTools; }
    ContSrv::Work* getWork() const { return m_work; }
    GroupIdManagementTool& getGroupIdTool() const { return *m_groupId; }
    ActionStateManagementTool& getActionStateTool() const { return *m_actionState; }

    // The port through which the player client hears of events.
    void initMmsEventPort(EvtSrv::EventPort* port, std::uint32_t clientIndex);
    bool isConnectMmsEventPort() const { return m_playerPort != nullptr; }

    MultiParameterModel* getMultiModel() const;
    VoiceParameterModel* getVoiceModel(std::uint16_t part) const;
    VoiceParameterModelMap* getVoiceModels() const;
    VoiceParameterModel* getMetronomeModel() const;
    WaveParameterModel* getWaveformModel() const;
    ArpeggioParameterModel* getArpeggioModel() const;
    SystemParameterModel* getSystemModel() const;
    MasterParameterModel* getMasterModel() const;
    RemoteParameterModel* getRemoteModel() const;
    AdditionalParameterModel* getAdditionalModel() const;

    // Keep the edited multi or voice while its stored state is compared; rewound on request.
    ContSrv::Data* getMultiCompareBuffer(bool rewind);
    ContSrv::Data* getVoiceCompareBuffer(std::uint16_t part, bool rewind);

    // Scratch sets of models, as large as the live ones. The caller owns a set until destroyTemporaryModel;
    // its models are made when they are first asked for.
    TemporaryCoreModel* createTemporaryModel();
    void destroyTemporaryModel(TemporaryCoreModel* set);
    MultiParameterModel* getTemporaryMultiModel(TemporaryCoreModel* set);
    VoiceParameterModel* getTemporaryVoiceModel(TemporaryCoreModel* set, std::uint16_t part);
    VoiceParameterModelMap* getTemporaryVoiceModels(TemporaryCoreModel* set);
    VoiceParameterModel* getTemporaryMetronomeModel(TemporaryCoreModel* set);
    WaveParameterModel* getTemporaryWaveformModel(TemporaryCoreModel* set);
    ArpeggioParameterModel* getTemporaryArpeggioModel(TemporaryCoreModel* set);
    SystemParameterModel* getTemporarySystemModel(TemporaryCoreModel* set);
    MasterParameterModel* getTemporaryMasterModel(TemporaryCoreModel* set);
    RemoteParameterModel* getTemporaryRemoteModel(TemporaryCoreModel* set);
    MultiParameterModel* initTemporaryMultiModel(TemporaryCoreModel* set, std::uint32_t state);
    VoiceParameterModel* initTemporaryVoiceModel(TemporaryCoreModel* set, std::uint16_t part,
                                                 bool normalVoice);
    VoiceParameterModelMap* initTemporaryVoiceModels(TemporaryCoreModel* set);
    VoiceParameterModel* initTemporaryMetronomeModel(TemporaryCoreModel* set);
    WaveParameterModel* initTemporaryWaveformModel(TemporaryCoreModel* set);
    ArpeggioParameterModel* initTemporaryArpeggioModel(TemporaryCoreModel* set);
    ArpeggioParameterModel* initTemporaryArpeggioModel(TemporaryCoreModel* set, bool singlePart,
                                                       std::uint16_t part, bool normalVoice);
    SystemParameterModel* initTemporarySystemModel(TemporaryCoreModel* set);
    MasterParameterModel* initTemporaryMasterModel(TemporaryCoreModel* set);
    RemoteParameterModel* initTemporaryRemoteModel(TemporaryCoreModel* set);

    // Output contexts; prefer a GroupIdScope.
    void suspendOutputMidi();
    void suspendOutputMidi(std::uint16_t groupId);
    void resumeOutputMidi();
    std::uint16_t currentGroupId() const;

    std::uint32_t currentState() const;
    bool isStateVoice() const;
    bool isStatePerformance() const;
    bool isStateMulti() const;
    bool isStateDemo() const;
    bool isStateMaster() const;
    bool isStateRemote() const;

    // Mark what is going on.
    void changeStatusSendTgiType(bool on);
    void changeStatusSendTgiTypeToWaveform(bool on);
    void changeStatusReflectMasterExecut(bool on);
    void changeStatusReflectRemoteExecut(bool on);
    void changeStatusReflectMultiExecut(bool on);
    void changeStatusReflectVoiceExecut(bool on);
    void changeStatusReflectWaveformExecut(bool on);
    bool isStatusSendTgiType() const;
    bool isStatusSendTgiTypeToWaveform() const;
    bool isStatusReflectMasterExecut() const;
    bool isStatusReflectMultiExecut() const;
    bool isStatusReflectVoiceExecut() const;
    bool isStatusReflectWaveformExecut() const;

    // Switch what a change of a program number, a waveform or a type pulls along.
    void enableRemoteChangeFromParamUpdate(bool on);
    void enableMasterProgramChangeFromParamUpdate(bool on);
    void enablePerfChangeFromParamUpdate(bool on);
    void enableProgramChangeFromParamUpdate(std::uint16_t part, bool on);
    void enableWaveformChangeFromParamUpdate(std::uint16_t part, std::uint16_t element, bool on);
    void enableMetronomeChangeFromParamUpdate(bool on);
    void enableCurrentNumberParamCorrect(bool on);
    void enableMasterChangeFromParamUpdate(bool on) {}
    void enableMultiChangeFromParamUpdate(bool on) {}

    // Content data: the byte form of stored programs (contentdata.cpp tells its layout).

    // A record of a content, for the search operations.
    enum SearchPos : std::uint8_t {
        SearchPos_Common = 0,
        SearchPos_Reverb = 1,
        SearchPos_Chorus = 2,
        SearchPos_Insertion = 3,
        SearchPos_PartEq = 4,
        SearchPos_MasterEq = 5,
        SearchPos_MasterEffect = 6,
        SearchPos_Part = 7,
        SearchPos_AudioInputPart = 8,
        SearchPos_ArpeggioCommon = 9,
        SearchPos_ArpeggioPart = 10,
        SearchPos_Element = 11,
    };

    void serializeDataFromOptionalNode(ContSrv::Data* data, ModelSrv::ModelNode* node);
    void deserializeDataToOptionalNode(ContSrv::Data* data, ModelSrv::ModelNode* node, bool force);
    void skipData(ContSrv::Data* data);
    void skipData(ContSrv::Data* data, ModelSrv::ModelNode* node);

    // Those of multis, masters and remote templates take the live models too; the parts of a multi keep their
    // voices then. A program that is cut changes nothing.
    std::uint32_t serializeMultiDataFromTemporaryModel(CoreModel* set, ContSrv::Data* data,
                                                       std::uint32_t partSum);
    std::uint32_t serializeVoiceDataFromTemporaryModel(TemporaryCoreModel* set, ContSrv::Data* data,
                                                       std::uint16_t part);
    std::uint32_t serializeMasterDataFromTemporaryModel(CoreModel* set, ContSrv::Data* data);
    std::uint32_t serializeRemoteDataFromTemporaryModel(CoreModel* set, ContSrv::Data* data);
    std::uint32_t deserializeMultiDataToTemporaryModel(CoreModel* set, ContSrv::Data* data,
                                                       std::uint32_t& partSum);
    std::uint32_t deserializeVoiceDataToTemporaryModel(TemporaryCoreModel* set, ContSrv::Data* data,
                                                       std::uint16_t part);
    std::uint32_t deserializeMasterDataToTemporaryModel(CoreModel* set, ContSrv::Data* data);
    std::uint32_t deserializeRemoteDataToTemporaryModel(CoreModel* set, ContSrv::Data* data);

    // Single nodes of the live models. Reading forces every value, so that the instrument gets them all.
    void serializeDataFromVoiceCommonNode(ContSrv::Data* data, std::uint16_t part);
    void serializeDataFromVoiceElementSum(ContSrv::Data* data, std::uint16_t part);
    void serializeDataFromVoiceElementNode(ContSrv::Data* data, std::uint16_t part, std::uint16_t element);
    void serializeDataFromVoiceInsertionNode(ContSrv::Data* data, std::uint16_t part);
    void serializeDataFromVoiceAuditionNode(ContSrv::Data* data, std::uint16_t part);
    void serializeDataFromMultiCommonNode(ContSrv::Data* data);
    void serializeDataFromMultiReverbNode(ContSrv::Data* data);
    void serializeDataFromMultiChorusNode(ContSrv::Data* data);
    void serializeDataFormMultiInsertionNode(ContSrv::Data* data);
    void serializeDataFromMultiMasterEqNode(ContSrv::Data* data);
    void serializeDataFromMultiMasterEffectNode(ContSrv::Data* data);
    void serializeDataFromMultiPartNode(ContSrv::Data* data, std::uint16_t part);
    void serializeDataFromMultiPartEqNode(ContSrv::Data* data, std::uint16_t part);
    void serializeDataFromMultiAudioInputPartNode(ContSrv::Data* data, std::uint16_t index);
    void serializeDataFromArpeggioCommonNode(ContSrv::Data* data);
    void serializeDataFromArpeggioPartNode(ContSrv::Data* data, std::uint16_t part);
    void serializeDataFromSystemNode(ContSrv::Data* data);
    void serializeDataFromSystemMasterEqNode(ContSrv::Data* data);
    void serializeDataFromSystemMasterEffectNode(ContSrv::Data* data);

    void deserializeDataToVoiceCommonNode(ContSrv::Data* data, std::uint16_t part);
    void deserializeDataToVoiceElementNode(ContSrv::Data* data, std::uint16_t part, std::uint16_t element);
    void deserializeDataToVoiceInsertionNode(ContSrv::Data* data, std::uint16_t part);
    void deserializeDataToVoiceAuditionNode(ContSrv::Data* data, std::uint16_t part);
    void deserializeDataToMultiCommonNode(ContSrv::Data* data);
    void deserializeDataToMultiReverbNode(ContSrv::Data* data, std::uint16_t part);
    void deserializeDataToMultiChorusNode(ContSrv::Data* data, std::uint16_t part);
    void deserializeDataToMultiInsertionNode(ContSrv::Data* data);
    void deserializeDataToMultiMasterEqNode(ContSrv::Data* data);
    void deserializeDataToMultiMasterEffectNode(ContSrv::Data* data);
    void deserializeDataToMultiPartNode(ContSrv::Data* data, std::uint16_t part);
    void deserializeDataToMultiPartEqNode(ContSrv::Data* data, std::uint16_t part);
    void deserializeDataToMultiAudioInputPartNode(ContSrv::Data* data, std::uint16_t index);
    void deserializeDataToArpeggioCommonNode(ContSrv::Data* data);
    void deserializeDataToArpeggioPartNode(ContSrv::Data* data, std::uint16_t part);
    void deserializeDataToWaveformCommonNode(ContSrv::Data* data, std::uint16_t part,
                                             ModelSrv::ModelNode* node);
    void deserializeDataToWaveformKeybankNode(ContSrv::Data* data, std::uint16_t part,
                                              ModelSrv::ModelNode* node);

    void initializeDataToVoiceCommonNode(std::uint16_t part, std::uint8_t voiceType);
    void initializeDataToVoiceElementNode(std::uint16_t part, std::uint16_t element, std::uint8_t voiceType);
    void initializeDataToVoiceInsertionNode(std::uint16_t part);
    void initializeDataToMultiReverbNode(std::uint16_t part);
    void initializeDataToMultiChorusNode(std::uint16_t part);

    // Step over a record, if there is data, and give the instrument the values that the models have.
    void skipDataToVoiceCommonNode(ContSrv::Data* data, std::uint16_t part);
    void skipDataToVoiceElementNode(ContSrv::Data* data, std::uint16_t part, std::uint16_t element);
    void skipDataToVoiceInsertionNode(ContSrv::Data* data, std::uint16_t part);
    void skipDataToMultiReverbNode(ContSrv::Data* data, std::uint16_t part);
    void skipDataToMultiChorusNode(ContSrv::Data* data, std::uint16_t part);

    void startDeserializeDataToArpeggio();
    void finishDeserializeDataToArpeggio();

    // Leave a content's data at the wanted record; false when there is none.
    bool multiSearchHead(ContSrv::Data* data, SearchPos position, std::uint16_t index);
    bool voiceSearchHead(ContSrv::Data* data, SearchPos position, std::uint16_t index);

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
    std::uint32_t releaseContentData(ContSrv::DataFile* file, std::unique_ptr<ContSrv::Data> data);
    std::uint32_t closeContentDataFile(std::unique_ptr<ContSrv::DataFile> file);
    std::unique_ptr<ContSrv::WaveformFile> openWaveformDataFile(std::uint32_t number, std::uint32_t mode);
    std::unique_ptr<ContSrv::WaveformData> catchWaveformData(ContSrv::WaveformFile* file);
    std::uint32_t releaseWaveformData(ContSrv::WaveformFile* file,
                                      std::unique_ptr<ContSrv::WaveformData> data);
    std::uint32_t closeWaveformDataFile(std::unique_ptr<ContSrv::WaveformFile> file);

    std::uint32_t getVoiceContentName(std::uint32_t number, std::string& name);
    std::uint32_t getWaveformContentName(std::uint32_t number, std::uint8_t bank, std::string& name);
    std::uint32_t getArpeggioContentName(std::uint32_t number, std::string& name);
    std::uint32_t getArpeggioContentName(std::uint32_t number, std::uint8_t bank, std::string& name);
    // Without a name, the live model's name and categories are used.
    std::uint32_t setVoiceContentName(std::uint32_t number, std::uint16_t part, const char* name,
                                      std::uint8_t categoryMain, std::uint8_t categorySub, std::uint8_t,
                                      std::uint8_t);
    std::uint32_t setPerformanceContentName(std::uint32_t number, const char* name, std::uint8_t categoryMain,
                                            std::uint8_t categorySub);
    std::uint32_t setTemplateName(std::uint32_t number, const char* name);
    std::uint32_t setMasterContentName(std::uint32_t number, const char* name);
    std::uint32_t setRemoteContentName(std::uint32_t number, const char* templateName, const char* vstiName);

    std::uint32_t getLastSampleVoiceNumber(std::uint32_t& number);
    std::uint32_t setRelatedWaveformFile(std::uint32_t number, std::vector<std::uint32_t>& waveforms);
    std::uint32_t copyMixingVoice(ContSrv::_ContType sourceType, std::uint32_t sourceNumber,
                                  std::uint32_t sourceVoice, ContSrv::_ContType targetType,
                                  std::uint32_t targetNumber, std::uint32_t targetVoice);
    std::uint32_t copyMixingVoiceAll(ContSrv::_ContType sourceType, std::uint32_t sourceNumber,
                                     ContSrv::_ContType targetType, std::uint32_t targetNumber);
    std::uint32_t removeMixingVoice(ContSrv::_ContType type, std::uint32_t number, std::uint32_t voice);
    std::uint32_t checkMixingVoiceStoreSpace(bool notify);
    std::uint32_t checkPresenceOfMixVoiceContent(std::uint32_t number);
    std::uint32_t setCurrentMultiNumber(std::uint32_t number);
    std::uint32_t checkCopyVoiceInMultiStore();

    // Switches, edit flags and messages around a job

    void turnoffAllInsertionSwitch();
    void turnoffAllArpeggioSwitch();
    void turnoffMultiMuteSoloSwitch();
    void turnoffVoiceMuteSoloSwitch(std::uint16_t part);
    void turnoffAssignableFuncSwitch(std::uint16_t part);
    void turnoffAssignableFuncSwitch(); // parts 0 to 4
    void setEditFlagToMulti();
    void clearEditFlagToMulti();
    void setEditFlagToVoice(std::uint16_t part);
    void clearEditFlagToVoice(std::uint16_t part);
    void setEditFlagToMaster();
    void clearEditFlagToMaster();
    void setEditFlagToRemote();
    void clearEditFlagToRemote();
    bool setCompareStateFlag(bool comparing);

    std::uint8_t getPartReverbSendLevel(std::uint16_t part);
    std::uint8_t getPartChorusSendLevel(std::uint16_t part);

    void sendSysExGeneralOperateStoreInformationMessage(std::uint8_t a, std::uint8_t b, std::uint8_t c);
    void sendSysExGeneralOperateStoreSystem();
    void sendSysExGeneralOperateStoreMultiCurrent();
    void sendSysExGeneralOperateStoreMultiNumber(std::uint8_t number);
    void sendSysExGeneralOperateCopyMixVoice(std::uint8_t number);
    void sendSysExGeneralOperateChangeVoice();
    void sendSysExGeneralOperateChangePerf();
    void sendSysExGeneralOperateChangeMulti();
    void sendSysExGeneralOperateChangeDemo();
    void sendSysExGeneralOperateChangeMaster();

    void storeTgBulkVoice(std::uint16_t part, std::uint8_t voiceType, bool);
    void storeTgBulkVoice(std::uint16_t part, bool);
    void storeTgBulkWaveform(std::uint16_t a, std::uint16_t b);
    void storeTgPresetWaveform(std::uint16_t a, std::uint16_t b, std::uint16_t c);
    void storeTgUserWaveform(std::uint16_t a, std::uint16_t b, std::uint16_t c);
    void sendTgBulkWaveform(std::uint16_t part);
    void sendTgBulkUserWaveform(std::uint16_t a, std::uint16_t b, const std::uint8_t* data);
    void sendBulkTriggerToNormalVoice(std::uint16_t part);
    void sendBulkTriggerToDrumVoice(std::uint16_t part);
    std::uint8_t getNumberOfUsingInsUnit() const;
    bool checkNumberOfUsingInsUnit() const;

    // Whole programs between a scratch set, the store and the live models. A multi is stored from these too.

    std::uint32_t storeVoiceFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number,
                                               std::uint16_t part);
    std::uint32_t storeMultiFromTemporaryModel(CoreModel* set, ContSrv::_ContType type, std::uint32_t number,
                                               std::uint32_t partSum);
    std::uint32_t storeMasterFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number);
    std::uint32_t storeRemoteFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number);
    std::uint32_t reflectVoiceFromTemporaryModel(TemporaryCoreModel* set, std::uint16_t part);
    std::uint32_t reflectMultiFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t partSum);
    std::uint32_t reflectMasterFromTemporaryModel(TemporaryCoreModel* set);
    std::uint32_t reflectRemoteFromTemporaryModel(TemporaryCoreModel* set);
    std::uint32_t loadVoiceFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number,
                                              std::uint16_t part);
    // `partSum` gets the number of parts that the program has.
    std::uint32_t loadMultiFromTemporaryModel(TemporaryCoreModel* set, ContSrv::_ContType type,
                                              std::uint32_t number, std::uint32_t* partSum = nullptr);
    std::uint32_t loadMasterFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number);
    std::uint32_t loadRemoteFromTemporaryModel(TemporaryCoreModel* set, std::uint32_t number);

    // Bulk dumps that the instrument sends (receivedbulk.cpp tells their targets). Each block of a dump is
    // checked before it is applied to a scratch set, which is filled with the stored program at the header
    // and stored, or made the edited program, at the footer.

    std::uint32_t checkModeForReceivedSysExBulk(TemporaryCoreModel* set, std::uint8_t high, std::uint8_t mid,
                                                std::uint8_t low);
    std::uint32_t loadForReceivedSysExBulk(TemporaryCoreModel* set, std::uint8_t targetHigh,
                                           std::uint8_t targetMid);
    std::uint32_t storeForReceivedSysExBulk(TemporaryCoreModel* set, std::uint8_t targetHigh,
                                            std::uint8_t targetMid);

    // What a part and its voice tell each other when either changes

    void initPartParameterWithNormalVoiceChange(std::uint16_t part);
    void initPartParameterWithDrumVoiceChange(std::uint16_t part);
    void copyPartParamWithNormalVoiceChange(std::uint16_t part);
    void copyPartParamWithDrumVoiceChange(std::uint16_t part);
    void rewritePartParamWithNormalVoiceChange(std::uint16_t part);
    void rewritePartParamWithDrumVoiceChange(std::uint16_t part);
    void initPhysicalControllerForVoiceMode(std::uint16_t part);
    void initPhysicalControllerForMultiMode(std::uint16_t part);
    void copyPartParamWithNormalVoiceStore(std::uint16_t part);
    void copyPartParamWithDrumVoiceStore(std::uint16_t part);
    void changeoverControllerReset(std::uint16_t part, bool restore);
    void changeoverControllerReset(bool restore);

private:
    void changeStatus(std::uint32_t mask, bool on);
    void sendControllerReset(bool restore);
    std::uint8_t getPartSendLevel(std::uint16_t part, std::uint16_t ofPart, std::uint16_t ofMulti);
    std::uint32_t checkBulkCtrlTarget(std::uint8_t high, std::uint8_t mid) const;

    CoreModel* m_coreModel;
    SendMessageTools* m_sendTools;
    GeneralStateManagementTool* m_generalState;
    ActionStateManagementTool* m_actionState;
    GroupIdManagementTool* m_groupId;
    RecevedMidiCtrlManagementTool* m_receivedControl;
    ContSrv::Work* m_work;
    EvtSrv::EventPortManager* m_manager;
    std::unique_ptr<ContSrv::Data> m_multiCompareBuffer;
    std::vector<std::unique_ptr<ContSrv::Data>> m_voiceCompareBuffers;
    EvtSrv::EventPort* m_playerPort = nullptr;
    std::uint32_t m_playerClientIndex = 0;
};

} // namespace CMA
