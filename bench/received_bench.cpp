// A parameter change from the instrument until the model has it. Its yardstick is that of the way out.

#include "base/ydebug.h"
#include "bench/allocations.h"
#include "cma/assistant/assistant.h"
#include "cma/models/coremodelserver.h"
#include "cma/updaters/sendmessagebridge.h"
#include "syssrv/evtsrv/eventportmanager.h"

#include <mutex>

namespace {

using namespace CMA;

// Sends one parameter change again and again to a complete assistant. The three address bytes
// choose the parameter, and the mode chooses the state the assistant must be in before the first
// message.
void receive(benchmark::State& state, std::uint32_t mode, std::uint8_t high, std::uint8_t mid,
             std::uint8_t low) {
    BSTD::YDebug::setErrorMode(false); // there is no content server
    EvtSrv::EventPortManager manager{EvtSrv::ConBehave_DirectOnly};
    // Declared before the bridge and the assistant, so both are built, used and destroyed while
    // the manager is locked.
    const std::lock_guard lock(manager);
    SendMessageBridge bridge;
    Assistant assistant(&manager, instrumentModelSpec, &bridge, nullptr, nullptr, nullptr, false);
    assistant.getVoiceModel(0)->initialize(VoiceParameterModel::NormalVoice);
    assistant.changeState(mode, 0);

    // A system exclusive message, from 0xF0 to 0xF7. The address is in bytes 5 to 7, the value in
    // byte 8.
    std::uint8_t message[] = {0xF0, 0x7D, 0x10, 0x7F, 0x0D, high, mid, low, 0, 0xF7};
    const AllocationsPerRound allocations(state);
    for (auto _ : state) {
        // The value alternates between 1 and 0, so each message differs from the one before.
        message[8] ^= 1;
        assistant.receiveSystemExclusive(sizeof message, message, GroupWord_Received, 255);
    }
}

void receivedVoiceParameter(benchmark::State& state) {
    receive(state, StmcSrv::StateTyp_GeneralVoice, 0x40, 0x00, 0x40);
}
BENCHMARK(receivedVoiceParameter);

void receivedMultiPartParameter(benchmark::State& state) {
    receive(state, StmcSrv::StateTyp_GeneralMulti, 0x37, 0x05, 0x0E);
}
BENCHMARK(receivedMultiPartParameter);

} // namespace
