#pragma once

#include "cma/models/voiceparametermodel.h"
#include "cma/updaters/meassagespecinterface.h"

namespace CMA {

// Sets an edit mark of the editor's own state. Nearly always it stands already.
inline void markEdited(ModelParams<std::uint8_t>& block, std::uint16_t mark) {
    constexpr std::uint8_t edited = 1;
    if (block.value(mark) != edited) block.write(mark, edited);
}

// Turns each changed parameter into a message to the instrument. The spec and the buffer belong to the set of
// updaters that this one is part of. Names are sent as characters, so their values differ from what changes.
template <typename T, typename Value = T>
class SONORAK_TARNCMA_EXPORT MeassageUpdater : public ModelUpdaterCma<T> {
public:
    MeassageUpdater(MeassageSpecInterface<Value>& spec, Assistant* assistant, SysExMessageBuffer* sysExBuffer,
                    std::uint32_t transferMask, std::uint8_t sendOption)
        : ModelUpdaterCma<T>(assistant, ActionStatus_ReflectAny, transferMask, sendOption), m_spec(spec),
          m_sysExBuffer(sysExBuffer) {}

    // Sends the parameter's value to where the current mode keeps it, if it does.
    void sendMidiMessage(ModelSrv::ModelPart* part, const Value& value, std::uint16_t index) {
        const auto& assistant = *this->m_assistant;
        if (!assistant.isEnableDeviceNumber()) return;
        const auto device = static_cast<std::uint8_t>(0x10 | assistant.getDeviceNumber());
        const auto state = assistant.currentState();
        m_spec.init(part, state);
        const auto address = m_spec.address(state, index);
        if (!address.exists()) return;
        sendMidiMessageIntroduction(part);
        m_sysExBuffer->setHeader(device, address.high, address.mid, address.low);
        m_spec.setValue(state, index, *m_sysExBuffer, m_spec.convertValue(part, state, index, value));
        this->sendMIDICommonMessage(*m_sysExBuffer);
    }
    // A message that has to come first; it may use the same buffer.
    virtual void sendMidiMessageIntroduction(ModelSrv::ModelPart* part) {}
    // Marks what the user has edited.
    virtual void execEditFlag(ModelSrv::ModelPart* part, std::uint16_t index) {}

protected:
    void sendMidiMessageAndMark(ModelSrv::ModelPart* part, const Value& value, std::uint16_t index) {
        if (this->isEnebleSendMidiMessage()) sendMidiMessage(part, value, index);
        if (this->isEnebleExecEditFlag()) execEditFlag(part, index);
    }

    MeassageSpecInterface<Value>& m_spec;
    SysExMessageBuffer* const m_sysExBuffer;
};

inline constexpr std::uint32_t ActionStatus_AnyTransfer =
    ActionStatus_VoiceTransfer | ActionStatus_WaveformTransfer;

// For blocks that the tone generator doesn't know. While it takes a whole program, nothing is sent.
template <typename T>
class SONORAK_TARNCMA_EXPORT UpdaterToSendMIDIMeassage : public MeassageUpdater<T> {
public:
    UpdaterToSendMIDIMeassage(MeassageSpecInterface<T>& spec, Assistant* assistant,
                              SysExMessageBuffer* sysExBuffer, std::uint8_t sendOption = 0,
                              std::uint32_t transferMask = ActionStatus_AnyTransfer)
        : MeassageUpdater<T>(spec, assistant, sysExBuffer, transferMask, sendOption) {}

    void update(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        if (!this->isTgiBulkExecut()) this->sendMidiMessageAndMark(part, value, index);
    }
};

// Names: every position travels as a parameter of its own, 0 behind the end of the text.
class SONORAK_TARNCMA_EXPORT StringUpdaterToSendMIDIMeassage : public MeassageUpdater<char*, std::uint8_t> {
public:
    StringUpdaterToSendMIDIMeassage(MeassageSpecInterface<std::uint8_t>& spec, Assistant* assistant,
                                    SysExMessageBuffer* sysExBuffer, std::uint8_t sendOption = 0)
        : MeassageUpdater(spec, assistant, sysExBuffer, ActionStatus_AnyTransfer, sendOption) {}

    void update(ModelSrv::ModelPart* part, const char* text, std::uint16_t index) override;
    virtual void sendText(ModelSrv::ModelPart* part, const char* text);
};

// The command by which the tone generator hears of a block, and which of its parameters it knows. Their codes
// are zero in this system.
struct TGInterfaceTable {
    struct Range {
        std::uint16_t first = 1;
        std::uint16_t last = 0;
    };

    constexpr bool contains(std::uint16_t index) const {
        for (const auto& range : parameters)
            if (index >= range.first && index <= range.last) return true;
        return false;
    }

    std::uint32_t command;
    Range parameters[3]{};
};

// What an updater has for the tone generator: a command for each change, or, while a whole program is
// transferred, a record in the buffer that the transfer takes.
template <typename T, typename Base>
class SONORAK_TARNCMA_EXPORT TGInterfaceUpdater : public Base {
public:
    template <typename... Arguments>
    TGInterfaceUpdater(const TGInterfaceTable& tgiTable, TGInterfaceBuffer* tgBuffer, Arguments&&... base)
        : Base(base...), m_tgBuffer(tgBuffer), m_tgiTable(tgiTable) {}

    virtual void sendTgInterface(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {
        if (m_tgiTable.contains(index) && drawUpTgIParameterCode(part, value, index))
            this->sendTgCommand(m_tgiTable.command | tgCommandOption(part), *m_tgBuffer);
    }
    void sendMessageToBulk(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {
        if (m_tgiTable.contains(index)) drawUpTgIParameterCode(part, value, index);
    }
    // Appends the parameter's record; false when there is nothing to tell.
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

// For blocks that the tone generator takes part in: command, message and edit mark, in this order.
template <typename T>
class SONORAK_TARNCMA_EXPORT UpdaterToSendMeassage : public TGInterfaceUpdater<T, MeassageUpdater<T>> {
public:
    UpdaterToSendMeassage(MeassageSpecInterface<T>& spec, const TGInterfaceTable& tgiTable,
                          Assistant* assistant, TGInterfaceBuffer* tgBuffer, SysExMessageBuffer* sysExBuffer,
                          std::uint32_t transferMask = ActionStatus_VoiceTransfer)
        : TGInterfaceUpdater<T, MeassageUpdater<T>>(tgiTable, tgBuffer, spec, assistant, sysExBuffer,
                                                    transferMask, std::uint8_t{0}) {}

    void update(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        sendMessageToNormal(part, value, index);
    }
    void sendMessageToNormal(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) {
        if (this->isEnebleSendTgiMessage()) this->sendTgInterface(part, value, index);
        this->sendMidiMessageAndMark(part, value, index);
    }
};

// The same for the blocks of voices, which are transferred whole.
template <typename T>
class SONORAK_TARNCMA_EXPORT UpdaterToSendBulkMeassage : public UpdaterToSendMeassage<T> {
public:
    using UpdaterToSendMeassage<T>::UpdaterToSendMeassage;

    void update(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        if (this->isTgiBulkExecut())
            this->sendMessageToBulk(part, value, index);
        else
            this->sendMessageToNormal(part, value, index);
    }
    std::uint16_t tgCommandOption(ModelSrv::ModelPart* part) override {
        return static_cast<VoiceParameterModel*>(part->getRoot())->getPart();
    }
};

// Effect blocks: the tone generator gets the type as a whole, with the preset, and once more when the type's
// parameters have been reset.
template <typename Base>
class SONORAK_TARNCMA_EXPORT EffectUpdater : public Base {
public:
    using Base::Base;
    using enum EffectParameterSpecTableInterface::Selector;

    void initialize(ModelSrv::ModelPart* part) override {
        if (m_presetChange) this->sendTgInterface(part, this->getValueFromIndx(part, Preset), Preset);
        m_presetChange = false;
    }
    bool drawUpTgIParameterCode(ModelSrv::ModelPart* part, const std::uint16_t& value,
                                std::uint16_t index) override {
        if (index < Preset) return false;
        const TGInterfaceBuffer::Bytes code{0, tgiParamCode2(index)};
        if (index > Preset) {
            this->m_tgBuffer->addEffectParameInterface(code, value, m_presetChange);
            return true;
        }
        std::uint32_t type = tgiFxTypeData(part);
        if (!IsTransferred || !this->isTgiBulkExecut()) {
            type |= 0x8000;
            m_presetChange = true;
        }
        this->m_tgBuffer->addParameInterface(code, type);
        return true;
    }
    // 0 stands for no effect.
    virtual std::uint16_t tgiFxTypeData(ModelSrv::ModelPart* part) {
        return static_cast<std::uint16_t>(this->getValueFromIndx(part, Msb) << 8 |
                                          this->getValueFromIndx(part, Lsb));
    }
    // The effect unit, where the tone generator has several.
    virtual std::uint8_t tgiParamCode2(std::uint16_t index) { return 0; }
    bool isPresetChange() const { return m_presetChange; }

private:
    static constexpr bool IsTransferred = std::is_same_v<Base, UpdaterToSendBulkMeassage<std::uint16_t>>;

    bool m_presetChange = false;
};

using EffectUpdaterToSendMeassage = EffectUpdater<UpdaterToSendMeassage<std::uint16_t>>;
using EffectUpdaterToSendBulkMeassage = EffectUpdater<UpdaterToSendBulkMeassage<std::uint16_t>>;

// Waveform blocks: known to the tone generator only.
template <typename T>
class SONORAK_TARNCMA_EXPORT UpdaterToSendTGInterface : public TGInterfaceUpdater<T, ModelUpdaterCma<T>> {
public:
    UpdaterToSendTGInterface(const TGInterfaceTable& tgiTable, Assistant* assistant,
                             TGInterfaceBuffer* tgBuffer)
        : TGInterfaceUpdater<T, ModelUpdaterCma<T>>(tgiTable, tgBuffer, assistant, ActionStatus_ReflectAny,
                                                    ActionStatus_WaveformTransfer, std::uint8_t{0}) {}

    void update(ModelSrv::ModelPart* part, const T& value, std::uint16_t index) override {
        if (this->isTgiBulkExecut())
            this->sendMessageToBulk(part, value, index);
        else if (this->isEnebleSendTgiMessage())
            this->sendTgInterface(part, value, index);
    }
};

// Lets a knob's new value act like the control change that the system has assigned to the knob.
SONORAK_TARNCMA_EXPORT void receiveAssignableKnob(Assistant& assistant, std::uint16_t controlNumberParameter,
                                                  std::uint8_t value, std::uint8_t part);

// A value moved by an offset that counts from `base`, within the tone generator's range.
constexpr int offsetData(int value, int offset, int maximum, int minimum = 0, int base = 64) {
    const int sum = value + offset;
    return sum < base ? minimum : std::min(sum - base, maximum);
}

} // namespace CMA
