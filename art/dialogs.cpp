/*
 * Ties the picture paths of the dialogs to sizes and to functions that paint them. dialogs() only
 * builds this table; a drawing runs later, with a painter and a frame whose index chooses the
 * colour or the content. The functions that take a length or a text return a lambda that carries
 * it along, and the others are entered in the table directly.
 */
#include "art/look.h"
#include "art/pictures.h"

// What the dialogs show beside their pages and buttons: arrows, bars and messages.

namespace Art {
namespace {

// An arrow from the left end to the right, or back. Frames: dim, orange.
Drawing arrow(double length, bool toRight) {
    return [=](QPainter& painter, const Frame& frame) {
        const QColor color = frame.index == 1 ? orange : button;
        // The head is as high as the picture, but at most 11 pixels: 11 in a picture 17 high, 7 in
        // one 7 high.
        const double middle = frame.size.height() / 2, head = std::min(frame.size.height(), 11.0);
        // Mirrors the painter within the arrow's length, so x becomes length - x and the code
        // below draws both directions. With a length of 58 in a picture 76 wide, both arrows keep
        // to the left and leave 18 pixels free.
        if (!toRight) {
            painter.translate(length, 0);
            painter.scale(-1, 1);
        }
        // The shaft ends a little past the point where the head is placed, so no gap shows between
        // them: with length 58 and head 11 it ends at 50.3, and the head is placed at 49.2.
        painter.fillRect(QRectF(0, middle - 1.5, length - head * 0.7, 3), color);
        painter.translate(length - head * 0.8, middle);
        painter.rotate(90);
        drawArrow(painter, {}, head, head * 0.8, color);
    };
}

void drawEdge(QPainter& painter, const Frame& frame) {
    painter.setPen(QPen(panelEdge, 1));
    painter.setBrush(Qt::NoBrush);
    painter.drawRect(QRectF(QPointF(), frame.size).adjusted(0.5, 0.5, -0.5, -0.5));
}

QFont messageFont(int size) {
    // The size is part of the family's name, so each size asks for a font of its own.
    QFont font(QString("Brevandi font %1").arg(size));
    font.setPixelSize(size);
    return font;
}

void drawMiddle(QPainter& painter, const Frame& frame, const char* text, const QFont& font,
                const QColor& color) {
    // The text goes 0.36 of its size below the middle, so that letters standing on that line look
    // centred: in a bar 35 high with size 10 that is 17.5 + 3.6 = 21.1.
    drawText(painter, frame.size.width() / 2, frame.size.height() / 2 + font.pixelSize() * 0.36, text, font,
             color, Qt::AlignHCenter);
}

// Frames: before, during and after a transfer. There is no bar before; later it and its text show through.
void drawBar(QPainter& painter, const Frame& frame) {
    if (frame.index == 0) return;
    drawEdge(painter, frame);
    if (frame.index == 2) drawMiddle(painter, frame, "COMPLETE", messageFont(10), sign);
}

// The lambda keeps only the pointer, so the text has to live as long as the drawing; the string
// literals in dialogs() do.
Drawing message(const char* text) {
    return [=](QPainter& painter, const Frame& frame) {
        drawMiddle(painter, frame, text, messageFont(8), where);
    };
}

Drawing barMessage(const char* text) {
    return [=](QPainter& painter, const Frame& frame) {
        drawEdge(painter, frame);
        drawMiddle(painter, frame, text, messageFont(10), where);
    };
}

// Frames: off, on.
void drawLight(QPainter& painter, const Frame& frame) {
    painter.setPen(Qt::NoPen);
    painter.setBrush(frame.index == 1 ? orange : button);
    painter.drawEllipse(QRectF(QPointF(), frame.size).adjusted(0.5, 0.5, -0.5, -0.5));
}

// Around a button that stands 2 pixels further in.
void drawRing(QPainter& painter, const Frame& frame) {
    painter.setPen(QPen(amber, 1.5));
    // Without this the ring would be filled with whatever brush the painter had.
    painter.setBrush(Qt::NoBrush);
    // The pen is 1.5 wide and runs 1 pixel inside the edge, so it covers 0.25 to 1.75 and stays
    // clear of the button that begins at 2.
    painter.drawRoundedRect(QRectF(QPointF(), frame.size).adjusted(1, 1, -1, -1), 4, 4);
}

// Frames: idle, pressed.
void drawCross(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    fillRounded(painter, place, 3, frame.index == 1 ? orange : buttonOff);
    painter.setPen(QPen(frame.index == 1 ? signOnOrange : sign, 2, Qt::SolidLine, Qt::RoundCap));
    // In the picture of 21 by 21 this leaves a square of 8 by 8 in the middle; the round caps
    // reach 1 pixel beyond its corners.
    const QRectF cross = place.adjusted(6.5, 6.5, -6.5, -6.5);
    painter.drawLine(cross.topLeft(), cross.bottomRight());
    painter.drawLine(cross.topRight(), cross.bottomLeft());
}

void drawMultiName(QPainter& painter, const Frame& frame) {
    // Fills the whole picture first, so nothing behind it shows through.
    painter.fillRect(QRectF(QPointF(), frame.size), panel);
    drawText(painter, 0, 8, "MULTI NAME", captionFont(), captionGrey);
}

} // namespace

// The last number in a row counts the frames that its drawing tells apart by index. Rows without
// one use drawings that ignore the index. A drawing that gets another frame needs its number
// raised here as well.
Strips dialogs() {
    // line is for the small messages without a border, bar for the framed ones and the three
    // transfer bars, which thus cover the same area.
    constexpr QSize line(406, 16), bar(571, 35);
    return {
        {":/img/brvd_nsw_set_icon_r.png", {76, 17}, arrow(58, true), 2},
        {":/img/brvd_nsw_set_icon_l.png", {76, 17}, arrow(58, false), 2},
        {":/img/brvd_arw_r_set.png", {23, 7}, arrow(23, true), 2},
        {":/img/brvd_arw_l_set.png", {23, 7}, arrow(23, false), 2},
        {":/img/lower/brvd_led_key.png", {6, 6}, drawLight, 2},
        {":/img/common/brvd_nsw_close.png", {21, 21}, drawCross, 2},
        {":/img/brvd_bak_enter.png", {45, 21}, drawRing},
        {":/img/brvd_txt_multiname.png", {54, 10}, drawMultiName},

        {":/img/brvd_bar_sending.png", bar, drawBar, 3},
        {":/img/brvd_bar_receiving.png", bar, drawBar, 3},
        {":/img/brvd_bar_sync_rato.png", bar, drawBar, 3},
        {":/img/brvd_bar_alert_bulk.png", bar,
         barMessage("No answer. Check the cable, the power and the device number.")},
        {":/img/brvd_bar_alert_sync.png", bar,
         barMessage("The transfer broke off. Press Start to try again.")},
        {":/img/brvd_bar_alert_firm.png", bar,
         barMessage("This editor doesn't know the firmware of the instrument.")},
        {":/img/brvd_bar_alert_port.png", bar,
         barMessage("The MIDI ports can't be opened. Check the cable and other programs.")},
        {":/img/brvd_bar_alert_incorrect.png", bar,
         barMessage("Another instrument has answered. Choose the ports of a Sonorak.")},

        {":/img/brvd_txt_alert_setup.png", line,
         message("The chosen instrument isn't connected. Connect it and switch it on, or choose another.")},
        {":/img/brvd_txt_alert_2_setup.png", line,
         message("No instrument is chosen. Connect one by USB and switch it on.")},
        {":/img/brvd_txt_alert_bulk.png", line, message("The editor is offline. Go online first.")},
        {":/img/brvd_txt_alert_2_bulk.png", line,
         message("The instrument is in another mode. Only voices and favorites can be transferred.")},
    };
}

} // namespace Art
