#pragma once

#include "widgets/draggedcontrol.h"

// Shows a picture for each value.
class SONORAK_WIDGETS_EXPORT CPixmapSlider : public DraggedControl {
    Q_OBJECT

public:
    LOOK(QPixmap, combinedImage, setCombinedImage, {}) // one below the other, from the minimum on
    LOOK(int, nSubImages, setnSubImages, 0)

    // Where the cap of a switch slides, which the pictures show. It goes to the value under the pointer.
    LOOK(QRect, slide, setSlide, {})
    // The names of its values stand there, and choose them.
    LOOK(QList<QRect>, namePlaces, setNamePlaces, {})
    LOOK(int, toggleGap, setToggleGap, 0) // between two positions; a click there chooses the other one

    using DraggedControl::DraggedControl;

    QSize sizeHint() const override { return {16, 16}; }
    QSize minimumSizeHint() const override { return {0, 0}; }
    void repaintScreenPrimitive(QPainter& painter) override;

    using QAbstractSlider::valueChanged;

signals:
    void valueChanged(const QString& text); // after every notification

protected:
    void showValue(int value) override {
        DraggedControl::showValue(value);
        emit valueChanged(textOf(value));
    }
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    bool isInGap(QPoint position) const;
    int valueAt(QPoint position) const;

    bool m_isHeld = false; // the cap
};
