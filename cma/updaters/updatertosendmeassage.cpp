#include "cma/updaters/updatertosendmeassage.h"

namespace CMA {

StringUpdaterToSendMIDIMeassage::StringUpdaterToSendMIDIMeassage(MeassageSpecInterface<std::uint8_t>& spec,
                                                                 Assistant* assistant,
                                                                 SysExMessageBuffer* sysExBuffer,
                                                                 std::uint8_t sendOption)
    : ModelUpdaterCma(assistant, ActionStatus_ReflectAny,
                      ActionStatus_VoiceTransfer | ActionStatus_WaveformTransfer, sendOption),
      m_spec(spec), m_sysExBuffer(sysExBuffer) {}

void StringUpdaterToSendMIDIMeassage::execCharUpdate(ModelSrv::ModelPart* part, const char* text,
                                                     std::uint16_t index) {
    if (isTgiBulkExecut()) {
        sendMessageToBulk(part, text, index);
        return;
    }
    if (isEnebleSendMidiMessage()) sendMidiMessage(part, text, index);
    if (isEnebleExecEditFlag()) execEditFlag(part, index);
}

void StringUpdaterToSendMIDIMeassage::sendMidiMessage(ModelSrv::ModelPart* part, const char* text,
                                                      std::uint16_t index) {
    if (!checkDeviceId()) return;
    const auto device = static_cast<std::uint8_t>(0x10 | getDeviceId());
    const auto state = m_assistant->currentState();
    m_spec.init(part, state);
    if (!m_spec.isCommandToModeExists(state)) return;
    for (std::uint16_t position = 0; position < m_spec.parameterSum(); ++position) {
        const auto character = static_cast<std::uint8_t>(*text ? *text++ : 0);
        const auto address = m_spec.address(state, position);
        if (!address.exists()) continue;
        sendMidiMessageIntroduction(part, character, index, device);
        m_sysExBuffer->setHeader(device, address.high, address.mid, address.low);
        m_spec.setValue(state, position, *m_sysExBuffer,
                        m_spec.convertValue(part, state, position, character));
        sendMIDICommonMessage(*m_sysExBuffer);
    }
}

} // namespace CMA
