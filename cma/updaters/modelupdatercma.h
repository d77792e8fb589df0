#pragma once

#include "cma/assistant/assistant.h"
#include "cma/assistant/sendmessagebridge.h"
#include "cma/assistant/tginterfacebuffer.h"
#include "cma/updaters/watchingupdater.h"

#include <cstdint>
#include <cstring>
#include <type_traits>

namespace CMA {

// Finds the value and the place of a changed element.
template <typename T>
class CollectInfoFromModelPart {
protected:
    // The element's value, or the text of a name leaf.
    static T getValueFromIndx(ModelSrv::ModelPart* part, std::uint16_t index) {
        if constexpr (std::is_pointer_v<T>) {
            return static_cast<T>(part->getMemory(ModelSrv::ModelPartIndex_All));
        } else {
            T value;
            std::memcpy(&value, part->getMemory(index), sizeof value);
            return value;
        }
    }
    static ModelSrv::ModelRoot* getModelRoot(ModelSrv::ModelPart* part) { return part->getRoot(); }
    // A part, element, key or zone learns its number so.
    static std::uint16_t getParentNodeId(ModelSrv::ModelPart* part) { return part->getParentNode()->getId(); }
    static std::uint16_t getGrandparentNodeId(ModelSrv::ModelPart* part) {
        return getParentNodeId(part->getParentNode());
    }
    static std::uint16_t getTripleparentNodeId(ModelSrv::ModelPart* part) {
        return getGrandparentNodeId(part->getParentNode());
    }
};

// Watches a block of a model for the instrument's sake. What a change sets off depends on the updater's
// switches, on the output context, and on what is going on; each is asked at the moment of the change.
template <typename T>
class SONORAK_TARNCMA_EXPORT ModelUpdaterCma : public WatchingUpdater<T>,
                                               protected CollectInfoFromModelPart<T> {
public:
    // While one of the `reflectMask` activities runs, nothing is sent and no edit is marked. `transferMask`
    // are the transfers to the tone generator that the block takes part in.
    ModelUpdaterCma(Assistant* assistant, std::uint32_t reflectMask, std::uint32_t transferMask,
                    std::uint8_t sendOption)
        : m_assistant(assistant), m_bridge(assistant->getSendMessageUnit()), m_reflectMask(reflectMask),
          m_transferMask(transferMask), m_sendOption(sendOption) {}

    void update(ModelSrv::ModelPart* part, const char* text, std::uint16_t index) override {
        if (m_execEnabled) execCharUpdate(part, text, index);
    }
    void update(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        if (m_execEnabled) execUpdate(part, value, index);
    }
    virtual void execUpdate(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {}
    virtual void execCharUpdate(ModelSrv::ModelPart* part, const char* text, std::uint16_t index) {}

    void enableExec(bool enable) { m_execEnabled = enable; }
    void enableSendTgi(bool enable) { m_sendTgiEnabled = enable; }
    void enableSendMidi(bool enable) { m_sendMidiEnabled = enable; }
    void enableSendMeassage(bool enable) { m_sendTgiEnabled = m_sendMidiEnabled = enable; }

protected:
    bool isEnebleSendMidiMessage() const {
        const auto id = m_assistant->currentGroupId();
        return m_sendMidiEnabled && !isReflectExecut() && id >= GroupId_FirstOwn && id != GroupId_Silent &&
               id != GroupId_Mirror;
    }
    bool isEnebleSendTgiMessage() const { return m_sendTgiEnabled && !compareReceivedId(GroupId_Answer); }
    bool isEnebleSendTgiBulkMessage() const { return m_sendTgiEnabled; }
    bool isEnebleExecEditFlag() const {
        return !isReflectExecut() && !compareReceivedId(GroupId_Mirror) && !compareReceivedId(GroupId_Answer);
    }
    bool isReflectExecut() const { return m_assistant->getActionStateTool().isStatus(m_reflectMask); }
    bool isTgiBulkExecut() const { return m_assistant->getActionStateTool().isStatus(m_transferMask); }
    bool isReceivedIdFromOutside() const { return m_assistant->currentGroupId() < GroupId_FirstOwn; }
    bool compareReceivedId(std::uint16_t id) const { return m_assistant->currentGroupId() == id; }

    bool checkDeviceId() const { return m_assistant->isEnableDeviceNumber(); }
    std::uint8_t getDeviceId() const { return m_assistant->getDeviceNumber(); }

    bool isStateVoice() const { return m_assistant->isStateVoice(); }
    bool isStatePerformance() const { return m_assistant->isStatePerformance(); }
    bool isStateMulti() const { return m_assistant->isStateMulti(); }
    bool isStateDemo() const { return m_assistant->isStateDemo(); }
    bool isStateMaster() const { return m_assistant->isStateMaster(); }

    MultiParameterModel* getMltModel() const { return m_assistant->getMultiModel(); }
    VoiceParameterModel* getVceModel(std::uint16_t part) const { return m_assistant->getVoiceModel(part); }
    VoiceParameterModel* getMtrModel() const { return m_assistant->getMetronomeModel(0); }
    WaveParameterModel* getWvfModel() const { return m_assistant->getWaveformModel(); }
    ArpeggioParameterModel* getArpModel() const { return m_assistant->getArpeggioModel(); }
    SystemParameterModel* getSysModel() const { return m_assistant->getSystemModel(); }
    MasterParameterModel* getMstModel() const { return m_assistant->getMasterModel(); }
    RemoteParameterModel* getRmtModel() const { return m_assistant->getRemoteModel(); }
    AdditionalParameterModel* getAddModel() const { return m_assistant->getAdditionalModel(); }
    SendMessageBridge* getSendMsgBridge() const { return m_bridge; }

    // Complete a message whose data is in the buffer, and hand it over.
    void sendMIDICommonMessage(SysExMessageBuffer& message) {
        message.finish(MessageKind_SystemExclusive);
        m_bridge->sendMIDICommonMessage(message, m_sendOption);
    }
    void sendMIDIChannelMessage(SysExMessageBuffer& message, std::uint16_t word) {
        message.finish(MessageKind_Channel);
        m_bridge->sendMIDIChannelMessage(message, word);
    }
    // Hands over the commands that are in the buffer, and empties it.
    void sendTgCommand(std::uint32_t command, TGInterfaceBuffer& buffer) {
        m_bridge->sendTgCommand(command, buffer.getPointer());
        buffer.resetUsed();
    }

    Assistant* const m_assistant;

private:
    SendMessageBridge* const m_bridge;
    const std::uint32_t m_reflectMask;
    const std::uint32_t m_transferMask;
    const std::uint8_t m_sendOption;
    bool m_execEnabled = true;
    bool m_sendTgiEnabled = true;
    bool m_sendMidiEnabled = true;
};

} // namespace CMA
