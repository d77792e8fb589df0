#pragma once

#include "utilities/export.h"

#include <QPixmap>
#include <QWidget>

namespace NS_Utilities {

// The picture of that name from the resources or, failing that, from the folder "images"; null when there is
// none. The name may stand with or without the resources' colon. On a screen of more than one pixel a point
// it is "name@2x.png", where there is one: lay out by deviceIndependentSize().
SONORAK_UTILITIES_EXPORT QPixmap loadPixmap(const QString& name);

// Draws one cell (column, row) of a picture cut into a grid, at `at` or at the painter's origin. A row
// outside the grid draws nothing.
SONORAK_UTILITIES_EXPORT void drawPartialPixmap(QPainter& painter, const QPoint& cell, const QPixmap& picture,
                                                const QSize& grid, const QPoint* at = nullptr);

// The cell itself, null outside the grid.
SONORAK_UTILITIES_EXPORT QPixmap partialPixmap(const QPoint& cell, const QPixmap& picture, const QSize& grid);

// Gives a painter that paints for a widget on a picture the widget's pen, background and font.
SONORAK_UTILITIES_EXPORT void initFrom(QPainter& painter, const QWidget& widget);

// The picture in greys, none darker than 50: how a disabled control looks.
SONORAK_UTILITIES_EXPORT QImage applyGreyTransformation(const QPixmap& picture);

// What a widget shows now, faded: most of its colour gone and nearer to white.
SONORAK_UTILITIES_EXPORT void createDisabledImage(QWidget* widget, QPixmap* out);

// Covers a widget with its own faded picture and hides what it holds, or takes the cover off again.
SONORAK_UTILITIES_EXPORT void hideShowWidgets(bool disable, QWidget* widget);

} // namespace NS_Utilities
