#include "console/csynchronousbulksender.h"

#include "console/cmidireceive.h"
#include "console/reply.h"
#include "console/userswork.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"

#include <utility>

CSynchronousBulkSender::CSynchronousBulkSender(ZentraIMemAPI& memAPI, Reply& sent)
    : m_memAPI(memAPI), m_sent(sent) {
    moveToThread(memAPI.face()->thread());
    connect(memAPI.face(), &ZentraQObject::bulkEnd, this, &CSynchronousBulkSender::bulkEnded);
}

void CSynchronousBulkSender::enqueue(int bank, int program) {
    const std::lock_guard guard(m_lock);
    m_voices.emplace_back(bank, program);
}

void CSynchronousBulkSender::clear() {
    if (!takeVoices().empty()) m_memAPI.usersWork().edited(UsersWork::StoredVoices);
}

CSynchronousBulkSender::Voices CSynchronousBulkSender::takeVoices() {
    const std::lock_guard guard(m_lock);
    return std::exchange(m_voices, {});
}

void CSynchronousBulkSender::proceed() {
    if (m_busy || !m_sent.isExpected() || !m_memAPI.beginTransfer(this)) return;
    const Voices voices = takeVoices();
    if (voices.empty()) return finish();
    m_busy = true;
    if (!m_memAPI.isSynchronised()) return m_memAPI.face()->emitBulkError(Bulk::Error::General);
    for (const auto& [bank, program] : voices) m_memAPI.queueBulkBlock(bank, program);
    m_memAPI.sendQueuedBulk();
}

// An instrument that lacks some of them isn't in step any longer.
void CSynchronousBulkSender::bulkEnded(bool ok) {
    if (!std::exchange(m_busy, false)) return;
    if (!ok) {
        m_memAPI.usersWork().edited(UsersWork::StoredVoices);
        m_memAPI.set(kEditorState::kOnline, OnlineState::Offline);
    }
    m_memAPI.midiReceive()->whenQuiet(*this, [this](bool) { finish(); });
}

void CSynchronousBulkSender::finish() {
    m_memAPI.stopBulk();
    m_memAPI.endTransfer(this);
    m_sent.arrive();
}
