/*
 * Keeps a slider and its parameter equal in both directions.
 */
#include "widgets/rangecontrol.h"

RangeControl::RangeControl(QWidget* parent) : Bound(parent) {
    setFocusPolicy(Qt::ClickFocus);
    setUndoEnable(true);
    connect(this, &QAbstractSlider::valueChanged, this, &RangeControl::valueChange);
}

void RangeControl::sliderChange(SliderChange change) {
    updateErasePixmap();
    Bound::sliderChange(change);
}

void RangeControl::valueChange(int value) {
    // Setting the slider from the parameter comes back here through valueChanged; the comparison
    // ends that circle.
    if (!isBound() || silent || value == readValue()) return;
    writeValue(value);
    setValue(readValue());
    if (this->value() == value) return;
    // Others may hear of the refused value after this.
    const auto tellAgain = [this] { emit valueChanged(this->value()); };
    // The setValue above emits within the emission of the refused value, so later listeners get
    // the old value last. A queued call comes after both.
    QMetaObject::invokeMethod(this, tellAgain, Qt::QueuedConnection);
}

void RangeControl::showValue(int value) {
    // The range comes first, since setValue cuts a value to the range in force.
    setRange(readMinimum(), readMaximum());
    setValue(value);
}
