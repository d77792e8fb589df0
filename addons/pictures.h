#pragma once

#include "addons/export.h"

#include <QColor>
#include <QPixmap>
#include <QStringList>

class QWidget;

// A picture for something of this size in the widget, as sharp as its screen.
SONORAK_ADDONS_EXPORT QPixmap pictureFor(const QWidget& widget, const QSize& size,
                                         const QColor& fill = Qt::transparent);

// What hangs at the pointer while programs are dragged: their names, each paler than the one above.
inline constexpr int draggedNames = 15;
SONORAK_ADDONS_EXPORT QPixmap pictureOfNames(const QStringList& names, const QWidget& widget);
