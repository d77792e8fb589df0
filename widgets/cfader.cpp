#include "widgets/cfader.h"

#include <algorithm>

CFader::CFader(QWidget* parent, const char* name) : CSlider(Qt::Vertical, parent) {
    setObjectName(name);
    setRange(0, 1023);
    setTableId(5);
}

QSize CFader::thumbSize() const {
    const QSize size = thumbImage().deviceIndependentSize().toSize();
    return size.isEmpty() ? knobSlider().size()
                          : QSize(size.width(), size.height() / std::max(nSubImages(), 1));
}

QSize CFader::sizeHint() const {
    const QSize thumb = thumbSize();
    return orientation() == Qt::Horizontal ? QSize(4 * thumb.width(), thumb.height())
                                           : QSize(thumb.width(), 4 * thumb.height());
}

int CFader::getCenterValue() const {
    const int sum = minimum() + maximum();
    return (sum + (sum > 0)) / 2;
}

int CFader::positionFromValue(int value) const {
    int position = available();
    const auto& at = binding.address;
    const bool isMeasured = isBound() && binding.memAPI->MAPI_faderConvertNonLinearToLinear(
                                             position, at.block, at.param, value) == S_OK;
    if (!isMeasured) return CSlider::positionFromValue(value);
    return isFlipped() ? available() - position : position;
}

int CFader::valueFromPosition(int position) const {
    if (stopCenterAbsolutely() && position == available() / 2) return getCenterValue();
    int value = available();
    const auto& at = binding.address;
    const int way = isFlipped() ? available() - position : position;
    const bool isMeasured = isBound() && binding.memAPI->MAPI_faderConvertLinearToNonLinear(
                                             value, at.block, at.param, way) == S_OK;
    return isMeasured ? value : CSlider::valueFromPosition(position);
}

void CFader::showValue(int value) {
    setWidgetShowState(this);
    CSlider::showValue(value);
    emit textualValueChange(textOf(value));
}

void CFader::useDisabledImage(bool use) {
    m_usesDisabledImage = use;
    updateFace();
}

void CFader::repaintScreenPrimitive(QPainter& painter) {
    if (!stripPixmap().isNull()) return drawStrip(painter);
    painter.drawPixmap(0, 0, pixmap());
    const bool disabled = !isEnabled() || m_usesDisabledImage;
    const QPoint corner = sliderRect().topLeft();
    NS_Utilities::drawPartialPixmap(painter, {0, disabled ? nSubImages() - 1 : 0}, thumbImage(),
                                    {1, nSubImages()}, &corner);
}

// The frames lie across the way of the thumb.
void CFader::drawStrip(QPainter& painter) const {
    const QRect place = getWidgetRect();
    const QSize strip = stripPixmap().deviceIndependentSize().toSize();
    const bool horizontal = orientation() == Qt::Horizontal;
    const int frames = horizontal ? strip.height() / place.height() : strip.width() / place.width();
    const int range = maximum() - minimum();
    const int frame = range > 0 ? (value() - minimum()) * (frames - 1) / range : 0;
    const QPoint corner = place.topLeft();
    NS_Utilities::drawPartialPixmap(painter, horizontal ? QPoint(0, frame) : QPoint(frame, 0), stripPixmap(),
                                    horizontal ? QSize(1, frames) : QSize(frames, 1), &corner);
}
