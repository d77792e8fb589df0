/*
 * Draws a bank of sliders and lets the user shape all their values at once. The mouse, the keys
 * and the commands change m_values first; writeValues() then hands the differences to the
 * parameters, and valueChange() reads them back, redraws and signals. Positions and values are
 * converted by knobTop() and valueAt(), which share travel(). m_hovered is the slider under the
 * mouse, for the information, while m_current is the one that the keys change.
 */
#include "widgets/cpluralsliders.h"

#include "widgets/lfowave.h"

#include <QMouseEvent>
#include <QRandomGenerator>
#include <QStyle>

#include <algorithm>

namespace {

constexpr int updateDelay = 10; // in milliseconds
// The default and the saws use these fixed numbers, whereas the other arrangements ask each
// parameter for its range.
constexpr int neutral = 64, highest = 127;
constexpr QColor joinColor(255, 153, 0), repeatColor(153, 51, 0), shiftLineColor(150, 150, 150);

} // namespace

CPluralSliders::CPluralSliders(QWidget* parent, const char* name) : PluralControl(parent, name) {
    setFocusPolicy(Qt::ClickFocus);
    // One start gives one update, so the timer rests until the next deferred change.
    m_update.setSingleShot(true);
    connect(&m_update, &QTimer::timeout, this, &CPluralSliders::sliderUpdate);
}

int CPluralSliders::getSliderCount(int choice) {
    return LfoWave::stepCount(choice);
}

QList<IMemAPI::TSingleBaseAddress> CPluralSliders::getAddressList() {
    CSimpleNotifier* parameter = parameters().value(m_hovered);
    return parameter ? parameter->getAddressList() : QList<IMemAPI::TSingleBaseAddress>();
}

void CPluralSliders::valueChange(bool deferred) {
    // Unbound parameters keep their entry in m_values, which needs one for each parameter.
    for (int i = 0; i < parameters().size(); ++i)
        if (parameters()[i]->isBound()) m_values[i] = parameters()[i]->readValue();
    if (!deferred)
        sliderUpdate();
    else if (!m_update.isActive())
        m_update.start(updateDelay);
}

void CPluralSliders::sliderUpdate() {
    updateFace();
    emit sliderValueChanged(m_values);
}

void CPluralSliders::writeValues() {
    {
        // Held for this block only, so that it is over before valueChange() reads the values back.
        const TMemSilentHelper allAtOnce(silent, MemOperation::changed);
        for (int i = 0; i < parameters().size(); ++i)
            if (parameters()[i]->readValue() != m_values[i]) parameters()[i]->setValue(m_values[i]);
    }
    // What the parameters now hold replaces what was asked for.
    valueChange();
}

void CPluralSliders::sliderStepChange(int choice) {
    setSliderCount(getSliderCount(choice));
    emit stepChanged(choice);
}

void CPluralSliders::sliderSlopeChange(int slope) {
    // A number outside the enumeration is kept as kUpandDown, but the signal carries it as given.
    setSliderSlope(slope >= kOff && slope < kUpandDown ? SLIDERSLOPE(slope) : kUpandDown);
    emit slopeChanged(slope);
}

template <class ValueOf>
void CPluralSliders::setAll(ValueOf valueOf) {
    if (!isBound()) return;
    // Saved before the first value changes, so one undo step covers the whole arrangement.
    if (isUndoEnable() && !disabledUI()) binding.memAPI->MAPI_save4undo(this);
    for (int i = 0; i < parameters().size(); ++i) m_values[i] = valueOf(i, *parameters()[i]);
    writeValues();
}

void CPluralSliders::sliderRandom() {
    QRandomGenerator& random = *QRandomGenerator::global();
    setAll([&](int, const CSimpleNotifier& parameter) {
        // bounded() leaves out its upper end, hence the 1 added to reach the maximum.
        return random.bounded(parameter.readMinimum(), parameter.readMaximum() + 1);
    });
    sliderSlopeChange(random.bounded(kUpandDown + 1));
}

void CPluralSliders::sliderAll63() {
    // Takes the maximum that each parameter reports, whatever number that is.
    setAll([](int, const CSimpleNotifier& parameter) { return parameter.readMaximum(); });
}

void CPluralSliders::sliderDefault() {
    setAll([](int, const CSimpleNotifier&) { return neutral; });
}

void CPluralSliders::sliderAllMinus64() {
    setAll([](int, const CSimpleNotifier& parameter) { return parameter.readMinimum(); });
}

void CPluralSliders::sliderSawup() {
    // At least 1, as the ramp divides by it even for a single slider.
    const int last = std::max(sliderCount() - 1, 1);
    // Adding half the divisor rounds to the nearest value: with 16 sliders, slider 1 gets 269 / 30
    // = 8 and slider 2 gets 523 / 30 = 17. Parameters beyond the last slider stay at the top.
    setAll(
        [=](int i, const CSimpleNotifier&) { return (std::min(i, last) * highest * 2 + last) / (2 * last); });
}

void CPluralSliders::sliderSawdown() {
    const int last = std::max(sliderCount() - 1, 1);
    setAll([=](int i, const CSimpleNotifier&) {
        // The same ramp backwards: of 16 sliders, slider 1 gets 3571 / 30 = 119. Those beyond the
        // last get 0.
        return (std::max(last - i, 0) * highest * 2 + last) / (2 * last);
    });
}

void CPluralSliders::sliderEvenstep() {
    setAll([](int i, const CSimpleNotifier& parameter) {
        // Counting starts at 0, so the first slider is at its maximum.
        return i % 2 ? parameter.readMinimum() : parameter.readMaximum();
    });
}

void CPluralSliders::sliderOddstep() {
    setAll([](int i, const CSimpleNotifier& parameter) {
        return i % 2 ? parameter.readMaximum() : parameter.readMinimum();
    });
}

QRect CPluralSliders::track(int slider) const {
    const int distance = sliderRect().width() + sliderInterval();
    return {startSliderPoint() + QPoint(slider * distance, 0), sliderRect().size()};
}

int CPluralSliders::nearestSlider(int x) const {
    const int distance = std::max(sliderRect().width() + sliderInterval(), 1);
    // Half of the interval goes to each neighbour. With a start of 3, a width of 10 and an
    // interval of 4, an x of 14 gives slider 0 and 15 gives slider 1.
    const int slider = (x - startSliderPoint().x() + sliderInterval() / 2) / distance;
    // Gives 0 when no slider is shown, so callers that need a real one use sliderAt().
    return std::max(std::min(slider, shownSliders() - 1), 0);
}

// Its track and what the sliders have free beside them.
int CPluralSliders::sliderAt(int x) const {
    const int slider = nearestSlider(x);
    const QRect place = track(slider).adjusted(-startSliderPoint().x(), 0, startSliderPoint().x(), 0);
    return slider < shownSliders() && x >= place.left() && x <= place.right() ? slider : -1;
}

// A value for each pixel, as far as there are so many.
int CPluralSliders::travel() const {
    // A height of 200 for 0 to 127 is used for 127 pixels only; a height of 100 is used in full,
    // and some values share a pixel.
    return std::min(sliderRange().height(), maxValue() - minValue());
}

// A thumb ends within the bank, also where that leaves its way a pixel too short.
int CPluralSliders::knobTop(int value) const {
    // Without flipValues the minimum is at the top.
    const int way = QStyle::sliderPositionFromValue(minValue(), maxValue(), value, travel(), flipValues());
    return std::min(startSliderPoint().y() + way, height() - knobSlider().height());
}

int CPluralSliders::valueAt(int y) const {
    // Taking off half a thumb puts its middle under the pointer. Positions beyond the way give the
    // end values.
    const int position = y - startSliderPoint().y() - knobSlider().height() / 2;
    return QStyle::sliderValueFromPosition(minValue(), maxValue(), position, travel(), flipValues());
}

void CPluralSliders::repaintScreenPrimitive(QPainter& painter) {
    const int widthOfEach = sliderRect().width() + 2 * startSliderPoint().x();
    // Cuts the background off after the last slider shown.
    painter.setClipRect(0, 0, widthOfEach * shownSliders(), height());
    painter.drawPixmap(0, 0, sliderBackImage());
    painter.setClipping(false);
    // Drawn before the thumbs, which therefore lie on top of the lines.
    if (isDrawAuxiliaryLine()) drawJoins(painter);
    for (int i = 0; i < shownSliders(); ++i)
        painter.drawPixmap(track(i).left(), knobTop(m_values[i]), sliderImage());
    if (m_lineStart) {
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(shiftLineColor);
        painter.drawLine(*m_lineStart, m_mouse);
    }
}

// After the last step the wave goes on with the first.
void CPluralSliders::drawJoins(QPainter& painter) const {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    // Moves the lines to the middle of the pixels, where antialiasing does not smear them over
    // two.
    painter.translate(0.5, 0.5);
    const auto join = [&](QPoint from, QPoint to, bool slopes) {
        // For a slope the corner falls on the start, which leaves a straight line; otherwise the
        // line runs level and then jumps at the next slider.
        const QPoint corner(slopes ? from.x() : to.x(), from.y());
        painter.drawPolyline(QPolygon{from, corner, to});
    };
    for (int i = 0; i < shownSliders(); ++i) {
        const int next = (i + 1) % shownSliders();
        const bool slopes = LfoWave::slopes(sliderSlope(), m_values[i], m_values[next]);
        const int middle = knobSlider().height() / 2;
        const QPoint from(track(i).right() + 2, knobTop(m_values[i]) + middle);
        const QPoint to(track(next).left() - 1, knobTop(m_values[next]) + middle);
        painter.setPen(next ? joinColor : repeatColor);
        if (next) {
            join(from, to, slopes);
            continue;
        }
        // The way back to the first slider is drawn in two parts, one at the right end and one at
        // the left edge. A slope from 40 to 80 leaves at 60 and comes in at 60; a step holds its
        // height until the first slider.
        const int half = slopes ? (from.y() + to.y()) / 2 : from.y();
        join(from, {from.x() + startSliderPoint().x(), half}, true);
        join({0, half}, to, slopes);
    }
    painter.restore();
}

void CPluralSliders::hover(int slider) {
    if (slider == m_hovered) return;
    m_hovered = slider;
    if (slider < 0)
        hideInformation();
    else
        showInformation();
}

void CPluralSliders::leaveEvent(QEvent* event) {
    m_hovered = -1;
    PluralControl::leaveEvent(event);
}

void CPluralSliders::arrangesOnLine(QPoint from, QPoint to, int first, int last) {
    for (int i = first; i <= last; ++i) {
        // The two ends must differ in x, which both callers ensure by passing sliders to fill only
        // if the ends belong to different ones. From x 10 to 50, a centre at 20 is a quarter of
        // the way, so heights 100 to 60 give 90. The clamp holds centres outside the line at the
        // height of its nearer end.
        const double way = double(track(i).center().x() - from.x()) / (to.x() - from.x());
        m_values[i] = valueAt(static_cast<int>(std::lerp(from.y(), to.y(), std::clamp(way, 0.0, 1.0))));
    }
}

// A fast drag leaves none out.
void CPluralSliders::drawTo(QPoint to) {
    const int before = nearestSlider(m_mouse.x());
    m_current = nearestSlider(to.x());
    // From slider 2 to 6 this fills 3 to 5; slider 2 has its value already and 6 takes the
    // pointer's own height. Within one slider the range is empty.
    arrangesOnLine(m_mouse, to, std::min(before, m_current) + 1, std::max(before, m_current) - 1);
    m_values[m_current] = valueAt(to.y());
    // Only now, since the line above starts at the former position.
    m_mouse = to;
    writeValues();
}

void CPluralSliders::mousePressEvent(QMouseEvent* event) {
    if (event->button() != Qt::LeftButton) return event->ignore();
    m_mouse = event->position().toPoint();
    m_lineStart.reset();
    m_drawing = sliderAt(m_mouse.x()) >= 0;
    if (!m_drawing) return;
    m_current = sliderAt(m_mouse.x());
    // Exactly Shift: together with another modifier the press draws at once.
    if (event->modifiers() == Qt::ShiftModifier)
        m_lineStart = m_mouse;
    else
        drawTo(m_mouse);
}

void CPluralSliders::mouseMoveEvent(QMouseEvent* event) {
    const QPoint mouse = event->position().toPoint();
    hover(sliderAt(mouse.x()));
    m_drawing = m_drawing && event->buttons() & Qt::LeftButton;
    if (!m_drawing) return;
    // Shift pressed during a drag starts the line where the drawing has got to.
    if (event->modifiers() == Qt::ShiftModifier && !m_lineStart) m_lineStart = m_mouse;
    if (!m_lineStart) return drawTo(mouse);
    m_mouse = mouse;
    // Only the line follows the mouse; the values wait for the release.
    updateFace();
}

void CPluralSliders::mouseReleaseEvent(QMouseEvent* event) {
    // Without a line each move has written its values already.
    if (event->button() != Qt::LeftButton || !m_lineStart) return;
    const QPoint from = *m_lineStart, to = event->position().toPoint();
    m_lineStart.reset();
    m_current = nearestSlider(to.x());
    // The braces make minmax return copies; with two plain arguments it would refer to a temporary
    // that is gone.
    const auto [first, last] = std::minmax({nearestSlider(from.x()), m_current});
    if (first != last) arrangesOnLine(from, to, first, last);
    // Also without a change this redraws the bank and so removes the line.
    writeValues();
}

void CPluralSliders::setCurrentValue(int value) {
    // m_current has to be a slider here, which the wheel and key handlers see to before they call.
    m_values[m_current] = std::max(std::min(value, maxValue()), minValue());
    writeValues();
}

void CPluralSliders::wheelEvent(QWheelEvent* event) {
    const int steps = m_wheel.take(*event);
    const int slider = sliderAt(event->position().toPoint().x());
    if (slider < 0) return;
    // Even a turn that gives no step makes this slider the one for the keys.
    m_current = slider;
    if (steps) setCurrentValue(m_values[m_current] + steps);
}

void CPluralSliders::keyPressEvent(QKeyEvent* event) {
    if (m_current < 0) return PluralControl::keyPressEvent(event);
    const int value = m_values[m_current];
    switch (event->key()) {
    case Qt::Key_Home:
        return setCurrentValue(minValue());
    case Qt::Key_End:
        return setCurrentValue(maxValue());
    case Qt::Key_Up:
    case Qt::Key_Right:
        return setCurrentValue(value + lineStep());
    case Qt::Key_Down:
    case Qt::Key_Left:
        return setCurrentValue(value - lineStep());
    case Qt::Key_PageUp:
        return setCurrentValue(value + pageStep());
    case Qt::Key_PageDown:
        return setCurrentValue(value - pageStep());
    default:
        // Lets the parent have the keys that are not used here.
        event->ignore();
    }
}

// Gives up a line that is being drawn.
void CPluralSliders::keyReleaseEvent(QKeyEvent* event) {
    if (event->key() != Qt::Key_Shift || !m_lineStart) return PluralControl::keyReleaseEvent(event);
    // No value needs to be restored, as a line changes none before the release. If the button is
    // still held, drawing goes on from m_mouse.
    m_lineStart.reset();
    updateFace();
}
