#pragma once

#include "utilities/export.h"

#include <QPoint>
#include <QWidget>

namespace NS_Utilities {

// Lays out a number of like widgets in lines, in a group as large as they need. A deriving class makes the
// widgets.
class SONORAK_UTILITIES_EXPORT CGridLayout : public QObject {
    Q_OBJECT

public:
    // `perLine` is at least 1; lines are rows when `rowMajor`, else columns.
    CGridLayout(QWidget* parent, const QPoint& origin, int tag, int count, int perLine, int hSpacing,
                int vSpacing, bool rowMajor, const QPoint& first);

    // The group stands in `parent` or, for none, in the layout's own.
    QWidget* createGroup(QWidget* parent);

signals:
    void widgetCreated(QWidget* widget);

private:
    // Makes widget `number`, counted from 1, at the position; none leaves no gap.
    virtual QWidget* createGridWidget(QWidget* group, QPoint& position, int number, int tag) = 0;

    QPoint m_origin;
    int m_tag;
    int m_count;
    int m_perLine;
    int m_hSpacing;
    int m_vSpacing;
    bool m_rowMajor;
    QPoint m_first;
};

} // namespace NS_Utilities
