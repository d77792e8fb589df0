/*
 * Draws an envelope with a wave inside that fades in and out with it. The slots for the wave keep
 * their numbers, some of them converted, and have the face redrawn. UpdatePoints places the
 * handles, DrawLines joins them, and drawWave fits the corners that wave collects from cycle
 * between them. The number of handles follows from the hold: checkHandleValue rebuilds the points
 * when it reaches or leaves its maximum.
 */
#include "widgets/ccommonlfo.h"

#include <algorithm>
#include <cmath>

namespace {

enum Handle { delay, fadeIn, hold, fadeOut };

constexpr int start = 2;  // from the left edge
constexpr int swing = 20; // of a wave, above and below the middle
constexpr QColor waveColor(204, 102, 0);

// How long a cycle lasts with each note that the tempo may set it to.
int lengthOf(int tempoNote) {
    // Notes 0 to 4 give 10 down to 2, notes 5 to 24 give 1 to 20.
    return tempoNote < 5 ? 10 - 2 * tempoNote : tempoNote - 4;
}

} // namespace

void CCommonLFO::setHandleCount(HANDLEMODE count) {
    m_handleCount = count;
    InitGraph();
}

void CCommonLFO::InitGraph() {
    ClearPoints();
    for (int entry = 0; entry < m_handleCount; ++entry) AddPoint(entry, -1);
    getValues();
}

bool CCommonLFO::holdsForEver() const {
    // Needs at least three points, as it reads the hold without asking.
    return !points()[hold].x.isFixed() && points()[hold].x.value == points()[hold].x.maximum;
}

// There is no fade out after a hold that never ends.
void CCommonLFO::checkHandleValue() {
    if (NumPoints() <= hold) return;
    const HANDLEMODE count = holdsForEver() ? k3Handle : k4Handle;
    // The points are counted too, because resetToDefault adds one without changing m_handleCount.
    if (count != m_handleCount || count != NumPoints()) setHandleCount(count);
}

void CCommonLFO::resetToDefault(bool alternative) {
    // The default of the hold may bring back the fade out, which then has its default too.
    if (!alternative && NumPoints() == k3Handle) AddPoint(fadeOut, -1);
    CGraphEdit::resetToDefault(alternative);
}

void CCommonLFO::changeWave(int wave) {
    static constexpr int ofElement[] = {13, 14, 6};
    // Goes by the number of handles at the time of the call, so that has to be set first. With two
    // handles, wave 2 becomes 6, and a number outside the table keeps the wave as it is.
    if (m_handleCount != k2Handle)
        m_wave = wave;
    else if (wave >= 0 && wave < std::ssize(ofElement))
        m_wave = ofElement[wave];
    updateFace();
}

void CCommonLFO::changePhase(int phase) {
    static constexpr int starts[] = {0, 63, 84, 127, 169, 191};
    m_phase = phase > 0 && phase < std::ssize(starts) ? starts[phase] : 0;
    updateFace();
}

void CCommonLFO::changePlaymode(int mode) {
    m_runsOnce = mode == 1;
    updateFace();
}

void CCommonLFO::changeInterval(int speed) {
    // A speed that comes while the tempo rules isn't kept for later.
    if (m_followsTempo) return;
    m_speed = speed;
    updateFace();
}

void CCommonLFO::changeTempoSpeed(int note) {
    if (note < 5 || note > 24) return;
    m_tempoNote = note;
    changeSpeed(true);
}

void CCommonLFO::changeSpeed(bool byTempo) {
    if (!byTempo) return;
    // Note 5 gives a speed of 32, note 8 gives 8 and note 24 gives 1.
    m_speed = std::max(32 / lengthOf(m_tempoNote), 1);
    updateFace();
}

void CCommonLFO::userValues(const QList<int>& values) {
    for (qsizetype i = 0; i < std::min(values.size(), m_userLevels.size()); ++i)
        m_userLevels[i] = (values[i] - (values[i] < 63)) * 4 - 252;
    updateFace();
}

void CCommonLFO::userSlope(int slope) {
    m_userSlope = slope;
    updateFace();
}

void CCommonLFO::userStep(int choice) {
    m_userSteps = LfoWave::stepCount(choice);
    updateFace();
}

void CCommonLFO::UpdatePoints(PointList& points) {
    const int middle = graphHeight() / 2;
    int x = start;
    for (int i = 0; i < std::ssize(points); ++i) {
        // Each time starts where the one before it ends, and may take a quarter of the width. At a
        // width of 206 that is 50 pixels, so four full times end at 202.
        x += scaleXPos(points[i], 0, (width() - 6) / 4);
        points[i].x.pixel = x;
        points[i].y.pixel = i == fadeIn || i == hold ? middle - swing : middle;
    }
}

void CCommonLFO::DrawLines(QPainter& painter, const PointList& points) {
    if (points.empty()) return;
    const int middle = graphHeight() / 2;
    QPolygon above{{start, middle}};
    for (const GraphPoint& point : points) above << QPoint(point.x.pixel, point.y.pixel);
    // Without a fade out the envelope stays open up to the right edge.
    if (m_handleCount != k4Handle) above << QPoint(width(), middle - swing);
    // The mirrored half leaves out the first corner, as the line along the middle up to the delay
    // is there already.
    QPolygon below = above.mid(1);
    for (QPoint& corner : below) corner.setY(2 * middle - corner.y());
    painter.drawPolyline(above);
    painter.drawPolyline(below);
    drawWave(painter, points);
}

QPolygonF CCommonLFO::cycle(int number) const {
    if (m_wave == LfoWave::sampleAndHold1 || m_wave == LfoWave::sampleAndHold2) {
        // Here the phase chooses another level instead of moving the corners, since each cycle is
        // flat.
        const double level = LfoWave::sampleAndHold(m_wave, number + m_phase);
        return {{0, level}, {LfoWave::length, level}};
    }
    const QPolygonF wave = m_wave == LfoWave::user ? LfoWave::ofUser(m_userLevels, m_userSteps, m_userSlope)
                                                   : LfoWave::fixed(m_wave);
    return wave.translated(-m_phase, 0);
}

// All cycles up to an end, from the phase on that the wave starts at. One that runs once then stays where it
// is.
QPolygonF CCommonLFO::wave(double end) const {
    constexpr double length = LfoWave::length;
    QPolygonF all;
    // Without corners the loop below would never end.
    if (cycle(0).isEmpty()) return all;
    for (int number = 0; all.isEmpty() || all.last().x() < end; ++number)
        all << cycle(number).translated(number * length, 0);

    // A wave that runs once is cut at exactly one length, mostly between two corners. If they lie
    // 10 before and 30 after it, the level is a quarter of the way from the first to the second.
    const auto after = std::ranges::find_if(all, [](QPointF corner) { return corner.x() >= length; });
    if (!m_runsOnce || after == all.end()) return all;
    const QPointF before = after[-1];
    const double level = std::lerp(before.y(), after->y(), (length - before.x()) / (after->x() - before.x()));
    all.erase(after, all.end());
    return all << QPointF(length, level) << QPointF(std::max(end, length), level);
}

void CCommonLFO::drawWave(QPainter& painter, const PointList& points) const {
    // Units of the wave for each pixel: speeds 1 and 2 give 1, speed 32 gives 16. Speed 0 gives 0
    // and draws nothing, which also keeps the divisions below from a zero.
    const int perPixel = (m_speed + 1) / 2;
    if (perPixel <= 0) return;
    const bool fadesOut = points.size() == k4Handle;
    const auto at = [&](int handle) { return double(points[handle].x.pixel); };
    const double end = fadesOut ? at(fadeOut) : width();
    // From 0 to 1. Times of no length divide nothing by zero, as no x lies within them. The hold
    // is read only with four points, so two are enough.
    const auto strength = [&](double x) {
        if (x < at(delay)) return 0.0;
        if (x < at(fadeIn)) return (x - at(delay)) / (at(fadeIn) - at(delay));
        if (!fadesOut || x <= at(hold)) return 1.0;
        return x < end ? (end - x) / (end - at(hold)) : 0.0;
    };

    // In pieces of a pixel, as fading bends the lines.
    const QPolygonF corners = wave((width() - start) * perPixel);
    QPolygonF line;
    for (qsizetype i = 1; i < corners.size(); ++i) {
        const QLineF part(corners[i - 1], corners[i]);
        // With 2 units for each pixel, a part 100 units long gets 50 pieces. An upright part has
        // no width and still gets one, which draws both its ends.
        const int pieces = std::max(static_cast<int>(part.dx() / perPixel), 1);
        for (int piece = 0; piece <= pieces; ++piece) {
            const QPointF point = part.pointAt(double(piece) / pieces);
            const double x = start + point.x() / perPixel;
            line << QPointF(x, graphHeight() / 2 - point.y() * swing / LfoWave::highest * strength(x));
        }
    }
    // The wave runs from the left edge on, also during the delay; the clip hides what lies before
    // the fade in or after the end.
    painter.setClipRect(QRectF(at(delay), 0, end - at(delay), graphHeight()));
    painter.setPen(QPen(waveColor, 2));
    painter.drawPolyline(line);
}

void CCommonLFO::createValueText(const GraphPoint& point, QString& text) {
    CGraphEdit::createValueText(point, text);
    // Compares addresses, so the point has to be the graph's own and not a copy.
    const bool isHold = GetCurrentDragPoint() == hold && &point == &points()[hold];
    if (isHold && holdsForEver() && GetCoordString().isEmpty()) text = "HOLD";
}

// Above or below the waves.
void CCommonLFO::placeValueText(const GraphPoint& point, QRect& text) const {
    constexpr int distance = 5;
    // In the right half the text ends at the handle, in the left half it starts there, so that it
    // grows towards the middle.
    if (point.x.pixel > width() / 2)
        text.moveRight(point.x.pixel);
    else
        text.moveLeft(point.x.pixel);
    if (point.y.pixel < graphHeight() / 2)
        text.moveTop(distance);
    else
        text.moveBottom(graphHeight() - distance);
}
