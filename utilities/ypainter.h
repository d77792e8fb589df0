#pragma once

#include "utilities/export.h"

#include <QPainter>
#include <QPixmap>
#include <QWidget>

namespace NS_Utilities {

// Paints on a picture and brings all of it to the widget at once, when it goes. It lives within one paint
// event of the widget.
class SONORAK_UTILITIES_EXPORT YPainter : public QPainter {
public:
    explicit YPainter(QWidget* widget);
    virtual ~YPainter();

private:
    QWidget* m_widget;
    QPixmap m_picture;
};

} // namespace NS_Utilities
