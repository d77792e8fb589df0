/*
 * Runs the check as a small state machine. start() asks for a sign of life and waits for the
 * instrument, instrumentSeen() goes on to the reply and sends the request, and
 * checkIdentityReply() ends the wait and reports the version or the wrong hardware. State, retry
 * mark and watches change under m_lock, as several threads get here. Signals and MIDI go out after
 * its release, because a slot that called back would otherwise block on a mutex its own thread
 * holds.
 */
#include "console/cidentityrequest.h"

#include "cma/tables/messages.h"
#include "console/activesenserequest.h"
#include "console/waitingtime.h"
#include "console/zentraimemapi.h"

#include <utility>

namespace {

void requestPresence(ZentraIMemAPI& memAPI) {
    memAPI.sendToInstrument(ZentraEditorMidi::MessageKind::ParameterRequest, CMA::Messages::Presence);
}

} // namespace

ActiveSenseRequest::ActiveSenseRequest(ZentraIMemAPI& memAPI) {
    m_timer.setTimeoutCallback([&memAPI] { requestPresence(memAPI); });
    m_timer.start(static_cast<int>(waitingTime(500).count()));
}

CIdentityRequest::CIdentityRequest(ZentraIMemAPI& memAPI) : m_memAPI(memAPI) {
    moveToThread(memAPI.MAPI_qself()->thread());
    connect(&m_instrumentWatch, &CTimerThread::timeOut, this, [this] { timeOut(Awaited::Instrument); });
    connect(&m_replyWatch, &CTimerThread::timeOut, this, [this] { timeOut(Awaited::Reply); });
}

void CIdentityRequest::start() {
    {
        const std::lock_guard guard(m_lock);
        await(Awaited::Instrument);
    }
    requestPresence(m_memAPI);
}

bool CIdentityRequest::awaitsInstrument() {
    const std::lock_guard guard(m_lock);
    return m_awaited == Awaited::Instrument;
}

void CIdentityRequest::instrumentSeen() {
    {
        const std::lock_guard guard(m_lock);
        if (m_awaited != Awaited::Instrument) return;
        await(Awaited::Reply);
    }
    sendIdentityRequest();
}

// The reply is F0 7E .. .. .. .. .. ..  3C or 3D  06  version ..  .. .. F7.
bool CIdentityRequest::checkIdentityReply(std::span<const std::uint8_t> message) {
    // The size is checked first, as fixed positions up to 10 are read below.
    if (message.size() != 15 || message[1] != 0x7E) return false;
    {
        const std::lock_guard guard(m_lock);
        if (m_awaited != Awaited::Reply) return false;
        await(Awaited::Nothing);
    }
    if ((message[8] != 0x3C && message[8] != 0x3D) || message[9] != 0x06) {
        emit emitIncorrectHardware();
        return false;
    }
    emit emitMachineVersion(message[10]);
    return true;
}

void CIdentityRequest::await(Awaited awaited) {
    m_awaited = awaited;
    m_retried = false;
    m_instrumentWatch.stopTimer();
    m_replyWatch.stopTimer();
    if (awaited == Awaited::Instrument) m_instrumentWatch.startTimer();
    if (awaited == Awaited::Reply) m_replyWatch.startTimer();
}

void CIdentityRequest::timeOut(Awaited awaited) {
    bool failed;
    {
        const std::lock_guard guard(m_lock);
        // The wait may have ended while its time-out was on the way.
        if (m_awaited != awaited) return;
        failed = m_retried;
        await(failed ? Awaited::Nothing : awaited);
        // Has to follow await(), which clears the mark. The first time-out of a reply thus starts
        // another 5000, and the second finds the mark set and gives up.
        m_retried = true;
    }
    if (failed) emit emitTimeOutErr(Bulk::Error::TimeOut);
    if (!failed && awaited == Awaited::Reply) sendIdentityRequest();
}

void CIdentityRequest::sendIdentityRequest() {
    constexpr std::uint8_t request[] = {0xF0, 0x7E, 0x00, 0x06, 0x01, 0xF7};
    m_memAPI.MAPI_writeMIDI(request, sizeof request);
}
