#pragma once

#include "widgets/picturebutton.h"

#include <QRadioButton>

// One of several buttons for the values of a parameter: on while the parameter has its value. It is drawn
// from a picture for each state, or from a strip: two rows are off and on, of three the last is a pressed
// button and the first is on.
class SONORAK_WIDGETS_EXPORT CRadioButton : public PictureButton<QRadioButton> {
    Q_OBJECT
    BOUND_CONTROL

public:
    enum RadioOnOffStateTrigger { buttonRelease, buttonPush };
    Q_ENUM(RadioOnOffStateTrigger)

    LOOK(QPixmap, combinedImage, setCombinedImage, {})
    LOOK(int, nSubImages, setnSubImages, 0)
    LOOK(QPixmap, trackingState, setTrackingState, {}) // a pressed button
    LOOK(QPixmap, onState, setOnState, {})
    LOOK(QRect, radioDrawWidgetRect, setRadioDrawWidgetRect, {}) // where it is drawn and pressed
    LOOK(Qt::Alignment, alignment, setAlignment, Qt::AlignLeft | Qt::AlignVCenter)
    LOOK(int, onValue, setOnValue, 0)
    LOOK(RadioOnOffStateTrigger, onTrigger, setOnTrigger, buttonRelease)
    Q_PROPERTY(QPixmap offState READ offState WRITE setOffState)
    Q_PROPERTY(int clickDelay READ clickDelay WRITE setClickDelay)

    explicit CRadioButton(QWidget* parent, const char* name = nullptr);

    const QPixmap& offState() const { return m_offState; }
    // Gives the button the picture's size, too.
    void setOffState(const QPixmap& picture);

    int clickDelay() const { return afterglow(); }
    void setClickDelay(int milliseconds) { setAfterglow(milliseconds); }

    // Draws something on top of the button.
    void setDrawFunc(void (*draw)(QPainter*)) { m_drawMore = draw; }

    void repaintScreenPrimitive(QPainter& painter) override;

signals:
    void valueChanged(int onValue); // the button has been switched on

protected:
    void showValue(int value) override;
    bool switchesWhenPressed() const override { return onTrigger() == buttonPush; }
    bool hitButton(const QPoint& at) const override { return drawRect().contains(at); }
    void nextCheckState() override { setChecked(true); } // also where it is the only one
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override;
    void focusInEvent(QFocusEvent* event) override;
    void enterEvent(QEnterEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;

private:
    QRect drawRect() const { return radioDrawWidgetRect().isEmpty() ? rect() : radioDrawWidgetRect(); }
    void hover(QPoint position);
    void drawButton(QPainter& painter);
    void handleStateChanged(bool on);
    void showState(bool on);

    QPixmap m_offState;
    void (*m_drawMore)(QPainter*) = nullptr;
    bool m_isHovered = false;
};
