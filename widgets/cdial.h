#pragma once

#include "widgets/handling.h"
#include "widgets/rangecontrol.h"

#include <QLabel>

// Shows the value of a dial below it.
class CDialTip : public QLabel {
public:
    using QLabel::QLabel;
};

// A knob, drawn as one frame of a strip. How it follows the mouse is the user's choice; with Shift it turns
// finely.
class SONORAK_WIDGETS_EXPORT CDial : public RangeControl {
    Q_OBJECT

public:
    LOOK(QPixmap, combinedImage, setCombinedImage, {})
    LOOK(int, nSubImages, setnSubImages, 1)
    LOOK(int, nImageCategories, setnImageCategories, 1)
    LOOK(int, disabledImageIndex, setDisabledImageIndex, -1) // the frame that shows no value; -1 for none
    LOOK(bool, inverted, setInverted, false)
    LOOK(QPoint, centre, setCentre, {}) // of the knob; the widget's own when null
    // Where the names of the values stand. Such a dial turns from one value to the next, a press on a name
    // chooses it, and its picture turns all the way round, from below.
    LOOK(QList<QRect>, namePlaces, setNamePlaces, {})
    Q_PROPERTY(bool numberToolTip READ numberToolTip WRITE setNumberToolTip)
    Q_PROPERTY(double minimumDegree READ minimumDegree WRITE setMinimumDegree)
    Q_PROPERTY(double maximumDegree READ maximumDegree WRITE setMaximumDegree)
    Q_PROPERTY(int linearSpeed READ linearSpeed WRITE setLinearSpeed)
    Q_PROPERTY(bool highPrecision READ highPrecision WRITE setHighPrecision)
    Q_PROPERTY(double magnification READ magnification WRITE setMagnification)

    explicit CDial(QWidget* parent);
    ~CDial() override;

    // Where the pointer stands at both ends, clockwise from twelve o'clock, from -180 to 180.
    double minimumDegree() const { return m_minimumDegree; }
    void setMinimumDegree(double degree);
    double maximumDegree() const { return m_maximumDegree; }
    void setMaximumDegree(double degree);

    int linearSpeed() const { return m_linearSpeed; }
    void setLinearSpeed(int speed) { m_linearSpeed = speed; }
    bool highPrecision() const { return m_highPrecision; }
    void setHighPrecision(bool high) { m_highPrecision = high; }
    // How much of a turn counts while the dial turns finely.
    double magnification() const { return m_magnification; }
    void setMagnification(double magnification) { m_magnification = magnification; }

    bool numberToolTip() const { return m_tip; }
    void setNumberToolTip(bool on);

    void repaintScreenPrimitive(QPainter& painter) override;

    // Whether a drag holds the pointer out of sight.
    bool isPointerHidden() const { return m_endless.isActive(); }

public slots:
    void setCurrentImage(int category);
    virtual void updateDial() { updateFace(); }

signals:
    void memoryAPIValueChange(int value);
    void textualValueChange(const QString& text);

protected:
    // What MAPI_knobMode answers.
    enum KnobMode {
        jump,     // the knob turns to the mouse
        relative, // it turns as far as the mouse goes around it
        linear,   // it turns with a drag to the right or up
    };

    virtual void mousePress(const QPoint& at);
    virtual void mouseMove(const QPoint& to);
    virtual void mouseRelease();

    void showValue(int value) override;
    bool isGrey() const override { return RangeControl::isGrey() && disabledImageIndex() < 0; }
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    void enterEvent(QEnterEvent* event) override;
    void leaveEvent(QEvent* event) override;
    void hideEvent(QHideEvent* event) override;

    void highPrecisionUpdate(bool fine);
    int knobMode() const { return binding.memAPI ? binding.memAPI->MAPI_knobMode() : jump; }
    bool isDragging() const { return m_dragging; }

private:
    int currentIndex() const;
    QPointF middle() const;
    QRect pictureRect() const;
    double span() const;
    double degreeFromPosition(const QPoint& position) const;
    double degreeFromValue(int value) const;
    int valueFromDegree(double degree) const;
    bool hasValueNear(double degree) const;
    void setTipText(const QString& text);

    double m_minimumDegree = -150;
    double m_maximumDegree = 150;
    int m_linearSpeed = 1;
    bool m_highPrecision = true;
    double m_magnification = 0.25;
    int m_currentImage = 0;
    QPointer<CDialTip> m_tip;

    int m_mode = jump;
    bool m_dragging = false;
    bool m_fine = false;
    double m_mouseDegree = 0; // grows beyond a turn, so that the knob never springs from one end to the other
    double m_knobDegree = 0;  // the same for the knob
    DraggedValue m_dragged;
    EndlessDrag m_endless{this};
    WheelSteps m_wheel;
};
