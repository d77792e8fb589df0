#pragma once

#include "widgets/handling.h"
#include "widgets/pluralcontrol.h"

#include <QTimer>

#include <optional>

// A bank of up to sixteen vertical sliders, each on a parameter of its own: the steps of a wave. The mouse
// draws a curve across them, and with Shift a straight line.
class SONORAK_WIDGETS_EXPORT CPluralSliders : public PluralControl {
    Q_OBJECT

public:
    enum SLIDERSLOPE { kOff, kUp, kDown, kUpandDown };
    Q_ENUM(SLIDERSLOPE)

    LOOK(QPixmap, sliderImage, setSliderImage, {})
    LOOK(QPixmap, sliderBackImage, setSliderBackImage, {}) // for all sixteen
    LOOK(int, sliderCount, setSliderCount, 16)
    LOOK(QPoint, startSliderPoint, setStartSliderPoint, {}) // of the first track
    LOOK(QRect, sliderRect, setSliderRect, {})              // as large as a track
    LOOK(int, sliderInterval, setSliderInterval, 0)         // between two tracks
    LOOK(QRect, sliderRange, setSliderRange, {})            // as high as the way of a thumb
    LOOK(QRect, knobSlider, setKnobSlider, {})              // as large as a thumb
    LOOK(bool, flipValues, setFlipValues, false)            // the maximum is at the top
    LOOK(int, minValue, setMinValue, 0)
    LOOK(int, maxValue, setMaxValue, 127)
    LOOK(int, lineStep, setLineStep, 1)
    LOOK(int, pageStep, setPageStep, 10)
    LOOK(SLIDERSLOPE, sliderSlope, setSliderSlope, kOff)
    LOOK(bool, isDrawAuxiliaryLine, setIsDrawAuxiliaryLine, true) // what joins the steps

    explicit CPluralSliders(QWidget* parent, const char* name = nullptr);

    // How many steps a choice stands for.
    static int getSliderCount(int choice);

    // That of the slider under the mouse.
    QList<IMemAPI::TSingleBaseAddress> getAddressList() override;
    void repaintScreenPrimitive(QPainter& painter) override;
    QRect keyedPlace() const override { return m_current < 0 ? QRect() : track(m_current); }

public slots:
    // Reads the values of all parameters, and tells them, at once or together with further changes.
    void valueChange(bool deferred = false);
    void sliderUpdate();

    void sliderStepChange(int choice);
    void sliderSlopeChange(int slope);

    // Give all sixteen a new value, in one step of the history.
    void sliderRandom();
    void sliderAll63();      // the maximum
    void sliderDefault();    // 64
    void sliderAllMinus64(); // the minimum
    void sliderSawup();
    void sliderSawdown();
    void sliderEvenstep(); // the maximum and the minimum in turn
    void sliderOddstep();  // the other way round

signals:
    void sliderValueChanged(const QList<int>& values);
    void slopeChanged(int slope);
    void stepChanged(int choice);

protected:
    void takeParameters() override { m_values.resize(parameters().size()); }
    void showValues() override { valueChange(); }
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    void leaveEvent(QEvent* event) override;

private:
    int shownSliders() const { return std::min<int>(sliderCount(), m_values.size()); }
    QRect track(int slider) const;
    int nearestSlider(int x) const;
    int sliderAt(int x) const; // -1 for none
    int travel() const;
    int knobTop(int value) const;
    int valueAt(int y) const;

    void drawJoins(QPainter& painter) const;

    void hover(int slider);
    // Gives the sliders from one to another the values of a line.
    void arrangesOnLine(QPoint from, QPoint to, int first, int last);
    void drawTo(QPoint to);
    void setCurrentValue(int value);
    template <class ValueOf>
    void setAll(ValueOf valueOf);
    void writeValues();

    QList<int> m_values = QList<int>(16);
    int m_hovered = -1;
    int m_current = -1; // the one that the mouse has set last, for wheel and keys
    bool m_drawing = false;
    QPoint m_mouse; // as far as it has drawn
    std::optional<QPoint> m_lineStart;
    QTimer m_update;
    WheelSteps m_wheel;
};
