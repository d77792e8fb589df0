/*
 * Turns the constant rows of a form into live controls by writing each setting as a Qt property.
 * Builder handles all settings but texts and addresses, which Translator writes in a later pass
 * over the same rows. Both take the next row at each call, so the controls must come in the order
 * of the rows and not outnumber them.
 */
#include "widgets/forms/builder.h"

#include "utilities/pictures.h"

#include <QCoreApplication>
#include <QFont>
#include <QMetaProperty>

namespace Forms {
namespace {

QVariant variant(const Picture& picture) {
    return NS_Utilities::loadPixmap(picture.path);
}
QVariant variant(const Font& font) {
    return QFont(font.family, font.pointSize);
}
QVariant variant(const Address& address) {
    return QString::fromUtf8(address.list);
}
// Takes the values that need no conversion; for the three types above, the compiler prefers the
// plain overloads.
template <class Value>
QVariant variant(const Value& value) {
    return QVariant::fromValue(value);
}

// Qt ignores a property that a class does not declare; here that is a fault of the form or of the class.
void set(QObject& control, const char* property, const QVariant& value) {
    const QMetaObject& type = *control.metaObject();
    // An unknown name has index -1 and yields an invalid property whose write fails, so it ends in
    // the same warning as a value that does not convert.
    if (!type.property(type.indexOfProperty(property)).write(&control, value)) {
        qWarning("%s %s takes no %s", type.className(), qPrintable(control.objectName()), property);
    }
}

template <class Visitor>
void forEachSetting(const Control& row, Visitor visit) {
    // From the general to the particular: where a property occurs twice, the row's own setting is
    // written last and wins.
    for (const std::span<const Setting> settings :
         {row.family->common, row.family->own.all(), row.own.all()}) {
        for (const Setting& setting : settings) visit(setting);
    }
}

} // namespace

Builder::Builder(const Form& form, QWidget& screen) : m_screen(screen), m_next(form.controls.begin()) {
    screen.setObjectName(form.name);
    screen.resize(form.size.expandedTo(screen.minimumSizeHint()));
    screen.setFont(QFont("Brevandi font 8", 6));
    screen.setFocusPolicy(Qt::ClickFocus);
    if (!form.backgrounds.empty()) set(screen, "backgroundPixmap", variant(form.backgrounds.front()));
}

QWidget* Builder::parentOf(const Control& row) const {
    // Finds the parent by its object name, so its row must stand before those of its children.
    return row.parent ? m_screen.findChild<QWidget*>(row.parent) : &m_screen;
}

void Builder::dress(QObject& control, const Control& row) {
    forEachSetting(row, [&](const Setting& setting) {
        const auto apply = [&](const auto& value) { set(control, setting.property, variant(value)); };
        const bool isText = std::holds_alternative<const char*>(setting.value);
        if (!isText && !std::holds_alternative<Address>(setting.value)) std::visit(apply, setting.value);
    });
}

void Translator::operator()(QObject* control) {
    const Control& row = *m_next++;
    forEachSetting(row, [&](const Setting& setting) {
        const char* const* text = std::get_if<const char*>(&setting.value);
        if (text) set(*control, setting.property, QCoreApplication::translate(m_form.name, *text));
    });
    if (*row.address.list) set(*control, "namedAddress", variant(row.address));
    forEachSetting(row, [&](const Setting& setting) {
        const auto* address = std::get_if<Address>(&setting.value);
        if (address) set(*control, setting.property, variant(*address));
    });
}

} // namespace Forms
