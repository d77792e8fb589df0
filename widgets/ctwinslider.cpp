/*
 * Paints a range as a bar between two thumbs and passes input on to one of two hidden faders that
 * lie on the same rectangle. The faders work out the thumb positions and hold the addresses;
 * painting reads both of them back through corner(). A press, or the first wheel turn after a
 * mouse move, picks the fader for m_active, and moves, releases, keys and the loss of focus go to
 * that same one.
 */
#include "widgets/ctwinslider.h"

#include <QMouseEvent>

CSliderChild::CSliderChild(QWidget* parent) : CFader(parent) {
    setOrientation(Qt::Horizontal);
    setMouseWidget(parent);
    // Never shown, because the parent paints the thumb; its geometry and slider position work
    // without that.
    hide();
}

CTwinSlider::CTwinSlider(QWidget* parent, const char* name) : Bound(parent, name) {
    setMouseTracking(true);
    setUndoEnable(true);
    for (CSliderChild* handle : {&m_low, &m_high}) {
        connect(handle, &CSlider::changePos, this, [this, handle] {
            // While the active handle is held down, a change of the other one must not take over
            // the drag.
            if (!m_active->isSliderDown()) m_active = handle;
            updateFace();
        });
    }
}

void CTwinSlider::setSliderImage(const QPixmap& picture) {
    for (CSliderChild* handle : {&m_low, &m_high}) handle->setThumbImage(picture);
    updateFace();
}

void CTwinSlider::setMoveDomain(const QRect& place) {
    for (CSliderChild* handle : {&m_low, &m_high}) handle->setGeometry(place);
    updateFace();
}

QList<IMemAPI::TSingleBaseAddress> CTwinSlider::getAddressList() {
    return m_low.getAddressList() + m_high.getAddressList();
}

void CTwinSlider::copyTo(QDataStream& stream) {
    for (CSliderChild* handle : {&m_low, &m_high}) handle->copyParameters(stream);
}

void CTwinSlider::resetToDefault(bool alternative) {
    for (CSliderChild* handle : {&m_low, &m_high}) handle->resetToDefault(alternative);
}

// sliderRect() counts from the handle's corner: a thumb at (10, 0) in a domain at (20, 5) is at
// (30, 5) here.
QPoint CTwinSlider::corner(const CSliderChild& handle) const {
    return handle.sliderRect().topLeft() + moveDomain().topLeft();
}

void CTwinSlider::repaintScreenPrimitive(QPainter& painter) {
    const QRect place = entireSliderSize().isEmpty() ? rect() : entireSliderSize();
    painter.drawPixmap(place.topLeft(), sliderBackImage());

    QColor color = fillColor();
    color.setAlpha(fillColorAlpha());
    // Half a thumb, so that the bar ends under the middle of each thumb.
    const int middle = m_low.sliderRect().width() / 2;
    const int low = corner(m_low).x() + middle, high = corner(m_high).x() + middle;
    const auto fill = [&](int from, int to) {
        painter.fillRect(from, place.top() + fillRect().top(), to - from, fillRect().height(), color);
    };
    if (low <= high) {
        fill(low, high);
    } else {
        // The range wraps, so two pieces are filled. With a domain from 0 to 99, middle 5, low 80
        // and high 20 they are 5 to 20 and 80 to 95.
        fill(moveDomain().left() + middle, high);
        fill(low, moveDomain().right() + 1 - middle);
    }
    for (const CSliderChild* handle : {&m_low, &m_high}) painter.drawPixmap(corner(*handle), sliderImage());
}

QRect CTwinSlider::keyedPlace() const {
    return QRect(corner(*m_active), m_active->sliderRect().size()).adjusted(-1, -1, 1, 1);
}

// The one under the mouse, else the nearer one. Where that is open, the one that moved last.
void CTwinSlider::chooseHandle(QPoint at) {
    const auto distance = [&](const CSliderChild& handle) {
        const QPoint corner = this->corner(handle);
        // A hit counts as -1 and so beats any distance. On a tie, as with thumbs on top of each
        // other, the active handle stays.
        return QRect(corner, handle.sliderRect().size()).contains(at) ? -1 : std::abs(at.x() - corner.x());
    };
    CSliderChild& other = m_active == &m_low ? m_high : m_low;
    if (distance(other) >= distance(*m_active)) return;
    m_active = &other;
    update();
}

namespace {

// The same event, as a handle that fills `domain` sees it.
QMouseEvent within(const QRect& domain, const QMouseEvent& event) {
    return {event.type(),           event.position() - domain.topLeft(),
            event.globalPosition(), event.button(),
            event.buttons(),        event.modifiers()};
}

} // namespace

void CTwinSlider::mousePressEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    if (event->button() != Qt::LeftButton || !entireSliderSize().contains(at)) return event->ignore();
    chooseHandle(at);
    QMouseEvent press = within(moveDomain(), *event);
    m_active->mousePressEvent(&press);
}

void CTwinSlider::mouseMoveEvent(QMouseEvent* event) {
    // Ends the wheel's hold on its handle, so the next turn chooses again.
    m_wheeling = false;
    QMouseEvent move = within(moveDomain(), *event);
    m_active->mouseMoveEvent(&move);
}

void CTwinSlider::mouseReleaseEvent(QMouseEvent* event) {
    QMouseEvent release = within(moveDomain(), *event);
    m_active->mouseReleaseEvent(&release);
}

void CTwinSlider::wheelEvent(QWheelEvent* event) {
    // The thumb may move away from under a resting mouse, so later turns must not choose anew.
    if (!m_wheeling) chooseHandle(event->position().toPoint());
    m_wheeling = true;
    m_active->wheelEvent(event);
}

void CTwinSlider::focusOutEvent(QFocusEvent* event) {
    m_active->focusOutEvent(event);
    Bound::focusOutEvent(event);
}
