#pragma once

#include <QImage>
#include <QPainter>
#include <QSizeF>
#include <QString>

#include <functional>
#include <vector>

namespace Art {

// One frame that is being drawn; the painter's origin is its top-left corner.
struct Frame {
    int index = 0;
    int count = 1;
    int category = 0;
    QSizeF size;
};

using Drawing = std::function<void(QPainter&, const Frame&)>;

// A picture of equal frames: the frames stand one below the other, the categories side by side. All measures
// are pixels of the single resolution.
struct Strip {
    QString path; // of the resource
    QSize size;
    Drawing draw;
    int frames = 1;
    int categories = 1;
};

using Strips = std::vector<Strip>;

QImage rendered(const Strip& strip, int resolution);

} // namespace Art
