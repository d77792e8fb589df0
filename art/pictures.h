#pragma once

#include "art/strip.h"

namespace Art {

// Every picture of the editor.
Strips allPictures();

Strips dials();
Strips switches();
Strips lists();
Strips libraries();
Strips sliders();
Strips graphs();
Strips effects();
Strips hostPictures();
Strips navigation();
Strips dialogs();
Strips panels();
Strips pages();

} // namespace Art
