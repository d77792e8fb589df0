/*
 * Links a slider to a parameter in both directions and counts the updates it is given.
 */
#pragma once

#include "host/memapi/tmemproxy.h"

#include <QSlider>

// A slider on a parameter, as the widgets are built.
class Knob : public QSlider, public TMemProxy {
public:
    explicit Knob(QWidget* parent, const QString& name) : QSlider(parent) {
        setNamedAddress(name);
        connect(this, &QSlider::valueChanged, [this](int value) {
            if (!silent && value != readValue()) writeValue(value);
        });
    }
    void process(const std::uint8_t* data, int operation, std::uint32_t extra) override {
        ++calls;
        const int shown = valueFor(data, operation, extra);
        // While silent is set, the valueChanged that setValue sends does not write the value back.
        const TMemSilentHelper guard(silent, operation);
        setValue(shown);
    }
    int calls = 0;
};
