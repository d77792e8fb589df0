#pragma once

#include "widgets/controlpart.h"
#include "widgets/cspinbutton.h"
#include "widgets/cvpopup.h"

#include <QBasicTimer>

// The spin of a pop-up list: one beside the text, and another one at the same place in the open list.
class CVPopupPrivateSpin : public ControlPart<CSpinButton, CVPopup> {
public:
    CVPopupPrivateSpin(CVPopup& owner, QWidget* parent);

    // Looks and steps as the owner wants it.
    void setUp();

    // The owner passes on what it gets itself.
    void wheelEvent(QWheelEvent* event) override { CSpinButton::wheelEvent(event); }
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override { CSpinButton::keyReleaseEvent(event); }

protected:
    void enterEvent(QEnterEvent*) override;
    void leaveEvent(QEvent*) override {}
};

// The open list: a column of items that turns under the current row, a column of categories if there are any,
// and arrows above and below both where they hold more than they show.
class CVPopupPrivatePopup : public ControlPart<RangeControl, CVPopup> {
public:
    explicit CVPopupPrivatePopup(CVPopup& owner);

    void open(const QStringList& texts, bool fromSpin, bool overText);
    // The mouse is on none of its rows and arrows any longer.
    void unhover() { hover({}); }

    void repaintScreenPrimitive(QPainter& painter) override;

    // One line of text within a place, cut as the control wants it.
    static void drawText(QPainter& painter, const CVPopup& control, QRect place, QPoint offset,
                         Qt::Alignment alignment, const QString& text);

protected:
    void sliderChange(SliderChange change) override;
    void mousePressEvent(QMouseEvent* event) override;
    // The first click may have opened the list, and a low screen shows another row there.
    void mouseDoubleClickEvent(QMouseEvent*) override {}
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override { m_spin->keyPressEvent(event); }
    void keyReleaseEvent(QKeyEvent* event) override { m_spin->keyReleaseEvent(event); }
    void timerEvent(QTimerEvent* event) override;
    void leaveEvent(QEvent*) override;
    void hideEvent(QHideEvent* event) override;

private:
    // What the mouse can point at. Rows count from the top of their column.
    struct Spot {
        enum Kind { nothing, item, category, itemUp, itemDown, categoryUp, categoryDown };
        Kind kind = nothing;
        int row = 0;

        bool operator==(const Spot&) const = default;
        bool isArrow() const { return kind >= itemUp; }
        bool isOfCategories() const { return kind == category || kind >= categoryUp; }
    };
    struct Category {
        QString name;
        int firstItem;
    };

    void split(const QStringList& texts);
    void layOut();
    void turnTo(int index);
    void showCategory(int category);

    int itemAt(int row) const; // -1 for an empty row
    const QPixmap& pictureOf(Spot::Kind arrow) const;
    QRect place(Spot spot) const;
    bool leadsOn(Spot::Kind arrow) const;
    Spot spotAt(QPoint position) const;

    void drawArrow(QPainter& painter, Spot::Kind arrow);
    void drawCategories(QPainter& painter);
    void drawItems(QPainter& painter);
    void fillRow(QPainter& painter, Spot spot, bool isCurrent, bool isOdd);

    void hover(Spot spot);
    void choose(Spot spot);
    bool scroll(Spot::Kind arrow, bool mayLoop);
    void scrollByMouse(bool first);

    CVPopupPrivateSpin* m_spin;

    QStringList m_items;
    QList<int> m_categoryOf; // of each item
    QList<Category> m_categories;
    int m_current = 0;
    int m_turned = 0; // how far the items have turned since the list opened; each keeps its colour

    int m_rowsAbove = 0; // the current one
    int m_rows = 0;
    int m_pitch = 0;    // from row to row
    QRect m_itemColumn; // in the window
    QRect m_categoryColumn;
    int m_firstCategory = 0;
    int m_shownCategories = 0;

    Spot m_hovered;
    Spot m_pressed;
    Spot::Kind m_flashed = Spot::nothing; // the arrow that the wheel has just turned the list by
    bool m_waitsForRelease = false;       // of the button that opened the list
    bool m_firstScroll = false;
    QBasicTimer m_repeat;
    QBasicTimer m_flash;
    WheelSteps m_wheel;
};
