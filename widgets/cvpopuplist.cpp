/*
 * Runs the list that opens over the control, and the spin that steps the value. open() splits the
 * texts into items and categories and lays out the rows. The current item keeps one fixed row, and
 * the others move past it when the value changes. Clicks, held arrows and the wheel reach items
 * through the control's popupSelected(); the list follows through sliderChange() and turnTo().
 * Drawing and hit tests both take their rectangles from place(), so they agree.
 */
#include "widgets/cvpopuplist.h"

#include "utilities/text.h"

#include <QBuffer>
#include <QMouseEvent>
#include <QScreen>
#include <QTimerEvent>

#include <algorithm>

namespace {

// The mouse rests this long on an arrow before the first step; after that a step comes every
// scrollMilliseconds, about ten a second.
constexpr int firstScrollMilliseconds = 300;
constexpr int scrollMilliseconds = 100;
constexpr int flashMilliseconds = 100;

// Whether up means the previous item: the user's choice, of which MAPI_spinButtonMode tells.
bool upIsBack(IMemAPI* memAPI) {
    // Odd modes mean yes, and so does having no interface to ask.
    return !memAPI || memAPI->MAPI_spinButtonMode() % 2 == 1;
}

} // namespace

CVPopupPrivateSpin::CVPopupPrivateSpin(CVPopup& owner, QWidget* parent) : ControlPart(owner, parent) {
    setnImageCategories(2);
    // The spin inside the list has the list as its parent and gets no proxy.
    if (parent == &owner) setFocusProxy(&owner); // which passes on the keys
}

// Takes over the looks the control has now, so it runs again at each opening. The position counts
// from the control's corner; open() moves the list's own spin afterwards.
void CVPopupPrivateSpin::setUp() {
    setGeometry(m_whole.spinRect());
    setCombinedImage(m_whole.spinImage());
    setLoop(m_whole.loop());
    setPageStep(m_whole.pageStep());
}

void CVPopupPrivateSpin::keyPressEvent(QKeyEvent* event) {
    if (event->key() == Qt::Key_Escape && m_whole.isPopupOpened()) {
        // Before popupClose(), which throws away the saved values that this restores.
        m_whole.selectCancel();
        m_whole.popupClose();
        return;
    }
    // Confirms the value as it stands; the spin still gets the key afterwards.
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter) m_whole.popupSelected();
    CSpinButton::keyPressEvent(event);
}

void CVPopupPrivateSpin::enterEvent(QEnterEvent*) {
    // Moving onto a child widget sends the list no leave event, so its hovered row is cleared
    // here. The cast gives null for the spin that sits in the control.
    if (auto* list = dynamic_cast<CVPopupPrivatePopup*>(parentWidget())) list->unhover();
}

CVPopupPrivatePopup::CVPopupPrivatePopup(CVPopup& owner)
    : ControlPart(owner, &owner), m_spin(new CVPopupPrivateSpin(owner, this)) {
    // A popup window also receives presses outside its area, which mousePressEvent() needs to
    // close the list.
    setWindowFlags(Qt::Popup);
    setAttribute(Qt::WA_TranslucentBackground);
    setFocusPolicy(owner.focusPolicy());
    setMouseTracking(true);
    m_spin->setCurrentImage(1);
    m_spin->setActionAccordingToMemAPI(false);
    // The list's hideEvent() then tells the control to close, so this way out ends like the
    // others.
    connect(m_spin, &CSpinButton::editEnd, this, &QWidget::hide);
}

void CVPopupPrivatePopup::open(const QStringList& texts, bool fromSpin, bool overText) {
    // Fills m_categoryOf, which layOut() reads together with m_current, so the three steps keep
    // this order.
    split(texts);
    m_current = m_whole.value() - m_whole.minimum();
    m_turned = 0;
    layOut();
    m_pressed = {};
    // The mouse is on the control's text, and the current row opens right over it, so that row
    // starts out hovered.
    m_hovered = overText ? Spot{Spot::item, m_rowsAbove} : Spot{};
    // The button that pressed the spin may still be down; its moves and its release must not
    // choose a row.
    m_waitsForRelease = fromSpin;

    // drawText() trims by the control's font, so the list has to draw with the same one.
    setFont(m_whole.font());
    setWindowOpacity(m_whole.popupOpacity());
    m_spin->setUp();
    // Both corners count from the control, so their difference is the spin's place within the
    // list.
    m_spin->move(m_whole.spinRect().topLeft() - m_whole.popupGeometry().topLeft());
    m_spin->setInvertedControls(upIsBack(m_whole.binding.memAPI));

    QRect place(m_whole.mapToGlobal(m_whole.popupGeometry().topLeft()), m_whole.popupGeometry().size());
    const QRect room = m_whole.screen()->availableGeometry();
    // Right and bottom come first, left and top last, so a list larger than the screen keeps its
    // top left corner in view. One 1200 high that is pushed up to end at 1079 starts at -120, and
    // moveTop() brings it back to 0.
    place.moveRight(std::min(place.right(), room.right()));
    place.moveBottom(std::min(place.bottom(), room.bottom()));
    place.moveLeft(std::max(place.left(), room.left()));
    place.moveTop(std::max(place.top(), room.top()));
    setGeometry(place);
    updateFace();
    show();
    setFocus(Qt::OtherFocusReason);
}

// A category that comes back later stands in the list again.
void CVPopupPrivatePopup::split(const QStringList& texts) {
    m_items.clear();
    m_categoryOf.clear();
    m_categories.clear();
    for (const QString& text : texts) {
        QString category, item;
        m_whole.splitCategory(text, category, item);
        // Compares with the last category alone: "A:1", "A:2", "B:3", "A:4" give A, B, A with
        // first items 0, 2 and 3. The item is appended afterwards, so the size is its index.
        if (!m_whole.categorySplit().isEmpty() &&
            (m_categories.isEmpty() || m_categories.last().name != category))
            m_categories.append({category, static_cast<int>(m_items.size())});
        m_items << item;
        // -1 for each item when there is no separator, which later code reads as "no category".
        m_categoryOf << static_cast<int>(m_categories.size()) - 1;
    }
}

void CVPopupPrivatePopup::layOut() {
    const QRect text = m_whole.selectRect().translated(-m_whole.popupGeometry().topLeft());
    // 13 items give 6 rows above the current one and 6 below; 12 give 5 above and 6 below. Even 0
    // leaves the current row, so m_rows is at least 1.
    m_rowsAbove = std::max((m_whole.popupItems() - 1) / 2, 0);
    m_rows = m_rowsAbove + 1 + std::max(m_whole.popupItems() - m_rowsAbove - 1, 0);
    m_pitch = text.height() + m_whole.popupItemVSpacer();
    // Starts m_rowsAbove rows higher, which puts the current row exactly on the control's text.
    // The spacer below the last row is taken off.
    m_itemColumn = QRect(text.x(), text.y() - m_rowsAbove * m_pitch, text.width(),
                         m_rows * m_pitch - m_whole.popupItemVSpacer());

    // Few categories stand in the middle.
    m_shownCategories = std::min<int>(m_categories.size(), m_rows);
    m_firstCategory = 0;
    // In whole rows, to keep both columns aligned: 4 categories in 13 rows start at row 4.
    const int spare = (m_rows - m_shownCategories) / 2;
    m_categoryColumn = QRect(m_itemColumn.x() - m_whole.categoryHSpacer() - m_whole.categoryWidth(),
                             m_itemColumn.y() + spare * m_pitch, m_whole.categoryWidth(),
                             m_shownCategories * m_pitch - m_whole.popupItemVSpacer());
    showCategory(m_categoryOf.value(m_current, -1));
}

void CVPopupPrivatePopup::showCategory(int category) {
    // Without categories the bounds below would be 0 and -1, and std::clamp needs the lower one
    // first.
    if (category < 0) return;
    // Scrolls no further than needed. With 5 shown, category 7 allows a first one from 3 to 7: 0
    // becomes 3, 9 becomes 7, and 4 stays.
    m_firstCategory = std::clamp(m_firstCategory, category - m_shownCategories + 1, category);
}

void CVPopupPrivatePopup::sliderChange(SliderChange change) {
    ControlPart::sliderChange(change);
    // Whichever way the value changed, the list turns to it here.
    if (change == SliderValueChange) turnTo(value() - minimum());
}

void CVPopupPrivatePopup::turnTo(int index) {
    int way = index - m_current;
    const int count = static_cast<int>(m_items.size());
    // Takes the shorter way round: from 9 to 0 among 10 items is one step on, not nine back.
    if (m_whole.loop() && std::abs(way) > count / 2) way += way > 0 ? -count : count;
    // Counts steps without wrapping, so that drawItems() can keep each item's stripe while the
    // list turns.
    m_turned += way;
    m_current = index;
    showCategory(m_categoryOf.value(index, -1));
    updateFace();
}

int CVPopupPrivatePopup::itemAt(int row) const {
    const int count = static_cast<int>(m_items.size());
    int item = m_current + row - m_rowsAbove;
    // The remainder of a negative number is negative in C++, hence the second one: -1 among 10
    // becomes 9. A looping list shorter than its rows repeats its items.
    if (m_whole.loop() && count) item = (item % count + count) % count;
    // Without looping, rows before the first item and after the last both answer -1 and stay
    // empty.
    return item < count ? std::max(item, -1) : -1;
}

const QPixmap& CVPopupPrivatePopup::pictureOf(Spot::Kind arrow) const {
    switch (arrow) {
    case Spot::itemUp:
        return m_whole.itemUpImage();
    case Spot::itemDown:
        return m_whole.itemDownImage();
    case Spot::categoryUp:
        return m_whole.categoryUpImage();
    default:
        return m_whole.categoryDownImage();
    }
}

// Rows lie in their column, arrows above and below it.
QRect CVPopupPrivatePopup::place(Spot spot) const {
    const QRect& column = spot.isOfCategories() ? m_categoryColumn : m_itemColumn;
    int height = m_whole.selectRect().height();
    int top = column.y() + spot.row * m_pitch;
    if (spot.isArrow()) {
        const QSize picture = pictureOf(spot.kind).deviceIndependentSize().toSize();
        if (!picture.isEmpty()) height = picture.height() / 2; // it has the arrow twice: as it is, and lit
        const bool isAbove = spot.kind == Spot::itemUp || spot.kind == Spot::categoryUp;
        // QRect::bottom() is the last row of pixels inside, so the lower arrow starts one further
        // down.
        top = isAbove ? column.y() - height : column.bottom() + 1;
    }
    return {column.x(), top, column.width(), height};
}

// Whether there is an arrow with something more behind it.
bool CVPopupPrivatePopup::leadsOn(Spot::Kind arrow) const {
    const int count = static_cast<int>(m_items.size());
    // Without looping, the items must fit above the current row when the last is current, and
    // below it when the first is. With 13 rows that holds for up to 7 items, and no arrow appears
    // at any position.
    const bool allShown =
        m_whole.loop() ? count <= m_rows : m_rowsAbove + 1 >= count && m_rows - m_rowsAbove >= count;
    switch (arrow) {
    case Spot::itemUp:
        return !allShown && (m_whole.loop() || m_current > 0);
    case Spot::itemDown:
        return !allShown && (m_whole.loop() || m_current < count - 1);
    case Spot::categoryUp:
        return m_firstCategory > 0;
    case Spot::categoryDown:
        return m_firstCategory + m_shownCategories < m_categories.size();
    default:
        return false;
    }
}

CVPopupPrivatePopup::Spot CVPopupPrivatePopup::spotAt(QPoint position) const {
    // Empty rows and the gaps between rows don't count as items. An arrow that leads nowhere isn't
    // drawn and can't be hit either.
    for (int row = 0; row < m_rows; ++row)
        if (itemAt(row) >= 0 && place({Spot::item, row}).contains(position)) return {Spot::item, row};
    for (int row = 0; row < m_shownCategories; ++row)
        if (place({Spot::category, row}).contains(position)) return {Spot::category, row};
    for (const Spot::Kind arrow : {Spot::itemUp, Spot::itemDown, Spot::categoryUp, Spot::categoryDown})
        if (leadsOn(arrow) && place({arrow}).contains(position)) return {arrow};
    return {};
}

void CVPopupPrivatePopup::drawText(QPainter& painter, const CVPopup& control, QRect place, QPoint offset,
                                   Qt::Alignment alignment, const QString& text) {
    // Moves just this corner; the bottom right one stays, so an offset makes the place smaller and
    // the text can't run past it.
    place.setTopLeft(place.topLeft() + offset);
    const QString shown = control.trim()
                              ? NS_Utilities::trimText(&control, control.font(), text, place.width(),
                                                       control.trimLabel(), control.trimAlignment())
                              : text;
    painter.setClipRect(place);
    painter.drawText(place, int(alignment) | Qt::TextSingleLine, shown);
    // Otherwise the grounds of the following rows would be cut off at this text.
    painter.setClipping(false);
}

void CVPopupPrivatePopup::repaintScreenPrimitive(QPainter& painter) {
    if (m_whole.popupBackgroundPixmap().isNull())
        painter.fillRect(rect(), m_whole.popupBackgroundColor());
    else
        painter.drawTiledPixmap(rect(), m_whole.popupBackgroundPixmap());
    drawCategories(painter);
    drawItems(painter);
    for (const Spot::Kind arrow : {Spot::itemUp, Spot::itemDown, Spot::categoryUp, Spot::categoryDown})
        drawArrow(painter, arrow);
}

void CVPopupPrivatePopup::drawArrow(QPainter& painter, Spot::Kind arrow) {
    if (!leadsOn(arrow)) return;
    // Lit by the mouse resting on it, or for a moment by a step of the wheel.
    const bool lit = m_hovered.kind == arrow || m_flashed == arrow;
    const QPoint corner = place({arrow}).topLeft();
    // lit counts as 0 or 1 and so picks the upper or the lower half of the picture.
    NS_Utilities::drawPartialPixmap(painter, {0, lit}, pictureOf(arrow), {1, 2}, &corner);
}

// The ground of a row, and the pen for its text.
void CVPopupPrivatePopup::fillRow(QPainter& painter, Spot spot, bool isCurrent, bool isOdd) {
    // The button is down on a spot of this kind and the mouse is still there. The current row then
    // loses its mark, so that just the pressed one looks selected.
    const bool pressing = m_hovered.kind == spot.kind && m_hovered == m_pressed;
    QColor ground = isOdd ? m_whole.oddLineColor() : m_whole.evenLineColor();
    QColor text = m_whole.popupForegroundColor();
    if (spot == m_hovered) {
        const QColor& pressed = m_whole.selectBackgroundColor();
        // Without a colour for selection, a pressed row looks like a hovered one.
        ground = pressing && pressed.isValid() ? pressed : m_whole.focusBackgroundColor();
        text = m_whole.focusForegroundColor();
    } else if (isCurrent && !pressing) {
        ground = m_whole.selectBackgroundColor();
        text = m_whole.selectForegroundColor();
    }
    if (ground.isValid()) painter.fillRect(place(spot), ground);
    if (text.isValid()) painter.setPen(text);
}

void CVPopupPrivatePopup::drawCategories(QPainter& painter) {
    const int current = m_categoryOf.value(m_current, -1);
    for (int row = 0; row < m_shownCategories; ++row) {
        const int category = m_firstCategory + row;
        const Spot spot{Spot::category, row};
        // The stripe goes by the category's number, not its row, so it moves along when the column
        // scrolls.
        fillRow(painter, spot, category == current, category % 2);
        drawText(painter, m_whole, place(spot), m_whole.categoryTextOffset(), m_whole.categoryAlignment(),
                 m_categories[category].name);
    }
}

void CVPopupPrivatePopup::drawItems(QPainter& painter) {
    for (int row = 0; row < m_rows; ++row) {
        const int item = itemAt(row);
        if (item < 0) continue;
        const Spot spot{Spot::item, row};
        const QRect ground = place(spot);
        // Turning by one adds 1 to m_turned and moves an item up one row, so the sum, and with it
        // the stripe, stays. That holds across the seam of a looping list with an odd number of
        // items too. A remainder of -1 counts as odd.
        fillRow(painter, spot, row == m_rowsAbove, (m_turned + row - m_rowsAbove) % 2);

        const int category = m_categoryOf[item];
        const int before = row > 0 ? itemAt(row - 1) : -1;
        // A line in the gap where the category changes from the row above. With a spacer of 1 it
        // lies one pixel above this row.
        if (before >= 0 && m_categoryOf[before] != category && m_whole.partitionColor().isValid())
            painter.fillRect(ground.x(), ground.y() - m_whole.popupItemVSpacer() / 2 - 1, ground.width(), 1,
                             m_whole.partitionColor());
        // Comes after fillRow(), so these colours lie over the row's ground and replace its pen.
        // Items without a category are left out, or -1 would match -1 and mark them all.
        if (category >= 0 && category == m_categoryOf.value(m_current, -1)) {
            const QColor& text = m_whole.categorizeForegroundColor();
            if (m_whole.categorizeBackgroundColor().isValid())
                painter.fillRect(ground, m_whole.categorizeBackgroundColor());
            if (m_whole.categorizeColor().isValid())
                painter.fillRect(QRect(ground.topLeft(), QSize(m_whole.categorizeWidth(), ground.height())),
                                 m_whole.categorizeColor());
            painter.setPen(text.isValid() ? text : m_whole.selectForegroundColor());
        }
        drawText(painter, m_whole, ground, m_whole.textOffset(), m_whole.itemAlignment(), m_items[item]);
    }
}

void CVPopupPrivatePopup::hover(Spot spot) {
    // Small moves on the same arrow must not restart the timer, or its first step would never
    // come.
    if (spot == m_hovered) return;
    m_hovered = spot;
    // A new spot begins a new hold, whose first step may loop and is recorded for undo.
    m_firstScroll = true;
    if (spot.isArrow())
        m_repeat.start(firstScrollMilliseconds, this);
    else
        m_repeat.stop();
    updateFace();
}

// Answers whether there was something to scroll to.
bool CVPopupPrivatePopup::scroll(Spot::Kind arrow, bool mayLoop) {
    const int count = static_cast<int>(m_items.size());
    const bool loops = m_whole.loop() && mayLoop;
    if (arrow == Spot::categoryUp || arrow == Spot::categoryDown) {
        if (!leadsOn(arrow)) return false;
        m_firstCategory += arrow == Spot::categoryDown ? 1 : -1;
        updateFace();
        return true;
    }
    const int next = m_current + (arrow == Spot::itemDown ? 1 : -1);
    // At an end without looping, or in an empty list, nothing moves, and callers stop repeating.
    if (!count || (!loops && (next < 0 || next >= count))) return false;
    // Wraps at both ends: among 10 items, -1 becomes 9 and 10 becomes 0.
    m_whole.popupSelected((next + count) % count);
    return true;
}

// One hold of the mouse on an arrow is one step of the history.
void CVPopupPrivatePopup::scrollByMouse(bool first) {
    std::unique_ptr<QBuffer> before;
    // The parameters are written down before the first step alone, so one undo goes back to where
    // the hold began.
    if (first && m_whole.isBound()) {
        before = std::make_unique<QBuffer>();
        before->open(QIODevice::WriteOnly);
        QDataStream records(before.get());
        m_whole.copyParameters(records);
        before->close();
    }
    const int value = m_whole.value();
    // Later steps may not loop, so a hold stops at the end of the list; a new hold there goes on
    // round.
    if (!scroll(m_hovered.kind, first)) m_repeat.stop();
    // A step that left the value as it was makes no entry in the history.
    if (before && m_whole.value() != value) m_whole.binding.memAPI->MAPI_pushUndoObject(std::move(before));
}

void CVPopupPrivatePopup::timerEvent(QTimerEvent* event) {
    if (event->timerId() == m_repeat.timerId()) {
        // Restarted before the step, because scrollByMouse() stops the timer when there is nothing
        // more to scroll to.
        m_repeat.start(scrollMilliseconds, this);
        scrollByMouse(std::exchange(m_firstScroll, false));
    } else if (event->timerId() == m_flash.timerId()) {
        m_flash.stop();
        m_flashed = Spot::nothing;
        updateFace();
    }
}

void CVPopupPrivatePopup::mousePressEvent(QMouseEvent* event) {
    const QPoint at = event->position().toPoint();
    // A press outside closes the list and keeps the value that was scrolled to.
    if (!rect().contains(at)) return hide();
    // A new press is meant for the list, whatever opened it.
    m_waitsForRelease = false;
    hover(spotAt(at));
    if (event->button() == Qt::LeftButton) m_pressed = m_hovered;
    updateFace();
}

void CVPopupPrivatePopup::mouseMoveEvent(QMouseEvent* event) {
    // The wait lasts while the left button is held; a move without it shows that the release has
    // already happened.
    m_waitsForRelease = m_waitsForRelease && event->buttons() & Qt::LeftButton;
    if (!m_waitsForRelease) hover(spotAt(event->position().toPoint()));
}

void CVPopupPrivatePopup::mouseReleaseEvent(QMouseEvent* event) {
    // Swallows the one release that belongs to the press on the spin. Other buttons leave the wait
    // as it is.
    if (event->button() != Qt::LeftButton || std::exchange(m_waitsForRelease, false)) return;
    hover(spotAt(event->position().toPoint()));
    const Spot pressed = std::exchange(m_pressed, {});
    updateFace();
    // Chooses when press and release are on the same spot, so dragging off a row takes the press
    // back.
    if (pressed == m_hovered) choose(pressed);
}

void CVPopupPrivatePopup::choose(Spot spot) {
    if (spot.kind == Spot::item) {
        // Closed first, so that whoever hears of the selection finds the list gone and a late
        // cancel has nothing to restore.
        m_whole.popupClose();
        m_whole.popupSelected(itemAt(spot.row));
    } else if (spot.kind == Spot::category) {
        // Goes to the first item of the category and leaves the list open. Arrows need nothing
        // here, as the timer steps them.
        m_whole.popupSelected(m_categories[m_firstCategory + spot.row].firstItem);
    }
}

void CVPopupPrivatePopup::wheelEvent(QWheelEvent* event) {
    const int steps = m_wheel.take(*event);
    const QPoint at = event->position().toPoint();
    // Equal when both hold or neither does: a positive turn goes back if up is back, a negative
    // one if it isn't.
    const bool back = (steps > 0) == upIsBack(m_whole.binding.memAPI);
    const auto isOver = [&](Spot::Kind up, Spot::Kind down) {
        return (place({up}) | place({down})).contains(at); // the column from arrow to arrow
    };
    const bool overCategories = isOver(Spot::categoryUp, Spot::categoryDown);
    if (!overCategories && !isOver(Spot::itemUp, Spot::itemDown)) return;
    const Spot::Kind arrow = overCategories ? (back ? Spot::categoryUp : Spot::categoryDown)
                                            : (back ? Spot::itemUp : Spot::itemDown);
    for (int i = 0; i < std::abs(steps); ++i) {
        // At the end of the list the rest of the turn is dropped.
        if (!scroll(arrow, true)) break;
        m_flashed = arrow;
        // Each step starts the time again, so the arrow stays lit until shortly after the last
        // one.
        m_flash.start(flashMilliseconds, this);
    }
}

void CVPopupPrivatePopup::leaveEvent(QEvent* event) {
    unhover();
    ControlPart::leaveEvent(event);
}

void CVPopupPrivatePopup::hideEvent(QHideEvent* event) {
    ControlPart::hideEvent(event);
    // A list hidden with the mouse on an arrow would otherwise go on changing the value.
    m_repeat.stop();
    // However the list was hidden, the control drops its saved value here.
    m_whole.popupClose();
}
