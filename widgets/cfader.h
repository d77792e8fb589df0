#pragma once

#include "widgets/cslider.h"

// A slider on one parameter that follows the mouse as the user has chosen. It is drawn from pictures: a thumb
// on a background, or one frame of a strip for each position.
class SONORAK_WIDGETS_EXPORT CFader : public CSlider {
    Q_OBJECT

public:
    LOOK(QPixmap, pixmap, setPixmap, {}) // the background
    LOOK(QPixmap, thumbImage, setThumbImage, {})
    LOOK(int, nSubImages, setnSubImages, 1) // of the thumb; the last one is that of a disabled fader
    LOOK(QPixmap, stripPixmap, setStripPixmap, {})
    LOOK(QRect, knobSlider, setKnobSlider, {}) // as large as the thumb, when there is no picture of it
    LOOK(bool, stopCenterAbsolutely, setStopCenterAbsolutely, false) // the middle pixel is the middle value

    explicit CFader(QWidget* parent, const char* name = nullptr);

    // As the memory measures the parameter, if it does.
    int positionFromValue(int value) const override;
    int valueFromPosition(int position) const override;
    int getCenterValue() const;

    QSize sizeHint() const override;
    void repaintScreenPrimitive(QPainter& painter) override;

public slots:
    void useDisabledImage(bool use);

signals:
    void textualValueChange(const QString& text);

protected:
    QSize thumbSize() const override;
    int sliderMode() const override { return binding.memAPI ? binding.memAPI->MAPI_sliderMode() : touch; }
    void showValue(int value) override;
    bool isGrey() const override { return (!isEnabled() || m_usesDisabledImage) && nSubImages() == 1; }

private:
    void drawStrip(QPainter& painter) const;

    bool m_usesDisabledImage = false;
};
