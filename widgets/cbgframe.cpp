/*
 * Keeps a picture and draws it from the top left corner.
 */
#include "widgets/cbgframe.h"

void CBgFrame::repaintScreenPrimitive(QPainter& painter) {
    painter.drawPixmap(0, 0, m_background);
}

void CBgFrame::setBackgroundPixmap(const QPixmap& picture) {
    m_background = picture;
    updateFace();
}
