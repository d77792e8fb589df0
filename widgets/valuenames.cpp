/*
 * Draws the names and finds the one at a point. Both walk the same places from the minimum on, so
 * a name and the place that chooses it agree.
 */
#include "widgets/valuenames.h"

#include "widgets/rangecontrol.h"

#include <algorithm>

namespace {

constexpr QColor chosenColor(255, 153, 0), nameColor(190, 190, 190);

int nameCount(const RangeControl& control, const QList<QRect>& places) {
    // Five values and three places give 3; without places it is 0, and nothing is drawn or found.
    return std::min<int>(places.size(), control.maximum() - control.minimum() + 1);
}

// Towards the picture.
Qt::Alignment alignmentBeside(const QRect& picture, const QRect& place) {
    if (place.right() < picture.left()) return Qt::AlignRight;
    // A place above or below shares columns with the picture and is centred.
    return place.left() > picture.right() ? Qt::AlignLeft : Qt::AlignHCenter;
}

} // namespace

void drawValueNames(QPainter& painter, const RangeControl& control, const QList<QRect>& places,
                    const QRect& picture) {
    for (int i = 0; i < nameCount(control, places); ++i) {
        const int value = control.minimum() + i;
        painter.setPen(value == control.value() ? chosenColor : nameColor);
        const Qt::Alignment alignment = alignmentBeside(picture, places[i]) | Qt::AlignVCenter;
        // A name wider than its place is drawn whole, though valueNamedAt goes by the place alone.
        painter.drawText(places[i], int(alignment) | Qt::TextDontClip,
                         control.textOf(value).trimmed().toUpper());
    }
}

std::optional<int> valueNamedAt(QPoint position, const RangeControl& control, const QList<QRect>& places) {
    for (int i = 0; i < nameCount(control, places); ++i)
        if (places[i].contains(position)) return control.minimum() + i;
    // Between the places no value is meant.
    return {};
}
