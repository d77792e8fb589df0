#pragma once

#include "widgets/bound.h"

#include <QAbstractSlider>

// A control whose value is that of its parameter: it follows the parameter, and writes what the user does.
// Without a parameter it is a plain slider.
class SONORAK_WIDGETS_EXPORT RangeControl : public Bound<QAbstractSlider> {
    Q_OBJECT
    BOUND_CONTROL
    Q_PROPERTY(int tableId READ tableId WRITE setTableId)
    Q_PROPERTY(QString undoNamedAddressList READ undoNamedAddressList WRITE setUndoNamedAddressList)

public:
    explicit RangeControl(QWidget* parent);

    // Which of the instrument's texts stand for the values.
    int tableId() const { return m_tableId; }
    void setTableId(int id) { m_tableId = id; }

    const QString& undoNamedAddressList() const { return m_companions.namedAddresses(); }
    void setUndoNamedAddressList(const QString& addresses) { m_companions.set(this, addresses); }

public slots:
    // Writes the control's new value, unless it only shows what the parameter has. The control takes back
    // what the memory made of it.
    virtual void valueChange(int value);

protected:
    void sliderChange(SliderChange change) override;
    void serve(const std::uint8_t* data, int operation, std::uint32_t extra) override;

    // Called with every notification, after the control has taken the parameter's value.
    virtual void showValue(int value) {}

    // For a control that is a part of another one, such as its pop-up: shows what that one shows. What the
    // user does here belongs into valueChange().
    void follow(const RangeControl& whole);

    const UndoCompanions& companions() const { return m_companions; }

private:
    int m_tableId = 0;
    UndoCompanions m_companions;
};
