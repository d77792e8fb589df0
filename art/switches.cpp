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

// A small light for rows of switches and for choices, with as much of a button around it as the frame leaves
// room.
void drawLamp(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    if (place.width() > 9) fillRounded(painter, place.adjusted(1, 1, -1, -1), 2, QColor(58, 60, 64));
    const QPointF middle = place.center();
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(16, 17, 19));
    painter.drawEllipse(middle, 4.5, 4.5);
    painter.setBrush(frame.index == 1 ? orange : button);
    painter.drawEllipse(middle, 3.2, 3.2);
}

} // namespace

Strips switches() {
    return {
        {":/img/common/brvd_nsw_1_l.png", {28, 11}, drawSwitch, 2},
        {":/img/common/brvd_nsw_1_s.png", {21, 9}, drawSwitch, 2},
        {":/img/common/brvd_nsw_incdec.png", {17, 17}, drawSpin, 3, 2},
        {":/img/common/brvd_nsw_2_s.png", {9, 9}, drawLamp, 2},
        {":/img/common/brvd_nsw_3.png", {15, 15}, drawLamp, 2},
    };
}

} // namespace Art
