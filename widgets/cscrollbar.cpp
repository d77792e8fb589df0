/*
 * Gives a vertical scroll bar its look from pictures, while QScrollBar keeps its behaviour and
 * asks the style where the parts are. layout() computes all places from the option and the heights
 * of the pictures. Painting, hit testing and subControlRect() all rely on it, so what is drawn and
 * what answers the mouse agree. Nothing is cached, so a new picture or range counts from the next
 * call.
 */
#include "widgets/cscrollbar.h"

#include <QStyleOptionSlider>

#include <algorithm>

namespace {

// In the units of the widget, so that a picture for a high-resolution screen isn't taken for a
// larger one. Without a picture it is 0.
int heightOf(const QPixmap& picture) {
    return picture.deviceIndependentSize().toSize().height();
}

} // namespace

CScrollBar::CScrollBar(QWidget* parent) : QScrollBar(Qt::Vertical, parent) {
    // QScrollBar promises Qt to fill its whole area, but this style paints no groove. Without the
    // promise, what is behind the bar shows through.
    setAttribute(Qt::WA_OpaquePaintEvent, false);
    setStyle(&m_style);
}

CScrollBarStyle::Layout CScrollBarStyle::layout(const QStyleOptionComplex* option) const {
    const auto* slider = qstyleoption_cast<const QStyleOptionSlider*>(option);
    Layout layout;
    // With nothing to scroll the layout stays empty and nothing is painted. It also keeps the
    // division by range below from dividing by zero.
    if (!slider || slider->orientation != Qt::Vertical || slider->maximum <= slider->minimum) return layout;

    const int width = m_bar.width(), height = m_bar.height();
    // Each picture holds two frames, one above the other, the lower one for the pressed button. If
    // either button has no height, no room is kept for both.
    int up = heightOf(m_bar.scrollUpImage()) / 2, down = heightOf(m_bar.scrollDownImage()) / 2;
    if (up == 0 || down == 0) up = down = 0;
    layout.up = {0, 0, width, up};
    layout.down = {0, height - down, width, down};
    layout.groove = {0, up, width, std::max(height - up - down, 0)};

    const int range = slider->maximum - slider->minimum;
    const int pieces = heightOf(m_bar.handleUpperImage()) + heightOf(m_bar.handleLowerImage()) +
                       heightOf(m_bar.handleCenterImage());
    // The handle takes the share of the groove that a page has of the whole: with a groove of 200,
    // a page of 50 and a range of 150, it is 200 * 50 / 200 = 50. If its pieces need 60, it gets
    // 60, and at position 75 it starts 140 * 75 / 150 = 70 below the top of the groove. The
    // products are 64 bits wide, as large ranges would overflow an int.
    const int share = static_cast<int>(std::int64_t(layout.groove.height()) * slider->pageStep /
                                       (std::int64_t(range) + slider->pageStep));
    const int length = std::min(std::max(share, pieces), layout.groove.height());
    const std::int64_t way = layout.groove.height() - length;
    const int top = static_cast<int>(way * (slider->sliderPosition - slider->minimum) / range);
    layout.handle = {0, up + top, width, length};
    return layout;
}

QRect CScrollBarStyle::subControlRect(ComplexControl control, const QStyleOptionComplex* option,
                                      SubControl part, const QWidget* widget) const {
    const Layout parts = layout(option);
    // Qt uses the same numbers for the parts of different controls, so another control must not
    // reach these cases.
    switch (control == CC_ScrollBar ? part : SC_None) {
    case SC_ScrollBarSubLine:
        return parts.up;
    case SC_ScrollBarAddLine:
        return parts.down;
    case SC_ScrollBarSubPage:
        return parts.above();
    case SC_ScrollBarAddPage:
        return parts.below();
    case SC_ScrollBarSlider:
        return parts.handle;
    case SC_ScrollBarGroove:
        return parts.groove;
    default:
        return QCommonStyle::subControlRect(control, option, part, widget);
    }
}

QStyle::SubControl CScrollBarStyle::hitTestComplexControl(ComplexControl control,
                                                          const QStyleOptionComplex* option,
                                                          const QPoint& position,
                                                          const QWidget* widget) const {
    if (control != CC_ScrollBar)
        return QCommonStyle::hitTestComplexControl(control, option, position, widget);
    for (const SubControl part :
         {SC_ScrollBarSubLine, SC_ScrollBarAddLine, SC_ScrollBarSubPage, SC_ScrollBarAddPage})
        if (subControlRect(control, option, part, widget).contains(position)) return part;
    // Whatever lies in none of the four counts as the handle.
    return SC_ScrollBarSlider;
}

int CScrollBarStyle::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                               QStyleHintReturn* answer) const {
    // While the mouse is held on the groove, paging stops once the handle has come under it.
    if (hint == SH_Slider_StopMouseOverSlider) return 1;
    return QCommonStyle::styleHint(hint, option, widget, answer);
}

void CScrollBarStyle::drawComplexControl(ComplexControl control, const QStyleOptionComplex* option,
                                         QPainter* painter, const QWidget* widget) const {
    if (control != CC_ScrollBar) return QCommonStyle::drawComplexControl(control, option, painter, widget);
    const Layout parts = layout(option);
    if (parts.groove.isNull()) return;
    painter->setRenderHint(QPainter::SmoothPixmapTransform);
    const auto drawButton = [&](SubControl part, const QPixmap& picture, QPoint corner) {
        const bool pressed = option->state & State_Sunken && option->activeSubControls & part;
        NS_Utilities::drawPartialPixmap(*painter, {0, pressed}, picture, {1, 2}, &corner);
    };
    drawButton(SC_ScrollBarSubLine, m_bar.scrollUpImage(), parts.up.topLeft());
    drawButton(SC_ScrollBarAddLine, m_bar.scrollDownImage(), parts.down.topLeft());
    drawHandle(*painter, parts.handle);
}

void CScrollBarStyle::drawHandle(QPainter& painter, const QRect& place) const {
    const auto draw = [&](const QPixmap& picture, int top, int height) {
        painter.drawPixmap(QRect(place.left(), top, place.width(), height), picture);
    };
    const int upper = heightOf(m_bar.handleUpperImage()), lower = heightOf(m_bar.handleLowerImage());
    const int center = heightOf(m_bar.handleCenterImage());
    // The gap picture is stretched over all that the two ends leave, and the center piece lies on
    // its middle: a handle of 60 with ends of 5 leaves 50, so a center of 10 starts at 5 + 20 =
    // 25.
    const int middle = place.height() - upper - lower;
    draw(m_bar.handleUpperImage(), place.top(), upper);
    draw(m_bar.handleGapImage(), place.top() + upper, middle);
    draw(m_bar.handleCenterImage(), place.top() + upper + (middle - center) / 2, center);
    draw(m_bar.handleLowerImage(), place.bottom() + 1 - lower, lower);
}
