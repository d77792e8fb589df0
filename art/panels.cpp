/*
 * Draws the grounds of effect panels, plus a needle display as a strip of its own. A table links
 * part of a background's path with words, a tint and a drawing function. That function paints
 * filled shapes straight onto the tinted ground and lines onto a transparent layer, which is
 * thinned around texts before it is laid on top. The sum is computed with 16 bits per channel,
 * dithered down to 8 and used as a brush for the rounded plate. The words come last, so they stay
 * sharp.
 */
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

// The drawings count in these units at any resolution; emptyLayer turns them into pixels.
constexpr double pi = std::numbers::pi, width = 312, height = 166;

// What a drawing consists of. Only its lines step back where texts stand.
struct Layers {
    // Paints on the ground itself, so what is drawn here can't be taken back around texts.
    QPainter& veils;
    QPainter& lines;
};

QColor faint(QColor color, double opacity) {
    color.setAlphaF(opacity);
    return color;
}

// How loud a frequency comes out, both from 0 to 1, across the whole panel.
using Response = std::function<double(double)>;

// A line with a veil below it, which is thinner the deeper it hangs.
void drawResponse(const Layers& on, const Response& response, const QColor& color, double veil,
                  const QBrush& line) {
    constexpr double below = height + 2;
    QPolygonF curve;
    // The curve runs 2 beyond both sides, so its ends stay out of sight. A response of 1 lies at
    // the top and 0 at the bottom, because y grows downwards.
    for (double x = -2; x <= width + 2; x += 0.25) curve << QPointF(x, height * (1 - response(x / width)));
    // Starts at the highest point of the curve, wherever that is, and falls to 0.3 of the veil's
    // opacity at the lower edge.
    QLinearGradient thinning(0, curve.boundingRect().top(), 0, height);
    thinning.setColorAt(0, faint(color, veil));
    thinning.setColorAt(1, faint(color, 0.3 * veil));
    on.veils.setBrush(thinning);
    // The two added corners close the shape below the panel. No outline appears, because groundOf
    // has taken the pen from this painter.
    on.veils.drawPolygon(QPolygonF{{-2, below}} + curve + QPolygonF{{width + 2, below}});
    on.lines.setBrush(Qt::NoBrush);
    on.lines.setPen(QPen(line, 1));
    on.lines.drawPolyline(curve);
}

// A resonance that sweeps, one picture behind the other. The way leads from time to frequency.
void drawSweep(const Layers& on, const QColor& color, const Response& way) {
    for (int i = 0; i < 6; ++i) {
        // Six pictures at times 0, 0.2 and so on to 1. Later ones lie in front and are higher and
        // stronger: the peak grows from 0.4 to 0.7.
        const double time = i / 5.0, middle = way(time);
        const auto resonance = [=](double x) {
            // The difference is 0 at the middle and grows alike to both sides. One octave away it
            // is 2 - 0.5 = 1.5, so the root is that of 12.25 and the curve has fallen to 1 / 3.5
            // of its peak.
            const double octaves = 5.5 * (x - middle), bent = std::exp2(octaves) - std::exp2(-octaves);
            return (0.4 + 0.3 * time) / std::sqrt(1 + 5 * bent * bent);
        };
        drawResponse(on, resonance, color, 0.05 + 0.08 * time, faint(color, 0.12 + 0.26 * time));
    }
}

void drawHit(const Layers& on, const QColor& color) {
    drawSweep(on, color, [](double time) { return 0.08 + 0.8 * time; });
    for (int i = 0; i < 12; ++i) {
        // The bars stand on a line at 42 and die away: the first is 30 high, the last one 1.
        const double loud = std::exp(-i / 3.5), top = std::round(30 * loud);
        fillRounded(on.lines, {241.0 + 5 * i, 42 - top, 3, top}, 1, faint(color, 0.2 + 0.65 * loud));
    }
}

void drawWave(const Layers& on, const QColor& color) {
    // Leads from 0.08 over 0.48 to 0.88, slowly at both ends, so the pictures crowd there.
    drawSweep(on, color, [](double time) { return 0.48 - 0.4 * std::cos(time * pi); });
    QPolygonF wave;
    // Two periods of 30 each. The minus makes the wave rise first, as y grows downwards.
    for (double x = 0; x <= 60; x += 0.25) wave << QPointF(240 + x, 27 - 13 * std::sin(x / 30 * 2 * pi));
    on.lines.setPen(QPen(faint(color, 0.85), 1.5, Qt::SolidLine, Qt::RoundCap));
    on.lines.drawPolyline(wave);
}

// From the side, with the way it went.
void drawPedal(const Layers& on, const QColor& color) {
    drawSweep(on, color, [](double time) { return 0.08 + 0.8 * time; });
    const QPointF axle(271, 31);
    // The sweep has left its pen on this painter, which would outline the triangle.
    on.lines.setPen(Qt::NoPen);
    on.lines.setBrush(faint(color, 0.35));
    on.lines.drawPolygon(QPolygonF{axle, axle + QPointF(7, 9), axle + QPointF(-7, 9)});
    fillRounded(on.lines, {242, 40, 58, 2}, 1, faint(color, 0.85));
    // Turned around the axle, from the right end low to the right end high. Only the last
    // position, -12, is strong; that value is compared below and has to change with the list.
    for (const double degrees : {8, 3, -2, -7, -12}) {
        on.lines.save();
        on.lines.translate(axle);
        on.lines.rotate(degrees);
        fillRounded(on.lines, {-29, -4, 58, 4}, 1.5, faint(color, degrees == -12 ? 0.85 : 0.1));
        on.lines.restore();
    }
}

// The same knee for each ratio. Where they are one, only the last one has a line.
void drawKnee(const Layers& on, const QColor& color) {
    constexpr double knee = 0.44, slope = 1.35, softness = 0.0012;
    for (const double ratio : {1, 2, 4, 8, 12, 20}) {
        const auto level = [=](double x) {
            // A soft form of the larger of over and 0: far below the knee it is nearly 0, far
            // above nearly over, and at the knee itself about 0.017. Taking away 1 - 1 / ratio of
            // it leaves the slope at 1.35 below the knee and, for a ratio of 4, about 0.34 above.
            const double over = x - knee, bent = (over + std::sqrt(over * over + softness)) / 2;
            return slope * (x - bent * (1 - 1 / ratio));
        };
        // The lines fade in to the right of the knee. Otherwise six of them would add up to a
        // bright one where the curves coincide.
        QLinearGradient parting(knee * width, 0, width, 0);
        parting.setColorAt(0, faint(color, ratio == 20 ? 0.4 : 0));
        parting.setColorAt(1, faint(color, 0.4));
        drawResponse(on, level, color, 0.06, parting);
    }
}

// What remains of a sound that is mixed with itself in a turned phase; its echoes are fainter and fainter.
void drawPhases(const Layers& on, const QColor& color, double strength) {
    // Counts down, so the strongest curve is drawn last and lies on top.
    for (int echo = 6; echo >= 0; --echo) {
        const double near = strength * std::pow(0.72, echo), middle = 0.47 + 0.018 * echo;
        const auto notches = [=](double x) {
            // The angle grows from 0 towards 3 pi across the frequencies, and its cosine is 0
            // three times: for the last curve at about 0.20, 0.47 and 0.74 of the width. The
            // exponent of 0.6 narrows the notches, and taking off 0.11 lets them dip below the
            // lower edge.
            return std::pow(std::abs(std::cos(6 * std::atan(std::exp2(7 * (x - middle))))), 0.6) - 0.11;
        };
        drawResponse(on, notches, color, 0.06 * near, faint(color, 0.4 * near));
    }
}

void drawNotches(const Layers& on, const QColor& color) {
    drawPhases(on, color, 1);
}

void drawMirroredNotches(const Layers& on, const QColor& color) {
    drawPhases(on, color, 0.8);
    // From here on x counts from the right edge, for both painters, so that veils and lines still
    // match. The mirroring stays set after the return; groundOf resets it.
    for (QPainter* layer : {&on.veils, &on.lines}) {
        layer->translate(width, 0);
        layer->scale(-1, 1);
    }
    drawPhases(on, color, 0.8);
}

void drawComb(const Layers& on, const QColor& color) {
    for (int echo = 8; echo >= 0; --echo) {
        // The curves agree at x = -0.09, just outside the panel, and drift apart to the right,
        // since each echo has its teeth 2.8 percent of the basic spacing closer in number per
        // width than the next.
        const double near = std::pow(0.78, echo), teeth = 4.5 * (1 + 0.028 * echo);
        drawResponse(
            on, [=](double x) { return 0.89 * std::abs(std::cos(teeth * pi * (x + 0.09))); }, color,
            0.06 * near, faint(color, 0.4 * near));
    }
}

// Each stands behind the knobs of its band.
void drawBands(const Layers& on, const QColor&) {
    using namespace Tints;
    const QColor colors[] = {red, yellow, green, cyan, violet};
    for (int band = 0; band < 5; ++band) {
        // The middles lie at 53, 105, 157, 209 and 261, and have to follow the knobs if those
        // move.
        const double middle = (53 + 52 * band) / width;
        const auto gain = [=](double x) {
            // The lowest band stays level to the left of its middle and the highest to the right.
            // Elsewhere the gain falls off as a bell, to about 0.32 at a seventh of the width from
            // the middle.
            const bool isShelf = (band == 0 && x < middle) || (band == 4 && x > middle);
            return isShelf ? 0.86 : 0.86 * std::exp(-std::pow((x - middle) * 7, 2));
        };
        drawResponse(on, gain, colors[band], 0.13, faint(colors[band], 0.4));
    }
}

// What repeats towards the far end of a space, where it is the lightest.
void drawDepth(const Layers& on, const QColor& color, const QPointF& end, const QPainterPath& shape) {
    constexpr int steps = 9;
    for (int i = 0; i < steps; ++i) {
        const double size = std::pow(0.74, i);
        // Scaling comes first and moving second, so the shape has to be given around the origin,
        // which ends up at the far end. The veils of the nine steps overlap there and add up.
        const QPainterPath step =
            (QTransform::fromScale(size, size) * QTransform::fromTranslate(end.x(), end.y())).map(shape);
        on.veils.setBrush(faint(color, 0.04));
        on.veils.drawPath(step);
        on.lines.setPen(QPen(faint(color, 0.18 + 0.22 * i / steps), 1));
        on.lines.drawPath(step);
    }
}

void drawVaults(const Layers& on, const QColor& color) {
    // Two arcs around each other's feet meet in a point.
    constexpr double half = 180, foot = 75;
    QPainterPath vault({-half, foot});
    vault.lineTo(-half, 0);
    // The circle has its centre at the right foot and a radius of 360, the distance between the
    // feet. Turning 60 degrees clockwise from the left foot ends above the middle, about 312 up,
    // where the second arc begins.
    vault.arcTo(-half, -2 * half, 4 * half, 4 * half, 180, -60);
    vault.arcTo(-3 * half, -2 * half, 4 * half, 4 * half, 60, -60);
    vault.lineTo(half, foot);
    vault.closeSubpath();
    drawDepth(on, color, {172, 128}, vault);
}

void drawWalls(const Layers& on, const QColor& color) {
    const QPointF end(172, 92);
    on.lines.setPen(QPen(faint(color, 0.22), 1));
    // The lines stop where the last wall has its corners: 0.74 to the power of 8 is about 0.09.
    // Another number of steps or another factor in drawDepth needs another value here.
    for (const QPointF& corner : {QPointF(0, 0), {width, 0}, {0, height}, {width, height}})
        on.lines.drawLine(corner, end + 0.09 * (corner - end));
    QPainterPath wall;
    // Placed so that the first step, at full size, covers exactly the panel once it is moved to
    // the end.
    wall.addRect(QRectF(-end, QSizeF(width, height)));
    drawDepth(on, color, end, wall);
}

struct Panel {
    const char* name; // of its background
    const char* kind;
    const char* model;
    QColor color;
    void (*draw)(const Layers&, const QColor&);
    QPointF title = {8, 15};
};

constexpr QPointF onReverbs(48, 77);
// drawPanelGround takes the first entry whose name occurs in the path, so a name must not be part
// of a path that belongs to a later entry.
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

// A word on the ground itself.
struct Word {
    QPointF place; // where its baseline begins
    QString text;
    QFont font;
    QColor color;
};

std::vector<Word> wordsOf(const Panel& panel) {
    const QFont font = headingFont();
    // The second word follows the first in the same font, after the width of two spaces.
    const double gap = QFontMetricsF(font).horizontalAdvance(QString(panel.kind) + "  ");
    std::vector<Word> words = {{panel.title, panel.kind, font, amber},
                               {panel.title + QPointF(gap, 0), panel.model, font, panel.color}};
    // Below the graph of a reverb, which has 15 dots a second.
    if (panel.title == onReverbs)
        for (int second = 0; second <= 4; ++second)
            words.push_back({{49.0 + 60 * second, 58}, QString("%1s").arg(second), captionFont(), scaleGrey});
    return words;
}

QImage emptyLayer(double resolution) {
    // At a resolution of 2 this has 624 by 332 pixels, while painters go on counting 312 by 166.
    // With 16 bits per channel, faint veils can add up without visible steps.
    QImage layer(QSize(width, height) * resolution, QImage::Format_RGBA64_Premultiplied);
    layer.setDevicePixelRatio(resolution);
    layer.fill(Qt::transparent);
    return layer;
}

// Lets what is drawn so far step back softly around these places.
void fadeAround(QPainter& painter, const std::vector<QRectF>& places) {
    // Takes away the part of the picture that the brush covers. The painter must not be moved or
    // mirrored here, as the places count from the panel's corner.
    painter.setCompositionMode(QPainter::CompositionMode_DestinationOut);
    painter.setPen(Qt::NoPen);
    painter.setBrush(faint(Qt::black, 0.17));
    // Seven growing shapes each take 17 percent. Next to a text's edge, within all of them, about
    // 27 percent remains; in the outermost ring, 83 percent.
    for (int margin = 1; margin <= 7; ++margin) {
        QPainterPath around;
        // Joins places that overlap. With Qt's default rule, overlapping parts would count as
        // outside and keep their lines.
        around.setFillRule(Qt::WindingFill);
        for (const QRectF& place : places)
            around.addRoundedRect(place.adjusted(-margin, -margin, margin, margin), margin, margin);
        painter.drawPath(around);
    }
}

// In 8 bits, a tint that changes so slowly would have steps. A fine pattern hides them.
QImage dithered(const QImage& deep) {
    constexpr int pattern[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
    QImage image(deep.size(), QImage::Format_RGB32);
    image.setDevicePixelRatio(deep.devicePixelRatio());
    for (int y = 0; y < deep.height(); ++y) {
        const auto* from = reinterpret_cast<const QRgba64*>(deep.constScanLine(y));
        auto* to = reinterpret_cast<QRgb*>(image.scanLine(y));
        for (int x = 0; x < deep.width(); ++x) {
            // Adds between 8 and 248 before dividing by 257, so the share of pixels rounded up
            // follows the remainder. A value of 1000 is 3.89 steps: 14 of 16 pixels become 4 and
            // two become 3.
            const int more = 16 * pattern[y % 4][x % 4] + 8;
            const auto rounded = [=](int value) { return std::min(value + more, 65535) / 257; };
            to[x] = qRgb(rounded(from[x].red()), rounded(from[x].green()), rounded(from[x].blue()));
        }
    }
    return image;
}

QImage groundOf(const Panel& panel, const std::vector<QRectF>& texts, double resolution) {
    QImage ground = emptyLayer(resolution), drawn = emptyLayer(resolution);
    QPainter veils(&ground), lines(&drawn);
    QLinearGradient tint(0, 0, 0, height);
    tint.setColorAt(0, mixed(Art::panel, panel.color, 0.04));
    tint.setColorAt(1, mixed(Art::panel, panel.color, 0.08));
    // Covers the whole layer, so the ground is opaque and dithered can drop its alpha.
    veils.fillRect(QRectF(0, 0, width, height), tint);

    veils.setRenderHint(QPainter::Antialiasing);
    veils.setPen(Qt::NoPen);
    lines.setRenderHint(QPainter::Antialiasing);
    panel.draw({veils, lines}, panel.color);
    // A drawing may have left its own transformation, as the mirrored one does. The fading and the
    // joining of the layers below need the panel's coordinates again.
    veils.resetTransform();
    lines.resetTransform();
    fadeAround(lines, texts);
    // The layer has to be finished before the other painter reads it, just as the ground is before
    // it is dithered.
    lines.end();
    veils.drawImage(0, 0, drawn);
    veils.end();
    return dithered(ground);
}

// How loud it is, from rest to full.
void drawNeedle(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    fillRounded(painter, place, 3, well);
    constexpr double radius = 46, reach = 38; // degrees to both sides
    // The axle lies below the picture, which is 34 high. The arc's top is at 57 - 46 = 11.
    painter.translate(place.center().x(), 57);
    constexpr int marks = 12, loud = 8;
    for (int mark = 0; mark <= marks; ++mark) {
        painter.save();
        // Spreads 13 marks evenly from -38 to 38 degrees; every fourth one is longer.
        painter.rotate(reach * (2.0 * mark / marks - 1));
        painter.setPen(QPen(mark < loud ? scaleGrey : orange, 1));
        painter.drawLine(QPointF(0, -radius), QPointF(0, mark % 4 ? 3 - radius : 5 - radius));
        painter.restore();
    }
    // The colour changes at a third of the reach, about 12.7 degrees, which is where mark 8
    // stands. It has to move along with loud.
    drawArc(painter, radius, 1.5, scaleGrey, -reach, reach / 3);
    drawArc(painter, radius, 1.5, orange, reach / 3, reach);
    // Of 31 frames, the first stands at -38 degrees, number 15 upright and number 30 at 38. Needs
    // at least two frames, as it divides by count - 1.
    painter.rotate(reach * (2.0 * frame.index / (frame.count - 1) - 1));
    painter.setPen(QPen(QColor(240, 240, 240), 1.2, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(QPointF(0, -radius - 3), QPointF(0, -20));
}

} // namespace

// Takes the places by value because it adds those of its own words, so lines step back around them
// as well.
void drawPanelGround(QPainter& painter, const QString& background, std::vector<QRectF> texts) {
    const auto panel =
        std::ranges::find_if(all, [&](const Panel& each) { return background.contains(each.name); });
    // qFatal ends the program, so panel points to an entry from here on.
    if (panel == std::end(all)) qFatal("%s has no drawing", qPrintable(background));

    const std::vector<Word> words = wordsOf(*panel);
    for (const Word& word : words) {
        const QFontMetricsF metrics(word.font);
        // The words are placed by their baseline, so the rectangle begins the height of a capital
        // above it.
        texts.emplace_back(word.place - QPointF(0, metrics.capHeight()),
                           QSizeF(metrics.horizontalAdvance(word.text), metrics.capHeight()));
    }
    const QRectF plate(0, 0, width, height);
    fillRounded(painter, plate, 4, mixed(panelEdge, panel->color, 0.3));
    // The image is made at the resolution of the device and begins at the painter's origin, where
    // the plate has its corner too.
    painter.setBrush(QBrush(groundOf(*panel, texts, painter.device()->devicePixelRatio())));
    painter.drawRoundedRect(plate.adjusted(1, 1, -1, -1), 3, 3);
    for (const Word& word : words)
        drawText(painter, word.place.x(), word.place.y(), word.text, word.font, word.color);
}

Strips panels() {
    return {{":/img/comp_vum.png", {82, 34}, drawNeedle, 31}};
}

} // namespace Art
