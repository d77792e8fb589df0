#pragma once

#include "art/strip.h"

namespace Art {

// Every picture of the editor.
Strips allPictures();

Strips dials();
Strips switches();
Strips lists();
Strips graphs();
Strips pages();

} // namespace Art
