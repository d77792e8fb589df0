/*
 * Draws the depth as a line: at 96 it rises by about 0.5, from 0 to 1 around the middle.
 */
#include "widgets/cdepth.h"

void CDepth::setGraphType(int type) {
    m_type = type;
    updateFace();
}

void CDepth::setDepthParam(int depth) {
    if (depth < 0 || depth > 127) return;
    m_depth = depth;
    updateFace();
}

void CDepth::repaintScreenPrimitive(QPainter& painter) {
    const double rise = (m_depth - 64) * 2 / 127.0;
    drawLine(painter, m_type == bothWays ? 0.5 - rise : 0.5, 0.5 + rise);
}
