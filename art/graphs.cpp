#include "art/look.h"
#include "art/pictures.h"

#include <cmath>

namespace Art {
namespace {

using namespace Tints;

// Two frames for each band: normal, highlighted.
Strip handles(const QString& name, std::vector<QColor> bands) {
    const int frames = 2 * int(bands.size());
    const auto draw = [bands = std::move(bands)](QPainter& painter, const Frame& frame) {
        const QPointF middle(frame.size.width() / 2, frame.size.height() / 2);
        const bool highlighted = frame.index % 2 == 1;
        painter.setPen(Qt::NoPen);
        painter.setBrush(highlighted ? QColor(Qt::white) : well);
        painter.drawEllipse(middle, 3.5, 3.5);
        painter.setBrush(bands[frame.index / 2]);
        painter.drawEllipse(middle, highlighted ? 2.4 : 3, highlighted ? 2.4 : 3);
    };
    return {name, {7, 7}, draw, frames};
}

enum Way { up = 8, left = 4, right = 2, down = 1 };

void drawCursorArrow(QPainter& painter, Way way, bool open) {
    painter.save();
    painter.rotate(way == up ? 0 : way == right ? 90 : way == down ? 180 : 270);
    painter.setPen(QPen(QColor(0, 0, 0, open ? 255 : 90), 1, Qt::SolidLine, Qt::SquareCap, Qt::RoundJoin));
    painter.setBrush(QColor(255, 255, 255, open ? 255 : 90));
    painter.drawPolygon(
        QPolygonF{{0, -8.5}, {3.5, -5}, {1, -5}, {1, -2.5}, {-1, -2.5}, {-1, -5}, {-3.5, -5}});
    painter.restore();
}

// Shows where a drag can still go: an arrow for each way, faint where the value has reached its end.
void drawCursor(QPainter& painter, const Frame& frame, int shown, int open) {
    painter.translate(frame.size.width() / 2, frame.size.height() / 2);
    for (const Way way : {up, left, right, down}) {
        if (shown & way) drawCursorArrow(painter, way, open & way);
    }
}

// Frames: both ways open, at the maximum, at the minimum.
Drawing cursorAlong(Way toMinimum, Way toMaximum, int shown) {
    return [=](QPainter& painter, const Frame& frame) {
        const int open[] = {toMinimum | toMaximum, toMinimum, toMaximum};
        drawCursor(painter, frame, shown, open[frame.index]);
    };
}

// The number of the frame says which ways are open.
void drawCrossCursor(QPainter& painter, const Frame& frame) {
    drawCursor(painter, frame, up | left | right | down, frame.index);
}

// How strongly a value follows the velocity, from late to early; the third frame is a straight line.
void drawCurve(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    fillRounded(painter, place, 2, graphWell);
    const QRectF graph = place.adjusted(2.5, 2.5, -2.5, -2.5);
    const int bend = frame.index - frame.count / 2;
    const double power = std::exp2(std::abs(bend));
    QPolygonF curve;
    for (double x = 0; x <= 1; x += 1 / 32.0) {
        const double y = bend > 0 ? 1 - std::pow(1 - x, power) : std::pow(x, power);
        curve << QPointF(graph.left() + x * graph.width(), graph.bottom() - y * graph.height());
    }
    painter.setPen(QPen(orange, 1.2));
    painter.drawPolyline(curve);
}

// How long a delay lasts, as a note: with flags, a dot, as one of three, or several times.
struct Note {
    int flags; // below 0 the head is hollow, and the whole note has no stem
    const char* sign = "";
};
constexpr Note notes[] = {{2},       {1, "3"},  {2, "."},  {1},       {0, "3"},  {1, "."},
                          {0},       {-1, "3"}, {0, "."},  {-1},      {-2, "3"}, {-1, "."},
                          {0, "x4"}, {0, "x5"}, {0, "x6"}, {0, "x7"}, {0, "x8"}};

void drawNote(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    fillRounded(painter, place, 2, graphWell);
    const auto& [flags, sign] = notes[frame.index];
    const double x = *sign ? 8.5 : 13.5;
    painter.setPen(QPen(orange, 1));
    painter.setBrush(flags < 0 ? Qt::NoBrush : QBrush(orange));
    painter.drawEllipse(QPointF(x, 12), 2.5, 1.8);
    if (flags > -2) painter.drawLine(QPointF(x + 2.5, 12), QPointF(x + 2.5, 3));
    for (int flag = 0; flag < flags; ++flag)
        painter.drawLine(QPointF(x + 2.5, 3 + 3 * flag), QPointF(x + 5.5, 6 + 3 * flag));
    drawText(painter, x + 7, 14, sign, captionFont(), orange);
}

} // namespace

Strips graphs() {
    constexpr QSize cursor(19, 19);
    constexpr int all = up | left | right | down;
    return {
        handles(":/img/editor/brvd_mkr_eq_2.png", {red, violet}),
        handles(":/img/editor/brvd_mkr_eq_3.png", {red, green, violet}),
        handles(":/img/editor/brvd_mkr_eq_5.png", {red, yellow, green, cyan, violet}),
        {":/img/editor/brvd_cur_l_r.png", cursor, cursorAlong(left, right, left | right), 3},
        {":/img/editor/brvd_cur_up_dow.png", cursor, cursorAlong(down, up, up | down), 3},
        {":/img/editor/brvd_cur_crs_x.png", cursor, cursorAlong(left, right, all), 3},
        {":/img/editor/brvd_cur_crs_y.png", cursor, cursorAlong(down, up, all), 3},
        {":/img/editor/brvd_cur_crs_scale.png", cursor, drawCrossCursor, 16},
        {":/img/editor/brvd_txt_curve.png", {28, 17}, drawCurve, 5},
        {":/img/editor/brvd_txt_tempo_osc.png", {28, 17}, drawNote, int(std::size(notes))},
    };
}

} // namespace Art
