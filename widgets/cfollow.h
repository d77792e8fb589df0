#pragma once

#include "widgets/linegraph.h"

// How a sound follows the keys: a slope through a centre key. It takes both from the thumbs of their faders,
// as pixels.
class SONORAK_WIDGETS_EXPORT CFollow : public LineGraph {
    Q_OBJECT

public:
    LOOK(int, centerPosition, setCenterPosition, 0)
    LOOK(bool, isDrawCenterline, setIsDrawCenterline, true)

    using LineGraph::LineGraph;

    void repaintScreenPrimitive(QPainter& painter) override;

public slots:
    void centerNotePos(int x) { setCenterPosition(x); }
    // Brings the graph to the front, as others may lie in the same place.
    void sensitivityParam(int y);

private:
    int m_sensitivity = 0;
};
