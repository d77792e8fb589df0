/*
 * Shows and edits the instrument's ports and three groups of synchronisation choices, and writes
 * to the preferences in applySettings() only. A change in the lists runs updatePorts(), which
 * works out whether the chosen ports can be used and tells the dialog when that changes. For the
 * groups, m_shown remembers the last offer, so that a later one replaces only what the user hasn't
 * turned. A list's value is an index both into the names shown and into the ports kept beside
 * them, so these are rebuilt together and in one order.
 */
#include "addons/sync/setupupper.h"

#include "console/userswork.h"
#include "console/zentraimemapi.h"
#include "console/zentraqobject.h"
#include "host/memapi/editorstate.h"
#include "host/memapi/iclientservices.h"
#include "host/memapi/iprefsquery.h"
#include "host/memapi/preferences.h"
#include "utilities/pictures.h"
#include "utilities/text.h"
#include "widgets/cexpress.h"
#include "widgets/clabeldisplay.h"
#include "widgets/conoffbutton.h"
#include "widgets/cradiobutton.h"
#include "widgets/cvpopup.h"

#include <algorithm>

namespace {

constexpr auto order = CMidiPortNameManager::Order::InstrumentFirst;
// Two characters long, which showDevices() relies on when it cuts the mark off.
constexpr const char* missingMark = "! ";
constexpr QColor missing(255, 0, 0), present(255, 153, 0);

// A list's labels are separated by ";".
void showLabels(CVPopup& list, const QStringList& texts, qsizetype chosen, bool isMissing) {
    QStringList labels = texts;
    // A name such as "A;B" would otherwise become two entries, and the indexes behind it would no
    // longer fit the ports.
    labels.replaceInStrings(";", ",");
    list.setLabels(labels.join(';'));
    list.setValue(static_cast<int>(chosen));
    list.setForegroundColor(isMissing ? missing : present);
}

} // namespace

SyncChoice SetupUpper::Group::choice() const {
    return {isOn->isChecked(), toPC->isChecked()};
}

void SetupUpper::Group::choose(const SyncChoice& choice) const {
    isOn->setChecked(choice.isOn);
    (choice.toEditor ? toPC : toInstrument)->click();
}

SetupUpper::SetupUpper(QWidget& dialog, ZentraIMemAPI& memAPI, Purpose purpose)
    : CBgFrame(&dialog), m_memAPI(memAPI), m_names(*memAPI.portNameManager()), m_purpose(purpose) {
    m_ui.setupUi(this);
    NS_Utilities::adjustFont(this);
    auto& ui = m_ui;
    m_groups = {{{ui.btnMaster, ui.btnMasterPC, ui.btnMasterSonorak, ui.btnMasterToggle,
                  ui.labelMasterDirection, ui.textMasterDirection},
                 {ui.btnCurrent, ui.btnCurrentPC, ui.btnCurrentSonorak, ui.btnCurrentToggle,
                  ui.labelCurrentDirection, ui.textCurrentDirection},
                 {ui.btnVoice, ui.btnVoicePC, ui.btnVoiceSonorak, ui.btnVoiceToggle, ui.labelVoiceDirection,
                  ui.textVoiceDirection}}};
    m_lists = {{{ui.lstInpPort1, false, false, Preferences::inputPort, Preferences::inputPortName},
                {ui.lstInpPort4, false, true, Preferences::dataInputPort, Preferences::dataInputPortName},
                {ui.lstOutPort1, true, false, Preferences::outputPort, Preferences::outputPortName},
                {ui.lstOutPort4, true, true, Preferences::dataOutputPort, Preferences::dataOutputPortName}}};

    // The slots refer to the elements of m_groups, which live as long as the panel. showGroup()
    // compares their addresses, so a copy wouldn't do.
    for (const Group& group : m_groups) {
        connect(group.isOn, &COnOffButton::toggled, this, [&] { showGroup(group); });
        connect(group.toPC, &CRadioButton::toggled, this, [&] { showGroup(group); });
        connect(group.swap, &COnOffButton::pressed, this,
                [&] { (group.toPC->isChecked() ? group.toInstrument : group.toPC)->click(); });
        group.toPC->click();
        showGroup(group);
    }
    connect(ui.btnUsbDetail, &COnOffButton::toggled, this, &SetupUpper::updatePorts);
    for (CVPopup* list : {ui.lstUSBPort, ui.lstInpPort1, ui.lstInpPort4, ui.lstOutPort1, ui.lstOutPort4})
        connect(list, qOverload<int>(&CVPopup::valueChanged), this, &SetupUpper::updatePorts);
    connect(memAPI.face(), &ZentraQObject::portReconfigured, this, &SetupUpper::portsReconfigured);
    connect(memAPI.face(), &ZentraQObject::projectRestored, this, &SetupUpper::loadSettings);

    if (IClientServices* services = memAPI.MAPI_cs()) {
        services->refreshMIDIPorts();
        m_names.refresh();
        memAPI.MAPI_setPortsFromPreferences();
    }
    updatePorts();
}

int SetupUpper::deviceNumber() const {
    return m_ui.lstDeviceNumber->value();
}

void SetupUpper::loadSettings() {
    IPrefsQuery* preferences = m_memAPI.MAPI_prefs();
    if (!preferences) return updatePorts();
    m_ui.btnUsbDetail->setChecked(preferences->number(Preferences::portChoice) == 1);
    m_ui.lstDeviceNumber->setValue(preferences->number(Preferences::deviceNumber));
    showGroupsAnew();
    m_ui.btnAutoStart->setChecked(preferences->number(Preferences::startsAtOnce) != 0);
    readPorts(*preferences);
}

void SetupUpper::updateGroups() {
    for (int i = 0; i < static_cast<int>(m_groups.size()); ++i) updateGroup(i);
}

// Merges a new offer into what is shown. Each of the two values follows the offer only if it still
// equals the one offered before. With {on, to the PC} offered before and the group since switched
// off by the user, an offer of {on, to the instrument} gives {off, to the instrument}. Once an
// offer equals the user's value, the two can't be told apart, and the next offer is followed
// again.
void SetupUpper::updateGroup(int number) {
    const Group& group = m_groups[number];
    const SyncChoice now = m_purpose == Purpose::Synchronisation ? SyncChoice::offered(m_memAPI, number)
                                                                 : SyncChoice::stored(m_memAPI, number);
    const SyncChoice before = std::exchange(m_shown[number], now);
    SyncChoice choice = group.choice();
    if (choice.isOn == before.isOn) choice.isOn = now.isOn;
    if (choice.toEditor == before.toEditor) choice.toEditor = now.toEditor;
    group.choose(choice);
    showGroup(group);
}

void SetupUpper::showAnew(int number) {
    // With the present state taken for the last offer, updateGroup() finds nothing turned by the
    // user and adopts both values.
    m_shown[number] = m_groups[number].choice();
    updateGroup(number);
}

void SetupUpper::showGroupsAnew() {
    for (int i = 0; i < static_cast<int>(m_groups.size()); ++i) showAnew(i);
}

// Compares the user's choice with what the merge makes of it in the new mode. Agreement takes an
// unchanged choice, and no work of his that a transfer to the PC would replace. Otherwise the
// group falls back to the plain offer, and what he had turned is dropped.
bool SetupUpper::followMode() {
    constexpr auto current = CSyncManager::Current;
    const SyncChoice before = m_groups[current].choice();
    updateGroup(current);
    const SyncChoice now = m_groups[current].choice();
    const bool isReplaced = now.isOn && now.toEditor && m_memAPI.usersWork().isWithin(current);
    const bool isAgreed = now == before && !isReplaced;
    if (!isAgreed) showAnew(current);
    return isAgreed;
}

void SetupUpper::readPorts(IPrefsQuery& preferences) {
    showDevices(preferences.text(Preferences::deviceName));
    for (PortList& list : m_lists)
        showPorts(list, {preferences.text(list.namePreference), QUuid(preferences.text(list.idPreference))});
    updatePorts();
}

// Ports have come or gone. What is chosen stays so, whether it is there or not.
void SetupUpper::portsReconfigured() {
    m_names.refresh();
    // Entry 0 stands for no choice. If every list shows it, there is nothing to preserve, and the
    // stored ports are looked up again.
    const bool choosesNothing =
        std::ranges::all_of(m_lists, [](const PortList& list) { return list.list->value() == 0; });
    if (m_ui.lstUSBPort->value() == 0 && choosesNothing)
        if (IPrefsQuery* preferences = m_memAPI.MAPI_prefs()) return readPorts(*preferences);
    showDevices(m_devices.value(m_ui.lstUSBPort->value()));
    // showPorts() overwrites list.ports, so it gets a copy of the chosen port: a reference into
    // the vector wouldn't survive that.
    for (PortList& list : m_lists)
        if (const auto chosen = static_cast<std::size_t>(list.list->value()); chosen < list.ports.size())
            showPorts(list, Port(list.ports[chosen]));
    updatePorts();
}

// Selects a device by its name, with or without the mark. If "X" is gone, "! X" is added at the
// end; when it comes back, the mark is cut off and "X" is found again. An empty name that isn't
// listed selects entry 0, so deviceNames() has to supply at least one entry.
void SetupUpper::showDevices(const QString& chosen) {
    const QString name = chosen.startsWith(missingMark) ? chosen.mid(2) : chosen;
    m_devices = m_names.deviceNames();
    qsizetype at = m_devices.indexOf(name);
    if (at < 0) at = m_devices.indexOf(missingMark + name);
    if (at < 0 && !name.isEmpty()) {
        at = m_devices.size();
        m_devices << missingMark + name;
    }
    at = std::max<qsizetype>(at, 0);
    showLabels(*m_ui.lstUSBPort, m_devices, at, m_devices[at].startsWith(missingMark));
}

const std::vector<SetupUpper::Port>& SetupUpper::knownPorts(const PortList& list) const {
    return m_names.ports(list.isOutput, order);
}

// A null id means no choice and selects entry 0. A port that can't be found is added behind the
// known ones, to list.ports and to the texts alike, so that the index fits both: with three known
// ports it becomes entry 3.
void SetupUpper::showPorts(PortList& list, const Port& chosen) {
    list.ports = knownPorts(list);
    int at = 0;
    if (!chosen.id.isNull()) {
        const QUuid id = m_names.resolvePortId(chosen.id, chosen.name, list.isOutput);
        at = id.isNull() ? -1 : m_names.indexOfPort(id, list.isOutput, order);
    }
    QStringList texts = m_names.displayPortNames(list.isOutput, order);
    if (at < 0) {
        at = static_cast<int>(list.ports.size());
        list.ports.push_back(chosen);
        texts << missingMark + CMidiPortNameManager::displayName(chosen.name);
    }
    showLabels(*list.list, texts, at, at >= static_cast<int>(knownPorts(list).size()));
}

void SetupUpper::showGroup(const Group& group) {
    const bool toPC = group.toPC->isChecked();
    const QPixmap arrows =
        NS_Utilities::loadPixmap(toPC ? ":/img/brvd_nsw_set_icon_l.png" : ":/img/brvd_nsw_set_icon_r.png");
    group.arrow->setBackgroundPixmap(
        NS_Utilities::partialPixmap({0, group.isOn->isChecked()}, arrows, {1, 2}));
    const UsersWork& work = m_memAPI.usersWork();
    // A group that is on gets this text only towards the PC and if hasOwnBanks() says so; one that
    // is off gets it whenever mayVoicesDiffer() does.
    const bool mayDiffer =
        m_purpose == Purpose::Synchronisation && &group == &m_groups[CSyncManager::Voice] &&
        (group.isOn->isChecked() ? toPC && work.hasOwnBanks() : work.mayVoicesDiffer(CSyncManager::Voice));
    group.text->setText(mayDiffer ? "Banks may differ" : toPC ? "Sonorak > PC" : "PC > Sonorak");
}

// Entries from the number of known ports on are the added, missing ones. The minimum of 1 keeps
// entry 0, no choice, from counting as missing when no port is known.
bool SetupUpper::isMissing(const PortList& list) const {
    return list.list->value() >= static_cast<int>(std::max<std::size_t>(knownPorts(list).size(), 1));
}

void SetupUpper::updatePorts() {
    const bool single = m_ui.btnUsbDetail->isChecked();
    setBackgroundPixmap(
        NS_Utilities::loadPixmap(single ? ":/img/brvd_bak_usb_detail.png" : ":/img/brvd_bak_usb.png"));
    const bool deviceIsMissing = m_devices.value(m_ui.lstUSBPort->value()).startsWith(missingMark);
    m_ui.lstUSBPort->setVisible(!single);
    m_ui.lstUSBPort->setForegroundColor(deviceIsMissing ? missing : present);

    // A device counts by itself. With single ports both data ports have to be chosen and present,
    // while the other two lists only change their colour. A data input chosen with the data output
    // left at entry 0 gives isThere without isChosen, so the message appears.
    bool isChosen = single || m_ui.lstUSBPort->value() > 0, isThere = single || !deviceIsMissing;
    for (const PortList& list : m_lists) {
        list.list->setVisible(single);
        list.list->setForegroundColor(isMissing(list) ? missing : present);
        if (!single || !list.isDataPort) continue;
        isChosen = isChosen && list.list->value() > 0;
        isThere = isThere && !isMissing(list);
    }
    m_ui.lblMessage->setBackgroundPixmap(NS_Utilities::loadPixmap(
        isThere ? ":/img/brvd_txt_alert_2_setup.png" : ":/img/brvd_txt_alert_setup.png"));
    const bool usable = isChosen && isThere;
    m_ui.lblMessage->setVisible(!usable);
    if (std::exchange(m_portsUsable, usable) != usable) emit updatePortEnable();
}

bool SetupUpper::applySettings() {
    if (IPrefsQuery* preferences = m_memAPI.MAPI_prefs()) {
        const auto dataPorts = [&] {
            return std::pair(preferences->text(m_lists[1].idPreference),
                             preferences->text(m_lists[3].idPreference));
        };
        const auto before = dataPorts();
        const bool single = m_ui.btnUsbDetail->isChecked();
        preferences->setValue(Preferences::portChoice, single ? 1 : 0);
        preferences->setValue(Preferences::deviceNumber, deviceNumber());
        // For a synchronisation the groups count only this once, so they aren't stored; the dialog
        // takes them from groups().
        for (std::size_t i = 0; m_purpose == Purpose::Preferences && i < m_groups.size(); ++i) {
            const auto [isOn, toEditor] = m_groups[i].choice();
            preferences->setValue(syncPreferences[i].isOn, isOn);
            preferences->setValue(syncPreferences[i].toEditor, toEditor);
        }
        preferences->setValue(Preferences::startsAtOnce, m_ui.btnAutoStart->isChecked());

        // The list's index is also used for devices(), so both have to be in the same order. A
        // missing device, added behind them, fails this test, and the stored ports stay as they
        // are.
        const auto chosen = static_cast<std::size_t>(m_ui.lstUSBPort->value());
        const bool deviceIsThere =
            chosen < m_names.devices().size() && m_names.devices()[chosen].isComplete();
        if (!single && deviceIsThere) preferences->setValue(Preferences::deviceName, m_devices[chosen]);
        for (const PortList& list : m_lists) {
            if (single) {
                const auto at = static_cast<std::size_t>(list.list->value());
                if (at < knownPorts(list).size()) savePort(*preferences, list, list.ports[at]);
            } else if (deviceIsThere) {
                const auto& device = m_names.devices()[chosen];
                // The flag serves as an index, 1 for the data port. The number found counts in
                // ports() as called here, without an order, and not in the lists.
                const int at = (list.isOutput ? device.outputs : device.inputs)[list.isDataPort];
                const auto& ports = m_names.ports(list.isOutput);
                if (at >= 0 && at < static_cast<int>(ports.size())) savePort(*preferences, list, ports[at]);
            }
        }
        // The online state belonged to the earlier data ports, so a change of either takes the
        // editor offline.
        if (dataPorts() != before) m_memAPI.set(kEditorState::kOnline, OnlineState::Offline);
    }
    return succeeded(m_memAPI.MAPI_setPortsFromPreferences());
}

void SetupUpper::savePort(IPrefsQuery& preferences, const PortList& list, const Port& port) {
    preferences.setValue(list.idPreference, port.id.toString());
    preferences.setValue(list.namePreference, port.name);
}
