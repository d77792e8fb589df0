#pragma once

#include <QBuffer>
#include <QPointer>

#include <deque>
#include <memory>

class TMemProxy;

// The steps that can be taken back and done again, newest last, and the edit that is being made.
struct UndoHistory {
    std::deque<std::unique_ptr<QBuffer>> undo;
    std::deque<std::unique_ptr<QBuffer>> redo;
    bool undoAvailable = false; // as it was announced
    bool redoAvailable = false;

    QPointer<QObject> focusedWidget;
    std::unique_ptr<QBuffer> pending; // the values from before the edit
    TMemProxy* pendingWidget = nullptr;
    bool snapshotOnNextDrag = false;
};
