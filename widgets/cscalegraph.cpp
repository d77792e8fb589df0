#include "widgets/cscalegraph.h"

#include "widgets/handling.h"

#include <algorithm>

namespace {

constexpr int start = 2, rest = 4; // from the left or top, and from the right or bottom edge
constexpr int reach = 2;

} // namespace

void CScaleGraph::takeParameters() {
    ClearPoints();
    for (int entry = 0; entry + 1 < parameters().size(); entry += 2) AddPoint(entry, entry + 1);
    getValues();
}

// All points stand on one keyboard, from the lowest note of the first to the highest of the last.
int CScaleGraph::scaleXPos(const GraphPoint& point, int from, int to) {
    return scalePos(point.x.value, points().front().x.minimum, points().back().x.maximum, from, to);
}

int CScaleGraph::scaleXVal(QPoint position, const GraphPoint&, int from, int to) {
    return scaleVal(position.x(), points().front().x.minimum, points().back().x.maximum, from, to);
}

void CScaleGraph::UpdatePoints(PointList& points) {
    for (GraphPoint& point : points) {
        point.x.pixel = start + scaleXPos(point, 0, width() - start - rest);
        point.y.pixel =
            scalePos(point.y.value, point.y.minimum, point.y.maximum, graphHeight() - rest, start);
    }
}

void CScaleGraph::DrawLines(QPainter& painter, const PointList& points) {
    if (points.empty()) return;
    QPolygon line{{-1, points.front().y.pixel}};
    for (const GraphPoint& point : points) line << QPoint(point.x.pixel, point.y.pixel);
    line << QPoint(width(), points.back().y.pixel);
    painter.drawPolyline(line);
}

// A break point comes to the mouse at once; its offset follows the way of the mouse.
void CScaleGraph::calcPoint(GraphPoint& point, QPoint mouse) {
    const int note = scaleXVal(mouse, point, 0, width() - start - rest);
    point.x.value = std::max(std::min(note, point.x.maximum), point.x.minimum);
    movePointOffset(point, mouse, false);
}

int CScaleGraph::findPoint(int x, int y) const {
    for (int i = NumPoints() - 1; i >= 0; --i) {
        const GraphPoint& point = points()[i];
        if (std::abs(point.x.pixel - x) <= reach && std::abs(point.y.pixel - y) <= reach) return i;
    }
    return -1;
}

// A neighbour on the next key is in the way.
int CScaleGraph::getCrossCursorPixmapIndex() {
    if (!IsDragging()) return 0;
    const int index = GetCurrentDragPoint();
    const auto& [x, y, direction] = points()[index];
    const auto isAt = [&](int neighbour, int note) {
        return neighbour >= 0 && neighbour < NumPoints() && points()[neighbour].x.value == note;
    };
    return toImageNo(y.value<y.maximum, x.value> x.minimum && !isAt(index - 1, x.value - 1),
                     x.value < x.maximum && !isAt(index + 1, x.value + 1), y.value > y.minimum);
}
