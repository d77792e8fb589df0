/*
 * Works through a list of parameter addresses and moves each between editor and instrument, one at
 * a time. start() fills the queue, and sendNext() takes its front into m_current and hands it to
 * transfer(). Where an answer is awaited, parameterChangeReceived() matches it against m_current
 * and calls finishOne(), which reports progress and goes on to the next. Messages sent from here
 * start the bulk timer, and the awaited answer stops it.
 */
#include "console/csyncparamsender.h"

#include "cma/tables/messages.h"
#include "console/cmidireceive.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"

using ZentraEditorMidi::Address;
using ZentraEditorMidi::MessageKind;
using ZentraEditorMidi::SyncDirection;
namespace Messages = CMA::Messages;

CSyncParamSender::CSyncParamSender(ZentraIMemAPI& memAPI) : m_memAPI(memAPI) {
    connect(memAPI.midiReceive(), &CMidiReceive::parameterChangeReceive, this,
            &CSyncParamSender::parameterChangeReceived);
}

void CSyncParamSender::start(std::deque<Address> parameters, SyncDirection direction) {
    m_waiting = std::move(parameters);
    m_total = m_waiting.size();
    m_direction = direction;
    m_foreignModes = 0;
    m_isRunning = true;
    sendNext();
}

void CSyncParamSender::sendNext() {
    if (!m_isRunning || m_waiting.empty()) return;
    m_current = m_waiting.front();
    m_waiting.pop_front();
    if (!transfer(m_current)) m_memAPI.face()->emitBulkError(Bulk::Error::General);
}

bool CSyncParamSender::transfer(Address address) {
    if (m_direction == SyncDirection::Receive) {
        // Told before the request goes out, so that the receiver is prepared by the time the
        // answer can come.
        m_memAPI.midiReceive()->expectAnswer(address);
        return send(MessageKind::ParameterRequest, address, {});
    }
    if (address == Messages::Mode) return sendValue(address, m_memAPI.get(kEditorState::kMode));
    if (address == Messages::VoiceProgram) {
        m_memAPI.midiReceive()->expectAnswer(address);
        return sendValue(address, m_memAPI.get(kMultiPartVoice::kProgramNumber));
    }
    // No answer is awaited for these, so finishOne() follows at once and a row of them is worked
    // off in nested calls.
    if (!m_memAPI.sendAnswer(address)) return false;
    finishOne();
    return true;
}

bool CSyncParamSender::sendValue(Address address, int value) {
    return send(MessageKind::ParameterChange, address, {static_cast<std::uint8_t>(value)});
}

bool CSyncParamSender::send(MessageKind kind, Address address, std::initializer_list<std::uint8_t> data) {
    m_memAPI.face()->startBulkTimer();
    return m_memAPI.sendToInstrument(kind, address, data) >= 0;
}

void CSyncParamSender::parameterChangeReceived(Address address, int value) {
    constexpr int mostCorrections = 3;
    const bool isMode =
        m_current == Messages::Mode && (address == Messages::Mode || address == Messages::ModeNotice);
    if (!m_isRunning || (address != m_current && !isMode)) return;
    m_memAPI.face()->stopBulkTimer();
    if (!isMode || EditorMode::isKnown(value)) return finishOne();
    // An unknown mode is answered with the editor's own, in either direction. The first three such
    // answers lead to a new attempt, the fourth to the error.
    if (++m_foreignModes > mostCorrections || !sendValue(Messages::Mode, m_memAPI.get(kEditorState::kMode)))
        m_memAPI.face()->emitBulkError(Bulk::Error::General);
}

void CSyncParamSender::finishOne() {
    m_current = {};
    if (m_waiting.empty()) {
        m_isRunning = false;
        m_memAPI.midiReceive()->parametersSynchronised();
    }
    // With 4 parameters of which 3 still wait, this gives 1 * 100 / 4 = 25.
    emit progress(static_cast<int>((m_total - m_waiting.size()) * 100 / m_total));
    sendNext();
}
