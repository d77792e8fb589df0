#pragma once

#include <QPainter>

#include <cmath>

// Where a point isn't a whole number of pixels, these keep lines and pictures the same wherever they lie.
namespace NS_Utilities {

// The nearest corner of a pixel.
inline QPointF onPixel(const QPainter& painter, const QPointF& point) {
    const QTransform toPixels = painter.deviceTransform();
    const QPointF pixel = toPixels.map(point);
    return toPixels.inverted().map(QPointF(std::round(pixel.x()), std::round(pixel.y())));
}

// Of a line that is one point thick, in whole pixels.
inline double lineThickness(const QPainter& painter) {
    const double ratio = painter.deviceTransform().m11();
    return std::floor(ratio) / ratio;
}

inline void fillLine(QPainter& painter, QRectF line, const QColor& color) {
    const QPointF start = onPixel(painter, line.topLeft());
    if (line.width() < line.height()) {
        line.moveLeft(start.x());
        line.setWidth(lineThickness(painter));
    } else {
        line.moveTop(start.y());
        line.setHeight(lineThickness(painter));
    }
    painter.fillRect(line, color);
}

// Four such lines along the inner edge of a place.
inline void fillFrame(QPainter& painter, const QRectF& place, const QColor& color) {
    const double thickness = lineThickness(painter);
    const QRectF inner = place.adjusted(thickness, thickness, -thickness, -thickness);
    fillLine(painter, {place.left(), place.top(), place.width(), 1}, color);
    fillLine(painter, {place.left(), inner.bottom(), place.width(), 1}, color);
    fillLine(painter, {place.left(), inner.top(), 1, inner.height()}, color);
    fillLine(painter, {inner.right(), inner.top(), 1, inner.height()}, color);
}

} // namespace NS_Utilities
