/*
 * Fills the popup lists of a form with controller names. The table pairs numbers with names, and
 * setMemAPI turns it into one label list per popup, cut to that popup's own range.
 */
#include "addons/maineditor/multi/multicommoncontrollerassign.h"

#include "widgets/cpopupdial.h"
#include "widgets/ctextslider.h"
#include "widgets/cvpopup.h"

namespace {

struct Controller {
    int number;
    const char* name;
};

// Each name is placed by its number, so the order of rows does not matter, and numbers without a
// row show as dashes.
constexpr Controller controllers[] = {
    {0, "off"},
    {1, "Modulation Wheel"},
    {2, "Breath Controller"},
    {4, "Foot Controller"},
    {5, "Portamento Time"},
    {6, "Data Entry MSB"},
    {7, "Channel Volume"},
    {10, "Pan"},
    {11, "Expression Controller"},
    {16, "General Controller 1"},
    {17, "General Controller 2"},
    {18, "General Controller 3"},
    {19, "General Controller 4"},
    {32, "Bank Select LSB"},
    {38, "Data Entry LSB"},
    {64, "Sustain Pedal"},
    {65, "Portamento Switch"},
    {66, "Sostenuto"},
    {67, "Soft Pedal"},
    {71, "Harmonic Content"},
    {72, "Release Time"},
    {73, "Attack Time"},
    {74, "Brightness"},
    {75, "Decay Time"},
    {80, "General Controller 5"},
    {81, "General Controller 6"},
    {82, "General Controller 7"},
    {83, "General Controller 8"},
    {84, "Portamento Control"},
    {91, "Effects 1 Depth"},
    {92, "Effects 2 Depth"},
    {93, "Effects 3 Depth"},
    {94, "Effects 4 Depth"},
    {95, "Effects 5 Depth"},
    // Functions of the foot switch.
    {96, "ARP Switch"},
    {97, "Play/Stop"},
    {98, "Program Change Inc"},
    {99, "Program Change Dec"},
    {100, "Octave Reset"},
};

} // namespace

MultiCommonControllerAssign::MultiCommonControllerAssign(ScreenHost* host) : CEditor(host) {
    m_kept = false;
    m_ui.setupUi(this);
}

void MultiCommonControllerAssign::setMemAPI(ZentraIMemAPI* api) {
    CEditor::setMemAPI(api);
    for (CVPopup* list : findChildren<CVPopup*>()) {
        // One label for each value from 0 to the maximum.
        QStringList names(list->maximum() + 1, QStringLiteral("---"));
        // A maximum of 95 gives 96 labels, so number 96 and above are left out; a list must reach
        // 100 to offer all the foot switch functions.
        for (const auto& [number, name] : controllers)
            if (number < names.size()) names[number] = name;
        // The semicolon separates labels, so no name may contain one.
        list->setLabels(names.join(';'));
    }
}
