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
using Forms::Kind;

QRect rectangle(const Control& control, const char* property) {
    const auto named = [&](const Forms::Setting& setting) {
        return !std::strcmp(setting.property, property);
    };
    for (const std::span<const Forms::Setting> settings :
         {control.family->own.all(), control.family->common}) {
        const auto found = std::ranges::find_if(settings, named);
        if (found != settings.end()) return std::get<QRect>(found->value);
    }
    qFatal("%s has no %s", control.name, property);
}

void drawSection(QPainter& painter, const Forms::Section& section) {
    const QRectF place = section.place;
    fillRounded(painter, place, 4, panelEdge);
    fillRounded(painter, place.adjusted(1, 1, -1, -1), 3, panel);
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

void drawWell(QPainter& painter, const Control& control, const QRectF& place) {
    switch (control.family->kind) {
    case Kind::text:
    case Kind::list:
    case Kind::nameEditor:
        fillRounded(painter, place, 2, well);
        break;
    case Kind::rangeSlider:
        fillRounded(painter, place.adjusted(0, 2, 0, -2), 3, well);
        break;
    case Kind::fader:
        fillRounded(painter, place.adjusted(4, 0, -4, 0), 1.5, well);
        break;
    case Kind::threeBandEq:
    case Kind::velocitySense:
        drawGraph(painter, place, *control.family->scale);
        break;
    case Kind::dial:
    case Kind::onOff:
    case Kind::label:
    case Kind::frame:
        break;
    }
}

} // namespace

void Page::draw(QPainter& painter) const {
    QLinearGradient ground(0, 0, 0, m_form.size.height());
    ground.setColorAt(0, QColor(43, 44, 46));
    ground.setColorAt(1, QColor(33, 34, 36));
    painter.fillRect(QRect(QPoint(), m_form.size), ground);

    for (const Forms::Section& section : m_form.sections) {
        if (section.shown.backgrounds & m_mode) drawSection(painter, section);
    }
    for (const Control* control : controls()) {
        drawWell(painter, *control, visiblePlace(*control));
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
    const QPoint origin = place(control).topLeft();
    switch (control.family->kind) {
    case Kind::text:
        return besideDial(control);
    case Kind::list:
        return rectangle(control, "selectRect").translated(origin);
    case Kind::fader:
        return rectangle(control, "entireSliderSize").translated(origin);
    case Kind::rangeSlider:
        return rectangle(control, "entireSliderSize").adjusted(1, 0, -2, 0).translated(origin);
    case Kind::threeBandEq:
        return rectangle(control, "graphArea").translated(origin);
    default:
        return place(control);
    }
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
