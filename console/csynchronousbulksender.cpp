#include "console/csynchronousbulksender.h"

#include "console/cmidireceive.h"
#include "console/reply.h"
#include "console/userswork.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"

#include <QApplication>

#include <algorithm>
#include <utility>

CSynchronousBulkSender::CSynchronousBulkSender(ZentraIMemAPI& memAPI, Reply& sent)
    : m_memAPI(memAPI), m_sent(sent) {
    m_pause.setSingleShot(true);
    moveToThread(memAPI.face()->thread());
    connect(memAPI.face(), &ZentraQObject::bulkEnd, this, &CSynchronousBulkSender::bulkEnded);
    connect(&m_pause, &QTimer::timeout, this, &CSynchronousBulkSender::proceed);
}

void CSynchronousBulkSender::enqueue(int bank, int program) {
    const std::lock_guard guard(m_lock);
    m_voices.emplace_back(bank, program);
}

void CSynchronousBulkSender::clear() {
    keep(takeVoices());
}

bool CSynchronousBulkSender::mayReplaceOthers() {
    return std::ranges::any_of(waitingVoices(), [this](const auto& voice) {
        return m_memAPI.mayVoiceDiffer(voice.first, voice.second);
    });
}

CSynchronousBulkSender::Voices CSynchronousBulkSender::takeVoices() {
    const std::lock_guard guard(m_lock);
    return std::exchange(m_voices, {});
}

CSynchronousBulkSender::Voices CSynchronousBulkSender::waitingVoices() {
    const std::lock_guard guard(m_lock);
    return m_voices;
}

void CSynchronousBulkSender::keep(const Voices& voices) {
    for (const auto& [bank, program] : voices)
        m_memAPI.usersWork().voiceKept(m_memAPI.voiceNumber(bank, program));
}

// The transfer covers the editor, so it waits for the second half of a double click, and for the last one of
// many quick choices.
void CSynchronousBulkSender::otherVoiceChosen() {
    QMetaObject::invokeMethod(this, [this] {
        sendProgramLater();
        m_pause.start(QApplication::doubleClickInterval());
    });
}

void CSynchronousBulkSender::programGoes() {
    forgetProgram();
    m_programGoes = true;
}

void CSynchronousBulkSender::forgetProgram() {
    m_dueMode.reset();
    m_pause.stop();
}

void CSynchronousBulkSender::sendProgramLater() {
    m_dueMode = m_memAPI.isVoiceMode();
}

// Once the editor isn't in step or in another mode, a synchronisation decides what goes where. A multi that
// was chosen at the panel comes instead.
bool CSynchronousBulkSender::isProgramDue() {
    if (!m_memAPI.isSynchronised() || m_dueMode != m_memAPI.isVoiceMode() ||
        m_memAPI.midiReceive()->isMultiDue())
        forgetProgram();
    return m_dueMode && !m_pause.isActive();
}

void CSynchronousBulkSender::proceed() {
    const bool sendsVoices = m_sent.isExpected(), sendsProgram = isProgramDue();
    if (m_busy || !(sendsVoices || sendsProgram) || !m_memAPI.beginTransfer(this)) return;
    if (sendsVoices) m_sending = takeVoices();
    if (m_sending.empty() && !sendsProgram) return finish();
    m_busy = true;
    if (!m_memAPI.isSynchronised()) return m_memAPI.face()->emitBulkError(Bulk::Error::General);
    if (m_sending.empty()) return m_memAPI.sendEditedProgram();
    for (const auto& [bank, program] : m_sending) m_memAPI.queueBulkBlock(bank, program);
    m_memAPI.sendQueuedBulk();
}

// An instrument that lacks some of it isn't in step any longer.
void CSynchronousBulkSender::bulkEnded(bool ok) {
    const bool isOwn = std::exchange(m_busy, false);
    const bool isProgram = std::exchange(m_programGoes, false) && m_memAPI.isSynchronised();
    if (!ok && (isOwn || isProgram)) m_memAPI.face()->goOffline();
    if (!isOwn) return;
    const Voices sent = std::exchange(m_sending, {});
    if (!ok) keep(sent);
    m_memAPI.midiReceive()->whenQuiet(*this, [this](bool) { finish(); });
}

// Whoever has stored voices meanwhile waits for the next transfer.
void CSynchronousBulkSender::finish() {
    m_memAPI.stopBulk();
    m_memAPI.endTransfer(this);
    if (waitingVoices().empty()) m_sent.arrive();
}
