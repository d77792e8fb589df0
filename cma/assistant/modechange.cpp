#include "cma/assistant/assistant.h"
#include "cma/assistant/sendmessagetools.h"
#include "cma/jobs/eventtypes.h"
#include "cma/models/additionalparametermodel.h"

namespace CMA {

void Assistant::changeState(std::uint32_t state, std::uint32_t) {
    if (state == currentState()) return;
    const auto previous = currentState();
    {
        const GroupIdScope scope(m_groupId, GroupId_Mirror);
        leaveState();
        m_generalState.setGeneralState(state);
        enterState();
    }
    if (previous == StmcSrv::StateTyp_GeneralMain || !m_playerPort) return;
    EvtSrv::MemoryHolder arg;
    EvtSrv::MemoryHolder ret;
    m_playerPort->sendClientPort(m_playerClientIndex, EvtTyp_StopAll, &arg, &ret, EvtSrv::EvtBehave_Void);
}

void Assistant::leaveState() {
    if (currentState() != StmcSrv::StateTyp_GeneralMain) return;
    constexpr std::uint16_t CurrentSelectPart = 0;
    constexpr std::uint16_t CurrentSelectAudioPart = 1;
    auto& common = getAdditionalModel()->common.param8;
    common.write(CurrentSelectPart, 0);
    common.write(CurrentSelectAudioPart, 1);
}

// The instrument hears of voice mode at once, and of the others with the program that is loaded next.
void Assistant::enterState() {
    if (isStateMaster()) return;
    if (isStateVoice()) m_sendTools->sendModeChangeVoice(false);
    if (isStatePerformance()) {
        constexpr std::uint16_t CategorySearchType = 5;
        const bool defer = getAdditionalModel()->voice.param8.value(CategorySearchType) == 0;
        m_sendTools->sendModeChangePerformance(defer);
    }
    if (isStateMulti()) m_sendTools->sendModeChangeMulti(true);
    if (isStateDemo()) m_sendTools->sendModeChangeDemo(true);
}

} // namespace CMA
