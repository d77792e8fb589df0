/*
 * Checks the user interface helpers by their visible results: pixels of rendered images, widget
 * geometry, file lists and the texts of messages. Where a helper would open a dialog or ask the
 * desktop, a test puts a lambda in its place and sets the original or a fixed answer back at the
 * end. Tests of menus and modal dialogs start zero timers first, because the call that follows
 * blocks in its own event loop and only a timer can act inside it.
 */
#include "utilities/application.h"
#include "utilities/cgridlayout.h"
#include "utilities/clayerhandler.h"
#include "utilities/cmenustyle.h"
#include "utilities/dialogs.h"
#include "utilities/files.h"
#include "utilities/pictures.h"
#include "utilities/text.h"
#include "utilities/tmodaldialogobserver.h"
#include "utilities/ypainter.h"

#include <QApplication>
#include <QDesktopServices>
#include <QDialog>
#include <QSettings>
#include <QTemporaryDir>
#include <QTimer>
#include <QtTest>

#include <gtest/gtest.h>

#include <thread>

namespace {

using namespace NS_Utilities;

QPixmap filled(const QSize& size, const QColor& color) {
    QPixmap picture(size);
    picture.fill(color);
    return picture;
}

TEST(Application, KnowsItsThreadAndTheResultsOfACancel) {
    EXPECT_TRUE(mainThreadRunning());
    bool elsewhere = true;
    // Joined at once, so the flag is written before it is read.
    std::thread([&] { elsewhere = mainThreadRunning(); }).join();
    EXPECT_FALSE(elsewhere);
    EXPECT_TRUE(aborted(1223) && aborted(E_ABORT));
    EXPECT_FALSE(aborted(E_FAIL) || aborted(S_OK));
}

TEST(Application, RefusesAWindowOnlyWhenTheDesktopIsFull) {
    const auto original = dialogs();
    int warnings = 0;
    // Counts the call and answers at once, where a real box would wait for a user. The lambda
    // refers to locals of this test, so it must be replaced before they go.
    dialogs().message = [&](auto&&...) { return ++warnings, QMessageBox::Ok; };
    int windows = 5500;
    desktopUse().windows = [&] { return windows; };

    QPointer<QWidget> window = new QWidget;
    // 5500 windows are still accepted and 5501 are refused.
    EXPECT_EQ(checkForSystemLimit(window, "Title", false), window);
    windows = 5501;
    EXPECT_EQ(checkForSystemLimit(window, "Title", false), nullptr);
    // The guarded pointer is null because a refused window is deleted, so callers must go on with
    // the returned pointer only.
    EXPECT_FALSE(window);
    EXPECT_EQ(checkForSystemLimit(nullptr, "Title", true), nullptr);
    // Two calls were refused, yet only one of them warned.
    EXPECT_EQ(warnings, 1);
    dialogs() = original;
    desktopUse().windows = [] { return 0; };
}

TEST(Application, AWindowMayGoWhileItAsks) {
    auto* window = new QWidget;
    window->show();
    // Runs inside the event loop of the open message and deletes the parent under it. The call
    // must then return NoButton without using the window again.
    QTimer::singleShot(0, window, [&] { delete window; });
    EXPECT_EQ(showMessage(window, QMessageBox::Question, "Title", "Text"), QMessageBox::NoButton);
}

TEST(Text, IsCutWhereItsAlignmentSays) {
    QPixmap device(1, 1);
    const QFont font;
    const QFontMetrics metrics(font, &device);
    // Limits are measured from sample texts with the font and device that trimText gets, so the
    // cases hold whatever font the system supplies.
    const auto width = [&](const char* text) { return metrics.horizontalAdvance(text); };
    // A text exactly as wide as the limit stays whole. At the width of "~0000", two of six zeros
    // must go to make room for the marker. AlignVCenter has no horizontal part and so cuts at the
    // end, and a limit of 1 leaves the bare marker.
    const struct {
        int width;
        Qt::Alignment alignment;
        const char* trimmed;
    } cases[] = {
        {width("000000"), Qt::AlignLeft, "000000"},  {width("~0000"), Qt::AlignLeft, "~0000"},
        {width("~0000"), Qt::AlignHCenter, "00~00"}, {width("~0000"), Qt::AlignRight, "0000~"},
        {width("~0000"), Qt::AlignVCenter, "0000~"}, {1, Qt::AlignHCenter, "~"},
    };
    for (const auto& [limit, alignment, trimmed] : cases)
        EXPECT_EQ(trimText(&device, font, "000000", limit, "~", alignment), trimmed);
}

TEST(Text, TheEditorsFontsGetTheirSizeWhereTheyWereSet) {
    QWidget window;
    QWidget inner(&window);
    // The widget between has no font of its own, so this one is reached only if the walk goes on
    // through such widgets.
    QWidget leaf(&inner);
    // The 20 is a point size, which gives way to the 8 pixels that belong to the family.
    leaf.setFont(QFont("Brevandi font Rogan 8", 20));
    window.setFont(QFont("Brevandi font 10", 20));
    const QFont other("Some font", 13);
    QWidget plain(&window);
    plain.setFont(other);
    adjustFont(&window);
    EXPECT_EQ(window.font().pixelSize(), 10);
    EXPECT_EQ(leaf.font().pixelSize(), 8);
    EXPECT_EQ(plain.font(), other);
}

TEST(Pictures, AreFoundByNameAsResourcesOrFiles) {
    QTemporaryDir folder;
    const QString before = QDir::currentPath();
    // Names are looked up in "images" below the current directory, so the test moves into a folder
    // of its own.
    ASSERT_TRUE(QDir(folder.path()).mkdir("images") && QDir::setCurrent(folder.path()));
    filled({4, 4}, Qt::red).save("images/knob.png");
    EXPECT_EQ(loadPixmap("knob.png").size(), QSize(4, 4));
    EXPECT_EQ(loadPixmap(":knob.png").size(), QSize(4, 4));
    // This picture is built into Qt, so a full resource path is found without any file.
    EXPECT_FALSE(loadPixmap(":/qt-project.org/styles/commonstyle/images/file-16.png").isNull());
    EXPECT_TRUE(loadPixmap("none.png").isNull());

    filled({190, 22990}, Qt::red).save("images/frames.png");
    // Equal cache keys mean that both calls returned the same pixmap data, not two decoded copies.
    EXPECT_EQ(loadPixmap("frames.png").cacheKey(), loadPixmap("frames.png").cacheKey()) << "decoded twice";
    // Goes back before the temporary folder is deleted at the end of the scope.
    QDir::setCurrent(before);
}

TEST(Pictures, OneCellOfAGridIsDrawnInItsOwnSize) {
    // Two columns and three rows of 5 x 4 points, at twice the resolution.
    QPixmap strip = filled({20, 24}, Qt::black);
    // Cells are 10 x 8 pixels, so column 1 of row 2 starts at (10, 16). The ratio is set only
    // afterwards, so that this rectangle counts in pixels.
    QPainter(&strip).fillRect(10, 16, 10, 8, Qt::red);
    strip.setDevicePixelRatio(2);

    const auto drawn = [&](const QPoint& cell, const QPoint* at) {
        QImage image(12, 12, QImage::Format_RGB32);
        image.fill(Qt::white);
        QPainter painter(&image);
        drawPartialPixmap(painter, cell, strip, QSize(2, 3), at);
        painter.end();
        return image;
    };
    const QPoint corner(3, 2);
    const QImage image = drawn({1, 2}, &corner);
    // The cell must cover 5 x 4 points from (3, 2), and no pixel around it may change.
    for (int y = 0; y < 12; ++y)
        for (int x = 0; x < 12; ++x)
            ASSERT_EQ(image.pixelColor(x, y), QRect(corner, QSize(5, 4)).contains(x, y) ? Qt::red : Qt::white)
                << x << " " << y;
    EXPECT_EQ(drawn({0, 0}, nullptr).pixelColor(0, 0), Qt::black);
    // Rows run from 0 to 2; one outside them draws nothing.
    for (int row : {-1, 3}) EXPECT_EQ(drawn({0, row}, nullptr).pixelColor(0, 0), Qt::white);
}

TEST(Pictures, CellsLookTheSameWhereverTheyLie) {
    QPixmap strip = filled({18, 18}, Qt::black);
    // Leaves a black frame two pixels wide, whose scaled edges would show any shift in sampling
    // between positions.
    QPainter(&strip).fillRect(2, 2, 14, 14, Qt::red);
    strip.setDevicePixelRatio(2);
    for (const double ratio : {1.25, 1.5, 1.75}) {
        QImage first;
        for (int y = 0; y < 8; ++y) {
            QImage image(40, 40, QImage::Format_RGB32);
            image.setDevicePixelRatio(ratio);
            image.fill(Qt::white);
            QPainter painter(&image);
            const QPoint corner(1, y);
            drawPartialPixmap(painter, {0, 0}, strip, {1, 1}, &corner);
            painter.end();
            // The cell is expected to start on a whole pixel: at ratio 1.25, y = 3 gives 3.75 and
            // so row 4.
            const int top = qRound(y * ratio);
            // The 9 points of the cell take at most 15.75 pixels, at ratio 1.75, so 18 rows hold
            // all of it.
            const QImage cell = image.copy(0, top, 40, 18);
            if (y == 0) first = cell;
            EXPECT_EQ(cell, first) << ratio << " " << y;
        }
    }
}

TEST(Pictures, ADisabledLookLosesColourAndKeepsItsShape) {
    const auto grey = [](const QColor& color) {
        return applyGreyTransformation(filled({3, 3}, color)).pixelColor(1, 1);
    };
    // Black is lifted to 50 while white stays at 255, and unequal channels end up equal.
    EXPECT_EQ(grey(Qt::black), QColor(50, 50, 50));
    EXPECT_EQ(grey(Qt::white), QColor(255, 255, 255));
    EXPECT_EQ(grey(QColor(200, 100, 50)), QColor(150, 150, 150));
    EXPECT_EQ(grey(Qt::transparent).alpha(), 0);

    QWidget panel;
    panel.setPalette(QPalette(QColor(200, 100, 50)));
    QWidget child(&panel);
    panel.show();
    QPixmap look;
    createDisabledImage(&panel, &look);
    const QColor faded = look.toImage().pixelColor(1, 1);
    // The panel's colour has value 200 and saturation 255 * (200 - 50) / 200 = 191. The faded look
    // adds 35 to the first and takes 162 from the second, which leaves 235 and 29.
    EXPECT_EQ(faded.value(), 200 + 35);
    EXPECT_EQ(faded.saturation(), 191 - 162);

    QWidget inner(&panel);
    hideShowWidgets(true, &inner);
    hideShowWidgets(true, &panel);
    EXPECT_TRUE(child.isHidden());
    // While its children are hidden, the panel shows the same faded colour that
    // createDisabledImage gave.
    EXPECT_EQ(panel.grab().toImage().pixelColor(1, 1), faded);
    hideShowWidgets(false, &panel);
    EXPECT_FALSE(child.isHidden());
}

TEST(Files, AreListedWithWhatLiesBelow) {
    QTemporaryDir folder;
    QDir root(folder.path());
    ASSERT_TRUE(root.mkpath("sub/deep"));
    for (const char* name : {"b", "sub/deep/a", "z"}) {
        QFile file(root.filePath(name));
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    }
    // The link points to a listed file and must not appear in the result itself.
    ASSERT_TRUE(QFile::link(root.filePath("z"), root.filePath("link")));
    QStringList files{"kept"};
    enumDirectory(root, files, true);
    // New paths go behind what the list already held. The content of "sub" stands between "b" and
    // "z", where the folder sorts by name.
    EXPECT_EQ(files,
              QStringList({"kept", root.filePath("b"), root.filePath("sub/deep/a"), root.filePath("z")}));
    files.clear();
    QDir sub(root.filePath("sub"));
    // Without recursion nothing is found, since "sub" holds only a folder.
    enumDirectory(sub, files, false);
    EXPECT_TRUE(files.isEmpty());
}

TEST(Files, AHelpDocumentThatCantBeShownIsReportedWithItsPlace) {
    const auto original = dialogs();
    QString text, title;
    dialogs().message = [&](QWidget*, auto, const QString& shown, const QString& message, auto&&...) {
        title = shown;
        text = message;
        return QMessageBox::Ok;
    };
    // The address of a function tells which loaded library is meant; the help document is looked
    // for in that library's folder.
    const auto* module = reinterpret_cast<const void*>(&enumDirectory);
    const QFileInfo library(moduleLocation(module));
    ShowHelpDocumentation("Help", nullptr, "none.pdf", module);
    EXPECT_EQ(text, "Failed to load \"" + library.path() +
                        "/none.pdf\" help document.\r\nPlease try re-installing the package.");
    EXPECT_EQ(title, "Help");

    // There is no desktop to open it, or one that finds no program for it.
    const QTemporaryDir programs;
    const QByteArray path = qgetenv("PATH");
    // With an empty folder as the whole search path, no xdg-open is found in the first round.
    qputenv("PATH", programs.path().toLocal8Bit());
    for (const bool isDesktop : {false, true}) {
        QFile opener(programs.filePath("xdg-open"));
        if (isDesktop) {
            // In the second round an opener exists but ends with a failing status, which must lead
            // to the same message.
            ASSERT_TRUE(opener.open(QIODevice::WriteOnly) && opener.write("#!/bin/sh\nexit 3\n") > 0);
            // Linux refuses to run a file that is still open for writing.
            opener.close();
            opener.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
        }
        text.clear();
        // The library's own file stands in for a document because it surely exists, so the call
        // gets past the missing-file message.
        ShowHelpDocumentation("", nullptr, library.fileName(), module);
        // The message may come only after the call has returned, so the event loop has to run
        // until it does.
        EXPECT_TRUE(QTest::qWaitFor([&] { return !text.isEmpty(); }));
        EXPECT_EQ(text, "No program was found that shows PDF documents. Install one to read \"" +
                            library.filePath() + "\".");
        EXPECT_EQ(title, "Sonorak Editor");
    }
    qputenv("PATH", path);
    dialogs() = original;
}

TEST(MenuStyle, ItemsShowTheirStateInColour) {
    CMenuStyle style;
    auto type = QStyleOptionMenuItem::Normal;
    // Holds `type` by reference, so the assignment further down turns the later items into
    // submenus.
    const auto colorAt = [&](QStyle::State state, bool checked, const QPoint& point) {
        QStyleOptionMenuItem item;
        item.rect = QRect(0, 0, 100, 20);
        item.state = state;
        item.checkType = QStyleOptionMenuItem::NonExclusive;
        item.checked = checked;
        item.menuItemType = type;
        // The image is not filled beforehand, so the colours read must come from the style.
        QImage image(100, 20, QImage::Format_RGB32);
        QPainter painter(&image);
        style.drawControl(QStyle::CE_MenuItem, &item, &painter);
        painter.end();
        return image.pixelColor(point);
    };
    const QPoint bar(50, 3), mark(13, 9);
    EXPECT_EQ(colorAt(QStyle::State_Enabled, false, bar), QColor(51, 51, 51));
    EXPECT_EQ(colorAt(QStyle::State_Enabled | QStyle::State_Selected, false, bar), QColor(113, 36, 36));
    EXPECT_EQ(colorAt(QStyle::State_Enabled | QStyle::State_Selected | QStyle::State_Sunken, false, bar),
              QColor(255, 102, 0));
    // Without State_Enabled the item is grey, even when it is selected.
    EXPECT_EQ(colorAt(QStyle::State_Selected, false, bar), QColor(102, 102, 102));
    EXPECT_EQ(colorAt(QStyle::State_Enabled, true, mark), QColor(255, 102, 102));
    EXPECT_EQ(colorAt(QStyle::State_Enabled, false, mark), QColor(50, 50, 50));

    type = QStyleOptionMenuItem::SubMenu;
    const QPoint arrow(85, 10);
    EXPECT_EQ(colorAt(QStyle::State_Enabled | QStyle::State_Selected, false, arrow), QColor(Qt::white));
    EXPECT_EQ(colorAt(QStyle::State_Enabled, false, arrow), QColor(221, 221, 221));
}

TEST(MenuStyle, LinesAreEquallyThickOnAnyScreen) {
    CMenuStyle style;
    QMenu menu;
    menu.setStyle(&style);
    for (int separators = 0; separators < 4; ++separators) {
        // Each round adds to the same menu, so it holds as many separators as the counter says.
        if (separators) menu.addSeparator();
        menu.addAction("Open");
        menu.resize(menu.sizeHint());
        for (const double ratio : {1.0, 1.25, 1.5, 1.75, 2.0}) {
            QImage look((QSizeF(menu.size()) * ratio).toSize(), QImage::Format_RGB32);
            look.setDevicePixelRatio(ratio);
            menu.render(&look);
            // The thickness of each light line across a row or column without letters.
            const auto lines = [&](QPoint at, const QPoint& step) {
                std::string found;
                // Goes on one step past the edge while a run is open, so that a line on the last
                // pixel is counted too.
                for (int thickness = 0; look.valid(at) || thickness; at += step) {
                    const bool isLight = look.valid(at) && look.pixelColor(at).lightness() > 100;
                    if (!isLight && thickness) found += std::to_string(std::exchange(thickness, 0));
                    thickness += isLight;
                }
                return found;
            };
            // Thickness is the ratio rounded down: one pixel up to 1.75, two at 2.0.
            const char thickness = std::to_string(int(ratio)).front();
            // The column crosses the top and bottom borders and each separator. Three separators
            // at ratio 2.0 give "22222".
            EXPECT_EQ(lines({look.width() - 20, 0}, {0, 1}), std::string(2 + separators, thickness)) << ratio;
            // The row crosses only the left and right borders.
            EXPECT_EQ(lines({0, 4}, {1, 0}), std::string(2, thickness)) << ratio;
        }
    }
}

// A small screen with two layers, where a set bit in the mask means that the layer is shown.
// Folding clears the bit, so the initial 0b01 shows the first layer and folds the second. A null
// name tells the handler that the list has ended.
class LayeredScreen : public QWidget, public layerBase {
public:
    LayeredScreen() { componentName = "LayerTest"; }
    const char* layerName(int& position) override {
        return position < names.size() ? names[position] : nullptr;
    }
    bool isLayerFolded(int index) override { return !(mask & 1u << index); }
    void setLayerFolded(int index, bool folded) override {
        mask = folded ? mask & ~(1u << index) : mask | 1u << index;
    }
    void setLayerBitMask(std::uint32_t shown) override { mask = shown; }
    std::uint32_t layerBitMask() override { return mask; }
    CLayerHandler* layerHandler() override { return &handler; }

    QList<const char*> names{"Common", "Amp_EG"};
    std::uint32_t mask = 0b01;
    CLayerHandler handler{this};
};

TEST(LayerMenu, ShowsAndFoldsLayersAndKeepsADefault) {
    QTemporaryDir settings;
    // Sends the settings to an empty folder, so that the user's own are neither read nor changed
    // and no default exists yet.
    QSettings::setPath(QSettings::NativeFormat, QSettings::UserScope, settings.path());
    LayeredScreen screen;
    screen.handler.applyDefaultLayering(&screen);
    EXPECT_EQ(screen.mask, 0b01u);

    QMenu menu;
    ASSERT_TRUE(screen.handler.populateLayerMenu(&menu, &screen));
    QAction* envelope = menu.actions().last();
    // The underscore of the layer's name is shown as a hyphen.
    EXPECT_EQ(envelope->text(), "Show Amp-EG");
    EXPECT_FALSE(envelope->isChecked());
    envelope->trigger();
    EXPECT_EQ(screen.mask, 0b11u);
    // Stores 0b11. The next action clears the mask, so the value can only come back from the
    // stored default.
    screen.handler.setDefault();
    menu.actions()[1]->trigger();
    EXPECT_EQ(screen.mask, 0u);
    screen.handler.applyDefaultLayering(&screen);
    EXPECT_EQ(screen.mask, 0b11u);

    // With no layer names there is no menu to open, so the call returns false and does not wait.
    screen.names.clear();
    EXPECT_FALSE(screen.handler.executeLayerMenu(&screen, QPoint()));
}

TEST(LayerMenu, OpensForAnythingWithinTheScreen) {
    LayeredScreen screen;
    QWidget inner(&screen);
    inner.installEventFilter(&screen.handler);
    screen.show();
    int entries = 0;
    // Fires while the menu is open. Closing it lets sendEvent return, so the count is set before
    // it is checked.
    QTimer::singleShot(0, &screen, [&] {
        auto* menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        entries = static_cast<int>(menu->actions().size());
        menu->close();
    });
    QContextMenuEvent event(QContextMenuEvent::Mouse, QPoint(1, 1), QPoint(1, 1));
    QApplication::sendEvent(&inner, &event);
    EXPECT_EQ(entries, 5);
}

TEST(LayerData, RemembersWhichLayersFold) {
    QWidget first, second, third;
    third.setObjectName("own");
    CLayerData layers;
    layers.appendUILayer(&first, true, "one");
    // A null widget is skipped and takes no bit, so "two" has bit 1 and "own" bit 2. Only the
    // first and third can fold, hence 0b101.
    layers.appendUILayer(nullptr, true, "none");
    layers.appendUILayer(&second, false, "two");
    // Without a name the widget's object name is used.
    layers.appendUILayer(&third, true, nullptr);
    EXPECT_EQ(layers.getCollapsibleMask(), 0b101u);
    EXPECT_EQ(layers.getLayerNames(), QStringList({"one", "two", "own"}));
}

TEST(GridLayout, MakesTheGroupAsLargeAsItsLines) {
    struct Grid : CGridLayout {
        using CGridLayout::CGridLayout;
        QWidget* createGridWidget(QWidget* group, QPoint& position, int, int) override {
            auto* widget = new QWidget(group);
            widget->setGeometry(QRect(position, QSize(10, 20)));
            return widget;
        }
    };
    // Five widgets of 10 x 20 start at (3, 2) with gaps of 4 and 5. Two per row put the last at x
    // = 3, y = 2 + 2 * 25 = 52, and the group ends at 3 + 10 + 4 + 10 = 27 by 52 + 20 = 72. By
    // columns, the last is at x = 3 + 2 * 14 = 31. A line of eight is never filled, so the width
    // follows the five that exist.
    const struct {
        int perLine;
        bool rowMajor;
        QRect last;
        QSize size;
    } cases[] = {
        {2, true, {3, 52, 10, 20}, {27, 72}},
        {2, false, {31, 2, 10, 20}, {41, 47}},
        {8, true, {59, 2, 10, 20}, {69, 22}},
    };
    for (const auto& [perLine, rowMajor, last, size] : cases) {
        QWidget parent;
        Grid grid(&parent, QPoint(7, 8), 0, 5, perLine, 4, 5, rowMajor, QPoint(3, 2));
        QWidget* group = grid.createGroup(nullptr);
        EXPECT_EQ(group->parent(), &parent);
        EXPECT_EQ(group->geometry(), QRect(QPoint(7, 8), size));
        EXPECT_EQ(qobject_cast<QWidget*>(group->children().last())->geometry(), last);
    }
}

TEST(BufferedPainter, BringsItsPictureToTheWidgetWhenItGoes) {
    struct Panel : QWidget {
        void paintEvent(QPaintEvent*) override {
            // The painter goes at the end of the event, and only then does the red reach the
            // widget.
            YPainter painter(this);
            painter.fillRect(rect(), Qt::red);
        }
    } panel;
    EXPECT_EQ(panel.grab().toImage().pixelColor(5, 5), Qt::red);
}

TEST(ModalDialogObserver, ClosesOneDialogAfterTheOther) {
    TModalDialogObserver observer;
    EXPECT_FALSE(observer.moreProcessingNeeded());
    QDialog outer, inner;
    // Opens the inner dialog from within the outer one's event loop, so both are modal at once.
    // The first cancel ends only the inner one; the outer still counts as work to do and needs a
    // second.
    QTimer::singleShot(0, &outer, [&] {
        QTimer::singleShot(0, &inner, [&] { observer.cancelAllDialogs(); });
        EXPECT_EQ(inner.exec(), QDialog::Rejected);
        EXPECT_TRUE(observer.moreProcessingNeeded());
        observer.cancelAllDialogs();
    });
    EXPECT_EQ(outer.exec(), QDialog::Rejected);
    EXPECT_FALSE(observer.moreProcessingNeeded());
}

} // namespace
