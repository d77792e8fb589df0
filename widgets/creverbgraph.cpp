/*
 * Draws the envelope of a reverb as columns of dots over a fainter grid. setRoom() replaces all
 * settings with the preset of the room, so setParameter() has to come after it, or its value is
 * lost. The envelope isn't stored but computed from the room and the settings at each repaint.
 */
#include "widgets/creverbgraph.h"

#include <algorithm>

namespace {

constexpr QPoint firstDot(27, 35); // the lowest one at the left
constexpr int dotSize = 3, pitch = 4, levelCount = 9;
constexpr QColor dotColor(255, 153, 0), gridColor(255, 255, 255, 30);

// Levels count upwards: column 10 at level 8 has its middle at x = 27 + 40 + 1.5 = 68.5 and y = 35
// - 32 + 1.5 = 4.5, whatever the size.
void drawDot(QPainter& painter, int column, int level, double size = dotSize) {
    const QPointF middle = firstDot + QPointF(column * pitch, -level * pitch) + QPointF(1.5, 1.5);
    painter.drawEllipse(middle, size / 2, size / 2);
}

} // namespace

CReverbGraph::CReverbGraph(QWidget* parent) : Buffered(parent) {}

void CReverbGraph::setRoom(Room room) {
    m_room = room;
    m_settings = presetOf(room);
    updateFace();
}

void CReverbGraph::setParameter(int slot, int value) {
    switch (slot) {
    case 0:
        m_settings.time = value;
        break;
    case 2:
        m_settings.initialDelay = value;
        break;
    case 5:
        m_settings.roomSize = value;
        break;
    case 8:
        m_settings.decay = value;
        break;
    default:
        return;
    }
    updateFace();
}

void CReverbGraph::repaintScreenPrimitive(QPainter& painter) {
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    const auto envelope = reverbEnvelope(m_room, m_settings);
    painter.setBrush(gridColor);
    for (int column = 0; column < int(envelope.size()); ++column)
        for (int level = 0; level < levelCount; ++level) drawDot(painter, column, level, 2);

    // Between two columns that are further apart, the earlier one leads to the later.
    painter.setBrush(dotColor);
    // Rounds to the nearest level: 0.7 becomes 5.6 + 0.5, cut to 6, and 1 is the top level, 8.
    const auto levelOf = [&](int column) { return static_cast<int>(envelope[column] * 8 + 0.5); };
    for (int column = 0; column < int(envelope.size()); ++column) {
        const int level = levelOf(column);
        drawDot(painter, column, level);
        if (column + 1 == int(envelope.size())) break;
        // From level 6 down to 2, this column also gets 3, 4 and 5, and the next one draws 2
        // itself.
        const auto [lower, upper] = std::minmax({level, levelOf(column + 1)});
        for (int between = lower + 1; between < upper; ++between) drawDot(painter, column, between);
    }
}
