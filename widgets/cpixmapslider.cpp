/*
 * Draws the picture for the current value and turns pointer positions into values. A position is
 * tried against the value names first, then against the gap, then against equal cells of the
 * slide. Without a slide the mouse handlers leave everything to DraggedControl.
 */
#include "widgets/cpixmapslider.h"

#include "widgets/valuenames.h"

#include <QMouseEvent>

#include <algorithm>
#include <cstdlib>
#include <utility>

void CPixmapSlider::repaintScreenPrimitive(QPainter& painter) {
    const QPoint corner = slide().topLeft();
    NS_Utilities::drawPartialPixmap(painter, {0, value() - minimum()}, combinedImage(), {1, nSubImages()},
                                    &corner);
    drawValueNames(painter, *this, namePlaces(), slide());
}

bool CPixmapSlider::isInGap(QPoint position) const {
    const QPoint way = position - slide().topLeft() - QPoint(slide().width() / 2, slide().height() / 2);
    // Doubling avoids halving the gap: with a gap of 5, a distance of 2 is inside and 3 is
    // outside. A gap of 0 holds nothing.
    return 2 * std::abs(orientation() == Qt::Horizontal ? way.x() : way.y()) < toggleGap();
}

int CPixmapSlider::valueAt(QPoint position) const {
    if (const std::optional<int> named = valueNamedAt(position, *this, namePlaces())) return *named;
    if (isInGap(position)) return value();
    const QPoint way = position - slide().topLeft();
    const double part = orientation() == Qt::Horizontal ? double(way.x()) / slide().width()
                                                        : double(way.y()) / slide().height();
    const int count = maximum() - minimum() + 1;
    // With values 0 to 2 on a slide 90 wide, 50 pixels along gives 1.67 and so step 1. The clamp
    // catches positions beyond the ends.
    const int step = std::clamp(static_cast<int>(part * count), 0, count - 1);
    return invertedAppearance() ? maximum() - step : minimum() + step;
}

void CPixmapSlider::mousePressEvent(QMouseEvent* event) {
    if (slide().isEmpty()) return DraggedControl::mousePressEvent(event);
    if (event->button() != Qt::LeftButton) return;
    m_isHeld = true;
    setValue(valueAt(event->position().toPoint()));
}

void CPixmapSlider::mouseMoveEvent(QMouseEvent* event) {
    if (slide().isEmpty()) return DraggedControl::mouseMoveEvent(event);
    if (m_isHeld && event->buttons() & Qt::LeftButton) setValue(valueAt(event->position().toPoint()));
}

void CPixmapSlider::mouseReleaseEvent(QMouseEvent* event) {
    if (slide().isEmpty()) return DraggedControl::mouseReleaseEvent(event);
    if (event->button() != Qt::LeftButton || !std::exchange(m_isHeld, false)) return;
    // The press left the value alone here; mirroring it in the range turns 0 into 1 for a range of
    // 0 to 1.
    if (isInGap(event->position().toPoint())) setValue(minimum() + maximum() - value());
}
