/*
 * Helpers for drawing a control that is disabled or has the keys.
 */
#include "widgets/buffered.h"

QPixmap greyed(const QPixmap& face) {
    constexpr double opacity = 0.5;
    QPixmap grey(face.size());
    grey.setDevicePixelRatio(face.devicePixelRatio());
    grey.fill(Qt::transparent);
    QPainter painter(&grey);
    painter.setOpacity(opacity);
    painter.drawImage(0, 0, NS_Utilities::applyGreyTransformation(face));
    return grey;
}

void outlineKeyed(QWidget& widget, const QRect& place) {
    if (place.isEmpty()) return;
    QPainter painter(&widget);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QColor(255, 153, 0));
    // Half a pixel inwards, the one-pixel line covers whole pixels and stays inside the place.
    painter.drawRoundedRect(QRectF(place).adjusted(0.5, 0.5, -0.5, -0.5), 2, 2);
}
