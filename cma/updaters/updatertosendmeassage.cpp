#include "cma/updaters/updatertosendmeassage.h"

namespace CMA {

void StringUpdaterToSendMIDIMeassage::execCharUpdate(ModelSrv::ModelPart* part, const char* text,
                                                     std::uint16_t index) {
    if (isTgiBulkExecut()) return;
    if (isEnebleSendMidiMessage()) sendText(part, text);
    if (isEnebleExecEditFlag()) execEditFlag(part, index);
}

void StringUpdaterToSendMIDIMeassage::sendText(ModelSrv::ModelPart* part, const char* text) {
    for (std::uint16_t position = 0; position < m_spec.parameterSum(); ++position)
        sendMidiMessage(part, static_cast<std::uint8_t>(*text ? *text++ : 0), position);
}

} // namespace CMA
