#include "widgets/cfloatingvalue.h"

#include "widgets/cslider.h"

#include <cmath>

namespace {

constexpr int stayMilliseconds = 500;
constexpr QColor plateColor(15, 16, 17);

} // namespace

CFloatingValue::CFloatingValue(QWidget* parent) : RangeControl(parent) {
    setAttribute(Qt::WA_TransparentForMouseEvents);
    setFocusPolicy(Qt::NoFocus);
    hide();
    m_stays.setSingleShot(true);
    m_stays.setInterval(stayMilliseconds);
    connect(&m_stays, &QTimer::timeout, this, &CFloatingValue::showOrHide);
}

void CFloatingValue::follow(CSlider& slider) {
    slider.installEventFilter(this);
    // The memory keeps presses and releases from other filters.
    connect(&slider, &QAbstractSlider::sliderPressed, this, [this] {
        m_isDragged = true;
        showOrHide();
    });
    connect(&slider, &QAbstractSlider::sliderReleased, this, [this] {
        m_isDragged = false;
        m_stays.start();
    });
}

void CFloatingValue::repaintScreenPrimitive(QPainter& painter) {
    painter.setClipRect(caption().translated(-pos()));
    painter.drawPixmap(-pos(), barePage());
    painter.setClipping(false);
    const double range = maximum() - minimum();
    const double share = range > 0 ? (value() - minimum()) / range : 0;
    const QRect plate(std::lround(share * (width() - valueWidth())), 0, valueWidth(), height());
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(plateColor);
    painter.drawRoundedRect(plate, 2, 2);
    painter.setPen(foregroundColor());
    painter.drawText(plate, Qt::AlignCenter, textOf(value()));
}

bool CFloatingValue::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::Enter || event->type() == QEvent::Leave) {
        m_isPointedAt = event->type() == QEvent::Enter;
        showOrHide();
    }
    return RangeControl::eventFilter(watched, event);
}
