#include "widgets/rangecontrol.h"

RangeControl::RangeControl(QWidget* parent) : Bound(parent) {
    setFocusPolicy(Qt::ClickFocus);
    connect(this, &QAbstractSlider::valueChanged, this, &RangeControl::valueChange);
}

void RangeControl::valueChange(int value) {
    if (isBound() && !silent && value != readValue()) {
        writeValue(value);
        setValue(readValue());
    }
    updateFace();
}

void RangeControl::serve(const std::uint8_t* data, int operation, std::uint32_t extra) {
    if (!isBound()) return;
    {
        const TMemSilentHelper onlyShown(silent, MemOperation::changed);
        setRange(readMinimum(), readMaximum());
    }
    const int value = valueFor(data, operation, extra);
    if (operation == MemOperation::copy && data)
        m_companions.copy(*reinterpret_cast<QDataStream*>(const_cast<std::uint8_t*>(data)));

    const TMemSilentHelper onlyShown(silent, operation);
    setValue(value);
    showValue(value);
}
