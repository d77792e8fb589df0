#pragma once

#include "widgets/export.h"

#include <QAbstractSlider>
#include <QCursor>
#include <QPixmap>
#include <QWheelEvent>

// How controls take the movements of the hand.

// Turns the angles of a wheel, which may come in small pieces, into whole steps.
class SONORAK_WIDGETS_EXPORT WheelSteps {
public:
    // The steps that an event completes: above 0 away from the user. A sideways turn makes none.
    int take(const QWheelEvent& event);

private:
    int m_rest = 0;
};

// A drag that no edge of the screen stops. Once it is more than a click, the pointer is hidden and held near
// the middle of the widget, and only how far the hand moves counts. Systems that don't let a program move the
// pointer leave it to wander unseen.
class SONORAK_WIDGETS_EXPORT EndlessDrag {
public:
    explicit EndlessDrag(QWidget* widget) : m_widget(widget) {}

    void begin(QPoint globalPosition);
    // How far the hand has moved since the last call.
    QPoint moved(QPoint globalPosition);
    // Shows the pointer where the drag began.
    void end();

    bool isActive() const { return m_active; }

private:
    QWidget* m_widget;
    bool m_active = false;
    bool m_holdsPointer = false;
    QPoint m_start;
    QPoint m_last;
};

// The value of a control while the hand drags it: where it began plus the way of the hand, which counts only
// as far as the range reaches.
class SONORAK_WIDGETS_EXPORT DraggedValue {
public:
    void begin(int value);
    int moved(double by, const QAbstractSlider& control);

    // What a pixel of the way is worth: less in a small range, so that each value can be hit, and more in one
    // that would take the hand too far, unless it is to be set finely.
    static double perPixel(const QAbstractSlider& control, bool fine = true);

private:
    int m_start = 0;
    double m_offset = 0;
};

// A cursor from a strip of pictures, one below another. Without a strip it is the arrow.
SONORAK_WIDGETS_EXPORT QCursor cursorFromStrip(const QPixmap& strip, int rows, int row);

// The rows of such strips: for a value, whether it has reached its maximum or its minimum, and for a cross,
// which of its arms lead somewhere.
constexpr int limitCursorRow(int value, int minimum, int maximum) {
    return value == maximum ? 1 : value == minimum ? 2 : 0;
}
constexpr int toImageNo(bool up, bool left, bool right, bool down) {
    return up * 8 + left * 4 + right * 2 + down;
}

// Hands the keyboard to the editor window that a widget is part of.
SONORAK_WIDGETS_EXPORT void focusEditorWindow(QWidget* widget);
