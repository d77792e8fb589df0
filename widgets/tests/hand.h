/*
 * Plays mouse, wheel and keys to one widget by sending it the events directly. Held buttons and
 * modifier keys are remembered between calls, so that a press, some moves and a release make a
 * drag. sendEvent() returns when the event has been handled, so a test can check the outcome at
 * once. The widget has to outlive the hand.
 */
#pragma once

#include <QApplication>
#include <QMouseEvent>
#include <QWheelEvent>
#include <QWidget>

// What a hand does to a widget.
class Hand {
public:
    explicit Hand(QWidget& widget, Qt::KeyboardModifiers modifiers = {})
        : m_widget(widget), m_modifiers(modifiers) {}

    void holdKeys(Qt::KeyboardModifiers modifiers) { m_modifiers = modifiers; }

    void press(QPoint at, Qt::MouseButton button = Qt::LeftButton) {
        // In Qt a press event already counts its button among the held ones, and a release event
        // no longer does, so m_held changes before the event is made.
        m_held |= button;
        send(QEvent::MouseButtonPress, at, button);
    }
    // So soon that it makes a double click.
    void pressAgain(QPoint at) {
        m_held |= Qt::LeftButton;
        send(QEvent::MouseButtonDblClick, at, Qt::LeftButton);
    }
    void move(QPoint to) {
        // The real cursor goes along for widgets that ask QCursor::pos().
        QCursor::setPos(m_widget.mapToGlobal(to));
        send(QEvent::MouseMove, to, Qt::NoButton);
    }
    void release(QPoint at, Qt::MouseButton button = Qt::LeftButton) {
        m_held &= ~button;
        send(QEvent::MouseButtonRelease, at, button);
    }
    void click(QPoint at, Qt::MouseButton button = Qt::LeftButton) {
        press(at, button);
        release(at, button);
    }
    void drag(QPoint from, QPoint to) {
        press(from);
        move(to);
        release(to);
    }
    void wheel(int angle, QPoint at = {}) {
        QWheelEvent event(at, m_widget.mapToGlobal(at), {}, {0, angle}, m_held, m_modifiers,
                          Qt::NoScrollPhase, false);
        QApplication::sendEvent(&m_widget, &event);
    }
    void key(int key) {
        for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            // The event carries no text, so a widget has to go by the key code.
            QKeyEvent event(type, key, m_modifiers);
            QApplication::sendEvent(&m_widget, &event);
        }
    }

private:
    void send(QEvent::Type type, QPoint at, Qt::MouseButton button) {
        QMouseEvent event(type, at, m_widget.mapToGlobal(at), button, m_held, m_modifiers);
        QApplication::sendEvent(&m_widget, &event);
    }

    QWidget& m_widget;
    Qt::KeyboardModifiers m_modifiers;
    Qt::MouseButtons m_held;
};
