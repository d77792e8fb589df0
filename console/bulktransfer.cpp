/*
 * Moves voices and bulk data between the program and the instrument in two ways. Sending and
 * looking up stored voices goes through m_bulkSender, and the caller waits for the outcome. Queued
 * bulks go through the assistant instead: a step sends or requests one block and returns, and the
 * reply brings the next step until the progress is 100. Types and blocks therefore have to be
 * queued before the first step.
 */
#include "console/bulktypes.h"
#include "console/cmidireceive.h"
#include "console/csynchronousbulksender.h"
#include "console/czentrabulkassistant.h"
#include "console/instrumentcommands.h"
#include "console/userswork.h"
#include "console/waitcursor.h"
#include "console/waitingtime.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"

HRESULT ZentraIMemAPI::startBulkSender() {
    if (!isSynchronised()) {
        m_bulkSender->clear();
        return S_OK;
    }
    const auto commands = m_commands; // stays until the wait is over
    const WaitCursor cursor;
    // Expecting comes before the call is queued, so an answer can't arrive ahead of it.
    commands->voicesSent.expect();
    QMetaObject::invokeMethod(m_bulkSender.get(), &CSynchronousBulkSender::proceed, Qt::QueuedConnection);
    // The connection may be lost during the wait, so being synchronised is asked again.
    return commands->voicesSent.wait(waitingTime(120000), Reply::Input::Dropped) && isSynchronised() ? S_OK
                                                                                                     : E_FAIL;
}

void ZentraIMemAPI::keepStoredVoices() {
    m_bulkSender->clear();
}

std::optional<QStringList> ZentraIMemAPI::findOtherVoices() {
    return findOtherVoices(m_bulkSender->waitingPlaces());
}

std::optional<QStringList> ZentraIMemAPI::findOtherVoices(int bank, int program) {
    StoredPlace place{bank, program, {}};
    getContentData(place.before, bank, program);
    return findOtherVoices(StoredPlaces{place});
}

std::optional<QStringList> ZentraIMemAPI::findOtherVoices(StoredPlaces places) {
    // An empty list means that nothing differs or there was nothing to ask; no list at all means
    // that the look brought no result.
    if (!isSynchronised() || places.empty()) return QStringList();
    const auto commands = m_commands; // both stay until the wait is over
    // Shared with the callback, which may still run after the wait has timed out and this function
    // has returned.
    const auto others = std::make_shared<std::optional<QStringList>>();
    const WaitCursor cursor;
    commands->voicesSeen.expect();
    m_bulkSender->look(std::move(places), [=](const CSynchronousBulkSender::Seen& seen) {
        // The list is created even if no voice is added, which tells a look without findings from
        // a failed one.
        if (seen) others->emplace();
        for (const auto& voice : seen.value_or(std::vector<CSynchronousBulkSender::SeenVoice>()))
            if (!voice.isSame && !voice.isExpected) (*others)->append(QString::fromLatin1(voice.name));
        commands->voicesSeen.arrive();
    });
    commands->voicesSeen.wait(waitingTime(120000), Reply::Input::Dropped);
    return *others;
}

bool ZentraIMemAPI::mayVoiceDiffer(int bank, int program) {
    return isSynchronised() && m_usersWork->mayDiffer(voiceNumber(bank, program));
}

HRESULT ZentraIMemAPI::queueBulkBlock(int bank, int program) {
    const MemAPILock lock(*this);
    return assistant() && assistant()->bulk().queueBulkBlock(bank, program) ? S_OK : E_FAIL;
}

HRESULT ZentraIMemAPI::queueBulkType(int type) {
    if (type == Bulk::BulkType_Current) type = isVoiceMode() ? Bulk::BulkType_Voice : Bulk::BulkType_Mixing;
    const MemAPILock lock(*this);
    return assistant() && assistant()->bulk().queueBulkType(type) ? S_OK : E_FAIL;
}

HRESULT ZentraIMemAPI::sendQueuedBulk() {
    return transferNextBulk(&CZentraBulkAssistant::sendNextBulk);
}

HRESULT ZentraIMemAPI::receiveQueuedBulk() {
    return transferNextBulk(&CZentraBulkAssistant::requestNextBulk);
}

// The reply to this step brings the next one.
HRESULT ZentraIMemAPI::transferNextBulk(bool (CZentraBulkAssistant::*step)()) {
    const MemAPILock lock(*this);
    if (!assistant()) return E_FAIL;
    auto& bulk = assistant()->bulk();
    face()->emitBulkProgress(bulk.bulkProgress());
    // The step runs only below 100. When it fails, the progress is still short of 100, and that is
    // how the end below tells an error from completion.
    if (bulk.bulkProgress() < 100 && (bulk.*step)()) {
        m_receive->setExpectedReplyNum(1);
        face()->startBulkTimer();
        return S_OK;
    }
    face()->stopBulkTimer();
    if (bulk.bulkProgress() == 100)
        face()->emitBulkProgress(100);
    else
        face()->emitBulkError(Bulk::Error::General);
    return S_FALSE;
}

HRESULT ZentraIMemAPI::stopBulk() {
    const MemAPILock lock(*this);
    if (!assistant()) return E_FAIL;
    auto& bulk = assistant()->bulk();
    m_receive->setExpectedReplyNum(-1);
    // The direction is asked while the queue still exists; an end is sent only if this side isn't
    // receiving.
    if (!bulk.isBulkReceiving()) bulk.sendBulkEnd();
    bulk.clearBulkQueue();
    face()->forgetTransfer();
    m_receive->storeReceived();
    return S_OK;
}
