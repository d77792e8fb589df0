/*
 * Loads pictures in the sharpness that the screen needs, cuts cells out of picture grids and makes
 * grey or faded versions. Both recolourings go through changed(), which applies a function to each
 * pixel. hideShowWidgets puts a faded grab of the widget into a label on top and finds that label
 * again by its object name.
 */
#include "utilities/pictures.h"

#include "utilities/lines.h"

#include <QGuiApplication>
#include <QImage>
#include <QLabel>
#include <QPainter>
#include <QPixmapCache>

#include <algorithm>

namespace NS_Utilities {

namespace {

constexpr char coverName[] = "1976_disabled_widget_name_1965";

// Room for all pictures of the screens that are open. The frames of the largest dial alone take 17 MB, more
// than Qt keeps by itself: each of a screen's dials would decode them again.
constexpr int cacheKilobytes = 128 * 1024;

QPixmap loadForScreen(const QString& path) {
    if (qApp->devicePixelRatio() > 1) {
        const auto dot = path.lastIndexOf('.');
        // A dot before the last slash belongs to a folder, as in "./images/dial", and is no place
        // for "@2x".
        if (dot > path.lastIndexOf('/'))
            if (const QPixmap sharp(path.left(dot) + "@2x" + path.mid(dot)); !sharp.isNull()) return sharp;
    }
    return QPixmap(path);
}

// The picture with each pixel changed by a function.
template <typename Change>
QImage changed(const QPixmap& picture, Change change) {
    QImage image = picture.toImage().convertToFormat(QImage::Format_ARGB32);
    for (int y = 0; y < image.height(); ++y) {
        auto* line = reinterpret_cast<QRgb*>(image.scanLine(y));
        std::transform(line, line + image.width(), line, change);
    }
    return image;
}

// Takes 85% off the saturation and moves the value 65% of the way to 255: pure red drops from
// saturation 255 to 39 and keeps its value, black rises from value 0 to 165. The result is opaque,
// since QColor(QRgb) ignores alpha.
QRgb faded(QRgb pixel) {
    int hue, saturation, value;
    QColor(pixel).getHsv(&hue, &saturation, &value);
    saturation -= static_cast<int>(saturation * 0.85f);
    value += static_cast<int>((255 - value) * 0.65f);
    return QColor::fromHsv(hue, saturation, value).rgb();
}

} // namespace

QPixmap loadPixmap(const QString& name) {
    if (QPixmapCache::cacheLimit() < cacheKilobytes) QPixmapCache::setCacheLimit(cacheKilobytes);
    const QString plain = name.startsWith(':') ? name.mid(1) : name;
    for (const char* folder : {":", ":/images/", "./images/"})
        if (const QPixmap picture = loadForScreen(folder + plain); !picture.isNull()) return picture;
    return {};
}

void drawPartialPixmap(QPainter& painter, const QPoint& cell, const QPixmap& picture, const QSize& grid,
                       const QPoint* at) {
    // The row check also rules out a grid height of zero, by which the size is divided below.
    if (cell.y() < 0 || cell.y() >= grid.height() || grid.width() <= 0 || picture.isNull()) return;
    const QSize whole = picture.deviceIndependentSize().toSize();
    const QSize size(whole.width() / grid.width(), whole.height() / grid.height());
    const QPointF corner(size.width() * cell.x(), size.height() * cell.y());
    // The target is measured in points, the source in pixels. A picture of 200 x 100 pixels with
    // ratio 2 and a 2 x 1 grid has cells of 50 x 50 points; cell (1, 0) is read from pixel (100,
    // 0), 100 x 100 large.
    const qreal ratio = picture.devicePixelRatio();
    painter.drawPixmap(QRectF(onPixel(painter, at ? *at : QPoint()), size), picture,
                       QRectF(corner * ratio, size * ratio));
}

QPixmap partialPixmap(const QPoint& cell, const QPixmap& picture, const QSize& grid) {
    if (!QRect({}, grid).contains(cell)) return {};
    const QSize size(picture.width() / grid.width(), picture.height() / grid.height());
    return picture.copy(QRect(QPoint(size.width() * cell.x(), size.height() * cell.y()), size));
}

void initFrom(QPainter& painter, const QWidget& widget) {
    painter.setPen(widget.palette().color(widget.foregroundRole()));
    painter.setBackground(widget.palette().brush(widget.backgroundRole()));
    painter.setFont(widget.font());
    painter.setLayoutDirection(widget.layoutDirection());
}

QImage applyGreyTransformation(const QPixmap& picture) {
    return changed(picture, [](QRgb pixel) {
        // The weights add up to 100: pure green gives 33 * 255 / 100 = 84, pure blue gives 28 and
        // is lifted to 50.
        const int grey = std::max((56 * qRed(pixel) + 33 * qGreen(pixel) + 11 * qBlue(pixel)) / 100, 50);
        return qRgba(grey, grey, grey, qAlpha(pixel));
    });
}

void createDisabledImage(QWidget* widget, QPixmap* out) {
    if (widget && out) *out = QPixmap::fromImage(changed(widget->grab(), faded));
}

void hideShowWidgets(bool disable, QWidget* widget) {
    const auto children = widget->findChildren<QWidget*>(Qt::FindDirectChildrenOnly);
    auto* cover = widget->findChild<QLabel*>(coverName, Qt::FindDirectChildrenOnly);
    if (disable) {
        if (!cover) {
            cover = new QLabel(widget);
            cover->setObjectName(coverName);
            cover->hide();
        }
        // A cover that is already up would be grabbed as well and faded a second time.
        if (!cover->isHidden()) return;
        QPixmap look;
        // Grabbed while the children still show; they are hidden at the end.
        createDisabledImage(widget, &look);
        cover->setGeometry(widget->rect());
        cover->setPixmap(look);
    }
    if (cover) cover->setVisible(disable);
    for (QWidget* child : children)
        if (child->objectName() != coverName) child->setVisible(!disable);
}

} // namespace NS_Utilities
