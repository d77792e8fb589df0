/*
 * Collects the strips for tabs, tree items, arrows, state displays and overlaid words of the main
 * window. The functions that return a Drawing bind a word or an item to it, and the drawing later
 * picks its colours from the frame's index or category. Pictures that differ only in a letter or
 * an item come from small tables, which loops at the end turn into strips. The frame numbers given
 * there have to agree with the indices that the drawing functions tell apart.
 */
#include "art/look.h"
#include "art/pictures.h"

// The main window's trees, its panel for mode and connection, and the words it lays over itself.

namespace Art {
namespace {

constexpr QColor elsewhere(166, 168, 172), white(255, 255, 255);

void drawWord(QPainter& painter, const QRectF& place, const char* word, const QFont& font,
              const QColor& color) {
    // The baseline lies half of captionHeight below the middle, so that letters of that height
    // stand centred.
    drawText(painter, place.center().x(), place.center().y() + captionHeight / 2.0, word, font, color,
             Qt::AlignHCenter);
}

QRectF whole(const Frame& frame) {
    return {QPointF(), frame.size};
}

// Frames: another one is chosen, this one is.
Drawing tab(const char* letter) {
    // What is captured is the pointer, not the letters, so callers have to pass text that outlives
    // the drawing, such as a literal.
    return [=](QPainter& painter, const Frame& frame) {
        const bool chosen = frame.index == 1;
        fillRounded(painter, whole(frame), 2, chosen ? where : buttonOff);
        drawWord(painter, whole(frame), letter, buttonFont(), chosen ? signOnWhere : captionGrey);
    };
}

// The tabs of a part's arpeggios. Each frame has another one chosen.
void drawArpeggioTabs(QPainter& painter, const Frame& frame) {
    // The loop draws the whole row in each frame, with frame.count serving as the number of tabs
    // too. A sixth tab would need a wider picture as well as another frame.
    for (int tab = 0; tab < frame.count; ++tab) {
        const bool chosen = tab == frame.index;
        // The first tab is wider and the others follow with a gap of 1: 0 to 61, 62 to 119, 120 to
        // 177, and the fifth from 236 to 293 in a picture 294 wide.
        const QRectF place(tab == 0 ? 0 : 4 + 58 * tab, 1, tab == 0 ? 61 : 57, 13);
        fillRounded(painter, place, 2, chosen ? where : buttonOff);
        // The temporary bytes behind qPrintable live until the end of this statement, which is
        // long enough since drawWord uses them at once.
        drawWord(painter, place, qPrintable(QStringLiteral("ARP%1").arg(tab + 1)), buttonFont(),
                 chosen ? signOnWhere : captionGrey);
    }
}

struct Item {
    const char* name; // of its pictures
    const char* text;
    // Moves the plate to the left edge and makes the picture 8 narrower.
    bool isBelowAnother = false;
    // Such an item never gets a plate. Being chosen shows only in the colour of its text, and only
    // while it is on.
    bool hasItemsBelow = false;
};

// The plate leaves room for the line that leads to it.
Drawing item(const Item& item, bool on) {
    // The copy holds the whole Item, so the drawing doesn't depend on the reference it was made
    // from.
    return [=](QPainter& painter, const Frame& frame) {
        const bool chosen = frame.index == 1;
        // In both cases 7 stay free at the right: 8 + 124 of 139, or 0 + 124 of 131. The widths in
        // navigation() have to change together with these numbers.
        const QRectF plate(item.isBelowAnother ? 0 : 8, 0, 124, 16);
        if (chosen && !item.hasItemsBelow) fillRounded(painter, plate, 2, on ? where : buttonOff);
        QColor color = on ? captionGrey : elsewhere;
        // Text on the orange-red plate needs the dark colour; without a plate the text itself
        // takes that tint. An item that is off keeps its grey even when it is chosen, and only its
        // plate tells.
        if (chosen && on) color = item.hasItemsBelow ? where : signOnWhere;
        QFont font("Brevandi font 8");
        font.setPixelSize(8);
        drawText(painter, item.isBelowAnother ? 12 : 14, 11, item.text, font, color);
    };
}

// The names become parts of the resource paths, so changing one renames two pictures.
constexpr Item items[] = {
    {"general", "GENERAL"},
    {"arp", "ARPEGGIATOR"},
    {"rcv_ctrlset", "RCV CONTROLLER SET"},
    {"ctrlset", "CONTROLLER SET"},
    {"lfo", "LFO"},
    {"effect", "EFFECT"},
    {"osc_pitch", "OSCILLATOR / PITCH"},
    {"filter", "FILTER", false, true},
    {"type_feg", "TYPE / FEG", true},
    {"scale", "SCALE", true},
    {"amp", "AMPLITUDE", false, true},
    {"levpanaeg", "LEVEL / PAN / AEG", true},
    {"lfo_eq", "LFO / EQ"},
    {"mst_fx_eq", "MASTER EFFECT / EQ"},
    {"cont_assi", "CONTROLLER ASSIGN"},
    {"microtun", "MICRO TUNING"},
    {"mulname", "MULTI NAME"},
};

// The drum key's name comes from the window.
constexpr std::pair<const char*, const char*> tabs[] = {
    {"c", "C"}, {"1", "1"}, {"2", "2"},     {"3", "3"}, {"4", "4"}, {"5", "5"},   {"6", "6"},
    {"7", "7"}, {"8", "8"}, {"all", "ALL"}, {"g", "G"}, {"m", "M"}, {"ad", "AD"}, {"drum", ""},
};

// To the left and to the right; orange while the window slides.
void drawSlideArrow(QPainter& painter, const Frame& frame) {
    fillRounded(painter, whole(frame), 3, frame.category == 1 ? orange : buttonOff);
    // With the origin in the middle, the rotation turns the arrow in place. It reaches from 3.5
    // below the middle to 3.5 above it, so it stays centred in either direction.
    painter.translate(frame.size.width() / 2, frame.size.height() / 2);
    // drawArrow points up, and Qt turns clockwise for positive angles: -90 points left, 90 right.
    painter.rotate(frame.index == 0 ? -90 : 90);
    drawArrow(painter, {0, 3.5}, 9, 7, frame.category == 1 ? signOnOrange : sign);
}

void drawViewArrow(QPainter& painter, const Frame& frame) {
    painter.translate(5.5, 6.5);
    // Frame 0 points right and frame 1 down, around the middle of a picture of 11 by 13.
    painter.rotate(frame.index == 0 ? 90 : 180);
    drawArrow(painter, {0, 2.5}, 7, 5, captionGrey);
}

// Frames: idle, up pressed, down pressed.
void drawDrumKeyArrows(QPainter& painter, const Frame& frame) {
    fillRounded(painter, whole(frame), 2, button);
    const auto half = [&](bool up) { return QRectF(0, up ? 0 : 6.5, frame.size.width(), 6.5); };
    // Index 1 lights the upper half and index 2 the lower one. This has to follow the button's
    // plate and precede the arrows, or it would be covered or cover them.
    if (frame.index > 0) painter.fillRect(half(frame.index == 1), orange);
    drawArrow(painter, {14, 5.5}, 6, 3, frame.index == 1 ? signOnOrange : sign);
    // Mirrors the upper arrow around the middle at 6.5: the bases lie at 5.5 and 7.5, the tips at
    // 2.5 and 10.5.
    drawArrow(painter, {14, 7.5}, 6, -3, frame.index == 2 ? signOnOrange : sign);
}

void drawModes(QPainter& painter, const Frame& frame) {
    fillRounded(painter, whole(frame), 3, well);
    drawText(painter, 17, 10, "VOICE", buttonFont(), captionGrey);
    drawText(painter, 72, 10, "MULTI", buttonFont(), captionGrey);
}

// No instrument; it is there; online; synchronizing.
void drawConnection(QPainter& painter, const Frame& frame) {
    struct State {
        const char* word;
        QColor plate, text;
    };
    // The frame's index picks the row, so the order here is the order of frames, and the strip
    // must not have more frames than there are rows. The first two differ only in the brightness
    // of the word.
    const State states[] = {{"OFFLINE", buttonOff, elsewhere},
                            {"OFFLINE", buttonOff, white},
                            {"ONLINE", orange, signOnOrange},
                            {"SYNCHRONIZING", buttonOff, orange}};
    const State& state = states[frame.index];
    fillRounded(painter, whole(frame), 2, state.plate);
    drawWord(painter, whole(frame), state.word, buttonFont(), state.text);
}

// Lies over the title that the page has there.
Drawing title(const char* words) {
    return [=](QPainter& painter, const Frame& frame) {
        // Covers the frame up to its edges, so nothing of what lies below shows between the
        // letters.
        painter.fillRect(whole(frame), panel);
        drawText(painter, 5, 8, words, titleFont(), amber);
    };
}

Drawing editFlag(const char* letter) {
    return [=](QPainter& painter, const Frame& frame) {
        // Gives the corners outside the rounded flag the colour of the panel.
        painter.fillRect(whole(frame), panel);
        fillRounded(painter, whole(frame), 2, orange);
        drawWord(painter, whole(frame), letter, buttonFont(), signOnOrange);
    };
}

Drawing plate(const char* words) {
    return [=](QPainter& painter, const Frame& frame) {
        fillRounded(painter, whole(frame), 4, panel);
        QFont font = titleFont();
        // Enlarges the font of titles from 8 to 14, so the baseline moves to 6 below the middle.
        font.setPixelSize(14);
        drawText(painter, frame.size.width() / 2, frame.size.height() / 2 + 6, words, font, white,
                 Qt::AlignHCenter);
    };
}

} // namespace

Strips navigation() {
    Strips all = {
        {":/img/editor/brvd_bak_arp_tab.png", {294, 15}, drawArpeggioTabs, 5},
        {":/img/sync/brvd_bak_mode_sync.png", {104, 15}, drawModes},
        {":/img/sync/brvd_nsw_on_offline.png", {76, 15}, drawConnection, 4},
        {":/img/center/brvd_psw_inf_slide.png", {25, 25}, drawSlideArrow, 2, 2},
        {":/img/center/brvd_nsw_inf_view.png", {11, 13}, drawViewArrow, 2},
        {":/img/center/brvd_nsw_inf_drumkey_select.png", {28, 13}, drawDrumKeyArrows, 3},
        {":/img/center/brvd_txt_inf_voicecommon.png", {90, 16}, title("VOICE COMMON")},
        {":/img/center/brvd_txt_inf_drumkey.png", {90, 16}, title("DRUM KEY")},
        {":/img/common/brvd_txt_paralocked.png", {320, 40}, plate("OPERATED AT THE INSTRUMENT")},
        {":/img/common/brvd_txt_job.png", {320, 40}, plate("THE INSTRUMENT IS AT WORK")},
        {":/img/common/brvd_txt_please_wait.png", {180, 40}, plate("PLEASE WAIT")},
    };
    // The letter is drawn as a capital but stands in the path in lower case: V belongs to
    // brvd_led_editflag_v_l.png.
    for (const char* letter : {"V", "M", "G", "F"})
        all.push_back({QString(":/img/editor/brvd_led_editflag_%1_l.png").arg(QString(letter).toLower()),
                       {9, 9},
                       editFlag(letter)});
    for (const auto& [name, letter] : tabs)
        all.push_back(
            {QString(":/img/center/brvd_nsw_inf_tab_on_%1.png").arg(name), {28, 13}, tab(letter), 2});
    // Each of the 17 items gets a strip for on and one for off, 34 in all, and each strip has a
    // frame for chosen and one for not chosen.
    for (const bool on : {false, true})
        for (const Item& each : items)
            all.push_back({QString(":/img/center/brvd_txt_inf_%1_%2.png").arg(each.name, on ? "on" : "off"),
                           {each.isBelowAnother ? 131 : 139, 17},
                           item(each, on),
                           2});
    return all;
}

} // namespace Art
