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
    void drawBare(QPainter& painter) const;   // without controls and titles
    void drawGreyed(QPainter& painter) const; // its captions, where what they name doesn't count

private:
    enum class Captions { none, normal, greyed };

    std::vector<QRectF> texts() const; // captions, and names that controls draw
    void drawSurface(QPainter& painter) const;
    void drawRows(QPainter& painter, Captions captions) const;
};

} // namespace Art
