#include "widgets/forms/layout.h"

#include "utilities/lines.h"

#include <QFontMetricsF>
#include <QPainter>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace Forms {
namespace {

template <class Value>
Value required(const Control& control, const char* property) {
    const Setting::Value* value = settingOf(control, property);
    if (!value) qFatal("%s has no %s", control.name, property);
    return std::get<Value>(*value);
}

const KindOfControl& kindOf(const Control& control) {
    return kinds[static_cast<std::size_t>(control.family->kind)];
}

int widthOf(const QString& text) {
    return std::ceil(QFontMetricsF(captionFont()).horizontalAdvance(text));
}

} // namespace

const Setting::Value* settingOf(const Control& control, const char* property) {
    for (const std::span<const Setting> settings :
         {control.own.all(), control.family->own.all(), control.family->common}) {
        for (const Setting& setting : settings) {
            if (!std::strcmp(setting.property, property)) return &setting.value;
        }
    }
    return nullptr;
}

QLinearGradient lightOf(const QRectF& place) {
    QLinearGradient light(place.topLeft(), place.bottomLeft());
    light.setColorAt(0, QColor(43, 44, 46));
    light.setColorAt(1, QColor(33, 34, 36));
    return light;
}

void drawGraphGround(QPainter& painter, const QRectF& place, const Scale& scale) {
    constexpr QColor line(32, 44, 38);
    painter.setPen(Qt::NoPen);
    painter.setBrush(graphWell);
    painter.drawRoundedRect(place, 2, 2);
    for (const Mark& mark : scale.across)
        NS_Utilities::fillLine(
            painter, {std::floor(place.left() + mark.at * place.width()), place.top(), 1, place.height()},
            line);
    for (const Mark& mark : scale.up)
        NS_Utilities::fillLine(
            painter, {place.left(), std::floor(place.bottom() - mark.at * place.height()), place.width(), 1},
            line);
}

QFont captionFont() {
    QFont font("Brevandi font 7 Reg");
    font.setPixelSize(7);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

std::vector<const Control*> Layout::controls() const {
    std::vector<const Control*> shown;
    for (const Control& control : m_form.controls) {
        if (isShown(control)) shown.push_back(&control);
    }
    return shown;
}

QRect Layout::visiblePlace(const Control& control) const {
    const KindOfControl& kind = kindOf(control);
    if (control.family->kind == Kind::text) return besideDial(control);
    if (const Setting::Value* start = settingOf(control, "startButtonPoint")) {
        const QPoint edge = std::get<QPoint>(*start); // around a row of buttons
        return place(control).adjusted(edge.x(), edge.y(), -edge.x(), -edge.y());
    }
    if (!*kind.seenPlace) return place(control);
    const QRect seen = required<QRect>(control, kind.seenPlace).translated(place(control).topLeft());
    // The track of a horizontal slider ends within the outer edges of its handles.
    const bool isLyingTrack = kind.ground == Ground::track && seen.width() > seen.height();
    return isLyingTrack ? seen.adjusted(1, 0, -2, 0) : seen;
}

QRect Layout::groundPlace(const Control& control) const {
    const Ground ground = kindOf(control).ground;
    const Scale* scale = control.family->scale;
    if (ground == Ground::nothing || (ground == Ground::graph && !scale)) return {};
    QRect place = visiblePlace(control);
    if (ground != Ground::graph) return place;
    int left = 0, below = 0, aside = 0;
    for (const Mark& mark : scale->up) left = std::max(left, widthOf(mark.text) + 3);
    for (const Mark& mark : scale->across) {
        if (*mark.text) below = 10;
        aside = std::max(aside, widthOf(mark.text) / 2);
    }
    return place.adjusted(-std::max(left, aside), 0, aside, below);
}

std::vector<Layout::Text> Layout::captionTexts(const Control& control) const {
    const Caption& caption = control.caption;
    if (!*caption.text) return {};
    if (caption.side == Caption::Side::around || caption.side == Caption::Side::upTo) {
        const int width = widthOf(caption.text);
        const int before = caption.side == Caption::Side::upTo ? width : width / 2;
        return {{caption.place.x() - before, caption.text}};
    }
    const QRect seen = visiblePlace(control);
    const QStringList texts = QString(caption.text).split(';');
    if (texts.size() == 1) {
        const int shift = caption.side == Caption::Side::above ? caption.shift : -caption.shift;
        return {{seen.left() + shift, texts.front()}};
    }
    // One in the middle above each button.
    const int distance = required<int>(control, "buttonInterval");
    const int buttonWidth = seen.width() - static_cast<int>(texts.size() - 1) * distance;
    const int first = seen.left() + buttonWidth / 2;
    std::vector<Text> all;
    for (const QString& text : texts)
        all.push_back({first + static_cast<int>(all.size()) * distance - widthOf(text) / 2, text});
    return all;
}

QRect Layout::captionPlace(const Control& control) const {
    const std::vector<Text> texts = captionTexts(control);
    if (texts.empty()) return {};
    const QRect seen = visiblePlace(control);
    const int left = texts.front().x, right = texts.back().x + widthOf(texts.back().text);
    constexpr int gap = 2; // so near that it can't belong to what stands above it
    int top = seen.top() - captionHeight - gap;
    if (!control.caption.place.isNull())
        top = control.caption.place.y();
    else if (control.caption.side == Caption::Side::before)
        top = seen.center().y() - captionHeight / 2;
    else if (m_form.surface == Surface::row)
        top = -8;
    return {left, top, right - left, captionHeight};
}

bool Layout::isShown(const Control& control) const {
    return control.shown.backgrounds & m_mode &&
           (!control.parent || isShown(*m_form.control(control.parent)));
}

QRect Layout::place(const Control& control) const {
    if (!control.parent) return control.place;
    return control.place.translated(place(*m_form.control(control.parent)).topLeft());
}

// A text reaches into the frame of the dial that it belongs to. Its field gives way on both sides, so that
// the text stays in the middle.
QRect Layout::besideDial(const Control& text) const {
    QRect field = place(text);
    for (const Control& other : m_form.controls) {
        const QRect dial = place(other);
        if (other.family->kind != Kind::dial || !isShown(other) || !dial.intersects(field)) continue;
        const int overlap = dial.right() + 1 - field.left();
        field.adjust(overlap, 0, -overlap, 0);
    }
    return field;
}

} // namespace Forms
