#include "widgets/cgraphedit.h"

#include "widgets/handling.h"

#include <QMouseEvent>

#include <algorithm>

namespace {

constexpr int reach = 3; // how far from a point the mouse still has it
constexpr int halfTransparent = 150;
constexpr int textDistance = 5;
constexpr QColor textGround(0, 0, 0, 170); // so that no line runs through it

QString textOf(const CGraphEdit::Axis& axis) {
    return axis.notifier ? axis.notifier->valueText(axis.value, axis.tableId) : QString();
}

} // namespace

CGraphEdit::CGraphEdit(QWidget* parent, const char* name) : PluralControl(parent, name) {
    setUndoEnable(true);
}

void CGraphEdit::setIsShowHideHandle(bool hides) {
    m_hidesHandles = hides;
    if (!hides) setShowHideHandle(true);
}

void CGraphEdit::setShowHideHandle(bool shows) {
    m_showsHandles = shows || !m_hidesHandles;
    updateFace();
}

void CGraphEdit::setLineColor(const QColor& color) {
    m_lineColor = color;
    if (m_hidesHandles) m_lineColor.setAlpha(halfTransparent);
    updateFace();
}

void CGraphEdit::setSpotlight(int point) {
    if (point == m_spotlight) return;
    m_spotlight = point;
    updateFace();
}

void CGraphEdit::AddPoint(int xEntry, int yEntry) {
    AddPoint({{parameters().value(xEntry)}, {parameters().value(yEntry)}});
}

QList<IMemAPI::TSingleBaseAddress> CGraphEdit::getAddressList() {
    QList<IMemAPI::TSingleBaseAddress> addresses;
    const int index = m_hovered >= 0 ? m_hovered : m_dragged;
    if (index < 0 || index >= NumPoints()) return addresses;
    for (CSimpleNotifier* notifier : {m_points[index].x.notifier, m_points[index].y.notifier})
        if (notifier) addresses += notifier->getAddressList();
    return addresses;
}

template <class Visitor>
void CGraphEdit::forEachNotifier(Visitor visit) const {
    for (const Axis GraphPoint::*axis : {&GraphPoint::x, &GraphPoint::y})
        for (const GraphPoint& point : m_points)
            if ((point.*axis).notifier) visit(*(point.*axis).notifier);
}

void CGraphEdit::getValues() {
    for (GraphPoint& point : m_points) {
        for (Axis* axis : {&point.x, &point.y}) {
            if (!axis->notifier || !axis->notifier->isBound()) continue;
            axis->minimum = axis->notifier->readMinimum();
            axis->maximum = axis->notifier->readMaximum();
            axis->value = axis->notifier->readValue();
        }
    }
    checkHandleValue();
    updateFace();
}

void CGraphEdit::copyTo(QDataStream& stream) {
    forEachNotifier([&](CSimpleNotifier& notifier) { notifier.copyParameters(stream); });
}

void CGraphEdit::resetToDefault(bool alternative) {
    if (alternative) return;
    {
        const TMemSilentHelper allAtOnce(silent, MemOperation::changed);
        forEachNotifier([](CSimpleNotifier& notifier) { notifier.reset2defaults(); });
    }
    getValues();
}

void CGraphEdit::repaintScreenPrimitive(QPainter& painter) {
    painter.drawPixmap(0, 0, backgroundPixmap());
    UpdatePoints(m_points);
    painter.setRenderHint(QPainter::Antialiasing, isAntialiasing());
    painter.setPen(lineColor());
    painter.save();
    // To the middle of the handles, as far as lines there still cover whole pixels.
    const double middle = devicePixelRatioF() > 1 ? 1 : 0.5;
    if (isAntialiasing()) painter.translate(middle, middle);
    DrawLines(painter, m_points);
    painter.restore();
    painter.setPen(textColor());
    drawHandle(painter);
}

void CGraphEdit::UpdatePoints(PointList& points) {
    for (GraphPoint& point : points) {
        point.x.pixel = point.x.value;
        point.y.pixel = graphHeight() - point.y.value;
    }
}

void CGraphEdit::drawHandle(QPainter& painter) {
    std::vector<int> order(m_points.size());
    for (int i = 0; i < NumPoints(); ++i) order[i] = i;
    const int onTop = IsDragging() ? m_dragged : m_spotlight;
    std::ranges::stable_partition(order, [&](int i) { return i != onTop; });

    for (const int i : order) {
        const GraphPoint& point = m_points[i];
        const bool underMouse = i == m_hovered || i == m_dragged;
        const QPoint corner(point.x.pixel - 2, point.y.pixel - 2);
        if (m_showsHandles) painter.fillRect(QRect(corner, QSize(6, 6)), handleColor());
        if (m_showsHandles && !underMouse && i != m_spotlight)
            painter.fillRect(QRect(corner + QPoint(1, 1), QSize(4, 4)), Qt::black);
    }
    for (const int i : order) {
        if (i != m_hovered && i != m_dragged) continue;
        const GraphPoint& point = m_points[i];
        QString text;
        createValueText(point, text);
        QRect place = painter.fontMetrics().boundingRect(text).adjusted(0, 0, 1, 1);
        placeValueText(point, place);
        painter.fillRect(place.adjusted(-1, 0, 1, 0), textGround);
        painter.drawText(place, Qt::AlignCenter | Qt::TextDontClip, text);
    }
}

// Towards the middle of the graph, where there is room.
void CGraphEdit::placeValueText(const GraphPoint& point, QRect& text) const {
    if (point.x.pixel > width() / 2)
        text.moveRight(point.x.pixel - textDistance);
    else
        text.moveLeft(point.x.pixel + textDistance);
    if (point.y.pixel > graphHeight() / 2)
        text.moveBottom(point.y.pixel - textDistance);
    else
        text.moveTop(point.y.pixel + textDistance);
}

void CGraphEdit::createValueText(const GraphPoint& point, QString& text) {
    const bool showsX = !point.x.isFixed() && point.x.notifier;
    const bool showsY = !(showsX && point.y.isFixed()) && point.y.notifier;
    QStringList values;
    if (showsX) values << textOf(point.x);
    if (showsY) values << textOf(point.y);
    text = m_coordinates.isEmpty() ? values.join(',') : m_coordinates;
}

int CGraphEdit::scalePos(int value, int minimum, int maximum, int from, int to) {
    return minimum == maximum ? from : (value - minimum) * (to - from) / (maximum - minimum) + from;
}

int CGraphEdit::scaleVal(int position, int minimum, int maximum, int from, int to) {
    if (from == to) return minimum;
    return ((maximum - minimum) * position - maximum * from + minimum * to) / (to - from);
}

int CGraphEdit::scaleXPos(const GraphPoint& point, int from, int to) {
    return scalePos(point.x.value, point.x.minimum, point.x.maximum, from, to);
}

int CGraphEdit::scaleXVal(QPoint position, const GraphPoint& point, int from, int to) {
    return scaleVal(position.x(), point.x.minimum, point.x.maximum, from, to);
}

int CGraphEdit::findPoint(int x, int y) const {
    int found = -1;
    for (int i = 0; i < NumPoints(); ++i) {
        const QPoint way(m_points[i].x.pixel - x, m_points[i].y.pixel - y);
        if (std::abs(way.x()) > reach || std::abs(way.y()) > reach) continue;
        if (found >= 0) return i;
        found = i;
    }
    return found;
}

bool CGraphEdit::isEditable() const {
    bool editable = isEnabled();
    forEachNotifier([&](const CSimpleNotifier& notifier) {
        if (!notifier.isBound()) return;
        const auto& at = notifier.binding.address;
        bool shown = true, open = true;
        notifier.binding.memAPI->MAPI_getIndParamEditState(at.block, at.param, at.index, shown, open);
        editable = editable && open;
    });
    return editable;
}

CGraphEdit::DragModes CGraphEdit::GetAllowedDragModes(const GraphPoint& point) {
    return point.x.isFixed() ? dragVertical : point.y.isFixed() ? dragHorizontal : dragBoth;
}

int CGraphEdit::getCrossCursorPixmapIndex() {
    if (!IsDragging()) return 0;
    const auto& [x, y, direction] = m_points[m_dragged];
    return toImageNo(y.value != y.maximum, x.value != x.minimum, x.value != x.maximum, y.value != y.minimum);
}

QCursor CGraphEdit::dragCursor() {
    const auto& [x, y, direction] = m_points[m_dragged];
    switch (GetAllowedDragModes(m_points[m_dragged])) {
    case dragHorizontal:
        return cursorFromStrip(lrCursorPixmap(), lrCursorPixmapCount(),
                               direction < 0 ? limitCursorRow(x.value, x.maximum, x.minimum)
                                             : limitCursorRow(x.value, x.minimum, x.maximum));
    case dragVertical:
        return cursorFromStrip(upDownCursorPixmap(), upDownCursorPixmapCount(),
                               limitCursorRow(y.value, y.minimum, y.maximum));
    default:
        return cursorFromStrip(crossCursorPixmap(), crossCursorPixmapCount(), getCrossCursorPixmapIndex());
    }
}

void CGraphEdit::mousePressEvent(QMouseEvent* event) {
    if (!isEditable()) return;
    m_press = event->position().toPoint();
    m_dragged = findPoint(m_press.x(), m_press.y());
    if (IsDragging()) {
        m_pressedPoint = m_points[m_dragged];
        setCursor(dragCursor());
    }
    updateFace();
}

void CGraphEdit::movePointOffset(GraphPoint& point, QPoint mouse, bool horizontal) {
    const QPoint way = mouse - m_press;
    Axis& axis = horizontal ? point.x : point.y;
    axis.value =
        horizontal ? m_pressedPoint.x.value + way.x() * point.xDirection : m_pressedPoint.y.value - way.y();
    axis.value = std::max(std::min(axis.value, axis.maximum), axis.minimum);
}

void CGraphEdit::calcPoint(GraphPoint& point, QPoint mouse) {
    movePointOffset(point, mouse, true);
    movePointOffset(point, mouse, false);
}

void CGraphEdit::mouseMoveEvent(QMouseEvent* event) {
    const QPoint mouse = event->position().toPoint();
    if (!IsDragging()) {
        hover(findPoint(mouse.x(), mouse.y()));
        checkHandleValue();
        return;
    }
    GraphPoint& point = m_points[m_dragged];
    calcPoint(point, mouse);
    {
        const TMemSilentHelper bothAtOnce(silent, MemOperation::changed);
        const std::pair<CSimpleNotifier*, int> values[] = {{point.x.notifier, point.x.value},
                                                           {point.y.notifier, point.y.value}};
        for (const auto& [notifier, value] : values)
            if (notifier && notifier->isBound()) notifier->setValue(value);
    }
    m_hovered = -1;
    getValues(); // the memory may have made other ones of them
    if (IsDragging()) setCursor(dragCursor());
    showInformation();
}

void CGraphEdit::hover(int point) {
    setCursor(point < 0 ? Qt::ArrowCursor : Qt::PointingHandCursor);
    if (point == m_hovered) return;
    m_hovered = point;
    updateFace();
    if (point < 0)
        hideInformation();
    else
        showInformation();
}

void CGraphEdit::mouseReleaseEvent(QMouseEvent* event) {
    if (m_dragged < 0) return;
    m_dragged = -1;
    mouseMoveEvent(event);
    updateFace();
}

void CGraphEdit::leaveEvent(QEvent* event) {
    if (m_dragged >= 0 || m_hovered >= 0) {
        m_dragged = m_hovered = -1;
        updateFace();
    }
    PluralControl::leaveEvent(event);
}
