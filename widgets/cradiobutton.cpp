#include "widgets/cradiobutton.h"

#include <QKeyEvent>
#include <QStyle>

#include <utility>

CRadioButton::CRadioButton(QWidget* parent, const char* name) : PictureButton(parent, name) {
    setFocusPolicy(Qt::ClickFocus);
    connect(this, &QRadioButton::toggled, this, &CRadioButton::handleStateChanged);
}

void CRadioButton::setOffState(const QPixmap& picture) {
    m_offState = picture;
    setFixedSize(picture.deviceIndependentSize().toSize());
    updateFace();
}

void CRadioButton::repaintScreenPrimitive(QPainter& painter) {
    drawButton(painter);
    if (m_drawMore) m_drawMore(&painter);
}

void CRadioButton::drawButton(QPainter& painter) {
    const bool pressed = looksPressed();
    if (combinedImage().isNull()) {
        const QPixmap& picture = pressed && !trackingState().isNull() ? trackingState()
                                 : isChecked()                        ? onState()
                                                                      : offState();
        painter.drawPixmap(drawRect().topLeft(), picture);
        return;
    }
    if (nSubImages() < 2) return;
    const int row = nSubImages() == 2 ? pressed || isChecked() : pressed ? 2 : !isChecked();
    const QPixmap picture = NS_Utilities::partialPixmap({0, row}, combinedImage(), {1, nSubImages()});
    const QSize size = picture.deviceIndependentSize().toSize();
    painter.drawPixmap(QStyle::alignedRect(Qt::LeftToRight, alignment(), size, drawRect()).topLeft(),
                       picture);
}

// A button that its group switches off stays on, unheard, until the parameter has another value.
void CRadioButton::handleStateChanged(bool on) {
    updateFace();
    if (isBound() && !silent) {
        if (on) writeValue(onValue());
        const QSignalBlocker quiet(on ? nullptr : this);
        showState(readValue() == onValue());
    }
    if (on && isChecked()) emit valueChanged(onValue());
}

// Qt lets the last button of a group that is on be switched off only by another one, but the parameter may
// have a value that no button stands for.
void CRadioButton::showState(bool on) {
    const TMemSilentHelper onlyShown(silent, MemOperation::changed);
    setAutoExclusive(false);
    setChecked(on);
    setAutoExclusive(true);
}

void CRadioButton::showValue(int value) {
    setWidgetShowState(this);
    showState(value == onValue());
    updateFace();
}

// The space bar belongs to the window.
void CRadioButton::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Space)
        event->ignore();
    else
        PictureButton::keyPressEvent(event);
}

void CRadioButton::keyReleaseEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Space)
        event->ignore();
    else
        PictureButton::keyReleaseEvent(event);
}

// Qt would let Tab lead here from then on, and hand over the keys of any control that is hidden: the next
// arrow key would choose something else.
void CRadioButton::focusInEvent(QFocusEvent* event) {
    const Qt::FocusPolicy policy = focusPolicy();
    PictureButton::focusInEvent(event);
    setFocusPolicy(policy);
}

void CRadioButton::enterEvent(QEnterEvent* event) {
    QRadioButton::enterEvent(event);
    m_isHovered = false;
    hover(event->position().toPoint());
}

void CRadioButton::mouseMoveEvent(QMouseEvent* event) {
    PictureButton::mouseMoveEvent(event);
    hover(event->position().toPoint());
}

void CRadioButton::hover(QPoint position) {
    const bool isHovered = hitButton(position);
    if (std::exchange(m_isHovered, isHovered) == isHovered) return;
    if (isHovered)
        showInformation();
    else
        hideInformation();
}
