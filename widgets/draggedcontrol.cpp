/*
 * Maps vertical mouse travel and the wheel to the control's value. A left press starts both drag
 * helpers, moves count only while m_endless is active, and release or loss of focus ends it.
 */
#include "widgets/draggedcontrol.h"

#include <QMouseEvent>

void DraggedControl::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    m_dragged.begin(value());
    m_endless.begin(event->globalPosition().toPoint());
}

void DraggedControl::mouseMoveEvent(QMouseEvent* event) {
    if (!m_endless.isActive()) return;
    // Screen y grows downwards, so it is negated: a y of -10 gives up = 10.
    const int up = -m_endless.moved(event->globalPosition().toPoint()).y();
    const bool fine = event->modifiers() & Qt::ShiftModifier;
    const double share = fine ? m_magnification : 1;
    setValue(m_dragged.moved(up * share * DraggedValue::perPixel(*this, fine), *this));
}

void DraggedControl::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) m_endless.end();
}

void DraggedControl::wheelEvent(QWheelEvent* event) {
    setValue(value() + m_wheel.take(*event));
    focusEditorWindow(this);
}

void DraggedControl::focusOutEvent(QFocusEvent* event) {
    RangeControl::focusOutEvent(event);
    m_endless.end();
}
