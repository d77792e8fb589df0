#include "art/look.h"
#include "art/pictures.h"

#include <QRadialGradient>

#include <cmath>
#include <numbers>

namespace Art {
namespace {

constexpr double sweep = 300; // degrees, the same on both sides of the top

enum class Arc { none, fromLeft, fromCentre };

struct Dial {
    double ring; // radii
    double body;
    double pointerFrom;
    double pointerTo;
    double line; // width of ring and pointer
};

constexpr Dial large{14.1, 11.2, 3.9, 10.1, 1.6};
constexpr Dial small{10.3, 7.4, 2.7, 6.6, 1.5};
constexpr Dial tiny{5.4, 3.7, 0.5, 3.4, 1.4};
constexpr Dial popUp{38, 27, 10, 24, 3.4};

// Qt counts sixteenths of a degree from three o'clock against the clock.
void drawArc(QPainter& painter, const Dial& dial, const QColor& color, double from, double to) {
    const QRectF circle(-dial.ring, -dial.ring, 2 * dial.ring, 2 * dial.ring);
    painter.setPen(QPen(color, dial.line, Qt::SolidLine, Qt::FlatCap));
    painter.setBrush(Qt::NoBrush);
    painter.drawArc(circle, std::lround((90 - from) * 16), std::lround((from - to) * 16));
}

void drawBody(QPainter& painter, const Dial& dial) {
    const double rim = dial.body * 1.065;
    painter.setPen(Qt::NoPen);
    painter.setBrush(well);
    painter.drawEllipse(QPointF(), rim, rim);

    QRadialGradient light(QPointF(0, -dial.body * 0.55), dial.body * 1.6);
    light.setColorAt(0, QColor(103, 106, 111));
    light.setColorAt(1, QColor(52, 54, 57));
    painter.setBrush(light);
    painter.drawEllipse(QPointF(), dial.body, dial.body);
}

void drawPointer(QPainter& painter, const Dial& dial, double degrees) {
    const double angle = degrees * std::numbers::pi / 180;
    const QPointF direction(std::sin(angle), -std::cos(angle));
    painter.setPen(QPen(QColor(240, 240, 240), dial.line * 0.9, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(direction * dial.pointerFrom, direction * dial.pointerTo);
}

void drawDial(QPainter& painter, const Frame& frame, const Dial& dial, Arc arc) {
    const double degrees = sweep * (frame.index / double(frame.count - 1) - 0.5);
    painter.translate(frame.size.width() / 2, frame.size.height() / 2);
    drawArc(painter, dial, QColor(66, 68, 72), -sweep / 2, sweep / 2);
    if (arc == Arc::fromLeft) drawArc(painter, dial, orange, -sweep / 2, degrees);
    if (arc == Arc::fromCentre)
        drawArc(painter, dial, orange, std::min(degrees, 0.0), std::max(degrees, 0.0));
    drawBody(painter, dial);
    drawPointer(painter, dial, degrees);
}

Drawing dial(const Dial& dial, Arc arc) {
    return [=](QPainter& painter, const Frame& frame) { drawDial(painter, frame, dial, arc); };
}

// The dial as it opens over its screen: on a plate of its own, its value in the gap of the ring.
void drawPopUp(QPainter& painter, const Frame& frame) {
    const QRectF plate(QPointF(), frame.size);
    painter.setPen(Qt::NoPen);
    painter.setBrush(raised);
    painter.drawEllipse(plate.adjusted(0.5, 0.5, -0.5, -0.5));
    painter.setBrush(panel);
    painter.drawEllipse(plate.adjusted(1.5, 1.5, -1.5, -1.5));
    drawDial(painter, frame, popUp, Arc::none);
}

} // namespace

Strips dials() {
    constexpr int frames = 121;
    constexpr QSize l(31, 31), s(23, 23);
    return {
        {":/img/common/brvd_knb_l_left.png", l, dial(large, Arc::fromLeft), frames},
        {":/img/common/brvd_knb_l_center.png", l, dial(large, Arc::fromCentre), frames},
        {":/img/common/brvd_knb_l_indicator_off.png", l, dial(large, Arc::none), frames},
        {":/img/common/brvd_knb_s_left.png", s, dial(small, Arc::fromLeft), frames},
        {":/img/common/brvd_knb_s_center.png", s, dial(small, Arc::fromCentre), frames},
        {":/img/common/brvd_knb_s_indicator_off.png", s, dial(small, Arc::none), frames},
        {":/img/editor/brvd_efc_knb_left.png", {13, 13}, dial(tiny, Arc::fromLeft), 21},
        {":/img/editor/brvd_efc_knb_center.png", {13, 13}, dial(tiny, Arc::fromCentre), 21},
        {":/img/common/brvd_knb_pop_up.png", {95, 95}, drawPopUp, frames},
    };
}

} // namespace Art
