#pragma once

#include "widgets/buffered.h"

// A small picture of what a parameter does. It is not bound itself: the controls of its parameters tell it
// their values.
class SONORAK_WIDGETS_EXPORT LineGraph : public Buffered<QWidget> {
    Q_OBJECT

public:
    LOOK(QColor, lineColor, setLineColor, Qt::black)

    using Buffered::Buffered;

protected:
    // A line from the left to the right edge, between heights from 0 to 1. Where it would leave the graph, it
    // goes on along the edge.
    void drawLine(QPainter& painter, double left, double right) const;
};
