#pragma once

#include "widgets/forms/form.h"

#include <QFont>
#include <QLinearGradient>
#include <QString>
#include <QStringList>

#include <vector>

class QPainter;

namespace Forms {

// A setting of a control, its own before those of its family.
const Setting::Value* settingOf(const Control& control, const char* property);

// The picture of a page without its controls.
inline QString barePage(QString background) {
    return background.replace(".png", "_bare.png");
}

// The picture of an effect's panel with all its captions greyed.
inline QString greyedPage(QString background) {
    return background.replace(".png", "_dis.png");
}

inline constexpr int captionHeight = 6; // of the capitals, on buttons too
QFont captionFont();

// The surface of pages and plates.
QLinearGradient lightOf(const QRectF& place);

inline constexpr QColor graphWell(14, 20, 18);

// The ground of a graph with the lines of its scale, all of them equally wide on any screen.
void drawGraphGround(QPainter& painter, const QRectF& place, const Scale& scale);

// Where the controls of a form stand in one of its modes, and what its page draws for each.
class Layout {
public:
    Layout(const Form& form, int background) : Layout(form, 1u << background) {}

    std::vector<const Control*> controls() const;

    // The part of a control's rectangle that one sees.
    QRect visiblePlace(const Control& control) const;

    // What the page draws behind the control, with the texts of its scale; empty where that is nothing.
    QRect groundPlace(const Control& control) const;

    // Of the capitals; empty without a caption. A row of buttons has one for each, separated by ";".
    QRect captionPlace(const Control& control) const;
    struct Text {
        int x;
        QString text;
    };
    std::vector<Text> captionTexts(const Control& control) const;

protected:
    Layout(const Form& form, unsigned mode) : m_form(form), m_mode(mode) {}

    const Form& m_form;
    const unsigned m_mode;

private:
    bool isShown(const Control& control) const;
    QRect place(const Control& control) const;
    QRect besideDial(const Control& text) const;
};

} // namespace Forms
