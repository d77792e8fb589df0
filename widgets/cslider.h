#pragma once

#include "widgets/handling.h"
#include "widgets/rangecontrol.h"

#include <QTimer>

// A thumb on a straight track. How it follows the mouse is the user's choice; with Shift it moves finely. A
// deriving class says how large the thumb is, and draws it.
class SONORAK_WIDGETS_EXPORT CSlider : public RangeControl {
    Q_OBJECT
    LOOK(QRect, entireSliderSize, setEntireSliderSize, {}) // where the slider is; the whole widget when null
    LOOK(QRect, slideRange, setSlideRange, {})             // where the thumb goes; the same
    LOOK(bool, flipValues, setFlipValues, false)           // the maximum is at the top, or at the left

public:
    // What MAPI_sliderMode answers: what the thumb does when the mouse is pressed beside it.
    enum SliderMode {
        jump,     // it comes under the mouse
        touch,    // nothing
        ramp,     // it walks towards the mouse
        relative, // it stays, and follows the way of the mouse from there on
    };

    CSlider(Qt::Orientation orientation, QWidget* parent);

    // Between values and positions of the thumb, in pixels from the start of its way.
    virtual int positionFromValue(int value) const;
    virtual int valueFromPosition(int position) const;

signals:
    void changePos(int position); // before valueChanged

protected:
    virtual QSize thumbSize() const = 0;

    // The thumb in the widget.
    QRect sliderRect() const;
    QRect getWidgetRect() const { return entireSliderSize().isEmpty() ? rect() : entireSliderSize(); }
    // How many pixels the thumb can go.
    int available() const;
    bool isFlipped() const;

    // The widget under the mouse, when that is another one.
    void setMouseWidget(QWidget* widget) { m_endless = EndlessDrag(widget); }

    void sliderChange(SliderChange change) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent*) override {}
    void wheelEvent(QWheelEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    QRect track() const { return slideRange().isEmpty() ? rect() : slideRange(); }
    int along(QPoint point) const { return orientation() == Qt::Horizontal ? point.x() : point.y(); }
    int along(QSize size) const { return along(QPoint(size.width(), size.height())); }
    double fineStep() const;
    void dragTo(int pointer, bool fine);
    void moveRamp();
    void endDrag();

    int m_mode = touch;
    int m_pointer = 0;       // where the mouse is along the track, or would be if nothing held it
    int m_grab = 0;          // how far from the start of the thumb
    bool m_fine = false;     // the last movement was a fine one
    double m_exactValue = 0; // of fine movements
    bool m_rampForward = false;
    QTimer m_ramp;
    EndlessDrag m_endless{this};
    WheelSteps m_wheel;
};
