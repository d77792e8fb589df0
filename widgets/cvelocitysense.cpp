/*
 * Draws the response to velocity as a line, over a marker at the height of the offset's thumb.
 */
#include "widgets/cvelocitysense.h"

#include "utilities/lines.h"

namespace {

constexpr QColor offsetColor(255, 128, 0);
constexpr int neutral = 64, highest = 127;

} // namespace

void CVelocitySense::depthValue(int depth) {
    m_depth = depth;
    updateFace();
}

void CVelocitySense::offsetValue(int offset) {
    m_offset = offset;
    updateFace();
}

void CVelocitySense::repaintScreenPrimitive(QPainter& painter) {
    NS_Utilities::fillLine(painter, QRect(0, m_offsetLine, width(), 1), offsetColor);
    // 0 gives -1 and 64 gives 0; 127 would give 63/64, so it is set to a full 1.
    const double softest = m_offset == highest ? 1 : double(m_offset - neutral) / neutral;
    drawLine(painter, softest, softest + double(m_depth) / neutral);
}
