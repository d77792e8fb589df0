#pragma once

#include "widgets/rangecontrol.h"

#include <QTimer>

class CSlider;

// The value of a slider, which goes along with its thumb. It is there while the pointer is on the slider, and
// for a moment after a drag.
class SONORAK_WIDGETS_EXPORT CFloatingValue : public RangeControl {
    Q_OBJECT

public:
    LOOK(QColor, foregroundColor, setForegroundColor, {})
    LOOK(int, valueWidth, setValueWidth, 0) // of the text; it has the rest of the widget to go
    // A caption of the parent gives way to the value, which would cover a part of it. What shows there is the
    // parent's background without captions.
    LOOK(QRect, caption, setCaption, {})
    LOOK(QPixmap, barePage, setBarePage, {})

    explicit CFloatingValue(QWidget* parent);

    // Which slider it belongs to.
    void follow(CSlider& slider);

    void repaintScreenPrimitive(QPainter& painter) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void showOrHide() { setVisible(m_isPointedAt || m_isDragged || m_stays.isActive()); }

    bool m_isPointedAt = false; // its slider
    bool m_isDragged = false;
    QTimer m_stays;
};
