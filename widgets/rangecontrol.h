#pragma once

#include "widgets/bound.h"

#include <QAbstractSlider>

#include <functional>

// A control whose value is that of its parameter: it follows the parameter, and writes what the user does.
// Without a parameter it is a plain slider.
class SONORAK_WIDGETS_EXPORT RangeControl : public Bound<QAbstractSlider> {
    Q_OBJECT
    BOUND_CONTROL
    Q_PROPERTY(QString undoNamedAddressList READ undoNamedAddressList WRITE setUndoNamedAddressList)
    Q_PROPERTY(int tableId READ tableId WRITE setTableId)

public:
    explicit RangeControl(QWidget* parent);

    // Which of the instrument's texts stand for the values.
    int tableId() const { return m_tableId; }
    void setTableId(int id) { m_tableId = id; }

    // The texts of the values while the control has no parameter.
    void setTexts(std::function<QString(int value)> texts) {
        m_texts = std::move(texts);
        updateFace();
    }
    bool hasTexts() const { return isBound() || m_texts; }
    QString textOf(int value) const {
        return isBound() || !m_texts ? valueText(value, m_tableId) : m_texts(value);
    }

    QRect keyedPlace() const override { return rect(); }

public slots:
    // Writes the control's new value, unless it only shows what the parameter has. The control takes back
    // what the memory made of it.
    virtual void valueChange(int value);

protected:
    void sliderChange(SliderChange change) override;
    // Takes the parameter's range and value.
    void showValue(int value) override;

private:
    int m_tableId = 0;
    std::function<QString(int)> m_texts;
};
