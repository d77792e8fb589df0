#pragma once

#include "widgets/handling.h"
#include "widgets/rangecontrol.h"

// A control whose value the mouse drags up and down without end.
class SONORAK_WIDGETS_EXPORT DraggedControl : public RangeControl {
    Q_OBJECT

public:
    using RangeControl::RangeControl;

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    DraggedValue m_dragged;
    EndlessDrag m_endless{this};
    WheelSteps m_wheel;
};
