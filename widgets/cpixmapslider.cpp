#include "widgets/cpixmapslider.h"

void CPixmapSlider::repaintScreenPrimitive(QPainter& painter) {
    NS_Utilities::drawPartialPixmap(painter, {0, value() - minimum()}, combinedImage(), {1, nSubImages()});
}
