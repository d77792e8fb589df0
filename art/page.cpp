#include "art/page.h"

#include "art/look.h"

#include <QFontMetricsF>
#include <QLinearGradient>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace Art {
namespace {

using Forms::Caption;
using Forms::Control;
using Forms::Ground;
using Forms::Kind;

QRect rectangle(const Control& control, const char* property) {
    const auto named = [&](const Forms::Setting& setting) {
        return !std::strcmp(setting.property, property);
    };
    for (const std::span<const Forms::Setting> settings :
         {control.own.all(), control.family->own.all(), control.family->common}) {
        const auto found = std::ranges::find_if(settings, named);
        if (found != settings.end()) return std::get<QRect>(found->value);
    }
    qFatal("%s has no %s", control.name, property);
}

// The surface of pages and plates.
QLinearGradient ground(const QRectF& place) {
    QLinearGradient light(place.topLeft(), place.bottomLeft());
    light.setColorAt(0, QColor(43, 44, 46));
    light.setColorAt(1, QColor(33, 34, 36));
    return light;
}

void drawPlate(QPainter& painter, const Forms::Section& section) {
    const QRectF place = section.place;
    fillRounded(painter, place, 5, panelEdge);
    painter.setBrush(ground(place));
    painter.drawRoundedRect(place.adjusted(1, 1, -1, -1), 4, 4);
    QFont font("Brevandi font 10");
    font.setPixelSize(10);
    drawText(painter, place.left() + 41, place.top() + 24, section.title, font, sign);
}

void drawSection(QPainter& painter, const Forms::Section& section) {
    const QRectF place = section.place;
    if (section.isPlate) return drawPlate(painter, section);
    if (place.height() > 0) {
        fillRounded(painter, place, 4, panelEdge);
        fillRounded(painter, place.adjusted(1, 1, -1, -1), 3, panel);
    }
    drawText(painter, place.left() + 7, place.top() + 11, section.title, titleFont(), amber);
}

void drawGraph(QPainter& painter, const QRectF& place, const Forms::Scale& scale) {
    fillRounded(painter, place, 2, graphWell);
    for (const Forms::Mark& mark : scale.across) {
        const double x = std::floor(place.left() + mark.at * place.width());
        painter.fillRect(QRectF(x, place.top(), 1, place.height()), graphLine);
        drawText(painter, x + 0.5, place.bottom() + 8, mark.text, captionFont(), scaleGrey, Qt::AlignHCenter);
    }
    for (const Forms::Mark& mark : scale.up) {
        const double y = std::floor(place.bottom() - mark.at * place.height());
        painter.fillRect(QRectF(place.left(), y, place.width(), 1), graphLine);
        drawText(painter, place.left() - 3, y + 3, mark.text, captionFont(), scaleGrey, Qt::AlignRight);
    }
}

void drawGround(QPainter& painter, const Control& control, const QRectF& place) {
    const bool upright = place.height() > place.width();
    switch (Forms::kinds[static_cast<std::size_t>(control.family->kind)].ground) {
    case Ground::field:
        fillRounded(painter, place, 2, well);
        break;
    case Ground::track:
        fillRounded(painter, upright ? place.adjusted(4, 0, -4, 0) : place.adjusted(0, 2, 0, -2),
                    upright ? 1.5 : 3, well);
        break;
    case Ground::graph:
        if (control.family->scale) drawGraph(painter, place, *control.family->scale);
        break;
    case Ground::nothing:
        break;
    }
}

} // namespace

void Page::draw(QPainter& painter) const {
    const QRect whole(QPoint(), m_form.size);
    if (m_form.surface == Forms::Surface::ground) painter.fillRect(whole, ground(whole));
    if (m_form.surface == Forms::Surface::dark) painter.fillRect(whole, QColor(20, 20, 22));

    drawRows(painter, true);
    for (const Forms::Strips& strips : m_form.strips) {
        for (int i = 0; i < strips.number; ++i) {
            painter.save();
            painter.translate(strips.first + QPoint(0, i * strips.distance));
            Page(*strips.form, m_mode).drawRows(painter, i == 0);
            painter.restore();
        }
    }
}

void Page::drawRows(QPainter& painter, bool withCaptions) const {
    for (const Forms::Section& section : m_form.sections) {
        if (section.shown.backgrounds & m_mode) drawSection(painter, section);
    }
    for (const Control* control : controls()) {
        drawGround(painter, *control, visiblePlace(*control));
        if (!withCaptions) continue;
        const QRect caption = captionPlace(*control);
        drawText(painter, caption.left(), caption.bottom() + 1, control->caption.text, captionFont(),
                 captionGrey);
    }
}

std::vector<const Control*> Page::controls() const {
    std::vector<const Control*> shown;
    for (const Control& control : m_form.controls) {
        if (isShown(control)) shown.push_back(&control);
    }
    return shown;
}

QRect Page::visiblePlace(const Control& control) const {
    const Forms::KindOfControl& kind = Forms::kinds[static_cast<std::size_t>(control.family->kind)];
    if (!*kind.seenPlace) return control.family->kind == Kind::text ? besideDial(control) : place(control);
    const QRect seen = rectangle(control, kind.seenPlace).translated(place(control).topLeft());
    // The track of a horizontal slider ends within the outer edges of its handles.
    const bool isLyingTrack = kind.ground == Ground::track && seen.width() > seen.height();
    return isLyingTrack ? seen.adjusted(1, 0, -2, 0) : seen;
}

QRect Page::captionPlace(const Control& control) const {
    const Caption& caption = control.caption;
    if (!*caption.text) return {};
    const QRect place = visiblePlace(control);
    const int width = std::ceil(QFontMetricsF(captionFont()).horizontalAdvance(caption.text));
    if (caption.side == Caption::Side::above) {
        return {place.left() + caption.shift, place.top() - 10, width, captionHeight};
    }
    return {place.left() - caption.shift, place.center().y() - captionHeight / 2, width, captionHeight};
}

bool Page::isShown(const Control& control) const {
    return control.shown.backgrounds & m_mode &&
           (!control.parent || isShown(*m_form.control(control.parent)));
}

QRect Page::place(const Control& control) const {
    if (!control.parent) return control.place;
    return control.place.translated(place(*m_form.control(control.parent)).topLeft());
}

// A text reaches into the frame of the dial that it belongs to. Its field gives way on both sides, so that
// the text stays in the middle.
QRect Page::besideDial(const Control& text) const {
    QRect field = place(text);
    for (const Control& other : m_form.controls) {
        const QRect dial = place(other);
        if (other.family->kind != Kind::dial || !dial.intersects(field)) continue;
        const int overlap = dial.right() + 1 - field.left();
        field.adjust(overlap, 0, -overlap, 0);
    }
    return field;
}

} // namespace Art
