#pragma once

#include "widgets/export.h"
#include "widgets/forms/form.h"

#include <QWidget>

namespace Forms {

// Makes the controls of a form on its screen, one for each call, in the order of the form's rows.
class SONORAK_WIDGETS_EXPORT Builder {
public:
    Builder(const Form& form, QWidget& screen);

    template <class Widget>
    void operator()(Widget*& control) {
        const Control& row = *m_next++;
        control = new Widget(parentOf(row));
        control->setObjectName(row.objectName);
        control->setGeometry(row.place);
        dress(*control, row);
    }

private:
    QWidget* parentOf(const Control& row) const;
    static void dress(QObject& control, const Control& row);

    QWidget& m_screen;
    std::span<const Control>::iterator m_next;
};

// Gives the controls their texts and then their parameters, in the same way.
class SONORAK_WIDGETS_EXPORT Translator {
public:
    explicit Translator(const Form& form) : m_form(form), m_next(form.controls.begin()) {}

    void operator()(QObject* control);

private:
    const Form& m_form;
    std::span<const Control>::iterator m_next;
};

// What the setupUi of every form class does. Its forEach hands a visitor the members in the order of the
// rows.
template <class Ui>
void setupUi(Ui& ui, const Form& form, QWidget& screen) {
    ui.forEach(Builder(form, screen));
    ui.retranslateUi(&screen);
    QMetaObject::connectSlotsByName(&screen);
}

} // namespace Forms
