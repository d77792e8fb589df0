#pragma once

#include "widgets/bound.h"

// A column or a row of switches, each on a parameter of its own. The mouse gives all that it is dragged
// across the state of the first.
class SONORAK_WIDGETS_EXPORT CPluralButtons : public Bound<QWidget> {
    Q_OBJECT
    BOUND_CONTROL
    LOOK(QPixmap, buttonImage, setButtonImage,
         {}) // a strip: the first picture is off, the middle one or later on
    LOOK(int, subImages, setSubImages, 0)
    LOOK(int, buttonCount, setButtonCount, 0)
    LOOK(QPoint, startButtonPoint, setStartButtonPoint, {})
    LOOK(int, buttonInterval, setButtonInterval,
         0) // the gap in a column, the distance of the left edges in a row
    LOOK(bool, vertical, setVertical, true)
    Q_PROPERTY(QString undoNamedAddressList READ undoNamedAddressList WRITE setUndoNamedAddressList)

public:
    explicit CPluralButtons(QWidget* parent, const char* name = nullptr);

    bool isOn(int button) const { return m_on.value(button); }
    void setOn(bool on, int button);
    void setAllButtonOn(bool on);

    const QString& undoNamedAddressList() const { return m_companions.namedAddresses(); }
    void setUndoNamedAddressList(const QString& addresses) { m_companions.set(this, addresses); }

    void setNamedAddress(const QString& addresses) override;
    // That of the button that is under the mouse, or was switched last.
    QList<IMemAPI::TSingleBaseAddress> getAddressList() override;

    void repaintScreenPrimitive(QPainter& painter) override;

signals:
    void onOffChanged();

protected:
    void serve(const std::uint8_t* data, int operation, std::uint32_t extra) override;
    void mousePressEvent(QMouseEvent* event) override;
    void mouseMoveEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void enterEvent(QEnterEvent* event) override { QWidget::enterEvent(event); }

private:
    void valueChange();
    QRect place(int button) const;
    int buttonAt(QPoint position) const;
    int buttonBeside(QPoint position) const;
    void hover(QPoint position);

    QList<CSimpleNotifier*> m_parameters;
    UndoCompanions m_companions;
    QList<bool> m_on;
    int m_current = -1;
    bool m_dragging = false;
    bool m_draggedState = false;
};
