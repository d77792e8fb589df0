/*
 * Draws the diagram of an effect screen from a single EffectRoute. Owners alter the route through
 * changeRoute, which then updates the face; painting only reads it. The kind picks a row of
 * diagrams and decides which sources and knobs appear. Drawing goes from back to front: ground,
 * ways, insertion, sources and at last the knobs.
 */
#include "addons/maineditor/effect/effectconnection.h"

#include "utilities/pictures.h"

#include <QPainter>

#include <algorithm>

namespace {

constexpr QSize diagramSize(502, 94);
constexpr int knobFrames = 21;

QPixmap picture(const char* name) {
    return NS_Utilities::loadPixmap(QStringLiteral(":/img/editor/brvd_%1.png").arg(name));
}

struct Diagram {
    const char* ground;
    const char* ways; // into the insertion
    QPoint waysAt;
    QPoint insertionAt;
    int partKnobs; // where the sends of the part stand; -1 where there are none
};

// EffectRoute::Kind is the index into this table, so the rows must keep its order and a new kind
// needs a row at its place. The last two rows have no insertion position, as insertionPicture
// returns null for their kinds.
constexpr Diagram diagrams[] = {
    {"efc_bak_lcd_normal", "efc_arw_normal", {64, 11}, {108, 13}, 243},
    {"efc_bak_lcd_drum", "efc_arw_normal", {64, 11}, {108, 13}, 258},
    {"bak_lcd_adtessnet", nullptr, {}, {64, 7}, 243},
    {"efc_bak_lcd_mul_com", "efc_arw_tessnet", {8, 38}, {}, 243},
    {"bak_lcd_mul_com", "efc_lcd_wire_5", {28, 7}, {}, -1},
};

// Null means that there is no insertion to draw. The switch counts before the connection: a voice
// with insertionIsOn false gets efc_lcd_wire_4 even if its connection is vocoder. A voice
// connection without a case of its own, such as parallel, ends at efc_lcd_wire_3.
const char* insertionPicture(const EffectRoute& route) {
    using enum EffectRoute::Connection;
    switch (route.kind) {
    case EffectRoute::normalVoice:
    case EffectRoute::drumVoice:
        if (!route.insertionIsOn) return "efc_lcd_wire_4";
        if (route.connection == vocoder) return route.hasVocoder ? "efc_lcd_wire_9" : "efc_lcd_wire_9_off";
        return route.connection == aIntoB   ? "efc_lcd_wire_1"
               : route.connection == bIntoA ? "efc_lcd_wire_2"
                                            : "efc_lcd_wire_3";
    case EffectRoute::audioInput:
        if (!route.insertionIsOn) return "efc_lcd_wire_8";
        // Only bIntoA has a picture of its own here; the other connections share efc_lcd_wire_6.
        return route.connection == bIntoA ? "efc_lcd_wire_7" : "efc_lcd_wire_6";
    default:
        return nullptr;
    }
}

void drawFrameOf(QPainter& painter, const QPoint& at, const QPixmap& strip, int frame, int frames) {
    // The strip counts as one column with its frames as rows, so the frame number is the row.
    NS_Utilities::drawPartialPixmap(painter, {0, frame}, strip, {1, frames}, &at);
}

void drawSource(QPainter& painter, const EffectRoute::Source& source, int y, int arrowX) {
    constexpr const char* colours[] = {"ore", "gre", "blu"};
    drawFrameOf(painter, {5, y}, picture("nsw_efc_lcd"), source.isOn ? 1 : 0, 2);
    // The clamp keeps the index within the three colours: an output of 5 is drawn like 2, and -1
    // like 0.
    const QByteArray arrow =
        QByteArray("efc_arw_") + colours[std::clamp(source.output, 0, 2)] + (source.isOn ? "_on" : "_off");
    drawFrameOf(painter, {arrowX, y + 1}, picture(arrow), 1, 2);
}

void drawKeyName(QPainter& painter, const QString& name) {
    QFont font("Brevandi font 7 Reg");
    font.setPixelSize(7);
    painter.setFont(font);
    painter.setPen(QColor(255, 102, 0));
    painter.drawText(QRect(18, 4, 21, 9), Qt::AlignLeft | Qt::AlignVCenter, name);
}

} // namespace

EffectConnection::EffectConnection(QWidget* parent) : CBgFrame(parent) {
    setObjectName("EffectConnection");
    resize(diagramSize);
}

void EffectConnection::repaintScreenPrimitive(QPainter& painter) {
    const EffectRoute& route = m_route;
    const Diagram& diagram = diagrams[route.kind];
    painter.drawPixmap(0, 0, picture(diagram.ground));
    if (diagram.ways) painter.drawPixmap(diagram.waysAt, picture(diagram.ways));
    if (const char* insertion = insertionPicture(route))
        painter.drawPixmap(diagram.insertionAt, picture(insertion));

    // The rows are 11 pixels apart, from y 4 for the first element to 4 + 11 * 7 = 81 for the
    // eighth.
    if (route.kind == EffectRoute::normalVoice)
        for (int element = 0; element < 8; ++element)
            drawSource(painter, route.elements[element], 4 + 11 * element, 32);
    if (route.kind == EffectRoute::drumVoice) {
        drawSource(painter, route.drumKey, 4, 41);
        drawKeyName(painter, route.drumKeyName);
    }

    const QPixmap level = picture("efc_knb_left"), pan = picture("efc_knb_center");
    const auto knob = [&](const QPoint& at, int value, const QPixmap& strip) {
        // Spreads 0 to 127 over the frames 0 to 20. 64 gives 64 * 21 / 128 = 10, the middle one,
        // and 127 gives 20; dividing by 128 keeps the highest value below knobFrames.
        drawFrameOf(painter, at, strip, std::clamp(value, 0, 127) * knobFrames / 128, knobFrames);
    };
    if (route.kind == EffectRoute::drumVoice) {
        knob({217, 27}, route.keyToChorus, level);
        knob({217, 67}, route.keyToReverb, level);
        knob({230, 41}, route.insertionToChorus, level);
        knob({230, 81}, route.insertionToReverb, level);
    }
    // A multi has -1 here, which leaves out both sends of the part.
    if (diagram.partKnobs >= 0) {
        knob({diagram.partKnobs, 34}, route.partToChorus, level);
        knob({diagram.partKnobs, 74}, route.partToReverb, level);
    }
    // These five stand at the same places for every kind, so each ground picture has to leave room
    // for them there.
    knob({346, 54}, route.chorusToReverb, level);
    knob({363, 34}, route.chorusReturn, level);
    knob({387, 34}, route.chorusPan, pan);
    knob({363, 74}, route.reverbReturn, level);
    knob({387, 74}, route.reverbPan, pan);
}
