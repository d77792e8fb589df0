#pragma once

#include <cstddef>

// Takes the bytes of a file into the library that is being built, between two symbols:
// EMBED(presets, "/folder/file") gives them from `presets` up to `presetsEnd`.
#define EMBED(name, file)                                                                                    \
    asm(".section .rodata\n"                                                                                 \
        ".global " #name ", " #name "End\n"                                                                  \
        ".hidden " #name ", " #name "End\n" #name ": .incbin \"" file "\"\n" #name "End:\n"                  \
        ".previous\n");                                                                                      \
    extern "C" [[gnu::visibility("hidden")]] const std::byte name[], name##End[]
