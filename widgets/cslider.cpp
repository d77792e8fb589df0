/*
 * Turns mouse, wheel and timer events into values of a straight slider and lets the style paint
 * it. Pixels and values are converted in positionFromValue() and valueFromPosition(), which share
 * available() and isFlipped(). A press reads the mode once, then starts the timer that calls
 * walk(), puts the slider down so that moves go through dragTo(), or does neither. Moves build on
 * the pointer, grab and exact value left by the press or the move before, and endDrag() ends
 * either way.
 */
#include "widgets/cslider.h"

#include "utilities/application.h"

#include <QMouseEvent>
#include <QSlider>
#include <QStyleOptionSlider>

#include <algorithm>

namespace {

constexpr double fineShare = 0.25;
// In milliseconds.
constexpr int rampDelay = 500, rampInterval = 30;
constexpr int pageDelay = 300, pageInterval = 100;

constexpr int slimLength = 84, tickSpace = 5; // of a slider as the style draws it

} // namespace

CSlider::CSlider(Qt::Orientation orientation, QWidget* parent) : RangeControl(parent) {
    setOrientation(orientation);
    connect(&m_walk, &QTimer::timeout, this, [this] {
        // The timer starts with the longer delay, so its first timeout switches to the shorter
        // interval of the repeats.
        m_walk.setInterval(m_mode == paging ? pageInterval : rampInterval);
        walk();
    });
}

QSize CSlider::thumbSize() const {
    const int length = style()->pixelMetric(QStyle::PM_SliderLength, nullptr, this);
    return orientation() == Qt::Horizontal ? QSize(length, height()) : QSize(width(), length);
}

QSize CSlider::sizeHint() const {
    const int sides = tickmarks() == Both ? 2 : tickmarks() != NoMarks;
    const int thickness = style()->pixelMetric(QStyle::PM_SliderThickness, nullptr, this) + sides * tickSpace;
    return orientation() == Qt::Horizontal ? QSize(slimLength, thickness) : QSize(thickness, slimLength);
}

void CSlider::repaintScreenPrimitive(QPainter& painter) {
    QStyleOptionSlider look;
    look.initFrom(this);
    look.subControls = QStyle::SC_SliderGroove | QStyle::SC_SliderHandle | QStyle::SC_SliderTickmarks;
    look.orientation = orientation();
    look.minimum = minimum();
    look.maximum = maximum();
    look.singleStep = singleStep();
    look.pageStep = pageStep();
    look.sliderPosition = look.sliderValue = value();
    look.upsideDown = isFlipped();
    // The cast relies on TickSetting having the same numbers as QSlider::TickPosition, from 0 for
    // none to 3 for both sides.
    look.tickPosition = static_cast<QSlider::TickPosition>(tickmarks());
    look.tickInterval = tickInterval();
    style()->drawComplexControl(QStyle::CC_Slider, &look, &painter, this);
}

// Positions are those of the thumb's start, so its length is taken off: a track of 100 and a thumb
// of 11 leave 89. A longer thumb leaves 0.
int CSlider::available() const {
    return std::max(along(track().size()) - along(thumbSize()), 0);
}

QRect CSlider::sliderRect() const {
    const int position = along(track().topLeft()) + positionFromValue(value());
    const QPoint corner = getWidgetRect().topLeft();
    return {orientation() == Qt::Horizontal ? QPoint(position, corner.y()) : QPoint(corner.x(), position),
            thumbSize()};
}

// A right-to-left layout mirrors only lying sliders, and together with flipValues the two cancel
// out.
bool CSlider::isFlipped() const {
    return flipValues() != (orientation() == Qt::Horizontal && isRightToLeft());
}

int CSlider::positionFromValue(int value) const {
    return QStyle::sliderPositionFromValue(minimum(), maximum(), value, available(), isFlipped());
}

int CSlider::valueFromPosition(int position) const {
    return QStyle::sliderValueFromPosition(minimum(), maximum(), position, available(), isFlipped());
}

void CSlider::sliderChange(SliderChange change) {
    RangeControl::sliderChange(change);
    if (change == SliderValueChange || change == SliderRangeChange)
        emit changePos(positionFromValue(value()));
}

// What a pixel of a fine movement adds to the value.
double CSlider::fineStep() const {
    // With a range of 127 on 89 pixels, a pixel is worth about 1.43 and a fine one 0.36. The sign
    // is negative where the maximum is at the start.
    const double perPixel = available() > 0 ? double(maximum() - minimum()) / available() : 0;
    return fineShare * (isFlipped() ? -perPixel : perPixel);
}

void CSlider::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return event->ignore();
    m_mode = sliderMode();
    const QPoint at = event->position().toPoint();
    m_pointer = along(at);
    m_fine = false;

    const QRect thumb = sliderRect();
    const bool onThumb = thumb.contains(at);
    if ((m_mode == ramp || m_mode == paging) && !onThumb) {
        // The direction is fixed here, in pixels and not in values. The slider isn't put down, so
        // moves of the mouse only update m_pointer for moveRamp().
        m_rampForward = m_pointer > along(thumb.center());
        m_exactValue = value();
        walk();
        m_walk.start(m_mode == paging ? pageDelay : rampDelay);
        return;
    }
    const bool onTrack = slideRange().isEmpty() || slideRange().contains(at);
    if (!onTrack || (m_mode == touch && !onThumb)) return;

    setSliderDown(true);
    m_grab = m_pointer - positionFromValue(value());
    if (m_mode == relative) m_endless.begin(event->globalPosition().toPoint());
    if (m_mode != jump || onThumb || event->modifiers() == Qt::ShiftModifier) return;
    // Half the thumb's length brings its centre under the mouse: with a track from 10 and a thumb
    // of 11 the grab is 15, and a press at 50 leads to position 35.
    m_grab = along(track().topLeft()) + along(thumb.size()) / 2;
    dragTo(m_pointer, false);
}

void CSlider::mouseMoveEvent(QMouseEvent* event) {
    if (!(event->buttons() & Qt::LeftButton)) return endDrag();
    const int pointer = m_endless.isActive()
                            ? m_pointer + along(m_endless.moved(event->globalPosition().toPoint()))
                            : along(event->position().toPoint());
    if (isSliderDown())
        dragTo(pointer, event->modifiers() == Qt::ShiftModifier);
    else
        m_pointer = pointer;
}

// Beyond the end of its way the thumb waits for the mouse to come back, but not for one that is held.
void CSlider::dragTo(int pointer, bool fine) {
    const int way = pointer - m_pointer;
    m_pointer = pointer;
    if (fine) {
        // The exact value keeps the fractions that the slider drops: from 10, two pixels of 0.36
        // give 10.72 and set 10, a third gives 11.08 and sets 11.
        if (!m_fine) m_exactValue = value();
        m_exactValue += way * fineStep();
        const double reached = std::clamp<double>(m_exactValue, minimum(), maximum());
        if (m_mode == relative) m_exactValue = reached;
        setSliderPosition(static_cast<int>(reached));
    } else {
        // After fine movements the old grab no longer fits the thumb. The relative mode measures
        // it anew from the previous pointer; the others keep it, so the thumb returns to the
        // mouse.
        if (m_fine && m_mode == relative) m_grab = pointer - way - positionFromValue(value());
        const int position = std::clamp(pointer - m_grab, 0, available());
        // With 89 pixels to go and a grab of 0, a pointer at 100 makes the grab 11, so going back
        // to 95 moves the thumb to 84 at once.
        if (m_mode == relative) m_grab = pointer - position;
        // Where there are more values than pixels, a press alone changes nothing.
        if (position != positionFromValue(value())) setSliderPosition(valueFromPosition(position));
    }
    m_fine = fine;
}

void CSlider::walk() {
    if (m_mode == ramp) return moveRamp();
    setValue(value() + (m_rampForward != isFlipped() ? pageStep() : -pageStep()));
}

void CSlider::moveRamp() {
    const int way = m_pointer - along(sliderRect().center());
    // The ramp ends when the thumb's centre reaches or passes the mouse; it doesn't turn round.
    if (way == 0 || (way > 0) != m_rampForward) return m_walk.stop();
    if (NS_Utilities::modifierState() == Qt::ShiftModifier)
        m_exactValue += m_rampForward ? fineStep() : -fineStep();
    else
        m_exactValue = value() + (m_rampForward != isFlipped() ? 1 : -1);
    m_exactValue = std::clamp<double>(m_exactValue, minimum(), maximum());
    setValue(static_cast<int>(m_exactValue));
}

void CSlider::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) endDrag();
}

void CSlider::endDrag() {
    m_walk.stop();
    m_endless.end();
    setSliderDown(false);
}

void CSlider::focusOutEvent(QFocusEvent* event) {
    endDrag();
    RangeControl::focusOutEvent(event);
}

void CSlider::wheelEvent(QWheelEvent* event) {
    const int notch = stepsSingly() ? singleStep() : std::max(singleStep(), pageStep());
    const int steps = m_wheel.take(*event) * notch;
    if (steps == 0) return event->ignore();
    // In a left-to-right layout, turning up moves the thumb right or up. An upright slider that
    // isn't flipped has its minimum at the top, so there the value falls.
    const bool upIsMore = (orientation() == Qt::Horizontal) != flipValues();
    setValue(value() + (upIsMore ? steps : -steps));
    event->accept();
    focusEditorWindow(this);
}
