#pragma once

#include "console/cmidiportnamemanager.h"
#include "console/syncchoice.h"
#include "widgets/cbgframe.h"
#include "widgets/forms/ui_setupupper.h"

class IPrefsQuery;
class ZentraIMemAPI;

// The panel for the instrument's ports, and for what is transferred when the editor goes online. It edits the
// user's preferences: nothing counts before it is applied. It follows when a host restores a project, which
// has preferences of its own.
class SetupUpper final : public CBgFrame {
    Q_OBJECT

public:
    // Some data that going online transfers or not, to the PC or to the instrument.
    struct Group {
        COnOffButton* isOn;
        CRadioButton* toPC;
        CRadioButton* toInstrument;
        COnOffButton* swap;
        CExpress* arrow;
        CLabelDisplay* text;

        SyncChoice choice() const;
        void choose(const SyncChoice& choice) const;
    };
    // What the groups show at first: the user's preferences, or what is offered for a synchronisation now.
    // What he turns then counts for this time only.
    enum class Purpose : std::uint8_t { Preferences, Synchronisation };

    SetupUpper(QWidget& dialog, ZentraIMemAPI& memAPI, Purpose purpose);

    // In the order of CSyncManager's.
    const std::array<Group, 3>& groups() const { return m_groups; }
    int deviceNumber() const;
    // Whether the chosen ports are there.
    bool portsUsable() const { return m_portsUsable; }

    void loadSettings();
    // Shows what is offered now, where the user hasn't turned anything.
    void updateGroups();
    // The same wherever he has.
    void showGroupsAnew();
    // The instrument has changed its mode, and with it the current program. False when a synchronisation would
    // go another way now, or replace what the user has in this mode.
    bool followMode();
    // What the user has turned there was meant for the program of another mode.
    void showCurrentAnew() { showAnew(CSyncManager::Current); }
    // False when the ports can't be used.
    bool applySettings();

signals:
    void updatePortEnable();

private:
    using Port = CMidiPortNameManager::Port;

    // A list of single ports. Behind the host's, there may be one that is chosen and missing.
    struct PortList {
        CVPopup* list;
        bool isOutput, isDataPort;
        int idPreference, namePreference;
        std::vector<Port> ports{};
    };

    void readPorts(IPrefsQuery& preferences);
    void portsReconfigured();
    void showDevices(const QString& chosen);
    void showPorts(PortList& list, const Port& chosen);
    void showGroup(const Group& group);
    void updateGroup(int number);
    void showAnew(int number);
    void updatePorts();
    bool isMissing(const PortList& list) const;
    const std::vector<Port>& knownPorts(const PortList& list) const;
    static void savePort(IPrefsQuery& preferences, const PortList& list, const Port& port);

    ZentraIMemAPI& m_memAPI;
    CMidiPortNameManager& m_names;
    Ui::SetupUpper m_ui;
    const Purpose m_purpose;
    std::array<Group, 3> m_groups;
    std::array<SyncChoice, 3> m_shown; // before the user has turned anything
    std::array<PortList, 4> m_lists;
    QStringList m_devices; // as listed
    bool m_portsUsable = true;
};
