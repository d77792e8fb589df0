/*
 * Shows six control sets, each with a source, a destination, a depth and switches for the
 * elements, and the receive buttons of a part in a multi. The constructor gathers each set's
 * widgets into m_sets, and the other methods go through that array. A new source leads to
 * showSource, which fits the graph and its scale to it; a new destination leads to widgetShowHide.
 * Changes of the controller numbers or insertion types alter no set, but have the lists shown
 * again, since the names in them depend on these.
 */
#include "addons/maineditor/part/partcommoncontrolset.h"

#include "addons/maineditor/services.h"
#include "console/zentraimemapi.h"
#include "widgets/cdepth.h"
#include "widgets/cfader.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cvpopup.h"

#include <algorithm>

namespace {

// Sources that go both ways from the middle: pitch bend, ribbon and the assignable knobs.
constexpr int sourcesFromTheMiddle[] = {0, 5, 7, 8};
// The other type that showSource gives the graph, beside CDepth::bothWays.
constexpr int fromTheLeft = 1;

// Of the destinations, these belong to the elements.
constexpr int firstOfElements = 73, lastOfElements = 100;

} // namespace

PartCommonControlSet::PartCommonControlSet(ScreenHost* host) : CPartEditor(host) {
    m_kept = false;
    m_ui.setupUi(this);
    for (int i = 0; i < 6; ++i) {
        // The type of the pointer passed in decides what findChild looks for, so a widget must
        // match in both type and name. Nothing found gives null, and the connections below need
        // real widgets: the form has to keep these names.
        const auto find = [&]<class Control>(Control*& control, const char* name) {
            // The form counts from 1: for i = 0 the pattern controlSource%1 becomes
            // controlSource1.
            control = findChild<Control*>(QString(name).arg(i + 1));
        };
        Set& set = m_sets[i];
        find(set.source, "controlSource%1");
        find(set.destination, "controllerSetDestination%1");
        find(set.elements, "elementSW%1");
        find(set.graph, "depthGraph%1");
        find(set.left, "depthLabelLeft%1");
        find(set.centre, "depthLabelCenter%1");
        find(set.right, "depthLabelRight%1");
        // Not kept in the set, because the slider is needed for this connection only.
        CFader* depth = nullptr;
        find(depth, "controllerSetDepthSlider%1");
        connect(depth, &CFader::valueChanged, set.graph, &CDepth::setDepthParam);
        // The capture refers to the entry in m_sets, which lives as long as the screen, and not to
        // a copy made in this round of the loop.
        connect(set.source, qOverload<int>(&CVPopup::valueChanged), this, [&] { showSource(set); });
        connect(set.destination, qOverload<int>(&CVPopup::valueChanged), this,
                &PartCommonControlSet::widgetShowHide);
    }
    connect(m_ui.ctrlChangeBtn, &QAbstractButton::toggled, this, &PartCommonControlSet::widgetShowHide);

    for (const char* controller :
         {"kRbControlNumber", "kFc1ControlNumber", "kFc2ControlNumber", "kFsAssign", "kAssign1ControlNumber",
          "kAssign2ControlNumber", "kAssignableSwitch1Assign", "kAssignableSwitch2Assign",
          "kBcControlNumber"})
        follow(*this, QString("00kSystemParam8/") + controller, [this] {
            // The handler is not told which sets use the controller that changed, so it goes
            // through all six.
            for (const Set& set : m_sets) showAgain(*set.source);
        });
    for (const QString& type : insertionTypes()) follow(*this, type, [this] { nameDestinations(); });
}

void PartCommonControlSet::setPart(int newPart) {
    // showSource reads through the bindings of the lists, so the base class must have taken the
    // new part before the loop. The loop does not wait for the lists to report a change.
    CPartEditor::setPart(newPart);
    for (const Set& set : m_sets) showSource(set);
}

void PartCommonControlSet::updateVoiceType() {
    nameDestinations();
    CPartEditor::updateVoiceType();
}

void PartCommonControlSet::nameDestinations() {
    for (const Set& set : m_sets) showAgain(*set.destination);
}

// The list has positions; which source stands there, the parameter tells.
void PartCommonControlSet::showSource(const Set& set) {
    // Without a binding there is no address to read from.
    if (!set.source->isBound()) return;
    const auto& at = set.source->binding.address;
    int source = 0;
    memAPI->MAPI_getIndParamDirectMemAPI(source, at.block, at.param, at.index);
    // Used as a test for membership. Source 5 is in the list and gets the scale -64, 0, +63;
    // source 1 is not and gets 0, 64, 127.
    const bool bothWays = std::ranges::count(sourcesFromTheMiddle, source) != 0;
    set.graph->setGraphType(bothWays ? CDepth::bothWays : fromTheLeft);
    set.left->setText(bothWays ? "-64" : "0");
    set.centre->setText(bothWays ? "0" : "64");
    set.right->setText(bothWays ? "+63" : "127");
}

void PartCommonControlSet::widgetShowHide() {
    // While bindings are being made the values may belong to different states, so nothing is shown
    // or hidden by them.
    if (isBinding()) return;
    const CEditorUpdateGuard atOnce(*this);
    for (const Set& set : m_sets) {
        const int destination = set.destination->value();
        // Both ends belong to the range: 73 and 100 show the switches, 72 and 101 hide them. A
        // drum voice hides them for every destination.
        set.elements->setVisible(!drumVoice && destination >= firstOfElements &&
                                 destination <= lastOfElements);
    }
    m_ui.showIn(voiceMode);
    // The receive buttons need a multi and the button for control changes switched on. In voice
    // mode they are hidden whatever that button says.
    const bool controls = !voiceMode && m_ui.ctrlChangeBtn->isChecked();
    setAllVisible({m_ui.bankSelectBtn, m_ui.voluceBtn, m_ui.panBtn, m_ui.mWBtn, m_ui.fc1Btn, m_ui.fc2Btn,
                   m_ui.fsBtn, m_ui.rBBtn, m_ui.akn1Btn, m_ui.akn2Btn, m_ui.asw1Btn, m_ui.asw2Btn,
                   m_ui.bcBtn},
                  controls);
    // Stands apart from the list above because it has one condition more: a drum voice hides it as
    // well.
    m_ui.sustainBtn->setVisible(controls && !drumVoice);
    m_ui.showPage(voiceMode);
}

QStringList PartCommonControlSet::copyExcludeList() {
    return insertionTypes(); // followed only
}

// Every name here is a receive switch of the part in a multi; none belongs to the voice.
QStringList PartCommonControlSet::pasteExcludeList() {
    // clang-format off
    return {"FEkMultiPartParam8/kReceiveProgramChange",     "FEkMultiPartParam8/kReceivePb",
            "FEkMultiPartParam8/kReceiveAt",                "FEkMultiPartParam8/kReceiveControlChange",
            "FEkMultiPartParam8/kReceiveBankSelect",        "FEkMultiPartParam8/kReceiveVolumeExpression",
            "FEkMultiPartParam8/kReceivePan",               "FEkMultiPartParam8/kReceiveMw",
            "FEkMultiPartParam8/kReceiveFc1",               "FEkMultiPartParam8/kReceiveFc2",
            "FEkMultiPartParam8/kReceiveFs",                "FEkMultiPartParam8/kReceiveRb",
            "FEkMultiPartParam8/kReceiveAssignableKnob1",   "FEkMultiPartParam8/kReceiveAssignableKnob2",
            "FEkMultiPartParam8/kReceiveAssignableSwitch1", "FEkMultiPartParam8/kReceiveAssignableSwitch2",
            "FEkMultiPartParam8/kReceiveBc",                "FEkMultiPartParam8/kReceiveSustainSostenute"};
    // clang-format on
}
