/*
 * Steps a value by mouse, wheel and keys and lights the arrow that belongs to the step. These
 * inputs meet in step(), which decides whether the end of the range stops or loops them and then
 * calls the virtual stepBy(). Two timers run beside each other: one repeats the step while
 * m_pressed is set, the other puts out m_lit. Directions are those of the value, so inversion is
 * applied when reading input and again when painting.
 */
#include "widgets/cspinbutton.h"

#include <QMouseEvent>
#include <QTimerEvent>

#include <algorithm>

namespace {

constexpr int firstRepeatMilliseconds = 300;
constexpr int repeatMilliseconds = 100;
constexpr int flashMilliseconds = 100;
constexpr int invertedModes = 2; // the first of MAPI_spinButtonMode

} // namespace

CSpinButton::CSpinButton(QWidget* parent) : RangeControl(parent) {
    setOrientation(Qt::Vertical);
}

void CSpinButton::setCurrentImage(int column) {
    m_currentImage = column;
    updateFace();
}

bool CSpinButton::isInverted() const {
    if (!actionAccordingToMemAPI() || !binding.memAPI) return invertedControls();
    return binding.memAPI->MAPI_spinButtonMode() >= invertedModes;
}

void CSpinButton::repaintScreenPrimitive(QPainter& painter) {
    // m_lit is the direction of the value. Inversion is taken back here, so the upper arrow lights
    // when it is pressed, even if it lowers the value.
    const int row = !m_lit ? 0 : (m_lit > 0) != isInverted() ? 1 : 2;
    NS_Utilities::drawPartialPixmap(painter, {m_currentImage, row}, combinedImage(),
                                    {std::max(nImageCategories(), 1), 3});
}

void CSpinButton::showValue(int value) {
    RangeControl::showValue(value);
    emit valueChanged(valueText(value, tableId()));
}

void CSpinButton::stepBy(int steps) {
    const int count = maximum() - minimum() + 1;
    int next = value() + steps;
    // In a range from 0 to 7, a step up from 7 gives 8 and, less the count of 8, 0. The range is
    // added or taken off once at most.
    if (loop() && next < minimum()) next += count;
    if (loop() && next > maximum()) next -= count;
    setValue(next);
}

// At the end of the range there is no step, or one to the other end.
void CSpinButton::step(int by, bool mayLoop) {
    // The room has the sign of the step. Without looping, a page of 4 from 5 in a range up to 7 is
    // cut to 2. The cut also matters when loop() is on but mayLoop is not, because stepBy() would
    // wrap by itself.
    const int room = by > 0 ? maximum() - value() : minimum() - value();
    const bool loops = loop() && mayLoop;
    m_lit = loops || room ? by : 0;
    if (m_lit) stepBy(loops || std::abs(by) < std::abs(room) ? by : room);
    m_flash.start(flashMilliseconds, this);
    updateFace();
}

int CSpinButton::directionAt(QPoint position) const {
    const bool sideways = orientation() == Qt::Horizontal;
    // The way is positive to the right or upwards. The exact middle gives -1, inverted or not.
    const int way = sideways ? position.x() - width() / 2 : height() / 2 - position.y();
    return (isInverted() ? way < 0 : way > 0) ? 1 : -1;
}

void CSpinButton::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return RangeControl::mousePressEvent(event);
    m_pressed = directionAt(event->position().toPoint());
    step(m_pressed, true);
    if (autoRepeat()) m_repeat.start(firstRepeatMilliseconds, this);
    emit clicked();
}

void CSpinButton::mouseMoveEvent(QMouseEvent* event) {
    if (m_pressed) m_pressed = directionAt(event->position().toPoint());
}

void CSpinButton::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) letGo();
}

void CSpinButton::letGo() {
    m_pressed = 0;
    // A short click still shows its light, which the flash timer then puts out. The repeat timer
    // stops itself at its next timeout, as m_pressed is 0.
    if (m_flash.isActive()) return;
    m_lit = 0;
    updateFace();
}

void CSpinButton::focusOutEvent(QFocusEvent* event) {
    RangeControl::focusOutEvent(event);
    letGo();
}

void CSpinButton::timerEvent(QTimerEvent* event) {
    if (event->timerId() == m_repeat.timerId()) {
        m_repeat.start(repeatMilliseconds, this);
        if (m_pressed)
            step(m_pressed, false);
        else
            m_repeat.stop();
    } else if (event->timerId() == m_flash.timerId()) {
        m_flash.stop();
        // While an arrow is held and repeats, the light stays on between the steps.
        if (!m_pressed || !autoRepeat()) m_lit = 0;
        updateFace();
    } else {
        RangeControl::timerEvent(event);
    }
}

void CSpinButton::wheelEvent(QWheelEvent* event) {
    const int steps = m_wheel.take(*event);
    const int direction = (steps > 0) != isInverted() ? 1 : -1;
    for (int i = 0; i < std::abs(steps); ++i) step(direction, true);
}

void CSpinButton::keyPressEvent(QKeyEvent* event) {
    const int up = isInverted() ? -1 : 1;
    // A held key stops at the end of the range; only a fresh press goes on to the other end.
    const bool mayLoop = !event->isAutoRepeat();
    switch (event->key()) {
    case Qt::Key_Up:
    case Qt::Key_Right:
        return step(up, mayLoop);
    case Qt::Key_Down:
    case Qt::Key_Left:
        return step(-up, mayLoop);
    case Qt::Key_PageUp:
        return step(up * pageStep(), mayLoop);
    case Qt::Key_PageDown:
        return step(-up * pageStep(), mayLoop);
    }
    RangeControl::keyPressEvent(event);
}

void CSpinButton::keyReleaseEvent(QKeyEvent* event) {
    const int key = event->key();
    if (key == Qt::Key_Escape || key == Qt::Key_Return || key == Qt::Key_Enter) emit editEnd();
    RangeControl::keyReleaseEvent(event);
}
