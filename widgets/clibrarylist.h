#pragma once

#include "widgets/handling.h"

#include <QBasicTimer>
#include <QHash>
#include <QList>
#include <QPixmap>
#include <QSet>
#include <QStringList>
#include <QWidget>

#include <functional>

class QAbstractButton;
class QDropEvent;
class QLineEdit;
class QScrollBar;

// The list of a library: thousands of items under folders that open, each with a name and further columns.
// It has a cursor, a selection, a search and a filter for favourites, and tells what is chosen in it.
//
// Fill it with clearItems(), addItem() for each item, and finishItems(). An item is known by its place in the
// order in which it was added, until the next clearItems().
class SONORAK_WIDGETS_EXPORT CLibraryList : public QWidget {
    Q_OBJECT

public:
    struct Column {
        QString title;
        int width;
        Qt::Alignment alignment; // of the texts below the title
    };

    struct Options {
        bool multiSelect = false;
        int sortColumn = -1; // 0 sorts by name, 1 by the next column; else the order is the owner's
        bool highlightCommitted = true; // the chosen item stays white
        bool commitImmediately = true;  // else a key chooses only when no other one follows
    };

    struct Item {
        QString name;
        QStringList texts; // of the columns after the name
        int group = 0;     // only items of one group are selected together
        bool favourite = false;
        bool checkable = false; // shows a mark that makes it a favourite
    };

    // The first column has the names of folders and items.
    CLibraryList(QWidget* parent, QList<Column> columns, const Options& options);

    // Forgets everything but which folders are open and how far the list is scrolled.
    void clearItems();
    void addFolder(const QString& title); // not shown until it has items
    void addItem(const QString& folder, Item item);
    void finishItems();
    // Changes what an item shows, but not its place.
    void setItem(int item, const QString& name, const QStringList& texts, bool favourite);

    const Item& item(int index) const { return m_items[index]; }
    int itemCount() const { return int(m_items.size()); }

    // Moves the cursor there, opens its folder and selects the item alone.
    void selectItem(int item);
    void selectItems(const QList<int>& items);
    void selectFolder(int item); // the folder of that item

    QList<int> selectedItems() const; // those that can be seen, from top to bottom
    int currentItem() const;          // -1 on a folder
    int currentEntry() const;         // on a folder its first item, else -1
    int itemAt(const QPoint& position) const;
    QRect itemRect(int item) const;             // of its name; null where it can't be seen
    QList<int> folderItems(int item) const;     // all items of its folder, in their order
    QList<int> folderItemsFrom(int item) const; // the item and those that follow

    void commitCurrent();
    void flushPendingCommit();

    // While a word is searched, folders with hits are shown open. Goes to the first hit, as a key does.
    bool isSearching() const { return !m_search.isEmpty(); }
    void goToFirstHit();

    // Outlines rows for half a second.
    void flashItems(const QList<int>& items);
    void flashFolderOf(int item);
    void flashSelection();

    int scrollOffset() const { return m_scrollOffset; }
    int rowsPerPage() const;
    int rowCount() const { return int(rows().size()); }

    // Called when the user drags what dragItems or, for a whole folder, dragFolder tells.
    std::function<void()> dragStartHandler;
    const QList<int>& dragItems() const { return m_dragItems; }
    bool dragsFolder() const { return m_dragFolder >= 0; }

    // What dropping on an item, or on the folder that begins with it, would do: IgnoreAction refuses. The
    // handler does it.
    using Drop = std::function<Qt::DropAction(int item, bool onFolder, const QMimeData& data)>;
    Drop dropTest, dropHandler;

public slots:
    void setScrollOffset(int offset);
    void allOpen() { openAll(true); }
    void allClose() { openAll(false); }
    void folderUp();
    void folderDown();
    // Opens or closes a folder; on an item, asks to close. From no row it leads to what is searched.
    void decision();
    void search(const QString& text);
    void narrowChecked(bool on); // to favourites
    void release();              // forgets cursor, selection, choice and a press

signals:
    void moved();
    void scrollChanged();
    void selectChanged();
    void committed(int item);    // chosen
    void nameSelected(int item); // to be renamed
    void requestClose();
    void toggled(int item, bool favourite);

protected:
    void paintEvent(QPaintEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dragLeaveEvent(QDragLeaveEvent* event) override;
    void dropEvent(QDropEvent* event) override;
    void timerEvent(QTimerEvent* event) override;

private:
    struct Folder {
        QString title;
        QList<int> items;
        int visible = 0; // pass the filters
        bool open = false;
        bool openInSearch = true;
        int row = -1;
    };
    struct Status {
        int folder;
        bool visible = true;
        bool selected = false;
        int row = -1;
    };
    // A row, or what stands there whatever its row: a folder, or an item of it.
    struct Entry {
        int folder = -1;
        int item = -1;

        bool isFolder() const { return folder >= 0 && item < 0; }
        bool operator==(const Entry&) const = default;
    };
    enum class By { mouse, key };

    bool isItem(int item) const { return item >= 0 && item < m_items.size(); }
    const QList<Entry>& rows() const;
    Entry entryAt(int row) const { return row >= 0 && row < rowCount() ? rows()[row] : Entry(); }
    int rowOf(const Entry& entry) const;
    int rowAt(const QPoint& position) const;
    int folderIndex(const QString& title);
    bool& isOpen(int folder) const;

    void refilter();
    bool passes(const Item& item) const;
    void openAll(bool open);
    void toggleFolder(int folder);
    void scrollToFolder(int folder);
    void scrollTo(int offset);
    void clampScrollOffset();
    void ensureCurrentVisible();

    void setCursor(const Entry& entry);
    void select(int item, bool selected = true);
    void clearSelection();
    void selectAlone(const Entry& entry);
    void moveCursor(int row, Qt::KeyboardModifiers keys);
    void completeClick(int row, Qt::KeyboardModifiers keys, By by);
    void commit(int item);
    void toggleFavourite(int item);
    void rename(const QPoint& position);
    void goTo(int row, Qt::KeyboardModifiers keys);
    void flash(const QList<int>& rows);

    QRect band(int row) const; // what is highlighted of a row
    QRect clickable(int row) const;
    int columnStart(qsizetype column) const;
    bool isOnIcon(int x) const;
    bool isOnCheck(int x) const;
    void paintHeader(QPainter& painter) const;
    void paintRow(QPainter& painter, int row) const;
    void drawText(QPainter& painter, const QRect& place, const QString& text, Qt::Alignment alignment) const;
    void track(QDropEvent& event);
    void endTracking();

    const QList<Column> m_columns;
    const Options m_options;
    const QFont m_headerFont, m_folderFont, m_itemFont;
    const QPixmap m_folderIcons, m_checks;

    QList<Item> m_items;
    mutable QList<Status> m_status; // one for each item
    mutable QList<Folder> m_folders;
    QHash<QString, int> m_folderOf; // by title
    mutable QList<Entry> m_rows;
    mutable bool m_rowsChanged = false;
    QSet<QString> m_openTitles; // before clearItems()

    int m_scrollOffset = 0;
    Entry m_cursor;
    Entry m_anchor; // where a range begins
    int m_selectedCount = 0;
    int m_selectedGroup = -1;
    int m_committed = -1;
    int m_pending = -1; // chosen when its timer ends
    QBasicTimer m_commitTimer;
    QString m_search;
    Entry m_cursorBeforeSearch;
    bool m_favouritesOnly = false;

    QList<int> m_flashRows;
    QBasicTimer m_flashTimer;

    int m_pressedRow = -1;
    QPoint m_pressPosition;
    Qt::KeyboardModifiers m_pressKeys;
    bool m_pressTaken = false;  // by a mark
    bool m_wasSelected = false; // before the press
    bool m_canDrag = false;
    int m_dragFolder = -1;
    QList<int> m_dragItems;
    QPoint m_clickPosition; // of a click that may become a double click
    bool m_clickCounts = false;
    QBasicTimer m_clickTimer;
    WheelSteps m_wheel;

    int m_dropRow = -1;
    int m_scrollBy = 0; // while something is dragged above or below the rows
    QBasicTimer m_scrollTimer;
};

// Joins the lists that take turns at one place with their scroll bar and the buttons that go from folder to
// folder.
class SONORAK_WIDGETS_EXPORT ScrolledLists : public QObject {
    Q_OBJECT

public:
    ScrolledLists(QScrollBar& bar, QAbstractButton& folderUp, QAbstractButton& folderDown);

    // These give the keys that they get to the shown list.
    void takeKeysOf(const QList<QWidget*>& widgets);
    // The word in this field is searched. From there, Down leads to the first hit, and so does Return while
    // the cursor is on none.
    void searchWith(QLineEdit& field);

    // Shows this list in place of the one before, whose keys it takes.
    void show(CLibraryList* list);
    CLibraryList* shown() const { return m_list; }

protected:
    bool eventFilter(QObject* field, QEvent* event) override;

private:
    void follow();

    QScrollBar& m_bar;
    QAbstractButton& m_folderUp;
    QAbstractButton& m_folderDown;
    QList<QWidget*> m_withoutKeys;
    CLibraryList* m_list = nullptr;
};
