/*
 * Turns the flat parameter list of an envelope into points of a graph and draws the line through
 * them. readyGraph() picks, from the type and the number of parameters, the time and level entries
 * that each point reads, with -1 for an axis without one. UpdatePoints() then gives the points
 * their pixels and DrawLines() joins them. The type must be settled before readyGraph() runs,
 * since it decides what the entries mean.
 */
#include "widgets/cenvelopeedit.h"

#include <QPainterPath>

namespace {

constexpr int start = 2, bottom = 4; // how far from the edges
constexpr int lastBeforeSustain = 3; // the point after which the level stays while a key is held
constexpr int sustain = 45;

QPoint position(const CGraphEdit::GraphPoint& point) {
    return {point.x.pixel, point.y.pixel};
}

} // namespace

void CEnvelopeEdit::setEnvelopeType(EnvType type) {
    m_type = type;
    // halfDamper() looks at m_type, so the new type has to be stored first. Without parameters the
    // type asked for stands.
    if (const CSimpleNotifier* damper = halfDamper())
        m_type = damper->getValue() ? amplitudeHalfDamper : amplitude;
    readyGraph();
}

CSimpleNotifier* CEnvelopeEdit::halfDamper() const {
    return isVoiceAmplitude() && !parameters().isEmpty() ? parameters().last() : nullptr;
}

void CEnvelopeEdit::setAmplituedKind(int halfDamper) {
    // Rebuilds only when the switch crosses between zero and nonzero. The old type is passed on,
    // as setEnvelopeType() reads the switch itself.
    if (isVoiceAmplitude() && (m_type == amplitudeHalfDamper) != (halfDamper != 0)) setEnvelopeType(m_type);
}

void CEnvelopeEdit::takeParameters() {
    if (const CSimpleNotifier* damper = halfDamper())
        connect(damper, &CSimpleNotifier::valueChanged, this, &CEnvelopeEdit::setAmplituedKind);
    readyGraph();
}

void CEnvelopeEdit::readyGraph() {
    ClearPoints();
    // The bool counts as one and keeps the switch at the end of the list out of the points.
    const int count = static_cast<int>(parameters().size()) - isVoiceAmplitude();
    const auto addPairs = [&](int first, int end) {
        for (int entry = first; entry + 1 < end; entry += 2) AddPoint(entry, entry + 1);
    };
    if (hasLevelEnds()) {
        addPairs(0, count);
    } else if (isVoiceAmplitude()) {
        // Ten parameters give a count of 9: the first level 0, the pairs 1-2, 3-4 and 5-6, the
        // release time 7 and, for the half damper, the time 8.
        AddPoint(-1, 0);
        addPairs(1, count - 2);
        AddPoint(count - 2, -1);
        if (m_type == amplitudeHalfDamper) AddPoint(count - 1, -1);
    } else if (count > 5) {
        AddPoint(1, -1);
        AddPoint(3, 4);
        AddPoint(5, -1);
    }
    getValues();
}

// The half damper's point takes its time from the end of the sustained level on, as the release does.
void CEnvelopeEdit::UpdatePoints(PointList& points) {
    const int longest = hasLevelEnds() ? 50 : 62;
    int x = start;
    for (int i = 0; i < std::ssize(points); ++i) {
        GraphPoint& point = points[i];
        point.x.pixel = x + scaleXPos(point, 0, longest);
        point.y.pixel =
            scalePos(point.y.value, point.y.minimum, point.y.maximum, graphHeight() - bottom, start);
        // Times add up as far as point 3. Points 4 and 5 are then both measured from 45 pixels to
        // its right.
        if (i <= lastBeforeSustain) x = point.x.pixel;
        if (i == lastBeforeSustain) x += sustain;
    }
    if (m_type == drumAmplitude && !points.empty()) points.front().y.pixel = start;
}

void CEnvelopeEdit::DrawLines(QPainter& painter, const PointList& points) {
    if (points.empty()) return;
    // A last time at its maximum means that the sound does not end: the last point is left out and
    // the line runs level to the right edge.
    const bool endless = m_type == drumAmplitude && points.back().x.value == points.back().x.maximum;
    const int end = NumPoints() - endless;
    QPoint sustainEnd;
    QPolygon line;
    if (m_type == drumAmplitude) line << QPoint(start, graphHeight() - bottom);
    if (hasLevelEnds()) line << QPoint(start, points.front().y.pixel);
    for (int i = 0; i < end; ++i) {
        // Goes back to the end of the sustained level, so that point 5 gets a branch of its own
        // beside the release.
        if (i > lastBeforeSustain + 1) line << sustainEnd;
        line << position(points[i]);
        if (i == lastBeforeSustain) line << (sustainEnd = position(points[i]) + QPoint(sustain, 0));
    }
    if (hasLevelEnds() || endless) line << QPoint(width(), line.last().y());

    if (m_type == amplitudeHalfDamper && NumPoints() > 5) {
        QColor shade = isEditable() ? painter.pen().color() : QColor(128, 128, 128);
        if (isEditable()) shade.setAlpha(alpha());
        QPainterPath area;
        area.addPolygon(QPolygon{sustainEnd, position(points[4]), position(points[5])});
        painter.fillPath(area, shade);
    }
    painter.drawPolyline(line);
}

void CEnvelopeEdit::createValueText(const GraphPoint& point, QString& text) {
    CGraphEdit::createValueText(point, text);
    text = text.toUpper();
}
