#include "widgets/cbgframe.h"
#include "widgets/cexpress.h"
#include "widgets/cfocusframe.h"

#include <QApplication>
#include <QPushButton>
#include <QSignalSpy>
#include <QTest>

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

TEST(Label, LiesOnItsParentInTheOrderOfItsBirth) {
    CBgFrame frame;
    frame.resize(40, 40);
    frame.setBackgroundPixmap(plain({40, 40}, Qt::white));
    const auto colorAt = [&](int x) { return frame.grab().toImage().pixelColor(x, 5); };
    CExpress first(&frame), second(&frame);
    first.setGeometry(0, 0, 20, 10);
    first.setBackgroundColor(Qt::red);
    second.setGeometry(10, 0, 20, 10);
    second.setBackgroundColor(Qt::blue);
    EXPECT_EQ(colorAt(5), QColor(Qt::red));
    EXPECT_EQ(colorAt(15), QColor(Qt::blue));
    EXPECT_EQ(colorAt(35), QColor(Qt::white));
    first.raise();
    EXPECT_EQ(colorAt(15), QColor(Qt::red));
    first.lower();
    EXPECT_EQ(colorAt(15), QColor(Qt::blue));
    second.hide();
    EXPECT_EQ(colorAt(15), QColor(Qt::red));
    first.move(30, 0);
    EXPECT_EQ(colorAt(5), QColor(Qt::white));
    EXPECT_EQ(colorAt(35), QColor(Qt::red));
}

TEST(Label, UncoversItsParentWhenItGoes) {
    CBgFrame frame;
    frame.resize(40, 40);
    frame.setBackgroundPixmap(plain({40, 40}, Qt::white));
    frame.show();
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&frame));
    struct Paints : QObject {
        int count = 0;
        bool eventFilter(QObject*, QEvent* event) override {
            return count += event->type() == QEvent::Paint, false;
        }
    } paints;
    frame.installEventFilter(&paints);
    auto* label = new CExpress(&frame);
    label->setGeometry(0, 0, 20, 10);
    EXPECT_TRUE(QTest::qWaitFor([&] { return paints.count > 0; }));
    const int before = paints.count;
    delete label;
    EXPECT_TRUE(QTest::qWaitFor([&] { return paints.count > before; }));
    new CExpress(&frame); // goes with it
}

TEST(FocusFrame, TellsWhenTheKeyboardComesToItOrIntoIt) {
    QWidget window;
    QPushButton outside(&window);
    CFocusFrame frame(&window);
    QPushButton inside(&frame);
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    QSignalSpy arrivals(&frame, &CFocusFrame::hadFocus);
    inside.setFocus();
    EXPECT_EQ(arrivals.size(), 1);
    outside.setFocus();
    EXPECT_EQ(arrivals.size(), 1);
}

} // namespace
