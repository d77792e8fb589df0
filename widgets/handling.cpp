#include "widgets/handling.h"

#include "host/memapi/ieditorextensions.h"
#include "utilities/pictures.h"

#include <QGuiApplication>
#include <QScreen>

#include <algorithm>

int WheelSteps::take(const QWheelEvent& event) {
    const int turn = event.inverted() ? -event.angleDelta().y() : event.angleDelta().y();
    if (turn == 0) return 0;
    if ((turn > 0) != (m_rest > 0)) m_rest = 0;
    m_rest += turn;
    const int steps = m_rest / QWheelEvent::DefaultDeltasPerStep;
    m_rest %= QWheelEvent::DefaultDeltasPerStep;
    return steps;
}

namespace {

// A pointer that moves further makes a new click of the next one, instead of a double click.
constexpr int clickDistance = 4;

// How far the hidden pointer may go from the middle of its widget. Each time it is moved back, a little of
// its way may be lost.
constexpr int leash = 24;

// Wayland answers a moved pointer with an event from where it is not, so that nothing may be moved there.
bool canMovePointer() {
    return !QGuiApplication::platformName().startsWith("wayland");
}

} // namespace

void EndlessDrag::begin(QPoint globalPosition) {
    m_active = true;
    m_start = m_last = globalPosition;
}

// An event may tell where the pointer was before it was moved, so that only the pointer itself knows its way.
QPoint EndlessDrag::moved(QPoint globalPosition) {
    if (canMovePointer()) globalPosition = QCursor::pos();
    const QPoint way = globalPosition - std::exchange(m_last, globalPosition);
    if (!m_holdsPointer && (globalPosition - m_start).manhattanLength() >= clickDistance) {
        m_holdsPointer = true;
        m_widget->setCursor(Qt::BlankCursor);
    }
    const QPoint middle = m_widget->mapToGlobal(m_widget->rect().center());
    const bool canGoOn = (globalPosition - middle).manhattanLength() <= leash &&
                         m_widget->screen()->geometry().adjusted(1, 1, -1, -1).contains(globalPosition);
    if (m_holdsPointer && canMovePointer() && !canGoOn) {
        QCursor::setPos(middle);
        m_last = QCursor::pos();
    }
    return way;
}

void EndlessDrag::end() {
    m_active = false;
    if (!std::exchange(m_holdsPointer, false)) return;
    if (canMovePointer()) QCursor::setPos(m_start);
    m_widget->unsetCursor();
}

void DraggedValue::begin(int value) {
    m_start = value;
    m_offset = 0;
}

int DraggedValue::moved(double by, const QAbstractSlider& control) {
    m_offset = std::clamp<double>(m_offset + by, control.minimum() - m_start, control.maximum() - m_start);
    return m_start + static_cast<int>(m_offset);
}

double DraggedValue::perPixel(const QAbstractSlider& control, bool fine) {
    const int range = control.maximum() - control.minimum();
    if (range >= 1000) return fine ? 1 : 10;
    return range <= 8 ? 0.125 : range <= 16 ? 0.25 : range <= 32 ? 0.5 : 1;
}

QCursor cursorFromStrip(const QPixmap& strip, int rows, int row) {
    const QPixmap picture = NS_Utilities::partialPixmap({0, row}, strip, {1, rows});
    return picture.isNull() ? Qt::ArrowCursor : QCursor(picture);
}

void focusEditorWindow(QWidget* widget) {
    while (widget && !dynamic_cast<IEditorExtensions*>(widget)) widget = widget->parentWidget();
    if (widget) widget->setFocus(Qt::OtherFocusReason);
}
