#include "widgets/cfollow.h"

#include "utilities/lines.h"

namespace {

constexpr QColor centerColor(255, 128, 0);

} // namespace

void CFollow::sensitivityParam(int y) {
    m_sensitivity = y;
    raise();
    updateFace();
}

// At half the height the line is level.
void CFollow::repaintScreenPrimitive(QPainter& painter) {
    if (isDrawCenterline())
        NS_Utilities::fillLine(painter, QRect(centerPosition(), height() / 2, 1, height() - height() / 2),
                               centerColor);
    const double slope = double(2 * m_sensitivity - height()) / width();
    const double left = height() / 2.0 - centerPosition() * slope;
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(lineColor());
    painter.drawLine(QPointF(0, left), QPointF(width(), left + width() * slope));
}
