/*
 * Watches the additional model and turns its changes into messages to the instrument, calls to the
 * tone generator and the start or end of a comparison. The constructor hangs a sender on each
 * block; common and part changes go through a switch on the element, the rest through small
 * functions in watchOperations. Most messages pass through operate, which asks the link whether to
 * send. The last compare modes are remembered, so that only a real change between editing and
 * comparing has an effect.
 */
#include "cma/assistant/editorstate.h"

#include "cma/assistant/assistant.h"
#include "cma/jobs/modelfreeze.h"
#include "cma/jobtools/jobtools.h"
#include "cma/models/multiparametermodel.h"
#include "cma/models/systemparametermodel.h"
#include "cma/models/voiceparametermodel.h"
#include "cma/tables/elements.h"
#include "cma/tables/messages.h"
#include "cma/updaters/instrumentlink.h"
#include "cma/updaters/parametersender.h"
#include "cma/updaters/sendmessagetools.h"
#include "cma/updaters/tonegenerator.h"

#include <utility>

namespace CMA {

namespace {

using EditState = AdditionalParameterModel::EditStateParam8::EditState;

constexpr auto PartSum = AdditionalParameterModel::PartSum;
constexpr std::uint16_t Word_Remote = 1;

} // namespace

// The functions added here hold this object and use its members. m_watches is declared last and so
// is destroyed first, before the remembered modes they work on.
EditorState::EditorState(Assistant& assistant, ToneGenerator& toneGenerator)
    : m_assistant(assistant), m_toneGenerator(toneGenerator), m_state(*assistant.getAdditionalModel()) {
    m_watches.addSender(m_state.common.param8,
                        [this](std::uint16_t index, std::uint8_t value) { commonChanged(index, value); });
    for (std::uint8_t part = 0; part < PartSum; ++part) {
        auto& node = *m_state.parts.getElement(part);
        m_watches.addSender(node.param8, [this, part](std::uint16_t index, std::uint8_t value) {
            partChanged(part, index, value);
        });
        // Part and element are captured by value, as the loop counters are gone when the function
        // runs. Only this one element is sent again.
        for (std::uint16_t element = 0; element < AdditionalParameterModel::ElementSum; ++element)
            m_watches.addSender(node.elements.getElement(element)->param8,
                                [=, this](std::uint16_t index, std::uint8_t) {
                                    if (index == ADD::ElementParam8::ElementMuteSwitch)
                                        m_toneGenerator.switchElements(part, element, 1);
                                });
    }
    watchOperations();
}

void EditorState::watchOperations() {
    // The functions below that capture tools refer to this object for as long as they are watched,
    // so it has to outlive m_watches.
    auto& tools = *m_assistant.getSendMessageTools();
    m_watches.addSender(m_state.voice.param8, [this](std::uint16_t index, std::uint8_t value) {
        // Indexed by the element, so the order must match the first three elements of the voice
        // block: a change of element 2 sends VoiceProgram. Higher elements are not sent.
        constexpr SysExAddress selection[] = {Messages::VoiceBankMsb, Messages::VoiceBankLsb,
                                              Messages::VoiceProgram};
        if (index < std::size(selection) && (m_assistant.isStateVoice() || m_assistant.isStateMulti()))
            operate(selection[index], {value});
    });
    m_watches.addSender(m_state.multi.param8, [this](std::uint16_t index, std::uint8_t value) {
        if (index == ADD::MultiParam8::CurrentNumber && m_assistant.isStateMulti())
            operate(Messages::MultiNumber, {value});
    });
    m_watches.addSender(m_state.bypass.param8, [this](std::uint16_t index, std::uint8_t value) {
        m_toneGenerator.bypass(index);
        // All switches travel in one byte, so each change sends the whole set. The changed one is
        // taken from value, which makes the result independent of whether the block already holds
        // it. A switch whose entry in bypassBits is 2 adds 4 when it is 1.
        unsigned switches = 0;
        for (std::uint16_t i = 0; i < std::size(ADD::bypassBits); ++i)
            switches |= unsigned{i == index ? value : m_state.bypass.param8.value(i)} << ADD::bypassBits[i];
        operate(Messages::EffectBypass, {static_cast<std::uint8_t>(switches)});
    });
    m_watches.addSender(m_state.tempo.param8, [this](std::uint16_t, std::uint8_t value) {
        operate(Messages::TempoSource, {value});
    });
    m_watches.addSender(m_state.remote.param8, [this](std::uint16_t index, std::uint8_t value) {
        using namespace ADD::RemoteParam8;
        if (index == ControlTemplateNumber) operate(Messages::RemoteTemplate, {value}, Word_Remote);
        if (index == CurrentTemplateStore) operate(Messages::RemoteTemplateStored, {value}, Word_Remote);
    });
    // These go out whatever the context.
    m_watches.addSender(m_state.utility.param8, [&tools](std::uint16_t index, std::uint8_t value) {
        if (index == ADD::UtilityParam8::QuickSetupNumber) tools.sendUtilityOperation(value);
    });
    m_watches.addSender(m_state.favorite.param8, [this, &tools](std::uint16_t index, std::uint8_t value) {
        using namespace ADD::FavoriteParam8;
        auto& voice = m_state.favorite.param8;
        // Only the flag triggers the message, with bank and program read from the block at that
        // moment. They have to be written before the flag.
        if (index == FavoriteFlag)
            tools.sendFavoriteVoice(voice.value(BankSelectMsb), voice.value(BankSelectLsb),
                                    voice.value(ProgramNumber), value);
    });
    // The path is the editor's own: it is marked, but not sent.
    auto& path = m_assistant.getSystemModel()->system.autoloadPath;
    m_watches.addSender(path, [this](auto, const char*) {
        if (m_assistant.getLink().marksNow())
            markEdited(m_state.utility.param8, ADD::UtilityParam8::ModeEdit);
    });
}

void EditorState::operate(SysExAddress address, std::initializer_list<std::uint8_t> data,
                          std::uint16_t word) {
    // While the link doesn't send, the message is dropped here and not kept for later.
    if (m_assistant.getLink().sendsNow()) m_assistant.getSendMessageTools()->send(address, data, word);
}

void EditorState::commonChanged(std::uint16_t index, std::uint8_t value) {
    using namespace ADD::CommonParam8;
    switch (index) {
    case CurrentSelectPart:
        operate(Messages::SelectedPart, {value});
        // Solo belongs to the selected part, so with solo on a new selection changes which part is
        // heard and must be sent again.
        if (m_state.common.param8.value(PartSoloSwitch) == 1) soloChanged(1);
        break;
    case ModeEditCompare:
        multiCompared(value);
        break;
    case PartSoloSwitch:
        soloChanged(value);
        break;
    case CompareStateFlag:
        // The exchange comes first in the condition, so the value is remembered in performance
        // mode too, though nothing is sent there. Repeating a value sends nothing. This message
        // doesn't go through operate and so doesn't ask the link.
        if (std::exchange(m_lastCompare, value) != value && !m_assistant.isStatePerformance())
            m_assistant.getSendMessageTools()->sendCompareState(value);
        break;
    default:
        break;
    }
}

void EditorState::soloChanged(std::uint8_t solo) {
    // Solo affects the other parts too, so all parts of the current mode are switched again, not
    // just the selected one.
    m_toneGenerator.switchParts(0, m_assistant.getGeneralStateTool().partSum());
    operate(Messages::PartSolo, {solo, m_state.common.param8.value(ADD::CommonParam8::CurrentSelectPart)});
}

// While the stored program is compared with the edited one, the models hold it and take no edits.
void EditorState::multiCompared(std::uint8_t mode) {
    auto& tools = *m_assistant.getJobTools();
    const auto last = std::exchange(m_lastMultiMode, mode);
    // Only the steps from Edited to Comparing and back do something. Any other change of mode is
    // just remembered.
    if (last == EditState::Edited && mode == EditState::Comparing) {
        // The recall is asked for while the models still take updates; once they are disabled,
        // they could not take over the stored program.
        compareProgram<JOB::Kind_Begin>();
        enableModelUpdates(tools, false);
        tools.setCompareStateFlag(true);
    } else if (last == EditState::Comparing && mode == EditState::Edited) {
        // The reverse order for the same reason: updates are enabled before the edited program is
        // brought back.
        enableModelUpdates(tools, true);
        compareProgram<JOB::Kind_End>();
        tools.setCompareStateFlag(false);
    }
}

// The kind is part of the request's type, hence the template. Demo mode is compared as a multi,
// and in voice mode nothing is asked for here.
template <JOB::Kind kind>
void EditorState::compareProgram() {
    if (m_assistant.isStatePerformance()) m_assistant.ask(Ask<EvtTyp_RecallCompareOfPerf, kind>{});
    if (m_assistant.isStateMulti() || m_assistant.isStateDemo())
        m_assistant.ask(Ask<EvtTyp_RecallCompareOfMulti, kind>{});
}

void EditorState::voiceCompared(std::uint8_t part, std::uint8_t mode) {
    auto& tools = *m_assistant.getJobTools();
    // Each part has its own last mode, so one part's comparison doesn't disturb what is remembered
    // for another. The part comes from the constructor's loop and stays below PartSum.
    const auto last = std::exchange(m_lastVoiceModes[part], mode);
    if (last == EditState::Edited && mode == EditState::Comparing) {
        m_assistant.ask(BeginVoiceComparison{part});
        // As with multis, updates stop only after the comparison has been asked for, and start
        // again before its end is. Here just this part's voice is affected.
        enableVoiceUpdates(tools, part, false);
        tools.setCompareStateFlag(true);
    } else if (last == EditState::Comparing && mode == EditState::Edited) {
        enableVoiceUpdates(tools, part, true);
        m_assistant.ask(EndVoiceComparison{part});
        tools.setCompareStateFlag(false);
    }
}

void EditorState::partChanged(std::uint8_t part, std::uint16_t index, std::uint8_t value) {
    using namespace ADD::PartParam8;
    auto& state = m_state.parts.getElement(part)->param8;
    // Element solo decides about all elements of the part, so they are all sent again, unlike a
    // single mute.
    const auto resendElements = [&] {
        m_toneGenerator.switchElements(part, 0, AdditionalParameterModel::ElementSum);
    };
    switch (index) {
    case CurrentSelectElement:
        // Without solo the selected element has no influence on what sounds, and nothing needs
        // sending.
        if (state.value(ElementSoloSwitch) == 1) resendElements();
        break;
    case ModeEditCompare:
        voiceCompared(part, value);
        break;
    case PartMuteSwitch:
        m_toneGenerator.switchParts(part, 1);
        // The value comes before the part in the data bytes, and likewise for the assignable
        // switches.
        operate(Messages::PartMute, {value, part});
        break;
    case ElementSoloSwitch:
        resendElements();
        break;
    case AssignableSwitch1:
    case AssignableSwitch2: {
        // Both switches go out together, whichever changed: bit 0 is the first and bit 1 the
        // second. Only the second on gives 2, both give 3. The shift binds tighter than the or, so
        // it moves the second switch alone.
        const int switches = (state.value(AssignableSwitch1) == 1) | (state.value(AssignableSwitch2) == 1)
                                                                         << 1;
        operate(Messages::AssignableSwitches, {static_cast<std::uint8_t>(switches), part});
        break;
    }
    default:
        break;
    }
}

} // namespace CMA
