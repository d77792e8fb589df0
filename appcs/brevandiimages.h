#pragma once

#include "appcs/mapping.h"
#include "base/bytereader.h"

#include <initializer_list>
#include <string>
#include <utility>

// The programs of the Brevandi are rows of images, much like those of this instrument: each is the memory of
// a block of parameters, behind its length.
namespace ContSrv {

// Takes the next images, which have to be as long as this says. Answers what is wrong with the first bad one.
[[nodiscard]] std::uint32_t takeImages(BSTD::ByteReader& reader,
                                       std::initializer_list<std::pair<OlderRecord*, std::size_t>> images);

// Some images begin with a name.
std::string nameIn(OlderRecord image);

} // namespace ContSrv
