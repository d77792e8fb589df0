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

// The cap of a slider that lies, with lines for the thumb on it.
void drawCap(QPainter& painter, const QRectF& place) {
    fillRounded(painter, place, 1.5, cap);
    painter.fillRect(QRectF(std::floor(place.center().x()), place.top() + 1, 1, place.height() - 2), grip);
}

// A whole slider in one frame for each of its values.
Drawing level(int capWidth, double capHeight, bool greyed = false) {
    return [=](QPainter& painter, const Frame& frame) {
        const double width = frame.size.width(), middle = frame.size.height() / 2;
        const double left = std::round((width - capWidth) * frame.index / (frame.count - 1));
        const double line = std::fmod(frame.size.height(), 2) == 1 ? 3 : 4; // on whole pixels
        fillRounded(painter, {0, middle - line / 2 - 1, width, line + 2}, 2.5, well);
        fillRounded(painter, {1, middle - line / 2, left + capWidth / 2.0, line}, 1.5,
                    greyed ? scaleGrey : orange);
        drawCap(painter, {left, middle - capHeight / 2, double(capWidth), capHeight});
        if (greyed) grey(painter);
    };
}

// A switch whose cap slides from name to name.
void drawSwitch(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    fillRounded(painter, place, 3, well);
    const double width = (place.width() - 2) / frame.count;
    drawCap(painter, {1 + width * frame.index, 1, width, place.height() - 2});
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
        {":/img/common/brvd_sld_level_all.png", {52, 9}, level(7, 9), 128},
        {":/img/owah_sld.png", {75, 10}, level(13, 10), 128},
        {":/img/owah_sld_dis.png", {75, 10}, level(13, 10, true), 128},
        {":/img/orev_sld.png", {64, 14}, level(9, 10), 128},
        {":/img/comn_ssw_2.png", {28, 12}, drawSwitch, 2},
        {":/img/comn_ssw_3.png", {35, 13}, drawSwitch, 3},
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
