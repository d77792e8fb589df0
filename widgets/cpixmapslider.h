#pragma once

#include "widgets/draggedcontrol.h"

// Shows a picture for each value.
class SONORAK_WIDGETS_EXPORT CPixmapSlider : public DraggedControl {
    Q_OBJECT

public:
    LOOK(QPixmap, combinedImage, setCombinedImage, {}) // one below the other, from the minimum on
    LOOK(int, nSubImages, setnSubImages, 0)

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
        emit valueChanged(valueText(value, tableId()));
    }
};
