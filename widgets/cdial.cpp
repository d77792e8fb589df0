/*
 * Turns mouse, wheel and keys into a value and the value into a frame of a strip. Degrees count
 * from 0 at the minimum to span() at the maximum, and the two conversions between degree and value
 * are shared by drawing and dragging. A press settles the mode for the whole drag and notes where
 * mouse and knob stand; moves add to that, and release, leaving or hiding ends it. New values come
 * back through showValue, which sends the signals and renews the tip.
 */
#include "widgets/cdial.h"

#include "widgets/valuenames.h"

#include <QMouseEvent>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// The same angle from 0 to below 360.
double turned(double degree) {
    // fmod keeps the sign: -30 stays -30 and needs a full turn more to become 330.
    const double rest = std::fmod(degree, 360);
    return rest < 0 ? rest + 360 : rest;
}

// The same angle from -180 to below 180.
double shortWay(double degree) {
    // 210 becomes -150, and a step of -350 becomes one of 10.
    return turned(degree + 180) - 180;
}

constexpr QColor tipColor(255, 255, 60);

} // namespace

CDial::CDial(QWidget* parent) : RangeControl(parent) {}

CDial::~CDial() {
    // The tip is a child of the dial's parent and wouldn't go with the dial. If the parent has
    // deleted it first, the QPointer is null.
    delete m_tip;
}

void CDial::setMinimumDegree(double degree) {
    m_minimumDegree = shortWay(degree);
}

void CDial::setMaximumDegree(double degree) {
    m_maximumDegree = shortWay(degree);
}

void CDial::setCurrentImage(int category) {
    if (category < 0 || category >= nImageCategories()) return;
    m_currentImage = category;
    updateDial();
}

double CDial::span() const {
    const double span = turned(m_maximumDegree - m_minimumDegree);
    // Two equal ends mean a full turn, which also keeps the span from being a divisor of zero.
    return span > 0 ? span : 360;
}

QPointF CDial::middle() const {
    return centre().isNull() ? QPointF(width() / 2.0, height() / 2.0) : centre();
}

// From 0 at the minimum to the span at the maximum. The gap between them belongs to the nearer end.
double CDial::degreeFromPosition(const QPoint& position) const {
    const double gap = (360 - span()) / 2;
    const QPointF from = middle(); // which itself counts as twelve o'clock: no "-0.0" here
    // The swapped arguments make the angle 0 at the top and let it grow clockwise.
    const double angle = std::atan2(position.x() - from.x(), from.y() - position.y());
    // With ends at -150 and 150 the gap is 30 to each side. An angle of 170 gives 320, 20 past the
    // maximum, and -170 gives -20.
    return turned(angle * 180 / std::numbers::pi - m_minimumDegree + gap) - gap;
}

double CDial::degreeFromValue(int value) const {
    return maximum() > minimum() ? (value - minimum()) * span() / (maximum() - minimum()) : 0;
}

int CDial::valueFromDegree(double degree) const {
    const double part = std::clamp(degree, 0.0, span()) / span();
    // Rounds to the nearest value: 150 of 300 degrees in a range of 0 to 127 gives 64.
    return minimum() + static_cast<int>((maximum() - minimum()) * part + 0.5);
}

// Where values have names, the outermost ones reach no further than to where the next would be.
bool CDial::hasValueNear(double degree) const {
    // With values 0 to 20 over 300 degrees a step is 15, so a press 20 degrees past the maximum is
    // too far.
    const double step = degreeFromValue(minimum() + 1);
    return namePlaces().isEmpty() || (degree >= -step && degree <= span() + step);
}

int CDial::currentIndex() const {
    if (!namePlaces().isEmpty()) {
        // The strip covers a full turn from six o'clock, with that place in both its first and
        // last frame. With 37 frames, 30 degrees from below is frame 3.
        const double fromBelow = turned(m_minimumDegree + 180 + degreeFromValue(value()));
        return static_cast<int>(fromBelow * (nSubImages() - 1) / 360 + 0.5);
    }
    const int frames = std::max(nSubImages() - (disabledImageIndex() >= 0), 1);
    const double range = maximum() - minimum();
    // The maximum would land one past the last frame: with 64 frames, 127 of 127 gives 64 and is
    // held at 63.
    int frame =
        range > 0 ? std::min(static_cast<int>((value() - minimum()) / (range / frames)), frames - 1) : 0;
    if (inverted()) frame = frames - 1 - frame;
    // The values' frames lie together, so the disabled one has to be the first or the last of the
    // strip.
    return frame + (disabledImageIndex() == 0);
}

QRect CDial::pictureRect() const {
    const QSize strip = combinedImage().deviceIndependentSize().toSize();
    const QSize size(strip.width() / std::max(nImageCategories(), 1),
                     strip.height() / std::max(nSubImages(), 1));
    return {centre().isNull() ? QPoint() : centre() - QPoint(size.width() / 2, size.height() / 2), size};
}

void CDial::repaintScreenPrimitive(QPainter& painter) {
    // Without a frame for it, a disabled dial goes on showing its value, and only then may isGrey
    // take its colours.
    const bool showsValue = isEnabled() || disabledImageIndex() < 0;
    const QRect picture = pictureRect();
    const QPoint corner = picture.topLeft();
    NS_Utilities::drawPartialPixmap(painter,
                                    {m_currentImage, showsValue ? currentIndex() : disabledImageIndex()},
                                    combinedImage(), {nImageCategories(), nSubImages()}, &corner);
    drawValueNames(painter, *this, namePlaces(), picture);
}

void CDial::showValue(int value) {
    RangeControl::showValue(value);
    const QString text = textOf(value);
    emit memoryAPIValueChange(value);
    emit textualValueChange(text);
    setTipText(text);
}

void CDial::highPrecisionUpdate(bool fine) {
    if (fine == m_fine) return;
    m_fine = fine;
    // Starts again from the value on show, so that pressing Shift during a drag doesn't move the
    // knob.
    m_knobDegree = degreeFromValue(value());
}

void CDial::mousePress(const QPoint& at) {
    m_mode = knobMode();
    m_mouseDegree = degreeFromPosition(at);
    if (const std::optional<int> named = valueNamedAt(at, *this, namePlaces())) {
        setValue(*named);
        // This also keeps the last line from replacing the named value by one from the mouse's
        // angle.
        if (m_mode == jump) m_mode = relative; // the knob doesn't point at the mouse
    } else if (m_mode == jump && !hasValueNear(m_mouseDegree)) {
        // No drag starts here, so later moves do nothing either.
        return;
    }
    m_dragging = true;
    if (m_mode == linear) {
        m_dragged.begin(value());
        m_endless.begin(mapToGlobal(at));
        return;
    }
    m_knobDegree = degreeFromValue(value());
    if (m_mode == jump && !m_fine) setValue(valueFromDegree(m_mouseDegree));
}

void CDial::mouseMove(const QPoint& to) {
    const double share = m_fine ? m_magnification : 1;
    if (m_mode == linear) {
        const QPoint way = m_endless.moved(mapToGlobal(to));
        // Up is negative on the screen: 30 to the right and 10 up make 40 pixels, or 10 when a
        // quarter counts.
        const double pixels = (way.x() - way.y()) * share;
        setValue(m_dragged.moved(pixels * DraggedValue::perPixel(*this) * m_linearSpeed, *this));
        return;
    }
    // In the middle of the gap the degree springs from 330 to -30. The short way makes 325 to -25
    // a step of 10, so m_mouseDegree goes on to 335 and the value stays at its maximum.
    const double way = shortWay(degreeFromPosition(to) - m_mouseDegree);
    m_mouseDegree += way;
    if (m_fine)
        m_knobDegree = std::clamp(m_knobDegree + way * share, 0.0, span());
    else
        m_knobDegree = m_mode == jump ? m_mouseDegree : m_knobDegree + way;
    setValue(valueFromDegree(m_knobDegree));
}

void CDial::mouseRelease() {
    m_dragging = false;
    m_endless.end();
}

void CDial::mousePressEvent(QMouseEvent* event) {
    highPrecisionUpdate(event->modifiers() & Qt::ShiftModifier);
    if (event->button() == Qt::LeftButton) mousePress(event->position().toPoint());
}

void CDial::mouseMoveEvent(QMouseEvent* event) {
    // Shift is read here as well, since its key events come only to the widget with the focus.
    highPrecisionUpdate(event->modifiers() & Qt::ShiftModifier);
    if (m_dragging && event->buttons() & Qt::LeftButton) mouseMove(event->position().toPoint());
}

void CDial::mouseReleaseEvent(QMouseEvent* event) {
    if (event->button() == Qt::LeftButton) mouseRelease();
}

void CDial::wheelEvent(QWheelEvent* event) {
    setValue(value() + m_wheel.take(*event));
    focusEditorWindow(this);
}

void CDial::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Shift)
        highPrecisionUpdate(true);
    else
        RangeControl::keyPressEvent(event);
}

void CDial::keyReleaseEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Shift)
        highPrecisionUpdate(false);
    else
        RangeControl::keyReleaseEvent(event);
}

void CDial::enterEvent(QEnterEvent* event) {
    if (m_tip) {
        // Both are in the parent's coordinates, so the tip can lie outside the dial.
        m_tip->move(geometry().bottomLeft());
        m_tip->show();
        m_tip->raise();
    }
    RangeControl::enterEvent(event);
}

void CDial::leaveEvent(QEvent* event) {
    if (m_tip) m_tip->hide();
    if (m_dragging) mouseRelease();
    RangeControl::leaveEvent(event);
}

// The release goes elsewhere then.
void CDial::hideEvent(QHideEvent* event) {
    if (m_dragging) mouseRelease();
    RangeControl::hideEvent(event);
}

void CDial::setNumberToolTip(bool on) {
    if (on == numberToolTip()) return;
    if (!on) {
        // This also sets the QPointer to null, by which numberToolTip knows that the tip is off.
        delete m_tip;
        return;
    }
    m_tip = new CDialTip(parentWidget());
    m_tip->setAutoFillBackground(true);
    QPalette colors = m_tip->palette();
    colors.setColor(QPalette::Window, tipColor);
    colors.setColor(QPalette::WindowText, Qt::black);
    m_tip->setPalette(colors);
    m_tip->setAlignment(Qt::AlignCenter);
    m_tip->hide();
    // showValue would fill it only with the next value.
    setTipText(textOf(value()));
}

void CDial::setTipText(const QString& text) {
    if (!m_tip) return;
    const QFontMetrics metrics = m_tip->fontMetrics();
    m_tip->setText(text);
    // Leaves a pixel on each side of the centred text.
    m_tip->resize(metrics.horizontalAdvance(text) + 2, metrics.height() + 2);
}
