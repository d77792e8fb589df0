#pragma once

#include "instrument/softwareinstrument.h"

#include <string>

// The instrument's panel for somebody at a terminal: a line is a parameter's address with its new data, or a
// note, in hexadecimal digits.
inline constexpr const char* panelGuide =
    "Each line here is something done at its panel: a parameter's address with its new data, such as\n"
    "37 02 0E 40, which moves the fader of part 3, or a note, such as 90 3C 64.";

// False when the line says nothing that can be done.
bool operate(SoftwareInstrument& instrument, const std::string& line);
