#include "art/look.h"
#include "art/pictures.h"

namespace Art {
namespace {

constexpr int line = 12;
constexpr int spin = 17;

// What an open list lies on: a column for the texts, an edge, and room for the spin at the right.
Drawing background(const QRectF& column) {
    return [=](QPainter& painter, const Frame& frame) {
        const QRectF place(QPointF(), frame.size);
        painter.fillRect(place, raised);
        painter.fillRect(place.adjusted(1, 1, -1, -1), QColor(40, 41, 44));
        painter.fillRect(column, well);
    };
}

// Frames: normal, highlighted.
Drawing arrow(int direction) {
    return [=](QPainter& painter, const Frame& frame) {
        const double middle = frame.size.height() / 2;
        const QColor color = frame.index == 1 ? orange : QColor(153, 153, 153);
        drawArrow(painter, {frame.size.width() / 2, middle + 1.5 * direction}, 7, 3 * direction, color);
    };
}

// A list whose texts are this wide, with the pictures that open it at `lines` lines.
Strip listOf(const char* path, int width, int lines) {
    const QSize size(width + spin + 5, lines * line + 17);
    return {path, size, background(QRectF(2, 1, width, size.height() - 2))};
}

// Effect lists have a column of categories at the left, and a margin around both.
void drawCategoryList(QPainter& painter, const Frame& frame) {
    background({59, 17, 107, 219})(painter, frame);
    painter.fillRect(QRectF(16, 17, 38, 219), well);
}

} // namespace

Strips lists() {
    return {
        listOf(":/img/common/brvd_pdm_l.png", 107, 13),
        listOf(":/img/common/brvd_pdm_l5.png", 107, 5),
        listOf(":/img/common/brvd_pdm_m.png", 77, 13),
        listOf(":/img/common/brvd_pdm_m5.png", 77, 5),
        listOf(":/img/common/brvd_pdm_sm.png", 55, 13),
        listOf(":/img/common/brvd_pdm_sm5.png", 55, 5),
        listOf(":/img/common/brvd_pdm_s.png", 37, 13),
        listOf(":/img/common/brvd_pdm_s5.png", 37, 5),
        listOf(":/img/common/brvd_pdm_rev.png", 79, 13),
        {":/img/common/brvd_pdm_ll.png", {186, 249}, drawCategoryList},
        {":/img/common/brvd_pdm_arw_up_l.png", {107, 8}, arrow(1), 2},
        {":/img/common/brvd_pdm_arw_up_m.png", {77, 8}, arrow(1), 2},
        {":/img/common/brvd_pdm_arw_up_sm.png", {55, 8}, arrow(1), 2},
        {":/img/common/brvd_pdm_arw_up_s.png", {37, 8}, arrow(1), 2},
        {":/img/common/brvd_pdm_arw_up_rev.png", {79, 8}, arrow(1), 2},
        {":/img/common/brvd_pdm_arw_dow_l.png", {107, 8}, arrow(-1), 2},
        {":/img/common/brvd_pdm_arw_dow_m.png", {77, 8}, arrow(-1), 2},
        {":/img/common/brvd_pdm_arw_dow_sm.png", {55, 8}, arrow(-1), 2},
        {":/img/common/brvd_pdm_arw_dow_s.png", {37, 8}, arrow(-1), 2},
        {":/img/common/brvd_pdm_arw_dow_rev.png", {79, 8}, arrow(-1), 2},
    };
}

} // namespace Art
