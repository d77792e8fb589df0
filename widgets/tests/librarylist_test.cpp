/*
 * Drives a folder list with mouse, key and drag events and checks its rows, cursor, selection and
 * signals. The fixture fills one list with 25 items under two closed folders. Expected row counts
 * include the folder rows, so a fully open list has 27. Row and item numbers differ: with A open,
 * item n of A stands on row n + 1. A derived fixture has the list commit with a delay, and the
 * last two tests join lists to a shared scroll bar, its buttons and a search field.
 */
#include "widgets/clibrarylist.h"
#include "widgets/tests/hand.h"

#include <QDropEvent>
#include <QLineEdit>
#include <QMimeData>
#include <QPushButton>
#include <QScrollBar>
#include <QSignalSpy>
#include <QTest>

#include <gtest/gtest.h>

namespace {

// The fixture's height is computed from this, and so is the expected scroll range: 27 open rows
// leave a largest offset of 27 - 10 = 17.
constexpr int rowsShown = 10;

// Two folders, A with 20 items of group 0, and B with 5 of group 1. Each third one is a favourite.
class LibraryList : public testing::Test {
protected:
    // The members are built before this body runs, so the spies are already connected when fill()
    // adds the items, and a signal sent by the filling would be counted.
    explicit LibraryList(const CLibraryList::Options& options = {.multiSelect = true})
        : list(nullptr, {{"Name", 135, Qt::AlignLeft}, {"No.", 56, Qt::AlignRight}}, options) {
        list.resize(300, 27 + 13 * rowsShown);
        fill();
        list.show();
    }
    // Tests call this again halfway to see what outlives a new filling. Items are numbered in the
    // order they are added: 0 to 19 in A, 20 to 24 in B.
    void fill() {
        list.clearItems();
        for (int i = 0; i < 25; ++i)
            list.addItem(i < 20 ? "A" : "B",
                         {QString("Voice %1").arg(i), {QString::number(i)}, i >= 20, i % 3 == 0, true});
        list.finishItems();
    }
    // The middle of a row as it stands on the screen: 27 pixels of header, 13 for each row, so row
    // 0 gives y = 33. A scrolled list would have another entry there.
    static QPoint onRow(int row, int x = 60) { return {x, 27 + 13 * row + 6}; }
    void key(int key, Qt::KeyboardModifiers modifiers = {}) { Hand(list, modifiers).key(key); }

    CLibraryList list;
    Hand hand{list};
    QSignalSpy committed{&list, &CLibraryList::committed};
    QSignalSpy closes{&list, &CLibraryList::requestClose};
    QSignalSpy renames{&list, &CLibraryList::nameSelected};
};

TEST_F(LibraryList, FoldersOpenByEveryGestureOnceAndStayOpenWhenTheListIsFilledAgain) {
    const auto isOpen = [&] { return list.rowCount() == 22; };
    EXPECT_EQ(list.rowCount(), 2);
    hand.click(onRow(0));
    hand.pressAgain(onRow(0));
    hand.release(onRow(0));
    EXPECT_TRUE(isOpen()) << "double click";
    key(Qt::Key_Left);
    EXPECT_FALSE(isOpen());
    key(Qt::Key_Right);
    EXPECT_TRUE(isOpen());
    list.setScrollOffset(7);
    // Open folders and the scroll offset must survive this; the cursor must not.
    fill();
    EXPECT_TRUE(isOpen());
    EXPECT_EQ(list.scrollOffset(), 7);
    EXPECT_EQ(list.currentItem(), -1);
    list.allClose();
    EXPECT_EQ(list.rowCount(), 2);
    EXPECT_EQ(list.scrollOffset(), 0);
}

TEST_F(LibraryList, TheLinesBetweenColumnsAreEquallyThick) {
    for (const double ratio : {1.0, 1.25, 1.5, 1.75, 2.0}) {
        QImage look((QSizeF(list.size()) * ratio).toSize(), QImage::Format_RGB32);
        look.setDevicePixelRatio(ratio);
        // The shift puts the lines at other fractions of a pixel: at a ratio of 1.25, one point is
        // 1.25 pixels and two are 2.5.
        for (int x = 0; x < 4; ++x) { // of the list in its window
            list.render(&look, {x, 0});
            int light = 0;
            for (int column = 0; column < look.width(); ++column)
                light += look.pixelColor(column, look.height() / 2) == QColor(53, 54, 58);
            // Two lines, each as thick as the whole part of the ratio: 2 light pixels up to 1.75,
            // and 4 at 2.0.
            EXPECT_EQ(light, 2 * int(ratio)) << ratio << " " << x;
        }
    }
}

TEST_F(LibraryList, TheSearchFindsNamesAndColumnsAndHidesEmptyFolders) {
    list.allOpen();
    // Rows are the hits and the folders that hold them. " VOICE 2 " is trimmed and matched without
    // case: items 2 and 20 to 24 and two folders make 8. Blanks alone find everything, and the 9
    // favourites with their folders make 11.
    struct {
        const char* text;
        bool favourites;
        int rows;
    } const cases[] = {
        {" VOICE 2 ", false, 8}, {"23", false, 2}, {"  ", false, 27}, {"", true, 11}, {"none", false, 0}};
    for (const auto& each : cases) {
        list.narrowChecked(each.favourites);
        list.search(each.text);
        EXPECT_EQ(list.rowCount(), each.rows) << each.text;
    }
    key(Qt::Key_Down);
    EXPECT_EQ(list.currentItem(), -1);
}

TEST_F(LibraryList, ASearchBeginsWithWhatItFindsAndEndsAtTheCursor) {
    list.selectItem(18);
    const int before = list.scrollOffset();
    ASSERT_GT(before, 0);
    // This finds items 1 and 10 to 19, so 12 rows with the folder. Item 18 is the eleventh of
    // them, just below the 10 that fit, so an offset of 0 shows that the search does not scroll to
    // the cursor.
    list.search("Voice 1");
    EXPECT_EQ(list.scrollOffset(), 0);
    list.search("");
    EXPECT_EQ(list.scrollOffset(), before);
}

TEST_F(LibraryList, ASearchShowsItsHitsAndLeavesTheFoldersAsTheyWere) {
    list.search("Voice 2"); // one in A, and all of B
    EXPECT_EQ(list.rowCount(), 8);
    // Closing the folders during a search must not hide the hits of the next one, but it holds
    // once the search is cleared: 2 rows then.
    list.allClose();
    list.search("Voice 1");
    EXPECT_EQ(list.rowCount(), 12);
    fill();
    EXPECT_EQ(list.rowCount(), 12);
    list.search("");
    EXPECT_EQ(list.rowCount(), 2);

    // What one has gone to is seen afterwards.
    list.search("Voice 2");
    // Going to a hit opens its folder beyond the search: 2 folders and the 5 items of B make 7
    // rows.
    list.selectItem(21);
    list.search("");
    EXPECT_EQ(list.rowCount(), 7);
    EXPECT_EQ(list.currentItem(), 21);
}

TEST_F(LibraryList, TheCursorKeepsItsItemWhateverRowsComeAndGo) {
    list.selectItem(21);
    EXPECT_EQ(list.rowCount(), 7);
    list.allOpen();
    EXPECT_EQ(list.currentItem(), 21);
    // Only item 3 matches, so item 21 is hidden and neither cursor nor selection is reported. Both
    // return with the row.
    list.search("Voice 3");
    EXPECT_EQ(list.currentItem(), -1);
    EXPECT_TRUE(list.selectedItems().isEmpty());
    list.search("");
    EXPECT_EQ(list.selectedItems(), QList{21});
    list.allClose();
    key(Qt::Key_Down);
    // currentEntry() counts rows, folders included, so 0 is folder A here and not item 0.
    EXPECT_EQ(list.currentEntry(), 0) << "from no row to the first";
}

TEST_F(LibraryList, ARangeReachesFromItsFirstItemToTheCursor) {
    list.allOpen();
    list.selectItem(5);
    // Item 5 stays the fixed end. The range shrinks as the cursor comes back to it and then grows
    // on the other side.
    const std::pair<Qt::Key, QList<int>> steps[] = {{Qt::Key_Down, {5, 6}},
                                                    {Qt::Key_Down, {5, 6, 7}},
                                                    {Qt::Key_Up, {5, 6}},
                                                    {Qt::Key_Up, {5}},
                                                    {Qt::Key_Up, {4, 5}}};
    for (const auto& [pressed, selected] : steps) {
        key(pressed, Qt::ShiftModifier);
        EXPECT_EQ(list.selectedItems(), selected);
    }
}

TEST_F(LibraryList, ARangeHoldsOnlyOneGroup) {
    list.allOpen();
    list.selectItem(18);
    // The cursor passes item 19, folder B, and items 20 and 21; the selection stops at the end of
    // A.
    for (int i = 0; i < 4; ++i) key(Qt::Key_Down, Qt::ShiftModifier);
    EXPECT_EQ(list.selectedItems(), (QList{18, 19})) << "the others are under another folder";
    // The first row is a folder, which leaves no item selected.
    key(Qt::Key_Home);
    EXPECT_TRUE(list.selectedItems().isEmpty());
}

TEST_F(LibraryList, APressOnTheSelectionDragsAllOfItAndAClickSelectsOne) {
    int drags = 0;
    list.dragStartHandler = [&] { ++drags; };
    list.allOpen();
    list.selectItems({2, 3, 4});
    // Row 4 is item 3, in the middle of the selection. The press must leave the selection alone,
    // since a drag may follow: 13 pixels are not yet one, 26 are.
    hand.press(onRow(4));
    hand.move(onRow(5));
    EXPECT_EQ(drags, 0) << "a click that moved a little";
    hand.move(onRow(6));
    EXPECT_EQ(drags, 1);
    EXPECT_EQ(list.dragItems(), (QList{2, 3, 4}));
    hand.release(onRow(6));
    hand.click(onRow(4));
    EXPECT_EQ(list.selectedItems(), QList{3});
    EXPECT_EQ(committed.last().at(0), 3);
}

TEST_F(LibraryList, ASlowSecondClickOnANameRenamesAndADoubleClickCloses) {
    // A rename can be told from a double click only after this interval, so it is made short and
    // each wait of 60 ms outlasts it.
    QApplication::setDoubleClickInterval(30);
    list.allOpen();
    hand.click(onRow(3));
    QTest::qWait(60);
    EXPECT_TRUE(renames.isEmpty()) << "it was not selected before";
    hand.click(onRow(3));
    QTest::qWait(60);
    ASSERT_EQ(renames.size(), 1);
    EXPECT_EQ(renames[0][0], 2);
    // The first of these clicks could start a rename as well; the second press must call it off.
    hand.click(onRow(3));
    hand.pressAgain(onRow(3));
    hand.release(onRow(3));
    QTest::qWait(60);
    EXPECT_EQ(renames.size(), 1);
    EXPECT_EQ(closes.size(), 1);
}

TEST_F(LibraryList, OnlyRowsThatTakeADropAcceptIt) {
    list.allOpen();
    list.setAcceptDrops(true);
    list.dropTest = [](int item, bool, const QMimeData&) {
        return item == 2 ? Qt::MoveAction : Qt::IgnoreAction;
    };
    QMimeData data;
    // Qt sends move events only to a widget that has accepted the enter event, so it is accepted
    // even over a row that refuses the drop.
    QDragEnterEvent enter(onRow(1), Qt::MoveAction, &data, Qt::LeftButton, {});
    QApplication::sendEvent(&list, &enter);
    EXPECT_TRUE(enter.isAccepted()) << "or no move would come";
    // Row 3 is item 2, the one that dropTest takes. Going back to row 1 shows that an earlier yes
    // is not kept.
    for (const int row : {1, 3, 1}) {
        QDragMoveEvent move(onRow(row), Qt::CopyAction | Qt::MoveAction, &data, Qt::LeftButton, {});
        QApplication::sendEvent(&list, &move);
        EXPECT_EQ(move.isAccepted(), row == 3);
    }
}

class DelayedList : public LibraryList {
protected:
    DelayedList() : LibraryList({.commitImmediately = false}) {}
};

TEST_F(DelayedList, ChoosesTheItemThatTheKeysEndOn) {
    list.allOpen();
    // From no row, four steps reach folder A and items 0, 1 and 2. The items passed on the way
    // must not be committed.
    for (int i = 0; i < 4; ++i) key(Qt::Key_Down);
    EXPECT_TRUE(committed.isEmpty());
    QTest::qWait(200);
    ASSERT_EQ(committed.size(), 1);
    EXPECT_EQ(committed[0][0], 2);

    key(Qt::Key_Down);
    list.flushPendingCommit();
    EXPECT_EQ(committed.size(), 2) << "at once";
    key(Qt::Key_Down);
    // Filling drops the pending choice, so the flush after it has nothing to send.
    fill();
    list.flushPendingCommit();
    EXPECT_EQ(committed.size(), 2) << "what is gone is not chosen";
}

TEST_F(LibraryList, ItsScrollBarFollowsTheListThatIsShown) {
    QWidget page;
    QScrollBar bar(&page);
    QPushButton up(&page), down(&page);
    CLibraryList other(&page, {{"Name", 135, Qt::AlignLeft}}, {});
    ScrolledLists lists(bar, up, down);
    lists.show(&list);
    list.allOpen();
    EXPECT_EQ(bar.maximum(), 27 - rowsShown);
    // One click goes from 0 to the end, 17, where rows 17 to 26 fill the list.
    down.click();
    EXPECT_EQ(bar.value(), 17) << "the last page is full";
    bar.setValue(3);
    EXPECT_EQ(list.scrollOffset(), 3);
    // The empty list shrinks the bar's range to 0. That must not be written back to the hidden
    // list, which keeps its offset of 3.
    lists.show(&other);
    EXPECT_TRUE(list.isHidden());
    EXPECT_EQ(bar.maximum(), 0);
    EXPECT_EQ(list.scrollOffset(), 3);
}

TEST_F(LibraryList, TheKeysGoFromTheSearchToItsHitsAndToTheListThatIsShown) {
    QWidget page;
    QScrollBar bar(&page);
    QPushButton up(&page), down(&page), panel(&page);
    QLineEdit field(&page);
    CLibraryList other(&page, {{"Name", 135, Qt::AlignLeft}}, {});
    list.setParent(&page);
    ScrolledLists lists(bar, up, down);
    lists.takeKeysOf({&panel});
    lists.searchWith(field);
    lists.show(&list);
    page.show();
    page.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&page));

    // Each key is tried three ways: without hits the focus stays in the field, with Ctrl nothing
    // is committed, and alone it goes to item 2, the first hit below its folder, and commits once.
    for (const int key : {Qt::Key_Down, Qt::Key_Return, Qt::Key_Enter}) {
        SCOPED_TRACE(key);
        list.release();
        field.setFocus();
        field.setText("none");
        Hand(field).key(key);
        EXPECT_TRUE(field.hasFocus());
        field.setText("Voice 2");
        Hand(field, Qt::ControlModifier).key(key);
        EXPECT_TRUE(committed.isEmpty());
        Hand(field).key(key);
        EXPECT_TRUE(list.hasFocus());
        EXPECT_EQ(list.currentItem(), 2);
        ASSERT_EQ(committed.size(), 1);
        committed.clear();
    }
    EXPECT_TRUE(closes.isEmpty());
    field.setFocus();
    lists.show(&other);
    EXPECT_TRUE(field.hasFocus());
    // The panel hands its focus to the list that is shown, whereas the search field kept its own
    // when the lists changed.
    panel.setFocus();
    EXPECT_TRUE(other.hasFocus());
    lists.show(&list);
    EXPECT_TRUE(list.hasFocus());
    // The page would delete its children when it goes out of scope, but this list is a member of
    // the fixture, so it has to be taken out first.
    list.setParent(nullptr);
}

} // namespace
