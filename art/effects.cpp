/*
 * Paints the titles, bars, lamps and arrows of the effects and the signal diagram. The diagram
 * comes in layers: a background of 502 by 94 pixels holds what stays, and smaller pictures hold
 * the wiring that depends on the chosen connection. Both use one set of coordinates, with at()
 * moving a smaller picture's corner to the origin, so lines meet across the layers at shared
 * places such as joined and dry. effects() lists the single strips first and then appends those
 * that repeat per effect or colour.
 */
#include "art/look.h"
#include "art/pictures.h"

#include <QPolygonF>

#include <cmath>

// The titles of effects, and the diagram that shows which way the sound takes. It reads from left to right:
// sources, insertion, effects, output.

namespace Art {
namespace {

// Green goes with insertion A, blue with B and orange with the dry line; wire is used from the
// insertion's output on.
constexpr QColor green(112, 224, 80), blue(80, 160, 255), wire(150, 152, 156), dimWire(66, 69, 73);

// Frames: idle, pressed. Categories: the page of the effect is closed, it lies open.
Drawing title(const char* words) {
    // The closure keeps the pointer, not the text, so words must outlive the strip; the string
    // literals passed below do.
    return [=](QPainter& painter, const Frame& frame) {
        const bool isOpen = frame.category == 1;
        const QColor plate = isOpen ? where : buttonOff;
        fillRounded(painter, QRectF(QPointF(), frame.size), 2, frame.index == 1 ? plate.lighter(115) : plate);
        drawText(painter, 8, 10, words, titleFont(), isOpen ? signOnWhere : amber);
    };
}

// The same above the effect's parameters.
Drawing bar(const char* words) {
    return [=](QPainter& painter, const Frame& frame) { title(words)(painter, {0, 1, 1, frame.size}); };
}

// Heights of the lines in the diagram, and where they meet.
constexpr double dry = 20.5, insertionA = 47.5, insertionB = 72.5, chorus = 40.5, reverb = 80.5;
// From left to right: the insertion's output rejoins the dry line, the sends leave it, the effects
// come back to it, and it ends. The halves put a one-pixel line on a single row or column of
// pixels instead of across two.
constexpr double joined = 206.5, sent = 236.5, returned = 431.5, end = 470.5;

// An arrow head whose tip is at the point.
void drawHead(QPainter& painter, const QPointF& tip, const QPointF& direction, const QColor& color) {
    // The direction must have length 1, since the head's size scales with it. For (1, 0) the base
    // corners lie 4 left of the tip and 2.5 above and below it.
    const QPointF aside(-direction.y(), direction.x()), base = tip - 4 * direction;
    painter.setPen(Qt::NoPen);
    painter.setBrush(color);
    painter.drawPolygon(QPolygonF{tip, base + 2.5 * aside, base - 2.5 * aside});
}

void drawLine(QPainter& painter, const QPolygonF& way, const QColor& color) {
    painter.setBrush(Qt::NoBrush);
    painter.setPen(QPen(color, 1, Qt::SolidLine, Qt::SquareCap, Qt::MiterJoin));
    painter.drawPolyline(way);
}

// A line that ends in an arrow.
void drawWay(QPainter& painter, QPolygonF way, const QColor& color) {
    // Needs at least two points, the last two of them apart: the step between them is divided by
    // its length to give the head's direction.
    const QPointF tip = way.last(), step = tip - way[way.size() - 2];
    const QPointF direction = step / std::hypot(step.x(), step.y());
    // The line stops 3 short of the tip while the head is 4 long, so they overlap and the square
    // line end does not blunt the point. The last stretch of a way should therefore be longer than
    // 3.
    way.last() -= 3 * direction;
    drawLine(painter, way, color);
    drawHead(painter, tip, direction, color);
}

void drawBox(QPainter& painter, const QRectF& place, const char* name, const QColor& color) {
    painter.setPen(QPen(color, 1));
    painter.setBrush(well);
    painter.drawRoundedRect(place, 2, 2);
    drawText(painter, place.center().x(), place.center().y() + captionHeight / 2.0, name, captionFont(),
             color, Qt::AlignHCenter);
}

// Chorus and reverb, and what leads from them to the output.
void drawEffects(QPainter& painter) {
    for (const double height : {chorus, reverb})
        drawWay(painter, {{338, height}, {returned, height}, {returned, dry + 1}}, wire);
    // Chorus into reverb: this branches off the chorus output at 352.5, turns back between the
    // boxes and enters reverb at its top edge, 80.5 - 6 = 74.5.
    drawWay(painter, {{352.5, chorus}, {352.5, 69.5}, {315.5, 69.5}, {315.5, reverb - 6}}, wire);
    // The boxes come after the wires and cover their ends: the returns start at 338, the boxes
    // reach to 338.5.
    drawBox(painter, {293.5, chorus - 6, 45, 12}, "CHORUS", orange);
    drawBox(painter, {293.5, reverb - 6, 45, 12}, "REVERB", orange);
    // Starts at joined, as the stretch before it depends on the source and its insertion.
    drawWay(painter, {{joined, dry}, {end, dry}}, wire);
    drawText(painter, end + 4, dry + 3, "OUT", captionFont(), captionGrey);
}

void drawSends(QPainter& painter) {
    for (const double height : {chorus, reverb})
        drawWay(painter, {{sent, dry}, {sent, height}, {293, height}}, wire);
}

void drawScreen(QPainter& painter, const Frame& frame) {
    const QRectF place(QPointF(), frame.size);
    fillRounded(painter, place, 4, panelEdge);
    fillRounded(painter, place.adjusted(1, 1, -1, -1), 3, graphWell);
}

// What all elements, or the drum key, are collected on.
void drawSources(QPainter& painter) {
    drawLine(painter, {{58.5, 6}, {58.5, 88}}, dimWire);
}

void drawNormalVoice(QPainter& painter, const Frame& frame) {
    drawScreen(painter, frame);
    for (int element = 0; element < 8; ++element)
        drawText(painter, 23, 11 + 11 * element, QString::number(element + 1), captionFont(), captionGrey,
                 Qt::AlignHCenter);
    drawSources(painter);
    drawSends(painter);
    drawEffects(painter);
}

// The key's own sends leave the dry line, those of the insertion its output. They meet before the part's.
void drawDrumVoice(QPainter& painter, const Frame& frame) {
    constexpr double met = 250.5;
    drawScreen(painter, frame);
    drawSources(painter);
    for (const double height : {chorus, reverb}) {
        // For chorus the insertion's output goes up from 72.5 to 47.5, for reverb down to 87.5. It
        // reaches met from below and the dry send from above, 7 to either side of the height at
        // which their common arrow leaves.
        drawLine(painter, {{joined, insertionB}, {joined, height + 7}, {met, height + 7}, {met, height - 7}},
                 wire);
        drawLine(painter, {{212.5, dry}, {212.5, height - 7}, {met, height - 7}}, orange);
        drawWay(painter, {{met, height}, {293, height}}, wire);
    }
    drawEffects(painter);
}

void drawAudioInput(QPainter& painter, const Frame& frame) {
    drawScreen(painter, frame);
    drawText(painter, 8, dry + 3, "A/D INPUT", captionFont(), captionGrey);
    drawLine(painter, {{51, dry}, {64, dry}}, orange);
    drawSends(painter);
    drawEffects(painter);
}

void drawNetworkInput(QPainter& painter, const Frame& frame) {
    drawScreen(painter, frame);
    drawText(painter, 8, 35, "NETWORK", captionFont(), captionGrey);
    drawLine(painter, {{52, 44.5}, {58.5, 44.5}, {58.5, dry}, {joined, dry}}, orange);
    drawSends(painter);
    drawEffects(painter);
}

void drawMulti(QPainter& painter, const Frame& frame) {
    drawScreen(painter, frame);
    // The wires are left to drawMultiWires, whose picture at (28, 7) measures 474 by 87 and so
    // reaches the right and lower edges, 502 and 94.
    drawText(painter, 3, dry + 3, "PARTS", captionFont(), captionGrey);
}

// How a part goes through its insertion effects.
enum class Insertion { aIntoB, bIntoA, parallel, off, vocoder, deadVocoder };

void drawInsertionBoxes(QPainter& painter, bool on) {
    drawBox(painter, {132.5, insertionA - 6, 40, 12}, "INS A", on ? green : dimWire);
    drawBox(painter, {132.5, insertionB - 6, 40, 12}, "INS B", on ? blue : dimWire);
}

void drawInsertion(QPainter& painter, Insertion way) {
    using enum Insertion;
    const bool isOn = way != off;
    const double boxes = 132;
    drawLine(painter, {{108, dry}, {joined, dry}}, orange);
    // The two vocoder states share their geometry and differ in colour. Returning early leaves out
    // the boxes of A and B, whose place the vocoder takes.
    if (way == vocoder || way == deadVocoder) {
        const bool lit = way == vocoder;
        drawWay(painter, {{108, insertionA}, {126, insertionA}}, lit ? green : dimWire);
        drawWay(painter, {{108, insertionB}, {114.5, insertionB}, {114.5, 59.5}, {126, 59.5}},
                lit ? blue : dimWire);
        drawBox(painter, {126.5, 43.5, 60, 20}, "VOCODER", lit ? orange : dimWire);
        drawWay(painter, {{187, 53.5}, {joined, 53.5}, {joined, dry + 1}}, lit ? wire : dimWire);
        return;
    }
    const auto toA = [&](const QColor& color) {
        drawWay(painter, {{108, insertionA}, {boxes, insertionA}}, color);
    };
    const auto toB = [&](const QColor& color) {
        drawWay(painter, {{108, insertionB}, {boxes, insertionB}}, color);
    };
    toA(isOn ? green : dimWire);
    toB(isOn ? blue : dimWire);
    const QColor out = isOn ? wire : dimWire;
    // A's output loops back between the boxes at 59.5 and enters B at 69.5, 3 above B's own input,
    // so both arrows show. A then has no way of its own to the dry line; in the other cases, off
    // included, it goes to joined.
    if (way == aIntoB)
        drawWay(painter,
                {{173, insertionA},
                 {184.5, insertionA},
                 {184.5, 59.5},
                 {120.5, 59.5},
                 {120.5, 69.5},
                 {boxes, 69.5}},
                green);
    else
        drawWay(painter, {{173, insertionA}, {joined, insertionA}, {joined, dry + 1}}, out);
    // The mirror image: B enters A at 50.5, 3 below A's own input. With parallel neither output
    // loops, and both climb the same column at joined.
    if (way == bIntoA)
        drawWay(painter,
                {{173, insertionB},
                 {184.5, insertionB},
                 {184.5, 59.5},
                 {120.5, 59.5},
                 {120.5, 50.5},
                 {boxes, 50.5}},
                blue);
    else
        drawWay(painter, {{173, insertionB}, {joined, insertionB}, {joined, dry + 1}}, out);
    drawInsertionBoxes(painter, isOn);
}

// All of an audio input goes through both effects, one after the other.
void drawInputInsertion(QPainter& painter, Insertion way) {
    if (way == Insertion::off) {
        drawLine(painter, {{64, dry}, {joined, dry}}, orange);
        return drawInsertionBoxes(painter, false);
    }
    // Whatever is neither off nor aIntoB is drawn as B first, so parallel and the vocoders must
    // not be passed here.
    const bool aFirst = way == Insertion::aIntoB;
    const double first = aFirst ? insertionA : insertionB, second = aFirst ? insertionB : insertionA;
    const QColor color = aFirst ? green : blue;
    // The dry line breaks off at 88.5 and resumes at joined, because no sound bypasses the effects
    // here.
    drawWay(painter, {{64, dry}, {88.5, dry}, {88.5, first}, {132, first}}, orange);
    drawWay(painter,
            {{173, first}, {184.5, first}, {184.5, 59.5}, {112.5, 59.5}, {112.5, second}, {132, second}},
            color);
    drawWay(painter, {{173, second}, {joined, second}, {joined, dry + 1}}, wire);
    drawInsertionBoxes(painter, true);
}

// Pictures that the diagram puts at a point are drawn in its coordinates.
template <class Draw, class... What>
Drawing at(const QPointF& corner, Draw draw, What... what) {
    // Corner, function and arguments are copied into the closure. With the corner (108, 13), the
    // start of the dry line at (108, 20.5) lands on (0, 7.5).
    return [=](QPainter& painter, const Frame&) {
        painter.translate(-corner);
        draw(painter, what...);
    };
}

void drawWaysIn(QPainter& painter) {
    // The arrows end at 108, where the pictures of drawInsertion begin.
    drawWay(painter, {{64, dry}, {108, dry}}, orange);
    drawWay(painter, {{64, insertionA}, {108, insertionA}}, green);
    drawWay(painter, {{64, insertionB}, {108, insertionB}}, blue);
}

void drawMultiWires(QPainter& painter) {
    drawLine(painter, {{28, dry}, {joined, dry}}, orange);
    drawSends(painter);
    drawEffects(painter);
}

void drawLamp(QPainter& painter, const Frame& frame) {
    fillRounded(painter, QRectF(QPointF(), frame.size).adjusted(0.5, 0.5, -0.5, -0.5), 1.5,
                frame.index == 1 ? orange : buttonOff);
}

// Where the output of an element goes. Frames: elsewhere, here; pale while the element is off.
Drawing outputArrow(const QColor& color, bool on) {
    return [=](QPainter& painter, const Frame& frame) {
        QColor face = frame.index == 1 ? color : buttonOff;
        // The factors are percentages: 260 divides the colour's brightness by 2.6, 150 divides the
        // grey's by 1.5.
        if (!on) face = frame.index == 1 ? face.darker(260) : face.darker(150);
        painter.setPen(Qt::NoPen);
        painter.setBrush(face);
        painter.drawPolygon(QPolygonF{{0, 2}, {6, 2}, {6, 0}, {11, 3.5}, {6, 7}, {6, 5}, {0, 5}});
    };
}

} // namespace

Strips effects() {
    using enum Insertion;
    // Both wire pictures reach the diagram's lower edge: 13 + 81 and 7 + 87 are 94. A corner must
    // match the place where the diagram puts the picture, or the lines no longer meet.
    constexpr QSize screen(502, 94), partWires(109, 81), inputWires(179, 87);
    constexpr QPointF partCorner(108, 13), inputCorner(64, 7);
    Strips all = {
        {":/img/editor/brvd_efc_bak_lcd_normal.png", screen, drawNormalVoice},
        {":/img/editor/brvd_efc_bak_lcd_drum.png", screen, drawDrumVoice},
        {":/img/editor/brvd_efc_bak_lcd_mul_com.png", screen, drawNetworkInput},
        {":/img/editor/brvd_bak_lcd_adtessnet.png", screen, drawAudioInput},
        {":/img/editor/brvd_bak_lcd_mul_com.png", screen, drawMulti},
        {":/img/editor/brvd_efc_lcd_wire_1.png", partWires, at(partCorner, drawInsertion, aIntoB)},
        {":/img/editor/brvd_efc_lcd_wire_2.png", partWires, at(partCorner, drawInsertion, bIntoA)},
        {":/img/editor/brvd_efc_lcd_wire_3.png", partWires, at(partCorner, drawInsertion, parallel)},
        {":/img/editor/brvd_efc_lcd_wire_4.png", partWires, at(partCorner, drawInsertion, off)},
        {":/img/editor/brvd_efc_lcd_wire_9.png", partWires, at(partCorner, drawInsertion, vocoder)},
        {":/img/editor/brvd_efc_lcd_wire_9_off.png", partWires, at(partCorner, drawInsertion, deadVocoder)},
        {":/img/editor/brvd_efc_lcd_wire_6.png", inputWires, at(inputCorner, drawInputInsertion, aIntoB)},
        {":/img/editor/brvd_efc_lcd_wire_7.png", inputWires, at(inputCorner, drawInputInsertion, bIntoA)},
        {":/img/editor/brvd_efc_lcd_wire_8.png", inputWires, at(inputCorner, drawInputInsertion, off)},
        {":/img/editor/brvd_efc_lcd_wire_5.png", {474, 87}, at({28, 7}, drawMultiWires)},
        {":/img/editor/brvd_efc_arw_normal.png", {44, 83}, at({64, 11}, drawWaysIn)},
        {":/img/editor/brvd_efc_arw_tessnet.png",
         {44, 13},
         [](QPainter& p, const Frame&) {
             drawWay(p, {{0, 6.5}, {44, 6.5}}, orange);
         }},
        {":/img/editor/brvd_nsw_efc_lcd.png", {9, 9}, drawLamp, 2},
    };
    struct Effect {
        const char* name;
        const char* title;
        int width;
    };
    // The list's type is deduced from the first entry, so the others need not name it. The title
    // is bound to words, since a binding called title would hide the function called below.
    for (const auto& [name, words, width] : {Effect{"ins_a", "INSERTION A", 138},
                                             {"ins_b", "INSERTION B", 138},
                                             {"voco", "VOCODER", 138},
                                             {"cho", "CHORUS", 284},
                                             {"rev", "REVERB", 284}}) {
        all.push_back(
            {QString(":/img/editor/brvd_nsw_efc_%1.png").arg(name), {width, 13}, title(words), 2, 2});
        all.push_back({QString(":/img/editor/brvd_bar_efc_%1.png").arg(name), {498, 13}, bar(words)});
    }
    for (const bool on : {false, true})
        for (const auto& [name, color] : {std::pair("gre", green), {"blu", blue}, {"ore", orange}})
            all.push_back({QString(":/img/editor/brvd_efc_arw_%1_%2.png").arg(name, on ? "on" : "off"),
                           {11, 7},
                           outputArrow(color, on),
                           2});
    return all;
}

} // namespace Art
