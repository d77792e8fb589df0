#pragma once

#include "widgets/handling.h"
#include "widgets/rangecontrol.h"

// A control whose value the mouse drags up and down without end.
class SONORAK_WIDGETS_EXPORT DraggedControl : public RangeControl {
    Q_OBJECT
    Q_PROPERTY(double magnification READ magnification WRITE setMagnification)

public:
    using RangeControl::RangeControl;

    // How much of the hand's way counts with Shift.
    double magnification() const { return m_magnification; }
    void setMagnification(double magnification) { m_magnification = magnification; }

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    double m_magnification = 1;
    DraggedValue m_dragged;
    EndlessDrag m_endless{this};
    WheelSteps m_wheel;
};
