#include "art/look.h"
#include "art/pictures.h"

namespace Art {
namespace {

void drawSwitch(QPainter& painter, const Frame& frame) {
    const bool on = frame.index == 1;
    const QRectF place(QPointF(), frame.size);
    fillRounded(painter, place, 3, QColor(16, 17, 19));
    fillRounded(painter, place.adjusted(1, 1, -1, -1), 2, on ? orange : QColor(58, 60, 64));
    drawText(painter, place.center().x(), place.center().y() + captionHeight / 2.0, on ? "ON" : "OFF",
             buttonFont(), on ? QColor(25, 18, 0) : QColor(170, 170, 170), Qt::AlignHCenter);
}

// Frames: idle, up pressed, down pressed. Categories: beside the closed list, within the open one.
void drawSpin(QPainter& painter, const Frame& frame) {
    const QRectF plate(3, 2, 11, 13);
    const bool open = frame.category == 1;
    fillRounded(painter, plate, 2, open ? QColor(88, 90, 95) : button);
    if (frame.index != 0) {
        painter.save();
        painter.setClipRect(frame.index == 1 ? QRectF(3, 2, 11, 6.5) : QRectF(3, 8.5, 11, 6.5),
                            Qt::IntersectClip);
        fillRounded(painter, plate, 2, orange);
        painter.restore();
    }
    drawArrow(painter, {8.5, 7}, 6, 3, frame.index == 1 ? QColor(25, 18, 0) : sign);
    drawArrow(painter, {8.5, 10}, 6, -3, frame.index == 2 ? QColor(25, 18, 0) : sign);
}

// The cap of a slider; its line lies across the way it moves.
void drawThumb(QPainter& painter, const Frame& frame) {
    const QRectF cap(QPointF(), frame.size);
    fillRounded(painter, cap, 1.5, QColor(205, 208, 212));
    const bool wide = cap.width() > cap.height();
    const QRectF line = wide ? QRectF(1, 3, cap.width() - 2, 1) : QRectF(3, 1, 1, cap.height() - 2);
    painter.fillRect(line, QColor(90, 90, 91));
}

} // namespace

Strips switches() {
    return {
        {":/img/common/brvd_nsw_1_l.png", {28, 11}, drawSwitch, 2},
        {":/img/common/brvd_nsw_1_s.png", {21, 9}, drawSwitch, 2},
        {":/img/common/brvd_nsw_incdec.png", {17, 17}, drawSpin, 3, 2},
        {":/img/common/brvd_fkb_s.png", {11, 7}, drawThumb},
        {":/img/common/brvd_skb_s.png", {7, 11}, drawThumb},
    };
}

} // namespace Art
