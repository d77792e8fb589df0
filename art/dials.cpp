/*
 * Paints rotary knobs as strips of frames in which the frame's index is the knob's position. The
 * table in dials() pairs a file name and a size with a drawing, built from a set of proportions
 * and the place where the lit arc begins. Those drawings keep copies of their settings and draw
 * the knob around the middle of the frame, to which they move the painter.
 */
#include "art/look.h"
#include "art/pictures.h"

#include <QRadialGradient>

#include <cmath>
#include <numbers>
#include <optional>

namespace Art {
namespace {

constexpr double sweep = 300; // degrees, the same on both sides of the top

// Where the lit arc begins, as a part of the sweep: at the parameter's zero.
using Zero = std::optional<double>;
// An empty value means no lit arc, which differs from 0.0, an arc that begins at the left end.
constexpr Zero none, atLeft = 0.0, atCentre = 0.5, atTwoThirds = 2 / 3.0;

struct Dial {
    double ring; // radii
    double body;
    double pointerFrom;
    double pointerTo;
    double line; // width of ring and pointer
};

constexpr Dial large{14.1, 11.2, 3.9, 10.1, 1.6};
constexpr Dial small{10.3, 7.4, 2.7, 6.6, 1.5};
constexpr Dial ofPanel{10.5, 7.6, 2.8, 6.8, 1.5};
constexpr Dial tiny{5.4, 3.7, 0.5, 3.4, 1.4};
constexpr Dial popUp{38, 27, 10, 24, 3.4};
constexpr Dial selector{0, 12, 4.6, 10.8, 1.8};
constexpr Dial smallSelector{0, 10, 3.6, 8.9, 1.6};

void drawBody(QPainter& painter, const Dial& dial) {
    const double rim = dial.body * 1.065;
    painter.setPen(Qt::NoPen);
    painter.setBrush(well);
    painter.drawEllipse(QPointF(), rim, rim);

    // The light sits above the middle, so the lower edge is 0.55 + 1 = 1.55 radii away from it and
    // nearly gets the end colour at 1.6.
    QRadialGradient light(QPointF(0, -dial.body * 0.55), dial.body * 1.6);
    light.setColorAt(0, QColor(103, 106, 111));
    light.setColorAt(1, QColor(52, 54, 57));
    painter.setBrush(light);
    painter.drawEllipse(QPointF(), dial.body, dial.body);
}

void drawPointer(QPainter& painter, const Dial& dial, double degrees) {
    const double angle = degrees * std::numbers::pi / 180;
    // Zero degrees points up and positive angles turn clockwise, as y grows downwards: 90 gives
    // (1, 0), to the right.
    const QPointF direction(std::sin(angle), -std::cos(angle));
    painter.setPen(QPen(QColor(240, 240, 240), dial.line * 0.9, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(direction * dial.pointerFrom, direction * dial.pointerTo);
}

void drawDial(QPainter& painter, const Frame& frame, const Dial& dial, Zero zero) {
    // The count must be above 1, or this divides by zero. With 121 frames, index 0 gives -150
    // degrees, 60 the top and 120 gives 150.
    const double value = frame.index / double(frame.count - 1), degrees = sweep * (value - 0.5);
    painter.translate(frame.size.width() / 2, frame.size.height() / 2);
    drawArc(painter, dial.ring, dial.line, QColor(66, 68, 72), -sweep / 2, sweep / 2);
    // Sorting the two ends lets the arc grow to either side of its zero: with the zero at 0.5 and
    // the value at 0.25 it runs from -75 to 0 degrees.
    if (zero)
        drawArc(painter, dial.ring, dial.line, orange, sweep * (std::min(value, *zero) - 0.5),
                sweep * (std::max(value, *zero) - 0.5));
    drawBody(painter, dial);
    drawPointer(painter, dial, degrees);
}

Drawing dial(const Dial& dial, Zero zero) {
    return [=](QPainter& painter, const Frame& frame) { drawDial(painter, frame, dial, zero); };
}

// Categories: normal, and greyed while the value doesn't count.
Drawing panelDial(Zero zero) {
    return [=](QPainter& painter, const Frame& frame) {
        drawDial(painter, frame, ofPanel, frame.category == 0 ? zero : none);
        if (frame.category == 1) grey(painter);
    };
}

// A knob that points at names around it. Its frames turn once all the way round, from the bottom on.
Drawing selectorKnob(const Dial& dial) {
    return [=](QPainter& painter, const Frame& frame) {
        painter.translate(frame.size.width() / 2, frame.size.height() / 2);
        drawBody(painter, dial);
        // A full turn makes the first and last frame look alike, both pointing down; index 60 of
        // 121 points up.
        drawPointer(painter, dial, 360.0 * frame.index / (frame.count - 1) - 180);
    };
}

// The dial as it opens over its screen: on a plate of its own, its value in the gap of the ring.
void drawPopUp(QPainter& painter, const Frame& frame) {
    const QRectF plate(QPointF(), frame.size);
    painter.setPen(Qt::NoPen);
    painter.setBrush(raised);
    painter.drawEllipse(plate.adjusted(0.5, 0.5, -0.5, -0.5));
    painter.setBrush(panel);
    painter.drawEllipse(plate.adjusted(1.5, 1.5, -1.5, -1.5));
    // Comes last because it moves the painter's origin, while the plate is laid out from the
    // corner.
    drawDial(painter, frame, popUp, none);
}

} // namespace

Strips dials() {
    constexpr int frames = 121;
    // Here panel is a size and hides the colour that drawPopUp paints with.
    constexpr QSize l(31, 31), s(23, 23), panel(24, 24);
    return {
        {":/img/common/brvd_knb_l_left.png", l, dial(large, atLeft), frames},
        {":/img/common/brvd_knb_l_center.png", l, dial(large, atCentre), frames},
        {":/img/common/brvd_knb_l_indicator_off.png", l, dial(large, none), frames},
        {":/img/common/brvd_knb_s_left.png", s, dial(small, atLeft), frames},
        {":/img/common/brvd_knb_s_center.png", s, dial(small, atCentre), frames},
        {":/img/common/brvd_knb_s_indicator_off.png", s, dial(small, none), frames},
        {":/img/editor/brvd_efc_knb_left.png", {13, 13}, dial(tiny, atLeft), 21},
        {":/img/editor/brvd_efc_knb_center.png", {13, 13}, dial(tiny, atCentre), 21},
        {":/img/comn_knb_left.png", panel, panelDial(atLeft), frames, 2},
        {":/img/comn_knb_center.png", panel, panelDial(atCentre), frames, 2},
        {":/img/comn_knb_out.png", panel, panelDial(atTwoThirds), frames, 2},
        {":/img/comn_lsw.png", {27, 27}, selectorKnob(selector), frames},
        {":/img/comn_lsw_s.png", s, selectorKnob(smallSelector), frames},
        {":/img/common/brvd_knb_pop_up.png", {95, 95}, drawPopUp, frames},
    };
}

} // namespace Art
