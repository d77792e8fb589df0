/*
 * Makes pixmaps at a widget's pixel density, and paints a column of names on one of them, working
 * in logical coordinates throughout.
 */
#include "addons/pictures.h"

#include <QFontMetrics>
#include <QPainter>
#include <QWidget>

#include <algorithm>

QPixmap pictureFor(const QWidget& widget, const QSize& size, const QColor& fill) {
    const qreal ratio = widget.devicePixelRatioF();
    QPixmap picture((QSizeF(size) * ratio).toSize());
    picture.setDevicePixelRatio(ratio);
    picture.fill(fill);
    return picture;
}

QPixmap pictureOfNames(const QStringList& names, const QWidget& widget) {
    QFont font("Brevandi font 7 Reg");
    font.setPixelSize(7);
    const QFontMetrics metrics(font);
    const int height = metrics.height() + 3;
    int width = 0;
    for (const QString& name : names) width = std::max(width, metrics.horizontalAdvance(name) + 4);
    QPixmap picture = pictureFor(widget, {width, height * int(names.size())});
    QPainter painter(&picture);
    painter.setFont(font);
    for (int i = 0; i < names.size(); ++i) {
        // Integer steps from 2880 / 15 = 192 for the first name to (2880 - 192 * 14) / 15 = 12 for
        // the fifteenth; a sixteenth would get 0, so the list is expected to hold at most
        // draggedNames.
        const int alpha = (2880 - 192 * i) / draggedNames;
        const QRect row(0, i * height, metrics.horizontalAdvance(names[i]) + 4, height);
        painter.fillRect(row, QColor(34, 113, 169, alpha));
        painter.setPen(QColor(255, 255, 255, alpha));
        painter.drawText(row.adjusted(2, 0, 0, 0), Qt::AlignVCenter, names[i]);
    }
    return picture;
}
