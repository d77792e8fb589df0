/*
 * Shows items in folders as one flat list of rows, with a cursor, a selection, a committed item, a
 * search and drops, and ties such lists to a scroll bar and buttons. Calls name items by their
 * index in m_items; row numbers are derived from that and rebuilt once m_rowsChanged is set. A
 * filling runs from clearItems through addFolder and addItem to finishItems. Clicks and moving
 * keys go through moveCursor and then completeClick, which commits. ScrolledLists needs a list
 * from show() before its search field is used.
 */
#include "widgets/clibrarylist.h"

#include "utilities/application.h"
#include "utilities/lines.h"
#include "utilities/pictures.h"
#include "utilities/text.h"
#include "widgets/conoffbutton.h"

#include <QApplication>
#include <QDragMoveEvent>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMimeData>
#include <QPainter>
#include <QScrollBar>

#include <algorithm>

namespace {

constexpr int rowHeight = 13, headerHeight = 27;
constexpr int edge = 3;       // nothing is drawn or clicked there
constexpr int nameX = 25;     // of folders and marks
constexpr int itemNameX = 38; // beside the mark
constexpr int columnGap = 7;  // with a line in it
constexpr int iconX = 5;
constexpr int page = 10; // rows
constexpr int commitDelay = 550, quickCommitDelay = 110;
constexpr int flashTime = 500, scrollTime = 100;

constexpr QColor titleColour(204, 204, 204), textColour(190, 190, 190), lineColour(53, 54, 58);
constexpr QColor cursorColour(135, 65, 15, 153), selectionColour(135, 65, 15, 77);

QFont fontOf(const char* family, int size) {
    QFont font(family);
    font.setPixelSize(size);
    font.setStyleStrategy(QFont::PreferQuality);
    return font;
}

// The size of one picture in logical pixels, so that a strip with a higher pixel ratio takes the
// same place in a row.
QSize cellSize(const QPixmap& strip, QSize grid) {
    const QSize size = strip.deviceIndependentSize().toSize();
    return {size.width() / grid.width(), size.height() / grid.height()};
}
constexpr QSize iconGrid(1, 4), checkGrid(2, 2);

// In the middle of a row.
void drawFrame(QPainter& painter, const QPixmap& strip, QSize grid, QPoint frame, int x, const QRect& band) {
    // A band is 11 pixels high, so a picture of 7 begins 2 pixels below its top.
    const QPoint corner(x, band.top() + (band.height() - cellSize(strip, grid).height()) / 2);
    NS_Utilities::drawPartialPixmap(painter, frame, strip, grid, &corner);
}

} // namespace

CLibraryList::CLibraryList(QWidget* parent, QList<Column> columns, const Options& options)
    : QWidget(parent), m_columns(std::move(columns)), m_options(options),
      m_headerFont(fontOf("Brevandi font 10", 10)), m_folderFont(fontOf("Brevandi font 7 Bold", 7)),
      m_itemFont(fontOf("Brevandi font 7 Reg", 7)),
      m_folderIcons(NS_Utilities::loadPixmap(":/img/common/brvd_frd.png")),
      m_checks(NS_Utilities::loadPixmap(":/img/common/brvd_nsw_lib_check.png")) {
    setFocusPolicy(Qt::ClickFocus);
    const auto addButton = [&](const char* name, const char* face, int y, auto slot) {
        auto* button = new COnOffButton(this, name);
        button->setCheckable(false);
        button->setCombinedImage(NS_Utilities::loadPixmap(face));
        button->setnSubImages(2);
        // A click on the button leaves the keys with the list.
        button->setFocusProxy(this);
        // Takes the size of one of the two stacked pictures, so the image has to be set before.
        button->setGeometry(QRect({6, y}, cellSize(button->combinedImage(), {1, 2})));
        connect(button, &QAbstractButton::clicked, this, slot);
    };
    addButton("openAll", ":/img/common/brvd_nsw_all_open.png", 5, &CLibraryList::allOpen);
    addButton("closeAll", ":/img/common/brvd_nsw_all_close.png", 17, &CLibraryList::allClose);
}

// Filling

void CLibraryList::clearItems() {
    // Open folders are remembered by title, because their indices don't outlive the filling.
    // finishItems opens them again.
    m_openTitles.clear();
    for (const Folder& folder : std::as_const(m_folders))
        if (folder.open) m_openTitles.insert(folder.title);
    m_items.clear();
    m_status.clear();
    m_folders.clear();
    m_folderOf.clear();
    m_rowsChanged = true;
    release();
    // A commit that still waits would name an item of the old filling.
    m_commitTimer.stop();
}

// Finds a folder or makes it, so folders stand in the order in which their titles are first
// mentioned.
int CLibraryList::folderIndex(const QString& title) {
    const auto known = m_folderOf.constFind(title);
    if (known != m_folderOf.cend()) return *known;
    m_folders.append({title, {}});
    return m_folderOf[title] = int(m_folders.size()) - 1;
}

// What is opened and closed during a search is forgotten with it.
bool& CLibraryList::isOpen(int folder) const {
    // Returns a reference, so that callers also write to the state that is in force: what openAll
    // does during a search leaves the other state alone.
    return isSearching() ? m_folders[folder].openInSearch : m_folders[folder].open;
}

void CLibraryList::addFolder(const QString& title) {
    folderIndex(title);
}

void CLibraryList::addItem(const QString& title, Item item) {
    // The index is the item's number in all later calls. Sorting moves it only within
    // folder.items, never within m_items.
    const int index = int(m_items.size());
    const int folderNumber = folderIndex(title);
    m_items.append(std::move(item));
    m_status.append(Status{folderNumber});

    Folder& folder = m_folders[folderNumber];
    const int column = m_options.sortColumn;
    auto place = folder.items.end();
    if (column >= 0 && column < m_columns.size()) {
        const auto key = [&](int each) {
            return column == 0 ? m_items[each].name : m_items[each].texts.value(column - 1);
        };
        // Goes behind equal keys, so items with the same text keep the order in which they were
        // added. Between "A" and "C", a "B" is put before "C". The item has to be in m_items
        // already, since its key is read from there.
        place = std::ranges::upper_bound(folder.items, key(index), {}, key);
    }
    folder.items.insert(place, index);
    // Counted as visible for now; finishItems counts anew with the filter.
    ++folder.visible;
    m_rowsChanged = true;
}

void CLibraryList::finishItems() {
    release();
    for (Folder& folder : m_folders) folder.open = folder.open || m_openTitles.contains(folder.title);
    refilter();
}

// Replaces the data only. The place in the sorted folder, the filter result and the picture stay
// as they are until something else renews them.
void CLibraryList::setItem(int item, const QString& name, const QStringList& texts, bool favourite) {
    if (!isItem(item)) return;
    m_items[item].name = name;
    m_items[item].texts = texts;
    m_items[item].favourite = favourite;
}

// Rows

const QList<CLibraryList::Entry>& CLibraryList::rows() const {
    // Rebuilds the rows only when they are asked for, so many changes in a series cost one pass.
    // The pass also writes each row number back to its folder or item, which makes rowOf a simple
    // lookup. An open folder with two visible items followed by a closed one gives rows 0, 1, 2
    // and 3.
    if (!std::exchange(m_rowsChanged, false)) return m_rows;
    m_rows.clear();
    for (Status& status : m_status) status.row = -1;
    for (int i = 0; i < m_folders.size(); ++i) {
        Folder& folder = m_folders[i];
        // A folder without visible items gets no row. So one that has a row holds at least one
        // item, and items.front() can be used on it.
        folder.row = folder.visible > 0 ? int(m_rows.size()) : -1;
        if (folder.visible == 0) continue;
        m_rows.append(Entry{i});
        if (!isOpen(i)) continue;
        for (const int item : std::as_const(folder.items)) {
            // Items that are filtered out or lie in a closed folder keep the row -1 from above.
            if (!m_status[item].visible) continue;
            m_status[item].row = int(m_rows.size());
            m_rows.append(Entry{i, item});
        }
    }
    return m_rows;
}

int CLibraryList::rowOf(const Entry& entry) const {
    // Brings the row numbers up to date before one is read.
    rows();
    if (entry.item >= 0) return m_status[entry.item].row;
    return entry.folder >= 0 ? m_folders[entry.folder].row : -1;
}

int CLibraryList::rowsPerPage() const {
    // A row that is cut off at the bottom doesn't count: a height of 310 gives 283 / 13, which is
    // 21 rows.
    return std::max(height() - headerHeight, 0) / rowHeight;
}

// Both filters must agree. The word may stand in the name or in any of the other texts, in upper
// or lower case.
bool CLibraryList::passes(const Item& item) const {
    if (m_favouritesOnly && !item.favourite) return false;
    const auto holds = [&](const QString& text) { return text.contains(m_search, Qt::CaseInsensitive); };
    return m_search.isEmpty() || holds(item.name) || std::ranges::any_of(item.texts, holds);
}

void CLibraryList::refilter() {
    for (Folder& folder : m_folders) folder.visible = 0;
    for (int i = 0; i < m_items.size(); ++i) {
        m_status[i].visible = passes(m_items[i]);
        // Adds 0 or 1, so the folder ends up with the number of its visible items.
        m_folders[m_status[i].folder].visible += m_status[i].visible;
    }
    m_rowsChanged = true;
    emit moved();
    // Fewer rows may be left than before; this clamps the offset to them and lets the scroll bar
    // follow.
    scrollTo(m_scrollOffset);
    emit selectChanged();
}

// Begins with the first that is found. After the search, the cursor is seen again, also where it has gone
// meanwhile.
void CLibraryList::search(const QString& text) {
    const QString word = text.trimmed();
    // Noted as long as no search runs, so it holds the cursor from before the first letter.
    if (m_search.isEmpty()) m_cursorBeforeSearch = m_cursor;
    // Only a new word goes back to the top and opens the folders. A space typed after "bass" is
    // trimmed away and leaves the place as it is.
    if (std::exchange(m_search, word) != word) {
        m_scrollOffset = 0;
        for (Folder& folder : m_folders) folder.openInSearch = true;
        // An item chosen during the search may lie in a folder that is closed outside it. Without
        // this it would have no row, and ensureCurrentVisible below would do nothing.
        if (word.isEmpty() && m_cursor.item >= 0 && m_cursor != m_cursorBeforeSearch)
            m_folders[m_cursor.folder].open = true;
    }
    refilter();
    if (word.isEmpty()) ensureCurrentVisible();
}

void CLibraryList::narrowChecked(bool on) {
    m_favouritesOnly = on;
    refilter();
}

void CLibraryList::openAll(bool open) {
    for (int i = 0; i < m_folders.size(); ++i) isOpen(i) = open;
    m_rowsChanged = true;
    emit moved();
    scrollTo(m_scrollOffset);
    emit selectChanged();
}

void CLibraryList::toggleFolder(int folder) {
    isOpen(folder) = !isOpen(folder);
    m_rowsChanged = true;
    scrollTo(m_scrollOffset);
}

// Scrolling

void CLibraryList::clampScrollOffset() {
    // With 30 rows and 21 on a page the offset runs from 0 to 9. The inner maximum keeps the upper
    // bound from going below the lower one when all rows fit.
    m_scrollOffset = std::clamp(m_scrollOffset, 0, std::max(rowCount() - rowsPerPage(), 0));
}

// Emits nothing, because the scroll bar calls it with its own value. Changes that begin in the
// list go through scrollTo, which tells the bar.
void CLibraryList::setScrollOffset(int offset) {
    m_scrollOffset = offset;
    clampScrollOffset();
    update();
}

void CLibraryList::scrollTo(int offset) {
    setScrollOffset(offset);
    emit scrollChanged();
}

// Scrolls no further than needed. With 21 rows on a page and offset 0, row 25 leads to offset 5
// and becomes the last one shown. A cursor without a row changes nothing.
void CLibraryList::ensureCurrentVisible() {
    const int row = rowOf(m_cursor);
    if (row < 0) return;
    if (row < m_scrollOffset) scrollTo(row);
    if (row >= m_scrollOffset + rowsPerPage()) scrollTo(row - rowsPerPage() + 1);
}

void CLibraryList::folderUp() {
    if (m_scrollOffset <= 0) return;
    const Entry top = entryAt(m_scrollOffset);
    // With an item at the top this goes to the item's own folder, with a folder at the top to the
    // one before. Folders without visible items are passed over, as they have no row to scroll to.
    int folder = top.isFolder() ? top.folder - 1 : top.folder;
    while (folder >= 0 && m_folders[folder].visible == 0) --folder;
    if (folder >= 0) scrollTo(rowOf({folder}));
}

void CLibraryList::folderDown() {
    if (m_scrollOffset >= rowCount() - rowsPerPage()) return;
    int folder = entryAt(m_scrollOffset).folder + 1;
    while (folder < m_folders.size() && m_folders[folder].visible == 0) ++folder;
    if (folder < m_folders.size()) scrollTo(rowOf({folder}));
}

// Cursor and selection

void CLibraryList::setCursor(const Entry& entry) {
    m_cursor = entry;
    emit moved();
}

void CLibraryList::select(int item, bool selected) {
    Status& status = m_status[item];
    const int group = m_items[item].group;
    // The selected items all belong to one group: while any is selected, an item of another group
    // is refused. The return for an unchanged state also keeps m_selectedCount right, which must
    // go up or down once per real change.
    if (status.selected == selected || (selected && m_selectedCount > 0 && m_selectedGroup != group)) return;
    status.selected = selected;
    m_selectedCount += selected ? 1 : -1;
    m_selectedGroup = group;
}

void CLibraryList::clearSelection() {
    for (Status& status : m_status) status.selected = false;
    m_selectedCount = 0;
}

void CLibraryList::selectAlone(const Entry& entry) {
    // Comes first, so that the group of the old selection can't refuse the new item.
    clearSelection();
    select(entry.item);
    m_anchor = entry;
}

void CLibraryList::selectItem(int item) {
    if (!isItem(item) || !m_status[item].visible) return;
    const Entry entry{m_status[item].folder, item};
    // The item has a row only in an open folder, and the steps below need that row.
    if (!std::exchange(isOpen(entry.folder), true)) m_rowsChanged = true;
    setCursor(entry);
    // The first item to be selected counts as committed, without the signal. Later calls leave the
    // committed item alone.
    if (m_committed < 0) m_committed = item;
    selectAlone(entry);
    clampScrollOffset();
    ensureCurrentVisible();
    // Repeated even if the offset is the same, since opening the folder may have added rows that
    // the scroll bar has to learn of.
    scrollTo(m_scrollOffset);
}

void CLibraryList::selectItems(const QList<int>& items) {
    const auto first = std::ranges::find_if(items, [&](int item) { return isItem(item); });
    if (first == items.end()) return;
    // Set here because selectItem only fills in a committed item when there is none. The first
    // valid number in the list gets the cursor; the others join the selection if their group fits.
    m_committed = *first;
    clearSelection();
    selectItem(*first);
    for (const int item : items)
        if (isItem(item)) select(item);
    update();
}

void CLibraryList::selectFolder(int item) {
    if (!isItem(item)) return;
    clearSelection();
    m_committed = -1;
    m_cursor = {m_status[item].folder};
    update();
}

// Forgets whatever names an item, a folder or a row, as those numbers mean nothing after a new
// filling. Nothing is emitted.
void CLibraryList::release() {
    m_cursor = m_anchor = {};
    clearSelection();
    m_committed = -1;
    m_pressedRow = -1;
    m_canDrag = m_wasSelected = false;
    update();
}

QList<int> CLibraryList::selectedItems() const {
    QList<int> selected;
    if (m_selectedCount == 0) return selected;
    // Gives the items from top to bottom, not in the order of selecting. Those in closed folders
    // or outside the filter are left out, though they stay selected and counted.
    for (const Entry& entry : rows())
        if (entry.item >= 0 && m_status[entry.item].selected) selected.append(entry.item);
    return selected;
}

int CLibraryList::currentItem() const {
    // A cursor that is filtered out or in a closed folder counts as none, but m_cursor keeps it
    // for when the row comes back.
    return rowOf(m_cursor) >= 0 ? m_cursor.item : -1;
}

// Lets a folder be named by an item number: its first item stands for it, even if the filter hides
// that one.
int CLibraryList::currentEntry() const {
    return m_cursor.isFolder() && rowOf(m_cursor) >= 0 ? m_folders[m_cursor.folder].items.front() : -1;
}

QList<int> CLibraryList::folderItems(int item) const {
    return isItem(item) ? m_folders[m_status[item].folder].items : QList<int>();
}

QList<int> CLibraryList::folderItemsFrom(int item) const {
    const QList<int> items = folderItems(item);
    return items.mid(std::max<qsizetype>(items.indexOf(item), 0));
}

// The first half of a click, or of a key that moves the cursor.
void CLibraryList::moveCursor(int row, Qt::KeyboardModifiers keys) {
    // Needs a row that exists, since the item's status is read without a check; goTo and
    // mousePressEvent see to that.
    const Entry target = entryAt(row);
    const bool shift = keys & Qt::ShiftModifier, control = keys & Qt::ControlModifier;
    // The anchor is kept as an entry and turned into a row only here, because opening folders and
    // searching shift the rows.
    const int anchor = rowOf(m_anchor);
    const bool extends = m_options.multiSelect && shift && anchor >= 0;

    if (extends && (m_cursor.isFolder() || m_selectedCount > 0)) {
        if (!control) clearSelection();
        // Takes the rows from the anchor up to, but not including, the target, in either
        // direction. With the anchor at row 2 and a click on row 5, it selects 2, 3 and 4, and the
        // select below adds 5. Folder rows are stepped over. Ctrl together with Shift adds to the
        // selection instead of replacing it.
        for (int each = anchor; each != row; each += anchor < row ? 1 : -1)
            if (const int item = entryAt(each).item; item >= 0) select(item);
    }
    if (target.isFolder()) {
        if (control) return;
        if (!shift) clearSelection();
        // A folder may be the start of a later range, but only while no item is selected.
        if (m_selectedCount == 0) m_anchor = target;
    } else if (extends && (m_anchor.isFolder() || m_selectedCount > 0)) {
        select(target.item);
    } else if (m_options.multiSelect && control && !shift) {
        // Whether Ctrl adds or removes the item is decided in completeClick, so that a press alone
        // changes nothing yet.
        return;
    } else if (!m_status[target.item].selected) { // else all that is selected can be dragged
        selectAlone(target);
    }
    setCursor(target);
    ensureCurrentVisible();
    update();
    emit selectChanged();
}

// The second half: at the release of the mouse where the press may begin a drag.
void CLibraryList::completeClick(int row, Qt::KeyboardModifiers keys, By by) {
    const Entry target = entryAt(row);
    const bool control = keys & Qt::ControlModifier;
    // A plain click on a folder was finished by moveCursor; only one with Ctrl, which moveCursor
    // left out, is done here.
    if (target.folder < 0 || (target.isFolder() && !control)) return;
    if (target.isFolder()) {
        if (m_selectedCount == 0) m_anchor = target;
        setCursor(target);
        ensureCurrentVisible();
        update();
        emit selectChanged();
        return;
    }
    // With Shift, the range that moveCursor has made stays as it is.
    if (m_options.multiSelect && !(keys & Qt::ShiftModifier)) {
        if (control) {
            select(target.item, !m_status[target.item].selected);
            m_anchor = target;
            setCursor(target);
        } else {
            // A press on one of several selected items left them all selected for a drag. Now that
            // none came, only this one remains.
            selectAlone(target);
        }
    }
    if (by == By::key && !m_options.commitImmediately) {
        m_pending = target.item;
        // The first key waits 550 ms. Each further key while that commit is pending starts the
        // wait again with 110 ms, so holding Down commits only the item where the cursor comes to
        // rest.
        m_commitTimer.start(m_commitTimer.isActive() ? quickCommitDelay : commitDelay, this);
    } else {
        commit(target.item);
    }
    update();
    emit selectChanged();
}

void CLibraryList::commit(int item) {
    // A mouse click may come while a key's commit still waits; without this the older item would
    // be committed after the newer one.
    m_commitTimer.stop();
    m_committed = item;
    update();
    emit committed(item);
}

void CLibraryList::commitCurrent() {
    m_committed = currentItem();
    if (m_committed >= 0) commit(m_committed);
}

void CLibraryList::flushPendingCommit() {
    if (m_commitTimer.isActive()) commit(m_pending);
}

// During a search without a visible cursor this goes to the first hit. On a folder it opens or
// closes it, and otherwise it asks to close the list.
void CLibraryList::decision() {
    if (isSearching() && rowOf(m_cursor) < 0) return goToFirstHit();
    if (!m_cursor.isFolder() || rowOf(m_cursor) < 0) return emit requestClose();
    toggleFolder(m_cursor.folder);
    ensureCurrentVisible();
}

// The filter isn't run again, so an item that loses its mark while only favourites are shown stays
// in sight until the next refilter.
void CLibraryList::toggleFavourite(int item) {
    const bool favourite = m_items[item].favourite = !m_items[item].favourite;
    update();
    emit toggled(item, favourite);
}

// Outlines

void CLibraryList::flash(const QList<int>& rows) {
    m_flashRows = rows;
    m_flashRows.removeAll(-1);
    if (m_flashRows.isEmpty()) return;
    m_flashTimer.start(flashTime, this);
    // Paints at once instead of at the next turn of the event loop, so the frames are seen even if
    // the caller goes on working.
    repaint();
}

void CLibraryList::flashItems(const QList<int>& items) {
    QList<int> rows;
    for (const int item : items)
        if (isItem(item)) rows.append(rowOf({m_status[item].folder, item}));
    flash(rows);
}

void CLibraryList::flashFolderOf(int item) {
    flash(isItem(item) ? QList{rowOf({m_status[item].folder})} : QList<int>());
}

void CLibraryList::flashSelection() {
    if (m_selectedCount > 0) return flashItems(selectedItems());
    flash(m_cursor.isFolder() ? QList{rowOf(m_cursor)} : QList<int>());
}

// Places

QRect CLibraryList::clickable(int row) const {
    // With offset 3, row 5 begins at 27 + 2 * 13 = 53. The band that is painted leaves out the 2
    // pixels at the top, but a click there still counts.
    return {edge, headerHeight + (row - m_scrollOffset) * rowHeight, width() - 2 * edge, rowHeight};
}

QRect CLibraryList::band(int row) const {
    return clickable(row).adjusted(0, 2, 0, 0);
}

int CLibraryList::rowAt(const QPoint& position) const {
    // The header is ruled out before the division, which rounds towards zero: a y of 20 would give
    // -7 / 13 = 0 and hit the first row.
    if (position.x() < edge || position.x() >= width() - edge || position.y() < headerHeight) return -1;
    const int onPage = (position.y() - headerHeight) / rowHeight;
    const int row = m_scrollOffset + onPage;
    return onPage < rowsPerPage() && row < rowCount() ? row : -1;
}

int CLibraryList::columnStart(qsizetype column) const {
    // Widths of 100 and 40 give 25, 132 and 179. The column may equal the number of columns, which
    // gives the place behind the last gap; paintHeader uses that for its last line.
    int x = nameX;
    for (const Column& before : m_columns.first(column)) x += before.width + columnGap;
    return x;
}

bool CLibraryList::isOnIcon(int x) const {
    return x >= iconX && x < iconX + cellSize(m_folderIcons, iconGrid).width();
}

bool CLibraryList::isOnCheck(int x) const {
    return x >= nameX && x < nameX + cellSize(m_checks, checkGrid).width();
}

int CLibraryList::itemAt(const QPoint& position) const {
    return entryAt(rowAt(position)).item;
}

QRect CLibraryList::itemRect(int item) const {
    const int row = isItem(item) ? rowOf({m_status[item].folder, item}) : -1;
    // Empty for an item that isn't on the page. Otherwise the place runs from beside the mark to
    // the end of the first column, 13 pixels less than the column's width.
    if (row < m_scrollOffset || row >= m_scrollOffset + rowsPerPage()) return {};
    QRect place = band(row);
    place.setLeft(itemNameX);
    place.setRight(nameX + m_columns.front().width - 1);
    return place;
}

// Painting

void CLibraryList::drawText(QPainter& painter, const QRect& place, const QString& text,
                            Qt::Alignment alignment) const {
    // Cut at its end, whatever side it stands on.
    const QString shown =
        NS_Utilities::trimText(this, painter.font(), text, place.width(), QChar(0xFB02), Qt::AlignRight);
    painter.drawText(place, int(alignment | Qt::AlignVCenter | Qt::TextSingleLine), shown);
}

void CLibraryList::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    paintHeader(painter);
    const int end = std::min(m_scrollOffset + rowsPerPage(), rowCount());
    for (int row = m_scrollOffset; row < end; ++row) paintRow(painter, row);
}

void CLibraryList::paintHeader(QPainter& painter) const {
    painter.setFont(m_headerFont);
    painter.setPen(titleColour);
    for (qsizetype i = 0; i <= m_columns.size(); ++i) {
        // The gap covers the 7 pixels before x, so x - 4 leaves 3 of them free on each side of the
        // line. One round more than there are columns draws the line behind the last one.
        const int x = columnStart(i), lineX = x - (1 + columnGap) / 2;
        if (i > 0 && lineX < width() - edge)
            NS_Utilities::fillLine(painter, QRect(lineX, edge, 1, height() - 2 * edge), lineColour);
        if (i < m_columns.size())
            painter.drawText(x, edge, m_columns[i].width, headerHeight - edge, Qt::AlignCenter,
                             m_columns[i].title);
    }
}

void CLibraryList::paintRow(QPainter& painter, int row) const {
    const Entry entry = entryAt(row);
    const QRect place = band(row);
    const bool current = entry == m_cursor;
    // A folder looks selected only under the cursor and while no item is selected. An item under
    // the cursor that isn't selected gets just a frame.
    const bool selected = entry.isFolder() ? current && m_selectedCount == 0 : m_status[entry.item].selected;
    if (selected)
        painter.fillRect(place, current ? cursorColour : selectionColour);
    else if (current)
        NS_Utilities::fillFrame(painter, place, cursorColour);

    const bool chosen = m_options.highlightCommitted && !entry.isFolder() && entry.item == m_committed;
    painter.setPen(current || selected || chosen ? QColor(Qt::white) : textColour);
    if (entry.isFolder()) {
        const Folder& folder = m_folders[entry.folder];
        const bool holdsCursor = m_cursor.folder == entry.folder;
        // The strip holds closed, open, closed with the cursor inside and open with the cursor
        // inside, from top to bottom: an open folder with the cursor takes row 1 + 2 = 3.
        drawFrame(painter, m_folderIcons, iconGrid, {0, isOpen(entry.folder) + 2 * holdsCursor}, iconX,
                  place);
        painter.setFont(m_folderFont);
        drawText(painter, {nameX, place.top(), m_columns.front().width, place.height()}, folder.title,
                 m_columns.front().alignment);
    } else {
        const Item& item = m_items[entry.item];
        if (item.checkable) drawFrame(painter, m_checks, checkGrid, {current, item.favourite}, nameX, place);
        painter.setFont(m_itemFont);
        drawText(painter, itemRect(entry.item), item.name, m_columns.front().alignment);
        // The first column shows the name, so column i takes text i - 1. Missing texts leave their
        // columns empty, and surplus ones are not drawn.
        for (qsizetype i = 1; i < m_columns.size() && i <= item.texts.size(); ++i)
            drawText(painter, {columnStart(i), place.top(), m_columns[i].width, place.height()},
                     item.texts[i - 1], m_columns[i].alignment);
    }
    if (row == m_dropRow) NS_Utilities::fillFrame(painter, place, cursorColour);
    if (m_flashRows.contains(row)) NS_Utilities::fillFrame(painter, place, Qt::white);
}

void CLibraryList::resizeEvent(QResizeEvent*) {
    // The number of rows on a page may have changed; ScrolledLists sets the bar's range and page
    // step from this signal.
    emit scrollChanged();
}

// The mouse

void CLibraryList::mousePressEvent(QMouseEvent* event) {
    m_dragFolder = -1;
    m_dragItems.clear();
    if (event->button() != Qt::LeftButton) return;

    // Kept for the release, where completeClick must act on the keys that were held at the press.
    m_pressKeys = NS_Utilities::modifierState();
    m_pressPosition = event->position().toPoint();
    m_pressedRow = rowAt(m_pressPosition);
    m_wasSelected = m_canDrag = false;
    const Entry pressed = entryAt(m_pressedRow);
    if (pressed.folder < 0) return;
    if (pressed.item >= 0) {
        // Read before moveCursor selects the item; rename needs to know how it was before the
        // click.
        m_wasSelected = m_status[pressed.item].selected;
        if (m_items[pressed.item].checkable && isOnCheck(m_pressPosition.x())) {
            // A click on the mark moves no cursor and commits nothing. The flag makes the release
            // skip its half as well.
            m_pressTaken = true;
            return toggleFavourite(pressed.item);
        }
    }
    moveCursor(m_pressedRow, m_pressKeys);
    // Without a drag to wait for, the click is complete at the press.
    if (!dragStartHandler) return completeClick(m_pressedRow, m_pressKeys, By::mouse);

    // A folder is dragged only when no item is selected; a pressed item takes the whole visible
    // selection along.
    if (pressed.isFolder() && m_selectedCount == 0) m_dragFolder = pressed.folder;
    if (pressed.item >= 0 && m_status[pressed.item].selected) m_dragItems = selectedItems();
    m_canDrag = m_dragFolder >= 0 || !m_dragItems.isEmpty();
}

// A click whose hand slips to the next row drags nothing there.
void CLibraryList::mouseMoveEvent(QMouseEvent* event) {
    const QPoint way = event->position().toPoint() - m_pressPosition;
    if (!m_canDrag || !(event->buttons() & Qt::LeftButton) || way.manhattanLength() < 2 * rowHeight) return;
    // Cleared before the handler runs, so one press starts one drag at most.
    m_canDrag = false;
    dragStartHandler();
}

void CLibraryList::mouseReleaseEvent(QMouseEvent* event) {
    const QPoint position = event->position().toPoint();
    if (event->button() == Qt::LeftButton) {
        const int row = std::exchange(m_pressedRow, -1);
        m_canDrag = false;
        if (!std::exchange(m_pressTaken, false) && row >= 0) {
            const Entry pressed = entryAt(row);
            // The icon works only if the button comes up over the same row's icon; a press that
            // slides away leaves the folder as it is.
            if (pressed.isFolder() && row == rowAt(position) && isOnIcon(position.x()))
                toggleFolder(pressed.folder);
            if (dragStartHandler) completeClick(row, m_pressKeys, By::mouse);
        }
    }
    // The release that ends a double click finds the timer running and doesn't start it again. As
    // mouseDoubleClickEvent has cleared m_clickCounts, the timer then runs out without a rename.
    if (m_clickTimer.isActive()) return;
    m_clickCounts = event->button() == Qt::LeftButton;
    m_clickPosition = position;
    m_clickTimer.start(QApplication::doubleClickInterval(), this);
}

void CLibraryList::mouseDoubleClickEvent(QMouseEvent* event) {
    m_clickCounts = false;
    const QPoint position = event->position().toPoint();
    const int row = rowAt(position);
    if (event->button() != Qt::LeftButton || row < 0 || row != rowOf(m_cursor)) return;
    if (m_cursor.isFolder()) {
        // On the icon, the release of the first click has switched the folder already; doing it
        // here too would undo that.
        if (!isOnIcon(position.x())) toggleFolder(m_cursor.folder);
    } else if (!m_items[m_cursor.item].checkable || !isOnCheck(position.x())) {
        m_dragFolder = -1;
        m_dragItems.clear();
        emit requestClose();
    }
}

// A single click on the name of an item that was selected already.
void CLibraryList::rename(const QPoint& position) {
    constexpr int margin = 3;
    const bool onName =
        position.x() >= itemNameX - margin && position.x() < nameX + m_columns.front().width - margin;
    const auto keys = NS_Utilities::modifierState() & (Qt::ShiftModifier | Qt::ControlModifier);
    const int row = rowAt(position);
    // Checked when the double-click time is over, so the cursor may have moved on meanwhile; then
    // nothing happens.
    if (keys || !m_wasSelected || !onName || row < 0 || row != rowOf(m_cursor)) return;
    if (m_cursor.item >= 0) emit nameSelected(m_cursor.item);
}

void CLibraryList::wheelEvent(QWheelEvent* event) {
    setFocus(Qt::MouseFocusReason);
    if (const int steps = m_wheel.take(*event)) scrollTo(m_scrollOffset - steps);
    event->accept();
}

// The keyboard

void CLibraryList::goTo(int row, Qt::KeyboardModifiers keys) {
    if (rowCount() == 0) return;
    // A move past either end stops at the last row there. Without a cursor the row is -1, so Down
    // leads to row 0 and PageDown to row 9.
    row = std::clamp(row, 0, rowCount() - 1);
    moveCursor(row, keys);
    completeClick(row, keys, By::key);
}

void CLibraryList::goToFirstHit() {
    for (int i = 0; i < m_folders.size(); ++i)
        for (const int item : std::as_const(m_folders[i].items)) {
            if (!m_status[item].visible) continue;
            // Opened before rowOf is asked, as an item in a closed folder has no row.
            if (!std::exchange(isOpen(i), true)) m_rowsChanged = true;
            return goTo(rowOf({i, item}), {});
        }
}

void CLibraryList::keyPressEvent(QKeyEvent* event) {
    const int row = rowOf(m_cursor);
    const auto keys = event->modifiers();
    const auto openFolder = [&](bool open) {
        // decision switches the folder, so it is called only when the state differs. Both callers
        // have made sure that the cursor is on a folder with a row.
        if (isOpen(m_cursor.folder) != open) decision();
    };
    switch (event->key()) {
    case Qt::Key_Space:
        if (row >= 0 && m_cursor.item >= 0 && m_items[m_cursor.item].checkable)
            toggleFavourite(m_cursor.item);
        break;
    case Qt::Key_Home:
        return goTo(0, keys);
    case Qt::Key_End:
        return goTo(rowCount() - 1, keys);
    case Qt::Key_Up:
        return goTo(row - 1, keys);
    case Qt::Key_Down:
        return goTo(row + 1, keys);
    case Qt::Key_PageUp:
        return goTo(row - page, keys);
    case Qt::Key_PageDown:
        return goTo(row + page, keys);
    case Qt::Key_Left:
        if (row < 0) return;
        // The first Left goes from an item to its folder, the next one closes that folder.
        if (!m_cursor.isFolder()) return goTo(rowOf({m_cursor.folder}), keys);
        return openFolder(false);
    case Qt::Key_Right:
        if (row >= 0 && m_cursor.isFolder()) openFolder(true);
        return;
    default:
        event->ignore();
    }
}

// Drops

// Accepts all that comes in: a drag that is refused at first never reaches the rows that would take it.
void CLibraryList::dragEnterEvent(QDragEnterEvent* event) {
    track(*event);
    event->accept();
}

void CLibraryList::dragMoveEvent(QDragMoveEvent* event) {
    track(*event);
    const int row = rowAt(event->position().toPoint());
    // Qt may leave out further moves inside this rectangle, which is fine because the answer is
    // the same for a whole row. Outside the rows it is empty, so moves go on being reported.
    const QRect same = row >= 0 ? clickable(row) : QRect();
    // Accepted without an action, it would count as a copy.
    if (m_dropRow >= 0)
        event->accept(same);
    else
        event->ignore(same);
}

void CLibraryList::track(QDropEvent& event) {
    const QPoint position = event.position().toPoint();
    const bool across = position.x() >= edge && position.x() < width() - edge;
    const bool above = position.y() < headerHeight;
    const bool below = position.y() >= headerHeight + rowsPerPage() * rowHeight;
    m_scrollBy = above ? -1 : 1;
    // Over the header or below the last whole row the list scrolls one row every 100 ms. A timer
    // that runs already isn't started anew, or steady movement of the mouse would keep putting off
    // the next step.
    if (!across || !(above || below))
        m_scrollTimer.stop();
    else if (!m_scrollTimer.isActive())
        m_scrollTimer.start(scrollTime, this);

    const int row = rowAt(position);
    const Entry target = entryAt(row);
    Qt::DropAction action = Qt::IgnoreAction;
    if (target.folder >= 0 && dropTest) {
        // The test gets an item number in either case; for a folder it is the first item, and the
        // flag tells the two apart.
        const int item = target.isFolder() ? m_folders[target.folder].items.front() : target.item;
        action = dropTest(item, target.isFolder(), *event.mimeData());
    }
    event.setDropAction(action);
    if (const int dropRow = action != Qt::IgnoreAction ? row : -1;
        std::exchange(m_dropRow, dropRow) != dropRow)
        update();
}

void CLibraryList::endTracking() {
    m_scrollTimer.stop();
    if (std::exchange(m_dropRow, -1) >= 0) update();
}

void CLibraryList::dragLeaveEvent(QDragLeaveEvent*) {
    endTracking();
}

void CLibraryList::dropEvent(QDropEvent* event) {
    endTracking();
    // Refused unless the handler below returns an action; that action is then what the source of
    // the drag is told.
    event->ignore();
    const Entry target = entryAt(rowAt(event->position().toPoint()));
    if (target.folder < 0 || !dropHandler) return;
    const int item = target.isFolder() ? m_folders[target.folder].items.front() : target.item;
    const Qt::DropAction action = dropHandler(item, target.isFolder(), *event->mimeData());
    if (action == Qt::IgnoreAction) return;
    event->setDropAction(action);
    event->accept();
}

void CLibraryList::timerEvent(QTimerEvent* event) {
    const int timer = event->timerId();
    if (timer == m_commitTimer.timerId()) {
        // Must find the timer still active, since flushPendingCommit does nothing otherwise;
        // commit stops it.
        flushPendingCommit();
    } else if (timer == m_flashTimer.timerId()) {
        m_flashTimer.stop();
        m_flashRows.clear();
        update();
    } else if (timer == m_clickTimer.timerId()) {
        m_clickTimer.stop();
        if (std::exchange(m_clickCounts, false)) rename(m_clickPosition);
    } else if (timer == m_scrollTimer.timerId()) {
        // This timer goes on by itself until track or endTracking stops it.
        scrollTo(m_scrollOffset + m_scrollBy);
    }
}

ScrolledLists::ScrolledLists(QScrollBar& bar, QAbstractButton& folderUp, QAbstractButton& folderDown)
    : QObject(&bar), m_bar(bar), m_folderUp(folderUp), m_folderDown(folderDown) {
    takeKeysOf({&bar, &folderUp, &folderDown});
}

void ScrolledLists::takeKeysOf(const QList<QWidget*>& widgets) {
    m_withoutKeys += widgets;
    // Widgets that are added later get the present list at once; show() turns all of them to the
    // next one.
    for (QWidget* widget : widgets) widget->setFocusProxy(m_list);
}

void ScrolledLists::searchWith(QLineEdit& field) {
    // Looks up m_list at each change, so the field searches whichever list is shown and show()
    // needn't connect it again.
    connect(&field, &QLineEdit::textChanged, this, [this](const QString& word) { m_list->search(word); });
    field.installEventFilter(this);
}

// The field takes Return before a shortcut of its window does.
bool ScrolledLists::eventFilter(QObject* field, QEvent* event) {
    const bool isAsked = event->type() == QEvent::ShortcutOverride;
    if ((!isAsked && event->type() != QEvent::KeyPress) || !m_list->isSearching()) return false;
    const auto& keys = *static_cast<QKeyEvent*>(event);
    const bool accepts = keys.key() == Qt::Key_Return || keys.key() == Qt::Key_Enter;
    const bool isAlone = (keys.modifiers() & ~Qt::KeypadModifier) == Qt::NoModifier;
    // Down always goes from the field to the hits, Return only while no item is current. Other
    // keys stay with the field. The keypad modifier was masked out above so that Enter on the
    // number pad counts as well.
    if (!isAlone || (keys.key() != Qt::Key_Down && !(accepts && m_list->currentItem() < 0))) return false;
    event->accept();
    // Accepting the override makes Qt send the key as a normal press, which comes through here
    // again and does the work. With no rows the key is swallowed without effect.
    if (isAsked || m_list->rowCount() == 0) return true;
    m_list->setFocus(Qt::OtherFocusReason);
    m_list->goToFirstHit();
    return true;
}

void ScrolledLists::show(CLibraryList* list) {
    if (list == m_list) return;
    CLibraryList* before = std::exchange(m_list, list);
    if (before) {
        // Both directions have to be cut, or the bar and the buttons would go on scrolling the
        // hidden list.
        before->disconnect(this);
        for (QObject* control : {static_cast<QObject*>(&m_bar), static_cast<QObject*>(&m_folderUp),
                                 static_cast<QObject*>(&m_folderDown)})
            control->disconnect(before);
    }
    for (QWidget* widget : std::as_const(m_withoutKeys)) widget->setFocusProxy(list);
    connect(list, &CLibraryList::scrollChanged, this, &ScrolledLists::follow);
    connect(&m_bar, &QScrollBar::valueChanged, list, &CLibraryList::setScrollOffset);
    connect(&m_folderUp, &QAbstractButton::clicked, list, &CLibraryList::folderUp);
    connect(&m_folderDown, &QAbstractButton::clicked, list, &CLibraryList::folderDown);
    follow();
    list->show();
    if (!before) return;
    // Hidden with the keys, it would hand them to some control of the window.
    if (before->hasFocus()) list->setFocus(Qt::OtherFocusReason);
    before->hide();
}

void ScrolledLists::follow() {
    const int offset = m_list->scrollOffset(); // a new range may move the bar, which scrolls the list
    // Set before the value, which the bar limits to its range: an offset of 40 would be cut to 9
    // by the old range of a list with 30 rows and 21 on a page.
    m_bar.setRange(0, std::max(m_list->rowCount() - m_list->rowsPerPage(), 0));
    m_bar.setPageStep(m_list->rowsPerPage());
    m_bar.setValue(offset);
}
