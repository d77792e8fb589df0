#pragma once

#include "widgets/rangecontrol.h"

// Lets a part of a control stand for the same parameter where the memory asks for one: for copies, undo steps
// and information. It observes nothing by that.
SONORAK_WIDGETS_EXPORT void bindLike(TMemProxy& part, const TMemProxy& whole);

// A part of a control, such as its pop-up. It has the value and range of the whole, and hands on to it what
// the user and the memory want.
template <class Base, class Whole>
class ControlPart : public Base {
public:
    ControlPart(Whole& whole, QWidget* parent) : Base(parent), m_whole(whole) {
        const auto showTheSame = [this] {
            const TMemSilentHelper onlyShown(this->silent, MemOperation::changed);
            this->setRange(m_whole.minimum(), m_whole.maximum());
            this->setValue(m_whole.value());
        };
        QObject::connect(&whole, &QAbstractSlider::rangeChanged, this, showTheSame);
        QObject::connect(&whole, &QAbstractSlider::valueChanged, this, showTheSame);
        showTheSame();
    }

    QRect keyedPlace() const override { return {}; } // that of the whole

    void connectMemAPI() override {}
    void process(const std::uint8_t* data, int operation, std::uint32_t extra) override {
        if (operation != MemOperation::changed) m_whole.process(data, operation, extra);
    }
    void valueChange(int value) override {
        if (!this->silent) m_whole.setValue(value);
    }

protected:
    void enterEvent(QEnterEvent*) override { m_whole.showInformation(); }
    void leaveEvent(QEvent*) override { m_whole.hideInformation(); }

    Whole& m_whole;
};
