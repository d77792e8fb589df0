#pragma once

#include "contsrv/contenttypes.h"
#include "factory/maker/voices.h"

#include <vector>

namespace Factory {

struct Arpeggios {
    std::vector<ContSrv::_ContentInfo> records;
    std::vector<std::uint32_t> voices; // the number of the voice that belongs to each
};
// Gives every voice the arpeggios that it starts with, too.
Arpeggios makeArpeggios(Voices& voices);

} // namespace Factory
