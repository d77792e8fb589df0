#pragma once

#include "console/export.h"

#include <QStringList>
#include <QUuid>

#include <array>
#include <vector>

class IMemAPI;

// The MIDI ports of the host for people to choose from, and the instruments behind them.
//
// Every list begins with "Not Assigned", which stands for no port. Positions count until the next refresh.
class SONORAK_CONSOLE_EXPORT CMidiPortNameManager {
public:
    struct Port {
        QString name;
        QUuid id;
    };
    // An instrument with the positions of its first and fourth port, -1 for one that is missing. Then its
    // name begins with "! ".
    struct Device {
        QString name;
        std::array<int, 2> inputs{};
        std::array<int, 2> outputs{};

        bool isComplete() const { return !name.startsWith("! "); }
    };
    enum class Order {
        Host,            // as the host has them
        InstrumentFirst, // ports that are an instrument's own before all others
        NetworkFirst,    // ports that lead to an instrument over a network before all others
    };

    explicit CMidiPortNameManager(const IMemAPI& memAPI);

    void refresh();

    QStringList deviceNames() const;
    const std::vector<Device>& devices() const { return m_devices; }

    const std::vector<Port>& ports(bool output, Order order = Order::Host) const;
    QStringList portNames(bool output, Order order = Order::Host) const;
    QStringList displayPortNames(bool output, Order order = Order::Host) const;
    int indexOfPort(const QUuid& id, bool output, Order order = Order::Host) const; // -1 if there is none

    // The port with this id, or else with this name; null when there is none.
    QUuid resolvePortId(const QUuid& id, const QString& name, bool output) const;

    // Without the maker, and without the device where it stands twice.
    static QString displayName(const QString& name);

private:
    const IMemAPI& m_memAPI;
    std::array<std::array<std::vector<Port>, 2>, 3> m_ports; // by order, inputs and outputs
    std::vector<Device> m_devices;
};
