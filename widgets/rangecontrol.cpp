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
    if (!isBound() || silent || value == readValue()) return;
    writeValue(value);
    setValue(readValue());
    if (this->value() == value) return;
    // Others may hear of the refused value after this.
    const auto tellAgain = [this] { emit valueChanged(this->value()); };
    QMetaObject::invokeMethod(this, tellAgain, Qt::QueuedConnection);
}

void RangeControl::serve(const std::uint8_t* data, int operation, std::uint32_t extra) {
    if (!isBound()) return;
    const int value = valueAfter(data, operation, extra);
    if (QDataStream* stream = copyStream(data, operation)) m_companions.copy(*stream);

    const TMemSilentHelper onlyShown(silent, MemOperation::changed);
    setRange(readMinimum(), readMaximum());
    setValue(value);
    showValue(value);
}

void RangeControl::follow(const RangeControl& whole) {
    const auto showTheSame = [this, &whole] {
        const TMemSilentHelper onlyShown(silent, MemOperation::changed);
        setRange(whole.minimum(), whole.maximum());
        setValue(whole.value());
    };
    connect(&whole, &QAbstractSlider::rangeChanged, this, showTheSame);
    connect(&whole, &QAbstractSlider::valueChanged, this, showTheSame);
    showTheSame();
}
