#pragma once

#include "widgets/cspinbutton.h"
#include "widgets/cvpopup.h"

#include <QBasicTimer>

// The spin of a pop-up list: one beside the text, and another one at the same place in the open list.
class CVPopupPrivateSpin : public CSpinButton {
public:
    CVPopupPrivateSpin(CVPopup& owner, QWidget* parent);

    // Looks and steps as the owner wants it.
    void setUp();

    // What the memory and the user want is up to the owner, too.
    void connectMemAPI() override {}
    void process(const std::uint8_t* data, int operation, std::uint32_t extra) override {
        if (operation != MemOperation::changed) m_owner.process(data, operation, extra);
    }
    void valueChange(int value) override;

    // The owner passes on what it gets itself.
    void wheelEvent(QWheelEvent* event) override { CSpinButton::wheelEvent(event); }
    void keyPressEvent(QKeyEvent* event) override;
    void keyReleaseEvent(QKeyEvent* event) override { CSpinButton::keyReleaseEvent(event); }

protected:
    void enterEvent(QEnterEvent*) override;
    void leaveEvent(QEvent*) override {}

private:
    CVPopup& m_owner;
};

// The open list: a column of items that turns under the current row, a column of categories if there are any,
// and arrows above and below both where they hold more than they show.
class CVPopupPrivatePopup : public Buffered<QWidget>, public TMemProxy {
public:
    explicit CVPopupPrivatePopup(CVPopup& owner);

    void open(const QStringList& texts, bool fromSpin, bool overText);
    void setCurrent(int index);
    // The mouse is on none of its rows and arrows any longer.
    void unhover() { hover({}); }

    void connectMemAPI() override {}
    void process(const std::uint8_t* data, int operation, std::uint32_t extra) override {
        if (operation != MemOperation::changed) m_owner.process(data, operation, extra);
    }

    void repaintScreenPrimitive(QPainter& painter) override;

    // One line of text within a place, cut as the control wants it.
    static void drawText(QPainter& painter, const CVPopup& control, QRect place, QPoint offset,
                         Qt::Alignment alignment, const QString& text);

protected:
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void wheelEvent(QWheelEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override { m_spin->keyPressEvent(event); }
    void keyReleaseEvent(QKeyEvent* event) override { m_spin->keyReleaseEvent(event); }
    void timerEvent(QTimerEvent* event) override;
    void enterEvent(QEnterEvent*) override { m_owner.showInformation(); }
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

    CVPopup& m_owner;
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
