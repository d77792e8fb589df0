#pragma once

#include "widgets/forms/layout.h"

#include <QColor>
#include <QFont>
#include <QPainter>
#include <QRectF>
#include <QString>

// The colours, surfaces and texts that every picture is made of.
namespace Art {

inline constexpr QColor orange(255, 153, 0);  // values, and what is on
inline constexpr QColor amber(255, 187, 51);  // titles of sections
inline constexpr QColor where(255, 102, 102); // one is, what is chosen there, and messages
inline constexpr QColor captionGrey(190, 190, 190);
inline constexpr QColor greyedCaption(112, 113, 117); // of what doesn't count now
inline constexpr QColor scaleGrey(125, 128, 133);
inline constexpr QColor panel(25, 26, 28);
inline constexpr QColor panelEdge(53, 54, 58);
inline constexpr QColor well(15, 16, 17); // what holds a value
inline constexpr QColor button(70, 72, 76);
inline constexpr QColor buttonOff(58, 60, 64);
inline constexpr QColor raised(90, 92, 97);  // edges and handles of what lies above the page
inline constexpr QColor sign(225, 225, 225); // arrows on buttons
inline constexpr QColor signOnOrange(25, 18, 0), signOnWhere = signOnOrange;

// Those of the bands of an equaliser, and of the panels of effects.
namespace Tints {
inline constexpr QColor red(255, 92, 92), yellow(240, 214, 80), green(120, 220, 90), cyan(80, 210, 222),
    violet(205, 110, 255), blue(100, 146, 255);
}

// The first colour, with a part of the second one from 0 to 1.
QColor mixed(const QColor& first, const QColor& second, double part);

using Forms::captionFont;
using Forms::captionHeight;
using Forms::graphWell;

QFont buttonFont();
QFont titleFont();
QFont headingFont(); // of plates and panels

// One line on whole pixels, so that its edges are sharp. The alignment says what stands at x.
void drawText(QPainter& painter, double x, double baseline, const QString& text, const QFont& font,
              const QColor& color, Qt::AlignmentFlag alignment = Qt::AlignLeft);

// A part of a circle around the origin. Degrees count clockwise from twelve o'clock.
void drawArc(QPainter& painter, double radius, double width, const QColor& color, double from, double to);

// Greys what a frame shows so far.
void grey(QPainter& painter);

void fillRounded(QPainter& painter, const QRectF& place, double radius, const QColor& color);

// A triangle that points up, or down when its height is negative, from the middle of its base.
void drawArrow(QPainter& painter, const QPointF& base, double width, double height, const QColor& color);

} // namespace Art
