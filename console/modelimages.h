#pragma once

#include <QByteArray>

#include <cstdint>
#include <map>
#include <vector>

// Images of models by their type in project files and their number there.
using ModelImages = std::map<std::uint32_t, std::vector<QByteArray>>;
