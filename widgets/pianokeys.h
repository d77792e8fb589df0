#pragma once

#include "widgets/export.h"

#include <QRect>

// Where the keys of a piano are. Notes are numbered by half tones; each C begins an octave.
struct SONORAK_WIDGETS_EXPORT PianoKeys {
    // A black key has no lower part; beside its upper part a white key has room for the black ones.
    struct Key {
        QRect upper, lower;
    };

    int lowest = 0;
    int highest = 127;
    int octaveWidth = 0;
    QSize white, black;

    static constexpr bool isBlack(int note) { return 0b010101001010 >> note % 12 & 1; }

    bool has(int note) const { return note >= lowest && note <= highest; }
    Key key(int note) const;

    // The note at a point, -1 for none.
    int noteAt(QPoint point) const;
    // The same for a drag, which may leave the keys above or below.
    int noteOver(QPoint point) const;
};
