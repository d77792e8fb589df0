/*
 * Checks what frames and labels show and when the focus is noticed. Pictures are checked by
 * grabbing a widget into an image and asking for single pixels, which works without a visible
 * window. The tests of keys, repaints and focus show their window first, since Qt sends those
 * events to windows that are shown or active.
 */
#include "widgets/cbgframe.h"
#include "widgets/cexpress.h"
#include "widgets/cfader.h"
#include "widgets/cfocusframe.h"
#include "widgets/cvpopup.h"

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
    // The picture is half as wide as the frame: columns 0 to 19 are red, and column 20 lies beside
    // it.
    frame.setBackgroundPixmap(plain({20, 30}, Qt::red));
    frame.flushErasePixmap(false);
    EXPECT_EQ(frame.drawn, 0) << "nobody sees it";

    const QImage shown = frame.grab().toImage();
    EXPECT_EQ(shown.pixelColor(19, 29), QColor(Qt::red));
    EXPECT_NE(shown.pixelColor(20, 29), QColor(Qt::red));
    frame.grab();
    EXPECT_EQ(frame.drawn, 1);

    // Two changes before the next grab cost one drawing, and the later one shows.
    frame.setBackgroundPixmap(plain({40, 30}, Qt::green));
    frame.setBackgroundPixmap(plain({40, 30}, Qt::blue));
    EXPECT_EQ(frame.grab().toImage().pixelColor(39, 29), QColor(Qt::blue));
    EXPECT_EQ(frame.drawn, 2);

    frame.resize(10, 10);
    EXPECT_EQ(frame.grab().toImage().pixelColor(9, 9), QColor(Qt::blue));
    EXPECT_EQ(frame.drawn, 3);
}

TEST(Keys, AreSeenAroundTheControlThatTheyChange) {
    CBgFrame page;
    page.resize(100, 40);
    page.setFocusPolicy(Qt::ClickFocus);
    CFader fader(&page);
    fader.setGeometry(0, 0, 20, 40);
    CVPopup list(&page);
    list.setGeometry(30, 0, 60, 17);
    list.setSelectRect({0, 3, 40, 11});
    list.setSpinRect({43, 0, 17, 17});
    list.setSpinImage(plain({34, 51}, Qt::gray));
    page.show();
    QApplication::setActiveWindow(&page);
    const auto outlined = [&](QPoint click) {
        // The click goes to the window, so that Qt itself finds the child and moves the focus.
        // windowHandle() needs the show() above.
        QTest::mouseClick(page.windowHandle(), Qt::LeftButton, {}, click);
        const QImage face = page.grab().toImage();
        const auto isLit = [&](int x, int y) { return face.pixelColor(x, y) == QColor(255, 153, 0); };
        // The list's select rectangle starts at y 3, so its outline is lit at y 2. Light at (50,
        // 0) or (95, 0) would mean an outline around the whole list or the page.
        return std::string(isLit(10, 0) ? "fader" : "") + (isLit(50, 2) ? "list" : "") +
               (isLit(50, 0) || isLit(95, 0) ? "more" : "");
    };
    EXPECT_EQ(outlined({10, 20}), "fader");
    // In the list this is x 80 - 30 = 50, inside of the spin's 43 to 59.
    EXPECT_EQ(outlined({80, 8}), "list") << "its spin hands them on";
    EXPECT_EQ(outlined({95, 30}), "") << "a page takes them, too";
}

TEST(Label, LiesOnItsParentInTheOrderOfItsBirth) {
    CBgFrame frame;
    frame.resize(40, 40);
    frame.setBackgroundPixmap(plain({40, 40}, Qt::white));
    const auto colorAt = [&](int x) { return frame.grab().toImage().pixelColor(x, 5); };
    // The two share columns 10 to 19, so column 15 tells which one lies on top.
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
            // The comma counts a paint and still returns false, which lets the frame have its
            // event.
            return count += event->type() == QEvent::Paint, false;
        }
    } paints;
    frame.installEventFilter(&paints);
    auto* label = new CExpress(&frame);
    label->setGeometry(0, 0, 20, 10);
    EXPECT_TRUE(QTest::qWaitFor([&] { return paints.count > 0; }));
    // The first paint has to be counted by now, or it could pass for the one that the deletion
    // causes.
    const int before = paints.count;
    delete label;
    EXPECT_TRUE(QTest::qWaitFor([&] { return paints.count > before; }));
    // This label is deleted from within its parent's destructor, so its own end has to cope with a
    // frame that is already partly gone.
    new CExpress(&frame); // goes with it
}

TEST(FocusFrame, TellsWhenTheKeyboardComesToItOrIntoIt) {
    QWidget window;
    QPushButton outside(&window);
    CFocusFrame frame(&window);
    QPushButton inside(&frame);
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    // The spy starts once the window is active, so a focus that came with showing it does not
    // count.
    QSignalSpy arrivals(&frame, &CFocusFrame::hadFocus);
    inside.setFocus();
    EXPECT_EQ(arrivals.size(), 1);
    outside.setFocus();
    EXPECT_EQ(arrivals.size(), 1);
}

} // namespace
