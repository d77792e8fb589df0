#pragma once

#include "host/memapi/tests/plainmemory.h"
#include "widgets/tests/hand.h"

#include <gtest/gtest.h>

// A window with controls on the parameters of a small memory.
class ControlTest : public testing::Test {
protected:
    void bind() { memory.MAPI_assignServer(&window, 0); }

    // A strip of one-coloured cells, each as bright as its number, so that a look at the control tells which
    // one it shows.
    static QPixmap strip(int rows, QSize cell = {10, 10}, int columns = 1) {
        QPixmap picture(cell.width() * columns, cell.height() * rows);
        QPainter painter(&picture);
        for (int column = 0; column < columns; ++column)
            for (int row = 0; row < rows; ++row)
                painter.fillRect(column * cell.width(), row * cell.height(), cell.width(), cell.height(),
                                 QColor(row + 1, 100 * column, 0));
        return picture;
    }
    // The row that a control shows at a point, -1 for none.
    static int rowShown(QWidget& control, QPoint at = {5, 5}) {
        const QColor color = control.grab().toImage().pixelColor(at);
        return color.blue() ? -1 : color.red() - 1;
    }
    // Which places in a control have something orange, such as a chosen name.
    static std::string marked(QWidget& control, const QList<QRect>& places) {
        const QImage face = control.grab().toImage();
        std::string marks;
        for (const QRect& place : places) {
            bool isMarked = false;
            for (int y = place.top(); y <= place.bottom(); ++y)
                for (int x = place.left(); x <= place.right(); ++x) {
                    const QColor color = face.pixelColor(x, y);
                    isMarked |= color.red() > color.blue() + 100;
                }
            marks += isMarked ? '#' : '.';
        }
        return marks;
    }

    PlainMemory memory;
    QWidget window;
};
