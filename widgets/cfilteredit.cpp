#include "widgets/cfilteredit.h"

namespace {

enum Entry { resonance, cutoff, distance }; // of the named addresses
constexpr double shownDbs = 120;
constexpr int axisStart = -2, axisLength = 260; // in steps of the cutoff

} // namespace

void CFilterEdit::setType(int type) {
    m_type = type;
    ClearPoints();
    if (type >= FilterResponse::Lpf24D && type < FilterResponse::Thru)
        AddPoint(cutoff, type == FilterResponse::Lpf6 ? -1 : resonance);
    if (type >= FilterResponse::DualLPF && type < FilterResponse::Thru) AddPoint(distance, -1);
    getValues();
}

void CFilterEdit::UpdatePoints(PointList& points) {
    for (GraphPoint& point : points) {
        point.x.pixel = scalePos(point.x.value, 0, 255, 2, width() - 4);
        point.y.pixel = scalePos(point.y.value, 0, 127, graphHeight() / 2, 2);
    }
    if (points.size() > 1) points[1].y.pixel = graphHeight() - 4;
}

void CFilterEdit::DrawLines(QPainter& painter, const PointList&) {
    const auto value = [this](int entry) {
        const CSimpleNotifier* notifier = parameters().value(entry);
        return notifier ? notifier->getValue() : 0;
    };
    const FilterResponse response(m_type, value(cutoff), value(resonance), value(distance));
    QPolygonF line;
    for (int x = 0; x <= width(); ++x) {
        const double gain = response.gainAt(axisStart + double(x) * axisLength / (width() + 1));
        line << QPointF(x, graphHeight() / 2 - gain * (graphHeight() - 1) / shownDbs);
    }
    painter.setClipRect(0, 0, graphWidth(), graphHeight());
    painter.drawPolyline(line);
}
