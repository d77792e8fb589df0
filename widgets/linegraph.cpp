/*
 * Draws a straight line over the width of the graph, with extra corners where it crosses height 0
 * or 1.
 */
#include "widgets/linegraph.h"

#include <algorithm>

void LineGraph::drawLine(QPainter& painter, double left, double right) const {
    QList<double> corners{0, 1};
    for (const double edge : {0.0, 1.0}) {
        // From -0.5 to 1.5 the crossings are at 0.25 and 0.75. A level line has none, and would
        // divide by zero.
        const double corner = left == right ? 0 : (edge - left) / (right - left);
        if (corner > 0 && corner < 1) corners << corner;
    }
    std::ranges::sort(corners);

    QPolygonF line;
    for (const double x : corners) {
        const double level = std::clamp(left + x * (right - left), 0.0, 1.0);
        line << QPointF(x * width(), 0.5 + (1 - level) * (height() - 1));
    }
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(lineColor());
    painter.drawPolyline(line);
}
