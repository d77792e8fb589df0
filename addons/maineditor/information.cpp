/*
 * Fills the window's information panel with a message, a text set for a control, or the names and
 * values of the control's parameters. showInfoParam() makes a control the shown one and follows
 * its parameters, so that their changes end in updateInfo(), which picks the text to display.
 * hideInfo() undoes this and is run first by both show methods. After an undo or redo the
 * parameters concerned are listed for a while, and a timer holds back other updates until it runs
 * out.
 */
#include "addons/maineditor/information.h"

#include "addons/maineditor/choice.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/follow.h"
#include "widgets/clabeldisplay.h"

#include <algorithm>

namespace {

constexpr int undoMessageMilliseconds = 3000;
constexpr int controllerSets = 6, parametersOfSet = 3;

// Knobs and switches that act on what the controller sets of the voice make of them.
struct AssignableControl {
    ParameterAddress address;
    int source; // by which the sets know it
};
constexpr AssignableControl assignableControls[] = {
    {kMultiPartParam8::kAssignableKnob1Value, 7},
    {kMultiPartParam8::kAssignableKnob2Value, 8},
    {kAssignableSwitchParam8::kSw1, 10},
    {kAssignableSwitchParam8::kSw2, 11},
};

// The index isn't compared, so a knob is recognised in whichever part it lies.
const AssignableControl* assignableAt(const IMemAPI::TSingleBaseAddress& address) {
    const auto* found = std::ranges::find_if(assignableControls, [&](const AssignableControl& each) {
        return each.address.block == address.block && each.address.param == address.param;
    });
    return found != std::end(assignableControls) ? found : nullptr;
}

// The sets lie three parameters apart: set 2, counted from 0, has its source 3 * 2 = 6 above that
// of the first. The part becomes the index of the address.
ParameterAddress sourceOf(int set, int part) {
    const ParameterAddress first = kVoiceCommonParam8::kControllerSet1Source;
    return {first.block, first.param + parametersOfSet * set, part};
}
ParameterAddress destinationOf(int set, int part) {
    const ParameterAddress first = kVoiceCommonParam8::kControllerSet1Destination;
    return {first.block, first.param + parametersOfSet * set, part};
}

} // namespace

Information::Information(const Choice& choice) : m_choice(choice) {
    m_undoMessage.setSingleShot(true);
    m_undoMessage.setInterval(undoMessageMilliseconds);
    connect(&m_undoMessage, &QTimer::timeout, this, &Information::updateInfo);
}

void Information::setMemAPI(ZentraIMemAPI& memAPI) {
    m_memAPI = &memAPI;
    connect(&m_choice, &Choice::changed, this, [this] {
        // The followed sources depend on the edited part, so a new choice starts over with the
        // same control. The pointer is read before the call, since hideInfo() clears m_control.
        if (m_control) showInfoParam(dynamic_cast<TMemProxy*>(m_control.data()));
    });
}

void Information::setText(TMemProxy* control, const QString& text) {
    // The map and destroyed() need the QObject side of the control; a null pointer, or a control
    // without that side, gives null and is ignored.
    auto* widget = dynamic_cast<QObject*>(control);
    if (!widget) return;
    // Connected only with the first text, so a later one doesn't add a second connection.
    if (!m_texts.contains(widget))
        connect(widget, &QObject::destroyed, this, [this](QObject* gone) { m_texts.remove(gone); });
    m_texts[widget] = text;
    if (m_control == widget) updateInfo();
}

void Information::removeText(TMemProxy* control) {
    auto* widget = dynamic_cast<QObject*>(control);
    if (!widget || !m_texts.remove(widget)) return;
    disconnect(widget, &QObject::destroyed, this, nullptr);
    if (m_control == widget) hideInfo();
}

bool Information::isShownWithin(const QWidget& widget) const {
    for (const QObject* each = m_control; each; each = each->parent())
        if (each == &widget) return true;
    return false;
}

void Information::showInfoParam(TMemProxy* control) {
    hideInfo();
    m_control = dynamic_cast<QObject*>(control);
    followShownControl();
    updateInfo();
}

void Information::showInfoMessage(const QString& text) {
    hideInfo();
    m_message = text;
    updateInfo();
}

void Information::hideInfo() {
    m_message.clear();
    m_control = nullptr;
    qDeleteAll(m_notifiers);
    m_notifiers.clear();
    updateInfo();
}

void Information::setInfoHideMessage(const QString& text) {
    m_hideMessage = text;
    updateInfo();
}

void Information::follow(const IMemAPI::TSingleBaseAddress& address) {
    m_notifiers.append(::follow(*m_memAPI, *this, address, [this] { updateInfo(); }));
    m_notifiers.last()->setAlwaysUpdate(true); // a name has no number
}

void Information::followShownControl() {
    auto* control = dynamic_cast<TMemProxy*>(m_control.data());
    // A control with a text of its own is updated through setText(), so its parameters needn't be
    // followed.
    if (!control || !m_memAPI || m_texts.contains(m_control)) return;
    for (const auto& address : control->getAddressList()) {
        follow(address);
        if (!assignableAt(address)) continue;
        // What the knob reaches can change in each set, so an assignable parameter takes 1 + 6 * 2
        // = 13 notifiers.
        for (int set = 0; set < controllerSets; ++set) {
            follow(sourceOf(set, m_choice.editedPart()));
            follow(destinationOf(set, m_choice.editedPart()));
        }
    }
}

void Information::updateInfo() {
    // The timer is single-shot and no longer active when its timeout arrives, so that call gets
    // through and brings back the current text.
    if (!m_view || m_undoMessage.isActive()) return;
    QString text = m_message;
    if (text.isEmpty() && m_control)
        text = m_texts.contains(m_control) ? m_texts[m_control] : textOfControl();
    m_view->setText(text.isEmpty() ? m_hideMessage : text);
}

QString Information::textOfControl() const {
    auto* control = dynamic_cast<TMemProxy*>(m_control.data());
    if (!control || !m_memAPI) return {};
    const auto addresses = control->getAddressList();
    QString text = textOf(addresses);
    for (const auto& address : addresses) text += targetsOf(address);
    return text;
}

// "Part 3\nCutoff\n  +12": a place is told once for all parameters that lie in it.
QString Information::textOf(const QList<IMemAPI::TSingleBaseAddress>& addresses) const {
    QString text, lastPath;
    // These addresses unpack as block, index, parameter; the calls below take the three in other
    // orders.
    for (const auto& [block, index, param] : addresses) {
        QString path, name, value;
        m_memAPI->MAPI_getParamPath(block, param, index, path);
        m_memAPI->MAPI_getParamName(block, param, index, name);
        m_memAPI->MAPI_getDisplayStringForValue(
            index, 0, &value, nullptr, m_memAPI->MAPI_getIndParam(block, param, index), 0, block, param);
        if (path != lastPath && !path.isEmpty()) text += path + '\n';
        if (!name.isEmpty()) text += name + '\n';
        text += "  " + value + '\n';
        lastPath = path;
    }
    return text;
}

QString Information::targetsOf(const IMemAPI::TSingleBaseAddress& knob) const {
    const AssignableControl* assignable = assignableAt(knob);
    if (!assignable) return {};
    QStringList targets;
    for (int set = 0; set < controllerSets; ++set) {
        const ParameterAddress source = sourceOf(set, m_choice.editedPart());
        const ParameterAddress destination = destinationOf(set, m_choice.editedPart());
        // The parameter holds the source's place in the list of sources; the memory knows its number.
        int number = -1;
        m_memAPI->MAPI_getIndParamDirectMemAPI(number, source.block, source.param, source.index);
        const int target =
            m_memAPI->MAPI_getIndParam(destination.block, destination.param, destination.index);
        QString name;
        // The -1 set above matches no source in the table, and a target below 1 isn't named.
        if (number == assignable->source && target >= 1)
            m_memAPI->MAPI_getDisplayStringForValue(destination.index, 0, &name, nullptr, target, 0,
                                                    destination.block, destination.param);
        if (!name.isEmpty()) targets << name;
    }
    if (targets.isEmpty()) return {};
    QString text = "Target";
    // Two targets go on a line: with A, B and C, the first two share a line and C starts the next.
    for (int i = 0; i < targets.size(); ++i) text += (i % 2 == 0 ? "\n  " : "  ") + targets[i];
    return text + '\n';
}

void Information::performUndoRedo(bool undo, QList<IMemAPI::TSingleBaseAddress> addresses) {
    if (!m_view || !m_memAPI) return;
    // Written straight to the view; a further undo restarts the timer, so its text again gets the
    // full 3000 ms.
    m_view->setText((undo ? "Undo\n" : "Redo\n") + textOf(addresses));
    m_undoMessage.start();
}
