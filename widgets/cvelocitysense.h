#pragma once

#include "widgets/linegraph.h"

// How loud a voice answers to each velocity, from a depth and an offset.
class SONORAK_WIDGETS_EXPORT CVelocitySense : public LineGraph {
    Q_OBJECT

public:
    using LineGraph::LineGraph;

    void repaintScreenPrimitive(QPainter& painter) override;

public slots:
    void depthValue(int depth);
    void offsetValue(int offset);
    // Where the thumb of the offset's fader is. The next change of a value shows it.
    void offsetDrawLinePos(int y) { m_offsetLine = y; }

private:
    int m_depth = 0;
    int m_offset = 0;
    int m_offsetLine = 0;
};
