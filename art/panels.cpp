#include "art/panels.h"

#include "art/look.h"
#include "art/pictures.h"

#include <QFontMetricsF>
#include <QPainterPath>

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>

namespace Art {
namespace {

constexpr double pi = std::numbers::pi, width = 312, height = 166;

// How loud a frequency comes out, both from 0 to 1, across the whole panel.
using Response = std::function<double(double)>;

QColor faint(QColor color, double opacity) {
    color.setAlphaF(opacity);
    return color;
}

void drawResponse(QPainter& painter, const Response& response, const QColor& color, double fill,
                  double line) {
    constexpr double below = height + 2;
    QPolygonF curve;
    for (double x = -2; x <= width + 2; x += 0.5) curve << QPointF(x, height * (1 - response(x / width)));
    painter.setPen(Qt::NoPen);
    painter.setBrush(faint(color, fill));
    painter.drawPolygon(QPolygonF{{-2, below}} + curve + QPolygonF{{width + 2, below}});
    painter.setPen(QPen(faint(color, line), 1));
    painter.setBrush(Qt::NoBrush);
    painter.drawPolyline(curve);
}

// A resonance that sweeps, one picture behind the other.
void drawSweep(QPainter& painter, const QColor& color, const std::function<double(double)>& way) {
    for (int i = 0; i < 6; ++i) {
        const double time = i / 5.0, middle = way(time);
        drawResponse(
            painter,
            [=](double x) {
                const double octaves = 5 * (x - middle), bent = std::exp2(octaves) - std::exp2(-octaves);
                return (0.55 + 0.25 * time) / std::sqrt(1 + 6 * bent * bent);
            },
            color, 0.04 + 0.06 * time, 0.08 + 0.2 * time);
    }
}

void drawHit(QPainter& painter, const QColor& color) {
    drawSweep(painter, color, [](double time) { return 0.1 + 0.8 * time; });
    for (int i = 0; i < 12; ++i) {
        const double loud = std::exp(-i / 3.5);
        fillRounded(painter, {240.0 + 5 * i, 62 - std::round(36 * loud), 3, std::round(36 * loud)}, 1,
                    faint(color, 0.25 + 0.6 * loud));
    }
}

void drawWave(QPainter& painter, const QColor& color) {
    drawSweep(painter, color, [](double time) { return 0.5 - 0.4 * std::cos(time * pi); });
    QPolygonF wave;
    for (double x = 0; x <= 60; x += 0.5) wave << QPointF(240 + x, 43 - 15 * std::sin(x / 30 * 2 * pi));
    painter.setPen(QPen(faint(color, 0.85), 1.5, Qt::SolidLine, Qt::RoundCap));
    painter.setBrush(Qt::NoBrush);
    painter.drawPolyline(wave);
}

void drawPedal(QPainter& painter, const QColor& color) {
    drawSweep(painter, color, [](double time) { return 0.1 + 0.8 * time; });
    painter.setPen(QPen(faint(color, 0.85), 1.5, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.setBrush(faint(color, 0.12));
    painter.drawPolygon(QPolygonF{{240, 60}, {300, 60}, {296, 54}, {244, 54}});
    painter.drawPolygon(QPolygonF{{244, 51}, {298, 33}, {300, 38}, {246, 55}});
}

void drawKnee(QPainter& painter, const QColor& color) {
    constexpr double knee = 0.45;
    for (const double ratio : {1, 2, 4, 8, 12, 20}) {
        drawResponse(
            painter,
            [=](double x) { return std::min(x, knee) * 1.3 + std::max(0.0, x - knee) * 1.3 / ratio; }, color,
            0.04, 0.2);
    }
}

// What remains of a sound beside itself with a turned phase.
double phaser(double x, double shift) {
    return 0.85 * std::pow(std::abs(std::cos(6 * std::atan(std::exp2(7 * (x - 0.5 - shift))))), 0.6);
}

void drawNotches(QPainter& painter, const QColor& color) {
    for (int echo = 5; echo >= 0; --echo)
        drawResponse(
            painter, [=](double x) { return phaser(x, 0.02 * echo); }, color, 0.03, echo ? 0.1 : 0.35);
}

void drawMirroredNotches(QPainter& painter, const QColor& color) {
    drawNotches(painter, color);
    painter.translate(width, 0);
    painter.scale(-1, 1);
    drawNotches(painter, color);
}

void drawComb(QPainter& painter, const QColor& color) {
    for (int echo = 6; echo >= 0; --echo)
        drawResponse(
            painter, [=](double x) { return 0.8 * std::abs(std::cos(5 * pi * x * (1 + 0.03 * echo))); },
            color, 0.025, echo ? 0.1 : 0.35);
}

void drawBands(QPainter& painter, const QColor&) {
    using namespace Tints;
    const QColor colors[] = {red, yellow, green, cyan, violet};
    for (int band = 0; band < 5; ++band) {
        const double middle = 0.5 + (band - 2) * 0.167;
        drawResponse(
            painter,
            [=](double x) {
                const bool isShelf = (band == 0 && x < middle) || (band == 4 && x > middle);
                return isShelf ? 0.6 : 0.6 * std::exp(-std::pow((x - middle) * 9, 2));
            },
            colors[band], 0.1, 0.25);
    }
}

// Below the graph of a reverb, which shows 15 dots a second.
void drawSeconds(QPainter& painter) {
    for (int second = 0; second <= 4; ++second)
        drawText(painter, 52 + 60 * second, 58, QString("%1s").arg(second), captionFont(), scaleGrey,
                 Qt::AlignHCenter);
}

void drawVaults(QPainter& painter, const QColor& color) {
    painter.setPen(QPen(faint(color, 0.2), 1));
    painter.setBrush(faint(color, 0.03));
    for (int i = 0; i < 9; ++i) {
        const double half = 190 * std::pow(0.78, i), foot = height + 2, spring = 150 - 0.45 * half;
        QPainterPath vault({156 - half, foot});
        vault.lineTo(156 - half, spring);
        vault.quadTo(156 - half * 0.9, spring - half * 0.65, 156, spring - half);
        vault.quadTo(156 + half * 0.9, spring - half * 0.65, 156 + half, spring);
        vault.lineTo(156 + half, foot);
        painter.drawPath(vault);
    }
    drawSeconds(painter);
}

void drawWalls(QPainter& painter, const QColor& color) {
    painter.setPen(QPen(faint(color, 0.2), 1));
    painter.setBrush(faint(color, 0.03));
    for (int i = 0; i < 8; ++i) {
        const double size = std::pow(0.75, i);
        painter.drawRect(QRectF(156 - 156 * size, 83 - 83 * size, 312 * size, 166 * size));
    }
    drawSeconds(painter);
}

struct Panel {
    const char* name; // of its background
    const char* kind;
    const char* model;
    QColor color;
    void (*draw)(QPainter&, const QColor&);
    QPoint title = {8, 15};
};

constexpr QPoint onReverbs(48, 77);
constexpr Panel all[] = {
    {"owah_bak_tch", "WAH", "TOUCH", Tints::green, drawHit},
    {"owah_bak_ato", "WAH", "AUTO", Tints::green, drawWave},
    {"owah_bak_pdl", "WAH", "PEDAL", Tints::green, drawPedal},
    {"comp_bak", "COMPRESSOR", "376", Tints::red, drawKnee},
    {"phas_bak_mo", "PHASER", "MONO", Tints::violet, drawNotches},
    {"phas_bak_st", "PHASER", "STEREO", Tints::violet, drawMirroredNotches},
    {"flng_bak", "FLANGER", "", Tints::cyan, drawComb},
    {"dneq_bak", "EQ", "501", Tints::yellow, drawBands},
    {"orev_bak_hal", "HALL", "REVERB", Tints::blue, drawVaults, onReverbs},
    {"orev_bak_rom", "ROOM", "REVERB", Tints::blue, drawWalls, onReverbs},
};

void drawTitle(QPainter& painter, const Panel& panel) {
    QFont font("Brevandi font 10");
    font.setPixelSize(10);
    const double gap = QFontMetricsF(font).horizontalAdvance(QString(panel.kind) + "  ");
    drawText(painter, panel.title.x(), panel.title.y(), panel.kind, font, amber);
    drawText(painter, panel.title.x() + gap, panel.title.y(), panel.model, font, panel.color);
}

// How loud it is, from rest to full.
void drawNeedle(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    fillRounded(painter, place, 3, well);
    constexpr double radius = 44, reach = 40; // degrees to both sides
    const QPointF pivot(place.center().x(), 54);
    const QRectF circle(pivot - QPointF(radius, radius), QSizeF(2 * radius, 2 * radius));
    painter.setBrush(Qt::NoBrush);
    const auto drawArc = [&](double from, double to, const QColor& color) {
        painter.setPen(QPen(color, 1.5, Qt::SolidLine, Qt::FlatCap));
        painter.drawArc(circle, std::lround((90 - from) * 16), std::lround((from - to) * 16));
    };
    drawArc(-reach, reach / 3, scaleGrey);
    drawArc(reach / 3, reach, orange);
    painter.translate(pivot);
    painter.rotate(reach * (2.0 * frame.index / (frame.count - 1) - 1));
    painter.setPen(QPen(QColor(240, 240, 240), 1.2, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(QPointF(0, -radius - 3), QPointF(0, -22));
}

} // namespace

void drawPanelGround(QPainter& painter, const QString& background) {
    const auto panel =
        std::ranges::find_if(all, [&](const Panel& each) { return background.contains(each.name); });
    if (panel == std::end(all)) qFatal("%s has no drawing", qPrintable(background));

    const QRectF plate(0, 0, width, height);
    fillRounded(painter, plate, 4, mixed(panelEdge, panel->color, 0.3));
    QLinearGradient ground(plate.topLeft(), plate.bottomLeft());
    ground.setColorAt(0, mixed(Art::panel, panel->color, 0.05));
    ground.setColorAt(1, mixed(Art::panel, panel->color, 0.09));
    painter.setBrush(ground);
    painter.drawRoundedRect(plate.adjusted(1, 1, -1, -1), 3, 3);

    painter.save();
    QPainterPath inside;
    inside.addRoundedRect(plate.adjusted(1, 1, -1, -1), 3, 3);
    painter.setClipPath(inside, Qt::IntersectClip);
    panel->draw(painter, panel->color);
    painter.restore();
    drawTitle(painter, *panel);
}

Strips panels() {
    return {{":/img/comp_vum.png", {82, 34}, drawNeedle, 31}};
}

} // namespace Art
