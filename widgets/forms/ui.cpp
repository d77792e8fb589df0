/*
 * Turns the constexpr tables of a form into live widgets and paints the page behind them. The
 * calls go in order: begin sets up the screen, makeNext makes one control for each row, and end
 * writes texts and addresses and connects the slots. After that, showIn shows and hides controls
 * by background, and showPage repaints the page to match what is visible. The rows and m_controls
 * run in parallel: the control at an index belongs to the row at the same index, and most lookups
 * here rest on that.
 */
#include "widgets/forms/ui.h"

#include "utilities/pictures.h"
#include "widgets/c2bandeqcurve.h"
#include "widgets/c3bandeqcurve.h"
#include "widgets/cbgframe.h"
#include "widgets/ccommonlfo.h"
#include "widgets/cdepth.h"
#include "widgets/cenvelopeedit.h"
#include "widgets/cexpress.h"
#include "widgets/cfader.h"
#include "widgets/cfilteredit.h"
#include "widgets/cfloatingvalue.h"
#include "widgets/cfocusframe.h"
#include "widgets/cfollow.h"
#include "widgets/ckeyboard.h"
#include "widgets/clabeldisplay.h"
#include "widgets/cmastereqcurve.h"
#include "widgets/cnameeditor.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpixmapslider.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cpluralsliders.h"
#include "widgets/cpopupdial.h"
#include "widgets/cradiobutton.h"
#include "widgets/creverbgraph.h"
#include "widgets/cscalegraph.h"
#include "widgets/cscrollbar.h"
#include "widgets/cspinbutton.h"
#include "widgets/ctextslider.h"
#include "widgets/ctwinslider.h"
#include "widgets/cvelocitysense.h"
#include "widgets/cvpopup.h"
#include "widgets/forms/layout.h"

#include <QCoreApplication>
#include <QFont>
#include <QMetaProperty>
#include <QPainter>
#include <QPushButton>
#include <QStackedWidget>

#include <algorithm>
#include <cmath>
#include <iterator>

namespace Forms {
namespace {

// The tables are constexpr and can hold only a path, so the pixmap is loaded when the property is
// set.
QVariant variant(const Picture& picture) {
    return NS_Utilities::loadPixmap(picture.path);
}
QVariant variant(const Font& font) {
    return QFont(font.family, font.pointSize);
}
QVariant variant(CaptionFont) {
    return captionFont();
}
QVariant variant(const Places& places) {
    return QVariant::fromValue(QList<QRect>(places.begin(), places.end()));
}
// Takes the values without an overload of their own; for the types above, the compiler prefers the
// plain functions to this template.
template <class Value>
QVariant variant(const Value& value) {
    return QVariant::fromValue(value);
}

// Qt ignores a property that a class does not declare; here that is a fault of the form or of the class.
void set(QObject& control, const char* property, const QVariant& value) {
    const QMetaObject& type = *control.metaObject();
    // An unknown name gives index -1 and an invalid property, whose write fails; a value that
    // can't be converted fails too. Both end in the warning.
    if (!type.property(type.indexOfProperty(property)).write(&control, value)) {
        qWarning("%s %s takes no %s", type.className(), qPrintable(control.objectName()), property);
    }
}

// Goes from the general to the particular. As each setting is written in turn, a row overrides its
// family, and order within an array counts for controls that lay themselves out on a write.
template <class Visitor>
void forEachSetting(const Control& row, Visitor visit) {
    for (const std::span<const Setting> settings :
         {row.family->common, row.family->own.all(), row.own.all()}) {
        for (const Setting& setting : settings) visit(setting);
    }
}

// The parent owns the control. Both pointers are taken while the type is still Class, so that the
// second can be cast back to that class later.
template <class Class>
Made made(QWidget& parent, const QRect& place) {
    auto* control = new Class(&parent);
    control->setGeometry(place);
    return {control, control};
}

// In the order of the kinds.
constexpr Made (*makers[])(QWidget& parent, const QRect& place) = {
#define KIND(kind, control, ...) made<control>,
#include "widgets/forms/kinds.def"
#undef KIND
};

// Where a point isn't a whole number of pixels, the lines of a scaled picture differ in width: there the
// graphs of a page are drawn anew.
QPixmap withEvenLines(const QPixmap& page, qreal ratio, const Layout& layout,
                      const std::vector<const Control*>& shown) {
    // Ratios such as 1 or 2 need no redrawing. At 1.25, a page of 515 by 540 becomes a pixmap of
    // 644 by 675, and the grounds of the graphs are drawn over the scaled picture.
    if (ratio == std::floor(ratio) || page.isNull()) return page;
    QPixmap even((page.deviceIndependentSize() * ratio).toSize());
    even.setDevicePixelRatio(ratio);
    even.fill(Qt::transparent);
    QPainter painter(&even);
    painter.setRenderHints(QPainter::Antialiasing | QPainter::SmoothPixmapTransform);
    painter.drawPixmap(0, 0, page);
    for (const Control* control : shown)
        if (const Scale* scale = control->family->scale)
            drawGraphGround(painter, layout.visiblePlace(*control), *scale);
    return even;
}

} // namespace

Made makeControl(const Control& row, QWidget& parent) {
    // The kind is the index into makers, so the two must keep the same order.
    const Made made = makers[static_cast<std::size_t>(row.family->kind)](parent, row.place);
    // The name comes before the settings, as the warning in set prints it.
    made.object->setObjectName(row.objectName);
    // Being a child isn't enough for a stacked widget: it shows only what was added as a page. The
    // cast demands that such a row makes a QWidget.
    if (auto* pages = qobject_cast<QStackedWidget*>(&parent))
        pages->addWidget(static_cast<QWidget*>(made.object));
    forEachSetting(row, [&](const Setting& setting) {
        const auto apply = [&](const auto& value) { set(*made.object, setting.property, variant(value)); };
        const bool isText = std::holds_alternative<const char*>(setting.value);
        // Texts and addresses wait for translateControl, which can write them again in another
        // language or for the group.
        if (!isText && !std::holds_alternative<Address>(setting.value)) std::visit(apply, setting.value);
    });
    return made;
}

void translateControl(const Form& form, const Control& row, QObject& control, const QString& group) {
    const auto address = [&](const Address& list) {
        const QString text = QString::fromUtf8(list.list);
        // Every %1 in a list becomes the group. Lists without it skip arg, which would warn about
        // a missing place marker.
        return text.contains("%1") ? text.arg(group) : text;
    };
    forEachSetting(row, [&](const Setting& setting) {
        const char* const* text = std::get_if<const char*>(&setting.value);
        // The form's name is the translation context, so renaming a form cuts it off from its
        // translations.
        if (text) set(control, setting.property, QCoreApplication::translate(form.name, *text));
    });
    // A row with an empty address leaves namedAddress untouched.
    if (*row.address.list) set(control, "namedAddress", address(row.address));
    forEachSetting(row, [&](const Setting& setting) {
        const auto* list = std::get_if<Address>(&setting.value);
        if (list) set(control, setting.property, address(*list));
    });
}

void Ui::begin(QWidget& screen, const QString& group) {
    m_screen = &screen;
    m_group = group;
    screen.setObjectName(m_form->name);
    // The screen may become larger than the form if its minimum size hint asks for that, but not
    // smaller.
    screen.resize(m_form->size.expandedTo(screen.minimumSizeHint()));
    screen.setFont(QFont("Brevandi font 8", 6));
    screen.setFocusPolicy(Qt::ClickFocus);
    if (!m_form->backgrounds.empty()) {
        // Starts with the first background and the graphs of all its controls, as none of them
        // exists yet to be asked whether it is visible.
        const Layout layout(*m_form, 0);
        const QPixmap page = NS_Utilities::loadPixmap(m_form->backgrounds.front().path);
        set(screen, "backgroundPixmap",
            withEvenLines(page, screen.devicePixelRatioF(), layout, layout.controls()));
    }
    m_controls.reserve(m_form->controls.size());
}

void* Ui::makeNext() {
    // The number of controls made so far is the index of the next row. Callers must therefore ask
    // for them in the order of the table, and cast each result to the class of its kind.
    const Control& row = m_form->controls[m_controls.size()];
    const Made made = makeControl(row, *parentOf(row));
    m_controls.push_back(made.object);
    return made.control;
}

void Ui::showIn(int background) {
    for (std::size_t i = 0; i < m_controls.size(); ++i) {
        const unsigned backgrounds = m_form->controls[i].shown.backgrounds;
        // Rows that belong to every background are left alone, so visibility set elsewhere
        // survives.
        if (backgrounds == ShownIn().backgrounds) continue;
        // For example, a row for backgrounds 0, 2, 4 and 6 has the bits 85: 85 >> 2 is 21, which
        // is odd, so 2 shows it; 85 >> 3 is 10, so 3 hides it.
        const bool shown = backgrounds >> background & 1;
        if (auto* label = qobject_cast<CExpress*>(m_controls[i]))
            label->setVisible(shown);
        else
            static_cast<QWidget*>(m_controls[i])->setVisible(shown);
    }
}

// As soon as the screen is.
bool Ui::isShown(const Control& row) const {
    // The index comes from the row's address, so it must be a row of this form's own table, not a
    // copy.
    QObject* control = m_controls[&row - m_form->controls.data()];
    const auto* label = qobject_cast<CExpress*>(control);
    if (!label) return static_cast<QWidget*>(control)->isVisibleTo(m_screen);
    const QWidget* parent = label->parentWidget();
    // The parent is compared with the screen first, because a screen that is still hidden would
    // report itself as not visible.
    return !label->isHidden() && (parent == m_screen || parent->isVisibleTo(m_screen));
}

// Works out which places have lost their controls and covers them with the bare page. Call it
// after visibility has changed, since it reads the state of the controls.
void Ui::showPage(int background) {
    const Layout layout(*m_form, background);
    const std::vector<const Control*> controls = layout.controls();
    QRegion hidden, shown;
    for (const Control* control : controls) {
        QRegion place = layout.groundPlace(*control);
        if (const QRect caption = layout.captionPlace(*control); !caption.isEmpty())
            place += caption.adjusted(-1, -1, 1, 2);
        (isShown(*control) ? shown : hidden) += place;
    }
    QRegion empty;
    for (const Section& section : m_form->sections) {
        if (!(section.shown.backgrounds >> background & 1)) continue;
        const auto isIn = [&](const Control* control) {
            return section.place.contains(layout.visiblePlace(*control).center());
        };
        const bool isEmpty = std::ranges::none_of(
            controls, [&](const Control* control) { return isIn(control) && isShown(*control); });
        // A section counts as empty only if it has controls on this background and none is
        // visible; one without controls stays as it is.
        if (isEmpty && std::ranges::any_of(controls, isIn)) empty += section.place;
    }

    // Where a hidden control overlaps a visible one, the picture stays.
    const QRegion bare = (hidden - shown) + empty;
    // With nothing changed, the present page stays, along with what greyCaption has drawn on it.
    // Otherwise the page starts afresh from its file, and captions have to be greyed again.
    if (bare == m_bare && background == m_background) return;
    m_bare = bare;
    m_background = background;
    const QString path = m_form->backgrounds[background].path;
    QPixmap page = NS_Utilities::loadPixmap(path);
    if (!bare.isEmpty()) {
        QPainter painter(&page);
        painter.setClipRegion(bare);
        painter.drawPixmap(0, 0, NS_Utilities::loadPixmap(barePage(path)));
    }
    if (!empty.isEmpty()) {
        // The ground is the whole form unless a plate is shown on this background; of several
        // plates, the last counts.
        QRect ground(QPoint(), m_form->size);
        bool isOpaque = m_form->surface == Surface::ground;
        for (const Section& section : m_form->sections) {
            if (section.look != Section::Look::plate || !(section.shown.backgrounds >> background & 1))
                continue;
            ground = section.place;
            isOpaque = true;
        }
        QPainter painter(&page);
        painter.setClipRegion(empty);
        // Source replaces the pixels; with the default mode, a transparent fill would leave the
        // old section standing.
        painter.setCompositionMode(QPainter::CompositionMode_Source);
        // The light is worked out for the whole ground and clipped to the empty sections.
        painter.fillRect(ground, isOpaque ? QBrush(lightOf(ground)) : Qt::transparent);
    }
    std::vector<const Control*> seen;
    std::ranges::copy_if(controls, std::back_inserter(seen),
                         [&](const Control* control) { return isShown(*control); });
    set(*m_screen, "backgroundPixmap", withEvenLines(page, m_screen->devicePixelRatioF(), layout, seen));
}

// Uses the background of the last showPage, with the same margin: 1 pixel at the left, top and
// right, and 2 below.
QRect Ui::captionPlace(const Control& row) const {
    const QRect caption = Layout(*m_form, m_background).captionPlace(row);
    return caption.isEmpty() ? QRect() : caption.adjusted(-1, -1, 1, 2);
}

void Ui::greyCaption(const Control& row) {
    QPixmap page = m_screen->property("backgroundPixmap").value<QPixmap>();
    QPainter painter(&page);
    painter.setClipRect(captionPlace(row));
    painter.drawPixmap(0, 0, NS_Utilities::loadPixmap(greyedPage(m_form->backgrounds[m_background].path)));
    // Painting must end before the pixmap is handed to the screen.
    painter.end();
    set(*m_screen, "backgroundPixmap", page);
}

// A parent must stand before its children in the table, as its control is looked up among those
// already made.
QWidget* Ui::parentOf(const Control& row) const {
    if (!row.parent) return m_screen;
    const auto index = m_form->control(row.parent) - m_form->controls.data();
    return static_cast<QWidget*>(m_controls[index]);
}

void Ui::end(QWidget& screen) {
    // Comes before the connection, so that signals set off by these first texts and addresses
    // don't reach slots connected by name.
    retranslateUi(&screen);
    QMetaObject::connectSlotsByName(&screen);
}

// May be called again when the language changes; it writes the addresses anew as well, with the
// group kept from begin.
void Ui::retranslateUi(QWidget*) {
    for (std::size_t i = 0; i < m_controls.size(); ++i)
        translateControl(*m_form, m_form->controls[i], *m_controls[i], m_group);
}

} // namespace Forms
