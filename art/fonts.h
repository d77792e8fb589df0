#pragma once

#include "art/export.h"

namespace Art {

// Makes the font families known that the editor's forms name. A program that shows the editor calls this once
// after it has made its QApplication; it also has the pictures below ":/img/" from then on.
SONORAK_ART_EXPORT void registerFonts();

} // namespace Art
