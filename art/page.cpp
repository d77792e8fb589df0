/*
 * Paints the still background of a form: its surface, then its sections, then the grounds of its
 * controls and their captions. This order matters, since later steps lie over earlier ones. The
 * public methods differ in how much of that they draw and in the colour of captions. Sections,
 * backgrounds and repeated strips are selected by m_mode, whose bits are compared with the masks
 * in the form. For effects, the places of texts are collected first, so that the panel's drawing
 * can step back around them.
 */
#include "art/page.h"

#include "art/look.h"
#include "art/panels.h"
#include "widgets/pianokeys.h"

#include <bit>
#include <cmath>
#include <set>

namespace Art {
namespace {

using Forms::Control;
using Forms::Ground;
using Forms::Kind;
using Forms::lightOf;

void drawPlate(QPainter& painter, const Forms::Section& section) {
    const QRectF place = section.place;
    fillRounded(painter, place, 5, panelEdge);
    // fillRounded has left the painter without a pen, so this second shape has no outline, and 1
    // of the edge's colour stays visible around it.
    painter.setBrush(lightOf(place));
    painter.drawRoundedRect(place.adjusted(1, 1, -1, -1), 4, 4);
    drawText(painter, place.left() + 41, place.top() + 24, section.title, headingFont(), sign);
}

void drawTab(QPainter& painter, const Forms::Section& section) {
    const bool chosen = section.look == Forms::Section::Look::chosenTab;
    const QRectF place = section.place;
    painter.save();
    painter.setClipRect(place, Qt::IntersectClip);
    // The shape begins 4 above the tab, and the clip cuts that part off. With a radius of 4, the
    // upper corners thus become square and only the lower ones are round.
    fillRounded(painter, place.adjusted(0, -4, 0, 0), 4, chosen ? where : buttonOff); // hangs from the page
    painter.restore();
    drawText(painter, place.center().x(), place.center().y() + 3.5, section.title, titleFont(),
             chosen ? signOnWhere : captionGrey, Qt::AlignHCenter);
}

void drawSection(QPainter& painter, const Forms::Section& section) {
    using enum Forms::Section::Look;
    const QRectF place = section.place;
    if (section.look == plate) return drawPlate(painter, section);
    if (section.look == field) return fillRounded(painter, place, 2, well);
    if (section.look == tab || section.look == chosenTab) return drawTab(painter, section);
    // A section without height consists of its title alone.
    if (place.height() > 0) {
        fillRounded(painter, place, 4, panelEdge);
        fillRounded(painter, place.adjusted(1, 1, -1, -1), 3, Art::panel);
        // The well of a list keeps 30 free at the top for what stands above it, and 19 at the
        // right against 5 at the left.
        if (section.look == list) fillRounded(painter, place.adjusted(5, 30, -19, -5), 2, well);
    }
    drawText(painter, place.left() + 7, place.top() + 11, section.title, titleFont(), amber);
}

void drawKeys(QPainter& painter, const Control& control, const QPointF& corner) {
    // A control on this ground has to have all five settings read here, with exactly these types:
    // std::get accepts no other type than the one that is stored.
    const auto number = [&](const char* property) {
        return std::get<int>(*Forms::settingOf(control, property));
    };
    const auto size = [&](const char* property) {
        return std::get<QSize>(*Forms::settingOf(control, property));
    };
    const PianoKeys keys{number("noteNumMin"), number("noteNumMax"), number("octaveWidth"),
                         size("whiteKeySize"), size("blackKeySize")};
    const auto draw = [&](QRectF key, const QColor& edge, const QColor& face) {
        // Keys are measured from the corner of the keyboard, so each one moves to where the
        // control lies on the page.
        key.translate(corner);
        painter.fillRect(key, edge);
        painter.fillRect(key.adjusted(1, 1, -1, -1), face);
    };
    constexpr QColor whiteEdge(60, 60, 62), blackEdge(20, 20, 22), black(38, 39, 42), white(214, 216, 219);
    // White keys come first and reach up to the top, so that the black ones of the second loop can
    // lie over them.
    for (int note = keys.lowest; note <= keys.highest; ++note) {
        const QRect lower = keys.key(note).lower;
        // The bottom of a QRect is its last row, not its edge. A height of bottom() + 3 therefore
        // ends 2 below the key: a last row of 30 gives 33 rather than 31.
        if (!lower.isEmpty())
            draw(QRect(lower.left(), 0, lower.width(), lower.bottom() + 3), whiteEdge, white);
    }
    for (int note = keys.lowest; note <= keys.highest; ++note)
        if (PianoKeys::isBlack(note)) draw(keys.key(note).upper, blackEdge, black);
}

void drawGraph(QPainter& painter, const QRectF& place, const Forms::Scale& scale) {
    Forms::drawGraphGround(painter, place, scale);
    for (const Forms::Mark& mark : scale.across) {
        // Marks are parts of the width from 0 to 1. Rounding down and adding 0.5 centres the text
        // on the middle of a unit: a mark at 60.5 is labelled around 60.5, one at 60.9 too.
        const double x = std::floor(place.left() + mark.at * place.width());
        drawText(painter, x + 0.5, place.bottom() + 8, mark.text, captionFont(), scaleGrey, Qt::AlignHCenter);
    }
    for (const Forms::Mark& mark : scale.up) {
        // Parts of the height count from the bottom, while y grows downwards.
        const double y = std::floor(place.bottom() - mark.at * place.height());
        drawText(painter, place.left() - 3, y + 3, mark.text, captionFont(), scaleGrey, Qt::AlignRight);
    }
}

void drawGround(QPainter& painter, const Control& control, const QRectF& place) {
    const bool upright = place.height() > place.width();
    // The kind is used as an index, so the table of kinds has to keep the order of the
    // enumeration.
    switch (Forms::kinds[static_cast<std::size_t>(control.family->kind)].ground) {
    case Ground::field:
        fillRounded(painter, place, 2, well);
        break;
    case Ground::track:
        if (Forms::settingOf(control, "stripPixmap")) break; // it shows its track itself
        // The track is narrower than its control: 4 less at each side when upright, 2 less above
        // and below when lying. A square counts as lying.
        fillRounded(painter, upright ? place.adjusted(4, 0, -4, 0) : place.adjusted(0, 2, 0, -2),
                    upright ? 1.5 : 3, well);
        break;
    case Ground::graph:
        if (control.family->scale) drawGraph(painter, place, *control.family->scale);
        break;
    case Ground::keys:
        drawKeys(painter, control, place.topLeft());
        break;
    case Ground::nothing:
        break;
    }
}

} // namespace

void Page::drawSurface(QPainter& painter) const {
    const QRect whole(QPoint(), m_form.size);
    if (m_form.surface == Forms::Surface::ground) painter.fillRect(whole, lightOf(whole));
    if (m_form.surface == Forms::Surface::dark) painter.fillRect(whole, QColor(20, 20, 22));
    // The number of the lowest bit set in m_mode is the index of the background: mode 1 takes the
    // first, mode 4 the third. A mode of 0 has no such bit and must not get here.
    if (m_form.surface == Forms::Surface::effect)
        drawPanelGround(painter, m_form.backgrounds[std::countr_zero(m_mode)].path, texts());
}

// The result goes to drawPanelGround, which thins its lines around these places. Names are given
// relative to their control and are moved onto the page first.
std::vector<QRectF> Page::texts() const {
    std::vector<QRectF> all;
    for (const Control* control : controls()) {
        if (*control->caption.text) all.emplace_back(captionPlace(*control));
        if (const Forms::Setting::Value* names = Forms::settingOf(*control, "namePlaces")) {
            for (const QRect& name : std::get<Forms::Places>(*names))
                all.emplace_back(name.translated(control->place.topLeft()));
        }
    }
    return all;
}

void Page::drawBare(QPainter& painter) const {
    drawSurface(painter);
    // A copy, so that clearing the title doesn't touch the form.
    for (Forms::Section section : m_form.sections) {
        section.title = "";
        // A section shows when its mask shares a bit with the mode: a mask of 6 shows in modes 2
        // and 4, but not in 1.
        if (section.shown.backgrounds & m_mode) drawSection(painter, section);
    }
}

void Page::draw(QPainter& painter) const {
    drawSurface(painter);
    drawRows(painter, Captions::normal);
    // A strip is another form that is repeated downwards. It is drawn as a page of its own in the
    // same mode, but through drawRows, so it doesn't paint a surface over this one.
    for (const Forms::Strips& strips : m_form.strips) {
        if (!(strips.shown.backgrounds & m_mode)) continue;
        for (int i = 0; i < strips.number; ++i) {
            painter.save();
            // Each strip is placed from the first one: with a distance of 20, the third lies 40
            // lower. Saving and restoring keeps the offsets from adding up.
            painter.translate(strips.first + QPoint(0, i * strips.distance));
            // Captions of strips stand above the first one only.
            Page(*strips.form, m_mode).drawRows(painter, i == 0 ? Captions::normal : Captions::none);
            painter.restore();
        }
    }
}

// Leaves out the repeated strips and differs from draw otherwise only in the colour of captions.
void Page::drawGreyed(QPainter& painter) const {
    drawSurface(painter);
    drawRows(painter, Captions::greyed);
}

void Page::drawRows(QPainter& painter, Captions captions) const {
    const QColor color = captions == Captions::greyed ? greyedCaption : captionGrey;
    for (const Forms::Section& section : m_form.sections) {
        if (section.shown.backgrounds & m_mode) drawSection(painter, section);
    }
    std::set<std::pair<int, int>> written; // controls that take turns at a place have one caption
    for (const Control* control : controls()) {
        drawGround(painter, *control, visiblePlace(*control));
        // The ground is drawn by now, so strips without captions still get their fields and
        // tracks.
        if (captions == Captions::none) continue;
        const int baseline = captionPlace(*control).bottom() + 1;
        for (const Text& caption : captionTexts(*control))
            if (written.insert({caption.x, baseline}).second)
                drawText(painter, caption.x, baseline, caption.text, captionFont(), color);
    }
}

} // namespace Art
