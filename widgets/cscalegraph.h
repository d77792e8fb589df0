#pragma once

#include "widgets/cgraphedit.h"

// How a parameter changes along the keyboard: break points, each at a note and an offset. Its addresses are
// pairs of these.
class SONORAK_WIDGETS_EXPORT CScaleGraph : public CGraphEdit {
    Q_OBJECT

public:
    explicit CScaleGraph(QWidget* parent, const char* name = nullptr) : CGraphEdit(parent, name) {}

protected:
    void takeParameters() override;
    void UpdatePoints(PointList& points) override;
    void DrawLines(QPainter& painter, const PointList& points) override;
    void calcPoint(GraphPoint& point, QPoint mouse) override;
    int findPoint(int x, int y) const override;
    int getCrossCursorPixmapIndex() override;
    int scaleXPos(const GraphPoint& point, int from, int to) override;
    int scaleXVal(QPoint position, const GraphPoint& point, int from, int to) override;
};
