#pragma once

#include <QList>
#include <QRect>

#include <optional>

class QPainter;
class RangeControl;

// The names of a switch's values, which stand around its picture and choose them: their texts in capitals,
// from the minimum on. There may be more values than places, or fewer.

void drawValueNames(QPainter& painter, const RangeControl& control, const QList<QRect>& places,
                    const QRect& picture);

// The value whose name is there.
std::optional<int> valueNamedAt(QPoint position, const RangeControl& control, const QList<QRect>& places);
