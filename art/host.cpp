/*
 * Paints what surrounds the editor's windows: the menu bar, the start picture, the about picture
 * and an icon, dark or lit. The start and about pictures share drawName, which lays two lines of
 * text over a sheaf of waves that soundLine computes one by one.
 */
#include "art/look.h"
#include "art/pictures.h"

#include <QPainterPath>

#include <cmath>
#include <numbers>

namespace Art {
namespace {

constexpr QColor barTop(29, 30, 32), barBottom(19, 20, 21), ground(25, 26, 28);

void drawMenuBar(QPainter& painter, const Frame& frame) {
    QLinearGradient light(0, 0, 0, frame.size.height());
    light.setColorAt(0, barTop);
    light.setColorAt(1, barBottom);
    painter.fillRect(QRectF(QPointF(), frame.size), light);
}

// A knob of the editor: what it has of a dial at a size where nothing else can be told.
void drawIcon(QPainter& painter, const Frame& frame, bool lit) {
    const double size = frame.size.width(), ring = size * 0.40, line = size * 0.11;
    painter.setPen(Qt::NoPen);
    painter.setBrush(panel);
    painter.drawRoundedRect(QRectF(QPointF(), frame.size), size * 0.2, size * 0.2);
    painter.translate(size / 2, size * 0.53);
    const QRectF circle(-ring, -ring, 2 * ring, 2 * ring);
    painter.setBrush(Qt::NoBrush);
    painter.setPen(QPen(button, line, Qt::SolidLine, Qt::FlatCap));
    // Qt counts arcs in sixteenths of a degree, anticlockwise from three o'clock. Going 300
    // degrees from -60 leaves a gap of 60 at the bottom.
    painter.drawArc(circle, -60 * 16, 300 * 16);
    if (lit) {
        painter.setPen(QPen(orange, line, Qt::SolidLine, Qt::FlatCap));
        // Runs from 40 degrees to the ring's left end at 240. It starts at the pointer's angle
        // below, 90 - 40 = 50 degrees clockwise from the top, so change both together.
        painter.drawArc(circle, 40 * 16, 200 * 16);
    }
    painter.setPen(QPen(lit ? sign : scaleGrey, line, Qt::SolidLine, Qt::RoundCap));
    const double angle = 50 * std::numbers::pi / 180;
    painter.drawLine(QPointF(), QPointF(std::sin(angle), -std::cos(angle)) * ring * 0.55);
}

// One period of a sound across the page, from a sine to something rich: harmonics join line by line.
QPainterPath soundLine(const QSizeF& size, int line, int lines) {
    const double middle = size.height() * 0.57, height = size.height() * 0.16;
    QPainterPath path;
    for (double x = 0; x <= size.width(); x += 2) {
        const double phase = 2 * std::numbers::pi * x / size.width() * 1.5 + line * 0.06;
        double level = std::sin(phase);
        // Grows from 0 in the first line, a pure sine, to 27/28 in the last of 28, where harmonics
        // 2 to 5 join almost fully.
        const double richness = double(line) / lines;
        for (int harmonic = 2; harmonic <= 5; ++harmonic)
            level += richness * std::sin(harmonic * phase + line * 0.15) / harmonic;
        const double y = middle - level * height * (0.55 + 0.9 * richness);
        x == 0 ? path.moveTo(x, y) : path.lineTo(x, y);
    }
    return path;
}

void drawName(QPainter& painter, const QSizeF& size) {
    painter.setBrush(Qt::NoBrush);
    constexpr int lines = 28;
    for (int line = 0; line < lines; ++line) {
        QColor color = orange;
        // The opacity rises from 0.05 to about 0.34. Multiplying by 0.3 first keeps line / lines
        // from being an integer division.
        color.setAlphaF(0.05 + 0.3 * line / lines);
        painter.setPen(QPen(color, 1));
        painter.drawPath(soundLine(size, line, lines));
    }
    QFont name = titleFont();
    name.setPixelSize(34);
    name.setLetterSpacing(QFont::AbsoluteSpacing, 12);
    // Letter spacing is also added after the last letter, so the centred text moves right by half
    // of it: 12 / 2 here, 6 / 2 below.
    drawText(painter, size.width() / 2 + 6, size.height() * 0.16, "SONORAK", name, sign, Qt::AlignHCenter);
    QFont editor = titleFont();
    editor.setPixelSize(10);
    editor.setLetterSpacing(QFont::AbsoluteSpacing, 6);
    drawText(painter, size.width() / 2 + 3, size.height() * 0.16 + 28, "EDITOR", editor, amber,
             Qt::AlignHCenter);
}

void drawStartPicture(QPainter& painter, const Frame& frame) {
    // Filled here and not in drawName, so the about picture gets no ground.
    painter.fillRect(QRectF(QPointF(), frame.size), ground);
    drawName(painter, frame.size);
}

} // namespace

// What the host shows around the windows of the editor.
Strips hostPictures() {
    const auto icon = [](bool lit) {
        return [=](QPainter& painter, const Frame& frame) { drawIcon(painter, frame, lit); };
    };
    return {
        {":/img/common/brvd_bak_menu_bar.png", {1014, 24}, drawMenuBar},
        {":/img/common/brvd_startup.png", {1014, 679}, drawStartPicture},
        {":/img/brvd_txt_about.png", {680, 230}, [](QPainter& p, const Frame& f) { drawName(p, f.size); }},
        {":/img/icon_host_off.png", {64, 64}, icon(false)},
        {":/img/icon_host_on.png", {64, 64}, icon(true)},
    };
}

} // namespace Art
