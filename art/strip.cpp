/*
 * Paints each frame of a strip into its own cell of one transparent image, with the origin moved
 * there and the painter's state restored afterwards.
 */
#include "art/strip.h"

namespace Art {

QImage rendered(const Strip& strip, int resolution) {
    const QSize frame = strip.size;
    QImage image(QSize(frame.width() * strip.categories, frame.height() * strip.frames) * resolution,
                 QImage::Format_ARGB32_Premultiplied);
    // Set before the painter opens, so that drawings keep to single measures while the image has
    // resolution times as many pixels.
    image.setDevicePixelRatio(resolution);
    image.fill(Qt::transparent);

    QPainter painter(&image);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing |
                           QPainter::SmoothPixmapTransform);
    for (int category = 0; category < strip.categories; ++category) {
        for (int index = 0; index < strip.frames; ++index) {
            painter.save();
            painter.translate(category * frame.width(), index * frame.height());
            // Keeps shapes larger than the frame out of its neighbours.
            painter.setClipRect(QRect(QPoint(), frame));
            strip.draw(painter, {index, strip.frames, category, frame});
            painter.restore();
        }
    }
    return image;
}

} // namespace Art
