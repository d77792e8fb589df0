/*
 * Leads through the screens of one part: its common settings, a single element or drum key, or all
 * elements together. Buttons set m_group and m_scope, openChosen turns the group and the checked
 * buttons into a screen, and bind points that screen at the part and its element or key. Notifiers
 * set up in setMemAPI follow the drum key, the edit flag and voice changes, and a change between
 * normal and drum voice alters which buttons can be chosen. Copy and paste use the same choices,
 * with m_scope deciding between one screen and all those of a tab.
 */
#include "addons/maineditor/treepart.h"

#include "addons/maineditor/places.h"
#include "addons/maineditor/screenclipboard.h"
#include "console/parameternames.h"
#include "console/zentraimemapi.h"
#include "host/memapi/csimplenotifier.h"
#include "widgets/cexpress.h"
#include "widgets/conoffbutton.h"
#include "widgets/cpluralbuttons.h"
#include "widgets/cradiobutton.h"
#include "widgets/cspinbutton.h"

#include <QApplication>
#include <QClipboard>
#include <QLabel>
#include <QMimeData>

#include <algorithm>

namespace {

constexpr const char* arpeggiator = "PartCommonArpeggiator";
constexpr const char* oscillator = "ElementOscillatorPitch";
constexpr const char* allElements = "ElementAll";

// What a screen's values are called on the clipboard, behind "application/x-veltrix-sonorak-part-".
constexpr std::pair<const char*, const char*> clipboardNames[] = {
    {"PartCommonGeneral", "common-general"},
    {"PartCommonArpeggiator", "common-arpeggiator"},
    {"PartCommonControlSet", "common-controlset"},
    {"PartCommonLFO", "common-lfo"},
    {"PartCommonEffect", "common-effect"},
    {"ElementOscillatorPitch", "element-oscillator-pitch"},
    {"ElementFilterTypeFEG", "element-filter-type-feg"},
    {"ElementFilterScale", "element-filter-scale"},
    {"ElementAmplitudeLevelPanAEG", "element-amplitude-level-pan-aeg"},
    {"ElementAmplitudeScale", "element-amplitude-scale"},
    {"ElementLFOEQ", "element-lfo-eq"},
};

} // namespace

TreePart::TreePart(QWidget* parent, MainEditorIEditorExtensions& mainWindow)
    : NavigationTree(parent, mainWindow), m_switchVeil(new QLabel(this)), m_flash(new CopyFlash(this)) {
    m_ui.setupUi(this);
    m_switchVeil->hide();
    m_commonItems = {{m_ui.selectGeneral, "general", "PartCommonGeneral"},
                     {m_ui.selectArpeggiator, "arp", arpeggiator},
                     {m_ui.selectControlSet, "rcv_ctrlset", "PartCommonControlSet"},
                     {m_ui.selectLFO, "lfo", "PartCommonLFO"},
                     {m_ui.selectEffect, "effect", "PartCommonEffect"}};
    // Filter and amplitude are headings without a screen. chosenItem replaces them by one of their
    // own items, and copiedScreens passes over the null.
    m_elementItems = {{m_ui.selectOscillatorPitch, "osc_pitch", oscillator},
                      {m_ui.selectFilter, "filter", nullptr},
                      {m_ui.selectAmplitude, "amp", nullptr},
                      {m_ui.selectLFOEQ, "lfo_eq", "ElementLFOEQ"}};
    m_filterItems = {{m_ui.selectFilterTypeFEG, "type_feg", "ElementFilterTypeFEG"},
                     {m_ui.selectFilterScale, "scale", "ElementFilterScale"}};
    m_amplitudeItems = {{m_ui.selectAmplitudeLevelPanAEG, "levpanaeg", "ElementAmplitudeLevelPanAEG"},
                        {m_ui.selectAmplitudeScale, "scale", "ElementAmplitudeScale"}};
    m_elements = {m_ui.selectElement1, m_ui.selectElement2, m_ui.selectElement3, m_ui.selectElement4,
                  m_ui.selectElement5, m_ui.selectElement6, m_ui.selectElement7, m_ui.selectElement8};

    // A tab sets Scope::tab, so a copy takes all the screens under it; an item sets Scope::item,
    // so a copy takes just the one.
    connectButton(m_ui.selectPartCommon, [this] { chooseTab(common, Scope::tab); });
    connectButton(m_ui.selectElementAll, [this] { chooseTab(all, Scope::tab); });
    connectButton(m_ui.selectDrumKey, [this] {
        chooseTab(element, Scope::tab);
        m_ui.spinDrumKey->setFocus(Qt::OtherFocusReason);
    });
    for (int i = 0; i < m_elements.size(); ++i)
        connectButton(m_elements[i], [this, i] {
            // Elements count from 0 here and from 1 on the buttons: the button with a 3 stores 2.
            m_element = i;
            chooseTab(element, Scope::tab);
        });
    for (const Item& item : m_commonItems)
        connectButton(item.button, [this] { chooseTab(common, Scope::item); });
    for (const QList<Item>& items : {m_elementItems, m_filterItems, m_amplitudeItems})
        for (const Item& item : items)
            connectButton(item.button, [this] { chooseTab(element, Scope::item); });

    const auto buttonsOf = [](const QList<Item>& items) {
        QList<CRadioButton*> buttons;
        for (const Item& item : items) buttons << item.button;
        return buttons;
    };
    joinByKeys({m_ui.selectPartCommon}, buttonsOf(m_commonItems));
    joinByKeys({m_ui.selectFilter}, buttonsOf(m_filterItems));
    joinByKeys({m_ui.selectAmplitude}, buttonsOf(m_amplitudeItems));
    // Elements and the drum key share one list of items. showVoiceType shows either the eight
    // elements or the key, not both.
    joinByKeys(m_elements + QList<CRadioButton*>{m_ui.selectDrumKey}, buttonsOf(m_elementItems));
    showVoiceType();
    voiceMode(mainWindow.voiceMode());
}

void TreePart::setMemAPI(ZentraIMemAPI* memAPI) {
    NavigationTree::setMemAPI(memAPI);
    memAPI->assignProxyChannel(m_ui.spinDrumKey, -1, -1, -1);
    m_voiceFlag = follow(*memAPI, *this, "FEkEditFlag/kVoice", m_part, [this] { updateEditFlags(); });
    follow(*memAPI, *this, kEditorState::kSelectElement, [this] { updateDrumKey(); });
    m_voiceChange =
        follow(*memAPI, *this, "FEkEditorState/kVoiceChange", m_part, [this] { updateVoiceChange(); });
    m_voiceChange->setAlwaysUpdate(true);
    // Must stay last: setPart turns back while m_voiceChange is null, and it moves the proxies
    // made above to the present part.
    setPart(m_part);
}

void TreePart::setPart(int part) {
    m_part = part;
    // Before setMemAPI the number is only remembered; setMemAPI then calls again with it.
    if (!m_memAPI || !m_voiceChange) return;
    m_memAPI->assignProxyPart(m_ui.elementSwitchNormal, part);
    m_memAPI->assignProxyPartDrumKey(m_ui.elementSwitchDrum, part, m_drumKey);
    m_memAPI->assignProxyPart(m_voiceFlag, part);
    m_memAPI->assignProxyPart(m_voiceChange, part);
    // Reads the voice type of the new part, so m_part and the proxies have to be set by now.
    // openChosen below then opens or binds the screen for that part.
    updateVoiceChange();
    if (isActive()) openChosen();
}

// While the part gets another voice, the screen keeps still; then it shows all of it at once.
void TreePart::updateVoiceChange() {
    if (!m_voiceChange) return;
    if (m_memAPI->get(kEditorState::kVoiceChange.at(m_part))) {
        // Several notices can arrive during one change. The screen is suspended at the first only,
        // and remembered, so that the suspension is ended once on the same screen.
        if (!m_suspended && current()) (m_suspended = current())->suspendUpdate();
        return;
    }
    const bool drum = m_memAPI->get(kVoiceCommon::kType.at(m_part)) != 0;
    if (drum != m_drumVoice) {
        // Buttons and screen change together, with painting off so that no half-changed tree is
        // seen. A new voice of the same type leaves the tree as it is.
        setUpdatesEnabled(false);
        m_drumVoice = drum;
        showVoiceType();
        openChosen();
        setUpdatesEnabled(true);
    }
    // This is the screen that was suspended, which need not be the current one any more, since
    // openChosen may just have opened another.
    if (m_suspended) {
        m_suspended->restartUpdate();
        m_suspended->update();
    }
    m_suspended = nullptr;
}

void TreePart::showVoiceType() {
    for (CRadioButton* button : m_elements) button->setVisible(!m_drumVoice);
    m_ui.selectElementAll->setVisible(!m_drumVoice);
    m_ui.elementSwitchNormal->setVisible(!m_drumVoice);
    m_ui.labelDrumKeys->setVisible(m_drumVoice);
    m_ui.selectDrumKey->setVisible(m_drumVoice);
    m_ui.labelDrumKey->setVisible(m_drumVoice);
    m_ui.spinDrumKey->setVisible(m_drumVoice);
    m_ui.elementSwitchDrum->setVisible(m_drumVoice);
    // A drum voice has no LFO of its own, and its keys no scales.
    m_ui.selectLFO->setVisible(!m_drumVoice);
    m_ui.selectFilterScale->setVisible(!m_drumVoice);
    m_ui.selectAmplitudeScale->setVisible(!m_drumVoice);
    // What a drum voice hides must not stay chosen: LFO gives way to general, the two scales to
    // their neighbours, and all elements to the single key. Only the choice changes here, so a
    // caller that wants the matching screen runs openChosen afterwards.
    if (m_drumVoice) {
        if (m_ui.selectLFO->isChecked()) m_ui.selectGeneral->setChecked(true);
        m_ui.selectFilterTypeFEG->setChecked(true);
        m_ui.selectAmplitudeLevelPanAEG->setChecked(true);
        if (m_group == all) m_group = element;
    }
}

void TreePart::voiceMode(bool voice) {
    m_ui.labelVoiceCommon->setVisible(voice);
    // Index 2 is the control set in the list built by the constructor, so a change in the order of
    // that list has to be followed here. The picture is replaced before showPictures reads it.
    m_commonItems[2].picture = voice ? "ctrlset" : "rcv_ctrlset";
    showPictures();
    NavigationTree::voiceMode(voice);
}

// Elements and drum keys are remembered apart, so a change of voice type and back finds the
// earlier element again.
int TreePart::elementOrKey() const {
    return m_drumVoice ? m_drumKey : m_element;
}

void TreePart::updateDrumKey() {
    m_drumKey = m_memAPI->get(kEditorState::kSelectElement);
    // The drum switch belongs to one key, so it moves along with the key.
    m_memAPI->assignProxyPartDrumKey(m_ui.elementSwitchDrum, m_part, m_drumKey);
    QString name;
    constexpr ParameterAddress key = kEditorState::kSelectElement;
    m_memAPI->MAPI_getDisplayStringForValue(key.index, 0, &name, nullptr, m_drumKey, 0, key.block, key.param);
    m_ui.labelDrumKey->setText(name.remove(' '));
    // The open screen follows to the new key. With a normal voice, bind passes m_element instead,
    // and the screen keeps its element.
    if (current()) bind(*current());
}

void TreePart::bind(CEditor& screen) {
    auto* partScreen = qobject_cast<CPartEditor*>(&screen);
    if (!partScreen) return;
    // An element screen is a part screen too, so the narrower type is tried first; otherwise the
    // element or key would not be passed on. Screens of other kinds are left alone by the return
    // above.
    if (auto* elementScreen = qobject_cast<CElementEditor*>(&screen))
        elementScreen->setPartElement(m_part, elementOrKey());
    else
        partScreen->setPart(m_part);
    partScreen->setDrumVoice(m_drumVoice);
}

void TreePart::chooseTab(Group group, Scope scope) {
    m_group = group;
    m_scope = scope;
}

void TreePart::keysMovedTo(const CRadioButton& button) {
    // Moving by keys changes what a copy takes, just as a click does: the tab stands for all its
    // screens, an item for one.
    m_scope = &button == chosenTab() ? Scope::tab : Scope::item;
}

// The wheel over a drum key's name turns the arrows below it.
bool TreePart::eventFilter(QObject* watched, QEvent* event) {
    if (watched != m_ui.selectDrumKey || event->type() != QEvent::Wheel)
        return NavigationTree::eventFilter(watched, event);
    // sendEvent delivers the event at once, and returning true ends its handling here, so the drum
    // key button does not get it as well.
    QApplication::sendEvent(m_ui.spinDrumKey, event);
    return true;
}

// m_element indexes the eight buttons directly and must stay within 0 to 7; restoreState checks
// the number it reads for this reason.
CRadioButton* TreePart::chosenTab() const {
    switch (m_group) {
    case common:
        return m_ui.selectPartCommon;
    case element:
        return m_drumVoice ? m_ui.selectDrumKey : m_elements[m_element];
    default:
        return m_ui.selectElementAll;
    }
}

// Goes down two levels. With filter checked in the element list and scale checked in the filter
// list, the result is ElementFilterScale. A list with nothing checked gives its first item. The
// result refers into the member lists, and the lambda names its return type so that no copy is
// made.
const TreePart::Item& TreePart::chosenItem() const {
    const auto checked = [](const QList<Item>& items) -> const Item& {
        const auto found =
            std::ranges::find_if(items, [](const Item& item) { return item.button->isChecked(); });
        return found != items.end() ? *found : items.front();
    };
    const Item& item = checked(m_group == common ? m_commonItems : m_elementItems);
    if (item.button == m_ui.selectFilter) return checked(m_filterItems);
    if (item.button == m_ui.selectAmplitude) return checked(m_amplitudeItems);
    return item;
}

void TreePart::openChosen() {
    // The tab may have been chosen by code, as when a drum voice replaces all elements, so its
    // button is checked here to match m_group.
    chosenTab()->setChecked(true);
    showPictures();
    if (m_group == all) {
        showLine(nullptr, nullptr);
        return open(allElements);
    }
    const Item& item = chosenItem();
    // The items of filter and amplitude are known by the panel they lie in. The line is drawn to
    // their heading: for the filter scale it runs from the element's tab to the filter button,
    // while the screen opened is that of the scale.
    const bool isFilter = item.button->parentWidget() == m_ui.filterItems;
    const bool isAmplitude = item.button->parentWidget() == m_ui.amplitudeItems;
    showLine(chosenTab(), isFilter ? m_ui.selectFilter : isAmplitude ? m_ui.selectAmplitude : item.button);
    open(item.screen);
}

void TreePart::showPictures() {
    showTab(m_ui.selectPartCommon, "c");
    showTab(m_ui.selectElementAll, "all");
    showTab(m_ui.selectDrumKey, "drum");
    // The key's name lies on the tab as a separate label, so its colour is changed along with the
    // tab's picture.
    m_ui.labelDrumKey->setForegroundColor(m_group == element ? QColor(25, 18, 0) : QColor(Qt::white));
    for (int i = 0; i < m_elements.size(); ++i) showTab(m_elements[i], qPrintable(QString::number(i + 1)));
    for (const Item& item : m_commonItems) showItem(item.button, item.picture, m_group == common);
    for (const QList<Item>& items : {m_elementItems, m_filterItems, m_amplitudeItems})
        for (const Item& item : items) showItem(item.button, item.picture, m_group == element);
    // The inner panels depend on their heading alone, so they keep their state while another group
    // is chosen.
    m_ui.filterItems->setVisible(m_ui.selectFilter->isChecked());
    m_ui.amplitudeItems->setVisible(m_ui.selectAmplitude->isChecked());
}

void TreePart::arpeggioLibraryOpen(bool open) {
    if (CEditor* screen = existing(arpeggiator)) screen->setLibraryMark(open, -1);
}

// The oscillator screen shows one element at a time and gets -1. The screen of all elements gets
// the number, to tell which of them is meant.
void TreePart::waveLibraryOpen(bool open, int markedElement) {
    if (CEditor* screen = existing(oscillator)) screen->setLibraryMark(open, -1);
    if (CEditor* screen = existing(allElements); screen && !m_drumVoice)
        screen->setLibraryMark(open, markedElement);
}

void TreePart::updateEditFlags() {
    NavigationTree::updateEditFlags();
    // Reads the flag for m_part, which is why setPart moves m_voiceFlag to the new part too.
    if (current() && m_memAPI)
        current()->editFlagLed(EditFlag::voice).setVisible(m_memAPI->get(kEditFlag::kVoice.at(m_part)));
}

void TreePart::compareMode(bool on) {
    NavigationTree::compareMode(on);
    // The element switch sits in the tree and not on a screen, so the tree itself covers it and
    // filters its events while a comparison is on.
    m_switchVeil->setVisible(on);
    if (on)
        showVeil(*m_switchVeil, m_ui.elementSwitchNormal->geometry(),
                 compareColour(m_window.comparison().kind()));
    setEventFilterInArea(m_window.comparison().keyStop(), m_ui.elementSwitchNormal, on);
}

// View state

void TreePart::saveState(QDataStream& stream) const {
    const auto checked = [](const QList<Item>& items) {
        for (int i = 0; i < items.size(); ++i)
            if (items[i].button->isChecked()) return i;
        return 0;
    };
    // Seven numbers: the group, the checked item of each of the four lists, the element and the
    // effect page. restoreState reads them in this order.
    stream << qint32(m_group) << qint32(checked(m_commonItems)) << qint32(checked(m_elementItems))
           << qint32(checked(m_filterItems)) << qint32(checked(m_amplitudeItems)) << qint32(m_element)
           << qint32(effectPage());
}

void TreePart::restoreState(QDataStream& stream) {
    // Each number is read before it is tested, so a rejected one does not shift those after it. A
    // stream that has run out gives 0.
    const auto next = [&] {
        qint32 value = 0;
        stream >> value;
        return value;
    };
    if (const int group = next(); group >= common && group <= all) m_group = static_cast<Group>(group);
    for (const QList<Item>* items : {&m_commonItems, &m_elementItems, &m_filterItems, &m_amplitudeItems})
        if (const int item = next(); item >= 0 && item < items->size())
            (*items)[item].button->setChecked(true);
    if (const int tab = next(); tab >= 0 && tab < m_elements.size()) m_element = tab;
    setEffectPage(next());
    // The stored choice may not suit the present voice. All elements, restored for a drum voice,
    // becomes the single key here before a screen is opened.
    showVoiceType();
    if (isActive()) openChosen();
}

// Clipboard

QByteArrayList TreePart::copiedScreens() const {
    if (m_scope == Scope::item) return {chosenItem().screen};
    if (m_group == all) return {allElements};
    QByteArrayList screens;
    const QList<Item> items =
        m_group == common ? m_commonItems : m_elementItems + m_filterItems + m_amplitudeItems;
    // Prepending reverses the order: the common tab of a normal voice gives effect, LFO, control
    // set, arpeggiator, general. Buttons hidden for a drum voice are left out, so its LFO and
    // scales are not copied.
    for (const Item& item : items)
        if (item.screen && !item.button->isHidden()) screens.prepend(item.screen);
    return screens;
}

// Copies match only within the same kind. A whole element tab ends in "element", its filter scale
// alone in "element-filter-scale", so neither can be pasted in place of the other.
QString TreePart::mimeType() const {
    QString name = m_group == common ? "common" : m_group == element ? "element" : "element-all";
    if (m_scope == Scope::item)
        for (const auto& [screen, clipboardName] : clipboardNames)
            if (screen == QByteArrayView(chosenItem().screen)) name = clipboardName;
    return "application/x-veltrix-sonorak-part-" + name;
}

bool TreePart::canPaste() const {
    if (m_scope == Scope::none) return false;
    const auto copied = CopiedScreens::from(m_window.clipboard(), mimeType());
    // Values of a drum voice and of a normal voice do not mix, even under the same type name.
    return copied && copied->drumVoice == m_drumVoice;
}

void TreePart::copy() {
    if (m_scope == Scope::none) return;
    flash(m_scope == Scope::tab ? *chosenTab() : *chosenItem().button);
    CopiedScreens copied{m_window.voiceMode(), m_drumVoice, {}};
    for (const QByteArray& name : copiedScreens()) {
        CEditor* source = screen(name);
        if (!source) continue;
        // A screen may still point at another part or element, so it is bound to the present one
        // before its values are collected. The cast below is unchecked and relies on the names in
        // copiedScreens being those of part screens.
        bind(*source);
        copied.collect(*m_memAPI, *source, static_cast<CPartEditor*>(source)->copyExcludeList());
    }
    // With nothing collected, the clipboard keeps what it had.
    if (copied.values.isEmpty()) return;
    // The clipboard takes ownership of the data, hence the release.
    QApplication::clipboard()->setMimeData(copied.toMimeData(mimeType()).release());
    m_window.updateMenuEnable();
}

// An arpeggio can bring its voice along, which would replace what has just been pasted: that switch comes
// last.
void TreePart::paste() {
    // TreeAndInfo::paste asks canPaste first, which turns Scope::none away. The data is read and
    // tested again here, before anything is changed.
    const auto copied = CopiedScreens::from(m_window.clipboard(), mimeType());
    if (!copied || copied->drumVoice != m_drumVoice) return;
    CBulkEditGuard guard(m_window, false);
    flash(m_scope == Scope::tab ? *chosenTab() : *chosenItem().button);

    const ParameterAddress follows = kMultiPartParam8::kArpTypeToVoiceSwitch.at(m_part);
    // The old value is kept for a copy that does not hold this switch.
    const int before = m_memAPI->get(follows);
    m_memAPI->set(follows, 0);
    // The correction is off only while the values go in. A return added between here and the
    // matching call below would leave it off for this element or key.
    if (m_group == element) m_memAPI->setElementTypeCorrection(m_part, elementOrKey(), false);
    const bool otherMode = copied->voiceMode != m_window.voiceMode();
    for (const QByteArray& name : copiedScreens()) {
        CEditor* target = screen(name);
        if (!target) continue;
        bind(*target);
        // Within the same mode only the switch is held back; between voice and multi mode the
        // screen's own list of exclusions is added.
        auto excluded = otherMode ? static_cast<CPartEditor*>(target)->pasteExcludeList() : QStringList();
        copied->apply(*m_memAPI, *target, excluded << "FEkMultiPartParam8/kArpTypeToVoiceSwitch");
    }
    if (m_group == element) m_memAPI->setElementTypeCorrection(m_part, elementOrKey(), true);
    // The copied value wins if there is one. With 1 before and only a filter screen pasted, the
    // switch goes back to 1; an arpeggiator copy holding 0 leaves it at 0.
    m_memAPI->set(follows, copied->values.value("FEkMultiPartParam8/kArpTypeToVoiceSwitch", before).toInt());
    m_memAPI->MAPI_flushUndoBuffers();
    m_window.updateMenuEnable();
}

void TreePart::flash(const QWidget& button) {
    // Some buttons lie in inner panels such as filterItems, so their corner is converted to the
    // tree's own coordinates, in which the flash is placed.
    m_flash->show({button.mapTo(this, QPoint()), button.size()});
}
