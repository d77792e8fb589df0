/*
 * Brings the instrument up to date in the background, one task at a time: a look at voices stored
 * there, voices that were stored here, or the edited program. Requests fill queues or set flags,
 * and proceed() picks the most urgent one, takes the transfer and lets start() queue its bulk
 * blocks. The end comes back as a signal to bulkEnded(), and finish() gives the transfer back and
 * settles what was sent. Requests may come from other threads, so m_places has a lock and the
 * other flags are atomic or are changed in calls that are passed to the GUI thread.
 */
#include "console/csynchronousbulksender.h"

#include "cma/tables/messages.h"
#include "console/cmidireceive.h"
#include "console/czentrabulkassistant.h"
#include "console/reply.h"
#include "console/userswork.h"
#include "console/zentraassistant.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"

#include <QApplication>

#include <algorithm>
#include <utility>

namespace Messages = CMA::Messages;

namespace {

// The pointer goes into the vector, so it holds only while the caller keeps m_lock and adds
// nothing.
StoredPlace* findIn(StoredPlaces& places, int bank, int program) {
    const auto found = std::ranges::find_if(
        places, [&](const StoredPlace& each) { return each.bank == bank && each.program == program; });
    return found == places.end() ? nullptr : &*found;
}

} // namespace

CSynchronousBulkSender::CSynchronousBulkSender(ZentraIMemAPI& memAPI, Reply& sent)
    : m_memAPI(memAPI), m_sent(sent) {
    m_pause.setSingleShot(true);
    // The timer is a child and moves along. Signals and invoked calls then arrive on the GUI
    // thread, whichever thread has built this object.
    moveToThread(memAPI.face()->thread());
    connect(memAPI.face(), &ZentraQObject::bulkEnd, this, &CSynchronousBulkSender::bulkEnded);
    connect(&m_pause, &QTimer::timeout, this, &CSynchronousBulkSender::lookAtChosen);
}

// Stored voices

// What was there before the first of several changes counts.
void CSynchronousBulkSender::enqueue(StoredPlace place) {
    const std::lock_guard guard(m_lock);
    // A place that is being sent has already left m_places, so storing there again queues it once
    // more.
    if (!findIn(m_places, place.bank, place.program)) m_places.push_back(std::move(place));
}

void CSynchronousBulkSender::clear() {
    keep(takePlaces());
}

StoredPlaces CSynchronousBulkSender::takePlaces() {
    const std::lock_guard guard(m_lock);
    return std::exchange(m_places, {});
}

StoredPlaces CSynchronousBulkSender::takeVoicesOfMulti() {
    // The exchange hands the voices to one caller, even if two ask at once. `before` stays empty
    // here.
    StoredPlaces places;
    const int sum = m_areVoicesOfMultiDue.exchange(false) ? ZentraIMemAPI::partCount : 0;
    for (int voice = 0; voice < sum; ++voice) places.push_back({ZentraIMemAPI::mixingVoices, voice, {}});
    return places;
}

StoredPlaces CSynchronousBulkSender::waitingPlaces() {
    const std::lock_guard guard(m_lock);
    return m_places;
}

bool CSynchronousBulkSender::takeStar(int bank, int program) {
    const std::lock_guard guard(m_lock);
    StoredPlace* const place = findIn(m_places, bank, program);
    // Just a note: sendStars() reads the mark itself after the transfer, so the last of several
    // changes counts.
    if (place) place->isStarNew = true;
    return place != nullptr;
}

void CSynchronousBulkSender::sendVoicesOfMulti() {
    m_areVoicesOfMultiDue = true;
    // Queued even on the GUI thread, so the caller gets done with its own work first.
    QMetaObject::invokeMethod(this, &CSynchronousBulkSender::proceed, Qt::QueuedConnection);
}

void CSynchronousBulkSender::leaveVoicesOfMulti() {
    // start() takes the flag and queues the blocks under the same lock. So either the flag is
    // still set and is cleared here, or the blocks are queued already and have to be taken back
    // from the bulk queue.
    const MemAPILock lock(m_memAPI);
    m_areVoicesOfMultiDue = false;
    if (m_task == Task::Voices) m_memAPI.assistant()->bulk().leaveVoicesOfMulti();
}

void CSynchronousBulkSender::instrumentReturns() {
    keep(waitingPlaces());
    keep(takeVoicesOfMulti());
}

void CSynchronousBulkSender::keep(const StoredPlaces& places) {
    for (const auto& place : places)
        m_memAPI.usersWork().voiceKept(m_memAPI.voiceNumber(place.bank, place.program));
}

void CSynchronousBulkSender::sendStars(const StoredPlaces& places) {
    for (const auto& place : places) {
        bool isFavorite = false;
        if (place.isStarNew && m_memAPI.isVoiceFavorite(place.bank, place.program, isFavorite) == S_OK)
            m_memAPI.setVoiceFavorite(place.bank, place.program, isFavorite);
    }
}

// Chosen voices

// The user may go on to the next voice, or to the second half of a double click.
void CSynchronousBulkSender::voiceChosen(int bank, int program, bool atInstrument) {
    QMetaObject::invokeMethod(this, [=, this] {
        m_chosen.push_back({bank, program, {}});
        m_isChosenHere |= !atInstrument;
        // Each choice starts the pause anew, so a quick series ends in one look at all of its
        // voices.
        m_pause.start(QApplication::doubleClickInterval());
    });
}

void CSynchronousBulkSender::lookAtChosen() {
    const StoredPlaces chosen = std::exchange(m_chosen, {});
    const bool isChosenHere = std::exchange(m_isChosenHere, false);
    if (isProgramDue()) return proceed(); // which brings them all
    look(chosen, [=, this, mode = m_memAPI.isVoiceMode()](const Seen& seen) {
        // No answer counts as different, so the whole program is transferred then. An answer for a
        // mode that was left meanwhile is dropped.
        const bool isSame = seen && std::ranges::all_of(*seen, &SeenVoice::isSame);
        if (isSame || mode != m_memAPI.isVoiceMode() || m_memAPI.midiReceive()->isMultiDue()) return;
        isChosenHere ? sendProgram() : m_memAPI.midiReceive()->readProgram();
    });
}

void CSynchronousBulkSender::look(StoredPlaces places, std::function<void(const Seen&)> then) {
    m_looks.push_back({std::move(places), std::move(then)});
    proceed();
}

CSynchronousBulkSender::Seen CSynchronousBulkSender::seenIn(const StoredPlaces& places) {
    const MemAPILock lock(m_memAPI);
    Seen all(std::in_place);
    for (const auto& place : places) {
        const auto dump = m_memAPI.assistant()->bulk().seen(place.bank, place.program);
        // One missing dump makes the whole answer void, as callers rely on one entry for each
        // place, in the same order.
        if (!dump) return std::nullopt;
        QByteArray here;
        m_memAPI.getContentData(here, place.bank, place.program);
        // If the editor had X, now has Y, and the instrument still has X, the voice isn't the
        // same, but expected.
        all->push_back({dump->name, dump->data == here, dump->data.isEmpty() || dump->data == place.before});
    }
    return all;
}

// The edited program

void CSynchronousBulkSender::sendProgram() {
    m_dueMode = m_memAPI.isVoiceMode();
    m_memAPI.face()->emitWaitBulk(false);
    proceed();
}

void CSynchronousBulkSender::repeatProgram() {
    QMetaObject::invokeMethod(this, [this] {
        m_dueMode = m_memAPI.isVoiceMode();
        m_isRepeatDue = true;
    });
}

// The player may have chosen another voice.
void CSynchronousBulkSender::tellVoiceSelection() {
    m_memAPI.resendParameter(Messages::VoiceBankMsb);
    m_memAPI.resendParameter(Messages::VoiceBankLsb);
    // Expected before the request goes out, so that the answer can't come too early.
    m_memAPI.midiReceive()->expectAnswer(Messages::VoiceProgram);
    m_memAPI.sendToInstrument(ZentraEditorMidi::MessageKind::ParameterChange, Messages::VoiceProgram,
                              {static_cast<std::uint8_t>(m_memAPI.get(kMultiPartVoice::kProgramNumber))});
}

// All of it

void CSynchronousBulkSender::proceed() {
    // Stands before the checks below, so that whoever waits for the voices hears of it even while
    // another task runs.
    if (m_sent.isExpected() && m_task != Task::Voices && waitingPlaces().empty() && !m_areVoicesOfMultiDue)
        m_sent.arrive();
    if (m_task != Task::None || !m_memAPI.isReady()) return;
    if (!m_memAPI.isSynchronised()) return giveUp();
    const Task task = nextTask();
    // If the transfer is refused, the requests stay where they are for a later call.
    if (task == Task::None || !m_memAPI.beginTransfer(this)) return;
    m_task = task;
    m_hasEnded = false;
    start(task);
}

// A synchronisation decides what goes where.
void CSynchronousBulkSender::giveUp() {
    m_dueMode = std::nullopt;
    m_isRepeatDue = false;
    clear();
    keep(takeVoicesOfMulti());
    m_sent.arrive();
    // The list is emptied first, because a callback may ask for another look.
    for (const auto& look : std::exchange(m_looks, {})) look.then(std::nullopt);
}

CSynchronousBulkSender::Task CSynchronousBulkSender::nextTask() {
    if (!m_looks.empty()) return Task::Look;
    // Stored voices alone start nothing: they wait until somebody expects `m_sent`.
    if (m_areVoicesOfMultiDue || m_sent.isExpected()) return Task::Voices;
    // A multi that was chosen at the panel comes instead.
    if (m_dueMode.load() != m_memAPI.isVoiceMode() || m_memAPI.midiReceive()->isMultiDue())
        m_dueMode = std::nullopt;
    // While the pause runs, another voice may still be chosen, which the program would have to
    // follow.
    return isProgramDue() && !m_pause.isActive() ? Task::Program : Task::None;
}

void CSynchronousBulkSender::start(Task task) {
    if (task == Task::Look) {
        const MemAPILock lock(m_memAPI);
        for (const auto& place : m_looks.front().places)
            m_memAPI.assistant()->bulk().queueLook(place.bank, place.program);
        m_memAPI.receiveQueuedBulk();
        return;
    }
    if (task == Task::Voices) {
        const MemAPILock lock(m_memAPI);
        m_sending = takeVoicesOfMulti();
        // Not mixed with those of a multi, as finish() recognises these by their number.
        if (m_sending.empty() && m_sent.isExpected()) m_sending = takePlaces();
        for (const auto& place : m_sending) m_memAPI.queueBulkBlock(place.bank, place.program);
        if (m_sending.empty()) return finish(true); // another multi was chosen in this moment
    } else {
        // Cleared at the start, not at the end, so that a request during the transfer sends the
        // program again.
        m_dueMode = std::nullopt;
        m_isRepeat = std::exchange(m_isRepeatDue, false);
        m_memAPI.face()->emitWaitBulk(true);
        if (m_memAPI.isVoiceMode()) tellVoiceSelection();
        m_memAPI.resendParameter(Messages::PartMute); // which ends solo
        m_memAPI.resendParameter(Messages::PartSolo);
        m_memAPI.queueBulkType(Bulk::BulkType_Current);
    }
    m_memAPI.sendQueuedBulk();
}

// What comes is asked for once more where it has got lost.
void CSynchronousBulkSender::bulkEnded(bool ok) {
    // The signal also tells of other transfers, and may come again before the instrument is quiet.
    if (m_task == Task::None || std::exchange(m_hasEnded, true)) return;
    if (m_task != Task::Look) return finish(ok);
    m_memAPI.midiReceive()->whenQuiet(*this, [=, this](bool) { finish(ok); });
}

// An instrument that lacks some of it isn't in step any longer.
void CSynchronousBulkSender::finish(bool ok) {
    m_memAPI.stopBulk();
    const Task task = m_task.exchange(Task::None);
    m_memAPI.endTransfer(this);
    if (task == Task::Look) {
        // Taken out before the callback, which may queue and start the next look. That works
        // because m_task is None by now.
        const Look look = std::move(m_looks.front());
        m_looks.pop_front();
        return look.then(ok ? seenIn(look.places) : std::nullopt);
    }
    const StoredPlaces sent = std::exchange(m_sending, {});
    // After a failure, the voices count as the user's own that the instrument lacks.
    ok ? sendStars(sent) : keep(sent);
    // Those that a multi has of its own go all at once, when it is stored.
    const bool areOfMulti =
        std::ranges::count(sent, ZentraIMemAPI::mixingVoices, &StoredPlace::bank) == ZentraIMemAPI::partCount;
    if (ok && areOfMulti) m_memAPI.usersWork().setVoicesOfMultiShared(true);
    // A first sending that is disturbed sets m_isRepeatDue, and the next one takes that over as
    // m_isRepeat. If m_isRepeatDue is set again by its end, the instrument has left the program
    // twice, and the editor goes offline.
    const bool isKept = task != Task::Program || !m_isRepeat || !m_isRepeatDue;
    if ((!ok || !isKept) && m_memAPI.isSynchronised()) m_memAPI.face()->goOffline();
}
