#include "art/look.h"
#include "art/pictures.h"

#include <cmath>

namespace Art {
namespace {

constexpr QColor cap(205, 208, 212);
constexpr QColor grip(90, 90, 91);

// The cap of a slider; its line lies across the way it moves.
void drawThumb(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    fillRounded(painter, place, 1.5, cap);
    const bool wide = place.width() > place.height();
    painter.fillRect(wide ? QRectF(1, 3, place.width() - 2, 1) : QRectF(3, 1, 1, place.height() - 2), grip);
}

// A whole slider in one frame for each of its values.
void drawLevel(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    constexpr int width = 7;
    const double left = std::round((place.width() - width) * frame.index / (frame.count - 1));
    fillRounded(painter, {0, 3, place.width(), 3}, 1.5, well);
    fillRounded(painter, {0, 3, left + width / 2.0, 3}, 1.5, orange);
    fillRounded(painter, {left, 0, width, place.height()}, 1.5, cap);
    painter.fillRect(QRectF(left + 3, 1, 1, place.height() - 2), grip);
}

// The tracks of a bank of sliders.
Drawing tracks(int sliders) {
    return [=](QPainter& painter, const Frame& frame) {
        const double distance = frame.size.width() / sliders;
        for (int i = 0; i < sliders; ++i)
            fillRounded(painter, {distance * (i + 0.5) - 1.5, 0, 3, frame.size.height()}, 1.5, well);
    };
}

// The buttons at the ends of a scroll bar, normal and pressed. Two arrows go on to the next folder.
Drawing scrollButton(int direction, int arrows) {
    return [=](QPainter& painter, const Frame& frame) {
        const QRectF place(QPointF(), frame.size);
        const bool pressed = frame.index == 1;
        fillRounded(painter, place, 2, pressed ? orange : button);
        const double base = place.center().y() + direction * 2 * arrows;
        for (int i = 0; i < arrows; ++i) {
            drawArrow(painter, {place.center().x(), base - 4 * i * direction}, 7, 3 * direction,
                      pressed ? signOnOrange : sign);
        }
    };
}

// The handle of a scroll bar comes in pieces that are put together, and stretched, to its length.
void drawHandleTop(QPainter& painter, const Frame& frame) {
    fillRounded(painter, {1, 0, frame.size.width() - 2, 2 * frame.size.height()}, 2, raised);
}

void drawHandleBottom(QPainter& painter, const Frame& frame) {
    fillRounded(painter, {1, -frame.size.height(), frame.size.width() - 2, 2 * frame.size.height()}, 2,
                raised);
}

void drawHandleGap(QPainter& painter, const Frame& frame) {
    painter.fillRect(QRectF(1, 0, frame.size.width() - 2, frame.size.height()), raised);
}

void drawHandleGrip(QPainter& painter, const Frame& frame) {
    drawHandleGap(painter, frame);
    for (int y = 1; y < frame.size.height(); y += 2) {
        painter.fillRect(QRectF(4, y, frame.size.width() - 8, 1), QColor(140, 143, 148));
    }
}

} // namespace

Strips sliders() {
    constexpr QSize scroll(13, 12);
    return {
        {":/img/common/brvd_fkb_s.png", {11, 7}, drawThumb},
        {":/img/common/brvd_skb_s.png", {7, 11}, drawThumb},
        {":/img/editor/brvd_bak_lfo_graph.png", {464, 134}, tracks(16)},
        {":/img/editor/brvd_bak_vocoder_graph.png", {290, 43}, tracks(10)},
        {":/img/common/brvd_sld_level_all.png", {52, 9}, drawLevel, 128},
        {":/img/common/brvd_nsw_scr_up_1.png", scroll, scrollButton(1, 1), 2},
        {":/img/common/brvd_nsw_scr_dow_1.png", scroll, scrollButton(-1, 1), 2},
        {":/img/common/brvd_nsw_scr_up_2.png", scroll, scrollButton(1, 2), 2},
        {":/img/common/brvd_nsw_scr_dow_2.png", scroll, scrollButton(-1, 2), 2},
        {":/img/common/brvd_skb_up.png", {13, 3}, drawHandleTop},
        {":/img/common/brvd_skb_mid.png", {13, 7}, drawHandleGrip},
        {":/img/common/brvd_skb_gap.png", {13, 1}, drawHandleGap},
        {":/img/common/brvd_skb_dow.png", {13, 3}, drawHandleBottom},
    };
}

} // namespace Art
