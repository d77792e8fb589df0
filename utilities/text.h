#pragma once

#include "utilities/export.h"

#include <QFont>
#include <QWidget>

namespace NS_Utilities {

// The editor's font families are drawn for one size each. Gives every widget of a tree whose font was set to
// one of them that size.
SONORAK_UTILITIES_EXPORT void adjustFont(QWidget* root);

// The font of menu bars and menus in the language of the user interface.
SONORAK_UTILITIES_EXPORT QFont menuFont();

// Cuts a text that is wider than `width` and puts the marker where characters went: at the start for
// AlignLeft, in the middle for AlignHCenter, at the end otherwise.
SONORAK_UTILITIES_EXPORT QString trimText(const QPaintDevice* device, const QFont& font, const QString& text,
                                          int width, const QString& marker, Qt::Alignment alignment);

} // namespace NS_Utilities
