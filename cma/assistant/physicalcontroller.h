#pragma once

#include "cma/export.h"

#include <cstdint>
#include <span>

namespace CMA {

class Assistant;

// One of the instrument's controllers whose control number the user sets.
class SONORAK_TARNCMA_EXPORT PhysicalController {
public:
    // The controllers that have a control number of their own in the standard get that number's handling too.
    enum Kind : std::uint8_t { FootControl, FootSwitch, Free };
    // As messages to the tone generator name it.
    enum Id : std::uint8_t {
        FootControl1 = 4,
        FootSwitchAssignable = 5,
        Ribbon = 6,
        BreathControl = 7,
        Assign1Control = 8,
        Assign2Control = 9,
        FootControl2 = 12,
        AssignableSwitch1 = 13,
        AssignableSwitch2 = 14,
    };

    // In the order in which a control change is offered to them.
    static std::span<const PhysicalController> all();

    // 0 while the controller is off.
    std::uint8_t getControlNumber(const Assistant& assistant) const;
    // Takes a value for the part of the channel. ModelRes_DoNothing when the part doesn't receive the
    // controller.
    std::uint32_t execControl(Assistant& assistant, std::uint8_t value, std::uint16_t groupWord,
                              std::uint8_t channel) const;

    Id id;
    Kind kind;
    std::uint16_t controlNumber; // in the system's parameters
    std::uint16_t receiveSwitch; // in the part's

private:
    bool isReceived(const Assistant& assistant, std::uint8_t channel) const;
    void showKnob(Assistant& assistant, std::uint8_t value, std::uint8_t channel) const;
    void showSwitch(Assistant& assistant, std::uint8_t value, std::uint8_t channel) const;
};

} // namespace CMA
