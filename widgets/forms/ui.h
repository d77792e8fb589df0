#pragma once

#include "widgets/export.h"
#include "widgets/forms/classes.h"

#include <QRegion>
#include <QString>

#include <vector>

class QObject;
class QWidget;

namespace Forms {

// The control of a row, dressed as its family. `control` points to an object of the class of its kind.
struct Made {
    QObject* object;
    void* control;
};
SONORAK_WIDGETS_EXPORT Made makeControl(const Control& row, QWidget& parent);

// Gives a control its texts, translated for the form, and its parameters. Where an address says %1, it means
// the group.
SONORAK_WIDGETS_EXPORT void translateControl(const Form& form, const Control& row, QObject& control,
                                             const QString& group = {});

// What the classes of all forms have in common: Ui_... has a member for each row of its table.
class SONORAK_WIDGETS_EXPORT Ui {
public:
    void retranslateUi(QWidget* screen);

    // Shows the controls that belong to one of the form's backgrounds, and hides the others.
    void showIn(int background);

    // Shows the page without what belongs to controls that are hidden now: fields, graphs, captions, and the
    // sections that have none left. Comes after a screen has shown and hidden controls.
    void showPage(int background = 0);

    // Where the caption of a control stands in the page that is shown.
    QRect captionPlace(const Control& row) const;
    // Greys it there, for a panel that has a picture for it.
    void greyCaption(const Control& row);

protected:
    explicit Ui(const Form& form) : m_form(&form) {}

    void begin(QWidget& screen, const QString& group);
    void end(QWidget& screen);

    template <class Class>
    void take(Class*& member) {
        member = static_cast<Class*>(makeNext());
    }

private:
    void* makeNext();
    QWidget* parentOf(const Control& row) const;
    bool isShown(const Control& row) const;

    const Form* m_form;
    QString m_group;
    QWidget* m_screen = nullptr;
    std::vector<QObject*> m_controls;
    QRegion m_bare; // where the shown page has no controls
    int m_background = 0;
};

} // namespace Forms
