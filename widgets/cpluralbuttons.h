#pragma once

#include "widgets/pluralcontrol.h"

// A column or a row of switches, each on a parameter of its own. The mouse gives all that it is dragged
// across the state of the first.
class SONORAK_WIDGETS_EXPORT CPluralButtons : public PluralControl {
    Q_OBJECT

public:
    LOOK(QPixmap, buttonImage, setButtonImage,
         {}) // a strip: the first picture is off, the middle one or later on
    LOOK(int, subImages, setSubImages, 0)
    LOOK(int, buttonCount, setButtonCount, 0)
    LOOK(QPoint, startButtonPoint, setStartButtonPoint, {})
    LOOK(int, buttonInterval, setButtonInterval,
         0) // the gap in a column, the distance of the left edges in a row
    LOOK(bool, vertical, setVertical, true)

    using PluralControl::PluralControl;

    bool isOn(int button) const { return m_on.value(button); }
    void setOn(bool on, int button);
    void setAllButtonOn(bool on);

    // That of the button that is under the mouse, or was switched last.
    QList<IMemAPI::TSingleBaseAddress> getAddressList() override;

    void repaintScreenPrimitive(QPainter& painter) override;

signals:
    void onOffChanged();

protected:
    void showValues() override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;

private:
    QRect place(int button) const;
    int buttonAt(QPoint position) const;
    int buttonBeside(QPoint position) const;
    void hover(QPoint position);

    QList<bool> m_on;
    int m_current = -1;
    bool m_dragging = false;
    bool m_draggedState = false;
};
