#pragma once

#include "widgets/forms/layout.h"

#include <QPainter>

namespace Art {

// What lies behind the controls of a form in one of its modes. Fields, tracks and graphs belong to the page:
// the controls draw only what changes.
class Page : public Forms::Layout {
public:
    using Layout::Layout;

    void draw(QPainter& painter) const;
    void drawBare(QPainter& painter) const; // without controls and titles

private:
    void drawSurface(QPainter& painter) const;
    // Captions of strips stand above the first one only.
    void drawRows(QPainter& painter, bool withCaptions) const;
};

} // namespace Art
