/*
 * Paints on a transparent picture with the widget's pixel ratio, then copies it over.
 */
#include "utilities/ypainter.h"

#include "utilities/pictures.h"

namespace NS_Utilities {

YPainter::YPainter(QWidget* widget)
    : m_widget(widget), m_picture(widget->size() * widget->devicePixelRatio()) {
    m_picture.setDevicePixelRatio(widget->devicePixelRatio());
    m_picture.fill(Qt::transparent);
    begin(&m_picture);
    initFrom(*this, *widget);
}

YPainter::~YPainter() {
    // Painting must end before the picture can be drawn elsewhere.
    end();
    QPainter(m_widget).drawPixmap(0, 0, m_picture);
}

} // namespace NS_Utilities
