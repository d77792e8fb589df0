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
    // A part, element, key or zone learns its number so.
    static std::uint16_t getParentNodeId(ModelSrv::ModelPart* part) { return part->getParentNode()->getId(); }
    static std::uint16_t getGrandparentNodeId(ModelSrv::ModelPart* part) {
        return getParentNodeId(part->getParentNode());
    }
    static std::uint16_t getTripleparentNodeId(ModelSrv::ModelPart* part) {
        return getGrandparentNodeId(part->getParentNode());
    }
};

// The word that the bridge gets with every message about remote control; with all others it is 0.
inline constexpr std::uint8_t SendOption_Remote = 1;

// Watches a block of a model for the instrument's sake. What a change sets off depends on the output context
// and on what is going on; both are asked at the moment of the change.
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

protected:
    bool isEnebleSendMidiMessage() const {
        const auto id = m_assistant->currentGroupId();
        return !isReflectExecut() && id >= GroupId_FirstOwn && id != GroupId_Silent && id != GroupId_Mirror;
    }
    bool isEnebleSendTgiMessage() const { return m_assistant->currentGroupId() != GroupId_Answer; }
    bool isEnebleExecEditFlag() const {
        const auto id = m_assistant->currentGroupId();
        return !isReflectExecut() && id != GroupId_Mirror && id != GroupId_Answer;
    }
    bool isReflectExecut() const { return m_assistant->getActionStateTool().isStatus(m_reflectMask); }
    bool isTgiBulkExecut() const { return m_assistant->getActionStateTool().isStatus(m_transferMask); }

    bool isStateVoice() const { return m_assistant->isStateVoice(); }
    bool isStatePerformance() const { return m_assistant->isStatePerformance(); }
    bool isStateMulti() const { return m_assistant->isStateMulti(); }
    bool isStateDemo() const { return m_assistant->isStateDemo(); }

    MultiParameterModel* getMltModel() const { return m_assistant->getMultiModel(); }
    VoiceParameterModel* getVceModel(std::uint16_t part) const { return m_assistant->getVoiceModel(part); }
    WaveParameterModel* getWvfModel() const { return m_assistant->getWaveformModel(); }
    SystemParameterModel* getSysModel() const { return m_assistant->getSystemModel(); }
    AdditionalParameterModel* getAddModel() const { return m_assistant->getAdditionalModel(); }

    // Completes a message whose data is in the buffer, and hands it over.
    void sendMIDICommonMessage(SysExMessageBuffer& message) {
        message.finish(MessageKind_SystemExclusive);
        m_bridge->sendMIDICommonMessage(message, m_sendOption);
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
};

} // namespace CMA
