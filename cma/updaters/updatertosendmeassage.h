#pragma once

#include "cma/assistant/tginterfacebuffer.h"
#include "cma/updaters/meassagespecinterface.h"

namespace CMA {

// Turns each changed parameter into a message to the instrument. The spec and the buffer belong to the set of
// updaters that this one is part of.
template <typename T>
class SONORAK_TARNCMA_EXPORT MeassageUpdater : public ModelUpdaterCma<T> {
public:
    MeassageUpdater(MeassageSpecInterface<T>& spec, Assistant* assistant, SysExMessageBuffer* sysExBuffer,
                    std::uint32_t transferMask, std::uint8_t sendOption)
        : ModelUpdaterCma<T>(assistant, ActionStatus_ReflectAny, transferMask, sendOption), m_spec(spec),
          m_sysExBuffer(sysExBuffer) {}

    // Sends the parameter's value to where the current mode keeps it, if it does.
    virtual void sendMidiMessage(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {
        if (!this->checkDeviceId()) return;
        const auto device = static_cast<std::uint8_t>(0x10 | this->getDeviceId());
        const auto state = this->m_assistant->currentState();
        m_spec.init(part, state);
        if (!m_spec.isCommandToParameterExists(state, index)) return;
        sendMidiMessageIntroduction(part, value, index, device);
        const auto address = m_spec.address(state, index);
        const auto sent = m_spec.convertValue(part, state, index, value);
        m_sysExBuffer->setHeader(device, address.high, address.mid, address.low);
        m_spec.setValue(state, index, *m_sysExBuffer, sent);
        this->sendMIDICommonMessage(*m_sysExBuffer);
    }
    // A message that has to come first; it may use the same buffer.
    virtual void sendMidiMessageIntroduction(ModelSrv::ModelPart* part, const T& value, std::uint16_t index,
                                             std::uint8_t device) {}
    // Marks what the user has edited.
    virtual void execEditFlag(ModelSrv::ModelPart* part, std::uint16_t index) {}

protected:
    void sendMidiMessageAndMark(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {
        if (this->isEnebleSendMidiMessage()) sendMidiMessage(part, value, index);
        if (this->isEnebleExecEditFlag()) execEditFlag(part, index);
    }

    MeassageSpecInterface<T>& m_spec;
    SysExMessageBuffer* const m_sysExBuffer;
};

// For blocks that the tone generator doesn't know. While it takes a whole program, nothing is sent.
template <typename T>
class SONORAK_TARNCMA_EXPORT UpdaterToSendMIDIMeassage : public MeassageUpdater<T> {
public:
    UpdaterToSendMIDIMeassage(MeassageSpecInterface<T>& spec, Assistant* assistant,
                              SysExMessageBuffer* sysExBuffer, std::uint8_t sendOption = 0)
        : MeassageUpdater<T>(spec, assistant, sysExBuffer,
                             ActionStatus_VoiceTransfer | ActionStatus_WaveformTransfer, sendOption) {}

    void execUpdate(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        if (this->isTgiBulkExecut())
            sendMessageToBulk(part, value, index);
        else
            this->sendMidiMessageAndMark(part, value, index);
    }
    virtual void sendMessageToBulk(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {}
};

// The tone generator's commands for a block. Its parameters have no codes of their own in this system.
struct TGInterfaceTable {
    std::uint32_t command;
};

// For blocks that the tone generator takes part in: command, message and edit mark, in this order.
template <typename T>
class SONORAK_TARNCMA_EXPORT UpdaterToSendMeassage : public MeassageUpdater<T> {
public:
    UpdaterToSendMeassage(MeassageSpecInterface<T>& spec, TGInterfaceTable tgiTable, Assistant* assistant,
                          TGInterfaceBuffer* tgBuffer, SysExMessageBuffer* sysExBuffer,
                          std::uint32_t transferMask)
        : MeassageUpdater<T>(spec, assistant, sysExBuffer, transferMask, 0), m_tgBuffer(tgBuffer),
          m_tgiTable(tgiTable) {}

    void execUpdate(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        sendMessageToNormal(part, value, index);
    }
    void sendMessageToNormal(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {
        if (this->isEnebleSendTgiMessage()) sendTgInterface(part, value, index);
        this->sendMidiMessageAndMark(part, value, index);
    }
    virtual void sendTgInterface(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {
        if (!drawUpTgIParameterCode(part, value, index)) return;
        this->getSendMsgBridge()->sendTgCommand(m_tgiTable.command | tgCommandOption(part),
                                                m_tgBuffer->getPointer());
        m_tgBuffer->resetUsed();
    }
    // Appends the parameter's command; false when it has none.
    virtual bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {
        m_tgBuffer->addParameInterface({}, std::uint32_t{value});
        return true;
    }
    // The number of the part or element, for the command word.
    virtual std::uint16_t tgCommandOption(ModelSrv::ModelPart* part) { return 0; }

protected:
    TGInterfaceBuffer* const m_tgBuffer;

private:
    const TGInterfaceTable m_tgiTable;
};

// The same for blocks that are transferred whole: during a transfer the commands are only collected.
template <typename T>
class SONORAK_TARNCMA_EXPORT UpdaterToSendBulkMeassage : public UpdaterToSendMeassage<T> {
public:
    using UpdaterToSendMeassage<T>::UpdaterToSendMeassage;

    void execUpdate(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        if (!this->isTgiBulkExecut())
            this->sendMessageToNormal(part, value, index);
        else if (this->isEnebleSendTgiBulkMessage())
            this->drawUpTgIParameterCode(part, value, index);
    }
};

// Effect blocks: the type goes out as a whole, and once more when its parameters have been reset.
template <typename Base>
class SONORAK_TARNCMA_EXPORT EffectUpdater : public Base {
public:
    using Base::Base;

    void initialize(ModelSrv::ModelPart* part) override {
        if (!m_presetChange) return;
        this->sendTgInterface(part, this->getValueFromIndx(part, TypeIndex), TypeIndex);
        m_presetChange = false;
    }
    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint16_t& value,
                                std::uint16_t index) override {
        if (index < TypeIndex) return false;
        if (index > TypeIndex) {
            this->m_tgBuffer->addEffectParameInterface({}, value, m_presetChange);
            return true;
        }
        auto type = tgiFxTypeData(part);
        if (!this->isTgiBulkExecut()) {
            type |= 0x8000;
            m_presetChange = true;
        }
        this->m_tgBuffer->addParameInterface({}, std::uint32_t{type});
        return true;
    }
    virtual std::uint16_t tgiFxTypeData(ModelSrv::ModelPart* part) { return 0; }
    bool isPresetChange() const { return m_presetChange; }

private:
    static constexpr std::uint16_t TypeIndex = 4;

    bool m_presetChange = false;
};

using EffectUpdaterToSendMeassage = EffectUpdater<UpdaterToSendMeassage<std::uint16_t>>;
using EffectUpdaterToSendBulkMeassage = EffectUpdater<UpdaterToSendBulkMeassage<std::uint16_t>>;

// Waveform blocks: known to the tone generator only.
template <typename T>
class SONORAK_TARNCMA_EXPORT UpdaterToSendTGInterface : public ModelUpdaterCma<T> {
public:
    UpdaterToSendTGInterface(Assistant* assistant, TGInterfaceBuffer* tgBuffer, std::uint32_t transferMask)
        : ModelUpdaterCma<T>(assistant, ActionStatus_ReflectAny, transferMask, 0), m_tgBuffer(tgBuffer) {}

    void execUpdate(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        if (!this->isTgiBulkExecut())
            sendMessageToNormal(part, value, index);
        else if (this->isEnebleSendTgiBulkMessage())
            drawUpTgIParameterCode(part, value, index);
    }
    virtual bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {
        m_tgBuffer->addParameInterface({}, std::uint32_t{value});
        return true;
    }
    virtual std::uint16_t tgCommandOption(ModelSrv::ModelPart* part) { return 0; }
    virtual void execEditFlag(ModelSrv::ModelPart* part, std::uint16_t index) {}

private:
    static constexpr std::uint32_t Command = 0xF0000800;

    void sendMessageToNormal(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {
        if (this->isEnebleSendTgiMessage() && drawUpTgIParameterCode(part, value, index)) {
            this->getSendMsgBridge()->sendTgCommand(Command | tgCommandOption(part),
                                                    m_tgBuffer->getPointer());
            m_tgBuffer->resetUsed();
        }
        if (this->isEnebleExecEditFlag()) execEditFlag(part, index);
    }

    TGInterfaceBuffer* const m_tgBuffer;
};

// Names: every position travels as a parameter of its own, 0 behind the end of the text.
class SONORAK_TARNCMA_EXPORT StringUpdaterToSendMIDIMeassage : public ModelUpdaterCma<char*> {
public:
    StringUpdaterToSendMIDIMeassage(MeassageSpecInterface<std::uint8_t>& spec, Assistant* assistant,
                                    SysExMessageBuffer* sysExBuffer, std::uint8_t sendOption = 0);

    void execCharUpdate(ModelSrv::ModelPart* part, const char* text, std::uint16_t index) override;
    virtual void sendMessageToBulk(ModelSrv::ModelPart* part, const char* text, std::uint16_t index) {}
    virtual void sendMidiMessage(ModelSrv::ModelPart* part, const char* text, std::uint16_t index);
    virtual void sendMidiMessageIntroduction(ModelSrv::ModelPart* part, std::uint8_t character,
                                             std::uint16_t index, std::uint8_t device) {}
    virtual void execEditFlag(ModelSrv::ModelPart* part, std::uint16_t index) {}

protected:
    MeassageSpecInterface<std::uint8_t>& m_spec;
    SysExMessageBuffer* const m_sysExBuffer;
};

} // namespace CMA
