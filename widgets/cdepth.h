#pragma once

#include "widgets/linegraph.h"

// How far a parameter turns another one up or down.
class SONORAK_WIDGETS_EXPORT CDepth : public LineGraph {
    Q_OBJECT

public:
    enum GRAPHTYPE {
        bothWays, // the line turns around the middle
        // From any other type on it rises or falls from the left edge.
    };

    using LineGraph::LineGraph;

    int getGraphType() const { return m_type; }
    void repaintScreenPrimitive(QPainter& painter) override;

public slots:
    void setGraphType(int type);
    void setDepthParam(int depth); // 64 is level

private:
    int m_type = bothWays;
    int m_depth = 0;
};
