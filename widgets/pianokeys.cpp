/*
 * Works out where piano keys lie and which note a point belongs to. Both searches ask key for each
 * note of the range, so they agree on the geometry.
 */
#include "widgets/pianokeys.h"

namespace {

// Counted from the C of the octave; for a black key the white one before it.
constexpr int whiteKey(int note) {
    const int tone = note % 12;
    // E and F are white neighbours, so the count shifts after tone 4: E gives 2, F gives 3, and F
    // sharp gives 3 too.
    return tone > 4 ? (tone + 1) / 2 : tone / 2;
}

} // namespace

PianoKeys::Key PianoKeys::key(int note) const {
    // The range may begin within an octave. With lowest 21, an A, note 24 is one octave width less
    // five white keys from the left.
    const int left =
        (note / 12 - lowest / 12) * octaveWidth + (whiteKey(note) - whiteKey(lowest)) * white.width();
    const int half = black.width() / 2;
    if (isBlack(note)) return {{QPoint(left + white.width() - half, 0), black}, {}};

    // Adding 11 gives the tone of the note below. At the ends of the range there is no neighbour
    // to make room for.
    const int besideLower = note > lowest && isBlack(note + 11) ? half - 1 : 0;
    const int besideHigher = note < highest && isBlack(note + 1) ? half - 1 : 0;
    const QRect whole({left, 0}, white);
    return {QRect(left, 0, white.width(), black.height()).adjusted(besideLower, 0, -besideHigher, 0),
            whole.adjusted(0, black.height(), 0, 0)};
}

int PianoKeys::noteAt(QPoint point) const {
    for (int note = lowest; note <= highest; ++note) {
        const auto [upper, lower] = key(note);
        if (upper.contains(point) || lower.contains(point)) return note;
    }
    return -1;
}

int PianoKeys::noteOver(QPoint point) const {
    for (int note = lowest; note <= highest; ++note) {
        const auto [upper, lower] = key(note);
        // Only the height of the black keys divides upper from lower, so points far above or below
        // still count. QRect::right() is the last pixel inside; one more is allowed.
        const QRect part = point.y() <= black.height() ? upper : lower;
        if (!part.isEmpty() && point.x() >= part.left() && point.x() <= part.right() + 1) return note;
    }
    return -1;
}
