/*
 * Keeps undo and redo as two stacks of buffers, each a series of parameter records with the values
 * to go back to. captureUndo() snapshots a widget before an event, delivers the event and lets
 * keepPendingStep() push that snapshot if the values now differ. MAPI_performUndoRedo() pops a
 * step, pushes the current values of the same parameters onto the other stack and then writes the
 * step's. The stacks are used under MemAPILock, which is taken again while already held, so it
 * must allow nesting on one thread.
 */
#include "console/undohistory.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/tmemproxy.h"

#include <QKeyEvent>
#include <QMouseEvent>

#include <utility>

namespace {

constexpr std::size_t mostSteps = 1024;

std::unique_ptr<QBuffer> snapshotOf(TMemProxy& widget) {
    auto records = std::make_unique<QBuffer>();
    records->open(QIODevice::WriteOnly);
    QDataStream stream(records.get());
    widget.copyParameters(stream);
    records->close();
    return records;
}

std::vector<TParamInfo> recordsOf(QBuffer& buffer) {
    std::vector<TParamInfo> records;
    buffer.open(QIODevice::ReadOnly);
    QDataStream stream(&buffer);
    while (!stream.atEnd()) {
        const TParamInfoReader reader(stream);
        // A record that can't be read ends the list; those before it are still used.
        if (!reader.ok) break;
        records.push_back(reader.info);
    }
    buffer.close();
    return records;
}

bool isKeyOrWheel(const QEvent& event) {
    return event.type() == QEvent::KeyPress || event.type() == QEvent::Wheel;
}

} // namespace

HRESULT ZentraIMemAPI::MAPI_performUndoRedo(bool undo) {
    m_undo->snapshotOnNextDrag = true;
    // Or the next key, were it only Ctrl, would find the undone values changed and make a step of them.
    m_undo->pending.reset();
    forgetFocusedWidget();
    std::vector<TParamInfo> changed; // a step may hold all of a control's parameters
    {
        const MemAPILock lock(*this);
        auto& steps = undo ? m_undo->undo : m_undo->redo;
        if (steps.empty()) return E_FAIL;
        const auto step = std::move(steps.back());
        steps.pop_back();
        const std::vector<TParamInfo> records = recordsOf(*step);

        // What the parameters have now is the way back.
        auto inverse = std::make_unique<QBuffer>();
        inverse->open(QIODevice::WriteOnly);
        QDataStream stream(inverse.get());
        // All current values are read before the first is written, or the way back would hold the
        // step's own values. With pan at 20 and a step of 10, the inverse holds 20.
        for (const TParamInfo& record : records) {
            TParamInfo current = record;
            getParamInfo(current);
            TParamInfoWriter(current, stream);
            if (current.variant != record.variant) changed.push_back(record);
        }
        inverse->close();
        // Redo isn't cleared here, or undoing one step would lose those undone before it.
        pushUndoBuffer(std::move(inverse), !undo, false);
        for (const TParamInfo& record : records) setParamInfo(record);
    }

    QList<TSingleBaseAddress> named;
    for (const TParamInfo& record : changed) {
        QString name;
        MAPI_getParamName(record.block, record.param, record.index, name);
        if (!name.isEmpty()) named << record; // an effect may leave parameters unused
    }
    if (face() && !named.isEmpty()) face()->emitPerformedUndoRedo(undo, named);
    // pushUndoBuffer() refuses an empty inverse without an announcement; then this is the only
    // call that tells of the popped step.
    announceUndoState();
    return S_OK;
}

// Has to be called before the change, as the values now in the widget become the step.
HRESULT ZentraIMemAPI::MAPI_save4undo(TMemProxy* proxy) {
    if (!proxy) return E_FAIL;
    pushUndoBuffer(snapshotOf(*proxy), true, true);
    return S_OK;
}

HRESULT ZentraIMemAPI::MAPI_pushUndoObject(std::unique_ptr<QBuffer> records) {
    pushUndoBuffer(std::move(records), true, true);
    return S_OK;
}

HRESULT ZentraIMemAPI::MAPI_flushUndoBuffers() {
    {
        const MemAPILock lock(*this);
        m_undo->undo.clear();
        m_undo->redo.clear();
    }
    announceUndoState();
    return S_OK;
}

HRESULT ZentraIMemAPI::canUndoRedo(bool undo) {
    const MemAPILock lock(*this);
    return (undo ? m_undo->undo : m_undo->redo).empty() ? E_FAIL : S_OK;
}

HRESULT ZentraIMemAPI::connectPerformedUndoRedo(QObject* receiver, const char* slot) {
    return MAPI_signalSlot(SIGNAL(performedUndoRedo(bool, QList<IMemAPI::TSingleBaseAddress>)), receiver,
                           slot, true);
}

HRESULT ZentraIMemAPI::connectUpdateUndoRedoStatus(QObject* receiver, const char* slot) {
    return MAPI_signalSlot(SIGNAL(updateUndoRedoStatus()), receiver, slot, true);
}

// The same values twice in a row are one step back.
bool ZentraIMemAPI::pushUndoBuffer(std::unique_ptr<QBuffer> records, bool toUndo, bool clearRedo) {
    if (!records || records->size() == 0) return false;
    bool isNew = true;
    {
        const MemAPILock lock(*this);
        if (clearRedo) m_undo->redo.clear();
        auto& steps = toUndo ? m_undo->undo : m_undo->redo;
        // The new buffer takes the place of an equal one, so pushing 5 after 5 leaves one step and
        // returns false.
        if (toUndo && !steps.empty() && steps.back()->data() == records->data()) {
            steps.pop_back();
            isNew = false;
        }
        steps.push_back(std::move(records));
        if (steps.size() > mostSteps) steps.pop_front();
    }
    announceUndoState();
    return isNew;
}

void ZentraIMemAPI::announceUndoState() {
    {
        const MemAPILock lock(*this);
        const bool undo = !m_undo->undo.empty(), redo = !m_undo->redo.empty();
        // Both exchanges run before the test, so neither flag goes stale. With redo empty, a
        // second step on the undo stack changes neither and is not announced.
        const bool undoChanged = std::exchange(m_undo->undoAvailable, undo) != undo;
        const bool redoChanged = std::exchange(m_undo->redoAvailable, redo) != redo;
        if (!undoChanged && !redoChanged) return;
    }
    if (face()) face()->emitUpdateUndoRedoStatus();
}

// The memory delivers an event itself, so that it sees the widget's values before and after.
bool ZentraIMemAPI::captureUndo(QObject* watched, QEvent* event) {
    auto* widget = dynamic_cast<TMemProxy*>(watched);
    if (!widget || widget->disabledUI()) return false;
    const auto remember = [&] {
        m_undo->pending = snapshotOf(*widget);
        m_undo->pendingWidget = widget;
    };

    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick: {
        m_undo->snapshotOnNextDrag = false;
        if (widget->isUndoEnable()) remember();
        const auto& mouse = *static_cast<QMouseEvent*>(event);
        const bool resets = mouse.button() == Qt::LeftButton && mouse.modifiers() & Qt::ControlModifier &&
                            widget->numDefaultKind() > 0;
        if (!resets) break;
        // The second press of a double click is swallowed without another reset.
        if (event->type() == QEvent::MouseButtonPress) {
            const QPointer guard(watched);
            mouse.modifiers() & Qt::ShiftModifier ? widget->reset2AltDefaults() : widget->reset2defaults();
            if (guard) keepPendingStep(*widget);
        }
        return true;
    }
    case QEvent::MouseMove:
        if (!static_cast<QMouseEvent*>(event)->buttons()) return false;
        // Undone in the middle of a drag: what follows is a step of its own.
        if (std::exchange(m_undo->snapshotOnNextDrag, false) && widget->isUndoEnable()) remember();
        break;
    case QEvent::KeyPress:
    case QEvent::Wheel:
        if (!widget->isUndoEnable()) return false;
        // Only the first event of a burst on one widget takes a snapshot; later ones are measured
        // against it until forgetFocusedWidget() or a key or wheel event on another widget.
        if (m_undo->focusedWidget != watched) {
            m_undo->focusedWidget = watched;
            remember();
        }
        break;
    case QEvent::MouseButtonRelease:
        break;
    default:
        return false;
    }

    // The widget may be deleted while it handles the event; the QPointer is then null and the
    // widget isn't touched again.
    const QPointer guard(watched);
    const bool handled = watched->event(event);
    if (guard) keepPendingStep(*widget);
    // A mouse press starts a step of its own; keys and the wheel have no such mark, so a timer is
    // started after each of them.
    if (isKeyOrWheel(*event) && face()) face()->startUndoTimer();
    return handled;
}

// A step exists once a value has changed.
void ZentraIMemAPI::keepPendingStep(TMemProxy& widget) {
    if (!m_undo->pending || m_undo->pendingWidget != &widget) return;
    if (snapshotOf(widget)->data() == m_undo->pending->data()) return;
    // Moving the snapshot out leaves pending null, so the rest of the same drag or burst adds no
    // further step.
    pushUndoBuffer(std::move(m_undo->pending), true, true);
}

void ZentraIMemAPI::forgetFocusedWidget() {
    m_undo->focusedWidget = nullptr;
}
