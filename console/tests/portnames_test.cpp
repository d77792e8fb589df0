/*
 * Puts lists of port names into a scripted driver and checks what a CMidiPortNameManager makes of
 * them: which instruments it finds, how it orders and shortens the names, and how it finds a port
 * again by id or name. The fixture fills the driver, has the host refresh its ports and then has
 * the console's manager refresh. The tests question that one manager, so a reference to it shows
 * the ports of the latest call. Shortening is a static function and is tested without ports.
 */
#include "console/cmidiportnamemanager.h"
#include "console/tests/console.h"
#include "console/tests/testhost.h"
#include "host/transport/scriptedmididriver.h"

#include <gtest/gtest.h>

namespace {

using Order = CMidiPortNameManager::Order;

// Numbers begin at 1, so a count of 3 fills the pattern with 1, 2 and 3.
QStringList ports(const QString& name, int count = 5) {
    QStringList list;
    for (int port = 1; port <= count; ++port) list += name.arg(port);
    return list;
}

class PortNames : public testing::Test {
protected:
    // The order counts: both lists are in the driver before the host looks at it, and the manager
    // refreshes last. Otherwise it would answer for the ports of the call before.
    const CMidiPortNameManager& manager(const QStringList& inputs, const QStringList& outputs) {
        driver.setPorts(false, inputs);
        driver.setPorts(true, outputs);
        host.ports[0].refreshPorts();
        console->portNameManager()->refresh();
        return *console->portNameManager();
    }

    ScriptedMidiDriver driver;
    Console console;
    // Declared last because it is built from the other two. Members are destroyed in reverse, so
    // it also goes before them.
    TestHost host{*console, driver};
};

TEST_F(PortNames, TellTheInstrumentsOfEveryDriver) {
    const QString mac = "VELTRIX Sonorak Port%1", mac2 = "VELTRIX Sonorak 2 Port%1";
    const QString twice = "VELTRIX Sonorak 3 VELTRIX Sonorak 3 Port%1";
    const QString windows = "Veltrix Sonorak-%1", windows2 = "2- Veltrix Sonorak-%1";
    // Instruments are expected by number, not in the order of their ports: the second one's ports
    // come first in the list, and 3 stands before 12. With three outputs to five inputs, the name
    // gets an exclamation mark.
    const struct {
        QStringList inputs, outputs;
        QStringList devices;
    } cases[] = {
        {{}, {}, {}},
        {{"Keys"}, {"Lights"}, {}},
        {ports(mac2) + ports(mac), ports(mac) + ports(mac2), {"Sonorak", "Sonorak 2"}},
        {ports(mac), ports(mac, 3), {"! Sonorak"}},
        {ports(twice), ports(twice), {"Sonorak 3"}},
        {ports(windows2) + ports(windows), ports(windows2) + ports(windows), {"Sonorak", "2- Sonorak"}},
        {ports("VELTRIX USB IN 12-%1") + ports("VELTRIX USB IN 3-%1"),
         ports("VELTRIX USB OUT 12-%1") + ports("VELTRIX USB OUT 3-%1"),
         {"VELTRIX USB 3", "VELTRIX USB 12"}},
    };
    for (const auto& test : cases)
        EXPECT_EQ(manager(test.inputs, test.outputs).deviceNames(),
                  QStringList("Not Assigned") + test.devices);

    const auto& device =
        manager({"Keys", "VELTRIX Sonorak Port4", "VELTRIX Sonorak Port1"}, ports(mac)).devices()[1];
    // Positions count from 1 and follow the instrument's port numbers. Port1 is third in the list
    // of inputs and Port4 second, which gives 3 and 2.
    EXPECT_EQ(device.inputs, (std::array{3, 2}));
    EXPECT_EQ(device.outputs, (std::array{1, 4}));
}

TEST_F(PortNames, PutTheInstrumentFirst) {
    // The empty name appears in neither order, and the mark behind Port2 is cut off.
    const QStringList names{"Keys",
                            "Sonorak(2) Main",
                            "VELTRIX Sonorak 2 Port1",
                            "Sonorak Main",
                            "Sonorak 3",
                            "VELTRIX Sonorak Port2<[Inp]>",
                            "",
                            "VELTRIX Sonorak Port1",
                            "Pads"};
    const auto& ports = manager(names, {});
    EXPECT_EQ(ports.portNames(false, Order::InstrumentFirst),
              QStringList({"Not Assigned", "VELTRIX Sonorak Port1", "VELTRIX Sonorak Port2",
                           "VELTRIX Sonorak 2 Port1", "Keys", "Sonorak(2) Main", "Sonorak Main", "Sonorak 3",
                           "Pads"}));
    EXPECT_EQ(ports.displayPortNames(false, Order::NetworkFirst),
              QStringList({"Not Assigned", "Sonorak 3", "Sonorak Main", "Sonorak(2) Main", "Keys",
                           "Sonorak 2 Port1", "Sonorak Port2", "Sonorak Port1", "Pads"}));
    EXPECT_EQ(ports.portNames(true), QStringList("Not Assigned"));

    // This is the id of Keys. Three ports of instruments and the entry for no port precede it when
    // instruments come first, hence index 4.
    const QUuid id = ports.ports(false)[1].id;
    EXPECT_EQ(ports.indexOfPort(id, false, Order::InstrumentFirst), 4);
    EXPECT_EQ(ports.indexOfPort(id, true), -1);
    // A known id wins over a name that belongs to another port. The name counts when the id is
    // unknown, and if neither is found the id is null.
    EXPECT_EQ(ports.resolvePortId(id, "Pads", false), id);
    EXPECT_EQ(ports.resolvePortId(QUuid::createUuid(), "Keys", false), id);
    EXPECT_TRUE(ports.resolvePortId(QUuid::createUuid(), "Lights", false).isNull());
}

TEST_F(PortNames, AreShownWithoutWhatGoesWithoutSaying) {
    // The maker's name goes whichever way it is capitalised, also behind a number, and a doubled
    // name is shown once. Of the two USB inputs, the one ending in 1 stays whole.
    constexpr const char* cases[][2] = {
        {"Keys", "Keys"},
        {"VELTRIX Sonorak Port1", "Sonorak Port1"},
        {"VELTRIX Sonorak VELTRIX Sonorak Port1", "Sonorak Port1"},
        {"2- Veltrix Sonorak-1", "2- Sonorak-1"},
        {"VELTRIX USB IN 0-1", "VELTRIX USB IN 0-1"},
        {"VELTRIX USB IN 0-5", "USB IN 0-5"},
    };
    for (const auto& [name, shown] : cases) EXPECT_EQ(CMidiPortNameManager::displayName(name), shown);
}

} // namespace
