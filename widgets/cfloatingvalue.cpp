#include "widgets/cfloatingvalue.h"

#include "widgets/cslider.h"

CFloatingValue::CFloatingValue(QWidget* parent) : RangeControl(parent) {
    setAttribute(Qt::WA_TransparentForMouseEvents);
    hide();
}

void CFloatingValue::follow(CSlider& slider) {
    slider.installEventFilter(this);
}

void CFloatingValue::repaintScreenPrimitive(QPainter& painter) {
    painter.drawText(rect(), Qt::AlignCenter, textOf(value()));
}

bool CFloatingValue::eventFilter(QObject* watched, QEvent* event) {
    return RangeControl::eventFilter(watched, event);
}
