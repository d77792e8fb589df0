#pragma once

#include "addons/pictures.h"
#include "host/memapi/follow.h"

#include <QColor>
#include <QLabel>
#include <QObject>
#include <QPixmap>
#include <QRect>
#include <QTimer>

#include <initializer_list>

class CVPopup;
class IMemAPI;
class MainEditorIEditorExtensions;
class QWidget;
class ZentraIMemAPI;
struct ParameterAddress;

// What is being compared with what is stored.
enum class Compare { mixing, voice, none };

// Thin enough that the values below keep a contrast of 4.5.
constexpr QColor compareColour(Compare kind) {
    return kind == Compare::mixing ? QColor(255, 255, 255, 46) : QColor(125, 170, 255, 46);
}

inline const QString kCtrlKeyName = QStringLiteral("Ctrl");

// Covers a place of the label's parent with one colour, above everything else.
void showVeil(QLabel& veil, const QRect& place, const QColor& colour);

void setAllVisible(std::initializer_list<QWidget*> widgets, bool visible);

// The three buttons that choose where an element or drum key goes: to insertion A, to B, past both. They are
// pale while it is off.
void lightOutputs(const QWidget& group, bool isOn);

// The types of a part's insertion effects. Destinations of its controllers are named after their parameters.
QStringList insertionTypes();

// Shows the text of a value again that another parameter has a part in.
void showAgain(TMemProxy& control);

// One step back for parameters that are about to change together.
void saveForUndo(ZentraIMemAPI& memAPI, const QList<ParameterAddress>& parameters);

// A white outline that shows for half a second what has been copied or pasted.
class CopyFlash final : public QLabel {
public:
    explicit CopyFlash(QWidget* parent);

    // Within the parent. Without corners, the outline is a rectangle.
    void show(const QRect& place, const QPolygon& corners = {});

private:
    QTimer m_end;
};

// Installs or removes a filter on a widget and on those inside it that lie in an area of it; on all of them
// without an area.
void setEventFilterInArea(QObject* filter, QWidget* widget, bool install, const QRect& area = {});
void installEventFilterRecursive(QWidget* widget, QObject* filter);

// A filter that takes the keys from what it watches. Whoever does that needs one of his own: a filter that
// two have installed goes with the first.
class KeyStop final : public QObject {
public:
    bool eventFilter(QObject* watched, QEvent* event) override;
};

// Gives a list of effect types their texts, "Comp:Comp 376", in place of those that its parameter has.
void fillEffectTypePopup(CVPopup* popup, IMemAPI* memAPI, int index);

// Gives up a number, text or name that is being typed in the widget.
void abortPendingInput(QWidget* widget);

// A key that works anywhere in a window.
void addShortcut(QWidget* window, const QString& keys, const char* slot);

// Brackets an edit of many parameters: the instrument gets them in one transfer at the end, not one by one.
class CBulkEditGuard {
public:
    CBulkEditGuard(MainEditorIEditorExtensions& mainWindow, bool showWait);
    ~CBulkEditGuard();
    CBulkEditGuard(const CBulkEditGuard&) = delete;
    CBulkEditGuard& operator=(const CBulkEditGuard&) = delete;

    // Nothing has changed after all.
    void disarm() { m_armed = false; }

private:
    MainEditorIEditorExtensions& m_window;
    ZentraIMemAPI* const m_memAPI;
    bool m_armed = true;
};
