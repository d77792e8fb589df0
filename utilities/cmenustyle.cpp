/*
 * Paints menu bars and menus in fixed dark colors and leaves other elements to Fusion through the
 * proxy. Qt asks for the panel and frame, for sizes and for each item in turn. A menu item is
 * painted in layers, from its ground through highlight and icon column to text and arrow. The
 * places of these parts are worked out from left to right and then mirrored for right-to-left
 * menus.
 */
#include "utilities/cmenustyle.h"

#include "utilities/lines.h"

#include <QPainter>

#include <algorithm>

namespace {

constexpr QColor itemBackground(51, 51, 51);
constexpr QColor pressedBackground(255, 102, 0);
constexpr QColor selectedBackground(113, 36, 36);
constexpr QColor disabledSelectedBackground(102, 102, 102);
constexpr QColor itemText(221, 221, 221);
constexpr QColor disabledText(119, 119, 119);
constexpr QColor separatorLine(153, 153, 153);
constexpr QColor checkedMark(255, 102, 102);
constexpr QColor uncheckedFrame(114, 115, 115);
constexpr QColor uncheckedMark(50, 50, 50);

constexpr int smallestIconColumn = 20;

bool enabled(const QStyleOptionMenuItem& item) {
    return item.state & QStyle::State_Enabled;
}
bool selected(const QStyleOptionMenuItem& item) {
    return item.state & QStyle::State_Selected;
}
bool pressed(const QStyleOptionMenuItem& item) {
    return item.state & QStyle::State_Sunken;
}
bool checkable(const QStyleOptionMenuItem& item) {
    return item.checkType != QStyleOptionMenuItem::NotCheckable;
}

// maxIconWidth belongs to the menu as a whole, so its texts start in line. The lower bound keeps
// room for the check mark where icons are narrow or missing.
int iconColumn(const QStyleOptionMenuItem& item) {
    return std::max(item.maxIconWidth, smallestIconColumn);
}

// In a right-to-left item 200 wide, x 9 to 17 becomes 182 to 190. Left-to-right rectangles come
// back unchanged.
QRect mirrored(const QStyleOptionMenuItem& item, const QRect& rect) {
    return QStyle::visualRect(item.direction, item.rect, rect);
}

// Disabled comes first: such an item turns black, not white, when highlighted, as its highlight is
// grey.
QColor textColor(const QStyleOptionMenuItem& item) {
    const bool highlighted = selected(item) || pressed(item);
    if (!enabled(item)) return highlighted ? QColor(Qt::black) : disabledText;
    return highlighted ? QColor(Qt::white) : itemText;
}

void drawHighlight(const QStyleOptionMenuItem& item, QPainter* painter) {
    if (!selected(item) && !pressed(item)) return;
    // A disabled item may be selected or pressed as well, and a pressed one selected, so the order
    // of the tests picks the color.
    const QColor color = !enabled(item)  ? disabledSelectedBackground
                         : pressed(item) ? pressedBackground
                                         : selectedBackground;
    painter->fillRect(item.rect.adjusted(1, 1, -2, -1), color);
}

// A framed square with a smaller one inside: large and red when checked.
void drawCheckMark(const QStyleOptionMenuItem& item, QPainter* painter) {
    // An enabled item shows the checked form while it is pressed, whatever its state.
    const bool on = item.checked || (enabled(item) && pressed(item));
    const QRect box = mirrored(item, QRect(item.rect.left() + 9, item.rect.center().y() - 4, 9, 9));
    // Of the box's 9 pixels, a margin of 2 leaves a mark of 5, and a margin of 3 a mark of 3.
    const int margin = on ? 2 : 3;
    painter->fillRect(box, on ? checkedMark : uncheckedFrame);
    painter->fillRect(box.adjusted(1, 1, -1, -1), Qt::black);
    painter->fillRect(box.adjusted(margin, margin, -margin, -margin), on ? checkedMark : uncheckedMark);
}

// Fusion's own arrow is half transparent: too faint on this dark ground.
void drawSubMenuArrow(const QStyleOptionMenuItem& item, QPainter* painter) {
    // For an item at (0, 0), 200 wide and 24 high, the square is 10 wide at (182, 7). The tip lies
    // at its center (187, 12), so the arrow is 5 wide and 10 high.
    const int extent = (item.rect.height() - 4) / 2;
    const QRectF place =
        mirrored(item, QRect(item.rect.left() + item.rect.width() - 8 - extent,
                             item.rect.top() + item.rect.height() / 2 - extent / 2, extent, extent));
    const qreal back = item.direction == Qt::RightToLeft ? place.right() : place.left();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    painter->setBrush(textColor(item));
    painter->drawPolygon(QPolygonF({{back, place.top()}, {back, place.bottom()}, place.center()}));
}

} // namespace

CMenuStyle::CMenuStyle() : QProxyStyle("Fusion") {}

void CMenuStyle::drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                               const QWidget* widget) const {
    // Nothing is painted, so what lies behind the menu bar stays visible.
    if (element == PE_PanelMenuBar) return;
    // Seen between frame and items, where a point is more than the pixels of a line.
    if (element == PE_PanelMenu) return painter->fillRect(option->rect, itemBackground);
    if (element != PE_FrameMenu) return QProxyStyle::drawPrimitive(element, option, painter, widget);
    NS_Utilities::fillFrame(*painter, option->rect, Qt::white);
}

QSize CMenuStyle::sizeFromContents(ContentsType type, const QStyleOption* option, const QSize& size,
                                   const QWidget* widget) const {
    // Raises only the height: 40 by 9 becomes 40 by 12, before the base style works out the final
    // size.
    const QSize contents = type == CT_MenuBarItem ? size.expandedTo(QSize(0, 12)) : size;
    return QProxyStyle::sizeFromContents(type, option, contents, widget);
}

int CMenuStyle::pixelMetric(PixelMetric metric, const QStyleOption* option, const QWidget* widget) const {
    // One pixel around the items makes room for the white frame.
    return metric == PM_MenuPanelWidth ? 1 : QProxyStyle::pixelMetric(metric, option, widget);
}

void CMenuStyle::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                             const QWidget* widget) const {
    if (element == CE_MenuBarEmptyArea) return;
    const auto* item = qstyleoption_cast<const QStyleOptionMenuItem*>(option);
    if (!item || (element != CE_MenuBarItem && element != CE_MenuItem))
        return QProxyStyle::drawControl(element, option, painter, widget);
    // Pen, font, brush and antialiasing set for one item would otherwise carry over to what is
    // painted next.
    painter->save();
    if (element == CE_MenuBarItem)
        drawMenuBarItem(*item, painter, widget);
    else
        drawMenuItem(*item, painter, widget);
    painter->restore();
}

void CMenuStyle::drawMenuBarItem(const QStyleOptionMenuItem& item, QPainter* painter,
                                 const QWidget* widget) const {
    if (enabled(item) && selected(item)) painter->fillRect(item.rect, Qt::black);

    const int extent = pixelMetric(PM_SmallIconSize, &item, widget);
    const QPixmap icon = item.icon.pixmap(QSize(extent, extent), painter->device()->devicePixelRatio(),
                                          enabled(item) ? QIcon::Normal : QIcon::Disabled);
    // An icon takes the place of the text: a menu bar item does not show both.
    if (!icon.isNull()) return drawItemPixmap(painter, item.rect, Qt::AlignCenter, icon);
    painter->setPen(enabled(item) ? QColor(Qt::white) : disabledText);
    painter->drawText(item.rect, Qt::AlignCenter | textFlags(item, widget), item.text);
}

void CMenuStyle::drawMenuItem(const QStyleOptionMenuItem& item, QPainter* painter,
                              const QWidget* widget) const {
    painter->fillRect(item.rect, itemBackground);
    if (item.menuItemType == QStyleOptionMenuItem::Separator) return drawSeparator(item, painter);
    drawHighlight(item, painter);
    drawIconColumn(item, painter, widget);

    const int column = iconColumn(item);
    // With the item at x 0 and 200 wide, an icon column of 20 and 50 reserved for shortcuts, the
    // text starts at 25 and is 111 wide. The shortcut gets 135 to 199.
    const QRect text(item.rect.left() + column + 5, item.rect.top() + 2,
                     item.rect.width() - column - item.reservedShortcutWidth - 19, item.rect.height() - 4);
    const QRect shortcut(text.topRight(), QPoint(item.rect.right(), text.bottom()));
    const int flags = Qt::AlignLeft | Qt::AlignVCenter | textFlags(item, widget);
    QFont font = item.font;
    if (item.menuItemType == QStyleOptionMenuItem::DefaultItem) font.setBold(true);
    // Set after the icon column, which leaves a pen of its own when it draws an icon.
    painter->setPen(textColor(item));
    painter->setFont(font);
    // The label stands before the tab and the shortcut behind it: "Open\tCtrl+O" gives "Open" and
    // "Ctrl+O".
    painter->drawText(mirrored(item, text), flags, item.text.section('\t', 0, 0));
    painter->setFont(item.font);
    painter->drawText(mirrored(item, shortcut), flags, item.text.section('\t', 1));

    if (item.menuItemType == QStyleOptionMenuItem::SubMenu) drawSubMenuArrow(item, painter);
}

void CMenuStyle::drawSeparator(const QStyleOptionMenuItem& item, QPainter* painter) const {
    QRect line = item.rect.adjusted(5, 0, -5, 0);
    if (!item.text.isEmpty()) {
        painter->setFont(item.font);
        drawItemText(painter, line, Qt::AlignLeft | Qt::AlignVCenter, item.palette, true, item.text,
                     QPalette::Text);
        // Keeps 5 pixels between text and line: in an item 200 wide with 40 of text, the line runs
        // from 50 to 194, or from 5 to 149 from right to left.
        const int width = QFontMetrics(item.font).horizontalAdvance(item.text) + 5;
        if (item.direction == Qt::LeftToRight)
            line.setLeft(line.left() + width);
        else
            line.setRight(line.right() - width);
    }
    NS_Utilities::fillLine(*painter, QRect(line.left(), line.center().y(), line.width(), 1), separatorLine);
}

void CMenuStyle::drawIconColumn(const QStyleOptionMenuItem& item, QPainter* painter,
                                const QWidget* widget) const {
    if (item.icon.isNull()) {
        if (checkable(item)) drawCheckMark(item, painter);
        return;
    }
    const QIcon::Mode mode = !enabled(item)   ? QIcon::Disabled
                             : selected(item) ? QIcon::Active
                                              : QIcon::Normal;
    const int extent = pixelMetric(PM_SmallIconSize, &item, widget);
    const QPixmap icon = item.icon.pixmap(QSize(extent, extent), painter->device()->devicePixelRatio(), mode,
                                          item.checked ? QIcon::On : QIcon::Off);
    // Sized in layout units, not device pixels: at a ratio of 2, a pixmap of 32 is placed as 16
    // and stays centered.
    QRect place(QPoint(), icon.deviceIndependentSize().toSize());
    place.moveCenter(
        mirrored(item, QRect(item.rect.topLeft(), QSize(iconColumn(item), item.rect.height()))).center());
    // With an icon there is no check mark: the On image and this shift by a pixel show that the
    // item is checked.
    if (checkable(item) && item.checked) place.translate(1, 1);
    painter->setPen(itemText);
    painter->drawPixmap(place.topLeft(), icon);
}

int CMenuStyle::textFlags(const QStyleOptionMenuItem& item, const QWidget* widget) const {
    const bool underlined = styleHint(SH_UnderlineShortcut, &item, widget);
    // Hidden mnemonics still drop the ampersand, so "&Copy" reads Copy either way. Text too long
    // for its rectangle runs on past it.
    return Qt::TextSingleLine | Qt::TextDontClip | (underlined ? Qt::TextShowMnemonic : Qt::TextHideMnemonic);
}
