/*
 * Draws buttons, spin arrows and lamps and lists them as strips, each with its path, size, drawing
 * and numbers of frames and categories. A drawing that needs a word or a line comes from a
 * function that returns a lambda holding it; the others are plain functions that fit Drawing as
 * they stand. The state is read from the frame alone: on buttons index 1 means an orange plate
 * with a sign in signOnOrange, so drawPlate and signColor must keep to the same test.
 */
#include "art/look.h"
#include "art/pictures.h"

#include <QPolygonF>

#include <cctype>
#include <cmath>
#include <numbers>

namespace Art {
namespace {

// A line from 0 to 1 across a button and from -1 to 1 up it.
using Line = QPolygonF;

// Frames higher than 9 keep a border of well one pixel wide: at 28x11 the plate is 26x9, while at
// 21x9 it takes up the whole frame.
void drawPlate(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    const double edge = place.height() > 9 ? 1 : 0; // a low one has only room for its word
    fillRounded(painter, place, 3, well);
    fillRounded(painter, place.adjusted(edge, edge, -edge, -edge), 2, frame.index == 1 ? orange : buttonOff);
}

QColor signColor(const Frame& frame) {
    return frame.index == 1 ? signOnOrange : QColor(170, 170, 170);
}

// Buttons that show what they choose. Frames: off or idle, on or pressed.
Drawing buttonWith(const Line& line) {
    // The capture copies the line, because the braced lists in switches() are gone by the time the
    // drawing runs.
    return [=](QPainter& painter, const Frame& frame) {
        drawPlate(painter, frame);
        // Leaves 10x8 for the sign in a 19x19 frame and 19x5 in a 28x11 one, where a margin of 5.5
        // would leave no height at all.
        const double margin = frame.size.height() > 12 ? 5.5 : 3;
        const QRectF sign = QRectF(QPointF(), frame.size).adjusted(4.5, margin, -4.5, -margin);
        // Corners in the middle of pixels, so that upright and level lines are sharp.
        const auto nearestMiddle = [](double position) { return std::ceil(position - 0.5) + 0.5; };
        Line drawn;
        for (const QPointF& point : line) {
            // A Line counts upwards but the painter downwards, hence the minus. In a 19x19 frame
            // the point (0.25, 1) comes to (7, 5.5); 7 is the edge between two pixels, and the
            // rounding takes it on to 7.5.
            drawn << QPointF(nearestMiddle(sign.left() + point.x() * sign.width()),
                             nearestMiddle(sign.center().y() - point.y() * sign.height() / 2));
        }
        painter.setPen(QPen(signColor(frame), 1, Qt::SolidLine, Qt::FlatCap, Qt::MiterJoin));
        painter.setBrush(Qt::NoBrush);
        painter.drawPolyline(drawn);
    };
}

// Only the pointers are kept, so the words must outlive the drawing, as string literals do.
Drawing buttonWith(const char* off, const char* on) {
    return [=](QPainter& painter, const Frame& frame) {
        drawPlate(painter, frame);
        const double baseline = (frame.size.height() + captionHeight) / 2;
        drawText(painter, frame.size.width() / 2, baseline, frame.index == 1 ? on : off, buttonFont(),
                 signColor(frame), Qt::AlignHCenter);
    };
}

// Stands where a button will appear.
Drawing greyed(const Drawing& button) {
    // Grey comes last, to work on the finished button. The strips that use this have a single
    // frame, so the button is drawn in its off state.
    return [=](QPainter& painter, const Frame& frame) {
        button(painter, frame);
        grey(painter);
    };
}

// Dark and lit, as the instrument has chosen it. A name takes the place of the number.
Drawing quickSetup(const char* number) {
    // Index colours the plate and category the lamp, independently, so a strip needs two of each.
    return [=](QPainter& painter, const Frame& frame) {
        const QRectF place(QPointF(), frame.size);
        fillRounded(painter, place, 2, frame.index == 1 ? orange : buttonOff);
        painter.setPen(Qt::NoPen);
        painter.setBrush(frame.category == 1 ? orange : well);
        painter.drawEllipse(QPointF(4, place.center().y()), 1.7, 1.7);
        // The first character decides: "plain" gets no text, which leaves the room free for a
        // name. A number stands 3 to the right of the centre, away from the lamp, which reaches
        // from 2.3 to 5.7.
        if (std::isdigit(number[0]))
            drawText(painter, place.center().x() + 3, (place.height() + captionHeight) / 2, number,
                     buttonFont(), signColor(frame), Qt::AlignHCenter);
    };
}

// The plug of a MIDI cable.
void drawMidi(QPainter& painter, const Frame& frame) {
    drawPlate(painter, frame);
    const QPointF middle(frame.size.width() / 2, frame.size.height() / 2);
    painter.setPen(QPen(signColor(frame), 1));
    painter.setBrush(Qt::NoBrush);
    painter.drawEllipse(middle, 5, 5);
    painter.setPen(Qt::NoPen);
    painter.setBrush(signColor(frame));
    // Five pins on the upper half of a circle of radius 3; the sine is negated because y grows
    // downwards. In the 17x16 frame the pin at 90 degrees lies at (8.5, 5.5) and the one at 0
    // degrees at (11.5, 8.5): the extra half pixel puts them on the middles of pixels.
    for (const double degrees : {0, 45, 90, 135, 180}) {
        const double angle = degrees * std::numbers::pi / 180;
        painter.drawEllipse(middle + 3 * QPointF(std::cos(angle), -std::sin(angle)) + QPointF(0, 0.5), 0.7,
                            0.7);
    }
}

// One period that rises at the left edge, stays up for the share high of the width, from 0 to 1,
// and is down for the rest. With 1/4 it falls at 0.25.
Line square(double high) {
    return {{0, -1}, {0, 1}, {high, 1}, {high, -1}, {1, -1}};
}

// A staircase of equally wide levels. Each gives two points of the same height, and the next
// begins where the last ended, so the polyline joins them with an upright edge.
Line steps(std::initializer_list<double> levels) {
    Line line;
    for (const double level : levels) {
        // Half the points so far is the number of levels done, so left must be worked out before
        // new points are added. With five levels the third finds 4 points and runs from 0.4 to
        // 0.6.
        const double width = 1.0 / levels.size(), left = line.size() / 2 * width;
        line << QPointF(left, level) << QPointF(left + width, level);
    }
    return line;
}

// Frames: idle, up pressed, down pressed. Categories: beside the closed list, within the open one.
void drawSpin(QPainter& painter, const Frame& frame) {
    const QRectF plate(3, 2, 11, 13);
    const bool open = frame.category == 1;
    fillRounded(painter, plate, 2, open ? raised : button);
    if (frame.index != 0) {
        painter.save();
        // The whole plate is painted again but clipped to one half, which keeps its outer corners
        // round and the edge at 8.5 straight. The clip has to be undone before the arrows, as both
        // are drawn in every frame.
        painter.setClipRect(frame.index == 1 ? QRectF(3, 2, 11, 6.5) : QRectF(3, 8.5, 11, 6.5),
                            Qt::IntersectClip);
        fillRounded(painter, plate, 2, orange);
        painter.restore();
    }
    drawArrow(painter, {8.5, 7}, 6, 3, frame.index == 1 ? signOnOrange : sign);
    drawArrow(painter, {8.5, 10}, 6, -3, frame.index == 2 ? signOnOrange : sign);
}

// A small light for rows of switches, for choices and levels, with as much of a button around it as the frame
// leaves room.
void drawLamp(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    // A frame 9 wide is just filled by the circle of radius 4.5; one of 15x15 has room for a plate
    // of 13x13.
    if (place.width() > 9) fillRounded(painter, place.adjusted(1, 1, -1, -1), 2, buttonOff);
    const QPointF middle = place.center();
    painter.setPen(Qt::NoPen);
    painter.setBrush(well);
    painter.drawEllipse(middle, 4.5, 4.5);
    // The share of orange goes from 0 in the first frame to 1 in the last: with 8 frames, index 3
    // gives 3/7. A strip of lamps needs at least two frames, or this would divide zero by zero.
    painter.setBrush(mixed(button, orange, frame.index / (frame.count - 1.0)));
    painter.drawEllipse(middle, 3.2, 3.2);
}

} // namespace

Strips switches() {
    const Line triangle{{0, 0}, {0.25, 1}, {0.75, -1}, {1, 0}};
    const Line sawUp{{0, -1}, {1, 1}, {1, -1}};
    constexpr QSize wave(19, 19), shape(32, 17), equaliser(28, 11), word(41, 17);
    Strips all = {
        {":/img/common/brvd_nsw_1_l.png", {28, 11}, buttonWith("OFF", "ON"), 2},
        {":/img/common/brvd_nsw_1_s.png", {21, 9}, buttonWith("OFF", "ON"), 2},
        {":/img/common/brvd_nsw_1_l_vco.png", {28, 11}, buttonWith("OFF", "VCO"), 2},
        {":/img/mixer/brvd_nsw_mute.png", {15, 15}, buttonWith("M", "M"), 2},
        {":/img/mixer/brvd_nsw_solo.png", {15, 15}, buttonWith("S", "S"), 2},
        {":/img/mixer/brvd_nsw_mute_all.png", {13, 9}, buttonWith("M", "M"), 2},
        {":/img/lower/brvd_nsw_midi.png", {17, 16}, drawMidi, 2},
        {":/img/common/brvd_nsw_incdec.png", {17, 17}, drawSpin, 3, 2},
        {":/img/common/brvd_nsw_2_s.png", {9, 9}, drawLamp, 2},
        {":/img/editor/brvd_nsw_efc_element.png", {9, 9}, drawLamp, 2},
        {":/img/owah_led.png", {9, 9}, drawLamp, 8},
        {":/img/common/brvd_nsw_3.png", {15, 15}, drawLamp, 2},
        {":/img/editor/brvd_nsw_lfo_wav_1.png", wave, buttonWith(triangle), 2},
        {":/img/editor/brvd_nsw_lfo_wav_2.png", wave, buttonWith({{0, -1}, {0.5, 1}, {1, -1}}), 2},
        {":/img/editor/brvd_nsw_lfo_wav_3.png", wave, buttonWith(sawUp), 2},
        {":/img/editor/brvd_nsw_lfo_wav_4.png", wave, buttonWith({{0, -1}, {0, 1}, {1, -1}}), 2},
        {":/img/editor/brvd_nsw_lfo_wav_5.png", wave, buttonWith(square(1 / 4.0)), 2},
        {":/img/editor/brvd_nsw_lfo_wav_6.png", wave, buttonWith(square(1 / 3.0)), 2},
        {":/img/editor/brvd_nsw_lfo_wav_7.png", wave, buttonWith(square(1 / 2.0)), 2},
        {":/img/editor/brvd_nsw_lfo_wav_8.png", wave, buttonWith(square(2 / 3.0)), 2},
        {":/img/editor/brvd_nsw_lfo_wav_9.png", wave, buttonWith(square(3 / 4.0)), 2},
        {":/img/editor/brvd_nsw_lfo_wav_10.png", wave,
         buttonWith({{0, -1}, {0.25, 1}, {0.6, 1}, {0.85, -1}, {1, -1}}), 2},
        {":/img/editor/brvd_nsw_lfo_wav_11.png", wave, buttonWith(steps({0.2, -0.6, 1, -1, 0.4})), 2},
        {":/img/editor/brvd_nsw_lfo_wav_12.png", wave, buttonWith(steps({-1, 0.6, -0.2, 1, -0.6})), 2},
        {":/img/editor/brvd_nsw_lfo_wav_13.png", wave, buttonWith({{0, 0}, {0.5, -1}, {0.5, 1}, {1, 0}}), 2},
        {":/img/editor/brvd_nsw_lfo_wav_14.png", wave, buttonWith({{0, 0}, {0.25, -1}, {0.75, 1}, {1, 0}}),
         2},
        {":/img/editor/brvd_nsw_lfo_wav_user.png", {41, 19}, buttonWith("USER", "USER"), 2},
        {":/img/editor/brvd_psw_lfo_tmp_1.png", shape, buttonWith({{0, 0}, {1, 0}}), 2},
        {":/img/editor/brvd_psw_lfo_tmp_2.png", shape, buttonWith({{0, -1}, {1, -1}}), 2},
        {":/img/editor/brvd_psw_lfo_tmp_3.png", shape, buttonWith({{0, 1}, {1, 1}}), 2},
        {":/img/editor/brvd_psw_lfo_tmp_4.png", shape, buttonWith(steps({-1, -0.6, -0.2, 0.2, 0.6, 1})), 2},
        {":/img/editor/brvd_psw_lfo_tmp_5.png", shape, buttonWith(steps({1, 0.6, 0.2, -0.2, -0.6, -1})), 2},
        {":/img/editor/brvd_psw_lfo_tmp_6.png", shape, buttonWith(steps({-1, 1, -1, 1, -1, 1})), 2},
        {":/img/editor/brvd_psw_lfo_tmp_7.png", shape, buttonWith(steps({1, -1, 1, -1, 1, -1})), 2},
        {":/img/editor/brvd_psw_lfo_tmp_8.png", shape, buttonWith(steps({0.2, -0.6, 1, -1, 0.6, -0.2})), 2},
        {":/img/editor/brvd_psw_init.png", shape, buttonWith("INIT", "INIT"), 2},
        {":/img/editor/brvd_nsw_mst_fx_eq_shape_1.png", equaliser,
         buttonWith({{0, -1}, {0.3, -1}, {0.5, 1}, {0.7, -1}, {1, -1}}), 2},
        {":/img/editor/brvd_nsw_mst_fx_eq_shape2.png", equaliser,
         buttonWith({{0, 1}, {0.35, 1}, {0.65, -1}, {1, -1}}), 2},
        {":/img/editor/brvd_nsw_mst_fx_eq_shape_3.png", equaliser,
         buttonWith({{0, -1}, {0.35, -1}, {0.65, 1}, {1, 1}}), 2},
        {":/img/brvd_nsw_set_off_on.png", word, buttonWith("OFF", "ON"), 2},
        {":/img/brvd_nsw_set_alloff_allon.png", word, buttonWith("ALL OFF", "ALL ON"), 2},
    };
    // These paths carry the place in the list, not the word: "TONE" is 1 and "A/D IN" is 5. A
    // change of order would give the words to other pictures.
    int number = 0;
    for (const char* each : {"TONE", "EG", "EQ", "EFFECT", "A/D IN"})
        all.push_back({QString(":/img/lower/brvd_nsw_assign_sel_%1.png").arg(++number),
                       {48, 11},
                       buttonWith(each, each),
                       2});
    for (const char* each : {"1", "2", "3", "plain"})
        all.push_back(
            {QString(":/img/lower/brvd_nsw_quickset_%1.png").arg(each), {48, 11}, quickSetup(each), 2, 2});
    // The word is also the end of the path, in lower case, so "START" belongs to
    // brvd_nsw_set_start.png and a new caption means a new path.
    for (const char* each : {"START", "STOP", "OK", "CANCEL", "ALL", "CLEAR", "FILE", "IMPORT", "STORE"})
        all.push_back({QString(":/img/brvd_nsw_set_%1.png").arg(QString(each).toLower()), word,
                       buttonWith(each, each), 2});
    for (const char* each : {"IMPORT", "STORE"})
        all.push_back({QString(":/img/brvd_nsw_set_%1_dis.png").arg(QString(each).toLower()), word,
                       greyed(buttonWith(each, each))});
    for (const char* each : {"OK", "CANCEL", "REFRESH"})
        all.push_back({QString(":/img/library/brvd_nsw_lib_%1.png").arg(QString(each).toLower()), word,
                       buttonWith(each, each), 2});
    return all;
}

} // namespace Art
