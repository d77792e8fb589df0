/*
 * Walks through the numbered widgets, moving one position along a line and then across to the
 * next, and sizes the group from where they end. The same steps serve rows and columns, as two
 * small functions choose the coordinate that is meant.
 */
#include "utilities/cgridlayout.h"

#include <QFrame>

namespace NS_Utilities {

CGridLayout::CGridLayout(QWidget* parent, const QPoint& origin, int tag, int count, int perLine, int hSpacing,
                         int vSpacing, bool rowMajor, const QPoint& first)
    : QObject(parent), m_origin(origin), m_tag(tag), m_count(count), m_perLine(perLine), m_hSpacing(hSpacing),
      m_vSpacing(vSpacing), m_rowMajor(rowMajor), m_first(first) {}

QWidget* CGridLayout::createGroup(QWidget* parent) {
    auto* group = new QFrame(parent ? parent : qobject_cast<QWidget*>(this->parent()));

    // Along a line and across the lines: x and y for rows, y and x for columns.
    const auto along = [this](QPoint& point) -> int& { return m_rowMajor ? point.rx() : point.ry(); };
    const auto across = [this](QPoint& point) -> int& { return m_rowMajor ? point.ry() : point.rx(); };

    QPoint spacing(m_hSpacing, m_vSpacing);
    QPoint position = m_first;
    QPoint end; // of the first line, and of the last one's widgets
    for (int number = 1; number <= m_count; ++number) {
        // The position goes by reference: a shift made there also moves the widgets after it.
        QWidget* widget = createGridWidget(group, position, number, m_tag);
        emit widgetCreated(widget);
        if (!widget) continue;
        QPoint size(widget->width(), widget->height());
        // Five widgets of 20 by 10, three to a row, spacing 4 and 2, first at (5, 5): x is 5, 29
        // and 53, the second row starts at y 17, and the group becomes 73 by 27.
        if (number <= m_perLine) along(end) = along(position) + along(size);
        across(end) = across(position) + across(size);
        if (number % m_perLine) {
            along(position) += along(size) + along(spacing);
        } else {
            across(position) += across(size) + across(spacing);
            along(position) = along(m_first);
        }
    }
    group->setGeometry(QRect(m_origin, QSize(end.x(), end.y())));
    return group;
}

} // namespace NS_Utilities
