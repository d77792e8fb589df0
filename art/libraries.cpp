/*
 * Fills a table of strips with folder icons, check boxes and the titles of four libraries. An
 * entry pairs a resource path and a frame size with a drawing function, and where needed the
 * numbers of frames and categories. The drawing functions keep no state: they choose colours and
 * shapes from frame.index and frame.category alone.
 */
#include "art/look.h"
#include "art/pictures.h"

// What libraries and other lists of programs show in their rows and columns.

namespace Art {
namespace {

void drawFolder(QPainter& painter, const QRectF& place, bool open, const QColor& color) {
    fillRounded(painter, {place.left(), place.top(), place.width() * 0.45, 4}, 1, color);
    // The body begins 1.5 below the top while the tab is 4 high, so the two overlap by 2.5 and no
    // gap shows between them.
    const QRectF body = place.adjusted(0, 1.5, 0, 0);
    fillRounded(painter, body, 1, color);
    // Has to come after the body, as it hollows the body out and leaves a rim of that colour.
    if (open) fillRounded(painter, body.adjusted(1, 2, -1, -1), 0.5, well);
}

// Frames: closed, open; both again around the cursor.
void drawFolderIcon(QPainter& painter, const Frame& frame) {
    // The index holds two choices: its lowest bit opens the folder, and 2 or more makes it orange.
    // Frame 3 is open and orange.
    drawFolder(painter, {QPointF(), frame.size}, frame.index % 2,
               frame.index < 2 ? QColor(150, 152, 157) : orange);
}

// Frames: idle, pressed.
Drawing folderButton(bool open) {
    return [=](QPainter& painter, const Frame& frame) {
        const QColor color = frame.index == 1 ? orange : QColor(150, 152, 157);
        drawFolder(painter, {0, 1, 11, 8}, open, color);
        // Both arrows lie between 4 and 7: the closed one has its base at 7 and its tip at 7 - 3,
        // the open one its base at 4 and its tip at 4 + 3.
        drawArrow(painter, {14.5, open ? 4 : 7.0}, 5, open ? -3 : 3, color);
    };
}

// Frames: empty, marked. Categories: elsewhere, on the cursor's row.
void drawCheck(QPainter& painter, const Frame& frame) {
    const QRectF box = QRectF(QPointF(), frame.size).adjusted(2, 2, -2, -2);
    fillRounded(painter, box, 1.5, frame.category == 1 ? sign : QColor(110, 112, 117));
    fillRounded(painter, box.adjusted(1, 1, -1, -1), 0.8, frame.index == 1 ? orange : well);
}

Strip title(const char* name, const char* text) {
    return {QString(":/img/library/brvd_txt_%1_lib.png").arg(name),
            {141, 7},
            [=](QPainter& painter, const Frame& frame) {
                drawText(painter, 0, frame.size.height(), text, titleFont(), amber);
            }};
}

} // namespace

Strips libraries() {
    return {
        title("voice", "VOICE LIBRARY"),
        title("arp", "ARPEGGIO LIBRARY"),
        title("wave", "WAVEFORM LIBRARY"),
        title("multi", "MULTI LIBRARY"),
        {":/img/common/brvd_frd.png", {13, 9}, drawFolderIcon, 4},
        {":/img/common/brvd_nsw_lib_check.png", {11, 11}, drawCheck, 2, 2},
        {":/img/common/brvd_nsw_all_open.png", {17, 10}, folderButton(true), 2},
        {":/img/common/brvd_nsw_all_close.png", {17, 10}, folderButton(false), 2},
    };
}

} // namespace Art
