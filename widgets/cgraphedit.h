#pragma once

#include "widgets/pluralcontrol.h"

// A graph with points that the mouse moves, each standing for one parameter across and one up.
//
// A deriving class adds the points, each with notifiers from getSimpleNotifireList(), and says where they
// stand (UpdatePoints) and what joins them (DrawLines).
class SONORAK_WIDGETS_EXPORT CGraphEdit : public PluralControl {
    Q_OBJECT

public:
    LOOK(bool, isAntialiasing, setIsAntialiasing, false)
    LOOK(QColor, handleColor, setHandleColor, Qt::black)
    LOOK(QColor, textColor, setTextColor, Qt::black)
    LOOK(QPixmap, backgroundPixmap, setBackgroundPixmap, {})
    LOOK(QPixmap, lrCursorPixmap, setLrCursorPixmap, {})
    LOOK(int, lrCursorPixmapCount, setLrCursorPixmapCount, 0)
    LOOK(QPixmap, upDownCursorPixmap, setUpDownCursorPixmap, {})
    LOOK(int, upDownCursorPixmapCount, setUpDownCursorPixmapCount, 0)
    LOOK(QPixmap, crossCursorPixmap, setCrossCursorPixmap, {})
    LOOK(int, crossCursorPixmapCount, setCrossCursorPixmapCount, 0)
    LOOK(QRect, graphRect, setGraphRect, {}) // the whole widget when it is null
    Q_PROPERTY(bool isShowHideHandle READ isShowHideHandle WRITE setIsShowHideHandle)
    Q_PROPERTY(bool showHideHandle READ showHideHandle WRITE setShowHideHandle)
    Q_PROPERTY(QColor lineColor READ lineColor WRITE setLineColor)

    // One of a point's two parameters. Without a notifier the value is the graph's own, and a range of one
    // value keeps the point from moving that way.
    struct Axis {
        CSimpleNotifier* notifier = nullptr;
        int tableId = 0;
        int minimum = 0;
        int maximum = 0;
        int value = 0;
        int pixel = 0;

        bool isFixed() const { return minimum == maximum; }
    };
    struct GraphPoint {
        Axis x, y;
        int xDirection = 1; // -1 when the value grows to the left
    };
    using PointList = std::vector<GraphPoint>;

    enum DragModes { dragBoth = 1, dragHorizontal = 2, dragVertical = 3 };

    explicit CGraphEdit(QWidget* parent, const char* name = nullptr);

    void AddPoint(const GraphPoint& point) { m_points.push_back(point); }
    // A point on two entries of the named addresses, -1 for an axis without one.
    void AddPoint(int xEntry, int yEntry);
    void ClearPoints() { m_points.clear(); }
    int NumPoints() const { return static_cast<int>(m_points.size()); }

    // What stands in place of every value text, unless it is empty.
    void SetCoordString(const QString& text) { m_coordinates = text; }
    const QString& GetCoordString() const { return m_coordinates; }

    // Of a graph that only shows its handles at times, the line is half transparent.
    bool isShowHideHandle() const { return m_hidesHandles; }
    void setIsShowHideHandle(bool hides);
    bool showHideHandle() const { return m_showsHandles; }
    void setShowHideHandle(bool shows);
    const QColor& lineColor() const { return m_lineColor; }
    void setLineColor(const QColor& color);

    // The point of the control that the user works with elsewhere; -1 for none.
    void setSpotlight(int point);
    int getSpotLightPoint() const { return m_spotlight; }

    // Those of the point that the mouse is on.
    QList<IMemAPI::TSingleBaseAddress> getAddressList() override;

    // Reads the values and ranges of all points.
    void getValues();

    void repaintScreenPrimitive(QPainter& painter) override;

protected:
    virtual void UpdatePoints(PointList& points);
    virtual void DrawLines(QPainter& painter, const PointList& points) {}
    virtual void createValueText(const GraphPoint& point, QString& text);
    virtual void drawHandle(QPainter& painter);
    // Moves a value text to where it can be read.
    virtual void placeValueText(const GraphPoint& point, QRect& text) const;
    virtual void checkHandleValue() {} // called whenever values were read, and while the mouse moves
    virtual void calcPoint(GraphPoint& point, QPoint mouse);
    virtual int findPoint(int x, int y) const;
    virtual int getCrossCursorPixmapIndex();
    virtual int scaleXPos(const GraphPoint& point, int from, int to);
    virtual int scaleXVal(QPoint position, const GraphPoint& point, int from, int to);
    virtual DragModes GetAllowedDragModes(const GraphPoint& point);

    // From a value within a range to a position between two others, and back.
    static int scalePos(int value, int minimum, int maximum, int from, int to);
    static int scaleVal(int position, int minimum, int maximum, int from, int to);

    // Gives an axis the value that the mouse has dragged it to since the press, one for each pixel. Beyond
    // the range it stays until the mouse has come all the way back.
    void movePointOffset(GraphPoint& point, QPoint mouse, bool horizontal);

    int graphWidth() const { return graphRect().width() > 0 ? graphRect().width() : width(); }
    int graphHeight() const { return graphRect().height() > 0 ? graphRect().height() : height(); }

    PointList& points() { return m_points; }
    const PointList& points() const { return m_points; }
    int GetCurrentDragPoint() const { return m_dragged; } // -1 for none
    int getHighLightPoint() const { return m_hovered; }
    bool IsDragging() const { return m_dragged >= 0 && m_dragged < NumPoints(); }
    bool isEditable() const;

    // Makes the points.
    void takeParameters() override { ClearPoints(); }
    void showValues() override { getValues(); }
    void copyTo(QDataStream& stream) override;
    void resetToDefault(bool alternative) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void leaveEvent(QEvent* event) override;

private:
    template <class Visitor>
    void forEachNotifier(Visitor visit) const;
    void hover(int point);
    QCursor dragCursor();

    PointList m_points;
    QString m_coordinates;
    QColor m_lineColor = Qt::black;
    bool m_hidesHandles = false;
    bool m_showsHandles = true;

    int m_spotlight = -1;
    int m_hovered = -1;
    int m_dragged = -1;
    GraphPoint m_pressedPoint; // as the drag found it
    QPoint m_press;
};
