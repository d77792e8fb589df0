#pragma once

#include "widgets/forms/form.h"

#include <QPainter>
#include <QRectF>

#include <vector>

namespace Art {

// What lies behind the controls of a form in one of its modes. Fields, tracks and graphs belong to the page:
// the controls draw only what changes.
class Page {
public:
    Page(const Forms::Form& form, int background) : Page(form, 1u << background) {}

    void draw(QPainter& painter) const;

    std::vector<const Forms::Control*> controls() const;

    // The part of a control's rectangle that one sees.
    QRect visiblePlace(const Forms::Control& control) const;

    // Of the capitals; empty without a caption.
    QRect captionPlace(const Forms::Control& control) const;

private:
    Page(const Forms::Form& form, unsigned mode) : m_form(form), m_mode(mode) {}

    // Captions of strips stand above the first one only.
    void drawRows(QPainter& painter, bool withCaptions) const;
    bool isShown(const Forms::Control& control) const;
    QRect place(const Forms::Control& control) const;
    QRect besideDial(const Forms::Control& text) const;

    const Forms::Form& m_form;
    const unsigned m_mode;
};

} // namespace Art
