/*
 * Checks how port lists are built for the console and how names of system ports are made to last.
 * An accessor with two plain maps stands in for the host, and lists of texts for the system's
 * ports, so no MIDI is needed.
 */
#include "host/transport/portnames.h"
#include "host/transport/tmiditransport.h"

#include <gtest/gtest.h>

namespace {

class Accessor final : public IMIDIPortAccessor {
public:
    void destroy() override {}
    QUuid portIdByName(const QString& text, bool output) const override { return portMap(output).key(text); }
    QString portName(const QUuid& id) const override { return portMap(false).value(id); }
    int portCount(bool output) const override { return static_cast<int>(portMap(output).size()); }
    const TSystemMIDIMap& portMap(bool output) const override { return maps[output]; }

    // Indexed by direction: false, 0, holds the inputs and true, 1, the outputs.
    TSystemMIDIMap maps[2];
};

TEST(MidiTransport, ListsThePortsOfAnAccessorInTheOrderOfTheHost) {
    Accessor accessor;
    const QUuid ids[] = {QUuid::createUuid(), QUuid::createUuid(), QUuid::createUuid()};
    // The ids are random, and so is the map's order. Sorted as text, 10 would come before 2.
    accessor.maps[true] = {{ids[0], "10;last"}, {ids[1], "2;with;semicolon"}, {ids[2], "9;middle"}};
    // Starts with one entry, which has to be gone: 3 ports follow, not 4.
    TMIDIPortList list(1);
    TMIDITransport::MIDIPorts(&accessor, true, &list);
    ASSERT_EQ(list.size(), 3u);
    EXPECT_EQ(list[0].name, "with;semicolon");
    EXPECT_EQ(list[0].id, ids[1]);
    EXPECT_EQ(list[1].number, 9);
    EXPECT_EQ(list[2].name, "last");
    TMIDITransport::MIDIPorts(&accessor, false, &list);
    EXPECT_TRUE(list.empty());
}

TEST(PortNames, TellPortsApartWithoutTheNumbersThatChange) {
    const QStringList system{"Midi Through:Midi Through Port-0 14:0",
                             "Synth:out 128:0",
                             "Synth:out 129:0",
                             "Sonorak:Sonorak MIDI 1 20:0",
                             "Sonorak:Sonorak MIDI 4 20:3",
                             "Sonorak:Sonorak MIDI 1 24:0",
                             "VELTRIX Sonorak:VELTRIX Sonorak Port1 28:0",
                             "Sonorak 6:Sonorak 6 MIDI 4 32:3",
                             "Sonorak 6:Sonorak 6 MIDI 4 36:3",
                             "Sonorak 7:Sonorak 7 MIDI 4 40:3"};
    // Clients 24 and 28 share the name of 20 and get the numbers 2 and 3. Client 36 shares the 6
    // of client 32 and gets 8, because 40 has the 7 by itself.
    EXPECT_EQ(LastingPortNames().of(system),
              (QStringList{"Midi Through Port-0", "Synth:out", "Synth 2:out", "VELTRIX Sonorak Port1",
                           "VELTRIX Sonorak Port4", "VELTRIX Sonorak 2 Port1", "VELTRIX Sonorak 3 Port1",
                           "VELTRIX Sonorak 6 Port4", "VELTRIX Sonorak 8 Port4", "VELTRIX Sonorak 7 Port4"}));
}

TEST(PortNames, StayWhileOthersComeAndGo) {
    const QString first = "Sonorak 6:Sonorak 6 MIDI 1 20:0", second = "Sonorak 6:Sonorak 6 MIDI 1 24:0",
                  third = "Sonorak 6:Sonorak 6 MIDI 1 28:0";
    const QString name = "VELTRIX Sonorak %1 Port1";
    LastingPortNames names;
    EXPECT_EQ(names.of({first, second}), QStringList({name.arg(6), name.arg(7)}));
    EXPECT_EQ(names.of({second}), QStringList({name.arg(7)}));
    EXPECT_EQ(names.of({second, third}), QStringList({name.arg(7), name.arg(6)})) << "plugged in elsewhere";
    // The first one finds its 6 in use by the third and gets 8; names of ports that stayed don't
    // change.
    EXPECT_EQ(names.of({first, second, third}), QStringList({name.arg(8), name.arg(7), name.arg(6)}));
    EXPECT_EQ(names.of({}), QStringList());
    EXPECT_EQ(names.of({second}), QStringList({name.arg(6)}));
}

} // namespace
