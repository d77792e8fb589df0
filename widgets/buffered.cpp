#include "widgets/buffered.h"

QPixmap greyed(const QPixmap& face) {
    constexpr double opacity = 0.5;
    QPixmap grey(face.size());
    grey.setDevicePixelRatio(face.devicePixelRatio());
    grey.fill(Qt::transparent);
    QPainter painter(&grey);
    painter.setOpacity(opacity);
    painter.drawImage(0, 0, NS_Utilities::applyGreyTransformation(face));
    return grey;
}
