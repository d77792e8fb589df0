/*
 * Supplies the fonts and the small painting steps that the drawing functions of pictures share.
 * The steps work directly on the painter they get and leave their pen, brush, font or composition
 * mode set on it. A caller that needs other settings afterwards has to set them again or wrap the
 * call in save and restore.
 */
#include "art/look.h"

#include <QFontMetricsF>
#include <QPolygonF>

#include <cmath>

namespace Art {
namespace {

QFont font(const char* family, int size, QFont::Weight weight = QFont::Normal) {
    QFont font(family);
    font.setPixelSize(size);
    font.setWeight(weight);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

} // namespace

// Each channel is blended for itself: from 25 to 255 with a part of 0.04 gives 34.2, rounded to
// 34. The result is opaque, as alpha isn't carried over.
QColor mixed(const QColor& first, const QColor& second, double part) {
    const auto between = [=](int from, int to) { return int(std::lround(from + (to - from) * part)); };
    return {between(first.red(), second.red()), between(first.green(), second.green()),
            between(first.blue(), second.blue())};
}

QFont buttonFont() {
    return font("Brevandi font 7 Bold", 7);
}
QFont titleFont() {
    return font("Brevandi font 8", 8, QFont::Bold);
}

QFont headingFont() {
    QFont font("Brevandi font 10");
    font.setPixelSize(10);
    return font;
}

void drawText(QPainter& painter, double x, double baseline, const QString& text, const QFont& font,
              const QColor& color, Qt::AlignmentFlag alignment) {
    // Measured with the font passed in, not with the painter's, which may still be another one
    // here.
    const double width = QFontMetricsF(font).horizontalAdvance(text);
    if (alignment == Qt::AlignHCenter) x -= width / 2;
    if (alignment == Qt::AlignRight) x -= width;
    painter.setFont(font);
    painter.setPen(color);
    // Between two lines, the upper one.
    const double lines = painter.device()->devicePixelRatio();
    // The baseline snaps to device pixels, so 10.5 becomes 10 at a ratio of 1 but stays 10.5 at a
    // ratio of 2.
    painter.drawText(QPointF(std::round(x), std::ceil(baseline * lines - 0.5) / lines), text);
}

// Qt counts sixteenths of a degree from three o'clock against the clock.
void drawArc(QPainter& painter, double radius, double width, const QColor& color, double from, double to) {
    painter.setPen(QPen(color, width, Qt::SolidLine, Qt::FlatCap));
    painter.setBrush(Qt::NoBrush);
    // The length is negative because clockwise is backwards for Qt: from 0 to 90 starts at 1440
    // and spans -1440.
    painter.drawArc(QRectF(-radius, -radius, 2 * radius, 2 * radius), std::lround((90 - from) * 16),
                    std::lround((from - to) * 16));
}

void grey(QPainter& painter) {
    // SourceAtop keeps the alpha that is there, so transparent places stay transparent. The
    // painter needs a clip, because without one clipBoundingRect is empty and nothing turns grey.
    painter.setCompositionMode(QPainter::CompositionMode_SourceAtop);
    painter.fillRect(painter.clipBoundingRect(), QColor(panel.red(), panel.green(), panel.blue(), 165));
}

void fillRounded(QPainter& painter, const QRectF& place, double radius, const QColor& color) {
    painter.setPen(Qt::NoPen);
    painter.setBrush(color);
    painter.drawRoundedRect(place, radius, radius);
}

void drawArrow(QPainter& painter, const QPointF& base, double width, double height, const QColor& color) {
    painter.setPen(Qt::NoPen);
    painter.setBrush(color);
    painter.drawPolygon(
        QPolygonF{base - QPointF(width / 2, 0), base + QPointF(width / 2, 0), base - QPointF(0, height)});
}

} // namespace Art
