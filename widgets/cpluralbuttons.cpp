/*
 * Shows a strip picture for each switch and lets the mouse set several in one go. m_on holds the
 * states that are drawn: showValues() fills it from the parameters, and setOn() changes it and
 * writes to them. m_current is the button that the information and the address list refer to, or
 * -1 for none.
 */
#include "widgets/cpluralbuttons.h"

#include <QMouseEvent>

#include <algorithm>

QList<IMemAPI::TSingleBaseAddress> CPluralButtons::getAddressList() {
    // For a m_current of -1 value() gives null, which the next line catches.
    const CSimpleNotifier* parameter = parameters().value(m_current);
    if (!isBound() || !parameter) return {};
    return {parameter->binding.address};
}

void CPluralButtons::showValues() {
    for (int button = 0; button < buttonCount(); ++button) {
        const CSimpleNotifier* parameter = parameters().value(button);
        m_on.resize(buttonCount());
        // A button without a bound parameter keeps the state it has.
        if (parameter && parameter->isBound()) m_on[button] = parameter->readValue() != 0;
    }
    updateFace();
    emit onOffChanged();
}

void CPluralButtons::setOn(bool on, int button) {
    if (button < 0 || button >= buttonCount()) return;
    m_on.resize(buttonCount());
    // Stops repeated writes and signals when a drag passes a button again.
    if (m_on[button] == on) return;
    m_on[button] = on;
    if (CSimpleNotifier* parameter = parameters().value(button)) {
        const TMemSilentHelper ownChange(silent, MemOperation::changed);
        parameter->setValue(on);
    }
    updateFace();
    emit onOffChanged();
}

void CPluralButtons::setAllButtonOn(bool on) {
    for (int button = 0; button < buttonCount(); ++button) setOn(on, button);
}

QRect CPluralButtons::place(int button) const {
    QSize size = buttonImage().deviceIndependentSize().toSize();
    size.setHeight(size.height() / std::max(subImages(), 1));
    // In a column with pictures 20 high and an interval of 5, button 2 starts 50 below button 0.
    const QPoint way = vertical() ? QPoint(0, size.height() + buttonInterval()) : QPoint(buttonInterval(), 0);
    return {startButtonPoint() + way * button, size};
}

void CPluralButtons::repaintScreenPrimitive(QPainter& painter) {
    // Two pictures give 1, three give 2 and four give 2.
    const int on = subImages() % 2 ? subImages() - 1 : subImages() / 2;
    for (int button = 0; button < buttonCount(); ++button) {
        const QPoint corner = place(button).topLeft();
        NS_Utilities::drawPartialPixmap(painter, {0, isOn(button) ? on : 0}, buttonImage(), {1, subImages()},
                                        &corner);
    }
}

int CPluralButtons::buttonAt(QPoint position) const {
    for (int button = 0; button < buttonCount(); ++button)
        if (place(button).contains(position)) return button;
    return -1;
}

// The one that a drag has reached, which may go on beside the buttons and beyond the first and the last.
int CPluralButtons::buttonBeside(QPoint position) const {
    const auto along = [this](QPoint point) { return vertical() ? point.y() : point.x(); };
    // Starting at 0 and stopping at the last button keeps the result in range. With tops at 0, 25
    // and 50, a position of 60 gives 2 and one of -5 gives 0.
    int reached = 0;
    while (reached < buttonCount() - 1 && along(place(reached + 1).topLeft()) <= along(position)) ++reached;
    return reached;
}

void CPluralButtons::hover(QPoint position) {
    m_current = buttonAt(position);
    if (m_current < 0)
        hideInformation();
    else
        showInformation();
}

void CPluralButtons::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return;
    hover(event->position().toPoint());
    m_dragging = m_current >= 0;
    m_draggedState = !isOn(m_current);
    m_dragging ? setOn(m_draggedState, m_current) : event->ignore();
}

// A fast drag leaves none out.
void CPluralButtons::mouseMoveEvent(QMouseEvent* event) {
    // Also ends a drag whose release did not arrive here.
    m_dragging = m_dragging && event->buttons() & Qt::LeftButton;
    if (!m_dragging) return hover(event->position().toPoint());
    const int before = std::exchange(m_current, buttonBeside(event->position().toPoint()));
    for (int button = std::min(before, m_current); button <= std::max(before, m_current); ++button)
        setOn(m_draggedState, button);
    showInformation();
}

void CPluralButtons::mouseReleaseEvent(QMouseEvent* event) {
    m_dragging = false;
    // A drag may have ended beside the buttons, so the current one is looked up anew.
    hover(event->position().toPoint());
}
