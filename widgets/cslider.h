#pragma once

#include "widgets/handling.h"
#include "widgets/rangecontrol.h"

#include <QTimer>

// A thumb on a straight track; with Shift it moves finely. By itself it looks as the style draws it, with
// tick marks, and pages towards the mouse.
class SONORAK_WIDGETS_EXPORT CSlider : public RangeControl {
    Q_OBJECT

public:
    // Which sides of the thumb's way have tick marks. Above a lying slider is left of an upright one.
    enum TickSetting { NoMarks, Above, Below, Both, Left = Above, Right = Below };
    Q_ENUM(TickSetting)

    LOOK(QRect, entireSliderSize, setEntireSliderSize, {}) // where the slider is; the whole widget when null
    LOOK(QRect, slideRange, setSlideRange, {})             // where the thumb goes; the same
    LOOK(bool, flipValues, setFlipValues, false)           // the maximum is at the top, or at the left
    LOOK(TickSetting, tickmarks, setTickmarks, NoMarks)
    LOOK(int, tickInterval, setTickInterval,
         0) // in values; 0: one for each step, or page where they are dense

    LOOK(bool, stepsSingly, setStepsSingly, false) // with the wheel; otherwise it turns pages

    // What MAPI_sliderMode answers: what the thumb does when the mouse is pressed beside it.
    enum SliderMode {
        jump,     // it comes under the mouse
        touch,    // nothing
        ramp,     // it walks towards the mouse
        relative, // it stays, and follows the way of the mouse from there on
        paging,   // it goes towards the mouse by pages; no choice of the user
    };

    CSlider(Qt::Orientation orientation, QWidget* parent);

    QSize sizeHint() const override;
    void repaintScreenPrimitive(QPainter& painter) override;

    // Between values and positions of the thumb, in pixels from the start of its way.
    virtual int positionFromValue(int value) const;
    virtual int valueFromPosition(int position) const;

signals:
    void changePos(int position); // before valueChanged

protected:
    virtual QSize thumbSize() const;
    virtual int sliderMode() const { return paging; }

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
    void walk();
    void moveRamp();
    void endDrag();

    int m_mode = touch;
    int m_pointer = 0;       // where the mouse is along the track, or would be if nothing held it
    int m_grab = 0;          // how far from the start of the thumb
    bool m_fine = false;     // the last movement was a fine one
    double m_exactValue = 0; // of fine movements
    bool m_rampForward = false;
    QTimer m_walk;
    EndlessDrag m_endless{this};
    WheelSteps m_wheel;
};
