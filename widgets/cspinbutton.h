#pragma once

#include "widgets/handling.h"
#include "widgets/rangecontrol.h"

#include <QBasicTimer>

// Two arrows that step a value: one below the other, or side by side when it lies down. A strip of three rows
// shows them idle, with the upper one pressed and with the lower one pressed.
class SONORAK_WIDGETS_EXPORT CSpinButton : public RangeControl {
    Q_OBJECT

public:
    LOOK(QPixmap, combinedImage, setCombinedImage, {})
    LOOK(int, nImageCategories, setnImageCategories, 1)
    LOOK(bool, autoRepeat, setAutoRepeat, true) // while the mouse holds an arrow, it goes on
    LOOK(bool, loop, setLoop, false)            // a step beyond one end leads to the other
    LOOK(bool, actionAccordingToMemAPI, setActionAccordingToMemAPI, true) // the user chooses what up means

    explicit CSpinButton(QWidget* parent);

    virtual void stepBy(int steps);
    void stepUp() { stepBy(1); }
    void stepDown() { stepBy(-1); }
    void pageUp() { stepBy(pageStep()); }
    void pageDown() { stepBy(-pageStep()); }

    QSize sizeHint() const override { return {16, 16}; }
    QSize minimumSizeHint() const override { return {0, 0}; }
    void repaintScreenPrimitive(QPainter& painter) override;

    using QAbstractSlider::valueChanged;

public slots:
    void setCurrentImage(int column);

signals:
    void clicked();
    void valueChanged(const QString& text); // after every notification
    void editEnd();                         // by Escape, Return or Enter

protected:
    void showValue(int value) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    void focusOutEvent(QFocusEvent* event) override;
    void timerEvent(QTimerEvent* event) override;

private:
    bool isInverted() const;
    int directionAt(QPoint position) const;
    void step(int by, bool mayLoop);
    void letGo();

    int m_currentImage = 0;
    int m_pressed = 0; // the direction of the arrow that the mouse holds
    int m_lit = 0;     // that of the last step, for a moment
    QBasicTimer m_repeat;
    QBasicTimer m_flash;
    WheelSteps m_wheel;
};
