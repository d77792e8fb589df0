/*
 * Invents plausible parameters so that a form can be looked at with values in its controls.
 * furnish walks through the controls, splits their address lists and adds what the memory lacks,
 * with a parameter that parameterFor picks by a part of the address or, failing that, by the kind
 * of control. The small functions build these parameters from a range, a value and, where a bare
 * number would say little, a function that turns it into text.
 */
#pragma once

#include "host/memapi/tests/plainmemory.h"
#include "widgets/forms/form.h"

#include <cmath>

// Parameters to look at controls with: what a voice of the instrument could have.
namespace Showroom {

using Parameter = PlainMemory::Parameter;

inline Parameter number(int value, int minimum = 0, int maximum = 127) {
    return {minimum, maximum, value, {}};
}

inline Parameter signedNumber(int value) {
    // Numbers are held with an offset of 64: -18 becomes 46 and is shown as -18 again, while 0 is
    // shown as +0.
    return {0, 127, 64, {{0, 64 + value}}, [](int value) { return QString::asprintf("%+d", value - 64); }};
}

inline Parameter choice(const QString& texts, int value = 0) {
    const QStringList all = texts.split(';');
    // The range follows from the texts: "mono;poly" gives 0 to 1. The lambda keeps its own copy of
    // the list, and a number beyond it gives an empty text.
    return {0, static_cast<int>(all.size()) - 1, value, {}, [all](int value) { return all.value(value); }};
}

inline Parameter note(int value) {
    return {0, 127, value, {}, [](int value) {
                static constexpr const char* names[] = {"C ", "C#", "D ", "D#", "E ", "F ",
                                                        "F#", "G ", "G#", "A ", "A#", "B "};
                // Names and octaves both fill two places, so the texts line up: 0 gives "C -2",
                // and 127 gives "G  8" (127 % 12 = 7, 127 / 12 - 2 = 8). The value becomes an
                // index and must not be negative.
                return QString("%1%2").arg(names[value % 12]).arg(value / 12 - 2, 2);
            }};
}

inline Parameter frequency(int value) {
    return {4, 250, value, {}, [](int value) {
                // 156 stands for 1000 Hz, and 25.5 steps make an octave: 75 is shown as 110.6Hz,
                // 224 as 6.3kHz.
                const double hertz = 1000 * std::exp2((value - 156) / 25.5);
                return hertz < 1000 ? QString::asprintf("%.1fHz", hertz)
                                    : QString::asprintf("%.1fkHz", hertz / 1000);
            }};
}

inline Parameter gain(int value) {
    return {32, 96, 64, {{0, 64 + value}}, [](int value) { return QString::asprintf("%+ddB", value - 64); }};
}

// The parameter that an address names.
inline Parameter parameterFor(const QString& address, Forms::Kind kind) {
    // Several names can fit one address, so a longer name must stand after a shorter one that it
    // contains. VelocityLimitLow also contains LimitLow and would otherwise be shown as a note.
    static const std::pair<const char*, Parameter> special[] = {
        {"Category1Main",
         choice("Piano;Keyboard;Organ;Guitar;Bass;Strings;Brass;Woodwind;Synth Lead;Synth Pad;"
                "Synth Comping;Chromatic Percussion;Drum;Sound Effect;Musical Effect;Ethnic")},
        {"Category1Sub", choice("Acoustic;Layer;Modern;Vintage;Arpeggio;None")},
        {"PartMode", choice("mono;poly", 1)},
        {"KeyAssignMode", choice("single;multi", 1)},
        {"ReceiveChannel", choice("1;2;3;4;5;6;7;8;9;10;11;12;13;14;15;16;off")},
        {"TuningScale",
         choice("Equal;PureMaj;PureMin;Werck;Kirn;Vallot;1/4Shft;1/4Tone;1/8Tone;Indian;Arab1")},
        {"TuningRoot", choice("C;C#;D;D#;E;F;F#;G;G#;A;A#;B")},
        {"PortamentoTimeMode", choice("Rate1;Time1;Rate2;Time2")},
        {"PortamentoMode", choice("fingered;fulltime")},
        {"OutputSelect", choice("L&R;asL&R;asL;asR;drum")},
        {"LimitLow", note(0)},
        {"LimitHigh", note(127)},
        {"VelocityLimitLow", number(1, 1)},
        {"VelocityLimitHigh", number(127, 1)},
        {"LowFrequency", frequency(75)},
        {"MidFrequency", frequency(152)},
        {"HighFrequency", frequency(224)},
        {"LowGain", gain(10)},
        {"MidGain", gain(-9)},
        {"HighGain", gain(4)},
        {"MidResonance", number(12, 0, 31)},
        {"BendRangeLower", signedNumber(-24)},
        {"BendRangeUpper", signedNumber(24)},
        {"Cutoff", signedNumber(-18)},
        {"AttackTime", signedNumber(14)},
        {"ReleaseTime", signedNumber(30)},
        {"DryLevel", number(127)},
        {"ChorusSend", number(12)},
        {"ReverbSend", number(38)},
        {"Volume", number(100)},
        {"VelocitySenseDepth", number(64)},
        {"VelocitySenseOffset", number(80)},
    };
    const Parameter* found = nullptr;
    // The binding must be a reference: found then points into the static table and stays valid
    // after the loop.
    for (const auto& [name, parameter] : special)
        if (address.contains(name)) found = &parameter; // the last one knows it best
    if (found) return *found;
    // The length of the address decides between on and off, which gives a mixture that is the same
    // in each run.
    if (kind == Forms::Kind::onOff) return number(address.size() % 2, 0, 1);
    return address.contains("FEkVoiceCommon") || address.contains("Portamento") ? number(64)
                                                                                : signedNumber(0);
}

// Gives the memory all parameters that a form names.
inline void furnish(PlainMemory& memory, const Forms::Form& form) {
    // Only an address that is added uses up a number. One that occurs again, or was in the memory
    // before, keeps the parameter it has.
    std::int16_t param = 0;
    for (const Forms::Control& control : form.controls)
        for (const QString& address : QString(control.address.list).split(';', Qt::SkipEmptyParts))
            if (!memory.has(address))
                memory.add(address, 1, param++, parameterFor(address, control.family->kind));
}

} // namespace Showroom
