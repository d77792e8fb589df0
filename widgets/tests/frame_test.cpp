#include "widgets/cbgframe.h"

#include <QApplication>

#include <gtest/gtest.h>

namespace {

QPixmap plain(QSize size, QColor color) {
    QPixmap picture(size);
    picture.fill(color);
    return picture;
}

// Counts how often its face is drawn.
class Face : public CBgFrame {
public:
    using CBgFrame::CBgFrame;
    void repaintScreenPrimitive(QPainter& painter) override {
        ++drawn;
        CBgFrame::repaintScreenPrimitive(painter);
    }
    int drawn = 0;
};

TEST(Frame, DrawsItsFaceOncePerChange) {
    Face frame;
    frame.resize(40, 30);
    frame.setBackgroundPixmap(plain({20, 30}, Qt::red));
    frame.flushErasePixmap(false);
    EXPECT_EQ(frame.drawn, 0) << "nobody sees it";

    const QImage shown = frame.grab().toImage();
    EXPECT_EQ(shown.pixelColor(19, 29), QColor(Qt::red));
    EXPECT_NE(shown.pixelColor(20, 29), QColor(Qt::red));
    frame.grab();
    EXPECT_EQ(frame.drawn, 1);

    frame.setBackgroundPixmap(plain({40, 30}, Qt::green));
    frame.setBackgroundPixmap(plain({40, 30}, Qt::blue));
    EXPECT_EQ(frame.grab().toImage().pixelColor(39, 29), QColor(Qt::blue));
    EXPECT_EQ(frame.drawn, 2);

    frame.resize(10, 10);
    EXPECT_EQ(frame.grab().toImage().pixelColor(9, 9), QColor(Qt::blue));
    EXPECT_EQ(frame.drawn, 3);
}

} // namespace
